/*
 * Fills the tab of lent students and runs the one large panel that explains a skill. SetData gives
 * the whole list to each UIUserInfo_AssistEchelon, which keeps the students of its own type and
 * deals them out to its UIUserInfo_AssistCharacter slots, with null for a slot left over. A slot
 * keeps its student, because her skills can be touched long after SetData. A touch reaches
 * OnDetail, which finds the slot above the touched skill and lets it fill the shared tooltip
 * before the tooltip is shown and placed.
 */
using System.Numerics;

namespace Zorv.Screens;

/// <summary>The students that a player lends. One large panel explains the skill that was touched.</summary>
public sealed class UIUserInfoTab_Assist : UIUserInfoTab_Base
{
    [Bind] public ScrollView scrollView = null!;
    [Bind] public UIUserInfo_AssistEchelon[] echelonTypes = [];
    [Bind] public UISkillInfo tooltip = null!;

    /// <summary>How far from a skill its explanation stands: below it in the upper half of the window, above it in the lower.</summary>
    [Authored] public int tooltipOffsetTop = 150, tooltipOffsetBottom = -306;

    protected override void OnCreate()
    {
        // Inactive panels are included, so that one hidden at this moment still gets its callback
        // and works once it is shown.
        UISkillInfo[] panels = [.. echelonTypes.SelectMany(static group =>
            group.GetComponentsInChildren<UISkillInfo>(includeInactive: true))];
        tooltip.SetFromSkillButtons(panels);
        foreach (var panel in panels)
            panel.SetDetailSkillInfo(tooltip, OnDetail);
    }

    protected override void OnEnable()
    {
        // An explanation left open from the last visit would belong to a skill that is no longer
        // being touched.
        tooltip.SceneObject.SetActive(false);
        scrollView.ResetPosition();
    }

    public override void SetData(FriendGetFriendDetailedInfoResponse response)
    {
        // A null list is passed on as an empty one, so that each slot is still cleared of the
        // player shown before.
        foreach (var group in echelonTypes)
            group.SetData(response.AssistCharacterDBs ?? []);
    }

    private void OnDetail(UISkillInfo info)
    {
        // The touched panel does not carry its student, so she is found through its parents.
        // Without an owner, or when Explain returns false, the tooltip is neither switched on nor
        // moved.
        if (info.GetComponentInParent<UIUserInfo_AssistCharacter>() is not UIUserInfo_AssistCharacter owner
            || !owner.Explain(info, tooltip))
            return;
        tooltip.SceneObject.SetActive(true);
        // The popup stands in the middle of the window.
        var place = Transform.ToLocal(info.Transform.Position).Y;
        // Height is measured from the middle. With the default offsets a skill at 200 puts the
        // tooltip at 200 - 306 = -106, and one at -100 puts it at -100 + 150 = 50. Exactly 0
        // counts as the lower half.
        tooltip.Transform.LocalPosition = new Vector3(0, place + (place > 0 ? tooltipOffsetBottom : tooltipOffsetTop), 0);
    }
}

/// <summary>The students that she lends for one kind of battle.</summary>
public sealed class UIUserInfo_AssistEchelon : Behaviour
{
    [Authored] public EchelonType type = EchelonType.Raid;
    [Bind(Optional = true)] public Label? titleLabel;
    [Bind] public UIUserInfo_AssistCharacter[] assistCharacters = [];

    public void SetData(IEnumerable<AssistCharacterDB> all)
    {
        // The key ends in the name of the enum member, as in "..._Locale_Raid", so renaming a
        // member changes which text is looked up.
        Utility.SetText(titleLabel, ScreenLooks.Localize($"UI_ClanLobby_Popup_AssistManagement_Locale_{type}"));
        AssistCharacterDB[] lent = [.. all.Where(student => student.EchelonType == type)];
        // Slots are filled in list order. With three slots and two students the third gets null
        // and is cleared; with four students the fourth is not shown.
        for (var i = 0; i < assistCharacters.Length; i++)
            assistCharacters[i].SetData(i < lent.Length ? lent[i] : null);
    }
}

/// <summary>A lent student: her card, her skills, and where she fights well.</summary>
public sealed class UIUserInfo_AssistCharacter : Behaviour
{
    /// <summary>
    /// Index i here belongs to index i of both sprite arrays, so the three orders must agree.
    /// </summary>
    private static readonly StageTopography[] Grounds = [StageTopography.Street, StageTopography.Outdoor, StageTopography.Indoor];

    [Bind] public UICharacterCard characterCard = null!;
    [Bind] public List<UISkillInfo> skillInfoItems = [];

    /// <summary>For street, outdoor and indoor.</summary>
    [Bind] public Sprite[] topographySprites = [], adaptationSprites = [];

    /// <summary>
    /// Null while the slot is empty, which makes Explain return false.
    /// </summary>
    private AssistCharacterDB? student;
    /// <summary>
    /// How many panels are filled so far, and so also the index of the next free one.
    /// </summary>
    private int skillInfoItemIndex;

