/*
 * Times the loading of the game's tables and the lookups made on them, and yields a line of text
 * for each measurement. Run writes a large world to a temporary folder, loads it twice, and then
 * has Lookups query it over and over while time and allocated bytes are counted. It is an
 * iterator, so each part runs only when the caller asks for the next line, and the folder is
 * deleted when the enumeration ends or is disposed.
 */
using System.Diagnostics;
using Zorv.Assets;
using Zorv.Data;

namespace Zorv.Bench;

/// <summary>All accessors of the running game over the large world, and what a character asks of them.</summary>
internal static class Accessors
{
    private const int Characters = 150, Rounds = 2000;

    public static IEnumerable<string> Run()
    {
        var folder = Directory.CreateTempSubdirectory("world").FullName;
        try
        {
            LargeWorld.Write(folder);
            var reader = new BundleLogicDataReader(new TableArchiveFolder(folder));
            foreach (var run in (string[])["first", "again"])
            {
                // Both runs start with an initialized DataManager, a cleared reader cache and a
                // collected heap, so the second shows the cost once the code is compiled and the
                // files have been read before.
                DataManager.Initialize();
                reader.ClearCache();
                GC.Collect();
                TableLoader.Instance.InitializeTableReader(reader);
                // ToList makes the loaders run here, in order; the links are timed only after
                // them.
                var steps = GameTables.Loaders.Select(load => (Name: load.Method.GetGenericArguments()[0].Name, Seconds: Seconds(load)))
                    .ToList();
                steps.Add(("their links", Seconds(DataManager.DataPreprocessing)));
                yield return $"{run}: {GameTables.Loaders.Count} accessors in {steps.Sum(step => step.Seconds):0.00} s, the slowest "
                    + string.Join(", ", steps.OrderByDescending(step => step.Seconds).Take(6)
                        .Select(step => $"{step.Name} {step.Seconds:0.00}"));
            }

            // A character holds the names of its skill groups, so they are read once.
            var characters = DataManager.Need<CharacterData>();
            var groups = Enumerable.Range(1, Characters).Select(id => characters.GetCharacterSkillListData(id, 0, 0, false))
                .Select(row => (string[])[.. row.GetNormalSkillGroupIdArray(), .. row.GetExSkillGroupIdArray(),
                    .. row.GetPublicSkillGroupIdArray(), .. row.GetPassiveSkillGroupIdArray()]).ToArray();
            // Gets the lookups compiled before they are timed.
            Lookups(groups, 50);
            // Made before the counter is read, so that the delegate's own allocation isn't
            // counted.
            Action work = () => Lookups(groups, Rounds);
            var allocated = GC.GetAllocatedBytesForCurrentThread();
            var seconds = Seconds(work);
            allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;
            // The time is for one character: 0.3 s over 2000 rounds of 150 is 1 us. The bytes are
            // the total of all 300,000.
            yield return $"a character's stats, {groups[0].Length} skills and grades: {seconds / Rounds / Characters * 1e6:0.00} us, "
                + $"{allocated} bytes allocated by {Rounds * Characters:N0} of them (goal: 0)";
        }
        finally
        {
            DataManager.Initialize();
            Directory.Delete(folder, recursive: true);
        }
    }

    private static double Seconds(Action work)
    {
        var start = Stopwatch.GetTimestamp();
        work();
        return Stopwatch.GetElapsedTime(start).TotalSeconds;
    }

    /// <summary>
    /// Returns a sum of what it reads, so that the lookups have a use. Ids count from 1 but groups
    /// from 0, hence groups[id - 1].
    /// </summary>
    private static long Lookups(string[][] groups, int rounds)
    {
        var (characters, skills, sum) = (DataManager.Need<CharacterData>(), DataManager.Need<SkillData>(), 0L);
        for (var round = 0; round < rounds; round++)
            for (var id = 1; id <= groups.Length; id++)
            {
                // A missing entry stops the run, since a lookup that finds nothing would distort
                // the time.
                if (!characters.TryGetCharacterData(id, out var character) || !characters.TryGetTranscendence(id, out var grades))
                    throw new InvalidDataException($"Character {id} is missing.");
                var stats = characters.GetStatData(id);
                sum += character.DefaultStarGrade + stats.AttackPower1 + stats.AttackPower100 + stats.MaxHP1 + stats.DefensePower1
                    + stats.HealPower1
                    + grades.StatBonusRateAttack(0) + characters.GetMaxFavorLevel(id, 1) + characters.GetCriticalStatFactor(id)
                    + characters.GetDefenceStatFactor(id)
                    + characters.GetCharacterSkillListData(id, 5, 2, false).ExSkillTimeLineIndexLength;
                // The second argument goes round from 1 to 10: round 0 asks for 1, round 9 for 10,
                // round 10 for 1 again.
                foreach (var group in groups[id - 1])
                    sum += skills.GetData(group, 1 + round % 10) is { IsEmpty: false } skill ? skill.SkillCost
                        : throw new InvalidDataException($"{group} is missing.");
            }
        return sum;
    }
}
