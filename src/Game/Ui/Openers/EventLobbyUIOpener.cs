namespace Zorv.Ui;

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

    public void OpenUI(Action<dynamic>? opened)
    {
        if (season.SpecialOperationEvent)
            SetUpAndOpen("UISpecialOperationLobby", screen => screen.seasonInfo = season, null, opened);
        else
            SetUpAndOpen("UIEventLobby", screen => screen.SetData(season, false), null, opened);
    }
}
