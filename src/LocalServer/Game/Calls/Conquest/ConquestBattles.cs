/*
 * Enters and settles the battles of a conquest, against a tile's own holder as well as against
 * surprise enemies and erosions on a tile. A start request passes EnterTile or EnterObject, which
 * check that the fight is allowed, and then Enter, which picks team and guest and has StageBattles
 * enter a ConquestStageSaveDB. The matching result request goes to Settle, which accepts only the
 * entry found in Books.Stages, closes it and, on a win, hands over to TakeTile or Beat. A result
 * without a matching start is therefore refused. The handlers read land.Changed and land.Displays
 * after Settle returns, because each step of it, the spending included, may add to them.
 */
namespace Zorv.LocalServer;

/// <summary>
/// Fights for a tile: against its own holder, or against those that have come since. The entry that stands in the books tells what a
/// result is for.
/// </summary>
internal static class ConquestBattles
{
    /// <summary>
    /// Compared with EchelonSlotType in Enter: a guest with this value is listed among the entered
    /// supporters, one with any other value in the entered team.
    /// </summary>
    private const int SupportSlot = 1;

    public static void Register(GameServer server)
    {
        // A missing echelon number becomes 0. Enter looks a team up by that number only when the
        // unit has no fixed echelon.
        server.On<ConquestConquerWithBattleStartRequest, ConquestConquerWithBattleStartResponse>(static (call, request) => new()
        {
            ConquestStageSaveDB = EnterTile(call, request.EventContentId, request.Difficulty, request.TileUniqueId,
                request.EchelonNumber ?? 0, request.ClanAssistUseInfo),
        });
        server.On<ConquestMainStoryConquerWithBattleStartRequest, ConquestMainStoryConquerWithBattleStartResponse>(static (call, request) =>
            new()
            {
                ConquestStageSaveDB = EnterTile(call, request.EventContentId, request.Difficulty, request.TileUniqueId,
                    request.EchelonNumber ?? 0, request.ClanAssistUseInfo),
            });
        // The selector limits the search to Surprises, so the id of an erosion isn't found here.
        // The last argument is false, so a surprise enemy is never fought with the team stationed
        // on the tile.
        server.On<ConquestEventObjectBattleStartRequest, ConquestEventObjectBattleStartResponse>(static (call, request) => new()
        {
            ConquestStageSaveDB = EnterObject(call, request.EventContentId, static book => book.Surprises, request.ConquestObjectDBId,
                new(request.EchelonNumber, request.ClanAssistUseInfo, false)),
        });
        // Only this start lets the request choose the stationed team, by UseManageEchelon.
        server.On<ConquestErosionBattleStartRequest, ConquestErosionBattleStartResponse>(static (call, request) => new()
        {
            ConquestStageSaveDB = EnterObject(call, request.EventContentId, static book => book.Erosions, request.ConquestObjectDBId,
                new(request.EchelonNumber, request.ClanAssistUseInfo, request.UseManageEchelon)),
        });

        server.On<ConquestConquerWithBattleResultRequest, ConquestConquerWithBattleResultResponse>(static (call, request) =>
        {
            // The object id has to be null: a surprise enemy may stand on the same tile and
            // difficulty, and its battle must not be settled as one for the tile itself.
            var (land, tile) = Settle(call, request.EventContentId, request.BattleSummary, save => save.ConquestEventObjectDBId == null
                && save.TileUniqueId == request.TileUniqueId && save.Difficulty == request.Difficulty);
            // StepAfterBattle is read after Settle, since taking a tile runs OpenSteps and may
            // already have opened the next step.
            return new()
            {
                ConquestTileDB = tile,
                ConquestInfoDB = land.Info,
                ConquestEventObjectDBWrapper = land.Changed,
                DisplayInfos = land.Displays,
                StepAfterBattle = land.Book.Steps.GetValueOrDefault(request.Difficulty),
            };
        });
        server.On<ConquestMainStoryConquerWithBattleResultRequest, ConquestMainStoryConquerWithBattleResultResponse>(static (call, request) =>
        {
            var (land, tile) = Settle(call, request.EventContentId, request.BattleSummary, save => save.ConquestEventObjectDBId == null
                && save.TileUniqueId == request.TileUniqueId && save.Difficulty == request.Difficulty);
            return new()
            {
                ConquestTileDB = tile,
                ConquestInfoDB = land.Info,
                DisplayInfos = land.Displays,
                StepAfterBattle = land.Book.Steps.GetValueOrDefault(request.Difficulty),
            };
        });
        server.On<ConquestEventObjectBattleResultRequest, ConquestEventObjectBattleResultResponse>(static (call, request) =>
        {
            // The object's id alone identifies the battle. The tile is filled in only where
            // beating the enemy also won the land, see Beat.
            var (land, tile) = Settle(call, request.EventContentId, request.BattleSummary,
                save => save.ConquestEventObjectDBId == request.ConquestObjectDBId);
            return new()
            {
                ConquestTileDB = tile,
                ConquestInfoDB = land.Info,
                ConquestEventObjectDBWrapper = land.Changed,
                DisplayInfos = land.Displays,
            };
        });
        server.On<ConquestErosionBattleResultRequest, ConquestErosionBattleResultResponse>(static (call, request) =>
        {
            // The record is dropped because Beat gives none for an erosion.
            var (land, _) = Settle(call, request.EventContentId, request.BattleSummary,
                save => save.ConquestEventObjectDBId == request.ConquestObjectDBId);
            return new() { ConquestInfoDB = land.Info, ConquestEventObjectDBWrapper = land.Changed, DisplayInfos = land.Displays };
        });
    }

