namespace Zorv.Battles;

/// <summary>The immunities of one entity. What is added or removed in a frame takes effect at the next frame's immunity change.</summary>
public sealed class ImmuneProcessor(BattleEntity owner)
{
    private readonly List<ImmuneEffect> addedImmunes = [];
    private readonly List<ImmuneEffect> expiredList = [];
    private readonly List<ImmuneEffect> markRemoveList = [];

    /// <summary>In the order of their activation; ended ones stay until the next change.</summary>
    public List<ExpirableObjectHolder<ImmuneEffect>> RuntimeImmunes { get; } = [];

    /// <summary>Takes the place of the running immunity of its channel, whose end is then not reported.</summary>
    public void Add(ImmuneEffect immuneEffect)
    {
        var displaced = RuntimeImmunes.FindIndex(holder => holder.Value.Channel == immuneEffect.Channel);
        if (displaced >= 0)
        {
            markRemoveList.Add(RuntimeImmunes[displaced].Value);
            RuntimeImmunes.RemoveAt(displaced);
        }
        addedImmunes.Add(immuneEffect);
    }

    public void Remove(ImmuneEffect immuneEffect)
    {
        if (!markRemoveList.Contains(immuneEffect))
            markRemoveList.Add(immuneEffect);
    }

    public void RemoveExpired()
    {
        foreach (var holder in RuntimeImmunes)
            if (holder.IsExpired)
                expiredList.Add(holder.Value);
    }

    /// <summary>Tells which immunities have ended since the last change.</summary>
    public IReadOnlyList<ImmuneEffect> ApplyRemove()
    {
        if (expiredList.Count == 0 && markRemoveList.Count == 0)
            return [];
        var removed = new List<ImmuneEffect>(expiredList);
        if (expiredList.Count > 0)
            RuntimeImmunes.RemoveAll(holder => holder.IsExpired);
        expiredList.Clear();
        foreach (var immune in markRemoveList)
            if (RuntimeImmunes.RemoveAll(holder => ReferenceEquals(holder.Value, immune)) > 0)
                removed.Add(immune);
        markRemoveList.Clear();
        return removed;
    }

    /// <summary>Activates what waits; null when nothing does.</summary>
    public List<ImmuneEffect>? ApplyAdd()
    {
        if (addedImmunes.Count == 0)
            return null;
        var added = new List<ImmuneEffect>(addedImmunes);
        addedImmunes.Clear();
        foreach (var immune in added)
            RuntimeImmunes.Add(new ExpirableObjectHolder<ImmuneEffect>(immune, EndCondition.Duration, unchecked((int)immune.DurationFrame),
                owner));
        return added;
    }

    /// <summary>The first immunity that stops the effect.</summary>
    public ImmuneEffect? FindImmune(LogicEffect logicEffect)
    {
        foreach (var holder in RuntimeImmunes)
            if (holder.Value.HasImmune(logicEffect))
                return holder.Value;
        return null;
    }

    public bool HasLogicEffectTemplateId(string templateId) => GetLogicEffectTemplateIdCount(templateId) > 0;

    public int GetLogicEffectTemplateIdCount(string templateId) => RuntimeImmunes.CountTemplate(templateId);

    public int GetLogicEffectGroupIdCount(List<string>? groupIdList) => RuntimeImmunes.CountGroups(groupIdList);

    public bool HasLogicEffect(string groupId) => RuntimeImmunes.HasGroup(groupId);

    public bool HasLogicEffect(int skillId, string groupId) => RuntimeImmunes.HasGroup(skillId, groupId);

    public bool HasLogicEffect(LogicEffectCategory category) => GetLogicEffectCategoryCount(category) > 0;

    public int GetLogicEffectCategoryCount(LogicEffectCategory category) => RuntimeImmunes.CountCategory(category);
}
