/*
 * Steps a battle frame by frame in a plain loop and prints the outcome to the console. Run takes
 * its setting from Find, which BattleView shares for battles shown in the window, hooks the script
 * through Listen, steps until the battle is over and has Write print the tables. The exit code is
 * 0 for a finished fight, won or lost, 1 for a BattleException and 2 when no setting was found.
 */
using System.Diagnostics;
using Zorv.Battles;
using Zorv.ContentBuilder;
using Zorv.Core;
using Zorv.Data;

namespace Zorv.Play;

/// <summary>`./play --headless --battle STAGE`: fights without a window and tells how it went.</summary>
internal static class BattleReport
{
    /// <summary>Null when there is no such stage or team, which is said.</summary>
    public static BattleSetting? Find(Options options)
    {
        try
        {
            if (SampleBattle.Create(options.Battle!, options.Seed, options.Team, options.Level, options.Kind) is BattleSetting setting)
                return setting;
            // Reached only when Create gives null; a bad team or other argument may come as an
            // exception instead, and only the three kinds named below are turned into a message.
            Console.Error.WriteLine($"There is no stage '{options.Battle}'. There are: {string.Join(", ", SampleBattle.Stages().Select(known => known.Stage))}");
        }
        catch (Exception unknown) when (unknown is KeyNotFoundException or ArgumentException or FormatException)
        {
            Console.Error.WriteLine(unknown.Message);
        }
        return null;
    }

    public static int Run(Options options)
    {
        if (Find(options) is not BattleSetting setting)
            return 2;
        var watch = Stopwatch.StartNew();
        try
        {
            var run = new HeadlessBattle(setting);
            // Hooked up before Start, so that commands which run in the first frames are noted
            // too. The list fills while the battle runs and is printed after it.
            var told = Listen(run.Battle);
            run.Start();
            run.Battle.PlayerGroup.PlayerSkillCardManager.SetAutoUse(true);
            var player = options.Aim == null ? null : new Marksman(run, options.Aim);
            // Negative means that nobody has been hurt yet; zero cannot serve, because a hit in
            // frame 0 gives 0.0.
            var begun = -1.0;
            for (var frame = 0; !run.IsOver; frame++)
            {
                // Decides before the step, so that the choice counts in this same frame. Without
                // an aim there is no Marksman, and only the automatic use of cards set above plays
                // them.
                player?.Decide();
                run.Step();
                if (begun < 0 && run.Battle.AllAliveCharacters.Exists(static fighter => fighter.HitPointRate < BasisPoint.One))
                    begun = frame / (double)LogicGameTime.LogicFramePerSecond;
            }
            Write(run.Battle, options.Battle!);
            Console.WriteLine($"\nThe first shot hit after {begun:0.0} s.");
            foreach (var line in told)
                Console.WriteLine(line);
            // Apart from the result, which is the same for the same seed.
            Console.Error.WriteLine($"Fought in {watch.Elapsed.TotalMilliseconds:0} ms.");
            return 0;
        }
        catch (BattleException fault)
        {
            // The inner exception is printed whole, with its stack, only when ZORV_TRACE is set;
            // otherwise the message has to do.
            Console.Error.WriteLine(fault.InnerException is Exception cause && Environment.GetEnvironmentVariable("ZORV_TRACE") != null
                ? cause : fault.Message);
            return 1;
        }
    }

    /// <summary>When the stage's script has somebody speak, one sees how far it has come.</summary>
    private static List<string> Listen(Battle battle)
    {
        var told = new List<string>();
        // Each command gets its own lambda, which holds that command and the shared list, so lines
        // stand in the order in which the commands ran.
        foreach (var said in battle.Ground.Stage.AllCommands().OfType<GroundCommandOperator>())
            said.VisualizeDelegate = running =>
                told.Add($"{said.GroupId} was told after {running.CurrentFrame / (double)LogicGameTime.LogicFramePerSecond:0.0} s.");
        return told;
    }

    private static void Write(Battle battle, string stage)
    {
        var summary = battle.BattleSummary;
        var seconds = summary.EndFrame / (double)LogicGameTime.LogicFramePerSecond;
        Console.WriteLine($"{stage}, seed {battle.Setting.RandomSeed}: {(summary.IsPlayerWin ? "won" : "lost")} ({summary.EndType}) after {seconds:0.0} s");
        foreach (var group in new[] { summary.Group01Summary, summary.Group02Summary })
        {
            // A side without a summary gets no table at all, not even a heading.
            if (group is null)
                continue;
            Console.WriteLine();
            Console.WriteLine($"{(group == summary.Group01Summary ? "Students" : "Enemies"),-14} level      dealt      taken     healed   kills   EX   at the end");
            // Supporters follow the heroes and are recognised first in the last column, so they
            // never show as fallen or with a share of health. HPRateAfter counts in hundredths of
            // a percent: 7500 / 100.0 prints as 75% left.
            foreach (var hero in group.Heroes.Concat(group.Supporters))
                Console.WriteLine($"{NameOf(hero.HeroId),-14} {hero.Level,5} "
                    + $"{Sum(hero.GivenNumericLogs, BattleLogCategory.Damage),10} {Sum(hero.TakenNumericLogs, BattleLogCategory.Damage),10} "
                    + $"{Sum(hero.GivenNumericLogs, BattleLogCategory.Heal),10} {hero.KillCount,7} {hero.ExSkillUseCount,4}   "
                    + (group.Supporters.Contains(hero) ? "helped from afar"
                        : hero.IsDead ? $"fell after {hero.DeadFrame / (double)LogicGameTime.LogicFramePerSecond:0.0} s"
                            : $"{hero.HPRateAfter / 100.0:0}% left"));
        }
    }

    /// <summary>
    /// Gives 0 when no log is of that category.
    /// </summary>
    private static long Sum(IEnumerable<BattleNumericLog> logs, BattleLogCategory category) =>
        logs.Where(log => log.Category == category).Sum(log => log.CalculatedSum);

    /// <summary>
    /// Falls back to the bare number, so that a character without a row still gets its line.
    /// </summary>
    private static string NameOf(long characterId) =>
        DataManager.Need<CharacterData>().TryGetCharacterData(characterId, out var row) ? row.DevName : $"{characterId}";
}
