/*
 * Carries a character through a logic frame and through its fall and return. Decide refreshes the
 * target and lets the behaviour tree or a forced behaviour settle CurrentBehavior, whose action is
 * then entered; Update moves that action on, counts statuses and removes what has expired.
 * ApplyStatusChange and ApplyImmuneChange commit changes that their processors hold back, and tell
 * listeners. ApplyDamage may add the status Dying or Dead, while EnterDying, EnterDead and Revive
 * strip and restore what goes with life. EnterDead relies on EnterDying having done its share when
 * the character was dying.
 */
namespace Zorv.Battles;

// One logic frame of a character, what hurts it, and how it falls and rises.
public partial class Character
{
    private readonly BehaviorTree behaviorTree = null!;

    /// <summary>Ends come before beginnings. Only a status that takes over what the character does is told of.</summary>
    public void ApplyStatusChange(Battle battle)
    {
        var statuses = StatusProcessor!;
        if (!statuses.HasChanged)
            return;
        // Read before and after the lists are applied: comparing the two shows whether another
        // status has taken control.
        var oldForced = statuses.ForceActionStatus;
        // Both lists are applied before anything reacts to them, so HasStatus below sees the final
        // state. A status that ends and begins again in one frame is in both lists, yet HasStatus
        // is true and its exceptions stay.
        var removed = statuses.ApplyRemove();
        var added = statuses.ApplyAdd();
        var newForced = statuses.ForceActionStatus;
        if (added is not null)
            foreach (var status in added)
            {
                statuses.EnterExecution(status);
                if (oldForced != newForced && status.Status == newForced)
                    StatusAdded?.Invoke(this, new StatusAddedEventArgs(EntityId, status));
            }
        if (removed is null)
            return;
        foreach (var status in removed)
        {
            statuses.LeaveExecution(status);
            // One whose time is over isn't withdrawn by anything else. Where the next one took over at once, its own exceptions count.
            if (status == HeroStatus.ImmuneDamageBySkillType && !HasStatus(status))
                ResetImmuneDamageBySkillTypes();
            else if (status == HeroStatus.Untargetable && !HasStatus(status))
                ResetUntargetableException();
            StatusRemoved?.Invoke(this, new StatusRemovedEventArgs(EntityId, status));
            // Only the end of the status that was in control goes further. If another one controls
            // the character now, it is announced; if none does, the action is interrupted, so that
            // the next decision is free.
            if (status != oldForced)
                continue;
            if (newForced != HeroStatus.None)
                StatusAdded?.Invoke(this, new StatusAddedEventArgs(EntityId, new StatusParams(newForced, false)));
            else
                CurrentAction?.Interrupt();
        }
    }

    public void ApplyImmuneChange()
    {
        var removed = ImmuneProcessor.ApplyRemove();
        var added = ImmuneProcessor.ApplyAdd();
        if (added is not null)
            foreach (var effect in added)
                ImmuneAdded?.Invoke(this, new ImmuneAddedEventArgs(EntityId, effect.InvokerEntityId, effect.TemplateId));
        if (removed is not null)
            foreach (var effect in removed)
                ImmuneRemoved?.Invoke(this, new ImmuneRemovedEventArgs(EntityId, effect.TemplateId));
    }

    public void Decide(Battle battle)
    {
        TargetContainer.Update();
        ThinkByAI(battle);
    }

    /// <summary>
    /// A forced behaviour comes first, then an action under lock, then the free choice of the tree.
    /// An unfinished action that is chosen again simply goes on; entering it anew would restart it.
    /// </summary>
    private void ThinkByAI(Battle battle)
    {
        ArgumentNullException.ThrowIfNull(battle);
        // A rider's fall is like that of the others: nothing else would end it.
        if ((IsInteractWithTSS && Alive) || CurrentBehavior is BehaviorType.Dead or BehaviorType.Retreat or BehaviorType.GroggyDead)
            return;
        // Kept because the tree may change the current action. The comparisons below need the one
        // from before to tell going on from switching.
        var previous = CurrentAction;
        // An order may have ended the move that the jump belonged to.
        IsOnJump &= previous is not null;
        PrevBehavior = CurrentBehavior;
        // A behaviour forced now goes before one that waited for a jump to end.
        var forced = FindForcedBehavior();
        if (forced == BehaviorType.None)
            forced = NextForcedBehavior;
        if (forced != BehaviorType.None)
        {
            if (!IsOnJump)
            {
                Force(battle, forced);
                return;
            }
            // A jump isn't broken off: the forced behaviour waits here, and a later decision takes
            // it up while the jump's action still runs.
            NextForcedBehavior = forced;
        }
        if (ActionLock.IsLocked)
        {
            if (CurrentAction is HeroAction locked && locked.Progress != ActionProgress.Finished && locked == previous)
                return;
            behaviorTree.Behave();
        }
        else
        {
            // During a jump the tree isn't asked, so the behaviour stays the same and the check
            // below lets the running action continue.
            if (!IsOnJump)
                behaviorTree.Behave();
            // The same behaviour with a finished action falls through to Enter, which is how an
            // action repeats.
            if (PrevBehavior == CurrentBehavior)
            {
                if (CurrentAction is HeroAction same && same.Progress != ActionProgress.Finished && same == previous)
                    return;
            }
            else if (previous is { Progress: ActionProgress.Running })
            {
                previous.Interrupt();
            }
        }
        if (CurrentAction is not HeroAction chosen)
            throw new ArgumentException($"영웅이 갖고 있지 않은 행동:{CurrentBehavior}을 행동트리에서 선택했습니다.");
        chosen.Enter(battle);
        NextForcedBehavior = BehaviorType.None;
    }

