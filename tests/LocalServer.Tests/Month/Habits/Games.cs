/*
 * Plays the open board-game event by sending one request per deed and keeping a local board in
 * step with the answers. UseTickets fetches the board and loops, and GoOn picks each deed from the
 * board's state. The field board is shared by these methods, so it has to be fetched before GoOn
 * runs and updated from each answer. Requests after the first go through Send, which also books
 * rewards into the account.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>The dice journey: the shortest way to a box, and on to the next map. Once a visit, with points that are left.</summary>
internal sealed class Games : Habit
{
    private const int PointsOfAMap = 30, MostDeeds = 60, SecondsADeed = 4;

    private TBGBoardSaveDB board = new();

    public override OpenConditionContent Content => OpenConditionContent.EventStage_1;

    /// <summary>
    /// Gives 0 when no season of this kind is open, and UseTickets then leaves at once.
    /// </summary>
    private static long Event => DataManager.Need<EventContentData>().SeasonInfos.FirstOrDefault(static season =>
        season.EventContentType == EventContentType.MiniGameTBG && TimeService.Between(ServerClock.Now, season.OpenTime, season.CloseTime))
        ?.EventContentId ?? 0;

    private static long Points => Account.GetCurrentCurrency(CurrencyTypes.ActionPoint);

    public override void UseTickets()
    {
        if (Event == 0 || Points < PointsOfAMap || !Player.HasTime)
            return;
        board = Player.Ask<MiniGameTableBoardSyncRequest, MiniGameTableBoardSyncResponse>(new() { EventContentId = Event })!.SaveDB!;
        var (round, theme) = (board.Round, board.ThemaIndex);
        // Round and theme as noted at the start stand for the current map, so a change in either
        // ends the visit. The 30 points are asked for only at the start; the loop itself goes on
        // while 10 are left.
        for (var deeds = 0; deeds < MostDeeds && (round, theme) == (board.Round, board.ThemaIndex) && Points >= 10; deeds++)
        {
            Player.Pass(SecondsADeed);
            GoOn();
        }
    }

    private void GoOn()
    {
        // An open encounter is answered before anything else, even when the player is dead.
        if (board.HasActiveEncounter)
            Choose();
        else if (board.Player.IsDead)
            board.SyncMove(Send<MiniGameTableBoardResurrectRequest, MiniGameTableBoardResurrectResponse>(
                new() { EventContentId = Event }).PlayerDB!, board.Encounter);
        else
            Move();
    }

    private void Choose()
    {
        var encounter = board.Encounter!;
        // After the reward is received, the box is left by clearing the theme, not by another
        // input.
        if (encounter is TBGTreasureBoxEncounterDB { Stage: TBGTreasureBoxEncounterDB.TBGTreasureEncounterStage.PostReceiveReward })
            board = Send<MiniGameTableBoardClearThemaRequest, MiniGameTableBoardClearThemaResponse>(new() { EventContentId = Event }).SaveDB!;
        else
            board = Send<MiniGameTableBoardEncounterInputRequest, MiniGameTableBoardEncounterInputResponse>(new()
            {
                EventContentId = Event,
                ObjectServerId = encounter.InvokerServerId,
                EncounterStage = encounter.EncounterStageCode,
            }).SaveDB!;
    }

    /// <summary>To a box that can be reached, else to the nearest thing that waits.</summary>
    private void Move()
    {
        var places = board.CurrentMap!.GetReachablesFrom(board.Player.Location)
            .Where(static place => place.ActiveObjectDB != null && place.ActiveObjectDB.InteractionType != TBGObjectInteractionType.Portal);
        // False sorts before true, so a box wins over nearer things and distance only decides
        // among equals. First throws if nothing waits within reach.
        var goal = places.OrderBy(static place => place.ActiveObjectDB!.ObjectInfo!.ObjectType != TBGObjectType.TreasureBox)
            .ThenBy(place => HexLocation.Distance(place.Location, board.Player.Location)).First().Location;
        board.TryGetPathAndCostForPlayerMove(goal, out var path, out _);
        var answer = Send<MiniGameTableBoardMoveRequest, MiniGameTableBoardMoveResponse>(
            new() { EventContentId = Event, Steps = path[1..] });
        board.SyncMove(answer.PlayerDB!, answer.EncounterDB);
    }

    private TAnswer Send<TRequest, TAnswer>(TRequest request) where TRequest : RequestPacket where TAnswer : ResponsePacket
    {
        var answer = Player.Ask<TRequest, TAnswer>(request)!;
        // TAnswer is only known as a ResponsePacket, so the property is looked up by name. Answers
        // without it, or with null in it, are returned with nothing booked.
        if (answer.GetType().GetProperty("ParcelResultDB")?.GetValue(answer) is ParcelResultDB result)
            Account.SyncParcelResultDB(answer.SessionKey, answer.Protocol, result, false, null, true);
        return answer;
    }
}
