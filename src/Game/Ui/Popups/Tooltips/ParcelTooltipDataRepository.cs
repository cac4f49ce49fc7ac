/*
 * Answers where a parcel, given by type and id, can be had: campaign, event and dungeon stages,
 * shop categories and equipment categories. Each public getter checks its own table for null, runs
 * the matching Init method if needed, and then looks up the pair; all but the equipment getter
 * also sort what they find. The campaign and event Init methods fill three tables in one call, so
 * the first getter of such a trio loads for the other two. Tables stay as loaded for the life of
 * the instance, while stage difficulty and event playability are looked up anew whenever a result
 * is enumerated.
 */
namespace Zorv.Ui;

/// <summary>Where each thing can be had: its stages and shops, best first. Read from the tables once, when somebody first asks.</summary>
public sealed class ParcelTooltipDataRepository
{
    /// <summary>
    /// Null means not loaded yet. Once a table is loaded, a key that is absent from it means that
    /// there is no such source, and the getters pass that on as null.
    /// </summary>
    private Dictionary<(ParcelType, long), List<long>>? campaignStageDefaultRewards, campaignStageThreeStarRewards,
        campaignStageFirstClearRewards;
    private Dictionary<(ParcelType, long), List<long>>? eventStageDefaultRewards, eventStageThreeStarRewards, eventStageFirstClearRewards;
    private Dictionary<(ParcelType, long), List<long>>? bloodStageRewards, weekDungeonRewards;
    private Dictionary<(ParcelType, long), List<ShopCategoryType>>? shopItems;
    private Dictionary<(ParcelType, long), List<EquipmentCategory>>? equips;

    private void InitCampaignStageTooltipInfo() =>
        DataManager.Need<CampaignData>()
        .GetParcelTooltipData(out campaignStageDefaultRewards, out campaignStageThreeStarRewards, out campaignStageFirstClearRewards);

    private void InitEventStageTooltipInfo() =>
        DataManager.Need<EventContentData>()
        .GetParcelTooltipData(out eventStageDefaultRewards, out eventStageThreeStarRewards, out eventStageFirstClearRewards);

    private void InitBloodStageTooltipInfo() => bloodStageRewards = DataManager.Need<WeekDungeonData>().GetParcelTooltipData(true);

    private void InitWeekDungeonTooltipInfo() => weekDungeonRewards = DataManager.Need<WeekDungeonData>().GetParcelTooltipData(false);

    private void InitShopItemTooltipInfo()
    {
        shopItems ??= [];
        // Items come before equipment, and TryAdd keeps the first entry for a key, so on a
        // duplicate the item's categories stay and the equipment's are dropped, not merged.
        foreach (var (key, categories) in DataManager.Need<ItemData>().GetParcelTooltipData()
            .Concat(DataManager.Need<EquipmentItemData>().GetParcelTooltipData()))
            shopItems.TryAdd(key, categories);
    }

    private void InitEquipmentTooltipInfo()
    {
        equips ??= [];
        foreach (var (key, categories) in DataManager.Need<EquipmentItemData>().GetStatParcelTooltipData())
            equips.TryAdd(key, categories);
    }

    // Normal stages lead, and the ids run up or down behind that. Null when there is no such place.

    public IEnumerable<long>? GetCampaignStageIdsDefault(ParcelType type, long id, bool isAscending)
    {
        if (campaignStageDefaultRewards == null)
            InitCampaignStageTooltipInfo();
        // False sorts before true, so each "is not" test puts its match in front: Normal first,
        // then main stages within each difficulty. With main stages 10 and 20 Normal and 30 Hard,
        // descending order gives 20, 10, 30. A stage without info counts as not Normal and goes to
        // the back.
        return campaignStageDefaultRewards!.GetValueOrDefault((type, id)) is not List<long> ids ? null
            : Sorted(ids.OrderBy(static stage => Campaign(stage)?.StageDifficulty != StageDifficulty.Normal)
                .ThenBy(static stage => Campaign(stage)?.ContentType != ContentType.CampaignMainStage), isAscending);
    }

    public IEnumerable<long>? GetCampaignStageIdsThreeStar(ParcelType type, long id, bool isAscending)
    {
        if (campaignStageThreeStarRewards == null)
            InitCampaignStageTooltipInfo();
        return CampaignStages(campaignStageThreeStarRewards!.GetValueOrDefault((type, id)), isAscending);
    }

