/*
 * Turns the rows of eight board-game tables into dictionaries and answers lookups on them.
 * LoadAllTablesFromAsset asks for the tables, LoadDataFromTables builds a record from each row and
 * indexes it, and DataPreprocessing then hands RawDataPath to the maps, so it needs the filled
 * themaInfoDic. The queries read only these dictionaries: those with a full key look it up
 * directly, while the others scan the keys or values on each call. A miss is told by false, null,
 * -1 or an empty result, not by an exception.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Data;

/// <summary>The board game with dice. It is loaded by the screens that need it.</summary>
public class MiniGameTableBoardData : DataBase, IRawDataReader
{
    private Dictionary<long, TBGSeasonInfo> seasonInfoDic = [];
    /// <summary>
    /// The type is part of the key, so a normal and a hidden map can share one index within an
    /// event.
    /// </summary>
    private Dictionary<(long EventContentId, int Index, TBGThemaType Type), TBGThemaInfo> themaInfoDic = [];
    private Dictionary<long, TBGObjectInfo> objectInfoDic = [];
    private Dictionary<(long EventContentId, long Group), List<TBGDiceInfo>> diceInfoDic = [];
    private Dictionary<long, TBGItemInfo> itemInfoDic = [];
    private Dictionary<long, TBGEncounterInfo> encounterInfoDic = [];
    private Dictionary<long, TBGEncounterOptionInfo> encounterOptionInfoDic = [];
    /// <summary>
    /// Each list must run in ascending ThemaRound, because TryGetThemaRewardInfo takes the first
    /// match it meets.
    /// </summary>
    private Dictionary<(long EventContentId, long Thema, MiniGameTBGThemaRewardType Type), List<TBGThemaRewardInfo>> themaRewardInfoDic = [];

    /// <summary>Set by tools only: then maps are read here.</summary>
    public string RawDataPath { get; set; } = "";

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<MinigameTBGSeasonExcelTable>();
        LoadTableFromAsset<MinigameTBGThemaExcelTable>();
        LoadTableFromAsset<MinigameTBGObjectExcelTable>();
        LoadTableFromAsset<MinigameTBGDiceExcelTable>();
        LoadTableFromAsset<MinigameTBGItemExcelTable>();
        LoadTableFromAsset<MinigameTBGEncounterExcelTable>();
        LoadTableFromAsset<MinigameTBGEncounterOptionExcelTable>();
        LoadTableFromAsset<MiniGameTBGThemaRewardExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        // ToDictionary throws on a repeated key, so a second season row for the same event stops
        // the load. The same holds for the other tables indexed this way; only dice and rewards
        // may have several rows to a key.
        seasonInfoDic = DataManager.GetTable<MinigameTBGSeasonExcelTable>().Rows()
            .ToDictionary(row => row.EventContentId, row => new TBGSeasonInfo(row));
        themaInfoDic = DataManager.GetTable<MinigameTBGThemaExcelTable>().Rows()
            .ToDictionary(row => (row.EventContentId, row.ThemaIndex, row.ThemaType), row => new TBGThemaInfo(row));
        objectInfoDic = DataManager.GetTable<MinigameTBGObjectExcelTable>().Rows()
            .ToDictionary(row => row.UniqueId, row => new TBGObjectInfo(row));
        // The row's DiceGroup is an int; the cast makes the tuple match the dictionary's long key.
        diceInfoDic = DataManager.GetTable<MinigameTBGDiceExcelTable>().Rows()
            .ListsBy(row => (row.EventContentId, (long)row.DiceGroup), row => new TBGDiceInfo(row));
        itemInfoDic = DataManager.GetTable<MinigameTBGItemExcelTable>().Rows()
            .ToDictionary(row => row.UniqueId, row => new TBGItemInfo(row));
        encounterInfoDic = DataManager.GetTable<MinigameTBGEncounterExcelTable>().Rows()
            .ToDictionary(row => row.UniqueId, row => new TBGEncounterInfo(row));
        encounterOptionInfoDic = DataManager.GetTable<MinigameTBGEncounterOptionExcelTable>().Rows()
            .ToDictionary(row => row.UniqueId, row => new TBGEncounterOptionInfo(row));
        // Sorting has to come before grouping: it is what puts the nearest round first in a list
        // when several could answer.
        themaRewardInfoDic = DataManager.GetTable<MiniGameTBGThemaRewardExcelTable>().Rows().Select(row => new TBGThemaRewardInfo(row))
            .OrderBy(reward => reward.ThemaRound)
            .ListsBy(reward => (reward.EventContentId, reward.ThemaUniqueId, reward.RewardType));
    }

    public override void DataPreprocessing()
    {
        // RawDataPath must be set before this runs. While it is empty, LoadMapData does nothing
        // and each map is read when its HexaMapData is first asked for.
        foreach (var thema in themaInfoDic.Values)
            thema.LoadMapData(RawDataPath);
    }

    public bool TryGetSeasonInfo(long eventContentId, [NotNullWhen(true)] out TBGSeasonInfo? seasonInfo) =>
        seasonInfoDic.TryGetValue(eventContentId, out seasonInfo);

    // Maps. Hidden ones count in the order of play.

    public bool TryGetThemaInfo(long eventContentId, int themaIndex, TBGThemaType themaType,
        [NotNullWhen(true)] out TBGThemaInfo? themaInfo) =>
        themaInfoDic.TryGetValue((eventContentId, themaIndex, themaType), out themaInfo);

    /// <summary>0 for an event without maps.</summary>
    public int GetInitialHexaMapThemaIndex(long eventContentId) => IndexesOf(eventContentId).DefaultIfEmpty().Min();

    /// <summary>-1 after the last.</summary>
    public int GetNextHexaMapThemaIndex(long eventContentId, int preivousThemaIndex) =>
        IndexesOf(eventContentId).Where(index => index > preivousThemaIndex).DefaultIfEmpty(-1).Min();

    /// <summary>
    /// An index that has both a normal and a hidden map comes twice, which does no harm since the
    /// callers take the minimum. With indexes 0, 1, 1 and 2, the initial one is 0, the next after 1
    /// is 2, and after 2 there is none, so -1 is given.
    /// </summary>
    private IEnumerable<int> IndexesOf(long eventContentId) =>
        themaInfoDic.Keys.Where(key => key.EventContentId == eventContentId).Select(key => key.Index);

    /// <summary>
    /// Also true for an event without maps, since the search for a next index then falls back to
    /// -1.
    /// </summary>
    public bool IsLastThemaIndexInRound(long eventContentId, int currentThemaIndex) =>
        GetNextHexaMapThemaIndex(eventContentId, currentThemaIndex) < 0;

    /// <summary>
    /// The first call for a map may read its file. Null means either that there is no such entry or
    /// that no map was found for it.
    /// </summary>
    public TBGHexaMapData? GetHexaMapData(long eventContentId, int themaIndex, TBGThemaType themaType) =>
        TryGetThemaInfo(eventContentId, themaIndex, themaType, out var thema) ? thema.HexaMapData : null;

    public bool HasHiddenThemaMap(long eventContentId, int themaIndex) =>
        TryGetThemaInfo(eventContentId, themaIndex, TBGThemaType.Hidden, out _);

    /// <summary>The round's own reward, else the next one that repeats.</summary>
    public bool TryGetThemaRewardInfo(long eventContentId, int themaIndex, int round, MiniGameTBGThemaRewardType rewardType,
        [NotNullWhen(true)] out TBGThemaRewardInfo? rewardInfo)
    {
        // Rewards are filed under the UniqueId of the normal map, so the index is translated
        // through that one even if a hidden map shares it. A missing map or list leaves null,
        // which the searches below pass through.
        var rewards = TryGetThemaInfo(eventContentId, themaIndex, TBGThemaType.Normal, out var thema)
            ? themaRewardInfoDic.GetValueOrDefault((eventContentId, thema.UniqueId, rewardType)) : null;
        // With rewards for rounds 1 and 2 and a looping one for 5, round 2 gets its own, round 3
        // gets that of 5, and round 6 gets none, so the method returns false.
        rewardInfo = rewards?.Find(reward => reward.ThemaRound == round)
            ?? rewards?.Find(reward => reward.IsLoop && reward.ThemaRound >= round);
        return rewardInfo != null;
    }

    // What stands on the maps, and what happens there.

    public bool TryGetObjectInfo(long uniqueId, [NotNullWhen(true)] out TBGObjectInfo? objectInfo) =>
        objectInfoDic.TryGetValue(uniqueId, out objectInfo);

    public long[] GetObjectUniqueIdsByType(TBGObjectType objectType) =>
        [.. objectInfoDic.Where(pair => pair.Value.ObjectType == objectType).Select(pair => pair.Key)];

    public bool TryGetDiceInfos(long eventContentId, long diceGroup, [NotNullWhen(true)] out IReadOnlyList<TBGDiceInfo>? diceInfos)
    {
        // A group without rows has no entry, so the caller gets false and null rather than an
        // empty list.
        diceInfos = diceInfoDic.GetValueOrDefault((eventContentId, diceGroup));
        return diceInfos != null;
    }

    public IEnumerable<TBGItemInfo> GetAllItemInfos() => itemInfoDic.Values;

    public bool TryGetItemInfo(long uniqueId, [NotNullWhen(true)] out TBGItemInfo? itemInfo) =>
        itemInfoDic.TryGetValue(uniqueId, out itemInfo);

    public bool TryGetEncounterInfo(long uniqueId, [NotNullWhen(true)] out TBGEncounterInfo? encounterInfo) =>
        encounterInfoDic.TryGetValue(uniqueId, out encounterInfo);

    public bool TryGetAllEncounterInfos(long eventContentId, int themaIndex, TBGObjectType objectType,
        out IEnumerable<TBGEncounterInfo> encounterInfos)
    {
        // The query is lazy: Any below runs it up to the first match, and the caller's own loop
        // filters again from the start. ThemaIds is null when the row names no map, and the
        // comparison with true makes that a plain no, so such an encounter matches only through
        // AllThema.
        encounterInfos = encounterInfoDic.Values.Where(encounter => encounter.EventContentId == eventContentId
            && encounter.ObjectType == objectType
            && (encounter.AllThema || encounter.ThemaIds?.Contains(themaIndex) == true));
        return encounterInfos.Any();
    }

    public bool TryGetEncounterOptionInfo(long uniqueId, [NotNullWhen(true)] out TBGEncounterOptionInfo? optionInfo) =>
        encounterOptionInfoDic.TryGetValue(uniqueId, out optionInfo);

    public bool TryGetEncounterOptionInfoByOptionGroupId(long optionGroupId, out Dictionary<int, TBGEncounterOptionInfo> optionInfo)
    {
        // Built anew for each call and empty, not null, when the group is unknown. Two options of
        // a group with the same SlotIndex make ToDictionary throw.
        optionInfo = encounterOptionInfoDic.Values.Where(option => option.OptionGroupId == optionGroupId)
            .ToDictionary(option => option.SlotIndex);
        return optionInfo.Count > 0;
    }
}
