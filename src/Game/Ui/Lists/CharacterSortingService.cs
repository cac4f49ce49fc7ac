/*
 * Turns a rule and a direction into an order for owned characters and collection entries. The
 * public Sort methods build a queue with the chosen rule and its tie-breakers, then pass it with a
 * matching Compare to the private generic Sort, which hands the work to SortingService. Compare
 * answers in rising order; the direction is added afterwards from each key's default and from
 * whether the caller asked for the opposite of the chosen rule's default. Name, skill levels and
 * tactic role have comparisons of their own, while the other keys are reduced to a number by
 * Value.
 */
namespace Zorv.Ui;

/// <summary>Orders owned characters, and the entries of the collection, by any rule that their popups offer.</summary>
public static partial class CharacterSortingService
{
    /// <summary>
    /// AttackPower, DefensePower and MaxHP have a case only in the Value of CharacterObject. For a
    /// collection entry they give 0 on both sides, so the tie-breakers would decide.
    /// </summary>
    public static readonly IReadOnlyList<SortingRule> CharacterEchelonSortingList =
    [
        SortingRule.Level, SortingRule.StarGrade, SortingRule.FavorLevel, SortingRule.School, SortingRule.Name, SortingRule.ExSkillLevel,
        SortingRule.SkillLevel,
        SortingRule.StreetBattleAdaptation, SortingRule.OutdoorBattleAdaptation, SortingRule.IndoorBattleAdaptation, SortingRule.BulletType,
        SortingRule.ArmorType,
        SortingRule.TacticRole, SortingRule.WeaponType, SortingRule.AttackRange, SortingRule.AttackPower, SortingRule.DefensePower,
        SortingRule.MaxHP, SortingRule.Favorite,
    ];

    /// <summary>
    /// Each rule here is handled for owned characters and for collection entries alike. A rule
    /// added to it needs a case in both Compare or Value overloads, or it will compare as equal.
    /// </summary>
    public static readonly IReadOnlyList<SortingRule> CharacterCollectionSortingList =
    [
        SortingRule.Level, SortingRule.StarGrade, SortingRule.FavorLevel, SortingRule.School, SortingRule.Name, SortingRule.ExSkillLevel,
        SortingRule.SkillLevel,
        SortingRule.StreetBattleAdaptation, SortingRule.OutdoorBattleAdaptation, SortingRule.IndoorBattleAdaptation, SortingRule.BulletType,
        SortingRule.ArmorType,
        SortingRule.TacticRole, SortingRule.WeaponType, SortingRule.AttackRange, SortingRule.GetTime, SortingRule.Favorite,
    ];

    public static readonly IReadOnlyList<SortingRule> TSSCollectionSortingList =
        [SortingRule.Level, SortingRule.StarGrade, SortingRule.School, SortingRule.Name, SortingRule.ExSkillLevel, SortingRule.GetTime];

    public static readonly IReadOnlyList<SortingRule> CharacterSelectSortingList =
    [
        SortingRule.School, SortingRule.Name, SortingRule.StreetBattleAdaptation, SortingRule.OutdoorBattleAdaptation,
        SortingRule.IndoorBattleAdaptation, SortingRule.BulletType,
        SortingRule.ArmorType, SortingRule.TacticRole, SortingRule.WeaponType, SortingRule.AttackRange,
    ];

    /// <summary>In the order in which a team lines up.</summary>
    private static readonly TacticRole[] Roles = [TacticRole.Tanker, TacticRole.DamageDealer, TacticRole.Healer, TacticRole.Supporter,
        TacticRole.Vehicle];

    /// <summary>The popups of all other lists go by it too.</summary>
    public static SortingOrder GetDefaultSortingOrder(SortingRule rule, bool reverse) =>
        SortingService.Turned(rule is SortingRule.School or SortingRule.Name or SortingRule.WeaponType or SortingRule.TacticRole
            ? SortingOrder.Ascending : SortingOrder.Descending, reverse);

    /// <summary>
    /// The keys behind the rule matter only between equals: two characters of the same level are
    /// told apart by star grade, then favor, school and name.
    /// </summary>
    public static Queue<SortingRule> GetSortingRule(SortingRule rule) =>
        SortingService.Keys(rule, SortingRule.StarGrade, SortingRule.Level, SortingRule.FavorLevel, SortingRule.School, SortingRule.Name);

