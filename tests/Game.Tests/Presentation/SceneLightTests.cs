/*
 * Checks settings that are laid over one another and taken away again: values on a SettingsStack,
 * fog from SceneLightingLoader, the CharacterLight direction and the layers of a scene tree. The
 * constructor registers the lighting callbacks before a test loads a scene. Dispose takes them
 * off, ends the world and resets Lighting, which is static and would otherwise reach the next
 * test.
 */
using System.Numerics;
using Zorv.Engine.Testing;

namespace Zorv.Game.Tests.Presentation;

[Collection(World.Collection)]
public sealed class SceneLightTests : IDisposable
{
    private readonly World world = new();

    public SceneLightTests() => SceneLightingLoader.RegisterCallbacksToSceneManager();

    public void Dispose()
    {
        SceneLightingLoader.UnregisterCallbacksFromSceneManager();
        world.Dispose();
        Lighting.Reset();
    }

    [Fact]
    public void The_newest_wish_is_in_force_and_the_one_below_returns()
    {
        // Collects the applied values. The initial i is stored unapplied, a and b are applied as
        // they come, the two removals of a write b once between them, and removing b brings back
        // i: abbi.
        var seen = "";
        var stack = new SettingsStack<char>(letter => seen += letter);
        Assert.True(stack.FillInitialValue('i', doLoad: false, out _));
        stack.AddToTopAndApply('a', out var a);
        stack.AddToTopAndApply('b', out var b);
        stack.RemoveAndApplyTop(ref a);
        stack.RemoveAndApplyTop(ref a);
        Assert.True(stack.IsTop(b));
        stack.RemoveAndApplyTop(ref b);
        Assert.Equal("abbi", seen);
        Assert.False(stack.FillInitialValue('x', doLoad: true, out var none) || none != null);
    }

    /// <summary>The scene's fog is read before its objects lay theirs over it; else the first of them would never leave.</summary>
    [Fact]
    public void A_place_lays_its_fog_over_the_scenes_own_and_takes_it_away_again()
    {
        SceneLightingLoader? place = null;
        Scenes.Load("Street", () => place = Fog(new Color(1, 0, 0)), SceneMode.Single);
        Assert.Equal(new Color(1, 0, 0), Lighting.FogColor);

        object? cut = null;
        // Lays clear fog above the place's red; giving up the handle lets the red return.
        SceneLightingLoader.SetFogSettingsToDefault(ref cut);
        Assert.Equal(0, Lighting.FogColor.A);
        SceneLightingLoader.ReleaseFogSettingsHandle(ref cut);
        Assert.Equal(new Color(1, 0, 0), Lighting.FogColor);

        place!.Enabled = false;
        Assert.Equal(0, Lighting.FogColor.A);

        static SceneLightingLoader Fog(Color color)
        {
            var node = new SceneObject("Light");
            // Inactive until its fields are set, so the loader wakes with the colour already in
            // place.
            node.SetActive(false);
            var loader = node.AddComponent<SceneLightingLoader>();
            loader.changeFog = true;
            loader.fogColor = color;
            node.SetActive(true);
            return loader;
        }
    }

    [Fact]
    public void Figures_are_lit_by_the_newest_character_light()
    {
        var first = new SceneObject("First").AddComponent<CharacterLight>();
        var second = new SceneObject("Second").AddComponent<CharacterLight>();
        // The two turns put the result on different axes, Y for second and X for first, so a check
        // tells which light is in force. first is turned last, yet second wins as the later made.
        second.Transform.LocalEuler = new Vector3(90, 0, 0);
        first.Transform.LocalEuler = new Vector3(0, 90, 0);
        world.Frames(1);
        Assert.Equal(1, Direction().Y, 0.001f);
        second.Enabled = false;
        Assert.Equal(-1, Direction().X, 0.001f);
        // With no light left the last direction stays.
        first.Enabled = false;
        Assert.Equal(-1, Direction().X, 0.001f);

        static Vector4 Direction() => MaterialProperties.Global.GetVector(CharacterLight.DirectionProperty);
    }

    [Fact]
    public void A_tree_moves_to_another_layer_and_back()
    {
        var root = new SceneObject("Root") { Layer = 9 };
        var fixedOne = new SceneObject("Fixed", root.Transform) { Layer = 5 };
        var below = new SceneObject("Below", fixedOne.Transform) { Layer = 9 };
        var own = new SceneObject("Own", root.Transform) { Layer = 9 };
        var ownChild = new SceneObject("Child", own.Transform) { Layer = 9 };
        var loader = root.AddComponent<LayerPresetLoader>();
        // Only layer 5 itself is spared: Below still moves although its parent does not.
        loader.ignoreLayerMask = 1 << 5;
        // Applied in order: Own goes to 11 and then to 12, the second time with Child.
        loader.customSettings = [new() { TargetObject = own, TargetLayer = 11 },
            new() { TargetObject = own, TargetLayer = 12, IncludeChildren = true }];

        loader.LoadLayers();
        // A second load must not take the changed layers for the old ones, or RestoreLayers would
        // give back 24 instead of 9.
        loader.LoadLayers();
        Assert.Equal([24, 5, 24, 12, 12], Seen());
        loader.RestoreLayers();
        Assert.Equal([9, 5, 9, 9, 9], Seen());

        int[] Seen() => [root.Layer, fixedOne.Layer, below.Layer, own.Layer, ownChild.Layer];
    }
}
