/*
 * Plays the section shooter from start to end and judges the outcome: that runs end once, that
 * enemies can reach the student, that fighters have their sounds, and that wins are neither too
 * rare nor too common. StreetWalker does the playing on the shared MGSManager, so a test that
 * listens to events subscribes to that instance before Play. Won plays many runs in a row and
 * removes each before the next begins.
 */
using Zorv.ContentBuilder;
using Zorv.MinigameShooting;
using Character = Zorv.MinigameShooting.Character;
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
        AssetLoader.Source = BuiltContent.First;
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void A_run_goes_from_street_to_street_and_ends_once()
    {
        var ends = 0;
        // The walker plays on this same instance, so the handler has to be added before Play to
        // catch the end.
        MGSManager.Instance.Ended += () => ends++;
        var run = new StreetWalker(world, 1).Play(1, Normal);
        Assert.NotNull(run);
        Assert.True(run.IsEnded);
        Assert.All(run.GetComponentsInChildren<LogicEffectTile>(includeInactive: true),
            static tile => Assert.NotNull(tile.LogicEffect));
        var told = run.Summary;
        Assert.Equal((5L, 1), (told.SectionCount, ends));
        // The summary of a run that was really played has to pass the checks made of a reported
        // result; `fault` says which one refused it.
        Assert.True(MiniGameService.IsValidShootingStage(told, out var fault), fault);
        Assert.True(MiniGameService.IsPossibleShootingRun(told, 1, out fault), fault);
        // Once a run is over, a further end or move must not raise Ended again.
        run.EndMiniGame(true);
        run.MoveToSection(4);
        Assert.Equal(1, ends);
    }

    /// <summary>One that is too broad for the gaps would stand behind the crates and be shot.</summary>
    [Theory]
    [InlineData(Normal)]
    [InlineData(Hard)]
    public void Every_enemy_finds_a_way_to_the_student(long stage)
    {
        var run = MGSManager.Instance;
        run.Prepare(MGSManager.CreateSetting(82203, 1, stage));
        // Stuck enemies are gathered instead of failing at the first, so that one failure names
        // them all; the set folds equal ones together.
        var stuck = new SortedSet<string>();
        var ground = new Answer<Template?>(done => ResourceService.LoadAsync(run.Setting.DesignLevel, done));
        Assert.True(world.Until(() => ground.IsDone));
        foreach (var layout in ground.Value!.Create(run.Transform).GetComponentsInChildren<SectionGroup>(includeInactive: true))
        {
            // One layout is active at a time. The surface is built from it after a frame, and it
            // is switched off again so that its crates don't stand in the next one's way.
            layout.SceneObject.SetActive(true);
            world.Frames(1);
            layout.GetComponentInChildren<NavSurface>()!.Build();
            var student = layout.GetComponentInChildren<PlayerSpawnPoint>()!.Transform.Position;
            foreach (var point in layout.GetComponentsInChildren<EnemySpawnPoint>())
            {
                var radius = DataManager.Need<MiniGameShootingData>().GetCharacterExcel(point.CharacterID).BodyRadius;
                // The spawn point is first moved to walkable ground at most 1 away. Both this and
                // the path use the body's own radius, as a gap that lets a thin enemy through can
                // stop a broad one.
                Assert.True(Navigation.Sample(point.Transform.Position, 1, out var start, radius));
                if (!Navigation.FindPath(start, student, [], radius))
                    stuck.Add($"{point.CharacterID} in layout {layout.GroupId}");
            }
            layout.SceneObject.SetActive(false);
        }
        Assert.Empty(stuck);
    }

    [Fact]
    public void Every_fighter_is_heard_and_the_student_speaks()
    {
        var fighters = new List<Character>();
        // Collects the fighters as they come, since those that fell may be gone from the streets
        // when the run is over.
        MGSManager.Instance.CharacterCame += fighters.Add;
        Assert.NotNull(new StreetWalker(world, 2).Play(2, Normal));
        Assert.All(fighters, static fighter =>
            Assert.Contains(XXHashService.CalculateHash(MGSAudioController.Shot), fighter.AudioController.AnimatorStateAudioTable!));
        Assert.NotEmpty(fighters.Find(static fighter => fighter.AudioController.IsPlayerCharacter())!.AudioController.AnimatorStateVoiceTable!);
    }

    /// <summary>A player without a plan wins the harbour's streets in 3 to 6 of 10 runs, and never those at midnight.</summary>
    [Fact]
    public void Streets_suit_their_players()
    {
        // Ten rounds with three students are 30 runs, so 9 to 18 wins are 3 to 6 in 10. The second
        // line plays 12 runs.
        Assert.InRange(Won(Normal, 10), 9, 18);
        Assert.Equal(0, Won(Hard, 4));
    }

    /// <summary>For changes of their numbers: it takes ten minutes. Those of the second kind need one of the first.</summary>
    [Fact(Explicit = true)]
    public void No_upgrade_wins_twice_as_often_as_another()
    {
        var rows = DataManager.Need<MiniGameShootingData>().GetGeasExcelEnumerable().ToDictionary(static row => row.UniqueId);
        // Upgrades that need another are compared only with their like, because their runs also
        // have the strength of the one they need.
        foreach (var kind in rows.Values.GroupBy(static row => row.NeedGeasId > 0))
        {
            // Each upgrade is played in 75 runs. One that needs another gets that one first, as
            // often as it can be stacked: with a limit of 2 the wanted list is first, first, row.
            var won = kind.ToDictionary(static row => row.UniqueId, row => Won(Normal, 25, rows.TryGetValue(row.NeedGeasId, out var first)
                ? [.. Enumerable.Repeat(first.UniqueId, (int)first.MaxOverlapCount), row.UniqueId] : [row.UniqueId]));
            // If some upgrade never wins, the right side is 0 and the check fails as well.
            Assert.True(won.Values.Max() < 2 * won.Values.Min(), string.Join(", ", won));
        }
    }

    /// <summary>So many runs with each of the three students, whose first upgrades are those that are `wanted`.</summary>
    private int Won(long stage, int runs, params long[] wanted)
    {
        var won = 0;
        for (var i = 0; i < runs * 3; i++)
        {
            // The round is the seed and the remainder picks the student: i = 7 plays seed 2 with
            // student 2. All three students thus meet the same seeds.
            var run = new StreetWalker(world, i / 3, wanted).Play(i % 3 + 1, stage)!;
            won += run.IsWin ? 1 : 0;
            // The manager is shared, so the run is cleared and its object destroyed at once;
            // otherwise the next run would start on what this one left.
            run.Clear();
            EngineObject.DestroyNow(run.SceneObject);
        }
        return won;
    }
}
