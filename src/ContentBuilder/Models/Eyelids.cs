using SkiaSharp;
using Zorv.Engine;

namespace Zorv.ContentBuilder;

/// <summary>
/// Figures blink, and close their eyes when they cheer or fall. Below everything else, a student's texture shows the rows around her eyes
/// once more for each way to close them. The shader "figure" knows these places, too.
/// </summary>
public static class Eyelids
{
    /// <summary>Of the rows that change, in the texture's points.</summary>
    private const int Top = 160, Height = 256, Width = 512;

    public const int TextureHeight = Solid.TextureHeight + Height;

    /// <summary>In the order of the pieces, from 1 on.</summary>
    private static readonly Lids[] shapes = [Lids.Closed, Lids.Happy];

    /// <summary>By movement: from which share of it on. Those that follow open them again.</summary>
    private static readonly Dictionary<string, (float Share, Lids Lids)[]> closed = new()
    {
        ["VitalHit"] = [(0, Lids.Closed), (0.8f, Lids.Open)],
        ["VitalDeath"] = [(0, Lids.Closed)],
        ["VictoryStart"] = [(0.3f, Lids.Happy)],
        ["VictoryEnd"] = [(0, Lids.Happy)],
        ["Cafe_Reaction"] = [(0.1f, Lids.Happy), (0.9f, Lids.Open)],
        ["Idle"] = [(0, Lids.Open)],
        ["MoveIng"] = [(0, Lids.Open)],
        ["AttackStart"] = [(0, Lids.Open)],
        ["Cafe_Idle"] = [(0, Lids.Open)],
        ["Cafe_Walk"] = [(0, Lids.Open)],
    };

    public static IEnumerable<ClipEvent> EventsOf(Movement movement) => movement.Lids is Lids own ? [Event(0, own)]
        : closed.GetValueOrDefault(movement.Replaces, []).Select(shown => Event(shown.Share * movement.Length, shown.Lids));

    public static ClipEvent Event(float second, Lids lids) => new()
    {
        Time = second,
        Operation = "SetLids",
        Argument = Array.IndexOf(shapes, lids) + 1,
    };

    public static string Line(string renderer) => $"+ CharacterEyelids  FaceRenderer={renderer}";

    public static void Paint(SKCanvas canvas, Action<SKCanvas, Lids> paintFace)
    {
        for (var i = 0; i < shapes.Length; i++)
        {
            canvas.Save();
            canvas.ClipRect(new SKRect(i * Width, Solid.TextureHeight, (i + 1) * Width, TextureHeight));
            canvas.Translate(i * Width, Solid.TextureHeight - Top);
            paintFace(canvas, shapes[i]);
            canvas.Restore();
        }
    }
}
