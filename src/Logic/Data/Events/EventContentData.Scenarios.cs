/*
 * Answers which scenarios an event has, what came before one of them and what opens the event.
 * Each lookup goes to the event's list first and then searches that list in order, so the first
 * match wins. Raw rows are searched through TryFind, while TryGetScenarioInfo finds the built
 * infos and carries both the walk back through recollections and the prologue lookup. An event
 * without a list gives false and null, not an exception.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Data;

public partial class EventContentData
{
    public bool TryGetScenario(long eventContentId, [NotNullWhen(true)] out List<EventContentScenarioExcel>? scenario) =>
        scenarioExcelDic.TryGetValue(eventContentId, out scenario);

    public bool TryGetScenarioInfos(long eventContentId, [NotNullWhen(true)] out List<EventContentScenarioInfo>? infos) =>
        scenarioDic.TryGetValue(eventContentId, out infos);

    public bool TryGetScenarioInfo(long eventContentId, long scenarioGroupId, [NotNullWhen(true)] out EventContentScenarioInfo? info)
    {
        // One info can hold several group ids, and each of them leads to it. For an unknown event
        // the null passes through Find, so the result is false.
        info = scenarioDic.GetValueOrDefault(eventContentId)?.Find(scenario => scenario.ScenarioGroupId.Contains(scenarioGroupId));
        return info != null;
    }

    public bool TryGetScenario(long eventContentId, long excelId, [NotNullWhen(true)] out EventContentScenarioExcel? excel) =>
        TryFind(scenarioExcelDic, eventContentId, row => row.Id == excelId, out excel);

    public bool TryGetScenarioByGroupId(long eventContentId, long scenarioGroupId,
        [NotNullWhen(true)] out EventContentScenarioExcel? result) =>
        TryFind(scenarioExcelDic, eventContentId, row => row.GetScenarioGroupIdArray().Contains(scenarioGroupId), out result);

    /// <summary>
    /// What an event told before a scenario. A recollection follows the scenario that unlocked it; a circle of them has no beginning.
    /// </summary>
    public bool TryGetPreviousScenarioInfos(long eventContentId, long scenarioGroupId,
        [NotNullWhen(true)] out List<EventContentScenarioInfo>? previousScenarioInfos)
    {
        previousScenarioInfos = null;
        // Holds the scenarios that unlocked one another, nearest first. Say recollection C needs
        // recollection B, and B needs ordinary scenario A with Order 3. The walk collects B, then
        // A, and stops at A. Reversed, the answer is the ordinary scenarios with Order below 3,
        // then A, then B.
        var links = new List<EventContentScenarioInfo>();
        while (TryGetScenarioInfo(eventContentId, scenarioGroupId, out var pivot) && !pivot.IsOmnibus)
        {
            if (!pivot.IsRecollection)
            {
                links.Reverse();
                // Order is compared strictly, so the pivot is not in the first part. It appears
                // only if the walk came to it through a recollection. The list may be empty and
                // the result still true.
                previousScenarioInfos =
                [
                    .. scenarioDic[eventContentId].Where(scenario => scenario.Order < pivot.Order && scenario.IsMeetUp == pivot.IsMeetUp
                        && !scenario.IsRecollection),
                    .. links,
                ];
                return true;
            }
            // A link met twice means a circle. With B and C unlocking each other, a walk from C
            // collects B, then C, then meets B again and gives up.
            if (!TryGetScenarioInfo(eventContentId, pivot.ClearedScenarioGroupId, out var link) || links.Contains(link))
                return false;
            links.Add(link);
            scenarioGroupId = link.ScenarioGroupId[^1];
        }
        return false;
    }

    /// <summary>What an event tells as soon as it opens.</summary>
    public IEnumerable<EventContentScenarioExcel>? TryGetPrologueScenarioExcels(long eventContentId) =>
        scenarioExcelDic.GetValueOrDefault(eventContentId)?
        .Where(row => row is
        {
            // Only a wait of 0 days counts: a row with ConditionAmount 1 is left out.
            IsRecollection: false, ScenarioConditionType: EventContentScenarioConditionType.DayAfter,
            ConditionAmount: 0
        });

    public bool TryGetPrologueScenarioInfo(long eventContentId, [NotNullWhen(true)] out EventContentScenarioInfo? prologueInfo)
    {
        prologueInfo = null;
        // The rows are structs, so an event that has rows but no prologue gives a default row
        // here, not null. IsEmpty and the length are therefore tested before the first group id is
        // read.
        return TryGetPrologueScenarioExcels(eventContentId)?.FirstOrDefault() is { IsEmpty: false, ScenarioGroupIdLength: > 0 } first
            && TryGetScenarioInfo(eventContentId, first.ScenarioGroupId(0), out prologueInfo);
    }

    public bool TryGetEventContentChangeInfo(long eventContentId, [NotNullWhen(true)] out List<EventContentChangeInfo>? info) =>
        changeDataDic.TryGetValue(eventContentId, out info);

    public bool TryGetEventChangeScenarioInfo(long eventContentId, EventChangeType changeType, long changeCount,
        [NotNullWhen(true)] out EventContentChangeScenarioExcel? excel) =>
        TryFind(eventContentChangeScenarioExcelDic, eventContentId, row => row.ChangeType == changeType
            && row.ChangeCount == changeCount, out excel);

    public bool TryGetEventChangeScenarioExcel(long eventContentId, long scenarioGroupId,
        [NotNullWhen(true)] out EventContentChangeScenarioExcel? excel) =>
        TryFind(eventContentChangeScenarioExcelDic, eventContentId, row => row.ScenarioGroupId == scenarioGroupId, out excel);

    private static bool TryFind<TRow>(Dictionary<long, List<TRow>> rows, long eventContentId, Predicate<TRow> fits,
        [NotNullWhen(true)] out TRow? found) where TRow : struct
    {
        // FindIndex is used because a struct search with Find would return a default row for no
        // match, which looks like a found one. An index of -1 becomes null and false.
        var list = rows.GetValueOrDefault(eventContentId) ?? [];
        var at = list.FindIndex(fits);
        found = at >= 0 ? list[at] : null;
        return at >= 0;
    }
}