    /// <summary>The fighters: a team of the player's, with or without a guest, or the one that works on the tile.</summary>
    private sealed record Fighters(long Number, ClanAssistUseInfo? Guest, bool IsStationed);

    /// <summary>
    /// Checks a fight against the tile's own holder and passes it to Enter. Unknown, closed or
    /// unreachable tiles are already refused by land.Place.
    /// </summary>
    private static ConquestStageSaveDB EnterTile(ServerCall call, long eventContentId, StageDifficulty difficulty, long tileId, long number,
        ClanAssistUseInfo? guest)
    {
        var land = ConquestLand.Open(call, eventContentId);
        var place = land.Place(difficulty, tileId);
        // A tile without a unit, or with one that isn't of a default enemy type, can't be fought
        // this way; objects that came later go through EnterObject.
        if (place.Tile.Unit is not ConquestUnit unit || !ConquestService.IsDefaultEnemyType(unit.ConquestUnitExcel.EnemyType))
            throw ConquestLand.Refuse(WebAPIErrorCode.ConquestUnitNotFound, $"Nobody holds the tile {tileId}.");
        // Only a wholly taken tile of Normal difficulty is closed to another fight. A partly taken
        // one may be fought again for its missing stars, and bases and the other difficulties stay
        // open even when whole.
        if (land.RecordOf(place)?.TileState == TileState.FullyConquested && difficulty == StageDifficulty.Normal
            && place.Row.TileType != ConquestTileType.Base)
            throw ConquestLand.Refuse(WebAPIErrorCode.ConquestAlreadyConquested, $"The tile {tileId} is wholly taken.");
        // The groups before this tile's have to be cleared according to the book's records. The
        // null passed to Enter marks a fight without an object, and it ends up as the null
        // ConquestEventObjectDBId that the result handlers test.
        return ConquestService.CheckPrevGroupIdAllCleared(place.Map, difficulty, land.Book.Tiles, place.Tile, out _)
            ? Enter(call, land, place, null, new(number, guest, false))
            : throw ConquestLand.Refuse(WebAPIErrorCode.ConquestUnableToAttack, "Others have to be beaten first.");
    }

