/*
 * Asks for the conquest state of one event and passes the whole answer to the account's conquest
 * content, which keeps what the lobby shows.
 */
namespace Zorv.Network;

/// <summary>What the event's lobby tells of its map.</summary>
public sealed class ConquestCheckNetworkTask : SessionTask<ConquestCheckRequest, ConquestCheckResponse>
{
    public long EventContentId { get; set; }

    protected override ConquestCheckRequest BuildRequest() => new() { EventContentId = EventContentId };

    protected override void Apply(ConquestCheckResponse answer) =>
        Account.ConquestContentObject.SyncEventLobbyConquestControllerInfo(answer);
}
