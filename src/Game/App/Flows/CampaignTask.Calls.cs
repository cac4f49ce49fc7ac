/*
 * Makes the network calls and the battle setting that the map's flow needs, as virtual methods so
 * that a mode can replace them one by one. The methods build a task and return it; sending it and
 * reading the answer is up to the caller. Most take the stage from StageInfo, which must be set by
 * then, while entering and confirming get it as an argument.
 */
namespace Zorv.App;

/// <summary>The calls of a map. Each mode that has maps has its own.</summary>
public partial class CampaignTask
{
    protected virtual SessionTask EnterCall(CampaignStageInfo stage, CampaignStageHistoryDB? history, bool isPlaying) =>
        new CampaignEnterMainStageNetworkTask { StageInfo = stage, StageHistory = history, IsPlaying = isPlaying };

    /// <summary>The first map's tutorial has a call of its own.</summary>
    protected virtual SessionTask ConfirmCall(CampaignStageInfo stage, bool missionStart) =>
        TaskManager.Instance.GetTask<TutorialTask>()?.IsTutorialAdventureBattleStateCheck() == true
            ? new CampaignConfirmTutorialNetworkTask { StageInfo = stage }
            : new CampaignConfirmMainStageNetworkTask { StageInfo = stage, MissionStart = missionStart };

    /// <summary>
    /// The same call serves for placing teams and for changing their positions, told apart by
    /// positionChange.
    /// </summary>
    protected virtual SessionTask DeployCall(List<HexaUnit> teams, bool positionChange) => new CampaignDeployEchelonNetworkTask
    {
        StageUniqueId = StageInfo!.UniqueId,
        DeployedEchelons = teams,
        PositionChange = positionChange,
    };

    protected virtual SessionTask WithdrawCall(List<long> teams) =>
        new CampaignWithdrawEchelonNetworkTask { StageUniqueId = StageInfo!.UniqueId, WithdrawEchelonEntityId = teams };

    /// <summary>
    /// The place where the unit stops and the one the player pointed at are sent separately, since
    /// they can differ.
    /// </summary>
    protected virtual SessionTask MoveCall(HexaUnit unit, HexLocation stop, HexLocation pointed) => new CampaignMapMoveNetworkTask
    {
        StageUniqueId = StageInfo!.UniqueId,
        Unit = unit,
        DestPosition = stop,
        InputPosition = pointed,
    };

    protected virtual SessionTask PortalCall(long team) =>
        new CampaignPortalNetworkTask { StageUniqueId = StageInfo!.UniqueId, EchelonEntityId = team };

    protected virtual SessionTask EndTurnCall() => new CampaignEndTurnNetworkTask { StageUniqueId = StageInfo!.UniqueId };

    protected virtual SessionTask RetreatCall() => new CampaignRetreatNetworkTask { StageUniqueId = StageInfo!.UniqueId };

    protected virtual SessionTask RestartCall() => new CampaignRestartMainStageNetworkTask { StageUniqueId = StageInfo!.UniqueId };

    protected virtual SessionTask EnterTacticCall(HexaUnit team, HexaUnit enemy) => new CampaignEnterTacticNetworkTask
    {
        StagetUniqueId = StageInfo!.UniqueId,
        EchelonIndex = team.EntityId,
        EnemyIndex = enemy.EntityId,
    };

    /// <summary>
    /// The caller fills in Summary or SkipSummary before it turns the result into a call and sends
    /// it.
    /// </summary>
    internal virtual ICampaignTacticResultNetworkTask CreateCampaignTacticResultNetworkTask() => new CampaignTacticResultNetworkTask();

    /// <summary>
    /// BattlePlayer and BattleEnemy must be set. Both the real fight and the one that is counted
    /// out get their setting from here, so an override changes both.
    /// </summary>
    protected virtual BattleSetting CreateBattleSetting() => BattleSettingFactory.CreateAdventure(StageInfo!, BattlePlayer!, BattleEnemy!);
}