    /// <summary>
    /// Finds a living object in the list that the caller selects and enters a battle for it. Beaten
    /// objects stay in the book with IsAlive false, so the id alone isn't enough.
    /// </summary>
    private static ConquestStageSaveDB EnterObject<T>(ServerCall call, long eventContentId, Func<ConquestBook, List<T>> things, long id,
        Fighters fighters) where T : ConquestEventObjectDB
    {
        var land = ConquestLand.Open(call, eventContentId);
        var thing = things(land.Book).Find(thing => thing.ConquestObjectDBId == id && thing.IsAlive)
            ?? throw ConquestLand.Refuse(WebAPIErrorCode.ConquestObjectNotFound, $"There is no enemy {id}.");
        // Difficulty and tile come from the stored object, not from the request, and still have to
        // pass the checks of land.Place.
        return Enter(call, land, land.Place(thing.Difficulty, thing.TileUniqueId), thing, fighters);
    }

    /// <summary>
    /// The common end of both ways in: settles who fights and at what cost, then enters the battle.
    /// Entering the same fight again keeps the guest already rented for it.
    /// </summary>
    private static ConquestStageSaveDB Enter(ServerCall call, ConquestLand land, ConquestPlace place, ConquestEventObjectDB? thing,
        Fighters fighters)
    {
        var unit = place.Tile.Unit?.ConquestUnitExcel
            ?? throw ConquestLand.Refuse(WebAPIErrorCode.ConquestUnitNotFound, "No enemy stands there.");
        // Stationed throws when no fit team is there, so a null station below means that the
        // player didn't ask for one.
        var station = fighters.IsStationed ? Stationed(land, place) : null;
        // Three cases: the stationed team, no team at all when the unit brings a fixed echelon, or
        // the player's own team by number. Without a team no guest is taken either, and
        // StageBattles.Enter gets an empty list.
        var team = station != null ? station.EchelonDB
            : unit.FixedEchelonId != 0 ? null : StageBattles.Team(call, EchelonType.Conquest, fighters.Number);
        // Gives null when nothing is entered or the open battle is of another kind. It is read
        // before StageBattles.Enter is handed the new save.
        var before = call.Read(Books.Stages).Entered as ConquestStageSaveDB;
        // Another fight's entry must not lend its guest to this one. IsSame also compares the
        // object id, so the holder and a surprise enemy on one tile count as different fights.
        if (before != null && !IsSame(before))
            before = null;
        // A stationed team brings the assist stored with it, and a guest named in the request is
        // then ignored.
        var lent = station != null ? station.AssistUseInfo : fighters.Guest;
        // The order of the cases keeps the daily count right. With 2 of 3 rents used, a first
        // entry rents and makes it 3; entering the same fight again with the same guest takes the
        // one from the open save, so the limit isn't hit. A stationed team's guest comes from
        // ConquestBases and doesn't pass through Rent here.
        var guest = lent == null || team == null ? null
            : before?.AssistCharacterDB?.AssistCharacterServerId == lent.CharacterDBId ? before.AssistCharacterDB
            : station != null ? ConquestBases.Guest(call, station) : Rent(call, land, lent);
        // The price depends on the tile's record, so it may differ between a first fight and a
        // later one. It is kept in the save too, where Settle finds it as the entrance fee.
        var cost = ConquestService.EntryCost(land.RecordOf(place), place.Tile, unit, fighters.IsStationed);
        var save = StageBattles.Enter(call, ContentSaveDBFactory.CreateConquest(call.Account, unit.Id, thing?.ConquestObjectDBId, land.Id,
            place.Difficulty, place.Tile, place.Row.TileType, [cost], lent, guest, fighters.Number, call.Now, null,
            fighters.IsStationed), team == null ? [] : [team], IsSame, cost);
        save.AssistCharacterDB = guest;
        // A guest exists only where both lent and a team do, which is why lent can be used without
        // a check and why the entry 0 of the entered teams is the one to join.
        if (guest != null)
        {
            save.EchelonSlotType = lent!.EchelonSlotType;
            save.EchelonSlotIndex = lent.EchelonSlotIndex;
            var book = call.Change(Books.Stages);
            (save.EchelonSlotType == SupportSlot ? book.EnteredSupporters : book.EnteredTeams[0]).Add(guest.AssistCharacterServerId);
        }
        return save;

        // Two tiles may have the same holder.
        bool IsSame(ConquestStageSaveDB open) => open.EventContentId == land.Id && open.Difficulty == place.Difficulty
            && open.TileUniqueId == place.Tile.TileUniqueId && open.ConquestEventObjectDBId == thing?.ConquestObjectDBId
            && open.UseManageEchelon == fighters.IsStationed;
    }

