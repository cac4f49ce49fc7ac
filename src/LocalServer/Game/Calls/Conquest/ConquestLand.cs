/*
 * Holds one player's conquest for the length of a call and carries out the changes to it. The
 * constructor finds or creates the ConquestBook and starts a new day's counts; maps are built on
 * demand from the static map and the book's records, then kept for the call. Callers get a tile
 * through Place or Places and pass it to Take, Kill or Show, which change book and map together
 * and gather the outcome in Changed and Displays. BringUpToNow makes up for passed time with new
 * steps, boxes and erosions. Spend feeds the gauges and may bring surprise enemies.
 */
using System.Globalization;

namespace Zorv.LocalServer;

/// <summary>A player's land in one conquest while a call is settled: the maps as the records make them, and what comes of a change.</summary>
internal sealed class ConquestLand
{
    private readonly ServerCall call;
    private readonly EventContentSeasonInfo season;
    /// <summary>
    /// Sorted by StepIndex in the constructor; OpenSteps relies on that order.
    /// </summary>
    private readonly List<ConquestMapExcelData> steps;
    private readonly ConquestEventExcel row;
    /// <summary>
    /// The maps built during this call. They must be kept, because places are compared by their map
    /// and tile objects, and changes made to a tile have to be seen by later lookups.
    /// </summary>
    private readonly Dictionary<(StageDifficulty, string), ConquestTileMap> maps = [];

    /// <summary>
    /// The order matters: Id reads the season, and Info reads Book, so both are set before they are
    /// used. Callers come through Open or OpenLate, which decide how late in the season is still
    /// allowed.
    /// </summary>
    private ConquestLand(ServerCall call, EventContentSeasonInfo season)
    {
        this.call = call;
        this.season = season;
        if (!Data.TryGetConquestEventExcel(Id, out row) || !Data.TryGetAllConquestMapExcelData(Id, out var found))
            throw Refuse(WebAPIErrorCode.ConquestDataNotFound, $"The event {Id} has no land.");
        steps = [.. found.OrderBy(static step => step.StepIndex)];
        var shelf = call.Change(Books.Conquests);
        // A new book counts as eroded up to the opening, so the day count in ErodeTiles starts
        // from day 0 of the season.
        if (!shelf.TryGetValue(Id, out var book))
            shelf[Id] = book = new() { Info = new() { AccountId = call.Account, EventContentId = Id }, ErodedUntil = season.OpenTime };
        Book = book;
        // The first call of another day clears the daily limits, whichever request it is. The
        // gauges aren't touched and carry over.
        if (!TimeService.IsSameDay(book.Day, call.Now))
        {
            book.Day = call.Now;
            Info.EchelonChangeCount = 0;
            Info.EventSpawnCount = 0;
            Info.TodayConquestRentCount = 0;
            Info.TodayOperationRentCount = 0;
        }
    }

    public static ConquestData Data => DataManager.Need<ConquestData>();

    public long Id => season.EventContentId;

    public bool IsPlayable => EventContentData.IsEventPlayable(season, call.Now);

    /// <summary>A land of the main story has neither boxes nor bases.</summary>
    public bool IsMainStory => season.EventContentReleaseType == EventContentReleaseType.MainStory;

    public ConquestBook Book { get; }

    public ConquestInfoDB Info => Book.Info;

    public ConquestEventExcel Row => row;

    /// <summary>What the map has to show of this call.</summary>
    public List<ConquestDisplayInfo> Displays { get; } = [];

    /// <summary>Things on the map that this call has changed.</summary>
    public List<ConquestEventObjectDB> Changed { get; } = [];

    public static GameError Refuse(WebAPIErrorCode code, string why) => new(code, why);

    public static ConquestLand Open(ServerCall call, long eventContentId) =>
        new(call, EventSeasons.Playable(call, eventContentId, EventContentType.Conquest));

    /// <summary>A battle that was entered in time still counts for some days, and so does what the land has earned.</summary>
    public static ConquestLand OpenLate(ServerCall call, long eventContentId) =>
        new(call, EventSeasons.Rewardable(call, eventContentId, EventContentType.Conquest));

    // Maps.

