using System.Numerics;

namespace Zorv.Presentation;

/// <summary>Turns the hips of a fighter to where its attack goes, while its feet still stand as they did.</summary>
public sealed class ZorvRotateBodyIK : FigureStep
{
    /// <summary>Squared: only hips that the attack moves off their feet are turned.</summary>
    private const float Aside = 0.04f;

    private CharacterVisual? visual;

    /// <summary>May come later than the figure itself.</summary>
    private CharacterVisual? Visual => visual is not null ? visual : visual = GetComponent<CharacterVisual>();

    private Transform? bodyBone;
    private Quaternion? rest;
    private float lastAngle, targetAngle, turnSpeed;

    internal override int Order => BodyOrder;

    protected override void OnCreate()
    {
        bodyBone = Utility.FindDeepChild(Transform, "Bip001");
        turnSpeed = ConstData.CombatData.BodyRotateSpeed;
    }

    protected override void Update()
    {
        if (rest is Quaternion turn && bodyBone is Transform hips)
            hips.LocalRotation = turn;
        rest = null;
        var step = Time.Delta * turnSpeed;
        lastAngle += Math.Clamp(targetAngle - lastAngle, -step, step);
    }

    protected internal override void Bend()
    {
        if (bodyBone is not Transform hips
            || Visual is not { Character: { BattleCache: { GameState: BattleLogicState.InProgress } } fighter } shown)
            return;
        if (shown.IsWeaponMounted || fighter.CurrentBehavior != BehaviorType.NormalAttack01
            || fighter.CurrentAction is not { ActionState: not ActionState.Default } || !IsAside(hips))
        {
            lastAngle = 0;
            targetAngle = 0;
            return;
        }
        var (wanted, forward) = (fighter.Direction, Transform.Forward);
        // About the upright axis, from where the figure looks to where it fights.
        targetAngle = -Angles.Between(MathF.Atan2(forward.X, forward.Z) * (180 / MathF.PI),
            MathF.Atan2(wanted.X, wanted.Y) * (180 / MathF.PI));
        rest = hips.LocalRotation;
        hips.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, -lastAngle * (MathF.PI / 180)) * hips.Rotation;
    }

    private bool IsAside(Transform hips)
    {
        var way = hips.Position - Transform.Position;
        return way.X * way.X + way.Z * way.Z > Aside;
    }
}
