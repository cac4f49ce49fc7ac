namespace Zorv.Ui;

/// <summary>What others ask of an event's lobby, and of a special operation's alike.</summary>
public interface IEventLobby
{
    public void ShowStageSelectInfo(CampaignStageInfo stageInfo, CampaignStageHistoryDB? stageHistory);

    public void OpenShortcutPopup(EventContentSeasonInfo targetSeason, EventContentStageInfo targetStage);

    public void OpenShortcutTab(StageDifficulty difficulty);

    public void RefreshContent();
}

/// <summary>An event's own lobby; special operations have another. Both load what they are told of before.</summary>
public sealed class EventLobbyUIOpener(EventContentSeasonInfo season, bool comeInBanner = false) : UIOpenerBase(season.EventContentId)
{
    /// <summary>For what names no season: that of the event on the lobby's banner. Between two events the lobby tells what comes.</summary>
    public static void OpenRunning()
    {
        if (DataManager.Need<EventContentData>().SeasonInfos.FirstOrDefault(static season =>
                season is { EventDisplay: true, EventContentType: EventContentType.Stage, EventContentReleaseType: EventContentReleaseType.None }
                && EventContentData.IsEventPlayable(season, Now)) is EventContentSeasonInfo running)
            new EventLobbyUIOpener(running).OpenUI();
        else
            UIManager.Instance.ToLobby(null);
    }

    public override void OpenUI() => OpenUI(null);

    /// <summary>The one that is open.</summary>
    public static IEventLobby? Opened =>
        UIManager.Instance.GetOpened<UIEventLobby>() as IEventLobby ?? UIManager.Instance.GetOpened<UISpecialOperationLobby>();

    public string ScreenName => season.SpecialOperationEvent ? nameof(UISpecialOperationLobby) : nameof(UIEventLobby);

    public void SetUp(UIBase screen)
    {
        (screen as UIEventLobby)?.SetData(season, comeInBanner);
        (screen as UISpecialOperationLobby)?.SetData(season);
    }

    public void OpenUI(Action<IEventLobby>? opened) =>
        UIManager.Instance.OpenAsync(ScreenName, null, opened == null ? null : shown => opened((IEventLobby)shown), beforeLoading: SetUp);
}
