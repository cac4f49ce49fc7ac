/*
 * Moves one colour property of some materials between two ends along a curve. The ends are the
 * authored colours unless an override was set; `PreProcess` fixes them for each material in
 * `plays`, so that overrides set later only touch a later play. `SetFrameValues` reads them from
 * there, and `PostProcess` drops them when the play ends or is reset.
 */
using System.Numerics;
using System.Runtime.CompilerServices;

namespace Zorv.Presentation;

/// <summary>Leads one colour from one value to another. Either end may be replaced for the next play.</summary>
public sealed class ShaderColorSimpleAnimationData : ShaderBaseAnimationData
{
    private readonly ConditionalWeakTable<Material, Ends> plays = [];
    private Vector4? startValue, endValue;

    private sealed record Ends(Vector4 Start, Vector4 End);

    public string ColorName { get; set; } = "";
    public Curve Curve01 { get; set; } = FxUtility.AniCurve(FxUtility.CurveType.IncreaseLinear)!;
    public Color StartColor { get; set; } = Color.Black;
    public Color EndColor { get; set; } = Color.Black;

    public void OverrideStartColor(Color c) => startValue = c.ToVector();

    public void OverrideEndColor(Color c) => endValue = c.ToVector();

    /// <summary>
    /// A missing material, or one without the property, leaves an earlier override as it was.
    /// </summary>
    public void OverrideStartColorWithMaterialsCurrent(Material? m) => startValue = Current(m) ?? startValue;

    public void OverrideEndColorWithMaterialsCurrent(Material? m) => endValue = Current(m) ?? endValue;

    public void ResetStartColor() => startValue = null;

    public void ResetEndColor() => endValue = null;

    private Vector4? Current(Material? m) => m != null && m.Has(ColorName) ? m.GetVector(ColorName) : null;

    protected override bool PreProcess(IReadOnlyList<Material?> mats)
    {
        if (ColorName == "")
            return false;
        var ends = new Ends(startValue ?? StartColor.ToVector(), endValue ?? EndColor.ToVector());
        // Used up by this play. As the base calls `onStart` before `PreProcess`, an override set
        // in that callback still counts for the play that is starting.
        startValue = null;
        endValue = null;
        foreach (var mat in mats)
            if (mat != null)
                plays.AddOrUpdate(mat, ends);
        return true;
    }

    protected override void SetFrameValues(IReadOnlyList<Material?> mats, float elapsedRatio)
    {
        var share = Curve01.At(elapsedRatio);
        for (var i = 0; i < mats.Count; i++)
        {
            if (mats[i] is not Material mat || mat == null || !mat.Has(ColorName))
                continue;
            // Without a noted play, as when `Reset` comes before any, the authored colours serve,
            // and pending overrides are neither used nor cleared.
            var (start, end) = plays.TryGetValue(mat, out var ends) ? (ends.Start, ends.End) : (StartColor.ToVector(), EndColor.ToVector());
            mat.Set(ColorName, ShaderColorsAnimationData.Between(start, end, share));
        }
    }

    protected override void PostProcess(IReadOnlyList<Material?> mats)
    {
        foreach (var mat in mats)
            if (mat is not null)
                plays.Remove(mat);
    }
}
