using System.Numerics;

namespace Zorv.Engine;

/// <summary>
/// A drawn character. `Offset` leads from the pen on the base line to the picture's lower left corner, y upwards; all in pixels.
/// </summary>
public readonly record struct Glyph(Texture Page, Vector4 Uv, Vector2 Offset, Vector2 Size, float Advance);

/// <summary>Characters that texts have shown, drawn at their first use. Pages fill from the top in rows.</summary>
public static class GlyphAtlas
{
    public const int PageSize = 1024;

    private static readonly Dictionary<(FontFace Face, int CodePoint, int Size), Glyph> Known = [];
    private static readonly List<Texture> Filled = [];
    private static byte[] scratch = new byte[64 * 64];
    private static int x, y, rowHeight;

    public static IReadOnlyList<Texture> Pages => Filled;

    /// <summary>False when neither the face nor those it falls back to have the character.</summary>
    public static bool TryGet(FontFace face, int codePoint, int pixelSize, out Glyph glyph)
    {
        pixelSize = Math.Clamp(pixelSize, 1, PageSize / 2);
        if (Known.TryGetValue((face, codePoint, pixelSize), out glyph))
            return glyph.Page is not null;
        glyph = face.Find(codePoint) is (FontFace owner, var number) ? Draw(owner, number, pixelSize) : default;
        Known[(face, codePoint, pixelSize)] = glyph;
        return glyph.Page is not null;
    }

    /// <summary>In pixels; 0 for a character that no face has.</summary>
    public static float Advance(FontFace face, int codePoint, float size) =>
        face.Find(codePoint) is (FontFace owner, var number) ? owner.AdvanceOf(number) * size : 0;

    private static Glyph Draw(FontFace face, int number, int size)
    {
        var (left, top, width, height) = face.BoxOf(number, size);
        var advance = face.AdvanceOf(number) * size;
        if (width <= 0 || height <= 0)
            return new Glyph(Filled.Count > 0 ? Filled[^1] : AddPage(), default, default, default, advance);
        // One clear pixel around each keeps neighbours apart when texts are scaled.
        if (x + width + 2 > PageSize)
        {
            x = 0;
            y += rowHeight;
            rowHeight = 0;
        }
        if (Filled.Count == 0 || y + height + 2 > PageSize)
            AddPage();
        if (scratch.Length < width * height)
            scratch = new byte[width * height * 2];
        Array.Clear(scratch, 0, width * height);
        face.Draw(number, size, scratch, width, height);
        var page = Filled[^1];
        page.Update(x + 1, y + 1, width, height, scratch);
        var uv = new Vector4(x + 1, y + 1, x + 1 + width, y + 1 + height) / PageSize;
        x += width + 1;
        rowHeight = Math.Max(rowHeight, height + 1);
        return new Glyph(page, uv, new Vector2(left, -top - height), new Vector2(width, height), advance);
    }

    private static Texture AddPage()
    {
        x = 0;
        y = 0;
        rowHeight = 0;
        var page = Texture.Mask(PageSize, PageSize);
        page.Name = $"Glyphs {Filled.Count}";
        Filled.Add(page);
        return page;
    }

    internal static void Reset()
    {
        Known.Clear();
        Filled.Clear();
        x = 0;
        y = 0;
        rowHeight = 0;
    }
}
