/*
 * Fills a skill widget from the skill table and tells whether the character's star grade opens the
 * skill. The SetData variants differ in where level, stars, weapon and gear come from, but all of
 * them set the fields first, then call Show for texts and icons, and then settle the open state
 * and the required grade. The order matters, because the reinforced look rewrites the type text
 * that Show has just written. A pool object does the table lookup ahead of time, and SetDataByPool
 * copies its results. A click on the details hands the skill to a callback or opens a tooltip.
 */
using System.Numerics;

namespace Zorv.Screens;

/// <summary>
/// One skill at one level. Every widget but the icon is optional, so that small buttons and large panels share the class.
/// </summary>
public sealed class UISkillInfo : Behaviour
{
    private const string NoSkill = "EmptySkill";

    [Bind(Optional = true)] public Label? level, name, type, desc, cost, requireGrade, bulletType;
    [Bind(Optional = true)] public SceneObject? costWidget, inactiveWidget, normalWidget, emptyWidget, selectWidget;
    [Bind(Optional = true)] public Sprite? iconBg, maxIcon, maxIconWithHideLevel, parcelBg, reinforcedIconTexture;
    [Bind(Optional = true)] public Picture? icon;
    [Bind(Optional = true)] public ZorvButton? closeButton, detailButton;
    public Vector3 tooltipPopupPosition;
    public int tooltipWidth = 900;

    private UISkillInfo? detailSkillInfo;
    /// <summary>
    /// Buttons whose touch areas Close switches on again.
    /// </summary>
    private UISkillInfo[] fromSkillButtons = [];
    /// <summary>
    /// When set, it takes the place of the tooltip in OnClickDetail.
    /// </summary>
    private Action<UISkillInfo>? onDetailCallback;
    /// <summary>
    /// Set once a lookup succeeds and emptied by SetEmpty. After a failed SetData it still holds
    /// the row from before.
    /// </summary>
    private SkillExcel skillExcel;
    private int skillLevel;
    private bool applyMaxLevelColor;

    public long CharacterServerId { get; private set; }

    /// <summary>The skill's group.</summary>
    public string ActionName { get; private set; } = "";

    public SkillSlot SkillSlot { get; private set; }

    /// <summary>Whether the character's stars have opened it.</summary>
    public bool isOpenSkill { get; private set; }

    public bool IsMaxLevel { get; private set; }

    public int SkillLevel => skillLevel;

    public string SkillName => name == null ? "" : name.Text;

    public Label? DescLabel => desc;

    public int fromButtonOriDepth { get; set; }

    /// <summary>
    /// Read while SetData fills the labels and again for the tooltip, so set it before filling.
    /// SetDataByPool uses the long text in its labels regardless.
    /// </summary>
    public bool UseShortSkillType { get; set; }

    /// <summary>
    /// Takes effect at the next SetData, which then writes a bare number; SetDataByPool keeps the
    /// word.
    /// </summary>
    public bool UseLevelNumberOnly { get; set; }

    /// <summary>
    /// Null, an empty string and three placeholder names all stand for a slot without a skill.
    /// </summary>
    public static bool IsEmptyGroup(string? group) => string.IsNullOrEmpty(group) || group is NoSkill or "None" or "Empty";

    protected override void OnCreate()
    {
        if (closeButton != null)
            closeButton.onClick.Add(Close);
        if (detailButton != null)
            detailButton.onClick.Add(OnClickDetail);
    }

    // Filling.

    /// <summary>
    /// Without an owner, the server id is below 1. Level -1 is the owner's own. False when there is no such skill, or no star grade ever
    /// opens it.
    /// </summary>
    public bool SetData(SkillSlot slot, long serverId, string actionName, int settingLevel, bool applyMaxLevelColor)
    {
        // These fields change even if the lookup below fails, so a false result leaves the new
        // slot and name beside the old texts.
        SkillSlot = slot;
        CharacterServerId = serverId;
        ActionName = actionName;
        this.applyMaxLevelColor = applyMaxLevelColor;
        var owner = FindOwner(serverId);
        // With -1 and no owner, neither branch applies and the level from the last filling stays.
        if (settingLevel != -1)
            skillLevel = settingLevel;
        else if (owner != null)
            skillLevel = CharacterDBService.GetSkillLevel(owner.DB, slot);
        if (DataManager.Need<SkillData>().GetData(actionName, skillLevel) is not { IsEmpty: false } row)
            return false;
        skillExcel = row;
        // IsLast puts level + 1 to the maximum check, so a skill at level 9 is the last one if 10
        // is already over. Normal attacks and leader skills are not counted as last.
        IsMaxLevel = IsLast(slot, skillLevel);
        Show(!UseLevelNumberOnly, UseShortSkillType);
        // Switched off first, because the code that may switch it on can return before it touches
        // the icon.
        Utility.SetActive(reinforcedIconTexture, false);
        // Without an owner, the open state and the required grade are left to the caller;
        // SetDataDefault and SetDataBySettings do that next.
        if (owner != null && !Open(owner.UniqueId, owner.StarGrade, WeaponOf(owner), GearOf(owner)))
            return false;
        // A detail panel left open from the former skill would no longer match this one.
        Utility.SetActive(detailSkillInfo, false);
        return true;
    }

