/*
 * Runs a duel around one gauge. Execute retires the battle's previous duel, finds the marked
 * character, subscribes to attacks and effect hits, opens the time windows and starts one routine
 * for each skill setting. Hits pass through CanMove to ChangeGaugeValue, which applies the factors
 * of the current window and raises GaugeChanged. The routines compare the same gauge with their
 * thresholds frame by frame and fire skills through UseSkill. The duel is decided when the gauge
 * reaches 0 or its maximum, or when the marked character dies; the handlers are then taken off.
 */
using System.Collections;
using Newtonsoft.Json;

namespace Zorv.Battles;

/// <summary>
/// A duel with one marked character: damage to it pushes a gauge down, effects of a kind of their own push it up,
/// and skills fire from it when the gauge passes thresholds.
/// </summary>
public sealed class GroundCommandActivateConfrontationGauge : GroundCommand
{
    public string? TargetCharacterSpawnCommandId;
    public long MaxGaugeValue;
    public long StartGaugeValue;

    // For the presentation.
    public string? PortraitPathLeft;
    public string? PortraitPathRight;
    public float HideDelayInSecond;

    /// <summary>Hits don't count before.</summary>
    public long GaugeActivationDelayInFrame;
    public DivideGaugeMagnificationSetting[]? DivideGaugeMagnificationSettings;
    public ApplySkillSetting[]? ApplySkillSettings;

    private Battle battle = null!;
    private bool expired;
    private long GaugeActivationFrame;

    public event EventHandler<GaugeChangedEventArgment>? GaugeChanged;

    [JsonIgnore]
    public Character? TargetCharacter { get; private set; }

    [JsonIgnore]
    public long CurrentGaugeValue { get; private set; }

    public override void Execute(Battle battle)
    {
        // Must come before the fields below are set: if the previous duel is this same command,
        // Expire still needs its old battle to take the handlers off. Otherwise they would be
        // subscribed twice and each hit would count double.
        battle.CurrentDuel?.Expire();
        battle.CurrentDuel = this;
        expired = false;
        this.battle = battle;
        GaugeActivationFrame = battle.CurrentFrame + GaugeActivationDelayInFrame;
        TargetCharacter = battle.AllAliveCharacters.Find(character =>
            character.CommandIdList?.Contains(TargetCharacterSpawnCommandId!) == true);
        // Without a living target no handler is added and no routine started.
        if (TargetCharacter is not { Alive: true })
            return;
        // Kept within 0 and the maximum: a start of 1500 with a maximum of 1000 gives 1000, which
        // already counts as decided.
        CurrentGaugeValue = Math.Max(0, Math.Min(StartGaugeValue, MaxGaugeValue));
        foreach (var setting in ApplySkillSettings ?? [])
            Run(CoCheckThreshold(setting));
        battle.LogicEffectProcessor.AttackProcessed += LogicEffectProcessor_AttackProcessed;
        battle.LogicEffectProcessor.LogicEffectHit += LogicEffectProcessor_LogicEffectHit;
        foreach (var window in DivideGaugeMagnificationSettings ?? [])
            window.Open(battle);
        // Comes last, so that the presentation finds the target and the starting gauge in place.
        base.Execute(battle);
    }

    /// <summary>
    /// May be called again on an ended duel, as a new duel does with the previous one: removing a
    /// handler that is gone does nothing.
    /// </summary>
    public void Expire()
    {
        battle.LogicEffectProcessor.AttackProcessed -= LogicEffectProcessor_AttackProcessed;
        battle.LogicEffectProcessor.LogicEffectHit -= LogicEffectProcessor_LogicEffectHit;
        expired = true;
    }

    private void ExpireOnce()
    {
        if (!expired)
            Expire();
    }

    private void LogicEffectProcessor_AttackProcessed(object? sender, AttackEventArgs e)
    {
        // CanMove is asked first because it also ends a decided duel, even when the attack was
        // aimed at somebody else.
        if (CanMove() && e.Target == TargetCharacter && e.Damage > 0 && e.HitResultType is not (FontType.Heal or FontType.Immune))
            ChangeGaugeValue(-e.Damage);
    }

