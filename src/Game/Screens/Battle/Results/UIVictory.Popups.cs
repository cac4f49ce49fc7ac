/*
 * Queues the result popups of a won battle and plays them in order. A click on the result button
 * fills popupList and tells the clear stories; CoOpenPopups then walks the list through ShowPopup
 * and ends in EndPopups, which brings the buttons back. Skipping stops that walk and jumps to the
 * last entry. Both ways share currentPopup and isSkipShowVictory, so only one of them may run at a
 * time.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>What a victory has brought, one result after another.</summary>
public sealed partial class UIVictory
{
    protected override void OnClickShowResult()
    {
        // Hidden before the queue is built, so that a second click cannot start it again while
        // stories or popups are running.
        foreach (var button in new[] { showResultButton, summaryButton, prevButton, nextButton })
            Show(button, false);
        CreatePopupList();
        PlayClearStories(() =>
        {
            // Without the pauses between them they may all be there at once.
            var showing = StartRoutine(CoOpenPopups(0));
            // A routine that finished at once has already set the field to null. Storing it now
            // would leave a finished routine there, so only a running one is kept.
            openPopupRoutine = showing is { IsDone: false } ? showing : null;
        });
    }

    private void CreatePopupList()
    {
        popupList.Clear();
        var isOnMap = stageContentType is ContentType.CampaignMainStage or ContentType.EventContentMainStage
            or ContentType.StoryStrategyStage;
        // A story strategy stage is also on a map, but gets no rank.
        if (stageContentType is ContentType.CampaignMainStage or ContentType.EventContentMainStage)
            popupList.Add(PopupType.Rank);
        if (isOnMap)
        {
            // Battles on a map queue neither level, goals nor rewards. If the map is not yet won,
            // a main stage has only Rank, while a story strategy stage has an empty list, which
            // makes CoOpenPopups close the screen.
            if (HasWonMap)
                popupList.Add(PopupType.StageClear);
            return;
        }
        if (playerInfo.IsLevelUp)
            popupList.Add(PopupType.LevelUp);
        if (HasStarGoals)
            popupList.Add(PopupType.StageMission);
        if (HasRewards && Battle is not SingleRaidBattle { IsPractice: true })
            popupList.Add(PopupType.Reward);
        // Inserted rather than added: LevelUp, Reward becomes EventResult, LevelUp, Reward.
        if (HasEventResult)
            popupList.Insert(0, PopupType.EventResult);
    }

    /// <summary>
    /// Only the first display entry is examined: it must be the end of a battle with Win as its
    /// parameter. A missing task or save, or an empty list, counts as not won.
    /// </summary>
    private static bool HasWonMap =>
        CampaignTask.ActivatedTask?.MainStageSave?.DisplayInfos is [
        {
            Type: HexaDisplayType.EndBattle,
            Parameter: (long)CampaignEndBattle.Win
        }, ..];

    /// <summary>
    /// Event ground stages need a StarGoalLength above zero. On a conquest tile saved as Battle
    /// only a Challenge enemy has goals; with another tile type, or no save, Normal, MiddleBoss and
    /// Boss have them too.
    /// </summary>
    private bool HasStarGoals => stageContentType switch
    {
        ContentType.WeekDungeon or ContentType.SchoolDungeon or ContentType.CampaignExtraStage => true,
        ContentType.EventContentMainGroundStage => DataManager.Need<EventContentData>().TryGetStageExcel(Summary!.StageId, out var row)
            && row.StarGoalLength > 0,
        ContentType.Conquest => Battle?.Setting.ConquestEnemyType is ConquestEnemyType enemy
            && (ZorvAccount.Instance.ConquestContentObject.ConquestStageSaveDB?.ConquestTileType == ConquestTileType.Battle
            ? enemy == ConquestEnemyType.Challenge
            : enemy is ConquestEnemyType.Normal or ConquestEnemyType.MiddleBoss or ConquestEnemyType.Boss or ConquestEnemyType.Challenge),
        _ => false,
    };

    /// <summary>Stories that a stage tells when it is won for the first time come before its results.</summary>
    private void PlayClearStories(Action next)
    {
        // Every branch has to pass next on, because the popups are opened inside it.
        if (stageContentType is ContentType.CampaignMainStage or ContentType.EventContentMainStage)
        {
            CampaignTask.Tell(CampaignTask.ActivatedTask?.GetClearScenarioGroupIds(), next);
            return;
        }
        if (stageContentType is ContentType.CampaignSubStage or ContentType.CampaignExtraStage)
        {
            // Rewards tagged FirstClear are the sign of a first victory. Otherwise null is passed
            // as the story, still together with next.
            var isFirst = rewardParcels.ContainsKey(RewardTag.FirstClear);
            CampaignTask.Tell(isFirst ? (StageInfo as CampaignStageInfo)?.ClearScenarioID : null, next);
            return;
        }
        // Stages that are neither an event's ground stage nor conquest get event 0 and an empty
        // list here.
        var (eventId, groups) = ClearStories;
        ScenarioTask.TellOnce(eventId, groups, next);
    }

    /// <summary>Of an event's stage, or of the enemy on a tile. A rerun knows what was told in the first run.</summary>
    private (long EventContentId, long[]? Groups) ClearStories => stageContentType switch
    {
        ContentType.EventContentMainGroundStage when StageInfo is EventContentStageInfo stage => (stage.EventContentId, stage.ClearScenarioID),
        ContentType.Conquest when Summary is BattleSummary battle
            && DataManager.Need<ConquestData>().TryGetUnitExcel(battle.StageId, out var unit) =>
            (DataManager.Need<EventContentData>().TryGetOriginalEventContentId(battle.EventContentId, out var original) ? original
                : battle.EventContentId, [unit.ClearScenarioGroupId]),
        _ => (0, []),
    };

    private IEnumerator CoOpenPopups(int startIndex)
    {
        // Outside the tutorial, skipping is normally offered for two or more entries, so a lone
        // Reward has no skip button. If the victory itself was skipped, a queued Reward is what
        // decides.
        ShowSkip(TaskManager.Instance.GetTask<TutorialTask>() is not { IsTutorialState: true } && (isSkipShowVictory
            ? popupList.Contains(PopupType.Reward) : popupList.Count > 1));
        if (popupList.Count == 0)
        {
            Close(toLobby: false);
            yield break;
        }
        for (var i = startIndex; i < popupList.Count; i++)
        {
            // The previous popup goes before the next one opens; currentPopup changes only inside
            // ShowPopup.
            HidePopup(currentPopup);
            yield return ShowPopup(popupList[i]);
        }
        // A screen that is already being left must not get its buttons back through EndPopups.
        if (IsLeaving)
            yield break;
        openPopupRoutine = null;
        EndPopups();
    }

    /// <summary>A first victory may open something new: the player is asked whether to go there at once.</summary>
    private void EndPopups()
    {
        // With news to tell, ActivateBackButtons is handed on as the callback, so the buttons wait
        // for it. In the other case they return at once.
        if (rewardParcels.ContainsKey(RewardTag.FirstClear) && BattleType == BattleTypes.Adventure && StageInfo is CampaignStageInfo stage)
        {
            opened.ShowNew(OpenConditionListObject.NewsOf(stage.UniqueId));
            TellNews(stage.UniqueId, () =>
                ZorvAccount.Instance.OpenCondition.ShowOpenConditionShortcutPopup(stage.UniqueId, null, ActivateBackButtons));
            return;
        }
        opened.ShowNew(null);
        ActivateBackButtons();
    }

    protected override IEnumerator ShowPopup(PopupType popupType)
    {
        IsAnimationEnd = false;
        // While isSkipShowVictory is set, the cases guarded by it match nothing: no popup opens,
        // yet currentPopup still moves on below. StageClear and Reward have no such guard and run
        // either way.
        switch (popupType)
        {
            case PopupType.EventResult when !isSkipShowVictory:
                yield return CoShowEventResult(popupType);
                currentPopup = popupType;
                IsAnimationEnd = true;
                // Leaving here, instead of breaking, omits the Look that follows the other popups.
                yield break;
            case PopupType.Rank when !isSkipShowVictory:
                yield return CoShow<UITacticClearRankPopup>(popupType, popup => popup.Initialize(Summary, tacticRank));
                break;
            case PopupType.LevelUp when !isSkipShowVictory:
                yield return CoShow<UILevelUpPopup>(popupType, popup => popup.Initialize(playerInfo.NewLevel, false, null));
                break;
            case PopupType.StageMission when !isSkipShowVictory:
                yield return CoShow<UIStageMissionPopup>(popupType, popup => popup.SetStageStar(stageContentType, Summary!.StageId));
                break;
            case PopupType.StageClear:
                // The end of a map has no popup here: the queue stops and the screen closes,
                // leaving currentPopup as it was.
                StopPopups();
                Close(toLobby: false);
                yield break;
            case PopupType.Reward:
                yield return CoShowRewards();
                break;
        }
        currentPopup = popupType;
        IsAnimationEnd = true;
        if (!isSkipShowVictory)
            yield return Look();
    }

    /// <summary>New students introduce themselves first.</summary>
    private IEnumerator CoShowRewards()
    {
        // Introductions run only before a reward popup exists in popupDict, so paging back to the
        // rewards does not repeat them.
        if (!popupDict.ContainsKey(PopupType.Reward) && rewardConfirmDatas is { Count: > 0 } news)
        {
            // Loops over a snapshot, because the entries of rewardParcels are replaced on the way.
            foreach (var (tag, parcels) in rewardParcels.ToArray())
                rewardParcels[tag] = [.. UIService.ConvertDuplicatedCharacters(parcels, news)];
            rewardConfirmDatas = null;
            // Hidden only during the introductions; it has to be active again before the reward
            // popup opens.
            backPanel.SceneObject.SetActive(false);
            yield return UIService.CoShowRewardConfirmOnBattle(news);
            backPanel.SceneObject.SetActive(true);
        }
        yield return CoShow<UIRewardPopup>(PopupType.Reward, popup =>
        {
            popup.ActivateContinue(false, confirmButton);
            popup.Initialize(rewardParcels);
        });
        // What a first victory has opened is told when all of them have appeared.
        while (UIManager.Instance.GetOpened<UIRewardPopup>() is { IsPlaying: true } rewards && rewards.SceneObject.ActiveInHierarchy)
            yield return null;
    }

    protected override void OnSkipButtonClicked()
    {
        // The running queue is stopped first; otherwise it and the skip would both open popups and
        // both reach EndPopups.
        StopPopups();
        if (popupList.Count > 0)
            StartRoutine(CoSkipToLast());
        else
            ActivateBackButtons();
    }

    /// <summary>The rewards, where there are any, are always shown.</summary>
    private IEnumerator CoSkipToLast()
    {
        Show(skipButton, false);
        // Needs a list that is not empty, which the caller checks. With LevelUp, StageMission,
        // Reward queued and LevelUp open, LevelUp is hidden and Reward opens. If the last entry is
        // already open, only EndPopups is left to do.
        var last = popupList[^1];
        if (!EqualityComparer<PopupType>.Default.Equals(currentPopup, last))
        {
            HidePopup(currentPopup);
            // Set just around this call, so that later visits to a popup show it in full.
            isSkipShowVictory = true;
            yield return ShowPopup(last);
            isSkipShowVictory = false;
        }
        EndPopups();
    }

    protected override void ActivateBackButtons()
    {
        Show(skipButton, false);
        // StageClear closes the screen itself, so neither the confirm nor the lobby button
        // appears.
        if (popupList.Contains(PopupType.StageClear))
            return;
        Show(confirmButton, BattleType != BattleTypes.ScenarioMode);
        Show(lobbyButton, BattleType switch
        {
            BattleTypes.ScenarioMode or BattleTypes.Arena => false,
            BattleTypes.Adventure or BattleTypes.EventContent =>
                stageContentType is not (ContentType.CampaignMainStage or ContentType.EventContentMainStage) && !HasEventToShow,
            _ => true,
        });
        ShowNeighbours(popupList.IndexOf(currentPopup));
    }
}
