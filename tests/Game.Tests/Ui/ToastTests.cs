/*
 * Shows toasts through ToastTask and reads which texts are visible after a given time. The
 * constructor puts its own clock into ServerClock, clears the task manager and adds a fresh task,
 * and Dispose undoes this. The tests call the task, advance frames with After, and compare the
 * playing slots with the expected text.
 */
using Zorv.Engine.Testing;

namespace Zorv.Game.Tests.Ui;

[Collection(World.Collection)]
public sealed class ToastTests : ScreenTest, IDisposable
{
    private readonly ToastTask task;
    /// <summary>
    /// Field initializers run before the constructor body, so this still catches the clock that
    /// Dispose has to put back.
    /// </summary>
    private readonly Func<DateTime> clock = ServerClock.Source;
    private DateTime now = new(2026, 3, 5, 12, 0, 0);

    public ToastTests()
    {
        // Reads the field at each call, so a test moves the server's time by assigning now.
        ServerClock.Source = () => now;
        TaskManager.Instance.Clear();
        task = TaskManager.Instance.AddTask<ToastTask>();
        Assert.NotNull(Layer);
    }

    /// <summary>
    /// The class lists IDisposable again, so a call through the interface lands here and not in the
    /// base method it hides.
    /// </summary>
    public new void Dispose()
    {
        TaskManager.Instance.Clear();
        ServerClock.Source = clock;
        base.Dispose();
    }

    private UIToast Layer => Manager.screenRoot.GetComponentInChildren<UIToast>(includeInactive: true)!;

    /// <summary>
    /// Joins the texts of all playing slots, so two toasts at once would show as two words and none
    /// as an empty string.
    /// </summary>
    private string Seen => string.Join(' ', Layer.GetComponentsInChildren<UIToastSlot>().Where(static slot => slot.IsPlaying)
        .Select(static slot => slot.label_big.Text));

    private void After(float seconds, string expected)
    {
        World.Frames((int)(seconds * 60));
        Assert.Equal(expected, Seen);
    }

    [Fact]
    public void A_newer_message_takes_the_place_of_the_one_at_its_side()
    {
        task.ShowToast("older", ToastType.Tactic_Left, 1);
        After(0.5f, "older");
        task.ShowToast("newer", ToastType.Tactic_Left, 1);
        // The older toast's second has passed by now, and its end must not take the newer one
        // away.
        After(0.8f, "newer");
        After(0.8f, "");
    }

    [Fact]
    public void Missions_wait_for_each_other_and_for_their_permission()
    {
        task.CanShowMissionToast = false;
        task.ShowMissionToast("first", "", 1, 3, 3);
        // Naming a picture, even one that doesn't exist, moves the toast to the slot with a
        // portrait.
        task.ShowMissionToast("second", "no such picture", 1, 0, 3);
        After(1, "");
        task.CanShowMissionToast = true;
        After(0.2f, "first");
        Assert.Equal("MAX", Layer.socialMission.progressLabel!.Text);
        After(1.2f, "second");
        Assert.Equal("0 / 3", Layer.socialMissionWithPortrait.progressLabel!.Text);
        After(2, "");
        // With a goal of 0 there is no progress to tell, so the label is hidden instead of showing
        // "0 / 0".
        task.ShowMissionToast("third", "", 1, 0, 0);
        After(0.2f, "third");
        Assert.False(Layer.socialMission.progressLabel!.SceneObject.ActiveSelf);
    }

    [Fact]
    public void Notices_take_turns_while_they_hold()
    {
        task.ShowToast([Notice(2, "two"), Notice(1, "one"), Notice(3, "later", begin: 60), Notice(4, "over", end: 0)]);
        // Each notice shows for 1 second and rests for half. So "one" is up at 0.2, nothing at
        // 1.3, "two" at 1.8, and "one" again at 3.3.
        After(0.2f, "one");
        After(1.1f, "");
        After(0.5f, "two");
        After(1.5f, "one");
        // The list that comes now doesn't hold what is shown.
        now = now.AddSeconds(60);
        task.ShowToast([Notice(3, "later", begin: 0)]);
        After(0.1f, "later");
        task.ShowToast((IEnumerable<ToastDB>?)null);
        After(0.1f, "");
        task.ShowToast([Notice(5, "new")]);
        After(0.2f, "new");

        ToastDB Notice(long id, string text, int begin = 0, int end = 1000) =>
            new()
            {
                UniqueId = id,
                Text = text,
                LifeTime = 1000,
                Delay = 500,
                BeginDate = now.AddSeconds(begin),
                EndDate = now.AddSeconds(end)
            };
    }
}
