/*
 * Loads the full map of a main story conquest into the same account state as event maps.
 */
namespace Zorv.Network;

public sealed class ConquestMainStoryGetInfoNetworkTask
    : ConquestInfoTask<ConquestMainStoryGetInfoRequest, ConquestMainStoryGetInfoResponse>
{
    /// <summary>Bases of the story can't be raised: they are whole from the start.</summary>
    public const int TileLevel = 3;

    protected override ConquestMainStoryGetInfoRequest BuildRequest() => new() { EventContentId = EventContentId };

    protected override void Apply(ConquestMainStoryGetInfoResponse answer)
    {
        // This runs before the sync, so the level sent by the server is replaced by 3 before the
        // account sees the tile.
        answer.ConquestedTileDBs?.ForEach(static tile => tile.Level = TileLevel);
        Account.ConquestContentObject.SyncConquestDBs(answer.ConquestInfoDB, answer.ConquestedTileDBs, null, null,
            answer.DifficultyToStepDict, answer.IsFirstEnter, null);
    }
}
