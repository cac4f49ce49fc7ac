/*
 * Turns an effect's position setting and its scene into a position, a forward vector and, where a
 * bone was found, a transform to hang from. GetPositionSettingApplied draws the random scatter and
 * passes it to the private method for that kind of place. That method finds a base point and a
 * direction, adds the offsets in the frame of that direction and lets GetEffectForward choose the
 * facing. Where the caster or start point it depends on is missing, it answers with Nowhere.
 * Nothing is stored between calls.
 */
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>Where an effect plays.</summary>
public static class EffectPlacement
{
    /// <summary>Out of every camera's sight.</summary>
    private static readonly (Vector3, Vector3, Transform?) Nowhere = (new(-10000), Vector3.One, null);

    /// <summary>
    /// Below this length a vector counts as having no direction. Unit compares it with a length,
    /// Frame its square with a squared length, so both cut off at the same point.
    /// </summary>
    private const float Shortest = 1e-5f;

    public static (Vector3 Position, Vector3 Forward, Transform? Parent) GetPositionSettingApplied(in PositionSetting setting,
        EffectScene scene)
    {
        // Drawn before the switch, so each call takes one sample whatever the source. It is still
        // unrotated; the chosen method turns it into its own frame. Sources not named below,
        // Invoker among them, use the caster's bone.
        var scatter = SceneRandom.Between(setting.RandomPositionOffsetMin, setting.RandomPositionOffsetMax);
        return setting.PositionSource switch
        {
            EffectPositionSource.Target => AtBone(setting, scene, scene.Target, scatter),
            EffectPositionSource.Position => OnGround(setting, scene, scatter),
            EffectPositionSource.AllyBack or EffectPositionSource.EnemyBack => AtTeam(setting, scene, scatter),
            EffectPositionSource.WorldPosition => InWorld(setting, scene, scatter),
            EffectPositionSource.ProjectileEntity => AtEntity(setting, scene, scatter),
            EffectPositionSource.ProjectileDestination => AtDestination(setting, scene, scatter),
            _ => AtBone(setting, scene, scene.Caster, scatter),
        };
    }

    private static (Vector3, Vector3, Transform?) AtBone(in PositionSetting setting, EffectScene scene, EntityVisual? owner,
        Vector3 scatter)
    {
        // A caster is needed even when the bone is the target's, because its heading and position
        // go into the facing.
        if (scene.Caster is not EntityVisual caster || caster == null || GetBoneTransform(setting.BoneName, owner) is not Transform bone)
            return Nowhere;
        var forward = bone.Forward;
        // Target first, then the given point, then the caster's own position. In the last case the
        // two ends coincide and Unit makes the caster-to-target directions zero.
        var targetPoint = PointOf(scene.Target) ?? scene.TargetPosition ?? caster.Transform.Position;
        return (Place(bone.Position, forward, setting, scatter, scene),
            GetEffectForward(setting, scene, forward, UsualForward(scene, caster), forward, Heading(caster), caster.Transform.Position,
                targetPoint), bone);
    }

    private static (Vector3, Vector3, Transform?) OnGround(in PositionSetting setting, EffectScene scene, Vector3 scatter)
    {
        // Turns a caster that compares equal to null into a real null, since ?. and "is null"
        // below look at the bare reference.
        var caster = scene.Caster != null ? scene.Caster : null;
        var origin = caster?.Transform.Position ?? Vector3.Zero;
        var point = scene.TargetPosition ?? origin;
        // Height is dropped, so (2,0,1) to (5,3,5) gives (3,0,4). With no target position the way
        // is zero and Frame applies no rotation.
        var way = Flat(point - origin);
        var placed = Place(point, way, setting, scatter, scene);
        // Without a caster the effect faces along its own offset from the point. With one, the
        // target directions lead back to the caster, hence -way.
        return (placed, caster is null ? placed - point
            : GetEffectForward(setting, scene, way, -way, -way, Heading(caster), origin, placed), null);
    }

