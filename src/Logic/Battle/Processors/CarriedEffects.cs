/*
 * Answers questions about the timed effects on a combatant. The effect type only has to implement
 * ICarriedEffect; the extension methods then walk a list of its holders and compare skill, group,
 * template or category. They change nothing, and an empty list gives 0 or false.
 */
namespace Zorv.Battles;

/// <summary>What rules ask of anything that lasts on a combatant.</summary>
public interface ICarriedEffect
{
    public int SkillId { get; }
    public string? GroupId { get; }
    public string? TemplateId { get; }
    public LogicEffectCategory Category { get; }
}

/// <summary>Questions to a list of holders. Those that have ended count until their owner lets go of them.</summary>
public static class CarriedEffects
{
    public static int CountTemplate<T>(this List<ExpirableObjectHolder<T>> holders, string? templateId) where T : ICarriedEffect
    {
        var count = 0;
        // A null templateId matches effects that have no template.
        foreach (var holder in holders)
            if (holder.Value.TemplateId == templateId)
                count++;
        return count;
    }

    public static int CountGroups<T>(this List<ExpirableObjectHolder<T>> holders, List<string>? groupIds) where T : ICarriedEffect
    {
        // A missing or empty list of groups matches nothing, not everything.
        if (groupIds is not { Count: > 0 })
            return 0;
        var count = 0;
        // A holder counts once, even if its group is listed twice.
        foreach (var holder in holders)
            if (groupIds.Contains(holder.Value.GroupId!))
                count++;
        return count;
    }

    public static int CountCategory<T>(this List<ExpirableObjectHolder<T>> holders, LogicEffectCategory category) where T : ICarriedEffect
    {
        var count = 0;
        foreach (var holder in holders)
            if (holder.Value.Category == category)
                count++;
        return count;
    }

    public static bool HasGroup<T>(this List<ExpirableObjectHolder<T>> holders, string? groupId) where T : ICarriedEffect
    {
        foreach (var holder in holders)
            if (holder.Value.GroupId == groupId)
                return true;
        return false;
    }

    public static bool HasGroup<T>(this List<ExpirableObjectHolder<T>> holders, int skillId, string? groupId) where T : ICarriedEffect
    {
        // Both must match on one holder: skill 5 in group A and skill 7 in group B don't answer
        // for skill 5 in group B.
        foreach (var holder in holders)
            if (holder.Value.SkillId == skillId && holder.Value.GroupId == groupId)
                return true;
        return false;
    }
}
