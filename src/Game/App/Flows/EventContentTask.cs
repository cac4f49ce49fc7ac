/*
 * Fits the campaign's stage flow to events by overriding the places where requests are built,
 * progress is looked up and battles are set up. The requests carry the event's id beside the
 * stage. Most overrides read that id from the current StageInfo, so a stage has to be set before
 * they run; the calls that enter or confirm a map take it from the stage they are given. Two steps
 * deal with buffs: CoBeforeOrders lets the player choose one and stores the choice in the save,
 * and CreateBattleSetting hands the chosen buffs to the battle.
 */
using System.Collections;

namespace Zorv.App;

/// <summary>The way through an event's stages: the campaign's, with calls and records of the event's own.</summary>
public sealed class EventContentTask : CampaignTask
{
    /// <summary>0 away from events.</summary>
    public long EventContentId => (StageInfo as EventContentStageInfo)?.EventContentId ?? 0;

    /// <summary>
    /// When the lookup finds no record for the event, the campaign's own state is used instead of
    /// null.
    /// </summary>
    protected override IStrategyMapState Account => ZorvAccount.Instance.EventContentInfo[EventContentId] ?? base.Account;

    public override EchelonType EchelonType => EchelonType.EventContent;

    /// <summary>The campaign's flow is the one that screens ask until a stage of an event is entered.</summary>
    public override void Initialize()
    {
    }

    /// <summary>
    /// Only the first id is recorded for the whole group: [501, 502] records 501. A null or empty
    /// array, or one that begins with 0, records nothing.
    /// </summary>
    protected override void Remember(long[]? stories)
    {
        if (stories is [var first and not 0, ..])
            ZorvAccount.Instance.ScenarioHistory.SyncEventGroupHistoryDB(EventContentId, first);
    }

    // Stages that are a single battle.

    public override void RequestEnterSubStage(CampaignStageInfo stageInfo, long echelonNumber)
    {
        // Must come before the request is built, because EventContentId reads StageInfo. Otherwise
        // the request would carry the id of the stage before, or 0.
        SetStageInfo(stageInfo);
        Enter(new EventContentEnterSubStageNetworkTask
        {
            EventContentId = EventContentId,
            StageInfo = stageInfo,
            EchelonNumber = echelonNumber,
        }, () => SetUpBattle(stageInfo, echelonNumber));
    }

    public void RequestEnterMainGroundStage(CampaignStageInfo stageInfo, long echelonNumber)
    {
        // The same order is needed here as in RequestEnterSubStage; only the kind of request
        // differs.
        SetStageInfo(stageInfo);
        Enter(new EventContentEnterMainGroundStageNetworkTask
        {
            EventContentId = EventContentId,
            StageInfo = stageInfo,
            EchelonNumber = echelonNumber,
        }, () => SetUpBattle(stageInfo, echelonNumber));
    }

    public override void RequestEnterTutorialStage(CampaignStageInfo stageInfo) => throw new NotSupportedException("Events have no tutorials.");

    // Maps. Entering is asked before the stage is this flow's.

    private static long EventOf(CampaignStageInfo stage) => ((EventContentStageInfo)stage).EventContentId;

    /// <summary>
    /// EventOf casts the given stage, so a stage that isn't an EventContentStageInfo throws here
    /// instead of sending a request with event id 0.
    /// </summary>
    protected override SessionTask EnterCall(CampaignStageInfo stage, CampaignStageHistoryDB? history, bool isPlaying) =>
        new EventContentEnterMainStageNetworkTask
        {
            EventContentId = EventOf(stage),
            StageInfo = stage,
            StageHistory = history,
            IsPlaying = isPlaying,
        };

    protected override SessionTask ConfirmCall(CampaignStageInfo stage, bool missionStart) =>
        new EventContentConfirmMainStageNetworkTask { EventContentId = EventOf(stage), StageInfo = stage, MissionStart = missionStart };

    /// <summary>
    /// This and the map calls below use the stage already set in the flow; with StageInfo null,
    /// reading UniqueId throws.
    /// </summary>
    protected override SessionTask DeployCall(List<HexaUnit> teams, bool positionChange) => new EventContentDeployEchelonNetworkTask
    {
        EventContentId = EventContentId,
        StageUniqueId = StageInfo!.UniqueId,
        DeployedEchelons = teams,
        PositionChange = positionChange,
    };

