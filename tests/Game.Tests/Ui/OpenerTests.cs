/*
 * Tests that a shortcut which leads nowhere, or to a screen that fails to set up, gives input back
 * to the player, and when an event or its sub-event can be entered.
 */
using Zorv.Engine.Testing;

namespace Zorv.Game.Tests.Ui;

[Collection(World.Collection)]
public sealed class OpenerTests : ScreenTest
{
    [Fact]
    public void A_shortcut_to_a_screen_that_is_missing_blocks_nobody()
    {
        UIOpenerBase.OpenUI("");
        UIOpenerBase.OpenUI("UINowhere");
        Assert.True(World.Until(() => UIManager.CanInputLayer.CanInput, 3), UIManager.CanInputLayer.GetInputLayerString());

        // Nor does one to a screen that can't be set up.
        Screens.Add("ui/UIShortcutTarget", "ui", "screen UIShortcutTarget\n  plain ground  size=400x400\n");
        // Input is closed by hand, as OpenAsync is called directly here. The wait below can only
        // succeed if the opening frees it again in spite of the exception.
        UIManager.CanInputLayer[InputLayer.UIOpen] = false;
        UIManager.Instance.OpenAsync<UIShortcutTarget>(
            beforeLoading: static _ => throw new InvalidOperationException("There is nothing to show."));
        Assert.True(World.Until(() => Manager.IsLoaded<UIShortcutTarget>() && UIManager.CanInputLayer.CanInput, 3),
            UIManager.CanInputLayer.GetInputLayerString());
    }

    /// <summary>
    /// Without a change record, or with its flag off, the main event is on. A change one hour ago
    /// turns it off, and one 30 hours ago, on the day before, no longer does. The sub-event needs
    /// the flag.
    /// </summary>
    [Theory]
    [InlineData(false, null, 0, true, "the sub-event never took over")]
    [InlineData(false, false, 0, true, "it did not either")]
    [InlineData(false, true, 1, false, "it took over an hour ago")]
    [InlineData(false, true, 30, true, "it took over yesterday")]
    [InlineData(true, true, 1, true, "the sub-event is on")]
    [InlineData(true, null, 0, false, "the sub-event is off")]
    public void An_event_and_its_sub_event_take_turns(bool isSub, bool? isChanged, int hoursAgo, bool isOn, string why)
    {
        var now = new DateTime(2026, 3, 5, 12, 0, 0);
        var change = isChanged is bool flag ? new EventContentChangeDB { ChangeFlag = flag, LastUpdateDate = now.AddHours(-hoursAgo) }
            : null;
        Assert.True(isOn == EventStageUIOpener.IsOn(isSub, change, now), why);
    }
}

/// <summary>
/// A screen without members of its own, whose name matches the template that the test above adds.
/// </summary>
public sealed class UIShortcutTarget : UIBase;
