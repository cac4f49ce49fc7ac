/*
 * Checks that template text is turned into a tree of scene objects, that copies of the tree get
 * their own bound components, and that bad text is reported. Build feeds text to TemplateBuilder
 * with a small lookup for named parts, and Create then makes a live copy of the resulting
 * template. TestRow and TestCaption are the components that the texts name, and their fields show
 * what was bound or set. Errors that stop the build arrive as a TemplateException, while milder
 * ones are collected in Faults and leave a usable tree.
 */
using System.Numerics;
using Zorv.Engine.Testing;

namespace Zorv.Engine.Tests;

public sealed class TestCaption : Behaviour
{
    public string Text = "";
    public Color Tint { get; set; }
}

public sealed class TestRow : Behaviour
{
    /// <summary>
    /// Filled from the node called title, or from one that says as=title. As this binding is not
    /// optional, a tree without such a node gets a fault.
    /// </summary>
    [Bind] private TestCaption title = null!;
    [Bind] public TestCaption[] Prices { get; private set; } = [];
    /// <summary>
    /// Optional, so the first test can leave it null and still expect an empty fault list.
    /// </summary>
    [Bind(Optional = true)] public SceneObject? Mark;

    /// <summary>
    /// Static, so it counts across tests and has to be set to 0 before a test relies on it.
    /// </summary>
    public static int Created;
    public int Size = 3;
    public Vector2[] Corners = [];
    public Transform? Target;
    public WrapMode Wrap;

    public TestCaption Title => title;

    protected override void OnCreate() => Created++;
}

/// <summary>
/// Classes of one xunit collection do not run at the same time, which keeps static state such as
/// TestRow.Created from being changed by another class of this collection.
/// </summary>
[Collection(World.Collection)]
public sealed class TemplateTests : IDisposable
{
    /// <summary>
    /// The prices are written in reverse, so a binding that went by the order of the text instead
    /// of the index would be noticed. The caption falls back to none when the user of the part
    /// gives no other.
    /// </summary>
    private const string Row = """
        part Row  caption=none
          node row
            + TestRow
            node title
              + TestCaption  Text=$caption Tint=FF0000
            node Prices[1]
              + TestCaption  Text="second price"
            node Prices[0]
              + TestCaption  Text="\"first\""
        """;

    private readonly World world = new();

    public TemplateTests() => ContentTypes.Add(typeof(TestRow).Assembly);

    public void Dispose() => world.Dispose();

    /// <summary>
    /// A null from the lookup means that the part does not exist. Loop names itself on its second
    /// line, which gives the error for endless nesting something to find.
    /// </summary>
    private static Template Build(string text) =>
        TemplateBuilder.Build(text, "test.ui", name => name == "Row" ? Row : name == "Loop" ? "node a\n  use Loop" : null);

    [Fact]
    public void Text_becomes_a_tree_whose_copies_are_bound()
    {
        TestRow.Created = 0;
        var template = Build("""
            # a comment
            node list  at=1,2 layer=3 tag=piece
              + TestRow  Size=7 Corners=1,2;3,4 Target=row Wrap=PingPong
              use Row  caption="two words"
              node other  as=title hidden
                + TestCaption  Text=own
              node Prices[]
                + TestCaption
            """);
        Assert.Empty(template.Faults);
        world.Frames(1);
        // Building and running a frame creates no TestRow: the template is a pattern whose
        // components stay asleep.
        Assert.Equal(0, TestRow.Created);

        var copy = template.Create().GetComponent<TestRow>()!;
        // Two, because the copy holds the TestRow on list and the one that the part Row brings
        // along.
        Assert.Equal(2, TestRow.Created);
        Assert.Equal(("list", 3, "piece", new Vector3(1, 2, 0)),
            (copy.Name, copy.SceneObject.Layer, copy.SceneObject.Tag, copy.Transform.LocalPosition));
        Assert.Equal((7, WrapMode.PingPong, "row"), (copy.Size, copy.Wrap, copy.Target!.Name));
        Assert.Equal([new(1, 2), new(3, 4)], copy.Corners);
        // The row's own title belongs to the row.
        Assert.Equal("own", copy.Title.Text);
        Assert.False(copy.Title.SceneObject.ActiveSelf);
        // The part's two Prices nodes also lie below list, but they go to the nearer TestRow, so
        // one is left here.
        Assert.Single(copy.Prices);

        var row = copy.Target.GetComponent<TestRow>()!;
        // Target was written as a name and must lead to the row inside this copy, not to the one
        // in the template.
        Assert.True(row.Transform.Parent == copy.Transform && row.Mark == null);
        Assert.Equal(("two words", new Color(1, 0, 0)), (row.Title.Text, row.Title.Tint));
        Assert.Equal(["\"first\"", "second price"], row.Prices.Select(price => price.Text));
    }

    [Fact]
    public void A_copied_timeline_moves_the_copy()
    {
        var template = Build("""
            node scene
              node light
              timeline  duration=2 PlayOnCreate
                track lights  bind=light
                  clip ActivationTimelineClip  Start=0.5 Duration=1
                track off  Muted
                  clip ActivationTimelineClip  Duration=1
            """);
        Assert.Empty(template.Faults);
        var scene = template.Create();
        var light = scene.Transform.Find("light")!.SceneObject;
        world.Frames(1, 0.1f);
        // The clip covers 0.5 to 1.5 seconds. One frame of 0.1 lies before it, seven reach about
        // 0.7 and seventeen about 1.7, so the light is off, on and off again.
        Assert.False(light.ActiveSelf);
        world.Frames(6, 0.1f);
        Assert.True(light.ActiveSelf && template.Root.Transform.Find("light")!.SceneObject.ActiveSelf);
        world.Frames(10, 0.1f);
        Assert.False(light.ActiveSelf);
    }

    [Theory]
    [InlineData("", "test.ui: the file is empty")]
    [InlineData("node a\n  thing b", "test.ui:2: there is no kind 'thing'")]
    [InlineData("node a\n  + Nothing", "test.ui:2: there is no component class 'Nothing'")]
    [InlineData("node a\n    node b\n  node c", "test.ui:3: the line is indented by 2 spaces")]
    [InlineData("node a text=\"open", "test.ui:1: a quote is never closed")]
    [InlineData("node a hidden hidden", "test.ui:1: 'hidden' is set twice")]
    [InlineData("node a\n  use Gone", "test.ui:2: there is no part 'Gone'")]
    [InlineData("node a\n  use Loop", "Loop:2: the part 'Loop' uses itself")]
    [InlineData("node a\n  + TestRow Size=big", "test.ui:2: \"big\" is no Int32")]
    [InlineData("node a\n  + TestRow Wrap=Around", "test.ui:2: \"Around\" is none of Once, Loop")]
    public void Broken_texts_name_their_line(string text, string problem) =>
        Assert.Contains(problem, Assert.Throws<TemplateException>(() => Build(text)).Message);

    [Fact]
    public void What_only_looks_wrong_is_reported_and_the_tree_works()
    {
        var template = Build("node a colour=red\n  + TestRow Sise=3");
        Assert.Equal(4, template.Faults.Count);
        Assert.Contains("test.ui:1: 'node' has no setting 'colour'.", template.Faults);
        Assert.Contains("test.ui:2: 'TestRow' has no setting 'Sise'.", template.Faults);
        Assert.Contains(template.Faults, fault => fault.StartsWith("test.ui:1: TestRow.title stays empty", StringComparison.Ordinal));
        Assert.True(template.Create().Alive());
    }
}
