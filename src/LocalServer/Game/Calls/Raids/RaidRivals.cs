namespace Zorv.LocalServer;

/// <summary>
/// The other players of a raid's season, made up by rule. The neighbours are among them as soon as they are strong enough. They get better
/// from day to day, and no two have the same points.
/// </summary>
internal static class RaidRivals
{
    public const int Count = 300;

    private const long FirstStranger = 900_001_001;

    /// <summary>Points are multiples of it, but for the number that tells players apart.</summary>
    private const int Step = 512;

    /// <summary>Which part of all players ends below each difficulty, from the easiest on.</summary>
    private static readonly double[] Below = [0.3, 0.62, 0.86, 0.97];

    private static readonly string[] StrangersNames = Names();

    private sealed record Rival(long Account, string Name, int Level, long Student, double Skill);

    private static string[] Names()
    {
        using var text = new StreamReader(typeof(RaidRivals).Assembly.GetManifestResourceStream("Strangers.txt")!);
        var lines = text.ReadToEnd().Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries)
            .Where(static line => !line.StartsWith('#')).Select(static line => line.Split(' ')).ToArray();
        return [.. lines.Chunk(2).SelectMany(static pair => pair[0].SelectMany(_ => pair[1], static (first, second) => first + second))];
    }

    /// <summary>A number between 0 and 1 that is always the same for the same two.</summary>
    private static double Chance(long one, long other)
    {
        var mixed = unchecked((ulong)(one * 0x9E3779B97F4A7C1 + other + 1) * 0xBF58476D1CE4E5B9);
        return ((mixed ^ mixed >> 31) * 0x94D049BB133111EB >> 11) / (double)(1UL << 53);
    }

    private static IEnumerable<Rival> All(RaidSeasonInfo season, int lowestLevel)
    {
        var students = Students().ToList();
        var neighbours = Neighbour.All.Where(who => who.LevelAt(season.SeasonStart) >= lowestLevel).ToList();
        foreach (var who in neighbours)
            yield return new(who.Account, who.Name, who.LevelAt(season.SeasonStart), who.Favourite,
                1 - who.Place / (double)(Neighbour.All.Count + 1));
        for (var i = 0; i < Count - neighbours.Count; i++)
        {
            // Where the same one stands in each season, more or less.
            var skill = Chance(i, 0);
            yield return new(FirstStranger + i, StrangersNames[i * 37 % StrangersNames.Length], lowestLevel + (int)(skill * 24),
                students.Count > 0 ? students[i * 7 % students.Count] : 0, skill * 0.8 + Chance(i, season.Id) * 0.2);
        }
    }

    private static IEnumerable<long> Students() => DataManager.Need<CharacterData>().GetCharacterIdsByStudentAndReleaseFilter().Order();

    public static List<RaidRankingPage> At(RaidSeasonInfo season, DateTime now)
    {
        var raids = DataManager.Need<RaidData>();
        var groups = season.OpenRaidBossGroup.ToDictionary(static group => group,
            group => raids.GetStageList(season.ContentType, group).OrderBy(static stage => stage.Difficulty).ToArray());
        var lowest = groups.Values.SelectMany(static stages => stages).Select(static stage => LevelOf(stage)).DefaultIfEmpty(1).Min();
        var length = season.SeasonEnd - season.SeasonStart;
        var passed = now >= season.SeasonEnd || length <= TimeSpan.Zero ? 1 : (now - season.SeasonStart) / length;
        var pages = new List<RaidRankingPage>(Count);
        foreach (var (index, rival) in All(season, lowest).Index())
        {
            // All begin by the end of the first day.
            var begin = Chance(index, season.Id + 1000) * 0.2;
            var progress = Math.Clamp((passed - begin) / (1 - begin), 0, 1);
            if (passed < begin)
                continue;
            var page = new RaidRankingPage { Account = rival.Account, Name = rival.Name, Level = rival.Level, Student = rival.Student };
            foreach (var (group, stages) in groups)
                if (stages.Length > 0)
                    page.Points[group] = Points(stages, rival.Skill, progress) + (page.Points.Count == 0 ? index : 0);
            pages.Add(page);
        }
        return pages;
    }

    private static int LevelOf(RaidStageInfo stage) =>
        DataManager.Need<GroundData>().TryGetValue(stage.GroundId, out var ground) ? (int)ground.LevelBoss : 1;

    /// <summary>From the easiest stage up to the one that suits the player's skill, and faster there.</summary>
    private static long Points(RaidStageInfo[] stages, double skill, double progress)
    {
        var last = Math.Min(stages.Length - 1, Below.Count(bound => skill >= bound));
        var way = progress * (last + 1);
        var stage = stages[Math.Min(last, (int)way)];
        var speed = Math.Clamp(way - (int)way, 0, 1) * 0.3 + skill * 0.5;
        if (way >= last + 1)
            speed = 0.3 + skill * 0.5;
        var slowest = stage.DefaultClearScore + stage.HPPercentScore;
        return (slowest + (long)((stage.MaximumScore - slowest) * speed)) / Step * Step + Step;
    }

    /// <summary>The teams of a best room: what a player of that level has, by turns.</summary>
    public static List<RaidTeamSettingDB> Teams(RaidRankingPage rival, EchelonType type)
    {
        var characters = DataManager.Need<CharacterData>();
        var students = Students().Select(characters.GetCharacterData).ToLookup(static row => row.SquadType);
        var (main, support) = (Turn(students[SquadType.Main]), Turn(students[SquadType.Support]));
        return
        [
            .. Enumerable.Range(0, 2).Where(attempt => main.Skip(attempt * 4).Any()).Select(attempt => new RaidTeamSettingDB
            {
                AccountId = rival.Account,
                TryNumber = attempt + 1,
                EchelonType = type,
                MainCharacterDBs = Members(main, attempt * 4, 4),
                SupportCharacterDBs = Members(support, attempt * 2, 2),
            }),
        ];

        List<CharacterExcel> Turn(IEnumerable<CharacterExcel> rows)
        {
            var all = rows.ToList();
            var start = all.Count == 0 ? 0 : (int)(rival.Account % all.Count);
            return [.. all.Skip(start), .. all.Take(start)];
        }

        List<RaidCharacterDB> Members(List<CharacterExcel> rows, int from, int count) =>
        [
            .. rows.Skip(from).Take(count).Select((row, slot) => new RaidCharacterDB
            {
                UniqueId = row.Id,
                StarGrade = Math.Min(5, row.DefaultStarGrade + rival.Level / 12),
                Level = rival.Level,
                SlotIndex = slot,
                AccountId = rival.Account,
            }),
        ];
    }
}
