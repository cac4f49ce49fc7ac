/*
 * Sorts characters, collection entries and meetup characters while an event runs. A rule in the
 * event range is turned into a currency type, the character's bonus row is searched for that type,
 * and the percentage found there is compared. Other rules go to the Compare overloads shared with
 * the ordinary lists, or are answered here for meetup characters. The Sort methods differ mainly
 * in their tie-breaking keys, and all pass through the private generic Sort, which settles the
 * direction.
 */
namespace Zorv.Ui;

/// <summary>During an event characters can be ordered by what they add to its currencies.</summary>
public static partial class CharacterSortingService
{
    /// <summary>
    /// Works by offset, so both enums must keep their currencies in the same sequence, with the
    /// item type starting at 0: EventItem gives 0, EventItem + 2 gives 2. AppendEventSortingRule
    /// does the reverse addition.
    /// </summary>
    public static EventContentItemType? EventItemSortingRuleToEventContentItemType(SortingRule eventItemsortingRule) =>
        eventItemsortingRule is >= SortingRule.EventItem and <= SortingRule.EventToken5
        ? (EventContentItemType)(eventItemsortingRule - SortingRule.EventItem) : null;

    /// <summary>In percent; 0 for a rule that is no event currency's.</summary>
    public static long GetEventBonus(long eventContentId, SortingRule rule, long characterUniqueId)
    {
        // The rule is tested first, so an ordinary rule returns before the event table is asked
        // for.
        if (EventItemSortingRuleToEventContentItemType(rule) is not EventContentItemType type
            || !DataManager.Need<EventContentData>().TryGetCharacterBonusExcel(eventContentId, characterUniqueId, out var row))
            return 0;
        // The position of the type in the row is also the position of its percentage; a row
        // without that type counts as 0.
        var place = Array.IndexOf(row.GetEventContentItemTypeArray(), type);
        return place < 0 ? 0 : row.BonusPercentage(place);
    }

    private static int CompareBonus(long eventContentId, SortingRule rule, long x, long y) =>
        GetEventBonus(eventContentId, rule, x).CompareTo(GetEventBonus(eventContentId, rule, y));

    public static void Sort(long eventContentId, SortingRule sortingRule, SortingOrder sortingOrder,
        ref List<CollectionUnitObjectBase> list) =>
        Sort(list, sortingRule, sortingOrder, GetSortingRule(sortingRule), (key, x, y) => key switch
        {
            >= SortingRule.EventItem and <= SortingRule.EventToken5 => CompareBonus(eventContentId, key, x.UniqueId, y.UniqueId),
            SortingRule.StarGrade or SortingRule.Level or SortingRule.FavorLevel or SortingRule.School or SortingRule.Name
                or SortingRule.Favorite => Compare(key, x, y),
            _ => 0,
        });

    /// <summary>Only the star grade decides between equal bonuses, and nothing between equals of any other rule.</summary>
    public static void Sort(long eventContentId, SortingRule sortingRule, SortingOrder sortingOrder, ref List<CharacterObject> list)
    {
        // With 20 percent each, a character of 5 stars precedes one of 3 in descending order, and
        // follows it in ascending order.
        Queue<SortingRule> keys = EventItemSortingRuleToEventContentItemType(sortingRule) != null
            ? new([sortingRule, SortingRule.StarGrade]) : new([sortingRule]);
        Sort(list, sortingRule, sortingOrder, keys, (key, x, y) => key switch
        {
            >= SortingRule.EventItem and <= SortingRule.EventToken5 => CompareBonus(eventContentId, key, x.UniqueId, y.UniqueId),
            SortingRule.StarGrade or SortingRule.Level or SortingRule.FavorLevel or SortingRule.School or SortingRule.Name =>
                Compare(key, x, y),
            _ => 0,
        });
    }

    /// <summary>Those that can be met, students or not.</summary>
    public static void Sort(SortingRule sortingRule, SortingOrder sortingOrder, List<EventMeetupCharacter> list) =>
        Sort(list, sortingRule, sortingOrder, GetOtherCharacterSortingRule(sortingRule), static (key, x, y) => key switch
        {
            SortingRule.Name => SortingService.CompareNames(x.Name, y.Name),
            SortingRule.School => x.CharacterExcel.School.CompareTo(y.CharacterExcel.School),
            SortingRule.FavorLevel => x.FavorRank.CompareTo(y.FavorRank),
            _ => 0,
        });
}
