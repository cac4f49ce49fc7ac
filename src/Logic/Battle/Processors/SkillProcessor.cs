namespace Zorv.Battles;

/// <summary>The active skills of one entity, by their place in its kit and by form.</summary>
public sealed class SkillProcessor
{
    private readonly List<ExpirableObjectHolder<ModifySkillEffect>> expirableEffects = [];

    /// <summary>In the order in which they were registered; nothing ever leaves.</summary>
    public FormTable<SkillSlot, SkillDataPack> SkillTable { get; } = [];

    /// <summary>Skills that are used together with others' and therefore not by themselves.</summary>
    public HashSet<SkillSlot> AutoUseDisabledSkillList { get; } = [];

    /// <summary>A skill that is the same in both forms is one skill: it shares its action and its cool time.</summary>
    public void RegisterActiveSkill(SkillSlot slot, bool isFormConversion, AutoUseCheck? autoUseCheck, NewSkillActionData actionData,
        NewSkillAction? skill, int skillLevel)
    {
        ArgumentNullException.ThrowIfNull(skill);
        var row = DataManager.Need<SkillData>().GetData(actionData.GroupName, skillLevel);
        if (FindSkillPack(slot, !isFormConversion) is SkillDataPack other && other.Excel.Equals(row))
        {
            SkillTable.Add((slot, isFormConversion), other);
            if (other.AutoUseCheck is AutoUseCheck shared)
                shared.ActivateCondition = FormConditionToActivate.BothForm;
            return;
        }
        SkillTable.Add((slot, isFormConversion), new SkillDataPack(skill, autoUseCheck, actionData.CheckCanUseSkillPoint, row, skillLevel));
        if (autoUseCheck is not null)
            autoUseCheck.ActivateCondition = isFormConversion ? FormConditionToActivate.FormConversed
                : FormConditionToActivate.FormNotConversed;
    }

    public SkillDataPack? FindSkillPack(SkillSlot slot, bool isFormConversion) =>
        SkillTable.TryGetValue((slot, isFormConversion), out var pack) ? pack : null;

    public SkillDataPack? FindSkillPack(int skillId, bool isFormConversion) =>
        FindSkillPack(FindSlot(skillId, isFormConversion), isFormConversion);

    public SkillSlot FindSlot(int skillId, bool isFormConversion)
    {
        foreach (var ((slot, isFormConversed), pack) in SkillTable)
            if (isFormConversed == isFormConversion && pack.Action.SkillId == skillId)
                return slot;
        return SkillSlot.None;
    }

    public NewSkillAction? FindSkillAction(SkillSlot slot, bool isFormConversion) => FindSkillPack(slot, isFormConversion)?.Action;

    public BehaviorType FindBehavior(SkillSlot slot, bool isFormConversion) =>
        FindSkillAction(slot, isFormConversion)?.BehaviorType ?? BehaviorType.None;

    public BehaviorType FindBehavior(int skillId, bool isFormConversion) =>
        FindBehavior(FindSlot(skillId, isFormConversion), isFormConversion);

    public AutoUseCheck? FindAutoUseCheck(SkillSlot slot, bool isFormConversion) => FindSkillPack(slot, isFormConversion)?.AutoUseCheck;

    public void RemoveExpired()
    {
        for (var i = expirableEffects.Count - 1; i >= 0; i--)
            if (expirableEffects[i].IsExpired)
                expirableEffects.RemoveAt(i);
    }

    public void ClearExpirable() => expirableEffects.Clear();
}
