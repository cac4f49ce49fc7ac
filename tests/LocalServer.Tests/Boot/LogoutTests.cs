/*
 * Takes the whole client back to the title in three ways: by a logout with a list still open, by a
 * logout that breaks off once, and by a title that has a message to tell.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

[Collection(World.Collection)]
public sealed class LogoutTests : PlayerAtHome
{
    /// <summary>The list of students tells its favourites when it is closed.</summary>
    [Fact]
    public void What_a_screen_sends_at_the_logout_does_not_disturb_the_next_session()
    {
        GoHome();
        UIManager.Instance.OpenAsync<UICharacterCollection>();
        Await(Stands<UICharacterCollection>);
        ComeAgain();
        // Late requests of the closed list get sixty frames to be answered before the lines are
        // searched for a refusal.
        world.Frames(60);
        Assert.DoesNotContain(world.Lines, static line => line.Contains("was refused", StringComparison.Ordinal));
        Assert.False(UIManager.Instance.IsOpened<UIPopup_System>(), Story);
    }

    [Fact]
    public void A_way_to_the_title_that_breaks_off_can_be_gone_again()
    {
        GoHome();
        var usual = AssetHost.ConnectionGroup;
        // The usual group is put back before the throw, so just the first attempt breaks off and
        // the one after the confirmed popup can reach the title.
        AssetHost.ConnectionGroup = () =>
        {
            AssetHost.ConnectionGroup = usual;
            throw new InvalidOperationException("no group");
        };
        AssetHost.Logout();
        Await(Stands<UIPopup_System>);
        The<UIPopup_System>().ConfirmButton.Tap();
        AwaitTitle();
    }

    [Fact]
    public void The_title_tells_once_what_became_of_the_accounts()
    {
        Entry.Tidings = "Accounts_Older";
        Scenes.Load(Entry.FirstScene);
        Await(static () => UIManager.IsAlive && Stands<UIPopup_System>(), 60);
        Assert.StartsWith(ScreenLooks.Localize("Accounts_Older"), The<UIPopup_System>().Read("MessageLabels[0]"));
        The<UIPopup_System>().ConfirmButton.Tap();
        AwaitTitle();
        Assert.Null(Entry.Tidings);
    }
}
