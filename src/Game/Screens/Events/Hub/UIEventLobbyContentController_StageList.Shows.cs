/*
 * Tells the news of the stage list at the end of each refresh. CoShowChallengeCover keeps or drops
 * the cover of the challenges, CoShowNews plays a clear, a sub stage that goes and the stages that
 * open, and CompleteStages notes first clears, reports the event's completion and moves on to the
 * next difficulty. Marks in the client save data and in eventContentObject decide what is still to
 * be told.
 */
using System.Collections;

namespace Zorv.Screens;

// What the list tells a player that comes back: a stage cleared, one gone, others opened. Each is told once.
public partial class UIEventLobbyContentController_StageList
{
    private static OpenedCondition Seen => ClientSaveDataRepository.Instance.Get<OpenedCondition>();

    private static string ChallengeKey(long eventContentId) => $"EventContentChallengeListUnlock_{eventContentId}";

    /// <summary>Challenges are covered until their day; the cover falls in front of the player.</summary>
    private IEnumerator CoShowChallengeCover()
    {
        ShowChallenges(true);
        if (Difficulty != StageDifficulty.VeryHard || Shown.Count == 0)
            yield break;
        var key = ChallengeKey(seasonInfo!.EventContentId);
        var left = Shown[0].OpenDate - ServerClock.Now;
        // The first stage's date stands for all challenges. Before it the cover stays, unless one
        // of them was cleared already.
        var isLocked = left > TimeSpan.Zero && !Shown.Exists(stage => eventContentObject.IsClearedEver(stage.UniqueId));
        // Past the date and with the key not yet noted the cover falls; with the key noted,
        // isLocked and falls are both false and the list just stays.
        var falls = !isLocked && IsSeasonOn && !Seen.Contains(key);
        if (isLocked || falls)
        {
            ShowChallenges(false);
            challengeListLockDateLabel.Text = TimeUntilChallenges(left);
            PoseChallengeLock(0);
        }
        while (TaskManager.Instance.HasTask<ScenarioTask>())
            yield return null;
        if (!falls)
            yield break;
        // Noted before the clip plays, so a refresh that stops this routine halfway doesn't let
        // the cover fall again.
        Seen.AddOpened(key);
        if (challengeListLockRoot.Clip is AnimationClip clip)
            yield return Utility.Play(challengeListLockRoot, clip.Name, false, null);
        ShowChallenges(true);
    }

    private void PoseChallengeLock(float share)
    {
        if (challengeListLockRoot.Clip is AnimationClip clip)
            Utility.SampleAnimation(challengeListLockRoot, clip.Name, share);
    }

    private void ShowChallenges(bool shown)
    {
        stageListScrollView.SceneObject.SetActive(shown);
        challengeListLockRoot.SceneObject.SetActive(!shown);
    }

    /// <summary>
    /// 29 hours left give the day text with 1 and 5, 90 minutes the hour text with 1 and 30. Less
    /// than an hour, and also a date gone by, gives the last text.
    /// </summary>
    private static string TimeUntilChallenges(TimeSpan left) =>
        left.Days >= 1 ? ScreenLooks.Localize("UI_EventContent_Stage_Challenge_Lock_Text_Day", left.Days, left.Hours)
        : left.Hours >= 1 ? ScreenLooks.Localize("UI_EventContent_Stage_Challenge_Lock_Text_Hour", left.Hours, left.Minutes)
        : ScreenLooks.Localize("UI_EventContent_Stage_Challenge_Lock_Under_OneHour");

    private IEnumerator CoShowNews()
    {
        while (TaskManager.Instance.HasTask<ScenarioTask>())
            yield return null;
        var content = eventContentObject;
        if (content.LatestClearStageId == 0)
            StageListMoves.JumpToNext(stageListScrollView, Rows, content.SubStageSave, id => content.GetHistory(id) != null);
        if (content.LatestClearStageId is not 0 and var latest && FindRow(latest) is UIStageSelectItemActive cleared)
        {
            // Reset only once its row is found: a clear on a difficulty that isn't listed now
            // waits for a later refresh.
            content.LatestClearStageId = 0;
            yield return StageListMoves.CoMoveTo(stageListScrollView, cleared);
            yield return new WaitSeconds(cleared.PlayClearAnimation());
        }
        if (content.SubStageSave is CampaignSubStageSaveDB save && content.IsClearedEver(save.StageUniqueId))
        {
            using var hold = InputProtecter.Hold(InputLayer.Temp1);
            content.SyncSubStageSaveData(null);
            if (FindRow(save.StageUniqueId) is UIStageSelectItemActive gone)
                yield return StageListMoves.CoTakeOut(stageListScrollView, stageListGrid, gone);
        }
        yield return CoShowStageUnlock();
    }

    private IEnumerator CoShowStageUnlock()
    {
        var opened = Rows.FindAll(static row => row.CheckNewStageUnlocked());
        onDialogPlayCondition?.Invoke(opened.Count > 0, Difficulty);
        if (opened.Count == 0)
            yield break;
        yield return StageListMoves.CoMoveTo(stageListScrollView, opened[^1]);
        // Max starts the animation of each row as it goes through them, so they run together and
        // the wait is the longest: 0.5 and 0.8 seconds make 0.8.
        yield return new WaitSeconds(opened.Max(static row => row.PlayUnlockAnimation()));
    }

    /// <summary>
    /// Takes note of each first clear. The last stage of a difficulty leads on to the next one, which stops this refresh: the event's
    /// completion is told in the same step.
    /// </summary>
    private void CompleteStages()
    {
        if (seasonInfo is not EventContentSeasonInfo season || Shown.Count == 0)
            return;
        var noted = ClientSaveDataRepository.Instance.Get<EventContentStageProgressSaveData>();
        var cleared = eventContentObject.StageHistoryList
            .Where(history => history.IsClearedEver && !noted.Contains(season.EventContentId, history.StageUniqueId))
            .Select(static history => history.StageUniqueId).Order().ToList();
        if (cleared.Count == 0)
            return;
        var (last, movesOn) = (Shown[^1], false);
        // Goes by rising id and stops at the last stage shown. With 107, 108 and 201 new and 108
        // the last, 201 stays unnoted and is left for a later refresh.
        foreach (var id in cleared)
        {
            noted.Add(season.EventContentId, id);
            movesOn = id == last.UniqueId && last.StageDifficulty != StageDifficulty.VeryHard;
            if (movesOn)
                break;
        }
        noted.Save();
        // Looks at the stages of all difficulties. As the method returns early without a new
        // clear, a later refresh with nothing new doesn't tell the completion again.
        if (stageInfoListDict.Values.All(stages => stages.TrueForAll(stage => noted.Contains(season.EventContentId, stage.UniqueId))))
            OnContentCompleted();
        if (movesOn)
            SetStageDifficultyTab(Difficulty == StageDifficulty.Normal ? StageDifficulty.Hard : StageDifficulty.VeryHard);
    }
}
