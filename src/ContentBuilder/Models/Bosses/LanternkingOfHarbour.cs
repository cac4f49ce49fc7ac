using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>A ship's lantern with the green fire of masts. Before it rains, he lifts his lamps and tosses them.</summary>
public sealed class LanternkingOfHarbour() : Lanternking("Harbour", new KingDress
{
    Cloth = SKColor.Parse("2F4C86"),
    Lining = SKColor.Parse("E8EEF2"),
    Gem = SKColor.Parse("E4572E"),
    Glow = SKColor.Parse("2FAE9E"),
    Fire = SKColor.Parse("B8F2C0"),
    Points = 4,
    // Heavy below, so that it hangs still at sea.
    Paper = [(0.14f, 0.7f), (0.24f, 0.86f), (0.44f, 0.89f), (0.8f, 0.78f), (1.1f, 0.68f), (1.36f, 0.6f)],
})
{
    public override IReadOnlyList<BossMovement> Announcements { get; } =
    [
        new("Rain", 5, false, static t => BossPose.Between(t, (0, BossPose.Rest), (0.12f, Raised(0.6f, 0)), (0.22f, Raised(1, 15)),
            (0.34f, Raised(1, -15)), (0.46f, Raised(1, 15)), (0.58f, Raised(1, -15)), (0.7f, Raised(1, 15)), (0.84f, Raised(0.5f, 0)),
            (1, BossPose.Rest))),
    ];

    private static BossPose Raised(float much, float toss) => BossPose.Rest.Move("Carry", 0, 0.55f * much, 0).Turn("Carry", 0, 0, toss)
        .Size("Carry", 1 + 0.2f * much).Size("Blaze", 1 + 0.6f * much).Turn("PullL", -140 * much).Turn("Brace", -5 * much, 0, toss / 4);
}