    /// <summary>Of a character that the player doesn't own. Star grade 0 is the one that she begins with.</summary>
    public bool SetDataDefault(SkillSlot slot, long characterId, string actionName, int skillLevel, bool applyMaxLevelColor,
        int starGrade = 0)
    {
        // The id of -1 finds no owner, so SetData skips its own star check and the one below
        // decides.
        if (!SetData(slot, -1, actionName, skillLevel, applyMaxLevelColor))
            return false;
        // The rarity's number serves as the star grade she begins with, so a rarity of value 2 is
        // tested as two stars.
        var grade = starGrade != 0 ? starGrade : (int)DataManager.Need<CharacterData>().GetCharacterData(characterId).Rarity;
        // Has to come before ShowGrade, which shows or hides the inactive widget by this result.
        // No weapon or gear is involved, so no original group is given.
        isOpenSkill = SkillService.IsOpen(characterId, grade, skillExcel.GroupId, slot, null);
        return ShowGrade(characterId, actionName);
    }

    public bool SetDataBySettings(SkillSlot slot, string actionName, long characterId, int starGrade, int skillLevel,
        bool applyMaxLevelColor, WeaponSetting weaponSetting, GearSetting gearSetting) =>
        SetData(slot, -1, actionName, skillLevel, applyMaxLevelColor) && Open(characterId, starGrade, weaponSetting, gearSetting);

    /// <summary>
    /// Takes the row and the highest-level flag from the pool without another table lookup. It
    /// returns true whenever the pool has a row, even if Open finds that no star grade opens the
    /// skill.
    /// </summary>
    public bool SetDataByPool(UISkillInfoPool poolInfo)
    {
        CharacterServerId = poolInfo.CharacterServerId;
        ActionName = poolInfo.ActionName;
        SkillSlot = poolInfo.skillSlot;
        applyMaxLevelColor = poolInfo.applyMaxLevelColor;
        skillLevel = poolInfo.skillLevel;
        if (poolInfo.skillExcel is not SkillExcel row)
            return false;
        skillExcel = row;
        IsMaxLevel = poolInfo.isMaxLevel;
        Show(true, false);
        // Without a character, the open state and the inactive widget keep their former values.
        if (poolInfo.characterObject is CharacterObject owner)
            Open(owner.UniqueId, owner.StarGrade, WeaponOf(owner), GearOf(owner));
        Utility.SetActive(detailSkillInfo, false);
        return true;
    }

    public void SetEmpty()
    {
        // OnClickDetail tests this row first, so it must not keep the skill shown before.
        skillExcel = default;
        Utility.SetActive(inactiveWidget, false);
        Utility.SetActive(normalWidget, false);
        Utility.SetActive(emptyWidget, true);
        Utility.SetText(type, "");
    }

    /// <summary>
    /// Searches the player's own characters, then the two inventories of others, and takes the
    /// first match. Ids below 1 mean no owner and skip the search.
    /// </summary>
    internal static CharacterObject? FindOwner(long serverId) => serverId < 1 ? null
        : ZorvAccount.Instance.CharacterInventory.Find(serverId) ?? ZorvAccount.Instance.TSSInventory.Find(serverId)
        ?? ZorvAccount.Instance.ClanAssistInventory.Find(serverId);

    /// <summary>Normal attacks have one level and no highest.</summary>
    internal static bool IsLast(SkillSlot slot, int level) =>
        !SkillService.IsNormalAttackSkill(slot) && !SkillService.IsLeaderSkill(slot)
        && CharacterDBService.IsSkillLevelMaxOver(slot, level + 1);

    /// <summary>
    /// A lent character's weapon comes from the assist record, not from the player's own data. If
    /// the record has none, the default setting has UniqueId 0, which Open reads as no weapon.
    /// </summary>
    private static WeaponSetting WeaponOf(CharacterObject owner) =>
        owner.AssistDB is AssistCharacterDB lent
        ? lent.WeaponDB is WeaponDB weapon ? new(weapon.UniqueId, weapon.StarGrade, weapon.Level) : default : owner.ToWeaponSetting();

    /// <summary>
    /// The same rule for gear: the lent record decides for a lent character, and a missing one
    /// gives the default setting.
    /// </summary>
    private static GearSetting GearOf(CharacterObject owner) =>
        owner.AssistDB is AssistCharacterDB lent ? lent.GearDB is GearDB gear ? new(gear.UniqueId, gear.Tier, gear.Level) : default
        : owner.ToGearSetting();

