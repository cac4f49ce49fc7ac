/*
 * Decides when a skill is used without an order. A rule names the condition, the factory builds
 * one check for it, and a caller polls that check. Some checks look at the state of entities when
 * polled; others subscribe to battle events and latch them until a poll comes. The base class adds
 * the pause, the cool time, the tries and the random draw to both kinds. The caller asks
 * CheckCondition first and, once that is true, calls TryToUseSkill, which spends the result and
 * restarts the timers. The battle's frame number is the clock.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Battles;

/// <summary>
/// The type also decides how ConditionArgument is read: as a number, an effect category, one or
/// more ids, or a list of skill types. OnAttackIng, KillTarget, GainBattleItem and Attacked don't
/// read it.
/// </summary>
public enum AutoUseConditionType
{
    None,
    Interval,
    HpUnder,
    HasLogicEffectCategory,
    AmmoCountUnder,
    OnAttackIng,
    KillTarget,
    GainBattleItem,
    HitLogicEffectCategory,
    HpOver,
    CriticalAttack,
    CriticalAttacked,
    Healed,
    Dodged,
    Blocked,
    CoverTime,
    UseSkill,
    HitLogicEffectGroupId,
    HitLogicEffectTemplateId,
    Attacked,
    RemoveLogicEffectTemplateId,
}

/// <summary>When a skill is used without an order.</summary>
[WireNamespace("Zorv.Logic.Skills")]
public struct AutoUseRule : IEquatable<AutoUseRule>
{
    public static readonly AutoUseRule Empty = default;

    public AutoUseConditionType ConditionType;
    public string? ConditionArgument;
    public ModifierCheckTarget ConditionCheckTarget;
    public long CoolTimeNotTrigger;
    public int TryCount;
    public bool ResetTryCountUseSkill;
    public int TriggerRate;
    /// <summary>Negative for no limit.</summary>
    public int MaxTriggerCount;
    public bool CheckMountStatus;

    /// <summary>
    /// Rests on the equality below, so a rule in which only TriggerRate or TryCount is set still
    /// equals Empty and is not valid.
    /// </summary>
    public readonly bool IsValid => this != Empty;

    /// <summary>
    /// Compares three fields only, and takes a null argument as equal to an empty one. Two rules
    /// that differ just in their rate or their tries are equal.
    /// </summary>
    public readonly bool Equals(AutoUseRule other) =>
        ConditionType == other.ConditionType && (ConditionArgument ?? "") == (other.ConditionArgument ?? "")
        && MaxTriggerCount == other.MaxTriggerCount;

    public override readonly bool Equals(object? other) => other is AutoUseRule rule && Equals(rule);

    /// <summary>
    /// Must use the same fields as Equals, or equal rules could get different hashes.
    /// </summary>
    public override readonly int GetHashCode() => HashFold.Of((int)ConditionType, HashFold.Text(ConditionArgument), MaxTriggerCount);

    public static bool operator ==(AutoUseRule a, AutoUseRule b) => a.Equals(b);

    public static bool operator !=(AutoUseRule a, AutoUseRule b) => !a.Equals(b);
}

public enum FormConditionToActivate
{
    FormNotConversed,
    FormConversed,
    BothForm,
}

/// <summary>
/// May a skill be used now? Three gates: a pause after each use, the skill's own cool time, and the condition with its tries and its draw.
/// The condition and a passed draw are kept until the skill is used.
/// </summary>
public abstract class AutoUseCheck
{
    private readonly int coolTimeOriginal;
    private readonly long coolTimeNotTrigger;
    private readonly bool resetTryCountUseSkill;
    private readonly int triggerRate;
    private readonly bool checkMountStatus;
    private readonly ModifierCheckTarget checkTarget;
    /// <summary>
    /// One buffer that Candidates refills and returns, so don't call Candidates again while walking
    /// through its result.
    /// </summary>
    private readonly List<BattleEntity> candidates = [];
    private long startCoolTimeNotTriggerFrame;
    private int coolFrame;
    private int startCoolFrame;
    /// <summary>
    /// A draw that has passed and waits for TryToUseSkill.
    /// </summary>
    private bool isUseSkillOK;
    /// <summary>
    /// Starts as FormNotConversed, but has no effect until the setter or a form change applies it;
    /// up to then IsActive is true.
    /// </summary>
    private FormConditionToActivate activateCondition;

    protected AutoUseCheck(in AutoUseContext context)
    {
        var rule = context.Action.AutoUseRule;
        Battle = context.Battle;
        Owner = context.Owner;
        // A negative number becomes int.MaxValue, so that the comparisons with the trigger count
        // need no special case for "no limit".
        MaxTriggerCount = rule.MaxTriggerCount >= 0 ? rule.MaxTriggerCount : int.MaxValue;
        triggerRate = rule.TriggerRate;
        TryCount = rule.TryCount;
        resetTryCountUseSkill = rule.ResetTryCountUseSkill;
        coolTimeNotTrigger = rule.CoolTimeNotTrigger;
        checkTarget = rule.ConditionCheckTarget;
        checkMountStatus = rule.CheckMountStatus;
        var row = DataManager.Get<SkillData>()!.GetData(context.Action.GroupName, context.SkillLevel);
        // The NPC times win over the player's, and the enemy's are the fallback. An empty row
        // gives 0 for both, so there is no wait.
        var (start, reuse) = row.IsEmpty ? default : context.IsNPC ? (row.NPCStartCoolTime, row.NPCCoolTime)
            : context.IsUsePlayerCoolTime ? (row.StartCoolTime, row.CoolTime) : (row.EnemyStartCoolTime, row.EnemyCoolTime);
        // The first wait uses the start time; TryToUseSkill then switches coolFrame to the reuse
        // time for all later waits.
        coolFrame = BattleService.MilliSecondToLogicFrame(start);
        coolTimeOriginal = BattleService.MilliSecondToLogicFrame(reuse);
        startCoolFrame = Battle.CurrentGameTimeFrame;
        // Lets the pause count as over from frame 0: with a pause of 90 the start is -90, and 90 -
        // 90 = 0. After a use at frame 300 the check stays shut until frame 390.
        startCoolTimeNotTriggerFrame = -coolTimeNotTrigger;
        Battle.CharacterFormConversion += (_, args) =>
        {
            if (args.EntityId == Owner.EntityId)
                ApplyActivateCondition();
        };
    }

    protected Battle Battle { get; }
    protected BattleEntity Owner { get; }
    protected int TryCount { get; }
    protected int CurrentTryCount { get; set; }
    protected bool IsConditionOK { get; set; }
    public bool IsActive { get; private set; } = true;
    public int MaxTriggerCount { get; }
    public int CurrentTriggerCount { get; private set; }

    public FormConditionToActivate ActivateCondition
    {
        set
        {
            activateCondition = value;
            ApplyActivateCondition();
        }
    }

    private void ApplyActivateCondition()
    {
        // Forms exist only for characters; any other owner keeps IsActive as it is, which is true.
        if (Owner is not Character character)
            return;
        // With FormNotConversed the right side is false, so the check is active while
        // IsFormConversed is false; with FormConversed it is the other way round.
        var isActive = activateCondition == FormConditionToActivate.BothForm
            || character.CurrentForm.IsFormConversed == (activateCondition == FormConditionToActivate.FormConversed);
        // Only the step from inactive to active clears the condition and the tries. The trigger
        // count and a draw that has passed are kept.
        if (isActive && !IsActive)
            ResetCondition();
        IsActive = isActive;
    }

    /// <summary>A draw at every call that gets so far.</summary>
    public bool CheckCondition()
    {
        // These gates come before the kept draw, so a skill that has passed its draw still has to
        // wait while its owner is in the wrong form or has no weapon mounted. The mount test lets
        // owners that aren't characters through.
        if (!IsActive || (MaxTriggerCount > 0 && CurrentTriggerCount >= MaxTriggerCount) || !IsCoolTimeNotTriggerOver()
            || (checkMountStatus && Owner is Character { IsWeaponMounted: false }))
            return false;
        if (isUseSkillOK)
            return true;
        // CheckConditionInternal can add tries, so it is asked only while no condition is latched.
        if (!IsConditionOK && !CheckConditionInternal())
            return false;
        // The cast keeps the sum from overflowing an int. If the time or the tries fall short, the
        // latch is cleared below but the tries stay. With TryCount 3, two events leave a count of
        // 2, and the third brings the draw.
        if (Battle.CurrentGameTimeFrame >= startCoolFrame + (long)coolFrame && CurrentTryCount >= TryCount)
        {
            // A rate of 0 can't pass, as the draw starts at 0.
            if (Battle.PseudoRandom.Next(0, (int)BasisPoint.Multiplier) < triggerRate)
                return IsConditionOK = isUseSkillOK = true;
            // A failed draw costs one set of tries: with TryCount 2 and 5 tries gathered, 3 remain
            // for the next poll.
            CurrentTryCount = Math.Max(0, CurrentTryCount - TryCount);
        }
        return IsConditionOK = isUseSkillOK = false;
    }

    /// <summary>
    /// Does nothing but return false unless CheckCondition has passed before. Otherwise it spends
    /// the draw, counts the use and restarts the pause and the cool time from the current frame.
    /// With TryCount 2 and 5 tries gathered, 3 remain, or 0 if the rule resets them on use.
    /// </summary>
    public bool TryToUseSkill()
    {
        if (!isUseSkillOK)
            return false;
        IsConditionOK = isUseSkillOK = false;
        CurrentTriggerCount++;
        CurrentTryCount = resetTryCountUseSkill ? 0 : Math.Max(0, CurrentTryCount - TryCount);
        startCoolFrame = Battle.CurrentGameTimeFrame;
        startCoolTimeNotTriggerFrame = startCoolFrame;
        coolFrame = coolTimeOriginal;
        return true;
    }

    protected virtual void ResetCondition() => (IsConditionOK, CurrentTryCount) = (false, 0);

    /// <summary>
    /// Leaves both timers running, and doesn't call ResetCondition, so the countdowns of derived
    /// checks go on as well.
    /// </summary>
    public void ResetTriggerCountAndCondition()
    {
        CurrentTryCount = CurrentTriggerCount = 0;
        IsConditionOK = isUseSkillOK = false;
    }

    protected bool IsCoolTimeNotTriggerOver() => Battle.CurrentGameTimeFrame >= coolTimeNotTrigger + startCoolTimeNotTriggerFrame;

    /// <summary>
    /// Called by CheckCondition only while nothing is latched. True lets it go on to the cool time,
    /// the tries and the draw. An implementation may count tries, so a call is not a mere question
    /// and must not be repeated for one poll.
    /// </summary>
    protected abstract bool CheckConditionInternal();

    /// <summary>Whose state or events count. They hold until the next call.</summary>
    protected List<BattleEntity> Candidates()
    {
        SkillService.GetConditionalModifierTarget(Battle, Owner, Owner.MainTarget, checkTarget, candidates);
        return candidates;
    }

    private bool IsCandidate(EntityId id)
    {
        foreach (var candidate in Candidates())
            if (candidate.EntityId == id)
                return true;
        return false;
    }

    /// <summary>Remembers an event that befell one of those it looks at.</summary>
    protected void Latch(EntityId id)
    {
        // Events in the pause after a use are lost, not saved up. Candidates are worked out at the
        // moment of the event, so the owner's main target at that time decides, not the one at the
        // next poll.
        if (!id.IsValid || !IsCoolTimeNotTriggerOver() || !IsCandidate(id))
            return;
        IsConditionOK = true;
        CurrentTryCount++;
    }

    /// <summary>Runs in the early pass of every frame until the battle ends.</summary>
    protected void EveryFrame(Action step)
    {
        CoroutineManager.Instance.StartCoroutine(Steps());

        IEnumerator Steps()
        {
            while (Battle.GameState != BattleLogicState.Finished)
            {
                // A frame in the pause, outside InProgress or in the wrong form runs no step, so
                // countdowns stand still there instead of catching up later.
                if (IsCoolTimeNotTriggerOver() && Battle.GameState == BattleLogicState.InProgress && IsActive)
                    step();
                yield return WaitForPreUpdate.Next;
            }
        }
    }
}

public readonly record struct AutoUseContext(Battle Battle, BattleEntity Owner, NewSkillActionData Action, int SkillLevel,
    bool IsUsePlayerCoolTime, bool IsNPC)
{
    public string Argument => Action.AutoUseRule.ConditionArgument ?? "";

    /// <summary>
    /// The factory reads this while it builds a check, so a bad argument throws then and not in the
    /// middle of a fight.
    /// </summary>
    public int Number => int.TryParse(Argument, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number
        : throw new FormatException($"The automatic use of skill '{Action.GroupName}' needs a number, not '{Argument}'.");

    /// <summary>
    /// Case is ignored, and a name that can't be parsed gives None instead of an exception.
    /// </summary>
    public LogicEffectCategory Category =>
        Enum.TryParse<LogicEffectCategory>(Argument, true, out var category) ? category : LogicEffectCategory.None;

    /// <summary>
    /// "a, b,,a" gives the set of a and b.
    /// </summary>
    public HashSet<string> Ids => [.. Argument.Split(',').Select(id => id.Trim()).Where(id => id.Length > 0)];

    public HashSet<SkillType> SkillTypes
    {
        get
        {
            var types = new HashSet<SkillType>();
            // Without an argument the set is empty, so a filter that asks it lets nothing through.
            if (Action.AutoUseRule.ConditionArgument == null)
                return types;
            foreach (var item in Argument.Split(',').Select(item => item.Trim()))
            {
                // Matched with its case, and it replaces whatever came before it: "Normal, All"
                // gives every type. Names after it are no longer looked at.
                if (item == "All")
                    return [.. Enum.GetValues<SkillType>()];
                types.Add(EnumNames<SkillType>.TryParse(item, out var type) ? type
                    : throw new FormatException($"The automatic use of skill '{Action.GroupName}' names no skill type with '{item}'."));
            }
            return types;
        }
    }
}

public static class AutoUseCheckFactory
{
    /// <summary>None: the skill is never used by itself.</summary>
    public static AutoUseCheck? Create(in AutoUseContext context)
    {
        // A lambda can't capture an `in` parameter, so what the filters need is copied to locals
        // first. That also parses each argument once instead of at every event.
        var battle = context.Battle;
        var argument = context.Argument;
        switch (context.Action.AutoUseRule.ConditionType)
        {
            case AutoUseConditionType.Interval: return new AutoUseCheckInterval(context);
            case AutoUseConditionType.CoverTime: return new AutoUseCheckCoverTime(context);
            case AutoUseConditionType.AmmoCountUnder: return new AutoUseCheckAmmoCountUnder(context);
            case AutoUseConditionType.HpUnder:
                var under = context.Number;
                return new AutoUseCheckPolled(context, entity => entity.HitPointRate.RawValue <= under);
            case AutoUseConditionType.HpOver:
                var over = context.Number;
                return new AutoUseCheckPolled(context, entity => entity.HitPointRate.RawValue >= over);
            case AutoUseConditionType.HasLogicEffectCategory:
                var carried = context.Category;
                return new AutoUseCheckPolled(context, entity => entity.HasLogicEffect(carried));

            case AutoUseConditionType.OnAttackIng:
                return new AutoUseCheckActions(context, args => args.ActionState == ActionState.Phase04
                    && HeroService.IsNormalAttackBehavior(args.Behavior));
            case AutoUseConditionType.UseSkill:
                var used = context.SkillTypes;
                // A normal attack counts only in Phase04, while other types count at each action
                // change that reports them. The `is var` always matches and just names the type.
                return new AutoUseCheckActions(context, args => HeroService.GetSkillType(args.Behavior) is var type && used.Contains(type)
                    && (type != SkillType.Normal || args.ActionState == ActionState.Phase04));
            case AutoUseConditionType.KillTarget:
                return new AutoUseCheckKillTarget(context);
            case AutoUseConditionType.GainBattleItem:
                return new AutoUseCheckLatched<BattleItemEffectEventArgs>(context, true, (b, h) => b.BattleItemEffected += h,
                    (b, h) => b.BattleItemEffected -= h,
                    // The record holds ids only.
                    args => battle.FindBattleEntity(args.EntityId) is BlockedAreaBattleItem ? EntityId.Invalid : args.EffectedEntityId);
            case AutoUseConditionType.HitLogicEffectCategory:
                var category = context.Category;
                return EffectHit(context, args => args.Category == category);
            // Group and template ids are compared with the whole argument, not with a list as for
            // removed effects.
            case AutoUseConditionType.HitLogicEffectGroupId: return EffectHit(context, args => args.GroupId == argument);
            case AutoUseConditionType.HitLogicEffectTemplateId: return EffectHit(context, args => args.TemplateId == argument);
            case AutoUseConditionType.RemoveLogicEffectTemplateId:
                var ids = context.Ids;
                return new AutoUseCheckLatched<LogicEffectExpiredEventArgs>(context, true, (b, h) => b.LogicEffectExpired += h,
                    (b, h) => b.LogicEffectExpired -= h, args => ids.Contains(args.TemplateId) ? args.TargetId : EntityId.Invalid);
            case AutoUseConditionType.Attacked: return Attack(context, true, args => args.TargetId);
            case AutoUseConditionType.CriticalAttack:
                var given = context.SkillTypes;
                // Counts for the attacker; CriticalAttacked uses the same test but counts for the
                // target.
                return Attack(context, false, args => args.IsCritical && given.Contains(SkillService.GetSkillType(args.SkillSlot))
                    ? args.AttackerId : EntityId.Invalid);
            case AutoUseConditionType.CriticalAttacked:
                var taken = context.SkillTypes;
                return Attack(context, false, args => args.IsCritical && taken.Contains(SkillService.GetSkillType(args.SkillSlot))
                    ? args.TargetId : EntityId.Invalid);
            case AutoUseConditionType.Dodged:
                var dodged = context.SkillTypes;
                return Attack(context, false, args => args.HitResultType == FontType.Miss
                    && dodged.Contains(SkillService.GetSkillType(args.SkillSlot)) ? args.TargetId : EntityId.Invalid);
            case AutoUseConditionType.Blocked:
                var blocked = context.SkillTypes;
                // The attack struck an obstacle, so its target is the obstacle. What counts is the
                // character it was aimed at, and only if that character is among the obstacle's
                // occupants.
                return Attack(context, false, args => blocked.Contains(SkillService.GetSkillType(args.SkillSlot))
                    && args.Target is GroundObstacle { OccupyingCharacters: List<Character> occupants }
                    && args.OriginalTargetWhenHitObstacle is Character aimed && occupants.Contains(aimed) ? aimed.EntityId
                    : EntityId.Invalid);
            case AutoUseConditionType.Healed:
                var healed = context.SkillTypes;
                return new AutoUseCheckLatched<LifeGainEventArgs>(context, false, (b, h) => b.LogicEffectProcessor.LifeGain += h,
                    (b, h) => b.LogicEffectProcessor.LifeGain -= h, args => healed.Contains(SkillService.GetSkillType(args.SkillSlot))
                    ? args.TargetId : EntityId.Invalid);
            // None ends up here too.
            default: return null;
        }
    }

    private static AutoUseCheck EffectHit(in AutoUseContext context, Func<LogicEffectHitEventArgs, bool> filter) =>
        new AutoUseCheckLatched<LogicEffectHitEventArgs>(context, true,
        (b, h) => b.LogicEffectProcessor.LogicEffectHit += h, (b, h) => b.LogicEffectProcessor.LogicEffectHit -= h, args => filter(args)
        ? args.TargetId : EntityId.Invalid);

    private static AutoUseCheck Attack(in AutoUseContext context, bool endsWithOwner, Func<AttackEventArgs, EntityId> entity) =>
        new AutoUseCheckLatched<AttackEventArgs>(context,
        endsWithOwner, (b, h) => b.LogicEffectProcessor.AttackProcessed += h, (b, h) => b.LogicEffectProcessor.AttackProcessed -= h,
        entity);
}

/// <summary>Remembers an event that befell one of those it looks at.</summary>
internal sealed class AutoUseCheckLatched<TArgs> : AutoUseCheck
{
    private readonly bool endsWithOwner;
    private readonly Action<Battle, EventHandler<TArgs>> unsubscribe;
    private readonly Func<TArgs, EntityId> entity;

    /// <summary>`entity` names the one that the event befell, or none when it doesn't count.</summary>
    public AutoUseCheckLatched(in AutoUseContext context, bool endsWithOwner, Action<Battle, EventHandler<TArgs>> subscribe,
        Action<Battle, EventHandler<TArgs>> unsubscribe, Func<TArgs, EntityId> entity) : base(context)
    {
        this.endsWithOwner = endsWithOwner;
        this.unsubscribe = unsubscribe;
        this.entity = entity;
        // Comes last, since the handler needs the fields above. OnEvent makes an equal delegate
        // each time, so the later removal finds this one.
        subscribe(Battle, OnEvent);
    }

    private void OnEvent(object? sender, TArgs args)
    {
        if (!IsActive)
            return;
        var id = entity(args);
        if (!id.IsValid)
            return;
        // Tested only when an event counts, so a dead owner's handler stays until the next such
        // event. That event removes it and is not latched.
        if (endsWithOwner && (!Owner.Alive || CurrentTriggerCount >= MaxTriggerCount))
        {
            unsubscribe(Battle, OnEvent);
            return;
        }
        Latch(id);
    }

    /// <summary>
    /// Tries gathered earlier count without a new event. With TryCount 2 and 4 tries, a failed draw
    /// leaves 2, and the next poll can draw again.
    /// </summary>
    protected override bool CheckConditionInternal() => IsActive && (IsConditionOK || CurrentTryCount >= TryCount);
}

/// <summary>The owner's own death ends it.</summary>
internal sealed class AutoUseCheckKillTarget : AutoUseCheck
{
    public AutoUseCheckKillTarget(in AutoUseContext context) : base(context) => Battle.CharacterDied += OnDied;

    private void OnDied(object? sender, KillEventArgs args)
    {
        // Comes before the test of IsActive, so the handler is removed even if the owner dies in
        // the wrong form. For other deaths it is the killer that must be a candidate.
        if (args.TargetId == Owner.EntityId)
            Battle.CharacterDied -= OnDied;
        else if (IsActive)
            Latch(args.KillerId);
    }

    protected override bool CheckConditionInternal() => IsActive && (IsConditionOK || CurrentTryCount >= TryCount);
}

/// <summary>Follows what every character does, from its spawning to its death.</summary>
internal sealed class AutoUseCheckActions : AutoUseCheck
{
    private readonly Func<ActionChangedEventArgs, bool> filter;

    public AutoUseCheckActions(in AutoUseContext context, Func<ActionChangedEventArgs, bool> filter) : base(context)
    {
        this.filter = filter;
        foreach (var character in Battle.AllAliveCharacters)
            character.ActionChanged += OnActionChanged;
        Battle.BattleEntitySpawned += (_, args) =>
        {
            if (args.Entity is not Character character)
                return;
            // A team's students are alive before they enter the ground.
            character.ActionChanged -= OnActionChanged;
            // Removing first leaves one subscription, whether or not the loop above had made one;
            // with two, each action would count as two tries.
            character.ActionChanged += OnActionChanged;
        };
    }

    private void OnActionChanged(object? sender, ActionChangedEventArgs args)
    {
        if (!IsActive)
            return;
        if (args.Behavior is BehaviorType.Dead or BehaviorType.Dying)
        {
            if (sender is Character character)
                character.ActionChanged -= OnActionChanged;
        }
        else if (filter(args))
        {
            Latch(args.EntityId);
        }
    }

    protected override bool CheckConditionInternal() => IsActive && (IsConditionOK || CurrentTryCount >= TryCount);
}

/// <summary>Asks at every poll whether one of them is in a state.</summary>
internal sealed class AutoUseCheckPolled(in AutoUseContext context, Func<BattleEntity, bool> holds) : AutoUseCheck(context)
{
    protected override bool CheckConditionInternal()
    {
        if (!IsActive || CurrentTriggerCount >= MaxTriggerCount)
            return false;
        foreach (var entity in Candidates())
            if (holds(entity))
            {
                // The first match ends the search, so a poll adds one try at most, however many
                // candidates match. With TryCount 3 the state has to hold at three polls.
                CurrentTryCount++;
                return true;
            }
        return false;
    }
}

internal sealed class AutoUseCheckInterval : AutoUseCheck
{
    private readonly int interval;
    private int tickRemained;

    public AutoUseCheckInterval(in AutoUseContext context) : base(context)
    {
        // An argument that is no number gives 0 here instead of an exception, and the condition
        // then holds at every poll. tickRemained starts at 0, so the first poll doesn't wait for
        // the interval.
        _ = int.TryParse(context.Argument, NumberStyles.Integer, CultureInfo.InvariantCulture, out interval);
        EveryFrame(() => tickRemained--);
    }

    protected override void ResetCondition()
    {
        base.ResetCondition();
        tickRemained = interval;
    }

    protected override bool CheckConditionInternal()
    {
        if (!IsActive || tickRemained > 0)
            return false;
        // Starts a full interval from this poll and drops any surplus: at -12 with an interval of
        // 30 it goes back to 30 and one try is counted.
        tickRemained = interval;
        CurrentTryCount++;
        return true;
    }
}

/// <summary>The same character counts again only after it has reloaded above the threshold.</summary>
internal sealed class AutoUseCheckAmmoCountUnder(in AutoUseContext context) : AutoUseCheck(context)
{
    private readonly int ammoCount = context.Number;
    private readonly HashSet<Character> triggeredCharacters = [];

    protected override bool CheckConditionInternal()
    {
        if (!IsActive)
            return false;
        foreach (var entity in Candidates())
        {
            // Add comes last, so only characters at or below the threshold enter the set, and it
            // fails for those already in it. With a threshold of 5, a count of 5 gives a try and 4
            // and 3 give none; after a reload to 30, falling to 5 counts again.
            if (entity is not Character character || character.BulletCount > ammoCount || !triggeredCharacters.Add(character))
                continue;
            character.BulletCountChanged += OnBulletCountChanged;
            CurrentTryCount++;
            return true;
        }
        return false;
    }

    private void OnBulletCountChanged(object? sender, CharacterBulletCountChangedEventArgs args)
    {
        // The set and the subscriptions change together, so a character in the set has exactly one
        // handler.
        if (args.CurrentCount > ammoCount && sender is Character character && triggeredCharacters.Remove(character))
            character.BulletCountChanged -= OnBulletCountChanged;
    }
}

/// <summary>Counts down for every character while it stands in cover.</summary>
internal sealed class AutoUseCheckCoverTime : AutoUseCheck
{
    private readonly int coverElapsedFrame;
    /// <summary>
    /// Holds only characters in cover, with the steps left until the next try. Values go below 0
    /// while no poll collects them.
    /// </summary>
    private readonly OrderedDictionary<Character, int> coverFrameRemained = [];

    public AutoUseCheckCoverTime(in AutoUseContext context) : base(context)
    {
        coverElapsedFrame = context.Number;
        Battle.BattleEntitySpawned += (_, args) =>
        {
            if (args.Entity is Character character)
                character.CoverStateChanged += OnCoverStateChanged;
        };
        // Those already in cover may report no change, so their countdown starts here with the
        // full time.
        foreach (var character in Battle.AllAliveCharacters)
        {
            character.CoverStateChanged += OnCoverStateChanged;
            if (character.CoverState == CoverState.Covered)
                coverFrameRemained.TryAdd(character, coverElapsedFrame);
        }
        EveryFrame(() =>
        {
            for (var i = 0; i < coverFrameRemained.Count; i++)
                coverFrameRemained.SetAt(i, coverFrameRemained.GetAt(i).Value - 1);
        });
    }

    /// <summary>
    /// A repeated report changes nothing: TryAdd keeps a running countdown, and removing an absent
    /// key does nothing. Inactive checks still follow the cover state, so the dictionary is right
    /// when they become active.
    /// </summary>
    private void OnCoverStateChanged(object? sender, CoverStateChangedEventArgs args)
    {
        if (sender is not Character character)
            return;
        if (args.ChangedState == CoverState.Covered)
            coverFrameRemained.TryAdd(character, coverElapsedFrame);
        else
            coverFrameRemained.Remove(character);
    }

    /// <summary>
    /// Time in cover before the check became active again doesn't count: everyone in cover starts
    /// over with the full time.
    /// </summary>
    protected override void ResetCondition()
    {
        base.ResetCondition();
        for (var i = 0; i < coverFrameRemained.Count; i++)
            coverFrameRemained.SetAt(i, coverElapsedFrame);
    }

    protected override bool CheckConditionInternal()
    {
        if (!IsActive)
            return false;
        foreach (var entity in Candidates())
            if (entity is Character character && coverFrameRemained.TryGetValue(character, out var remained) && remained <= 0)
            {
                // Gives one try for each full period and carries the rest over: with a period of
                // 30 and -65 left, it goes to -35, -5 and 25, which is three tries. The test for
                // at least 1 ends the loop after one round when the period is 0, as adding 0 would
                // never get above it.
                do
                {
                    remained += coverElapsedFrame;
                    IsConditionOK = true;
                    CurrentTryCount++;
                }
                while (coverElapsedFrame >= 1 && remained <= 0);
                coverFrameRemained[character] = remained;
                // One character is collected at each call; others that are due keep their surplus
                // for later calls.
                break;
            }
        // Tries left from earlier calls are enough, even if nobody was due this time.
        return IsConditionOK || CurrentTryCount >= TryCount;
    }
}
