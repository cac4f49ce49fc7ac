/*
 * Carries a room through its life in Books.TimeAttack. Create adds it, Enter notes the room in
 * Fighting and the helper in Borrowed, and End checks the reported battle against both before it
 * adds it to the room's history. Close pays the room and updates the season's best; it is reached
 * from End when the room is played out, from GiveUp, and from Visit when the time has run out.
 * Sweep needs no battle: it pays out a room of today again for more tickets.
 */
namespace Zorv.LocalServer;

/// <summary>
/// The time-attack dungeon. A ticket opens a room for a few battles, each with other students; when the last is fought, the room is given
/// up or its time is over, it pays for all points together, once.
/// </summary>
internal static class TimeAttackCalls
{
    public static void Register(GameServer server)
    {
        // This only reads: a room whose time is over is still reported here, and closing it is
        // left to Visit or GiveUp.
        server.On<TimeAttackDungeonLoginRequest, TimeAttackDungeonLoginResponse>(static (call, _) =>
            new() { PreviousRoomDB = call.Read(Books.TimeAttack).Rooms.Find(static room => room.IsOpened) });
        server.On<TimeAttackDungeonLobbyRequest, TimeAttackDungeonLobbyResponse>(Visit);
        server.On<TimeAttackDungeonCreateBattleRequest, TimeAttackDungeonCreateBattleResponse>(Create);
        server.On<TimeAttackDungeonEnterBattleRequest, TimeAttackDungeonEnterBattleResponse>(Enter);
        server.On<TimeAttackDungeonEndBattleRequest, TimeAttackDungeonEndBattleResponse>(End);
        server.On<TimeAttackDungeonGiveUpRequest, TimeAttackDungeonGiveUpResponse>(GiveUp);
        server.On<TimeAttackDungeonSweepRequest, TimeAttackDungeonSweepResponse>(Sweep);
    }

    /// <summary>
    /// Create and Sweep need a season that runs now. Visit asks for the current or last one
    /// instead, so the lobby can show a best record between seasons, too.
    /// </summary>
    private static TimeAttackDungeonSeasonInfo Season(ServerCall call) =>
        DataManager.Need<TimeAttackDungeonData>().GetCurrentSeasonInfo(call.Now)
        ?? throw new GameError(WebAPIErrorCode.TimeAttackDungeonNotOpen, "No season is open.");

    /// <summary>A room whose time is over pays at the next visit.</summary>
    private static TimeAttackDungeonLobbyResponse Visit(ServerCall call, TimeAttackDungeonLobbyRequest request)
    {
        var answer = new TimeAttackDungeonLobbyResponse();
        if (call.Read(Books.TimeAttack).Rooms.Find(room => room.IsOpened && room.IsTimeOut(call.Now)) is TimeAttackDungeonRoomDB over)
        {
            (answer.AchieveSeasonBestRecord, answer.SeasonBestRecord) = Close(call, over);
            answer.PreviousRoomDB = over;
        }
        else if (DataManager.Need<TimeAttackDungeonData>().GetCurrentOrLastSeasonInfo(call.Now) is TimeAttackDungeonSeasonInfo season)
        {
            // A season without a record yet shows 0.
            answer.SeasonBestRecord = call.Read(Books.TimeAttack).Best.GetValueOrDefault(season.Id);
        }
        // Only those of today can still be played, swept or looked at.
        answer.RoomDBs = call.Read(Books.TimeAttack).Rooms.Where(room => room.IsOpened || TimeService.IsSameDay(room.CreateDate, call.Now))
            .ToDictionary(static room => room.RoomId);
        return answer;
    }

