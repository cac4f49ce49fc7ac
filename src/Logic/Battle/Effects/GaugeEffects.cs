/*
 * Turns battle definitions into effects in three steps: a data object holds raw numbers,
 * ToLogicEffectValue converts them (durations into frames, id strings into lists), and
 * CreateEffect binds the result to an EffectSource. One value can make many effects, so state that
 * changes during battle belongs in the effect. The crowd control gauge listens to the Processor's
 * events between Begin and End, fills on them, decays in Tick and sends its release effects when
 * full. The cost regeneration ban marks its target for the same span. The remaining effects carry
 * numbers for other code to apply.
 */
namespace Zorv.Battles;

public sealed class CrowdControlGaugeEffectData : LogicEffectData
{
    public CrowdControlGaugeEffect.ApplyType ApplyCrowdControlType;
    /// <summary>
    /// Converted by LogicFrames.Duration before the effect sees it, so this number and
    /// DurationFrame are in different units.
    /// </summary>
    public int Duration;
    public int MaxGaugeValue;
    /// <summary>
    /// Crowd control whose template id is listed here adds nothing to the gauge.
    /// </summary>
    public string? IgnoreLogicEffectTemplateIdList;
    /// <summary>
    /// Ids of the effects sent when the gauge is full; the effect resolves them at its own Level.
    /// </summary>
    public string? MaxGaugeLogicEffectGroupIdList;
    /// <summary>
    /// In gauge points. Without the oppression calculation a point is one millisecond of crowd
    /// control, so 500 here takes off about half a second's worth of control per second.
    /// </summary>
    public long GaugeReduceValuePerSecond;
    /// <summary>
    /// In milliseconds, counted from the last gain; Begin converts it to frames.
    /// </summary>
    public long GaugeReduceStartDelay;
    public bool IsCalculateOppression;

    public override LogicEffectValue ToLogicEffectValue() => new CrowdControlGaugeEffectValue(this);
}

public sealed class CrowdControlGaugeEffectValue(CrowdControlGaugeEffectData data) : LogicEffectValue(data)
{
    public readonly CrowdControlGaugeEffect.ApplyType ApplyCrowdControlType = data.ApplyCrowdControlType;

    public int DurationFrame { get; } = LogicFrames.Duration(data.Duration);
    public int MaxGaugeValue { get; } = data.MaxGaugeValue;
    /// <summary>
    /// Parsed once here, because the list is searched for each crowd control effect that passes the
    /// other tests in Counts.
    /// </summary>
    public List<string> IgnoreLogicEffectTemplateIdList { get; } = ParseIds(data.IgnoreLogicEffectTemplateIdList);
    public List<string> MaxGaugeLogicEffectGroupIdList { get; } = ParseIds(data.MaxGaugeLogicEffectGroupIdList);
    public bool IsCalculateOppression { get; } = data.IsCalculateOppression;
    public long GaugeReduceValuePerSecond { get; } = data.GaugeReduceValuePerSecond;
    public long GaugeReduceStartDelay { get; } = data.GaugeReduceStartDelay;

    public override LogicEffect CreateEffect(in EffectSource source) => new CrowdControlGaugeEffect(this, source);
}

/// <summary>Fills with the milliseconds of crowd control on its target; each time it is full, it lets effects loose.</summary>
public sealed class CrowdControlGaugeEffect : LastingEffect
{
    public enum ApplyType
    {
        /// <summary>Only crowd control that takes hold.</summary>
        Default,
        /// <summary>What was resisted counts too.</summary>
        IncludeImmune,
    }

    private const int MillisecondsPerSecond = 1000;

