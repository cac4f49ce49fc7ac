/*
 * Checks how reported touches and keys become presses, clicks, drags and text input. Listen puts a
 * touch area and a listener on a widget and writes each event with the widget's name into heard,
 * so a test compares the whole order of events. Touches are reported in pixels and handled when
 * the next frame runs, which is why reports and World.Frames alternate. InterfaceInput.IsAllowed
 * is the switch with which several tests block the input in the middle of a touch.
 */
using System.Numerics;
using Zorv.Engine.Testing;

namespace Zorv.Engine.Tests;

[Collection(World.Collection)]
public sealed class TouchTests : InterfaceTest
{
    private readonly List<string> heard = [];

    /// <summary>
    /// The name goes in front of each event, so two widgets can share one list and their order
    /// stays visible.
    /// </summary>
    private TouchListener Listen(Widget widget, string name)
    {
        widget.AddComponent<TouchArea>();
        var listener = widget.AddComponent<TouchListener>();
        listener.Pressed += isDown => heard.Add($"{name} {(isDown ? "down" : "up")}");
        listener.Clicked += () => heard.Add($"{name} click");
        listener.DragStarted += () => heard.Add($"{name} start");
        listener.DraggedOver += _ => heard.Add($"{name} over");
        listener.DraggedOut += _ => heard.Add($"{name} out");
        listener.DragEnded += () => heard.Add($"{name} end");
        return listener;
    }

    [Fact]
    public void The_topmost_area_that_no_clip_hides_is_touched()
    {
        Listen(Add<Plain>(Screen1.Transform, default, new(400)), "low");
        var panel = AddPanel(Root.Transform, 1);
        panel.Clipping = Clipping.Hard;
        panel.ClipSize = new Vector2(100);
        Listen(Add<Plain>(panel.Transform, default, new(400)), "high");
        World.Frames(1);
        World.Tap(Pixel(0, 0));
        World.Tap(Pixel(90, 0));
        // Both widgets are 400 wide, but the upper panel shows just 50 to each side of the middle.
        // The tap at 90 therefore falls through to the lower one.
        Assert.Equal(["high down", "high up", "high click", "low down", "low up", "low click"], heard);
    }

    [Fact]
    public void A_drag_begins_over_its_own_object_and_never_clicks()
    {
        Listen(Add<Plain>(Screen1.Transform, default, new(100)), "a");
        Listen(Add<Plain>(Screen1.Transform, new(300, 0), new(100)), "b");
        World.Frames(1);
        Input.Report(0, TouchPhase.Began, Pixel(0, 0));
        World.Frames(1);
        // 40 is still inside a, which reaches to 50. The drag thus starts and reports over on its
        // own object before it goes to b.
        Input.Report(0, TouchPhase.Moved, Pixel(40, 0));
        World.Frames(1);
        Input.Report(0, TouchPhase.Moved, Pixel(300, 0));
        World.Frames(1);
        Input.Report(0, TouchPhase.Ended, Pixel(300, 0));
        World.Frames(2);
        // The end of the drag comes before the release, and both go to a, where the touch began.
        Assert.Equal(["a down", "a start", "a over", "a out", "b over", "a end", "a up"], heard);
    }

    [Fact]
    public void Blocked_input_lets_go_and_releases_when_it_is_free()
    {
        Listen(Add<Plain>(Screen1.Transform, default, new(100)), "a");
        World.Frames(1);
        Input.Report(0, TouchPhase.Began, Pixel(0, 0));
        World.Frames(1);
        InterfaceInput.IsAllowed = false;
        World.Frames(20);
        // A long block lets go with out, but the release is held back because events are not
        // delivered now.
        Assert.Equal(["a down", "a out"], heard);
        Input.Report(0, TouchPhase.Ended, Pixel(0, 0));
        World.Frames(2);
        World.Tap(Pixel(0, 0));
        // Still two entries: the lifting and a whole tap were reported meanwhile, and neither is
        // heard.
        Assert.Equal(2, heard.Count);
        InterfaceInput.IsAllowed = true;
        World.Frames(2);
        // The release is made up for, yet without a click, so the object does not stay pressed and
        // nothing is set off by accident.
        Assert.Equal(["a down", "a out", "a up"], heard);
        World.Tap(Pixel(0, 0));
        Assert.Equal("a click", heard[^1]);
    }

