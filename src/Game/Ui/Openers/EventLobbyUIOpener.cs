namespace Zorv.Ui;

/// <summary>What others ask of an event's lobby, and of a special operation's alike.</summary>
public interface IEventLobby
{
    public void ShowStageSelectInfo(CampaignStageInfo stageInfo, CampaignStageHistoryDB? stageHistory);

    public void OpenShortcutPopup(EventContentSeasonInfo targetSeason, EventContentStageInfo targetStage);

    public void OpenShortcutTab(StageDifficulty difficulty);

    public void RefreshContent();
}

/// <summary>An event's own lobby; special operations have another.</summary>
public sealed class EventLobbyUIOpener(EventContentSeasonInfo season) : UIOpenerBase(season.EventContentId)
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

    public void OpenUI(Action<IEventLobby>? opened)
    {
        if (season.SpecialOperationEvent)
            SetUpAndOpen<UISpecialOperationLobby>(screen => screen.SetData(season), opened);
        else
            SetUpAndOpen<UIEventLobby>(screen => screen.SetData(season, false), opened);
    }
}
