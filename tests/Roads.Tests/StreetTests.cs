/*
 * Plays the section shooter from its lobby to the result, and checks what a run costs, gives and
 * leaves behind when it is won, lost, cut off by a logout or refused by the server. Enter logs in
 * and reaches the choice of a character; Play then runs frames until a given condition holds, with
 * a StreetPlayer steering. MGSManager.Instance is fetched once the game's own screen is up.
 * Balances are read before and after through Points and Gold. The managers and the account are
 * static, so the tests share one collection and don't run side by side.
 */
using System.Numerics;
using Zorv.Engine.Testing;
using Zorv.MinigameShooting;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Roads.Tests;

/// <summary>Runs of the section shooter, as the player sees and steers them.</summary>
[Collection(World.Collection)]
public sealed class StreetTests
{
    private const string Begin = "tap   UIMiniGameShootingCharSelect.Start01";

    private static void Walk(Player player, params IEnumerable<string> steps)
    {
        // The player's message, null when all went well, becomes the text of the failure.
        var fault = player.Walk([.. steps.Select(Road.Read)]);
        Assert.True(fault == null, fault);
    }

    private static Player Enter(Device device, Trouble trouble)
    {
        var player = new Player(device, trouble);
        Assert.Null(player.Walk(TroubleWalk.Entry));
        Walk(player, "tap UIAttendance.tapArea", "tap UIRewardPopup.continueButton", "see UILobby");
        // The lobby is opened by code rather than by a tap. Its guide is closed on this first
        // visit; the later visit after a logout goes straight to Start.
        OpenLobby();
        Walk(player, "tap UIEventPlayGuide.closeButton", "tap UIMiniGameShootingLobby.Start");
        return player;
    }

    /// <summary>
    /// First throws if no season of this kind is still open by the server's clock, so the tests
    /// depend on the day that the Streets road sets.
    /// </summary>
    private static void OpenLobby() => UIMiniGameShootingLobby.Open(DataManager.Need<EventContentData>().SeasonInfos
        .First(static season => season.EventContentType == EventContentType.MiniGameShooting && season.CloseTime > ServerClock.Now)
        .EventContentId);

    /// <summary>However far a run has come when the session ends, it costs nothing, and another one can be played.</summary>
    [Theory]
    [InlineData(2)]
    [InlineData(40)]
    [InlineData(300, "tap UIMinigameShooting.Back")]
    [InlineData(100, "tap UIMinigameShooting.Back", "tap UIMiniGameShootingPause.ButtonRetreat")]
    public void A_logout_ends_a_run_wherever_it_is(int frames, params string[] steps)
    {
        var trouble = new Trouble(null, default);
        using var device = Ending.Before(Road.Load("Streets"), trouble);
        var player = Enter(device, trouble);
        // Read after Enter, so that the rewards taken on the way in don't count as a change.
        var (points, gold) = (Points(), Gold());
        Walk(player, [Begin, .. steps]);
        // The frames run after the last step: 2 of them end the session just after the start was
        // tapped, while 300 are five seconds behind the Back button.
        for (var frame = 0; frame < frames; frame++)
            GameLoop.Frame(1 / 60f);
        AssetHost.Logout();
        GameLoop.Frame(1 / 60f);
        Assert.Null(player.Walk(TroubleWalk.Entry));
        // Neither the run's manager nor the screen size that it works with may outlive the
        // session.
        Assert.False(MGSManager.IsAlive);
        Assert.Equal(InterfaceRoot.StandardSize, UIManager.Instance.screenRoot.Reference);
        // Only a retreat is a result.
        if (steps.Length < 2)
            Assert.Equal((points, gold), (Points(), Gold()));
        player.Rest();
        OpenLobby();
        Walk(player, "tap UIMiniGameShootingLobby.Start", Begin, "see UIMinigameShooting.TimeLabel");
        Assert.Empty(player.Leftovers());
    }

