using System.Numerics;
using Zorv.Engine;

namespace Zorv.Bench;

/// <summary>500 widgets as a screen has them: panels of cards, each a sliced sprite with a label on it.</summary>
internal sealed class SampleScreen
{
    public const int Widgets = 500, Cards = Widgets / 2;

    private const int PerPanel = 25, Border = 8;

    /// <summary>Ready-made, because a text of its own is the caller's memory, not the toolkit's.</summary>
    public static readonly string[] Texts = [.. Enumerable.Range(0, 40).Select(static i => $"No {i * 37}")];

    public static readonly Vector2 Size = new(100, 52);

    /// <summary>In interface units, from the middle.</summary>
    public static readonly Vector2[] Places = [.. Enumerable.Range(0, Cards)
        .Select(static i => new Vector2(i % PerPanel * 114 - 1370, i / PerPanel * 130 - 590))];

    private readonly Sprite[] sprites = new Sprite[Cards];
    private readonly Label[] labels = new Label[Cards];
    private int next;

    /// <summary>`root` has the interface's root.</summary>
    public SampleScreen(Transform root, Texture picture)
    {
        if (!Fonts.IsKnown("bench"))
            Fonts.RegisterSystem("bench", "ko");
        var atlas = new SpriteAtlas();
        atlas.Add(new AtlasSprite("Card", picture, 0, 0, picture.Width, picture.Height, new Vector4(Border)));
        Node = new SceneObject("Screen", root);
        Panel? panel = null;
        for (var i = 0; i < Cards; i++)
        {
            if (i % PerPanel == 0)
                panel = Add<Panel>(Node.Transform, default);
            var sprite = sprites[i] = Add<Sprite>(panel!.Transform, Places[i]);
            sprite.Atlas = atlas;
            sprite.SpriteName = "Card";
            sprite.SetSize(Size);
            var label = labels[i] = Add<Label>(sprite.Transform, default);
            label.FontSize = 24;
            label.Text = Texts[i % Texts.Length];
            label.SetSize(Size);
        }
    }

    public SceneObject Node { get; }

    /// <summary>Counters count on and their cards move, one widget after another.</summary>
    public void Change(int widgets, int frame)
    {
        for (var i = 0; i < widgets; i++, next = (next + 1) % Widgets)
            if (next % 2 == 0)
                sprites[next / 2].Transform.LocalPosition = new Vector3(Places[next / 2] + Shift(frame, next / 2), 0);
            else
                labels[next / 2].Text = Texts[(frame + next) % Texts.Length];
    }

    public static Vector2 Shift(int frame, int i) => new(MathF.Sin((frame + i) * 0.1f) * 3, 0);

    private static T Add<T>(Transform parent, Vector2 at) where T : Component, new()
    {
        var node = new SceneObject(typeof(T).Name, parent) { Layer = InterfaceRenderer.DefaultLayer };
        node.Transform.LocalPosition = new Vector3(at, 0);
        return node.AddComponent<T>();
    }
}
