using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>Stages that were mastered are won again from their popup.</summary>
[Collection(World.Collection)]
public sealed class SweepRoadTests : PlayerAtHome
{
    private const long Stage = 1011101;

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
        Assert.Equal((1, points / price), (popup.stageSweep!.SweepCount, popup.stageSweep.MaxSweepCount));
        popup.stageSweep.plusButton.button!.Tap();
        Await(() => popup.stageSweep.SweepCount == 2);
        popup.stageSweep.Tap("startButton");
        Await(Stands<UIPopup_System>);
        The<UIPopup_System>().OkButton.Tap();
        Await(Stands<UISweepResult>);
        var result = The<UISweepResult>();
        Await(() => !result.scrollController.IsPlaying);
        Assert.Equal(2, result.scrollController.Count);
        Assert.Equal(account.GetCurrentCurrency(CurrencyTypes.Gold) - gold,
            result.scrollController.SelectMany(static run => run.rewardDict[RewardTag.Default])
            .Where(static parcel => parcel.Key is { Type: ParcelType.Currency, Id: (long)CurrencyTypes.Gold })
            .Sum(static parcel => parcel.Amount));
        Assert.True(TaskManager.Instance.GetTask<ToastTask>()!.CanShowMissionToast);
        // Two runs are enough for a new player's second level.
        Await(Stands<UILevelUpPopup>);
        Input.ReportKey(Key.Back);
        Await(static () => !UIManager.Instance.IsOpened<UILevelUpPopup>() && UIManager.CanInputLayer.CanInput);
        result.Tap("confirmButton");
        Await(Stands<UIPopup_StageInfo_New>);
        Assert.Equal(1, popup.stageSweep.SweepCount);
    }
}
