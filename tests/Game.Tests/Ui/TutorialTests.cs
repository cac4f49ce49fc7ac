/*
 * Runs tutorials on a made-up screen, with tutorial rows and dialog lines held in memory. The
 * constructor fills and loads the tables first, then registers the layout for UITaught and
 * UIBattle, and finally adds a fresh TutorialTask. Opening a screen or asking for a battle
 * tutorial makes that task show steps below the TutorialNew node. The tests tap those steps and
 * read the visible one through Step, along with the time scale and the completed ids in the
 * account.
 */
using Zorv.Engine.Testing;
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Ui;

/// <summary>A shelf of buttons with the steps that teach them.</summary>
public sealed class UITaught : UIBase
{
    /// <summary>
    /// The bound names are those of the nodes in the layout text, so the two have to change
    /// together.
    /// </summary>
    [Bind] public ZorvButton first = null!;
    [Bind] public ZorvButton second = null!;
    [Bind] public ZorvToggle toggle = null!;
    /// <summary>
    /// Filled by First and Second, which the layout names as click handlers, so it shows which real
    /// buttons a step pressed.
    /// </summary>
    public List<string> Pressed = [];

    public void First() => Pressed.Add("first");

    public void Second() => Pressed.Add("second");
}

[Collection(World.Collection)]
public sealed class TutorialTests : ScreenTest, IDisposable
{
    private readonly TablesInMemory tables = new();
    private readonly TutorialTask task;

    public TutorialTests()
    {
        // Rows 30 and 31 belong to UITaught, and 30 is the one that starts first. Rows 32 and 40
        // belong to UIBattle, and 40 alone is tied to a stage, 55.
        tables.WithConstants().With("Tutorial",
            new { ID = 30L, UIName = new[] { "UITaught", "UIPopup" }, TutorialParentName = new[] { "Buttons", "Buttons" } },
            new { ID = 31L, DescriptionTutorial = true, UIName = new[] { "UITaught" }, TutorialParentName = new[] { "Talk" } },
            new { ID = 32L, UIName = new[] { "UIBattle" }, TutorialParentName = new[] { "Talk" } },
            new { ID = 40L, TutorialStageId = 55L, UIName = new[] { "UIBattle" }, TutorialParentName = new[] { "Fight" } });
        // Three lines of one talk, each ending in its number, by which the test recognises them.
        // The second alone names a voice.
        tables.With("TutorialCharacterDialog",
            [.. Enumerable.Range(1, 3)
                .Select(i => (object)new { TalkId = 7L, LocalizeKR = $"말 {i}", SoundPathKR = i == 2 ? "none" : "" })]);
        tables.Load<ConstData>();
        tables.Load<TutorialNewData>();
        tables.Load<TutorialCharacterDialogData>();
        // The account outlives a test, and a completed id left in it would keep that tutorial from
        // starting.
        ZorvAccount.Instance.AccountInfo.TutorialCompletionIds.Clear();
        const string Template = """
            screen UITaught
              box shelf  fill
                button first  at=-600,300 text=1 click=First
                box deep  size=10x10 at=0,0
                  button second  at=0,0 text=2 click=Second
                toggle toggle  at=600,300
                box card:UISkillCard  at=0,-400 size=200x200
                  box TweenPosition:TweenPosition  fill
                  box Enable  fill
                  box Disable  fill
              panel TutorialNew  hidden depth=50
                box Buttons  fill
                  use TutorialPointer  name=one at=-600,300 obj=shelf buttonIndex=0
                  box wait:UITutorialDeley  size=10x10 deleyTime=0.3
                  box again:UITutorialDeley  size=10x10 deleyTime=0.3
                  use TutorialPointer  name=two at=0,0 obj=shelf findObjName=deep buttonIndex=0
                  box note:UITutorialButton  size=10x10
                  box turn:UITutorialToggle  size=200x120 at=600,300 zorvToggle=toggle
                    + TouchArea
                box Talk  fill
                  use TutorialGuide  chatId=7
                box Fight  fill
                  box press:UITutorialBattleSkillCard  at=0,-400 size=200x200 uiSkillCard=card
                    + TouchArea
            """;
        Screens.Add("ui/UITaught", "ui", Template);
        // The same layout serves a second screen name, so battle rows find their steps without a
        // layout of their own.
        Screens.Add("ui/UIBattle", "ui", Template);
        TaskManager.Instance.Clear();
        task = TaskManager.Instance.AddTask<TutorialTask>();
    }

