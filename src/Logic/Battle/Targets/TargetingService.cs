/*
 * Puts candidate targets in order, in place, by one sort rule. Reorder is the entry for lists: it
 * sends a random order to EnumerableService.Randomize and any other to Sort, which works on the
 * list's own storage. Sort turns each candidate into a key of value, distance and id, taking the
 * numbers from GetEvaluationValue, and then sorts the candidates by those keys. No state is kept
 * between calls; only the random order uses the random service.
 */
using System.Runtime.InteropServices;

namespace Zorv.Battles;

public static class TargetingService
{
    private const int Crowd = 64;

    /// <summary>Equal values put the nearer one first, then the ids decide: no two orders are possible.</summary>
    public static void Reorder(List<BattleEntity>? candidates, TargetSortRule rule, BattleEntity? self, Vec2? position,
        IPseudoRandomService random)
    {
        if (candidates is not { Count: > 0 })
            return;
        // Random has no key to compare, so it must branch off before Sort, which would treat it
        // like a lowest-first order. The span below is a view of the list's storage: the list must
        // not grow or shrink while it is being sorted.
        if (rule.OrderBy == TargetSortOrder.Random)
            EnumerableService.Randomize(candidates, random);
        else
            Sort(CollectionsMarshal.AsSpan(candidates), rule, self, position);
    }

    /// <summary>Any order but a random one.</summary>
    public static void Sort(Span<BattleEntity> candidates, in TargetSortRule rule, BattleEntity? self, Vec2? position)
    {
        if (candidates.Length < 2)
            return;
        var isHighest = rule.OrderBy == TargetSortOrder.Highest;
        var countsTemplates = rule.SortCriteria == TargetSortCriteria.LogicEffectTemplateCount;
        // The parameter is a comma list of template ids, and a candidate's value is how many
        // entries it has. An id listed twice counts twice.
        var templates = countsTemplates ? (rule.SortParameter ?? "").Split(',', StringSplitOptions.TrimEntries) : [];
        // Small groups keep their keys on the stack; above 64 an array is allocated, so that a
        // large group cannot exhaust the stack.
        var keys = candidates.Length <= Crowd ? stackalloc (double Value, double Distance, int Id)[candidates.Length]
            : new (double, double, int)[candidates.Length];
        for (var i = 0; i < keys.Length; i++)
        {
            var candidate = candidates[i];
            var value = countsTemplates ? templates.Count(candidate.HasLogicEffectTemplateId)
                : GetEvaluationValue(rule.SortCriteria, candidate, self, position, rule.SortStat);
            // When distance is already the value, the second key is a constant and ties go
            // straight to the id.
            var distance = rule.SortCriteria == TargetSortCriteria.Distance ? 0
                : GetEvaluationValue(TargetSortCriteria.Distance, candidate, self, position, StatType.None);
            // Keys compare from left to right, smallest first, so highest-first negates the value:
            // 300 and 500 become -300 and -500, and 500 leads. On a full tie the smaller id leads
            // for highest-first and the larger for lowest-first; counting templates reverses both.
            keys[i] = (isHighest ? -value : value, distance,
                isHighest != countsTemplates ? candidate.EntityId.UniqueId : -candidate.EntityId.UniqueId);
        }
        keys.Sort(candidates);
    }

    /// <summary>
    /// Distance is a rounded square, good for comparing but not a length. Without self it is -1 for
    /// all candidates, even if a position is given. HPRate scales ten-thousandths: a raw 2500 gives
    /// 0.25.
    /// </summary>
    public static double GetEvaluationValue(TargetSortCriteria criteria, BattleEntity? target, BattleEntity? self, Vec2? position,
        StatType statType) => criteria switch
        {
            TargetSortCriteria.CurrentHP => target!.HitPoint,
            TargetSortCriteria.MaxHP => target!.MaxHitPoint,
            TargetSortCriteria.HPRate => target!.HitPointRate.RawValue * 0.0001,
            TargetSortCriteria.Distance => self is null || target is null ? -1
                : MathHelper.RoundSqrMagnitude((position ?? self.Position2D) - target.Position2D),
            TargetSortCriteria.AttackPower => target!.CurrentStat[StatType.AttackPower],
            TargetSortCriteria.DefensePower => target!.CurrentStat[StatType.DefensePower],
            TargetSortCriteria.BuffCount => target!.GetLogicEffectCount(LogicEffectCategory.Buff),
            TargetSortCriteria.DebuffCount => target!.GetLogicEffectCount(LogicEffectCategory.Debuff),
            TargetSortCriteria.CrowdControlCount => target!.GetLogicEffectCount(LogicEffectCategory.CrowdControl),
            TargetSortCriteria.Stat => target!.CurrentStat[statType],
            _ => 0,
        };
}
