/*
 * Checks the interface controls, such as buttons, lists, tabs, popups and toasts, mostly on small
 * screens that the tests write as text templates and open themselves. Touches go in through
 * Input.Report or the Tap helpers, and World.Frames then runs the frames in which the controls
 * take them up. Lists show many items through few rows, so the tests find the visible ones by
 * comparing row positions with the panel's region. The last test loads the registered templates
 * and looks for faults.
 */
using System.Numerics;
using Zorv.Engine.Testing;

namespace Zorv.Game.Tests;

[Collection(World.Collection)]
public sealed class ControlTests : ScreenTest
{
    /// <summary>
    /// The list hangs on the top and bottom of the window, so its height follows the window's, and
    /// its items stand 150 apart though a row is 140 high.
    /// </summary>
    private UIControls Controls()
    {
        Screens.Add("ui/UIControls", "ui", """
            screen UIControls
              button go  at=600,0 text=Go click=Go
              list numbers:UINumberList  left=0 top=0 bottom=0 width=400 vertical item=150
                box row:UINumberRow  size=380x140
                  label number  fill
              tabs fruit:UIFruitTabs  at=0,0 size=400x400 keys=Apple,Pear,Plum style=side
            """);
        return Open<UIControls>();
    }

    [Fact]
    public void Fields_that_clips_move_reach_their_component()
    {
        var node = new SceneObject("Slider");
        var slider = node.AddComponent<Slider>();
        var driver = node.AddComponent<SliderModifier>();
        driver.value = 0.25f;
        World.Frames(1);
        Assert.Equal(0.25f, slider.Value);
        // No frame runs after this value is set, so switching the driver off has to hand it on.
        driver.value = 0.5f;
        driver.Enabled = false;
        Assert.Equal(0.5f, slider.Value);
    }

    [Fact]
    public void A_button_clicks_once_unless_the_finger_left_or_swiped()
    {
        var screen = Controls();
        screen.Tap("go");
        Assert.Equal(1, screen.Clicks);
        var at = InterfaceRoot.WorldToScreen(screen.go.Transform.Position);
        // Neither drag may click: 300 in height takes the finger off the button, and 60 sideways
        // counts as a swipe.
        Drag(at, at + new Vector2(0, 300));
        Drag(at, at + new Vector2(60, 0));
        Assert.Equal(1, screen.Clicks);

        var held = 0;
        screen.go.onLongPress.Add(() => held++);
        // A finger held for 70 frames sets off the long press once, and its release still counts
        // as the second click.
        Input.Report(0, TouchPhase.Began, at);
        World.Frames(70);
        Input.Report(0, TouchPhase.Ended, at);
        World.Frames(2);
        Assert.Equal((1, 2), (held, screen.Clicks));

        void Drag(Vector2 from, Vector2 to)
        {
            Input.Report(0, TouchPhase.Began, from);
            World.Frames(1);
            Input.Report(0, TouchPhase.Moved, to);
            World.Frames(1);
            Input.Report(0, TouchPhase.Ended, to);
            World.Frames(2);
        }
    }

    [Fact]
    public void A_list_shows_any_number_of_items_through_the_rows_that_fit()
    {
        var list = Controls().numbers;
        Assert.Equal(13, list.UIElements.Count);
        list.AddItems(Enumerable.Range(0, 10_000));
        list.ResetScroll();
        Assert.Equal("0", Top());
        list.MoveTo(5000, true, 10, true);
        World.Frames(3);
        Assert.Equal("5000", Top());
        list.MoveTo(9999, true, 10, true);
        World.Frames(3);
        // The last item can't stand at the top, with nothing below it to fill the view, so it is
        // enough that some active row shows it.
        Assert.Contains(list.UIElements, row => ((UINumberRow)row).number.Text == "9999" && row.SceneObject.ActiveSelf);
        list.ClearItems();
        Assert.DoesNotContain(list.UIElements, row => row.SceneObject.ActiveSelf);
        list.AddItems([7, 8]);
        list.ResetScroll();
        Assert.Equal(2, list.UIElements.Count(row => row.SceneObject.ActiveSelf));

        string Top()
        {
            var region = list.ScrollView.Panel.FinalRegion;
            // A row's position is its middle, so adding 75, half of the 150 between items, gives
            // the upper end of its place. For the row right at the region's top the distance is 0,
            // for the next one down 150.
            return list.UIElements.Cast<UINumberRow>().Where(row => row.SceneObject.ActiveSelf)
                .MinBy(row => MathF.Abs(list.ScrollView.Transform.ToLocal(row.Transform.Position).Y + 75 - region.Top))!.number.Text;
        }
    }