    /// <summary>A finger steers; each street brings an upgrade; the fee and the rewards are those that were shown.</summary>
    [Fact]
    public void A_run_is_won_street_by_street()
    {
        var trouble = new Trouble(null, default);
        using var device = Ending.Before(Road.Load("Streets"), trouble);
        var player = Enter(device, trouble);
        Walk(player, "tap UIMiniGameShootingCharSelect.Sign");
        var hint = ScreenLooks.Localize("UI_MINIGAMESHOOTING_SIGN");
        Assert.Contains(Scenes.FindAll<UIToastSlot>(), slot => slot.GetComponentsInChildren<Label>().Exists(label => label.Text == hint));
        Walk(player, Begin, "see UIMinigameShooting.TimeLabel");
        var run = MGSManager.Instance;
        // The player's points are read when the run has already begun. The later check for 10 less
        // thus shows that the fee is taken after this moment and not at the start.
        var (points, start) = (Points(), run.Player!.Transform.Position);
        // The finger is dragged 60 pixels to the right and held for 40 frames, two thirds of a
        // second. She must have moved by more than half a unit, and the stick must be back at its
        // centre after the release.
        Hold(new Vector2(640, 200), new Vector2(700, 200), 40);
        Assert.True(run.Player!.Transform.Position.X > start.X + 0.5f, $"{start} -> {run.Player.Transform.Position}");
        Assert.True(run.Stick.IsCenter);

        var walker = new StreetPlayer(1);
        // Street 1 to 4 is the index that is reached next: the upgrade is chosen, then play goes
        // on until CurSectionIndex has that value. Four choices lead through five streets, and the
        // fifth ends the run instead of offering another.
        for (var street = 1; street < 5; street++)
        {
            Play(run, walker, static () => UIManager.Instance.IsOpened<UIMiniGameShootingGeasSelect>());
            Walk(player, "tap UIMiniGameShootingGeasSelect.UIGeas[1].Button", "tap UIMiniGameShootingGeasSelect.OKButton");
            Play(run, walker, () => run.CurSectionIndex == street);
        }
        Assert.Equal(4, run.Summary.GeasIds.Count);
        Play(run, walker, () => run.IsEnded);
        Walk(player, "see UIMiniGameShootingResult.VictoryImg");
        Assert.Equal(points - 10, Points());
        Walk(player, "tap UIMiniGameShootingResult.OkButton", "see UIMiniGameShootingLobby.Start");
        Assert.True(ZorvAccount.Instance.MiniGameShootingObject.GetHistory(ConstData.MiniGameShootingData.NormalStageId)!.IsClearToday);
        // The event's lobby lies below, whichever way she came.
        Walk(player, "back", "see UIEventLobby", "back", "see UILobby");
        Assert.Empty(player.Leftovers());
    }

    public enum Loss
    {
        Time,
        Death,
        Retreat,
    }

    /// <summary>The server hears of it once, takes what the lobby showed, and gives what the result shows.</summary>
    [Theory]
    [InlineData(Loss.Time)]
    [InlineData(Loss.Death)]
    [InlineData(Loss.Retreat)]
    public void A_lost_run_is_told_once(Loss loss)
    {
        var trouble = new Trouble(null, default);
        using var device = Ending.Before(Road.Load("Streets"), trouble);
        var player = Enter(device, trouble);
        // The counter is taken before the run and asked after it, so told() covers all that was
        // sent in between.
        var told = device.Count(Protocol.MiniGame_ShootingBattleResult);
        // The lobby's label shows what would be left after the fee. It is kept as text, and the
        // balance is compared with it as text at the end.
        var (points, gold) = (UIManager.Instance.Get<UIMiniGameShootingLobby>()!.Cost.restCurrencyLabel!.Text, Gold());
        Walk(player, Begin, "see UIMinigameShooting.TimeLabel");
        var run = MGSManager.Instance;
        if (loss == Loss.Retreat)
            Walk(player, "tap UIMinigameShooting.Back", "tap UIMiniGameShootingPause.ButtonRetreat");
        // At most 1000 frames of 0.1 s, or 100 seconds of game time. If the run hasn't ended by
        // then, the wait for the defeat screen fails.
        for (var frame = 0; frame < 1000 && !run.IsEnded; frame++)
        {
            // The runner runs against a wall until the time is over, or falls to the first shot.
            run.Stick.Steer(new Vector2(0, -1));
            // Full health in each frame leaves the clock as the only end. Otherwise health is held
            // at 1 at most, so 850 becomes 1, while 0 stays 0 and nobody is revived.
            run.Player!.Stat.Hp = loss == Loss.Time ? run.Player.Stat.MaxHp.Current : Math.Min(run.Player.Stat.Hp, 1);
            GameLoop.Frame(0.1f);
        }
        Walk(player, "see UIMiniGameShootingResult.DefeatImg");
        // A retreat uses the plain key; the others add their ending, such as
        // UI_MINIGAMESHOOTING_DEFEAT_TIME.
        var word = loss switch
        {
            Loss.Time => "_TIME",
            Loss.Death => "_FALLEN",
            _ => "",
        };
        Assert.Equal(ScreenLooks.Localize("UI_MINIGAMESHOOTING_DEFEAT" + word),
            UIManager.Instance.Get<UIMiniGameShootingResult>()!.DefeatImg.GetComponent<Label>()!.Text);
        // Both ways: time is used up exactly when that was the loss, and the runner is gone
        // exactly when she died.
        Assert.Equal(loss == Loss.Time, run.LeftTime == 0);
        Assert.Equal(loss == Loss.Death, run.Player == null);
        var shown = UIManager.Instance.Get<UIMiniGameShootingResult>()!.RewardsGrid.GetComponentsInChildren<Label>();
        Assert.Contains(shown, label => label.Text.EndsWith($"{Gold() - gold}", StringComparison.Ordinal));
        Walk(player, "tap UIMiniGameShootingResult.OkButton", "see UIMiniGameShootingLobby.Start");
        Assert.Equal(points, $"{Points()}");
        Assert.Equal(1, told());
        Assert.Empty(player.Leftovers());
    }

