/*
 * Takes the player from the stage popup into the stage. OnClickOkButton goes through the daily
 * plays, the cost, a pending sweep, the inventory and the mailbox in that order, and EnterStage is
 * reached only through the last of them. EnterStage closes the popup and chooses by content type:
 * some stages are requested directly, others open the formation screen first and send the request
 * from its callback.
 */
namespace Zorv.Screens;

public abstract partial class UIPopup_StageInfo
{
    /// <summary>Each check that fails tells why, and leaves the popup as it is.</summary>
    public void OnClickOkButton()
    {
        // && binds tighter than ||, so a free stage skips the cost but not the daily limit. CanPay
        // isn't called once CanPlayToday has refused, so only one message opens.
        if (!CanPlayToday() || !SpecialOperationEventFreeStageCheck && !CanPay())
            return;
        // With a sweep count above 1 the click does not enter the stage: the player is asked
        // first, and OK initializes the sweep panel again.
        if (!SpecialOperationEventFreeStageCheck && stageSweep is { SweepCount: > 1 } sweep)
        {
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeOkCancelWithKey("UI_Popup_InstantClear_PlayCount_Notice",
                () => sweep.Initialize(stageInfo, stageHistory), null));
            return;
        }
        if (Account.CheckInventoryToEnterAndShowMessage(CloseThis))
            Account.MailBox.CheckMailCountComesToSoftcap(EnterStage, CloseThis);
    }

    private void CloseThis() => UIManager.Instance.Close(this);

    private bool CanPlayToday()
    {
        var limit = UIService.GetHardTotalPlayCounts(stageInfo.ContentType);
        // Passes a stage that is not hard, has no history, belongs to an event without a limit, or
        // has plays left. With a limit of 3, a count of 2 passes and 3 is refused.
        if (stageInfo.StageDifficulty != StageDifficulty.Hard || stageHistory == null || IsEventStage && limit < 1
            || limit > stageHistory.TodayPlayCountForUI)
            return true;
        // These event stages only get a notice; the rest are offered the popup that sells more
        // plays.
        if (stageInfo.ContentType is ContentType.EventContentMainStage or ContentType.EventContentMainGroundStage)
            UIManager.Instance.OpenAsync<UIPopup_System>(static popup =>
                popup.InitializeWithKey("UI_Popup_Hard_PlayCount_Non_Purchase", null));
        else
            UIManager.Instance.OpenAsync<UIPopup_HardPlayCountRecover>(popup => popup.SetData(stageInfo, stageHistory));
        return false;
    }

    private bool CanPay()
    {
        // A stage without an entry cost passes, and so does a balance that exactly equals the
        // cost.
        if (stageInfo.EnterParcelInfo is not ParcelInfo cost || Account.GetCurrentAssetCount(cost) >= cost.Amount)
            return true;
        // An item or other parcel gets a plain message, while missing action points lead to an
        // offer of their own.
        if (cost.Key.Type != ParcelType.Currency)
            UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup.InitializeWithKey("AccountCurrencyCannotAffordCost", null));
        else if (cost.Key.Id == (long)CurrencyTypes.ActionPoint)
            MissingCost.OfferActionPoints();
        else
            return true;
        return false;
    }

    private void EnterStage()
    {
        // Callbacks below run after the popup has closed; the local keeps them on the stage that
        // was clicked, even if the field changes meanwhile.
        var stage = stageInfo;
        CloseThis();
        var campaign = TaskManager.Instance.GetOrAddTask<CampaignTask>();
        switch (stage.ContentType)
        {
            case ContentType.CampaignMainStage:
                campaign.RequestEnterMainStage(stage, stageHistory, false);
                break;
            // The formation opens from the callback of Tell. A stage cleared before passes null in
            // place of its scenario.
            case ContentType.CampaignSubStage or ContentType.CampaignExtraStage:
                // As on a map: told until it is won.
                CampaignTask.Tell(stageHistory is { IsClearedEver: true } ? null : stage.EnterScenarioID,
                    () => StageFormation.Open(UIFormation.From.SubStage, EchelonType.Adventure, stage,
                        (_, number) => campaign.RequestEnterSubStage(stage, number)));
                break;
            case ContentType.CampaignTutorialStage:
                // The tutorial request takes no echelon number, so both callback arguments are
                // dropped.
                StageFormation.Open(UIFormation.From.TutorialStage, EchelonType.Adventure, stage,
                    (_, _) => campaign.RequestEnterTutorialStage(stage));
                break;
            case ContentType.EventContentMainStage:
                TaskManager.Instance.GetOrAddTask<EventContentTask>().RequestEnterMainStage(stage, stageHistory, false);
                break;
            case ContentType.EventContentSubStage:
                StageFormation.Open(UIFormation.From.EventSubStage, EchelonType.EventContent, stage,
                    (_, number) => TaskManager.Instance.GetOrAddTask<EventContentTask>().RequestEnterSubStage(stage, number));
                break;
            case ContentType.EventContentMainGroundStage:
                StageFormation.Open(UIFormation.From.EventContent, EchelonType.EventContent, stage,
                    (_, number) => TaskManager.Instance.GetOrAddTask<EventContentTask>().RequestEnterMainGroundStage(stage, number));
                break;
            default:
                // Maps of events come with the maps.
                UIManager.Instance.OpenPopupForUnderConstruction();
                break;
        }
    }
}
