/*
 * Sets up headless battles on sample stages and runs them: Begin starts one, and the extension
 * methods step it to a condition or to its end. The same stage, seed, team and settings are meant
 * to give the same battle.
 */
using Zorv.Battles;

namespace Zorv.ContentBuilder.Tests.Battles;

/// <summary>Battles of the sample world for tests.</summary>
internal static class Fights
{
    public static readonly string[] WeakTeam = ["Mirae"];

    public static HeadlessBattle Begin(string stage, int seed = 1, string[]? team = null, bool autoUse = true,
        Action<BattleSetting>? change = null, BattleTypes type = BattleTypes.None)
    {
        var setting = SampleBattle.Create(stage, seed, team, type: type) ?? throw new ArgumentException($"no stage {stage}");
        // The setting can be changed only here, before the battle is built from it.
        change?.Invoke(setting);
        var run = new HeadlessBattle(setting);
        run.Start();
        run.Input.SetAutoUse(autoUse);
        return run;
    }

    public static BattleSummary Finish(this HeadlessBattle run)
    {
        run.StepWhile(battle => battle.GameState != BattleLogicState.Finished);
        return run.Battle.BattleSummary;
    }

    /// <summary>Fails rather than to wait for ever.</summary>
    public static void StepWhile(this HeadlessBattle run, Func<Battle, bool> condition)
    {
        while (condition(run.Battle))
        {
            // A condition that doesn't come true in time fails the test, so a bare StepWhile also
            // serves as a check.
            Assert.True(run.Battle.CurrentFrame < HeadlessBattle.LongestBattle, "the battle doesn't end");
            run.Step();
        }
    }

    public static List<BattleFrameHash> Hashes(this HeadlessBattle run)
    {
        var hasher = new BattleFrameHasher();
        var hashes = new List<BattleFrameHash>();
        while (run.Battle.GameState != BattleLogicState.Finished)
        {
            run.Step();
            // Taken after the step, so the last hash belongs to the frame in which the battle
            // finished.
            hashes.Add(hasher.Compute(run.Battle));
        }
        return hashes;
    }

    public static double Seconds(this BattleSummary summary) => summary.EndFrame / (double)LogicGameTime.LogicFramePerSecond;
}
