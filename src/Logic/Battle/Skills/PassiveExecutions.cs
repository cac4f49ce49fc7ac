/*
 * Turns a passive skill's trigger event into the execution that watches for it.
 * PassiveExecutionFactory.Create picks the class and parses the skill's parameter text; the base
 * class then drives subscribing and unsubscribing through Enable and Disable. Some executions
 * answer battle or character events, others are polled through Update once a frame, and both kinds
 * ask Evaluate before they call Trigger. Those that hold a state keep the spawner that Trigger
 * returned and call Undo on it when the state ends.
 */
using System.Globalization;

namespace Zorv.Battles;

/// <summary>
/// A value takes effect through its arm in PassiveExecutionFactory.Create; None has no arm and
/// yields no execution.
/// </summary>
public enum PassiveTriggerEvent
{
    None = 0,
    Immediate = 1,
    BattleEntity_NormalAttack = 2,
    BattleEntity_UseSkillStart = 3,
    BattleEntity_Attack = 4,
    BattleEntity_Damaged = 5,
    BattleEntity_Polling = 6,
    BattleEntity_Heal = 7,
    BattleEntity_Healed = 8,
    BattleEntity_Dying = 9,
    BattleEntity_Attacked = 11,
    BattleEntity_Dodged = 12,
    BattleEntity_AttackCritical = 13,
    BattleEntity_Died = 14,
    BattleEntity_KillEnemy = 15,
    BattleEntity_Reload = 16,
    BattleEntity_UseSkillEnd = 17,
    BattleEntity_AddLogicEffectTemplate = 18,
    BattleEntity_CoverStart = 19,
    BattleEntity_CoverEnd = 20,
    BattleEntity_DamageHit = 21,
    BattleEntity_RemoveLogicEffectTemplate = 22,
    BattleEntity_AddLogicEffectCategory = 23,
    BattleEntity_AddLogicEffectGroupId = 24,
    BattleEntity_RemoveLogicEffectGroupId = 25,
    BattleEntity_KillAlly = 26,
    BattleEntity_CountLogicEffectCategory = 27,
    Battle_Polling = 101,
    Battle_Periodic = 105,
    BattleEntityState_OnOff = 301,
    BattleEntityState_NotMoving = 302,
    BattleEntityState_Reloading = 303,
}

