/*
 * Checks the event tables and the lookups built from them against each other and against items,
 * goods and map files. ValidateExcel runs the steps in turn and hands most of them one
 * EventExpiryCheck, which they feed with event ids and the parcels those events give or take. A
 * mismatch found here is written to the error log and the checks go on, so one run can report
 * many. CheckParcels joins the parcel check and the expiry check for the steps that need both.
 */
namespace Zorv.Data;

/// <summary>Runs after preprocessing.</summary>
public partial class EventContentData
{
    public override bool ValidateExcel()
    {
        var expiry = new EventExpiryCheck(seasonExcels);
        ValidateSeasons(expiry);
        ValidateStages(expiry);
        ValidateBuffs();
        ValidateBoxes(expiry);
        ValidateFortunes(expiry);
        ValidateBoards(expiry);
        ValidateShops(expiry);
        // Reaching the end gives true, whatever was logged on the way. The findings are in the
        // error log.
        return true;
    }

    private void ValidateSeasons(EventExpiryCheck expiry)
    {
        foreach (var season in SeasonInfos)
        {
            var where = $"이벤트 [{season.EventContentId}], [{season.EventContentType}] 컨텐츠에서";
            // The three comparisons ask for exposed, open, close and extension in that order,
            // which the window checks build on. They are strict, so equal times pass: a season
            // without an extension can end both on the same moment.
            if (season.ExtensionTime < season.CloseTime)
                DataValidator.WriteErrorLog($"{where} 연장 시간이 종료 시간보다 작습니다.");
            if (season.CloseTime < season.OpenTime)
                DataValidator.WriteErrorLog($"{where} 종료 시간이 시작 시간보다 작습니다.");
            if (season.OpenTime < season.BeforehandExposedTime)
                DataValidator.WriteErrorLog($"{where} 시작 시간이 사전 노출 시간보다 작습니다.");
            // A special operation event must not have a Shop, BoxGacha or CardShop season.
            if (season is
                {
                    SpecialOperationEvent: true, EventContentType: EventContentType.Shop or EventContentType.BoxGacha
                or EventContentType.CardShop
                })
                DataValidator.WriteErrorLog(
                    $"EventContentId : {season.EventContentId}, ContentType : {season.EventContentType} 해당 타입은 특수작전에 포함 될 수 없습니다.");
        }
        foreach (var row in missionExcelDic.Values)
        {
            // Missions of events share their ids with all others.
            if (DataManager.Get<MissionData>() is MissionData missions)
                DataValidator.Validate_AddUniqueId(missions, row.Id);
            // Reward types and ids are parallel columns read by the same index, and the length of
            // the type column bounds both.
            for (var i = 0; i < row.MissionRewardParcelTypeLength; i++)
            {
                var (type, id) = (row.MissionRewardParcelType(i), row.MissionRewardParcelId(i));
                DataValidator.ValidateParcel(type, id, $"ParcelLocalizeExcel Id={row.Id} validate parcel ParcelType={type} ParcelId={id}");
                expiry.Check(row.EventContentId, type, id);
            }
        }
        // The rows sit in a dictionary per event, so both levels are flattened. They carry no
        // parcel type, and their ids are checked as items.
        foreach (var row in currencyItemExcelDic.Values.SelectMany(rows => rows.Values))
        {
            DataValidator.ValidateParcel(ParcelType.Item, row.ItemUniqueId,
                $"EventContentCurrencyItemExcel. EventContentId : {row.EventContentId}, EventContentItemType : {row.EventContentItemType}");
            expiry.Check(row.EventContentId, ParcelType.Item, row.ItemUniqueId);
        }
        foreach (var operation in SpecialOperationInfos)
        {
            expiry.Check(operation.EventContentId, ParcelType.Item, operation.PointItemId);
            // The item that serves as points has to exist and to carry an expiry date. The date is
            // only looked at once the item was found, hence the else.
            if (!DataManager.Need<ItemData>().TryGetData(operation.PointItemId, out var item))
                DataValidator.WriteErrorLog(
                    $"EventContentId : {operation.EventContentId}, 특수 작전 포인트로 쓰일 아이템이 존재하지 않습니다. {operation.PointItemId}.");
            else if (item.ExpirationDateTime.Length == 0)
                DataValidator.WriteErrorLog(
                    $"EventContentId : {operation.EventContentId}, 특수 작전 포인트의 만료 기간이 누락되었습니다. {operation.PointItemId}.");
        }
        foreach (var (id, changes) in changeDataDic)
        {
            // Each reward id is compared with that of the first change, and every change that
            // differs is logged: ids 5, 5, 6, 7 give two entries. Two missing rewards count as
            // equal, a missing one and a present one do not.
            foreach (var _ in changes.Where(change => change.RewardParcel?.Key.Id != changes[0].RewardParcel?.Key.Id))
                DataValidator.WriteErrorLog($"{id} 해당 이벤트 변경 데이터의 보상이 모두 동일하지 않습니다.");
            // OfType drops the changes without a reward before the expiry check.
            expiry.Check(id, changes.Select(change => change.RewardParcel).OfType<ParcelInfo>());
        }
    }

