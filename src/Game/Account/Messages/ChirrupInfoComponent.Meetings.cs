/*
 * Runs a favour meeting from the click to the last reward popup. OnClickAttendSchedule stores the
 * choice in ScheduleInfoCache and starts the scene, and OnSceneFinished either asks to attend at
 * once or first reports the scene as seen, after which OnFavorScenarioHistorySync asks.
 * CacheAttendResult keeps the outcome in FavorScheduleResult and starts
 * OnAttendResultProcessFinish, whose steps call one another until the result is cleared. Both
 * caches hold a single meeting.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Accounts;

// Favour schedules: the player meets a character, sees a scene with her, and gets what it gives.
public sealed partial class ChirrupInfoComponent
{
    /// <summary>
    /// Stays set after the meeting, until the next click or Forget replaces it.
    /// </summary>
    public (long ScheduleId, long ScenarioGroupId) ScheduleInfoCache { get; private set; }

    public (List<long>? FavorRankChanges, List<ParcelInfo>? Rewards, bool IsLobbyCharacter) FavorScheduleResult { get; private set; }

    public void ClearAttendResultCache() => FavorScheduleResult = default;

    /// <summary>The next in each group that the player can attend now.</summary>
    public List<AcademyFavorScheduleData> GetNextFavorSchedules()
    {
        var next = new List<AcademyFavorScheduleData>();
        foreach (var schedules in DataManager.Need<AcademyData>().FavorSchedulesByGroupId.Values)
            if (TryGetNextGroupFavorSchedule(schedules, out var schedule))
                next.Add(schedule);
        return next;
    }

    public bool TryGetNextGroupFavorSchedule(List<AcademyFavorScheduleData> schedules,
        [NotNullWhen(true)] out AcademyFavorScheduleData? next)
    {
        // The first unattended schedule alone decides; a later one is never tried in its place.
        // With 1 attended out of 1, 2 and 3, the candidate is 2, and if it asks for rank 5 while
        // she has rank 4, the group yields nothing.
        next = schedules.OrderBy(static schedule => schedule.OrderInGroup)
            .FirstOrDefault(schedule => !HaveAttendedFavorSchedule(schedule.ScheduleGroupId, schedule.Id));
        if (next is not AcademyFavorScheduleData first || FindOwned(first.CharacterId) is not CharacterObject character
            || character.FavorRank < first.FavorRank)
            next = null;
        return next != null;
    }

    /// <summary>
    /// Schedules name a character by UniqueId, so the inventory is searched by that and not by
    /// ServerId. Null means the player doesn't own her.
    /// </summary>
    private static CharacterObject? FindOwned(long uniqueId) =>
        ZorvAccount.Instance.CharacterInventory.All.FirstOrDefault(character => character.UniqueId == uniqueId);

    public void OnClickAttendSchedule((long ScheduleId, long ScenarioGroupId) scheduleInfo)
    {
        // Stored before the scene starts, because OnSceneFinished gets no arguments and reads the
        // ids from here.
        ScheduleInfoCache = scheduleInfo;
        ShowScreens(false);
        TaskManager.Instance.GetOrAddTask<ScenarioTask>()
            .StartScenarioGroupContinuous([scheduleInfo.ScenarioGroupId], OnSceneFinished, 0, true);
    }

    private static void ShowScreens(bool shown)
    {
        // Screens that aren't loaded are passed over.
        foreach (var name in new[] { nameof(UIAcademyMessanger), nameof(UILobby) })
            if (UIManager.Instance.IsLoaded(name))
                UIManager.Instance.Get(name)!.SceneObject.SetActive(shown);
    }

    private void OnSceneFinished()
    {
        UIManager.Instance.Close(nameof(UIScenarioNew));
        ShowScreens(true);
        UIManager.Instance.Get<UILobby>()?.OnFavorScenarioFinished();
        // A scene already in the history isn't reported again, so the request goes out directly.
        // Otherwise it waits for OnFavorScenarioHistorySync.
        if (ZorvAccount.Instance.ScenarioHistory.GroupCheckByScenarioGroupId(ScheduleInfoCache.ScenarioGroupId))
        {
            RequestAttendSchedule();
            return;
        }
        NetworkTaskManager.Send(new ScenarioGroupHistoryUpdateTask
        {
            Id = ScheduleInfoCache.ScenarioGroupId,
            Type = ScenarioContentType.Favor,
        });
    }

    /// <summary>The server knows now that the scene was seen.</summary>
    public void OnFavorScenarioHistorySync(long scenarioGroupId)
    {
        // Notices about other scenario groups are ignored; only the scene of the current meeting
        // leads to a request.
        if (scenarioGroupId == ScheduleInfoCache.ScenarioGroupId)
            RequestAttendSchedule();
    }

    private void RequestAttendSchedule() => NetworkTaskManager.Send(new ChirrupFavorScheduleNetworkTask
    {
        SelectedScheduleId = ScheduleInfoCache.ScheduleId,
        SelectedScenarioId = ScheduleInfoCache.ScenarioGroupId,
    });

    public void CacheAttendResult(List<long>? favorRankChanges, List<ParcelInfo>? rewards, bool isLobbyAndRewardCharacterEqual)
    {
        // Must be set before the steps start, since each of them reads its part from here.
        FavorScheduleResult = (favorRankChanges, rewards, isLobbyAndRewardCharacterEqual);
        OnAttendResultProcessFinish(AcademyInfoComponent.AttendResultProcess.Progress);
    }

    /// <summary>Presents the result step by step: what has just ended leads to the next.</summary>
    public void OnAttendResultProcessFinish(AcademyInfoComponent.AttendResultProcess finishedProcess)
    {
        // The guarded case of a step has to stand above its plain one, which skips the screen.
        // With two rank changes and null rewards, the growth screen opens, Grown reports
        // FavorGrowth, and Rewarded follows at once without a popup. Each screen gets the same
        // callback for refusal, so the chain goes on if it can't open.
        switch (finishedProcess)
        {
            case AcademyInfoComponent.AttendResultProcess.Progress when FavorScheduleResult.FavorRankChanges is { Count: > 0 } changes:
                UIManager.Instance.OpenAsync<UIFavorGrowthDirecting>(screen => screen.SetData(changes, Grown), refused: Grown);
                break;
            case AcademyInfoComponent.AttendResultProcess.Progress:
                Grown();
                break;
            // Only null skips the popup; an empty list still opens it, unlike the rank changes,
            // which need at least one entry.
            case AcademyInfoComponent.AttendResultProcess.FavorGrowth when FavorScheduleResult.Rewards is List<ParcelInfo> rewards:
                UIManager.Instance.OpenAsync<UIRewardPopup>(popup => popup.Initialize(rewards, Rewarded), refused: Rewarded);
                break;
            case AcademyInfoComponent.AttendResultProcess.FavorGrowth:
                Rewarded();
                break;
            case AcademyInfoComponent.AttendResultProcess.Rewards:
                if (UIManager.Instance.Get<UIAcademyMessanger>() is UIAcademyMessanger messenger)
                {
                    messenger.UpdateMessageList();
                    messenger.SetIsMemorialInReward(FavorScheduleResult.IsLobbyCharacter);
                }
                // Last, because the messenger above still reads IsLobbyCharacter. It runs even if
                // the messenger isn't there.
                ClearAttendResultCache();
                break;
        }

        void Grown() => OnAttendResultProcessFinish(AcademyInfoComponent.AttendResultProcess.FavorGrowth);

        void Rewarded() => OnAttendResultProcessFinish(AcademyInfoComponent.AttendResultProcess.Rewards);
    }
}
