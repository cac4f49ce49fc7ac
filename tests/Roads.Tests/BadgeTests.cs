/*
 * Walks from the entry to the lobby, stops short of the fair, and checks that the fair's small
 * banner still shows its badge after two rests.
 */
using World = Zorv.Engine.Testing.World;

namespace Zorv.Roads.Tests;

[Collection(World.Collection)]
public sealed class BadgeTests
{
    /// <summary>The lobby asks for other news right after it, whose answers had put the badge out before anybody saw it.</summary>
    [Fact]
    public void A_gift_that_waits_at_the_fair_keeps_its_badge_in_the_lobby()
    {
        var road = Road.Load("Fair");
        var trouble = new Trouble(null, default);
        using var device = Ending.Before(road, trouble);
        var player = new Player(device, trouble);
        // The road is cut before its first step on the event's own screen, so the walk ends in the
        // lobby, where the banners must be seen.
        var fault = player.Walk([.. TroubleWalk.Entry, .. road.Steps.TakeWhile(static step => step.Screen != nameof(UIEventLobby)),
            new("see", nameof(UILobby), "smallBanners", "")]);
        Assert.True(fault == null, fault);
        player.Rest();
        player.Rest();
        var banners = UIManager.Instance.Get<UILobby>()!.smallBanners!;
        var fair = banners.OfType<EventContentSmallBanner>().Single(static banner => banner.SeasonInfo.OriginalEventContentId == 818);
        Assert.Equal((true, RedDotService.GetRedDotSpriteName(true)), (fair.IsReddotEnable, fair.ReddotSpriteName));
    }
}