    private void ValidateStages(EventExpiryCheck expiry)
    {
        // Flattened over all events, so a RewardUniqueId may not repeat in another event either.
        var totals = stageTotalRewardInfoDic.Values.SelectMany(list => list).ToList();
        DataValidator.ValidateUniqueIds(totals.Select(reward => reward.RewardUniqueId), _ => "StageTotalRewardUniqueId");
        foreach (var reward in totals)
            CheckParcels(reward.RewardParcels, "EventContentStageTotalReward", reward.EventContentId, expiry);
        // An OpenDate of 0 is valid, and only negative values are logged.
        foreach (var row in stageExcelDic.Values.Where(row => row.OpenDate < 0))
            DataValidator.WriteErrorLog(
                $"EventContentId : {row.EventContentId}, stage : {row.StageNumber} : has invalid OpenDate {row.OpenDate}");
        foreach (var stage in StageInfos)
        {
            // A BuffContentId of 0 means the stage draws no buffs, so neither the groups nor the
            // map are needed.
            if (stage.BuffContentId != 0)
                ValidateStageBuffs(stage);
            // The player is meant to lose such a battle, so goals for clearing, clearing in time
            // or keeping all alive do not belong on it.
            if (stage.IsDefeatBattle && stage.StarGoals.Keys.Any(goal => goal is StarGoalType.AllAlive or StarGoalType.Clear
                or StarGoalType.ClearTimeInSec))
                DataValidator.WriteErrorLog(
                    $"EventContentId : {stage.EventContentId}, Stage : {stage.UniqueId} 해당 스테이지는 강제 패배가 되어야합니다. 하지만 스테이지에 3별 조건이 존재합니다.");
        }
    }

    /// <summary>Every enemy on the stage's map but one draws a buff group of its own.</summary>
    private void ValidateStageBuffs(EventContentStageInfo stage)
    {
        // Each test needs the one before it: no groups, then no map, then too few groups. With 5
        // units on the map that are not the player's, at least 4 groups must carry the stage's
        // BuffContentId, so 4 pass and 3 are logged.
        if (!buffGroupDataDic.TryGetValue(stage.EventContentId, out var groups))
            DataValidator.WriteErrorLog($"EventContentId :{stage.EventContentId}가 EventContentBuffGroup 엑셀에 없습니다.");
        else if (MapOf(stage) is not HexaTileMap map)
            DataValidator.WriteErrorLog($"EventContentId :{stage.EventContentId}, StageUniqueId : {stage.UniqueId}, HexaTilMap이 없습니다");
        else if (groups.Keys.Count(key => key.BuffContentId == stage.BuffContentId) < map.hexaUnitList.Count(unit => !unit.IsPlayer) - 1)
            DataValidator.WriteErrorLog(
                $"EventContentId :{stage.EventContentId}, StageUniqueId : {stage.UniqueId}, "
                + $"BuffContentId : {stage.BuffContentId} 인 데이터에서 적 유닛의 수가 BuffContentId의 BuffGroup 수보다 많습니다.");
    }