    private ConquestTileMap? MapOf(ConquestMapExcelData step)
    {
        // Several steps can share one map, so the key is the difficulty and the map's name, not
        // the step.
        var key = (step.MapDifficulty, step.ConquestTileMapName);
        if (maps.TryGetValue(key, out var map))
            return map;
        // An unknown map gives null and isn't cached. Places then skips it, and IsBossCleared
        // treats its boss as standing.
        if (ConquestTileMap.Find(step.ConquestTileMapName)?.ForPlay() is not ConquestTileMap made)
            return null;
        // Tile ids are told apart by difficulty, so only this difficulty's records and objects are
        // laid on the map.
        made.SyncTile(Book.Tiles.Where(tile => tile.Difficulty == step.MapDifficulty));
        made.SyncObject(Book.Objects.Where(thing => thing.Difficulty == step.MapDifficulty));
        // Start tiles can't be bought, so their state is set by hand here instead of coming from a
        // record.
        foreach (var tile in made.conquestTileList.Where(static tile => tile.ConquestTileExcel.TileType == ConquestTileType.Start))
            tile.ConquestState = TileState.FullyConquested;
        return maps[key] = made;
    }

    /// <summary>Every tile once, with the map and the difficulty to which it belongs.</summary>
    public IEnumerable<ConquestPlace> Places =>
        steps.DistinctBy(static step => (step.MapDifficulty, step.ConquestTileMapName))
            .SelectMany(step => MapOf(step) is not ConquestTileMap map ? []
                : map.conquestTileList.Select(tile => new ConquestPlace(step.MapDifficulty, map, tile)));

    /// <summary>
    /// Steps count from 0 and a missing entry reads as -1, so nothing is open before OpenSteps has
    /// run.
    /// </summary>
    public bool IsStepOpen(ConquestPlace place) => Book.Steps.GetValueOrDefault(place.Difficulty, -1) >= place.Tile.Step;

    /// <summary>A tile on which something can be done now.</summary>
    public ConquestPlace Place(StageDifficulty difficulty, long tileUniqueId)
    {
        // The refusals go from the general to the particular: unknown tile, scenery, closed step,
        // out of reach. Buying, fighting and opening boxes all rely on them and add only their own
        // checks.
        var place = Places.FirstOrDefault(place => place.Difficulty == difficulty && place.Tile.TileUniqueId == tileUniqueId)
            ?? throw Refuse(WebAPIErrorCode.ConquestDataNotFound, $"There is no tile {tileUniqueId}.");
        if (!place.Row.Playable)
            throw Refuse(WebAPIErrorCode.ConquestInvalidTileType, $"The tile {tileUniqueId} is scenery.");
        if (!IsStepOpen(place))
            throw Refuse(WebAPIErrorCode.ConquestStepNotOpened, $"The step {place.Tile.Step} isn't open.");
        return place.Map.IsReachable(place.Tile) ? place
            : throw Refuse(WebAPIErrorCode.ConquestUnableToReach, $"The tile {tileUniqueId} is out of reach.");
    }

    public ConquestTileDB? RecordOf(ConquestPlace place) =>
        Book.Tiles.Find(tile => tile.Difficulty == place.Difficulty && tile.TileUniqueId == place.Tile.TileUniqueId);

    public bool IsEroded(ConquestPlace place) => Book.Erosions.Exists(erosion => erosion.IsAlive && place.Is(erosion));

    // What time brings.

    /// <summary>All that has happened since the last visit.</summary>
    public void BringUpToNow()
    {
        // Steps come first, because boxes and erosions are only put on open ones. Whole-step
        // erosions precede those of single tiles, which then pass over the tiles just flooded.
        OpenSteps();
        PutBoxes();
        if (row.UseErosion)
        {
            ErodeSteps();
            ErodeTiles();
        }
    }

    /// <summary>One after the other: the boss before has fallen, and the step's own conditions hold.</summary>
    public void OpenSteps()
    {
        foreach (var ofDifficulty in steps.GroupBy(static step => step.MapDifficulty))
        {
            // The highest open step, or -1 for none. With 0 open, step 1 is tested against the
            // boss of step 0; if it opens, step 2 is tested against the boss of step 1 in the same
            // run.
            var open = Book.Steps.GetValueOrDefault(ofDifficulty.Key, -1);
            foreach (var step in ofDifficulty.Where(step => step.StepIndex > open))
            {
                // A gap in the indexes or one unmet condition stops the row, so a later step can't
                // open ahead of an earlier one. A step without conditions needs only the boss.
                if (step.StepIndex != open + 1 || !step.OpenConditions.All(IsMet) || !IsBossCleared(ofDifficulty, open))
                    break;
                open++;
            }
            Book.Steps[ofDifficulty.Key] = open;
        }
    }

