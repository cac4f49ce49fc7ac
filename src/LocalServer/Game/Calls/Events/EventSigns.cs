/*
 * Tells the lobby which events have something to collect. It takes each running event once from
 * EventSeasons and lets SignsOf test the sources of rewards one after another; the handler itself
 * only reads books. Events without a sign, or without collected pieces, are left out of the
 * answer.
 */
namespace Zorv.LocalServer;

/// <summary>What waits in events, for the badges of the lobby.</summary>
internal static class EventSigns
{
    /// <summary>
    /// ToList runs SignsOf once per event, so the test for emptiness and the answer use the same
    /// list. Both dictionaries rely on Running naming no event twice, as ToDictionary throws on a
    /// repeated key.
    /// </summary>
    public static void Register(GameServer server) =>
        server.On<NotificationEventContentReddotRequest, NotificationEventContentReddotResponse>(static (call, _) => new()
        {
            Reddots = EventSeasons.Running(call).Select(season => (season.EventContentId, Signs: SignsOf(call, season.EventContentId).ToList()))
                .Where(static known => known.Signs.Count > 0).ToDictionary(static known => known.EventContentId, static known => known.Signs),
            EventContentUnlockCGDBs = EventSeasons.Running(call)
                .Where(season => call.Read(Books.Event(season.EventContentId)).Collection.Count > 0)
                .ToDictionary(static season => season.EventContentId, season => call.Read(Books.Event(season.EventContentId)).Collection),
        });

    private static IEnumerable<NotificationEventReddot> SignsOf(ServerCall call, long id)
    {
        var book = call.Read(Books.Event(id));
        if (EventContentService.CanReceiveStagePointReward(id, book.Points, book.PointRewards))
            yield return NotificationEventReddot.StagePointReward;
        if (MissionCalls.AnyDue(call, id))
            yield return NotificationEventReddot.MissionComplete;
        if (MissionCalls.AnyDueInGame(call, id))
            yield return NotificationEventReddot.MiniGameMissionComplete;
        // A lap reward waits if it lies above the last lap rewarded and not above the laps run.
        // With 5 rewarded and 12 run, a reward at 10 counts, while those at 5 and 15 don't.
        if (book.Dice is EventContentDiceRaceDB dice && EventSeasons.Rows.TryGetDiceRaceLapRewardInfo(id, out var laps)
            && laps.Exists(lap => lap.RequiredLapCount > dice.ReceiveRewardLapCount && lap.RequiredLapCount <= dice.LapCount))
            yield return NotificationEventReddot.DiceRaceLapReward;
        if (WorldRaidDesk.HasReward(call, id))
            yield return NotificationEventReddot.WorldRaidReward;
        if (ConquestCalls.HasReward(call, id))
            yield return NotificationEventReddot.ConquestCalculateReward;
    }
}