    /// <summary>An event's stages are built without their maps, which only this check asks for.</summary>
    private HexaTileMap? MapOf(EventContentStageInfo stage)
    {
        // A loaded map is kept on the stage, so it is read once. This table's own RawDataPath goes
        // before the validator's. The pattern with var always matches and only gives the path a
        // name for the last test. If the file is missing the map stays null, which the caller
        // logs.
        if (stage.HexaTileMap == null && stage.StrategyMap is { Length: > 0 } name
            && RawMaps.PlaceOf(RawDataPath.Length > 0 ? RawDataPath : DataValidator.RawDataPath, "HexaMap", name) is var path
            && File.Exists(path))
            stage.HexaTileMap = HexaTileMap.LoadHexaMapData(path);
        return stage.HexaTileMap;
    }

    private void ValidateBuffs()
    {
        foreach (var row in DataManager.GetTable<EventContentBuffGroupExcelTable>().Rows())
        {
            // All three ids are looked up alike, so an id of 0 is logged too unless the buff table
            // has a row for it.
            long[] buffs = [row.EventContentBuffId1, row.EventContentBuffId2, row.EventContentDebuffId];
            foreach (var id in buffs.Where(id => !buffExcelDic.ContainsKey(id)))
                DataValidator.WriteErrorLog(
                    $"EventContentId : {row.EventContentId}, EventContentBuffGroupId : {row.BuffGroupId}, BuffId : {id} does not exist at EventContentBuff table");
        }
        foreach (var (id, row) in buffExcelDic)
        {
            // A buff finds its characters by a tag or by a rule, so exactly one of the two must be
            // set. Equal flags mean both or neither, and the message says which: filled in when
            // both are set, empty when neither is.
            var (hasTag, hasRule) = (row.CharacterTag != 0, row.EnumType != 0);
            if (hasTag == hasRule)
                DataValidator.WriteErrorLog($"EventContentBuffId : {id}가 CharacterTag와 EnumType이 둘 다 {(hasTag ? "입력되어" : "비어")} 있습니다.");
            // A buff with only a tag has no rule values to check.
            if (!hasRule)
                continue;
            if (row.EnumTypeValueLength == 0)
                DataValidator.WriteErrorLog($"EventContentBuffId : {id}의 EnumTypeValue 값이 비어있습니다.");
            // Null means the rule's values are not tied to an enum, and they are not checked.
            // Otherwise a text passes if it is exactly a name of the enum, upper and lower case
            // included, or if it reads as an integer. Only the first text that fits neither is
            // logged for a buff.
            var values = ValuesOf(row.EnumType);
            if (values != null && row.GetEnumTypeValueArray()
                .FirstOrDefault(text => !Enum.GetNames(values).Contains(text) && !int.TryParse(text, out _)) is string unknown)
                DataValidator.WriteErrorLog($"EventContentBuffId : {id} {unknown}가 {values.Name} 타입에 맞지 않습니다.");
        }
        // The inner keys are the character ids.
        foreach (var id in characterBonusExcelDic.Values.SelectMany(rows => rows.Keys))
            DataValidator.ValidateParcel(ParcelType.Character, id, "EventContentCharacterBonusExcel");

        // Names the enum whose members a rule's values must come from. The three terrain rules
        // share one enum, since each holds an adaptation value for its own terrain.
        static Type? ValuesOf(EventContentBuffFindRule rule) => rule switch
        {
            EventContentBuffFindRule.WeaponType => typeof(WeaponType),
            EventContentBuffFindRule.SquadType => typeof(SquadType),
            EventContentBuffFindRule.StreetBattleAdaptation or EventContentBuffFindRule.OutdoorBattleAdaptation
                or EventContentBuffFindRule.IndoorBattleAdaptation => typeof(TerrainAdaptationStat),
            EventContentBuffFindRule.BulletType => typeof(BulletType),
            EventContentBuffFindRule.School => typeof(School),
            EventContentBuffFindRule.TacticRange => typeof(TacticRange),
            _ => null,
        };
    }

