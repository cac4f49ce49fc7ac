/*
 * Decides which characters a collection lists by joining nine filters, one for each trait. Each
 * filter is built with its possible values and two readers, one for CharacterObject and one for
 * CollectionUnitObjectBase, so both kinds are judged by the same traits. The values come from the
 * tables when an instance is made, so Initialize has to run once the tables are loaded. LoadFilter
 * and SaveFilter carry the selections from and to the client's save data.
 */
namespace Zorv.Ui;

/// <summary>Which characters the collection shows: those that pass all nine filters.</summary>
public sealed class CharacterFilter
{
    /// <summary>
    /// Initialize replaces this object, so code that keeps a reference goes on using the old
    /// selections. If the first instance is made before the tables are there, its filters for
    /// traits from the tables have no values, except for weapon grade 0.
    /// </summary>
    public static CharacterFilter Instance { get; private set; } = new();

    private static List<CharacterExcel> Students => DataManager.Need<CharacterData>().GetStudentsData();

    public CharacterFilterBase<bool> FavoriteFilter { get; } = new([false, true], static character => character.IsFavorite,
        static unit => unit.IsFavorite);

    public CharacterFilterBase<long> CharacterStarGradeFilter { get; } =
        new(Grades(1, DataManager.Get<CharacterData>()?.MaxStarGrade ?? 0), static character => character.StarGrade,
            static unit => unit.StarGrade);

    /// <summary>Without a weapon the grade is 0.</summary>
    public CharacterFilterBase<long> CharacterWeaponStarGradeFilter { get; } =
        new(Grades(0, DataManager.Get<WeaponData>()?.MaxStarGrade ?? 0), static character => character.WeaponStarGrade,
            static unit => unit.WeaponStarGrade);

    public CharacterFilterBase<ArmorType> ArmorFilter { get; } = new(Known(static row => row.ArmorType),
        static character => character.ArmorType, static unit => unit.ArmorType);

    public CharacterFilterBase<BulletType> BulletFilter { get; } = new(Known(static row => row.BulletType),
        static character => character.BulletType, static unit => unit.BulletType);

    public CharacterFilterBase<School> SchoolFilter { get; } = new(Known(static row => row.School), static character => character.School,
        static unit => unit.School);

    public CharacterFilterBase<TacticRange> TacticRangeFilter { get; } =
        new(Known(static row => row.TacticRange), static character => character.TacticRange, static unit => unit.TacticRange);

    public CharacterFilterBase<TacticRole> TacticRoleFilter { get; } = new(Known(static row => row.TacticRole),
        static character => character.TacticRole, static unit => unit.TacticRole);

    public CharacterFilterBase<WeaponType> WeaponTypeFilter { get; } =
        new(Known(static row => row.WeaponType), static character => character.WeaponType, static unit => unit.WeaponType);

    /// <summary>
    /// A highest below the lowest yields nothing: without a table, star grades run from 1 to 0 and
    /// are empty, while weapon grades run from 0 to 0 and still offer 0.
    /// </summary>
    private static IEnumerable<long> Grades(long lowest, long highest)
    {
        for (var grade = lowest; grade <= highest; grade++)
            yield return grade;
    }

    /// <summary>
    /// Offers only values that some student has, each once and in ascending order. The check comes
    /// first because Students asks for the table with Need.
    /// </summary>
    private static IEnumerable<T> Known<T>(Func<CharacterExcel, T> read) =>
        DataManager.Get<CharacterData>() == null ? [] : Students.Select(read).Distinct().Order();

    /// <summary>Reads the values anew from the tables and shows everybody.</summary>
    public static void Initialize() => Instance = new();

    /// <summary>
    /// Works on this instance, so a later Initialize drops what was loaded. Each list must go to
    /// the same filter from which SaveFilter takes it.
    /// </summary>
    public void LoadFilter()
    {
        var saved = ClientSaveDataRepository.Instance.Get<CharacterCollectionFilterSaveData>();
        FavoriteFilter.SetSelectedList(saved.Favorites);
        CharacterStarGradeFilter.SetSelectedList(saved.CharacterStarGrades);
        CharacterWeaponStarGradeFilter.SetSelectedList(saved.CharacterWeaponStarGrades);
        ArmorFilter.SetSelectedList(saved.ArmorTypes);
        BulletFilter.SetSelectedList(saved.BulletTypes);
        SchoolFilter.SetSelectedList(saved.Schools);
        TacticRangeFilter.SetSelectedList(saved.TacticRanges);
        TacticRoleFilter.SetSelectedList(saved.TacticRoles);
        WeaponTypeFilter.SetSelectedList(saved.WeaponTypes);
    }

    public void SaveFilter()
    {
        var saved = ClientSaveDataRepository.Instance.Get<CharacterCollectionFilterSaveData>();
        saved.Favorites = FavoriteFilter.Save();
        saved.CharacterStarGrades = CharacterStarGradeFilter.Save();
        saved.CharacterWeaponStarGrades = CharacterWeaponStarGradeFilter.Save();
        saved.ArmorTypes = ArmorFilter.Save();
        saved.BulletTypes = BulletFilter.Save();
        saved.Schools = SchoolFilter.Save();
        saved.TacticRanges = TacticRangeFilter.Save();
        saved.TacticRoles = TacticRoleFilter.Save();
        saved.WeaponTypes = WeaponTypeFilter.Save();
        saved.Save();
    }

    /// <summary>
    /// Stops at the first filter that refuses, so the rest are not asked. A null character is
    /// passed on, and the filter decides about it.
    /// </summary>
    public bool Filter(CharacterObject? character) => FavoriteFilter.ContainedByFilter(character)
        && CharacterStarGradeFilter.ContainedByFilter(character)
        && CharacterWeaponStarGradeFilter.ContainedByFilter(character)
        && ArmorFilter.ContainedByFilter(character)
        && BulletFilter.ContainedByFilter(character)
        && SchoolFilter.ContainedByFilter(character)
        && TacticRangeFilter.ContainedByFilter(character)
        && TacticRoleFilter.ContainedByFilter(character)
        && WeaponTypeFilter.ContainedByFilter(character);

    /// <summary>
    /// Must test the same nine filters as the overload above, or the two kinds of object would be
    /// listed by different rules.
    /// </summary>
    public bool Filter(CollectionUnitObjectBase? character) => FavoriteFilter.ContainedByFilter(character)
        && CharacterStarGradeFilter.ContainedByFilter(character)
        && CharacterWeaponStarGradeFilter.ContainedByFilter(character)
        && ArmorFilter.ContainedByFilter(character)
        && BulletFilter.ContainedByFilter(character)
        && SchoolFilter.ContainedByFilter(character)
        && TacticRangeFilter.ContainedByFilter(character)
        && TacticRoleFilter.ContainedByFilter(character)
        && WeaponTypeFilter.ContainedByFilter(character);

    /// <summary>
    /// Lazy, and in the order of the candidates: the filters are asked while the result is
    /// enumerated, so a selection changed before then counts, and a second run asks again.
    /// </summary>
    public IEnumerable<CollectionUnitObjectBase> Filter(IEnumerable<CollectionUnitObjectBase> candidates) => candidates.Where(Filter);
}
