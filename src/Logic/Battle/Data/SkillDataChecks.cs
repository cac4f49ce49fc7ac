/*
 * Checks effects first and skills second, and collects a line for each mistake without stopping at
 * the first. Find makes a new instance for each run, so the findings and the known effect groups
 * belong to that run. Effects are checked by group, across their levels. Skills are checked by
 * kind, normal attacks also by following their phases, and last part by part, through the
 * definitions that Within digs out by reflection.
 */
using System.Collections;

namespace Zorv.Battles;

/// <summary>
/// Finds what the game would accept without a word and then play wrongly. The builder of skill files refuses them while this has
/// something to say.
/// </summary>
public sealed class SkillDataChecks
{
    private readonly List<string> found = [];
    private readonly HashSet<string> effectGroups;

    private SkillDataChecks(IEnumerable<LogicEffectContainer> effects) => effectGroups = [.. effects.Select(effect => effect.GroupId)];

    /// <summary>One line per mistake, each naming its skill or effect.</summary>
    public static List<string> Find(IReadOnlyCollection<SkillLogicData> skills, IReadOnlyCollection<LogicEffectContainer> effects)
    {
        var checks = new SkillDataChecks(effects);
        foreach (var group in effects.GroupBy(effect => effect.GroupId))
            checks.CheckEffects(group.Key, [.. group]);
        foreach (var skill in skills)
            checks.CheckSkill(skill);
        return checks.found;
    }

    private void Report(string owner, string mistake) => found.Add($"{owner}: {mistake}");

    private void CheckEffects(string groupId, List<LogicEffectContainer> levels)
    {
        var owner = $"logic effect '{groupId}'";
        // Levels have to run from 1 to the highest without a gap: 1, 2 and 5 report 3 and 4. Max
        // can't fail on an empty list, since a group from GroupBy has at least one effect.
        for (var level = 1; level < levels.Max(effect => effect.Level); level++)
            if (!levels.Exists(effect => effect.Level == level))
                Report(owner, $"level {level} is missing, so the highest level's strength would apply");
        foreach (var (data, level) in levels.Select(effect => (effect.EffectData, effect.Level)))
        {
            if (data == null)
            {
                Report(owner, $"level {level} defines nothing");
                continue;
            }
            try
            {
                // Called only for the FormatException that a bad argument raises; the value is
                // thrown away, and other exceptions go through to the caller.
                data.ToLogicEffectValue();
            }
            catch (FormatException error)
            {
                Report(owner, $"level {level} has an argument that is no number ({error.Message}); a condition left out means 'Duration', write 'None'");
            }
            // The types are named one by one, so a further effect type with these two fields is
            // checked only once it is added here.
            if (data is DamageEffectData { ApplyDefense: true, DefensePenetrationRate: 0 }
                or ExtraStatDamageEffectData { ApplyDefense: true, DefensePenetrationRate: 0 }
                or DamageOverTimeEffectData { ApplyDefense: true, DefensePenetrationRate: 0 }
                or DamageByHitEffectData { ApplyDefense: true, DefensePenetrationRate: 0 }
                or AccumulateDamageEffectData { ApplyDefense: true, DefensePenetrationRate: 0 })
                Report(owner, $"level {level} applies defence with a DefensePenetrationRate of 0, so defence stops mattering; 10000 keeps it whole");
        }
    }

    private void CheckSkill(SkillLogicData skill)
    {
        var owner = $"skill '{skill.GroupName}' up to level {skill.MaxLevel}";
        // The id is compared only after Validate has passed. The unchecked cast wraps a key above
        // int.MaxValue instead of throwing.
        if (!skill.Validate(out var message))
            Report(owner, message);
        else if (skill.SkillId != unchecked((int)SkillDataFile.KeyOf(skill.GroupName)))
            Report(owner, "SkillId is not the hash of its GroupName");

        if (skill is NewSkillActionData action)
            CheckAction(owner, action);
        if (skill is PassiveSkillData { Duration: 0 })
            Report(owner, "Duration is left out, so it can trigger in the first frame only; -1 has no end");
        // The pattern fails on a null along its path, so a passive without a TriggerSourceFindRule
        // isn't reported here.
        if (skill is PassiveSkillData { TriggerCondition.Event: var trigger, TriggerSourceFindRule.EssentialCandidate.MaxTargetCount: 0 }
            && SkillService.RequireTriggerSource(trigger))
            Report(owner, $"it waits for {trigger}, but its TriggerSourceFindRule says of nobody, so it never triggers");
        // HasEnd is false for a null list, so a missing timeline is reported too.
        if (skill is TimelineSkillActionData { EntityTimeline: var timeline } && !HasEnd(timeline)
            || skill is PassiveSkillData { EntityTimeline: var passive } && !HasEnd(passive))
            Report(owner, "no entry of its timeline is tagged ActionEnd");

        // The main entity only shows where the skill aims.
        var guide = (skill as NewSkillActionData)?.MainEntityData;
        // The guide is known by reference, as another area may hold the same values; when it is
        // null, no part matches it.
        foreach (var part in Within(skill))
            CheckPart(owner, part, ReferenceEquals(part, guide));

        static bool HasEnd(List<ExSkillEntityTimelineData>? entries) =>
            entries?.Exists(entry => entry.Tag == AbilityActivateTag.ActionEnd) == true;
    }

