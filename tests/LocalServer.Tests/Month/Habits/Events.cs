/*
 * Handles the parts that events have in common, leaving the choice of seasons to subclasses.
 * TakeFree and Buy walk through the events whose rewards are still open and do only what each
 * event contains. The loops that spend go on until the account can no longer pay, so they count on
 * each request updating the account. Next and Fight serve subclasses that play stages: one picks
 * the easiest open stage not yet cleared, the other carries it from entry to result.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>What is done alike in all events: their missions, dice, boxes, fortunes and stalls, and how a stage is fought.</summary>
internal abstract class Events : Habit
{
    /// <summary>
    /// The upper limit for prizes drawn from a box in one request.
    /// </summary>
    private const int MostAtOnce = 10;

    /// <summary>A throw, or a handful out of the box, is watched.</summary>
    private const int SecondsToWatch = 4;

    protected abstract IEnumerable<EventContentSeasonInfo> Seasons { get; }

    protected static EventContentData Data => DataManager.Need<EventContentData>();

    protected bool IsPlayable(EventContentSeasonInfo season) => EventContentData.IsEventPlayable(season, Player.Clock);

    /// <summary>Stalls stay some days longer than stages.</summary>
    private List<long> Running => [.. Seasons.Where(season => EventContentData.IsEventRewardable(season, Player.Clock))
        .Select(static season => season.EventContentId)];

    private static bool Has(long id, EventContentType type) => Data.ContainType(id, type);

    public override void TakeFree()
    {
        foreach (var id in Running)
        {
            // Comes before the check below, which reads the stage points and the rewards already
            // taken from the account.
            if (Has(id, EventContentType.Stage))
                Player.Do<EventContentAdventureListNetworkTask>(task => task.EventContentId = id);
            if (Account.EventContentInfo[id] is EventContentObject progress
                && EventContentService.CanReceiveStagePointReward(id, progress.StagePoint, progress.AlreadyReceiveRewardIdList))
                Player.Do<EventContentReceiveStageTotalRewardNetworkTask>(task => task.EventContentId = id);
            if (Has(id, EventContentType.Mission))
                TakeMissions(id);
        }
    }

    private void TakeMissions(long id)
    {
        // First one request for everything, then a fresh list, and then the fixed missions that
        // are still complete and unclaimed, one by one.
        Player.Do<MissionMultipleRewardNetworkTask>(task => (task.MissionCategory, task.EventContentId) = (MissionCategory.All, id));
        Player.Do<MissionListNetworkTask>(task => task.EventContentId = id);
        // The ids are copied out first, because claiming can change the missions being read.
        foreach (var mission in Account.EventContentMission.GetVisibleMissionContents(id, MissionCategory.EventFixed)
            .Where(static content => content is { Complete: true, IsHistory: false }).Select(static content => content.Id).ToList())
            Player.Do<MissionRewardNetworkTask>(task => (task.Request.MissionUniqueId, task.Request.EventContentId) = (mission, id));
    }

    public override void Buy()
    {
        foreach (var id in Running)
        {
            if (Has(id, EventContentType.DiceRace))
                Throw(id);
            if (Has(id, EventContentType.BoxGacha))
                Draw(id);
            // The first fortune's price stands for the purchase.
            if (Data.TryGetFortuneGachaShopInfo(id, out var fortunes))
                while (CanPay(fortunes[0].CostGoodsId) > 0)
                    Watch<EventContentFortuneGachaPurchaseNetworkTask>(task => task.EventContentId = id);
            if (Has(id, EventContentType.Shop))
                BuyStalls(id);
        }
    }

    /// <summary>
    /// How many times the goods can be paid for; the scarcest cost decides. With 25 held at 10 each
    /// and 9 held at 3 each, that is the smaller of 2 and 3, so 2. Goods without a known price give
    /// 0. A known price needs at least one cost, and no amount of zero.
    /// </summary>
    private static long CanPay(long goods) => !DataManager.Need<ShopData>().TryGetValueGoodsCost(goods, out var price) ? 0
        : price.ParcelInfos.Min(static cost => Account.GetCurrentAssetCount(cost) / cost.Amount);

    /// <summary>
    /// Time passes for each request and not for each prize: a handful of ten takes as long as one.
    /// </summary>
    private void Watch<T>(Action<T> fill) where T : AbstractNetworkTask, new()
    {
        Player.Do(fill);
        Player.Pass(SecondsToWatch);
    }

    private void Throw(long id)
    {
        // Dice with a price of their own are used before the ordinary roll. If several have one,
        // the last in the list is chosen and thrown until it can no longer be paid for.
        if (Data.TryGetDiceRaceProbInfo(id, out var dice) && dice.FindLast(static die => die.CostParcelInfo != null) is
            { CostParcelInfo: ParcelInfo price } chosen)
            while (Account.GetCurrentAssetCount(price) >= price.Amount)
                Watch<DiceRaceUseItemNetworkTask>(task => (task.EventContentId, task.DiceRaceResultType) = (id, chosen.DiceRaceResultType));
        if (!Data.TryGetDiceRaceInfo(id, out var race) || CanPay(race.CostGoodsId) == 0)
            return;
        while (CanPay(race.CostGoodsId) > 0)
            Watch<DiceRaceRollNetworkTask>(task => task.EventContentId = id);
        // The lobby is asked again before the laps are checked, and after each claim, so that the
        // loop judges by the new state.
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
        // A box that can be refreshed is changed before more is drawn. Otherwise the smallest of
        // three limits counts: with 57 held at 5 each, 11 could be paid for, but with 8 prizes
        // left in the box 8 are drawn. A count of 0 ends the loop.
        while (Account.EventContentInfo.TryGetBoxGachaProgress(id, out var box) && box.TryGetRoundCostAndCurrentAmount(out var cost, out var held))
            if (box.CanRefresh)
                Player.Do<EventContentBoxGachaShopRefreshNetworkTask>(task => task.EventContentId = id);
            else if (Math.Min(Math.Min(MostAtOnce, box.GachableCount), held / cost.Amount) is > 0 and var count)
                Watch<EventContentBoxGachaShopPurchaseNetworkTask>(task => (task.EventContentId, task.PurchaseCount) = (id, count));
            else
                break;
    }

    /// <summary>The first goods are the dearest, and saved for. Reports only when there are too few.</summary>
    private void BuyStalls(long id)
    {
        // Saving stops one day before the event closes: if it closes on the tenth at noon, from
        // noon on the ninth.
        var isSaving = Seasons.Any(season => season.EventContentId == id && Player.Clock < season.CloseTime.AddDays(-1));
        // A missing answer or an empty shop list gives nothing to buy instead of failing.
        foreach (var product in Player.Ask<EventContentShopListRequest, EventContentShopListResponse>(
            new() { EventContentId = id, CategoryList = [.. Counters(id)] })
            ?.ShopInfos?.SelectMany(static shop => shop.ShopProductList ?? []).Where(static product => !product.SoldOut).ToList() ?? [])
        {
            var goods = product.GetGoodsId(false);
            // Buys as many as both the stock and the purse allow. While saving, goods that cannot
            // be bought end the round, so that cheaper ones further on do not eat up the savings;
            // on the last day they are merely passed over.
            if (Math.Min(product.PurchasesLeft, CanPay(goods)) is > 0 and var count && (Player.IsShortOf("reports") || !Uses.GivesReports(goods)))
                Player.Do<EventContentShopBuyMerchandiseNetworkTask>(task => (task.EventContentId, task.ShopUniqueId, task.GoodsUniqueId,
                    task.PurchaseCount) = (id, product.ShopExcelId, goods, count));
            else if (isSaving)
                break;
        }
    }

    /// <summary>
    /// Counters whose goods are refreshed are left out.
    /// </summary>
    private static IEnumerable<ShopCategoryType> Counters(long id) => DataManager.GetTable<EventContentShopInfoExcelTable>().Rows()
        .Where(row => row.EventContentId == id && !row.IsRefresh).Select(static row => row.CategoryType);

    // Stages. Those on a map are another matter.

    protected static IEnumerable<EventContentStageInfo> Stages(long id) => Data.StageInfos.Where(stage => stage.EventContentId == id
        && stage.ContentType is ContentType.EventContentMainGroundStage or ContentType.EventContentSubStage);

    /// <summary>
    /// Adds up the amounts whatever they are paid in, and gives 0 for a stage without an entry
    /// cost.
    /// </summary>
    protected static long Price(CampaignStageInfo stage) => stage.EnterCost?.ParcelInfos.Sum(static cost => cost.Amount) ?? 0;

    /// <summary>
    /// Null when there is no record, which Next treats as not yet cleared.
    /// </summary>
    protected static CampaignStageHistoryDB? History(EventContentStageInfo stage) =>
        Account.EventContentInfo.TryGetStageHistory(stage.UniqueId, out var history) ? history : null;

    /// <summary>Not won yet, and within reach.</summary>
    protected EventContentStageInfo? Next(long id) => Stages(id).Where(stage => History(stage)?.IsClearedEver != true
            && Account.EventContentInfo[id] is EventContentObject progress && EventContentService.IsOpenStage(
                Player.Clock, stage, Account.ScenarioHistory.GroupHistoryDBs, progress.StageHistoryList, progress.StagePoint, null))
        .OrderBy(static stage => stage.RecommandLevel).FirstOrDefault(static stage => stage.RecommandLevel <= MonthTests.Strength + 2);

    protected bool Fight(EventContentStageInfo stage)
    {
        Player.SaveTeam(EchelonType.EventContent);
        // Decides both the entry and the result request, which must be of the same kind.
        var isBetween = stage.ContentType == ContentType.EventContentSubStage;
        if (isBetween)
            Player.Do<EventContentEnterSubStageNetworkTask>(task =>
                (task.EventContentId, task.StageInfo, task.EchelonNumber) = (stage.EventContentId, stage, 1));
        else
            Player.Do<EventContentEnterMainGroundStageNetworkTask>(task =>
                (task.EventContentId, task.StageInfo, task.EchelonNumber) = (stage.EventContentId, stage, 1));
        // Set up for team 1, which was saved above and named on entry.
        var summary = Player.Fight(BattleSettingFactory.CreateSubAdventure(stage, 1));
        if (isBetween)
            Player.Do<EventContentSubStageResultNetworkTask>(task => (task.EventContentId, task.Summary) = (stage.EventContentId, summary));
        else
            Player.Do<EventContentMainGroundStageResultNetworkTask>(task =>
                (task.EventContentId, task.Summary) = (stage.EventContentId, summary));
        // A defeat is reported to the server like a win, then noted as a lack of strength, and the
        // caller gets false.
        if (!summary.IsPlayerWin)
            Player.Lack($"strength for an event's {stage.GetStageNumber()}");
        return summary.IsPlayerWin;
    }
}