    [Fact]
    public void A_button_that_the_finger_left_and_found_again_is_free_after_the_release()
    {
        var screen = Controls();
        var at = InterfaceRoot.WorldToScreen(screen.go.Transform.Position);
        Input.Report(0, TouchPhase.Began, at);
        World.Frames(1);
        Input.Report(0, TouchPhase.Moved, at + new Vector2(0, 200));
        // After 60 frames with the finger away the button must have let go. Coming back over it
        // must neither leave it pressed after the release nor make a click, and its scale must
        // return to 1.
        World.Frames(60);
        Assert.False(screen.go.CanTrigger);
        Input.Report(0, TouchPhase.Moved, at);
        World.Frames(1);
        Input.Report(0, TouchPhase.Ended, at);
        World.Frames(60);
        Assert.False(screen.go.CanTrigger);
        Assert.Equal(1, screen.go.Transform.LocalScale.X, 1e-3f);

        // Neither does one stay down that was switched off under the finger.
        Input.Report(0, TouchPhase.Began, at);
        World.Frames(20);
        // Switched off between press and release, the button must still get back to its resting
        // state. The 0 clicks expected below cover this release and the one before.
        screen.go.isColliderEnabled = false;
        Input.Report(0, TouchPhase.Ended, at);
        World.Frames(60);
        screen.go.isColliderEnabled = true;
        Assert.Equal((false, 0), (screen.go.CanTrigger, screen.Clicks));
        Assert.Equal(1, screen.go.Transform.LocalScale.X, 1e-3f);
    }

    private UINumberList Strip(string axis)
    {
        Screens.Add("ui/UIFirst", "ui", $"""
            screen UIFirst
              list numbers:UINumberList  at=0,0 size=800x800 {axis} item=150
                box row:UINumberRow  size=140x140
                  label number  fill
            """);
        return Open<UIFirst>().GetComponentInChildren<UINumberList>()!;
    }

    /// <summary>The items in the view, from its start.</summary>
    private static int[] Seen(UINumberList list)
    {
        // A row counts when its middle lies inside the region. In a view of 800 with items 150
        // apart, resting at its start, the middles lie at 75, 225, 375, 525 and 675, and the next
        // at 825 is outside, so five are seen.
        var (region, isHorizontal) = (list.ScrollView.Panel.FinalRegion, list.ScrollView.Movement == ScrollMovement.Horizontal);
        return [.. list.UIElements.Where(row => row.SceneObject.ActiveSelf
            && list.ScrollView.Transform.ToLocal(row.Transform.Position) is var place
            && (isHorizontal ? place.X > region.Left && place.X < region.Right : place.Y > region.Bottom && place.Y < region.Top))
            .Select(static row => row.myIndex).Order()];
    }

    [Theory]
    [InlineData("vertical")]
    [InlineData("horizontal")]
    public void A_list_moves_forwards_whichever_way_it_lies(string axis)
    {
        var list = Strip(axis);
        list.AddItems(Enumerable.Range(0, 200));
        list.ResetScroll();
        list.MoveToIndex(40, false, 8);
        World.Frames(2);
        Assert.Equal(40, Seen(list)[0]);
        list.MoveRelative(3);
        World.Frames(2);
        Assert.Equal(43, Seen(list)[0]);
        list.MoveRelative(-3);
        World.Frames(2);
        Assert.Equal(40, Seen(list)[0]);
        var before = Seen(list);
        // The list rests well inside its bounds, so neither laying it out again nor holding it to
        // its bounds may shift it.
        list.ScrollReposition();
        Assert.Equal(before, Seen(list));
        list.ScrollView.RestrictWithinBounds(true);
        World.Frames(2);
        Assert.Equal(before, Seen(list));

        list.ResetScroll();
        // Thirty items in front push item 0 to index 30; the view must move along, so that the
        // reader still sees item 0 first.
        list.AddItemsInFirstIndex(Enumerable.Range(1000, 30));
        World.Frames(2);
        Assert.Equal(0, list.Item(Seen(list)[0]));
        list.MoveToIndex(3, true, 8);
        World.Frames(120);
        Assert.Equal(3, Seen(list)[0]);
    }

