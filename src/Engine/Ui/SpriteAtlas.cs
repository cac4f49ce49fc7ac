using System.Globalization;
using System.Numerics;

namespace Zorv.Engine;

/// <summary>A named part of an atlas page, in pixels from the page's upper left corner. Borders are left, bottom, right and top.</summary>
public sealed record AtlasSprite(string Name, Texture Page, int X, int Y, int Width, int Height, Vector4 Border)
{
    /// <summary>The colour behind letters that stand on it; transparent where that isn't known.</summary>
    public Color Middle { get; init; }
}

/// <summary>Pictures of the interface that share textures, found by name.</summary>
public sealed class SpriteAtlas : Asset
{
    private static SpriteAtlas? usual;
    private readonly Dictionary<string, AtlasSprite> sprites = new(StringComparer.Ordinal);
    private Dictionary<string, AtlasSprite> spoken = [];
    private string language = "";

    /// <summary>Taken by sprites that name no atlas of their own.</summary>
    public static SpriteAtlas? Default
    {
        get => usual;
        set
        {
            usual = value;
            foreach (var sprite in Scenes.FindAll<Sprite>(includeInactive: true))
                sprite.MarkChanged();
        }
    }

    public IEnumerable<AtlasSprite> Sprites => sprites.Values;

    /// <summary>A sprite with words on it may have others for further languages, of the same name and an ending such as "_Jp".</summary>
    public string Language
    {
        get => language;
        set
        {
            if (language == value)
                return;
            language = value;
            spoken = sprites.Values.Where(sprite => sprite.Name.EndsWith("_" + value, StringComparison.Ordinal))
                .ToDictionary(sprite => sprite.Name[..^(value.Length + 1)], StringComparer.Ordinal);
            foreach (var sprite in Scenes.FindAll<Sprite>(includeInactive: true))
                sprite.MarkChanged();
        }
    }

    public AtlasSprite? Find(string name) => spoken.GetValueOrDefault(name) ?? sprites.GetValueOrDefault(name);

    public void Add(AtlasSprite sprite) => sprites[sprite.Name] = sprite;

    /// <summary>
    /// One line a sprite: name, page, x, y, width, height, left, bottom, right, top, and perhaps its middle's colour as RRGGBBAA, separated
    /// by tabs.
    /// </summary>
    public static List<(int Page, AtlasSprite Sprite)> ReadLines(string text)
    {
        var sprites = new List<(int, AtlasSprite)>();
        foreach (var line in text.AsSpan().EnumerateLines())
        {
            if (line.IsEmpty)
                continue;
            var parts = line.ToString().Split('\t');
            var n = parts.Skip(1).Take(9).Select(static part => int.Parse(part, CultureInfo.InvariantCulture)).ToArray();
            if (n.Length != 9)
                throw new FormatException($"'{line}' is no line of an atlas.");
            sprites.Add((n[0], new AtlasSprite(parts[0], null!, n[1], n[2], n[3], n[4], new Vector4(n[5], n[6], n[7], n[8]))
            {
                Middle = parts.Length > 10 && Color.TryParse(parts[10], out var middle) ? middle : Color.Clear
            }));
        }
        return sprites;
    }

    /// <summary>Sprites of a page that couldn't be loaded are missing.</summary>
    public static SpriteAtlas Make(List<(int Page, AtlasSprite Sprite)> sprites, IReadOnlyList<Texture?> pages)
    {
        var atlas = new SpriteAtlas();
        foreach (var (page, sprite) in sprites)
        {
            if (page < 0 || page >= pages.Count)
                throw new FormatException($"'{sprite.Name}' lies on page {page} of {pages.Count}.");
            if (pages[page] is Texture texture)
                atlas.Add(sprite with { Page = texture });
        }
        return atlas;
    }
}
