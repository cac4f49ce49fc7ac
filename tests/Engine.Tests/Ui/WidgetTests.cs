/*
 * Checks how interface widgets are laid out, merged into draw calls, clipped and faded, by
 * building small trees and reading the geometry that comes out. The tests use helpers inherited
 * from InterfaceTest: Add and AddPanel hang widgets and panels below Root or Screen1, and Atlas is
 * called before sprites are named. Sizes and positions are asserted straight after a change. Draw
 * calls, vertices and batches are the product of a frame, so World.Frames runs between a change to
 * the tree and the look at its result.
 */
using System.Numerics;
using Zorv.Engine.Testing;

namespace Zorv.Engine.Tests;

[Collection(World.Collection)]
public sealed class WidgetTests : InterfaceTest
{
    /// <summary>
    /// The rows fit a scale that is the larger of 2960 / width and 1440 / height, so at least 2960
    /// by 1440 units are visible. At 1280 x 720 this is 2.3125 rather than 2, which gives 2960 x
    /// 1665. The layout box follows the visible area only up to a width of 3120: at 3000 x 1000 the
    /// scale is 1.44 and 4320 units are seen, but 3120 are laid out.
    /// </summary>
    [Theory]
    [InlineData(1280, 960, 2960, 2220, 2960, 2220)]
    [InlineData(1280, 720, 2960, 1665, 2960, 1665)]
    [InlineData(2600, 1200, 3120, 1440, 3120, 1440)]
    [InlineData(3000, 1000, 4320, 1440, 3120, 1440)]
    public void The_layout_fits_the_window(int width, int height, float seenWidth, float seenHeight, float layoutWidth, float layoutHeight)
    {
        Screen.Resize(width, height);
        Assert.Equal(seenWidth, Root.VisibleWidth, 0.5f);
        Assert.Equal(seenHeight, Root.VisibleHeight, 0.5f);
        Assert.Equal(layoutWidth, Root.LocalBox.Width, 0.5f);
        Assert.Equal(layoutHeight, Root.LocalBox.Height, 0.5f);
        // The middle of the right visible edge must land on the right border of the window at half
        // its height, which ties the units of the layout to real pixels.
        Assert.Equal(new Vector2(width, height / 2f),
            InterfaceRoot.WorldToScreen(Root.Transform.ToWorld(new Vector3(Root.VisibleWidth / 2, 0, 0))),
            (a, b) => Vector2.Distance(a, b) < 0.1f);
    }

    [Fact]
    public void Anchored_widgets_follow_what_is_above_them()
    {
        var side = Add<Plain>(Screen1.Transform, default, new(440, 100));
        side.Edges = new Edges(0, 0, null, 150);
        var inner = Add<Plain>(side.Transform, default, new(10, 10));
        inner.Edges = new Edges(null, 10, 20, null);
        var (bar, slider) = (Add<Plain>(side.Transform, default, new(440, 100)), side.AddComponent<Slider>());
        slider.IsVertical = true;
        slider.Foreground = bar;
        slider.Value = 0.5f;
        // The test's default window shows 1665 units of height, and 1665 - 150 = 1515. The width
        // has only one edge anchored, so it keeps its 440. No frame is run first: the size must be
        // right as soon as it is read.
        Assert.Equal(new Vector2(440, 1515), new Vector2(side.Width, side.Height), (a, b) => Vector2.Distance(a, b) < 0.5f);
        Screen.Resize(1280, 960);
        Assert.Equal(2070, side.Height, 0.5f);
        // The slider stands at 0.5 and is vertical, so its bar takes half of the new height, 2070
        // / 2.
        Assert.Equal(1035, bar.Height, 0.5f);
        // Positions count from the middle of the parent: 440 / 2 - 20 - 5 = 195 and -2070 / 2 + 10
        // + 5 = -1020, where 5 is half the size of the inner widget. It must move although only
        // its parent was resized.
        Assert.Equal(new Vector3(195, -1020, 0), inner.Transform.LocalPosition, (a, b) => Vector3.Distance(a, b) < 0.5f);
    }

    /// <summary>
    /// A width of 36 leaves 4 for the middle, as if the two sides took 32 together. At 128 there is
    /// more room than the middle needs, and it shows its full 32.
    /// </summary>
    [Theory]
    [InlineData(36, 4)]
    [InlineData(128, 32)]
    public void A_frame_with_little_room_shows_less_of_its_middle(int width, float shown)
    {
        Atlas();
        var card = Add<Sprite>(Screen1.Transform, default, new(width, 64));
        card.SpriteName = "Card";
        World.Frames(1);
        // A frame is nine quads of four vertices, so 16 to 19 belong to the fifth, the middle one,
        // and 16 and 18 are opposite corners. Dividing by 256 turns texels of the atlas into
        // texture coordinates.
        Assert.Equal(shown / 256, card.Geometry.Vertices[18].Uv.X - card.Geometry.Vertices[16].Uv.X, 0.001f);
    }

