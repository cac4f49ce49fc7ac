/*
 * Counts, splits and compares lists of characters, and changes their favorite marks. Table rows
 * are found by UniqueId, while characters are matched between lists by ServerId. The two count
 * methods share BuildAccumulatedCountsByValue, which adds one for each level passed on the way.
 * Favorites go in steps: IsValidCharacterFavorites checks the request, FilterdCharacterFavorites
 * cuts it down to real changes, and BuildCharacterFavorites writes them into the characters it is
 * given.
 */
namespace Zorv.Rules;

/// <summary>Questions about all characters of an account.</summary>
public static partial class CharacterDBService
{
    /// <summary>
    /// False means that the character table isn't there, not that the club is empty: true with a
    /// count of 0 is a real answer. Characters without a row aren't counted.
    /// </summary>
    public static bool TryGetClubCharacterCount(List<CharacterDB>? characterDBs, Club clubId, out int iCount)
    {
        var characters = DataManager.Get<CharacterData>();
        iCount = characters is null ? 0
            : characterDBs?.Count(character => characters.TryGetCharacterData(character.UniqueId, out var row) && row.Club == clubId) ?? 0;
        return characters != null;
    }

    /// <summary>
    /// Both lists are null when there are no characters or no table. Otherwise both are set, though
    /// one may be empty, since a lookup gives an empty group for a missing key.
    /// </summary>
    public static (List<CharacterDB>? Others, List<CharacterDB>? SupportUnits) FilterTSS(IEnumerable<CharacterDB>? characterDBs)
    {
        if (characterDBs.IsNullOrEmpty() || DataManager.Get<CharacterData>() is not CharacterData characters)
            return (null, null);
        var units = characterDBs.ToLookup(character => characters.HasTSSExcel(character.UniqueId));
        return ([.. units[false]], [.. units[true]]);
    }

    /// <summary>
    /// Null means that one of the inputs was missing or empty; an empty list means that nobody
    /// rose.
    /// </summary>
    public static List<CharacterDB>? LevelUpCharacterDBs(IEnumerable<CharacterDB>? beforeCharacterDBs,
        IEnumerable<CharacterDB>? afterCharacterDBs)
    {
        if (beforeCharacterDBs.IsNullOrEmpty() || afterCharacterDBs.IsNullOrEmpty())
            return null;
        var before = beforeCharacterDBs.FirstBy(static character => character.ServerId, static character => character.Level);
        // Someone who isn't in the earlier list is left out, so a new character doesn't count as
        // levelled up. From 10 to 12 is listed, from 10 to 10 isn't.
        return [.. afterCharacterDBs.Where(character => before.TryGetValue(character.ServerId, out var level) && level < character.Level)];
    }

    /// <summary>For every level, how many skills have reached it.</summary>
    public static Dictionary<long, long> GetCountsBySkillLevel(IEnumerable<CharacterDB> characterDBs)
    {
        var counts = new Dictionary<long, long>();
        foreach (var character in characterDBs)
        {
            // Counting starts at 1, so a skill at level 0 adds nothing. Skills at 3, 1, 0, 0 and 0
            // give 2 for level 1 and 1 each for levels 2 and 3.
            BuildAccumulatedCountsByValue(counts, character.PublicSkillLevel, 1);
            BuildAccumulatedCountsByValue(counts, character.ExSkillLevel, 1);
            BuildAccumulatedCountsByValue(counts, character.PassiveSkillLevel, 1);
            BuildAccumulatedCountsByValue(counts, character.ExtraPassiveSkillLevel, 1);
            BuildAccumulatedCountsByValue(counts, character.LeaderSkillLevel, 1);
        }
        return counts;
    }

    /// <summary>For every star grade, how many characters have reached it; from the grade on with which she came.</summary>
    public static Dictionary<long, long> GetCountsByStarGrade(IEnumerable<CharacterDB> characterDBs)
    {
        var counts = new Dictionary<long, long>();
        var characters = DataManager.Need<CharacterData>();
        // Someone who came with 3 stars and has 5 adds one to grades 3, 4 and 5, none to 1 and 2.
        // A character without a row is skipped, as her first grade isn't known.
        foreach (var character in characterDBs)
            if (characters.TryGetCharacterData(character.UniqueId, out var row))
                BuildAccumulatedCountsByValue(counts, character.StarGrade, row.DefaultStarGrade);
        return counts;
    }

    /// <summary>
    /// Adds to the dictionary passed in, so calls build on each other. Both ends are included, and
    /// a current value below the default adds nothing.
    /// </summary>
    public static void BuildAccumulatedCountsByValue(Dictionary<long, long> countByValue, int currentValue, int defaultValue)
    {
        ArgumentNullException.ThrowIfNull(countByValue);
        for (long value = defaultValue; value <= currentValue; value++)
            countByValue[value] = countByValue.GetValueOrDefault(value) + 1;
    }

    /// <summary>
    /// One known character is enough; ids that match nobody are dropped by the later steps.
    /// </summary>
    public static bool IsValidCharacterFavorites(IEnumerable<CharacterDB>? characterDBs, IDictionary<long, bool>? activateByServerIds) =>
        activateByServerIds.IsNotNullAndNotEmpty()
        && characterDBs?.Any(character => activateByServerIds.ContainsKey(character.ServerId)) == true;

    /// <summary>Only the marks that change something.</summary>
    public static Dictionary<long, bool> FilterdCharacterFavorites(IEnumerable<CharacterDB> characterDBs,
        IDictionary<long, bool> activateByServerIds)
    {
        var marks = characterDBs.FirstBy(static character => character.ServerId, static character => character.IsFavorite);
        // With 1 and 2 both wanted as favorites and 1 already marked, only 2 is left. Ids that
        // aren't in the list fall out too.
        return activateByServerIds.Where(wanted => marks.TryGetValue(wanted.Key, out var mark) && mark != wanted.Value).ToDictionary();
    }

    /// <summary>
    /// Returns whoever is named in the dictionary, even if her mark was already right; pass the
    /// filtered marks to get real changes alone.
    /// </summary>
    public static List<CharacterDB> BuildCharacterFavorites(IEnumerable<CharacterDB> characterDBs,
        IDictionary<long, bool> activateByServerIds)
    {
        // Made a list first, so the objects marked in the loop are the same ones returned, even if
        // the input is a lazy query.
        var changed = characterDBs.Where(character => activateByServerIds.ContainsKey(character.ServerId)).ToList();
        foreach (var character in changed)
            character.IsFavorite = activateByServerIds[character.ServerId];
        return changed;
    }

    /// <summary>Shows her stats with everything that she wears; none for a character without a row.</summary>
    public static Character? CreateCharacterEntity(CharacterDB? characterDB, IEnumerable<EquipmentDB>? characterEquipments,
        Dictionary<long, long>? favorRankInfo, WeaponDB? weaponDB, GearDB? gearDB) =>
        characterDB != null && DataManager.Get<CharacterData>()?.HasCharacterData(characterDB.UniqueId) == true
            ? EntityFactory.CreateCharacterForUI(HeroSettingFactory.Create(characterDB, characterEquipments, favorRankInfo, weaponDB,
                gearDB)) : null;
}
