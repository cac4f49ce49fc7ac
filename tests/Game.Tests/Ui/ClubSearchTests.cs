/*
 * Opens the club search's filter popup, changes its ticks and confirms them, then reads the filter
 * that the list took over and whether its sign for an active filter is lit. The three rounds run
 * on one screen, so each later one follows on what was confirmed before.
 */
using Zorv.Engine.Testing;

namespace Zorv.Game.Tests;

/// <summary>Which clubs the next search asks for.</summary>
[Collection(World.Collection)]
public sealed class ClubSearchTests(SampleWorld sample) : SampleScreenTest(sample)
{
    [Fact]
    public void The_filter_ticks_all_with_its_last_part_and_nothing_ticked_changes_nothing()
    {
        var list = Open<UIClanSearchList>();
        Tap(list.clanSearchFilterButton);
        var (tabs, popup) = (list.clanFilterPopup.joinFilterTab, list.clanFilterPopup);
        Assert.True(tabs.All!.Value && tabs[ClanJoinFilter.Free].Value && tabs[ClanJoinFilter.Permission].Value);
        tabs[ClanJoinFilter.Free].Value = false;
        Assert.Equal((false, true), (tabs.All.Value, tabs[ClanJoinFilter.Permission].Value));
        Tap(popup.filterOkButton);
        Assert.Equal((ClanJoinFilter.Permission, true), (list.JoinFilter, list.filterOn.ActiveSelf));

        Tap(list.clanSearchFilterButton);
        tabs.All.Value = false;
        Assert.Equal(0, tabs.GetSelectedCount());
        Tap(popup.filterOkButton);
        Assert.Equal((ClanJoinFilter.None, false), (list.JoinFilter, list.filterOn.ActiveSelf));

        Tap(list.clanSearchFilterButton);
        // Clears the ticks first, so that Free alone leaves All off and the second part is what
        // turns it on.
        tabs.All.Value = false;
        tabs[ClanJoinFilter.Free].Value = true;
        Assert.False(tabs.All.Value);
        tabs[ClanJoinFilter.Permission].Value = true;
        Assert.True(tabs.All.Value);
    }
}