    private void CheckAction(string owner, NewSkillActionData action)
    {
        if (action.AutoUseRule is { ConditionType: not AutoUseConditionType.None } rule)
        {
            if (rule.TriggerRate == 0)
                Report(owner, "its AutoUseRule has no TriggerRate, so it is never used by itself");
            if (rule.MaxTriggerCount == 0)
                Report(owner, "its AutoUseRule has a MaxTriggerCount of 0, which some conditions take for none and others for no limit; write -1");
        }
        if (action is not NormalAttackSkillActionData attack)
            return;
        // AttackIngDuration must reach the last shot: with shots at 10 and 25, a duration of 20 is
        // reported and 25 passes.
        if (attack.ShotFrames is not { Count: > 0 } shots)
            Report(owner, "it has no ShotFrames");
        else if (attack.AnimationFrames?.Find(frame => frame.Key == "AttackIngDuration") is ExtraFrameData duration
            && duration.Frame < shots.Max(shot => shot.Frame))
            Report(owner, "AttackIngDuration ends before the last shot");
        if (attack.PhaseData is not NormalAttackPhaseData phases)
        {
            Report(owner, "it has no PhaseData");
            return;
        }
        // CheckPhases wouldn't report this loop, because it visits each phase once.
        if (phases.AfterSearchNewTarget?.Exists(row => row.NextPhase == NormalAttackPhaseName.SearchNewTarget) == true)
            Report(owner, "AfterSearchNewTarget leads back to SearchNewTarget, without end");
        // Reflection covers a newly added phase list as well. The last row must be free of
        // conditions as the fallback; empty lists are left to CheckPhases, which reports those
        // that can be reached.
        foreach (var field in typeof(NormalAttackPhaseData).GetFields())
            if (field.GetValue(phases) is List<NormalAttackPhaseControl> { Count: > 0 } rows
                && rows[^1] is not { Condition: NormalAttackCondition.None, ConditionSecond: NormalAttackCondition.None })
                Report(owner, $"the last row of {field.Name} has a condition, so the phase can stick");
        CheckPhases(owner, phases);
    }

    /// <summary>Follows the rows from phase to phase.</summary>
    private void CheckPhases(string owner, NormalAttackPhaseData phases)
    {
        var reached = new List<NormalAttackPhaseName>();
        Follow(nameof(NormalAttackPhaseData.OnEnterNormalAttack));
        // The list grows while the loop runs, hence an index and not foreach. If
        // OnEnterNormalAttack leads to AttackIng, and AfterAttackIng to AttackIng and
        // ExitNormalAttack, it ends up with these two: the repeated AttackIng isn't added, and
        // ExitNormalAttack isn't followed.
        for (var i = 0; i < reached.Count; i++)
            if (reached[i] != NormalAttackPhaseName.ExitNormalAttack)
                Follow($"After{reached[i]}");
        if (!reached.Contains(NormalAttackPhaseName.AttackIng))
            Report(owner, "none of its phases leads to AttackIng, so it never fires");

        void Follow(string field)
        {
            // Each phase followed needs a public field named After plus its name, or GetField
            // gives null and this throws. A null list fails the pattern and counts as empty.
            if (typeof(NormalAttackPhaseData).GetField(field)!.GetValue(phases) is not List<NormalAttackPhaseControl> { Count: > 0 } rows)
                Report(owner, $"{field} has no rows, so the attack sticks there");
            else
                reached.AddRange(rows.Select(row => row.NextPhase).Distinct().Except(reached));
        }
    }

    private void CheckPart(string owner, object part, bool isGuide)
    {
        switch (part)
        {
            case LevelSkillEntityData entity:
                // The place comes right after the name, so 'Ball1' at place 2 would read like
                // 'Ball' at place 12.
                if (entity.EntityName.Length > 0 && char.IsDigit(entity.EntityName[^1]))
                    Report(owner, $"the entity name '{entity.EntityName}' ends in a digit, which its place in the list follows");
                if (entity is LevelAreaEntityData { HitFrames.Count: 0 } && !isGuide)
                    Report(owner, $"the area '{entity.EntityName}' has no HitFrames");
                break;
            case EssentialCandidateRule { TargetingType: TargetingType.Target, MaxTargetCount: 0 }:
                Report(owner, "a targeting rule without MaxTargetCount finds nobody; -1 has no limit");
                break;
            case LevelSkillAbilityData { LogicEffectGroupIds: List<string> groups }:
                foreach (var group in groups)
                    if (!effectGroups.Contains(group))
                        Report(owner, $"there is no logic effect '{group}'");
                break;
        }
    }

    /// <summary>A definition's parts, and theirs.</summary>
    private static IEnumerable<object> Within(object whole)
    {
        // Goes depth first through public fields, each part before its own parts. Nothing
        // remembers what was visited, so definitions must form a tree: a cycle would never end,
        // and a part used twice comes twice.
        foreach (var field in whole.GetType().GetFields())
        {
            if (field.IsStatic || field.GetValue(whole) is not object value)
                continue;
            foreach (var part in value is IList list ? list.Cast<object?>() : [value])
            {
                // Only types of this assembly are followed, which leaves out numbers and framework
                // types, and also a list that is itself an item of a list.
                if (part == null || part is string or Enum || part.GetType().Assembly != typeof(SkillDataChecks).Assembly)
                    continue;
                yield return part;
                foreach (var inner in Within(part))
                    yield return inner;
            }
        }
    }
}
