namespace Zorv.Accounts;

/// <summary>Students that others lend, for the kind of team that was asked about last. They fight like the player's own.</summary>
public sealed class ClanAssistInventoryObject : InventoryObjectBase<CharacterObject>
{
    private CharacterInventoryObject.CharacterInventoryFilter filterOption = new(null, null, null, null);

    public List<CharacterObject> assistList { get; } = [];

    /// <summary>The students that the player has borrowed already.</summary>
    public List<ClanAssistRentHistoryDB> AssistRentHistoryDBs { get; } = [];

    public override CharacterInventoryObject.CharacterInventoryFilter FilterOption => filterOption;

    public override void Initialize()
    {
        base.Initialize();
        filterOption = new(null, null, null, null);
        AssistInfoListClear();
    }

    public void AssistInfoListClear()
    {
        assistList.Clear();
        AssistRentHistoryDBs.Clear();
    }

    /// <summary>The player's own are among them, and left out.</summary>
    public void Sync(List<AssistCharacterDB>? assistCharacterDBs, List<ClanAssistRentHistoryDB>? assistRentHistoryDBs)
    {
        if (assistCharacterDBs == null)
            return;
        AssistInfoListClear();
        assistList.AddRange(assistCharacterDBs.Where(static lent => lent.AccountId != ZorvAccount.Instance.AccountInfo.AccountServerId)
            .Select(static lent => new CharacterObject(lent)));
        AssistRentHistoryDBs.AddRange(assistRentHistoryDBs ?? []);
    }

    /// <summary>By the number that the student has with her owner.</summary>
    public CharacterObject? FindAssist(long serverId) => assistList.Find(lent => lent.ServerId == serverId);

    public List<CharacterObject> GetAssistList() => assistList;

    public List<CharacterObject> GetAssistList(bool filtered, bool sorted) =>
        GetList(sorted, assistList.FindAll(lent => lent.IsValid
            && (!filtered || filterOption.IsFilterEmpty || filterOption.IsShowAfterFiltering(lent))));

    protected override bool HasLevelData(int level, int tier) => DataManager.Need<CharacterData>().HasLevelExpData(level);

    protected override long GetLevelExp(int level, int tier) => DataManager.Need<CharacterData>().GetRequiredExpToLevelUp(level);
}
