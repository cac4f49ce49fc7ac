/*
 * Fills the widgets of one student's panel, either from a CharacterObject or from table rows
 * alone. SetData stores the object and then runs the parts in turn (portrait, table row, stars,
 * level, stats, terrain, skills). SetNoneCharacterData reuses several of them with table values,
 * and SetGrowthData only those for level, stars and stats. Widgets may be absent, so a part has to
 * cope with null. The parts share the stored object, the last shown stat numbers and the id of the
 * portrait last asked for. CompareStatValue works on two panels that have been filled before.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>All that a screen may tell of one student. A screen places the widgets that it wants; the others don't exist.</summary>
public sealed class UICharacterInfo : Behaviour
{
    /// <summary>
    /// Tint of the gauge background once the level is no longer below the student's own maximum.
    /// </summary>
    private static readonly Color AtTheLimit = new(0.75f, 0.75f, 0.75f);

    [Bind(Optional = true)]
    public Label? NameText, SchoolNameText, GradeLabel, LvText, ExpLabel, MainMosLabel, SupportMosLabel,
        CostRegenLabel, SupportPowerLabel, TacticRoleLabel;
    [Bind(Optional = true)]
    public Label? AttackPowerLabel, DefensePowerLabel, MaxHpLabel, HealPowerLabel, FavorLevel, FavorExp, FavorBuff,
        OutDoor, Street, InDoor, ArmorType, BulletType;
    [Bind(Optional = true)] public Picture? SchoolIcon, SquadTypeTexture, EchelonTexture;
    [Bind(Optional = true)]
    public Sprite? RarityIcon, SquadIcon, LevelGaugeBg, TacticRoleIcon, TacticRange, StreetTopographyIcon,
        OutdoorTopographyIcon, IndoorTopographyIcon, ArmorTypeBG, BulletTypeBG;
    [Bind(Optional = true)] public SceneObject[] GradeIconForeGroundList = [];
    [Bind(Optional = true)] public Slider? LevelGauge;
    [Bind(Optional = true)] public SceneObject? MaxLevelIconImage, LevelUpRedDot, TranscendenceRedDot, SkillRedDot, ObscurationIcon;
    [Bind(Optional = true)] public UICharacterCard? CharacterCard;
    [Bind(Optional = true)] public UISkillInfo? ExSkillInfo, NormalSkillInfo, PublicSkillInfo, PassiveSkillInfo, ExPassiveSkillInfo;
    [Bind(Optional = true)] public UICharacterEquipmentSlots? equipSlots;
    [Bind(Optional = true)] public Transform? PortraitPos;
    [Bind(Optional = true)] public Widget? PortraitOffsetWidget;
    /// <summary>
    /// Handed to the loader when a portrait is asked for, so a change shows only at the next load,
    /// not on the portrait already standing.
    /// </summary>
    public bool UseDioramaSpine = true;

    /// <summary>
    /// Colour that the gauge background had before ShowLevel first wrote to it; needed to undo the
    /// tint when the panel turns to a student who can still grow.
    /// </summary>
    private Color? originColor;
    /// <summary>
    /// Id of the portrait last asked for, loaded or still loading. Null means that the next
    /// SetPortrait must load, even for the same student.
    /// </summary>
    private long? characterUniqueId;

    /// <summary>
    /// Null until a student is given. The red dots, the skills and the SetMainStat without
    /// arguments read it, so it has to be set before they run.
    /// </summary>
    public CharacterObject? CharacterObject { get; private set; }

    /// <summary>The portrait that stands in the panel now.</summary>
    public PortraitSpineCharacter? SpineCharacter { get; private set; }

    /// <summary>
    /// The four numbers follow their labels: a value is renewed only if its label exists, and
    /// otherwise keeps what it had, at first 0. CompareStatValue reads them instead of parsing the
    /// text.
    /// </summary>
    public long AttackValue { get; private set; }
    public long DefenseValue { get; private set; }
    public long MaxHpValue { get; private set; }
    public long HealValue { get; private set; }

    private static CharacterData Characters => DataManager.Need<CharacterData>();

    /// <summary>
    /// Equipment feeds into the current stats, so both answers lead to a refill from the stored
    /// object. Without a student, Refresh does nothing.
    /// </summary>
    protected override void OnCreate()
    {
        this.Hear<EquipmentEquipResponseMessage>(_ => Refresh());
        this.Hear<EquipmentGrowthResponseMessage>(_ => Refresh());
    }

    private void Refresh()
    {
        if (CharacterObject != null)
            SetData(CharacterObject);
    }

    /// <summary>
    /// Forgetting the id does two things: the next SetPortrait loads anew, and a portrait still
    /// under way no longer matches when it arrives and is destroyed.
    /// </summary>
    protected override void OnDisable() => characterUniqueId = null;

    // Whole fills.

    public void SetData(long serverId) =>
        SetData(ZorvAccount.Instance.CharacterInventory.Find(serverId) ?? ZorvAccount.Instance.TSSInventory.Find(serverId));

    /// <summary>
    /// Null hides the panel and switches off the three dots, but leaves the other widgets as they
    /// were. A student shows it again and refills it.
    /// </summary>
    public void SetData(CharacterObject? character)
    {
        // Stored first because SetRedDot, SetMainStat and SetSkillInfo take the student from here
        // and not from an argument.
        CharacterObject = character;
        SceneObject.SetActive(character != null);
        if (character == null)
        {
            Utility.SetActive(LevelUpRedDot, false);
            Utility.SetActive(TranscendenceRedDot, false);
            Utility.SetActive(SkillRedDot, false);
            return;
        }
        // Costs nothing on a refill for the same student, since SetPortrait returns early when the
        // id hasn't changed.
        SetPortrait(character.UniqueId);
        if (CharacterCard != null)
            CharacterCard.SetData(character, false, RewardTag.Default);
        Utility.SetText(NameText, character.Name);
        ShowRow(character.CharacterExcel);
        SetStarGrade(character.StarGrade);
        SetRedDot();
        Utility.SetText(GradeLabel, $"{character.StarGrade}");
        ShowLevel(character);
        SetMainStat();
        // The current stat carries the terrain grade as a plain number, so the cast relies on it
        // being a value of the enum.
        ShowTerrain(stat => (TerrainAdaptationStat)character.CurrentStatValue(stat));
        if (equipSlots != null)
        {
            equipSlots.SetData(character);
            equipSlots.EnableInteractions(true);
        }
        Utility.SetText(FavorLevel, $"{character.FavorRank}");
        Utility.SetActive(FavorExp, false);
        // The bonus is counted in hundredths of a percent: 250 becomes "2.5%". If the table isn't
        // there or has no row for the rank, a dash stands instead. The invariant culture keeps the
        // decimal point in any system language.
        Utility.SetText(FavorBuff,
            DataManager.Get<WorldRaidData>() is WorldRaidData raids && raids.TryGetFavorBuffExcelByRank(character.FavorRank, out var buff)
            ? (buff.WorldRaidFavorRankBonus * 0.01).ToString(CultureInfo.InvariantCulture) + "%" : "-");
        // The stat is counted in ten-thousandths, so 7000 is shown as 0.7, rounded to two
        // decimals.
        if (CostRegenLabel != null)
            CostRegenLabel.Text = MathF.Round(character.CurrentStatValue(StatType.RegenCost) * 0.0001f, 2)
                .ToString(CultureInfo.InvariantCulture);
        SetObscuration(character.CharacterExcel.CharacterAIId);
        Utility.SetText(SupportPowerLabel, "-");
        SetSkillInfo();
    }

    /// <summary>As the tables know her, at level 1 or at the highest.</summary>
    public void SetNoneCharacterData(long uniqueId, bool isShowMaxStatInfo)
    {
        // An unknown id leaves the panel as it stands, portrait included.
        if (!Characters.TryGetCharacterData(uniqueId, out var row))
            return;
        SetPortrait(uniqueId);
        Utility.SetText(NameText, DataManager.Need<LocalizeEtcData>().GetName(ParcelType.Character, uniqueId));
        ShowRow(row);
        // The highest level is the account's limit. The grade stays at the one the student starts
        // with in both cases, so the "max" numbers are not those of a fully starred student.
        SetMainStat(uniqueId, isShowMaxStatInfo ? ConstData.CommonData.AccountMaxLevel : 1, row.DefaultStarGrade);
        var stats = Characters.GetStatData(uniqueId);
        // Without a stat row the terrain widgets keep their content. The last arm can stand for
        // indoor because ShowTerrain asks for three stats only.
        if (!stats.IsEmpty)
            ShowTerrain(stat => stat switch
            {
                StatType.StreetBattleAdaptation => stats.StreetBattleAdaptation,
                StatType.OutdoorBattleAdaptation => stats.OutdoorBattleAdaptation,
                _ => stats.IndoorBattleAdaptation,
            });
        SetStarGrade(row.DefaultStarGrade);
    }

    /// <summary>Only what growing changes. The object may carry an estimate.</summary>
    public void SetGrowthData(CharacterObject? character)
    {
        // Kept even though it may be an estimate, since CompareStatValue takes level and grade
        // from it. Null ends the call here without hiding the panel, unlike SetData.
        CharacterObject = character;
        if (character == null)
            return;
        ShowLevel(character);
        SetStarGrade(character.StarGrade);
        Utility.SetText(GradeLabel, $"{character.StarGrade}");
        // Worked out from level and grade instead of the object's current stats, so the numbers
        // leave out equipment. A panel compared with this one should be filled on the same basis.
        SetMainStat(character.UniqueId, character.Level, character.StarGrade);
    }

    /// <summary>
    /// Hides the panel and puts a dash in the listed labels, so that they don't show an earlier
    /// student if the panel is made visible without a fill. The stored student and the stat numbers
    /// stay.
    /// </summary>
    public void SetEmpty()
    {
        SceneObject.SetActive(false);
        foreach (var label in new[] { NameText, SchoolNameText, CostRegenLabel, SupportPowerLabel, GradeLabel, LvText, ExpLabel,
            MainMosLabel, SupportMosLabel, AttackPowerLabel, DefensePowerLabel, MaxHpLabel, FavorLevel, FavorBuff })
            Utility.SetText(label, "-");
    }

    // Parts.

    private void ShowRow(CharacterExcel row)
    {
        // Everything below comes from the table row alone, which lets both the owned and the
        // unowned fill use it. An empty row changes nothing.
        if (row.IsEmpty)
            return;
        Utility.SetText(SchoolNameText, UIService.GetSchoolName(row.School));
        UIService.LoadSchoolIcon(row.School, SchoolIcon);
        UIService.SetCardRarityIconSprite(RarityIcon, row.Rarity);
        SetSquadType(row.SquadType);
        if (EchelonTexture != null)
            UIService.SetEchelonCharacterTexture(EchelonTexture, row.TextureEchelon);
        Utility.SetText(MainMosLabel, $"{row.SquadType}");
        Utility.SetText(SupportMosLabel, $"{row.SquadType}");
        UIService.SetTacticRoleLabel(row.TacticRole, TacticRoleLabel);
        UIService.SetTacticRoleIcon(row.TacticRole, TacticRoleIcon);
        UIService.SetTacticRange(row.TacticRange, TacticRange);
        Utility.SetText(ArmorType, UIService.GetArmorTypeName(row.ArmorType));
        UIService.SetCharacterArmorTypeBg(ArmorTypeBG, row.ArmorType);
        Utility.SetText(BulletType, UIService.GetBulletTypeName(row.BulletType));
        UIService.SetCharacterBulletTypeBg(BulletTypeBG, row.BulletType);
    }

    /// <summary>
    /// The icon follows the exact type, but the texture knows only two cases: whatever isn't Main
    /// is drawn as Support.
    /// </summary>
    public void SetSquadType(SquadType type)
    {
        UIService.SetSquadIconSprite(SquadIcon, type);
        if (SquadTypeTexture != null)
            UIService.SetSquadTypeTexture(SquadTypeTexture, type == SquadType.Main ? SquadType.Main : SquadType.Support);
    }

    private void ShowLevel(CharacterObject character)
    {
        Utility.SetText(LvText, UIService.GetParcelLevelText(character.Level));
        if (LevelGauge != null)
            LevelGauge.Value = character.GetExpRatio();
        if (LevelGaugeBg != null)
        {
            // Taken once, before the first overwrite. Reading it on each fill would pick up the
            // grey after a student at her limit and never return to the real colour.
            originColor ??= LevelGaugeBg.Color;
            LevelGaugeBg.Color = character.Level < character.MaxLevel ? originColor.Value : AtTheLimit;
        }
        Utility.SetText(ExpLabel, character.GetExpText(true));
        // Hidden only when the loaded table has no row for the next level: level 10 looks for row
        // 11. If the table itself is missing, the null compares as "not false" and the label
        // stays.
        Utility.SetActive(ExpLabel, DataManager.Get<AccountExpInfoData>()?.TryGetValue(character.Level + 1, out _) != false);
        // Measured against the highest level in the tables, while the tint above uses the
        // student's own maximum. Were these 80 and 50, a student at 50 would have a grey gauge but
        // no icon.
        Utility.SetActive(MaxLevelIconImage, character.Level >= Characters.GetCharacterMaxLevel());
    }

    /// <summary>
    /// The caller supplies the source of the grades, current stats or table row. It is asked only
    /// for terrains that have a label or an icon.
    /// </summary>
    private void ShowTerrain(Func<StatType, TerrainAdaptationStat> gradeOf)
    {
        Fill(Street, StreetTopographyIcon, StatType.StreetBattleAdaptation);
        Fill(OutDoor, OutdoorTopographyIcon, StatType.OutdoorBattleAdaptation);
        Fill(InDoor, IndoorTopographyIcon, StatType.IndoorBattleAdaptation);

        void Fill(Label? label, Sprite? icon, StatType stat)
        {
            if (label == null && icon == null)
                return;
            var grade = gradeOf(stat);
            Utility.SetText(label, $"{grade}");
            UIService.SetUISprite(icon, UIService.GetTerrainAdaptationStatSpriteName(grade) ?? "");
        }
    }

    /// <summary>
    /// Star i is lit when i is below the grade: grade 3 lights 0, 1 and 2. Grade 0 lights none, and
    /// a grade beyond the list lights them all.
    /// </summary>
    public void SetStarGrade(int grade)
    {
        for (var i = 0; i < GradeIconForeGroundList.Length; i++)
            GradeIconForeGroundList[i].SetActive(i < grade);
    }

    /// <summary>At a level and grade, without what she wears.</summary>
    public void SetMainStat(long uniqueId, long level, int starGrade)
    {
        // If the id has no stat row, labels and stored numbers keep their earlier values.
        if (Characters.GetStatData(uniqueId) is not { IsEmpty: false } row)
            return;
        ShowStats(stat =>
        {
            // Picks the table's pair of values for levels 1 and 100, from which StatService works
            // out the one for the asked level. The last arm means healing, which holds because
            // ShowStats asks for four stats only.
            var (first, last) = stat switch
            {
                StatType.AttackPower => (row.AttackPower1, row.AttackPower100),
                StatType.DefensePower => (row.DefensePower1, row.DefensePower100),
                StatType.MaxHP => (row.MaxHP1, row.MaxHP100),
                _ => (row.HealPower1, row.HealPower100),
            };
            return StatService.StatPerLevel(first, last, uniqueId, level, starGrade, stat);
        });
    }

    /// <summary>With everything that raises them.</summary>
    public void SetMainStat()
    {
        if (CharacterObject is CharacterObject character)
            ShowStats(character.CurrentStatValue);
    }

    /// <summary>
    /// Common end of both SetMainStat methods; they differ only in the function that yields a
    /// value. Each result goes to its label and to the matching property, so text and number agree.
    /// </summary>
    private void ShowStats(Func<StatType, long> valueOf)
    {
        AttackValue = Fill(AttackPowerLabel, StatType.AttackPower, AttackValue);
        DefenseValue = Fill(DefensePowerLabel, StatType.DefensePower, DefenseValue);
        MaxHpValue = Fill(MaxHpLabel, StatType.MaxHP, MaxHpValue);
        HealValue = Fill(HealPowerLabel, StatType.HealPower, HealValue);

        long Fill(Label? label, StatType stat, long before)
        {
            // No label, no calculation: the old number is handed back. Two panels that are to be
            // compared therefore both need the label.
            if (label == null)
                return before;
            var value = valueOf(stat);
            label.Text = $"{value}";
            return value;
        }
    }

    public void SetRedDot()
    {
        // The checks are skipped when no dot is placed. "&&" binds tighter than "||", so it takes
        // either a missing student or the absence of all three dots to leave.
        if (CharacterObject is not CharacterObject character || LevelUpRedDot == null && TranscendenceRedDot == null && SkillRedDot == null)
            return;
        // One instance serves all three checks, so they judge the student by the same means.
        var means = new GrowthMeans();
        Utility.SetActive(LevelUpRedDot, RedDotService.CanCharacterLevelUp(character, means));
        Utility.SetActive(TranscendenceRedDot, RedDotService.CanCharacterTranscendence(character, means));
        Utility.SetActive(SkillRedDot, RedDotService.CanSkillLevelUp(character, means));
    }

    /// <summary>Lies flat for students that don't take cover.</summary>
    public void SetObscuration(long aiId)
    {
        if (ObscurationIcon == null)
            return;
        // An AI id without a row counts as taking no cover. Kneeling or standing behind an
        // obstacle is enough for a yes.
        var takesCover = Characters.TryGetAIData(aiId, out var row) && (row.CanUseObstacleOfKneelMotion || row.CanUseObstacleOfStandMotion);
        // Only the height changes, to 1 or 0; the object stays active and keeps its other two
        // scale values.
        ObscurationIcon.Transform.LocalScale = ObscurationIcon.Transform.LocalScale with { Y = takesCover ? 1 : 0 };
    }

    public void SetSkillInfo()
    {
        // Leaves before touching the skill table if there is no student or no panel to fill.
        if (CharacterObject is not CharacterObject character || ExSkillInfo == null && NormalSkillInfo == null && PublicSkillInfo == null
            && PassiveSkillInfo == null && ExPassiveSkillInfo == null)
            return;
        var list = character.CharacterSkillListExcel;
        if (list.IsEmpty)
            return;
        Fill(ExSkillInfo, SkillSlot.ExSkill01, list.GetExSkillGroupIdArray());
        Fill(NormalSkillInfo, SkillSlot.NormalAttack01, list.GetNormalSkillGroupIdArray());
        Fill(PublicSkillInfo, SkillSlot.PublicSkill01, list.GetPublicSkillGroupIdArray());
        Fill(PassiveSkillInfo, SkillSlot.Passive01, list.GetPassiveSkillGroupIdArray());
        Fill(ExPassiveSkillInfo, SkillSlot.ExtraPassive01, list.GetExtraPassiveSkillGroupIdArray());

        // Only the first group of a slot is shown; a slot without groups, or with an empty one,
        // gets an empty panel. A server id from 1 up marks a student of the account, whose skills
        // are looked up by that id. Others go by unique id, and the result of SetDataDefault
        // decides whether the panel is seen.
        void Fill(UISkillInfo? panel, SkillSlot slot, string[] groups)
        {
            if (panel == null)
                return;
            if (groups is not [var group, ..] || UISkillInfo.IsEmptyGroup(group))
                panel.SetEmpty();
            else if (character.ServerId >= 1)
                panel.SetData(slot, character.ServerId, group, -1, true);
            else
                panel.SceneObject.SetActive(panel.SetDataDefault(slot, character.UniqueId, group, 1, true));
        }
    }

    /// <summary>The last one asked for stays; one that comes late goes at once.</summary>
    public void SetPortrait(long uniqueId)
    {
        if (PortraitPos == null)
            return;
        PortraitPos.SceneObject.SetActive(true);
        // The same student is already here or on her way, so neither the portrait nor the running
        // load is disturbed.
        if (characterUniqueId == uniqueId)
            return;
        // Set before the load begins, because the callback compares against it to learn whether
        // its portrait is still wanted.
        characterUniqueId = uniqueId;
        SpineCharacter = null;
        // Runs from the last child down, so the remaining indexes hold even if a child leaves the
        // list at once. Each is hidden first, which takes it off the screen whenever the
        // destruction happens.
        for (var i = PortraitPos.ChildCount - 1; i >= 0; i--)
        {
            var before = PortraitPos.GetChild(i).SceneObject;
            before.SetActive(false);
            Destroy(before);
        }
        UIService.LoadPortraitSpineCharacterAsync(uniqueId, PortraitPos.SceneObject, PortraitOffsetWidget, portrait =>
        {
            if (portrait == null)
                return;
            // Ask for 1, then 2: portrait 1 finds id 2 and is destroyed. Ask for 1, 2 and 1 again,
            // and two loads match; the first to arrive fills SpineCharacter and the second has to
            // go. The panel itself may also be gone by then.
            if (this != null && characterUniqueId == uniqueId && SpineCharacter == null)
            {
                SpineCharacter = portrait;
                return;
            }
            portrait.SceneObject.SetActive(false);
            Destroy(portrait.SceneObject);
        }, UseDioramaSpine, false);
    }

    /// <summary>On the estimate's panel: only what rises is seen.</summary>
    public void CompareStatValue(UICharacterInfo currentInfo)
    {
        // This panel holds the estimate, the argument the present state. Both must have been
        // filled, or nothing is switched.
        var (after, before) = (CharacterObject, currentInfo.CharacterObject);
        if (after == null || before == null)
            return;
        Utility.SetActive(LvText, after.Level > before.Level);
        // Here the other panel's gauge is switched: when this one has a gauge and the level rises,
        // the present one gives way to it.
        if (LevelGauge != null)
            Utility.SetActive(currentInfo.LevelGauge, after.Level <= before.Level);
        // The stars are hidden together through their common parent, as their own active state
        // already tells the grade.
        if (GradeIconForeGroundList is [var star, ..] && star.Transform.Parent is Transform stars)
            stars.SceneObject.SetActive(after.StarGrade > before.StarGrade);
        // Strictly greater: 1200 against 1200 hides the label, 1201 shows it.
        Utility.SetActive(AttackPowerLabel, AttackValue > currentInfo.AttackValue);
        Utility.SetActive(DefensePowerLabel, DefenseValue > currentInfo.DefenseValue);
        Utility.SetActive(MaxHpLabel, MaxHpValue > currentInfo.MaxHpValue);
        Utility.SetActive(HealPowerLabel, HealValue > currentInfo.HealValue);
    }
}
