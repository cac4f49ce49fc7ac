namespace Zorv.Screens;

/// <summary>Where the pictures of the lobby lead, past the lock of their content and the warning of an event's story.</summary>
internal static class BannerWays
{
    /// <summary>Says why when it isn't.</summary>
    public static bool IsOpen(OpenConditionContent content)
    {
        var conditions = ZorvAccount.Instance.OpenCondition;
        if (conditions.Check(content) is not { Condition: not OpenCondition.Open, Reason: var reason })
            return true;
        conditions.ShowOpenConditionLockPopup(content, reason);
        return false;
    }

    /// <summary>Once for each event, the player is asked whether she wants to know what happens in it.</summary>
    public static void AfterSpoilerWarning(long eventContentId, Action go)
    {
        const string warning = nameof(UIPopup_Spoiler);
        if (UIManager.IsBuilt(warning) && DataManager.Need<EventContentData>().TryGetSpoilerPopupExcel(eventContentId, out _)
            && !ClientSaveDataRepository.Instance.Get<DisplayedEventContentSpoilerPopup>().Contains(eventContentId))
            Open(warning, popup => popup.SetData(eventContentId, go));
        else
            go();
    }

    /// <summary>One that isn't there yet says so.</summary>
    public static void Open(string screen, Action<dynamic>? fill = null)
    {
        if (UIManager.IsBuilt(screen))
            UIManager.Instance.OpenAsync(screen, fill == null ? null : loaded => fill(loaded));
        else
            UIManager.Instance.OpenPopupForUnderConstruction();
    }

    /// <summary>What the season is about: stages, missions, a shop or a song.</summary>
    public static void Enter(EventContentSeasonInfo season) => AfterSpoilerWarning(season.EventContentId, () =>
    {
        switch (season.EventContentType)
        {
            case EventContentType.Stage or EventContentType.MiniEvent when season.SpecialOperationEvent:
                Open("UISpecialOperationLobby", screen => screen.seasonInfo = season);
                break;
            case EventContentType.Stage or EventContentType.MiniEvent:
                Open("UIEventLobby", screen => screen.SetData(season, true));
                break;
            case EventContentType.Mission:
                Open("UIEventMission", screen => screen.seasonInfo = season);
                break;
            case EventContentType.Shop:
                Open("UIEventShop", screen => screen.seasonInfo = season);
                break;
            case EventContentType.MinigameRhythmEvent when DataManager.Need<EventContentData>()
                .TryGetSeasonInfo(season.EventContentId, EventContentType.MiniGameRhythm, out var song):
                Open("UIMinigameRhythmLobbyBase", screen => screen.Initialize(song, false));
                break;
        }
    });
}
