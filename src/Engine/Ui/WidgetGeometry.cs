using System.Numerics;

namespace Zorv.Engine;

/// <summary>The quads of one widget in its own frame. Neighbours with one texture form a run.</summary>
public sealed class WidgetGeometry
{
    private readonly List<(Texture Texture, int Quads)> runs = [];

    public QuadVertex[] Vertices = [];

    public int QuadCount { get; private set; }

    /// <summary>Of all corners.</summary>
    internal Box2 Box
    {
        get
        {
            if (!isBoxKnown)
            {
                isBoxKnown = true;
                box = Box2.Nothing;
                foreach (ref readonly var corner in Vertices.AsSpan(0, QuadCount * 4))
                    box = box.With(new Vector2(corner.Position.X, corner.Position.Y));
            }
            return box;
        }
    }

    private Box2 box;
    private bool isBoxKnown;

    public IReadOnlyList<(Texture Texture, int Quads)> Runs => runs;

    internal int RunCount => runs.Count;

    internal (Texture Texture, int Quads) Run(int index) => runs[index];

    public void Clear()
    {
        QuadCount = 0;
        isBoxKnown = false;
        runs.Clear();
    }

    /// <summary>Four corners to be set: lower left, upper left, upper right, lower right.</summary>
    public Span<QuadVertex> Add(Texture texture)
    {
        var first = QuadCount++ * 4;
        if (Vertices.Length < first + 4)
            Array.Resize(ref Vertices, Math.Max(4, first * 2 + 4));
        if (runs.Count > 0 && ReferenceEquals(runs[^1].Texture, texture))
            runs[^1] = (texture, runs[^1].Quads + 1);
        else
            runs.Add((texture, 1));
        return Vertices.AsSpan(first, 4);
    }

    /// <summary>`uv` holds the left, bottom, right and top edge within the texture, whose v counts from above.</summary>
    public void Add(Texture texture, Box2 box, Vector4 uv, uint color)
    {
        var corners = Add(texture);
        corners[0] = Corner(box.Left, box.Bottom, uv.X, uv.Y, color);
        corners[1] = Corner(box.Left, box.Top, uv.X, uv.W, color);
        corners[2] = Corner(box.Right, box.Top, uv.Z, uv.W, color);
        corners[3] = Corner(box.Right, box.Bottom, uv.Z, uv.Y, color);
    }

    public static QuadVertex Corner(float x, float y, float u, float v, uint color) =>
        new() { Position = new Vector3(x, y, 0), Uv = new Vector2(u, v), Color = color };
}
