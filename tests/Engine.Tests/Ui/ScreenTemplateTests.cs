/*
 * Checks that screens written as template text end up with the right layout, bindings, styles and
 * animations. Text is built into a template, copied under the root and given a frame for its
 * layout before positions are read. The 1280 by 720 window measures 2960 by 1665 units here, with
 * the origin in the middle, so the left edge lies at -1480 and the top at 832.5.
 */
using System.Numerics;
using Zorv.Engine.Testing;

namespace Zorv.Engine.Tests;

[Collection(World.Collection)]
public sealed class ScreenTemplateTests : InterfaceTest
{
    /// <summary>
    /// Has to be loaded before the build, since the labels refer to the style tab. The /50 halves
    /// the opacity of ink.
    /// </summary>
    private const string Look = """
        color ink 26304A
        text body size=40 color=ink
        text tab  size=42 bold color=ink/50
        space gap=10 touch=110
        """;

    public sealed class Shop : Behaviour
    {
        [Bind] public Label[] nameLabels = [];
        [Bind] public ScrollView scroll = null!;
        /// <summary>
        /// Filled by the clips block of the same name, without a Bind attribute.
        /// </summary>
        public ClipPlayer? ChangeUIAni;
        public int Ticks;

        public void Tick() => Ticks++;
    }

    [Fact]
    public void A_part_that_is_told_one_side_keeps_its_others()
    {
        var template = TemplateBuilder.Build("panel shop\n  use Girl  left=560", "shop", static _ => """
            part left=0
              box girl  left=$left bottom=0 width=10 height=10
            """);
        var girl = template.Create(Root.Transform).Transform.Find("girl")!;
        World.Frames(1);
        // The box is 10 wide and begins 560 from the left, so its middle is at -1480 + 560 + 5 =
        // -915. Its bottom=0 must survive although the user of the part gave left alone.
        Assert.Equal(-1480 + 565, girl.LocalPosition.X, 0.6f);
        // The window is higher than the 1440 that templates are written for.
        Assert.Equal(-1665 / 2f + 5, girl.LocalPosition.Y, 0.6f);
    }

    [Fact]
    public void A_screen_is_laid_out_bound_and_animated_as_its_text_says()
    {
        ContentTypes.Add(typeof(Shop).Assembly);
        Styles.Load(Look);
        var template = TemplateBuilder.Build("""
            panel shop:Shop  depth=0
              scroll scroll  left=0 top=150 bottom=0 width=440 vertical
                grid cells  cell=400x150 per=1
                  plain a
                  plain b
              box row  top=0 left=500 right=0 height=100 row gap=20
                label nameLabels[0]  style=tab width=200 text=One
                label nameLabels[1]  width=300 text=Two
              picture art  at=0,0 size=300x300
            clips ChangeUIAni
              Open 0.3 = slide(row,-440,0) + fade(art) + call(0.1,Tick)
            """, "shop");
        Assert.Empty(template.Faults);
        var shop = template.Create(Root.Transform).GetComponent<Shop>()!;
        World.Frames(1);

        Assert.Equal(["One", "Two"], shop.nameLabels.Select(label => label.Text));
        Assert.Equal((true, 0.5f), (shop.nameLabels[0].IsBold, MathF.Round(shop.nameLabels[0].Color.A, 1)));
        // The second label begins after the first one's 200 plus the gap of 20. Middles lie at 100
        // and 370 from the row's start, and 370 - 150 - 100 + 100 gives 220.
        Assert.Equal(220, shop.nameLabels[1].Transform.LocalPosition.X - 150 - shop.nameLabels[0].Transform.LocalPosition.X + 100, 0.5f);
        // The height is the window's 1665 less the 150 kept free at the top.
        Assert.Equal(new Vector2(440, 1515), shop.scroll.Panel.ClipSize, (a, b) => Vector2.Distance(a, b) < 0.6f);
        var first = shop.Transform.FindDeep("a")!;
        Assert.Equal(-1480 + 200, Root.Transform.ToLocal(first.Position).X, 0.6f);
        // Half a cell of 400 by 150 is added to the scroll's corner, which puts the middle of the
        // first cell at -1280 and 607.5.
        Assert.Equal(1665 / 2f - 150 - 75, Root.Transform.ToLocal(first.Position).Y, 0.6f);

        var row = shop.Transform.Find("row")!;
        var place = row.LocalPosition.X;
        Assert.True(shop.ChangeUIAni!.Play("Open"));
        World.Frames(1);
        // Open starts the row 440 to the left of its place and brings it home in 0.3 seconds, so
        // after one frame most of the way is still ahead.
        Assert.InRange(row.LocalPosition.X, place - 440, place - 300);
        World.Frames(30);
        Assert.Equal(place, row.LocalPosition.X, 0.1f);
        // The clip calls Tick 0.1 seconds in, and must do so once however many frames follow.
        Assert.Equal(1, shop.Ticks);
    }
}
