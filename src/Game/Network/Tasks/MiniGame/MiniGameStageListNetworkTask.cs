/*
 * Reads the rhythm game's history for one event and passes it to the account's rhythm object,
 * where it can be looked up afterwards.
 */
namespace Zorv.Network;

/// <summary>What the player has reached in the rhythm game.</summary>
public sealed class MiniGameStageListNetworkTask : SessionTask<MiniGameStageListRequest, MiniGameStageListResponse>
{
    public long EventContentId { get; set; }

    protected override MiniGameStageListRequest BuildRequest() => new() { EventContentId = EventContentId };

    protected override void Apply(MiniGameStageListResponse answer) => Account.MinigameRhythmObject.SyncHistory(answer.MiniGameHistoryDBs);
}
