/*
 * Follows the sweep of won stages from the stage popup to the booked rewards. Each test fills the
 * server's books in the GoHome callback, opens the popup and compares what it shows with the
 * account. The first sweeps a stage twice and walks through the confirmation, result and level-up
 * screens in order. The second moves the game's clock to see when plays of a hard stage return.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>Stages that were mastered are won again from their popup.</summary>
[Collection(World.Collection)]
public sealed class SweepRoadTests : PlayerAtHome
{
    private const long Stage = 1011101;

    /// <summary>
    /// Needs three stars in the history and enough action points, both given before the client logs
    /// in. The amounts are read before the sweep, since the account changes with it.
    /// </summary>
    [Fact]
    public void A_mastered_stage_is_swept_and_pays_what_its_results_show()
    {
        GoHome(static call =>
        {
            call.Change(Books.Stages).Histories.Add(new()
            {
                AccountServerId = call.Account,
                ChapterUniqueId = 101,
                StageUniqueId = Stage,
                Star1Flag = true,
                Star2Flag = true,
                Star3Flag = true,
                ClearTurnRecord = 1,
                FirstClearRewardReceive = call.Now
            });
            call.Ledger.Give([new ParcelInfo(ParcelType.Currency, (long)CurrencyTypes.ActionPoint, 40)]);
        });
        var account = ZorvAccount.Instance;
        UIManager.Instance.OpenAsync<UIStageSelect>();
        Await(static () => Stands<UIStageSelect>() && The<UIStageSelect>().FindListItem(Stage) != null);
        The<UIStageSelect>().OpenStageInfoPopup(DataManager.Need<CampaignData>().GetStageInfo(Stage)!,
            account.CampaignInfo.GetHistory(Stage));
        Await(Stands<UIPopup_StageInfo_New>);
        var (popup, points, gold) = (The<UIPopup_StageInfo_New>(), account.GetCurrentCurrency(CurrencyTypes.ActionPoint),
            account.GetCurrentCurrency(CurrencyTypes.Gold));
        var price = DataManager.Need<CampaignData>().GetStageInfo(Stage)!.StageEnterCostAmount;
        // Whole division gives the limit: 45 points at a price of 10 would allow 4 runs. The count
        // starts at 1.
        Assert.Equal((1, points / price), (popup.stageSweep!.SweepCount, popup.stageSweep.MaxSweepCount));
        popup.stageSweep.plusButton.button!.Tap();
        Await(() => popup.stageSweep.SweepCount == 2);
        // Which of the two buttons was meant is asked first.
        popup.Tap("okButton");
        Await(Stands<UIPopup_System>);
        // Declining must start nothing and keep the chosen count of 2.
        The<UIPopup_System>().CancelButton.Tap();
        Await(() => Stands<UIPopup_StageInfo_New>() && popup.stageSweep.SweepCount == 2);
        popup.stageSweep.Tap("startButton");
        Await(Stands<UIPopup_System>);
        The<UIPopup_System>().OkButton.Tap();
        Await(Stands<UISweepResult>);
        var result = The<UISweepResult>();
        Await(() => !result.scrollController.IsPlaying);
        Assert.Equal(2, result.scrollController.Count);
        // The gold gained must equal the gold listed under the default rewards of both runs. Other
        // tags and other currencies are filtered out.
        Assert.Equal(account.GetCurrentCurrency(CurrencyTypes.Gold) - gold,
            result.scrollController.SelectMany(static run => run.rewardDict[RewardTag.Default])
            .Where(static parcel => parcel.Key is { Type: ParcelType.Currency, Id: (long)CurrencyTypes.Gold })
            .Sum(static parcel => parcel.Amount));
        Assert.True(TaskManager.Instance.GetTask<ToastTask>()!.CanShowMissionToast);
        // Two runs are enough for a new player's second level, which a quick touch doesn't leave behind.
        result.Close();
        // The level-up popup comes over the results. The Back key must close only the popup, so
        // the results are left by their own button afterwards.
        Await(Stands<UILevelUpPopup>);
        Assert.True(UIManager.Instance.IsOpened<UISweepResult>());
        Input.ReportKey(Key.Back);
        Await(static () => !UIManager.Instance.IsOpened<UILevelUpPopup>() && UIManager.CanInputLayer.CanInput);
        result.Tap("confirmButton");
        Await(Stands<UIPopup_StageInfo_New>);
        Assert.Equal(1, popup.stageSweep.SweepCount);
    }

    [Fact]
    public void Plays_of_a_hard_stage_are_there_again_when_they_were_bought_and_when_the_day_has_changed()
    {
        const long Hard = 1011201;
        // The clock reads this variable on each call, so assigning to it later moves the server's
        // time.
        var now = new DateTime(2026, 3, 5, 3, 50, 0);
        game.Clock = () => now;
        GoHome(call =>
        {
            WinAll(call);
            var history = call.Change(Books.Stages).Histories.Find(static known => known.StageUniqueId == Hard)!;
            history.Star2Flag = true;
            history.Star3Flag = true;
            // Uses up the day's plays. LastPlay must lie on the same game day, or the count would
            // already be outdated at the first look.
            history.TodayPlayCount = ConstData.CommonData.HardStageCount;
            history.LastPlay = now;
            call.Ledger.Give([new ParcelInfo(CurrencyTypes.ActionPoint, 200), new ParcelInfo(CurrencyTypes.Gem, 500)]);
        });
        UIManager.Instance.OpenAsync<UIPopup_StageInfo_New>(static popup =>
            popup.SetData(DataManager.Need<CampaignData>().GetStageInfo(Hard)!, ZorvAccount.Instance.CampaignInfo.GetHistory(Hard)));
        Await(Stands<UIPopup_StageInfo_New>);
        var popup = The<UIPopup_StageInfo_New>();
        Assert.Equal(0, popup.stageSweep!.MaxSweepCount);
        var purchase = NetworkTaskManager.CreateTask<CampaignPurchasePlayCountHardStageNetworkTask>();
        purchase.StageId = Hard;
        NetworkTaskManager.Request(purchase);
        // The variable is never assigned again; the comparison itself turns true when the finished
        // task has been destroyed. The request below is awaited in the same way.
        Await(() => purchase == null);
        Assert.Equal((3, 1), (popup.stageSweep.MaxSweepCount, popup.stageSweep.SweepCount));

        // Ten minutes later on the same date, yet a new game day: it changes at four o'clock, not
        // at midnight.
        now = new DateTime(2026, 3, 5, 4, 0, 0);
        // The open popup learns of the new day through a request, and any will do. Two frames then
        // let it redraw its label.
        var anything = NetworkTaskManager.CreateTask<ItemListNetworkTask>();
        NetworkTaskManager.Request(anything);
        Await(() => anything == null);
        world.Frames(2);
        Assert.Equal("3/3", popup.hardAdmissionDisplay!.hardStagePlayCountLabel!.Text);
    }
}