    private readonly CrowdControlGaugeEffectValue value;
    /// <summary>
    /// Resolved once in the constructor and reused for each release; CreateFromValue makes fresh
    /// effects from these values.
    /// </summary>
    private readonly List<LogicEffectValue> maxGaugeLogicEffectValueList;
    private readonly long crowdControlFactor = ConstData.CombatData.CrowdControlFactor;
    /// <summary>
    /// Starts far beyond a reachable frame, so Tick cannot decay the gauge before a first gain has
    /// set it. The field is a long, so adding the delay to int.MaxValue does not overflow.
    /// </summary>
    private long lastGaugeAddedFrame = int.MaxValue;
    /// <summary>
    /// Whole points per frame; zero turns decay off.
    /// </summary>
    private int gaugeReducePerFrame;
    private long gaugeReduceDelayFrame;

    public CrowdControlGaugeEffect(CrowdControlGaugeEffectValue value, in EffectSource source) : base(value, source)
    {
        this.value = value;
        MaxGaugeValue = value.MaxGaugeValue;
        // The values are made with this effect's Level, so releases follow the level of the gauge.
        // OfType drops the nulls, so an id that yields no value is passed over and the other ids
        // still work.
        maxGaugeLogicEffectValueList = [.. value.MaxGaugeLogicEffectGroupIdList.Select(id =>
            LogicEffectFactory.CreateLogicEffectValue(id, Level)).OfType<LogicEffectValue>()];
    }

    public int DurationFrame => value.DurationFrame;
    /// <summary>
    /// Called at the end of End, when the gauge no longer listens to the Processor.
    /// </summary>
    public Action? OnExpired { get; set; }
    /// <summary>The change, and whether it is decay.</summary>
    public Action<int, bool>? OnAddGauge { get; set; }
    /// <summary>
    /// Copied from the value because it can be changed for this one effect. Zero or less stops
    /// releases while gains still add up.
    /// </summary>
    public int MaxGaugeValue { get; set; }
    /// <summary>
    /// Gains and decay both stop at zero. With a positive maximum, what is left after a gain is
    /// below that maximum, since full portions are released at once.
    /// </summary>
    public int CurrentGauge { get; set; }
    public long GaugeReduceValuePerSecond => value.GaugeReduceValuePerSecond;
    public long GaugeReduceStartDelay => value.GaugeReduceStartDelay;

    public override bool IsDurationChangedByStat => false;

    protected override void Begin()
    {
        // Integer division drops the remainder: with 30 frames a second, 100 points a second
        // become 3 a frame, which is 90 a second, and anything below 30 becomes 0, so the gauge
        // does not decay.
        gaugeReducePerFrame = (int)(GaugeReduceValuePerSecond / LogicGameTime.LogicFramePerSecond);
        // Multiplies before dividing, so that a delay of less than a second survives: with 30
        // frames a second, 500 milliseconds give 30 * 500 / 1000 = 15 frames.
        gaugeReduceDelayFrame = LogicGameTime.LogicFramePerSecond * GaugeReduceStartDelay / MillisecondsPerSecond;
        Processor.LogicEffectHit += OnHit;
        // Resisted crowd control is reported by an event of its own, so it is heard in this mode
        // alone.
        if (value.ApplyCrowdControlType == ApplyType.IncludeImmune)
            Processor.LogicEffectImmune += OnImmune;
    }

    protected override void End()
    {
        // The handlers go before OnExpired is called, so nothing the callback sets off can fill an
        // expired gauge. Removing OnImmune needs no check of the mode, because taking off a
        // handler that was not added does nothing.
        Processor.LogicEffectHit -= OnHit;
        Processor.LogicEffectImmune -= OnImmune;
        OnExpired?.Invoke();
    }

