/*
 * Plays through the gains of a won map popup by popup, then tells what has newly opened, and at
 * last shows the buttons for leaving. OnOpened starts it through OnClickShowResult, which fills
 * popupList from the end summary of the active campaign task and starts CoOpenPopups. That routine
 * shows the popups in the order of the list and goes on to OfferNews. A skip stops the popups and
 * goes to OfferNews as well, with ActivateBackButtons as the next step instead of the notice of
 * extra stages.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>What a won map has brought, one thing after another.</summary>
public sealed class UICampaignVictory : UIBattleEnd<UICampaignVictory.PopupType>
{
    public enum PopupType
    {
        None,
        LevelUp,
        StageMission,
        Reward,
        /// <summary>
        /// Its place here isn't its place on the screen: OnClickShowResult inserts it at index 0,
        /// before the others.
        /// </summary>
        EventResult,
        Max,
    }

    [Bind] public UIOpenedContents opened = null!;

    /// <summary>Students that the map has brought, until they were introduced.</summary>
    private List<RewardConfirmData>? arrivals;

    /// <summary>A picture has no map behind it.</summary>
    private CampaignMainStageEndSummary? sample;

    protected override bool IsOfEvent => true;

    /// <summary>Everybody that was on the map, also those that fell.</summary>
    protected override (List<long> Debuffs, IEnumerable<long> ServerIds) EventHelp =>
        CampaignTask.ActivatedTask?.MainStageSave is not CampaignMainStageSaveDB save ? ([], [])
        : (EventContentService.FindDebuffs(save), save.EchelonInfos.Values.SelectMany(static team => (team.HpInfos ?? []).Keys)
            .Concat(save.WithdrawInfos.Values.SelectMany(static fallen => fallen)).Distinct());

    /// <summary>
    /// The sample goes before the real summary. Null if there is neither; popupList then gets no
    /// entries from OnClickShowResult.
    /// </summary>
    private CampaignMainStageEndSummary? Ended => sample ?? CampaignTask.ActivatedTask?.MainStageEndSummary;

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        BeginShowing();
        HideSummaryButton();
        opened.Show([]);
        // The player needn't press the button: it is hidden, and its handler is called directly.
        Show(showResultButton, false);
        OnClickShowResult();
    }

    /// <summary>
    /// Nothing is taken from a battle's answer; the gains come from the map's end summary in
    /// OnClickShowResult.
    /// </summary>
    private protected override void TakeAnswer(BattleResultAnswer answer)
    {
    }

    protected override void OnClickShowResult()
    {
        // The order of the additions is the order of showing. A normal stage that raised the level
        // from 5 to 6 and gave gold yields LevelUp, StageMission, Reward; an event result would
        // stand before all three.
        if (Ended is CampaignMainStageEndSummary ended)
        {
            rewardParcels = ended.Rewards;
            arrivals = UIService.GenerateRewardConfirmDatas(ended.ParcelResultDB);
            if (ended.OldLevel != ended.NewLevel)
                popupList.Add(PopupType.LevelUp);
            if (StageInfo is CampaignStageInfo stage && stage.ContentType != ContentType.StoryStrategyStage)
                popupList.Add(PopupType.StageMission);
            if (HasRewards)
                popupList.Add(PopupType.Reward);
            if (HasEventResult)
                popupList.Insert(0, PopupType.EventResult);
        }
        openPopupRoutine = StartRoutine(CoOpenPopups());
    }

    private IEnumerator CoOpenPopups()
    {
        // A single popup needs no skip. The pattern also holds when there is no tutorial task, so
        // just a tutorial in progress hides the button.
        ShowSkip(popupList.Count > 1 && TaskManager.Instance.GetTask<TutorialTask>() is not { IsTutorialState: true });
        if (popupList.Count == 0)
        {
            // With nothing to show the screen closes at once, and OfferNews isn't reached.
            Close(toLobby: false);
            yield break;
        }
        // Runs over a copy, because a List's enumerator throws if the list is changed while the
        // routine waits.
        foreach (var popup in popupList.ToArray())
        {
            HidePopup(currentPopup);
            yield return ShowPopup(popup);
            yield return Look();
        }
        // The player may have chosen to leave during the last wait; news must not open over that.
        if (IsLeaving)
            yield break;
        openPopupRoutine = null;
        OfferNews(ShowCampaignExtraStageOpenedPopup);
    }

    protected override IEnumerator ShowPopup(PopupType popupType)
    {
        IsAnimationEnd = false;
        switch (popupType)
        {
            case PopupType.LevelUp:
                // Ended can be taken as present: LevelUp enters the list only after a summary was
                // found.
                yield return CoShow<UILevelUpPopup>(popupType, popup => popup.Initialize(Ended!.NewLevel, false, null));
                break;
            case PopupType.StageMission:
                yield return CoShow<UIStageMissionPopup>(popupType,
                    static popup => popup.SetStageStar(StageInfo!.ContentType, StageInfo.UniqueId));
                break;
            case PopupType.Reward:
                // Cleared before the wait, so that showing the rewards another time passes null
                // and doesn't introduce the same students again.
                var news = arrivals;
                arrivals = null;
                yield return UIService.CoShowRewardConfirm(news);
                yield return CoShow<UIRewardPopup>(popupType, popup =>
                {
                    popup.ActivateContinue(false, confirmButton);
                    popup.Initialize(rewardParcels);
                });
                break;
            case PopupType.EventResult:
                yield return CoShowEventResult(popupType);
                break;
        }
        // Set last, so during the wait it still names the popup before. ActivateBackButtons finds
        // its place in the list by it.
        currentPopup = popupType;
        IsAnimationEnd = true;
    }

    /// <summary>A first victory may have opened something: the player is asked whether to go there at once.</summary>
    private void OfferNews(Action next)
    {
        // Without a summary, or when the map had been won before, next runs at once. After a first
        // victory it is handed on to the shortcut popup instead of being called here.
        if (Ended is not CampaignMainStageEndSummary { IsFirstClear: true } ended)
        {
            next();
            return;
        }
        opened.ShowOpenedBy(ended.StageId, ended.OldLevel, ended.NewLevel);
        TellNews(ended.StageId, () =>
            ZorvAccount.Instance.OpenCondition.ShowOpenConditionShortcutPopup(ended.StageId, null, next));
    }

    private void ShowCampaignExtraStageOpenedPopup()
    {
        var campaign = DataManager.Need<CampaignData>();
        // The notice needs a known stage and chapter, the chapter cleared at this stage's
        // difficulty, and a yellow dot due for it. If one of these fails, the buttons appear
        // directly; otherwise they are left to the popup's callback.
        if (StageInfo is CampaignStageInfo stage && campaign.GetChapterInfo(stage.ChapterUniqueId) is CampaignChapterInfo chapter
            && CampaignService.IsClearedChapter(chapter, ZorvAccount.Instance.CampaignInfo.StageHistoryDBs, stage.StageDifficulty)
            && RedDotService.ShowCampaignExtraStageYellowDot(chapter))
            UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
                popup.InitializeWithKey("UI_Popup_Campaign_Normal_Extra_Stage", ActivateBackButtons));
        else
            ActivateBackButtons();
    }

    /// <summary>Without the notice of new extra stages.</summary>
    protected override void OnSkipButtonClicked()
    {
        StopPopups();
        // ShowPopup sets this at its very end, which a routine stopped halfway doesn't reach.
        IsAnimationEnd = true;
        OfferNews(ActivateBackButtons);
    }

    protected override void ActivateBackButtons()
    {
        Show(skipButton, false);
        Show(confirmButton, true);
        Show(lobbyButton, true);
        // With LevelUp, StageMission, Reward in the list and Reward on show, the index is 2. It is
        // -1 if the current popup isn't in the list.
        ShowNeighbours(popupList.IndexOf(currentPopup));
    }

    /// <summary>For its picture: without a won map it would close at once.</summary>
    public void ShowSample() => sample = new()
    {
        IsWin = true,
        OldLevel = 5,
        NewLevel = 6,
        Rewards = new() { [RewardTag.Default] = [new(CurrencyTypes.Gold, 6000), new(CurrencyTypes.GemBonus, 40)] },
    };

    /// <summary>The story goes on with what it tells after the map.</summary>
    protected override void Leave()
    {
        // Both are needed: a story stage without a running scenario task is left like any other.
        if (StageInfo?.ContentType == ContentType.StoryStrategyStage
            && TaskManager.Instance.GetTask<ScenarioModeTask>() is ScenarioModeTask story)
        {
            UIManager.Instance.Close<UILoading>();
            story.OnBattleVictory();
        }
        else
            base.Leave();
    }
}
