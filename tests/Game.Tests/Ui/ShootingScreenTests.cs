/*
 * Drives the shooting minigame's menus on sample data: the hidden student who is called by swipes
 * or keys, the popup that repeats the farther of two runs, and the damage numbers above a student.
 * Enter loads a screen's sample and then opens it, and the tests run frames between their steps
 * because the screens answer over time.
 */
using System.Numerics;
using Zorv.MinigameShooting;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests.Ui;

/// <summary>The menus around the streets of lanterns.</summary>
[Collection(World.Collection)]
public sealed class ShootingScreenTests(SampleWorld sample) : SampleScreenTest(sample)
{
    /// <summary>
    /// One letter a swipe, for left, up, right and down; the keys in the test below spell the same
    /// eight.
    /// </summary>
    private const string Call = "LURDLURU";

    private T Enter<T>() where T : UIBase
    {
        // The sample has to be loaded into the screen before Open shows it, so the order of these
        // two calls matters.
        Manager.GetAsync<T>(static screen => screen!.SampleLoading());
        return Open<T>();
    }

    private void Swipe(UIMiniGameShootingCharSelect screen, string ways)
    {
        foreach (var way in ways)
        {
            // Any letter but L, R and U counts as down. Ten frames of 0.05 follow, so swipes are
            // 0.5 apart.
            screen.Swipe(way switch { 'L' => SwipeDir.Left, 'R' => SwipeDir.Right, 'U' => SwipeDir.Up, _ => SwipeDir.Down });
            World.Frames(10, 0.05f);
        }
    }

    [Fact]
    public void The_third_student_comes_when_she_is_called_without_a_slip()
    {
        var screen = Enter<UIMiniGameShootingCharSelect>();
        // Swipes LURD, a wrong D, then URDLURU. The tail lacks the first L, so it makes no whole
        // call even if counting starts afresh after the slip.
        Swipe(screen, Call[..4] + "D" + Call[1..]);
        Assert.False(screen.HiddenOn.ActiveSelf);
        Swipe(screen, Call[..5]);
        // 42 frames of 0.05 make a pause of 2.1. The five swipes before it must no longer count,
        // so the last three do not complete the call.
        World.Frames(42, 0.05f);
        Swipe(screen, Call[5..]);
        Assert.False(screen.HiddenOn.ActiveSelf);
        Swipe(screen, Call);
        Assert.True(screen.HiddenOn.ActiveInHierarchy);
        Assert.False(screen.HiddenOff.ActiveSelf);
        // The hidden student leaves with the first look at the other one.
        Tap(screen.Button01);
        Assert.True(World.Until(() => !screen.Char02.SceneObject.ActiveSelf && UIManager.CanInputLayer.CanInput, 3));
        Tap(screen.Button02);
        Assert.True(World.Until(() => screen.HiddenOff.ActiveInHierarchy && UIManager.CanInputLayer.CanInput, 3));
        Assert.False(screen.HiddenOn.ActiveSelf);
        // Left, up, right, down, left, up, right, up: the same call, this time by keyboard, must
        // bring her back.
        foreach (var key in new[] { Key.Left, Key.Up, Key.Right, Key.Down, Key.Left, Key.Up, Key.Right, Key.Up })
        {
            Input.ReportKey(key);
            World.Frames(10, 0.05f);
        }
        Assert.True(screen.HiddenOn.ActiveInHierarchy);
    }

    /// <summary>
    /// The higher of the two sections is shown with two digits: 0 and 2 give 02, 2 and 5 give 05,
    /// and a tie at 3 gives 03.
    /// </summary>
    [Theory]
    [InlineData(3, 3, "03")]
    [InlineData(0, 2, "02")]
    [InlineData(2, 5, "05")]
    public void The_farther_run_of_the_day_is_repeated(long normal, long hard, string shown)
    {
        // Settings that know of no guide yet: it lies over the lobby until it is closed.
        GameConfig.Instance.LoadDefault();
        var lobby = Enter<UIMiniGameShootingLobby>();
        Assert.True(World.Until(() => Manager.GetOpened<UIEventPlayGuide>() is { IsAnimationEnd: true }
            && UIManager.CanInputLayer.CanInput, 3));
        Tap(Manager.Get<UIEventPlayGuide>()!.closeButton);
        Assert.True(World.Until(() => !Manager.IsOpened<UIEventPlayGuide>() && UIManager.CanInputLayer.CanInput, 3));
        var rows = ConstData.MiniGameShootingData;
        ZorvAccount.Instance.MiniGameShootingObject.SyncHistory(
            [new() { UniqueId = rows.NormalStageId, ArriveSection = normal }, new() { UniqueId = rows.HardStageId, ArriveSection = hard }]);
        // The history arrived after the lobby had opened, so it is opened again by hand to take it
        // in.
        lobby.OnOpened(false);
        Tap(lobby.Skip);
        Assert.True(World.Until(() => Manager.Get<UIPopup_MiniGameShootingSweep>() is { IsAnimationEnd: true }, 3));
        var popup = Manager.Get<UIPopup_MiniGameShootingSweep>()!;
        Assert.EndsWith(shown, popup.ClearSection.Text, StringComparison.Ordinal);
        Assert.True(popup.SweepObject.MaxSweepCount > 0);
    }

    [Fact]
    public void Two_shots_of_one_moment_are_two_numbers()
    {
        var screen = Enter<UIMiniGameShootingDamageFloater>();
        // The numbers are placed at the player's student, who exists only once the game behind the
        // screen has started.
        Assert.True(World.Until(static () => MGSManager.Instance.Player is { Initialized: true }, 5));
        var student = MGSManager.Instance.Player!;
        // The first two hits lie 0.28 apart and would overlap, so the second number is lifted by
        // one Height. The third, at 2, is far enough away to stay at the base.
        foreach (var side in new[] { -0.14f, 0.14f, 2 })
            screen.OnDamage(student, 107, false, student.Transform.Position + new Vector3(side, 0, 0));
        var heights = screen.GetComponentsInChildren<MGSDamageFloater>().Select(static number => number.Transform.LocalPosition.Y).ToArray();
        // Measured from the first number and rounded, so neither the base height nor small float
        // errors matter.
        Assert.Equal([0, MGSDamageFloater.Height, 0], heights.Select(height => MathF.Round(height - heights[0])));
    }
}
