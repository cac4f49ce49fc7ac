using System.Numerics;

namespace Zorv.Engine;

/// <summary>The light of the scene: one sun, light from all around in three colours, and fog.</summary>
public static class Lighting
{
    private static readonly MaterialProperties Values = MaterialProperties.Global;

    /// <summary>How much green is left in the light when it begins to be dark, and when it is.</summary>
    private const float Dusk = 0.88f, Night = 0.74f;

    static Lighting() => Reset();

    /// <summary>Towards the light.</summary>
    public static Vector3 Direction
    {
        get => Values.GetVector("_LightDirection").AsVector3();
        set => Values.Set("_LightDirection", new Vector4(Vector3.Normalize(value), 0));
    }

    public static Color Color
    {
        get => Values.GetColor("_LightColor");
        set
        {
            Values.Set("_LightColor", value);
            LightFigures(value.ToVector());
        }
    }

    /// <summary>However dark a place is, figures keep their colours. By night they stand out of the blue, warm and with bright edges.</summary>
    private static void LightFigures(Vector4 light)
    {
        var dark = Math.Clamp((Dusk - light.Y) / (Dusk - Night), 0, 1);
        dark *= dark * (3 - 2 * dark);
        Values.Set("_FigureLight", Vector4.Lerp(light, new(1.08f, 1.02f, 0.98f, 1), dark));
        Values.Set("_FigureShade", Vector4.Lerp(new(0.62f, 0.58f, 0.7f, 1), new(0.76f, 0.71f, 0.84f, 1), dark));
        Values.Set("_FigureRim", 0.24f * Vector4.Lerp(Vector4.One, new(2.6f, 2.2f, 1.5f, 1), dark));
    }

    internal static Color WarmAir => new(0.28f, 0.22f, 0.12f);

    /// <summary>Brightens the upper left of the finished picture.</summary>
    public static Color Air { get; set; } = WarmAir;

    /// <summary>What the colours of things in shade are multiplied by.</summary>
    public static Color Shade
    {
        get => Values.GetColor("_ShadeColor");
        set => Values.Set("_ShadeColor", value);
    }

    /// <summary>From above, from the sides and from below.</summary>
    public static (Color Sky, Color Side, Color Ground) Ambient
    {
        get => (Values.GetColor("_AmbientSky"), Values.GetColor("_AmbientSide"), Values.GetColor("_AmbientGround"));
        set
        {
            Values.Set("_AmbientSky", value.Sky);
            Values.Set("_AmbientSide", value.Side);
            Values.Set("_AmbientGround", value.Ground);
        }
    }

    /// <summary>Straight up, at the horizon and straight down.</summary>
    public static (Color Top, Color Horizon, Color Bottom) Sky { get; set; }

    /// <summary>Drawn behind everything; null draws the plain colours of `Sky`.</summary>
    public static Material? SkyMaterial { get; set; }

    /// <summary>Its alpha is how thick the fog becomes.</summary>
    public static Color FogColor
    {
        get => Values.GetColor("_FogColor");
        set => Values.Set("_FogColor", value);
    }

    /// <summary>Where it begins and where it is thickest, in units from the camera.</summary>
    public static Vector2 FogRange
    {
        get => Values.GetVector("_FogRange") is var range ? new Vector2(range.X, range.Y) : default;
        set => Values.Set("_FogRange", new Vector4(value, 0, 0));
    }

    /// <summary>How far around the middle of the picture things throw shadows, in units; 0 for nowhere.</summary>
    public static float ShadowDistance { get; set; } = 50;

    /// <summary>Pixels along each side of the picture that holds the shadows.</summary>
    public static int ShadowResolution { get; set; } = 2048;

    public static void Reset()
    {
        Direction = new Vector3(-0.5f, 0.85f, 0.6f);
        Color = Color.White;
        Air = WarmAir;
        Shade = new Color(0.8f, 0.76f, 0.88f);
        Ambient = (Color.White, Color.White, Color.White);
        Sky = (new Color(0.45f, 0.71f, 0.85f), new Color(0.87f, 0.94f, 0.94f), new Color(0.72f, 0.78f, 0.8f));
        SkyMaterial = null;
        FogColor = Color.Clear;
        FogRange = new Vector2(50, 200);
    }
}
