/*
 * Asks for the conquest state of one main story event and passes the whole answer to the account's
 * conquest content for the lobby.
 */
namespace Zorv.Network;

public sealed class ConquestMainstoryCheckNetworkTask : SessionTask<ConquestMainStoryCheckRequest, ConquestMainStoryCheckResponse>
{
    public long EventContentId { get; set; }

    protected override ConquestMainStoryCheckRequest BuildRequest() => new() { EventContentId = EventContentId };

    protected override void Apply(ConquestMainStoryCheckResponse answer) =>
        Account.ConquestContentObject.SyncMainstoryEventLobbyConquestControllerInfo(answer);
}