    public new void Dispose()
    {
        TaskManager.Instance.Clear();
        ZorvAccount.Instance.AccountInfo.TutorialCompletionIds.Clear();
        base.Dispose();
        // The tables go last, after the task and the screens that read them.
        tables.Dispose();
    }

    /// <summary>
    /// Gives the names of the active nodes two levels below TutorialNew, which are the steps, or
    /// null if that node is hidden. Two steps shown at once would give two names.
    /// </summary>
    private static string? Step(UIBase screen) =>
        screen.Transform.Find("TutorialNew") is { SceneObject.ActiveSelf: true } host
            ? string.Join(" ", Children(host).SelectMany(Children).Where(static step => step.SceneObject.ActiveInHierarchy)
                .Select(static step => step.Name)) : null;

    private static IEnumerable<Transform> Children(Transform node) => Enumerable.Range(0, node.ChildCount).Select(node.GetChild);

    [Fact]
    public void Steps_press_the_real_buttons_until_the_tutorial_is_done()
    {
        var screen = Open<UITaught>();
        Assert.Equal((30, "one"), (task.TutorialStartID, Step(screen)));
        // With its collider off the real button can't be pressed, so a tap on the pointer must
        // neither press it nor move on.
        screen.first.isColliderEnabled = false;
        Tap(Node("one"));
        Assert.Equal(("one", 0), (Step(screen), screen.Pressed.Count));
        screen.first.isColliderEnabled = true;
        var later = 0;
        screen.first.onClick.Add(() => later++);
        Tap(Node("one"));
        // The tap ran the button's own First, while the handler added afterwards stayed at 0.
        // Input is closed during the waiting step.
        Assert.Equal(("wait", "first", 0, false), (Step(screen), screen.Pressed.Single(), later, UIManager.CanInputLayer.CanInput));
        Assert.True(World.Until(() => Step(screen) == "again", 1));
        // The second wait follows the first directly, and input must not open between them.
        Assert.False(UIManager.CanInputLayer.CanInput);
        Assert.True(World.Until(() => Step(screen) == "two" && UIManager.CanInputLayer.CanInput, 1));
        // A step that only notes something is over as soon as it is shown.
        Tap(Node("two"));
        // From "two" the tutorial arrives at "turn" within the same tap, so the note between them
        // took no time.
        Assert.Equal(("turn", "second", false), (Step(screen), screen.Pressed[^1], screen.toggle.Value));
        Tap(Node("turn"));
        // Straight after the last step nothing is shown any more, but the task still reports that
        // a tutorial is running.
        Assert.Equal((true, true, null), (screen.toggle.Value, task.IsTutorialState, Step(screen)));

        Widget Node(string name) => Utility.FindDeepChild(screen.Transform, name)!.GetComponent<Widget>()!;
    }

    [Fact]
    public void Only_tutorials_of_screens_count_as_completed()
    {
        var completed = ZorvAccount.Instance.AccountInfo.TutorialCompletionIds;
        // 40 belongs to a stage and 99 has no row, so the check removes both and keeps 31.
        completed.AddRange([40, 31, 99]);
        task.TutorialCompletionIdsCheck();
        Assert.Equal([31], completed);
        task.SetSkipTutorialIds();
        // Skipping adds the tutorials without a stage, so 40 stays out. The same list object is
        // compared, so the task must change it in place and keep 31 single.
        Assert.Equal([30, 31, 32], completed);
    }

