/*
 * Treats a skill slot as a kind plus a position within it, and answers from that which level a
 * skill has, how far it may rise and what the rise costs. KindOf finds the kind; the level methods
 * switch on it, while GetSkillActionGroupId also uses the position to pick the group name under
 * which SkillData is asked for rows. CanLevelUpSkill joins these answers with star grade and
 * character level, and GetSkillLevelUpMaterialParcelInfos asks it before adding up a price. Only
 * SetSkillLevel changes a character.
 */
namespace Zorv.Rules;

/// <summary>Skills have one level a kind, and open with the star grade.</summary>
public static partial class CharacterDBService
{
    /// <summary>
    /// A kind owns the ten slot values from its first one on. KindOf, and the positions taken from
    /// it, rely on the enum keeping these ranges apart.
    /// </summary>
    private const int SlotsPerKind = 10;

    /// <summary>
    /// Finds the kind whose range holds the slot: ExSkill01 + 2 gives ExSkill01. A slot outside
    /// them all gives the enum's zero value, so callers need an answer for that too.
    /// </summary>
    private static SkillSlot KindOf(SkillSlot slot)
    {
        foreach (var kind in Kinds)
            if (slot >= kind && slot < kind + SlotsPerKind)
                return kind;
        return default;
    }

    /// <summary>
    /// A kind that is missing here is not found, whatever cases the switches have. A new one needs
    /// an entry here as well as its cases there.
    /// </summary>
    private static readonly SkillSlot[] Kinds = [SkillSlot.NormalAttack01, SkillSlot.ExSkill01, SkillSlot.Passive01,
        SkillSlot.ExtraPassive01, SkillSlot.LeaderSkill01, SkillSlot.PublicSkill01];

    /// <summary>
    /// Normal attacks count as level 1 without a stored field, and a slot of no kind counts as 0.
    /// </summary>
    public static int GetSkillLevel(CharacterDB characterDB, SkillSlot skillSlot) => KindOf(skillSlot) switch
    {
        SkillSlot.NormalAttack01 => 1,
        SkillSlot.ExSkill01 => characterDB.ExSkillLevel,
        SkillSlot.Passive01 => characterDB.PassiveSkillLevel,
        SkillSlot.ExtraPassive01 => characterDB.ExtraPassiveSkillLevel,
        SkillSlot.LeaderSkill01 => characterDB.LeaderSkillLevel,
        SkillSlot.PublicSkill01 => characterDB.PublicSkillLevel,
        _ => 0,
    };

    /// <summary>
    /// Throws for normal attacks and leader skills too, not just for unknown slots.
    /// IsSkillLevelMaxOver passes that exception on.
    /// </summary>
    public static int GetSkillMaxLevel(SkillSlot skillSlot) => KindOf(skillSlot) switch
    {
        SkillSlot.ExSkill01 => ConstData.CommonData.ExSkillLevelMax,
        SkillSlot.Passive01 => ConstData.CommonData.PassiveSkillLevelMax,
        SkillSlot.ExtraPassive01 => ConstData.CommonData.ExtraPassiveSkillLevelMax,
        SkillSlot.PublicSkill01 => ConstData.CommonData.PublicSkillLevelMax,
        _ => throw new ArgumentOutOfRangeException(nameof(skillSlot), skillSlot, "This slot has no highest level."),
    };

    /// <summary>
    /// The highest level itself is still allowed: with a maximum of 5, a target of 5 gives false
    /// and 6 gives true.
    /// </summary>
    public static bool IsSkillLevelMaxOver(SkillSlot skillSlot, int targetLevel) => GetSkillMaxLevel(skillSlot) < targetLevel;

    /// <summary>
    /// The group of the skill in that slot, without what weapon, gear or another form make of it. Empty where there is none.
    /// </summary>
    public static string GetSkillActionGroupId(CharacterDB characterDB, SkillSlot skillSlot)
    {
        var skills = DataManager.Need<CharacterData>().GetCharacterSkillListData(characterDB.UniqueId, 0, 0, false);
        var kind = KindOf(skillSlot);
        // Counted from 0: ExSkill01 + 2 gives 2, the third group of the list. Each arm checks it
        // against the length of its own list, because a character may have fewer groups than a
        // kind has slots.
        var at = skillSlot - kind;
        // Badges ask for hundreds at once: only the one text is read.
        return skills.IsEmpty || at < 0 ? "" : kind switch
        {
            SkillSlot.ExSkill01 when at < skills.ExSkillGroupIdLength => skills.ExSkillGroupId(at),
            SkillSlot.Passive01 when at < skills.PassiveSkillGroupIdLength => skills.PassiveSkillGroupId(at),
            SkillSlot.ExtraPassive01 when at < skills.ExtraPassiveSkillGroupIdLength => skills.ExtraPassiveSkillGroupId(at),
            SkillSlot.LeaderSkill01 when at < skills.LeaderSkillGroupIdLength => skills.LeaderSkillGroupId(at),
            SkillSlot.PublicSkill01 when at < skills.PublicSkillGroupIdLength => skills.PublicSkillGroupId(at),
            _ => "",
        };
    }

