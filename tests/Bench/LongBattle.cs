/*
 * Plays the same battle again and again without a picture and prints what its frames cost. Run
 * starts one Fight that writes snapshots and hashes every frame, then bare ones whose times and
 * bytes it reports; the hashed one tells which frames were quiet. A Fight plays its whole battle
 * inside its constructor, so creating one is the measurement. At the end Run pits battles played
 * in turn against the same seeds played on threads, and compares their final hashes.
 */
using System.Diagnostics;
using Zorv.Battles;
using Zorv.ContentBuilder;
using Zorv.Core;

namespace Zorv.Bench;

/// <summary>
/// Three minutes of fighting without a scene: four students and two supporters against 14 enemies at once. Only one enemy falls every ten
/// seconds, and another comes for him, so the last frame has as much to do as the first. Equal battles do equal work in equal frames: a
/// frame's time is its best of some runs.
/// </summary>
internal static class LongBattle
{
    /// <summary>
    /// All four are counts. Protection and Change below are frame numbers on the same scale as
    /// Frames.
    /// </summary>
    private const int Frames = 180 * LogicGameTime.LogicFramePerSecond, Enemies = 14, Runs = 5, Together = 8;

    /// <summary>All enemies have come by then.</summary>
    private const int Protection = 60, Change = 300;

    public static IEnumerable<string> Run()
    {
        // Comes first, so the timed runs start with code that has already been executed once. Its
        // own times go unused, because writing events burdens its frames.
        var first = new Fight(1, isHashed: true);
        var runs = Enumerable.Range(0, Runs).Select(_ => new Fight(1)).ToArray();
        var last = runs[^1];
        // Bytes come from the last bare run, the sorting into quiet and busy from the hashed one.
        // That works because frame n is the same moment in both, which holds only while equal
        // seeds play equal battles.
        var (quiet, busy) = (BytesWhere(true), BytesWhere(false));
        // The minimum is taken per frame across the runs before sorting, so a hiccup in one run
        // vanishes unless it hits the same frame in all five. Sorting loses the frame numbers,
        // which the percentile doesn't need.
        var times = Enumerable.Range(0, Frames).Select(frame => runs.Min(run => run.Times[frame])).Order().ToArray();
        var mean = times.Average();
        yield return $"a frame: mean {mean:0.000} ms (goal: 0.05), 99th percentile {times[Frames * 99 / 100]:0.000} ms (goal: 0.3), worst {times[^1]:0.000} ms; "
            + $"{1000.0 / LogicGameTime.LogicFramePerSecond / mean:N0} times faster than real time";
        yield return $"allocated: {quiet.Average():N0} bytes in each of {quiet.Length:N0} frames without events (goal: 0; {quiet.Count(bytes => bytes > 0)} allocate at all), "
            + $"{busy.Average():N0} in the others; {last.Collections} collections; {last.PathSearches:N0} path searches";
        // The bare runs are held against the hashed one, so a difference would also show if
        // writing events changed the battle.
        yield return $"the same battle ends the same: {(runs.All(run => run.End == first.End) ? "yes" : "NO")}, {first.End.Characters:x16}, all frames {first.AllFrames:x16}";

        // Turn and turn about, so that whatever else the machine does meets both.
        var (alone, beside) = (new Fight[Runs][], new Fight[Runs][]);
        // Both are running sums of differences: the reading before a parallel round is subtracted,
        // the one after it added. What the battles in turn cause stays out.
        var (collections, pauses) = (0, TimeSpan.Zero);
        for (var run = 0; run < Runs; run++)
        {
            alone[run] = [.. Enumerable.Range(1, Together).Select(seed => new Fight(seed))];
            collections = collections - GC.CollectionCount(0);
            pauses = pauses - GC.GetTotalPauseDuration();
            beside[run] = FightAtOnce();
            collections = collections + GC.CollectionCount(0);
            pauses = pauses + GC.GetTotalPauseDuration();
        }
        // All ten rounds are compared with the first one in turn, seed by seed, so threads that
        // disturb each other's battle show up as DIFFER.
        yield return $"{Together} battles, each frame at its best of {Runs}: "
            + $"one after the other {Seconds(alone):0.000} s each, "
            + $"all at once {Seconds(beside):0.000} s each on {Environment.ProcessorCount} cores, where "
            + $"{(double)collections / Runs:0.0} collections stop them for {pauses.TotalSeconds / Runs:0.000} s; results "
            + (alone.Concat(beside).All(round => round.Zip(alone[0]).All(pair => pair.First.End == pair.Second.End)) ? "equal" : "DIFFER");

        static Fight[] FightAtOnce()
        {
            var fights = new Fight[Together];
            // Every thread writes a slot of its own, so the array needs no lock. ToList creates
            // them all before the first starts; otherwise they would hardly run side by side.
            var threads = Enumerable.Range(0, Together).Select(i => new Thread(() => fights[i] = new Fight(i + 1))).ToList();
            threads.ForEach(thread => thread.Start());
            // The slots may be read only after this, when every constructor has finished.
            threads.ForEach(thread => thread.Join());
            return fights;
        }

        // Of one battle, each frame at its best.
        static double Seconds(Fight[][] rounds) =>
            Enumerable.Range(0, Together)
            .Average(i => Enumerable.Range(0, Frames).Sum(frame => rounds.Min(round => round[i].Times[frame]))) / 1000;

        // The frame in which the measurement itself protects everybody has no event, but isn't quiet either.
        long[] BytesWhere(bool isQuiet) => [.. last.Bytes.Where((_, frame) => first.IsQuiet[frame] == isQuiet && frame != Protection)];
    }

