using System.IO.MemoryMappedFiles;
using StbTrueTypeSharp;

namespace Zorv.Engine;

/// <summary>A face of a font file (.ttf, .otf, or one of several in a .ttc). Measures are for a size of 1.</summary>
public sealed unsafe class FontFace : Asset
{
    private readonly StbTrueType.stbtt_fontinfo info = new();
    private readonly Dictionary<int, (FontFace? Face, int Glyph)> found = [];
    private readonly float unit;
    private FontFace? fallback;

    /// <summary>Keeps alive what the reader's pointers lead into.</summary>
    private readonly object file;

    private FontFace(object file, byte* data, long length, int index)
    {
        this.file = file;
        var offset = length < 12 ? -1 : StbTrueType.stbtt_GetFontOffsetForIndex(data, index);
        if (offset < 0 || StbTrueType.stbtt_InitFont(info, data, offset) == 0)
            throw new FormatException($"The file holds no font face {index}.");
        int ascent, descent, gap;
        StbTrueType.stbtt_GetFontVMetrics(info, &ascent, &descent, &gap);
        unit = StbTrueType.stbtt_ScaleForMappingEmToPixels(info, 1);
        Ascent = ascent * unit;
        Descent = -descent * unit;
        LineHeight = (ascent - descent + gap) * unit;
    }

    public static FontFace Load(byte[] file, int index = 0)
    {
        var pinned = GC.AllocateUninitializedArray<byte>(file.Length, pinned: true);
        file.CopyTo(pinned, 0);
        fixed (byte* data = pinned)
            return new FontFace(pinned, data, file.Length, index);
    }

    /// <summary>Reads of a large file only the parts that are drawn, when they are.</summary>
    public static FontFace Open(string path, int index = 0)
    {
        using var file = MemoryMappedFile.CreateFromFile(path, FileMode.Open, null, 0, MemoryMappedFileAccess.Read);
        var view = file.CreateViewAccessor(0, 0, MemoryMappedFileAccess.Read);
        byte* data = null;
        view.SafeMemoryMappedViewHandle.AcquirePointer(ref data);
        return new FontFace(view, data, view.Capacity, index);
    }

    /// <summary>Asked for characters that this face lacks.</summary>
    public FontFace? Fallback
    {
        get => fallback;
        set
        {
            for (var face = value; face is not null; face = face.fallback)
                if (ReferenceEquals(face, this))
                    throw new ArgumentException("A font face can't fall back to itself.");
            fallback = value;
            found.Clear();
        }
    }

    /// <summary>Above and below the base line, both positive.</summary>
    public float Ascent { get; }
    public float Descent { get; }

    /// <summary>From one base line to the next.</summary>
    public float LineHeight { get; }

    /// <summary>The face that has the character, and its glyph there; no face when none has it.</summary>
    internal (FontFace? Face, int Glyph) Find(int codePoint)
    {
        if (!found.TryGetValue(codePoint, out var place))
        {
            var glyph = StbTrueType.stbtt_FindGlyphIndex(info, codePoint);
            found[codePoint] = place = glyph != 0 ? (this, glyph) : fallback?.Find(codePoint) ?? (null, 0);
        }
        return place;
    }

    internal float AdvanceOf(int glyph)
    {
        int advance, bearing;
        StbTrueType.stbtt_GetGlyphHMetrics(info, glyph, &advance, &bearing);
        return advance * unit;
    }

    /// <summary>The glyph's box around the pen on the base line, in pixels, y downwards.</summary>
    internal (int Left, int Top, int Width, int Height) BoxOf(int glyph, int size)
    {
        int left, top, right, bottom;
        StbTrueType.stbtt_GetGlyphBitmapBox(info, glyph, unit * size, unit * size, &left, &top, &right, &bottom);
        return (left, top, right - left, bottom - top);
    }

    internal void Draw(int glyph, int size, byte[] into, int width, int height)
    {
        fixed (byte* pixels = into)
            StbTrueType.stbtt_MakeGlyphBitmap(info, pixels, width, height, width, unit * size, unit * size, glyph);
    }
}