    private void ValidateBoxes(EventExpiryCheck expiry)
    {
        var elements = boxGachaElementDic.Values.SelectMany(list => list).ToList();
        // Elements of all events are taken together, so a UniqueId must not return in another
        // event.
        DataValidator.ValidateUniqueIds(elements.Select(element => element.UniqueId), _ => "BoxGachaElementUniqueIds");
        foreach (var element in elements)
        {
            CheckParcels(element.Rewards, "BoxGachaElementReward", element.EventContentId, expiry);
            // Boxes may hold no characters, even when the character itself is a valid parcel.
            if (element.Rewards.Exists(reward => reward.Key.Type == ParcelType.Character))
                DataValidator.WriteErrorLog(
                    $"BoxGachaElementReward EventContentId: {element.EventContentId}, UniqueId: {element.UniqueId}, 보상에 캐릭터가 포함 되어있습니다 !");
        }
        var counts = elements.ToLookup(element => (element.EventContentId, element.GroupId, element.Round));
        // A group is compared only if it has elements: an amount of 10 with 9 elements is logged,
        // with none it is passed over here. The loop below reports a round that has no elements at
        // all, provided the event has some in other rounds.
        foreach (var group in boxGachaShopDic.Values.SelectMany(list => list))
            if (counts[(group.EventContentId, group.GroupId, group.Round)].Count() is > 0 and var count)
            {
                if (count != group.GroupElementAmount)
                    DataValidator.WriteErrorLog(
                        $"EventContentId : {group.EventContentId}, GroupId : {group.GroupId}, Count : {group.GroupElementAmount} != Gacha Element Count : {count}");
                expiry.Check(group.EventContentId, group.Rewards);
            }
        foreach (var (id, boxes) in boxGachaManageDic)
        {
            // An event without any elements or without any shop groups is skipped, as there is
            // nothing to hold its rounds against.
            if (!boxGachaElementDic.TryGetValue(id, out var own) || !boxGachaShopDic.TryGetValue(id, out var groups))
                continue;
            // The highest round counts as the last, whatever the order of the rows.
            var last = boxes.Max(box => box.Round);
            foreach (var box in boxes)
            {
                if (!own.Exists(element => element.Round == box.Round))
                    DataValidator.WriteErrorLog($"EventContentId : {id}, Round : {box.Round} 값이 GachaElement 엑셀에 존재하지 않습니다.");
                if (!groups.Exists(group => group.Round == box.Round))
                    DataValidator.WriteErrorLog($"EventContentId : {id}, Round : {box.Round} 값이 GachaShop 엑셀에 존재하지 않습니다.");
                // A box is paid for with an item, and a cost of any other parcel type is logged.
                if (box.Cost.Key.Type != ParcelType.Item)
                {
                    DataValidator.WriteErrorLog($"EventContentId : {id}, ParcelType : {box.Cost.Key.Type} 사용 될 재화가 ItemType이 아닙니다.");
                    expiry.Check(id, box.Cost);
                }
                // The last round and looping rounds need no prize. With rounds 1 to 3 of which 2
                // loops, only round 1 is tested for one.
                if (box.Round != last && !box.IsLoop && !groups.Exists(group => group.IsPrize))
                    DataValidator.WriteErrorLog(
                        $"EventContentId : {id}, Round[{box.Round}]의 IsLoop[{box.IsLoop}]와 Prize상품 수량이 맞지 않습니다.(0개)");
            }
        }
    }

    private void ValidateFortunes(EventExpiryCheck expiry)
    {
        foreach (var (id, draws) in fortuneGachaShopInfoDict)
        {
            // Ids are compared within one event here, so two events may use the same one, unlike
            // the box elements above.
            DataValidator.ValidateUniqueIds(draws.Select(draw => draw.UniqueId),
                draw => $"EventContentFortuneGachaShopExcel ID {draw} is duplicated");
            foreach (var draw in draws)
            {
                // A draw names a group of the fortune table, and a group without an entry there is
                // logged.
                if (!fortuneGachaInfoDict.ContainsKey(draw.FortuneGachaGroupId))
                    DataValidator.WriteErrorLog($"EventContentFortuneGachaExcel에서 그룹 {draw.FortuneGachaGroupId} 가 없습니다.");
                CheckParcels(draw.RewardParcelInfos, $"EventContentFortuneGachaExcel {draw.UniqueId}", id, expiry);
                // The limit must lie on the side of Prob that the modifier moves towards. With
                // Prob 100 and a modifier of 5, a limit of 90 is logged and 100 passes. With a
                // modifier of -5 it is the other way round: 110 is logged. A modifier of 0 puts no
                // demand on the limit.
                if (draw.ProbModifyValue >= 1 && draw.ProbModifyLimit < draw.Prob)
                    DataValidator.WriteErrorLog("ProbModifyValue가 양수지만 ProbModifyLimit이 Prob 보다 낮습니다.");
                if (draw.ProbModifyValue < 0 && draw.ProbModifyLimit > draw.Prob)
                    DataValidator.WriteErrorLog("ProbModifyValue가 음수지만 ProbModifyLimit이 Prob 보다 높습니다.");
            }
        }
    }