    private void Force(Battle battle, BehaviorType behavior)
    {
        // PrevBehavior was set from CurrentBehavior just before, so a behaviour already under way
        // isn't entered a second time.
        if (behavior == PrevBehavior)
            return;
        // The interruption must come before CurrentBehavior changes, while CurrentAction is still
        // the old one.
        if (CurrentAction is { Progress: ActionProgress.Running } running)
            running.Interrupt();
        CurrentBehavior = behavior;
        NextForcedBehavior = BehaviorType.None;
        CurrentAction?.Enter(battle);
    }

    public override void Update(Battle battle)
    {
        ArgumentNullException.ThrowIfNull(battle);
        UpdateCurrentAction(battle);
        // The dead no longer count statuses or take lasting damage, but expired effects are
        // removed from them all the same. Counting precedes removal, so what runs out in this
        // frame can leave in it.
        if (!HasStatus(HeroStatus.Dead))
        {
            StatusProcessor!.CountCrowdControlFrame();
            DotProcessor.Update(battle);
        }
        RemoveExpired(battle);
        SkillCardManager?.ProcessSkillCard();
    }

    protected void UpdateCurrentAction(Battle battle)
    {
        if (CurrentAction is { Progress: ActionProgress.Running } action)
            action.Update(battle);
    }

    /// <summary>Turns it further, and counts its statuses and lasting effects.</summary>
    protected void UpdateBody(Battle battle)
    {
        // Unlike Update, this doesn't ask whether the character is dead; that is left to the
        // caller.
        Body.UpdateDirection(battle.GameTime.EngineSecondPerFrame);
        StatusProcessor!.CountCrowdControlFrame();
        DotProcessor.Update(battle);
    }

    protected void RemoveExpired(Battle battle)
    {
        StatProcessor.UpdateExpiry(battle);
        SkillProcessor.RemoveExpired();
        StatusProcessor!.RemoveExpired();
        DotProcessor.RemoveExpired(battle);
        EquipmentProcessor.RemoveExpired();
        ImmuneProcessor.RemoveExpired();
    }

    // Passives.

    public void RegisterPassive(PassiveSkill skill) => PassiveSkillProcessor?.Register(skill);

    public void InitPassive(Battle battle) => PassiveSkillProcessor?.Init(battle);

    public void EnablePassive(Battle battle) => PassiveSkillProcessor?.EnableExecutions(battle);

    public void DisablePassive(Battle battle) => PassiveSkillProcessor?.DisableExecutions(battle);

    public void ClearPassiveOnDead(Battle battle) => PassiveSkillProcessor?.ClearOnDead(battle);

    public void UpdatePassive(Battle battle)
    {
        PassiveSkillProcessor?.Update(battle);
    }

    // Damage and death.

    /// <summary>Gives the damage to report, which for a character that survives everything is more than it lost.</summary>
    public override long ApplyDamage(long damageGiven, BattleEntity? attacker, FontType hitResultType)
    {
        // One that has already fallen takes nothing, and no event is raised.
        if (!Alive)
            return 0;
        var damage = damageGiven;
        if (CurrentShield is ShieldInfo shield)
        {
            // The shield takes the hit first and only the excess goes through. With 100 left, a
            // hit of 130 brings it to -30: 30 goes on to the hit points and the shield is removed.
            // A hit of 100 leaves it at 0 and lets nothing through.
            shield.CurrentHP -= damage;
            damage = 0;
            if (shield.CurrentHP < 0)
            {
                damage = -shield.CurrentHP;
                RemoveShield();
            }
        }
        var loss = Math.Abs(AddHitPoint(-damage));
        var report = CanSurvive ? damage : loss;
        // True only for the hit that crosses zero, so the fall is started once.
        if (HitPointBefore > 0 && HitPoint <= 0)
        {
            if (CanSurvive)
            {
                SetHitPoint(0);
                report = damage;
            }
            else if (HasStatus(HeroStatus.Immortal))
            {
                // Immortal ones are left with 2 points, and the report shrinks to match: from 50
                // points, a loss of 50 is reported as 48.
                SetHitPoint(2);
                report = Math.Max(0, report - 2);
            }
            else
            {
                // Dying has a limited time, Dead the longest an int can hold. The attacker goes
                // along as the source of the status.
                AddStatus(DyingEnabled
                    ? new StatusParams(HeroStatus.Dying, BattleService.MilliSecondToLogicFrame(ConstData.CombatData.DyingTime), attacker,
                        false)
                    : new StatusParams(HeroStatus.Dead, int.MaxValue, attacker, false));
                report = loss;
            }
        }
        // Ending on exactly 1 is raised to 2 as well. From 5 points, a loss of 4 is reported as 3.
        if (HitPoint == 1 && HasStatus(HeroStatus.Immortal))
        {
            SetHitPoint(2);
            report = Math.Max(0, report - 1);
        }
        // Unchanged hit points mean no event and no IsAttacked. A character with CanSurvive that
        // stands at 0 is excepted, so that hits on it are still told.
        if (HitPoint == HitPointBefore && !(CanSurvive && HitPoint == 0))
            return report;
        // CanUseAutoSkill reads this: one that was attacked may use skill cards without the target
        // being near.
        IsAttacked = true;
        OnDamaged(new BattleEntityDamagedEventArgs(attacker?.EntityId ?? EntityId.Invalid, EntityId, report, hitResultType));
        return report;
    }