    private void LogicEffectProcessor_LogicEffectHit(object? sender, LogicEffectHitEventArgs e)
    {
        if (CanMove() && e.TargetId == TargetCharacter!.EntityId && e.Effect is ConfrontationGaugeRecoverEffect recovery)
            ChangeGaugeValue(recovery.AmountApplied);
    }

    /// <summary>The hit that finds the duel decided ends it.</summary>
    private bool CanMove()
    {
        // Too early is not decided: the hit is dropped and the duel goes on.
        if (battle.CurrentFrame < GaugeActivationFrame)
            return false;
        if (TargetCharacter is { Alive: true } && CurrentGaugeValue > 0 && CurrentGaugeValue < MaxGaugeValue)
            return true;
        ExpireOnce();
        return false;
    }

    /// <summary>
    /// At every edge of a band the rest of the amount goes on with the next band's factor. Floors make loss and gain unequal.
    /// </summary>
    public void ChangeGaugeValue(long amount)
    {
        var rest = unchecked((int)amount);
        var setting = GetCurrentActiveMagificationSettingIndex();
        // An edge belongs to the band above at first and after rising to it, and to the band below
        // after falling to it. A fall that starts on an edge therefore spends one round on nothing
        // but changing bands.
        var inclusive = true;
        // Every round but the last crosses an edge or turns over at one.
        var rounds = setting < 0 ? 1 : 2 * DivideGaugeMagnificationSettings![setting].MagnificationList!.Count + 2;
        // Take bands from 0 with factor 10000 and from 500 with 5000, a gauge of 600 and an amount
        // of -300. At half effect, 200 of the amount brings the gauge down to 500. The remaining
        // 100 counts in full in the lower band and leaves 400.
        while (rest != 0 && rounds-- > 0)
        {
            var (bottom, top, factor, _) = setting < 0
                ? (0, long.MaxValue, BasisPoint.Multiplier, -1)
                : DivideGaugeMagnificationSettings![setting].GetCurrentMagnification(CurrentGaugeValue, inclusive);
            var ratio = factor * 0.0001;
            // Rounds down, not towards zero: at half effect an amount of 3 adds 1, while -3 takes
            // away 2.
            var delta = (long)Math.Floor(ratio * rest);
            var gauge = CurrentGaugeValue;
            // An amount too small to move the gauge is dropped. This also stops a factor of 0
            // before the divisions by the ratio below.
            if (delta == 0)
                break;
            int used;
            if (top != long.MaxValue && gauge + delta >= top)
            {
                // What is spent is counted in the amount before the factor, since the rest meets
                // another factor in the next round.
                used = (int)Math.Floor((top - gauge) / ratio);
                CurrentGaugeValue = Math.Max(0, top);
                inclusive = true;
                if (used == 0 && CurrentGaugeValue >= MaxGaugeValue)
                    break;
            }
            else if (gauge + delta >= bottom)
            {
                CurrentGaugeValue = Math.Min(MaxGaugeValue, Math.Max(0, gauge + delta));
                break;
            }
            else
            {
                used = (int)Math.Floor((bottom - gauge) / ratio);
                CurrentGaugeValue = Math.Max(0, bottom);
                inclusive = false;
                // At 0 there is no band below, so further rounds would spend nothing.
                if (used == 0 && CurrentGaugeValue <= 0)
                    break;
            }
            rest -= used;
        }
        // Raised even when the gauge has stayed where it was.
        OnGaugeChanged(CurrentGaugeValue, MaxGaugeValue, TargetCharacter!);
    }

    public void OnGaugeChanged(long current, long max, Character character) =>
        GaugeChanged?.Invoke(this, new GaugeChangedEventArgment(current, max, character));

    /// <summary>The last open window, -1 when none is.</summary>
    public int GetCurrentActiveMagificationSettingIndex()
    {
        // Searched from the end, so where windows overlap the later entry wins. Both end frames
        // belong to the window, and an EndTick below 1 means it stays open.
        var windows = DivideGaugeMagnificationSettings ?? [];
        for (var i = windows.Length - 1; i >= 0; i--)
            if (battle.CurrentFrame >= windows[i].StartTick && (windows[i].EndTick < 1 || windows[i].EndTick >= battle.CurrentFrame))
                return i;
        return -1;
    }

