/*
 * Sets up the interface that the tests derived from it share: a world, a 1280 by 720 window, a
 * root and one panel of depth 0. The world is created by its field initializer, before the
 * constructor body makes scene objects, and the derived constructors run after both, so they can
 * already use Root and Screen1. Node is the base of AddPanel and Add, and Pixel turns places in
 * the root's frame into the window pixels that touches are reported in.
 */
using System.Numerics;
using Zorv.Engine.Testing;

namespace Zorv.Engine.Tests;

/// <summary>A root, a panel and short ways to put widgets into it.</summary>
public abstract class InterfaceTest : IDisposable
{
    protected readonly World World = new();
    protected readonly InterfaceRoot Root;
    protected readonly Panel Screen1;

    protected InterfaceTest()
    {
        Screen.Resize(1280, 720);
        Root = new SceneObject("UI Root") { Layer = 5 }.AddComponent<InterfaceRoot>();
        Screen1 = AddPanel(Root.Transform, 0);
    }

    public void Dispose()
    {
        // The default atlas is static and would otherwise reach the next test with a texture from
        // this world.
        SpriteAtlas.Default = null;
        World.Dispose();
        GC.SuppressFinalize(this);
    }

    /// <summary>
    /// The node gets layer 5 like the root, and its position counts from the parent, not from the
    /// window.
    /// </summary>
    protected static SceneObject Node(string name, Transform parent, Vector2 at = default)
    {
        var node = new SceneObject(name, parent) { Layer = 5 };
        node.Transform.LocalPosition = new Vector3(at, 0);
        return node;
    }

    protected static Panel AddPanel(Transform parent, int depth)
    {
        var panel = Node("panel", parent).AddComponent<Panel>();
        panel.Depth = depth;
        return panel;
    }

    protected static T Add<T>(Transform parent, Vector2 at, Vector2 size, int depth = 0) where T : Widget, new()
    {
        var widget = Node(typeof(T).Name, parent, at).AddComponent<T>();
        widget.SetSize(size);
        widget.Depth = depth;
        return widget;
    }

    /// <summary>The pixel at which a place of the root's frame is seen.</summary>
    protected Vector2 Pixel(float x, float y) => InterfaceRoot.WorldToScreen(Root.Transform.ToWorld(new Vector3(x, y, 0)));

    /// <summary>
    /// Also installs the atlas as the default, so a test that calls this changes what is found
    /// globally until Dispose.
    /// </summary>
    protected static SpriteAtlas Atlas()
    {
        var page = Texture.Blank(256, 256);
        var atlas = new SpriteAtlas();
        atlas.Add(new AtlasSprite("Card", page, 0, 0, 64, 64, new Vector4(16, 16, 16, 16)));
        atlas.Add(new AtlasSprite("Icon", page, 64, 0, 32, 32, default));
        return SpriteAtlas.Default = atlas;
    }
}
