/*
 * Builds the event lookups that draw on several tables or on lookups built earlier.
 * DataPreprocessing sets the order, and BuildBoxes and BuildBoards have an order of their own: box
 * elements need the shop groups, zones need the schedules and locations need the zones. Each
 * dictionary is assigned afresh on a run, and the other members of the class read them afterwards.
 * Goods or box rounds that cannot be resolved throw a DataException and stop the load, while a
 * stage or meetup scenario that finds no partner is just left out.
 */
namespace Zorv.Data;

/// <summary>What is built once every accessor is there: box draws need the shop's goods.</summary>
public partial class EventContentData
{
    /// <summary>
    /// Keyed by the stage's own id, unlike the total reward, buff group and box dictionaries below,
    /// whose key is the event id.
    /// </summary>
    private Dictionary<long, EventContentStageInfo> stageInfoDic = [];
    private Dictionary<long, List<EventContentStageTotalRewardInfo>> stageTotalRewardInfoDic = [];
    private Dictionary<long, Dictionary<(long BuffContentId, long BuffGroupId), EventContentBuffGroupData>> buffGroupDataDic = [];
    private Dictionary<long, List<EventContentBoxGachaManageData>> boxGachaManageDic = [];
    private Dictionary<long, List<EventContentBoxGachaShopData>> boxGachaShopDic = [];
    private Dictionary<long, List<EventContentBoxGachaElementData>> boxGachaElementDic = [];
    private Dictionary<long, EventContentCardInfo> cardExcelDic = [];
    private Dictionary<long, EventContentScheduleData> schedulesById = [];
    private Dictionary<long, EventContentZoneData> eventContentZones = [];
    private Dictionary<long, EventContentLocationData> eventContentLocationsByEventContentId = [];
    private Dictionary<long, EventContentLocationData> eventContentLocationsByLocationId = [];
    private Dictionary<long, EventContentMeetupData> meetupDataDic = [];
    private Dictionary<long, List<EventContentMeetupData>> meetupDataDicByEventContentId = [];
    /// <summary>
    /// Keyed by meetup id. A meetup without a scenario condition has no entry.
    /// </summary>
    private Dictionary<long, EventContentScenarioInfo> meetupScenarioInfoDic = [];

    public override void DataPreprocessing()
    {
        // A stage enters only when its reward id has rows and its event has a Stage season. So an
        // id that TryGetStageExcel finds can still be unknown to TryGetStageInfo.
        stageInfoDic = [];
        foreach (var (id, row) in stageExcelDic)
            if (stageRewardExcelDic.TryGetValue(row.EventContentStageRewardId, out var rewards)
                && TryGetSeasonInfo(row.EventContentId, EventContentType.Stage, out var season))
                stageInfoDic.Add(id, new EventContentStageInfo(season, row, rewards));
        stageTotalRewardInfoDic = DataManager.GetTable<EventContentStageTotalRewardExcelTable>().Rows()
            .ListsBy(row => row.EventContentId, row => new EventContentStageTotalRewardInfo(row));
        // Rows are listed by event first, then each event's list is indexed by its pair of ids.
        // ValidateStageBuffs counts the groups of one BuffContentId from those keys alone.
        buffGroupDataDic = DataManager.GetTable<EventContentBuffGroupExcelTable>().Rows()
            .ListsBy(row => row.EventContentId, row => new EventContentBuffGroupData(row, buffExcelDic))
            .ToDictionary(group => group.Key, group => group.Value.FirstBy(buffs => (buffs.BuffContentId, buffs.BuffGroupId)));
        // Box costs and rewards are both read from the shop's goods, so without ShopData the load
        // stops here, before a box is built.
        BuildBoxes(DataManager.Get<ShopData>() ?? throw new DataException("DataPreprocessing Event Gacha box, ShopData Data Empty."));
        cardExcelDic = DataManager.GetTable<EventContentCardExcelTable>().Rows()
            .FirstBy(row => (long)row.CardGroupId, row => new EventContentCardInfo(row));
        BuildBoards();
    }

