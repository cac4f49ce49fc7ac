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

    /// <summary>Whether an earlier run was still open when the player came: to all others a returning event is new.</summary>
    public static bool CouldBeMetBefore(EventContentSeasonInfo? season) =>
        season is { IsReturn: true } && ZorvAccount.Instance.AccountInfo.AccountDB is AccountDB player
        && DataManager.Need<EventContentData>().SeasonInfos.Any(run => run.OriginalEventContentId == season.OriginalEventContentId
            && run.EventContentType == season.EventContentType && run.OpenTime < season.OpenTime && player.CreateDate < run.CloseTime);

    /// <summary>Once for each event, the player is asked whether she wants to know what happens in it.</summary>
    public static void AfterSpoilerWarning(long eventContentId, Action go)
    {
        if (UIManager.IsBuilt(nameof(UIPopup_Spoiler))
            && DataManager.Need<EventContentData>().TryGetSpoilerPopupExcel(eventContentId, out _)
            && !ClientSaveDataRepository.Instance.Get<DisplayedEventContentSpoilerPopup>().Contains(eventContentId))
            UIManager.Instance.OpenAsync<UIPopup_Spoiler>(popup => popup.SetData(eventContentId, go));
        else
            go();
    }

    /// <summary>What the season is about: stages, missions, a shop or a song. A small event has no story that could be told too early.</summary>
    public static void Enter(EventContentSeasonInfo season)
    {
        if (season.EventContentType == EventContentType.MiniEvent)
            new EventLobbyUIOpener(season).OpenUI();
        else
            AfterSpoilerWarning(season.EventContentId, () => Open(season));
    }

    private static void Open(EventContentSeasonInfo season)
    {
        switch (season.EventContentType)
        {
            case EventContentType.Stage:
                new EventLobbyUIOpener(season, comeInBanner: true).OpenUI();
                break;
            case EventContentType.Mission or EventContentType.Shop or EventContentType.MiniGameShooting:
                EventWays.Enter(season);
                break;
            case EventContentType.MiniGameTBG:
                UITBGCampaign.Enter(season.EventContentId);
                break;
            case EventContentType.MinigameRhythmEvent:
                EventWays.OpenSong(season.EventContentId);
                break;
        }
    }
}
