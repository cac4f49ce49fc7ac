using System.Globalization;
using SkiaSharp;
using Zorv.Engine;

namespace Zorv.ContentBuilder;

/// <summary>
/// Figures call out, cheer and cry: their clips choose a mouth. A figure's texture is cut into 8 columns and 8 rows; the piece around the
/// mouth shows one of those at the right instead.
/// </summary>
public static class Mouths
{
    public const string Material = "Models/Figure_Material";

    private const int Columns = 8, Rows = Figure.TextureHeight / Size, Size = Solid.TextureWidth / Columns, FirstColumn = 4, FirstRow = 2;

    /// <summary>Of the piece that changes, in the texture's points. The shader "figure" knows it, too.</summary>
    private const int Left = 192, Top = 384;

    /// <summary>The rows above the mouths and the picture of a lock of hair.</summary>
    public const int RoomForColors = 64;

    private static readonly string[] shapes = ["open", "shout", "wide", "i", "o", "e", "sad", "small"];

    /// <summary>
    /// By movement: from which share of it on she makes which mouth, "" her own. A movement may end early, so those that follow begin with
    /// her own.
    /// </summary>
    private static readonly Dictionary<string, (float Share, string Mouth)[]> spoken = new()
    {
        ["Callsign"] = [(0.1f, "o"), (0.22f, "wide"), (0.36f, "i"), (0.48f, "open"), (0.62f, "e"), (0.72f, "open"), (0.95f, "")],
        ["Exs1"] = [(0.05f, "e"), (0.14f, "wide"), (0.24f, "o"), (0.32f, "shout"), (0.85f, "")],
        ["VitalHit"] = [(0, "small"), (0.9f, "")],
        ["VitalDeath"] = [(0, "sad")],
        ["VictoryStart"] = [(0.3f, "open")],
        ["Cafe_Reaction"] = [(0.1f, "open"), (0.9f, "")],
        ["AttackStart"] = [(0, "")],
        ["Kneel_AttackStart"] = [(0, "")],
        ["MoveEnd"] = [(0, "")],
    };

    public static IEnumerable<ClipEvent> EventsOf(Movement movement) =>
        Events(spoken.GetValueOrDefault(movement.Replaces, []).Select(said => (said.Share * movement.Length, said.Mouth)));

    public static IEnumerable<ClipEvent> Events(IEnumerable<(float Second, string Mouth)> said) =>
        said.Select(static said => new ClipEvent
        {
            Time = said.Second,
            Operation = said.Mouth == "" ? "SetMouthTileToDefault" : "SetMouthTile",
            Argument = said.Mouth == "" ? null : Tile(said.Mouth),
        });

    private static int Tile(string mouth)
    {
        var i = Array.IndexOf(shapes, mouth);
        return (FirstRow + i / 4) * 100 + FirstColumn + i % 4;
    }

    public static string Line(string renderer) => string.Create(CultureInfo.InvariantCulture,
        $"+ CharacterMouthEventReceiver  MouthRenderer={renderer} MouthMaterialIndex=0 MouthDefaultUV={Left / (float)Solid.TextureWidth},{Top / (float)Figure.TextureHeight}");

    public static void WriteMaterial(Output output) => output.Text(Material, "data",
        $$"""{ "kind": "Material", "name": "Figure", "shader": "figure", "floats": { "_MouthTileCols": {{Columns}}, "_MouthTileRows": {{Rows}} } }""");

    /// <summary>Each is a piece of the whole face, so that no seam is seen.</summary>
    public static void Paint(SKCanvas canvas, Action<SKCanvas, string> paintFace)
    {
        for (var i = 0; i < shapes.Length; i++)
        {
            var (x, y) = ((FirstColumn + i % 4) * Size, (FirstRow + i / 4) * Size);
            canvas.Save();
            canvas.ClipRect(new SKRect(x, y, x + Size, y + Size));
            canvas.Translate(x - Left, y - Top);
            paintFace(canvas, shapes[i]);
            canvas.Restore();
        }
    }
}
