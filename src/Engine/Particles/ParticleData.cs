using System.Numerics;
using Newtonsoft.Json;

namespace Zorv.Engine;

public enum EmitterShape
{
    Point,

    /// Outwards from the middle.
    Sphere,

    /// Around z, opening by `Spread` degrees.
    Cone,

    /// Outwards in the xy plane.
    Circle,

    /// Along z, from anywhere in `ShapeSize`.
    Box,
}

public enum ParticleFacing
{
    Camera,

    /// Stretched along its movement.
    Movement,

    /// Flat in the emitter's own xy plane.
    Flat,
}

/// A particle effect as content delivers it: one emitter each list entry, all started together.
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

/// Ranges are [least, most]; curves over a particle's life run from 0 to 1.
public sealed class EmitterData
{
    public string Name { get; set; } = "";

    /// Address of the picture, and how many frames it holds across and down.
    public string Picture { get; set; } = "";
    public int Columns { get; set; } = 1;
    public int Rows { get; set; } = 1;

    public bool Additive { get; set; }
    public ParticleFacing Facing { get; set; }

    /// With `Facing` Movement: length added a unit of speed.
    public float Stretch { get; set; }

    public float Delay { get; set; }

    /// Seconds of emission; loops begin again.
    public float Duration { get; set; } = 1;
    public bool Loop { get; set; }

    /// True when particles stay where they were born while the emitter moves on.
    public bool InWorld { get; set; } = true;

    public int Most { get; set; } = 200;

    /// Particles a second.
    public float Rate { get; set; }
    public List<ParticleBurst> Bursts { get; set; } = [];

    public EmitterShape Shape { get; set; } = EmitterShape.Cone;
    public Vector3 ShapeSize { get; set; }
    public float Spread { get; set; } = 25;

    public Vector2 Life { get; set; } = Vector2.One;
    public Vector2 Speed { get; set; } = Vector2.One;
    public Vector2 Size { get; set; } = Vector2.One;

    /// Degrees at birth, and degrees a second.
    public Vector2 Rotation { get; set; }
    public Vector2 Spin { get; set; }

    public Color Color { get; set; } = Color.White;

    /// A second colour from which each particle picks its share.
    public Color? OtherColor { get; set; }

    public Vector3 Force { get; set; }

    /// The share of its speed that a particle loses a second.
    public float Drag { get; set; }

    public Curve? SizeOverLife { get; set; }
    public Curve? AlphaOverLife { get; set; }
    public Color? EndColor { get; set; }
}

public readonly record struct ParticleBurst(float Time, int Count);
