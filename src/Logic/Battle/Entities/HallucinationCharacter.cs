/*
 * Mirrors the actions of the character that summoned it, choosing its own targets from where it
 * stands. SetSummonerInfo subscribes to the summoner's action changes and to the logic effects of
 * the battle; from then on those two handlers drive it. An action change is copied, aimed and
 * entered, and a status or form effect that hits the summoner is applied here too. Its own
 * behavior tree only handles the entrance and falls back to idling, and direct skill commands are
 * ignored. ProcessSummonTimeOut ends it and takes both handlers off again.
 */
namespace Zorv.Battles;

/// <summary>Does what its summoner does.</summary>
public sealed class HallucinationCharacter : SummonedCharacter
{
    public HallucinationCharacter()
    {
    }

    public HallucinationCharacter(Battle battle, EntityId id, CharacterExcel characterExcel, BattleEntityStat characterStat,
        CharacterAIExcel aiPattern, long duration, WeaponSetting weaponSetting, GearSetting gearSetting)
        : base(battle, id, characterExcel, characterStat, aiPattern, duration, weaponSetting, gearSetting)
    {
    }

    public Character? SummonerCharacter { get; private set; }

    /// <summary>
    /// With a summoner that is no Character the base data is still set, but nothing is subscribed,
    /// so it copies nothing and idles until its time runs out.
    /// </summary>
    public override void SetSummonerInfo(BattleEntity summoner, int skillId, int index, bool destroyAlreadyExists,
        AreaSpawner? initialAreaSpawner)
    {
        base.SetSummonerInfo(summoner, skillId, index, destroyAlreadyExists, initialAreaSpawner);
        SummonerCharacter = summoner as Character;
        if (SummonerCharacter is null)
            return;
        SummonerCharacter.ActionChanged += Summoner_ActionChanged;
        BattleCache.LogicEffectProcessor.LogicEffectHit += LogicEffectProcessor_LogicEffectHit;
    }

    protected override BehaviorNode BuildDefaultBehaviorTree() =>
        new Selector(new Conditional(CheckAndSetAppearOn), new Conditional(ProcessCopyCat));

    /// <summary>
    /// Goes back to Idle only when there is no behavior or the action has finished, so a copied
    /// action that is still running is left to end.
    /// </summary>
    private bool ProcessCopyCat()
    {
        if (CurrentBehavior == BehaviorType.None || IsCurrentActionFinished)
            SetBehavior(BehaviorType.Idle);
        return true;
    }

    /// <summary>
    /// Left empty because its actions come from Summoner_ActionChanged alone; a command from
    /// elsewhere would break the mirroring.
    /// </summary>
    public override void SetSkillCommand(BattleEntity? targetBattleEntity, Vec3 targetPosition, Vec3 targetDirection, SkillSlot slot,
        bool autoTargeting, int extraCostUsed)
    {
    }

    /// <summary>
    /// Calls UpdateSummoned directly and so leaves out the distance check of the base class, which
    /// would move it beside the group.
    /// </summary>
    public override void Update(Battle battle)
    {
        ArgumentNullException.ThrowIfNull(battle);
        UpdateSummoned(battle);
    }

    /// <summary>
    /// May run more than once, from the countdown and from the summoner's death; removing a handler
    /// that is already gone does nothing.
    /// </summary>
    protected override void ProcessSummonTimeOut()
    {
        base.ProcessSummonTimeOut();
        if (SummonerCharacter is null)
            return;
        SummonerCharacter.ActionChanged -= Summoner_ActionChanged;
        BattleCache.LogicEffectProcessor.LogicEffectHit -= LogicEffectProcessor_LogicEffectHit;
    }