public static class PassiveExecutionFactory
{
    /// <summary>None for events that nothing answers: such a skill never triggers.</summary>
    public static PassiveExecution? Create(BattleEntity owner, BattleEntity? source, PassiveSkill skill)
    {
        // The meaning of the text depends on the event: a list of names or ids, one whole group
        // id, a number of frames or milliseconds, or a category with two counts. Some arms ignore
        // it.
        var text = skill.TriggerParametersText;
        // The pattern "is var" always matches, so the null branches are never taken. It gives the
        // parsed list a name, so that the text is parsed once at creation and not again at each
        // event. An empty list of categories or template ids matches nothing, while an empty list
        // of heal types lets each type through.
        return skill.TriggerEvent switch
        {
            PassiveTriggerEvent.Immediate => new ImmediateExecution(owner, skill),
            PassiveTriggerEvent.Battle_Polling => new PollingExecution(owner, null, skill),
            PassiveTriggerEvent.Battle_Periodic => new BattlePeriodicExecution(owner, skill),
            PassiveTriggerEvent.BattleEntity_Polling => new PollingExecution(owner, Needed(source), skill),
            PassiveTriggerEvent.BattleEntityState_OnOff => new BattleEntityStateOnOffExecution(owner, Needed(source), skill),
            PassiveTriggerEvent.BattleEntityState_NotMoving => new BattleEntityStateNotMovingExecution(owner, Needed(source), skill),
            PassiveTriggerEvent.BattleEntity_CountLogicEffectCategory =>
                new BattleEntityCountLogicEffectCategoryExecution(owner, Needed(source), skill),
            PassiveTriggerEvent.BattleEntity_UseSkillStart => new BattleEntitySkillExecution(owner, Needed(source), skill, true),
            PassiveTriggerEvent.BattleEntity_UseSkillEnd => new BattleEntitySkillExecution(owner, Needed(source), skill, false),

            PassiveTriggerEvent.BattleEntity_AddLogicEffectCategory => EffectHit(Listed<LogicEffectCategory>(text) is var categories
                ? args => categories.Contains(args.Category) : null!),
            PassiveTriggerEvent.BattleEntity_AddLogicEffectGroupId => EffectHit(args => args.GroupId == text),
            PassiveTriggerEvent.BattleEntity_AddLogicEffectTemplate =>
                EffectHit(Ids(text) is var added ? args => added.Contains(args.TemplateId) : null!),
            PassiveTriggerEvent.BattleEntity_RemoveLogicEffectGroupId => EffectExpired(args => args.GroupId == text),
            PassiveTriggerEvent.BattleEntity_RemoveLogicEffectTemplate =>
                EffectExpired(Ids(text) is var removed ? args => removed.Contains(args.TemplateId) : null!),

            PassiveTriggerEvent.BattleEntity_Attack => Attack(args => args.AttackerId == source!.EntityId, args => args.TargetId),
            PassiveTriggerEvent.BattleEntity_Attacked => Attack(args => args.TargetId == source!.EntityId, args => args.AttackerId),
            PassiveTriggerEvent.BattleEntity_AttackCritical =>
                Attack(args => args.AttackerId == source!.EntityId && args.IsCritical, args => args.TargetId),
            PassiveTriggerEvent.BattleEntity_Dodged =>
                Attack(args => args.TargetId == source!.EntityId && args.HitResultType == FontType.Miss, args => args.AttackerId),

            PassiveTriggerEvent.BattleEntity_DamageHit => DamageHit(),
            PassiveTriggerEvent.BattleEntity_Healed => Heal(args => args.TargetId == source!.EntityId, args => args.InvokerId),
            PassiveTriggerEvent.BattleEntity_Heal => Heal(HealTypes(text) is var healed
                ? args => args.InvokerId == source!.EntityId
                && (healed.Count == 0 || healed.Contains(SkillService.GetSkillType(args.SkillSlot))) : null!, args => args.TargetId),

            PassiveTriggerEvent.BattleEntity_KillEnemy => Kill(isAlly: false),
            PassiveTriggerEvent.BattleEntity_KillAlly => Kill(isAlly: true),

            PassiveTriggerEvent.BattleEntity_Damaged => new EventExecution<BattleEntityDamagedEventArgs>(owner, Needed(source), skill,
                (_, handler) => source!.Damaged += handler, (_, handler) => source!.Damaged -= handler, _ => true, args => args.AttackerId),
            PassiveTriggerEvent.BattleEntity_Died =>
                OfCharacter<KillEventArgs>((c, h) => c.Died += h, (c, h) => c.Died -= h, _ => true, args => args.KillerId),
            PassiveTriggerEvent.BattleEntity_Dying =>
                OfCharacter<KillEventArgs>((c, h) => c.DyingStarted += h, (c, h) => c.DyingStarted -= h, _ => true, args => args.KillerId),
            PassiveTriggerEvent.BattleEntity_CoverStart => Cover(CoverState.Covered),
            PassiveTriggerEvent.BattleEntity_CoverEnd => Cover(CoverState.NotCovered),
            PassiveTriggerEvent.BattleEntity_Reload => new ReloadExecution(owner, Needed(source), skill),
            // Every change of the attack's phase counts.
            PassiveTriggerEvent.BattleEntity_NormalAttack =>
                OfCharacter<ActionChangedEventArgs>((c, h) => c.ActionChanged += h, (c, h) => c.ActionChanged -= h,
                args => HeroService.IsNormalAttackBehavior(args.Behavior), _ => source!.MainTarget?.EntityId ?? EntityId.Invalid),
            _ => null,
        };

        // Runs while the execution is being built, so a missing source fails at creation. The
        // filters, which run later, rely on this when they read source!.EntityId.
        static BattleEntity Needed(BattleEntity? triggerSource) => triggerSource ?? throw new ArgumentNullException(nameof(triggerSource));

        // LogicEffectHit is raised for the whole battle, so hits on other entities are dropped
        // before the arm's own filter runs. The trigger target is whoever applied the effect.
        PassiveExecution EffectHit(Func<LogicEffectHitEventArgs, bool> filter) =>
            new EventExecution<LogicEffectHitEventArgs>(owner, Needed(source), skill,
            (battle, handler) => battle.LogicEffectProcessor.LogicEffectHit += handler,
            (battle, handler) => battle.LogicEffectProcessor.LogicEffectHit -= handler, args => args.TargetId == source!.EntityId
            && filter(args), args => args.AttackerId);

        // Same shape as EffectHit, but the event hangs on the battle itself and not on its
        // LogicEffectProcessor.
        PassiveExecution EffectExpired(Func<LogicEffectExpiredEventArgs, bool> filter) =>
            new EventExecution<LogicEffectExpiredEventArgs>(owner, Needed(source), skill,
            (battle, handler) => battle.LogicEffectExpired += handler, (battle, handler) => battle.LogicEffectExpired -= handler,
            args => args.TargetId == source!.EntityId && filter(args), args => args.AttackerId);

        // Adds no test of its own for the source: each arm's filter says whether the source must
        // be the attacker or the target, and the second function then names the other side as
        // trigger target.
        PassiveExecution Attack(Func<AttackEventArgs, bool> filter, Func<AttackEventArgs, EntityId> target) =>
            new EventExecution<AttackEventArgs>(owner, Needed(source), skill,
            (battle, handler) => battle.LogicEffectProcessor.AttackProcessed += handler,
            (battle, handler) => battle.LogicEffectProcessor.AttackProcessed -= handler, filter, target);

        PassiveExecution DamageHit()
        {
            // Null stands for no restriction. A text without a single known name gives an empty
            // list instead, and then no damage passes.
            var types = text.Length == 0 ? null : Listed<SkillType>(text);
            // Damage from passive and extra passive skills is left out even if the text lists
            // those types; otherwise damage dealt by a passive could set off this trigger again.
            // The comparison with false lets a null list through.
            return new EventExecution<DamageResultEventArgs>(owner, Needed(source), skill,
                (battle, handler) => battle.LogicEffectProcessor.DamageProcessed += handler,
                (battle, handler) => battle.LogicEffectProcessor.DamageProcessed -= handler, args => args.AttackerId == source!.EntityId
                && SkillService.GetSkillType(args.SkillSlot) is var type and not (SkillType.Passive or SkillType.ExtraPassive)
                    && types?.Contains(type) != false, args => args.TargetId);
        }

        // LifeGain also reports gains of other kinds, so the type is tested before the arm's
        // filter. Healed names the healer as trigger target, and Heal names the one healed.
        PassiveExecution Heal(Func<LifeGainEventArgs, bool> filter, Func<LifeGainEventArgs, EntityId> target) =>
            new EventExecution<LifeGainEventArgs>(owner, Needed(source), skill,
            (battle, handler) => battle.LogicEffectProcessor.LifeGain += handler,
            (battle, handler) => battle.LogicEffectProcessor.LifeGain -= handler, args => args.LifeGainType == LifeGainType.Heal
            && filter(args), target);

        PassiveExecution Kill(bool isAlly) => new KillExecution(owner, Needed(source), skill, isAlly);

        // Both cover events share one character event and differ by the state changed to. The
        // trigger target is the obstacle, not a character.
        PassiveExecution Cover(CoverState state) =>
            OfCharacter<CoverStateChangedEventArgs>((c, h) => c.CoverStateChanged += h, (c, h) => c.CoverStateChanged -= h,
            args => args.ChangedState == state, args => args.ObstacleId);

        // Other sources raise no such event; the execution is active all the same.
        PassiveExecution OfCharacter<TArgs>(Action<Character, EventHandler<TArgs>> subscribe,
            Action<Character, EventHandler<TArgs>> unsubscribe, Func<TArgs, bool> filter, Func<TArgs, EntityId> target) =>
            new EventExecution<TArgs>(owner, Needed(source), skill,
                (_, handler) => { if (source is Character character) subscribe(character, handler); },
                (_, handler) => { if (source is Character character) unsubscribe(character, handler); }, filter, target);
    }

