/*
 * Turns enum values, numbers, costs, ranks and times into the words that screens show. Many
 * methods build a key from an enum member's name and end in Text for a plain lookup, or in Format
 * for a text with values; both fall back to the key. Methods that set a label write through
 * Utility.SetText. Gold comes from ZorvAccount and the present moment from ServerClock, so results
 * that use them hold only for the moment of the call.
 */
using System.Globalization;

namespace Zorv.Ui;

/// <summary>What every screen shows in the same way: texts, pictures, rewards, stages. Here: how values become words.</summary>
public static partial class UIService
{
    private static CultureInfo Culture => GameSetting.LanguageCultureInfo;

    /// <summary>
    /// A missing table or text shows the key on screen instead of failing, so this can be called
    /// before LocalizeData is there.
    /// </summary>
    private static string Text(string key) => DataManager.Get<LocalizeData>()?.GetText(key) ?? key;

    /// <summary>
    /// The looked-up text is the format string. A text with a placeholder beyond the given values
    /// throws a FormatException, and a key without a text is printed as it stands, without the
    /// values.
    /// </summary>
    private static string Format(string key, params ReadOnlySpan<object?> values) => string.Format(Culture, Text(key), values);

    // Values of the tables.

    public static string GetCharacterStatTypeString(StatType type) => Text($"STAT_NAME_{type}");

    /// <summary>
    /// The member's name becomes part of the key, here and in the methods like it, so renaming an
    /// enum member loses its text unless the table's keys change with it.
    /// </summary>
    public static string GetEquipmentStatTypeLocalizeKey(EquipmentOptionType type) => $"EQUIPOPTION_{type}";

    public static string GetEquipmentStatTypeString(EquipmentOptionType type) => Text(GetEquipmentStatTypeLocalizeKey(type));

    public static string GetEquipmentCategoryLocalizeKey(EquipmentCategory category) => $"EquipType_{category}";

    public static string GetEquipmentCategoryString(EquipmentCategory category) => Text(GetEquipmentCategoryLocalizeKey(category));

    public static string GetGrowthCategoryLocalizeKey(GrowthCategory category) => category switch
    {
        GrowthCategory.LevelUp => "GROWTH_TITLE_LEVELUP",
        GrowthCategory.Transcend => "GROWTH_TITLE_TRANSCEND",
        _ => "",
    };

    public static string GetGrowthCategoryLocalizeText(GrowthCategory category) => Text(GetGrowthCategoryLocalizeKey(category));

    public static string GetBulletTypeUILocalizeDataKey(BulletType type) => $"UI_BulletType_{type}";

    public static string GetBulletTypeName(BulletType type) => Text(GetBulletTypeUILocalizeDataKey(type));

    public static string GetArmorTypeName(ArmorType type) => Text($"UI_ArmorType_{type}");

    public static string GetClubName(Club club) => Text($"ClubName_{club}");

    public static string GetSchoolName(School school) => Text($"SchoolName_{school}");

    public static string GetSchoolEnName(School school) => Text($"SchoolName_en_{school}");

    public static string GetSchoolNameInCollection(School school) => Text($"UI_SchoolName_{school}_Collection");

    public static void SetTacticRoleLabel(TacticRole role, Label? label) => Utility.SetText(label, Text($"TacticRoleName_{role}"));

    public static string GetOutdoorAdaptationStatName(TerrainAdaptationStat grade) => Text($"TerrainAdaptationStat_Outdoor_{grade}");

    public static string GetIndoorAdaptationStatName(TerrainAdaptationStat grade) => Text($"TerrainAdaptationStat_Indoor_{grade}");

    public static string GetStreetAdaptationStatName(TerrainAdaptationStat grade) => Text($"TerrainAdaptationStat_Street_{grade}");

    public static string GetRaidDifficultyText(Difficulty difficulty) => Text($"UI_Raid_{difficulty}");

    /// <summary>The filter begins with one value more, and writes one name differently.</summary>
    public static string GetRaidDifficultyFilterText(Difficulty difficulty) =>
        Text($"UI_Raid_Filter_{(RaidDifficultyFilterSaveData.RaidDifficultyFilter)(difficulty + 1)}");

    public static string GetWorldRaidDifficulty(WorldRaidDifficulty difficulty) => Text($"WorldRaidDifficulty_{difficulty}");

    // Skill slots.

    public static string GetSkillTypeText(SkillSlot slot) => SkillDeckKey(slot) is string key ? Text(key) : "";

