/*
 * Takes an echelon off an event map. The request names event, stage and the echelon's entity; the
 * answer updates the map first and the withdrawn echelons after it.
 */
namespace Zorv.Network;

public sealed class EventContentWithdrawEchelonResponseMessage(object? unitVisual) : WithdrawEchelonMessage(unitVisual);

public sealed class EventContentWithdrawEchelonNetworkTask
    : WithdrawEchelonTask<EventContentWithdrawEchelonRequest, EventContentWithdrawEchelonResponse>
{
    public long EventContentId { get; set; }

    protected override IStrategyMapState? MapState => Account.EventContentInfo[EventContentId];

    protected override EventContentWithdrawEchelonRequest BuildRequest() =>
        new() { EventContentId = EventContentId, StageUniqueId = StageUniqueId, WithdrawEchelonEntityId = WithdrawEchelonEntityId };

    protected override void Apply(EventContentWithdrawEchelonResponse answer)
    {
        SyncMap(answer, answer.SaveDataDB);
        SyncEchelons(answer.WithdrawEchelonDBs);
    }

    /// <summary>
    /// UnitVisual comes from the base task, not the answer, and lets listeners know which figure on
    /// the map is meant.
    /// </summary>
    protected override BaseMessage Done(EventContentWithdrawEchelonResponse answer) =>
        new EventContentWithdrawEchelonResponseMessage(UnitVisual);
}
