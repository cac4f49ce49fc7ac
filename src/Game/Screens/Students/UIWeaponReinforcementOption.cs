/*
 * Fills one panel that explains what a given star grade adds to a weapon. SetData decides between
 * three faces: a placeholder for a grade that is not released, a terrain bonus for TerrainGrade,
 * and a skill change for the rest. It sets the lock cover and the icons first; ShowTerrain or
 * ShowSkill then works out the texts and passes them to Show, which writes the labels. The
 * weapon's row holds parallel lists indexed by star grade minus one.
 */
namespace Zorv.Screens;

/// <summary>What one star of a weapon brings: a better skill, or another ground.</summary>
public sealed class UIWeaponReinforcementOption : Behaviour
{
    /// <summary>
    /// This grade is drawn with the terrain and emoji icons; other released grades use the skill
    /// icon and its background.
    /// </summary>
    private const int TerrainGrade = 3;

    [Bind(Optional = true)] public SceneObject? lockCover, costBlock;
    [Bind(Optional = true)] public Sprite? iconBg, reinforcedIconBg, terrainIcon, emojiIcon;
    [Bind(Optional = true)] public Picture? icon;
    [Bind(Optional = true)] public Label? type, optionName, optionChangeDescription, optionDesc, cost, level, gradeLabel;

    private static string Text(string key) => DataManager.Need<LocalizeData>().GetText(key);

    /// <summary>
    /// Writes all the texts in one go, so a reused panel keeps none from the previous grade. An
    /// empty cost also hides the cost block.
    /// </summary>
    private void Show(string kind, string name, string description, string change, string levelText, string costText)
    {
        Utility.SetText(type, kind);
        Utility.SetText(optionName, name);
        Utility.SetText(optionDesc, description);
        Utility.SetText(optionChangeDescription, change);
        Utility.SetText(level, levelText);
        Utility.SetText(cost, costText);
        if (costBlock != null)
            costBlock.SetActive(costText != "");
    }

    public void SetData(WeaponObject weapon, int starGrade, bool isShowMaxStatInfo)
    {
        // Grades count from 1. For a lower one, or a weapon without a row, the panel is left as it
        // was.
        if (starGrade < 1 || !weapon.HasRow)
            return;
        // Grade 3 reads index 2 of the row's lists.
        var (row, place) = (weapon.CharacterWeaponExcel, starGrade - 1);
        // The length is checked first, as a row may list fewer grades than the screen asks for. A
        // missing entry counts as not released.
        var isReleased = place < row.UnlockLength && row.Unlock(place);
        // Covers what the weapon has not reached as well: at two stars, grade 3 is covered but its
        // text can still be read.
        if (lockCover != null)
            lockCover.SetActive(!isReleased || weapon.StarGrade < starGrade);
        Utility.SetText(gradeLabel, $"{starGrade}");
        Utility.SetActive(icon, isReleased && starGrade != TerrainGrade);
        Utility.SetActive(iconBg, isReleased && starGrade != TerrainGrade);
        Utility.SetActive(terrainIcon, isReleased && starGrade == TerrainGrade);
        Utility.SetActive(emojiIcon, isReleased && starGrade == TerrainGrade);
        if (!isReleased)
            Show("-", "???", Text("UIToBeUpdated"), "", "", "");
        else if (starGrade == TerrainGrade)
            ShowTerrain(weapon, place);
        else
            ShowSkill(weapon, place, starGrade, isShowMaxStatInfo);
    }