    // Looks.

    private void Show(bool isLevelWithWord, bool isTypeShort)
    {
        Utility.SetActive(normalWidget, true);
        Utility.SetActive(emptyWidget, false);
        Utility.SetActive(selectWidget, false);
        if (level != null)
        {
            level.Text = isLevelWithWord ? UIService.GetParcelLevelText(skillLevel) : $"{skillLevel}";
            // Otherwise the label keeps the colour that it already has.
            if (applyMaxLevelColor)
                level.Color = UIService.GetLevelColor(IsMaxLevel);
            // The number gives way at the highest level just when there is an icon to take its
            // place; without that icon it stays visible.
            level.SceneObject.SetActive(maxIconWithHideLevel == null || !IsMaxLevel);
        }
        var texts = DataManager.Need<LocalizeEtcData>();
        Utility.SetText(name, texts.GetSkillName(skillExcel.LocalizeSkillId));
        Utility.SetText(desc, texts.GetSkillDescription(skillExcel.LocalizeSkillId));
        // A cost of 3 with 2 extra reads as 3, the localized separator, then 5; without extra cost
        // it is simply 3.
        Utility.SetText(cost, CostOf(skillExcel));
        // Skills that cost nothing hide both the number and its frame.
        Utility.SetActive(cost, skillExcel.SkillCost != 0);
        Utility.SetActive(costWidget, skillExcel.SkillCost != 0);
        if (iconBg != null)
            iconBg.Color = UIService.GetSkillBGColor(skillExcel.BulletType);
        UIService.SetSkillIconParcelTexture(icon, skillExcel.IconName);
        Utility.SetActive(maxIcon, IsMaxLevel);
        Utility.SetActive(maxIconWithHideLevel, IsMaxLevel);
        Utility.SetText(bulletType, UIService.GetBulletTypeName(skillExcel.BulletType));
        Utility.SetText(type, TypeText(isTypeShort));
    }

    private string TypeText(bool isShort) => isShort ? UIService.GetSkillTypeTextShort(SkillSlot) : UIService.GetSkillTypeText(SkillSlot);

    /// <summary>Some skills cost more each time.</summary>
    public static string CostOf(SkillExcel row) => row.ExtraSkillCost == 0 ? $"{row.SkillCost}"
        : $"{row.SkillCost}{DataManager.Need<LocalizeData>().GetText("Skilldescription_ChangeRateByCost_tilde")}{row.SkillCost + row.ExtraSkillCost}";

    /// <summary>False for a skill that no star grade opens.</summary>
    private bool Open(long characterId, int starGrade, WeaponSetting weapon, GearSetting gear)
    {
        var group = skillExcel.GroupId;
        // A weapon or gear can replace a skill with a better one under another group id, while the
        // star grade is looked up by the group that was replaced. The weapon is asked first, and
        // the gear just when the weapon leaves the group unchanged.
        var original = weapon.UniqueId == 0 ? group : weapon.GetOriginalSkillGroupId(group);
        if (original == group)
            original = gear.GetOriginalSkillGroupId(group);
        isOpenSkill = SkillService.IsOpen(characterId, starGrade, group, SkillSlot, original);
        // Ends before the reinforced look is applied, so a skill that no grade opens keeps its
        // plain type text.
        if (!ShowGrade(characterId, original ?? ""))
            return false;
        ShowReinforced(characterId, gear);
        return true;
    }

    /// <summary>
    /// Relies on isOpenSkill being set already. The grade is written to the label even when it is
    /// 0.
    /// </summary>
    private bool ShowGrade(long characterId, string group)
    {
        var grade = 1;
        // Normal attacks skip the lookup and keep grade 1. For the others a failed lookup gives 0,
        // which makes the method return false.
        if (!SkillService.IsNormalAttackSkill(SkillSlot) && !CharacterDBService.TryGetSkillGainStarGrade(characterId, group, out grade))
            grade = 0;
        Utility.SetText(requireGrade, $"{grade}");
        Utility.SetActive(inactiveWidget, !isOpenSkill);
        return grade != 0;
    }

