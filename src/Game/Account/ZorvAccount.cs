using System.Reflection;

namespace Zorv.Accounts;

/// <summary>
/// The client's model of the player's account: one object for each matter, filled by every answer and asked by every screen.
/// It and its parts stay the same for the whole run, so a screen that holds one sees the next account's state in it.
/// </summary>
/// <remarks>The account is asked before any table is loaded: constructors touch neither tables nor `Instance`.</remarks>
public sealed partial class ZorvAccount
{
    /// <summary>Whose state the parts hold; 0 before the first login.</summary>
    private long owner;

    private ZorvAccount()
    {
    }

    public static ZorvAccount Instance { get; } = new();

    public AccountInfo AccountInfo { get; } = new();

    public AccountCurrencyInfo CurrencyInfo { get; } = new();

    public AcademyInfoComponent AcademyInfo { get; } = new();

    public AttendanceObject Attendance { get; } = new();

    public CafeInfoComponent CafeInfo { get; } = new();

    public CumulativeTimeObject CumulativeTimeRewardInfo { get; } = new();

    public CraftObject CraftObject { get; } = new();

    public ContentSaveObject ContentSaveInfo { get; } = new();

    public CharacterInventoryObject CharacterInventory { get; } = new();

    public TSSInventoryObject TSSInventory { get; } = new();

    public WeaponListObject WeaponListInfo { get; } = new();

    public GearListObject GearListInfo { get; } = new();

    public EquipmentInventoryObject EquipmentInventory { get; } = new();

    public FurnitureInventoryObject FurnitureInventory { get; } = new();

    public ItemInventoryObject ItemInventory { get; } = new();

    public EchelonListObject EchelonInfo { get; } = new();

    public FixedEchelonSettingObject FixedEchelonSetting { get; } = new();

    /// <summary>Lobbies that a memory with a student has unlocked.</summary>
    public List<MemoryLobbyDB> MemoryLobbyList { get; } = [];

    private IEnumerable<IAccountPart> Parts =>
        GetType().GetFields(BindingFlags.Instance | BindingFlags.NonPublic).Select(part => part.GetValue(this)).OfType<IAccountPart>();

    /// <summary>
    /// A login begins. What isn't named here stays: the login's answers replace it, and the same player may need the rest again.
    /// </summary>
    public void Initialize()
    {
        AcademyInfo.Initialize();
        AccountInfo.Initialize();
        Attendance.Initialize();
        CafeInfo.Initialize();
        CumulativeTimeRewardInfo.Initialize();
        CurrencyInfo.Initialize();
        CharacterInventory.Initialize();
        TSSInventory.Initialize();
        EquipmentInventory.Initialize();
        FurnitureInventory.Initialize();
        ItemInventory.Initialize();
        EchelonInfo.Initialize();
        FixedEchelonSetting.Initialize();
        MemoryLobbyList.Clear();
        AccountBillingInfo.Birth = "";
        ArenaObject.Initialize();
        MailBox.Initialize(false);
        Mission.Initialize();
        EventContentMission.Initialize();
        EventContentMiniGameMission.Initialize();
        ScenarioHistory.Initialize();
        ClanInfoObject.Initialize();
        ClanAssistInventory.Initialize();
        ChirrupInfo.Initialize();
        EventContentInfo.Initialize();
        EventContentCollection.Initialize();
        TimeAttackObject.Initialize();
        WorldRaidObject.Initialize();
        FriendInfoObject.Initialize();
        ConquestContentObject.ClearClientCache();
        EliminateRaidObject.Forget();
    }

    /// <summary>The server has named the account. Another one than the last begins with nothing of it, whatever parts there are.</summary>
    public void Enter(long accountServerId)
    {
        if (owner == accountServerId)
            return;
        owner = accountServerId;
        foreach (var part in Parts)
            part.Forget();
        MemoryLobbyList.Clear();
        ExpiryItems = null;
        ForgetDay();
    }

    internal void OnFavorRankChanged(long characterServerId, int before) => RebuildMessages(characterServerId, before);

    internal void OnArenaTeamChanged(EchelonDB team) => SyncArenaTeam(team);

    /// <summary>A student that likes the player more has more to write.</summary>
    partial void RebuildMessages(long characterServerId, int favorRankBefore);

    partial void SyncArenaTeam(EchelonDB team);

    partial void SyncIdCards(IEnumerable<IdCardBackgroundDB>? cards);
}
