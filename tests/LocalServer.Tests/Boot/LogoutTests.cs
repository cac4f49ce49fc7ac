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
        world.Frames(60);
        Assert.DoesNotContain(world.Lines, static line => line.Contains("was refused", StringComparison.Ordinal) && !line.Contains("AccountAuthNotCreated", StringComparison.Ordinal));
        Assert.False(UIManager.Instance.IsOpened<UIPopup_System>(), Story);
    }
}
