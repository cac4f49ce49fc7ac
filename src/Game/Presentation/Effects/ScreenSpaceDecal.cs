namespace Zorv.Presentation;

/// <summary>
/// A mark on the ground. The grounds are level, so it is a flat mesh just above them; its values travel to its material.
/// </summary>
public class ScreenSpaceDecal : Behaviour
{
    [Authored]
    public sealed class FloatPropertySetting
    {
        public string Name = "";
        public float Value;
    }

    /// <summary>Enough for the nearest camera that there is, too little to be seen.</summary>
    private const float Lift = 0.02f;

    private Material? mat;

    public FloatPropertySetting[] CustomFloats = [];

    protected override LateStage LateStage => LateStage.Followers;

    protected override void OnEnable()
    {
        if (GetComponent<MeshRenderer>() is not MeshRenderer renderer)
            return;
        renderer.HasOutline = false;
        renderer.CastsShadow = false;
        mat = RenderUtility.InstantiateMaterial(renderer);
        if (renderer.Transform.Position.Y < Lift)
            renderer.Transform.Position = renderer.Transform.Position with { Y = Lift };
    }

    protected override void LateUpdate()
    {
        if (mat == null)
            return;
        foreach (var setting in CustomFloats)
            if (mat.Has(setting.Name))
                mat.Set(setting.Name, setting.Value);
    }

    protected override void OnDestroy() => Destroy(mat);
}

/// <summary>How far a skill reaches, drawn on the ground.</summary>
public sealed class SkillRangeDecal : ScreenSpaceDecal
{
    public enum Shape
    {
        Unknown,
        Rect,
        Circle,
        Fan,
        Donut,
    }

    private const float High = 3, Low = 1.5f;

    public Shape ShapeType;

    protected override void OnEnable()
    {
        base.OnEnable();
        if (ShapeType != Shape.Unknown)
            Transform.LocalScale = Transform.LocalScale with { Y = ShapeType is Shape.Rect or Shape.Circle ? High : Low };
    }
}

/// <summary>Lets an animation move one of a mark's values.</summary>
public sealed class DecalFloatAnimation : Behaviour
{
    private float previousValue = float.MinValue;

    public int CustomFloatIndex;
    public float CustomFloatValue;

    private ScreenSpaceDecal.FloatPropertySetting? Setting =>
        GetComponent<ScreenSpaceDecal>() is ScreenSpaceDecal decal ? decal.CustomFloats.ElementAtOrDefault(CustomFloatIndex) : null;

    protected override void OnEnable() => previousValue = Setting?.Value ?? 0;

    protected override void Update()
    {
        if (CustomFloatValue != previousValue && Setting is { Name: not "" } setting)
            setting.Value = previousValue = CustomFloatValue;
    }
}
