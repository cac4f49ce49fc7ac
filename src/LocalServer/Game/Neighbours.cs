using System.Globalization;

namespace Zorv.LocalServer;

internal enum Temper
{
    Calm,
    Eager,
    Shy,
    Proud,
    Merry,
}

/// <summary>
/// Other players, made up in Neighbours.txt, which also tells what each column means: every server has the same ones, and they have
/// minds of their own.
/// </summary>
internal sealed record Neighbour(int Index, string Name, Language Language, long Student, int FirstLevel, int Yearly, int Place, int Club,
    Temper Temper, string Comment)
{
    /// <summary>Above every number that a real account gets.</summary>
    private const long FirstAccount = 900_000_001;

    private const int HighestLevel = 60;

    private static readonly DateTime FirstDay = new(2026, 1, 1);

    public static readonly IReadOnlyList<Neighbour> All = Read();

    private static Neighbour[] Read()
    {
        using var text = new StreamReader(typeof(Neighbour).Assembly.GetManifestResourceStream("Neighbours.txt")!);
        return
        [
            .. text.ReadToEnd().Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries)
                .Where(static line => !line.StartsWith('#')).Select(static (line, index) => Parse(line.Split(" | "), index)),
        ];
    }

    private static Neighbour Parse(string[] cells, int index) => new(index, cells[0], Enum.Parse<Language>(cells[1]), Number(cells[2]),
        Number(cells[3]), Number(cells[4]), Number(cells[5]), Number(cells[6]), Enum.Parse<Temper>(cells[7]), cells[8]);

    private static int Number(string cell) => int.Parse(cell, CultureInfo.InvariantCulture);

    private double GrownTo(DateTime now) =>
        Math.Clamp(FirstLevel + (now - FirstDay).TotalDays / 365 * Yearly, FirstLevel, HighestLevel);

    public int LevelAt(DateTime now) => (int)GrownTo(now);

    /// <summary>On the way to the next level.</summary>
    public long ExpAt(DateTime now) =>
        (long)(GrownTo(now) % 1 * DataManager.Need<AccountExpInfoData>().GetRequiredExpToLevelUp(LevelAt(now)));

    public long Account => FirstAccount + Index;

    /// <summary>These two ask by themselves.</summary>
    public bool Asks => Index is 8 or 9;

    /// <summary>The others think about a request for a while.</summary>
    public TimeSpan Patience => Index % 2 == 0 ? TimeSpan.Zero : TimeSpan.FromMinutes(10 * (Index % 10));

    public static Neighbour? Find(long account) =>
        account >= FirstAccount && account < FirstAccount + All.Count ? All[(int)(account - FirstAccount)] : null;

    private static List<long> Students => [.. DataManager.Need<CharacterData>().GetCharacterIdsByStudentAndReleaseFilter().Order()];

    public long Favourite => Students is { Count: > 0 } students ? students[Math.Max(0, students.IndexOf(Student))] : 0;

    /// <summary>The favourite first.</summary>
    public IEnumerable<long> StudentsByLiking()
    {
        var students = Students;
        return students.Concat(students).Skip(Math.Max(0, students.IndexOf(Student))).Take(students.Count);
    }

    /// <summary>The arena's door opens to them at the player's level, too.</summary>
    public bool KnowsArena(DateTime now) => LevelAt(now) >= 11;

    private DateTime LastSeen(DateTime now) => now.Date.AddHours(Index * 2 % 24) is var seen && seen > now ? seen.AddDays(-1) : seen;

    public FriendDB ToFriend(DateTime now) => new()
    {
        AccountId = Account,
        Level = LevelAt(now),
        Nickname = Name,
        LastConnectTime = LastSeen(now),
        RepresentCharacterUniqueId = Favourite,
        FriendCount = 3 + Index,
        AttachmentDB = new() { AccountId = Account },
    };

    /// <summary>Stages are won in their order, a new one every other level.</summary>
    public FriendGetFriendDetailedInfoResponse ToDetails(DateTime now) => new()
    {
        Nickname = Name,
        Level = LevelAt(now),
        Comment = Comment,
        FriendCount = 3 + Index,
        FriendCode = Codes.Of(Account),
        RepresentCharacterUniqueId = Favourite,
        CharacterCount = Math.Min(Students.Count, 4 + Index),
        LastNormalCampaignClearStageId = Cleared(StageDifficulty.Normal, LevelAt(now) / 2),
        LastHardCampaignClearStageId = Cleared(StageDifficulty.Hard, LevelAt(now) / 2 - 6),
        AssistCharacterDBs = [.. new[] { EchelonType.Raid, EchelonType.TimeAttack, EchelonType.EventContent }.SelectMany(type => Lent(type, now))],
    };

    private static long? Cleared(StageDifficulty difficulty, int count)
    {
        var campaign = DataManager.Need<CampaignData>();
        // Neither lessons nor what waits behind a won chapter.
        return campaign.AllChapters.SelectMany(chapter => chapter.GetNonExtraStageIds(difficulty) ?? [])
            .Select(static id => (long?)id).Order().Take(Math.Max(0, count)).LastOrDefault();
    }

    /// <summary>Two students for each kind of battle in which others may help; the favourite is one of them.</summary>
    public IEnumerable<AssistCharacterDB> Lent(EchelonType type, DateTime now)
    {
        if (type is not (EchelonType.Raid or EchelonType.TimeAttack or EchelonType.EventContent))
            return [];
        return StudentsByLiking().Take(2).Select((student, slot) => ToAssist(student, slot, type, LevelAt(now)));
    }

    private AssistCharacterDB ToAssist(long student, int slot, EchelonType type, int level)
    {
        var grade = DataManager.Need<CharacterData>().TryGetCharacterData(student, out var row) ? row.DefaultStarGrade : 1;
        var skill = Math.Clamp(level / 10, 1, 5);
        var number = Account * 10 + type switch { EchelonType.Raid => 0, EchelonType.TimeAttack => 5, _ => 2 } + slot;
        return CharacterDBFactory.CreateAssist(number, student, grade, level, 0, Math.Max(1, level / 5), 0, skill, skill, skill, skill,
            skill, false, false, Account, Name, AssistRelation.Friend, null, null, [], type, slot);
    }
}
