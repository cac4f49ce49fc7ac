using System.Globalization;
using System.Numerics;
using System.Text;

namespace Zorv.ContentBuilder;

/// <summary>
/// The lanterns of the park's festival, which a stage's script can move as prop 1: they "Fly" to their collector at the end of the way,
/// and "Rise" into the sky.
/// </summary>
public static class Lanterns
{
    public const string Material = "Ground/Lantern_Material";

    /// <summary>Over the head of the boss that wants them all.</summary>
    private static readonly Vector3 collector = new(0, 4, 48);

    public static readonly string[] Needs = ["Models/Shot_Lampion", "Models/Places_Texture", Material];

    public static void WriteMaterial(Output output) =>
        output.Text(Material, "data", """{ "kind": "Material", "name": "Lantern", "shader": "unlit" }""");

    /// <summary>To the left of the way in two rows, the farther one higher; to its right they would hide the fight.</summary>
    private static IEnumerable<Vector3> Places()
    {
        for (var i = 0; i < 22; i++)
            yield return new(-4.7f - i % 2 * 0.4f, 1.9f + i % 3 * 0.25f, -11 + i * 3.2f);
        for (var i = 0; i < 14; i++)
            yield return new(-7.6f - i % 2, 3.4f + i % 3 * 0.4f, -10 + i * 5);
        // Behind the team, as it is seen after its victory.
        for (var i = 0; i < 18; i++)
            yield return new(-8 + i * 7 % 17, -0.5f - i % 4 * 0.7f, -13 - i * 5 % 12);
    }

    /// <summary>As part of a scene.</summary>
    public static string Write()
    {
        var (nodes, fly, rise) = (new StringBuilder(), new List<string>(), new List<string>());
        foreach (var (i, place) in Places().Index())
        {
            nodes.Append(CultureInfo.InvariantCulture,
                $"    node L{i}  at={Text(place, ',')} angles=0,{i * 50},0 scale=0.9\n"
                + $"      + MeshRenderer  Mesh=Models/Shot_Lampion Texture=Models/Places_Texture Material=@{Material}\n");
            var (start, above) = (i % 7 * 0.12f, place + new Vector3(0, 1.2f, 0));
            fly.Add(string.Create(CultureInfo.InvariantCulture,
                $"key(L{i}.position,0:{Text(place, '/')},{start + 0.5f:0.##}:{Text(above, '/')},{start + 2.2f:0.##}:{Text(collector, '/')})"
                + $" + key(L{i}.scale,0:0.9,{start + 1.9f:0.##}:0.9,{start + 2.2f:0.##}:0)"));
            rise.Add(FormattableString.Invariant(
                $"key(L{i}.position,0:{Text(place, '/')},{start + 0.4f:0.##}:{Text(place, '/')},{start + 14:0.##}:{Text(place + new Vector3(i % 5 - 1, 9 + i % 4, 0), '/')})"));
        }
        return string.Create(CultureInfo.InvariantCulture,
            $"  node Lanterns\n    + PropAnimationVisual  propKey=1\n    clips\n"
            + $"      Fly 3.2 hold = {string.Join(" + ", fly)}\n      Rise 15 hold = {string.Join(" + ", rise)}\n{nodes}");
    }

    private static string Text(Vector3 place, char between) =>
        string.Create(CultureInfo.InvariantCulture, $"{place.X:0.##}{between}{place.Y:0.##}{between}{place.Z:0.##}");
}
