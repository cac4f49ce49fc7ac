namespace Zorv.Accounts;

/// <summary>The player's identity, level and profile.</summary>
public sealed class AccountInfo : IAccountPart
{
    /// <summary>Stands beside the player's name until a student was chosen.</summary>
    private const long UnknownCharacter = 10000;

    private static readonly (int Level, string Name)[] LevelMilestones =
        [.. new[] { 5, 10, 20, 30, 40, 50, 60, 70, 73, 75, 80, 83 }.Select(static level => (level, $"role_level_{level}"))];

    public long AccountServerId { get; set; }

    /// <summary>Stamped on every request; null before the login.</summary>
    public SessionKey? SessionKey { get; set; }

    public string Nickname { get; set; } = "";

    public string Callname { get; set; } = "";

    public DateTime BirthDay { get; set; }

    public string DevId { get; set; } = "";

    public AccountState State { get; set; }

    /// <summary>0 before the first record.</summary>
    public int Level { get; set; }

    /// <summary>Since the level began.</summary>
    public long Exp { get; set; }

    public string Comment { get; set; } = "";

    public int RepresentCharacterServerId { get; set; }

    public long MemoryLobbyId { get; set; }

    /// <summary>Null until the player was rewarded for linking the publisher's account.</summary>
    public DateTime? LinkRewardDate { get; set; }

    public List<long> TutorialCompletionIds { get; set; } = [];

    /// <summary>What the player tells the support.</summary>
    public string EncryptedUID { get; set; } = "";

    public AccountDB? AccountDB { get; set; }

    public int LobbyMode => AccountDB?.LobbyMode ?? 0;

    public long RepresentCharacterUniqueId =>
        ZorvAccount.Instance.CharacterInventory.Find(RepresentCharacterServerId)?.UniqueId ?? UnknownCharacter;

    /// <summary>The birthday and the call name stay: only some answers bring them.</summary>
    public void Initialize()
    {
        AccountServerId = 0;
        SessionKey = null;
        Nickname = "";
        DevId = "";
        State = AccountState.WaitingSignIn;
        Level = 0;
        Exp = 0;
        Comment = "";
        RepresentCharacterServerId = 0;
        MemoryLobbyId = 0;
        TutorialCompletionIds = [];
        EncryptedUID = "";
    }

    public void Clear() => Initialize();

    /// <summary>What a login leaves alone. The session is that of the account that enters.</summary>
    public void Forget()
    {
        Callname = "";
        BirthDay = default;
        LinkRewardDate = null;
        AccountDB = null;
    }

    public void SyncAccountInfo(SessionKey? sessionKey, AccountDB? accountDB)
    {
        if (accountDB == null)
            return;
        SessionKey = sessionKey ?? SessionKey;
        // The first record of a login is no progress.
        if (Level != 0)
            ReportMilestones(LevelMilestones, Level, accountDB.Level);
        AccountDB = accountDB;
        AccountServerId = accountDB.ServerId;
        Nickname = accountDB.Nickname ?? "";
        Callname = accountDB.CallName ?? "";
        BirthDay = accountDB.BirthDay;
        DevId = accountDB.DevId ?? "";
        State = accountDB.State;
        Level = accountDB.Level;
        Exp = accountDB.Exp;
        Comment = accountDB.Comment ?? "";
        RepresentCharacterServerId = accountDB.RepresentCharacterServerId;
        MemoryLobbyId = accountDB.MemoryLobbyUniqueId;
        LinkRewardDate = accountDB.LinkRewardDate;
        // Neither students nor vehicles outgrow the player.
        foreach (var character in ZorvAccount.Instance.CharacterInventory.All.Concat(ZorvAccount.Instance.TSSInventory.All))
            character.MaxLevel = Level;
    }

    /// <summary>Changes the profile. The answer brings the new record.</summary>
    public void CheckCommentRepresentativeToSync(string newComment, long newRepresentative)
    {
        if (newComment == Comment && newRepresentative == RepresentCharacterServerId)
            return;
        NetworkTaskManager.Send(new AccountSetRepresentCharacterIdAndCommentNetworkTask
        {
            Req = new()
            {
                Comment = newComment,
                RepresentCharacterServerId = (int)newRepresentative,
            },
        });
        var characters = ZorvAccount.Instance.CharacterInventory;
        if (newRepresentative == RepresentCharacterServerId || characters.Find(newRepresentative) is not CharacterObject next
            || characters.Find(RepresentCharacterServerId) is not CharacterObject last)
            return;
        NetworkTaskManager.Send(new ScenarioAccountStudentChangeNetworkTask
        {
            AccountStudent = next.UniqueId,
            AccountStudentBefore = last.UniqueId,
        });
    }

    /// <summary>Tells the publisher of each mark between two counts, the lowest first.</summary>
    internal void ReportMilestones((int Count, string Name)[] milestones, int before, int after)
    {
        var parameters = new Dictionary<string, string> { ["user_id"] = $"{AccountServerId}" };
        foreach (var (count, name) in milestones)
            if (before < count && after >= count)
                PlatformServiceManager.Instance.CurrentPlatformService?.ReportUserEvent(name, parameters);
    }

    private AccountLevelExcel LevelRow =>
        DataManager.Get<AccountExpInfoData>() is AccountExpInfoData levels && levels.TryGetValue(Level, out var row) ? row : default;

    /// <summary>0 at the last level, which needs none.</summary>
    public float GetCurrentExpRatio() => LevelRow is { IsEmpty: false, Exp: > 0 } row ? (float)Exp / row.Exp : 0;

    public bool IsMaxLevelExp() => DataManager.Need<AccountExpInfoData>().IsMaxLevelExp(Level, Exp);

    public string GetCurrentExpString() => LevelRow is { IsEmpty: false } row ? $"{Exp}/{row.Exp}" : "";
}