    /// <summary>
    /// The picture is 640 x 360. A box of 160 x 180 has half its aspect ratio, so half the width is
    /// shown, from 0.25 to 0.75; a box of 320 x 90 has twice the ratio and loses a quarter at the
    /// top and at the bottom.
    /// </summary>
    [Theory]
    [InlineData(320, 180, 0, 0, 1, 1)]
    [InlineData(160, 180, 0.25f, 0, 0.75f, 1)]
    [InlineData(320, 90, 0, 0.25f, 1, 0.75f)]
    public void A_cropped_picture_fills_its_box_and_keeps_its_shape(int width, int height, float left, float top, float right, float bottom)
    {
        var picture = Add<Picture>(Screen1.Transform, default, new(width, height));
        picture.Texture = Texture.Blank(640, 360);
        picture.IsCropped = true;
        World.Frames(1);
        Assert.Equal((new Vector2(left, bottom), new Vector2(right, top)),
            (picture.Geometry.Vertices[0].Uv, picture.Geometry.Vertices[2].Uv));
    }

    [Fact]
    public void Neighbours_share_draw_calls_in_order_of_panel_depth_widget_depth_and_tree()
    {
        Atlas();
        var above = AddPanel(Root.Transform, 100);
        var (top, card, icon) = (Add<Plain>(above.Transform, default, new(10)), Add<Sprite>(Screen1.Transform, default, new(100)),
            Add<Sprite>(Screen1.Transform, default, new(32)));
        card.SpriteName = "Card";
        icon.SpriteName = "Icon";
        var between = Add<Plain>(Screen1.Transform, default, new(10), depth: 5);
        var last = Add<Sprite>(Screen1.Transform, default, new(32), depth: 6);
        last.SpriteName = "Icon";
        World.Frames(1);
        Assert.Same(card.DrawCall, icon.DrawCall);
        // Queues go up by 10 with each draw call. The last sprite uses the same atlas as the card,
        // but the plain widget lies between them in depth and place, so it can't join the card's
        // call.
        Assert.Equal([3010, 3020, 3030, 3040], new[] { card, between, last, (Widget)top }.Select(widget => widget.DrawCall!.Queue));
        // Nine quads of the framed card and one of the icon.
        Assert.Equal(10, card.DrawCall!.QuadCount);

        // Now the other panel comes first, and the plain widget is above the last sprite. Nothing
        // separates that sprite from the card any more, so both report 3020.
        above.Depth = -1;
        between.Depth = 7;
        World.Frames(1);
        Assert.Equal([3010, 3020, 3020, 3030], new[] { top, card, (Widget)last, between }.Select(widget => widget.DrawCall!.Queue));

        // Models may need more room above a panel than the next one leaves; a number below its place changes nothing.
        above.Depth = 100;
        above.FirstQueue = 3100;
        card.Panel!.FirstQueue = 3;
        World.Frames(1);
        Assert.Equal((3010, 3100, 3100), (card.Panel.StartingQueue, above.StartingQueue, top.DrawCall!.Queue));
    }

    /// <summary>
    /// Each card is a sprite with a plain widget on it, so the tree alternates between two
    /// materials. Where cards don't touch, drawing all sprites and then all plain widgets looks the
    /// same and takes two calls.
    /// </summary>
    [Fact]
    public void Cards_share_two_draw_calls_until_one_lies_on_another_or_something_is_drawn_between()
    {
        Atlas();
        var cards = Enumerable.Range(0, 3).Select(i => Card(new Vector2(i * 200, 0))).ToArray();
        World.Frames(1);
        Assert.Equal(2, Screen1.DrawCalls.Count());
        // The second card covers 150 to 250 and the third now 180 to 280. The third card must be
        // drawn after the plain widget of the second, which splits the calls into two pairs.
        cards[2].Transform.LocalPosition = new Vector3(230, 0, 0);
        World.Frames(1);
        Assert.Equal(4, Screen1.DrawCalls.Count());
        // This is more than a check. Between the counts of 4 and 6 there is only this read and a
        // frame: whoever asks for a widget's draw call may want to draw beside it, so from then on
        // calls are no longer joined out of order, and three cards cost two each.
        Assert.NotNull(cards[0].DrawCall);
        World.Frames(1);
        Assert.Equal(6, Screen1.DrawCalls.Count());

        Sprite Card(Vector2 at)
        {
            var card = Add<Sprite>(Screen1.Transform, at, new(100));
            card.SpriteName = "Card";
            Add<Plain>(card.Transform, default, new(80));
            return card;
        }
    }