    private static TimeAttackDungeonCreateBattleResponse Create(ServerCall call, TimeAttackDungeonCreateBattleRequest request)
    {
        // The season is asked for first, so no ticket is taken while none is open.
        var season = Season(call);
        var rooms = call.Change(Books.TimeAttack).Rooms;
        // Practice rooms count as well, and so does an open room whose time is over: it stands in
        // the way until Visit or GiveUp has closed it.
        if (rooms.Exists(static room => room.IsOpened))
            throw new GameError(WebAPIErrorCode.TimeAttackDungeonRoomAlreadyExists, "A room is open already.");
        // Practice costs no ticket, and in return Close gives it neither rewards nor a record.
        if (!request.IsPractice)
            call.Ledger.Pay([TimeAttackDungeonData.EnterParcelInfo]);
        // No open room can be lost here, since the check above has thrown for one. The season's
        // best is kept apart in Best and outlives the rooms.
        rooms.RemoveAll(room => !TimeService.IsSameDay(room.CreateDate, call.Now));
        var room = new TimeAttackDungeonRoomDB
        {
            AccountId = call.Account,
            SeasonId = season.Id,
            RoomId = call.NextNumber(),
            CreateDate = call.Now,
            IsPractice = request.IsPractice,
            SweepHistoryDates = [],
            BattleHistoryDBs = [],
        };
        rooms.Add(room);
        return new() { RoomDB = room };
    }

    /// <summary>
    /// Finds a room that is not closed, whether or not its time is over. GiveUp relies on that, so
    /// that a late room can still be closed and paid.
    /// </summary>
    private static TimeAttackDungeonRoomDB OpenRoom(ServerCall call, long id)
    {
        var room = call.Read(Books.TimeAttack).Rooms.Find(room => room.RoomId == id)
            ?? throw new GameError(WebAPIErrorCode.TimeAttackDungeonRoomNotExist, $"There is no room {id}.");
        return room.IsOpened ? room : throw new GameError(WebAPIErrorCode.TimeAttackDungeonRoomAlreadyClosed, $"The room {id} is closed.");
    }

    /// <summary>
    /// Adds the limits of time and of plays to OpenRoom. Enter and End both ask it, so a battle
    /// entered in time is refused if it is reported after the room's time is over.
    /// </summary>
    private static TimeAttackDungeonRoomDB PlayableRoom(ServerCall call, long id)
    {
        var room = OpenRoom(call, id);
        if (room.IsTimeOut(call.Now))
            throw new GameError(WebAPIErrorCode.TimeAttackDungeonRoomTimeOut, $"The time of room {id} is over.");
        return room.IsPlayCountOver
            ? throw new GameError(WebAPIErrorCode.TimeAttackDungeonRoomPlayCountOver, $"The room {id} is played out.") : room;
    }

    private static TimeAttackDungeonEnterBattleResponse Enter(ServerCall call, TimeAttackDungeonEnterBattleRequest request)
    {
        var room = PlayableRoom(call, request.RoomId);
        // Only battles in the history count: a helper taken along to a battle that was never
        // finished doesn't use up the room's one loan.
        if (request.AssistUseInfo != null && room.BattleHistoryDBs?.Exists(static battle => battle.IsAssistUsed()) == true)
            throw new GameError(WebAPIErrorCode.ClanAssistAlreadyUsedInTimeAttackDungeonRoom, "One student a room may be borrowed.");
        var book = call.Change(Books.TimeAttack);
        // This has to be read before Fighting and Borrowed are overwritten below. A helper noted
        // for another room is not taken over.
        var before = book.Fighting == room.RoomId ? book.Borrowed : null;
        book.Fighting = room.RoomId;
        // Cleared first, so that an entry without a helper drops the one from an earlier try.
        book.Borrowed = null;
        // End uses this to choose the list the helper is recorded in, and to know whether the
        // helper must appear among the reported heroes. Without a helper it is false.
        book.IsBorrowedForSupport = request.AssistUseInfo?.EchelonSlotType == 1;
        // A battle that is begun anew isn't paid for again.
        if (request.AssistUseInfo is ClanAssistUseInfo wanted)
            book.Borrowed = before?.AssistCharacterServerId == wanted.CharacterDBId ? before
                : AssistCalls.Rent(call, wanted, EchelonType.TimeAttack);
        return new() { AssistCharacterDB = book.Borrowed };
    }