    /// <summary>
    /// When no step has the given index, as with -1 before the first one, there is no boss to beat
    /// and the answer is true.
    /// </summary>
    private bool IsBossCleared(IEnumerable<ConquestMapExcelData> steps, int step) =>
        steps.FirstOrDefault(known => known.StepIndex == step) is not ConquestMapExcelData before
        || (MapOf(before) is ConquestTileMap map && ConquestService.IsBossCleared(step, before.MapDifficulty, map, Book.Tiles));

    /// <summary>
    /// A kind of condition not listed here counts as unmet, so its step stays closed.
    /// </summary>
    private bool IsMet(ConquestCondition condition) => condition switch
    {
        ConquestDateOffsetCondifion date => date.IsOpen(call.Now),
        ConquestItemAcquireCondition item => item.IsOpen(call.Read(Books.Items)),
        ConquestParcelUseCondition use => use.IsOpen(Info),
        ConquestKillUnitCondition kill => kill.IsOpen(Places.Where(place => place.Difficulty == kill.Difficulty)
            .Select(static place => place.Tile), Book.Tiles),
        _ => false,
    };

    /// <summary>The maps tell where; what is in them, the run's own rows.</summary>
    private void PutBoxes()
    {
        // The places are gathered before Put starts changing the book and the maps. The test for
        // an existing box includes opened ones, so each tile gets a box once.
        foreach (var place in Places.Where(IsStepOpen).ToArray())
            if (ConquestTileMap.Find(NameOf(place))?.TileUniqueIdMap.GetValueOrDefault(place.Tile.TileUniqueId)?.ConquestObject != null
                && !Book.Boxes.Exists(place.Is)
                && Data.TryGetConquestObjectExcelByMultiKey(Id, ConquestObjectType.ParcelOneTimePerAccount, place.Tile.Step, out var box))
                Put(Book.Boxes, place, box.Id);
    }

    /// <summary>
    /// Finds the name by comparing map objects, which works because MapOf returns the same cached
    /// map for the same key.
    /// </summary>
    private string NameOf(ConquestPlace place) =>
        steps.First(step => step.MapDifficulty == place.Difficulty && MapOf(step) == place.Map).ConquestTileMapName;

    /// <summary>
    /// Adds a living object to the book, to what the call reports, and to the map. All three are
    /// needed: without the last, later checks in this call would see the tile as it was.
    /// </summary>
    private T Put<T>(List<T> things, ConquestPlace place, long id) where T : ConquestEventObjectDB, new()
    {
        var thing = new T
        {
            ConquestObjectDBId = call.NextNumber(),
            EventContentId = Id,
            Difficulty = place.Difficulty,
            TileUniqueId = place.Tile.TileUniqueId,
            ObjectId = id,
            IsAlive = true,
        };
        things.Add(thing);
        Changed.Add(thing);
        place.Map.SyncObject(thing);
        return thing;
    }

    /// <summary>
    /// Both moments are first brought to their last refresh, so passed refreshes count and not
    /// spans of 24 hours. An hour across a refresh is already one day.
    /// </summary>
    private int DaysSince(DateTime start) => (TimeService.GetLastRefreshDate(call.Now) - TimeService.GetLastRefreshDate(start)).Days;

    /// <summary>
    /// Tiles of Normal difficulty that a flood may take: open, playable, no start tile, with a row
    /// for the erosion's unit and nothing alive on them. The result is lazy and reads the book, so
    /// callers copy it before they call Erode.
    /// </summary>
    private IEnumerable<ConquestPlace> Erodible(long step) => Places.Where(place => place.Difficulty == StageDifficulty.Normal
        && place.Tile.Step == step && IsStepOpen(place) && place.Row.Playable && place.Row.TileType != ConquestTileType.Start
        && !Book.Objects.Any(thing => thing.IsAlive && place.Is(thing)) && Data.TryGetErosionUnitExcel(place.Row.Id, out _));

