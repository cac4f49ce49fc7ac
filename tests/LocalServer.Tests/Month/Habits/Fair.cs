namespace Zorv.LocalServer.Tests;

/// <summary>The lantern fair: each stage once, then the last of them again and again; dice and boxes, and the dearest goods first.</summary>
internal sealed class Fair : Habit
{
    private const long Original = 818, Die = 8182;

    /// <summary>A throw, or a handful out of the box, is watched.</summary>
    private const int SecondsToWatch = 4;

    public override OpenConditionContent Content => OpenConditionContent.EventContent;

    public override long Season => Find(static season => season.CloseTime);

    /// <summary>Its stalls stay some days longer.</summary>
    private long Stalls => Find(static season => season.ExtensionTime);

    private static EventContentData Events => DataManager.Need<EventContentData>();

    private long Find(Func<EventContentSeasonInfo, DateTime> end) => Events.SeasonInfos.FirstOrDefault(season =>
        season.OriginalEventContentId == Original && season.EventContentType == EventContentType.Stage
            && TimeService.Between(Player.Clock, season.OpenTime, end(season)))?.EventContentId ?? 0;

    public override void TakeFree()
    {
        if (Stalls is not (> 0 and var id))
            return;
        Player.Do<EventContentAdventureListNetworkTask>(task => task.EventContentId = id);
        if (Account.EventContentInfo[id] is EventContentObject fair
            && EventContentService.CanReceiveStagePointReward(id, fair.StagePoint, fair.AlreadyReceiveRewardIdList))
            Player.Do<EventContentReceiveStageTotalRewardNetworkTask>(task => task.EventContentId = id);
        Player.Do<MissionMultipleRewardNetworkTask>(task => (task.MissionCategory, task.EventContentId) = (MissionCategory.All, id));
        Player.Do<MissionListNetworkTask>(task => task.EventContentId = id);
        foreach (var mission in Account.EventContentMission.GetVisibleMissionContents(id, MissionCategory.EventFixed)
            .Where(static content => content is { Complete: true, IsHistory: false }).Select(static content => content.Id).ToList())
            Player.Do<MissionRewardNetworkTask>(task => (task.Request.MissionUniqueId, task.Request.EventContentId) = (mission, id));
    }

    public override void SpendPoints(long points)
    {
        var left = MonthTests.Points - points;
        while (Player.HasTime && Next() is EventContentStageInfo stage && MonthTests.Points - Price(stage) >= left && Fight(stage))
            Player.Grow();
        var known = Stages.Where(static stage => History(stage)?.BestStarRecord == 3 && StageService.IsSweepableStage(stage))
            .OrderByDescending(static stage => stage.RecommandLevel);
        foreach (var stage in known)
        {
            var count = (MonthTests.Points - left) / Price(stage);
            while (count > 0 && !CampaignService.IsAvailableStageToday(stage, History(stage), count, Player.Clock))
                count--;
            if (count > 0)
                Player.Do<ContentSweepNetworkTask>(task => (task.Content, task.StageId, task.EventContentId, task.Count)
                    = (stage.ContentType, stage.UniqueId, stage.EventContentId, count));
        }
    }

    /// <summary>Its map is another matter.</summary>
    private IEnumerable<EventContentStageInfo> Stages => Events.StageInfos.Where(stage => stage.EventContentId == Season
        && stage.ContentType is ContentType.EventContentMainGroundStage or ContentType.EventContentSubStage);

    private static long Price(CampaignStageInfo stage) => stage.EnterCost?.ParcelInfos.Sum(static cost => cost.Amount) ?? 0;

    private static CampaignStageHistoryDB? History(EventContentStageInfo stage) =>
        Account.EventContentInfo.TryGetStageHistory(stage.UniqueId, out var history) ? history : null;

    private EventContentStageInfo? Next() => Stages.Where(stage => History(stage)?.IsClearedEver != true
            && Account.EventContentInfo[stage.EventContentId] is EventContentObject fair && EventContentService.IsOpenStage(
                Player.Clock, stage, Account.ScenarioHistory.GroupHistoryDBs, fair.StageHistoryList, fair.StagePoint, null))
        .OrderBy(static stage => stage.RecommandLevel).FirstOrDefault(static stage => stage.RecommandLevel <= MonthTests.Strength + 2);

