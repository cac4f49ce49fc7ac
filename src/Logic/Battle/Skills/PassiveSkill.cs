/*
 * Holds the settings and the running counters of one self-triggering skill for one owner. The
 * constructor turns the data into ready limits, cool times in frames and timeline values for the
 * skill's level. Enable resets the counters and must come before the first Update. From then on,
 * outside code raises the try count and calls SetTriggered, while Update, once per frame, settles
 * a pending trigger into the counts and cool times. Equality rests on identity alone, so the
 * moving counters never affect it.
 */
namespace Zorv.Battles;

/// <summary>A skill that triggers by itself. Its executions watch for the moment; it keeps their common counts and cool times.</summary>
public sealed class PassiveSkill : IEquatable<PassiveSkill>
{
    private bool isTriggered;

    /// <summary>Cool times in milliseconds: at the start, and between triggers.</summary>
    public PassiveSkill(BattleEntity owner, int level, PassiveSkillData passiveData, (long Start, long Reuse) coolTimes, SkillSlot slot)
    {
        // Without trigger data, a fresh PassiveTriggerData stands in: empty texts and a rate of
        // 10000, which is certain.
        var condition = passiveData.TriggerCondition ?? new PassiveTriggerData();
        Owner = owner;
        Level = level;
        Slot = slot;
        SkillId = passiveData.SkillId;
        TriggerEvent = condition.Event;
        TriggerExpressionText = condition.ConditionExpression.Trim();
        TriggerParametersText = condition.Parameters;
        TriggerRate = new BasisPoint(condition.TriggerRate);
        EchelonConstraint = condition.EchelonConstraint;
        CoolTimeNotTrigger = passiveData.CoolTimeNotTrigger;
        // Zero or less means no limit, so users can compare counts without a special case.
        MaxTriggerCount = passiveData.MaxTriggerCount > 0 ? passiveData.MaxTriggerCount : int.MaxValue;
        TryCount = passiveData.TryCount;
        ResetTryCountUseSkill = passiveData.ResetTryCountUseSkill;
        TriggerSourceSortRule = passiveData.TriggerSourceFindRule.Sort;
        TriggerSourceCandidateRule = new TargetCandidateRule(passiveData.TriggerSourceFindRule.EssentialCandidate,
            passiveData.TriggerSourceFindRule.OptionalCandidate);
        StartCooltime = BattleService.MilliSecondToLogicFrame(coolTimes.Start);
        ReuseCooltime = BattleService.MilliSecondToLogicFrame(coolTimes.Reuse);
        // Unlike the trigger limit, 0 stays 0 here; only a negative value lifts the limit.
        Duration = passiveData.Duration >= 0 ? passiveData.Duration : int.MaxValue;
        SkillTargetType = passiveData.SkillTargetType == PassiveSkillTargetType.None ? PassiveSkillTargetType.UseSkillEntityTargetingRule
            : passiveData.SkillTargetType;
        var timeline = passiveData.EntityTimeline ?? [];
        for (var index = 0; index < timeline.Count; index++)
        {
            var entry = timeline[index];
            // The tag is read before the entity check, so an entry without an entity can still
            // mark the end. The last such entry wins, and without one TimelineDuration stays 0.
            if (entry.Tag == AbilityActivateTag.ActionEnd)
                TimelineDuration = entry.Frame;
            if (entry.Entity == null)
                continue;
            // The index is the place in the whole timeline, skipped entries included, so it can
            // differ from the place in EntityTimeline.
            var value = entry.Entity.ToSkillEntityValue(level, index, TargetCandidateRule.Invalid, TargetSortRule.Empty);
            value.SetDamageDistributeRate(entry.DamageDistributeRate);
            EntityTimeline.Add((entry.Frame, value));
        }
    }

