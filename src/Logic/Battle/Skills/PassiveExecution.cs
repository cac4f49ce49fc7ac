/*
 * Decides when a passive skill fires and hands the result to the battle as a spawner. Enable
 * subscribes and arms the execution; from then on a subclass reacts to events or to Update, asks
 * Evaluate, and on success calls Trigger. Trigger marks the skill as triggered, notifies the
 * invoker and lets ReserveApply find the target and add the spawner. Counts and cooldowns live in
 * the PassiveSkill, and Evaluate changes them, so it should be asked once per occasion.
 */
namespace Zorv.Battles;

/// <summary>Watches for the moment at which a passive skill triggers. Most watch the events of one entity, their trigger source.</summary>
public abstract class PassiveExecution(BattleEntity owner, BattleEntity? triggerSource, PassiveSkill skill)
{
    private bool isEvaluationEnabled;

    public BattleEntity Invoker { get; } = owner;
    public BattleEntity? TriggerSource { get; } = triggerSource;
    public bool IsActivated { get; private set; }
    public BattleExpression? TriggerExpression { get; private set; }
    public PassiveSkill Skill { get; } = skill;
    protected Battle? Battle { get; private set; }

    /// <summary>
    /// The cooldown runs from the last trigger: with LastTriggerFrame 100 and CurrentCooltime 30,
    /// the skill is ready again once Elapsed reaches 130.
    /// </summary>
    public bool CanTrigger => IsActivated && Skill.CurrentTriggerCount < Skill.MaxTriggerCount && Skill.RemainedCoolTimeNotTriggerFrame < 1
        && Skill.Elapsed <= Skill.Duration && Skill.Elapsed - Skill.LastTriggerFrame >= Skill.CurrentCooltime;

    public void Enable(Battle battle)
    {
        if (IsActivated)
            return;
        // Battle and IsActivated aren't set yet, so an override must use its argument, and an
        // event raised meanwhile fails CanTrigger.
        Subscribe(battle);
        Battle = battle;
        isEvaluationEnabled = true;
        IsActivated = true;
        BuildExpression(battle);
        OnEnabled();
    }

    public void Disable(Battle battle)
    {
        if (!IsActivated)
            return;
        Unsubscribe(battle);
        Battle = null;
        IsActivated = false;
    }

    protected virtual void Subscribe(Battle battle)
    {
    }

    protected virtual void Unsubscribe(Battle battle)
    {
    }

    protected virtual void OnEnabled()
    {
    }

    /// <summary>Once a frame.</summary>
    public virtual void Update(Battle battle)
    {
    }

    /// <summary>Draws only after everything else has passed.</summary>
    public virtual bool Evaluate()
    {
        if (!isEvaluationEnabled || !CanTrigger || !EvaluateExpression() || !EvaluateProbability())
            return false;
        // Only attempts that passed the checks above count. With a TryCount of 3 the result is
        // true when CurrentTryCount is 3, 6 and so on; with a TryCount below 1 each such attempt
        // succeeds.
        Skill.IncreaseTryCount();
        return Skill.TryCount < 1 || Skill.CurrentTryCount % Skill.TryCount == 0;
    }

    protected bool EvaluateExpression() => TriggerExpression == null || TriggerExpression.Evaluate();

    /// <summary>
    /// A rate of BasisPoint.One or more passes without a draw and so doesn't advance the battle's
    /// random sequence.
    /// </summary>
    protected bool EvaluateProbability() =>
        Skill.TriggerRate >= BasisPoint.One || (Battle != null && ProbabilityService.IsSuccess(Battle.PseudoRandom, Skill.TriggerRate));

    protected bool EvaluateEchelonConstraint() =>
        Skill.EchelonConstraint.IsEmpty || Battle?.FindGroup(Invoker.GroupTag) is not CharacterGroup group
        || BattleService.IsMatch(group, Skill.EchelonConstraint);

    public void DisableEvaluate() => isEvaluationEnabled = false;

    private void BuildExpression(Battle battle)
    {
        // Without text the expression stays null, which EvaluateExpression takes as passed.
        if (Skill.TriggerExpressionText.Length == 0)
            return;
        TriggerExpression = new BattleExpression(battle, TriggerSource, Skill.TriggerExpressionText);
        TriggerExpression.RegisterEnums();
        if (TriggerSource != null)
        {
            TriggerExpression.SetParameter("TriggerSource", TriggerSource.EntityId.UniqueId);
            TriggerExpression.SetParameter("TriggerSourceTargetSide",
                (int)battle.TargetSideMapping.GetTargetSide(Invoker.GroupTag, TriggerSource.GroupTag));
        }
    }

    /// <summary>A trigger whose target is gone still counts, but spawns nothing.</summary>
    public PassiveSkillSpawner? Trigger(EntityId triggerTargetId)
    {
        // Returns before SetTriggered, so an event aimed at the invoker itself uses up no trigger.
        if (Skill.SkillTargetType == PassiveSkillTargetType.UseTriggerTargetExceptSelf && triggerTargetId == Invoker.EntityId)
            return null;
        Skill.SetTriggered();
        Invoker.OnPassiveTriggered(new PassiveTriggeredEventArgs(this));
        return ReserveApply(triggerTargetId);
    }

    private PassiveSkillSpawner? ReserveApply(EntityId triggerTargetId)
    {
        // Needs an enabled execution, because Battle is null otherwise. Target types without a
        // case below spawn with a null target.
        var battle = Battle!;
        BattleEntity? target = null;
        switch (Skill.SkillTargetType)
        {
            case PassiveSkillTargetType.UseTriggerSource:
                if ((target = TriggerSource) == null)
                    return null;
                break;
            case PassiveSkillTargetType.UseTriggerTarget or PassiveSkillTargetType.UseTriggerTargetExceptSelf:
                // The search includes obstacles because a trigger target can be one: cover events
                // pass an ObstacleId.
                if (!triggerTargetId.IsValid || (target = battle.FindBattleEntityWithObstacle(triggerTargetId)) == null)
                    return null;
                break;
        }
        var spawner = new PassiveSkillSpawner(battle.Provider.NextId(BattleEntityType.SkillActor), Invoker, target, Skill);
        battle.AddSpawner(spawner);
        return spawner;
    }
}