    protected override void Tick(bool isFirst)
    {
        // Decay waits until the delay has passed since the last gain, then runs on each tick. A
        // new gain moves lastGaugeAddedFrame and so starts the wait again. With a last gain at
        // frame 100 and a delay of 15, frame 115 is the first to decay.
        if (isFirst || CurrentGauge <= 0 || gaugeReducePerFrame <= 0 || Battle.CurrentFrame < lastGaugeAddedFrame + gaugeReduceDelayFrame)
            return;
        // The floor keeps a last step that is larger than the rest from making the gauge negative:
        // 2 points less 5 leave 0.
        CurrentGauge = Math.Max(0, CurrentGauge - gaugeReducePerFrame);
        // Gains release full portions themselves, so this matters when MaxGaugeValue or
        // CurrentGauge was set from outside. There is no hit to take places from, so the target's
        // own position and direction stand in.
        ReleaseWhileFull(Target!.Position2D, Target.Position2D, Target.Direction, BulletEntity);
        OnAddGauge?.Invoke(-gaugeReducePerFrame, true);
    }

    private void OnHit(object? sender, LogicEffectHitEventArgs args)
    {
        // In Default mode a report with IsHit false is dropped; in IncludeImmune mode it counts as
        // well. Both modes still have to pass Counts.
        if ((args.IsHit || value.ApplyCrowdControlType != ApplyType.Default)
            && Counts(args.Category, args.TargetId, args.DurationFrame, args.TemplateId))
            Fill(args.DurationFrame, args.AttackerId, args.HitPosition, args.BulletPosition, args.BulletDirection, args.BulletEntity);
    }

    private void OnImmune(object? sender, LogicEffectImmuneEventArgs args)
    {
        if (Counts(args.Category, args.TargetId, args.DurationFrame, args.TemplateId))
            Fill(args.DurationFrame, args.AttackerId, args.HitPosition, args.BulletPosition, args.BulletDirection, args.BulletEntity);
    }

    /// <summary>
    /// Lets through crowd control on this effect's own target that is not on the ignore list. The
    /// duration must be at least one frame, and int.MaxValue is refused, because Fill turns the
    /// duration into points and that many milliseconds would not fit an int.
    /// </summary>
    private bool Counts(LogicEffectCategory category, EntityId targetId, int durationFrame, string templateId) =>
        category == LogicEffectCategory.CrowdControl && targetId == TargetEntityId && durationFrame is >= 1 and < int.MaxValue
            && !value.IgnoreLogicEffectTemplateIdList.Contains(templateId);

    /// <summary>
    /// Turns frames back into milliseconds, the unit of the gauge: with 30 frames a second, 60
    /// frames give 60 * 1000 / 30 = 2000. The product is taken as a long, since an int would
    /// overflow beyond about 2.1 million frames. An attacker that is no longer found counts with an
    /// oppression power of 0, so the control still adds to the gauge.
    /// </summary>
    private void Fill(int durationFrame, EntityId attackerId, Vec2 hitPosition, Vec2 bulletPosition, Vec2 bulletDirection,
        Entity? bulletEntity) =>
        ProcessAddGauge((int)((long)durationFrame * MillisecondsPerSecond / LogicGameTime.LogicFramePerSecond),
            Battle.FindBattleEntity(attackerId)?.CurrentStat[StatType.OppressionPower] ?? 0, hitPosition, bulletPosition, bulletDirection,
            bulletEntity);

    private void ProcessAddGauge(int gain, long oppressionPower, Vec2 hitPosition, Vec2 bulletPosition, Vec2 bulletDirection,
        Entity? bulletEntity)
    {
        // Scales the gain by the attacker's power less the target's resistance. With a factor of
        // 100 and a Multiplier of 10000, a lead of 50 gives (5000 + 10000) / 10000 = 1.5, so 2000
        // becomes 3000; equal stats leave the gain as it is. A resistance far above the power can
        // make the result negative.
        if (value.IsCalculateOppression)
            gain = Truncate.ToInt32(((oppressionPower - Target!.CurrentStat[StatType.OppressionResist]) * crowdControlFactor
                + BasisPoint.Multiplier) * BasisPoint.OneOver10_4 * gain);
        // Set before the release, and for a gain of any size, so each counted crowd control puts
        // decay off again.
        lastGaugeAddedFrame = Battle.CurrentFrame;
        // The floor is needed because the oppression calculation can give a negative gain.
        CurrentGauge = Math.Max(0, CurrentGauge + gain);
        ReleaseWhileFull(hitPosition, bulletPosition, bulletDirection, bulletEntity);
        OnAddGauge?.Invoke(gain, false);
    }

