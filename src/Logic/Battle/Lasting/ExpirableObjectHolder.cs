/*
 * Decides when something that lasts on a combatant is over, with coroutines that count frames or
 * acts, or watch hit points. The generic class stores the value and starts the checks from its
 * constructors; the base class runs them. One check serves the end condition and a second may
 * serve a removal condition; both close through SetExpired, as does Expire from outside. That sets
 * IsExpired, which is never reset, stops the checks and raises OnExpired. Within the checks, only
 * the end check advances Elapsed, against which durations are measured.
 */
using System.Collections;
using System.Globalization;
using DamageOverTimeRemoveCondition = Zorv.Battles.DamageOverTimeEffectData.DamageOverTimeRemoveCondition;

namespace Zorv.Battles;

/// <summary>Watches how long something lasts on a combatant. It marks itself expired; its owner drops it from his lists.</summary>
public abstract class ExpirableObjectHolder
{
    /// <summary>
    /// What to do when the checks stop, such as stopping a counter. Null until something is added,
    /// and again once it has run.
    /// </summary>
    private List<Action>? onCheckStopList;

    /// <summary>
    /// Starts no check: those need the value for the duration by stat, and the derived constructor
    /// sets that only after this one.
    /// </summary>
    private protected ExpirableObjectHolder(BattleEntity? owner) => OwnerBattleEntity = owner;

    /// <summary>Raised every time the holder is ended, even when it had ended before.</summary>
    public event EventHandler? OnExpired;

    /// <summary>Frames counted by the end check.</summary>
    public int Elapsed { get; private set; }
    /// <summary>The largest number for conditions that count something else.</summary>
    public int DurationFrame { get; private set; }
    public bool IsExpired { get; private set; }
    /// <summary>Ended by the removal condition.</summary>
    public bool IsRemoved { get; private set; }
    /// <summary>
    /// Follows the latest Expire call; an end by a condition leaves it as it was.
    /// </summary>
    public bool IsDispelled { get; private set; }
    /// <summary>
    /// A hit point condition needs an owner, since that check reads his rate.
    /// </summary>
    public BattleEntity? OwnerBattleEntity { get; }
    public Character? OwnerCharacter => OwnerBattleEntity as Character;
    public IEnumerator? EndConditionChecker { get; private set; }
    public IEnumerator? RemoveConditionChecker { get; private set; }
    /// <summary>
    /// With 300 frames and 120 counted, 180 remain. For conditions that count acts it runs down
    /// from int.MaxValue and doesn't foretell the end; with EndCondition.None it is 0 even while
    /// the holder lives.
    /// </summary>
    public int RemainDuration => IsExpired ? 0 : DurationFrame - Elapsed;

    public void SetExpired()
    {
        // Set first, so that stop actions and handlers see the holder as ended, and a routine that
        // gets one more step knows to quit.
        IsExpired = true;
        StopChecks();
        OnExpired?.Invoke(this, EventArgs.Empty);
    }

    public void SetRemoved()
    {
        // Set before the event, so that handlers can tell a removal from a plain end.
        IsRemoved = true;
        SetExpired();
    }

    /// <summary>Ends it before its time: by a dispel, or because something replaced it or took it away.</summary>
    public void Expire(bool isDispel = false)
    {
        Elapsed = DurationFrame;
        IsDispelled = isDispel;
        SetExpired();
    }

    public void StopChecks()
    {
        CoroutineManager.Instance.StopCoroutine(EndConditionChecker);
        CoroutineManager.Instance.StopCoroutine(RemoveConditionChecker);
        EndConditionChecker = RemoveConditionChecker = null;
        if (onCheckStopList is not List<Action> actions)
            return;
        // Let go before the actions run, so that an action leading back here, or a second call,
        // doesn't run them again.
        onCheckStopList = null;
        foreach (var action in actions)
            action();
    }

    public void AddCheckStopAction(Action action) => (onCheckStopList ??= []).Add(action);

    private protected abstract int GetExtendedDurationByStat(int duration);

    /// <summary>
    /// A hit point condition is built into the end check, not run as a second one, so meeting it
    /// counts as a plain end. Frames or hit points end the holder, whichever comes first. The
    /// sender's stat doesn't change a duration bound to hit points.
    /// </summary>
    private protected void StartChecks(int duration, DamageOverTimeRemoveCondition removeCondition, long hitPointRate)
    {
        if (duration < 0)
            duration = int.MaxValue;
        var isBoundToHitPoints = removeCondition != DamageOverTimeRemoveCondition.None;
        DurationFrame = isBoundToHitPoints ? duration : GetExtendedDurationByStat(duration);
        EndConditionChecker = Start(CoDurationCheck(DurationFrame, true, isBoundToHitPoints ? IsHitPointRateReached : null));

        // The comparison binds before the equality: HpRateOver is met at or above the limit,
        // another condition below it. With a limit of 3000, a raw rate of 3000 meets HpRateOver
        // and 2999 meets the other.
        bool IsHitPointRateReached() =>
            OwnerBattleEntity!.HitPointRate.RawValue >= hitPointRate == (removeCondition == DamageOverTimeRemoveCondition.HpRateOver);
    }