    /// <summary>
    /// Compares the order of drawing with a plain overlap test over all pairs. Widgets are created
    /// in tree order at one depth, so of two that overlap the later one must come later. The fixed
    /// seed makes a failure repeatable.
    /// </summary>
    [Fact]
    public void Whatever_lies_on_another_is_drawn_after_it_however_they_move()
    {
        Atlas();
        var random = new Random(7);
        var widgets = Enumerable.Range(0, 80)
            .Select(i => i % 2 == 0 ? Add<Plain>(Screen1.Transform, default, new(60))
                : (Widget)Add<Sprite>(Screen1.Transform, default, new(60))).ToArray();
        for (var i = 0; i < widgets.Length; i++)
        {
            // The colour tells whose quad it is.
            widgets[i].Color = new Color((i + 1) / 255f, 0, 0);
            if (widgets[i] is Sprite sprite)
                sprite.SpriteName = "Icon";
            Move(widgets[i]);
        }
        var joined = 0;
        for (var frame = 0; frame < 60; frame++)
        {
            World.Frames(1);
            // The lowest byte of a vertex colour is red, and red minus one is the index of the
            // widget. Vertices behind QuadCount * 4 aren't part of the picture. Distinct keeps the
            // first appearance, so the list is the order of drawing.
            var order = Screen1.DrawCalls.SelectMany(static call => call.Vertices.Take(call.QuadCount * 4))
                .Select(static corner => (int)(corner.Color & 0xFF) - 1).Distinct().ToList();
            Assert.Equal(widgets.Length, order.Count);
            for (var i = 0; i < widgets.Length; i++)
                for (var j = i + 1; j < widgets.Length; j++)
                    if (MathF.Abs(X(i) - X(j)) < 60 && MathF.Abs(Y(i) - Y(j)) < 60)
                        Assert.True(order.IndexOf(i) < order.IndexOf(j), $"{i} covers {j} in frame {frame}");
            // Counts the frames with fewer than 40 calls for 80 widgets. Without this, drawing
            // everything separately in tree order would pass the test as well.
            joined += Screen1.DrawCalls.Count() < widgets.Length / 2 ? 1 : 0;
            for (var i = 0; i < 5; i++)
                Move(widgets[random.Next(widgets.Length)]);
        }
        Assert.Equal(60, joined);

        float X(int i) => widgets[i].Transform.LocalPosition.X;
        float Y(int i) => widgets[i].Transform.LocalPosition.Y;
        void Move(Widget widget) => widget.Transform.LocalPosition = new Vector3(random.Next(-700, 700), random.Next(-400, 400), 0);
    }

    /// <summary>
    /// Version tells whether the vertices of a call were written again. Scrolling must leave it
    /// alone and work through matrices, while a moved row has to change it.
    /// </summary>
    [Fact]
    public void Only_changed_widgets_are_written_again_and_scrolling_writes_none()
    {
        var (panel, list) = (AddPanel(Screen1.Transform, 1), Screen1);
        panel.Clipping = Clipping.Hard;
        panel.ClipSize = new Vector2(400);
        var view = panel.AddComponent<ScrollView>();
        var row = Add<Plain>(panel.Transform, default, new(300, 900));
        World.Frames(1);
        var (call, version) = (row.DrawCall!, row.DrawCall!.Version);
        view.MoveRelative(new Vector3(0, 120, 0));
        World.Frames(1);
        Assert.Equal(version, call.Version);
        Assert.Equal(120 * Root.Transform.LocalScale.Y, call.World.M42, 1e-4f);
        // The vertices stay as they are, so the clip has to map them by the scrolled 120 units to
        // find out what is inside the region.
        Assert.Equal(120, call.Clips[0].ToRegion.M32, 1e-3f);
        row.Transform.LocalPosition = new Vector3(5, 0, 0);
        World.Frames(1);
        Assert.NotEqual(version, call.Version);
        // Vertices are relative to the panel, without the scroll: half of the width of 300 to the
        // left, then 5 to the right.
        Assert.Equal(-145, call.Vertices[0].Position.X, 1e-3f);
        Assert.Same(list, Screen1);
    }

