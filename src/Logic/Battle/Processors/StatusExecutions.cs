/*
 * Translates statuses into actions on the character that bears them, one class for each status.
 * Enter receives the parameters of the status and mostly hands them to a method of the owner;
 * Leave clears the remembered source or takes back what Enter did. Statuses whose source matters
 * later store it with CacheSource. Taunting is the most involved: it keeps the owner's list of
 * taunters in step with the status holders and with deaths and removals in the battle.
 */
namespace Zorv.Battles;

/// <summary>What a status does to its bearer when it begins and when it ends.</summary>
public abstract class StatusExecution(Character owner)
{
    public Character Owner { get; } = owner;
    public EntityId InvokerId { get; set; }
    public int SourceId { get; set; }
    public int Duration { get; set; }

    public abstract void Enter(in StatusParams args);

    /// <summary>
    /// Puts the remembered source back to nothing, so that an ended status no longer points to its
    /// sender.
    /// </summary>
    public virtual void Leave()
    {
        SourceId = 0;
        Duration = 0;
        InvokerId = EntityId.Invalid;
    }

    protected void CacheSource(in StatusParams args)
    {
        InvokerId = args.InvokerId;
        SourceId = args.SkillId;
        Duration = args.Duration;
    }
}

public sealed class KnockbackExecution(Character owner) : StatusExecution(owner)
{
    public override void Enter(in StatusParams args) =>
        Owner.SetKnockbackActionProperty(args.Duration, args.ForceMove.Direction, args.ForceMove.Distance, args.ForceMove.Transition);
}

public sealed class PullingExecution(Character owner) : StatusExecution(owner)
{
    public override void Enter(in StatusParams args) =>
        Owner.SetPullingActionProperty(args.Duration, args.ForceMove.Direction, args.ForceMove.Distance, args.ForceMove.Transition);
}

public sealed class CharmedExecution(Character owner) : StatusExecution(owner)
{
    public override void Enter(in StatusParams args)
    {
        CacheSource(args);
        // ParameterNumber is 0 when the parameter is missing or is not a whole number.
        Owner.SetCharmedActionProperty(args.Duration, args.ParameterNumber, args.InvokerId);
    }
}

public sealed class FearedExecution(Character owner) : StatusExecution(owner)
{
    public override void Enter(in StatusParams args)
    {
        CacheSource(args);
        Owner.SetFearActionProperty(args.Duration, args.ParameterNumber, args.InvokerId);
    }
}

public sealed class PolymorphExecution(Character owner) : StatusExecution(owner)
{
    public override void Enter(in StatusParams args) => Owner.SetWanderActionProperty(args.Duration);
}

public sealed class DeadExecution(Character owner) : StatusExecution(owner)
{
    public override void Enter(in StatusParams args) => Owner.EnterDead(args.InvokerId);

    public override void Leave()
    {
        // The source is cleared first, so it is already gone when Revive runs.
        base.Leave();
        Owner.Revive();
    }
}

public sealed class DyingExecution(Character owner) : StatusExecution(owner)
{
    public override void Enter(in StatusParams args) => Owner.EnterDying(args.Invoker, args.Duration);
}

public sealed class ExiledExecution(Character owner) : StatusExecution(owner)
{
    /// <summary>
    /// This constructor gives the status no end, so it lasts until Leave removes it.
    /// </summary>
    public override void Enter(in StatusParams args) => Owner.AddStatus(new StatusParams(HeroStatus.Untargetable, false));

    public override void Leave() => Owner.RemoveStatus(HeroStatus.Untargetable);
}

public sealed class SliencedExecution(Character owner) : StatusExecution(owner)
{
    public override void Enter(in StatusParams args)
    {
        // Only an EX skill in progress is broken off; other behaviours run on.
        if (HeroService.IsExSkillUseBehavior(Owner.CurrentBehavior))
            Owner.CurrentAction?.Interrupt();
    }
}

/// <summary>Every taunt stands in its bearer's list with the holder that keeps it up; the newest one counts.</summary>
public sealed class TauntedExecution(Character owner) : StatusExecution(owner)
{
    public override void Enter(in StatusParams args)
    {
        CacheSource(args);
        // Both events can leave the owner with a taunter that is no longer alive, and Leave takes
        // the handlers off again.
        Owner.BattleCache.CharacterDied += Battle_CharacterDied;
        Owner.BattleCache.BattleEntityRemoved += Battle_BattleEntityRemoved;
        // The holder must already be in the status processor when Enter runs, because the new
        // taunt is tied to it. Without a taunter or a free holder, no taunt is listed and the
        // owner's action goes on.
        if (Owner.BattleCache.FindBattleEntity(args.InvokerId) is not BattleEntity taunter
            || FindFreeHolder() is not ExpirableObjectHolder<StatusResult> holder)
            return;
        // A skill order still waiting is dropped along with its target, so that it does not
        // compete with the taunt.
        if (Owner.CurrentSkillCommandInfo is not null)
            Owner.ClearTargetAndSkillCommandInfo();
        if (HeroService.IsExSkillUseBehavior(Owner.CurrentBehavior) || HeroService.IsPublicSkillUseBehavior(Owner.CurrentBehavior))
            Owner.CurrentAction?.Interrupt();
        // A taunter stands in the list once. If it holds A and B and A taunts again, it becomes B,
        // A, which makes A the newest.
        Owner.TauntBattleEntityList.RemoveAll(taunt => taunt.Source == taunter);
        Owner.TauntBattleEntityList.Add((holder, taunter));
    }

    /// <summary>
    /// Free means that no listed taunt has claimed the holder yet. Holders are compared by
    /// reference because the results of two taunts from the same skill are equal by value.
    /// </summary>
    private ExpirableObjectHolder<StatusResult>? FindFreeHolder() => Owner.StatusProcessor!.Find(holder =>
        holder.Value.Status == HeroStatus.Taunted && !Owner.TauntBattleEntityList.Exists(taunt => ReferenceEquals(taunt.Holder, holder)));

    public override void Leave()
    {
        base.Leave();
        Owner.BattleCache.CharacterDied -= Battle_CharacterDied;
        Owner.BattleCache.BattleEntityRemoved -= Battle_BattleEntityRemoved;
        // Other taunts may still run, so only those whose holder has left RuntimeStatus are
        // dropped. The holder has to be gone from there before Leave is called.
        Owner.TauntBattleEntityList.RemoveAll(taunt =>
            !Owner.StatusProcessor!.RuntimeStatus.Exists(holder => ReferenceEquals(holder, taunt.Holder)));
    }

    private void Battle_CharacterDied(object? sender, KillEventArgs e) => ForgetDead();

    private void Battle_BattleEntityRemoved(object? sender, BattleEntityRemovedEventArgs e) => ForgetDead();

    private void ForgetDead()
    {
        // The event's arguments are not needed: the whole list is checked for sources that are no
        // longer alive.
        Owner.TauntBattleEntityList.RemoveAll(taunt => !taunt.Source.Alive);
        // With no taunter left there is nobody to attack, so the status ends before its time. If
        // one of two is still alive, the status stays.
        if (Owner.TauntBattleEntityList.Count == 0)
            Owner.RemoveStatus(HeroStatus.Taunted);
    }
}
