using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>He has put out every lamp of the street, and wears their yellow. Before he blows, one sees him draw breath.</summary>
public sealed class LanternkingOfStreet() : Lanternking("Street", new KingDress
{
    Cloth = SKColor.Parse("2F6C84"),
    Lining = SKColor.Parse("F0B43C"),
    Trim = SKColor.Parse("F6E7C4"),
    Gem = SKColor.Parse("2F9C95"),
    Glow = SKColor.Parse("F7B32E"),
    Fire = SKColor.Parse("FFE68A"),
    Points = 7,
    // Wide above, as a street's lamp.
    Paper = [(0.14f, 0.56f), (0.4f, 0.64f), (0.8f, 0.76f), (1.1f, 0.85f), (1.22f, 0.84f), (1.36f, 0.7f)],
})
{
    public override IReadOnlyList<BossMovement> Announcements { get; } =
    [
        new("Breath", 4, false, static t => BossPose.Between(t, (0, BossPose.Rest), (0.14f, Filled(1.08f, -5, 0.8f)),
            (0.22f, Filled(1.05f, -2, 1)), (0.38f, Filled(1.17f, -9, 0.5f)), (0.46f, Filled(1.13f, -6, 0.7f)),
            (0.66f, Filled(1.28f, -14, 0.2f)), (0.8f, Filled(1.28f, -14, 0.2f)), (0.88f, Filled(0.96f, 12, 2)), (1, BossPose.Rest))),
    ];

    /// <summary>The more air is in him, the less is left for his fire.</summary>
    private static BossPose Filled(float size, float nod, float fire) => BossPose.Rest.Size("Brace", size).Turn("Brace", nod)
        .Size("Blaze", fire).Turn("PullL", nod * 4).Turn("PullR", nod);
}
