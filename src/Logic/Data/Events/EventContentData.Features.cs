/*
 * Answers questions about an event's extra features from dictionaries that must be filled before
 * the first call. Many lookups go straight to a dictionary by event id; others take a second key,
 * such as an item type or a stage, or pass through the stage's or the item's row. Nothing here
 * changes the stored data, and an event without an entry yields false, null, 0 or an empty
 * sequence. Lists that come directly from a dictionary are the stored ones, so callers must treat
 * them as read-only.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Data;

/// <summary>Currencies, buffs and bonuses, draws, cards, boards and races.</summary>
public partial class EventContentData
{
    public bool TryGetPlayGuide(long eventContentId, [NotNullWhen(true)] out List<EventContentPlayGuideInfo>? playGuide) =>
        playGuideExcelDic.TryGetValue(eventContentId, out playGuide);

    /// <summary>A mission by its id.</summary>
    public MissionInfo? Get(long uniqueId) => missionInfoDic.GetValueOrDefault(uniqueId);

    // Currencies.

    public bool TryGetEventContentCurrencyItemExcel(long eventContentId, EventContentItemType eventItemType,
        out EventContentCurrencyItemExcel excel)
    {
        // Set beforehand because TryGetValue is skipped when the event has no entry. The
        // comparison with true then turns that missing answer into false.
        excel = default;
        return currencyItemExcelDic.GetValueOrDefault(eventContentId)?.TryGetValue(eventItemType, out excel) == true;
    }

    public bool TryGetEventCurrencyItemExcel(long eventContentId, EventContentItemType eventItemType, out ItemExcel excel)
    {
        // Two steps: event and type lead to the currency row, whose ItemUniqueId leads to the
        // item. Either step can fail, so false may also mean that the currency exists but its item
        // doesn't.
        excel = default;
        return TryGetEventContentCurrencyItemExcel(eventContentId, eventItemType, out var currency)
            && DataManager.Need<ItemData>().TryGetData(currency.ItemUniqueId, out excel);
    }

    public List<ItemExcel> GetEventCurrencyItemExcelByEventContentId(long eventContentId)
    {
        var items = DataManager.Need<ItemData>();
        // Ids without an item row are filtered out before GetData is asked for them, so the list
        // can be shorter than the event's list of currency types.
        return [.. (currencyItemExcelDic.GetValueOrDefault(eventContentId)?.Values.Select(row => row.ItemUniqueId) ?? [])
            .Where(items.HasData).Select(items.GetData)];
    }

    /// <summary>
    /// Lists the types from the currency rows alone, without checking that their items exist.
    /// </summary>
    public IEnumerable<EventContentItemType> GetEventCurrencyItemTypesByEventContentId(long eventContentId) =>
        currencyItemExcelDic.GetValueOrDefault(eventContentId)?.Keys ?? Enumerable.Empty<EventContentItemType>();

    public bool TryGetMiniEventTokenExcel(long eventContentId, out EventContentMiniEventTokenExcel excel) =>
        miniEventTokenExcelDic.TryGetValue(eventContentId, out excel);

    // Buffs of stages, and bonuses of characters.

    public bool TryGetBuffExcel(long buffId, out EventContentBuffExcel excel) => buffExcelDic.TryGetValue(buffId, out excel);

    /// <summary>
    /// Tells just that the event has buffs; a given stage may still have no group of its own.
    /// </summary>
    public bool HasBuffGroup(long eventContentId) => buffGroupDataDic.ContainsKey(eventContentId);

    public bool TryGetBuffGroupData(long eventContentId, long eventStageId, long buffGroupId,
        [NotNullWhen(true)] out EventContentBuffGroupData? data)
    {
        // Buff groups are stored under the pair of buff content and group id. The caller knows the
        // stage and not the content, so the stage's row supplies it; an unknown stage gives null.
        data = TryGetStageExcel(eventStageId, out var stage)
            ? buffGroupDataDic.GetValueOrDefault(eventContentId)?.GetValueOrDefault((stage.BuffContentId, buffGroupId)) : null;
        return data != null;
    }

    /// <summary>By buff group, its weight; null for an event without buffs.</summary>
    public Dictionary<long, long>? GetBuffGroupProbTable(long eventContentId, long eventStageId)
    {
        // An unknown stage gives null too, whereas a known stage whose content has no groups gives
        // an empty table.
        if (!buffGroupDataDic.TryGetValue(eventContentId, out var groups) || !TryGetStageExcel(eventStageId, out var stage))
            return null;
        var content = stage.BuffContentId;
        // An event's groups can belong to several contents, so the stage's own are picked first.
        // With content 5 holding group 1 at 30 and group 2 at 70, and content 6 holding group 1 at
        // 10, a stage of content 5 gets 1 at 30 and 2 at 70. Without the filter, group 1 would
        // come twice and ToDictionary would throw.
        return groups.Values.Where(group => group.BuffContentId == content)
            .ToDictionary(group => group.BuffGroupId, group => (long)group.BuffGroupProb);
    }

    public bool TryGetDebuffRewardExcel(long eventContentId, long eventStageId, out EventContentDebuffRewardExcel excel)
    {
        // Same pattern as for the currencies: default first, then the event, then the stage within
        // it.
        excel = default;
        return debuffRewardExcelDic.GetValueOrDefault(eventContentId)?.TryGetValue(eventStageId, out excel) == true;
    }

    public bool HasCharacterBonus(long eventContentId) => characterBonusExcelDic.ContainsKey(eventContentId);

    public bool TryGetCharacterBonusExcel(long eventContentId, long characterUniqueId, out EventContentCharacterBonusExcel excel)
    {
        // Needed for an event without bonuses, where the inner lookup doesn't run.
        excel = default;
        return characterBonusExcelDic.GetValueOrDefault(eventContentId)?.TryGetValue(characterUniqueId, out excel) == true;
    }

    public bool TryGetCharacterBonusExcels(long eventContentId, [NotNullWhen(true)] out List<EventContentCharacterBonusExcel>? excels)
    {
        // A new list on each call, so changing it doesn't touch the stored bonuses.
        excels = characterBonusExcelDic.GetValueOrDefault(eventContentId)?.Values.ToList();
        return excels != null;
    }

    /// <summary>The first character that lists the item decides, even with a bonus of 0.</summary>
    public bool HasCharacterBonusForEventContentItemType(long eventContentId, EventContentItemType eventContentItemType)
    {
        // Item types and percentages are parallel columns: a type found at index 2 is judged by
        // the percentage at index 2. IndexOf gives -1 for a character that doesn't list the type,
        // and the search goes on to the next one.
        foreach (var row in characterBonusExcelDic.GetValueOrDefault(eventContentId)?.Values
            ?? Enumerable.Empty<EventContentCharacterBonusExcel>())
            if (Array.IndexOf(row.GetEventContentItemTypeArray(), eventContentItemType) is >= 0 and var at)
                return row.BonusPercentage(at) > 0;
        // Reached when the event has no bonus rows or none of its characters lists the type.
        return false;
    }

    // Boxes: each round has its own, and some come again for ever.

    public bool TryGetBoxGachaManageData(long eventContentId, [NotNullWhen(true)] out List<EventContentBoxGachaManageData>? data) =>
        boxGachaManageDic.TryGetValue(eventContentId, out data);

    public bool TryGetBoxGachaManageDataByRound(long eventContentId, long round,
        [NotNullWhen(true)] out EventContentBoxGachaManageData? data)
    {
        // Matches the round exactly. A round past the last one gives false, so a caller that lets
        // boxes come again must work out which round to ask for.
        data = boxGachaManageDic.GetValueOrDefault(eventContentId)?.Find(box => box.Round == round);
        return data != null;
    }

    public bool TryGetBoxGachaManageLastRound(long eventContentId, out long round)
    {
        var found = boxGachaManageDic.TryGetValue(eventContentId, out var boxes);
        // Takes the highest number and not the last element, so the order of the boxes doesn't
        // matter: rounds 1, 3 and 2 give 3. The 0 goes with false and is not a round.
        round = found ? boxes!.Max(box => box.Round) : 0;
        return found;
    }

    public bool TryGetBoxGachaShopData(long eventContentId, [NotNullWhen(true)] out List<EventContentBoxGachaShopData>? data) =>
        boxGachaShopDic.TryGetValue(eventContentId, out data);

    public bool TryGetBoxGachaElementData(long eventContentId, [NotNullWhen(true)] out List<EventContentBoxGachaElementData>? data) =>
        boxGachaElementDic.TryGetValue(eventContentId, out data);

    // Collections, cards and fortunes.

    public bool TryGetCollectionInfos(long eventContentId, [NotNullWhen(true)] out List<EventContentCollectionInfo>? data) =>
        collectionDic.TryGetValue(eventContentId, out data);

    public bool TryGetCardExcel(long cardId, [NotNullWhen(true)] out EventContentCardInfo? data) =>
        cardExcelDic.TryGetValue(cardId, out data);

    /// <summary>
    /// Cards of all events together, in a new list.
    /// </summary>
    public List<EventContentCardInfo> GetCardInfos() => [.. cardExcelDic.Values];

    /// <summary>
    /// Goes through all cards on each call, as they are stored by card id; an event without cards
    /// gives an empty list.
    /// </summary>
    public List<EventContentCardInfo> GetCardInfos(long eventContentId) =>
        [.. cardExcelDic.Values.Where(card => card.EventContentId == eventContentId)];

    public bool TryGetCardShopExcelListByEventContentId(long eventContentId,
        [NotNullWhen(true)] out List<EventContentCardShopInfo>? datas) => cardShopExcelDic.TryGetValue(eventContentId, out datas);

    /// <summary>
    /// Reads a second dictionary, keyed by the entry's own id instead of the event's.
    /// </summary>
    public bool TryGetCardShopExcelByUniqueId(long uniqueId, [NotNullWhen(true)] out EventContentCardShopInfo? data) =>
        cardShopExcelFromUniqueIdDic.TryGetValue(uniqueId, out data);

    public bool TryGetCardShopExcelByCardGruopId(long cardId, out List<EventContentCardShopInfo> datas)
    {
        // The argument is compared with CardGroupId, so pass a card group's id in spite of the
        // parameter's name. On false, datas is an empty list and not null.
        datas = [.. cardShopExcelFromUniqueIdDic.Values.Where(entry => entry.CardGroupId == cardId)];
        return datas.Count > 0;
    }

    /// <summary>
    /// The event's first shop entry speaks for all of them; 0 means that the event has no card
    /// shop.
    /// </summary>
    public long GetCardShopGoodsId(long eventContentId) => cardShopExcelDic.GetValueOrDefault(eventContentId)?[0].CostGoodsId ?? 0;

    public bool TryGetFortuneGachaModifyInfo(long eventContentId, [NotNullWhen(true)] out EventContentFortuneGachaModifyInfo? info) =>
        fortuneGachaModifyDict.TryGetValue(eventContentId, out info);

    /// <summary>
    /// Keyed by group id, unlike the two fortune lookups around it, which take the event's id.
    /// </summary>
    public bool TryGetFortuneGachaInfo(long groupId, [NotNullWhen(true)] out EventContentFortuneGachaInfo? info) =>
        fortuneGachaInfoDict.TryGetValue(groupId, out info);

    public bool TryGetFortuneGachaShopInfo(long eventContentId, [NotNullWhen(true)] out List<EventContentFortuneGachaShopInfo>? info) =>
        fortuneGachaShopInfoDict.TryGetValue(eventContentId, out info);

    // The dice race.

    public bool TryGetDiceRaceInfo(long eventContentId, [NotNullWhen(true)] out EventContentDiceRaceInfo? info) =>
        diceRaceInfoDic.TryGetValue(eventContentId, out info);

    public bool TryGetDiceRaceNodeInfo(long eventContentId, [NotNullWhen(true)] out List<EventContentDiceRaceNodeInfo>? infos) =>
        diceRaceNodeInfoDic.TryGetValue(eventContentId, out infos);

    /// <summary>
    /// The list is not filtered by result type; use IsRandomDiceRaceResultType to pick out the
    /// plain faces of the dice.
    /// </summary>
    public bool TryGetDiceRaceProbInfo(long eventContentId, [NotNullWhen(true)] out List<EventContentDiceRaceProbInfo>? infos) =>
        diceRaceProbInfoDic.TryGetValue(eventContentId, out infos);

    public bool TryGetDiceRaceLapRewardInfo(long eventContentId, [NotNullWhen(true)] out List<EventContentDiceRaceLapRewardInfo>? infos) =>
        diceRaceLapRewardInfoDic.TryGetValue(eventContentId, out infos);

    /// <summary>
    /// Gives the table's rows as they are, where the other dice race lookups give records made from
    /// them.
    /// </summary>
    public bool TryGetDiceRaceEffectInfo(long eventContentId, [NotNullWhen(true)] out List<EventContentDiceRaceEffectExcel>? infos) =>
        diceRaceEffectDic.TryGetValue(eventContentId, out infos);

    // Meetups, and boards of schedules.

    public bool TryGetMeetupData(long meetupDataId, [NotNullWhen(true)] out EventContentMeetupData? meetupData) =>
        meetupDataDic.TryGetValue(meetupDataId, out meetupData);

    /// <summary>
    /// Takes the event's id, where TryGetMeetupData takes the meetup's own.
    /// </summary>
    public bool TryGetMeetupDatas(long eventContentId, [NotNullWhen(true)] out List<EventContentMeetupData>? meetupDatas) =>
        meetupDataDicByEventContentId.TryGetValue(eventContentId, out meetupDatas);

    /// <summary>
    /// The key is the meetup's id, not that of a scenario.
    /// </summary>
    public bool TryGetMeetupScenarioInfos(long meetupId, [NotNullWhen(true)] out EventContentScenarioInfo? scenarioInfo) =>
        meetupScenarioInfoDic.TryGetValue(meetupId, out scenarioInfo);

    /// <summary>
    /// Yields a single location, so an event is taken to have one board.
    /// </summary>
    public bool TryGetEventContentLocationDataByContentId(long eventContentId,
        [NotNullWhen(true)] out EventContentLocationData? eventContentData) =>
        eventContentLocationsByEventContentId.TryGetValue(eventContentId, out eventContentData);

    public bool TryGetEventContentLocationDataByLocationId(long locationId,
        [NotNullWhen(true)] out EventContentLocationData? eventContentData) =>
        eventContentLocationsByLocationId.TryGetValue(locationId, out eventContentData);

    /// <summary>
    /// The zone found carries its sorted schedules, so GetOpenSchedule can be asked next with the
    /// location's rank.
    /// </summary>
    public bool TryGetZoneData(long zoneUniqueId, [NotNullWhen(true)] out EventContentZoneData? zoneData) =>
        eventContentZones.TryGetValue(zoneUniqueId, out zoneData);

    public bool TryGetScheduleData(long scheduleId, [NotNullWhen(true)] out EventContentScheduleData? scheduleData) =>
        schedulesById.TryGetValue(scheduleId, out scheduleData);

    // Where things are drawn.

    public bool TryGetSpineDialogOffsetExcel(long eventContentId, EventContentType eventContentType, long characterId,
        out EventContentSpineDialogOffsetExcel excel) =>
        spineDialogOffsetExcelDic.TryGetValue((eventContentId, eventContentType, characterId), out excel);

    /// <summary>
    /// On false, excel is the default value, so check the result before using its offsets.
    /// </summary>
    public bool TryGetArchiveBannerOffsetExcel(long eventContentId, out EventContentArchiveBannerOffsetExcel excel) =>
        archiveBannerOffsetExcelDic.TryGetValue(eventContentId, out excel);
}
