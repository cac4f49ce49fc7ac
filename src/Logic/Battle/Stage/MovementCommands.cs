/*
 * Gives characters orders to move to a shifted datum point, to stay where they are, or to go to a
 * spawn point found by its command id. Each command builds a `ForceMoveCommandInfo` per character
 * and hands it over; the walking itself happens elsewhere. Only the move to a ground point can
 * hold up its event: it sets `Progress` and a routine clears it once the characters have started
 * or arrived.
 */
using System.Collections;

namespace Zorv.Battles;

// Commands that move characters. Their orders outrank those of skills.

public sealed class GroundCommandForceMoveToFormationBeacon : GroundCommand
{
    public bool IsInstantMove;
    public bool IsInterruptCurrentAction;

    /// <summary>Everybody keeps his distance from the datum point while the point itself moves.</summary>
    public bool KeepRelativePosition;
    public Vec2 DatumPointBeforeMove;
    public Vec2 DatumPointAfterMove;

    public override void Execute(Battle battle)
    {
        // Loops over a copy, so a change to the active list while orders are given can't break the
        // loop.
        foreach (var character in battle.PlayerGroup.ActiveCharacters.ToArray())
        {
            if (character.IsNPC || !character.IsMobile)
                continue;
            // Only a relative move has a node, the one nearest to the new datum point that this
            // character can pass. Otherwise the order carries null.
            var node = KeepRelativePosition ? battle.Ground.Grid.FindNearestCanStayNode(DatumPointAfterMove, character.PassableNodeType)
                : null;
            // Measured from where he stands now: at (3, 2) with the old datum point at (1, 1) the
            // offset is (2, 1).
            var offset = KeepRelativePosition ? character.Position2D - DatumPointBeforeMove : Vec2.Zero;
            character.SetCurrentForceMoveCommandInfo(new ForceMoveCommandInfo(battle, node!, ForceMoveCommandInfo.PriorityGroundCommand,
                IsInstantMove, IsInterruptCurrentAction, KeepRelativePosition, offset));
        }
    }
}

/// <summary>Everybody holds his place.</summary>
public sealed class GroundCommandResetForceMoveToFormationBeaconCommand : GroundCommand
{
    public bool IsInstantMove;
    public bool IsInterruptCurrentAction;

    public override void Execute(Battle battle)
    {
        // The target is the node each one is nearest to already, which is what makes him hold his
        // place.
        foreach (var character in battle.PlayerGroup.ActiveCharacters.ToArray())
            character.SetCurrentForceMoveCommandInfo(new ForceMoveCommandInfo(battle, character.NearestGroundNode!,
                ForceMoveCommandInfo.PriorityGroundCommand, IsInstantMove, IsInterruptCurrentAction, false, Vec2.Zero));
    }
}

public sealed class GroundCommandForceMoveToGroundPoint : GroundCommand
{
    public bool IsInstantMove;
    public bool IsInterruptCurrentAction;
    public string? PointCommandID;
    public bool IsCommandWaitForMoveStart;
    public bool IsCommandWaitForMoveEnd;

    private List<Character>? charactersToWaitList;

    public override void Execute(Battle battle)
    {
        // The command can be executed again, so the list of an earlier run must not be filled
        // further.
        charactersToWaitList = null;
        if (IsCommandWaitForMoveStart || IsCommandWaitForMoveEnd)
        {
            // Both flags must be set before `Execute` returns, because the event tests them right
            // afterwards and would otherwise go straight to the next command.
            charactersToWaitList = [];
            WaitExecuteEnd = true;
            Progress = true;
        }
        foreach (var character in SelectCharacters())
            Send(battle, character);
        // The list is passed along, so a later `Execute` that replaces the field doesn't change
        // whom this routine waits for.
        if (charactersToWaitList != null)
            Run(CoWait(charactersToWaitList));
    }

    /// <summary>The point may lie in any section; without one the character keeps no order.</summary>
    private void Send(Battle battle, Character character)
    {
        var nodeType = character is TSSCharacter || character.IsAirUnit ? GroundNodeType.TSSOnly : GroundNodeType.WalkAble;
        foreach (var section in battle.Ground.Stage.Sections)
        {
            if (section.AllEnemySpawnPoints.Find(point => point.CommandIdList.Contains(PointCommandID!)) is not SpawnPointBase point)
            {
                // Clears an older ground order for each section without the point. A later section
                // that has it then sets the new one, and the first match ends the search.
                character.ClearCurrentForceMoveCommandInfo(ForceMoveCommandInfo.PriorityGroundCommand);
                continue;
            }
            var node = battle.Ground.Grid.FindNearestCanStayNode(point.Position, nodeType)!;
            character.SetCurrentForceMoveCommandInfo(new ForceMoveCommandInfo(battle, node, ForceMoveCommandInfo.PriorityGroundCommand,
                IsInstantMove, IsInterruptCurrentAction, false, Vec2.Zero));
            charactersToWaitList?.Add(character);
            return;
        }
    }

    private IEnumerator CoWait(List<Character> characters)
    {
        // Each wait lets at least one step pass before it looks. With both flags set the start is
        // awaited first, then the arrival. An empty list passes at once, so nobody to wait for
        // costs one step per wait.
        if (IsCommandWaitForMoveStart)
            do
                yield return WaitForPreUpdate.Next;
            while (!characters.TrueForAll(HasStarted));
        if (IsCommandWaitForMoveEnd)
            do
                yield return WaitForPreUpdate.Next;
            while (!characters.TrueForAll(HasArrived));
        Progress = false;
    }

    /// <summary>
    /// Having no order any more counts as started, and so does being dead; otherwise one such
    /// character would hold up the event for good.
    /// </summary>
    private static bool HasStarted(Character character) =>
        character.CurrentForceMoveCommandInfo is null || character.CurrentBehavior == BehaviorType.MoveToFormationBeacon
        || IsDead(character);

    /// <summary>
    /// Compares with the order he has now, so if another has replaced the one given here, its
    /// target is what counts.
    /// </summary>
    private static bool HasArrived(Character character) =>
        character.CurrentForceMoveCommandInfo is not ForceMoveCommandInfo order || order.TargetNode == character.NearestGroundNode
        || IsDead(character);

    private static bool IsDead(Character character) => character.HasStatus(HeroStatus.Dead);
}
