/*
 * Turns the condition parameters of a mission row into one flat list of numbers, for both general
 * and guide missions, by expanding furniture groups and translating tag names according to the
 * condition type.
 */
namespace Zorv.Data;

/// <summary>What a mission counts, as numbers: tags are written by name, and sets of furniture stand for all they hold.</summary>
internal static class MissionConditions
{
    /// <summary>
    /// Distinct is needed because GetValues repeats a value that has several names, and the
    /// repeated name would make ToDictionary throw.
    /// </summary>
    private static readonly Dictionary<string, long> tags = Enum.GetValues<Tag>().Distinct()
        .ToDictionary(tag => tag.ToString(), tag => (long)tag);

    /// <summary>
    /// Names are fetched only in the tag cases. The "when" covers the whole group of types before
    /// it: numbers [7] stay [7] and the names are ignored, while empty numbers give the tag values.
    /// World raids keep both, numbers first.
    /// </summary>
    public static List<long> Parameters(long missionId, MissionCompleteConditionType type, long[] numbers, Func<string[]> names) =>
        type switch
        {
            MissionCompleteConditionType.Reset_GetFurnitureGroupCount => [.. numbers.SelectMany(group => FurnitureOf(missionId, group))],
            MissionCompleteConditionType.Reset_JoinWorldRaidBattleWithTagCount => [.. numbers, .. Tags(names())],
            MissionCompleteConditionType.Reset_KillEnemyWithTagCount or MissionCompleteConditionType.Reset_GetCharacterWithTagCount
                or MissionCompleteConditionType.Reset_GetItemWithTagCount or MissionCompleteConditionType.Reset_GetFurnitureWithTagCount
                or MissionCompleteConditionType.Reset_GetEquipmentWithTagCount or MissionCompleteConditionType.Reset_ClearBattleWithTagCount
                or MissionCompleteConditionType.Reset_CompleteScheduleWithTagCount when numbers.Length == 0 => [.. Tags(names())],
            _ => [.. numbers],
        };

    /// <summary>
    /// Names that match no tag are dropped silently; matching is case-sensitive.
    /// </summary>
    private static IEnumerable<long> Tags(string[] names) => names.Where(tags.ContainsKey).Select(name => tags[name]);

    private static IEnumerable<long> FurnitureOf(long missionId, long group)
    {
        // CafeData must be loaded before missions are built.
        var cafe = DataManager.Get<CafeData>() ?? throw new DataException("DataPreprocessing Mission, Cafe Data Empty.");
        return cafe.GetFurnitureIdsToGroupId(group) ?? throw new DataException($"Mission {missionId} Furniture Group Empty.");
    }
}