    /// <summary>
    /// A behavior equal to the current one is ignored, so it doesn't restart the action. A running
    /// action is interrupted before SetBehavior sets the new one.
    /// </summary>
    private void Summoner_ActionChanged(object? sender, ActionChangedEventArgs e)
    {
        if (!Alive || CurrentBehavior == e.Behavior)
            return;
        if (CurrentAction is { Progress: ActionProgress.Running } running)
            running.Interrupt();
        SetBehavior(e.Behavior);
        // The range depends on the case: while moving it looks for a target for the first normal
        // attack at practically any distance, for a normal attack within its weapon range, and for
        // a skill it passes -1.
        if (e.Behavior is BehaviorType.Dead or BehaviorType.GroggyDead)
            ProcessSummonTimeOut();
        else if (CurrentBehavior == BehaviorType.Move)
            Aim(BehaviorType.NormalAttack01, long.MaxValue);
        else if (HeroService.IsNormalAttackBehavior(CurrentBehavior))
            Aim(CurrentBehavior, CurrentStat[StatType.WeaponRange]);
        else if (HeroService.IsPublicSkillUseBehavior(CurrentBehavior) || HeroService.IsExSkillUseBehavior(CurrentBehavior))
            Aim(CurrentBehavior, -1);
        // Read afresh here, since Aim may have replaced the copied behavior by Idle.
        CurrentAction?.Enter(BattleCache);
    }

    /// <summary>Below 0 the skill's own range counts.</summary>
    private void Aim(BehaviorType behavior, long range)
    {
        // Without a matching NewSkillAction the method leaves the target as it was and the copied
        // behavior stands.
        var slot = SkillService.FindSkillSlot(behavior);
        if (SkillProcessor.FindSkillAction(slot, IsFormConversed) is not NewSkillAction action)
            return;
        // Position and direction are its own, not the summoner's, so the two may well strike
        // different targets.
        var targets = EntityTargetFinder.FindTargets(BattleCache, new TargetSearch(action.PrimaryCandidateRule, action.PrimarySortRule)
        {
            TargetPosition = Position2D,
            Range = range < 0 ? action.Range : range,
            Angle = action.Angle,
            Direction = Direction,
            MinRange = action.MinRange,
            CheckConcentratedTarget = true,
            SkillSlot = slot,
            IsCharacterFirst = true,
            CheckConfusion = true,
        });
        // With nobody to aim at, the copied behavior is dropped for Idle, even when the summoner
        // is only moving.
        if (targets is not { Count: > 0 })
        {
            SetBehavior(BehaviorType.Idle);
            return;
        }
        // A targeting skill keeps hold of the entity and the whole list; others get the first
        // target's position and the vector leading there from here.
        if (action.PrimaryTargetingType == TargetingType.Target)
            TargetContainer.SetTarget(behavior, targets[0], targets, action.PrimaryCandidateRule);
        else
            TargetContainer.SetTarget(behavior, targets[0].Position2D, targets[0].Position2D - Position2D, action.PrimaryCandidateRule);
        PathFinder.ResetPath();
    }

    /// <summary>What takes hold of the summoner takes hold of it too.</summary>
    private void LogicEffectProcessor_LogicEffectHit(object? sender, LogicEffectHitEventArgs e)
    {
        // The handler is subscribed after the null check in SetSummonerInfo, hence the
        // null-forgiving operator.
        if (!Alive || e.TargetId != SummonerCharacter!.EntityId)
            return;
        switch (e.Effect)
        {
            // Must stand before the plain StatusAddEffect case, which would take the immune ones
            // as well.
            case StatusAddEffect added when BattleCache.LogicEffectProcessor.DecideImmune(added):
                ResistStatusAdd(true);
                break;
            case StatusAddEffect added:
                StatusProcessor!.Add(new StatusParams(added));
                break;
            case StatusRemoveEffect removed:
                StatusProcessor!.Remove(removed.TargetStatus, removed.SkillId);
                break;
            case FormConversionEffect conversion:
                // EndConditionArgument is a length of time only under the Duration condition;
                // otherwise the marker gets int.MaxValue and the end condition passed on below
                // decides.
                var duration = conversion.FormConversionEndCondition == LogicEffectEndCondition.Duration ? conversion.EndConditionArgument
                    : int.MaxValue;
                var marker = DummyEffectValue.Marking(conversion, duration, conversion.Dispellable)
                    .CreateEffect(EffectSource.From(conversion, this));
                RequestFormConversion(Attach(BattleCache, (DummyEffect)marker, false), conversion.Channel, true,
                    conversion.ReleaseFormConversionRequired, conversion.ReleaseFormConversionDuration,
                    conversion.FormConversionEndCondition, conversion.EndConditionArgument, conversion.DisableUseSkill);
                break;
        }
    }
}
