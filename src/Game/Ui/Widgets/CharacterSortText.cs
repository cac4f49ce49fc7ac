/*
 * Turns a student and the list's sorting rule into the short text shown under her card. One switch
 * picks the source: event rules ask for the bonus share of the given stage, terrain and battle
 * rules read her current stats through the two helpers, and the rest use names, levels or ranks.
 * The event arm is a range of enum numbers, so a member placed between EventItem and EventToken5
 * falls into it. A rule without an arm shows her name.
 */
using System.Globalization;

namespace Zorv.Ui;

/// <summary>What a list tells under a student's card: the value by which it is sorted.</summary>
public static class CharacterSortText
{
    /// <summary>`eventContentId` is that of the stage for which she is chosen, where it belongs to an event.</summary>
    public static string Of(CharacterObject who, SortingRule rule, long? eventContentId = null) => rule switch
    {
        >= SortingRule.EventItem and <= SortingRule.EventToken5 =>
            CharacterSortingService.GetEventBonus(eventContentId ?? 0, rule, who.UniqueId) is > 0 and var share
                ? UIEventBonusChar.Percent(share) : "-",
        SortingRule.School => UIService.GetSchoolName(who.CharacterExcel.School),
        SortingRule.FavorLevel => $"♥ {who.FavorRank}",
        SortingRule.ExSkillLevel => UIService.GetParcelLevelText(who.DB.ExSkillLevel),
        SortingRule.SkillLevel => $"{who.DB.PublicSkillLevel} / {who.DB.PassiveSkillLevel} / {who.DB.ExtraPassiveSkillLevel}",
        SortingRule.StreetBattleAdaptation => Terrain(who, StatType.StreetBattleAdaptation),
        SortingRule.OutdoorBattleAdaptation => Terrain(who, StatType.OutdoorBattleAdaptation),
        SortingRule.IndoorBattleAdaptation => Terrain(who, StatType.IndoorBattleAdaptation),
        SortingRule.ArmorType => UIService.GetArmorTypeName(who.CharacterExcel.ArmorType),
        SortingRule.BulletType => UIService.GetBulletTypeName(who.CharacterExcel.BulletType),
        SortingRule.WeaponType => $"{who.CharacterExcel.WeaponType}",
        SortingRule.AttackPower => Value(who, StatType.AttackPower),
        SortingRule.DefensePower => Value(who, StatType.DefensePower),
        SortingRule.MaxHP => Value(who, StatType.MaxHP),
        SortingRule.AttackRange => Value(who, StatType.WeaponRange),
        _ => who.Name,
    };

    /// <summary>
    /// The stat comes as a number; the cast makes it print as the enum member's name, or as the
    /// bare number where no member has that value.
    /// </summary>
    private static string Terrain(CharacterObject who, StatType stat) => $"{(TerrainAdaptationStat)who.CurrentStatValue(stat)}";

    /// <summary>
    /// The invariant culture keeps the text the same whatever language the system is set to.
    /// </summary>
    private static string Value(CharacterObject who, StatType stat) => who.CurrentStatValue(stat).ToString(CultureInfo.InvariantCulture);
}