    private protected void StartChecks(EndCondition endCondition, string? first, string? second, EndCondition removeCondition,
        string? removeFirst, string? removeSecond)
    {
        EndConditionChecker = StartEndConditionCheck(true, endCondition, first, second);
        if (removeCondition != EndCondition.None && !IsExpired)
            RemoveConditionChecker = StartEndConditionCheck(false, removeCondition, removeFirst, removeSecond);
        // An end that comes while a check is being started finds the routine not yet in its
        // property, so stopping again catches and clears it.
        if (IsExpired)
            StopChecks();
    }

    private IEnumerator? StartEndConditionCheck(bool isEnd, EndCondition condition, string? first, string? second)
    {
        if (isEnd)
            DurationFrame = condition == EndCondition.None ? 0 : int.MaxValue;
        switch (condition)
        {
            case EndCondition.Duration:
                var duration = ParseCount(first);
                // A negative count becomes int.MaxValue, which the stat leaves alone. A removal
                // duration is compared with Elapsed too, so it relies on an end check that counts
                // frames.
                duration = GetExtendedDurationByStat(duration < 0 ? int.MaxValue : duration);
                if (isEnd)
                    DurationFrame = duration;
                return Start(CoDurationCheck(duration, isEnd, null));
            case EndCondition.UseExSkillCount:
                return Start(CoCountCheck(ParseCount(first), new ExSkillCounter(OwnerBattleEntity), isEnd));
            // Must stand before the cases below, which need a Character to count on. For another
            // owner the holder ends at once, as expired and not as removed, even when this is the
            // removal condition.
            case EndCondition.ReloadCount or EndCondition.AmmoCount or EndCondition.AmmoHit or EndCondition.HitCount
                when OwnerCharacter is null:
                SetExpired();
                return null;
            case EndCondition.ReloadCount:
                return Start(CoCountCheck(ParseCount(first), new ReloadCounter(OwnerCharacter!), isEnd));
            case EndCondition.AmmoCount:
                return Start(CoCountCheck(ParseCount(first), new AmmoCounter(OwnerCharacter!), isEnd));
            case EndCondition.AmmoHit:
                return Start(CoCountCheck(ParseCount(first), new AmmoHitCounter(OwnerCharacter!), isEnd));
            case EndCondition.HitCount:
                // The first argument lists skill types by name, parted by commas, with blanks
                // trimmed; an empty or unknown name throws. The second is the number of hits.
                var types = (first ?? "").Split(',').Select(name => Enum.Parse<SkillType>(name.Trim())).ToHashSet();
                var limit = ParseCount(second);
                return Start(CoHitCountCheck(new HitCounter(OwnerCharacter!, types, limit, () => End(isEnd)), limit, isEnd));
            default:
                return null;
        }
    }

    /// <summary>
    /// A missing argument throws rather than counting as zero.
    /// </summary>
    private static int ParseCount(string? text) => int.Parse(text ?? "", NumberStyles.Integer, CultureInfo.InvariantCulture);

    private static IEnumerator Start(IEnumerator routine)
    {
        CoroutineManager.Instance.StartCoroutine(routine);
        return routine;
    }

    private void End(bool isEnd)
    {
        if (isEnd)
            SetExpired();
        else
            SetRemoved();
    }

    // A routine stopped between the two passes of a frame still gets its late step, so each asks whether the holder has ended.

    private IEnumerator CoDurationCheck(int limit, bool isEnd, Func<bool>? isOver)
    {
        // With a limit of 2, the first late step makes Elapsed 1 and the second makes it 2, and
        // the loop's test ends the holder in that same step. A limit of 0 ends it in the first
        // early pass.
        yield return WaitForPreUpdate.Next;
        while (!IsExpired)
        {
            if (Elapsed >= limit || isOver?.Invoke() == true)
            {
                End(isEnd);
                yield break;
            }
            yield return WaitForLateUpdate.Next;
            CountFrame(isEnd);
        }
    }

    private IEnumerator CoCountCheck(int limit, ConditionCounter counter, bool isEnd)
    {
        // Whatever ends the holder, StopChecks then stops the counter too, so no path needs its
        // own clean-up.
        AddCheckStopAction(counter.Stop);
        while (counter.Count < limit)
        {
            yield return WaitForLateUpdate.Next;
            // Without this, a late step after the end could reach End below and raise OnExpired
            // again.
            if (IsExpired)
                yield break;
            CountFrame(isEnd);
        }
        End(isEnd);
    }