    public int SkillId { get; }
    public int Level { get; }
    public SkillSlot Slot { get; }
    public BattleEntity Owner { get; }
    public int StartCooltime { get; }
    public int ReuseCooltime { get; }
    public int Duration { get; }
    public PassiveTriggerEvent TriggerEvent { get; }
    public string TriggerExpressionText { get; }
    public string TriggerParametersText { get; }
    public BasisPoint TriggerRate { get; }
    public EchelonConstraint EchelonConstraint { get; }
    public int MaxTriggerCount { get; }
    /// <summary>Every so many successful evaluations trigger; below 1, each one.</summary>
    public int TryCount { get; }
    public long CoolTimeNotTrigger { get; }
    public bool ResetTryCountUseSkill { get; }
    public int CurrentTriggerCount { get; set; }
    public int CurrentTryCount { get; set; }
    /// <summary>
    /// Loaded by Enable and Update, but not counted down in this class.
    /// </summary>
    public int CurrentCooltime { get; set; }
    public int LastTriggerFrame { get; set; }
    /// <summary>Frames since enabling.</summary>
    public int Elapsed { get; set; }
    public TargetSortRule TriggerSourceSortRule { get; }
    public TargetCandidateRule TriggerSourceCandidateRule { get; }
    /// <summary>
    /// Falls by one per Update with no floor, so it goes below zero once the wait is over; test it
    /// with a comparison, not for equality with 0.
    /// </summary>
    public long RemainedCoolTimeNotTriggerFrame { get; set; }
    public int TimelineDuration { get; }
    public PassiveSkillTargetType SkillTargetType { get; }
    public List<(int Frame, SkillEntityValue Value)> EntityTimeline { get; } = [];

    public int MaxExecutionCount => SkillService.RequireTriggerSource(TriggerEvent) ? TriggerSourceCandidateRule.MaxCount : 1;
    public TargetSideId TargetSide => TriggerSourceCandidateRule.TargetSide;

    public void Enable()
    {
        RemainedCoolTimeNotTriggerFrame = 0;
        LastTriggerFrame = Elapsed = CurrentTriggerCount = CurrentTryCount = 0;
        CurrentCooltime = StartCooltime;
        isTriggered = false;
    }

    /// <summary>However many triggers a frame had, they count as one.</summary>
    public void Update()
    {
        Elapsed++;
        RemainedCoolTimeNotTriggerFrame--;
        if (!isTriggered)
            return;
        CurrentCooltime = ReuseCooltime;
        // Elapsed has already risen in this call: a trigger set while it was 10 is recorded as
        // frame 11.
        LastTriggerFrame = Elapsed;
        RemainedCoolTimeNotTriggerFrame = CoolTimeNotTrigger;
        CurrentTriggerCount++;
        // Keeps the tries left over beyond a full round: with TryCount 3 and 4 tries, 1 carries
        // over. The check for below 1 also prevents a division by zero.
        CurrentTryCount = ResetTryCountUseSkill || TryCount < 1 ? 0 : CurrentTryCount % TryCount;
        isTriggered = false;
    }

    public void IncreaseTryCount() => CurrentTryCount++;

    /// <summary>
    /// Only raises a flag; counts and cool times stay as they were until the next Update.
    /// </summary>
    public void SetTriggered() => isTriggered = true;

    public List<BattleEntity> FindTriggerSources(Battle battle) =>
        Owner.EntityTargetFinder.FindTargets(battle, new TargetSearch(TriggerSourceCandidateRule, TriggerSourceSortRule)
        {
            TargetPosition = Owner.Position2D,
            Direction = Owner.Direction,
            SkillSlot = Slot,
        }) ?? [];

    /// <summary>
    /// Level is left out, so the same skill of the same owner at two levels counts as equal.
    /// </summary>
    public bool Equals(PassiveSkill? other) =>
        ReferenceEquals(this, other) || (other is not null && Slot == other.Slot && SkillId == other.SkillId
        && Owner.EntityId == other.Owner.EntityId && TriggerEvent == other.TriggerEvent
        && TriggerExpressionText == other.TriggerExpressionText
        && TriggerParametersText == other.TriggerParametersText);

    public override bool Equals(object? other) => Equals(other as PassiveSkill);

    /// <summary>
    /// Folds the same six values that Equals compares; change both together, or equal skills may
    /// land in different hash buckets.
    /// </summary>
    public override int GetHashCode() =>
        HashFold.Of((int)Slot, SkillId, Owner.EntityId.GetHashCode(), (int)TriggerEvent, HashFold.Text(TriggerExpressionText),
        HashFold.Text(TriggerParametersText));
}
