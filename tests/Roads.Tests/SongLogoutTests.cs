/*
 * Walks the Song road up to a given step, lets some frames pass, logs out, and checks that after a
 * new login a song starts again with nothing left over. It stands in the shared collection because
 * it works on static state such as UIManager.Instance, which tests running side by side would
 * disturb.
 */
using World = Zorv.Engine.Testing.World;

namespace Zorv.Roads.Tests;

[Collection(World.Collection)]
public sealed class SongLogoutTests
{
    /// <summary>However far a song has come when the session ends, the next login knows nothing of it, and another one starts at once.</summary>
    [Theory]
    [InlineData("tap   UIPopup_System.OkButtonNormal", 0)]
    [InlineData("tap   UIPopup_System.OkButtonNormal", 20)]
    [InlineData("tap   UIMinigameRhythmBattle.PauseButton", 30)]
    [InlineData("tap   UIPopup_MinigameRhythmPause.ContinueButton", 400)]
    [InlineData("tap   UIPopup_MinigameRhythmPause.GiveUpButton", 100)]
    public void Whoever_is_logged_out_can_play_again(string last, int frames)
    {
        var road = Road.Load("Song");
        var trouble = new Trouble(null, default);
        using var device = Ending.Before(road, trouble);
        var player = new Player(device, trouble);
        var steps = road.Steps.ToList();
        // Steps are records and compare by value, and Read drops the extra spaces in last, so
        // IndexOf finds the same step in the road. The + 1 includes that step itself.
        Assert.Null(player.Walk([.. TroubleWalk.Entry, .. steps[..(steps.IndexOf(Road.Read(last)) + 1)]]));
        for (var frame = 0; frame < frames; frame++)
            GameLoop.Frame(1 / 60f);

        AssetHost.Logout();
        GameLoop.Frame(1 / 60f);
        string[] again = ["open UIMinigameRhythmLobbyBase", "tap UIMinigameRhythmLobbyBase.GameStartButton"];
        Assert.Null(player.Walk([.. TroubleWalk.Entry, .. again.Select(Road.Read)]));
        // Starting asks for a confirmation when AutoOffButton is active, so the popup is answered
        // in that case only.
        if (UIManager.Instance.Get<UIMinigameRhythmLobbyBase>()!.uiMinigameRhythmLobby!.AutoOffButton.SceneObject.ActiveSelf)
            Assert.Null(player.Walk([Road.Read("tap UIPopup_System.OkButtonNormal")]));
        Assert.Null(player.Walk([Road.Read("see UIMinigameRhythmBattle.PauseButton")]));
        Assert.Empty(player.Leftovers());
    }
}
