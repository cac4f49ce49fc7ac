using System.Collections;

namespace Zorv.Screens;

/// <summary>
/// What the screens after a won and after a lost battle share. They tell the server, let the player look at what the team has done, show
/// the results one after another, and lead back to where the battle was entered. Their buttons stay usable over every result.
/// </summary>
public abstract class UIBattleEnd<TPopup> : UIBase where TPopup : struct, Enum
{
    private const float DELAY = 2, LookBeforeNews = 4;

    /// <summary>Of the results, for screens that open one alone.</summary>
    private static readonly string[] OwnButtons = ["close", "confirmButton"];

    [Bind] public ZorvButton showResultButton = null!;
    [Bind] public ZorvButton summaryButton = null!;
    [Bind] public ZorvButton prevButton = null!;
    [Bind] public ZorvButton nextButton = null!;
    [Bind] public ZorvButton skipButton = null!;
    [Bind] public ZorvButton lobbyButton = null!;
    [Bind] public ZorvButton confirmButton = null!;
    [Bind] public Flow bottomButtonGrid = null!;
    [Bind] public Panel widgetParentToMove = null!;

    protected readonly List<TPopup> popupList = new(8);
    protected readonly Dictionary<TPopup, UIBase> popupDict = [];
    protected TPopup currentPopup;
    protected Routine? openPopupRoutine;
    protected Dictionary<RewardTag, List<ParcelInfo>> rewardParcels = [];
    private bool isSummaryPopupOpened, isHideSummaryButton;

    /// <summary>No result follows any more.</summary>
    protected bool IsLeaving { get; private set; }

    protected static ZorvBattleTask? BattleFlow => TaskManager.Instance.GetTask<ZorvBattleTask>();

    protected static Battle? Battle => BattleFlow?.Battle;

    protected static CampaignStageInfo? StageInfo => CampaignTask.ActivatedTask?.StageInfo;

    /// <summary>None on a way that no battle has led to.</summary>
    protected BattleSummary? Summary { get; private set; }

    protected BattleTypes BattleType => Summary?.BattleType ?? BattleTypes.None;

    protected bool HasRewards => rewardParcels.Values.Any(static parcels => parcels is { Count: > 0 });

    protected override void OnCreate()
    {
        base.OnCreate();
        summaryButton.onClick.Set(OnSummaryButtonClicked);
        prevButton.onClick.Set(() => Turn(-1));
        nextButton.onClick.Set(() => Turn(1));
        skipButton.onClick.Set(() =>
        {
            // What still appears one after another stands there at once.
            foreach (var rewards in popupDict.Values.OfType<UIRewardPopup>())
                rewards.SkipRewards();
            OnSkipButtonClicked();
        });
        showResultButton.onClick.Set(OnClickShowResult);
        lobbyButton.onClick.Set(() => Close(toLobby: true));
        confirmButton.onClick.Set(() => Close(toLobby: false));
        BattleResultAnswer.Hear(this, TakeAnswer);
        // A result that has buttons of its own may be closed by them: those of this screen must not go with it.
        this.Hear<UICloseMessage>(message =>
        {
            if (popupDict.ContainsValue(message.UIBase))
                TakeButtonsBack();
        }, evenHidden: true);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        isSummaryPopupOpened = false;
        Show(showResultButton, true);
        Show(summaryButton, !isHideSummaryButton);
        HideWays();
    }

    protected override void OnDisable()
    {
        isHideSummaryButton = false;
        base.OnDisable();
    }

    public void HideSummaryButton()
    {
        isHideSummaryButton = true;
        Show(summaryButton, false);
    }

    /// <summary>The others close up.</summary>
    protected void Show(ZorvButton button, bool isShown)
    {
        button.SceneObject.SetActive(isShown);
        bottomButtonGrid.Arrange();
    }

    private void HideWays()
    {
        foreach (var button in new[] { prevButton, nextButton, skipButton, lobbyButton, confirmButton })
            Show(button, false);
    }

    protected void BeginShowing()
    {
        Summary = Battle?.BattleSummary;
        currentPopup = default;
        IsLeaving = false;
        rewardParcels = [];
        popupList.Clear();
        androidBackButtonAction = OnClickShowResult;
        // Advice for the fight comes too late now.
        UIManager.Instance.Get<UIOperator>()?.Reset();
    }

    // The server.

    /// <summary>`ended` comes in any case, after the answer was applied or the refusal told. False when nothing has to be told.</summary>
    protected bool TellServer(Action ended)
    {
        var hand = Battle?.PlayerGroup is PlayerGroup { PlayerSkillCardManager: PlayerSkillCardManager cards } ? cards.CreateSkillCardHand()
            : null;
        return BattleResultCalls.Send(Summary!, StageInfo, hand, RefuseInvalidSave, () =>
        {
            if (this != null)
                ended();
        });
    }

    private protected abstract void TakeAnswer(BattleResultAnswer answer);

