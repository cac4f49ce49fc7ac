/*
 * Runs an event's dice race: a die is rolled at random or chosen for a price, the pawn moves, and
 * finished laps are paid on request. Roll and UseItem differ in how they get their number of steps
 * and in what they charge; both then hand over to Move, which follows the board, pays for the last
 * node and stores the record. Record fetches the race's state or starts a new one, which isn't
 * stored until Move or RewardLaps writes it back.
 */
namespace Zorv.LocalServer;

/// <summary>A board whose nodes pay for a piece that stops on them, and for each lap once.</summary>
internal static class EventDiceCalls
{
    /// <summary>Nodes that send the pawn on could lead to each other for ever.</summary>
    private const int MostMoves = 20;

    public static void Register(GameServer server)
    {
        server.On<EventContentDiceRaceLobbyRequest, EventContentDiceRaceLobbyResponse>(static (call, request) =>
            new() { DiceRaceDB = Record(call, request.EventContentId) });
        server.On<EventContentDiceRaceRollRequest, EventContentDiceRaceRollResponse>(Roll);
        server.On<EventContentDiceRaceUseItemRequest, EventContentDiceRaceUseItemResponse>(UseItem);
        server.On<EventContentDiceRaceLapRewardRequest, EventContentDiceRaceLapRewardResponse>(RewardLaps);
    }

    private static EventContentDiceRaceDB Record(ServerCall call, long eventContentId)
    {
        // Called for its check of the event; the result isn't needed.
        EventSeasons.Rewardable(call, eventContentId, EventContentType.DiceRace);
        return call.Read(Books.Event(eventContentId)).Dice ?? EventContentDiceRaceDB.CreateNewDiceRaceDB(eventContentId);
    }

    private static List<EventContentDiceRaceProbInfo> Faces(long eventContentId) =>
        EventSeasons.Rows.TryGetDiceRaceProbInfo(eventContentId, out var faces) ? faces
            : throw new GameError(WebAPIErrorCode.EventContentDiceRaceDataNotFound, $"The event {eventContentId} has no dice.");

    private static EventContentDiceRaceRollResponse Roll(ServerCall call, EventContentDiceRaceRollRequest request)
    {
        var id = request.EventContentId;
        var record = Record(call, id);
        // Faces with a price are left to UseItem, so that they can't come up in a plain roll.
        var faces = Faces(id).Where(static face => face.CostParcelInfo == null && face.IsRandomDiceRaceResultType);
        if (!EventSeasons.Rows.TryGetDiceRaceInfo(id, out var race)
            || !DataManager.Need<ShopData>().TryGetValueGoodsCost(race.CostGoodsId, out var price))
            throw new GameError(WebAPIErrorCode.EventContentDiceRaceDataNotFound, $"The event {id} has no dice race.");
        call.Ledger.Pay(price);
        // The face is drawn by its weight, and what comes back is its number of steps, not an id.
        var face = GachaService.PickOne([.. faces.Select(static face => KeyValuePair.Create(face.DiceResult, face.Prob))], call.Random);
        return new() { DiceResults = Move(call, record, face), DiceRaceDB = record };
    }

    private static EventContentDiceRaceUseItemResponse UseItem(ServerCall call, EventContentDiceRaceUseItemRequest request)
    {
        var record = Record(call, request.EventContentId);
        // A kind that isn't found and one without a price fail alike, so a random face can't be
        // picked here for nothing.
        if (Faces(request.EventContentId).Find(face => face.DiceRaceResultType == request.DiceRaceResultType) is not
            { CostParcelInfo: ParcelInfo price } die)
            throw new GameError(WebAPIErrorCode.EventContentDiceRaceInvalidDiceRaceResultType,
                $"{request.DiceRaceResultType} can't be chosen.");
        call.Ledger.Pay([price]);
        return new() { DiceResults = Move(call, record, die.DiceResult), DiceRaceDB = record };
    }

    /// <summary>The last result is the one that pays.</summary>
    private static List<EventContentDiceResult> Move(ServerCall call, EventContentDiceRaceDB record, long steps)
    {
        var id = record.EventContentId;
        // Fewer than one step is refused before the record is touched.
        if (steps < 1 || !EventSeasons.Rows.TryGetDiceRaceNodeInfo(id, out var nodes))
            throw new GameError(WebAPIErrorCode.EventContentDiceRaceDataNotFound, $"The event {id} has no board.");
        // Kept from before the move, so that the laps finished by this die can be told below: from
        // 4 to 5 counts 1.
        var laps = record.LapCount;
        var results = new List<EventContentDiceResult>();
        // Counted once for the die, however many nodes send the pawn on.
        record.DiceRollCount++;
        while (true)
        {
            record.Move(steps);
            // The node's number is used as an index, so the rows must stand in the order of the
            // board.
            var node = nodes[(int)record.Node];
            // The count is taken before this move is added. With 20 results there, the 21st move
            // ends the chain and pays for its node, even if that node would send the pawn on.
            var goesOn = node is { NodeType: EventContentDiceRaceNodeType.MoveForwardNode, BonusMove: > 0 } && results.Count < MostMoves;
            // A roll of 3 onto a node with a bonus of 2 gives two results: 3 steps without
            // rewards, then 2 steps with those of the node where the pawn stops.
            results.Add(new() { Index = results.Count, MoveAmount = (int)steps, Rewards = goesOn ? [] : node.Rewards });
            if (!goesOn)
            {
                call.Ledger.Give(node.Rewards);
                break;
            }
            steps = node.BonusMove;
        }
        call.Change(Books.Event(id)).Dice = record;
        call.Deeds.Add(MissionCompleteConditionType.Reset_DiceRaceUseDiceCount, 1, 0, id);
        call.Deeds.Add(MissionCompleteConditionType.Reset_DiceRaceFinishLapCount, record.LapCount - laps, 0, id);
        // The collection is told the total of dice used so far, while the missions above get what
        // this die added.
        EventSeasons.Unlock(call, id, EventCollectionUnlockType.DiceRaceConsumeDiceCount, 0, record.DiceRollCount);
        return results;
    }

    private static EventContentDiceRaceLapRewardResponse RewardLaps(ServerCall call, EventContentDiceRaceLapRewardRequest request)
    {
        var record = Record(call, request.EventContentId);
        // Due are the laps above the last one paid and up to those finished. With 7 finished, 3
        // paid and rewards at 1, 3, 5 and 10, that is 5 alone. An event without such rows has
        // nothing due and ends in the error below.
        var due = EventSeasons.Rows.TryGetDiceRaceLapRewardInfo(request.EventContentId, out var rewards)
            ? rewards.FindAll(reward => reward.RequiredLapCount > record.ReceiveRewardLapCount && reward.RequiredLapCount <= record.LapCount)
            : [];
        if (due.Count == 0)
            throw new GameError(WebAPIErrorCode.EventContentDiceRaceAlreadyReceiveLapRewardAll, "No lap is left to be paid.");
        foreach (var reward in due)
            call.Ledger.Give(reward.Rewards);
        // One mark is enough, since everything due up to it has just been paid. In the example it
        // becomes 5, and asking again at 7 laps finds nothing.
        record.ReceiveRewardLapCount = due.Max(static reward => reward.RequiredLapCount);
        call.Change(Books.Event(request.EventContentId)).Dice = record;
        return new() { DiceRaceDB = record };
    }
}