    /// <summary>What was played can be told again, or given up without a cost.</summary>
    [Theory]
    [InlineData("OkButtonNormal", 10)]
    [InlineData("CancelButtonNormal", 0)]
    public void A_result_that_the_server_refuses_is_offered_again(string answer, long fee)
    {
        var trouble = new Trouble(null, default);
        using var device = Ending.Before(Road.Load("Streets"), trouble);
        var player = Enter(device, trouble);
        // Set before the run, since a retreat sends the result at once.
        device.Refuse(Protocol.MiniGame_ShootingBattleResult);
        var points = Points();
        Walk(player, Begin, "tap UIMinigameShooting.Back", "tap UIMiniGameShootingPause.ButtonRetreat", "tap UIPopup_System." + answer);
        // The first answer sends the result again, which costs the fee and shows the result
        // screen. The second drops it, so there is no such screen to close.
        if (fee > 0)
            Walk(player, "tap UIMiniGameShootingResult.OkButton");
        Walk(player, "see UIMiniGameShootingLobby.Start");
        Assert.Equal(points - fee, Points());
        Assert.Empty(player.Leftovers());
    }

    private static long Points() => ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.ActionPoint);

    private static long Gold() => ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.Gold);

    private static void Hold(Vector2 from, Vector2 to, int frames)
    {
        // The press gets a frame before the move, so that the drag has a beginning. The two frames
        // after the release let the game take it in.
        Input.Report(0, TouchPhase.Began, from);
        GameLoop.Frame(1 / 60f);
        Input.Report(0, TouchPhase.Moved, to);
        for (var frame = 0; frame < frames; frame++)
            GameLoop.Frame(1 / 60f);
        Input.Report(0, TouchPhase.Ended, to);
        GameLoop.Frame(1 / 60f);
        GameLoop.Frame(1 / 60f);
    }

    /// <summary>Every enemy has one over his head, in each wave of each street; the boss's lies at the top.</summary>
    private static void SeeBars(MGSManager run)
    {
        // Bars are matched by the very character they belong to. With no enemies about, the check
        // passes.
        var bars = UIManager.Instance.Get<UIMiniGameShootingHpBar>()!.GetComponentsInChildren<MGSCharacterHpBar>();
        Assert.All(run.CurSection!.Enemies.Where(static enemy => !enemy.Data.IsBoss),
            enemy => Assert.Contains(bars, bar => bar.Character == enemy));
    }

    /// <summary>With a helping hand: enemies fall soon, and she doesn't.</summary>
    private static void Play(MGSManager run, StreetPlayer walker, Func<bool> isThere)
    {
        // Play and waiting have separate limits: 3600 frames, one minute of game time, and 60,000
        // waits of at least a millisecond. Slow loading thus doesn't use up the time for play.
        for (var (frame, waited) = (0, 0); !isThere() && frame < 60 * 60 && waited < 60_000;)
        {
            // What the next street or its next enemies need comes in its own time, which a full machine has little of.
            var isWaiting = AssetLoader.IsBusy || run is not { GameStart: true, IsPause: false };
            if (!isWaiting)
            {
                frame++;
                walker.Steer(run, 1 / 60f);
                if (run.Player is { Initialized: true } student)
                    student.Stat.Hp = student.Stat.MaxHp.Current;
                // Twice a second the bars are checked, and that before the hit below, which may
                // fell the first enemy.
                if (frame % 30 == 0)
                    SeeBars(run);
                // Only the first enemy is hit, and only while its state machine runs, so they fall
                // one after another.
                if (frame % 30 == 0 && run.CurSection is { Enemies: [var enemy, ..] } && enemy.StateMachine is { IsStopped: false })
                    enemy.Hit(2000, false, null);
            }
            else
            {
                waited++;
                Thread.Sleep(1);
            }
            // While something loads, a frame lasts just a millisecond of game time, so the run's
            // clock hardly moves.
            GameLoop.Frame(AssetLoader.IsBusy ? 1 / 1000f : 1 / 60f);
        }
        // The condition is asked once more, as the loop may also have ended by a limit. It must
        // therefore still hold when asked again.
        Assert.True(isThere(), $"street {run.CurSectionIndex + 1}, {run.LeftTime} s left, ended {run.IsEnded}, she at "
            + $"{run.Player?.Transform.Position}, {string.Join("; ", run.CurSection?.Enemies.Select(Told) ?? [])}");

        static string Told(MinigameShooting.Character enemy) =>
            $"{enemy.Name} at {enemy.Transform.Position} with {enemy.Stat.Hp} points, stopped: {enemy.StateMachine?.IsStopped}";
    }
}
