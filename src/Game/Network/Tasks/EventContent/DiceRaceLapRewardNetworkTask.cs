/*
 * Claims the lap reward of a dice race: the request names the event, Apply books the granted
 * parcels into the account, and Done wraps the whole answer for listeners.
 */
namespace Zorv.Network;

public sealed class DiceRaceLapRewardResponseMessage(EventContentDiceRaceLapRewardResponse response) : NetworkResponseMessage
{
    public EventContentDiceRaceLapRewardResponse DiceRaceLapRewardResponse { get; } = response;
}

public sealed class DiceRaceLapRewardNetworkTask : SessionTask<EventContentDiceRaceLapRewardRequest, EventContentDiceRaceLapRewardResponse>
{
    public long EventContentId { get; set; }

    protected override EventContentDiceRaceLapRewardRequest BuildRequest() => new() { EventContentId = EventContentId };

    /// <summary>
    /// Asks for the rewards to be shown, which the roll and use-item tasks leave at the default.
    /// </summary>
    protected override void Apply(EventContentDiceRaceLapRewardResponse answer) =>
        SyncParcels(answer, answer.ParcelResultDB, showRewards: true);

    protected override BaseMessage Done(EventContentDiceRaceLapRewardResponse answer) => new DiceRaceLapRewardResponseMessage(answer);
}