    /// <summary>Tests at the end of each frame, after its effects.</summary>
    private IEnumerator CoCheckThreshold(ApplySkillSetting setting)
    {
        // Armed from the start, so a comparison that is already true fires at the first test.
        setting.IsResetCondition = true;
        while (battle.GameState != BattleLogicState.Finished && TargetCharacter is { Alive: true })
        {
            // CheckCondition stands first because it must update its memory in every frame, even
            // if no skill is named.
            if (setting.CheckCondition(CurrentGaugeValue, MaxGaugeValue) && !string.IsNullOrEmpty(setting.SkillToUse.SkillGroupId))
            {
                var skill = setting.SkillToUse;
                UseSkill(battle, skill.SkillGroupId, skill.SkillLevel, skill.UseToDefaultNotUsingSkillTargetRule);
                // Counts the attempt, even if UseSkill then finds no target.
                setting.CurrentApplyCount++;
                if (setting.MaxApplyCount >= 0 && setting.CurrentApplyCount >= setting.MaxApplyCount)
                    yield break;
            }
            // Tested after the skill, so that a threshold at 0 or at the maximum still gets its
            // shot.
            if (CurrentGaugeValue <= 0 || CurrentGaugeValue >= MaxGaugeValue)
            {
                Expire();
                yield break;
            }
            yield return WaitForLateUpdate.Next;
        }
        ExpireOnce();
    }

    /// <summary>From where the marked character stands, with its strength.</summary>
    public void UseSkill(Battle battle, string skillGroupId, int skillLevel, bool useToDefaultNotUsingSkillTargetRule)
    {
        var marked = TargetCharacter!;
        // Built anew from id, level and grade for a separate actor, which casts in place of the
        // marked character.
        var stat = BattleEntityStatFactory.CreateCharacterStat(marked.CharacterId, marked.Level, marked.Grade);
        var actor = EntityFactory.CreateSkillActor(battle, marked.GroupTag, skillGroupId, skillLevel, marked.Level, marked.Position2D,
            marked.Direction, stat);
        battle.OnBattleEntitySpawned(new BattleEntitySpawnedEventArgs(actor));
        if (actor.SkillProcessor.FindSkillAction(SkillSlot.ExSkill01, false) is not NewSkillAction action)
            return;
        List<BattleEntity>? targets = [marked];
        var (position, direction) = (marked.Position2D, marked.Direction);
        if (!useToDefaultNotUsingSkillTargetRule)
        {
            targets = actor.EntityTargetFinder.FindCandidates(battle, action.PrimaryCandidateRule, false, action.Range, action.Angle,
                action.MinRange, position, direction, SkillSlot.ExSkill01);
            if (targets is not { Count: > 0 })
                return;
            // The direction must be taken first: it needs the caster's position, which the next
            // line replaces with the target's.
            direction = targets[0].Position2D - position;
            position = targets[0].Position2D;
        }
        actor.UseSkill(SkillSlot.ExSkill01, targets, position, direction, false, 0);
        GroundCommandUseSkill.Drive(battle, actor);
    }

    public sealed class GaugeChangedEventArgment(long current, long max, Character character) : EventArgs
    {
        public long Current { get; } = current;
        public long Max { get; } = max;
        public Character TargetCharacter { get; } = character;
    }

    /// <summary>A time window with factors of its own.</summary>
    [WireNamespace("Zorv.Logic.Battles")]
    public sealed class DivideGaugeMagnificationSetting
    {
        // In milliseconds from the start of the duel; below 0 there is no end.
        public int StartTime;
        public int EndTime;

        /// <summary>In ascending order, from 0.</summary>
        public List<GaugeMagnificationSetting>? MagnificationList;

        [JsonIgnore]
        public int StartTick { get; private set; }

        [JsonIgnore]
        public int EndTick { get; private set; }

        internal void Open(Battle battle)
        {
            StartTick = FrameOf(battle, StartTime);
            EndTick = EndTime < 0 ? -1 : FrameOf(battle, EndTime);
        }

