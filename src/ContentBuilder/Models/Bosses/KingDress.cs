using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>What the Lanternking wears, and what lantern his head is.</summary>
public sealed record KingDress
{
    public SKColor Cloth { get; init; } = SKColor.Parse("6A3A6C");

    public SKColor Lining { get; init; } = SKColor.Parse("C9483E");

    /// <summary>Of the crown, the hems and the metal.</summary>
    public SKColor Trim { get; init; } = SKColor.Parse("F0B43C");

    public SKColor Fur { get; init; } = SKColor.Parse("FBF1E2");

    public SKColor Gem { get; init; } = SKColor.Parse("E4572E");

    public SKColor Wood { get; init; } = SKColor.Parse("7A4A3A");

    /// <summary>Lit paper, where the fire behind it is far.</summary>
    public SKColor Glow { get; init; } = SKColor.Parse("EE6A3C");

    public SKColor Fire { get; init; } = SKColor.Parse("FFC04A");

    /// <summary>Of the crown.</summary>
    public int Points { get; init; } = 5;

    /// <summary>The outside of his head between its caps, at 0.14 and 1.36.</summary>
    public (float Y, float Radius)[] Paper { get; init; } =
        [(0.14f, 0.6f), (0.3f, 0.72f), (0.5f, 0.8f), (0.75f, 0.83f), (1, 0.8f), (1.2f, 0.73f), (1.36f, 0.63f)];
}
