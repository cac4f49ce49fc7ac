/*
 * Raises the base on a tile. The cost is booked, the map takes over the changed tile, and the
 * progress screen is told of the success. The receiver gets the whole answer in the closing
 * message.
 */
namespace Zorv.Network;

public sealed class ConquestUpgradeBaseNetworkMessage(ConquestUpgradeBaseResponse response)
    : AnswerMessage<ConquestUpgradeBaseResponse>(WebAPIErrorCode.None, response);

public sealed class ConquestUpgradeBaseNetworkTask : ConquestTileTask<ConquestUpgradeBaseRequest, ConquestUpgradeBaseResponse>
{
    protected override ConquestUpgradeBaseRequest BuildRequest() =>
        new() { EventContentId = EventContentId, Difficulty = Difficulty, TileUniqueId = TileUniqueId };

    protected override void Apply(ConquestUpgradeBaseResponse answer)
    {
        SyncParcels(answer, answer.ParcelResultDB);
        Conquest.SyncConquestDB(answer.ConquestInfoDB, answer.ConquestTileDB, answer.ConquestEventObjectDBWrapper?.Instance, null,
            answer.DisplayInfos);
        EndProgress();
    }

    /// <summary>
    /// Success is signalled in Apply, but the progress screen is closed here. For an event type
    /// without such a screen this does nothing.
    /// </summary>
    protected override void Release() => CloseProgress();

    protected override BaseMessage Done(ConquestUpgradeBaseResponse answer) => new ConquestUpgradeBaseNetworkMessage(answer);
}
