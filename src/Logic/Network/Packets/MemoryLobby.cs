/*
 * Defines the message pairs for listing memory lobbies, choosing the main one, switching lobby
 * mode and interacting, with each pair sharing one Protocol value.
 */
namespace Zorv.Network;

public class MemoryLobbyListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.MemoryLobby_List;
}

public class MemoryLobbyListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.MemoryLobby_List;
    public List<MemoryLobbyDB>? MemoryLobbyDBs { get; set; }
}

public class MemoryLobbySetMainRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.MemoryLobby_SetMain;
    public long MemoryLobbyId { get; set; }
}

public class MemoryLobbySetMainResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.MemoryLobby_SetMain;
    /// <summary>
    /// The main lobby choice comes back as an account object, not as a MemoryLobbyDB, so the lobby
    /// list is not refreshed by this reply.
    /// </summary>
    public AccountDB? AccountDB { get; set; }
}

public class MemoryLobbyUpdateLobbyModeRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.MemoryLobby_UpdateLobbyMode;
    /// <summary>
    /// Sends the wanted mode itself, not a toggle; an unset property therefore asks for false. The
    /// response adds no property to confirm the mode.
    /// </summary>
    public bool IsMemoryLobbyMode { get; set; }
}

public class MemoryLobbyUpdateLobbyModeResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.MemoryLobby_UpdateLobbyMode;
}

public class MemoryLobbyInteractRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.MemoryLobby_Interact;
}

public class MemoryLobbyInteractResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.MemoryLobby_Interact;
}