    /// <summary>
    /// Maps the row's stat type to the character's present adaptation and a ground, then shows the
    /// grade after the bonus.
    /// </summary>
    private void ShowTerrain(WeaponObject weapon, int place)
    {
        var row = weapon.CharacterWeaponExcel;
        var stats = DataManager.Need<CharacterData>().GetStatData(weapon.UniqueId);
        (string Key, TerrainAdaptationStat Before, StageTopography Ground)? found = place >= row.StatTypeLength || stats.IsEmpty ? null
            : row.StatType(place) switch
            {
                EquipmentOptionType.IndoorBattleAdaptation_Base =>
                    ("TerrainAdaptationStat_Indoor", stats.IndoorBattleAdaptation, StageTopography.Indoor),
                EquipmentOptionType.OutdoorBattleAdaptation_Base =>
                    ("TerrainAdaptationStat_Outdoor", stats.OutdoorBattleAdaptation, StageTopography.Outdoor),
                EquipmentOptionType.StreetBattleAdaptation_Base =>
                    ("TerrainAdaptationStat_Street", stats.StreetBattleAdaptation, StageTopography.Street),
                _ => null,
            };
        // Reached when the row has no stat at this place, the character has no stats, or the stat
        // is not one of the three adaptations. A dash takes the place of the ground's name.
        if (found is not { } terrain)
        {
            Show(Text("Terrain_Adaptation_Reinforcement"), "-", "", "", "", "");
            return;
        }
        // The bonus is a number of steps on the adaptation scale. The sum is clamped because the
        // result is cast back to the enum: one step below SS plus 2 stays SS.
        var grade = (TerrainAdaptationStat)Math.Clamp((long)terrain.Before + row.StatValue(place), 0, (long)TerrainAdaptationStat.SS);
        var text = ScreenLooks.Localize("Weapon_TerrainAdaptation_ReinforcementOption_Description", Text(terrain.Key), grade);
        Show(Text("Terrain_Adaptation_Reinforcement"), Text(terrain.Key), text, text, "", "");
        UIService.SetUISprite(terrainIcon, UIService.GetStageTopographyIconSpriteName(terrain.Ground) ?? "");
        UIService.SetUISprite(emojiIcon, UIService.GetTerrainAdaptationStatSpriteName(grade) ?? "");
    }

    /// <summary>
    /// Shows the skill that replaces the former one at this grade, at a level that depends on the
    /// owner and on isShowMaxStatInfo.
    /// </summary>
    private void ShowSkill(WeaponObject weapon, int place, int starGrade, bool isShowMaxStatInfo)
    {
        var (row, slot) = (weapon.CharacterWeaponExcel, UIService.GetWeaponSkillSlotFromStarGrade(starGrade));
        // Each list has its own length, so it is checked before the read, here and for the
        // previous group below.
        var group = place < row.AfterSkillGroupIdLength ? row.AfterSkillGroupId(place) : "";
        if (slot == SkillSlot.None || UISkillInfo.IsEmptyGroup(group))
        {
            Show("-", Text("UI_Weapon_StatsOnly"), "", "", "", "");
            // SetData has already switched the icon on for this grade. With no skill to draw, it
            // is switched off again.
            Utility.SetActive(icon, false);
            return;
        }
        // No list means the character is not owned. A list that is returned must have a first
        // entry, since it is read without a check.
        var owner = ZorvAccount.Instance.CharacterInventory.FindObjectsSameUniqueId(weapon.UniqueId)?[0];
        // A character that is not owned has no skill level, so the maximum is shown, as it is when
        // the caller asks for it.
        var at = isShowMaxStatInfo || owner == null ? CharacterDBService.GetSkillMaxLevel(slot)
            : CharacterDBService.GetSkillLevel(owner.DB, slot);
        var skills = DataManager.Need<SkillData>();
        if (skills.GetData(group, at) is not { IsEmpty: false } skill)
        {
            Log.Error("Not Found SkillExcel By Action Name : " + group);
            return;
        }
        foreach (var ground in new[] { iconBg, reinforcedIconBg })
            if (ground != null)
                ground.Color = UIService.GetSkillBGColor(skill.BulletType);
        UIService.SetSkillIconParcelTexture(icon, skill.IconName);
        var names = DataManager.Need<LocalizeEtcData>();
        // The former skill is read at the same level as the new one. It serves the change text
        // alone, which stays blank if that skill is empty.
        var before = place < row.PreviousSkillGroupIdLength ? skills.GetData(row.PreviousSkillGroupId(place), at) : default;
        var name = names.GetSkillName(skill.LocalizeSkillId);
        // A skill that costs 0 passes an empty cost, and so Show hides the cost block.
        Show(ScreenLooks.Localize("Skill_Deck_SkillReinforce", UIService.GetSkillTypeText(slot)), name,
            names.GetSkillDescription(skill.LocalizeSkillId),
            before.IsEmpty ? "" : ScreenLooks.Localize("Weapon_Skill_Change_Description", names.GetSkillName(before.LocalizeSkillId), name),
            UIService.GetParcelLevelText(at), skill.SkillCost == 0 ? "" : UISkillInfo.CostOf(skill));
    }
}
