namespace Zorv.Presentation;

/// <summary>What an effect is placed at.</summary>
public enum EffectPositionSource
{
    None,
    Invoker,
    Target,
    Position,

    /// <summary>The middle of the living of one side.</summary>
    AllyBack,
    EnemyBack,
    WorldPosition,
    ProjectileEntity,
    ProjectileDestination,
}

/// <summary>Where it looks.</summary>
public enum AlignDirection
{
    None,
    EffectBone,
    Target,
    Caster,
    TargetToCaster,
    CasterToTarget,
    EntityDirection,
}

/// <summary>Where an effect plays and how it is turned.</summary>
[WireNamespace("Zorv.Visual.Data")]
public struct PositionSetting : IEquatable<PositionSetting>
{
    private const float SamePlaceSquared = 9.99999944e-11f;

    public static readonly PositionSetting Empty;

    public EffectPositionSource PositionSource;
    public EffectBone BoneName;
    public string? BoneNameCustom;
    public Vec3 WorldPosition;

    /// <summary>In the frame of what it is placed at.</summary>
    public Vec3 PositionOffset;

    /// <summary>Between these, an offset is drawn and added.</summary>
    public Vec3 RandomPositionOffsetMin;
    public Vec3 RandomPositionOffsetMax;

    /// <summary>In degrees, upon the chosen direction.</summary>
    public Vec3 AlignRotationOffset;
    public AlignDirection AlignDirection;
    public bool IsAttachToTarget;
    public bool IsKeepDirectionUnchanged;
    public bool UpdateDirectionEveryFrame;

    /// <summary>The bone's free name counts for nothing.</summary>
    public readonly bool Equals(PositionSetting other) =>
        PositionSource == other.PositionSource && BoneName == other.BoneName && IsSame(PositionOffset, other.PositionOffset)
        && IsSame(RandomPositionOffsetMin, other.RandomPositionOffsetMin) && IsSame(RandomPositionOffsetMax, other.RandomPositionOffsetMax)
        && IsSame(AlignRotationOffset, other.AlignRotationOffset) && IsAttachToTarget == other.IsAttachToTarget
        && IsKeepDirectionUnchanged == other.IsKeepDirectionUnchanged
        && UpdateDirectionEveryFrame == other.UpdateDirectionEveryFrame && AlignDirection == other.AlignDirection
        && IsSame(WorldPosition, other.WorldPosition);

    public override readonly bool Equals(object? obj) => obj is PositionSetting other && Equals(other);

    public override readonly int GetHashCode() =>
        HashFold.Of((int)PositionSource, (int)BoneName, PositionOffset.GetHashCode(), RandomPositionOffsetMin.GetHashCode(),
        RandomPositionOffsetMax.GetHashCode(), IsAttachToTarget ? 1 : 0, IsKeepDirectionUnchanged ? 1 : 0,
        AlignRotationOffset.GetHashCode(), (int)AlignDirection, WorldPosition.GetHashCode());

    public static bool operator ==(PositionSetting a, PositionSetting b) => a.Equals(b);

    public static bool operator !=(PositionSetting a, PositionSetting b) => !a.Equals(b);

    private static bool IsSame(Vec3 a, Vec3 b) => (a - b).SqrMagnitude < SamePlaceSquared;
}