    [Theory]
    [InlineData(0, 3, false, "a down, a up, a click", "blocked and free again within a frame")]
    [InlineData(4, 8, false, "a down, a up, a click", "a quick call to a server")]
    [InlineData(4, 2, false, "a down, a up, a click", "lifted before its answer came")]
    [InlineData(4, 8, true, "a down, a out, a up", "something has opened over it")]
    [InlineData(30, 2, false, "a down, a out, a up", "too long for a tap")]
    public void A_short_block_costs_no_tap(int blocked, int lifted, bool isCovered, string expected, string why)
    {
        Listen(Add<Plain>(Screen1.Transform, default, new(100)), "a");
        World.Frames(1);
        Input.Report(0, TouchPhase.Began, Pixel(0, 0));
        World.Frames(1);
        InterfaceInput.IsAllowed = false;
        // The cover has no listener and adds nothing to heard itself. It takes the place under the
        // finger, so the touch is no longer a tap on a.
        if (isCovered)
            Add<Plain>(Screen1.Transform, default, new(100)).AddComponent<TouchArea>();
        for (var frame = 0; frame < 40; frame++)
        {
            // Set before the frame runs, so with blocked at 0 no frame ever sees the block.
            if (frame == blocked)
                InterfaceInput.IsAllowed = true;
            if (frame == lifted)
                Input.Report(0, TouchPhase.Ended, Pixel(0, 0));
            World.Frames(1);
        }
        Assert.True(expected == string.Join(", ", heard), $"{why}: {string.Join(", ", heard)}");
    }

    [Fact]
    public void A_written_name_keeps_its_brackets_and_its_limit()
    {
        var field = Add<Plain>(Screen1.Transform, default, new(600, 100));
        field.AddComponent<TouchArea>();
        var label = Add<Label>(field.Transform, default, new(600, 100));
        var input = field.AddComponent<TextInput>();
        input.Label = label;
        // The typed text has exactly six characters, three for [b] and three letters, so the field
        // is full from then on.
        input.Limit = 6;
        World.Frames(1);
        World.Tap(Pixel(0, 0));
        Assert.True(input.IsFocused);
        Input.ReportTyped("[b]하루요");
        World.Frames(1);
        Assert.Equal("[b]하루요", label.Text);
        Input.ReportKey(Key.Home);
        World.Frames(1);
        Input.ReportTyped("full");
        World.Frames(1);
        // Even with the caret at the start, a full field takes nothing more and pushes nothing out
        // at the end.
        Assert.Equal("[b]하루요", input.Value);
        Input.ReportKey(Key.End);
        World.Frames(1);
        Input.ReportTyped("!");
        Input.ReportKey(Key.Erase);
        World.Frames(1);
        // Had the exclamation mark been let in, Erase would have removed that and left all six
        // characters. The missing last letter shows it was refused.
        Assert.Equal("[b]하루", input.Value);
        World.Tap(Pixel(1000, 0));
        Assert.False(input.IsFocused);
    }

    [Fact]
    public void The_tab_key_leads_from_field_to_field()
    {
        var fields = new[] { 0, 1, 2 }.Select(i => Add<Plain>(Screen1.Transform, default, new(600, 100)).AddComponent<TextInput>())
            .ToArray();
        World.Frames(1);
        InterfaceInput.SetFocus(fields[0].SceneObject);
        // Four words for three fields: the tab after Juno leads back to the first, so the last
        // word is added to Ren. Each word must reach its field before the tab of the same frame
        // moves the focus.
        foreach (var word in new[] { "Ren", "Mirae", "Juno", "!" })
        {
            Input.ReportTyped(word);
            Input.ReportKey(Key.Tab);
            World.Frames(1);
        }
        Assert.Equal(["Ren!", "Mirae", "Juno"], fields.Select(static field => field.Value));
    }

    private sealed class Blocker : Behaviour, ITouchHandler
    {
        public int Ends;

        /// <summary>
        /// Blocks the input from inside a drag event. The step to 40 leaves it allowed, and the
        /// step of 260 from there to 300 turns it off.
        /// </summary>
        void ITouchHandler.OnDrag(Vector2 way) => InterfaceInput.IsAllowed = way.X < 100;

        void ITouchHandler.OnDragEnd() => Ends++;
    }

    [Fact]
    public void A_drag_that_blocks_the_input_as_it_is_let_go_ends_once()
    {
        Listen(Add<Plain>(Screen1.Transform, default, new(100)), "a").AddComponent<Blocker>();
        World.Frames(1);
        // The last step arrives together with the lifting, so the block sets in while the end of
        // the drag is being handled. The end must be neither lost nor sent a second time.
        foreach (var (phase, x) in new[] { (TouchPhase.Began, 0), (TouchPhase.Moved, 40), (TouchPhase.Ended, 300) })
        {
            Input.Report(0, phase, Pixel(x, 0));
            World.Frames(1);
        }
        Assert.Equal(1, heard.Count(static what => what == "a end"));
        InterfaceInput.IsAllowed = true;
        World.Frames(1);
        // The release waits until input is allowed, just as after a longer block.
        Assert.Equal("a up", heard[^1]);
    }
}
