/*
 * Sends the player to a schedule at an event location and then presents the outcome screen by
 * screen. The request method opens the progress screen and asks the server; SetAttendResult caches
 * the outcome and starts the presentation. OnAttendResultProcessFinish is the hub: each step calls
 * it on ending, and it picks the next, from progress through location rank and favor growth to the
 * rewards. Finish then refreshes the location screen, hands over new collection pieces and empties
 * the cache. The cached result drives the whole chain, which stops at the hub when it is gone.
 */
using System.Collections;

namespace Zorv.Accounts;

/// <summary>A place of an event, where schedules are attended as in the academy. It is known while the player is there.</summary>
public sealed class EventContentLocationObject : IAccountPart
{
    /// <summary>
    /// Each value names the step that has just ended, not the one to be shown.
    /// </summary>
    public enum AttendResultProcess
    {
        Progress = 0,
        LocationRank = 1,
        FavorGrowth = 2,
    }

    /// <summary>What an attendance has brought. Visitors and changes are none when there weren't any.</summary>
    public sealed record AttendResult(long ZoneId, long Count, bool LocationRankChanged, List<VisitingCharacterDB>? VisitorList,
        List<long>? FavorRankChangeList, List<ParcelInfo> RewardList, List<ParcelInfo>? ExtraRewardList, bool LocationRefreshed,
        List<EventContentCollectionDB>? AddedCollectionList);

    public EventContentLocationDB? EventContentLocation { get; set; }

    /// <summary>
    /// Set from SetAttendResult until Finish or Clear. Steps read it anew each time, so clearing it
    /// early ends the presentation at the next step.
    /// </summary>
    public AttendResult? CachedAttendResult { get; set; }

    public void Sync(EventContentLocationDB? eventContentLocation) => EventContentLocation = eventContentLocation;

    public void Clear()
    {
        EventContentLocation = null;
        ClearAttendResultCache();
    }

    public void Forget() => Clear();

    public void ClearAttendResultCache() => CachedAttendResult = null;

    /// <summary>
    /// False while no location is known or the zone isn't in the tables. The needed rank itself is
    /// enough: at rank 3, zones that need 3 or less are open.
    /// </summary>
    public bool IsZoneOpen(long zoneId) =>
        EventContentLocation is EventContentLocationDB location && DataManager.Need<EventContentData>().TryGetZoneData(zoneId, out var zone)
        && location.Rank >= zone.LocationRank;

    /// <summary>Ends with the answer, whatever it is.</summary>
    public IEnumerator Co_RequestEventContentLocationGetInfo(long eventContentId)
    {
        yield return NetworkTaskManager.Send(new EventContentLocationGetInfoNetworkTask { EventContentId = eventContentId });
    }

    public void RequestEventContentLocationAttedSchedule(long scheduleId, long zoneId, long count)
    {
        var events = DataManager.Need<EventContentData>();
        // Without a known location, schedule or table row nothing is sent and no screen opens.
        if (EventContentLocation is not EventContentLocationDB here || !events.TryGetScheduleData(scheduleId, out var schedule)
            || !events.TryGetEventContentLocationDataByLocationId(here.LocationId, out var location))
            return;
        // Without the progress screen the request goes out directly, and SetAttendResult later
        // starts the steps by itself.
        if (!UIManager.IsBuilt(nameof(UIAcademyScheduleProgress)))
        {
            Ask();
            return;
        }
        UIManager.Instance.OpenAsync<UIAcademyScheduleProgress>(screen =>
        {
            // Visitors are read before the request goes out, and are null when the zone has none
            // listed. The callback leads into the step chain once the screen has ended.
            screen.SetData(schedule, here.ZoneVisitCharacterDBs?.GetValueOrDefault(zoneId),
                () => OnAttendResultProcessFinish(AttendResultProcess.Progress));
            // Asked only now that the screen is open and filled, so that SetAttendResult finds it
            // there to receive the success.
            Ask();
        });

        void Ask()
        {
            NetworkTaskManager.Send(new EventContentLocationAttendScheduleNetworkTask
            {
                EventContentId = location.EventContentId,
                ZoneId = zoneId,
                Count = count,
            });
        }
    }

