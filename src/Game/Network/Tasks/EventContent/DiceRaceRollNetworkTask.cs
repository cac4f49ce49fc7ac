/*
 * Rolls the dice for an event's race. The request carries only the event id, so the result comes
 * from the server; Apply books what the roll brought, and Done hands on the whole answer.
 */
namespace Zorv.Network;

public sealed class DiceRaceRollResponseMessage(EventContentDiceRaceRollResponse response) : NetworkResponseMessage
{
    public EventContentDiceRaceRollResponse DiceRaceRollResponse { get; } = response;
}

/// <summary>The board moves the piece, and keeps where it stands, when it plays the roll.</summary>
public sealed class DiceRaceRollNetworkTask : SessionTask<EventContentDiceRaceRollRequest, EventContentDiceRaceRollResponse>
{
    public long EventContentId { get; set; }

    protected override EventContentDiceRaceRollRequest BuildRequest() => new() { EventContentId = EventContentId };

    protected override void Apply(EventContentDiceRaceRollResponse answer)
    {
        // Unlike the lobby task, this method does not itself sync
        // Account.EventContentDiceRaceObject.
        SyncParcels(answer, answer.ParcelResultDB);
        Account.EventContentCollection.Sync(answer.EventContentCollectionDBs, true, false);
    }

    protected override BaseMessage Done(EventContentDiceRaceRollResponse answer) => new DiceRaceRollResponseMessage(answer);
}
