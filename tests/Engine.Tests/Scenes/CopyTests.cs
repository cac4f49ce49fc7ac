/*
 * Checks that Instantiate gives a copy its own tree. The first test fills a Holder with values,
 * references and nested data, copies it from a template or from a living object, and compares what
 * was copied, redirected or left out. The second shows that copies of an inactive template stay
 * inactive. Holder.Created counts OnCreate calls across instances, so both tests set it to 0
 * first.
 */
using System.Numerics;
using Zorv.Engine.Testing;

namespace Zorv.Engine.Tests;

[Collection(World.Collection)]
public class CopyTests
{
    private sealed class Holder : Behaviour
    {
        public static int Created;

        public int Number;
        public string Text { get; set; } = "";
        public Transform? Child;
        public Holder[] Others = [];
        public List<SceneObject> Nodes = [];
        public SceneObject? Outside;
        public Part Part = new();
        public Action? Listener;
        public int Seen { get; private set; }
        [Authored] private int hidden;

        /// <summary>
        /// Seen counts the uses of this setter. The copy ends with Hidden at 9 but Seen at 0, so
        /// copying fills the field without going through the property.
        /// </summary>
        public int Hidden { get => hidden; set { hidden = value; Seen++; } }

        protected override void OnCreate() => Created++;
    }

    [Authored]
    private sealed class Part
    {
        public int Size;
        public Transform? Target;
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_copy_owns_its_tree(bool fromTemplate)
    {
        using var world = new World();
        Holder.Created = 0;
        var outside = new SceneObject("outside");
        var original = fromTemplate ? new SceneObject("row", Scenes.Templates) : new SceneObject("row");
        var child = new SceneObject("child", original.Transform) { Layer = 3, Tag = "piece" };
        child.Transform.LocalPosition = new(1, 2, 3);
        var holder = original.AddComponent<Holder>();
        holder.Number = 7;
        holder.Text = "seven";
        holder.Hidden = 9;
        holder.Child = child.Transform;
        holder.Others = [holder];
        holder.Nodes = [child, outside];
        holder.Outside = outside;
        holder.Listener = () => { };
        holder.Part.Size = 5;
        holder.Part.Target = child.Transform;
        // An object under Scenes.Templates gets no OnCreate although it is active; its copy, made
        // outside, does.
        Assert.Equal(fromTemplate ? 0 : 1, Holder.Created);

        // Given a component, this copies its whole object with the children and returns the
        // matching component of the copy.
        var copy = SceneObject.Instantiate(holder);

        Assert.Equal(fromTemplate ? 1 : 2, Holder.Created);
        Assert.Equal("row(Clone)", copy.SceneObject.Name);
        Assert.Equal((7, "seven", 9, 0), (copy.Number, copy.Text, copy.Hidden, copy.Seen));
        var twin = copy.Transform.GetChild(0);
        Assert.NotSame(child.Transform, twin);
        Assert.Equal((3, "piece", new Vector3(1, 2, 3)), (twin.SceneObject.Layer, twin.SceneObject.Tag, twin.LocalPosition));
        // References into the copied tree must lead to the twins, while outside, which is not part
        // of the tree, stays the same object. Nodes holds one of each kind.
        Assert.Same(twin, copy.Child);
        Assert.Same(copy, copy.Others[0]);
        Assert.Equal([twin.SceneObject, outside], copy.Nodes);
        Assert.Same(outside, copy.Outside);
        Assert.Null(copy.Listener);
        Assert.NotSame(holder.Part, copy.Part);
        Assert.Equal((5, twin), (copy.Part.Size, copy.Part.Target));
    }

    [Fact]
    public void An_inactive_template_gives_inactive_copies_that_wait()
    {
        using var world = new World();
        Holder.Created = 0;
        var template = new SceneObject("row", Scenes.Templates);
        template.AddComponent<Holder>();
        template.SetActive(false);
        var copy = SceneObject.Instantiate(template);
        Assert.Equal(0, Holder.Created);
        copy.SetActive(true);
        Assert.Equal(1, Holder.Created);
    }
}