    /// <summary>The progress screen plays on and then leads to what follows.</summary>
    public void SetAttendResult(AttendResult result)
    {
        // Stored before anything is told of it: the step chain returns at once when the cache is
        // empty.
        CachedAttendResult = result;
        UIManager.Instance.GetOpened<UIAcademyScheduleInfoPopup_event>()?.RefreshBatchCountByCached();
        if (UIManager.Instance.IsOpened<UIAcademyScheduleProgress>())
            UIManager.Instance.Get<UIAcademyScheduleProgress>()!.OnSuccess();
        else
            OnAttendResultProcessFinish(AttendResultProcess.Progress);
    }

    /// <summary>Presents the result step by step: what has just ended leads to the next.</summary>
    public void OnAttendResultProcessFinish(AttendResultProcess attendResultProcess)
    {
        if (CachedAttendResult is not AttendResult result)
            return;
        // With a changed rank and no favor changes the order is Progress, rank-up screen,
        // LocationRank, FavorGrowth, rewards. With neither, Progress runs straight through to the
        // rewards in one nested call.
        switch (attendResultProcess)
        {
            case AttendResultProcess.Progress when result.LocationRankChanged && EventContentLocation is EventContentLocationDB location:
                // True only if some zone of this location needs exactly the rank now reached: at
                // rank 4, zones needing 2 and 4 give true, zones needing 2 and 5 give false.
                var opensZone = DataManager.Need<EventContentData>().ZoneData.Any(zone => zone.LocationId == location.LocationId
                    && zone.LocationRank == location.Rank);
                ResultStep.Show<UIAcademyLocationRankUp>(screen => screen.SetData(location.LocationId, location.Rank, opensZone, Ranked),
                    Ranked);
                break;
            case AttendResultProcess.Progress:
                Ranked();
                break;
            case AttendResultProcess.LocationRank when result.FavorRankChangeList is { Count: > 0 } changes:
                // Grown is passed both as the screen's ending and for a refused opening, so the
                // rewards follow either way.
                UIManager.Instance.OpenAsync<UIFavorGrowthDirecting>(screen => screen.SetData(changes, Grown), refused: Grown);
                break;
            case AttendResultProcess.LocationRank:
                Grown();
                break;
            case AttendResultProcess.FavorGrowth:
                ShowRewards(result);
                break;
        }

        void Ranked() => OnAttendResultProcessFinish(AttendResultProcess.LocationRank);

        void Grown() => OnAttendResultProcessFinish(AttendResultProcess.FavorGrowth);
    }

    private void ShowRewards(AttendResult result)
    {
        // The general popup has a single list, so the extra rewards are appended to the normal
        // ones. Finish has to run here too, or the cache would stay filled.
        if (!UIManager.IsBuilt(nameof(UIAcademyScheduleResult)))
        {
            UIManager.Instance.OpenAsync<UIRewardPopup>(popup =>
                popup.Initialize([.. result.RewardList, .. result.ExtraRewardList ?? []], () => Finish(result)),
                refused: () => Finish(result));
            return;
        }
        var zoneName = DataManager.Need<EventContentData>().TryGetZoneData(result.ZoneId, out var zone)
            ? DataManager.Need<LocalizeEtcData>().GetName(zone.LocalizeEtcId) : "";
        ResultStep.Show<UIAcademyScheduleResult>(screen =>
            screen.SetData(zoneName, result.VisitorList, result.RewardList, result.ExtraRewardList, result.Count, () => Finish(result)),
            () => Finish(result));
    }

    private void Finish(AttendResult result)
    {
        // The popups are closed before the location screen beneath them plays its animation.
        if (result.LocationRefreshed)
            ClosePopups();
        if (UIManager.Instance.IsOpened<UIAcademyLocation>())
        {
            var screen = UIManager.Instance.Get<UIAcademyLocation>()!;
            if (result.LocationRefreshed)
                screen.PlayLocationAnimation(true);
            screen.RefreshLocationInfo();
        }
        // Keeps new pieces and shows the first of them; ClosePopups runs when the player goes on
        // to the collection. A null list does nothing.
        ZorvAccount.Instance.EventContentCollection.Sync(result.AddedCollectionList, true, true, ClosePopups);
        ClearAttendResultCache();
    }

    private static void ClosePopups()
    {
        UIManager.Instance.Close<UIAcademyScheduleInfoPopup_event>();
        UIManager.Instance.Close<UIAcademyLocationSchedulesPopup>();
    }
}