    private static (Vector3, Vector3, Transform?) AtTeam(in PositionSetting setting, EffectScene scene, Vector3 scatter)
    {
        if (scene.Caster is not EntityVisual caster || caster == null)
            return Nowhere;
        var origin = caster.Transform.Position;
        // Any other visual, or one whose entity is null, gives a null entity and is placed at the
        // caster's own position below.
        var (entity, battle) = caster switch
        {
            CharacterVisual { Character: Character fighter } => (fighter, fighter.BattleCache),
            SupportActorVisual { SupportActor: SupportActor supporter } => ((BattleEntity)supporter, supporter.Battle),
            _ => (null, null),
        };
        var aim = PointOf(scene.Target) ?? scene.TargetPosition ?? origin;
        if (entity is null)
            return (Place(origin, caster.Transform.Forward, setting, scatter, scene),
                GetEffectForward(setting, scene, Heading(caster), Heading(caster), Heading(caster), Heading(caster), origin, aim), null);
        var kind = setting.PositionSource == EffectPositionSource.AllyBack ? SpawnPositionTypes.AliveAllyCenter
            : SpawnPositionTypes.AliveEnemyCenter;
        // Without a range nothing is drawn from the battle's own chance.
        Vector3 middle = MathHelper.ConvertToVisual(TransformCalculator.GetSpawnPosition(battle!, entity, kind, entity.TargetPosition,
            Vec2.Zero, 0, null, Vec2.Zero));
        // Runs from the team's middle to the aim, height included, and serves as the frame for the
        // offsets as well as the facing.
        var way = aim - middle;
        return (Place(middle, way, setting, scatter, scene), GetEffectForward(setting, scene, way, way, way, Heading(caster), origin, aim),
            null);
    }

    private static (Vector3, Vector3, Transform?) InWorld(in PositionSetting setting, EffectScene scene, Vector3 scatter)
    {
        var caster = scene.Caster != null ? scene.Caster : null;
        var heading = caster is null ? new Vector3(1, 0, 1) : Heading(caster);
        var origin = caster?.Transform.Position ?? Vector3.Zero;
        // The target's own forward, else the way from the aimed point back to the caster, else the
        // reverse of the heading. A missing caster counts as standing at zero with heading
        // (1,0,1).
        var forward = scene.Target != null ? scene.Target.Transform.Forward
            : scene.TargetPosition is Vector3 point ? origin - point : -heading;
        // This source adds the scatter alone; PositionOffset and Spread play no part.
        return (setting.WorldPosition + Vector3.Transform(scatter, Frame(forward)),
            GetEffectForward(setting, scene, heading, forward, forward, heading, origin,
                PointOf(scene.Target) ?? scene.TargetPosition ?? origin), null);
    }

    private static (Vector3, Vector3, Transform?) AtEntity(in PositionSetting setting, EffectScene scene, Vector3 scatter)
    {
        var bone = scene.ChainSpawner != null ? GetBoneTransform(setting.BoneName, scene.ChainSpawner) : null;
        // The chain spawner's bone wins, then the entity's position, then the target. That bone is
        // also the parent, so an effect placed from either of the others hangs from nothing.
        if ((bone?.Position ?? scene.EntityPosition ?? PointOf(scene.Target)) is not Vector3 start)
            return Nowhere;
        var way = Flat((scene.TargetPosition ?? PointOf(scene.Target) ?? start) - start);
        var placed = Place(start, way, setting, scatter, scene);
        return (placed, scene.Caster is EntityVisual caster && caster != null
            ? GetEffectForward(setting, scene, way, -way, -way, Heading(caster), caster.Transform.Position, placed) : placed - start, bone);
    }

    private static (Vector3, Vector3, Transform?) AtDestination(in PositionSetting setting, EffectScene scene, Vector3 scatter)
    {
        if (scene.Caster is not EntityVisual caster || caster == null)
            return Nowhere;
        // The offsets follow the entity's level flight direction, and Spread is not added here.
        var way = Flat(scene.EntityForward);
        var placed = scene.Destination + Vector3.Transform(scatter + setting.PositionOffset, Frame(way));
        return (placed, GetEffectForward(setting, scene, way, -way, -way, Heading(caster), caster.Transform.Position, placed), null);
    }

