using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>A ship's lantern with the green fire of masts. Before it rains, his lamps rise and turn above him.</summary>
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
        new("Rain", 5, false, static t => BossPose.Between(t, (0, BossPose.Rest), (0.12f, Raised(0.5f, 40, 1.4f)), (0.3f, Raised(0.9f, 130, 1.8f)),
            (0.66f, Raised(0.9f, 310, 1.8f)), (0.84f, Raised(0.3f, 355, 1.3f)), (1, BossPose.Rest.Turn("Carry", 0, 360)))),
    ];

    private static BossPose Raised(float high, float turned, float fire) => BossPose.Rest.Move("Carry", 0, high, 0.5f * high).Turn("Carry", 0, turned)
        .Size("Blaze", fire).Turn("PullL", -150 * high).Turn("Brace", -6 * high);
}