    public static string GetSkillTypeTextShort(SkillSlot slot) =>
        SkillDeckKey(slot) is string key ? Text("UI_FriendsList_Popup_" + key) : "";

    /// <summary>
    /// The tests run from top to bottom and the first that holds wins, so a slot accepted by two of
    /// them takes the earlier key. Null means that no test held, and both callers turn it into an
    /// empty string.
    /// </summary>
    private static string? SkillDeckKey(SkillSlot slot) =>
        SkillService.IsExSkill(slot) ? "Skill_Deck_EX"
        : SkillService.IsPassiveSkill(slot) ? "Skill_Deck_Passive"
        : SkillService.IsExtraPassiveSkill(slot) ? "Skill_Deck_ExtraPassive"
        : SkillService.IsLeaderSkill(slot) ? "Skill_Deck_Leader"
        : SkillService.IsPublicSkill(slot) ? "Skill_Deck_Public"
        : SkillService.IsNormalAttackSkill(slot) ? "Skill_Deck_NormalAttack"
        : null;

    // Numbers and costs.

    public static string GetParcelLevelText(long level) => $"{Text("Parcel_Lv_Text")}{level}";

    public static string GetParcelTierText(long tier) => $"{Text("Equipment_Tier_Text")}{tier}";

    /// <summary>
    /// Slot ids count from 0 and names from 1, so slot 0 ends in 1.
    /// </summary>
    public static string CafePresetDefaultName(int slotId) => $"{Text("CafePreset_DefaultName")}{slotId + 1}";