    /// <summary>
    /// Names that the enum doesn't have are dropped without an error, so "A, Unknown" yields just
    /// A. Blanks around the commas don't matter.
    /// </summary>
    internal static List<T> Listed<T>(string text) where T : struct, Enum =>
        [.. text.Split(',').Select(item => item.Trim()).Where(EnumNames<T>.Contains).Select(EnumNames<T>.Parse)];

    /// <summary>
    /// Ids stay text and are compared as such, so a template id has to match exactly apart from
    /// blanks around it.
    /// </summary>
    private static List<string> Ids(string text) => text.Length == 0 ? [] : [.. text.Split(',').Select(item => item.Trim())];

    /// <summary>"All" is the same as nothing: every type.</summary>
    private static List<SkillType> HealTypes(string text) =>
        text.Split(',').Any(item => item.Trim() == "All") ? [] : Listed<SkillType>(text);
}

/// <summary>Triggers on one kind of event, when its filter and then the skill's own conditions pass.</summary>
internal sealed class EventExecution<TArgs>(BattleEntity owner, BattleEntity source, PassiveSkill skill,
    Action<Battle, EventHandler<TArgs>> subscribe, Action<Battle, EventHandler<TArgs>> unsubscribe, Func<TArgs, bool> filter,
    Func<TArgs, EntityId> target)
    : PassiveExecution(owner, source, skill)
{
    /// <summary>
    /// Passing the method itself works for removal too: delegates made from the same object and
    /// method are equal, so Unsubscribe finds the handler added here.
    /// </summary>
    protected override void Subscribe(Battle battle) => subscribe(battle, OnEvent);

    protected override void Unsubscribe(Battle battle) => unsubscribe(battle, OnEvent);

    private void OnEvent(object? sender, TArgs args)
    {
        // The filter goes first because Evaluate may draw a random number and count a try, which
        // an unrelated event must not do.
        if (filter(args) && Evaluate())
            Trigger(target(args));
    }
}

