using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

// How she comes from one place to another.
public sealed partial class CafeCharacter
{
    /// <summary>Metres a second: so fast do her steps carry her.</summary>
    private const float WalkSpeed = 0.5f;

    /// <summary>A longer way has a pause in it, unless it is nearly over.</summary>
    private const float LongWay = 5, NearlyThere = 1.5f;

    /// <summary>As near may two walking students come to each other.</summary>
    private const float Distance = 0.9f;

    private float elapsedWalkTime, idleStartTimeDuringWalk;
    private bool idleDuringWalk, isPausing;

    /// <summary>The first to walk has the right of way.</summary>
    public int WalkOrder { get; private set; }

    /// <summary>On the free floor nearest to a point of the world.</summary>
    public void PlaceAt(Vector3 place)
    {
        // A student's own body must not keep her away.
        obstacle.Enabled = false;
        agent.Warp(place);
        obstacle.Enabled = !IsFurnitureAttachedState;
    }

    private void Walk()
    {
        StopAction();
        isPausing = false;
        if (!loader.Terrain.TryGetAvailableDestinationPosition(out var cell) || !agent.SetDestination(loader.Terrain.PlaceOf(cell))
            || agent.RemainingDistance < Distance)
        {
            // Not from within her own change of state.
            Do(CoDecideLater());
            return;
        }
        WalkOrder = loader.NextWalkOrder();
        elapsedWalkTime = 0;
        idleDuringWalk = Vector3.Distance(Transform.Position, agent.Destination) > LongWay;
        idleStartTimeDuringWalk = random.Next(2, 6);
        anim.SetBool(MoveSwitch, true);
    }

    private IEnumerator CoDecideLater()
    {
        yield return null;
        state = CafeCharacterState.Idle;
        Decide();
    }

    protected override void Update()
    {
        if (state != CafeCharacterState.Walk || isPausing)
            return;
        elapsedWalkTime += Time.Delta;
        if (!agent.HasPath)
        {
            CharacterState = CafeCharacterState.None;
            Decide();
            return;
        }
        if (idleDuringWalk && elapsedWalkTime > idleStartTimeDuringWalk && agent.RemainingDistance >= NearlyThere)
        {
            idleDuringWalk = false;
            Do(CoPause());
            return;
        }
        if (loader.IsInTheWay(this, Distance) != agent.IsStopped)
            Wait(!agent.IsStopped);
    }

    /// <summary>Stands still on her way; others walk around her meanwhile.</summary>
    private void Wait(bool isWaiting)
    {
        agent.IsStopped = isWaiting;
        obstacle.Enabled = isWaiting;
        anim.SetBool(MoveSwitch, !isWaiting);
    }

    private IEnumerator CoPause()
    {
        isPausing = true;
        Wait(true);
        yield return new WaitSeconds(0.5f);
        if (bubble is { IsIdle: true })
            ShowEmoticon();
        yield return new WaitSeconds(2);
        isPausing = false;
        Wait(false);
    }
}
