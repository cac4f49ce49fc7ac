/*
 * Sends the prepared request and syncs the local account, session key included, from the answer.
 */
namespace Zorv.Network;

public sealed class MemoryLobbySetMainResponseMessage(WebAPIErrorCode error) : NetworkResponseMessage(error);

/// <summary>The memory that the lobby shows.</summary>
public sealed class MemoryLobbySetMainNetworkTask : SessionTask<MemoryLobbySetMainRequest, MemoryLobbySetMainResponse>
{
    public MemoryLobbySetMainRequest Request { get; set; } = new();

    protected override MemoryLobbySetMainRequest BuildRequest() => Request;

    protected override void Apply(MemoryLobbySetMainResponse answer) =>
        Account.AccountInfo.SyncAccountInfo(answer.SessionKey, answer.AccountDB);

    /// <summary>
    /// Overrides Ended, which is given an error code and a nullable answer, so listeners get the
    /// code itself and must check it before they count on the change.
    /// </summary>
    protected override BaseMessage Ended(WebAPIErrorCode error, MemoryLobbySetMainResponse? answer) =>
        new MemoryLobbySetMainResponseMessage(error);
}
