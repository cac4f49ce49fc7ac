/*
 * Keeps the Show flag in step with effects on the watched side or sides. Execute calls Start,
 * which subscribes to three battle events: a hit can lead to ShowFever, an expiry or a removal to
 * CheckAllRemoved, which hides the sign once no watched group has a listed effect.
 * CheckTargetMatch filters all three by side. ShowFever also counts the shows and unsubscribes
 * everything when the limit is passed or the event's section is no longer the current one.
 */
using Newtonsoft.Json;

namespace Zorv.Battles;

/// <summary>Shows the fever sign while a watched character has one of the listed effects.</summary>
public sealed class GroundCommandShowFeverUI : GroundSceneCommand
{
    /// <summary>Both bits of `Ally` watch the player's side, that of `Enemy` the other.</summary>
    public TargetSideId TargetSideId;
    public string? ConditionIdToCheckTargetSideEnemy;
    public bool CheckAlreadyAppliedLogicEffect;
    public List<string>? LogicEffectCheckList;

    /// <summary>The sign shows once more than this. Below 0 there is no limit.</summary>
    public int ShowMaxCount;

    private Battle battle = null!;
    private int showCountCurrent;
    private int showFrame;

    [JsonIgnore]
    public bool Show { get; private set; }

    private bool WatchesPlayer => (TargetSideId & TargetSideId.Ally) == TargetSideId.Ally;

    private bool WatchesEnemy => (TargetSideId & TargetSideId.Enemy) != 0;

    public override void Execute(Battle battle)
    {
        base.Execute(battle);
        Start();
    }

    public void Start()
    {
        showCountCurrent = 0;
        battle = Event.Battle;
        // Without a list nothing is subscribed here, which is why the handlers use
        // LogicEffectCheckList with no null check.
        if (LogicEffectCheckList is not { Count: > 0 })
            return;
        // Keeps a second Start from doubling the handlers; removing one that is not there does
        // nothing.
        Unlisten();
        battle.LogicEffectProcessor.LogicEffectHit += LogicEffectProcessor_LogicEffectHit;
        battle.LogicEffectExpired += Battle_LogicEffectExpired;
        battle.BattleEntityRemoved += Battle_BattleEntityRemoved;
        // Runs after subscribing because ShowFever may unsubscribe at once: with ShowMaxCount 0
        // the first show makes the count 1, past the limit.
        if (CheckAlreadyAppliedLogicEffect)
            CheckAlreadyAdded();
    }

    /// <summary>At most once a frame.</summary>
    public void ShowFever(Battle battle)
    {
        if (showFrame == battle.CurrentGameTimeFrame)
            return;
        showFrame = battle.CurrentGameTimeFrame;
        showCountCurrent++;
        Show = true;
        Visualize(battle);
        var isOver = Event.SectionId != GroundEvent.Everywhere && Event.SectionId != battle.Ground.Stage.CurSectionID;
        // With ShowMaxCount 2 the first two shows keep listening and the third, 3 > 2, stops it.
        // Show is already set by then, so that last one is still displayed.
        if (isOver || ShowMaxCount >= 0 && showCountCurrent > ShowMaxCount)
            Unlisten();
    }

    public void HideFever(Battle battle)
    {
        Show = false;
        Visualize(battle);
    }

    public bool CheckTargetMatch(EntityId entityId, bool checkAlive)
    {
        if (battle.FindBattleEntity(entityId) is not BattleEntity entity || checkAlive && !entity.Alive)
            return false;
        var isWatched = entity.GroupTag switch
        {
            GroupTag.Group01 => WatchesPlayer,
            GroupTag.Group02 => WatchesEnemy,
            _ => false,
        };
        // Despite its name the id, when set, narrows the player's side as well.
        return isWatched && (string.IsNullOrEmpty(ConditionIdToCheckTargetSideEnemy)
            || entity.ConditionIdList?.Contains(ConditionIdToCheckTargetSideEnemy) == true);
    }

    public void CheckAlreadyAdded()
    {
        if (WatchesPlayer && HasAnyEffect(battle.PlayerGroup) || WatchesEnemy && HasAnyEffect(battle.EnemyGroup))
            ShowFever(battle);
    }

    public void CheckAllRemoved()
    {
        // The first test matters when neither side is watched: the two negations would then both
        // hold and hide the sign.
        if ((WatchesPlayer || WatchesEnemy)
            && !(WatchesPlayer && HasAnyEffect(battle.PlayerGroup))
            && !(WatchesEnemy && HasAnyEffect(battle.EnemyGroup)))
            HideFever(battle);
    }

    private void LogicEffectProcessor_LogicEffectHit(object? sender, LogicEffectHitEventArgs e)
    {
        if (LogicEffectCheckList!.Contains(e.GroupId!) && CheckTargetMatch(e.TargetId, true))
            ShowFever(battle);
    }

    private void Battle_LogicEffectExpired(object? sender, LogicEffectExpiredEventArgs e)
    {
        // The expired effect itself is not compared with the list; the rescan finds out whether a
        // listed one remains.
        if (CheckTargetMatch(e.TargetId, true))
            CheckAllRemoved();
    }

    private void Battle_BattleEntityRemoved(object? sender, BattleEntityRemovedEventArgs e)
    {
        // The removed entity may be dead, so being alive is not asked.
        if (CheckTargetMatch(e.EntityId, false))
            CheckAllRemoved();
    }

    private void Unlisten()
    {
        battle.LogicEffectProcessor.LogicEffectHit -= LogicEffectProcessor_LogicEffectHit;
        battle.LogicEffectExpired -= Battle_LogicEffectExpired;
        battle.BattleEntityRemoved -= Battle_BattleEntityRemoved;
    }

    private bool HasAnyEffect(CharacterGroup group)
    {
        foreach (var character in group.AliveCharacters)
            if (HasAnyEffect(character))
                return true;
        foreach (var supporter in group.Supporters)
            if (HasAnyEffect(supporter))
                return true;
        return false;
    }

    private bool HasAnyEffect(BattleEntity entity)
    {
        foreach (var effect in LogicEffectCheckList!)
            if (entity.HasLogicEffect(effect))
                return true;
        return false;
    }
}
