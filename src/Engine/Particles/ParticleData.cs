using System.Numerics;
using Newtonsoft.Json;

namespace Zorv.Engine;

public enum EmitterShape
{
    Point,

    /// <summary>Outwards from the middle.</summary>
    Sphere,

    /// <summary>Around z, opening by `Spread` degrees.</summary>
    Cone,

    /// <summary>Outwards in the xy plane.</summary>
    Circle,

    /// <summary>Along z, from anywhere in `ShapeSize`.</summary>
    Box,
}

public enum ParticleFacing
{
    Camera,

    /// <summary>Stretched along its movement.</summary>
    Movement,

    /// <summary>Flat in the emitter's own xy plane.</summary>
    Flat,
}

/// <summary>A particle effect as content delivers it: one emitter each list entry, all started together.</summary>
[JsonObject(MemberSerialization.OptIn)]
public sealed class ParticleEffectData : Asset
{
    [JsonProperty]
    public override string Name { get; set; } = "";

    [JsonProperty]
    public List<EmitterData> Emitters { get; set; } = [];

    public static ParticleEffectData Read(string text) => DataText.Read<ParticleEffectData>(text);

    public string Write() => DataText.Write(this);
}

/// <summary>Ranges are [least, most]; curves over a particle's life run from 0 to 1.</summary>
public sealed class EmitterData
{
    public string Name { get; set; } = "";

    /// <summary>Address of the picture, and how many frames it holds across and down.</summary>
    public string Picture { get; set; } = "";
    public int Columns { get; set; } = 1;
    public int Rows { get; set; } = 1;

    public bool Additive { get; set; }
    public ParticleFacing Facing { get; set; }

    /// <summary>With `Facing` Movement: length added a unit of speed.</summary>
    public float Stretch { get; set; }

    public float Delay { get; set; }

    /// <summary>Seconds of emission; loops begin again.</summary>
    public float Duration { get; set; } = 1;
    public bool Loop { get; set; }

    /// <summary>True when particles stay where they were born while the emitter moves on.</summary>
    public bool InWorld { get; set; } = true;

    public int Most { get; set; } = 200;

    /// <summary>Particles a second.</summary>
    public float Rate { get; set; }
    public List<ParticleBurst> Bursts { get; set; } = [];

    /// <summary>Turns the emitter within its effect, in degrees: -90 about x points ahead's arrow upwards.</summary>
    public Vector3 Angles { get; set; }

    public EmitterShape Shape { get; set; } = EmitterShape.Cone;
    public Vector3 ShapeSize { get; set; }
    public float Spread { get; set; } = 25;

    public Vector2 Life { get; set; } = Vector2.One;
    public Vector2 Speed { get; set; } = Vector2.One;
    public Vector2 Size { get; set; } = Vector2.One;

    /// <summary>Degrees at birth, and degrees a second.</summary>
    public Vector2 Rotation { get; set; }
    public Vector2 Spin { get; set; }

    public Color Color { get; set; } = Color.White;

    /// <summary>A second colour from which each particle picks its share.</summary>
    public Color? OtherColor { get; set; }

    public Vector3 Force { get; set; }

    /// <summary>The share of its speed that a particle loses a second.</summary>
    public float Drag { get; set; }

    public Curve? SizeOverLife { get; set; }
    public Curve? AlphaOverLife { get; set; }
    public Color? EndColor { get; set; }
}

public readonly record struct ParticleBurst(float Time, int Count);