    private bool Fight(EventContentStageInfo stage)
    {
        Player.SaveTeam(EchelonType.EventContent);
        BattleSummary summary;
        if (stage.ContentType == ContentType.EventContentSubStage)
        {
            Player.Do<EventContentEnterSubStageNetworkTask>(task =>
                (task.EventContentId, task.StageInfo, task.EchelonNumber) = (stage.EventContentId, stage, 1));
            summary = Player.Fight(BattleSettingFactory.CreateSubAdventure(stage, 1));
            Player.Do<EventContentSubStageResultNetworkTask>(task => (task.EventContentId, task.Summary) = (stage.EventContentId, summary));
        }
        else
        {
            Player.Do<EventContentEnterMainGroundStageNetworkTask>(task =>
                (task.EventContentId, task.StageInfo, task.EchelonNumber) = (stage.EventContentId, stage, 1));
            summary = Player.Fight(BattleSettingFactory.CreateSubAdventure(stage, 1));
            Player.Do<EventContentMainGroundStageResultNetworkTask>(task =>
                (task.EventContentId, task.Summary) = (stage.EventContentId, summary));
        }
        if (!summary.IsPlayerWin)
            Player.Lack($"strength for the fair's {stage.GetStageNumber()}");
        return summary.IsPlayerWin;
    }

    public override void Buy()
    {
        if (Stalls is not (> 0 and var id))
            return;
        Throw(id);
        Draw(id);
        foreach (var product in Player.Ask<EventContentShopListRequest, EventContentShopListResponse>(
            new() { EventContentId = id, CategoryList = [ShopCategoryType.EventContent_0, ShopCategoryType.EventContent_1] })
            ?.ShopInfos?.SelectMany(static shop => shop.ShopProductList ?? []).ToList() ?? [])
            if (product.GetGoodsId(false) is var goods
                && DataManager.Need<ShopData>().TryGetValueGoodsCost(goods, out var price)
                && Math.Min(product.PurchasesLeft, price.ParcelInfos.Min(static cost =>
                    Account.ItemInventory.GetCountSum(cost.Key.Id) / cost.Amount)) is > 0 and var count)
                Player.Do<EventContentShopBuyMerchandiseNetworkTask>(task => (task.EventContentId, task.ShopUniqueId, task.GoodsUniqueId,
                    task.PurchaseCount) = (id, product.ShopExcelId, goods, count));
    }

    private void Throw(long id)
    {
        if (Account.ItemInventory.GetCountSum(Die) == 0)
            return;
        while (Account.ItemInventory.GetCountSum(Die) > 0 && Player.HasTime)
        {
            Player.Do<DiceRaceRollNetworkTask>(task => task.EventContentId = id);
            Player.Pass(SecondsToWatch);
        }
        Player.Do<DiceRaceLobbyNetworkTask>(task => task.EventContentId = id);
        while (Account.EventContentDiceRaceObject.DiceRaceLapRewardRedDot(id, out _, out _))
        {
            Player.Do<DiceRaceLapRewardNetworkTask>(task => task.EventContentId = id);
            Player.Do<DiceRaceLobbyNetworkTask>(task => task.EventContentId = id);
        }
    }

    /// <summary>On to the next box as soon as its prizes are out.</summary>
    private void Draw(long id)
    {
        Player.Do<EventContentBoxGachaShopListNetworkTask>(task => task.EventContentId = id);
        while (Account.EventContentInfo.TryGetBoxGachaProgress(id, out var box) && box.TryGetRoundCostAndCurrentAmount(out var cost, out var held))
            if (box.CanRefresh)
                Player.Do<EventContentBoxGachaShopRefreshNetworkTask>(task => task.EventContentId = id);
            else if (Math.Min(Math.Min(10, box.GachableCount), held / cost.Amount) is > 0 and var count)
            {
                Player.Do<EventContentBoxGachaShopPurchaseNetworkTask>(task => (task.EventContentId, task.PurchaseCount) = (id, count));
                Player.Pass(SecondsToWatch);
            }
            else
                break;
    }
}
