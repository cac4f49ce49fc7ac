/*
 * Answers the requests about a conquest's map apart from its fights: visiting, checking, buying
 * tiles, opening boxes and collecting what the land earns. Each handler opens a ConquestLand, lets
 * it change the player's book, and builds the answer from its Info, Changed and Displays. Visit
 * and LookAt bring the land up to the present; what LookAt turns up is kept in Book.ToShow until
 * the next Visit shows it. The reward follows one path, from IsFull to Earned, which both the
 * badge and the payout use. Register also hooks up the handlers of ConquestBases and
 * ConquestBattles.
 */
namespace Zorv.LocalServer;

/// <summary>A conquest's map: land that is bought, boxes on it, what it earns, and the bases on which students work.</summary>
internal static class ConquestCalls
{
    public static void Register(GameServer server)
    {
        server.On<ConquestGetInfoRequest, ConquestGetInfoResponse>(Visit);
        // Goes through the same Visit, so steps, finished conquests and the first-entry flag are
        // handled as for an event.
        server.On<ConquestMainStoryGetInfoRequest, ConquestMainStoryGetInfoResponse>(static (call, request) =>
        {
            var answer = Visit(call, new ConquestGetInfoRequest { EventContentId = request.EventContentId });
            return new()
            {
                ConquestInfoDB = answer.ConquestInfoDB,
                ConquestedTileDBs = answer.ConquestedTileDBs,
                DifficultyToStepDict = answer.DifficultyToStepDict,
                IsFirstEnter = answer.IsFirstEnter,
            };
        });
        server.On<ConquestCheckRequest, ConquestCheckResponse>(Check);
        // Opens the land without LookAt, so the summaries show the steps as they were last stored
        // and no time is made up for.
        server.On<ConquestMainStoryCheckRequest, ConquestMainStoryCheckResponse>(static (call, request) => new()
        {
            ConquestMainStorySummary = new()
            {
                EventContentId = request.EventContentId,
                Difficulty = StageDifficulty.Normal,
                ConquestStepSummaryDict = ConquestLand.OpenLate(call, request.EventContentId).Summaries().ToDictionary(
                    static step => step.Key, static step => new ConquestMainStoryStepSummary
                    {
                        ConqueredTileCount = step.Value.ConqueredTileCount,
                        AllTileCount = step.Value.AllTileCount,
                        IsStepOpen = step.Value.IsStepOpen,
                    }),
            },
        });
        server.On<ConquestConquerRequest, ConquestConquerResponse>(static (call, request) =>
        {
            var (land, tile) = Buy(call, request.EventContentId, request.Difficulty, request.TileUniqueId);
            return new()
            {
                ConquestTileDB = tile,
                ConquestInfoDB = land.Info,
                ConquestEventObjectDBWrapper = land.Changed,
                DisplayInfos = land.Displays,
            };
        });
        server.On<ConquestMainStoryConquerRequest, ConquestMainStoryConquerResponse>(static (call, request) =>
        {
            var (land, tile) = Buy(call, request.EventContentId, request.Difficulty, request.TileUniqueId);
            return new() { ConquestTileDB = tile, ConquestInfoDB = land.Info, DisplayInfos = land.Displays };
        });
        server.On<ConquestTakeEventObjectRequest, ConquestTakeEventObjectResponse>(TakeBox);
        server.On<ConquestReceiveRewardsRequest, ConquestReceiveRewardsResponse>(Settle);
        // Only reads the books, so asking about a conquest never visited creates none and gives an
        // empty list. Distinct is needed because ToDictionary throws on a repeated id.
        server.On<OpenConditionEventListRequest, OpenConditionEventListResponse>(static (call, request) => new()
        {
            ConquestTiles = (request.ConquestEventIds ?? []).Distinct().ToDictionary(static id => id,
                id => call.Read(Books.Conquests).GetValueOrDefault(id)?.Tiles ?? []),
            WorldRaidLocalBossDBs = (request.WorldRaidSeasonAndGroupIds ?? []).ToDictionary(static raid => raid.Key,
                raid => WorldRaidDesk.Played(call, raid.Key).FindAll(boss => boss.GroupId == raid.Value)),
        });
        ConquestBases.Register(server);
        ConquestBattles.Register(server);
    }

