namespace Zorv.Roads.Tests;

/// <summary>The lobby's small pictures take turns: a player looks for the one she means.</summary>
internal static class Banners
{
    /// <summary>The one that leads to that screen today; null for a screen that none leads to.</summary>
    public static SmallBannerBase? To(string screen) => screen switch
    {
        nameof(UITBGCampaign) => Of(EventContentType.MiniGameTBG),
        nameof(UIEventLobby) => Of(EventContentType.Stage),
        _ => null,
    };

    private static EventContentSmallBanner Of(EventContentType type) => new(DataManager.Need<EventContentData>().SeasonInfos.First(season =>
        season.EventDisplay && season.EventContentType == type && TimeService.Between(ServerClock.Now, season.OpenTime, season.CloseTime)));
}
