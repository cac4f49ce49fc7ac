/*
 * Tells the player in the lobby what is due, one popup after another: notices after a login,
 * rewards of purchases, items that have expired or soon will, guides and an offer to synthesise.
 * PlayOpeningSequence clears the sequencer and fills it with these as tracks. The coroutine tracks
 * open their popups through CoOpen, directly or by CoShow, and poll until they are closed. The
 * guide queue outlives a run, so what is left over comes with the next. The synthesis offer isn't
 * waited for: its answer arrives later as a message.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>What the player is told when her student stands in the lobby, one after another.</summary>
public sealed partial class UILobby
{
    /// <summary>Guides still due. One that leads to another screen closes the lobby; the others wait for the way back.</summary>
    private readonly Queue<ManagementGuidePopupData> guides = [];

    private bool isWaitingForGuide;

    /// <summary>Each time that somebody is in place, also after a change inside the lobby. A guide is heard out first.</summary>
    public void PlayOpeningSequence()
    {
        isWaitingForGuide = TaskManager.IsAlive && TaskManager.Instance.GetTask<TutorialTask>() is { IsTutorialState: true };
        if (isWaitingForGuide)
        {
            if (gachaTag != null)
                gachaTag.RefreshTags();
            return;
        }
        // Both early returns lie before the login flag is reset, so a run that stops here or for a
        // tutorial leaves the first visit still due.
        if (ZorvAccount.Instance.CurrencyInfo.DBCache == null)
        {
            UIManager.Instance.OpenAsync<UIPopup_System>(static popup =>
                popup.InitializeWithKey("AccountCurrencySyncError", AssetHost.Logout));
            return;
        }
        var first = UIManager.IsFirstEnterLobbyAfterLogin;
        UIManager.IsFirstEnterLobbyAfterLogin = false;
        Sequencer.Clear();
        if (first)
            Sequencer.AddTrack(CoNotices, true);
        Sequencer.AddTrack(CoProductRewards, true);
        Sequencer.AddTrack(CoExpiredItems, true);
        Sequencer.AddTrack(CoExpiringItems, true);
        Sequencer.AddTrack(() => CoGuides(first), true);
        Sequencer.AddTrack(OfferSynthesis, true);
        Sequencer.Play();
    }

    private void GoOnAfterGuide()
    {
        // Matters only if a run was held back. The new run asks about the tutorial again, so it
        // may stop once more and keep waiting.
        if (isWaitingForGuide)
            PlayOpeningSequence();
    }

    /// <summary>
    /// Shared by the opening track and the notice button. Missing data gives empty arrays, not
    /// null.
    /// </summary>
    private static (ManagementNoticeData[] Notices, ManagementNoticeData[] Events) CurrentNotices()
    {
        var data = ManagementDataRepository.Instance.Data;
        return (Current(data?.Notices), Current(data?.Events));

        static ManagementNoticeData[] Current(ManagementNoticeData[]? all) =>
            [.. (all ?? []).Where(static notice => UIService.IsRemainExpirationTime(notice.StartDate, notice.EndDate))];
    }

    private static IEnumerator CoNotices()
    {
        var (notices, events) = CurrentNotices();
        if (!UILobbyService.CanOpenNotice() || notices.Length + events.Length == 0 || UIManager.Instance.IsOpened<UIPopup_System>())
            yield break;
        // The second argument is 1 only without notices: 0 notices and 2 events give 1, 3 notices
        // give 0. Both empty can't reach this line.
        yield return CoOpen<UINotice>(notice => notice.Initialized(true, notices.Length == 0 ? 1 : 0, null));
        while (UIManager.Instance.IsOpened<UINotice>())
            yield return null;
    }

    /// <summary>Ends when the screen stands, or won't.</summary>
    private static IEnumerator CoOpen<T>(Action<T> fill) where T : UIBase
    {
        using var hold = InputProtecter.Hold(InputLayer.Temp1);
        yield return UIManager.Instance.Open(fill);
    }

    // What purchases have brought, and what time has taken. Each is told once.

    private static IEnumerator CoProductRewards()
    {
        var billing = ZorvAccount.Instance.AccountBillingInfo;
        var (rewards, isMailed) = (billing.MonthlyProductRewards, billing.MonthlyProductRewardMailExist);
        // Emptied before the first popup, since the track pauses there: a run that starts
        // meanwhile finds nothing to tell a second time.
        billing.MonthlyProductRewards = null;
        billing.MonthlyProductRewardMailExist = false;
        if (rewards != null)
            yield return CoShow<UIRewardPopup>(popup => popup.Initialize(rewards));
        if (isMailed)
            yield return CoShow<UIPopup_System>(static popup =>
                popup.InitializeByMessagePopup("Alert_SendToMailBox_ProductMonthly_OverLimit", null));
    }

    private static IEnumerator CoExpiredItems()
    {
        // Each item is paired with its table row; one without a row gets the default, which the
        // IsEmpty filter is there to drop. The lookup's key is true for items that simply vanish
        // and false for those that turn into another parcel.
        var expired = (ZorvAccount.Instance.ExpiryItems ?? [])
            .Select(static item => (Item: item, Row: DataManager.Need<ItemData>().TryGetData(item.UniqueId, out var row) ? row : default))
            .Where(static expired => !expired.Row.IsEmpty)
            .ToLookup(static expired => expired.Row.ExpiryChangeParcelType == ParcelType.None);
        // ToLookup has already run the query, so the list can be let go here, before a popup
        // pauses the track.
        ZorvAccount.Instance.ExpiryItems = null;
        ItemObject[] deleted = [.. expired[true].Select(static gone => new ItemObject(gone.Item))];
        if (deleted.Length > 0)
            yield return CoShow<UIPopup_NonEquipmentItem>(popup =>
                popup.Initialize(deleted, null, ScreenLooks.Localize("DeleteItem_ExpirationDate")));
        // The new amount counts for the whole stack: 3 expired pieces at 10 each become 30.
        List<ParcelExchangeData> exchanged = [.. expired[false].Select(static gone =>
            new ParcelExchangeData(new(ParcelType.Item, gone.Item.UniqueId, gone.Item.StackCount),
            new(gone.Row.ExpiryChangeParcelType, gone.Row.ExpiryChangeId, gone.Row.ExpiryChangeAmount * gone.Item.StackCount)))];
        if (exchanged.Count > 0)
            yield return CoShow<UIPopup_ParcelExchange>(popup =>
                popup.Initialize(exchanged, ScreenLooks.Localize("POPUP_TITLE_NOTICE"), ScreenLooks.Localize("ChangeItem_ExpirationDate"),
                    null));
    }

    /// <summary>Once a day.</summary>
    private static IEnumerator CoExpiringItems()
    {
        if (!UILobbyService.CanOpenShortExpirationItem()
            || ZorvAccount.Instance.ItemInventory.GetShortExpirationItems() is not { Count: > 0 } soon)
            yield break;
        // Saved before the popup opens, and only when something is about to expire: a day with
        // nothing to tell isn't used up, while a popup that fails to come still counts as shown.
        var record = UILobbyService.Record<ShowLobbyShortExpirationItemSavdData>();
        record.Set();
        record.Save();
        yield return CoShow<UIPopup_NonEquipmentItem>(popup =>
            popup.Initialize(soon, null, ScreenLooks.Localize("UIPopup_ItemExpiration_Notice")));
    }

    /// <summary>Until the player has closed it, or it won't come.</summary>
    private static IEnumerator CoShow<T>(Action<T> fill) where T : UIBase
    {
        yield return CoOpen(fill);
        while (UIManager.Instance.IsOpened<T>())
            yield return null;
    }

    // Guides.

    private IEnumerator CoGuides(bool first)
    {
        // Filled once after a login; later runs go on with what is left. Of several surveys only
        // the first is taken: survey A, guide B, survey C leave A and B in the queue.
        if (first)
        {
            guides.Clear();
            var hasSurvey = false;
            foreach (var guide in ManagementDataRepository.Instance.GetActiveGuidePopupDataList())
            {
                var isSurvey = guide.GuidePopupType == GuidePopupType.SurveyGuidePopup;
                if (!isSurvey || !hasSurvey)
                    guides.Enqueue(guide);
                hasSurvey |= isSurvey;
            }
        }
        while (guides.Count > 0)
        {
            // The player may have touched a button just now: what leads away from here has the word, and the rest waits for the next visit.
            while (!UIManager.CanInputLayer.CanInput)
                yield return null;
            // Asked before Dequeue, so the next guide stays in the queue when the player has left.
            if (!UIManager.Instance.IsOpened<UILobby>())
                yield break;
            var guide = guides.Dequeue();
            var seen = ClientSaveDataRepository.Instance.Get<GuidePopupWatchedOnceSaveData>();
            if (guide.PopupType == PopupType.OneTime && seen.GuidePopupIdList?.Contains(guide.Id) == true)
                continue;
            string? next = null;
            yield return CoOpen<UIPopup_Guide>(popup => popup.SetData(guide, name => next = name));
            // Recorded while the popup stands, not when it closes, so quitting the game in front
            // of it still counts as seen. If it never opened, nothing is saved and it is due again
            // after the next login.
            if (UIManager.Instance.IsOpened<UIPopup_Guide>() && guide.PopupType == PopupType.OneTime)
            {
                (seen.GuidePopupIdList ??= []).Add(guide.Id);
                ClientSaveDataRepository.Instance.Save(seen);
            }
            while (UIManager.Instance.IsOpened<UIPopup_Guide>())
                yield return null;
            // Its answer may have opened another one, which has the word. Until that one stands, or won't, no input is taken.
            yield return null;
            while (next != null && (UIManager.Instance.IsOpened(next) || !UIManager.CanInputLayer.CanInput))
                yield return null;
        }
    }

    // Too much of a thing.

    private static void OfferSynthesis()
    {
        if (ZorvAccount.Instance.AccountInfo.SessionKey == null || SynthesisOffer.Find() is not { Count: > 0 } offers)
            return;
        ShowExchanges(offers, "UI_AUTOSYNTH_START_POPUP_DESCRIPTION", () =>
        {
            // Runs from the popup's callback. The offers travel with the task as ValidateDatas,
            // since the handler compares them with what the server really did.
            NetworkTaskManager.Send(new ItemAutoSynthNetworkTask
            {
                TargetParcels = [.. offers.Select(static offer => offer.ToExchange.Key)],
                ValidateDatas = offers,
            });
        });
    }

    private static void ShowExchanges(List<ParcelExchangeData> exchanges, string message, Action closed) =>
        UIManager.Instance.OpenAsync<UIPopup_ParcelExchange>(popup =>
            popup.Initialize(exchanges, ScreenLooks.Localize("POPUP_TITLE_NOTICE"), ScreenLooks.Localize(message), closed));

    /// <summary>The player hears of it when the server has exchanged something else than what was offered.</summary>
    private static void HandleItemAutoSynthResponseMessage(ItemAutoSynthResponseMessage message)
    {
        // With no offers to compare, or no difference, the mail notice follows directly; otherwise
        // it is the callback of the popup, so the two don't overlap.
        if (message.ValidateDatas is List<ParcelExchangeData> offers
            && SynthesisOffer.FindDifference(offers, message.Response?.ParcelResultDB) is List<ParcelExchangeData> done)
            ShowExchanges(done, "UI_AUTOSYNTH_END_POPUP_DESCRIPTION", TellOfMail);
        else
            TellOfMail();

        // Rewards that found no room wait in the mailbox.
        void TellOfMail()
        {
            const ServerNotificationFlag sentByMail =
                ServerNotificationFlag.NewMailArrived | ServerNotificationFlag.InventoryFullRewardMail;
            // Done whatever the answer was, so touch comes back after a null response too.
            UIManager.CanInputLayer.ForceTouchOn();
            if (message.Response is ItemAutoSynthResponse answer && (answer.ServerNotification & sentByMail) == sentByMail)
                UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup.InitializeWithKey("Popup_SendToMailBox", null));
        }
    }
}
