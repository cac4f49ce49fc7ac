namespace Zorv.Network;

/// <summary>The whole map. Without it there is nothing to draw, so that a refusal counts as a failure.</summary>
public abstract class ConquestInfoTask<TRequest, TResponse>
    : SessionTask<TRequest, TResponse> where TRequest : RequestPacket where TResponse : ResponsePacket, new()
{
    public long EventContentId { get; set; }

    /// <summary>The stage of a battle that was left. Not sent.</summary>
    public long UniqueId { get; set; }

    protected override bool FailsWithoutAnswer => !IsAnswered;
}
