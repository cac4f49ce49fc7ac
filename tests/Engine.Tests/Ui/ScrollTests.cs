/*
 * Checks scrolling and what is built around it: recycled rows, springing back, grids, tweens,
 * paging and lists that survive a change of the window. The constructor makes a clipped scroll
 * view with a WrapGrid whose 13 rows stand for 10,000, and records in shown which number each row
 * currently carries. Drag moves that view in ten steps with a frame after each, as rows are placed
 * anew while frames run. Some tests build a second list or grid beside it.
 */
using System.Numerics;
using Zorv.Engine.Testing;

namespace Zorv.Engine.Tests;

[Collection(World.Collection)]
public sealed class ScrollTests : InterfaceTest
{
    private readonly ScrollView view;
    private readonly WrapGrid wrap;
    /// <summary>
    /// Keyed by the row object, so a reused row overwrites its old number and the values describe
    /// the present state.
    /// </summary>
    private readonly Dictionary<SceneObject, int> shown = [];

    public ScrollTests()
    {
        var panel = AddPanel(Screen1.Transform, 1);
        panel.Clipping = Clipping.Hard;
        panel.ClipSize = new Vector2(400, 1000);
        view = panel.AddComponent<ScrollView>();
        // The clip region reaches from 500 to -500, so a row of 100 centred at 450 touches its
        // upper edge.
        wrap = Node("rows", panel.Transform, new(0, 450)).AddComponent<WrapGrid>();
        wrap.ItemSize = 100;
        // Indexes run downwards from 0 to -9999. Placed turns the sign around, so the tests see
        // rows 0 to 9999.
        wrap.MinIndex = -9999;
        wrap.MaxIndex = 0;
        wrap.Placed = (row, _, index) => shown[row] = -index;
        // The region holds ten rows and three are spare. The positions 0, -1, -2 and so on give
        // the rows an order; their spacing of 100 comes from the grid.
        for (var i = 0; i < 13; i++)
            Add<Plain>(wrap.Transform, new(0, -i), new(400, 100)).AddComponent<DragScroll>();
        panel.AddComponent<TouchArea>().FitsWidget = false;
        World.Frames(2);
    }

    private void Drag(float way)
    {
        view.StartDrag();
        for (var i = 0; i < 10; i++)
        {
            view.Drag(new Vector2(0, way / 10));
            World.Frames(1);
        }
        view.EndDrag();
    }

    [Fact]
    public void Thirteen_rows_stand_for_ten_thousand()
    {
        Assert.Equal(Enumerable.Range(0, 13), shown.Values.Order());
        // 50,000 units are 500 rows of 100. Each of the ten steps skips 50 rows, far more than the
        // 13 that exist, so the rows have to jump and not just move up by one.
        Drag(50_000);
        Assert.Contains(500, shown.Values);
        // Highest less lowest plus one equals 13, so the numbers form one block without gaps.
        Assert.Equal(13, shown.Values.Max() - shown.Values.Min() + 1);
        view.SetShare(0, 1);
        World.Frames(2);
        Assert.Contains(9999, shown.Values);
        Assert.False(view.RestrictWithinBounds(instant: true));
    }

    [Fact]
    public void Content_pulled_beyond_its_end_springs_back()
    {
        // Without momentum the view does not coast on, and the last position below is exactly the
        // dragged way.
        view.HasMomentum = false;
        Drag(-400);
        // The content may follow less than the full 400, because a pull beyond the end can meet
        // resistance.
        Assert.InRange(view.Transform.LocalPosition.Y, -400, -50);
        World.Frames(120);
        Assert.Equal(0, view.Transform.LocalPosition.Y, 0.5f);
        Drag(300);
        World.Frames(60);
        Assert.Equal(300, view.Transform.LocalPosition.Y, 0.5f);
    }

    [Fact]
    public void Scrolling_allocates_nothing()
    {
        view.StartDrag();
        // The first 200 steps warm up, so buffers that grow and work done on first use are not
        // counted.
        for (var i = 0; i < 200; i++)
            Step();
        var before = GC.GetAllocatedBytesForCurrentThread();
        // 200 steps of 37 make 7,400 units, so about 74 rows are recycled while the allocations
        // are measured.
        for (var i = 0; i < 200; i++)
            Step();
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 64);