    private void ErodeSteps()
    {
        if (!Data.TryGetMassErosionExcelByEventContentId(Id, out var erosions))
            return;
        // Each of these erosions comes once, since beaten ones remain in the book and are found by
        // id. It takes every tile fit for it, held or not. If there is none, nothing is stored and
        // a later call tries again.
        foreach (var erosion in erosions.MassErosionDatas)
            if (!Book.Erosions.Exists(known => known.ObjectId == erosion.Id)
                && ConquestService.IsReached(erosion.OpenConditions, DaysSince(season.OpenTime), Info.CumulatedConditionValue)
                && Erodible(erosion.StepIndex).ToArray() is { Length: > 0 } tiles)
            {
                Erode(tiles, erosion.Id);
                Show(ConquestTriggerType.MassErosion, tiles[0], erosion.Id.ToString(CultureInfo.InvariantCulture));
            }
    }

    /// <summary>Some of the land that is held, for each day that has gone; all of it at once, as far as the player sees.</summary>
    private void ErodeTiles()
    {
        var past = DaysSince(season.OpenTime);
        // The season's day up to which floods were already worked out. Opened 5 days ago and last
        // seen 2 days ago gives 5 - 2 = 3, so the loop runs for days 4 and 5. A second call on the
        // same day starts at 6 and does nothing.
        var day = past - DaysSince(Book.ErodedUntil);
        Book.ErodedUntil = call.Now;
        ConquestPlace? first = null;
        while (++day <= past)
        {
            // Worked out afresh for each day, so tiles flooded on an earlier day of the loop are
            // out. Only the day is replayed: the amount spent is today's. Unlike a whole-step
            // erosion, this takes only tiles with a record.
            var held = steps.Select(step => Data.TryGetIndividualErosionExcel(Id, (int)step.StepIndex, out var erosion)
                && ConquestService.IsReached(erosion.OpenConditions, day, Info.CumulatedConditionValue) ? erosion : null)
                .OfType<ConquestErosionExcelData>().DistinctBy(static erosion => erosion.Id)
                .SelectMany(erosion => Erodible(erosion.StepIndex).Where(place => RecordOf(place) != null).Select(place => (place, erosion.Id)))
                .ToList();
            for (var i = 0; i < row.IndividualErosionDailyCount && held.Count > 0; i++)
            {
                // Drawn at random from pairs of tile and erosion. A tile can be in the list under
                // more than one erosion, so all its pairs go, or it could be flooded twice on one
                // day.
                var (place, erosion) = held[call.Random.Next(held.Count)];
                held.RemoveAll(other => other.place == place);
                Erode([place], erosion);
                first ??= place;
            }
        }
        // However many days were made up for, one event is shown, at the first tile taken and with
        // the present date.
        if (first != null)
            Show(ConquestTriggerType.TileErosion, first, ConquestService.TextOf(ContentSaveDBService.GetTrimTime(call.Now)));
    }

    /// <summary>A wave has one date: the map names it by that.</summary>
    private void Erode(IEnumerable<ConquestPlace> tiles, long erosionId)
    {
        foreach (var place in tiles)
        {
            // The snapshot keeps how much had been spent when the flood came. The date is trimmed
            // the same way as the one given to Show in ErodeTiles.
            var erosion = Put(Book.Erosions, place, erosionId);
            erosion.CreateDate = ContentSaveDBService.GetTrimTime(call.Now);
            erosion.ConditionSnapshot = Info.CumulatedConditionValue;
        }
    }

    // What the player does.

    /// <summary>Asked while the enemy still stands there.</summary>
    public void Show(ConquestTriggerType type, ConquestPlace place, string? parameter = null)
    {
        // The trigger carries the unit on the tile at this moment, so a caller that is about to
        // kill it has to call Show first.
        var trigger = new ConquestEventTrigger { Type = type, Tile = place.Tile, Unit = place.Tile.Unit, Parameter = parameter };
        var known = Book.Shown.SelectMany(static map => map.Value.Select(part => (map.Key, part))).ToHashSet();
        var found = ConquestService.GetTriggeredConquestTileMapEvents(
            new ConquestCheck(trigger, place.Difficulty, place.Map, Book.Tiles, [.. Book.Objects], Book.Steps), known);
        // Only parts meant to be shown once are remembered, under the map's hash. They are passed
        // back as known the next time; the others may come again.
        foreach (var part in found.Where(static part => part.DisplayOnce))
        {
            if (!Book.Shown.TryGetValue(place.Map.TileMapHash, out var shown))
                Book.Shown[place.Map.TileMapHash] = shown = [];
            shown.Add(part.TileMapEventId);
        }
        Displays.AddRange(ConquestService.GetConquestDisplayInfosFromTileMapEvents(trigger, found));
    }