    private void ValidateBoards(EventExpiryCheck expiry)
    {
        // The dictionary is keyed by event id, which says nothing about whether the rows' own ids
        // repeat.
        DataValidator.ValidateUniqueIds(locationExcels.Values.Select(row => row.Id),
            id => $"EventContentLocationExcel ID {id} is duplicated.");
        foreach (var zone in ZoneData)
        {
            // If this fails, location is null and the loop over the schedules still runs. Its
            // rewards are then checked as parcels, but not for expiry, as no event is known.
            if (!TryGetEventContentLocationDataByLocationId(zone.LocationId, out var location))
                DataValidator.WriteErrorLog($"Zone {zone.Id}의 이벤트 로케이션 {zone.LocationId}를 찾지 못했습니다.");
            // The rank is only tested when there are schedules at all, so an empty group is logged
            // once and not twice. A zone needs at least one schedule that is open at its own
            // LocationRank.
            if (zone.Schedules.Count == 0)
                DataValidator.WriteErrorLog($"Zone {zone.Id}의 RewardGroup {zone.ScheduleGroupId}의 데이터가 없습니다.");
            else if (zone.GetOpenSchedule(zone.LocationRank) == null)
                DataValidator.WriteErrorLog($"Zone {zone.Id}의 스케줄 중 {zone.LocationRank} 랭크 이하의 데이터가 없습니다.");
            foreach (var schedule in zone.Schedules)
                CheckParcels(schedule.Rewards.Concat(schedule.ExtraRewards), $"스케줄 {schedule.Id}", location?.EventContentId, expiry);
        }
    }

    private void ValidateShops(EventExpiryCheck expiry)
    {
        foreach (var row in shopInfoExcelList)
        {
            CheckGoods(row.EventContentId, "ShopInfo", row.CategoryType, row.GetGoodsIdArray());
            // Types and ids are paired by position, and Zip stops at the shorter column.
            foreach (var (type, id) in row.GetCostParcelTypeArray().Zip(row.GetCostParcelIdArray()))
                expiry.Check(row.EventContentId, type, id);
        }
        foreach (var row in ShopExcels)
            CheckGoods(row.EventContentId, "Shop", row.Id, row.GetGoodsIdArray());
        // A refresh row names a single goods id, wrapped in an array so that it takes the same
        // path as the other shops.
        foreach (var row in ShopRefreshExcels)
            CheckGoods(row.EventContentId, "Shop", row.Id, [row.GoodsId]);

        // The shop argument only labels the log entry. It is an object because it is a category
        // for one table and a row id for the others.
        void CheckGoods(long eventContentId, string table, object shop, long[] goodsIds)
        {
            foreach (var id in goodsIds)
            {
                // No cost means the goods were not found. That is logged, and the missing cost and
                // rewards become empty lists, so the remaining ids are still checked.
                var (cost, rewards) = DataManager.Need<ShopData>().FindGoodsCostAndReward(id);
                if (cost is null)
                    DataValidator.WriteErrorLog($"이벤트 [{eventContentId}]의 {table} [{shop}]에 해당하는 Goods [{id}]가 없습니다.");
                expiry.Check(eventContentId, (cost?.ParcelInfos ?? []).Concat(rewards ?? []));
            }
        }
    }

    /// <summary>
    /// Without an event id there is no season to compare with, so the parcels are validated and the
    /// expiry check is left out.
    /// </summary>
    private static void CheckParcels(IEnumerable<ParcelInfo> parcels, string where, long? eventContentId, EventExpiryCheck expiry)
    {
        foreach (var parcel in parcels)
        {
            DataValidator.ValidateParcel(parcel.Key.Type, parcel.Key.Id, where);
            if (eventContentId is long id)
                expiry.Check(id, parcel);
        }
    }
}