    [Fact]
    public void The_guide_speaks_a_line_a_tap_and_may_speak_again()
    {
        // With 30 done, opening the screen goes on to 31, the talk.
        ZorvAccount.Instance.AccountInfo.TutorialCompletionIds.Add(30);
        var screen = Open<UITaught>();
        var guide = screen.GetComponentInChildren<UITutorialCharacterDialog>()!;
        var text = guide.tutorialCharacterChat.dialogBox.Text;
        Hear(isImpatient: true);
        // OK asks for the talk again, so the lines are heard a second time. Cancel later ends the
        // tutorial and marks 31 as completed.
        Tap(Popup().OkButton);
        Assert.True(World.Until(() => !Manager.IsOpened<UIPopup_System>() && UIManager.CanInputLayer.CanInput, 2));
        Assert.True(task.TutorialRePlay);
        Hear(isImpatient: false);
        Tap(Popup().CancelButton);
        Assert.True(World.Until(() => !task.IsTutorialState, 2));
        Assert.Equal((null, true), (Step(screen), task.IsTutorialCompletionCheck(31)));

        void Hear(bool isImpatient)
        {
            Assert.True(World.Until(() => guide.tutorialCharacterChat.dialogBox.SceneObject.ActiveInHierarchy, 2));
            Assert.EndsWith(" 1", text.Text);
            // The second line's voice is on its way the first time: an impatient finger must not skip the line.
            guide.OnClick();
            if (isImpatient)
                guide.OnClick();
            Assert.EndsWith(" 2", text.Text);
            // Keeps clicking until the third line appears, as clicks have no effect while the
            // second is held.
            Assert.True(World.Until(() =>
            {
                guide.OnClick();
                return text.Text.EndsWith(" 3", StringComparison.Ordinal);
            }, 2));
            // A tap after the last line brings up the question that Popup waits for.
            Tap(guide);
        }

        UIPopup_System Popup()
        {
            Assert.True(World.Until(() => Manager.Get<UIPopup_System>() is { IsAnimationEnd: true, SceneObject.ActiveSelf: true }
                && UIManager.CanInputLayer.CanInput, 2), string.Join("\n", World.Lines));
            return Manager.Get<UIPopup_System>()!;
        }
    }

    [Fact]
    public void A_battle_stands_still_while_a_step_waits()
    {
        // A speed other than 1 shows that the battle gets back its own speed after a step, and not
        // just the normal one.
        TimeScaleService.Set(2);
        Manager.OpenAsync("UIBattle");
        Assert.True(World.Until(() => Manager.Get("UIBattle") is { IsAnimationEnd: true }, 2));
        var screen = Manager.Get("UIBattle")!;
        // Stage 55 picks row 40, and the 10 comes back as the character in focus.
        task.BattleGroundCheckTutorial(10, 55);
        Assert.Equal((0f, "press", 10), (Time.Scale, Step(screen), task.BattleFocusCharacterID));
        Tap(screen.GetComponentInChildren<UITutorialBattleSkillCard>()!);
        Assert.Equal((2f, null, false), (Time.Scale, Step(screen), task.IsTutorialState));

        // What no stage calls its own is told once, by the first that asks.
        task.BattleGroundCheckTutorial(10, 99);
        // No row names stage 99, so the task falls back to 32, which belongs to the battle screen
        // but to no stage.
        Assert.Equal((0f, "guide", 32), (Time.Scale, Step(screen), task.TutorialStartID));
        task.Next(false);
        Assert.Equal((2f, null, true), (Time.Scale, Step(screen), task.IsTutorialCompletionCheck(32)));

        // A command without steps must not hold the battle, nor one after the player has given up.
        ZorvAccount.Instance.AccountInfo.TutorialCompletionIds.AddRange([30, 31]);
        task.BattleGroundCheckTutorial(10, 99);
        Assert.Equal(2, Time.Scale);
        task.BattleGroundCheckTutorial(10, 55);
        task.SetTutorialStageGiveUp();
        task.BattleGroundCheckTutorial(10, 55);
        // After giving up, the request for 55 no longer stops the game. The scale is then 1, not
        // the 2 set at the start.
        Assert.Equal(1, Time.Scale);
    }
}
