/*
 * Plans and plays the news of the stage list. CheckChapterSequence sets two flags and may turn the
 * list back one chapter; SetOpenSequence then queues the steps on the Sequencer, from waiting for
 * the rows to moving on to the next chapter. Each step tests its own condition and uses up its
 * marker, so that the news isn't repeated when the list is built again. The way in by shortcut and
 * the offer of a newly opened story are also here, and run as the last track of an opening.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>
/// What the screen tells a player that comes back: a stage cleared, one gone, others opened, a chapter completed. Each is told once.
/// </summary>
public sealed partial class UIStageSelect
{
    private const long HardStagesTutorial = 11;

    /// <summary>
    /// Set by CheckChapterSequence and cleared by the steps that use them. The second one also
    /// holds back the unlock animations until the chapter has turned.
    /// </summary>
    private bool needToShowChapterCompleteStampSequence, needToShowNextChapterSequence;

    /// <summary>
    /// When a chapter has opened, the one before it is shown first, so that the player sees it completed and is then carried on.
    /// Whatever is planned here counts as seen.
    /// </summary>
    private void CheckChapterSequence()
    {
        // Both are reset before any return, so that a plan made for another chapter can't linger.
        needToShowChapterCompleteStampSequence = needToShowNextChapterSequence = false;
        if (CurChapterInfo is not CampaignChapterInfo chapter)
            return;
        if (stageDifficulty == StageDifficulty.Hard)
        {
            // Hard mode plans only the stamp of the chapter shown, once it is cleared and not yet
            // noted. It never moves to another chapter.
            if (!CampaignService.IsClearedChapter(chapter, Campaign.StageHistoryDBs, StageDifficulty.Hard)
                || Shown.Contains(chapter.UniqueId, StageDifficulty.Hard, false))
                return;
            Shown.Add(chapter.UniqueId, StageDifficulty.Hard);
            needToShowChapterCompleteStampSequence = true;
        }
        else
        {
            // A single open chapter has none before it to complete. A newest chapter that is
            // already noted has been told.
            if (openedChapterInfoList.Count < 2 || Shown.Contains(openedChapterInfoList[^1].UniqueId, stageDifficulty, false))
                return;
            // Noted before anything plays. CoShowNextChapterSequence calls OnChapterSelect, which
            // comes through here again, and without the note it would be sent back a chapter once
            // more.
            Shown.Add(openedChapterInfoList[^1].UniqueId, stageDifficulty);
            // With four chapters open, the list goes to index 2, and CoShowNextChapterSequence
            // later goes on to index 3.
            curChapterIndex = openedChapterInfoList.Count - 2;
            needToShowChapterCompleteStampSequence = needToShowNextChapterSequence = true;
        }
        Shown.Save();
    }

    private void SetOpenSequence()
    {
        // Has to come first, because the steps after it look for rows in the list.
        Sequencer.AddTrack(() => StartRoutine(CoWaitForCreateStageList()));
        Sequencer.AddTrack(() => StartRoutine(CoShowEarningStageClearStar()));
        Sequencer.AddTrack(() => StartRoutine(CoDisappearSubStage()));
        Sequencer.AddTrack(() => StartRoutine(CoPlayStageUnlocking()));
        Sequencer.AddTrack(() => StartRoutine(CoShowChapterCompleteStamp()));
        Sequencer.AddTrack(() => StartRoutine(CoShowNextChapterSequence()));
    }

    private IEnumerator CoWaitForCreateStageList()
    {
        // CoInitList sets listRoutine to null when it has built the rows, so a null here means
        // that there is nothing to wait for.
        while (listRoutine is { IsDone: false })
            yield return null;
    }

    private IEnumerator CoShowEarningStageClearStar()
    {
        // If the stage isn't in the list shown, the id is kept, and a later list that has the
        // stage can still tell it.
        if (Campaign.LatestClearStageId is not (> 0 and var id) || FindRow(id) is not UIStageSelectItemActive row)
            yield break;
        Campaign.LatestClearStageId = 0;
        yield return StageListMoves.CoMoveTo(Scroll, row);
        // PlayClearAnimation starts the animation and returns how long to wait for it.
        yield return new WaitSeconds(row.PlayClearAnimation());
    }

    private IEnumerator CoDisappearSubStage()
    {
        // A stage that was entered but not won keeps its data, and the row stays.
        if (Campaign.SubStageSaveData is not { StageUniqueId: var id } || !Campaign.IsClearedEver(id))
            yield break;
        Campaign.SubStageSaveData = null;
        // Others are fought in the same way, and stay.
        if (FindRow(id) is not { StageInfo.ContentType: ContentType.CampaignSubStage } row)
            yield break;
        // With SubStageSaveData emptied above, the next CreateStageList leaves this stage out as
        // well.
        yield return StageListMoves.CoTakeOut(Scroll, StageGrid, row);
    }

    private IEnumerator CoPlayStageUnlocking()
    {
        // The chapter is about to turn. CoShowNextChapterSequence runs this step again for the new
        // list.
        if (needToShowNextChapterSequence)
            yield break;
        // Sorted by id so that the list scrolls to the lowest of the new stages.
        var opened = Rows.FindAll(static row => row.CheckNewStageUnlocked()).OrderBy(static row => row.StageInfo?.UniqueId).ToList();
        if (opened.Count == 0)
            yield break;
        yield return StageListMoves.CoMoveTo(Scroll, opened[0]);
        // Max calls PlayUnlockAnimation on each row, so they start together and the longest is
        // waited for: 0.5 and 0.8 give 0.8.
        yield return new WaitSeconds(opened.Max(static row => row.PlayUnlockAnimation()));
    }

    private IEnumerator CoShowChapterCompleteStamp()
    {
        // A cleared chapter is noted here even when no stamp is planned. This note is kept apart
        // from the one in CheckChapterSequence by the last argument of Contains.
        if (CurChapterInfo is CampaignChapterInfo chapter
            && CampaignService.IsClearedChapter(chapter, Campaign.StageHistoryDBs, stageDifficulty)
            && !Shown.Contains(chapter.UniqueId, stageDifficulty, true))
        {
            Shown.AddPerfectClear(chapter.UniqueId, stageDifficulty);
            Shown.Save();
        }
        // Runs with or without a stamp, after the note is stored, so that the widgets are drawn
        // from the present state.
        RefreshWidgets(needToShowNextChapterSequence);
        if (!needToShowChapterCompleteStampSequence)
            yield break;
        needToShowChapterCompleteStampSequence = false;
        yield return chapterWidgets.PlayChapterStampAnimation();
    }

    private IEnumerator CoShowNextChapterSequence()
    {
        if (!needToShowNextChapterSequence)
            yield break;
        // Cleared before the steps below, since CoPlayStageUnlocking does nothing while it is set.
        needToShowNextChapterSequence = false;
        yield return CoToNextChapterDirecting();
        // Builds the new list through Repaint. CoInitList queues no news while the Sequencer is
        // playing, so the steps for the new chapter are run here by hand.
        OnChapterSelect(curChapterIndex + 1);
        yield return CoWaitForCreateStageList();
        yield return CoShowEarningStageClearStar();
        yield return CoDisappearSubStage();
        yield return CoPlayStageUnlocking();
        yield return CoShowChapterCompleteStamp();
    }

    /// <summary>Goes on too when the popup doesn't come, or is closed.</summary>
    private IEnumerator CoToNextChapterDirecting()
    {
        if (stageDifficulty != StageDifficulty.Normal || CurChapterInfo is not CampaignChapterInfo chapter)
            yield break;
        yield return UIManager.Instance.Open<UIPopup_ChapterSelect>(popup =>
        {
            popup.Initialize(stageDifficulty);
            popup.AddSequence_MoveToNextChapter(chapter);
        });
        // Waits only while the popup is there, still in its sequence and open. If any of these
        // ends, the caller goes on and turns the chapter.
        while (UIManager.Instance.Get<UIPopup_ChapterSelect>() is { IsSequencing: true }
            && UIManager.Instance.IsOpened<UIPopup_ChapterSelect>())
            yield return null;
    }

    // Ways in.

    public IEnumerator CoOpenShortcut(CampaignStageInfo? stageInfo)
    {
        // Runs after the news, as the last track, and does nothing while the tutorial for hard
        // stages is running.
        if (stageInfo == null || IsIntroducingHardStages)
            yield break;
        var chapter = openedChapterInfoList.FindIndex(info => info.UniqueId == stageInfo.ChapterUniqueId);
        if (chapter < 0)
            yield break;
        // The fields are set directly, not through OnChapterSelect, because CheckChapterSequence
        // could move the list back a chapter. Repaint also closes stage popups, so it has to come
        // before the one opened below.
        if (chapter != curChapterIndex || stageInfo.StageDifficulty != stageDifficulty)
        {
            curChapterIndex = chapter;
            stageDifficulty = stageInfo.StageDifficulty;
            Repaint();
            yield return CoShowChapterCompleteStamp();
        }
        OpenStageInfoPopup(stageInfo, Campaign.GetHistory(stageInfo.UniqueId));
    }

    private static bool IsIntroducingHardStages => TaskManager.Instance.GetTask<TutorialTask>() is { TutorialStartID: HardStagesTutorial };

    /// <summary>A story that a cleared stage has opened is offered once.</summary>
    private void DecideToShowScenarioModeMessagePopup()
    {
        if (IsIntroducingHardStages || DataManager.Get<ScenarioModeData>() is not ScenarioModeData stories)
            return;
        foreach (var row in stories.GetExcels(ScenarioModeTypes.Main)?.Where(static row => row.ClearedStageId > 0) ?? [])
        {
            var key = $"ScenarioModeCheck_{row.ModeId}";
            // Passed over are stories already cleared, stories offered before and stories that the
            // player can't watch yet.
            if (ZorvAccount.Instance.ScenarioHistory.Cleared(row.ModeId) || GameConfig.Instance.ContainsKey(key)
                || !ZorvAccount.Instance.CanWatchScenarioMode(row))
                continue;
            // Stored before the popup opens, so a story is offered once whatever the player
            // answers.
            GameConfig.Instance.Set(key, true);
            UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
                popup.InitializeOkCancelWithKey("Popup_Notice_Story_Open", () => new ScenarioChapterUIOpener(row).OpenUI(), null));
            // One story per call. Others that have opened wait for the next time.
            return;
        }
    }
}
