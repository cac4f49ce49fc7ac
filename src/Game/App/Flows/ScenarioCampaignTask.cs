/*
 * Fits the story's maps to the play that CampaignTask carries: it names the account state to work
 * on and builds one Scenario network call for each thing a player can do on the map.
 * ScenarioModeTask enters it through RequestEnterMainStage, and RequestSkipMainStage hands control
 * back to that task without the map being played. Entering and confirming take the stage as a
 * parameter, while the calls made on the map read StageInfo, which has to be set by then.
 */
namespace Zorv.App;

/// <summary>Plays the maps of the story: the same play over the story's calls. Before and after it the episode's flow tells.</summary>
public sealed class ScenarioCampaignTask : CampaignTask
{
    protected override IStrategyMapState Account => ZorvAccount.Instance.ScenarioHistory;

    public override EchelonType EchelonType => EchelonType.StoryStrategyStage;

    public override bool IsSkippedCampaign => ZorvAccount.Instance.ScenarioHistory.IsSkippedStoryStrategy;

    protected override bool TellsEnterStory => false;

    /// <summary>The campaign's flow is the one that screens ask until a map of the story is entered.</summary>
    public override void Initialize()
    {
    }

    /// <summary>A player that knows the episode only wants to hear it again.</summary>
    public void RequestSkipMainStage() =>
        NetworkTaskManager.Send(new ScenarioSkipMainStageNetworkTask { StageUniqueId = StageInfo!.UniqueId },
        call =>
        {
            // Without an answer the map stays open and the episode doesn't move on.
            if (!call.IsAnswered)
                return;
            StartCampaign = false;
            UIManager.Instance.Close<UICampaign>();
            // The episode goes on as after its battle, with its back stories and then the clear.
            // With no episode running, the map just closes.
            TaskManager.Instance.GetTask<ScenarioModeTask>()?.OnFinishScenarioBattle();
        });

    /// <summary>
    /// The result isn't read: whatever the battle brought, the rank is -1.
    /// </summary>
    protected override long TacticRank(ICampaignTacticResultNetworkTask result) => -1;

    protected override SessionTask EnterCall(CampaignStageInfo stage, CampaignStageHistoryDB? history, bool isPlaying) =>
        new ScenarioEnterMainStageNetworkTask { StageInfo = stage, StageHistory = history, IsPlaying = isPlaying };

    protected override SessionTask ConfirmCall(CampaignStageInfo stage, bool missionStart) =>
        new ScenarioConfirmMainStageNetworkTask { StageInfo = stage, MissionStart = missionStart };

    protected override SessionTask DeployCall(List<HexaUnit> teams, bool positionChange) => new ScenarioDeployEchelonNetworkTask
    {
        StageUniqueId = StageInfo!.UniqueId,
        DeployedEchelons = teams,
        PositionChange = positionChange,
    };

    protected override SessionTask WithdrawCall(List<long> teams) =>
        new ScenarioWithdrawEchelonNetworkTask { StageUniqueId = StageInfo!.UniqueId, WithdrawEchelonEntityId = teams };

    /// <summary>
    /// Both places have the same type, so the compiler won't notice a swap: `stop` is sent as the
    /// destination, `pointed` as the input.
    /// </summary>
    protected override SessionTask MoveCall(HexaUnit unit, HexLocation stop, HexLocation pointed) => new ScenarioMapMoveNetworkTask
    {
        StageUniqueId = StageInfo!.UniqueId,
        Unit = unit,
        DestPosition = stop,
        InputPosition = pointed,
    };

    protected override SessionTask PortalCall(long team) =>
        new ScenarioPortalNetworkTask { StageUniqueId = StageInfo!.UniqueId, EchelonEntityId = team };

    protected override SessionTask EndTurnCall() => new ScenarioEndTurnNetworkTask { StageUniqueId = StageInfo!.UniqueId };

    protected override SessionTask RetreatCall() => new ScenarioRetreatNetworkTask { StageUniqueId = StageInfo!.UniqueId };

    protected override SessionTask RestartCall() => new ScenarioRestartMainStageNetworkTask { StageUniqueId = StageInfo!.UniqueId };

    /// <summary>
    /// Despite their names, both index fields carry entity ids, not positions in a list.
    /// </summary>
    protected override SessionTask EnterTacticCall(HexaUnit team, HexaUnit enemy) => new ScenarioEnterTacticNetworkTask
    {
        StagetUniqueId = StageInfo!.UniqueId,
        EchelonIndex = team.EntityId,
        EnemyIndex = enemy.EntityId,
    };

    internal override ICampaignTacticResultNetworkTask CreateCampaignTacticResultNetworkTask() => new ScenarioTacticResultNetworkTask();

    /// <summary>
    /// Needs the stage and both sides of the battle to be set; the `!` marks only quiet the
    /// compiler.
    /// </summary>
    protected override BattleSetting CreateBattleSetting() =>
        BattleSettingFactory.CreateStoryStrategy(StageInfo!, BattlePlayer!, BattleEnemy!);
}