    /// <summary>
    /// Opens the map for the player: clears away conquests that are over, catches up on time, and
    /// hands out everything still to be shown.
    /// </summary>
    private static ConquestGetInfoResponse Visit(ServerCall call, ConquestGetInfoRequest request)
    {
        var land = ConquestLand.Open(call, request.EventContentId);
        // The ids are copied first, so that the shelf isn't changed while its keys are being
        // walked. Change is called only when there is something to remove.
        foreach (var id in call.Read(Books.Conquests).Keys.Where(id => IsOver(id, call.Now)).ToArray())
            call.Change(Books.Conquests).Remove(id);
        land.BringUpToNow();
        // Read before the flag is set, or no visit would count as the first. LookAt leaves land
        // alone until this flag is true.
        var isFirst = !land.Book.WasEntered;
        land.Book.WasEntered = true;
        // Older displays come first, then those of this visit. The new list holds its own copy, so
        // the clearing below doesn't empty the answer.
        List<ConquestDisplayInfo> displays = [.. land.Book.ToShow, .. land.Displays];
        land.Book.ToShow.Clear();
        return new()
        {
            ConquestInfoDB = land.Info,
            ConquestedTileDBs = land.Book.Tiles,
            ConquestObjectDBsWrapper = land.Book.Objects.ToList(),
            ConquestEchelonDBs = land.Book.Teams,
            DifficultyToStepDict = land.Book.Steps,
            IsFirstEnter = isFirst,
            DisplayInfos = displays,
        };
    }

    /// <summary>
    /// A conquest is over when its season is unknown or its rewards can no longer be had, which may
    /// be later than the end of play.
    /// </summary>
    private static bool IsOver(long id, DateTime now) => !EventSeasons.Rows.TryGetSeasonInfo(id, EventContentType.Conquest, out var season)
        || !EventContentData.IsEventRewardable(season, now);

    /// <summary>For those that look at the land from outside: as it is by now. Behind the close no flood comes any more.</summary>
    private static ConquestLand LookAt(ServerCall call, long eventContentId)
    {
        var land = ConquestLand.OpenLate(call, eventContentId);
        // Land never visited is left as it is, so that its first events happen during the first
        // Visit.
        if (land.Book.WasEntered && land.IsPlayable)
        {
            land.BringUpToNow();
            // The callers' answers carry no displays. Without this the floods and events found
            // here would have happened without ever being shown.
            land.Book.ToShow.AddRange(land.Displays);
        }
        return land;
    }

    /// <summary>
    /// Uses LookAt because floods can lower the earnings; the reward flag and the alarm are read
    /// after they have come.
    /// </summary>
    private static ConquestCheckResponse Check(ServerCall call, ConquestCheckRequest request)
    {
        var land = LookAt(call, request.EventContentId);
        return new()
        {
            CanReceiveCalculateReward = Earned(land).Count > 0,
            AlarmPhaseToShow = land.Alarm,
            ParcelConsumeCumulatedAmount = land.Info.CumulatedConditionValue,
            ConquestSummary = new(land.Id, StageDifficulty.Normal, land.Summaries()),
        };
    }

    /// <summary>Land without a holder is paid for.</summary>
    private static (ConquestLand Land, ConquestTileDB Tile) Buy(ServerCall call, long eventContentId, StageDifficulty difficulty, long tileId)
    {
        // Buying passes the same checks of land.Place as fighting: the tile must exist, be
        // playable, lie in an open step and be within reach.
        var land = ConquestLand.Open(call, eventContentId);
        var place = land.Place(difficulty, tileId);
        // Start tiles are named apart because they count as taken without needing a record, see
        // ConquestLand.MapOf.
        if (land.RecordOf(place) != null || place.Row.TileType == ConquestTileType.Start)
            throw ConquestLand.Refuse(WebAPIErrorCode.ConquestAlreadyConquested, $"The tile {tileId} is taken.");
        if (place.Tile.Unit != null)
            throw ConquestLand.Refuse(WebAPIErrorCode.ConquestUnableToAttack, $"An enemy stands on the tile {tileId}.");
        ParcelInfo[] cost = [new(place.Row.ConquestCostType, place.Row.ConquestCostId, place.Row.ConquestCostAmount)];
        // Only this line charges the player. Spend below takes nothing; it feeds the gauges and
        // the account's exp with the same cost.
        call.Ledger.Pay(cost);
        // Null stars set every star, so a bought tile is wholly taken at once.
        var record = land.Take(place, null);
        land.Spend(cost);
        return (land, record);
    }