    private sealed class Fight
    {
        public readonly double[] Times = new double[Frames];
        public readonly long[] Bytes = new long[Frames];
        /// <summary>
        /// Filled only when hashed; in a bare run it stays false throughout.
        /// </summary>
        public readonly bool[] IsQuiet = new bool[Frames];

        public Fight(int seed, bool isHashed = false)
        {
            var battle = Start(seed);
            battle.EventBroker.IsWriting = isHashed;
            var hasher = new BattleFrameHasher();
            var collections = GC.CollectionCount(0);
            for (var frame = 0; frame < Frames; frame++)
            {
                // Both interventions happen before the clock and the byte counter are read, so
                // their own cost isn't counted, only what the following update makes of them.
                // Replace gets 1 at frame 300, 2 at frame 600.
                if (frame == Protection)
                    Protect(battle);
                else if (frame > 0 && frame % Change == 0)
                    Replace(battle, frame / Change);
                // Counts this thread alone, so battles on other threads don't add to it.
                var bytes = GC.GetAllocatedBytesForCurrentThread();
                var start = Stopwatch.GetTimestamp();
                battle.Update();
                Times[frame] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
                Bytes[frame] = GC.GetAllocatedBytesForCurrentThread() - bytes;
                if (!isHashed)
                    continue;
                // One snapshot is taken out per update, after the readings, so that neither this
                // nor the hashing counts.
                IsQuiet[frame] = battle.PopSnapshot()!.IsQuiet;
                // Multiplying before adding makes the order of the frames matter, not just their
                // set.
                AllFrames = AllFrames * 31 + (ulong)hasher.Compute(battle).GetHashCode();
            }
            // Collections are counted for the whole process, so the number describes this battle
            // only if no other runs beside it.
            Collections = GC.CollectionCount(0) - collections;
            Seconds = Times.Sum() / 1000;
            PathSearches = battle.Ground.Grid.SearchNotes.Round;
            End = hasher.Compute(battle);
        }

        public BattleFrameHash End { get; }
        public ulong AllFrames { get; }
        public double Seconds { get; }
        public int Collections { get; }
        public int PathSearches { get; }

        private static Battle Start(int seed)
        {
            var setting = SampleBattle.Create("Harbour_3", seed)!;
            // The battle may last as long as the measurement, so that the time limit doesn't end
            // it sooner.
            setting.BattleDurationInFrame = Frames;
            var run = new HeadlessBattle(setting);
            var points = run.Battle.Ground.Stage.Sections[0].AllEnemySpawnPoints;
            string[] kinds = ["Visor", "Telly", "Pailer", "Sentry", "Ragbag"];
            // Fills the stage's own points up to 14, in rows of five, 1.5 apart. For i = 7 the
            // column is 2 and the row 1: position (0, 17.5), kind "Pailer". The new points borrow
            // conditions, group and commands from the first, so the section must have at least
            // one.
            for (var i = points.Count; i < Enemies; i++)
            {
                var point = new SpawnPoint(EntityId.Invalid)
                {
                    SpawnConditionIdList = points[0].SpawnConditionIdList,
                    SpawnAIGroupId = points[0].SpawnAIGroupId,
                    Position = new Vec2(i % 5 * 1.5f - 3, 16 + i / 5 * 1.5f),
                    Direction = new Vec2(0, -1),
                    SpawnData = new SpawnData { SpawnTemplateId = kinds[i % kinds.Length] },
                };
                point.InitConditionCommand(null, points[0].CommandIdList);
                points.Add(point);
            }
            run.Start();
            run.Input.SetAutoUse(true);
            return run.Battle;
        }

        private static void Protect(Battle battle)
        {
            // With fewer or more enemies the numbers would describe another load, so the run stops
            // rather than report them.
            if (battle.EnemyGroup.AliveCharacters.Count != Enemies)
                throw new InvalidOperationException($"{battle.EnemyGroup.AliveCharacters.Count} enemies came instead of {Enemies}.");
            foreach (var character in battle.AllAliveCharacters)
                character.AddStatus(new StatusParams(HeroStatus.Immortal, false));
        }

        /// <summary>One that is shot at loses its protection.</summary>
        private static void Replace(Battle battle, int round)
        {
            // Round and remainder pick the student, so the choice is the same in every run: with
            // four alive, round 5 takes index 1. If that one has no character as its main target,
            // nobody loses protection.
            var team = battle.PlayerGroup.AliveCharacters;
            (team[round % team.Count].MainTarget as Battles.Character)?.RemoveStatus(HeroStatus.Immortal);
            var points = battle.Ground.Stage.Sections[0].AllEnemySpawnPoints;
            // The newcomer is protected on arrival, as Protect ran long before it came.
            battle.GroundEntitySpawner.SpawnEntity(points[round % points.Count], 0,
                character => character.AddStatus(new StatusParams(HeroStatus.Immortal, false)));
        }
    }
}