    /// <summary>The counter ends the holder itself, in the middle of a frame.</summary>
    private IEnumerator CoHitCountCheck(HitCounter counter, int limit, bool isEnd)
    {
        AddCheckStopAction(counter.Stop);
        while (counter.Count < limit && !IsExpired)
        {
            yield return WaitForLateUpdate.Next;
            CountFrame(isEnd);
        }
    }

    /// <summary>
    /// Only the end check counts, or two running checks would count each frame twice. After Expire,
    /// Elapsed equals DurationFrame, perhaps int.MaxValue, and must not grow further.
    /// </summary>
    private void CountFrame(bool isEnd)
    {
        if (isEnd && !IsExpired)
            Elapsed++;
    }
}

public sealed class ExpirableObjectHolder<T> : ExpirableObjectHolder, IEquatable<ExpirableObjectHolder<T>> where T : notnull
{
    /// <summary>For damage over time: a negative duration lasts until something else ends it.</summary>
    public ExpirableObjectHolder(T value, int expireConditionArgument, BattleEntity? owner, DamageOverTimeRemoveCondition removeCondition,
        int removeConditionArgument)
        : base(owner)
    {
        // Must precede StartChecks, which reads Value through GetExtendedDurationByStat.
        Value = value;
        StartChecks(expireConditionArgument, removeCondition, removeConditionArgument);
    }

    /// <summary>
    /// The number travels as text and ParseCount reads it back, both in the invariant culture.
    /// </summary>
    public ExpirableObjectHolder(T value, EndCondition endCondition, int endConditionArgumentFirst, BattleEntity? owner)
        : this(value, endCondition, endConditionArgumentFirst.ToString(CultureInfo.InvariantCulture), null, EndCondition.None, null, null,
            owner)
    {
    }

    public ExpirableObjectHolder(T value, EndCondition endCondition, string? endConditionArgumentFirst, string? endConditionArgumentSecond,
        EndCondition removeCondition, string? removeConditionArgumentFirst, string? removeConditionArgumentSecond, BattleEntity? owner)
        : base(owner)
    {
        Value = value;
        StartChecks(endCondition, endConditionArgumentFirst, endConditionArgumentSecond, removeCondition, removeConditionArgumentFirst,
            removeConditionArgumentSecond);
    }

    public T Value { get; }

    private protected override int GetExtendedDurationByStat(int duration) => GetExtendedDurationByStat(Value, duration);

    /// <summary>Buffs, debuffs and crowd control last longer, or shorter, by a stat of their sender.</summary>
    public static int GetExtendedDurationByStat(T value, int duration)
    {
        // These stand for no limit, and scaling them would turn them into a real duration or
        // overflow.
        if (duration is int.MaxValue or < 0)
            return duration;
        var (invoker, category, isChanged) = value switch
        {
            StatusResult status => (status.Invoker, status.Category, status.IsDurationChangedByStat),
            LogicEffect effect => (effect.Invoker, effect.Category, effect.IsDurationChangedByStat),
            DotAbility { LogicEffectToDispel: LogicEffect effect } => (effect.Invoker, effect.Category, effect.IsDurationChangedByStat),
            _ => default,
        };
        // A null sender fails this test too, so the duration stays as given. So it does for values
        // of other types, whose default leaves isChanged false.
        if (!isChanged || invoker is not (Character or SupportActor))
            return duration;
        var stat = category switch
        {
            LogicEffectCategory.Buff => StatType.ExtendBuffDuration,
            LogicEffectCategory.Debuff => StatType.ExtendDebuffDuration,
            LogicEffectCategory.CrowdControl => StatType.ExtendCrowdControlDuration,
            _ => StatType.None,
        };
        // The stat is a factor, so at 0 the duration becomes 0 and the holder ends at its first
        // check.
        return stat == StatType.None ? duration : Truncate.ToInt32(invoker.CurrentStat[stat] * duration * BasisPoint.OneOver10_4);
    }

    /// <summary>
    /// Compares running state, so two holders of equal values stop being equal once their frame
    /// counts differ. Owner and IsRemoved don't take part.
    /// </summary>
    public bool Equals(ExpirableObjectHolder<T>? other) =>
        ReferenceEquals(this, other) || (other is not null && EqualityComparer<T>.Default.Equals(Value, other.Value)
        && Elapsed == other.Elapsed && DurationFrame == other.DurationFrame && IsExpired == other.IsExpired
        && IsDispelled == other.IsDispelled);

    public override bool Equals(object? obj) => Equals(obj as ExpirableObjectHolder<T>);

    /// <summary>
    /// Built from the value alone, because the other compared members change while the holder runs
    /// and would shift its place in a hash table.
    /// </summary>
    public override int GetHashCode() => Value.GetHashCode();

    public static bool operator ==(ExpirableObjectHolder<T>? a, ExpirableObjectHolder<T>? b) =>
        ReferenceEquals(a, b) || (a is not null && a.Equals(b));

    public static bool operator !=(ExpirableObjectHolder<T>? a, ExpirableObjectHolder<T>? b) => !(a == b);
}
