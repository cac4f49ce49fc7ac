namespace Zorv.Ui;

/// <summary>An event's own lobby; special operations have another.</summary>
public sealed class EventLobbyUIOpener(EventContentSeasonInfo season) : UIOpenerBase(season.EventContentId)
{
    public override void OpenUI() => OpenUI(null);

    public void OpenUI(Action<dynamic>? opened)
    {
        if (season.SpecialOperationEvent)
            SetUpAndOpen("UISpecialOperationLobby", screen => screen.seasonInfo = season, null, opened);
        else
            SetUpAndOpen("UIEventLobby", screen => screen.SetData(season, false), null, opened);
    }
}
