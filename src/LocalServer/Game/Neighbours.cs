using Zorv.Accounts;

namespace Zorv.LocalServer;

/// <summary>
/// Other players, made up by rule: every server has the same ones, and they have minds of their own.
/// </summary>
internal sealed record Neighbour(int Index, string Name, string Comment, int Level)
{
    /// <summary>Above every number that a real account gets.</summary>
    private const long FirstAccount = 900_000_001;

    private static readonly (string Name, string Comment)[] Cast =
    [
        ("Harbourlight", "매일 저녁 들러요"), ("물수제비", "친구 환영!"), ("Kettle", "コーヒーはいかが"), ("모래시계", "천천히 즐기는 중"), ("灯台もり", "夜更かししています"),
        ("Saltwind", "레이드 같이 해요"), ("종이배", "선물은 케이크로"), ("Pebble", "はじめました"), ("まどべの席", "のんびり更新"), ("Oar & Anchor", "출석은 꼭!"),
    ];

    public static readonly IReadOnlyList<Neighbour> All = [.. Cast.Select(static (who, i) =>
        new Neighbour(i, who.Name, who.Comment, 4 + i * i * 2 / 3 + i * 3))];

    public long Account => FirstAccount + Index;

    /// <summary>These two ask by themselves.</summary>
    public bool Asks => Index >= All.Count - 2;

    /// <summary>The others think about a request for a while.</summary>
    public TimeSpan Patience => Index % 2 == 0 ? TimeSpan.Zero : TimeSpan.FromMinutes(10 * Index);

    public static Neighbour? Find(long account) =>
        account >= FirstAccount && account < FirstAccount + All.Count ? All[(int)(account - FirstAccount)] : null;

    private static List<long> Students => [.. DataManager.Need<CharacterData>().GetCharacterIdsByStudentAndReleaseFilter().Order()];

    public long Favourite => Students is { Count: > 0 } students ? students[Index * 3 % students.Count] : 0;

    private DateTime LastSeen(DateTime now) => now.Date.AddHours(Index * 2) is var seen && seen > now ? seen.AddDays(-1) : seen;

    public FriendDB ToFriend(DateTime now) => new()
    {
        AccountId = Account,
        Level = Level,
        Nickname = Name,
        LastConnectTime = LastSeen(now),
        RepresentCharacterUniqueId = Favourite,
        FriendCount = 3 + Index,
        AttachmentDB = new() { AccountId = Account },
    };

    /// <summary>Stages are won in their order, a new one every other level.</summary>
    public FriendGetFriendDetailedInfoResponse ToDetails() => new()
    {
        Nickname = Name,
        Level = Level,
        Comment = Comment,
        FriendCount = 3 + Index,
        FriendCode = Codes.Of(Account),
        RepresentCharacterUniqueId = Favourite,
        CharacterCount = Math.Min(Students.Count, 4 + Index),
        LastNormalCampaignClearStageId = Cleared(StageDifficulty.Normal, Level / 2),
        LastHardCampaignClearStageId = Cleared(StageDifficulty.Hard, Level / 2 - 6),
        AssistCharacterDBs = [.. Lent(EchelonType.Raid)],
    };

    private static long? Cleared(StageDifficulty difficulty, int count)
    {
        var campaign = DataManager.Need<CampaignData>();
        return campaign.GetAllStage().Where(row => campaign.GetStageInfo(row.Id)?.StageDifficulty == difficulty)
            .Select(static row => (long?)row.Id)
            .Order().Take(Math.Max(0, count)).LastOrDefault();
    }

    /// <summary>Two students for each kind of battle in which others may help.</summary>
    public IEnumerable<AssistCharacterDB> Lent(EchelonType type) => type is not (EchelonType.Raid or EchelonType.TimeAttack) ? []
        : Students.Skip(Index % Math.Max(1, Students.Count)).Take(2).Select((student, slot) => ToAssist(student, slot, type));

    private AssistCharacterDB ToAssist(long student, int slot, EchelonType type)
    {
        var grade = DataManager.Need<CharacterData>().TryGetCharacterData(student, out var row) ? row.DefaultStarGrade : 1;
        var skill = Math.Clamp(Level / 10, 1, 5);
        var number = Account * 10 + (type == EchelonType.Raid ? 0 : 5) + slot;
        return CharacterDBFactory.CreateAssist(number, student, grade, Level, 0, Math.Max(1, Level / 5), 0, skill, skill, skill, skill,
            skill, false, false, Account, Name, AssistRelation.Friend, null, null, [], type, slot + 1);
    }
}