    /// <summary>The tile is the player's from now on, or better held than before.</summary>
    public ConquestTileDB Take(ConquestPlace place, IReadOnlyList<bool>? stars)
    {
        // Null stars mean all of them, as for bought land. The deeds for a new tile or a fallen
        // boss count only when there was no record yet, not when the tile is fought again.
        var record = RecordOf(place);
        if (record == null)
        {
            Book.Tiles.Add(record = new()
            {
                EventContentId = Id,
                Difficulty = place.Difficulty,
                TileUniqueId = place.Tile.TileUniqueId,
                Level = 1,
                CreateTime = call.Now,
            });
            call.Deeds.Add(MissionCompleteConditionType.Reset_ConquerTileCount, 1, 0, Id);
            call.Deeds.Add(MissionCompleteConditionType.Reset_ConquerSpecificStepTileCount, 1, place.Tile.Step, Id);
            if (place.Tile.Unit?.ConquestUnitExcel.EnemyType == ConquestEnemyType.Boss)
                call.Deeds.Add(MissionCompleteConditionType.Reset_KillConquestBoss, 1, place.Tile.Step, Id);
        }
        // Stars are only ever added. Flags of true, false, true followed by a win with false,
        // true, false end as three stars; places beyond the given list stay as they were.
        for (var i = 0; i < record.StarFlags.Count; i++)
            record.StarFlags[i] |= stars == null || (i < stars.Count && stars[i]);
        var wasWhole = record.TileState == TileState.FullyConquested;
        record.TileState = record.IsThreeStarClear ? TileState.FullyConquested : TileState.PartiallyConquested;
        place.Tile.SyncDB(record);
        // Tested only when this very call made the tile whole, so that a repeated win on a
        // finished step doesn't count the step again. The record is already updated, so the tile
        // itself passes the test.
        if (!wasWhole && Places.Where(other => other.Difficulty == place.Difficulty && other.Tile.Step == place.Tile.Step
            && other.Row.Playable && other.Row.TileType != ConquestTileType.Start)
            .All(other => RecordOf(other)?.TileState == TileState.FullyConquested))
            call.Deeds.Add(MissionCompleteConditionType.Reset_ConquerSpecificStepTileAll, 1, place.Tile.Step, Id);
        Show(ConquestTriggerType.TileConquer, place);
        // Run last, because the new record may have been the boss that held back the next step.
        OpenSteps();
        return record;
    }

    /// <summary>
    /// Marks the object dead on the book's entry and on the map, but leaves it in the book: boxes
    /// and whole-step erosions are kept from coming twice by these entries.
    /// </summary>
    public void Kill(ConquestPlace place, ConquestEventObjectDB thing)
    {
        thing.IsAlive = false;
        Changed.Add(thing);
        place.Map.SyncObject(thing);
    }

    /// <summary>What is spent here fills both gauges.</summary>
    public void Spend(IEnumerable<ParcelInfo>? cost, long times = 1)
    {
        // Charges nothing, as the caller has seen to payment. A null cost leaves both gauges
        // alone, and a parcel can fill both if both name it.
        foreach (var parcel in cost ?? [])
        {
            if (Data.TryGetCalculateRewardExcel(Id, out var settlement)
                && parcel.Key == new ParcelKeyPair(settlement.CalculateConditionParcelType, settlement.CalculateConditionParcelUniqueId))
                Info.CumulatedConditionValue += parcel.Amount * times;
            if (row.UseUnexpectedEvent && Data.TryGetUnexpectedEnemyExcel(Id, out var surprise)
                && parcel.Key == new ParcelKeyPair(surprise.ConditionType, surprise.ConditionUniqueId))
                FillGauge(surprise, parcel.Amount * times);
        }
        StageBattles.GiveAccountExp(call, cost, times);
    }

