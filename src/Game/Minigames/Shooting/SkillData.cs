using System.Numerics;

namespace Zorv.MinigameShooting;

/// <summary>
/// How a fighter attacks. Each one has a copy of his own, so that upgrades change only his. Names of effects are addresses.
/// </summary>
public abstract class SkillData : DataAsset
{
    /// <summary>Of a projectile its body, of a blow what is seen where it lands.</summary>
    public string Prefab { get; set; } = "";

    public string HitPrefab { get; set; } = "";

    public EffectBone HitSocket { get; set; }

    /// <summary>Where a projectile ends.</summary>
    public string ExtinctionPrefab { get; set; } = "";

    /// <summary>Seconds that an enemy rests after each attack.</summary>
    public float AttackDelayTime { get; set; }

    /// <summary>Seconds until a public skill is ready, also for the first time.</summary>
    public float CoolTime { get; set; }

    /// <summary>Only walls stop it.</summary>
    public bool IgnoreObstacle { get; set; }

    public int ShotCount { get; set; } = 1;

    /// <summary>Seconds from one shot to the next.</summary>
    public float ShotDelay { get; set; }

    /// <summary>Degrees to either side over which several shots are spread.</summary>
    public float ShotAngleRange { get; set; }

    /// <summary>The fighter doesn't turn while he fires.</summary>
    public bool HoldRotation { get; set; }

    public Area? RangeArea { get; set; }

    public List<LogicEffect> LogicEffects { get; set; } = [];

    /// <summary>With lists of its own: they are what upgrades write in.</summary>
    public virtual SkillData Copy()
    {
        var copy = (SkillData)MemberwiseClone();
        copy.LogicEffects = [.. LogicEffects];
        return copy;
    }
}

/// <summary>A blow: all enemies in its area are hit at once.</summary>
public sealed class InstantlySkillData : SkillData;

/// <summary>Shots that fly straight on.</summary>
public sealed class ProjectileSkillData : SkillData
{
    /// <summary>One projectile for each.</summary>
    public List<ProjectileData> ProjectileData { get; set; } = [];

    // Other bodies for shots that bounce, pierce, or do both.
    public string ReflectProjectilePrefab { get; set; } = "";
    public string PierceProjectilePrefab { get; set; } = "";
    public string MixProjectilePrefab { get; set; } = "";
    public string ReflectEffectPrefab { get; set; } = "";

    /// <summary>Centimetres a second.</summary>
    public long Speed { get; set; }

    public bool Pierce { get; set; }

    /// <summary>In ten thousandths, as `ReduceReflectDamage`.</summary>
    public long ReducePierceDamage { get; set; }
    public bool Reflect { get; set; }
    public int ReflectCount { get; set; }
    public long ReduceReflectDamage { get; set; }

    public override SkillData Copy()
    {
        var copy = (ProjectileSkillData)base.Copy();
        copy.ProjectileData = [.. ProjectileData];
        return copy;
    }
}

/// <summary>Thrown at the place where the target stands.</summary>
public sealed class ProjectileTargetSkillData : SkillData
{
    /// <summary>Centimetres a second.</summary>
    public long Speed { get; set; }

    /// <summary>Over the flight's time from 0 to 1, its height in lengths of the flight.</summary>
    public Curve Curve { get; set; } = Curve.Constant(0);
}

/// <summary>One shot's direction in degrees from that of the skill, and where it starts beside the muzzle.</summary>
public readonly struct ProjectileData(float angle, Vector3 offsetPos) : IEquatable<ProjectileData>
{
    private const float Same = 9.9999994e-11f;

    public float Angle { get; init; } = angle;

    public Vector3 OffsetPos { get; init; } = offsetPos;

    public bool Equals(ProjectileData other) =>
        Angle.Equals(other.Angle) && Vector3.DistanceSquared(OffsetPos, other.OffsetPos) < Same;

    public override bool Equals(object? obj) => obj is ProjectileData other && Equals(other);

    public override int GetHashCode() => (23 * 31 + Angle.GetHashCode()) * 31 + OffsetPos.GetHashCode();
}
