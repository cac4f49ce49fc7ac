/*
 * Loads the current reward increases into Account.EventInfo. The message is only a signal without
 * data, so listeners read the increases from the account after it arrives.
 */
namespace Zorv.Network;

public sealed class EventRewardIncreaseResponseMessage : NetworkResponseMessage;

/// <summary>Where rewards are doubled just now.</summary>
public sealed class EventRewardIncreaseNetworkTask : SessionTask<EventRewardIncreaseRequest, EventRewardIncreaseResponse>
{
    protected override EventRewardIncreaseRequest BuildRequest() => new();

    protected override void Apply(EventRewardIncreaseResponse answer) =>
        Account.EventInfo.SyncEventRewardIncrease(answer.EventRewardIncreaseDBs);

    protected override BaseMessage Done(EventRewardIncreaseResponse answer) => new EventRewardIncreaseResponseMessage();
}
