/*
 * Plays a dice race roll with a result picked beforehand. It differs from the plain roll in that
 * the request also names the result; the answer is then booked the same way, parcels first and
 * collection pieces next, and Done hands it on whole.
 */
namespace Zorv.Network;

public sealed class DiceRaceUseItemResponseMessage(EventContentDiceRaceUseItemResponse response) : NetworkResponseMessage
{
    public EventContentDiceRaceUseItemResponse DiceRaceUseItemResponse { get; } = response;
}

/// <summary>A roll whose result the player has chosen.</summary>
public sealed class DiceRaceUseItemNetworkTask : SessionTask<EventContentDiceRaceUseItemRequest, EventContentDiceRaceUseItemResponse>
{
    public long EventContentId { get; set; }

    /// <summary>
    /// Set before the task is sent, or the request goes out with the enum's zero value.
    /// </summary>
    public EventContentDiceRaceResultType DiceRaceResultType { get; set; }

    protected override EventContentDiceRaceUseItemRequest BuildRequest() =>
        new() { EventContentId = EventContentId, DiceRaceResultType = DiceRaceResultType };

    protected override void Apply(EventContentDiceRaceUseItemResponse answer)
    {
        SyncParcels(answer, answer.ParcelResultDB);
        Account.EventContentCollection.Sync(answer.EventContentCollectionDBs, true, false);
    }

    protected override BaseMessage Done(EventContentDiceRaceUseItemResponse answer) => new DiceRaceUseItemResponseMessage(answer);
}
