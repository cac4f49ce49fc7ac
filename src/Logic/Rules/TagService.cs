/*
 * Looks up the tags of furniture and characters in the loaded tables, and adds up how far a
 * character's tags match a set of counted ones. The counts drawn from a cafe's furniture have the
 * shape that CalcAppliedCharacterAcademyTagCount takes. Single lookups give null while their table
 * isn't loaded, whereas counting gives an empty dictionary or 0.
 */
namespace Zorv.Rules;

/// <summary>Tags of characters and furniture. They decide what visitors like.</summary>
public static class TagService
{
    /// <summary>
    /// How often each tag stands in the cafe. Its rank says how many different ones count: those of the furniture that was put up first.
    /// </summary>
    public static Dictionary<Tag, int> Extract(CafeDB? cafeDB)
    {
        var counts = new Dictionary<Tag, int>();
        if (cafeDB == null || DataManager.Get<CafeData>() is not CafeData cafe || !cafe.TryGetCafeRank(cafeDB.CafeRank, out var rank))
            return counts;
        var deployed = CafeService.FilterDeployedFurnitureDBsOrderByDeploySequence(cafeDB) ?? [];
        // The order of the furniture decides which tags get in. Once TagCountMax different tags
        // are held, a new one is dropped, but a known one still goes up: with a limit of 2, the
        // tags A, B, C, A give A = 2 and B = 1. A tag that wasn't found leaves count at 0, so it
        // starts at 1.
        foreach (var tag in deployed.SelectMany(furniture => cafe.GetFurnitureTags(furniture.UniqueId) ?? []))
            if (counts.TryGetValue(tag, out var count) || counts.Count < rank.TagCountMax)
                counts[tag] = count + 1;
        return counts;
    }

    public static List<Tag>? Extract(FurnitureDB furnitureDB) => ExtractFromFurnitureUniqueId(furnitureDB.UniqueId);

    public static List<Tag>? Extract(CharacterDB characterDB) => ExtractFromCharacterUniqueId(characterDB.UniqueId);

    public static List<Tag>? ExtractFromFurnitureUniqueId(long uniqueId) => DataManager.Get<CafeData>()?.GetFurnitureTags(uniqueId);

    public static List<Tag>? ExtractFromCharacterUniqueId(long uniqueId) =>
        DataManager.Get<CharacterData>()?.TryGetCharacterData(uniqueId, out var row) == true ? [.. row.GetTagsArray()] : null;

    public static (List<Tag>? Favor, List<Tag>? Forbidden) ExtractCharacterAcademyTag(CharacterDB characterDB) =>
        ExtractCharacterAcademyTag(characterDB.UniqueId);

    /// <summary>Both or none.</summary>
    public static (List<Tag>? Favor, List<Tag>? Forbidden) ExtractCharacterAcademyTag(long uniqueId) =>
        DataManager.Get<AcademyData>() is AcademyData academy && academy.TryGetCharacterFavorTags(uniqueId, out var favor)
        && academy.TryGetcharacterForbiddenTags(uniqueId, out var forbidden)
            ? (favor, forbidden) : (null, null);

    /// <summary>
    /// Adds up the counts of the character's tags, with 0 for a tag that isn't counted: tags A and
    /// C against A = 2, B = 1 give 2. A tag listed twice is added twice.
    /// </summary>
    public static int CalcAppliedCharacterAcademyTagCount(IEnumerable<Tag>? characterTags, IReadOnlyDictionary<Tag, int>? tagsAndCounts) =>
        tagsAndCounts == null ? 0 : (characterTags ?? []).Sum(tag => tagsAndCounts.GetValueOrDefault(tag));
}