    [Fact]
    public void A_list_that_was_filled_before_it_appears_shows_all_its_rows()
    {
        Screens.Add("ui/UIFirst", "ui", """
            screen UIFirst
              node page  hidden fill
                list numbers:UINumberList  at=0,0 size=800x800 vertical item=150
                  box row:UINumberRow  size=140x140
                    label number  fill
            """);
        // A search that leaves out inactive objects would miss the list, since its page is still
        // hidden here. The items are added in that state too.
        var list = Open<UIFirst>().GetComponentInChildren<UINumberList>(includeInactive: true)!;
        list.IsEnableReset = false;
        list.AddItems(Enumerable.Range(0, 8));
        list.Transform.Parent!.SceneObject.SetActive(true);
        World.Frames(2);
        Assert.Equal(Enumerable.Range(0, 8), list.UIElements.Where(static row => row.SceneObject.ActiveSelf)
            .Select(static row => int.Parse(((UINumberRow)row).number.Text)));
    }

    [Theory]
    [InlineData("vertical")]
    [InlineData("horizontal")]
    public void A_list_stays_within_its_items(string axis)
    {
        var list = Strip(axis);
        list.AddItems(Enumerable.Range(0, 50));
        list.ResetScroll();
        GoTo(20, 20);
        // Item 49 can't come first: five items fill the view, so the last possible start is 50 - 5
        // = 45.
        GoTo(49, 45);
        // Emptied and filled again, it keeps its place as far as it can.
        Fill(48);
        // Coming from a start at 45, a list of 48 allows 43 at most. In the same way 30 items give
        // 25 and 10 give 5, while 3 don't fill the view, so it starts at 0.
        Assert.Equal(Enumerable.Range(43, 5), Seen(list));
        Fill(30);
        Assert.Equal(Enumerable.Range(25, 5), Seen(list));
        Fill(10);
        Assert.Equal(Enumerable.Range(5, 5), Seen(list));
        Fill(3);
        Assert.Equal([0, 1, 2], Seen(list));

        void GoTo(int index, int first)
        {
            list.MoveTo(index, false, 10, true);
            World.Frames(200);
            Assert.Equal(Enumerable.Range(first, 5), Seen(list));
        }

        // Adds the items in two halves, so that the list is for a moment too short for its old
        // place, which must outlast that. An odd count puts the larger half last: 3 becomes 1 and
        // 2.
        void Fill(int count)
        {
            list.ClearItems();
            list.AddItems(Enumerable.Range(0, count / 2));
            list.AddItems(Enumerable.Range(count / 2, count - count / 2));
            World.Frames(3);
        }
    }

    [Fact]
    public void What_was_set_on_a_hidden_page_holds_when_it_appears()
    {
        Screens.Add("ui/UIFirst", "ui", """
            screen UIFirst
              box page  hidden fill
                button go  at=600,0 text=Go
                toggle on  at=600,300
                toggle off  at=600,-300
                tabs fruit:UIFruitTabs  at=0,0 size=400x400 keys=Apple,Pear,Plum style=side
            """);
        var page = Open<UIFirst>().Transform.Find("page")!;
        var (go, on, off, fruit) = (Part<ZorvButton>("go"), Part<ZorvToggle>("on"), Part<ZorvToggle>("off"), Part<UIFruitTabs>("fruit"));
        var look = go.GetComponent<Sprite>()!.SpriteName;
        go.isColliderEnabled = false;
        on.Value = true;
        off.SetDisable(true);
        fruit.SetTab(Fruit.Plum);
        page.SceneObject.SetActive(true);
        Assert.Equal((true, ZorvToggleState.Disable, false), (on.Value, off.ToggleState, off.Collider!.Enabled));
        Assert.Equal((Fruit.Plum, true), (fruit.Current, fruit[Fruit.Plum].Value));
        Assert.NotEqual(look, go.GetComponent<Sprite>()!.SpriteName);
        go.isColliderEnabled = true;
        Assert.Equal(look, go.GetComponent<Sprite>()!.SpriteName);

        T Part<T>(string name) where T : Component => page.Find(name)!.SceneObject.GetComponent<T>()!;
    }

