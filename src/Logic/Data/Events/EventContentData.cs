/*
 * Loads the event tables and turns their rows into lookups in memory, by event id, by row id or by
 * a pair of event and feature. LoadAllTablesFromAsset brings the tables in, and LoadDataFromTables
 * then reads them through DataManager, so the two have to run in that order. The private
 * dictionaries are the state that the methods of this partial class share; some hold plain rows,
 * others hold info objects built from the rows. A new load replaces the dictionaries instead of
 * changing them, so a view taken from a property earlier keeps showing the old data.
 */
namespace Zorv.Data;

/// <summary>
/// The time-limited events. An event is known by its id and offers features, each with a season of its own.
/// What the events hold is indexed here; the questions stand in files by topic.
/// </summary>
public partial class EventContentData : DataBase, IRawDataReader
{
    private List<EventContentSeasonExcel> seasonExcels = [];
    private Dictionary<long, EventContentStageExcel> stageExcelDic = [];
    /// <summary>
    /// Keyed by the reward group, not by the event or the stage, because several rows together make
    /// up the rewards of one group.
    /// </summary>
    private Dictionary<long, List<EventContentStageRewardExcel>> stageRewardExcelDic = [];
    private List<EventContentShopInfoExcel> shopInfoExcelList = [];
    private Dictionary<long, EventContentShopExcel> shopExcels = [];
    private Dictionary<long, EventContentShopRefreshExcel> shopRefreshExcels = [];
    /// <summary>
    /// Holds built guides in spite of its name, sorted by DisplayOrder during the load.
    /// </summary>
    private Dictionary<long, List<EventContentPlayGuideInfo>> playGuideExcelDic = [];
    private Dictionary<long, List<EventContentScenarioExcel>> scenarioExcelDic = [];
    /// <summary>
    /// The same scenarios as in scenarioExcelDic, under the same keys, but as info objects. It is
    /// built from that dictionary, so a change to the rows after the load doesn't reach it.
    /// </summary>
    private Dictionary<long, List<EventContentScenarioInfo>> scenarioDic = [];
    private Dictionary<long, EventContentMissionExcel> missionExcelDic = [];
    private Dictionary<long, EventContentBuffExcel> buffExcelDic = [];
    /// <summary>
    /// Event id first, then character id: the bonus of character 10 in event 800 is under
    /// [800][10]. An event without bonus rows has no inner dictionary, so the outer lookup can miss
    /// as well.
    /// </summary>
    private Dictionary<long, Dictionary<long, EventContentCharacterBonusExcel>> characterBonusExcelDic = [];
    private Dictionary<long, Dictionary<EventContentItemType, EventContentCurrencyItemExcel>> currencyItemExcelDic = [];
    private Dictionary<long, Dictionary<long, EventContentDebuffRewardExcel>> debuffRewardExcelDic = [];
    private Dictionary<long, List<EventContentCollectionInfo>> collectionDic = [];
    /// <summary>
    /// Holds the very objects of cardShopExcelFromUniqueIdDic, grouped by event, so a change to an
    /// entry shows in both.
    /// </summary>
    private Dictionary<long, List<EventContentCardShopInfo>> cardShopExcelDic = [];
    private Dictionary<long, EventContentCardShopInfo> cardShopExcelFromUniqueIdDic = [];
    /// <summary>
    /// The key needs all three values, because one character can stand differently in two features
    /// of the same event.
    /// </summary>
    private Dictionary<(long, EventContentType, long), EventContentSpineDialogOffsetExcel> spineDialogOffsetExcelDic = [];
    private Dictionary<long, EventContentSpecialOperationInfo> specialOperationInfos = [];
    private Dictionary<long, EventContentLocationExcel> locationExcels = [];
    private Dictionary<long, EventContentZoneExcel> zoneExcels = [];
    /// <summary>
    /// Keyed by FortuneGachaGroupId, while the next two are keyed by event id. To get from an event
    /// to its infos, take the event's shop entries and look up their FortuneGachaGroupId here.
    /// </summary>
    private Dictionary<long, EventContentFortuneGachaInfo> fortuneGachaInfoDict = [];
    private Dictionary<long, List<EventContentFortuneGachaShopInfo>> fortuneGachaShopInfoDict = [];
    private Dictionary<long, EventContentFortuneGachaModifyInfo> fortuneGachaModifyDict = [];
    private Dictionary<long, List<EventContentChangeInfo>> changeDataDic = [];
    /// <summary>
    /// The key is the event id of a change row and the value is its RewardId, whatever the name
    /// suggests: look up by event and expect a reward id.
    /// </summary>
    private Dictionary<long, long> SubEventSeasonByEntranceItemId = [];
    private Dictionary<long, List<EventContentChangeScenarioExcel>> eventContentChangeScenarioExcelDic = [];
    /// <summary>
    /// An event can have a season for several features, so the event id alone is no key; the
    /// feature type completes it.
    /// </summary>
    private Dictionary<(long EventContentId, EventContentType Type), EventContentSeasonInfo> seasonInfos = [];
    /// <summary>
    /// A selection of the objects in seasonInfos, for lookups that know only the event id. That
    /// works because a sub event may have just one season marked as such.
    /// </summary>
    private Dictionary<long, EventContentSeasonInfo> subSeasonInfos = [];
    private Dictionary<long, EventContentMissionInfo> missionInfoDic = [];
    private Dictionary<long, EventContentSpoilerPopupExcel> spoilerPopupExcelDic = [];
    private Dictionary<(long, EventContentType), EventContentLobbyMenuExcel> lobbyMenuExcelDic = [];
    private Dictionary<long, EventContentDiceRaceInfo> diceRaceInfoDic = [];
    private Dictionary<long, List<EventContentDiceRaceEffectExcel>> diceRaceEffectDic = [];
    private Dictionary<long, List<EventContentDiceRaceNodeInfo>> diceRaceNodeInfoDic = [];
    private Dictionary<long, List<EventContentDiceRaceProbInfo>> diceRaceProbInfoDic = [];
    private Dictionary<long, List<EventContentDiceRaceLapRewardInfo>> diceRaceLapRewardInfoDic = [];
    private Dictionary<long, EventContentArchiveBannerOffsetExcel> archiveBannerOffsetExcelDic = [];
    private Dictionary<long, EventContentMiniEventTokenExcel> miniEventTokenExcelDic = [];
    private List<EventContentMiniEventShortCutExcel> miniEventShortCutExcels = [];

