/*
 * Moves several colour properties at once, each with its own ends and curve, over the same
 * materials. `Between` does the mixing, also for `ShaderColorSimpleAnimationData`.
 */
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>Leads several colours from one value to another.</summary>
public sealed class ShaderColorsAnimationData : ShaderBaseAnimationData
{
    public sealed class ColorInfo
    {
        public string ColorName { get; set; } = "";
        public Curve? Curve01 { get; set; }
        public Color StartColor { get; set; }
        public Color EndColor { get; set; }
    }

    public ColorInfo[] Settings { get; set; } = [];

    /// <summary>
    /// One setting without a name or curve keeps the whole play from running. An empty list passes,
    /// and the play then lasts its time without writing a colour.
    /// </summary>
    protected override bool PreProcess(IReadOnlyList<Material?> mats) =>
        Array.TrueForAll(Settings, static setting => !string.IsNullOrWhiteSpace(setting.ColorName) && setting.Curve01 != null);

    protected override void SetFrameValues(IReadOnlyList<Material?> mats, float elapsedRatio)
    {
        foreach (var setting in Settings)
        {
            var id = MaterialProperties.IdOf(setting.ColorName);
            // `Reset` comes here without `PreProcess`, so a curve may be missing; share 0 then
            // gives the start colour.
            var value = Between(setting.StartColor.ToVector(), setting.EndColor.ToVector(), setting.Curve01?.At(elapsedRatio) ?? 0);
            for (var i = 0; i < mats.Count; i++)
                if (mats[i] is Material mat && mat != null && mat.Has(id))
                    mat.Set(id, value);
        }
    }

    /// <summary>Brighter than white is allowed, darker than black isn't.</summary>
    internal static Vector4 Between(Vector4 start, Vector4 end, float share)
    {
        var value = Vector4.Max(Vector4.Lerp(start, end, Math.Clamp(share, 0, 1)), Vector4.Zero);
        // Only alpha is capped: halfway from (0, 0, 0, 1) to (4, 2, 0, 3) is (2, 1, 0, 2), which
        // becomes (2, 1, 0, 1).
        value.W = Math.Min(value.W, 1);
        return value;
    }
}
