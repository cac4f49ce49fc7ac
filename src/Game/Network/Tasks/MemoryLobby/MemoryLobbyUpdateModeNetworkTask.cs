/*
 * Sends the chosen lobby mode and then writes that same choice into the local account record. The
 * value comes from the property, not from the answer, so it must stay unchanged while the call
 * runs.
 */
namespace Zorv.Network;

/// <summary>Whether the lobby shows a memory or the students.</summary>
public sealed class MemoryLobbyUpdateModeNetworkTask : SessionTask<MemoryLobbyUpdateLobbyModeRequest, MemoryLobbyUpdateLobbyModeResponse>
{
    public bool IsMemoryLobbyMode { get; set; }

    protected override MemoryLobbyUpdateLobbyModeRequest BuildRequest() => new() { IsMemoryLobbyMode = IsMemoryLobbyMode };

    protected override void Apply(MemoryLobbyUpdateLobbyModeResponse answer)
    {
        // Without a local account record nothing is stored.
        if (Account.AccountInfo.AccountDB is AccountDB account)
            account.LobbyMode = IsMemoryLobbyMode ? 1 : 0;
    }
}
