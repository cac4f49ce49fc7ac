/*
 * Sends thousands of random conquest calls to a guest's local server and checks each accepted one
 * against a second, simpler copy of the rules. Any builds a request, often slightly wrong;
 * Forbidden reads the saved books and says why it should be refused, or null; only then is the
 * call sent. The judging has to come first, because an accepted call changes the books it is
 * judged by. The check works one way: a refusal is passed over for whatever reason it came, so
 * only wrongly accepted calls and negative stocks count as faults.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>
/// Calls that no screen would send, in any order and on any day. The rules stand here a second time, as a player would tell them: what they
/// forbid must not be accepted.
/// </summary>
public sealed class ConquestRandomTests : IDisposable
{
    private const int Calls = 10_000;

    /// <summary>One that runs first, the next, one that is always open, one that is over, and one without a season.</summary>
    private static readonly long[] lands = [82203, 82203, 82203, 81504, 8220, 81503, 815];

    /// <summary>
    /// The clock starts eight hours after land 82203 opens by IsOpen, so its season is running from
    /// the first call.
    /// </summary>
    private readonly Guest guest = new() { Now = new(2026, 3, 20, 12, 0, 0) };
    private readonly ConquestWalker walker;
    /// <summary>
    /// The fixed seed repeats the same draws in each run, so a fault comes back at the same call
    /// number. One more or one fewer draw anywhere shifts all that follow.
    /// </summary>
    private readonly Random random = new(51);

    public ConquestRandomTests() => walker = new(guest);

    public void Dispose() => guest.Dispose();

    [Fact]
    public void Of_ten_thousand_random_calls_none_is_accepted_that_the_rules_forbid()
    {
        var faults = new List<string>();
        var accepted = new Dictionary<string, int>();
        for (var i = 0; i < Calls; i++)
        {
            // About 83 of the 10,000 calls move the clock, by 1 to 12 hours. That is some 22 days
            // in all, enough to pass the end of one season and the whole of the next.
            if (random.Next(120) == 0)
                guest.Now = guest.Now.AddHours(random.Next(1, 13));
            // Between 0 and 59 points now and then keep the purse from running dry, after which
            // paid calls would only be refused.
            if (random.Next(12) == 0)
                guest.Give(ParcelType.Currency, (long)CurrencyTypes.ActionPoint, random.Next(60));
            var request = Any();
            string? forbidden = null;
            // The rules are read inside a call of their own, before the request is sent, and the
            // verdict is carried out through the captured variable.
            guest.Do(call => forbidden = Forbidden(call, request));
            if (guest.Refusal(request) != WebAPIErrorCode.None)
                continue;
            var name = request.GetType().Name;
            accepted[name] = accepted.GetValueOrDefault(name) + 1;
            if (forbidden != null)
                faults.Add($"{i}: {name} on {guest.Now}: {forbidden}");
            // When no stock is negative, FirstOrDefault gives an empty pair whose value is 0, and
            // the pattern fails on it. So only a real debt is reported.
            if (guest.Purse.CurrencyDict.FirstOrDefault(static stock => stock.Value < 0) is { Value: < 0 } stock)
                faults.Add($"{i}: {name} left {stock.Value} of {stock.Key}");
        }
        // Faults are gathered rather than thrown at once, and the first twenty are shown, since
        // one broken rule tends to be met many times.
        Assert.True(faults.Count == 0, string.Join("\n", faults.Take(20)));
        Assert.DoesNotContain(guest.Items, static item => item.StackCount < 0);
        // Or nothing was tried.
        Assert.True(accepted.Count >= 10, string.Join(", ", accepted));
    }

    // What is sent.

    private sealed record Place(ConquestTileMap Map, StageDifficulty Difficulty, ConquestTile Tile);

    /// <summary>
    /// Steps that share a map name are reduced to the first, or the tiles of that map would be
    /// listed once for each step. A land without map data gives an empty list.
    /// </summary>
    private static List<Place> Places(long land) =>
        !DataManager.Need<ConquestData>().TryGetAllConquestMapExcelData(land, out var steps) ? []
        : [.. steps.DistinctBy(static step => step.ConquestTileMapName).SelectMany(static step => ConquestTileMap.Find(step.ConquestTileMapName)!
            .conquestTileList.Select(tile => new Place(ConquestTileMap.Find(step.ConquestTileMapName)!, step.MapDifficulty, tile)))];

    /// <summary>
    /// Draws a land, a tile, a difficulty and an object, mostly ones that fit together, and then
    /// the kind of call. Wholly random numbers would nearly all fail on the first check and never
    /// reach the deeper rules.
    /// </summary>
    private RequestPacket Any()
    {
        var land = lands[random.Next(lands.Length)];
        var places = ConquestWalker.Look(() => Places(land));
        var place = places.Count == 0 ? null : places[random.Next(places.Count)];
        // One time in twenty the tile is any number below 3000, which may not be on the map. A
        // land without places falls back to tile 2.
        var tile = random.Next(20) == 0 ? random.Next(3000) : place?.Tile.TileUniqueId ?? 2;
        // The cast takes any number from 0 to 4, whether or not the enum names it.
        var difficulty = random.Next(20) == 0 ? (StageDifficulty)random.Next(5) : place?.Difficulty ?? StageDifficulty.Normal;
        var thing = 0L;
        ConquestStageSaveDB? entered = null;
        guest.Do(call =>
        {
            // The cast gives null when nothing was entered or when the battle entered is of
            // another kind, and then no result is sent on purpose.
            entered = call.Read(Books.Stages).Entered as ConquestStageSaveDB;
            var things = call.Read(Books.Conquests).GetValueOrDefault(land)?.Objects.ToList() ?? [];
            // A land without objects still yields a number, so that calls for objects that don't
            // exist are tried as well.
            thing = things.Count == 0 ? random.Next(100) : things[random.Next(things.Count)].ConquestObjectDBId;
        });
        // Half of the results are for the battle that was entered.
        if (entered != null && random.Next(3) == 0)
            return Result(random.Next(2) == 0 ? entered.EventContentId : land, random.Next(4) == 0 ? tile : entered.TileUniqueId,
                entered.Difficulty, random.Next(4) == 0 ? thing : entered.ConquestEventObjectDBId, entered.StageUniqueId);
        // Of thirteen equal chances, three go to starting a fight for a tile and two to buying
        // one, because the other calls need land that was taken first. The last, 12, sends a team.
        return random.Next(13) switch
        {
            0 => new ConquestGetInfoRequest { EventContentId = land },
            1 or 2 => new ConquestConquerRequest { EventContentId = land, Difficulty = difficulty, TileUniqueId = tile },
            3 or 4 or 5 => new ConquestConquerWithBattleStartRequest
            {
                EventContentId = land,
                Difficulty = difficulty,
                TileUniqueId = tile,
                EchelonNumber = random.Next(8) == 0 ? random.Next(-1, 6) : 1,
            },
            6 => new ConquestErosionBattleStartRequest
            {
                EventContentId = land,
                ConquestObjectDBId = thing,
                EchelonNumber = 1,
                UseManageEchelon = random.Next(3) == 0,
            },
            7 => new ConquestEventObjectBattleStartRequest { EventContentId = land, ConquestObjectDBId = thing, EchelonNumber = 1 },
            8 => new ConquestTakeEventObjectRequest { EventContentId = land, ConquestObjectDBId = thing },
            9 => new ConquestManageBaseRequest
            {
                EventContentId = land,
                Difficulty = difficulty,
                TileUniqueId = tile,
                ManageCount = random.Next(6) == 0 ? random.Next(int.MinValue, int.MaxValue) : random.Next(-1, 5),
            },
            10 => new ConquestUpgradeBaseRequest { EventContentId = land, Difficulty = difficulty, TileUniqueId = tile },
            11 => new ConquestReceiveRewardsRequest { EventContentId = land, Difficulty = difficulty },
            _ => Deploy(land, difficulty, tile),
        };
    }

    /// <summary>
    /// Without an object the result is for a tile. With one, either of the two object results is
    /// picked by chance, whichever kind of battle was begun. One result in nine names the next
    /// stage number instead of the right one.
    /// </summary>
    private RequestPacket Result(long land, long tile, StageDifficulty difficulty, long? thing, long stage)
    {
        var summary = StageTests.Fought(random.Next(9) == 0 ? stage + 1 : stage, walker.Team, random.Next(5) > 0, fallen: random.Next(3) == 0 ? 1 : 0);
        return thing == null
            ? new ConquestConquerWithBattleResultRequest
            {
                EventContentId = land,
                Difficulty = difficulty,
                TileUniqueId = tile,
                BattleSummary = summary,
            }
            : random.Next(2) == 0
            ? new ConquestErosionBattleResultRequest { EventContentId = land, ConquestObjectDBId = thing.Value, BattleSummary = summary }
            : new ConquestEventObjectBattleResultRequest { EventContentId = land, ConquestObjectDBId = thing.Value, BattleSummary = summary };
    }

    /// <summary>
    /// Draws up to four members with repeats allowed, so the same student can come twice. One in
    /// nine is just a number below 50, where 0 stands for an empty slot.
    /// </summary>
    private ConquestConquerDeployEchelonRequest Deploy(long land, StageDifficulty difficulty, long tile)
    {
        var team = new EchelonDB();
        var students = guest.Students;
        team.MainSlotServerIds.AddRange(Enumerable.Range(0, random.Next(5)).Select(_ => random.Next(9) == 0 ? random.Next(50)
            : students[random.Next(students.Count)].ServerId));
        return new() { EventContentId = land, Difficulty = difficulty, TileUniqueId = tile, EchelonDB = team };
    }

    // The rules.

    private static bool IsOpen(long land, DateTime now) => land switch
    {
        82203 => now >= new DateTime(2026, 3, 20, 4, 0, 0) && now < new DateTime(2026, 4, 1, 4, 0, 0),
        81504 => now >= new DateTime(2026, 4, 1, 4, 0, 0) && now < new DateTime(2026, 4, 10, 4, 0, 0),
        8220 => true,
        _ => false,
    };

    /// <summary>
    /// Gives the first reason against the request, or null if there is none. It must run on the
    /// books as they are before the request.
    /// </summary>
    private static string? Forbidden(ServerCall call, RequestPacket request)
    {
        // The property is read by name from whatever request type comes. A new request in Any
        // needs an EventContentId too, or this line throws.
        var land = (long)request.GetType().GetProperty("EventContentId")!.GetValue(request)!;
        // A land never visited is judged by an empty book: no tiles, no objects and no open step.
        var book = call.Read(Books.Conquests).GetValueOrDefault(land) ?? new ConquestBook();
        var entered = call.Read(Books.Stages).Entered as ConquestStageSaveDB;
        // Results and rewards are judged before the season is looked at, because a battle begun in
        // time may be finished after the land has closed.
        switch (request)
        {
            // An entered battle with an object id is no tile battle, so that id must be null here.
            // Land, difficulty, tile and stage must all be those of the entry.
            case ConquestConquerWithBattleResultRequest result:
                return entered is { ConquestEventObjectDBId: null } && (entered.EventContentId, entered.Difficulty, entered.TileUniqueId)
                    == (land, result.Difficulty, result.TileUniqueId) && result.BattleSummary!.StageId == entered.StageUniqueId
                        ? null : "no such battle was entered";
            case ConquestErosionBattleResultRequest { ConquestObjectDBId: var id }:
                return entered?.EventContentId == land && entered.ConquestEventObjectDBId == id ? null : "no such battle was entered";
            case ConquestEventObjectBattleResultRequest { ConquestObjectDBId: var id }:
                return entered?.EventContentId == land && entered.ConquestEventObjectDBId == id ? null : "no such battle was entered";
            case ConquestReceiveRewardsRequest:
                return land != 8220 && book.Info.CalculateRewardConditionValue >= 100 ? null : "the gauge isn't full";
        }
        // Opening hours include the first moment and leave out the last: on 1 April at 4:00 land
        // 82203 is closed and 81504 is open.
        if (!IsOpen(land, call.Now))
            return "the land is closed";
        switch (request)
        {
            // Any record of the tile bars buying it, even one that lacks stars.
            case ConquestConquerRequest buy:
                return Find(land, buy.Difficulty, buy.TileUniqueId) is not Place empty ? "there is no such tile"
                    : OutOfReach(book, empty) ?? (RecordOf(book, empty) != null ? "it is taken"
                    : empty.Tile.Unit != null || Attacker(book, empty) != null ? "somebody stands there" : null);
            // A tile without a unit has to be ruled out before Before is asked, which relies on
            // the unit. Only ordinary land on Normal is closed once fully taken; bases and other
            // difficulties may be fought for again.
            case ConquestConquerWithBattleStartRequest fight:
                return Find(land, fight.Difficulty, fight.TileUniqueId) is not Place held ? "there is no such tile"
                    : OutOfReach(book, held) ?? (held.Tile.Unit == null ? "nobody stands there"
                    : fight.EchelonNumber != 1 ? "there is no such team"
                    : Before(book, held) ? "others have to fall first"
                    : fight.Difficulty == StageDifficulty.Normal && RecordOf(book, held)?.TileState == TileState.FullyConquested
                        && held.Tile.ConquestTileExcel.TileType != ConquestTileType.Base ? "it is taken"
                    : null);
            case ConquestErosionBattleStartRequest { ConquestObjectDBId: var id }:
                return book.Erosions.Exists(thing => thing.ConquestObjectDBId == id && thing.IsAlive) ? null : "there is no such flood";
            case ConquestEventObjectBattleStartRequest { ConquestObjectDBId: var id }:
                return book.Surprises.Exists(thing => thing.ConquestObjectDBId == id && thing.IsAlive) ? null : "there is no such enemy";
            case ConquestTakeEventObjectRequest { ConquestObjectDBId: var id }:
                return book.Boxes.Find(thing => thing.ConquestObjectDBId == id && thing.IsAlive) is not ConquestTreasureBoxDB box
                    ? "there is no such box" : IsOwn(book, Find(land, box.Difficulty, box.TileUniqueId)!) ? null : "it lies on foreign land";
            // A huge count isn't forbidden here. If it were accepted without being paid for, the
            // check for negative stocks is what could show it.
            case ConquestManageBaseRequest work:
                return work.ManageCount < 1 ? "that is no work" : NoBase(book, Find(land, work.Difficulty, work.TileUniqueId));
            case ConquestUpgradeBaseRequest raise:
                return NoBase(book, Find(land, raise.Difficulty, raise.TileUniqueId));
            case ConquestConquerDeployEchelonRequest send:
                // Zeros are dropped before looking for doubles, or two empty slots would look like
                // the same student twice.
                var students = send.EchelonDB!.MainSlotServerIds.Where(static id => id != 0).ToList();
                // An empty team is one that goes home.
                return students.Distinct().Count() < students.Count
                    || students.Exists(id => !call.Read(Books.Characters).Exists(own => own.ServerId == id)) ? "that is no team"
                    : NoBase(book, Find(land, send.Difficulty, send.TileUniqueId));
            default:
                return null;
        }
    }

    private static Place? Find(long land, StageDifficulty difficulty, long tile) =>
        Places(land).Find(place => place.Difficulty == difficulty && place.Tile.TileUniqueId == tile);

    private static ConquestTileDB? RecordOf(ConquestBook book, Place place) =>
        book.Tiles.Find(tile => tile.Difficulty == place.Difficulty && tile.TileUniqueId == place.Tile.TileUniqueId);

    /// <summary>
    /// Boxes stand in nobody's way, and neither do dead objects. The match is by tile number alone,
    /// without the difficulty.
    /// </summary>
    private static ConquestEventObjectDB? Attacker(ConquestBook book, Place place) => book.Objects.FirstOrDefault(thing =>
        thing is { IsAlive: true } and not ConquestTreasureBoxDB && thing.TileUniqueId == place.Tile.TileUniqueId);

    /// <summary>
    /// A living flood takes away even the start tile; otherwise the start is owned without a
    /// record, and other land by having one.
    /// </summary>
    private static bool IsOwn(ConquestBook book, Place place) => !book.Erosions.Exists(thing => thing.IsAlive
        && thing.TileUniqueId == place.Tile.TileUniqueId)
        && (place.Tile.ConquestTileExcel.TileType == ConquestTileType.Start || RecordOf(book, place) != null);

    /// <summary>
    /// A difficulty missing from the book counts as step -1, so even step 0 is closed there.
    /// Otherwise the tile itself or one neighbour on the same map must be owned.
    /// </summary>
    private static string? OutOfReach(ConquestBook book, Place place) =>
        book.Steps.GetValueOrDefault(place.Difficulty, -1) < place.Tile.Step ? "its step is closed"
        : IsOwn(book, place) || place.Map.conquestTileList.Exists(tile => IsBeside(tile.Location, place.Tile.Location)
            && IsOwn(book, place with { Tile = tile })) ? null : "it is out of reach";

    /// <summary>
    /// Hex coordinates add up to 0, so the differences add up to twice the distance: (0,0,0) and
    /// (1,-1,0) give 2, a tile and itself 0, and two steps away 4.
    /// </summary>
    private static bool IsBeside(HexLocation one, HexLocation other) =>
        Math.Abs(one.X - other.X) + Math.Abs(one.Y - other.Y) + Math.Abs(one.Z - other.Z) == 2;

    /// <summary>
    /// Group 0 means nobody comes first. Otherwise each tile on the map held by the earlier group
    /// needs a record, and one with missing stars is enough.
    /// </summary>
    private static bool Before(ConquestBook book, Place place) => place.Tile.Unit!.ConquestUnitExcel.PrevUnitGroup is var group and not 0
        && place.Map.conquestTileList.Exists(tile => tile.Unit?.ConquestUnitExcel.UnitGroup == group && RecordOf(book, place with { Tile = tile }) == null);

    /// <summary>
    /// An unknown place compares as null and so is no base, which lets the later checks rely on
    /// having one. A missing record likewise counts as not wholly taken.
    /// </summary>
    private static string? NoBase(ConquestBook book, Place? place) =>
        place?.Tile.ConquestTileExcel.TileType != ConquestTileType.Base ? "that is no base"
        : RecordOf(book, place)?.IsThreeStarClear != true ? "it isn't wholly taken" : IsOwn(book, place) ? null : "the flood has it";
}