    /// <summary>Each time it is full, somebody comes; what is too much for a day is lost.</summary>
    private void FillGauge(ConquestUnexpectedEventExcelData surprise, long amount)
    {
        // With 100 needed, 80 in the gauge and 150 spent, 230 brings two enemies and leaves 30. If
        // the day allows only one more, 130 remain and are cut to 100, so the gauge stays full and
        // the next spending on a new day brings one at once.
        var gauge = Info.EventGauge + amount;
        // Surprise stands last because it changes the land; it must not run unless gauge and daily
        // limit allow it. When it finds no place it returns false, which ends the loop and keeps
        // the gauge.
        while (gauge >= surprise.ConditionAmount && Info.EventSpawnCount < surprise.DailyLimitCount && Surprise(surprise))
            gauge -= surprise.ConditionAmount;
        Info.EventGauge = (int)Math.Min(gauge, surprise.ConditionAmount);
    }

    private bool Surprise(ConquestUnexpectedEventExcelData surprise)
    {
        // Any ordinary tile within reach that has nothing alive on it will do, whether the player
        // holds it or not. Beat gives the land to the player if it was foreign.
        var free = Places.Where(place => place.Difficulty == StageDifficulty.Normal && IsStepOpen(place) && place.Row.Playable
            && place.Row.TileType == ConquestTileType.Normal && place.Map.IsReachable(place.Tile)
            && !Book.Objects.Any(thing => thing.IsAlive && place.Is(thing))).ToArray();
        if (free.Length == 0)
            return false;
        var place = free[call.Random.Next(free.Length)];
        // Left before anything is counted or put down, so a step without units costs neither the
        // gauge nor one of the day's enemies.
        if (!surprise.UnexpectedEventUnitInfoByStep.TryGetValue(place.Tile.Step, out var units) || units.Count == 0)
            return false;
        var unit = units[call.Random.Next(units.Count)].UnexpectedEventUnitId;
        Info.EventSpawnCount++;
        Put(Book.Surprises, place, unit);
        Show(ConquestTriggerType.UnexpectedEvent, place, unit.ToString(CultureInfo.InvariantCulture));
        return true;
    }

    // What is told.

    /// <summary>By step, of the ordinary difficulty.</summary>
    public Dictionary<int, ConquestStepSummary> Summaries()
    {
        // A step that the service can't sum up gets an empty summary, so that each step keeps its
        // entry. The indexes have to differ within the difficulty, since ToDictionary throws on a
        // repeat.
        var open = Book.Steps.GetValueOrDefault(StageDifficulty.Normal, -1);
        return steps.Where(static step => step.MapDifficulty == StageDifficulty.Normal).ToDictionary(static step => (int)step.StepIndex,
            step => ConquestService.CreateConquestStepSummary(Id, step.StepIndex, open, MapOf(step), Book.Tiles, Book.Objects) ?? new());
    }

    /// <summary>The next erosion of a whole step that is announced and hasn't come.</summary>
    public int? Alarm =>
        !row.UseErosion || !Data.TryGetMassErosionExcelByEventContentId(Id, out var erosions) ? null
        : erosions.MassErosionDatas.Where(erosion => !Book.Erosions.Exists(known => known.ObjectId == erosion.Id)
            && ConquestService.IsReached(erosion.AlarmConditions, DaysSince(season.OpenTime), Info.CumulatedConditionValue))
            .Select(static erosion => (int?)erosion.PhaseIndex).FirstOrDefault();
}

/// <summary>A tile with the map on which it lies.</summary>
internal sealed record ConquestPlace(StageDifficulty Difficulty, ConquestTileMap Map, ConquestTile Tile)
{
    public ConquestTileExcel Row => Tile.ConquestTileExcel;

    /// <summary>
    /// Compares both difficulty and tile id, since the same tile id may occur in more than one
    /// difficulty. It ignores IsAlive, so callers that mean only living things test that
    /// themselves.
    /// </summary>
    public bool Is(ConquestEventObjectDB thing) => thing.Difficulty == Difficulty && thing.TileUniqueId == Tile.TileUniqueId;
}
