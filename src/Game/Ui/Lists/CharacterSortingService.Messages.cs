/*
 * Orders the students of the messenger by name, unread state or time of the last message. Sort
 * compares the requested direction with the rule's default once, then walks the keys until one of
 * them tells two students apart.
 */
namespace Zorv.Ui;

/// <summary>The conversations of the messenger.</summary>
public static partial class CharacterSortingService
{
    public static SortingOrder GetDefaultMessageSortingOrder(ChatSortingRule rule, bool reverse) =>
        SortingService.Turned(rule == ChatSortingRule.Name ? SortingOrder.Ascending : SortingOrder.Descending, reverse);

    /// <summary>
    /// For Name the queue holds Name twice, which changes nothing: the second is reached only when
    /// the names are equal.
    /// </summary>
    public static Queue<ChatSortingRule> GetMessageSortingRule(ChatSortingRule rule) =>
        new(rule == ChatSortingRule.DateTime ? [rule, ChatSortingRule.Name] : [rule, ChatSortingRule.DateTime, ChatSortingRule.Name]);

    public static void Sort(ChatSortingRule sortingRule, SortingOrder sortingOrder, ref List<CharacterObject> list)
    {
        // The turn applies to the tie-breakers too: Unread ascending also makes DateTime ascending
        // and Name descending.
        var isReversed = sortingOrder != GetDefaultMessageSortingOrder(sortingRule, false);
        var keys = GetMessageSortingRule(sortingRule);
        var messages = ZorvAccount.Instance.ChirrupInfo;
        // Read once per student before sorting, so that comparisons use fixed values. A student
        // listed twice makes ToDictionary throw.
        var chats = list.ToDictionary(static student => student, student => (
            IsUnread: messages.HasUnreadMessage(student.ServerId), Last: messages.GetLastMessage(student.ServerId)));
        SortingService.SortInPlace(list, (x, y) =>
        {
            foreach (var key in keys)
                if (Compare(key, x, y) is not 0 and var result)
                    return SortingService.Sign(GetDefaultMessageSortingOrder(key, isReversed) == SortingOrder.Ascending)
                        * Math.Sign(result);
            return 0;
        });

        int Compare(ChatSortingRule key, CharacterObject x, CharacterObject y) => key switch
        {
            ChatSortingRule.Name => SortingService.CompareNames(x.Name, y.Name),
            ChatSortingRule.Unread => chats[x].IsUnread.CompareTo(chats[y].IsUnread),
            ChatSortingRule.DateTime => chats[x].Last.CompareTo(chats[y].Last),
            _ => 0,
        };
    }
}
