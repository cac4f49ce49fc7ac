using System.Numerics;

namespace Zorv.Presentation;

/// <summary>A vehicle that supports a team, with a seat for one of them.</summary>
public class TSSVisual : CharacterVisual
{
    public Transform? CharacterSeat;
    public ForwardVector CharacterSeatForward;

    /// <summary>Who rides it takes part in its fight.</summary>
    internal static bool IsFighting(BehaviorType behavior, ActionState state) =>
        HeroService.IsSkillUseBehavior(behavior) || behavior == BehaviorType.Idle || behavior == BehaviorType.MoveToFormationBeacon && state == ActionState.Phase01;

    /// <summary>Puts somebody onto the seat, looking as it does.</summary>
    internal void Seat(Transform rider)
    {
        var seat = CharacterSeat != null ? CharacterSeat : Transform;
        rider.SetParent(seat);
        rider.LocalPosition = Vector3.Zero;
        rider.Face(AxisOf(seat, CharacterSeatForward));
    }

    internal static Vector3 AxisOf(Transform node, ForwardVector axis) => axis switch
    {
        ForwardVector.Right => node.Right,
        ForwardVector.Up => node.Up,
        ForwardVector.Back => -node.Forward,
        ForwardVector.Left => -node.Right,
        ForwardVector.Down => -node.Up,
        _ => node.Forward,
    };
}