    /// <summary>The entry was given up meanwhile, or its time is over: there is nothing to show.</summary>
    private bool RefuseInvalidSave(ErrorPacket error)
    {
        if (error.ErrorCode != WebAPIErrorCode.CampaignStageInvalidSaveData)
            return false;
        CampaignTask.ActivatedTask?.ClearMainStageSave();
        UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
            popup.InitializeWithKey("UI_CAMPAIGN_END_PLAYTIME_TEXT", () => Close(toLobby: false)));
        return true;
    }

    // What the team has done.

    private void OnSummaryButtonClicked()
    {
        var playGauge = !isSummaryPopupOpened;
        isSummaryPopupOpened = true;
        if (BattleType == BattleTypes.Arena && Battle is Battle battle)
            UIManager.Instance.OpenAsync<UIPopup_ArenaSummary>(popup => popup.Initialize(battle, playGauge));
        else if (Summary?.Group01Summary is GroupSummary team)
            UIManager.Instance.OpenAsync<UIPopup_BattleSummary>(popup => popup.Initialize(team, playGauge));
    }

    // Results, one after another.

    /// <summary>Long enough to read what was shown, or until the player taps.</summary>
    protected static WaitUntil Look(float seconds = DELAY)
    {
        var end = Time.UnscaledNow + seconds;
        return new WaitUntil(() => InputWrapper.GetTouchDown() || Time.UnscaledNow >= end);
    }

    /// <summary>What the stage has opened is told over the rewards, and may lead away from them: the player sees them first.</summary>
    protected void TellNews(long stageId, Action tell)
    {
        if (OpenConditionListObject.NewsOf(stageId) == null)
        {
            tell();
            return;
        }
        Show(skipButton, false);
        var waiting = StartRoutine(CoTellNews(tell));
        openPopupRoutine = waiting is { IsDone: false } ? waiting : null;
    }

    private IEnumerator CoTellNews(Action tell)
    {
        yield return Look(LookBeforeNews);
        openPopupRoutine = null;
        if (!IsLeaving)
            tell();
    }

    protected abstract void OnClickShowResult();

    protected abstract IEnumerator ShowPopup(TPopup popupType);

    protected abstract void ActivateBackButtons();

    protected abstract void OnSkipButtonClicked();

    protected void HidePopup(TPopup popupType)
    {
        if (popupDict.TryGetValue(popupType, out var popup) && popup != null)
            popup.SceneObject.SetActive(false);
    }

    /// <summary>Loaded once a showing, then only hidden and shown again. One that doesn't come is passed over.</summary>
    protected IEnumerator CoShow<T>(TPopup popupType, Action<T>? fill, Action<T>? beforeLoading = null) where T : UIBase
    {
        if (popupDict.TryGetValue(popupType, out var known) && known != null)
        {
            if (UIManager.Instance.IsOpened(known.Name))
                known.SceneObject.SetActive(true);
            BringButtonsBefore(known);
            yield break;
        }
        // The buttons may lie on the result before, which is hidden.
        TakeButtonsBack();
        if (!UIManager.IsBuilt(typeof(T).Name))
            yield break;
        // Its buttons change places before it is seen.
        yield return UIManager.Instance.Open(fill, popup =>
        {
            popupDict[popupType] = popup;
            popup.SetAndroidBackButtonAction(PopupListAndroidBackButtonCallback);
            foreach (var own in OwnButtons)
                if (popup.Transform.FindDeep(own) is Transform button)
                    button.SceneObject.SetActive(false);
            BringButtonsBefore(popup);
        }, beforeLoading);
    }

    /// <summary>Students and handicaps may have added to an event's coins.</summary>
    protected bool HasEventResult => IsOfEvent && StageInfo is EventContentStageInfo stage
        && UIEventStageResult.IsWorthShowing(stage, rewardParcels.GetValueOrDefault(RewardTag.Default));

    /// <summary>A small event within another one is left by its own way, and so is the other when it has given an entrance.</summary>
    protected static bool HasEventToShow => StageInfo is EventContentStageInfo { EventContentId: var id }
        && (DataManager.Need<EventContentData>().SeasonInfos.FirstOrDefault(season => season.EventContentId == id) is { SubEvent: true }
        || ZorvAccount.Instance.EventInfo.ShowSubEventItemReward && EventContentService.TryGetSubEventSeasonInfo(id, out _));

    protected virtual bool IsOfEvent => BattleType == BattleTypes.EventContent;

    /// <summary>The handicaps that were taken, and the students that were sent.</summary>
    protected virtual (List<long> Debuffs, IEnumerable<long> ServerIds) EventHelp =>
        ([], UIEventStageResult.MembersOf(Summary?.Group01Summary?.TeamId ?? 0));

    /// <summary>The first time, the player reads it as long as she likes.</summary>
    protected IEnumerator CoShowEventResult(TPopup popupType)
    {
        var (stage, isRead) = ((EventContentStageInfo)StageInfo!, popupDict.ContainsKey(popupType));
        var (debuffs, students) = EventHelp;
        yield return CoShow<UIEventStageResult>(popupType, popup => popup.SetData(stage, rewardParcels.GetValueOrDefault(RewardTag.Default),
            rewardParcels.GetValueOrDefault(RewardTag.EventBonus), debuffs,
            UIEventStageResult.FindBonusCharacters(stage, students), () => isRead = true));
        while (!isRead && popupDict.TryGetValue(popupType, out var shown) && shown != null && shown.SceneObject.ActiveInHierarchy)
            yield return null;
    }

    /// <summary>Leaves as soon as no further result is on its way.</summary>
    private void PopupListAndroidBackButtonCallback()
    {
        if (IsAnimationEnd && openPopupRoutine == null)
            Close(toLobby: false);
    }

    private void BringButtonsBefore(UIBase popup)
    {
        if ((popup.PanelToAttachFromOtherUI ?? popup.GetComponent<Panel>()) is not Panel panel || !panel.SceneObject.ActiveInHierarchy)
            return;
        widgetParentToMove.Transform.SetParent(panel.Transform, keepWorld: false);
        // The popup's own lists lie a little above it.
        widgetParentToMove.Depth = panel.Depth + 9;
    }

    private void TakeButtonsBack()
    {
        if (this == null || widgetParentToMove == null)
            return;
        widgetParentToMove.Transform.SetParent(Transform, keepWorld: false);
        widgetParentToMove.Depth = GetComponent<Panel>()!.Depth + 9;
    }

    private void Turn(int step)
    {
        var at = popupList.IndexOf(currentPopup);
        if (at >= 0 && at + step >= 0 && at + step < popupList.Count)
        {
            at += step;
            HidePopup(currentPopup);
            TaskManager.Instance.StartRoutine(ShowPopup(popupList[at]));
        }
        ShowNeighbours(at);
    }

    protected void ShowNeighbours(int at)
    {
        Show(prevButton, at > 0);
        Show(nextButton, at >= 0 && at < popupList.Count - 1);
    }

    protected void ShowSkip(bool isShown)
    {
        HideWays();
        Show(skipButton, isShown);
    }

    protected void StopPopups()
    {
        StopRoutine(openPopupRoutine);
        openPopupRoutine = null;
    }

    // Away.

    public override void OnAndroidBackButton()
    {
        if (!IsAnimationEnd)
            UIManager.Instance.CanNotUseBackButtonToast();
        else if (showResultButton.SceneObject.ActiveInHierarchy && showResultButton.isColliderEnabled
            && androidBackButtonAction is Action action)
        {
            androidBackButtonAction = null;
            action();
        }
        else if (confirmButton.SceneObject.ActiveInHierarchy)
            Close(toLobby: false);
    }

    /// <summary>The way out outlives the screen.</summary>
    public void Close(bool toLobby)
    {
        if (IsLeaving)
            return;
        IsLeaving = true;
        TaskManager.Instance.StartRoutine(CoClose(toLobby));
    }

    private IEnumerator CoClose(bool toLobby)
    {
        ClosePopups();
        var (type, stageId, stage) = (BattleType, Summary?.StageId ?? 0, StageInfo);
        if (!ResourceService.HasCampaign)
            ResourceService.ignoreReleaseAssets.Clear();
        if (BattleFlow is ZorvBattleTask flow)
            yield return TaskManager.Instance.StartRoutine(flow.CoUnloadBattle(false));
        UIManager.Instance.Close<UIBattleResult>();
        UIManager.Instance.Close<UICampaign_Result>();
        UIManager.Instance.Close(GetType().Name);
        if (toLobby)
            BattleExit.ToLobby();
        else if (type == BattleTypes.None)
            Leave();
        else
            GoOn(type, stageId, () => BattleExit.ToMode(type, stageId, stage));
    }

    private protected virtual void GoOn(BattleTypes type, long stageId, Action arrive) => arrive();

    /// <summary>The server has settled a world raid before its result is shown.</summary>
    protected void TakeWorldRaidRewards()
    {
        var raid = ZorvAccount.Instance.WorldRaidObject;
        if (Battle is not SingleRaidBattle { IsPractice: true }
            && UIService.ParcelResultDBToParcelInfos(raid.WorldRaidBattleResultResponse?.ParcelResultDB) is { Count: > 0 } rewards)
            rewardParcels[RewardTag.Default] = rewards;
        raid.WorldRaidBattleResultResponse = null;
    }

    /// <summary>No battle has led here but the end of a map.</summary>
    protected virtual void Leave() => BattleExit.ToStages(StageInfo);

    private void ClosePopups()
    {
        if (this == null)
            return;
        TakeButtonsBack();
        foreach (var popup in popupDict.Values.Where(static popup => popup != null).ToArray())
            UIManager.Instance.Close(popup.Name);
        popupDict.Clear();
    }

    public override void OnClosed()
    {
        ClosePopups();
        Summary = null;
        rewardParcels = [];
        base.OnClosed();
    }
}