    [Fact]
    public void The_rows_of_a_short_slanted_list_move_aside_while_it_scrolls()
    {
        var panel = new SceneObject("slanted", Manager.screenRoot.Transform) { Layer = 5 }.AddComponent<Panel>();
        panel.Clipping = Clipping.Hard;
        panel.ClipSize = new Vector2(600, 600);
        // At 45 degrees a row moves as far aside as it moves up, which is why a scroll of 100 must
        // add 100 to X. Three items of 150 take up 450 of the 600, so the list is shorter than its
        // view.
        panel.Incline = 45;
        var view = panel.AddComponent<ScrollView>();
        var wrap = new SceneObject("rows", view.Transform).AddComponent<InclinedWrapContent>();
        wrap.ItemSize = 150;
        var row = new SceneObject("row", wrap.Transform) { Layer = 5 }.AddComponent<Plain>();
        row.SetSize(new Vector2(100));
        row.AddComponent<InclinedScrollViewElement>();
        var number = row.AddComponent<UINumberRow>();
        number.number = new SceneObject("number", row.Transform).AddComponent<Label>();
        // Inactive while the list is added, so that it doesn't start up before SetTemplate has
        // given it its view and wrap.
        panel.SceneObject.SetActive(false);
        var list = panel.AddComponent<UINumberList>();
        ((IScrollList)list).SetTemplate(view, wrap);
        panel.SceneObject.SetActive(true);
        list.AddItems([1, 2, 3]);
        World.Frames(2);
        var before = row.Transform.LocalPosition.X;
        view.MoveRelative(new Vector3(0, 100, 0));
        World.Frames(2);
        Assert.Equal(before + 100, row.Transform.LocalPosition.X, 0.5f);
    }

    [Fact]
    public void A_list_that_pauses_no_longer_pages_by_itself()
    {
        var list = Strip("horizontal");
        list.AddItems(Enumerable.Range(0, 3));
        var pager = list.WrapContent.GetOrAddComponent<AutoScroller>();
        list.PauseScroll();
        Assert.Equal((false, false), (list.ScrollView.Enabled, pager.Enabled));
        list.ResumeScroll();
        Assert.Equal((true, true), (list.ScrollView.Enabled, pager.Enabled));
    }

    [Fact]
    public void A_long_list_fills_a_window_that_becomes_taller()
    {
        Screen.Resize(1300, 600);
        var list = Controls().numbers;
        list.AddItems(Enumerable.Range(0, 10_000));
        list.ResetScroll();
        list.MoveTo(5000, true, 10, true);
        World.Frames(3);
        Screen.Resize(1280, 960);
        World.Frames(3);
        var region = list.ScrollView.Panel.FinalRegion;
        var seen = list.UIElements.Where(row => row.SceneObject.ActiveSelf
            && list.ScrollView.Transform.ToLocal(row.Transform.Position).Y is var y && y < region.Top && y > region.Bottom)
            .Select(static row => row.myIndex).Order();
        // Counting middles amounts to rounding: a height of 960 holds 6.4 items, the sixth middle
        // at 825 is inside and the seventh at 975 isn't, so six rows would be expected from 5000
        // on.
        Assert.Equal(Enumerable.Range(5000, (int)MathF.Round(region.Height / 150)), seen);
    }

    [Fact]
    public void A_long_list_scrolls_without_allocating()
    {
        Screens.Add("ui/UIFirst", "ui", """
            screen UIFirst
              list names:UINameList  left=0 top=0 bottom=0 width=800 vertical item=150
                box row:UINameRow  size=780x140
                  sprite back  fill
                  label name  fill
            """);
        var list = Open<UIFirst>().GetComponentInChildren<UINameList>()!;
        list.AddItems(Enumerable.Range(0, 10_000).Select(static i => $"Student {i % 100}"));
        list.ResetScroll();
        var view = list.ScrollView;
        view.StartDrag();
        // Warms up before measuring: 600 frames of 40 make 24,000, or 160 items, which the range
        // below allows for. Twelve more stretches of that length lead to about item 2,080 of
        // 10,000, so the list doesn't run into its end.
        Scroll(600);
        Assert.InRange(list.UIElements.Min(static row => row.myIndex), 120, 170);
        // The runtime compiles what is busy anew, which may cost something now and then; a list that allocates does it in each stretch.
        var bytes = long.MaxValue;
        // One stretch without allocation is enough and ends the loop; starting from long.MaxValue
        // makes sure that at least one is run.
        for (var tries = 0; tries < 12 && bytes > 0; tries++)
            bytes = Stretch();
        Assert.Equal(0, bytes);

        long Stretch()
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            Scroll(600);
            return GC.GetAllocatedBytesForCurrentThread() - before;
        }

