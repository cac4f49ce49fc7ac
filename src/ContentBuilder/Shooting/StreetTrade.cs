using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>
/// What traders have set up along a street's walls: stalls under awnings, and plants between them. Each street sells something else. All of
/// it stands on the walls or lies flat, so that no fighter is hidden.
/// </summary>
internal static class StreetTrade
{
    private const float StallLength = 1.9f, PlantLength = 0.75f, Counter = 0.54f;

    private sealed record Trade(SKColor Cloth, Action<Mason, SKColor> Goods);

    private static readonly Trade[] trades =
    [
        new(Palette.Coral, Fruit), new(Palette.Rose, Flowers), new(Palette.Teal, Pots), new(Palette.Plum, Books), new(Palette.Sun, Lanterns),
    ];

    /// <summary>`inner` is half of what lies between the side walls, `shade` what the evening makes of every colour.</summary>
    public static void Build(Mason m, int street, int layout, float inner, float depth, SKColor shade)
    {
        var trade = trades[street % trades.Length];
        foreach (var side in new[] { -1, 1 })
        {
            var place = (side + layout) % 2 == 0;
            for (var at = place ? 0.9f : 1.9f; at + StallLength < depth - 0.6f; at += StallLength + PlantLength)
            {
                // Along the wall is z, and x leads away from the street.
                Stall(m.At(side * inner, 0, at), side, trade, shade);
                Plant(m.At(side * (inner + 0.2f), 0, at + StallLength + PlantLength / 2), shade, (int)(at * 10) + layout);
            }
        }
    }

    private static SKColor Evening(SKColor color, SKColor shade) => color.Mix(shade, 0.2);

    private static void Stall(Mason m, int side, Trade trade, SKColor shade)
    {
        var (wood, cloth, light) = (Evening(SKColor.Parse("C08A5A"), shade), Evening(trade.Cloth, shade), Evening(Palette.Paper, shade));
        // A rug shows from afar where one can buy.
        for (var i = 0; i < 4; i++)
            m.Floor(-side * 0.2f, 0.028f, 0.35f + i * 0.4f, 0.36f, 0.4f, (i % 2 == 0 ? cloth : light).Mix(shade, 0.35));
        m.Block(side * 0.16f, 0, StallLength / 2, 0.46f, Counter, StallLength, wood.Lit(0.2), wood, 0.02f);
        for (var i = 0; i < 5; i++)
        {
            var (x, z) = (-side * 0.075f, i * 0.38f);
            m.Slab(i % 2 == 0 ? light : cloth, new(x, Counter - 0.02f, z), new(x, Counter - 0.02f, z + 0.38f), new(x, 0.3f, z + 0.38f), new(x, 0.3f, z));
        }
        trade.Goods(m.At(side * 0.16f, Counter, 0.42f), shade);
        // Over the far half only: one looks down on what is sold.
        const float from = 1, stripe = 0.18f;
        for (var i = 0; i < 5; i++)
        {
            var z = from + i * stripe;
            m.Slab(i % 2 == 0 ? cloth : light, new(side * 0.5f, 1.02f, z), new(side * 0.5f, 1.02f, z + stripe),
                new(-side * 0.12f, 0.84f, z + stripe), new(-side * 0.12f, 0.84f, z));
        }
        foreach (var z in new[] { from + 0.03f, from + stripe * 5 - 0.03f })
            m.Rod(new(-side * 0.06f, 0, z), new(-side * 0.06f, 0.86f, z), 0.022f, Palette.Cocoa, 5);
    }

    private static void Plant(Mason m, SKColor shade, int seed)
    {
        var leaf = Evening(seed % 2 == 0 ? Palette.Leaf : Palette.Leaf.Shade(), shade);
        m.Block(0, 0, 0, 0.42f, 0.58f, 0.42f, Evening(Palette.Sand, shade), Evening(Palette.Coral.Shade(), shade), 0.03f);
        m.Leaves(0, 0.76f, 0, 0.25f, leaf);
        for (var i = 0; i < 4; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 1.7f + seed);
            m.Ball(sin * 0.17f, 0.88f, cos * 0.17f, 0.05f, 0.05f, 0.05f, seed % 3 == 0 ? Palette.White : Palette.Sun, 6, 3);
        }
    }

    // Goods lie within a hand's breadth of x = 0, and from z = 0 half a metre on.

    private static void Fruit(Mason m, SKColor shade)
    {
        SKColor[] colors = [Palette.Coral, Palette.Sun, Palette.Leaf];
        for (var i = 0; i < 9; i++)
            m.Ball(i % 3 * 0.12f - 0.12f, 0.06f, i / 3 * 0.17f - 0.12f, 0.07f, 0.07f, 0.07f, Evening(colors[i / 3], shade), 6, 4);
    }

    private static void Flowers(Mason m, SKColor shade)
    {
        SKColor[] colors = [Palette.White, Palette.Rose, Palette.Sun];
        for (var i = 0; i < 3; i++)
        {
            m.Rod(new(0, 0, i * 0.22f - 0.16f), new(0, 0.12f, i * 0.22f - 0.16f), 0.08f, Evening(Palette.Slate, shade), 7, 0.1f);
            m.Leaves(0, 0.2f, i * 0.22f - 0.16f, 0.11f, Evening(colors[i], shade));
        }
    }

    private static void Pots(Mason m, SKColor shade)
    {
        for (var i = 0; i < 4; i++)
        {
            var (x, z) = (i % 2 * 0.2f - 0.1f, i / 2 * 0.26f - 0.12f);
            var color = Evening(i % 3 == 0 ? Palette.Teal : Palette.Sand, shade);
            m.Ball(x, 0.08f, z, 0.09f, 0.09f, 0.09f, color, 8, 4);
            m.Rod(new(x, 0.14f, z), new(x, 0.2f, z), 0.035f, color.Lit(0.2), 7, 0.06f);
        }
    }

    private static void Books(Mason m, SKColor shade)
    {
        SKColor[] colors = [Palette.Coral, Palette.Teal, Palette.Sun, Palette.Plum];
        for (var i = 0; i < 8; i++)
            m.At(i % 2 * 0.19f - 0.1f, i / 4 * 0.05f, i / 2 % 2 * 0.28f - 0.12f, i * 23 % 40 - 20)
                .Block(0, 0, 0, 0.15f, 0.045f, 0.2f, Evening(colors[i % 4], shade), Evening(Palette.Paper, shade), 0);
    }

    private static void Lanterns(Mason m, SKColor shade)
    {
        for (var i = 0; i < 3; i++)
        {
            var z = i * 0.24f - 0.16f;
            m.Ball(0, 0.11f, z, 0.1f, 0.1f, 0.1f, (i % 2 == 0 ? Palette.Sun : Palette.Coral).Lit(0.25), 8, 5);
            m.Block(0, 0.2f, z, 0.08f, 0.03f, 0.08f, Evening(Palette.Cocoa, shade), null, 0);
        }
    }
}