    /// <summary>
    /// Skips the growth values as tie-breakers, so equals under the chosen rule are settled by name
    /// alone.
    /// </summary>
    public static Queue<SortingRule> GetOtherCharacterSortingRule(SortingRule rule) => SortingService.Keys(rule, SortingRule.Name);

    /// <summary>
    /// The birthday stands before the chosen rule, which therefore orders only students whose
    /// birthday state is the same.
    /// </summary>
    public static Queue<SortingRule> GetMessangerCharacterSortingRule(SortingRule rule) =>
        SortingService.Keys(SortingRule.BirthDay, rule, SortingRule.Name);

    /// <summary>
    /// The direction is passed on as "differs from the default", not as ascending or descending,
    /// because keys have different defaults. Level descending is the default, so star grade falls
    /// while school rises; Level ascending turns both, so star grade rises and school falls.
    /// </summary>
    private static void Sort<T>(List<T> list, SortingRule rule, SortingOrder order, Queue<SortingRule> keys,
        Func<SortingRule, T, T, int> compare) =>
        SortingService.Sort(list, keys, static key => GetDefaultSortingOrder(key, false), order != GetDefaultSortingOrder(rule, false),
            compare);

    public static void Sort(SortingRule sortingRule, SortingOrder sortingOrder, ref List<CollectionUnitObjectBase> list) =>
        Sort(list, sortingRule, sortingOrder, GetSortingRule(sortingRule), Compare);

    /// <summary>
    /// `type` names the list where it is no ordinary one: guests of the cafe, or the messenger, where birthdays come first.
    /// </summary>
    public static void Sort(SortingRule sortingRule, SortingOrder sortingOrder, ref List<CharacterObject> list, ContentLockType type)
    {
        // Must come before the sort, since CompareBirthDay only reads the birthday properties and
        // refreshes nothing.
        if (type == ContentLockType.Chirrup)
            list.ForEach(static character => character.SetBirthDay());
        // A type without a case here is sorted as an ordinary list, with the full chain of
        // tie-breakers.
        var keys = type switch
        {
            ContentLockType.Cafe => GetOtherCharacterSortingRule(sortingRule),
            ContentLockType.Chirrup => GetMessangerCharacterSortingRule(sortingRule),
            _ => GetSortingRule(sortingRule),
        };
        // Birthdays are never turned round.
        var birthday = SortingService.Turned(GetDefaultSortingOrder(SortingRule.BirthDay, false),
            sortingOrder != GetDefaultSortingOrder(sortingRule, false)) == SortingOrder.Ascending ? 1 : -1;
        // The sort applies the direction of the key to whatever is returned here, so the birthday
        // result is multiplied by that same sign beforehand and the two cancel out. With Level
        // descending both are -1, with Level ascending both are 1, and CompareBirthDay stands as
        // it is in either case.
        Sort(list, sortingRule, sortingOrder, keys, (key, x, y) => key == SortingRule.BirthDay ? birthday * CompareBirthDay(x, y)
            : Compare(key, x, y));
    }

    /// <summary>
    /// Gives the rising order; callers must not turn the result themselves, because the sort does
    /// so per key.
    /// </summary>
    private static int Compare(SortingRule key, CollectionUnitObjectBase x, CollectionUnitObjectBase y) => key switch
    {
        SortingRule.Name => SortingService.CompareNames(x.Name, y.Name),
        SortingRule.SkillLevel => CompareSkillLevel(x.SkillLevel, y.SkillLevel),
        SortingRule.TacticRole => CompareTacticRole(x.TacticRole, y.TacticRole),
        _ => Value(key, x).CompareTo(Value(key, y)),
    };

    /// <summary>The same for all where a unit has no such value.</summary>
    private static long Value(SortingRule key, CollectionUnitObjectBase unit) => key switch
    {
        SortingRule.StarGrade => unit.StarGrade,
        SortingRule.Rarity => (long)unit.Rarity,
        SortingRule.Level => unit.Level,
        SortingRule.FavorLevel => unit.FavorRank,
        SortingRule.School => (long)unit.School,
        SortingRule.ExSkillLevel => unit.ExSkillLevel,
        SortingRule.StreetBattleAdaptation => unit.StreetBattleAdaptation,
        SortingRule.OutdoorBattleAdaptation => unit.OutdoorBattleAdaptation,
        SortingRule.IndoorBattleAdaptation => unit.IndoorBattleAdaptation,
        SortingRule.ArmorType => (long)unit.ArmorType,
        SortingRule.WeaponType => (long)unit.WeaponType,
        SortingRule.BulletType => (long)unit.BulletType,
        SortingRule.GetTime => unit.ServerId,
        SortingRule.AttackRange => unit.AttackRange,
        SortingRule.Favorite => unit.IsFavorite ? 1 : 0,
        _ => 0,
    };