        void Scroll(int frames)
        {
            for (var i = 0; i < frames; i++)
            {
                view.Drag(new Vector2(0, 40));
                GameLoop.Frame(1 / 60f);
            }
        }
    }

    [Fact]
    public void Choosing_a_tab_tells_every_key_and_the_chosen_one_stays()
    {
        var tabs = Controls().fruit;
        var told = new List<(bool, Fruit)>();
        // Chosen before the listener is added, so that told holds just what the taps cause.
        tabs.SetTab(Fruit.Pear);
        tabs.OnChanged += (on, key) => told.Add((on, key));
        tabs.Tap("[Pear]");
        Assert.Empty(told);
        tabs.Tap("[Plum]");
        // The keys are told in order with their new state, even Apple, which was off before and
        // stays off.
        Assert.Equal([(false, Fruit.Apple), (false, Fruit.Pear), (true, Fruit.Plum)], told);
        Assert.Equal(Fruit.Plum, tabs.Current);
    }

    [Fact]
    public void The_message_popup_closes_before_it_carries_out_what_was_chosen()
    {
        var chosen = "";
        // The callback itself asks whether the popup is still open, since afterwards it couldn't
        // be told which came first.
        var popup = Open<UIPopup_System>(screen =>
            screen.InitializeOkCancel("Title", "Message", "Yes", "No", () => chosen = Manager.IsOpened<UIPopup_System>() ? "too early"
                : "yes", () => chosen = "no"));
        Assert.Equal(("Title", "Message"), (popup.Read("TitleLabel"), popup.Read("MessageLabels[0]")));
        popup.Tap("OkButton");
        Assert.Equal("yes", chosen);

        Open<UIPopup_System>(screen => screen.InitializeOkCancel("Message", () => chosen = "yes", () => chosen = "no"));
        Input.ReportKey(Key.Back);
        World.Frames(3);
        Assert.Equal(("no", false), (chosen, Manager.IsOpened<UIPopup_System>()));

        Open<UIPopup_System>(screen => screen.Initialize("Message", () => chosen = "ok"));
        // The variable still holds the screen from the first opening, so this relies on the
        // manager opening the same one again.
        Assert.False(popup.Shows("TwoButtonRoot"));
        popup.Tap("ConfirmButton");
        Assert.Equal("ok", chosen);
    }

    [Fact]
    public void Toasts_come_one_a_second_and_rise_for_the_next()
    {
        TaskManager.Instance.Initialize();
        var toasts = TaskManager.Instance.GetTask<ToastTask>()!;
        // B is asked for twice and must show once: after 150 frames the view holds A, B and C,
        // where a second B would have taken C's turn.
        foreach (var text in new[] { "A", "B", "B", "C" })
            toasts.ShowToast(text, ToastType.Social_Center, 5);
        World.Frames(30);
        Assert.Equal("A", Shown());
        World.Frames(60);
        Assert.Equal("A B", Shown());
        World.Frames(60);
        Assert.Equal("A B C", Shown());
        World.Frames(400);
        Assert.Equal("", Shown());

        static string Shown() => string.Join(" ", Scenes.FindAll<UIToastSlot>().Where(slot => slot.IsPlaying)
            .Select(slot => slot.label_big.Text).Order());
    }

    [Fact]
    public void No_template_has_faults()
    {
        // Parts, styles and texts are left out. An address that doesn't load as a template fails
        // as well, because null doesn't match the pattern.
        foreach (var address in Screens.Addresses.Where(address => !address.Contains("parts/")
            && address is not ("ui/styles" or "ui/texts")))
            Assert.True(AssetLoader.LoadNow(address).As<Template>() is { Faults.Count: 0 },
                $"{address}: {string.Join("\n", AssetLoader.LoadNow(address).As<Template>()?.Faults ?? [])} {string.Join("\n", World.Lines)}");
    }
}