        /// <summary>
        /// Counts from the frame at which the duel starts: at 30 frames per second, 1500 ms from
        /// frame 100 gives frame 145.
        /// </summary>
        private static int FrameOf(Battle battle, int milliseconds) => battle.CurrentFrame
            + (int)Math.Round(battle.GameTime.FramePerSecond * milliseconds * 0.001, MidpointRounding.AwayFromZero);

        /// <summary>On an edge, `checkEqual` takes the band above.</summary>
        public (long Bottom, long Top, long Factor, int Index) GetCurrentMagnification(long gaugeValue, bool checkEqual)
        {
            var bands = MagnificationList!;
            var index = 0;
            // The last match wins, which is why the bands must ascend. With edges 0 and 500, a
            // gauge of 500 gives index 1 with `checkEqual` and 0 without. A gauge of 0 has no band
            // below and takes the one at 0 either way.
            for (var i = 0; i < bands.Count; i++)
                if (bands[i].GaugeBottom < gaugeValue || bands[i].GaugeBottom == gaugeValue && (checkEqual || gaugeValue == 0))
                    index = i;
            // The last band has no top; ChangeGaugeValue reads long.MaxValue as no edge to cross.
            return (bands[index].GaugeBottom, index + 1 < bands.Count ? bands[index + 1].GaugeBottom : long.MaxValue,
                bands[index].MagnificationValue, index);
        }
    }

    [WireNamespace("Zorv.Logic.Battles")]
    public sealed class GaugeMagnificationSetting
    {
        /// <summary>
        /// In units of the gauge itself, unlike the rate of a skill setting. The band reaches up to
        /// the next one's bottom.
        /// </summary>
        public long GaugeBottom;

        /// <summary>In basis points.</summary>
        public long MagnificationValue;
    }

    /// <summary>A skill fired each time its comparison turns true.</summary>
    [WireNamespace("Zorv.Logic.Battles")]
    public sealed class ApplySkillSetting
    {
        public enum ComparisonOperator
        {
            Equal = 0,
            NotEqual = 1,
            Less = 2,
            LessOrEqual = 3,
            Greater = 4,
            GreaterOrEqual = 5,
        }

        [WireNamespace("Zorv.Logic.Battles")]
        public struct SkillInfo
        {
            public string SkillGroupId;
            public int SkillLevel;

            /// <summary>The skill hits the marked character itself.</summary>
            public bool UseToDefaultNotUsingSkillTargetRule;
        }

        /// <summary>In basis points of the maximum.</summary>
        public long GaugeBarRate;
        public ComparisonOperator Operator;
        public SkillInfo SkillToUse;

        /// <summary>Below 0 without limit.</summary>
        public int MaxApplyCount;

        [JsonIgnore]
        public int CurrentApplyCount { get; set; }

        /// <summary>
        /// True once the comparison has been false since the last shot; this keeps a skill from
        /// firing in every frame that the gauge stays past the threshold.
        /// </summary>
        [JsonIgnore]
        public bool IsResetCondition { get; set; }

        /// <summary>
        /// Changes state, so it should be asked once per frame. For Less with a rate of 3000 and a
        /// maximum of 1000 the threshold is 300: 290 fires, 280 after it doesn't, 310 arms it again
        /// and the next 290 fires.
        /// </summary>
        public bool CheckCondition(long gaugeValue, long maxGaugeValue)
        {
            var threshold = (long)MathF.Round((float)(maxGaugeValue * GaugeBarRate) * 0.0001f, MidpointRounding.AwayFromZero);
            var isMet = Operator switch
            {
                ComparisonOperator.Equal => gaugeValue == threshold,
                ComparisonOperator.NotEqual => gaugeValue != threshold,
                ComparisonOperator.Less => gaugeValue < threshold,
                ComparisonOperator.LessOrEqual => gaugeValue <= threshold,
                ComparisonOperator.Greater => gaugeValue > threshold,
                ComparisonOperator.GreaterOrEqual => gaugeValue >= threshold,
                _ => false,
            };
            var fires = isMet && IsResetCondition;
            IsResetCondition = !isMet;
            return fires;
        }
    }
}
