using System.Collections;

namespace Zorv.Screens;

/// <summary>What the player is told when her student stands in the lobby, one after another.</summary>
public sealed partial class UILobby
{
    private const string GuidePopup = "UIPopup_Guide";

    /// <summary>Guides still due. One that leads to another screen closes the lobby; the others wait for the way back.</summary>
    private readonly Queue<ManagementGuidePopupData> guides = [];

    /// <summary>Each time that somebody is in place, also after a change inside the lobby.</summary>
    public void PlayOpeningSequence()
    {
        if (TaskManager.IsAlive && TaskManager.Instance.GetTask<TutorialTask>() is { IsTutorialState: true })
        {
            if (gachaTag != null)
                gachaTag.RefreshTags();
            return;
        }
        if (ZorvAccount.Instance.CurrencyInfo.DBCache == null)
        {
            UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup.InitializeWithKey("AccountCurrencySyncError", AssetHost.Logout));
            return;
        }
        var first = UIManager.IsFirstEnterLobbyAfterLogin;
        UIManager.IsFirstEnterLobbyAfterLogin = false;
        Sequencer.Clear();
        if (first)
            Sequencer.AddTrack(CoNotices, true);
        Sequencer.AddTrack(() => CoGuides(first), true);
        Sequencer.Play();
    }

    private static (ManagementNoticeData[] Notices, ManagementNoticeData[] Events) CurrentNotices()
    {
        var data = ManagementDataRepository.Instance.Data;
        return (Current(data?.Notices), Current(data?.Events));

        static ManagementNoticeData[] Current(ManagementNoticeData[]? all) => [.. (all ?? []).Where(static notice => UIService.IsRemainExpirationTime(notice.StartDate, notice.EndDate))];
    }

    private static IEnumerator CoNotices()
    {
        var (notices, events) = CurrentNotices();
        if (!UILobbyService.CanOpenNotice() || notices.Length + events.Length == 0 || UIManager.Instance.IsOpened<UIPopup_System>())
            yield break;
        yield return CoOpen<UINotice>(notice => notice.Initialized(true, notices.Length == 0 ? 1 : 0, null));
        while (UIManager.Instance.IsOpened<UINotice>())
            yield return null;
    }

    /// <summary>Ends when the screen stands, or won't.</summary>
    private static IEnumerator CoOpen<T>(Action<T> fill) where T : UIBase
    {
        using var hold = InputProtecter.Hold(InputLayer.Temp1);
        var isAnswered = false;
        UIManager.Instance.OpenAsync(fill, _ => isAnswered = true, null, () => isAnswered = true);
        while (!isAnswered)
            yield return null;
    }

    private IEnumerator CoGuides(bool first)
    {
        if (!UIManager.IsBuilt(GuidePopup))
            yield break;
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
        while (guides.TryDequeue(out var guide))
        {
            var seen = ClientSaveDataRepository.Instance.Get<GuidePopupWatchedOnceSaveData>();
            if (guide.PopupType == PopupType.OneTime && seen.GuidePopupIdList?.Contains(guide.Id) == true)
                continue;
            var isOver = false;
            UIManager.Instance.OpenAsync(GuidePopup, popup => popup.SceneObject.Call("SetData", guide), _ =>
            {
                if (guide.PopupType != PopupType.OneTime)
                    return;
                (seen.GuidePopupIdList ??= []).Add(guide.Id);
                ClientSaveDataRepository.Instance.Save(seen);
            }, null, () => isOver = true);
            while (!isOver && !UIManager.Instance.IsOpened(GuidePopup))
                yield return null;
            while (UIManager.Instance.IsOpened(GuidePopup))
                yield return null;
        }
    }

    /// <summary>Rewards that found no room wait in the mailbox.</summary>
    private static void HandleItemAutoSynthResponseMessage(ItemAutoSynthResponseMessage message)
    {
        const ServerNotificationFlag sentByMail = ServerNotificationFlag.NewMailArrived | ServerNotificationFlag.InventoryFullRewardMail;
        if (message.Response is { } answer && (answer.ServerNotification & sentByMail) == sentByMail)
            UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup.InitializeWithKey("Popup_SendToMailBox", null));
    }
}