    /// <summary>
    /// The plain season rows in table order. SeasonInfos gives the same seasons with their dates
    /// parsed and the event's currencies and special operation worked in.
    /// </summary>
    public IReadOnlyList<EventContentSeasonExcel> SeasonExcels => seasonExcels;
    public IEnumerable<EventContentSeasonInfo> SeasonInfos => seasonInfos.Values;
    public IEnumerable<EventContentSeasonInfo> SubEventSeasonInfos => subSeasonInfos.Values;
    public IEnumerable<EventContentStageInfo> StageInfos => stageInfoDic.Values;
    public IEnumerable<long> StageUniqueIds => stageInfoDic.Keys;
    public IEnumerable<EventContentShopExcel> ShopExcels => shopExcels.Values;
    public IEnumerable<EventContentShopRefreshExcel> ShopRefreshExcels => shopRefreshExcels.Values;
    public IReadOnlyList<EventContentShopInfoExcel> ShopInfoExcels => shopInfoExcelList;
    /// <summary>
    /// The plain mission rows. EventContentMission gives the same missions as info objects, with
    /// the dates of their season filled in.
    /// </summary>
    public IEnumerable<EventContentMissionExcel> EventContentMissionExcels => missionExcelDic.Values;
    public IEnumerable<EventContentMissionInfo> EventContentMission => missionInfoDic.Values;
    public IEnumerable<EventContentLocationData> LocationData => eventContentLocationsByEventContentId.Values;
    public IEnumerable<long> LocationIds => eventContentLocationsByLocationId.Keys;
    public IEnumerable<EventContentLocationExcel> LocationExcels => locationExcels.Values;
    public IEnumerable<EventContentZoneData> ZoneData => eventContentZones.Values;
    public IEnumerable<EventContentZoneExcel> ZoneExcels => zoneExcels.Values;
    /// <summary>
    /// Gives the RewardId values of the change rows, since the dictionary has the event ids as its
    /// keys. Two events with the same reward yield that id twice.
    /// </summary>
    public IEnumerable<long> SubEventEntranceItemIds => SubEventSeasonByEntranceItemId.Values;
    /// <summary>
    /// The events that have change scenarios. It doesn't look at changeDataDic, so an event that
    /// has change steps but no scenario for them is not among these ids.
    /// </summary>
    public IEnumerable<long> EventChangeExcelByEventContentIds => eventContentChangeScenarioExcelDic.Keys;
    public IEnumerable<EventContentSpecialOperationInfo> SpecialOperationInfos => specialOperationInfos.Values;
    public IReadOnlyList<EventContentMiniEventShortCutExcel> MiniEventShortCutExcels => miniEventShortCutExcels;
    /// <summary>
    /// Hands out the index itself, not a copy: whoever adds to it or removes from it changes what
    /// all other readers see.
    /// </summary>
    public Dictionary<long, List<EventContentScenarioInfo>> ScenarioDic => scenarioDic;
    /// <summary>
    /// Fixed in code, not counted from the RefreshGroup values of the card shop rows, so new groups
    /// in the table don't change it.
    /// </summary>
    public static int CardShopRefreshGroupCount => 4;