        void Step()
        {
            view.Drag(new Vector2(0, 37));
            GameLoop.Frame(1 / 60f);
        }
    }

    [Fact]
    public void A_grid_fills_its_lines_from_the_pivot()
    {
        var grid = Node("grid", Screen1.Transform).AddComponent<Grid>();
        grid.Cell = new Vector2(100, 50);
        grid.MostPerLine = 2;
        var cells = Enumerable.Range(0, 3).Select(_ => Add<Plain>(grid.Transform, default, new(10)).Transform).ToArray();
        grid.Reposition();
        // With the default pivot the grid grows right and down from its own position, and the
        // third cell begins a new line.
        Assert.Equal([new(50, -25, 0), new(150, -25, 0), new(50, -75, 0)], cells.Select(cell => cell.LocalPosition));
        grid.Pivot = new Vector2(0.5f);
        grid.Reposition();
        // Two columns of 100 and two lines of 50 make 200 by 100. Centring shifts the cells by
        // (-100, 50), which takes the first one from (50, -25) to (-50, 25).
        Assert.Equal(new Vector3(-50, 25, 0), cells[0].LocalPosition);
    }

    [Fact]
    public void A_tween_reports_once_at_each_end()
    {
        var (ends, tween) = (0, Node("moved", Screen1.Transform).AddComponent<TweenPosition>());
        tween.To = new Vector3(100, 0, 0);
        tween.Duration = 0.1f;
        tween.OnFinished.Add(() => ends++);
        tween.PlayForward();
        World.Frames(30);
        Assert.Equal((1, 100f), (ends, tween.Transform.LocalPosition.X));
        tween.PlayReverse();
        World.Frames(30);
        Assert.Equal((2, 0f), (ends, tween.Transform.LocalPosition.X));
        tween.Wrap = WrapMode.PingPong;
        tween.PlayForward();
        World.Frames(30);
        // A tween that swings back and forth has no end to report, so the count stays at 2.
        Assert.Equal(2, ends);
    }

    [Fact]
    public void A_flick_past_the_last_page_stays_there()
    {
        view.Movement = ScrollMovement.Horizontal;
        view.RestrictWithinPanel = false;
        var pages = Node("pages", view.Transform).AddComponent<CenterOnChild>();
        var all = Enumerable.Range(0, 3).Select(i => Add<Plain>(pages.Transform, new(i * 300, 0), new(300)).SceneObject).ToArray();
        var ends = 0;
        pages.Finished += () => ends++;
        pages.CenterOn(all[2].Transform, instant: true);
        // An instant centring reports its end within the call, before any frame.
        Assert.Equal(1, ends);
        Flick(-30);
        Assert.Same(all[2], pages.Centered);
        // Four steps of 30 make 120, less than half the page distance of 300. The previous page is
        // still chosen, so direction counts and not just the nearest page.
        Flick(30);
        Assert.Same(all[1], pages.Centered);

        void Flick(float way)
        {
            // Lets the movement of the flick before come to rest.
            World.Frames(120);
            view.StartDrag();
            for (var i = 0; i < 4; i++)
            {
                view.Drag(new Vector2(way, 0));
                World.Frames(1);
            }
            view.EndDrag();
        }
    }

    [Theory]
    [InlineData(0)]
    [InlineData(400)]
    public void A_list_keeps_its_place_when_the_window_changes(float scrolled)
    {
        var list = TemplateBuilder.Build("scroll list  left=0 top=100 bottom=0 width=440 vertical\n  grid rows  cell=440x400 per=1\n"
            + string.Concat(Enumerable.Range(0, 9).Select(static i => $"    plain row{i}  size=440x400\n")), "list.ui")
            .Create(Screen1.Transform).GetComponent<ScrollView>()!;
        World.Frames(2);
        list.MoveRelative(new Vector3(0, scrolled, 0));
        wrap.Transform.Parent!.GetComponent<Panel>()!.Edges = new Edges(500, 0, null, 1000);
        World.Frames(2);
        foreach (var (width, height) in InterfaceCheck.Windows)
        {
            Screen.Resize(width, height);
            World.Frames(2);
            // The middle of row 0 lies 200 below its upper edge, so adding 200 leaves the scrolled
            // way. It must hold for each window size in turn, with the same list carried through
            // all of them.
            Assert.Equal(scrolled, Top(list, list.Transform.FindDeep("row0")!) + 200, 1f);
            Assert.Equal(0, Top(view, wrap.Rows.MaxBy(static row => row.LocalPosition.Y)!) + 50, 1f);
        }

        // How far a row's middle stands above the region's upper edge.
        static float Top(ScrollView view, Transform row) => view.Transform.ToLocal(row.Position).Y - view.Panel.FinalRegion.Top;
    }

    [Fact]
    public void A_list_of_cards_stays_where_it_is_when_it_is_touched()
    {
        var list = TemplateBuilder.Build(
            "scroll list  left=0 top=100 bottom=0 width=440 vertical\n  grid rows  cell=440x200 per=1\n    plain a  size=400x160\n    plain b  size=400x160\n", "list.ui")
            .Create(Screen1.Transform).GetComponent<ScrollView>()!;
        World.Frames(2);
        // The cards are 20 smaller than their cell on each side, so the content begins a little
        // inside the region. A touch without a drag must not take that margin for something to
        // pull straight.
        var before = list.Transform.LocalPosition;
        list.Press(true);
        list.Press(false);
        World.Frames(30);
        Assert.Equal(before, list.Transform.LocalPosition);
    }
}
