namespace Zorv.Network;

/// <summary>The cafe's record was replaced.</summary>
public sealed class CafeInfoSyncMessage(bool onCafeRankUp = false) : NetworkResponseMessage
{
    public bool OnCafeRankUp { get; } = onCafeRankUp;
}

/// <summary>The whole furnishing was replaced.</summary>
public sealed class CafeFurnitureDeployAllMessage : NetworkResponseMessage;

public sealed class CafePresetRefreshMessage : BaseMessage;

/// <summary>
/// A call that changes the cafe. The server may have settled one whose answer is lost, so the next visit fetches everything.
/// </summary>
public abstract class CafeTask<TRequest, TResponse>
    : SessionTask<TRequest, TResponse> where TRequest : RequestPacket where TResponse : ResponsePacket, new()
{
    protected override bool ErrorHandler()
    {
        Account.CafeInfo.Expire();
        return true;
    }
}