    /// <summary>0 for a skill that is open from the start.</summary>
    public static bool TryGetSkillGainStarGrade(long uniqueId, string actionName, out int openSkillLevel)
    {
        openSkillLevel = 0;
        if (DataManager.Get<CharacterData>() is not CharacterData characters || !characters.TryGetTranscendence(uniqueId, out var row))
            return false;
        // The A list is asked only when the name isn't in B. Position 2 means grade 3. A name in
        // neither list gives -1, which the added 1 turns into grade 0, so an unlisted skill still
        // returns true; false is left for a missing table or row.
        var grade = Array.IndexOf(row.GetSkillGroupIdBArray(), actionName) is >= 0 and var second ? second
            : Array.IndexOf(row.GetSkillGroupIdAArray(), actionName);
        openSkillLevel = grade + 1;
        return true;
    }

    /// <summary>Out of reach where the skill has no such level.</summary>
    public static int GetSkillRequireCharacterLevel(CharacterDB characterDB, SkillSlot skillSlot, int targetLevel) =>
        GetSkillActionGroupId(characterDB, skillSlot) is not "" and var group
        && DataManager.Need<SkillData>().GetData(group, targetLevel) is { IsEmpty: false } row ? row.RequireCharacterLevel : int.MaxValue;

    /// <summary>
    /// The required character level is read for the target alone, not for the steps between. Where
    /// the target has no row it is int.MaxValue, so the comparison fails before IsMaxLevel is
    /// asked.
    /// </summary>
    public static bool CanLevelUpSkill(CharacterDB characterDB, SkillSlot skillSlot, int targetLevel)
    {
        var group = GetSkillActionGroupId(characterDB, skillSlot);
        // IsMaxLevel gets the level that the last step starts from: for a raise to 5 it is asked
        // about 4.
        return GetSkillLevel(characterDB, skillSlot) < targetLevel
            && TryGetSkillGainStarGrade(characterDB.UniqueId, group, out var grade) && characterDB.StarGrade >= grade
            && characterDB.Level >= GetSkillRequireCharacterLevel(characterDB, skillSlot, targetLevel)
            && !DataManager.Need<SkillData>().IsMaxLevel(group, targetLevel - 1);
    }

    /// <summary>What a new star grade opens; nothing for the others.</summary>
    public static SkillSlot GetSkillSlotOfOpenSkill(int startGrade) => startGrade switch
    {
        2 => SkillSlot.Passive01,
        3 => SkillSlot.ExtraPassive01,
        _ => SkillSlot.None,
    };

    /// <summary>Normal attacks have no level to write.</summary>
    public static void SetSkillLevel(CharacterDB characterDB, SkillSlot skillSlot, int level)
    {
        // Slots without a case are passed over silently. The level goes in as given, so the caller
        // must have checked it, for instance with CanLevelUpSkill.
        switch (KindOf(skillSlot))
        {
            case SkillSlot.ExSkill01: characterDB.ExSkillLevel = level; break;
            case SkillSlot.Passive01: characterDB.PassiveSkillLevel = level; break;
            case SkillSlot.ExtraPassive01: characterDB.ExtraPassiveSkillLevel = level; break;
            case SkillSlot.LeaderSkill01: characterDB.LeaderSkillLevel = level; break;
            case SkillSlot.PublicSkill01: characterDB.PublicSkillLevel = level; break;
        }
    }

    /// <summary>Every step up to the target together; null when the skill can't be raised that far.</summary>
    public static ParcelCost? GetSkillLevelUpMaterialParcelInfos(CharacterDB characterDB, SkillSlot skillSlot, int targetLevel)
    {
        var group = GetSkillActionGroupId(characterDB, skillSlot);
        // CanLevelUpSkill also ensures that the target lies above the present level, so the loop
        // below has at least one step.
        if (group.Length == 0 || !CanLevelUpSkill(characterDB, skillSlot, targetLevel))
            return null;
        var cost = new ParcelCost();
        // A row holds the materials for leaving its level, so the loop stops short of the target:
        // from 3 to 5 it reads rows 3 and 4. A step without a row or a recipe cost adds nothing.
        for (var level = GetSkillLevel(characterDB, skillSlot); level < targetLevel; level++)
            if (DataManager.Need<SkillData>().GetData(group, level) is { IsEmpty: false } row
                && RecipeService.CraftCost(row.RequireLevelUpMaterial) is ParcelCost step)
                cost.Add(step);
        return cost;
    }

    /// <summary>Only EX skills are looked at: the others start at level 1.</summary>
    public static bool CanAddCharacterWithSkillLevel(long uniqueId, int characterLevel, int skillLevel)
    {
        // A character without a skill list passes, and so does one without EX groups, because
        // TrueForAll holds for an empty array. Otherwise each group needs a row at this skill
        // level whose required character level is reached.
        var skills = DataManager.Need<CharacterData>().GetCharacterSkillListData(uniqueId, 0, 0, false);
        return skills.IsEmpty || Array.TrueForAll(skills.GetExSkillGroupIdArray(), group =>
            DataManager.Need<SkillData>().GetData(group, skillLevel) is { IsEmpty: false } row
            && characterLevel >= row.RequireCharacterLevel);
    }
}
