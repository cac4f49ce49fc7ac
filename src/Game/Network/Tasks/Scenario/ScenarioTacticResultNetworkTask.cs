/*
 * Reports the outcome of a story map battle, syncs the map from the save data and strategy object
 * in the answer, and tells listeners who won.
 */
namespace Zorv.Network;

public sealed class ScenarioTacticResultResponseMessage(WebAPIErrorCode error, bool isPlayerWin) : NetworkResponseMessage(error)
{
    public bool IsPlayerWin { get; } = isPlayerWin;
}

public sealed class ScenarioTacticResultNetworkTask : TacticResultTask<ScenarioTacticResultRequest, ScenarioTacticResultResponse>
{
    protected override IStrategyMapState MapState => Account.ScenarioHistory;

    protected override ScenarioTacticResultRequest BuildRequest() => new() { Summary = Summary, Hand = Hand, SkipSummary = SkipSummary };

    protected override void Apply(ScenarioTacticResultResponse answer) => SyncMap(answer, answer.SaveDataDB, answer.StrategyObject);

    /// <summary>
    /// Without an answer the comparison with true yields false, so a listener must read the error
    /// to tell a refusal from a defeat.
    /// </summary>
    protected override BaseMessage Ended(WebAPIErrorCode error, ScenarioTacticResultResponse? answer) =>
        new ScenarioTacticResultResponseMessage(error, answer?.IsPlayerWin == true);
}