    /// <summary>
    /// Scatter and offset turn with forward, while the ball of Spread is added in world axes. With
    /// Spread at 0 no ball sample is drawn.
    /// </summary>
    private static Vector3 Place(Vector3 from, Vector3 forward, in PositionSetting setting, Vector3 scatter, EffectScene scene) =>
        from + Vector3.Transform(scatter + setting.PositionOffset, Frame(forward))
        + (scene.Spread > 0 ? SceneRandom.InBall() * scene.Spread : Vector3.Zero);

    /// <summary>
    /// Each caller supplies its own axis, target, bone and invoker directions; the setting picks
    /// one, and AlignRotationOffset then turns it. AlignDirection.None takes the axis. The two ways
    /// between caster and target become unit length, so (0,0,0) to (3,0,4) gives (0.6,0,0.8); the
    /// others keep the length they came with.
    /// </summary>
    private static Vector3 GetEffectForward(in PositionSetting setting, EffectScene scene, Vector3 axis, Vector3 target, Vector3 targetBone,
        Vector3 invoker, Vector3 casterPosition, Vector3 targetPosition)
    {
        var way = setting.AlignDirection switch
        {
            AlignDirection.EffectBone => targetBone,
            AlignDirection.Target => target,
            AlignDirection.Caster => invoker,
            AlignDirection.TargetToCaster => Unit(casterPosition - targetPosition),
            AlignDirection.CasterToTarget => Unit(targetPosition - casterPosition),
            AlignDirection.EntityDirection => scene.EntityForward,
            _ => axis,
        };
        return Vector3.Transform(way, Angles.FromEuler(setting.AlignRotationOffset));
    }

    /// <summary>
    /// The target's own forward, else from the aimed point towards the caster, else against the
    /// caster's forward, as if a target stood face to face with it.
    /// </summary>
    private static Vector3 UsualForward(EffectScene scene, EntityVisual caster) =>
        scene.Target != null ? scene.Target.Transform.Forward
        : scene.TargetPosition is Vector3 point ? caster.Transform.Position - point : -caster.Transform.Forward;

    private static Vector3? PointOf(EntityVisual? visual) => visual != null ? visual.Transform.Position : null;

    /// <summary>Where the battle has her look.</summary>
    private static Vector3 Heading(EntityVisual visual) =>
        visual.BattleEntity is BattleEntity entity ? MathHelper.ConvertToVisual(entity.Direction) : visual.Transform.Forward;

    private static Vector3 Flat(Vector3 way) => way with { Y = 0 };

    /// <summary>
    /// Normalizing a zero vector would give NaN, so one that is too short comes back as zero.
    /// </summary>
    private static Vector3 Unit(Vector3 way) => way.Length() > Shortest ? Vector3.Normalize(way) : Vector3.Zero;

    /// <summary>
    /// Squares are compared to spare the root. A direction that is too short gives the identity,
    /// and offsets then lie along the world axes.
    /// </summary>
    private static Quaternion Frame(Vector3 forward) =>
        forward.LengthSquared() > Shortest * Shortest ? Angles.Look(forward) : Quaternion.Identity;

    /// <summary>Only fighters have bones that effects know; all others are one whole. A bone that is missing is her body.</summary>
    public static Transform? GetBoneTransform(EffectBone boneName, EntityVisual? target)
    {
        if (target == null)
            return null;
        if (target is not CharacterVisual fighter || boneName == EffectBone.None)
            return target.Transform;
        var bone = boneName switch
        {
            EffectBone.Shot => fighter.ShotBone,
            EffectBone.Head => fighter.HeadBone,
            EffectBone.Shot2 => fighter.Shot2Bone,
            EffectBone.Shot3 => fighter.Shot3Bone,
            EffectBone.Extra => fighter.ExtraBone,
            EffectBone.Extra2 => fighter.Extra2Bone,
            EffectBone.Extra3 => fighter.Extra3Bone,
            _ => fighter.BodyBone,
        };
        // Falls back in steps: the wanted bone, the body bone, the fighter's own transform.
        return bone != null ? bone.Transform : fighter.BodyBone != null ? fighter.BodyBone.Transform : fighter.Transform;
    }
}