    /// <summary>
    /// With neither weapon nor gear, or no student, both settings are default. As soon as one of
    /// the two exists, the missing one is given the id -1 instead: a weapon without gear yields
    /// Gear (-1, 0, 0).
    /// </summary>
    private (WeaponSetting Weapon, GearSetting Gear) Settings => student is { HasWeapon: false, HasGear: false } or null ? default
        : (student.HasWeapon ? new(student.WeaponDB!.UniqueId, student.WeaponDB.StarGrade, student.WeaponDB.Level) : new(-1, 0, 0),
            student.HasGear ? new(student.GearDB!.UniqueId, student.GearDB.Tier, student.GearDB.Level) : new(-1, 0, 0));

    public void SetData(AssistCharacterDB? db)
    {
        // Set before SetSkills runs, because Fill and Settings read this field and not the
        // parameter.
        student = db;
        skillInfoItemIndex = 0;
        if (db == null)
        {
            characterCard.SetDisable(true);
        }
        else
        {
            characterCard.SetUI(ParcelType.Character, db.UniqueId, db.StarGrade, false, RewardTag.Default);
            characterCard.LevelText.Text = UIService.GetParcelLevelText(db.Level);
            characterCard.PlayWeaponMarkDirecting(db.HasWeapon);
            SetSkills(db);
        }
        // Clears the panels after the last one filled. For an empty slot the index is still 0, so
        // all of them are cleared.
        foreach (var rest in skillInfoItems.Skip(skillInfoItemIndex))
            rest.SetEmpty();
        SetGrounds(db);
    }

    private void SetSkills(AssistCharacterDB db)
    {
        // The weapon's stars and the gear's tier take part in choosing the skill row; 0 stands for
        // having none.
        var row = DataManager.Need<CharacterData>()
            .GetCharacterSkillListData(db.UniqueId, db.HasWeapon ? db.WeaponDB!.StarGrade : 0, db.HasGear ? db.GearDB!.Tier : 0, false);
        if (row.IsEmpty)
            return;
        // The order of these calls is the order of the panels, which are filled without gaps.
        Add(SkillSlot.ExSkill01, row.ExSkillGroupIdLength, row.ExSkillGroupId);
        Add(SkillSlot.PublicSkill01, row.PublicSkillGroupIdLength, row.PublicSkillGroupId);
        Add(SkillSlot.Passive01, row.PassiveSkillGroupIdLength, row.PassiveSkillGroupId);
        Add(SkillSlot.ExtraPassive01, row.ExtraPassiveSkillGroupIdLength, row.ExtraPassiveSkillGroupId);

        // Skills of one kind share their level.
        void Add(SkillSlot first, int count, Func<int, string> group)
        {
            // The index moves on only when a panel was really filled, so after an empty group or a
            // failed Fill the next skill takes the same panel. The slot advances with i, while the
            // level is read from the first slot of the kind.
            for (var i = 0; i < count && skillInfoItemIndex < skillInfoItems.Count; i++)
                if (!UISkillInfo.IsEmptyGroup(group(i))
                    && Fill(skillInfoItems[skillInfoItemIndex], first + i, group(i), CharacterDBService.GetSkillLevel(db, first)))
                    skillInfoItemIndex++;
        }
    }

    private bool Fill(UISkillInfo panel, SkillSlot slot, string group, int level)
    {
        // Only the small panels are switched to the short form; Explain passes the same data but
        // leaves these two settings of the large panel alone.
        panel.UseShortSkillType = true;
        panel.UseLevelNumberOnly = true;
        return panel.SetDataBySettings(slot, group, student!.UniqueId, student.StarGrade, level, true, Settings.Weapon, Settings.Gear);
    }

    /// <summary>The same skill at the same level, in a panel with room for its text.</summary>
    public bool Explain(UISkillInfo skill, UISkillInfo panel) =>
        student != null && panel.SetDataBySettings(skill.SkillSlot, skill.ActionName, student.UniqueId, student.StarGrade, skill.SkillLevel,
            true, Settings.Weapon, Settings.Gear);

    private void SetGrounds(AssistCharacterDB? db)
    {
        // The ratings come from the stats of a character built with her equipment, weapon and
        // gear, not from a table row.
        var stats = db == null ? null
            : EntityFactory.CreateCharacterForUI(HeroSettingFactory.Create(db, db.EquipmentDBs, null, db.WeaponDB, db.GearDB)).CurrentStat;
        for (var i = 0; i < Grounds.Length && i < adaptationSprites.Length; i++)
        {
            // The icon of the ground is set for an empty slot as well; only the rating beside it
            // disappears.
            UIService.SetUISprite(topographySprites[i], UIService.GetStageTopographyIconSpriteName(Grounds[i]) ?? "");
            adaptationSprites[i].SceneObject.SetActive(stats != null);
            if (stats != null)
                adaptationSprites[i].SpriteName =
                    UIService.GetTerrainAdaptationStatSpriteName(
                        (TerrainAdaptationStat)stats[HeroService.GetTerrainAdaptationStatType(Grounds[i])]) ?? "";
        }
    }
}
