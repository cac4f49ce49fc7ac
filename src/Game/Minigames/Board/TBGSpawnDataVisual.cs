using System.Numerics;
using System.Text;

namespace Zorv.Minigames;

/// <summary>Where something is put down when a board is laid out, as a tool that draws boards shows it.</summary>
public sealed class TBGSpawnDataVisual : Behaviour
{
    /// <summary>A selected mark is so much larger.</summary>
    private const float Selected = 1.5f;

    [Bind] public MarkerText markerText = null!;

    public TBGHexaSpawnData Data { get; set; } = null!;

    /// <summary>Of the rules that a list offers: by id, by kind.</summary>
    public int SpawnRuleIndex => Data.SpawnRule == TBGHexaObjectSpawnRule.Nothing ? 0 : (int)Data.SpawnRule - 1;

    public string ObjectInfoInput => Data.SpawnRule switch
    {
        TBGHexaObjectSpawnRule.ObjectId => string.Join(", ", Data.UniqueIds ?? []),
        TBGHexaObjectSpawnRule.ObjectType => string.Join(", ", Data.ObjectTypes ?? []),
        _ => "",
    };

    public void SetHexaTilePosition() => Transform.LocalPosition = HexLocation.LocationToVector(Data.Location);

    public void Select() => Transform.LocalScale *= Selected;

    public void Deselect() => Transform.LocalScale /= Selected;

    /// <summary>Long texts are written smaller.</summary>
    public void SetText()
    {
        if (markerText.Text == "")
            markerText.Text = "0";
        var bytes = Encoding.Unicode.GetByteCount(markerText.Text);
        markerText.CharacterSize = bytes < 4 ? 0.5f : 2f / bytes;
    }
}

/// <summary>Letters that stand in a scene, around their own place.</summary>
public sealed class MarkerText : Behaviour
{
    /// <summary>Fine enough for a mark that is looked at from near.</summary>
    private const int Pixels = 64;

    private string text = "";
    private float characterSize = 0.5f;

    [Authored] public Color Color { get; set; } = Color.White;

    [Authored]
    public string Text
    {
        get => text;
        set
        {
            text = value;
            Write();
        }
    }

    /// <summary>Units from one line to the next.</summary>
    public float CharacterSize
    {
        get => characterSize;
        set
        {
            characterSize = value;
            Write();
        }
    }

    private void Write()
    {
        foreach (var letter in GetComponentsInChildren<SpriteRenderer>())
            Destroy(letter.SceneObject);
        if (Fonts.Find("", isBold: true) is not FontFace face)
            return;
        var unit = characterSize / Pixels;
        var pen = -unit / 2 * text.EnumerateRunes().Sum(rune => GlyphAtlas.Advance(face, rune.Value, Pixels));
        foreach (var rune in text.EnumerateRunes())
        {
            if (!GlyphAtlas.TryGet(face, rune.Value, Pixels, out var glyph))
                continue;
            var letter = new SceneObject(rune.ToString(), Transform) { Layer = SceneObject.Layer }.AddComponent<SpriteRenderer>();
            letter.Transform.LocalPosition = new Vector3(pen + glyph.Offset.X * unit, glyph.Offset.Y * unit, 0);
            letter.Texture = glyph.Page;
            letter.Region = glyph.Uv;
            letter.Size = glyph.Size * unit;
            letter.Pivot = Vector2.Zero;
            letter.Color = Color;
            pen += glyph.Advance * unit;
        }
    }
}
