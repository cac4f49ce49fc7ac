using System.Collections;

namespace Zorv.LipSync;

/// <summary>What a mouth can look like. `X` rests, `A` is closed; `G` and `H` are finer forms that not every face has.</summary>
public enum MouthShape
{
    Invalid = 0,
    A = 1,
    B = 2,
    C = 3,
    D = 4,
    E = 5,
    F = 6,
    G = 7,
    H = 8,
    X = 9,
}

public static class MouthShapeExtensions
{
    public const MouthShape LastBasicShape = MouthShape.F;

    public static readonly ShapeSet allShapes =
        new(MouthShape.A, MouthShape.B, MouthShape.C, MouthShape.D, MouthShape.E, MouthShape.F, MouthShape.G, MouthShape.H, MouthShape.X);

    public static readonly ShapeSet basicShapes = new(MouthShape.A, MouthShape.B, MouthShape.C, MouthShape.D, MouthShape.E, MouthShape.F);

    public static readonly ShapeSet openShapes =
        new(MouthShape.B, MouthShape.C, MouthShape.D, MouthShape.E, MouthShape.F, MouthShape.G, MouthShape.H);

    public static char ToChar(this MouthShape shape) => shape switch
    {
        >= MouthShape.A and <= MouthShape.H => (char)('A' + (shape - MouthShape.A)),
        MouthShape.X => 'X',
        _ => throw Impossible(shape),
    };

    public static MouthShape FromChar(char shapeChar) => char.ToUpperInvariant(shapeChar) switch
    {
        >= 'A' and <= 'H' and var letter => MouthShape.A + (letter - 'A'),
        'X' => MouthShape.X,
        _ => throw new ArgumentException($"Unknown MouthShape char: {shapeChar}"),
    };

    public static bool IsBasic(this MouthShape shape) => shape is >= MouthShape.A and <= LastBasicShape;

    /// <summary>The one of the six basic shapes that stands for a finer one.</summary>
    public static MouthShape ToBasicShape(this MouthShape shape) => shape switch
    {
        >= MouthShape.A and <= LastBasicShape => shape,
        MouthShape.G => MouthShape.B,
        MouthShape.H => MouthShape.C,
        MouthShape.X => MouthShape.A,
        _ => throw Impossible(shape),
    };

    private static ArgumentException Impossible(MouthShape shape) => new($"Impossible MouthShape: {shape}");
}

/// <summary>
/// The shapes that may be shown at a moment. Two sets are equal only when they are one object: neighbouring moments join by that.
/// </summary>
public sealed class ShapeSet(params MouthShape[] shapes) : IReadOnlyCollection<MouthShape>
{
    private readonly int bits = shapes.Aggregate(0, static (bits, shape) => bits | 1 << (int)shape);

    public int Count => shapes.Length;

    public bool Contains(MouthShape shape) => (bits >> (int)shape & 1) != 0;

    public IEnumerator<MouthShape> GetEnumerator() => ((IEnumerable<MouthShape>)shapes).GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => shapes.GetEnumerator();

    public override string ToString() => string.Join(", ", shapes);
}
