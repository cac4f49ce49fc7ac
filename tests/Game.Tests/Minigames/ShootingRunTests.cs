using Zorv.ContentBuilder;
using Zorv.MinigameShooting;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests;

/// <summary>Whole runs of the section shooter, with the sample world's streets and fighters, and without a screen.</summary>
[Collection(World.Collection)]
public sealed class ShootingRunTests : IDisposable
{
    private const long Normal = 822001, Hard = 822002;

    private readonly World world = new();

    public ShootingRunTests()
    {
        Entry.Register();
        SampleBattle.LoadTables();
        DataManager.LoadDataFromAsset<MiniGameShootingData>();
        DataManager.Need<MiniGameShootingData>().DataPreprocessing();
        AssetLoader.Source = new BuiltContent();
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void A_run_goes_from_street_to_street_and_ends_once()
    {
        var ends = 0;
        MGSManager.Instance.Ended += () => ends++;
        var run = new StreetWalker(world, 1).Play(1, Normal);
        Assert.NotNull(run);
        Assert.True(run.IsEnded);
        Assert.All(run.GetComponentsInChildren<LogicEffectTile>(includeInactive: true), static tile => Assert.NotNull(tile.LogicEffect));
        var told = run.Summary;
        Assert.Equal((5L, 1), (told.SectionCount, ends));
        Assert.True(MiniGameService.IsValidShootingStage(told, out var fault) && MiniGameService.IsPossibleShootingRun(told, 1, out fault), fault);
        run.EndMiniGame(true);
        run.MoveToSection(4);
        Assert.Equal(1, ends);
    }

    /// <summary>`ZORV_RUNS=20` tells how runs end; nothing is asked of them.</summary>
    [Fact]
    public void Runs_are_told()
    {
        if (!int.TryParse(Environment.GetEnvironmentVariable("ZORV_RUNS"), out var runs))
            return;
        foreach (var (stage, student) in new[] { Normal, Hard }.SelectMany(static stage => new[] { 1L, 2, 3 }.Select(student => (stage, student))))
            for (var seed = 0; seed < runs; seed++)
            {
                var run = new StreetWalker(world, seed).Play(student, stage)!;
                Console.WriteLine($"RUN {stage} {student} seed {seed}: {(run.IsWin ? "won" : "lost")} in {run.Summary.ArriveSection} after {run.BattleTime:0} s, "
                    + $"{run.LeftTime:0} s and {run.Player?.Stat.Hp ?? 0} left; {run.Summary.KillEnemies.Values.Sum()} fell; {string.Join(' ', run.Summary.GeasIds)}");
                run.Clear();
                EngineObject.DestroyNow(run.SceneObject);
            }
    }
}
