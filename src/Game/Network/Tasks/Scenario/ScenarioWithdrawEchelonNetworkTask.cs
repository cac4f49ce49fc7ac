/*
 * Withdraws one echelon from a story map, then brings the map and the echelons up to date from two
 * separate parts of the answer.
 */
namespace Zorv.Network;

public sealed class ScenarioWithdrawEchelonResponseMessage(object? unitVisual) : WithdrawEchelonMessage(unitVisual);

public sealed class ScenarioWithdrawEchelonNetworkTask
    : WithdrawEchelonTask<ScenarioWithdrawEchelonRequest, ScenarioWithdrawEchelonResponse>
{
    protected override IStrategyMapState MapState => Account.ScenarioHistory;

    protected override ScenarioWithdrawEchelonRequest BuildRequest() =>
        new() { StageUniqueId = StageUniqueId, WithdrawEchelonEntityId = WithdrawEchelonEntityId };

    protected override void Apply(ScenarioWithdrawEchelonResponse answer)
    {
        SyncMap(answer, answer.SaveDataDB);
        SyncEchelons(answer.WithdrawEchelonDBs);
    }

    /// <summary>
    /// UnitVisual comes from the task and not from the answer; it is only passed through to the
    /// listeners.
    /// </summary>
    protected override BaseMessage Done(ScenarioWithdrawEchelonResponse answer) => new ScenarioWithdrawEchelonResponseMessage(UnitVisual);
}
