/*
 * Tries small popups on their own: closing by a touch beside them, filling a fixed number of
 * reward places, a start banner called twice, and a log joined into one text. The tests open a
 * screen, let frames pass with World.Frames or World.Until, and then read what the components
 * show. The number of frames between two steps is part of what is tested, since opening and delays
 * take time.
 */
using Zorv.Engine.Testing;
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Ui;

[Collection(World.Collection)]
public sealed class SmallPopupTests : ScreenTest
{
    [Fact]
    public void A_touch_beside_a_popup_closes_it_once_it_has_come_to_rest()
    {
        Manager.OpenAsync<UIPopup_AttendanceReward>();
        Assert.True(World.Until(() => Manager.IsOpened<UIPopup_AttendanceReward>(), 3));
        World.Tap(new(5, 5));
        Assert.True(Manager.IsOpened<UIPopup_AttendanceReward>(), "It closed while it was still opening.");
        // The same touch at (5, 5) closes the popup further down, so what differs is these frames,
        // in which the opening ends.
        World.Frames(60);
        World.Tap(new(640, 330));
        Assert.True(Manager.IsOpened<UIPopup_AttendanceReward>(), "A touch on the popup closed it.");
        World.Tap(new(5, 5));
        Assert.True(World.Until(() => !Manager.IsOpened<UIPopup_AttendanceReward>(), 1));
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(2, 2)]
    [InlineData(7, 5)]
    public void A_day_s_rewards_fill_the_places_that_there_are(int given, int shown)
    {
        using var tables = new TablesInMemory();
        // The items get the ids 1 to given, the same that the parcels below name, so each reward
        // finds its row.
        tables.With("Item", [.. Enumerable.Range(1, given).Select(static i => new { Id = (long)i, Icon = "book" })]).Load<ItemData>();
        var popup = Open<UIPopup_AttendanceReward>(popup =>
            popup.SetRewards(Enumerable.Range(1, given).Select(static i => new ParcelInfo(ParcelType.Item, i, i * 1000)), true));
        // With 7 given, 5 places show x1,000 to x5,000 and the last two rewards are dropped. With
        // 0 given, no place may be left over.
        Assert.Equal(Enumerable.Range(1, shown).Select(static i => $"x{i},000"),
            popup.GetComponentsInChildren<ClanAttendanceRewardParcel>().Select(static place => place.count.Text));
    }

    [Fact]
    public void A_start_banner_that_is_shown_again_begins_anew_and_ends_once()
    {
        var ends = 0;
        var banner = Open<UIResult>();
        banner.ShowStart(() => ends++);
        World.Frames(20);
        banner.ShowStart(() => ends++);
        World.Frames(20);
        // By now 40 frames have passed since the first call but 20 since the second: a delay still
        // counting from the first could show the banner here.
        Assert.False(banner.Start.ActiveSelf, "The second call did not wait its whole delay.");
        Assert.True(World.Until(() => !Manager.IsOpened<UIResult>(), 5));
        // Leaves time for a late callback of the first call, which would raise ends to 2.
        World.Frames(60);
        Assert.Equal(1, ends);
    }

    [Fact]
    public void A_log_reads_as_one_text()
    {
        Screens.Add("ui/UIFirst", "ui", "screen UIFirst\n  use LogPopup\n");
        var log = Open<UIFirst>().GetComponentInChildren<LogPopup>(includeInactive: true)!;
        log.Open([.. new[] { "one", "two", "three" }.Select(static text => new LogCacher.Log { message = text })]);
        World.Frames(3);
        Assert.Equal("onetwothree", log.Label.Text);
        log.CloseButton.Tap();
        Assert.False(log.SceneObject.ActiveSelf);
    }
}