    /// <summary>A gauge without size never fills.</summary>
    private void ReleaseWhileFull(Vec2 hitPosition, Vec2 bulletPosition, Vec2 bulletDirection, Entity? bulletEntity)
    {
        // Releases the whole list once for each full portion and keeps the rest: a gauge of 2500
        // with a maximum of 1000 releases twice and leaves 500. Without the test for a positive
        // maximum, subtracting zero would loop forever. A portion is taken off after its effects
        // are sent.
        for (; MaxGaugeValue > 0 && CurrentGauge >= MaxGaugeValue; CurrentGauge -= MaxGaugeValue)
            foreach (var release in maxGaugeLogicEffectValueList)
                Send(LogicEffectFactory.CreateFromValue(release, EffectSource.From(this, Target) with
                {
                    HitPosition = hitPosition,
                    BulletPosition = bulletPosition,
                    BulletDirection = bulletDirection,
                    BulletEntity = bulletEntity,
                }));
    }
}

// Skill cost.

public sealed class CostRegenBanEffectData : LogicEffectData
{
    public long Duration;
    public bool Dispellable;

    public override LogicEffectValue ToLogicEffectValue() => new CostRegenBanEffectValue(this);
}

public sealed class CostRegenBanEffectValue(CostRegenBanEffectData data) : LogicEffectValue(data)
{
    public long DurationFrame { get; } = LogicFrames.Duration(data.Duration);
    public bool Dispellable { get; } = data.Dispellable;

    public override LogicEffect CreateEffect(in EffectSource source) => new CostRegenBanEffect(this, source);
}

/// <summary>While any of its side's characters is banned, a side gains no cost.</summary>
public sealed class CostRegenBanEffect(CostRegenBanEffectValue value, in EffectSource source) : LastingEffect(value, source)
{
    public long DurationFrame => value.DurationFrame;
    public bool Dispellable => value.Dispellable;

    /// <summary>
    /// Paired with the removal in End; drop either one and the target's ban no longer matches the
    /// life of this effect.
    /// </summary>
    protected override void Begin() => Target!.AttachCostRegenBanEffect();

    protected override void End() => Target!.RemoveCostRegenBanEffect();
}

public sealed class AddSkillCostEffectData : LogicEffectData
{
    public long Amount;

    public override LogicEffectValue ToLogicEffectValue() => new AddSkillCostEffectValue(this);
}

public sealed class AddSkillCostEffectValue(AddSkillCostEffectData data) : LogicEffectValue(data)
{
    public long Amount { get; } = data.Amount;

    public override LogicEffect CreateEffect(in EffectSource source) => new AddSkillCostEffect(this, source);
}

/// <summary>
/// Has no Begin or Tick of its own: the amount is read from outside, so 10000 adds one whole cost.
/// </summary>
public sealed class AddSkillCostEffect(AddSkillCostEffectValue value, in EffectSource source) : LogicEffect(value, source)
{
    /// <summary>In 1/10000 of one cost.</summary>
    public long Amount => value.Amount;

    public override bool IsDurationChangedByStat => false;
}

public sealed class SkillCostChangeEffectData : LogicEffectData
{
    public long BaseAmount;
    public long Coefficient;
    public EndCondition EndCondition;
    /// <summary>
    /// What this number means depends on EndCondition, so the two must be set together.
    /// </summary>
    public int EndConditionArgument;
    public bool Dispellable;

    public override LogicEffectValue ToLogicEffectValue() => new SkillCostChangeEffectValue(this);
}

