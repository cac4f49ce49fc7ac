/*
 * Plays the opening road up to a chosen point of a battle, then leaves its steps and drives the
 * cards and the guide by hand. The walk must come first, as Screen and Scene exist only once the
 * battle is open. From there time passes only through player.Frame, called by the waiting helpers,
 * which look at the state between frames.
 */
using System.Numerics;
using Zorv.Engine.Testing;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Roads.Tests;

/// <summary>In a new player's first battle the guide teaches her to use a card.</summary>
[Collection(World.Collection)]
public sealed class FirstBattleTests
{
    private static readonly Vector2 Field = new(750, 340);

    private static UIBattle Screen => UIManager.Instance.Get<UIBattle>()!;

    private static BattleSceneHandler Scene => TaskManager.Instance.GetTask<ZorvBattleTask>()!.Handler!;

    /// <summary>
    /// Null while no card is both usable and lit, so it serves as the sign to wait for.
    /// </summary>
    private static UISkillCard? LitCard => Array.Find(Screen.SkillCards, static card => card.CanUse && card.Enable.ActiveSelf);

    /// <summary>Cards light up some seconds before she speaks. Whatever the player does with them, the battle goes on after the lesson.</summary>
    [Theory]
    [InlineData("taps a card")]
    [InlineData("keeps a finger on a card")]
    [InlineData("uses a card")]
    public void A_lesson_can_be_done_whatever_was_touched_before(string before)
    {
        var road = Road.Load("FirstEvening");
        var trouble = new Trouble(null, default);
        using var device = Ending.Before(road, trouble);
        var player = new Player(device, trouble);
        // The road's own battle steps are left out; the added "see" makes the walk end only when
        // the battle screen is open.
        Assert.Null(player.Walk([.. road.Steps.TakeWhile(static step => step.Screen != nameof(UIBattle)), Road.Read("see UIBattle")]));
        Assert.True(Until(static () => LitCard != null, 20));
        var card = ScreenDriver.MiddleOf(LitCard!);
        Input.Report(0, TouchPhase.Began, card);
        Run(0.1f);
        // In the held case finger 0 stays down until the guide speaks, so that her talk begins
        // under a touch.
        if (before != "keeps a finger on a card")
            Input.Report(0, TouchPhase.Ended, card);
        Run(0.5f);
        if (before == "uses a card")
            Room.Touch(Field);

        Assert.True(Until(static () => Screen.Shows("aimTalk"), 60));
        if (before == "keeps a finger on a card")
            Input.Report(0, TouchPhase.Ended, card);
        // The condition acts as well as asks: it taps once a frame until the talk is gone, however
        // many taps that takes.
        Assert.True(Until(static () =>
        {
            if (Screen.Shows("aimTalk"))
                ScreenDriver.TapMiddle(Screen.Part("aimTalk"));
            return !Screen.Shows("aimTalk");
        }, 10));
        // Where is lazy, so "aimPlace" is looked for only after the tap on "aimCard". A step that
        // isn't shown is passed over.
        foreach (var step in new[] { "aimCard", "aimPlace" }.Where(static step => Screen.Shows(step)))
            ScreenDriver.TapMiddle(Screen.Part(step));

        // Thirty frames are counted from here: if this reads 100, the battle must reach 131 and
        // have a lit card.
        var frame = Scene.LogicFrame;
        Assert.True(Until(() => Scene.LogicFrame > frame + 30 && LitCard != null, 60), $"The battle stands in frame {Scene.LogicFrame}.");

        void Run(float seconds)
        {
            for (var end = Time.UnscaledNow + seconds; Time.UnscaledNow < end;)
                player.Frame(1 / 60f);
        }

        // Hides the static method of the same name, hence the call by class name.
        bool Until(Func<bool> condition, float seconds) => FirstBattleTests.Until(player, condition, seconds);
    }

    /// <summary>The second battle lets her take another card than the one that is shown.</summary>
    [Fact]
    public void A_card_that_helps_friends_is_not_led_to_an_enemy()
    {
        var road = Road.Load("FirstEvening");
        var trouble = new Trouble(null, default);
        using var device = Ending.Before(road, trouble);
        var player = new Player(device, trouble);
        Assert.Null(player.Walk([.. road.Steps.TakeWhile(static step => step.Field != "crowdCard"), Road.Read("see UIBattle.crowdCard")]));
        UISkillCard? helper = null;
        // Sets helper as it asks, so the card found last is the one held below.
        Assert.True(Until(player, () => (helper = Array.Find(Screen.SkillCards, static card =>
            card.CanUse && !card.SkillCard!.CandidateRule.TargetSide.HasFlag(TargetSideId.Enemy))) != null, 10));
        helper!.Hold(0.1f);
        Assert.True(Until(player, static () => Screen.Shows("crowdPlace"), 10));
        var hand = Screen.Part("crowdPlace").Transform.Position;
        // Actors are projected to UI points first, since the hand's position can only be compared
        // with them there.
        var shown = Scene.ActorComponent.Actors.MinBy(actor =>
            Vector3.Distance(hand, UIService.WorldToUIPoint(actor.Transform.Position, UIManager.Instance.CurrentCamera)))!;
        Assert.Contains(shown.Character!, Scene.Battle!.PlayerGroup.AliveCharacters);
    }

    /// <summary>On a busy machine the battle's calls and files come later than its clock says.</summary>
    private static bool Until(Player player, Func<bool> condition, float seconds)
    {
        var real = new OwnTime();
        // Ends only when both clocks have run out: the given game seconds and 20 real ones.
        for (var end = Time.UnscaledNow + seconds; Time.UnscaledNow < end || real.Seconds < 20; player.Frame(1 / 60f))
        {
            real.Step();
            if (condition())
                return true;
        }
        // The last frame may have fulfilled it after the check in the loop.
        return condition();
    }
}