    public IEnumerable<long>? GetCampaignStageIdsFirstClear(ParcelType type, long id, bool isAscending)
    {
        if (campaignStageFirstClearRewards == null)
            InitCampaignStageTooltipInfo();
        return CampaignStages(campaignStageFirstClearRewards!.GetValueOrDefault((type, id)), isAscending);
    }

    public IEnumerable<long>? GetEventStageIdsDefault(ParcelType type, long id, bool isAscending)
    {
        if (eventStageDefaultRewards == null)
            InitEventStageTooltipInfo();
        // Unlike the campaign getters, this can give an empty sequence that isn't null: the parcel
        // has event stages, but none of them is playable now.
        return EventStages(eventStageDefaultRewards!.GetValueOrDefault((type, id)), isAscending);
    }

    public IEnumerable<long>? GetEventStageIdsThreeStar(ParcelType type, long id, bool isAscending)
    {
        if (eventStageThreeStarRewards == null)
            InitEventStageTooltipInfo();
        return EventStages(eventStageThreeStarRewards!.GetValueOrDefault((type, id)), isAscending);
    }

    public IEnumerable<long>? GetEventStageIdsFirstClear(ParcelType type, long id, bool isAscending)
    {
        if (eventStageFirstClearRewards == null)
            InitEventStageTooltipInfo();
        return EventStages(eventStageFirstClearRewards!.GetValueOrDefault((type, id)), isAscending);
    }

    public IEnumerable<long>? GetBloodStageIds(ParcelType type, long id, bool isAscending)
    {
        if (bloodStageRewards == null)
            InitBloodStageTooltipInfo();
        return ById(bloodStageRewards!.GetValueOrDefault((type, id)), isAscending);
    }

    public IEnumerable<long>? GetWeekDungeonIds(ParcelType type, long id, bool isAscending)
    {
        if (weekDungeonRewards == null)
            InitWeekDungeonTooltipInfo();
        return ById(weekDungeonRewards!.GetValueOrDefault((type, id)), isAscending);
    }

    public IEnumerable<ShopCategoryType>? GetShopCategories(ParcelType type, long id, bool isAscending)
    {
        if (shopItems == null)
            InitShopItemTooltipInfo();
        // The categories are sorted by the numeric value of the enum, not by name.
        return ById(shopItems!.GetValueOrDefault((type, id)), isAscending);
    }

    /// <summary>
    /// Hands out the cached list itself, unsorted, so a caller that changes it changes later
    /// answers too.
    /// </summary>
    public List<EquipmentCategory>? GetEquipmentCategories(ParcelType type, long id)
    {
        if (equips == null)
            InitEquipmentTooltipInfo();
        return equips!.GetValueOrDefault((type, id));
    }

    private static CampaignStageInfo? Campaign(long stage) => DataManager.Need<CampaignData>().GetStageInfo(stage);

    private static IEnumerable<long>? CampaignStages(List<long>? ids, bool isAscending) =>
        ids == null ? null : Sorted(ids.OrderBy(static stage => Campaign(stage)?.StageDifficulty != StageDifficulty.Normal), isAscending);

    private static IEnumerable<long>? EventStages(List<long>? ids, bool isAscending)
    {
        var events = DataManager.Need<EventContentData>();
        // The query is lazy: the filter and the server clock run when the caller enumerates, so
        // the same result read twice can differ if an event ends in between.
        return ids == null ? null
            : Sorted(ids.Where(IsPlayable)
                .OrderBy(stage => !events.TryGetStageInfo(stage, out var info) || info.StageDifficulty != StageDifficulty.Normal),
                isAscending);

        bool IsPlayable(long stage) =>
            events.TryGetStageInfo(stage, out var info)
            && events.TryGetSeasonInfo(info.EventContentId, EventContentType.Stage, out var season)
            && EventContentData.IsEventPlayable(season, ServerClock.Now);
    }

    private static IEnumerable<T>? ById<T>(List<T>? ids, bool isAscending) =>
        ids == null ? null : isAscending ? ids.Order() : ids.OrderDescending();

    /// <summary>
    /// ThenBy only breaks ties in the ranking made by the caller. An OrderBy here would make the id
    /// the main key and mix Hard stages in among the Normal ones.
    /// </summary>
    private static IEnumerable<long> Sorted(IOrderedEnumerable<long> stages, bool isAscending) =>
        isAscending ? stages.ThenBy(static stage => stage) : stages.ThenByDescending(static stage => stage);
}