    /// <summary>
    /// Opens a living box on the player's own land, gives what its row names, and marks it as
    /// taken.
    /// </summary>
    private static ConquestTakeEventObjectResponse TakeBox(ServerCall call, ConquestTakeEventObjectRequest request)
    {
        var land = ConquestLand.Open(call, request.EventContentId);
        var box = land.Book.Boxes.Find(box => box.ConquestObjectDBId == request.ConquestObjectDBId && box.IsAlive)
            ?? throw ConquestLand.Refuse(WebAPIErrorCode.ConquestObjectNotFound, $"There is no box {request.ConquestObjectDBId}.");
        var place = land.Place(box.Difficulty, box.TileUniqueId);
        if (!place.Tile.IsPlayerTerritory())
            throw ConquestLand.Refuse(WebAPIErrorCode.ConquestUnableToReach, "The box lies on foreign land.");
        var row = ConquestLand.Data.GetConquestObject(box.ObjectId)
            ?? throw ConquestLand.Refuse(WebAPIErrorCode.ConquestDataNotFound, $"There is no row for the box {box.ObjectId}.");
        call.Ledger.Give([new ParcelInfo(row.ConquestRewardParcelType, row.ConquestRewardID, row.ConquestRewardAmount)]);
        // The box isn't removed from the book, only marked dead. PutBoxes looks for any box on the
        // tile, so the dead entry keeps it from being put there again.
        land.Kill(place, box);
        return new() { ConquestEventObjectDBWrapper = new(box) };
    }

    // What the land earns.

    private static bool IsFull(long id, ConquestInfoDB info) => ConquestLand.Data.TryGetCalculateRewardExcel(id, out var row)
        && row.CalculateConditionParcelAmount > 0 && info.CalculateRewardConditionValue >= row.CalculateConditionParcelAmount;

    /// <summary>What a full gauge pays now. Flooded land takes from it, and may leave nothing.</summary>
    private static List<ParcelInfo> Earned(ConquestLand land) => !IsFull(land.Id, land.Info) ? []
        : ConquestService.GetCalculateRewards(land.Id, land.Places.Where(static place => place.Row.Playable).Select(static place =>
            place.Tile), land.Book.Tiles, land.Book.Objects) ?? [];

    /// <summary>For the event's badge, which says the same as its lobby. The land is looked at only behind a full gauge.</summary>
    public static bool HasReward(ServerCall call, long eventContentId) =>
        call.Read(Books.Conquests).TryGetValue(eventContentId, out var book) && IsFull(eventContentId, book.Info)
        && !IsOver(eventContentId, call.Now) && Earned(LookAt(call, eventContentId)).Count > 0;

    /// <summary>A full gauge pays once. Land that earns nothing keeps it.</summary>
    private static ConquestReceiveRewardsResponse Settle(ServerCall call, ConquestReceiveRewardsRequest request)
    {
        // Rewards can be collected for as long as the season is rewardable, even after play has
        // ended.
        var land = ConquestLand.OpenLate(call, request.EventContentId);
        if (!IsFull(land.Id, land.Info))
            throw ConquestLand.Refuse(WebAPIErrorCode.ConquestCalculateRewardNotFound, "The gauge isn't full.");
        if (Earned(land) is { Count: > 0 } rewards)
        {
            call.Ledger.Give(rewards);
            // The result needn't be tested, since IsFull has already found this row above.
            ConquestLand.Data.TryGetCalculateRewardExcel(land.Id, out var row);
            // One filling is booked as received, not the whole value. It is done only when
            // something was paid, so an empty payout costs the player nothing.
            land.Info.ReceivedCalculateRewardConditionAmount += row.CalculateConditionParcelAmount;
        }
        return new() { ConquestInfoDB = land.Info, ConquestTileDBs = land.Book.Tiles };
    }
}