/// <summary>
/// Listens to the deaths of the whole battle and keeps those caused by its source. The victim is an
/// ally when it has the same GroupTag as the source.
/// </summary>
internal sealed class KillExecution(BattleEntity owner, BattleEntity source, PassiveSkill skill, bool isAlly)
    : PassiveExecution(owner, source, skill)
{
    protected override void Subscribe(Battle battle) => battle.CharacterDied += OnDied;

    protected override void Unsubscribe(Battle battle) => battle.CharacterDied -= OnDied;

    private void OnDied(object? sender, KillEventArgs args)
    {
        // The two comparisons read from left to right: for a victim of another group the first
        // gives false, which equals isAlly for a KillEnemy skill and so passes. The victim must
        // still be found in the battle, since its group is read from there.
        if (args.KillerId == TriggerSource!.EntityId && Battle?.FindBattleEntity(args.TargetId) is BattleEntity victim
            && victim.GroupTag == TriggerSource.GroupTag == isAlly && Evaluate())
            Trigger(args.TargetId);
    }
}

internal sealed class ReloadExecution(BattleEntity owner, BattleEntity source, PassiveSkill skill) : PassiveExecution(owner, source, skill)
{
    /// <summary>
    /// A source that isn't a Character gets no subscription, so the execution is active but stays
    /// silent.
    /// </summary>
    protected override void Subscribe(Battle battle)
    {
        if (TriggerSource is Character character)
            character.AmmoReloaded += OnReloaded;
    }

    protected override void Unsubscribe(Battle battle)
    {
        if (TriggerSource is Character character)
            character.AmmoReloaded -= OnReloaded;
    }

    private void OnReloaded(object? sender, EventArgs args)
    {
        // A reload has no other party, so the source itself is passed as the trigger target.
        if (Evaluate())
            Trigger(TriggerSource!.EntityId);
    }
}

/// <summary>One attempt, in the first frame after each enabling.</summary>
internal sealed class ImmediateExecution(BattleEntity owner, PassiveSkill skill) : PassiveExecution(owner, null, skill)
{
    private bool isDone;

