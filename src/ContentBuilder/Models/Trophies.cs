/*
 * Models the raid prizes and photographs them as inventory icons. One table pairs a name with a
 * build action for both shapes in three metals; Models hands it out under the "Trophy_" prefix,
 * and Icons passes the same actions to Vehicles.Photo. Both shapes call Stand first and then build
 * upwards from its top at y 0.2.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>What raids give for a good rank: lanterns for one great opponent, cups for three in a row, each in three metals.</summary>
public static class Trophies
{
    private static readonly SKColor[] metals = [Palette.Sun, SKColor.Parse("B9C4D0"), SKColor.Parse("C08552")];

    /// <summary>
    /// Reads metals while the class is initialised, so it must stay below that field. The metal's
    /// index gives the number: gold makes Lantern1 and Cup1, the next metal Lantern2 and Cup2.
    /// </summary>
    private static readonly (string Name, Action<Mason> Build)[] all =
        [.. metals.SelectMany(static (metal, i) =>
            new (string, Action<Mason>)[] { ($"Lantern{i + 1}", m => Lantern(m, metal)), ($"Cup{i + 1}", m => Cup(m, metal)) })];

    /// <summary>"Trophy_Lantern1" is the best.</summary>
    public static IEnumerable<(string Name, Action<Mason> Build)> Models =>
        all.Select(static trophy => ("Trophy_" + trophy.Name, trophy.Build));

    public static void Icons(Output output)
    {
        foreach (var (name, build) in all)
            output.Add("UIs/01_Common/16_CafeItem/CafeItem_Icon_Trophy_" + name, "png",
                Vehicles.Photo(192, 192, null, new(0.9f, 1.05f, 2.5f), new(0, 0.5f, 0), 26, build));
    }

    private static void Stand(Mason m, SKColor metal)
    {
        m.Prism(0.34f, 0.1f, 8, Palette.Cocoa.Lit(0.15), Palette.Cocoa, 0.03f, 0.5f);
        m.At(0, 0.1f, 0).Prism(0.26f, 0.1f, 8, Palette.Cocoa.Lit(0.15), Palette.Cocoa, 0.03f, 0.5f);
        m.Block(0, 0.03f, 0.3f, 0.24f, 0.06f, 0.06f, metal, metal, 0.01f);
    }

    private static void Lantern(Mason m, SKColor metal)
    {
        Stand(m, metal);
        m.Rod(new(0, 0.2f, 0), new(0, 0.3f, 0), 0.2f, metal, 12, 0.14f);
        m.Rod(new(0, 0.3f, 0), new(0, 0.68f, 0), 0.15f, SKColor.Parse("FFF0BF"), 12, 0.19f);
        // Four struts at 45, 135, 225 and 315 degrees. They lean out from 0.17 to 0.21 as the
        // glass widens from 0.15 to 0.19, and so stay 0.02 outside it.
        for (var i = 0; i < 4; i++)
            m.At(0, 0, 0, 45 + i * 90).Rod(new(0, 0.3f, 0.17f), new(0, 0.7f, 0.21f), 0.022f, metal, 6);
        m.Rod(new(0, 0.68f, 0), new(0, 0.86f, 0), 0.26f, metal, 12, 0.06f);
        m.Ball(0, 0.91f, 0, 0.07f, 0.07f, 0.07f, metal, 10, 6);
    }

    private static void Cup(Mason m, SKColor metal)
    {
        Stand(m, metal);
        m.Rod(new(0, 0.2f, 0), new(0, 0.27f, 0), 0.17f, metal, 14, 0.06f);
        m.Rod(new(0, 0.27f, 0), new(0, 0.45f, 0), 0.05f, metal, 10);
        m.Rod(new(0, 0.43f, 0), new(0, 0.58f, 0), 0.07f, metal, 16, 0.23f);
        m.Rod(new(0, 0.58f, 0), new(0, 0.9f, 0), 0.23f, metal, 16, 0.27f);
        m.Rod(new(0, 0.9f, 0), new(0, 0.94f, 0), 0.29f, metal.Lit(0.25), 16);
        foreach (var side in new[] { -1, 1 })
        {
            // The handle's three rods overlap by 0.01 in height at the corners, and its upper end
            // starts inside the bowl's wall, so no gap shows.
            m.Rod(new(side * 0.25f, 0.84f, 0), new(side * 0.42f, 0.8f, 0), 0.03f, metal, 6);
            m.Rod(new(side * 0.42f, 0.81f, 0), new(side * 0.4f, 0.64f, 0), 0.03f, metal, 6);
            m.Rod(new(side * 0.4f, 0.65f, 0), new(side * 0.21f, 0.56f, 0), 0.03f, metal, 6);
        }
        m.Ball(0, 0.72f, 0.24f, 0.08f, 0.08f, 0.03f, Palette.Coral, 8, 5);
    }
}
