using System.Collections;

namespace Zorv.Network;

/// <summary>Battles that are settled without being fought. Missions that they complete are told when the call is over.</summary>
public abstract class SweepTask<TRequest, TResponse>
    : SessionTask<TRequest, TResponse> where TRequest : RequestPacket where TResponse : ResponsePacket, new()
{
    /// <summary>The stage.</summary>
    public long UniqueId { get; set; }

    public long Count { get; set; }

    protected override IEnumerator ProcessSession()
    {
        HoldMissionToasts(true);
        return base.ProcessSession();
    }

    protected override void Release() => HoldMissionToasts(false);

    protected override void BeforeEnd()
    {
        base.BeforeEnd();
        HoldMissionToasts(false);
    }
}