    protected override void OnEnabled() => isDone = false;

    /// <summary>
    /// The echelon is tested after the base conditions, so an attempt that fails on it has already
    /// been counted as a try.
    /// </summary>
    public override bool Evaluate() => base.Evaluate() && EvaluateEchelonConstraint();

    public override void Update(Battle battle)
    {
        if (isDone)
            return;
        if (Evaluate())
            Trigger(EntityId.Invalid);
        // Set whether or not the attempt succeeded, so a failed chance isn't tried again in the
        // next frame. Evaluation stays off until Enable turns it on again.
        isDone = true;
        DisableEvaluate();
    }
}

/// <summary>
/// Asks in each frame, so the skill's trigger count, cooldown and chance are what limits it. With a
/// chance below BasisPoint.One, each frame in which the other conditions hold draws anew.
/// </summary>
internal sealed class PollingExecution(BattleEntity owner, BattleEntity? source, PassiveSkill skill)
    : PassiveExecution(owner, source, skill)
{
    public override void Update(Battle battle)
    {
        // Battle_Polling has no source and passes an invalid id; a skill that needs the trigger
        // target then counts as triggered but spawns nothing.
        if (Evaluate())
            Trigger(TriggerSource?.EntityId ?? EntityId.Invalid);
    }
}

/// <summary>
/// Counts updates down and triggers once the count is used up. OnEnabled isn't overridden, so the
/// countdown goes on from where it stood after a Disable and a new Enable.
/// </summary>
internal sealed class BattlePeriodicExecution : PassiveExecution
{
    private readonly int period;
    private int remainedFrame;

    /// <summary>
    /// Text that isn't a whole number gives int.MaxValue, a wait too long to run out in practice.
    /// With 0 the first update may already trigger.
    /// </summary>
    public BattlePeriodicExecution(BattleEntity owner, PassiveSkill skill) : base(owner, null, skill) =>
        remainedFrame = period = int.TryParse(skill.TriggerParametersText, NumberStyles.Integer, CultureInfo.InvariantCulture,
            out var frames) ? frames : int.MaxValue;

    public override void Update(Battle battle)
    {
        // With a period of 3, three updates bring the count from 3 to 0 and the fourth may
        // trigger. If Evaluate refuses, the count isn't renewed, so the next update asks again.
        if (remainedFrame < 1 && Evaluate())
        {
            Trigger(EntityId.Invalid);
            remainedFrame = period;
        }
        else if (Skill.RemainedCoolTimeNotTriggerFrame <= 0)
        {
            // The countdown stands still while RemainedCoolTimeNotTriggerFrame is above 0.
            remainedFrame--;
        }
    }
}

/// <summary>Watches the skills of one kind that its source has when it is enabled.</summary>
internal sealed class BattleEntitySkillExecution(BattleEntity owner, BattleEntity source, PassiveSkill skill, bool atStart)
    : PassiveExecution(owner, source, skill)
{
    /// <summary>
    /// The actions subscribed to, kept so that Unsubscribe reaches the same ones even if the
    /// source's skills have changed since.
    /// </summary>
    private readonly List<HeroAction> targetActions = [];
    /// <summary>
    /// Matches names without regard to case; a name that fits no SkillType adds nothing.
    /// </summary>
    private readonly List<SkillType> types =
        [.. skill.TriggerParametersText.Split(',')
            .Select(item => Enum.GetValues<SkillType>()
                .Where(type => string.Equals(type.ToString(), item.Trim(), StringComparison.OrdinalIgnoreCase)))
            .SelectMany(found => found)];

    protected override void Subscribe(Battle battle)
    {
        // An action is taken once even if two listed types lead to it or a type is listed twice. A
        // second subscription would make one use of the skill count as two events.
        foreach (var type in types)
            foreach (var action in ActionsOf(type) ?? [])
                if (!targetActions.Contains(action))
                    targetActions.Add(action);
        foreach (var action in targetActions)
            if (atStart)
                action.Started += OnAction;
            else
                action.Finished += OnAction;
    }

    /// <summary>
    /// Characters and support actors have actions to search; for another kind of source the null
    /// becomes an empty list in Subscribe.
    /// </summary>
    private List<HeroAction>? ActionsOf(SkillType type) => TriggerSource switch
    {
        Character character => character.FindActions(type),
        SupportActor supporter => supporter.FindActions(type),
        _ => null,
    };

    protected override void Unsubscribe(Battle battle)
    {
        // Removing a handler that was never added does nothing, so both events are cleared without
        // asking atStart.
        foreach (var action in targetActions)
        {
            action.Started -= OnAction;
            action.Finished -= OnAction;
        }
        // Emptied so that the next Enable collects the actions the source has by then.
        targetActions.Clear();
    }

    private void OnAction(object? sender, EventArgs args)
    {
        // The trigger target is whatever the source aims at when the action starts or finishes, or
        // an invalid id if it has no main target.
        if (Evaluate())
            Trigger(TriggerSource!.MainTarget?.EntityId ?? EntityId.Invalid);
    }
}

