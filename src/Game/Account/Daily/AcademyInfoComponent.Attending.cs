/*
 * Sends the call that attends one schedule, then leads the player through the screens of its
 * result. SetAttendResult stores the outcome, and each screen that ends calls
 * OnAttendResultProcessFinish, which picks the next step from that stored result. The order is
 * progress, location rank, favor, rewards, and the middle two are skipped when nothing changed.
 * Closing the rewards empties the store, after which further step calls do nothing.
 */
namespace Zorv.Accounts;

// One schedule: the call, and what is shown of its result, step by step.
public sealed partial class AcademyInfoComponent
{
    /// <summary>
    /// A value names the step that has just ended, not the one to show. The numeric order counts,
    /// since the last case of OnAttendResultProcessFinish tests a range.
    /// </summary>
    public enum AttendResultProcess
    {
        Progress = 0,
        LocationRank = 1,
        FavorGrowth = 2,
        Rewards = 3,
    }

    /// <summary>From the answer until its last screen is closed.</summary>
    public AttendResult? CachedAttendResult { get; private set; }

    /// <summary>`FavorRankChangeList` holds the server ids of students that like the player more now.</summary>
    public sealed record AttendResult(long ZoneId, bool LocationRankChanged, long LocationId, List<long>? FavorRankChangeList,
        List<ParcelInfo> RewardList, List<ParcelInfo> ExtraRewardList);

    public void ClearAttendResultCache() => CachedAttendResult = null;

    public void RequestAttendSchedule(long scheduleId, long zoneId)
    {
        if (!DataManager.Need<AcademyData>().TryGetScheduleData(scheduleId, out var schedule))
            return;
        ResultStep.Show<UIAcademyScheduleProgress>(screen =>
        {
            // The screen gets its data and callback before the call goes out, so that it is ready
            // when SetAttendResult reports success to it.
            screen.SetData(schedule!, FindZoneVisitors(zoneId), () => OnAttendResultProcessFinish(AttendResultProcess.Progress));
            // Null, because the screen itself reports the end of Progress; doing so here too would
            // start the steps twice.
            Attend(null);
        }, () => Attend(() => OnAttendResultProcessFinish(AttendResultProcess.Progress)));

        // Without a screen that plays the schedule, its result follows at once.
        void Attend(Action? settled)
        {
            NetworkTaskManager.Send(new AcademyAttendScheduleNetworkTask
            {
                SelectedScheduleId = scheduleId,
                SelectedZoneId = zoneId,
            }, task =>
            {
                // The steps can only start if the result is stored by now, as
                // OnAttendResultProcessFinish returns at once without one.
                if (task.IsAnswered)
                    settled?.Invoke();
            });
        }
    }

    public void SetAttendResult(long zoneId, bool locationRankChanged, long locationId, List<long>? favorRankChangeList,
        List<ParcelInfo> rewardList, List<ParcelInfo> extraRewardList)
    {
        // Stored before OnSuccess, because the screen's finish callback reads it.
        CachedAttendResult = new(zoneId, locationRankChanged, locationId, favorRankChangeList, rewardList, extraRewardList);
        UIManager.Instance.Get<UIAcademyScheduleProgress>()?.OnSuccess();
    }

    public void OnAttendResultProcessFinish(AttendResultProcess attendResultProcess)
    {
        if (CachedAttendResult is not AttendResult result)
            return;
        // The first matching case wins. With the rank unchanged and two students in the list,
        // Progress fails the first guard and goes straight to favor; with an empty or null list it
        // falls through to the rewards.
        switch (attendResultProcess)
        {
            case AttendResultProcess.Progress when result.LocationRankChanged:
                var rank = GetLocationRank(result.LocationId);
                // Reads the synced place, so its new rank must have arrived before this step. Only
                // an exact match counts: on reaching rank 3, a zone that needs 3 is announced, one
                // that needs 2 is not.
                var opensZone = DataManager.Need<AcademyData>().FindZoneDataByLocationId(result.LocationId)
                    .Any(zone => zone.LocationRankForUnlock == rank);
                ResultStep.Show<UIAcademyLocationRankUp>(screen =>
                    screen.SetData(result.LocationId, rank, opensZone, GoOn(AttendResultProcess.LocationRank)),
                    GoOn(AttendResultProcess.LocationRank));
                break;
            case AttendResultProcess.Progress or AttendResultProcess.LocationRank when result.FavorRankChangeList is { Count: > 0 } changed:
                UIManager.Instance.OpenAsync<UIFavorGrowthDirecting>(screen =>
                    screen.SetData(changed, GoOn(AttendResultProcess.FavorGrowth)), refused: GoOn(AttendResultProcess.FavorGrowth));
                break;
            case >= AttendResultProcess.Progress and <= AttendResultProcess.Rewards:
                ShowRewards(result);
                break;
        }

        Action GoOn(AttendResultProcess step) => () => OnAttendResultProcessFinish(step);
    }

    private void ShowRewards(AttendResult result)
    {
        // A zone without a row only loses its name; the rewards are still shown.
        var zone = DataManager.Need<AcademyData>().TryGetZoneExcel(result.ZoneId, out var row)
            ? DataManager.Need<LocalizeEtcData>().GetName(row.LocalizeEtcId) : "";
        ResultStep.Show<UIAcademyScheduleResult>(
            screen => screen.SetData(zone, FindZoneVisitors(result.ZoneId), result.RewardList, result.ExtraRewardList, null, Close),
            () => UIService.ShowRewardUI([.. result.RewardList, .. result.ExtraRewardList], null, null, Close));

        void Close()
        {
            if (UIManager.Instance.IsOpened<UIAcademyLocation>())
                UIManager.Instance.Get<UIAcademyLocation>()!.RefreshLocationInfo();
            ClearAttendResultCache();
        }
    }
}