    public string RawDataPath { get; set; } = "";

    /// <summary>
    /// Only loads; nothing is indexed here. A table that LoadDataFromTables reads needs its line in
    /// this list, so an index over a new table takes a change in both methods.
    /// </summary>
    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<EventContentSeasonExcelTable>();
        LoadTableFromAsset<EventContentStageExcelTable>();
        LoadTableFromAsset<EventContentStageRewardExcelTable>();
        LoadTableFromAsset<EventContentShopExcelTable>();
        LoadTableFromAsset<EventContentShopInfoExcelTable>();
        LoadTableFromAsset<EventContentShopRefreshExcelTable>();
        LoadTableFromAsset<EventContentPlayGuideExcelTable>();
        LoadTableFromAsset<EventContentScenarioExcelTable>();
        LoadTableFromAsset<EventContentMissionExcelTable>();
        LoadTableFromAsset<EventContentStageTotalRewardExcelTable>();
        LoadTableFromAsset<EventContentBuffExcelTable>();
        LoadTableFromAsset<EventContentBuffGroupExcelTable>();
        LoadTableFromAsset<EventContentDebuffRewardExcelTable>();
        LoadTableFromAsset<EventContentCharacterBonusExcelTable>();
        LoadTableFromAsset<EventContentCurrencyItemExcelTable>();
        LoadTableFromAsset<EventContentBoxGachaManageExcelTable>();
        LoadTableFromAsset<EventContentBoxGachaShopExcelTable>();
        LoadTableFromAsset<EventContentBoxGachaElementExcelTable>();
        LoadTableFromAsset<EventContentCollectionExcelTable>();
        LoadTableFromAsset<EventContentCardShopExcelTable>();
        LoadTableFromAsset<EventContentSpineDialogOffsetExcelTable>();
        LoadTableFromAsset<EventContentCardExcelTable>();
        LoadTableFromAsset<EventContentSpecialOperationsExcelTable>();
        LoadTableFromAsset<EventContentLocationExcelTable>();
        LoadTableFromAsset<EventContentZoneExcelTable>();
        LoadTableFromAsset<EventContentLocationRewardExcelTable>();
        LoadTableFromAsset<EventContentZoneVisitRewardExcelTable>();
        LoadTableFromAsset<EventContentMeetupExcelTable>();
        LoadTableFromAsset<EventContentFortuneGachaExcelTable>();
        LoadTableFromAsset<EventContentFortuneGachaShopExcelTable>();
        LoadTableFromAsset<EventContentFortuneGachaModifyExcelTable>();
        LoadTableFromAsset<EventContentChangeExcelTable>();
        LoadTableFromAsset<EventContentChangeScenarioExcelTable>();
        LoadTableFromAsset<EventContentSpoilerPopupExcelTable>();
        LoadTableFromAsset<EventContentLobbyMenuExcelTable>();
        LoadTableFromAsset<EventContentDiceRaceExcelTable>();
        LoadTableFromAsset<EventContentDiceRaceEffectExcelTable>();
        LoadTableFromAsset<EventContentDiceRaceNodeExcelTable>();
        LoadTableFromAsset<EventContentDiceRaceProbExcelTable>();
        LoadTableFromAsset<EventContentDiceRaceTotalRewardExcelTable>();
        LoadTableFromAsset<EventContentArchiveBannerOffsetExcelTable>();
        LoadTableFromAsset<EventContentMiniEventTokenExcelTable>();
        LoadTableFromAsset<EventContentMiniEventShortCutExcelTable>();
    }

    /// <summary>
    /// The order of the steps matters. Scenario rows come before their infos, card shop entries by
    /// id before those by event, currencies and special operations before the seasons, and the
    /// seasons before sub seasons and missions. ToDictionary throws on a repeated key, which ends
    /// the load at that step and leaves the later fields with what they held before.
    /// </summary>
    protected override void LoadDataFromTables()
    {
        seasonExcels = [.. DataManager.GetTable<EventContentSeasonExcelTable>().Rows()];
        stageExcelDic = DataManager.GetTable<EventContentStageExcelTable>().Rows().ToDictionary(row => row.Id);
        stageRewardExcelDic = DataManager.GetTable<EventContentStageRewardExcelTable>().Rows().ListsBy(row => row.GroupId);
        shopInfoExcelList = [.. DataManager.GetTable<EventContentShopInfoExcelTable>().Rows()];
        shopExcels = DataManager.GetTable<EventContentShopExcelTable>().Rows().FirstBy(row => row.Id);
        shopRefreshExcels = DataManager.GetTable<EventContentShopRefreshExcelTable>().Rows().FirstBy(row => row.Id);
        // Sorted before the grouping, so that the guides reach the list of their event in display
        // order: pages with the orders 2, 1, 3 are added as 1, 2, 3. OrderBy is stable, so pages
        // with equal orders stay in table order.
        playGuideExcelDic = DataManager.GetTable<EventContentPlayGuideExcelTable>().Rows().Select(row => new EventContentPlayGuideInfo(row))
            .OrderBy(guide => guide.DisplayOrder)
            .ListsBy(guide => guide.EventContentId);
        scenarioExcelDic = DataManager.GetTable<EventContentScenarioExcelTable>().Rows().ListsBy(row => row.EventContentId);
        // ConvertAll keeps the order of the rows, so the entry at an index here belongs to the row
        // at the same index in scenarioExcelDic.
        scenarioDic = scenarioExcelDic.ToDictionary(pair => pair.Key,
            pair => pair.Value.ConvertAll(row => new EventContentScenarioInfo(row)));
        missionExcelDic = DataManager.GetTable<EventContentMissionExcelTable>().Rows().ToDictionary(row => row.Id);
        buffExcelDic = DataManager.GetTable<EventContentBuffExcelTable>().Rows().ToDictionary(row => row.EventContentBuffId);
        // Works in two steps: the rows are gathered by event, then the list of an event becomes a
        // table by character id.
        characterBonusExcelDic = DataManager.GetTable<EventContentCharacterBonusExcelTable>().Rows().ListsBy(row => row.EventContentId)
            .ToDictionary(group => group.Key, group => group.Value.FirstBy(row => row.CharacterId));
        // The inner keys are used twice: for lookups, and further down by the seasons, which take
        // them as the currency types that their event uses.
        currencyItemExcelDic = DataManager.GetTable<EventContentCurrencyItemExcelTable>().Rows()
            .TablesBy(row => row.EventContentId, row => row.EventContentItemType, row => row);
        debuffRewardExcelDic = DataManager.GetTable<EventContentDebuffRewardExcelTable>().Rows()
            .TablesBy(row => row.EventContentId, row => row.EventStageId, row => row);
        collectionDic = DataManager.GetTable<EventContentCollectionExcelTable>().Rows()
            .ListsBy(row => row.EventContentId, row => new EventContentCollectionInfo(row));
        // Built by id first, so that the grouping by event can reuse these objects instead of
        // making a second set.
        cardShopExcelFromUniqueIdDic = DataManager.GetTable<EventContentCardShopExcelTable>().Rows()
            .ToDictionary(row => row.Id, row => new EventContentCardShopInfo(row));
        cardShopExcelDic = cardShopExcelFromUniqueIdDic.Values.ListsBy(entry => entry.EventContentId);
        spineDialogOffsetExcelDic = DataManager.GetTable<EventContentSpineDialogOffsetExcelTable>().Rows()
            .FirstBy(row => (row.EventContentId, row.EventContentType, row.CharacterId));
        // Keyed by the event id, so a second row for the same event would throw. The season step
        // only asks whether the key exists, which is why this has to be filled before it.
        specialOperationInfos = DataManager.GetTable<EventContentSpecialOperationsExcelTable>().Rows()
            .ToDictionary(row => row.EventContentId, row => new EventContentSpecialOperationInfo(row));
        locationExcels = DataManager.GetTable<EventContentLocationExcelTable>().Rows().ToDictionary(row => row.EventContentId);
        zoneExcels = DataManager.GetTable<EventContentZoneExcelTable>().Rows().ToDictionary(row => row.Id);
        // The cast widens the key to the long that the field asks for; callers can look up with an
        // int, which widens by itself.
        fortuneGachaInfoDict = DataManager.GetTable<EventContentFortuneGachaExcelTable>().Rows()
            .ToDictionary(row => (long)row.FortuneGachaGroupId, row => new EventContentFortuneGachaInfo(row));
        fortuneGachaShopInfoDict = DataManager.GetTable<EventContentFortuneGachaShopExcelTable>().Rows()
            .ListsBy(row => row.EventContentId, row => new EventContentFortuneGachaShopInfo(row));
        fortuneGachaModifyDict = DataManager.GetTable<EventContentFortuneGachaModifyExcelTable>().Rows()
            .ToDictionary(row => (long)row.EventContentId, row => new EventContentFortuneGachaModifyInfo(row));
        // Kept as a list because the rows are gone through twice, once for the reward ids and once
        // for the change steps.
        var changes = DataManager.GetTable<EventContentChangeExcelTable>().Rows().ToList();
        SubEventSeasonByEntranceItemId = changes.FirstBy(row => row.EventContentId, row => row.RewardId);
        // Sorted by ChangeCount before the grouping, so that the steps of an event come in the
        // order in which they are reached, whatever their order in the table.
        changeDataDic = changes.Select(row => new EventContentChangeInfo(row)).OrderBy(change => change.ChangeCount)
            .ListsBy(change => change.EventContentId);
        eventContentChangeScenarioExcelDic = DataManager.GetTable<EventContentChangeScenarioExcelTable>().Rows()
            .ListsBy(row => row.EventContentId);
        // Two rows for event 800 with different types give two seasons; two with the same type
        // would throw. The special operation flag and the currency types depend on the event
        // alone, so the seasons of one event agree in them. Without currency rows the lookup gives
        // null, and UsingCurrencyItemTypes stays null. Otherwise it is a view of the keys in
        // currencyItemExcelDic, not a copy.
        seasonInfos = seasonExcels.ToDictionary(row => (row.EventContentId, row.EventContentType),
            row => new EventContentSeasonInfo(row, specialOperationInfos.ContainsKey(row.EventContentId))
            {
                UsingCurrencyItemTypes = currencyItemExcelDic.GetValueOrDefault(row.EventContentId)?.Keys,
            });
        // Here the event id alone is the key, so an event with two seasons marked SubEvent throws,
        // although their types differ. Mark only one of them.
        subSeasonInfos = SeasonInfos.Where(season => season.SubEvent).ToDictionary(season => season.EventContentId);
        // A mission takes its dates from the Mission season of its event, so this has to stay
        // below the seasons. A mission row whose event has no such season stops the whole load
        // with the exception, instead of being left out.
        missionInfoDic = missionExcelDic.ToDictionary(pair => pair.Key,
            pair => TryGetSeasonInfo(pair.Value.EventContentId, EventContentType.Mission, out var season)
            ? new EventContentMissionInfo(pair.Value, season)
            : throw new DataException("DataPreprocessing Event Mission, EventContentId Data Empty."));
        spoilerPopupExcelDic = DataManager.GetTable<EventContentSpoilerPopupExcelTable>().Rows().ToDictionary(row => row.EventContentId);
        // An event can have a menu entry for several features, but only one for the same feature;
        // a repeated pair throws.
        lobbyMenuExcelDic = DataManager.GetTable<EventContentLobbyMenuExcelTable>().Rows()
            .ToDictionary(row => (row.EventContentId, row.EventContentType));
        diceRaceInfoDic = DataManager.GetTable<EventContentDiceRaceExcelTable>().Rows()
            .ToDictionary(row => row.EventContentId, row => new EventContentDiceRaceInfo(row));
        diceRaceEffectDic = DataManager.GetTable<EventContentDiceRaceEffectExcelTable>().Rows().ListsBy(row => row.EventContentId);
        diceRaceNodeInfoDic = DataManager.GetTable<EventContentDiceRaceNodeExcelTable>().Rows()
            .ListsBy(row => row.EventContentId, row => new EventContentDiceRaceNodeInfo(row));
        diceRaceProbInfoDic = DataManager.GetTable<EventContentDiceRaceProbExcelTable>().Rows()
            .ListsBy(row => row.EventContentId, row => new EventContentDiceRaceProbInfo(row));
        // The lap rewards come from the table of total rewards; there is no separate table for
        // laps.
        diceRaceLapRewardInfoDic = DataManager.GetTable<EventContentDiceRaceTotalRewardExcelTable>().Rows()
            .ListsBy(row => row.EventContentId, row => new EventContentDiceRaceLapRewardInfo(row));
        archiveBannerOffsetExcelDic = DataManager.GetTable<EventContentArchiveBannerOffsetExcelTable>().Rows()
            .FirstBy(row => row.EventContentId);
        miniEventTokenExcelDic = DataManager.GetTable<EventContentMiniEventTokenExcelTable>().Rows().FirstBy(row => row.EventContentId);
        // Copied to a list as the rows stand, without a key, so repeated rows are kept and readers
        // have to search it.
        miniEventShortCutExcels = [.. DataManager.GetTable<EventContentMiniEventShortCutExcelTable>().Rows()];
    }
}