    /// <summary>
    /// Mirrors the overload for collection entries, but takes the skill levels from
    /// SkillLevelDictionary.
    /// </summary>
    private static int Compare(SortingRule key, CharacterObject x, CharacterObject y) => key switch
    {
        SortingRule.Name => SortingService.CompareNames(x.Name, y.Name),
        SortingRule.SkillLevel => CompareSkillLevel(x.SkillLevelDictionary, y.SkillLevelDictionary),
        SortingRule.TacticRole => CompareTacticRole(x.TacticRole, y.TacticRole),
        _ => Value(key, x).CompareTo(Value(key, y)),
    };

    /// <summary>
    /// Adaptations, attack, defense, health and range are current stat values. GetTime is
    /// represented by the server id, and Favorite by 1 or 0, so its descending default puts
    /// favorites first. A rule without a case gives 0 for both sides and leaves the decision to the
    /// next key.
    /// </summary>
    private static long Value(SortingRule key, CharacterObject character) => key switch
    {
        SortingRule.StarGrade => character.StarGrade,
        SortingRule.Rarity => (long)character.Rarity,
        SortingRule.Level => character.Level,
        SortingRule.FavorLevel => character.FavorRank,
        SortingRule.School => (long)character.School,
        SortingRule.ExSkillLevel => character.DB.ExSkillLevel,
        SortingRule.StreetBattleAdaptation => character.CurrentStatValue(StatType.StreetBattleAdaptation),
        SortingRule.OutdoorBattleAdaptation => character.CurrentStatValue(StatType.OutdoorBattleAdaptation),
        SortingRule.IndoorBattleAdaptation => character.CurrentStatValue(StatType.IndoorBattleAdaptation),
        SortingRule.AttackPower => character.CurrentStatValue(StatType.AttackPower),
        SortingRule.DefensePower => character.CurrentStatValue(StatType.DefensePower),
        SortingRule.MaxHP => character.CurrentStatValue(StatType.MaxHP),
        SortingRule.AttackRange => character.CurrentStatValue(StatType.WeaponRange),
        SortingRule.ArmorType => (long)character.ArmorType,
        SortingRule.WeaponType => (long)character.WeaponType,
        SortingRule.BulletType => (long)character.BulletType,
        SortingRule.GetTime => character.ServerId,
        SortingRule.Favorite => character.IsFavorite ? 1 : 0,
        _ => 0,
    };

    /// <summary>
    /// Compares places in Roles, not enum values: Tanker is 0 and Healer 2, so Tanker comes first
    /// in ascending order. A role missing from the array has place -1 and precedes them all.
    /// </summary>
    public static int CompareTacticRole(TacticRole x, TacticRole y) => Array.IndexOf(Roles, x).CompareTo(Array.IndexOf(Roles, y));

    /// <summary>All three levels together, then the highest, then each by itself.</summary>
    public static int CompareSkillLevel(IReadOnlyDictionary<SkillSlot, int> x, IReadOnlyDictionary<SkillSlot, int> y)
    {
        // Tuples compare from left to right, so a later element counts only when the earlier ones
        // are equal. Levels 10, 1, 1 and 4, 4, 4 both add up to 12; the highest level, 10 against
        // 4, then makes the first the greater.
        return Levels(x).CompareTo(Levels(y));

        static (int, int, int, int, int) Levels(IReadOnlyDictionary<SkillSlot, int> levels)
        {
            // A slot without an entry counts as level 0.
            var (open, passive, extra) = (levels.GetValueOrDefault(SkillSlot.PublicSkill01), levels.GetValueOrDefault(SkillSlot.Passive01),
                levels.GetValueOrDefault(SkillSlot.ExtraPassive01));
            return (open + passive + extra, Math.Max(open, Math.Max(passive, extra)), open, passive, extra);
        }
    }

    /// <summary>Students that have one go first.</summary>
    public static int CompareBirthDay(CharacterObject x, CharacterObject y) =>
        (y.BirthDayIsTodayOrCommig, y.BirthDayIsToday, y.BirthDayIsComming)
        .CompareTo((x.BirthDayIsTodayOrCommig, x.BirthDayIsToday, x.BirthDayIsComming));
}