    private static TimeAttackDungeonEndBattleResponse End(ServerCall call, TimeAttackDungeonEndBattleRequest request)
    {
        var book = call.Change(Books.TimeAttack);
        var room = PlayableRoom(call, request.RoomId);
        // The summary's stage must lead to an entry that the room's own season lists. If the
        // season isn't found, the expression gives null, and the comparison with true refuses that
        // as well.
        var dungeons = DataManager.Need<TimeAttackDungeonData>();
        // The entry doesn't name the difficulty; the season knows which there are.
        if (book.Fighting != room.RoomId || request.Summary is not BattleSummary summary
            || !dungeons.TryGetTimeAttackDungeonGeasInfo(summary.StageId, out var geas)
            || dungeons.GetTimeAttackDungeonSeasonInfo(room.SeasonId)?.DifficultyGeasIds.Contains(geas.Id) != true)
            throw new GameError(WebAPIErrorCode.TimeAttackDungeonInvalidData, "No such battle was entered.");
        var team = StageBattles.Team(call, EchelonType.TimeAttack, request.EchelonId);
        // The students of this room's earlier battles; one of them in the team is enough to refuse
        // the report.
        var used = room.GetUsedCharacterDBIds().ToHashSet();
        List<long> sent = [.. team.BattleCharacterServerIds];
        // A helper in a main slot belongs to the expected heroes, one for support doesn't. With a
        // team of 11 and 12 and helper 90, the report must name 11, 12 and 90, or just 11 and 12
        // for support. Both sides are sorted, so order doesn't matter, but a missing, extra or
        // doubled id fails.
        if (book is { Borrowed: AssistCharacterDB guest, IsBorrowedForSupport: false })
            sent.Add(guest.AssistCharacterServerId);
        if (team.AllCharacterWithoutTSSServerIds.Exists(used.Contains)
            || summary.Group01Summary?.Heroes.Select(static hero => hero.ServerId).Order().SequenceEqual(sent.Order()) != true)
            throw new GameError(WebAPIErrorCode.TimeAttackDungeonInvalidData, "That team can't have fought there.");
        // With this cleared, the same battle can't be reported twice; the next report needs a new
        // Enter.
        book.Fighting = 0;
        var battle = new TimeAttackDungeonBattleHistoryDB { DungeonType = geas.DungeonType, GeasId = geas.Id, EndFrame = summary.EndFrame };
        battle.MainCharacterDBs.AddRange(Fighters(call, team.MainSlotServerIds));
        battle.SupportCharacterDBs.AddRange(Fighters(call, team.SupportSlotServerIds));
        if (book.Borrowed is AssistCharacterDB helper)
        {
            (book.IsBorrowedForSupport ? battle.SupportCharacterDBs : battle.MainCharacterDBs).Add(new(helper, helper.WeaponDB));
            book.Borrowed = null;
            // The player's fee was paid at the entry, whose answer has no place for the purse.
            call.Ledger.TellPurse();
        }
        // Points need a win and at least one frame. Any other battle still goes into the history
        // below, without points.
        if (summary.IsPlayerWin && summary.EndFrame > 0)
        {
            battle.DefaultPoint = geas.ClearDefaultPoint;
            battle.ClearTimePoint = PointsForTime(geas, summary.EndTime);
            StageBattles.CountVictory(call, summary);
        }
        (room.BattleHistoryDBs ??= []).Add(battle);
        // The answer holds the room itself, so the RewardDate that Close sets below shows in it
        // too.
        var answer = new TimeAttackDungeonEndBattleResponse
        {
            RoomDB = room,
            DefaultPoint = battle.DefaultPoint,
            TimePoint = battle.ClearTimePoint,
            TotalPoint = battle.TotalPoint
        };
        // The lobby has no button for a room that is played out.
        if (room.IsPlayCountOver)
            Close(call, room);
        return answer;
    }

    /// <summary>
    /// Ids of 0 are left out, and a student without a bound weapon gets null for it. The sequence
    /// is lazy and runs in End's AddRange.
    /// </summary>
    private static IEnumerable<TimeAttackDungeonCharacterDB> Fighters(ServerCall call, List<long> ids) =>
        ids.Where(static id => id != 0)
        .Select(id => new TimeAttackDungeonCharacterDB(call.Ledger.Character(id), call.Read(Books.Weapons)
            .Find(weapon => weapon.BoundCharacterServerId == id)));

