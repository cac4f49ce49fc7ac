/*
 * Compares an account's stored mission book with the one kept from the last question and words
 * each breach as a fault. Faults replaces the kept book every time, so it has to be asked after
 * each change; the first answer is measured against an empty book and only sets the starting
 * point.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>What no mission may ever do, whatever was asked: pay before it is done, pay twice, or be undone.</summary>
internal sealed class MissionWatch(AccountStore store, ServerTables tables, long account)
{
    private MissionBook before = new();

    /// <summary>Since the last question.</summary>
    public List<string> Faults()
    {
        using var used = tables.Use();
        var now = store.Read<MissionBook>(account, Books.Missions.Name) ?? new();
        // Both books count, since a paid mission may have left the progress of the newer one, or
        // have been completed only there.
        var done = before.Progress.Concat(now.Progress).Where(static progress => progress.Complete)
            .Select(static progress => progress.MissionUniqueId).ToHashSet();
        var faults = new List<string>();
        foreach (var (mission, time) in now.Taken)
            if (!before.Taken.TryGetValue(mission, out var first))
            {
                if (!done.Contains(mission))
                    faults.Add($"mission {mission} was paid before it was done");
            }
            else if (first != time && !HasBegunAnew(mission, first, time))
            {
                faults.Add($"mission {mission} was paid twice");
            }
        foreach (var progress in now.Progress.Where(static progress => !progress.Complete))
            if (before.Progress.Exists(old => old.MissionUniqueId == progress.MissionUniqueId && old.StartTime == progress.StartTime && old.Complete))
                faults.Add($"mission {progress.MissionUniqueId} was undone");
        before = now;
        return faults;
    }

    /// <summary>
    /// A later payment passes only if a reset lies between: two on one day are a fault for a daily
    /// mission. An unknown mission has no reset type and gives false.
    /// </summary>
    private static bool HasBegunAnew(long mission, DateTime first, DateTime then) => CommonMissionService.GetMissionInfo(mission)?.ResetType switch
    {
        MissionResetType.Daily => !TimeService.IsSameDay(first, then),
        MissionResetType.Weekly => !TimeService.DatesAreInTheSameWeek(first, then),
        _ => false,
    };
}