public sealed class SkillCostChangeEffectValue(SkillCostChangeEffectData data) : LogicEffectValue(data)
{
    public long BaseAmount { get; } = data.BaseAmount;
    public long Coefficient { get; } = data.Coefficient;
    public EndCondition EndCondition { get; } = data.EndCondition;
    /// <summary>
    /// Converted with the condition at hand, because the condition decides how the argument is to
    /// be read.
    /// </summary>
    public int EndConditionArgument { get; } = LogicFrames.EndArgument(data.EndCondition, data.EndConditionArgument);
    public bool Dispellable { get; } = data.Dispellable;

    public override LogicEffect CreateEffect(in EffectSource source) => new SkillCostChangeEffect(this, source);
}

public sealed class SkillCostChangeEffect(SkillCostChangeEffectValue value, in EffectSource source) : LogicEffect(value, source)
{
    public EndCondition EndCondition => value.EndCondition;
    public int EndConditionArgument => value.EndConditionArgument;
    public bool Dispellable => value.Dispellable;
    public long BaseAmount => value.BaseAmount;
    public long Coefficient => value.Coefficient;
}

/// <summary>Marks on the target a change of its cards' cost.</summary>
public sealed class SkillCostChangeDummyEffect(SkillCostChangeEffect effect, DummyEffectValue value)
    : DummyEffect(value, EffectSource.From(effect, effect.Target), true)
{
    /// <summary>
    /// Holds the effect itself, so its amounts and end condition can be read through the mark.
    /// </summary>
    public SkillCostChangeEffect SkillCostChangeEffect { get; } = effect;
}

public enum SkillProperty
{
    /// <summary>
    /// Zero, and so what TargetProperty holds when the data sets nothing.
    /// </summary>
    None,
    ReuseCoolTime,
    CoolTime,
    CoolTimeAndStartCoolTime,
    ProjectileRange,
    TargetingRange,
    Invalid,
}

public sealed class ModifySkillEffectData : LogicEffectData
{
    public SkillProperty TargetProperty;
    public StatEvalType EvalType;
    public List<SkillSlot>? ApplySlots;
    public long Amount;
    public int Duration;
    public bool Dispellable;

    public override LogicEffectValue ToLogicEffectValue() => new ModifySkillEffectValue(this);
}

public sealed class ModifySkillEffectValue(ModifySkillEffectData data) : LogicEffectValue(data)
{
    public SkillProperty TargetProperty { get; } = data.TargetProperty;
    public StatEvalType EvalType { get; } = data.EvalType;
    /// <summary>
    /// Copied, so later changes to the data's list do not reach effects already defined. Null is
    /// kept apart from an empty list, so a reader can tell "no slots given" from "none".
    /// </summary>
    public List<SkillSlot>? ApplySlots { get; } = data.ApplySlots == null ? null : [.. data.ApplySlots];
    public long Amount { get; } = data.Amount;
    public int DurationFrame { get; } = LogicFrames.Duration(data.Duration);
    public bool Dispellable { get; } = data.Dispellable;

    public override LogicEffect CreateEffect(in EffectSource source) => new ModifySkillEffect(this, source);
}

/// <summary>Reported as a hit; it changes nothing by itself.</summary>
public sealed class ModifySkillEffect(ModifySkillEffectValue value, in EffectSource source) : LogicEffect(value, source)
{
    public IReadOnlyList<SkillSlot>? ApplySlots => value.ApplySlots;
    public SkillProperty TargetProperty => value.TargetProperty;
    public StatEvalType EvalType => value.EvalType;
    /// <summary>
    /// Widened from the long in the value, so that sums with it are done in floating point.
    /// </summary>
    public double Amount => value.Amount;
    public int DurationFrame => value.DurationFrame;
    public bool Dispellable => value.Dispellable;

    public override ResolvePriority ResolvePriority => ResolvePriority.StatChange;

    public override bool IsDurationChangedByStat => false;
}

// Boss gauges and ammunition.

public sealed class GroggyGaugeEffectData : LogicEffectData
{
    public long Amount;
    public long TargetCoefficientAmount;
    public long CasterCoefficientAmount;