    private void BuildBoxes(ShopData shop)
    {
        // The first parcel that the goods consume becomes the cost of the box. Goods that consume
        // nothing fail the list pattern and throw the same error as goods that do not exist.
        boxGachaManageDic = DataManager.GetTable<EventContentBoxGachaManageExcelTable>().Rows().ListsBy(row => row.EventContentId,
            row => shop.TryGetValue(row.GoodsId, out GoodsExcel goods) && ShopData.GetGoodsConsumeParcelInfos(goods) is [var cost, ..]
                ? new EventContentBoxGachaManageData(row, cost)
                : throw new DataException($"DataPreprocessing EventContent, Event Box Gacha Id : {row.GoodsId} Empty."));
        // Legacy rows go before their goods are looked up, so goods missing from a legacy row do
        // not stop the load.
        boxGachaShopDic = DataManager.GetTable<EventContentBoxGachaShopExcelTable>().Rows().Where(row => !row.IsLegacy)
            .ListsBy(row => row.EventContentId, row =>
        {
            var goods = row.GetGoodsIdArray().ToList();
            // Parcels of all the goods are joined in the order of the goods: two goods with 2 and
            // 1 parcels give 3 rewards. One unknown id throws.
            var rewards = goods.SelectMany(id => shop.TryGetGoodsParcelInfos(id, out var parcels) ? parcels
                : throw new DataException($"DataPreprocessing Event BoxGacha, Event Box Gacha Id : {id} Empty.")).ToList();
            // Reached with nothing when the row lists no goods, or when its goods are known but
            // hold no parcels.
            if (rewards.Count == 0)
                throw new DataException("DataPreprocessing Event BoxGacha, Event Box Gacha Rewards Data Empty.");
            return TryGetBoxGachaManageDataByRound(row.EventContentId, row.Round, out var box)
                ? new EventContentBoxGachaShopData(row, box, goods, rewards)
                : throw new DataException(
                    $"boxGachaManageExcels : missing data, EventContentId : {row.EventContentId}, Round : {row.Round}");
        });
        var groups = boxGachaShopDic.Values.SelectMany(list => list).FirstBy(group => (group.EventContentId, group.Round, group.GroupId));
        // Elements without a kept shop group are dropped, such as those that only a legacy row
        // would have matched. This filter also keeps the indexer in the selector below from
        // throwing on a missing key.
        boxGachaElementDic = DataManager.GetTable<EventContentBoxGachaElementExcelTable>().Rows()
            .Where(row => groups.ContainsKey((row.EventContentId, row.Round, row.GroupId)))
            .ListsBy(row => row.EventContentId,
                row => new EventContentBoxGachaElementData(row, groups[(row.EventContentId, row.Round, row.GroupId)]));
    }

    private void BuildBoards()
    {
        // ToDictionary throws on a repeated Id, so a duplicate row stops the load instead of
        // replacing the first.
        schedulesById = DataManager.GetTable<EventContentLocationRewardExcelTable>().Rows()
            .ToDictionary(row => row.Id, row => new EventContentScheduleData(row));
        var schedulesByGroupId = schedulesById.Values.ListsBy(schedule => schedule.ScheduleGroupId);
        eventContentZones = zoneExcels.ToDictionary(pair => pair.Key, pair => new EventContentZoneData(pair.Value, schedulesByGroupId));
        // A lookup gives an empty sequence for an unknown key, so a location without visit rewards
        // is still built.
        var visits = DataManager.GetTable<EventContentZoneVisitRewardExcelTable>().Rows()
            .ToLookup(row => (row.EventContentId, row.EventContentLocationId));
        eventContentLocationsByEventContentId = locationExcels.ToDictionary(pair => pair.Key,
            pair => new EventContentLocationData(pair.Value, visits[(pair.Key, pair.Value.Id)], eventContentZones));
        eventContentLocationsByLocationId = LocationData.ToDictionary(location => location.LocationId);
        meetupDataDic = DataManager.GetTable<EventContentMeetupExcelTable>().Rows()
            .ToDictionary(row => row.Id, row => new EventContentMeetupData(row));
        meetupDataDicByEventContentId = meetupDataDic.Values.ListsBy(meetup => meetup.EventContentId);
        meetupScenarioInfoDic = [];
        // Goes through TryGetScenarioInfo, so scenarioDic has to be filled before this runs. A
        // group id of 0 or less means no condition, and an id that no scenario holds leaves the
        // meetup without an entry.
        foreach (var meetup in meetupDataDic.Values.Where(meetup => meetup.ConditionScenarioGroupId > 0))
            if (TryGetScenarioInfo(meetup.EventContentId, meetup.ConditionScenarioGroupId, out var scenario))
                meetupScenarioInfoDic.Add(meetup.Id, scenario);
    }
}
