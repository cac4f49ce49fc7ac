namespace Zorv.Accounts;

/// <summary>One of the account's teams. Without a record as long as the server never sent one.</summary>
public class EchelonObject
{
    public EchelonObject()
    {
    }

    public EchelonObject(EchelonDB db) => DB = db;

    /// <summary>A team that a stage lends. A negated character id stands for its member, whom the player need not own.</summary>
    public EchelonObject(FixedEchelonData fixedEchelonData)
    {
        var row = DataManager.Need<FixedEchelonSettingData>().GetData(fixedEchelonData.FixedEchelonSettingId);
        DB = new EchelonDB(ZorvAccount.Instance.AccountInfo.SessionKey?.AccountServerId ?? 0) { EchelonNumber = fixedEchelonData.EchelonId };
        for (var i = 0; i < row.MainCharacterIDLength; i++)
            DB.MainSlotServerIds[i] = -row.MainCharacterID(i);
        for (var i = 0; i < row.SupportCharacterIDLength; i++)
            DB.SupportSlotServerIds[i] = -row.SupportCharacterID(i);
        DB.LeaderServerId = DB.MainSlotServerIds[row.MainLeaderSlot];
    }

    public EchelonDB? DB { get; }
}

/// <summary>All teams of the account: by content and number, and those that the current stage lends.</summary>
public class EchelonListObject
{
    private readonly Dictionary<EchelonType, List<EchelonObject>> container = [];
    private readonly Dictionary<long, EchelonObject> fixedEchelons = [];

    public EchelonListObject() => Initialize();

    public void Initialize()
    {
        container.Clear();
        foreach (var type in Enum.GetValues<EchelonType>())
            if (type != EchelonType.None)
                container.Add(type, [.. Enumerable.Range(0, CountOf(type)).Select(_ => new EchelonObject())]);
    }

    private static int CountOf(EchelonType type) => type switch
    {
        EchelonType.ArenaAttack or EchelonType.ArenaDefence => 1,
        EchelonType.WeekDungeonChaserA or EchelonType.WeekDungeonChaserB or EchelonType.WeekDungeonChaserC or EchelonType.WeekDungeonBlood or EchelonType.WeekDungeonFindGift => 1,
        EchelonType.SchoolDungeonA or EchelonType.SchoolDungeonB or EchelonType.SchoolDungeonC => 1,
        _ => 4,
    };

    /// <summary>The first has the number 1.</summary>
    public EchelonObject GetEchelon(EchelonType echelonType, long entityId) => container[echelonType][checked((int)(entityId - 1))];

    public EchelonObject? GetFixedEchelon(long entityId) => fixedEchelons.GetValueOrDefault(entityId);

    public void Sync(EchelonDB db)
    {
        if (db.EchelonType != EchelonType.None)
            container[db.EchelonType][checked((int)(db.EchelonNumber - 1))] = new EchelonObject(db);
    }

    public void SetFixedEchelonObject(StoryStrategyStageInfo stageInfo) => SetFixedEchelons(stageInfo.FixedEchelonDataList ?? []);

    public void SetFixedEchelonObject(long fixedEchelonId) => SetFixedEchelons([new FixedEchelonData(1, fixedEchelonId, 0)]);

    private void SetFixedEchelons(FixedEchelonData[] echelons)
    {
        fixedEchelons.Clear();
        foreach (var echelon in echelons)
            fixedEchelons.Add(echelon.EchelonId, new EchelonObject(echelon));
    }
}
