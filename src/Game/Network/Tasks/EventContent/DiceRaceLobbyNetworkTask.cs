/*
 * Fetches an event's dice race, stores it in the account's dice race object and passes the same
 * data on in the message.
 */
namespace Zorv.Network;

public sealed class DiceRaceLobbyResponseMessage(EventContentDiceRaceDB? diceRaceDB) : NetworkResponseMessage
{
    /// <summary>
    /// Handed on just as the answer brought it, so it may be null and listeners must test it first.
    /// </summary>
    public EventContentDiceRaceDB? DiceRaceDB { get; } = diceRaceDB;
}

public sealed class DiceRaceLobbyNetworkTask : SessionTask<EventContentDiceRaceLobbyRequest, EventContentDiceRaceLobbyResponse>
{
    public long EventContentId { get; set; }

    protected override EventContentDiceRaceLobbyRequest BuildRequest() => new() { EventContentId = EventContentId };

    protected override void Apply(EventContentDiceRaceLobbyResponse answer) => Account.EventContentDiceRaceObject.Sync(answer.DiceRaceDB);

    protected override BaseMessage Done(EventContentDiceRaceLobbyResponse answer) => new DiceRaceLobbyResponseMessage(answer.DiceRaceDB);
}
