namespace Zorv.Accounts;

/// <summary>
/// The client's model of the player's account: one object for each matter, filled by every answer and asked by every screen.
/// It and its parts stay the same for the whole run, so a screen that holds one sees the next account's state in it.
/// </summary>
/// <remarks>It is asked before any table is loaded: constructors touch neither tables nor `Instance`.</remarks>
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

    /// <summary>
    /// A login begins: what the last one left is gone. What only an account's own answers bring anew stays until another account enters.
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
        InitializeProgress();
    }

    /// <summary>The server has named the account. Another one than the last begins with nothing of it.</summary>
    public void Enter(long accountServerId)
    {
        if (owner == accountServerId)
            return;
        owner = accountServerId;
        WeaponListInfo.Initialize();
        GearListInfo.Initialize();
        EchelonInfo.Clear();
        CraftObject.Clear();
        ContentSaveInfo.SyncContentSaveData(null, false, null);
        ForgetProgress();
    }

    internal void OnFavorRankChanged(long characterServerId) => RebuildMessages(characterServerId);

    internal void OnArenaTeamChanged(EchelonDB team) => SyncArenaTeam(team);

    /// <summary>What the player has reached, at the beginning of a login.</summary>
    partial void InitializeProgress();

    /// <summary>What the player has reached and a login leaves alone.</summary>
    partial void ForgetProgress();

    /// <summary>A student that likes the player more has more to write.</summary>
    partial void RebuildMessages(long characterServerId);

    partial void SyncArenaTeam(EchelonDB team);

    partial void SyncIdCards(IEnumerable<IdCardBackgroundDB>? cards);
}