    /// <summary>The weapon, or a keepsake, has made something better of it.</summary>
    private void ShowReinforced(long characterId, GearSetting gear)
    {
        // A character without a weapon row stops here, so her gear isn't looked at either.
        if (!DataManager.Need<WeaponData>().TryGetWeaponExcel(characterId, out var weapon))
            return;
        // Either the weapon's list of improved groups contains this skill, or valid gear has
        // brought it. With gear of tier 2, rows of tiers 1 and 2 count and a row of tier 3
        // doesn't.
        var isReinforced = weapon.GetAfterSkillGroupIdArray().Contains(ActionName)
            || gear.IsValid && DataManager.Need<GearData>().GetGearExcelsByCharacterId(characterId)
            .Any(row => row.Tier <= gear.Tier && row.AfterSkillGroupId == ActionName);
        Utility.SetActive(reinforcedIconTexture, isReinforced);
        if (!isReinforced)
            return;
        if (reinforcedIconTexture != null)
            reinforcedIconTexture.Color = UIService.GetSkillBGColor(skillExcel.BulletType);
        // Wraps the text that Show wrote in this same filling. Run twice without Show between, it
        // would wrap the already wrapped text.
        if (type != null)
            type.Text = string.Format(GameSetting.LanguageCultureInfo, DataManager.Need<LocalizeData>()
                .GetText("Skill_Deck_SkillReinforce"), type.Text);
    }

    // A second, larger panel that this one opens.

    public void SetDetailSkillInfo(UISkillInfo? info, Action<UISkillInfo>? callback) =>
        (detailSkillInfo, onDetailCallback) = (info, callback);

    public void SetFromSkillButtons(UISkillInfo[] buttons) => fromSkillButtons = buttons;

    /// <summary>
    /// Tells whether the linked detail panel is open now; false as well when none is linked.
    /// </summary>
    public bool GetDetailSkillTooltip() => detailSkillInfo is { SceneObject.ActiveSelf: true };

    public void Close()
    {
        // Gives the touch areas back to the buttons that led here, since hiding the panel alone
        // would leave disabled ones dead. Buttons without a touch area are passed over.
        foreach (var button in fromSkillButtons)
            if (button.GetComponent<TouchArea>() is TouchArea area)
                area.Enabled = true;
        SceneObject.SetActive(false);
    }

    /// <summary>In a larger panel of the same screen, or else in the tooltip, which the next tap closes.</summary>
    public void OnClickDetail()
    {
        if (skillExcel.IsEmpty)
            return;
        // The callback replaces the tooltip completely and receives this panel, from which it can
        // read the skill.
        if (onDetailCallback != null)
        {
            onDetailCallback(this);
            return;
        }
        var texts = DataManager.Need<LocalizeEtcData>();
        // The texts are built from the row instead of the labels, because any of those labels may
        // be missing.
        var info = new SkillInfoTooltipInfo(skillLevel, IsMaxLevel, applyMaxLevelColor, texts.GetSkillName(skillExcel.LocalizeSkillId),
            TypeText(UseShortSkillType), texts.GetSkillDescription(skillExcel.LocalizeSkillId),
            skillExcel.SkillCost == 0 ? "" : CostOf(skillExcel), tooltipPopupPosition);
        // The tooltip is anchored to parcelBg, or else to this object's own Widget, so one of the
        // two has to exist.
        UIManager.Instance.OpenAsync<UIPopup_Tooltip>(beforeLoading: popup =>
            popup.SetData(info, parcelBg != null ? parcelBg : GetComponent<Widget>()!, tooltipWidth));
    }
}

/// <summary>A skill that was looked up before there is a panel to show it.</summary>
public sealed class UISkillInfoPool
{
    public long CharacterServerId { get; set; }
    public string ActionName { get; set; } = "";
    public SkillExcel? skillExcel { get; set; }
    public SkillSlot skillSlot { get; set; }
    public bool isMaxLevel { get; set; }
    public int skillLevel { get; set; }
    public bool applyMaxLevelColor { get; set; }
    public CharacterObject? characterObject { get; set; }

    /// <summary>
    /// Resolves owner, level and row in the same way as the panel's SetData, but touches no
    /// widgets. Its result tells whether SetDataByPool will find a row to show.
    /// </summary>
    public bool SetDataPool(SkillSlot slot, long serverId, string actionName, int settingLevel, bool applyMaxLevelColor)
    {
        skillSlot = slot;
        CharacterServerId = serverId;
        ActionName = actionName;
        this.applyMaxLevelColor = applyMaxLevelColor;
        characterObject = UISkillInfo.FindOwner(serverId);
        // An explicit level wins, then the owner's own; with -1 and no owner the pool keeps the
        // level it had.
        skillLevel = settingLevel != -1 ? settingLevel
            : characterObject is CharacterObject owner ? CharacterDBService.GetSkillLevel(owner.DB, slot) : skillLevel;
        // A missing or empty row becomes null, so a reused pool can't pass on the skill of an
        // earlier lookup.
        skillExcel = DataManager.Need<SkillData>().GetData(actionName, skillLevel) is { IsEmpty: false } row ? row : null;
        isMaxLevel = skillExcel != null && UISkillInfo.IsLast(slot, skillLevel);
        return skillExcel != null;
    }
}