    public static string SetRequierCostApplyTextColor(long cost) =>
        SetRequierMaterialApplyTextColor(ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.Gold), cost);

    /// <summary>
    /// Shows only the needed amount; the owned count just picks the colour. Owning 500 of 1200
    /// gives a red 1200 with the culture's digit grouping, owning exactly 1200 a white one.
    /// </summary>
    public static string SetRequierMaterialApplyTextColor(long ownCount, long needCount) =>
        (ownCount < needCount ? "[FF0000]" : "[FFFFFF]") + needCount.ToString("N0", Culture);

    /// <summary>
    /// When too few are owned, red marks only the owned count, as [-] ends the colour before the
    /// slash: 3 of 5 gives a red 3 and a plain /5. With enough, yellow covers both numbers.
    /// </summary>
    public static string SetStackCountMaterialApplyTextColor(long ownCount, long needCount) =>
        ownCount < needCount ? $"[FF0000]{ownCount}[-]/{needCount}" : $"[FFFF00]{ownCount}/{needCount}";

    public static string GetColorTagForStat(bool isSame) => isSame ? "[2C4663]" : "[08A149]";

    /// <summary>Beside a growth's price: what the purse keeps. Before anything is fed, `unchosen` stands there.</summary>
    public static string GetPurseMessage(bool isFed, long cost, string unchosen)
    {
        if (!isFed)
            return unchosen;
        var left = ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.Gold) - cost;
        return left < 0 ? "" : ScreenLooks.Localize("UI_Growth_GoldLeft", $"{left:N0}");
    }

    /// <summary>Asks for a choice, or tells why the automatic one can't be had. It may take some of the materials alone.</summary>
    public static string GetUnchosenMessage(bool canSelect, bool hasSelectable, bool hasAny)
    {
        // The order of the tests carries the meaning: gold is named only when something is
        // selectable though canSelect is false, and hasAny matters only when nothing is
        // selectable.
        if (canSelect)
            return ScreenLooks.Localize("UI_Growth_Choose");
        if (hasSelectable)
            return ScreenLooks.Localize("UI_Growth_NoGold");
        return ScreenLooks.Localize(hasAny ? "UI_Growth_NoStone" : "UI_Growth_NoMaterial");
    }

    public static string GetNotEnoughMessage(bool isEnoughGold, bool isEnoughItem = true) =>
        !isEnoughGold ? Text("UI_MESSAGE_NOT_ENOUGH_CURRENCY") : isEnoughItem ? "" : Text("UI_MESSAGE_NOT_ENOUGH_MATERIAL");

    public static string SetMiniGameShootingSectionName(long section) => section == 0
        ? ScreenLooks.Localize("UI_MINIGAMESHOOTING_STAGE_CLEAR") : Format("UI_MINIGAMESHOOTING_STAGE_SECTION_NAME", $"{section:00}");

    // Raid ranks.

    public static void SetRaidRank(Label? label, long rank) => Utility.SetText(label, Format("Raid_Best_Ranking", rank < 1 ? "-" : rank));

    public static void SetRaidRankPoint(Label? label, long point) =>
        Utility.SetText(label, Format("Raid_Season_RankingPoint", point < 1 ? "-" : point));

    /// <summary>
    /// For 0 points the flag decides whether the phrase stays: with it, the overload above puts a
    /// dash into the Raid_Season_RankingPoint text; without it, the label holds the dash alone.
    /// </summary>
    public static void SetRaidRankPoint(Label? label, long point, bool displayZeroPoint)
    {
        if (displayZeroPoint || point > 0)
            SetRaidRankPoint(label, point);
        else
            Utility.SetText(label, "-");
    }

    public static void SetTagLabel(Label? label, IReadOnlyDictionary<Tag, int>? tagDictionary) =>
        Utility.SetText(label, string.Join("  ", (tagDictionary ?? new Dictionary<Tag, int>()).Select(static pair =>
    {
        var name = DataManager.Need<LocalizeEtcData>().GetName(DataManager.Need<TagData>().LocalizeStringId(pair.Key));
        // A tag that occurs once goes without its number; one counted three times ends in (3).
        return pair.Value < 2 ? $"#{name}" : $"#{name} ({pair.Value})";
    })));

    // Times and dates.

    /// <summary>By the span's parts, not its totals: the largest part that isn't 0.</summary>
    public static string GetRemainTimeText(TimeSpan span) =>
        span.Days >= 1 ? Format("UI_Common_Date_Text_Day", span.Days)
        : span.Hours >= 1 ? Format("UI_Common_Date_Text_Time", span.Hours)
        : Text("UI_Common_Date_Text_Minute");

    /// <summary>Things of events that never end have a date all the same, which tells a player nothing.</summary>
    public static bool IsEndless(DateTime end) => (end - ServerClock.Now).TotalDays > 3650;

    /// <summary>
    /// The arms are tried in order, so the last one sees only 1 to under 24 hours. Parts are cut
    /// off, not rounded: 47.5 hours give 1 day and 23.9 give 23 hours. An end already past also
    /// falls below 1 and reads as under an hour.
    /// </summary>
    public static string GetRemainTimeMessage(DateTime endtime) => (endtime - ServerClock.Now).TotalHours switch
    {
        >= 24 and var hours => $"{(long)(hours / 24)}{Text("Time_Day")}",
        < 1 => $"1{Text("Time_UnderHour")}",
        var hours => $"{(long)hours}{Text("Time_Hour")}",
    };

    /// <summary>Whole days are not shown.</summary>
    public static string TimeSpanString(TimeSpan span) => span.ToString(@"hh\:mm\:ss", Culture);

    /// <summary>What a battle took. A started second counts, as it does on the clock that runs down.</summary>
    public static string BattleTime(TimeSpan time) => TimeSpan.FromSeconds(Math.Ceiling(time.TotalSeconds)).ToString(@"mm\:ss", Culture);

    /// <summary>Where a moment decides over a place in a ranking.</summary>
    public static string ExactBattleTime(TimeSpan time) => time.ToString(@"mm\:ss\.fff", Culture);

    /// <summary>
    /// D, d, T and t are standard .NET patterns, which take their order and words from the culture
    /// of the language. The time is written as given, with no change of zone.
    /// </summary>
    public static string DateTimeStringLongDate(DateTime time) => time.ToString("D", Culture);

    public static string DateTimeStringShortDate(DateTime time) => time.ToString("d", Culture);

    public static string DateTimeStringLongTime(DateTime time) => time.ToString("T", Culture);

    public static string DateTimeStringShortTime(DateTime time) => time.ToString("t", Culture);

    public static string GetDayOfWeekString(DayOfWeek day) => Culture.DateTimeFormat.GetDayName(day);

    /// <summary>
    /// The clock is read once, so both bounds are tested against the same moment. Both bounds
    /// belong to the span, and an end before the start gives false at any time.
    /// </summary>
    public static bool IsRemainExpirationTime(DateTime start, DateTime end) => ServerClock.Now is var now && start <= now && now <= end;
}

/// <summary>The ways in which a student grows, as the growth screens are divided.</summary>
public enum GrowthCategory
{
    /// <summary>
    /// The default value of the enum, for which GetGrowthCategoryLocalizeKey returns an empty key.
    /// </summary>
    None,
    LevelUp,
    Transcend,
}