    /// <summary>
    /// Gives the team working on this tile. It refuses when no team is there, when the entry has no
    /// echelon, or when the duty check returns anything but None.
    /// </summary>
    private static ConquestEchelonDB Stationed(ConquestLand land, ConquestPlace place) =>
        land.Book.Teams.Find(team => ConquestBases.IsAt(team, place)) is { EchelonDB: EchelonDB team } station
        && EchelonDBService.CheckDutyAvailableEchelon(team) == WebAPIErrorCode.None ? station
            : throw ConquestLand.Refuse(WebAPIErrorCode.ConquestCannotUseManageEchelon, "No team there can fight.");

    /// <summary>
    /// Takes a helper for a battle against the daily limit. With an AssistCount of 3, the counts 0,
    /// 1 and 2 pass and 3 is refused; the ConquestLand constructor sets the count back on a new
    /// day.
    /// </summary>
    private static AssistCharacterDB Rent(ServerCall call, ConquestLand land, ClanAssistUseInfo wanted)
    {
        if (land.Info.TodayConquestRentCount >= land.Row.AssistCount)
            throw ConquestLand.Refuse(WebAPIErrorCode.ConquestMaxAssistCountReached, "Nobody else helps today.");
        land.Info.TodayConquestRentCount++;
        return AssistCalls.Rent(call, wanted, EchelonType.EventContent);
    }

    // Results.

    private static (ConquestLand Land, ConquestTileDB? Tile) Settle(ServerCall call, long eventContentId, BattleSummary? summary,
        Func<ConquestStageSaveDB, bool> isMeant)
    {
        // OpenLate instead of Open, so that a battle entered in time can still be settled once the
        // event is no longer playable.
        const WebAPIErrorCode Refusal = WebAPIErrorCode.ConquestInvalidSaveData;
        var land = ConquestLand.OpenLate(call, eventContentId);
        // The entered save has to be a conquest's, of this event, and the one the handler means.
        // Its StageUniqueId then leads to the unit, whose row gives the battle time, the exp and
        // the reward.
        if (call.Read(Books.Stages).Entered is not ConquestStageSaveDB entered || entered.EventContentId != eventContentId
            || !isMeant(entered) || !ConquestLand.Data.TryGetUnitExcel(entered.StageUniqueId, out var unit))
            throw ConquestLand.Refuse(Refusal, "No such battle was entered.");
        // Closing comes before the win is looked at, so a lost battle is closed as well. The
        // summary is treated as present from here on.
        var save = StageBattles.Close<ConquestStageSaveDB>(call, summary, unit.BattleDuration, Refusal);
        // A defeat ends here: no tile, no reward, and nothing added to the gauges.
        if (!summary!.IsPlayerWin)
            return (land, null);
        // Searches Places directly instead of calling land.Place, whose checks on step and reach
        // were made on entry.
        var place = land.Places.FirstOrDefault(place => place.Difficulty == save.Difficulty && place.Tile.TileUniqueId == save.TileUniqueId)
            ?? throw ConquestLand.Refuse(WebAPIErrorCode.ConquestDataNotFound, $"There is no tile {save.TileUniqueId}.");
        var thing = save.ConquestEventObjectDBId is long id ? land.Book.Objects.FirstOrDefault(thing => thing.ConquestObjectDBId == id) : null;
        // A battle without an object is for the tile itself. Either way the map is updated before
        // the fee is counted below.
        var record = thing == null ? TakeTile(call, land, place, unit, summary) : Beat(call, land, place, unit, thing);
        // Comes after the change of land because Spend may bring a surprise enemy, which is placed
        // on the map as it stands after the win. The tile of an object just beaten is free again
        // by then.
        land.Spend(save.StageEntranceFee);
        StageBattles.GiveStudentsExp(call, summary, unit.TacticRewardExp);
        StageBattles.CountVictory(call, summary);
        // Seconds are rounded up, so a win after 61.2 seconds counts as 62 and never as faster
        // than it was.
        call.Deeds.Add(MissionCompleteConditionType.Reset_ClearEventConquestTileTimeLimitFromSecond,
            (long)Math.Ceiling(summary.EndTime.TotalSeconds), place.Row.Id, land.Id);
        return (land, record);
    }

