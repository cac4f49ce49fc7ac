namespace Zorv.Presentation;

/// <summary>Moves one number along a curve.</summary>
public sealed class ShaderFloatAnimationData : ShaderBaseAnimationData
{
    public string FloatName { get; set; } = "";

    /// <summary>0 stands for `MinValue`, 1 for `MaxValue`; it may go beyond both.</summary>
    public Curve Curve01 { get; set; } = FxUtility.AniCurve(FxUtility.CurveType.Constant)!;

    public float MinValue { get; set; }
    public float MaxValue { get; set; } = 1;

    protected override bool PreProcess(IReadOnlyList<Material?> mats) => FloatName != "";

    protected override void SetFrameValues(IReadOnlyList<Material?> mats, float elapsedRatio)
    {
        var value = Curve01.At(elapsedRatio) * (MaxValue - MinValue) + MinValue;
        for (var i = 0; i < mats.Count; i++)
            if (mats[i] is Material mat && mat != null && mat.Has(FloatName))
                mat.Set(FloatName, value);
    }
}
