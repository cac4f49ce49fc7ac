/*
 * Fades materials by writing a curve's value into the alpha of one colour property, frame by
 * frame. Before the first frame `PreProcess` notes the blend factors, depth write and queue of
 * materials that have both blend properties, then makes solid ones blend. `RestoreBlend` puts the
 * noted values back: at the end of a play if `ResetBlendOnFinish` is set, and on `Reset` in either
 * case.
 */
using System.Runtime.CompilerServices;

namespace Zorv.Presentation;

/// <summary>Fades materials. Solid ones are blended for that while.</summary>
public sealed class ShaderAlphaAnimationData : ShaderBaseAnimationData
{
    private const string srcBlendName = "_SrcBlend", dstBlendName = "_DstBlend", zWriteName = "_ZWrite";
    private const float SourceAlpha = 5, OneMinusSourceAlpha = 10;

    /// <summary>Queues up to this one hold solid things.</summary>
    private const int LastSolidQueue = 2500;

    /// <summary>
    /// Keyed weakly, so that an entry doesn't keep its material alive.
    /// </summary>
    private readonly ConditionalWeakTable<Material, BlendInfo> blendInfos = [];

    private sealed record BlendInfo(float SrcBlend, float DstBlend, float ZWrite, int RenderQueue);

    public bool ResetBlendOnFinish { get; set; }
    public string ColorName { get; set; } = "";
    public Curve Curve01 { get; set; } = FxUtility.AniCurve(FxUtility.CurveType.Constant)!;

    protected override bool PreProcess(IReadOnlyList<Material?> mats)
    {
        if (ColorName == "")
            return false;
        foreach (var mat in mats)
        {
            if (mat == null || !mat.Has(srcBlendName) || !mat.Has(dstBlendName))
                continue;
            var before = new BlendInfo(mat.GetFloat(srcBlendName), mat.GetFloat(dstBlendName), mat.GetFloat(zWriteName), mat.Queue);
            blendInfos.AddOrUpdate(mat, before);
            // A material with any other pair of factors keeps its own blend, but its depth write
            // goes off all the same.
            if (before is { SrcBlend: 1, DstBlend: 0 })
            {
                mat.Set(srcBlendName, SourceAlpha);
                mat.Set(dstBlendName, OneMinusSourceAlpha);
            }
            mat.Set(zWriteName, 0);
            // A queue of 2000 or 2500 moves to the transparent one; 3000 stays, so its place among
            // blended things is kept.
            if (before.RenderQueue <= LastSolidQueue)
                mat.Queue = Material.Transparent;
        }
        return true;
    }

    protected override void SetFrameValues(IReadOnlyList<Material?> mats, float elapsedRatio)
    {
        var alpha = Math.Clamp(Curve01.At(elapsedRatio), 0, 1);
        for (var i = 0; i < mats.Count; i++)
            if (mats[i] is Material mat && mat != null && mat.Has(ColorName))
                mat.Set(ColorName, mat.GetColor(ColorName).WithAlpha(alpha));
    }

    protected override void PostProcess(IReadOnlyList<Material?> mats)
    {
        if (ResetBlendOnFinish)
            RestoreBlend(mats);
    }

    public override void Reset(IReadOnlyList<Material?>? mats, float resetToTime = 0)
    {
        // Comes first because it writes the alpha. If its `PostProcess` has already restored a
        // material, the entry is gone and the next call passes over it.
        base.Reset(mats, resetToTime);
        RestoreBlend(mats ?? []);
    }

    private void RestoreBlend(IReadOnlyList<Material?> mats)
    {
        foreach (var mat in mats)
        {
            if (mat == null || !blendInfos.TryGetValue(mat, out var before))
                continue;
            mat.Set(srcBlendName, before.SrcBlend);
            mat.Set(dstBlendName, before.DstBlend);
            mat.Set(zWriteName, before.ZWrite);
            mat.Queue = before.RenderQueue;
            blendInfos.Remove(mat);
        }
    }
}
