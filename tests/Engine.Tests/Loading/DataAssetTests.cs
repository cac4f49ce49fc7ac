/*
 * Checks data assets written as JSON: their plain values, the assets they name by address, and the
 * errors for faulty ones. The recipe classes are what the texts describe, and Texts serves those
 * texts from memory under short addresses. Cake and tea name each other, so loading has to cope
 * with a circle. The last test goes on to a template and a clip event that name the same assets.
 */
using System.Text;
using Zorv.Engine.Testing;

namespace Zorv.Engine.Tests;

/// <summary>
/// The common base lets one property or list hold a cake or a tea; the "kind" in the text decides
/// which is made.
/// </summary>
public abstract class TestRecipe : DataAsset;

public sealed class TestCake : TestRecipe
{
    public float Sugar { get; set; } = 1;
    public Color Icing { get; set; } = Color.White;
    public AnimationClip? Baking { get; set; }
    public TestRecipe? Then { get; set; }
    public List<TestRecipe> Sides { get; set; } = [];
    public TestLayer[] Layers { get; set; } = [];
}

public sealed class TestLayer
{
    public int Height { get; set; }
    public AnimationClip? Filling { get; set; }
}

public sealed class TestTea : TestRecipe
{
    public TestRecipe? With { get; set; }
}

public sealed class TestCook : Behaviour
{
    /// <summary>
    /// Filled from "Menu=food/cake,food/tea" in the template, with the addresses parted by commas.
    /// </summary>
    public TestRecipe[] Menu = [];
    public TestRecipe? Called;

    public void Serve(ClipEvent item) => Called = (TestRecipe?)item.Argument;
}

[Collection(World.Collection)]
public sealed class DataAssetTests : IDisposable
{
    private readonly World world = new();

    public DataAssetTests()
    {
        // Must come before any load, as the texts name classes of this assembly.
        ContentTypes.Add(typeof(TestCake).Assembly);
        var bake = new AnimationClip
        {
            Name = "Bake",
            Length = 1,
            Events = [new() { Time = 0.5f, Operation = "Serve", Argument = "@food/tea" }]
        };
        // Of the three sides, "food/gone" has no entry and "moves/bake" is a clip, not a recipe,
        // so the tea alone should remain.
        AssetLoader.Source = new Texts(
            ("food/cake", "data", """
                {"kind": "TestCake", "sugar": 2.5, "icing": "FF0000", "baking": "moves/bake",
                "then": {"kind": "TestTea", "with": "food/tea"}, "sides": ["food/tea", "food/gone", "moves/bake"],
                "layers": [{"height": 3, "filling": "moves/bake"}]}
                """),
            ("food/tea", "data", """{"kind": "TestTea", "with": "food/cake"}"""),
            ("food/unknown", "data", """{"kind": "Stream"}"""),
            ("food/misspelt", "data", """{"kind": "TestCake", "suger": 2}"""),
            ("food/wrong", "data", """{"kind": "TestCake", "baking": 5}"""),
            ("moves/bake", "clip", bake.Write()),
            ("cook", "ui", "node cook\n  + TestCook Menu=food/cake,food/tea\n  + ClipPlayer clips=moves/bake"));
    }

    public void Dispose() => world.Dispose();

    private sealed class Texts(params (string Address, string Kind, string Text)[] files) : AssetSource
    {
        /// <summary>
        /// When nothing matches, FirstOrDefault gives a tuple of nulls, not null itself; the
        /// pattern on Address turns that into the null which means not found.
        /// </summary>
        public override AssetEntry? Find(string address) =>
            files.FirstOrDefault(file => file.Address == address) is { Address: not null } file
            ? new AssetEntry(file.Address, file.Kind, file.Text) : null;

        public override IEnumerable<AssetEntry> WithLabel(string label) => [];
        /// <summary>
        /// The location holds the text itself, so reading is no more than encoding it.
        /// </summary>
        public override byte[] Read(AssetEntry entry) => Encoding.UTF8.GetBytes(entry.Location);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void It_brings_what_it_names_even_in_a_circle(bool now)
    {
        var load = now ? AssetLoader.LoadNow("food/cake") : AssetLoader.Load("food/cake");
        // Tea is waited for by itself, because in a circle the cake's being done needn't mean that
        // tea is.
        Assert.True(world.Until(() => load.IsDone && AssetLoader.Load("food/tea").IsDone));
        world.Frames(2);
        var cake = load.As<TestCake>()!;
        Assert.Equal(("cake", 2.5f, new Color(1, 0, 0), "Bake"), (cake.Name, cake.Sugar, cake.Icing, cake.Baking!.Name));
        // Then is the tea written inside the cake's own text, and its With leads to the separate
        // "food/tea".
        var tea = (TestTea)((TestTea)cake.Then!).With!;
        Assert.Equal(("tea", cake), (tea.Name, tea.With));
        // Being the same object shows that an address named in two places is loaded once.
        Assert.Same(tea, Assert.Single(cake.Sides));
        Assert.Equal((3, cake.Baking), (cake.Layers[0].Height, cake.Layers[0].Filling));
    }

    [Theory]
    [InlineData("food/unknown", "\"Stream\" is no kind of DataAsset")]
    [InlineData("food/misspelt", "suger")]
    [InlineData("food/wrong", "baking needs the address of a AnimationClip")]
    public void A_fault_in_it_is_told(string address, string why)
    {
        // A fault doesn't throw here; it ends the load as Failed and is kept in Error.
        var load = AssetLoader.LoadNow(address);
        Assert.Equal(LoadStatus.Failed, load.Status);
        Assert.Contains(why, load.Error!.Message);
    }

    [Fact]
    public void Templates_and_events_of_clips_name_it()
    {
        var cook = SceneObject.Instantiate(AssetLoader.LoadNow("cook").As<TestCook>()!);
        Assert.Equal(["cake", "tea"], cook.Menu.Select(recipe => recipe.Name));
        // Instantiating copies the component but not the assets it points to.
        Assert.Same(AssetLoader.LoadNow("food/cake").Result, cook.Menu[0]);
        // Play takes the clip's Name, "Bake", not its address "moves/bake". The event comes at 0.5
        // of a second, hence the wait over frames.
        cook.GetComponent<ClipPlayer>()!.Play("Bake");
        Assert.True(world.Until(() => cook.Called is not null));
        Assert.Same(cook.Menu[1], cook.Called);
    }
}
