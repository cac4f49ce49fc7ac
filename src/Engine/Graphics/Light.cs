namespace Zorv.Engine;

/// <summary>The sun: it shines along the object's +z, wherever that stands. Of several enabled ones the newest counts.</summary>
public sealed class Light : Behaviour
{
    private static readonly List<Light> Active = [];

    public static Light? Current => Active.Count > 0 ? Active[^1] : null;

    public Color Color { get; set; } = Color.White;

    /// <summary>What hangs in the air at the upper left, where the light comes in.</summary>
    public Color Air { get; set; } = Lighting.WarmAir;

    protected internal override void OnEnable() => Active.Add(this);

    protected internal override void OnDisable() => Active.Remove(this);

    /// <summary>Before the cameras draw, since it may have turned.</summary>
    internal static void Shine()
    {
        if (Current is not Light light)
            return;
        Lighting.Direction = -light.Transform.Forward;
        Lighting.Color = light.Color;
        Lighting.Air = light.Air;
    }
}
