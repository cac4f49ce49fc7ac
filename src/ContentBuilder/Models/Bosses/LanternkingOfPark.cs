/*
 * Gives the Lanternking another dress and an announcement in which his fire dims while he waves;
 * figure and movements come from the base class.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>The festival's paper moon, dressed as its lawns. His light goes out, and he beckons for more.</summary>
public sealed class LanternkingOfPark() : Lanternking("Park", new KingDress
{
    Cloth = SKColor.Parse("3E7F5E"),
    Lining = SKColor.Parse("F3C3CE"),
    Gem = SKColor.Parse("F28CA6"),
    Glow = SKColor.Parse("F07F9C"),
    Fire = SKColor.Parse("FFDDA0"),
    Points = 8,
    Paper = [(0.14f, 0.56f), (0.24f, 0.7f), (0.42f, 0.84f), (0.75f, 0.93f), (1.08f, 0.84f), (1.26f, 0.7f), (1.36f, 0.58f)],
})
{
    // Stands in place of the base's list, so he has no Crown.
    public override IReadOnlyList<BossMovement> Announcements { get; } =
    [
        new("Lamps", 5, false, static t => BossPose.Between(t, (0, BossPose.Rest), (0.08f, BossPose.Rest.Size("Blaze", 1.5f)),
            (0.2f, Dark(-60)), (0.32f, Dark(-130)), (0.42f, Dark(-80)), (0.52f, Dark(-130)), (0.62f, Dark(-80)), (0.72f, Dark(-130)),
            (0.86f, Dark(-30)), (0.93f, BossPose.Rest.Size("Blaze", 1.4f)), (1, BossPose.Rest))),
    ];

    // The wave is PullL's nod in degrees, and a twentieth of it leans Brace: -130 gives -6.5. At
    // 0.15 the fire is low, not gone.
    private static BossPose Dark(float wave) => BossPose.Rest.Size("Dark", 1.12f).Size("Blaze", 0.15f)
        .Turn("PullL", wave).Turn("Brace", 6, 0, wave / 20);
}