    /// <summary>All of them for a battle without length, none for one that took the whole time.</summary>
    private static long PointsForTime(TimeAttackDungeonGeasInfo geas, TimeSpan time)
    {
        // BattleDuration is in milliseconds. With a duration of 180000, a weight of 1000 and a
        // time of 45 s, 135000 are left and 1000 * 135000 / 180000 gives 750. Multiplying comes
        // first because the whole-number division would otherwise cut the share to 0. A time
        // beyond the duration counts as nothing left.
        var left = Math.Max(0, geas.BattleDuration - (long)time.TotalMilliseconds);
        return geas.BattleDuration <= 0 ? 0 : geas.ClearTimeWeightPoint * left / geas.BattleDuration;
    }

    private static TimeAttackDungeonGiveUpResponse GiveUp(ServerCall call, TimeAttackDungeonGiveUpRequest request)
    {
        var room = OpenRoom(call, request.RoomId);
        var (isBest, best) = Close(call, room);
        return new() { RoomDB = room, AchieveSeasonBestRecord = isBest, SeasonBestRecord = best };
    }

    /// <summary>
    /// Ends a room and pays it. Callers must pass one that is still open, because nothing here asks
    /// whether it was paid before.
    /// </summary>
    private static (bool IsBest, long Best) Close(ServerCall call, TimeAttackDungeonRoomDB room)
    {
        var book = call.Change(Books.TimeAttack);
        room.RewardDate = call.Now;
        // A battle begun in this room can't be reported any more.
        if (book.Fighting == room.RoomId)
            book.Fighting = 0;
        var best = book.Best.GetValueOrDefault(room.SeasonId);
        if (room.IsPractice)
            return (false, best);
        call.Ledger.Give(Rewards(room));
        // The rewards are given above, so a room below the record pays as well. Equalling the
        // record is no new best: with a best of 500, a sum of 500 returns false and 501 is stored.
        if (room.TotalPointSum <= best)
            return (false, best);
        book.Best[room.SeasonId] = room.TotalPointSum;
        return (true, room.TotalPointSum);
    }

    /// <summary>
    /// Without points the reward table isn't asked at all. Close and each run of Sweep use this, so
    /// a repeated room pays by the same sum as the first time.
    /// </summary>
    private static List<ParcelInfo> Rewards(TimeAttackDungeonRoomDB room) =>
        room.TotalPointSum == 0 ? []
        : DataManager.Need<TimeAttackDungeonData>().GetRewardsFromTotalPointSum(room.SeasonId, room.TotalPointSum);

    /// <summary>Today's best room once more, as often as there are tickets.</summary>
    private static TimeAttackDungeonSweepResponse Sweep(ServerCall call, TimeAttackDungeonSweepRequest request)
    {
        // Called only for its exception; the season itself isn't needed.
        Season(call);
        var rooms = call.Change(Books.TimeAttack).Rooms;
        // The upper bound keeps the int counter below in range. A bad count, an open room and a
        // day without a room to repeat share one error.
        if (request.SweepCount is < 1 or > int.MaxValue || rooms.Exists(static room => room.IsOpened)
            || TimeAttackDungeonRoomDB.FindTodayBestScoreRoomDBForSweep(call.Now, rooms) is not TimeAttackDungeonRoomDB room)
            throw new GameError(WebAPIErrorCode.TimeAttackDungeonInvalidRequest, "There is nothing to repeat.");
        call.Ledger.Pay([TimeAttackDungeonData.EnterParcelInfo], request.SweepCount);
        var runs = new List<List<ParcelInfo>>();
        for (var i = 0; i < request.SweepCount; i++)
        {
            // Each run leaves a date in the room, so three tickets add three. The season's best
            // isn't touched, as the points are not new.
            runs.Add(call.Ledger.Give(Rewards(room)));
            (room.SweepHistoryDates ??= []).Add(call.Now);
        }
        return new() { Rewards = runs, RoomDB = room };
    }
}