/// <summary>Holds while its source carries more than `minCount` and at most `maxCount` effects of a category.</summary>
internal sealed class BattleEntityCountLogicEffectCategoryExecution : PassiveExecution
{
    private readonly LogicEffectCategory targetCategory;
    private readonly int minCount;
    private readonly int maxCount;
    private PassiveSkillSpawner? spawner;
    /// <summary>
    /// Set by the two event handlers and cleared by Update, so the effects are counted at most once
    /// a frame, however many come and go.
    /// </summary>
    private bool check;
    /// <summary>
    /// Whether the last count lay within the bounds. It follows the count alone, not whether a
    /// spawner was made.
    /// </summary>
    private bool minMaxConditionOk;

    public BattleEntityCountLogicEffectCategoryExecution(BattleEntity owner, BattleEntity source, PassiveSkill skill)
        : base(owner, source, skill)
    {
        // Both bounds stay 0, and as no count is above 0 and at most 0, such a skill doesn't
        // trigger.
        if (skill.TriggerParametersText.Length == 0)
            return;
        // Items after the third are ignored. Fewer than three throw here, and a bound that isn't a
        // whole number throws in int.Parse.
        if (skill.TriggerParametersText.Split(',') is not [var category, var min, var max, ..])
            throw new FormatException(
                $"Passive skill {skill.SkillId} needs a category and two counts, not '{skill.TriggerParametersText}'.");
        EnumNames<LogicEffectCategory>.TryParse(category.Trim(), out targetCategory);
        minCount = int.Parse(min, NumberStyles.Integer, CultureInfo.InvariantCulture);
        maxCount = int.Parse(max, NumberStyles.Integer, CultureInfo.InvariantCulture);
    }

    protected override void Subscribe(Battle battle)
    {
        // Starts as outside, so the first count within the bounds is taken as entering them.
        minMaxConditionOk = false;
        battle.LogicEffectProcessor.LogicEffectHit += OnHit;
        battle.LogicEffectExpired += OnExpired;
    }

    protected override void Unsubscribe(Battle battle)
    {
        battle.LogicEffectProcessor.LogicEffectHit -= OnHit;
        battle.LogicEffectExpired -= OnExpired;
    }

    /// <summary>
    /// The flag is only ever raised here, never lowered: a later event about another entity or
    /// category must not hide an earlier one that matters.
    /// </summary>
    private void OnHit(object? sender, LogicEffectHitEventArgs args) =>
        check |= args.TargetId == TriggerSource!.EntityId && args.Category == targetCategory;

    private void OnExpired(object? sender, LogicEffectExpiredEventArgs args) =>
        check |= args.TargetId == TriggerSource!.EntityId && args.Category == targetCategory;

    public override void Update(Battle battle)
    {
        if (!check)
            return;
        check = false;
        var count = TriggerSource!.GetLogicEffectCount(targetCategory);
        // The lower bound is exclusive and the upper inclusive: with 2 and 5, counts of 3, 4 and 5
        // are inside.
        var isInside = minCount < count && count <= maxCount;
        // Only crossing a bound matters. Going from 3 to 4 effects under bounds of 2 and 5 neither
        // triggers again nor undoes anything.
        if (isInside == minMaxConditionOk)
            return;
        minMaxConditionOk = isInside;
        if (!isInside)
            spawner?.Undo();
        // Evaluate is asked once on entering. If it refuses, the spawner is null and there is no
        // new attempt until the count has left the bounds and come back.
        spawner = isInside && Evaluate() ? Trigger(EntityId.Invalid) : null;
    }
}