    protected override SessionTask WithdrawCall(List<long> teams) => new EventContentWithdrawEchelonNetworkTask
    {
        EventContentId = EventContentId,
        StageUniqueId = StageInfo!.UniqueId,
        WithdrawEchelonEntityId = teams,
    };

    /// <summary>
    /// Both positions are HexLocation, so exchanging them would still compile: DestPosition takes
    /// where the unit stops, InputPosition the tile pointed at.
    /// </summary>
    protected override SessionTask MoveCall(HexaUnit unit, HexLocation stop, HexLocation pointed) => new EventContentMapMoveNetworkTask
    {
        EventContentId = EventContentId,
        StageUniqueId = StageInfo!.UniqueId,
        Unit = unit,
        DestPosition = stop,
        InputPosition = pointed,
    };

    protected override SessionTask PortalCall(long team) => new EventContentPortalNetworkTask
    {
        EventContentId = EventContentId,
        StageUniqueId = StageInfo!.UniqueId,
        EchelonEntityId = team,
    };

    protected override SessionTask EndTurnCall() =>
        new EventContentEndTurnNetworkTask { EventContentId = EventContentId, StageUniqueId = StageInfo!.UniqueId };

    protected override SessionTask RetreatCall() =>
        new EventContentRetreatNetworkTask { EventContentId = EventContentId, StageUniqueId = StageInfo!.UniqueId };

    protected override SessionTask RestartCall() =>
        new EventContentRestartMainStageNetworkTask { EventContentId = EventContentId, StageUniqueId = StageInfo!.UniqueId };

    /// <summary>
    /// The two Index fields carry entity ids, not places in a list.
    /// </summary>
    protected override SessionTask EnterTacticCall(HexaUnit team, HexaUnit enemy) => new EventContentEnterTacticNetworkTask
    {
        EventContentId = EventContentId,
        StageUniqueId = StageInfo!.UniqueId,
        EchelonIndex = team.EntityId,
        EnemyIndex = enemy.EntityId,
    };

    internal override ICampaignTacticResultNetworkTask CreateCampaignTacticResultNetworkTask() =>
        new EventContentTacticResultNetworkTask { EventContentId = EventContentId };

    protected override BattleSetting CreateBattleSetting()
    {
        var setting = base.CreateBattleSetting();
        // Any other kind of save, or none, leaves the base setting as it is.
        if (MainStageSave is EventContentMainStageSaveDB save)
            setting.InitEvent(save.SelectedBuffDict.Values);
        return setting;
    }

    /// <summary>Every turn the fair may offer something: two helps, or a trial that pays.</summary>
    protected override IEnumerator CoBeforeOrders(CampaignMainStageSaveDB save)
    {
        // The turn goes straight on unless the save is an event's, its offer is open and the
        // offered group is found in the data. The search comes last because it needs the group id
        // from the save.
        if (save is not EventContentMainStageSaveDB { IsBuffSelectPopupOpen: true } offered
            || !DataManager.Need<EventContentData>().TryGetBuffGroupData(EventContentId, save.StageUniqueId,
                offered.CurrentAppearedBuffGroupId, out var group))
            yield break;
        // The routine stands still until the answer is given. A popup that can't open answers
        // null, so the turn isn't held up forever.
        var chosen = new Answer<EventContentMainStageSaveDB?>(done =>
            UIManager.Instance.OpenAsync<UIEventBuffSelectPopup>(popup => popup.Initialize(offered, group, done), refused: () => done(null)));
        yield return chosen;
        // The choice is written into the save already in use rather than replacing it, so
        // CreateBattleSetting finds the buffs if MainStageSave is that same object. Setting the
        // group id to 0 takes the offer away; a null answer leaves both values untouched.
        if (chosen.Value is EventContentMainStageSaveDB settled)
            (offered.SelectedBuffDict, offered.CurrentAppearedBuffGroupId) = (settled.SelectedBuffDict, 0);
    }
}
