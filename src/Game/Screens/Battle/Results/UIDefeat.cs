/*
 * Leads the player from a lost battle through a chain of result popups. OnOpened notes the account
 * level, decides whether the loss counts as a failure, and keeps the result buttons hidden while
 * the server is told. TakeAnswer stores what came back, and a click on the result button then
 * builds popupList from it. CoOpenPopups shows that list one by one and ends by activating the
 * buttons for leaving. A battle on a map closes this screen instead, and
 * OpenPopupsAfterMissionFailed starts a second, shorter list for the lost map.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>After a lost battle: what comes back of its fee, and a hint. The banner that told of the defeat stays behind it.</summary>
public sealed class UIDefeat : UIBattleEnd<UIDefeat.PopupType>
{
    public enum PopupType
    {
        None,
        Rank,
        MissionFailed,
        LevelUp,
        Refund,
        Reward,
        TutorialFailure,
        EventResult,
        Max,
    }

    /// <summary>
    /// The account level when the screen opened, or null when there is no battle summary, in which
    /// case no level-up is listed.
    /// </summary>
    private int? levelCache;
    private List<ParcelInfo>? returnParcelList;
    private long rank;

    /// <summary>Some battles of a story are meant to be lost: only giving them up counts as a failure.</summary>
    private bool isDefeatFailure;

    /// <summary>
    /// Checks that the banner is open before getting it, so callers must expect null.
    /// </summary>
    private static UIBattleResult? Banner =>
        UIManager.Instance.IsOpened<UIBattleResult>() ? UIManager.Instance.Get<UIBattleResult>() : null;

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        BeginShowing();
        // Results of an earlier opening are cleared before the early return below, so a screen
        // opened without a summary doesn't show old parcels or an old rank.
        levelCache = null;
        returnParcelList = null;
        rank = 0;
        if (Summary is not BattleSummary summary)
            return;
        // Has to be read before the server is told, because CreatePopupList finds a level-up by
        // comparing this with the level after the answer.
        levelCache = ZorvAccount.Instance.AccountInfo.Level;
        // For a stage marked as a defeat battle only an abort is a failure. Other battle types,
        // and stages whose row isn't found, count as failures.
        isDefeatFailure = summary.BattleType switch
        {
            BattleTypes.EventContent when DataManager.Need<EventContentData>().TryGetStageExcel(summary.StageId, out var row)
                && row.IsDefeatBattle => summary.IsAbort,
            BattleTypes.ScenarioMode when DataManager.Need<ScenarioModeData>().TryGetModeExcel(summary.StageId, out var episode)
                && episode.IsDefeatBattle => summary.IsAbort,
            _ => true,
        };
        if (summary.BattleType == BattleTypes.Arena && TaskManager.Instance.GetTask<ToastTask>() is ToastTask toasts)
            toasts.CanShowMissionToast = true;
        // The buttons stay hidden until the callback runs, so the popup list isn't built from a
        // missing answer. When TellServer returns false they are shown at once.
        ShowResultButtons(false);
        // Granted or refused: the player goes on.
        if (!TellServer(() => ShowResultButtons(true)))
            ShowResultButtons(true);
        if (summary.BattleType == BattleTypes.WorldRaid)
            TakeWorldRaidRewards();
        if (summary.BattleType == BattleTypes.TimeAttack)
            TakeRaceRewards();
        UIOperator.Say(OperatorOf(summary.BattleType));
    }

    /// <summary>A race's last battle, though lost, pays for those that were won.</summary>
    private void TakeRaceRewards()
    {
        var races = ZorvAccount.Instance.TimeAttackObject;
        if (races.LastEndBattleRewards is { Count: > 0 } earned)
            rewardParcels[RewardTag.Default] = earned;
        // Comes after the rewards are taken over, so that they are not found again by a later
        // defeat.
        races.ClearEndBattleResponse();
    }

    private void ShowResultButtons(bool isShown)
    {
        Show(showResultButton, isShown);
        summaryButton.isColliderEnabled = isShown;
    }

    private static OperatorCondition OperatorOf(BattleTypes type) => type switch
    {
        BattleTypes.Adventure or BattleTypes.EventContent or BattleTypes.TutorialAdventure or BattleTypes.Conquest =>
            OperatorCondition.AdventureCombatDefeat,
        BattleTypes.WeekDungeonChaserA or BattleTypes.WeekDungeonChaserB or BattleTypes.WeekDungeonChaserC or BattleTypes.WeekDungeonBlood
            or BattleTypes.WeekDungeonFindGift => OperatorCondition.WeekDungeonCombatDefeat,
        BattleTypes.SchoolDungeonA or BattleTypes.SchoolDungeonB or BattleTypes.SchoolDungeonC =>
            OperatorCondition.SchoolDungeonCombatDefeat,
        BattleTypes.Arena => OperatorCondition.ArenaCombatDefeat,
        BattleTypes.TimeAttack => OperatorCondition.TimeAttackDungeonDefeat,
        _ => OperatorCondition.None,
    };

    /// <summary>
    /// Only stores the parcels and the rank. They are read later, when the popup list is built and
    /// its popups are shown.
    /// </summary>
    private protected override void TakeAnswer(BattleResultAnswer answer)
    {
        if (BattleType == BattleTypes.TutorialAdventure && TaskManager.Instance.GetTask<TutorialTask>() is TutorialTask tutorials)
            tutorials.TutorialStartID = 0;
        returnParcelList = answer.All;
        rank = answer.Rank;
        Banner?.UpdatePlayerInfo();
    }

    // What follows, one after another.

    protected override void OnClickShowResult()
    {
        CreatePopupList();
        Show(showResultButton, false);
        Show(summaryButton, false);
        // A battle that its story wants lost tells how it goes on.
        if (!isDefeatFailure && StageInfo is EventContentStageInfo { ContentType: ContentType.EventContentMainGroundStage } stage)
            ScenarioTask.TellOnce(stage.EventContentId, stage.ClearScenarioID, ShowPopups);
        else
            ShowPopups();
    }

    private void ShowPopups() => openPopupRoutine = StartRoutine(CoOpenPopups());

    /// <summary>
    /// The order of adding is the order of showing, except for the event result, which is put in
    /// front. An ordinary failure off the map with returned parcels and no level-up gives Refund,
    /// then Reward if there are any rewards, then TutorialFailure.
    /// </summary>
    private void CreatePopupList()
    {
        popupList.Clear();
        if (levelCache is int before && before != ZorvAccount.Instance.AccountInfo.Level)
            popupList.Add(PopupType.LevelUp);
        // Both tests must hold, the battle type and the stage's content type. A true result
        // therefore also proves that StageInfo is not null, which the next condition relies on.
        var isOnMap = BattleType is BattleTypes.Adventure or BattleTypes.EventContent
            && StageInfo?.ContentType is ContentType.CampaignMainStage or ContentType.EventContentMainStage
            or ContentType.StoryStrategyStage;
        if (isOnMap && StageInfo!.ContentType != ContentType.StoryStrategyStage)
            popupList.Add(PopupType.Rank);
        // No refund is listed for a map, because MissionFailed closes the screen and
        // OpenPopupsAfterMissionFailed lists the refund later. Off the map, returned parcels are a
        // refund after a failure, but join the rewards when the story wanted the defeat.
        if (isOnMap)
            popupList.Add(PopupType.MissionFailed);
        else if (returnParcelList is { Count: > 0 } && isDefeatFailure)
            popupList.Add(PopupType.Refund);
        else if (returnParcelList is { Count: > 0 } given)
            rewardParcels[RewardTag.Default] = given;
        if (HasRewards && Battle is not SingleRaidBattle { IsPractice: true })
            popupList.Add(PopupType.Reward);
        if (!isOnMap && isDefeatFailure)
            popupList.Add(PopupType.TutorialFailure);
        if (!isDefeatFailure && HasEventResult)
            popupList.Insert(0, PopupType.EventResult);
    }

    private IEnumerator CoOpenPopups()
    {
        // Lets the banner finish before the first popup covers it. Without a banner this yields
        // null.
        yield return Banner?.BattleResultAnimation.Wait();
        if (popupList.Count == 0)
        {
            Close(toLobby: false);
            yield break;
        }
        // With a single popup there is nothing to skip to.
        ShowSkip(popupList.Count > 1);
        // Walks over a copy, so a change to popupList while the routine is waiting can't break the
        // loop.
        foreach (var popup in popupList.ToArray())
        {
            HidePopup(currentPopup);
            yield return ShowPopup(popup);
            yield return Look();
        }
        // When the player is already leaving, the buttons must not be brought back.
        if (IsLeaving)
            yield break;
        openPopupRoutine = null;
        ActivateBackButtons();
    }

    /// <summary>
    /// IsAnimationEnd is false while a popup is coming in and true once it stands. currentPopup
    /// changes only after that, so CoOpenPopups can still hide the one before.
    /// </summary>
    protected override IEnumerator ShowPopup(PopupType popupType)
    {
        IsAnimationEnd = false;
        switch (popupType)
        {
            case PopupType.EventResult:
                yield return CoShowEventResult(popupType);
                break;
            case PopupType.Rank:
                yield return CoShow<UITacticClearRankPopup>(popupType, popup => popup.Initialize(Summary, rank));
                break;
            case PopupType.LevelUp:
                yield return CoShow<UILevelUpPopup>(popupType,
                    static popup => popup.Initialize(ZorvAccount.Instance.AccountInfo.Level, false, null));
                break;
            case PopupType.Refund:
                // Without a battle summary the refund is that of the campaign task, for a map that
                // was given up. Otherwise it is what the server's answer returned.
                yield return CoShow<UIReturnParcels>(popupType,
                    popup => popup.SetData(Summary == null ? CampaignTask.ActivatedTask?.RetreatRewardParcels : returnParcelList));
                break;
            case PopupType.Reward:
                yield return CoShow<UIRewardPopup>(popupType, popup =>
                {
                    popup.ActivateContinue(false, confirmButton);
                    popup.Initialize(rewardParcels);
                });
                break;
            case PopupType.TutorialFailure:
                var (contents, type) = HintFor(Summary);
                yield return CoShow<UITutorialFailure>(popupType, null, hint => hint.SetData(contents, type));
                break;
            // Shows no popup: it stops the chain and closes the screen, leaving currentPopup as it
            // was.
            case PopupType.MissionFailed:
                StopPopups();
                Close(toLobby: false);
                yield break;
        }
        currentPopup = popupType;
        IsAnimationEnd = true;
    }

    /// <summary>
    /// Picks the group of hints and the key within it, which is a stage id, a dungeon kind or a
    /// boss group depending on the battle. A row that isn't found gives the key "None".
    /// </summary>
    private static (TutorialFailureContentType Contents, string Type) HintFor(BattleSummary? summary)
    {
        const string None = "None";
        switch (summary?.BattleType)
        {
            case BattleTypes.Adventure or BattleTypes.EventContent:
                return (TutorialFailureContentType.Campaign, $"{summary.StageId}");
            case BattleTypes.WeekDungeonChaserA or BattleTypes.WeekDungeonChaserB or BattleTypes.WeekDungeonChaserC
                or BattleTypes.WeekDungeonBlood or BattleTypes.WeekDungeonFindGift:
                var kind = DataManager.Need<WeekDungeonData>().TryGetDungeonExcel(summary.StageId, out var row) ? $"{row.WeekDungeonType}"
                    : None;
                // Kinds that begin with "Chaser" share one key, so their hints are the same.
                return (TutorialFailureContentType.WeekDungeon, kind.StartsWith("Chaser", StringComparison.Ordinal) ? "Chaser" : kind);
            case BattleTypes.SingleRaid or BattleTypes.MultiRaid or BattleTypes.EliminateRaid:
                var raid = DataManager.Need<RaidData>().GetStage(summary.BattleType, summary.StageId);
                return (TutorialFailureContentType.Raid, raid?.RaidBossGroup ?? None);
            case BattleTypes.TimeAttack:
                return (TutorialFailureContentType.TimeAttackDungeon, DataManager.Need<TimeAttackDungeonData>()
                    .GetTimeAttackDungeonGeasInfo(summary.StageId) is TimeAttackDungeonGeasInfo geas ? $"{geas.DungeonType}" : None);
            case BattleTypes.WorldRaid:
                return (TutorialFailureContentType.WorldRaid, DataManager.Need<WorldRaidData>()
                    .TryGetStage(summary.StageId, out var stage) ? $"{stage.WorldRaidBossGroupId}" : None);
            case BattleTypes.Conquest:
                return (TutorialFailureContentType.Conquest, $"{summary.EventContentId}");
            default:
                // With no summary a campaign map was lost, and the hint is looked up by the stage
                // of that map.
                return summary == null && StageInfo is CampaignStageInfo played
                    ? (TutorialFailureContentType.Campaign, $"{played.UniqueId}") : (TutorialFailureContentType.None, None);
        }
    }

    /// <summary>A map was lost, not a battle: its own result screen asks for the rest.</summary>
    public void OpenPopupsAfterMissionFailed(bool noRefund)
    {
        // The new list holds no MissionFailed, so this round runs to its end instead of closing
        // the screen again. noRefund counts only when there is no summary; otherwise the returned
        // parcels decide.
        popupList.Clear();
        if (Summary == null ? !noRefund : returnParcelList is { Count: > 0 })
            popupList.Add(PopupType.Refund);
        popupList.Add(PopupType.TutorialFailure);
        Show(showResultButton, false);
        openPopupRoutine = StartRoutine(CoOpenPopups());
    }

    protected override void OnSkipButtonClicked()
    {
        StopPopups();
        // The stopped routine may have been in the middle of a popup with this still false, so it
        // is set by hand.
        IsAnimationEnd = true;
        if (popupList.Contains(PopupType.MissionFailed))
            Close(toLobby: false);
        else
            ActivateBackButtons();
    }

    protected override void ActivateBackButtons()
    {
        Show(skipButton, false);
        Show(confirmButton, true);
        // The event test applies to all four battle types, since the pattern before it is
        // evaluated as a whole.
        Show(lobbyButton, BattleType is BattleTypes.None or BattleTypes.Adventure or BattleTypes.EventContent
            or BattleTypes.TutorialAdventure && !HasEventToShow);
        // If no popup of the list has been shown, the index can be -1.
        ShowNeighbours(popupList.IndexOf(currentPopup));
    }
}