/// <summary>Holds while its formula does.</summary>
internal sealed class BattleEntityStateOnOffExecution(BattleEntity owner, BattleEntity source, PassiveSkill skill)
    : PassiveExecution(owner, source, skill)
{
    private bool isRunning;
    private PassiveSkillSpawner? currentSpawner;

    protected override void OnEnabled() => isRunning = false;

    /// <summary>
    /// Replaces the base check: a formula is required here, where the base lets a missing one pass,
    /// and no try is counted, so TryCount has no effect.
    /// </summary>
    public override bool Evaluate() => CanTrigger && TriggerExpression != null && TriggerExpression.Evaluate() && EvaluateProbability();

    public override void Update(Battle battle)
    {
        if (isRunning)
        {
            // While running, only the formula is asked. Going through Evaluate would end the
            // effect as soon as the cooldown or the trigger limit set in.
            if (EvaluateExpression())
                return;
            currentSpawner?.Undo();
            isRunning = false;
        }
        else if (Evaluate())
        {
            currentSpawner = Trigger(EntityId.Invalid);
            // Set even if Trigger returned null, so the formula must first fail before another
            // attempt is made.
            isRunning = true;
        }
    }
}

/// <summary>Holds while its source stands still.</summary>
internal sealed class BattleEntityStateNotMovingExecution : PassiveExecution
{
    /// <summary>
    /// Compared with a squared length, so it stands for a distance of about 0.00001 per comparison.
    /// </summary>
    private const float StandingSquared = 9.99999944e-11f;

    /// <summary>
    /// Remains at int.MaxValue when the text isn't a whole number, and the wait can then never be
    /// exceeded.
    /// </summary>
    private readonly int waitFrame = int.MaxValue;
    private int waitElapsedFrame;
    private bool isRunning;
    private PassiveSkillSpawner? currentSpawner;
    /// <summary>
    /// The place where the source last counted as moved, not its place in the last frame.
    /// </summary>
    private Vec2 previousPosition;

    public BattleEntityStateNotMovingExecution(BattleEntity owner, BattleEntity source, PassiveSkill skill) : base(owner, source, skill)
    {
        if (int.TryParse(skill.TriggerParametersText, NumberStyles.Integer, CultureInfo.InvariantCulture, out var milliseconds))
            waitFrame = BattleService.MilliSecondToLogicFrame(milliseconds);
    }

    /// <summary>
    /// Taking the current position keeps a move made while disabled from counting as movement in
    /// the first update.
    /// </summary>
    protected override void OnEnabled() => (isRunning, previousPosition) = (false, TriggerSource!.Position2D);

    public override void Update(Battle battle)
    {
        var position = TriggerSource!.Position2D;
        // The stored position changes only in this branch, so a drift too small to count in one
        // frame adds up until it does.
        if ((position - previousPosition).SqrMagnitude >= StandingSquared)
        {
            waitElapsedFrame = 0;
            previousPosition = position;
        }
        else if (Skill.RemainedCoolTimeNotTriggerFrame < 1)
            waitElapsedFrame++;

        if (isRunning)
        {
            // The count is back at 0 only through movement, so while the source stands still the
            // effect is left alone. Moving undoes it, and a new wait begins.
            if (waitElapsedFrame != 0)
                return;
            currentSpawner?.Undo();
            isRunning = false;
        }
        else if (waitElapsedFrame > waitFrame && Evaluate())
        {
            currentSpawner = Trigger(EntityId.Invalid);
            // With no spawner the state doesn't count as running, so the next update asks again
            // while the source stands. With a waitFrame of 30, the first attempt comes when the
            // count reaches 31.
            isRunning = currentSpawner != null;
        }
    }
}