    public override LogicEffectValue ToLogicEffectValue() => new GroggyGaugeValue(this);
}

public sealed class GroggyGaugeValue(GroggyGaugeEffectData data) : LogicEffectValue(data)
{
    public long Amount { get; } = data.Amount;
    public long TargetCoefficientAmount { get; } = data.TargetCoefficientAmount;
    public long CasterCoefficientAmount { get; } = data.CasterCoefficientAmount;

    public override LogicEffect CreateEffect(in EffectSource source) => new GroggyGaugeEffect(this, source);
}

/// <summary>
/// Adds to the flat amount a share of the invoker's groggy stat and a share of the target's, both
/// rates in basis points. A flat 100, an invoker's stat of 200 at 5000 and a target rate of 0 give
/// 100 + 100 = 200. A missing invoker, target or stat block counts as 0. Later stat changes do not
/// alter the result.
/// </summary>
public sealed class GroggyGaugeEffect(GroggyGaugeValue value, in EffectSource source) : LogicEffect(value, source)
{
    /// <summary>Fixed when the effect is made.</summary>
    public long Amount { get; } = value.Amount
        + StatOf(source.Invoker) * new BasisPoint(value.CasterCoefficientAmount)
        + StatOf(source.Target) * new BasisPoint(value.TargetCoefficientAmount);

    /// <summary>A summoned obstacle gets its first effects before its stats.</summary>
    private static long StatOf(BattleEntity? entity) => entity?.CurrentStat?[StatType.GroggyGauge] ?? 0;

    public override bool IsDurationChangedByStat => false;
}

public sealed class AddCurrentATGEffectData : LogicEffectData
{
    public long Amount;

    public override LogicEffectValue ToLogicEffectValue() => new AddCurrentATGEffectValue(this);
}

public sealed class AddCurrentATGEffectValue(AddCurrentATGEffectData data) : LogicEffectValue(data)
{
    public long Amount { get; } = data.Amount;

    public override LogicEffect CreateEffect(in EffectSource source) => new AddCurrentATGEffect(this, source);
}

/// <summary>Fills a boss's active gauge.</summary>
public sealed class AddCurrentATGEffect(AddCurrentATGEffectValue value, in EffectSource source) : LogicEffect(value, source)
{
    public long Amount => value.Amount;

    public override bool IsDurationChangedByStat => false;
}

public sealed class ReloadAmmoEffectData : LogicEffectData
{
    public override LogicEffectValue ToLogicEffectValue() => new ReloadAmmoEffectValue(this);
}

public sealed class ReloadAmmoEffectValue(ReloadAmmoEffectData data) : LogicEffectValue(data)
{
    public override LogicEffect CreateEffect(in EffectSource source) => new ReloadAmmoEffect(this, source);
}

/// <summary>
/// Carries no number: its type alone is the message.
/// </summary>
public sealed class ReloadAmmoEffect(ReloadAmmoEffectValue value, in EffectSource source) : LogicEffect(value, source)
{
    public override bool IsDurationChangedByStat => false;
}

public sealed class AddCurrentAmmoEffectData : LogicEffectData
{
    public int AmmoCountToAdd;

    public override LogicEffectValue ToLogicEffectValue() => new AddCurrentAmmoEffectValue(this);
}

public sealed class AddCurrentAmmoEffectValue(AddCurrentAmmoEffectData data) : LogicEffectValue(data)
{
    public int AmmoCountToAdd { get; } = data.AmmoCountToAdd;

    public override LogicEffect CreateEffect(in EffectSource source) => new AddCurrentAmmoEffect(this, source);
}

/// <summary>
/// Passes the count on as defined; limits of the magazine are not checked here.
/// </summary>
public sealed class AddCurrentAmmoEffect(AddCurrentAmmoEffectValue value, in EffectSource source) : LogicEffect(value, source)
{
    public int AmmoCountToAdd => value.AmmoCountToAdd;

    public override bool IsDurationChangedByStat => false;
}