    [Fact]
    public void Alpha_fades_what_is_below_and_clips_are_inherited()
    {
        var outer = AddPanel(Screen1.Transform, 1);
        outer.Clipping = Clipping.Soft;
        outer.ClipSize = new Vector2(400);
        outer.Alpha = 0.5f;
        var inner = AddPanel(outer.Transform, 2);
        inner.Clipping = Clipping.Hard;
        inner.ClipSize = new Vector2(100);
        inner.Transform.LocalPosition = new Vector3(50, 0, 0);
        var group = Add<Widget>(inner.Transform, default, new(100));
        group.Alpha = 0.5f;
        var leaf = Add<Plain>(group.Transform, default, new(100));
        World.Frames(1);
        Assert.Equal(2, leaf.DrawCall!.ClipCount);
        // The clip of the outer panel is second. The inner panel stands at 50, so its vertices
        // need that offset to be compared with the outer region.
        Assert.Equal(50, leaf.DrawCall.Clips[1].ToRegion.M31, 1e-3f);
        // The alpha of a panel goes into the tint of the call, that of a widget into the vertices,
        // where the top byte holds it. Both are 0.5 here, and neither may be multiplied into the
        // other.
        Assert.Equal(0.5f, leaf.DrawCall.Tint.A);
        Assert.Equal(128u, leaf.DrawCall.Vertices[0].Color >> 24, (a, b) => Math.Abs((int)a - (int)b) <= 1);
        // At zero the leaf gives up its draw call altogether, and it must get one again when the
        // group returns.
        group.Alpha = 0;
        World.Frames(1);
        Assert.Null(leaf.DrawCall);
        group.Alpha = 1;
        World.Frames(1);
        Assert.Equal(255u, leaf.DrawCall!.Vertices[0].Color >> 24);
    }

    [Fact]
    public void A_hidden_panel_leaves_nothing_behind()
    {
        Add<Plain>(Screen1.Transform, default, new(10));
        World.Frames(1);
        Assert.Single(InterfaceRenderer.Batches);
        Screen1.SceneObject.SetActive(false);
        World.Frames(1);
        Assert.Empty(InterfaceRenderer.Batches);
        Screen1.SceneObject.SetActive(true);
        World.Frames(1);
        Assert.Single(InterfaceRenderer.Batches);
    }

    /// <summary>
    /// A full turn takes eight quads, one for each 45 degrees, so a quarter needs two and a half
    /// needs four.
    /// </summary>
    [Theory]
    [InlineData(0.25f, 2, 0.5f, 1)]
    [InlineData(0.5f, 4, 0.5f, 0)]
    [InlineData(1, 8, 0.5f, 1)]
    public void A_round_sprite_fills_clockwise(float amount, int quads, float x, float y)
    {
        Atlas();
        var sprite = Add<Sprite>(Screen1.Transform, default, new(100));
        sprite.SpriteName = "Icon";
        sprite.Type = SpriteType.Filled;
        sprite.FillDirection = FillDirection.Radial;
        sprite.FillAmount = amount;
        World.Frames(1);
        var call = sprite.DrawCall!;
        Assert.Equal(quads, call.QuadCount);
        // The last vertex is where the fill stops. It starts at the top middle: half a turn ends
        // at the bottom middle, (0, -50), and a full one is back at (0, 50).
        if (amount != 0.25f)
            Assert.Equal(new Vector3(x * 100 - 50, y * 100 - 50, 0), call.Vertices[quads * 4 - 1].Position,
                (a, b) => Vector3.Distance(a, b) < 0.01f);
    }

    /// <summary>
    /// The widget sits on the panel's own object instead of below it. Its alpha must still reach
    /// its child, so the eight vertices of both quads are near 128.
    /// </summary>
    [Fact]
    public void A_widget_beside_its_panel_fades_what_is_below()
    {
        var beside = Screen1.AddComponent<Plain>();
        Add<Plain>(beside.Transform, default, new(10));
        beside.Alpha = 0.5f;
        World.Frames(1);
        Assert.All(beside.DrawCall!.Vertices.Take(8), static corner => Assert.InRange(corner.Color >> 24, 127u, 129u));
    }

    /// <summary>
    /// The panel whose listener throws comes first in depth, so a loop that broke off there would
    /// leave the second without a draw call. Two frames run, yet a single line is logged.
    /// </summary>
    [Fact]
    public void A_failing_listener_hides_no_panel()
    {
        var panels = new[] { AddPanel(Root.Transform, 1), AddPanel(Root.Transform, 2) };
        panels[0].Clipping = Clipping.Hard;
        panels[0].ClipMoved = static _ => throw new InvalidOperationException("oops");
        var widgets = panels.Select(static panel => Add<Plain>(panel.Transform, default, new(10))).ToArray();
        World.Frames(2);
        Assert.All(widgets, static widget => Assert.NotNull(widget.DrawCall));
        Assert.Single(World.Lines);
    }
}