    /// <summary>
    /// Derived from the registered actions, so registering the dying action is what turns a deadly
    /// hit into Dying rather than Dead.
    /// </summary>
    public bool DyingEnabled => ActionTable.ContainsKey((BehaviorType.Dying, false));

    public void EnableDying()
    {
        RegisterActionForAllCases(new DyingAction(this));
        RegisterActionForAllCases(new RetreatAction(this));
        StatusProcessor!.EnableDying();
    }

    public void EnterDying(BattleEntity? killer, int duration)
    {
        ClearTargetAndSkillCommandInfo();
        if (ActionTable.TryGetValue((BehaviorType.Dying, false), out var action) && action is DyingAction dying)
        {
            // The action must know killer and duration before it is entered.
            dying.Attacker = killer;
            dying.Duration = duration;
        }
        LoseEffects();
        DeadFrame = BattleCache?.CurrentFrame ?? -1;
        DyingStarted?.Invoke(this, new KillEventArgs(DeadFrame, killer?.EntityId ?? EntityId.Invalid, EntityId));
    }

    public virtual void EnterDead(EntityId killerId)
    {
        DeadFrame = BattleCache?.CurrentFrame ?? -1;
        Died?.Invoke(this, new KillEventArgs(DeadFrame, killerId, EntityId));
        // After Dying, EnterDying has already done both. Died is raised before this, so listeners
        // still find the effects of one that falls at once.
        if (!HasStatus(HeroStatus.Dying))
        {
            LoseEffects();
            ClearTargetAndSkillCommandInfo();
        }
        if (BattleCache is not Battle battle)
            return;
        PassiveSkillProcessor.ClearOnDead(battle);
        LeaveBattleUnheard(battle);
    }

    private void LoseEffects()
    {
        // Only what can expire goes from stats, skills and equipment, whereas lasting damage is
        // cleared altogether.
        StatProcessor.ClearExpirable();
        SkillProcessor.ClearExpirable();
        EquipmentProcessor.ClearExpirable();
        DotProcessor.Clear(BattleCache);
        CharacterGroup?.ReleaseConcentratedTarget(this);
    }

    /// <summary>
    /// Needs BattleCache to be set. One called back with hit points left keeps them.
    /// </summary>
    public void Revive()
    {
        if (HitPoint < 1)
            InitHitPoint();
        CurrentAction?.Interrupt();
        CurrentAction = null;
        // Covers ten slots of each kind in both forms, and relies on their enum values being
        // consecutive.
        for (var i = 0; i < 10; i++)
            foreach (var slot in new[] { SkillSlot.PublicSkill01 + i, SkillSlot.ExSkill01 + i })
            {
                SkillProcessor.FindAutoUseCheck(slot, false)?.ResetTriggerCountAndCondition();
                SkillProcessor.FindAutoUseCheck(slot, true)?.ResetTriggerCountAndCondition();
            }
        // The passives were cleared at death, so they are initialised again before their
        // executions are enabled.
        PassiveSkillProcessor.Init(BattleCache);
        PassiveSkillProcessor.EnableExecutions(BattleCache);
        ClearTargetAndSkillCommandInfo();
        CurrentForceMoveCommandInfo = null;
        // A parry that came as it fell was never taken up, and nothing would take it back.
        if (!HasStatus(HeroStatus.ImmuneDamageBySkillType))
            ResetImmuneDamageBySkillTypes();
        DeadFrame = -1;
        // A character called back without having died hears it already.
        LeaveBattleUnheard(BattleCache);
        HearBattle(BattleCache);
        Revived?.Invoke(this, new HeroReviveEventArgs(BattleCache.CurrentFrame, EntityId, this));
        // The cover behind which it fell forgot it then, and would never let it go: it takes its place anew.
        Uncover();
        SetNearestGroundNode(NearestGroundNode);
    }
}
