/*
 * Sells another round of today's plays of a hard stage for gems, and then reports the result in a
 * second popup. SetData has to come before the opening, because OnOpened writes its texts from the
 * stored stage and history. OnClickOk checks the gems and the refills left, and Buy sends the
 * request that fits the content type. The result popup opens only when the response message
 * arrives, not on the click.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>Sells today's plays of a hard stage once more.</summary>
public sealed class UIPopup_HardPlayCountRecover : UIBase
{
    [Bind] public Label descriptionLabel = null!, nextCountLabel = null!, costLabel = null!, refillCountLabel = null!;
    [Bind] public ZorvButton okButton = null!, cancelButton = null!;

    private CampaignStageInfo stageInfo = CampaignStageInfo.Invalid;
    private CampaignStageHistoryDB? stageHistory;

    private static ZorvAccount Account => ZorvAccount.Instance;

    /// <summary>
    /// Amount of the first parcel in the cost. If the table, the cost or its parcels are missing,
    /// the price becomes int.MaxValue, so the gem check turns the player away instead of selling
    /// for nothing.
    /// </summary>
    private static long hardAdventureStagePlayCountRecoverCost =>
        DataManager.Get<ServiceActionData>()?.GetParcelCost(ServiceActionType.HardAdventurePlayCountRecover) is
        {
            ParcelInfos: [var price,
            ..]
        } ? price.Amount : int.MaxValue;

    /// <summary>
    /// Refills still for sale today: with 3 allowed and 1 bought, 2 are left. A stage without a
    /// history counts as none bought.
    /// </summary>
    private long Left => ConstData.CommonData.HardAdventurePlayCountRecoverDailyNumber - (stageHistory?.TodayPurchasePlayCountHardStage
        ?? 0);

    internal static string NameOf(CampaignStageInfo stage) => $"{stage.StageDifficulty} {stage.GetStageNumber()}";

    public void SetData(CampaignStageInfo stage, CampaignStageHistoryDB? history) => (stageInfo, stageHistory) = (stage, history);

    protected override void OnCreate()
    {
        base.OnCreate();
        okButton.onClick.Add(OnClickOk);
        cancelButton.onClick.Add(OnBack);
        this.Hear<CampaignPurchasePlayCountHardStageResponseMessage>(_ =>
        {
            // Reads the history from the account again instead of using stageHistory, so that the
            // list item shows the account's current record.
            if (UIManager.Instance.IsOpened<UIStageSelect>())
                UIManager.Instance.Get<UIStageSelect>()!.RefreshListItem(Account.CampaignInfo.GetHistory(stageInfo.UniqueId));
            ShowResult();
        });
        this.Hear<EventContentPurchasePlayCountHardStageResponseMessage>(_ => ShowResult());
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        nextCountLabel.Text = ConstData.CommonData.HardStageCount.ToString(CultureInfo.InvariantCulture);
        costLabel.Text = hardAdventureStagePlayCountRecoverCost.ToString(CultureInfo.InvariantCulture);
        descriptionLabel.Text = ScreenLooks.Localize("UI_Popup_Hard_PlayCount_Recover_Request", NameOf(stageInfo));
        refillCountLabel.Text = ScreenLooks.Localize("UI_Popup_Hard_PlayCount_Today_RefillCount", Left);
    }

    public void OnClickOk()
    {
        var cost = hardAdventureStagePlayCountRecoverCost;
        // Gems come first, so a player short of both gems and refills is told about the gems. A
        // balance equal to the cost is enough.
        if (Account.GetCurrentCurrency(CurrencyTypes.Gem) < cost)
            MissingCost.Tell("UI_Popup_NotEnoughGem");
        else if (Left < 1)
            UIManager.Instance.OpenAsync<UIPopup_System>(static popup =>
                popup.InitializeWithKey("UI_Popup_Hard_PlayCount_Non_Purchase", null), _ => UIManager.Instance.Close(this));
        else
            Buy();
    }

    private void Buy()
    {
        switch (stageInfo.ContentType)
        {
            case ContentType.CampaignMainStage or ContentType.CampaignExtraStage:
                NetworkTaskManager.Send(new CampaignPurchasePlayCountHardStageNetworkTask { StageId = stageInfo.UniqueId });
                break;
            case ContentType.EventContentMainStage or ContentType.EventContentMainGroundStage:
                // An event stage is named by its event as well as by its own id, so this request
                // carries both.
                NetworkTaskManager.Send(new EventContentPurchasePlayCountHardStageNetworkTask
                {
                    EventContentId = (stageInfo as EventContentStageInfo)?.EventContentId ?? 0,
                    StageUniqueId = stageInfo.UniqueId,
                });
                break;
        }
    }

    /// <summary>
    /// Shared by both responses. The stage is handed over while the result popup is being set up,
    /// before its OnOpened needs it.
    /// </summary>
    private void ShowResult() =>
        UIManager.Instance.OpenAsync<UIPopup_HardPlayCountResult>(popup => popup.SetData(stageInfo), _ => UIManager.Instance.Close(this));

    public override void Sample()
    {
        SampleAccount.Fill();
        SetData(DataManager.Need<CampaignData>().GetStageInfo(1011203)!, null);
    }
}

public sealed class UIPopup_HardPlayCountResult : UIBase
{
    [Bind] public Label descriptionLabel = null!, currentCountLabel = null!;

    private CampaignStageInfo stageInfo = CampaignStageInfo.Invalid;

    /// <summary>
    /// Only stores the stage; the texts are written in OnOpened, so a call after the opening does
    /// not change what is shown.
    /// </summary>
    public void SetData(CampaignStageInfo stage) => stageInfo = stage;

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // The full daily number from the constants, the same one the purchase popup promised, not
        // a count read from the account.
        currentCountLabel.Text = ConstData.CommonData.HardStageCount.ToString(CultureInfo.InvariantCulture);
        descriptionLabel.Text = ScreenLooks.Localize("UI_Popup_Hard_PlayCount_Purchase_Success",
            UIPopup_HardPlayCountRecover.NameOf(stageInfo));
    }

    public override void Sample() => SetData(DataManager.Need<CampaignData>().GetStageInfo(1011203)!);
}
