namespace Zorv.Network;

/// <summary>A call about one slot. Its screen is locked meanwhile; whatever goes wrong gives it back.</summary>
public abstract class CraftTask<TRequest, TResponse>
    : SessionTask<TRequest, TResponse> where TRequest : RequestPacket where TResponse : ResponsePacket, new()
{
    protected override void Release() => UIManager.CanInputLayer.ForceTouchOn();
}