    /// <summary>
    /// Records a win over the tile's holder and pays for what is new about it: the first win, and
    /// the moment all stars are there.
    /// </summary>
    private static ConquestTileDB TakeTile(ServerCall call, ConquestLand land, ConquestPlace place, ConquestUnitExcel unit,
        BattleSummary summary)
    {
        var before = land.RecordOf(place);
        // Copied into values before land.Take, which changes the same record in place. Read
        // afterwards, before.IsThreeStarClear would already show the new state and the three-star
        // reward would be missed.
        var (isFirst, hadAll) = (before == null, before?.IsThreeStarClear == true);
        var team = summary.Group01Summary!;
        // Take adds the stars of this win to the earlier ones, so they can be collected over
        // several fights.
        var record = land.Take(place, ConquestService.GetStars(unit, summary.IsPlayerWin, summary.EndTime, team.Heroes.Count, team.AliveCount));
        // A first win that leaves a star open gives (true, false), a later one that completes the
        // stars (false, true), and a perfect first win (true, true).
        Give(call, unit.ConquestRewardId, ConquestService.GetBattleRewardTags(isFirst, !hadAll && record.IsThreeStarClear));
        // A base pays its tile's own reward on top of the unit's, once, with the first win.
        if (isFirst && place.Row.TileType == ConquestTileType.Base)
            Give(call, place.Row.ConquestRewardId, [RewardTag.FirstClear]);
        return record;
    }

    /// <summary>What has come goes. Foreign land with an enemy that came by surprise is the player's; the flood leaves it as it was.</summary>
    private static ConquestTileDB? Beat(ServerCall call, ConquestLand land, ConquestPlace place, ConquestUnitExcel unit,
        ConquestEventObjectDB thing)
    {
        // Without stars Take sets all of them, so land won from a surprise enemy is wholly taken
        // at once. Land already held, and land freed from an erosion, gives null.
        var record = thing is ConquestUnexpectedEnemyDB && land.RecordOf(place) == null ? land.Take(place, null) : null;
        // Has to come before Kill, since the trigger that Show builds carries the unit standing on
        // the tile.
        if (thing is ConquestErosionDB)
            land.Show(unit.EnemyType == ConquestEnemyType.MassErosion ? ConquestTriggerType.MassErosionEnd : ConquestTriggerType.TileErosionEnd,
                place);
        land.Kill(place, thing);
        // Neither a first clear nor a three-star clear is claimed, as beating an object earns no
        // stars.
        Give(call, unit.ConquestRewardId, ConquestService.GetBattleRewardTags(false, false));
        return record;
    }

    private static void Give(ServerCall call, long rewardId, RewardTag[] tags) =>
        call.Ledger.Give(ConquestService.GetConquestRewardByTags(rewardId, tags)?.Select(ConquestService.ToParcel));
}
