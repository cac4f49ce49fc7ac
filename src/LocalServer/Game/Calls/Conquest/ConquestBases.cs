/*
 * Serves the bases of an event's conquest map: raising them, manning them and working them for
 * rewards. Each handler opens the ConquestLand of the event, and all but Normalize go through
 * Base, which lets only fully held bases pass. Teams are kept in land.Book.Teams, matched to a
 * base by difficulty and tile; Deploy writes them, and Manage reads them for the school bonus. The
 * land also gathers the changed objects and displays for the answer, so Show and Spend have to run
 * before the answer is built.
 */
namespace Zorv.LocalServer;

/// <summary>Bases: raised for more, and manned by students that work there.</summary>
internal static class ConquestBases
{
    /// <summary>
    /// The length of each slot list. Slots refuses longer lists and fills shorter ones with 0,
    /// which stands for an empty slot.
    /// </summary>
    private const int MainSlots = 4, SupportSlots = 2;

    public static void Register(GameServer server)
    {
        server.On<ConquestUpgradeBaseRequest, ConquestUpgradeBaseResponse>(Raise);
        server.On<ConquestConquerDeployEchelonRequest, ConquestConquerDeployEchelonResponse>(Deploy);
        server.On<ConquestNormalizeEchelonRequest, ConquestNormalizeEchelonResponse>(Normalize);
        server.On<ConquestManageBaseRequest, ConquestManageBaseResponse>(Manage);
    }

    /// <summary>A base that is wholly the player's.</summary>
    private static (ConquestPlace Place, ConquestTileDB Record) Base(ConquestLand land, StageDifficulty difficulty, long tileId)
    {
        var place = land.Place(difficulty, tileId);
        // Lands of the main story are refused here, whatever the type of their tiles.
        if (land.IsMainStory || place.Row.TileType != ConquestTileType.Base)
            throw ConquestLand.Refuse(WebAPIErrorCode.ConquestInvalidTileType, $"The tile {tileId} is no base.");
        // A tile without a record fails the pattern just as one without three stars does, and
        // erosion shuts a base that was fully taken before.
        return land.RecordOf(place) is { IsThreeStarClear: true } record && !land.IsEroded(place) ? (place, record)
            : throw ConquestLand.Refuse(WebAPIErrorCode.ConquestNotFullyConquested, $"The base {tileId} isn't wholly taken.");
    }

    private static ConquestUpgradeBaseResponse Raise(ServerCall call, ConquestUpgradeBaseRequest request)
    {
        var land = ConquestLand.Open(call, request.EventContentId);
        var (place, record) = Base(land, request.Difficulty, request.TileUniqueId);
        // The cost is that of the level held now, so it is worked out before the level rises. Null
        // means the top was reached, and the throw comes before any payment.
        ParcelInfo[] cost = [ConquestService.UpgradeCost(place.Row, record.Level)
            ?? throw ConquestLand.Refuse(WebAPIErrorCode.ConquestMaxUpgrade, "The base can't be raised further.")];
        call.Ledger.Pay(cost);
        record.Level++;
        // The place holds a tile of its own, which is synced with the raised record before the
        // place is handed to Show.
        place.Tile.SyncDB(record);
        // The tag is chosen by the new level: a rise from 1 to 2 gives the rewards tagged for 2.
        var rewards = call.Ledger.Give(ConquestService.GetConquestRewardByTags(place.Row.ConquestRewardId,
            [ConquestService.GetUpgradeBaseRewardTag(record.Level)])?.Select(ConquestService.ToParcel));
        land.Show(ConquestTriggerType.TileUpgrade, place);
        land.Spend(cost);
        call.Deeds.Add(MissionCompleteConditionType.Reset_UpgradeConquestBaseTileCount, 1, record.Level, land.Id);
        return new()
        {
            UpgradeRewards = rewards,
            ConquestTileDB = record,
            ConquestInfoDB = land.Info,
            ConquestEventObjectDBWrapper = land.Changed,
            DisplayInfos = land.Displays,
        };
    }

    // Teams.

    /// <summary>A student that comes leaves the base at which she has worked.</summary>
    private static ConquestConquerDeployEchelonResponse Deploy(ServerCall call, ConquestConquerDeployEchelonRequest request)
    {
        var land = ConquestLand.Open(call, request.EventContentId);
        var (place, _) = Base(land, request.Difficulty, request.TileUniqueId);
        var station = land.Book.Teams.Find(team => IsAt(team, place));
        // A base keeps the number of its echelon. Otherwise the next one is taken: with two teams
        // listed, the newcomer becomes 3.
        var number = station?.EchelonDB?.EchelonNumber ?? land.Book.Teams.Count + 1;
        // The echelon is built anew, so only the slots and the leader are taken from the request,
        // each after a check.
        var team = new EchelonDB { AccountServerId = call.Account, EchelonType = EchelonType.ConquestManage, EchelonNumber = number };
        team.MainSlotServerIds.AddRange(Slots(call, request.EchelonDB?.MainSlotServerIds, MainSlots, SquadType.Main));
        team.SupportSlotServerIds.AddRange(Slots(call, request.EchelonDB?.SupportSlotServerIds, SupportSlots, SquadType.Support));
        // Empty slots are dropped first, or two zeros would look like the same student placed
        // twice.
        var students = team.BattleCharacterServerIds.Concat(team.SupportSlotServerIds).Where(static id => id != 0).ToArray();
        if (students.Distinct().Count() != students.Length)
            throw ConquestLand.Refuse(WebAPIErrorCode.ConquestEchelonNotFound, "That is no team.");
        // The wanted leader counts only if she stands in a main slot. Otherwise the first filled
        // main slot leads, and with none filled the leader stays 0.
        team.LeaderServerId = request.EchelonDB is EchelonDB sent && team.MainSlotServerIds.Contains(sent.LeaderServerId) ? sent.LeaderServerId : 0;
        if (team.LeaderServerId == 0)
            team.LeaderServerId = team.MainSlotServerIds.Find(static id => id != 0);
        // Null is allowed only when no help was asked for; help that can't be found is refused.
        var guest = request.ClanAssistUseInfo == null ? null : AssistCalls.Find(call, request.ClanAssistUseInfo, EchelonType.EventContent)
            ?? throw ConquestLand.Refuse(WebAPIErrorCode.ClanAssistNotValidUse, "Nobody lends that student.");
        // A guest helps at one base at a time. This base is left out of the search, so the same
        // team can be sent again.
        if (guest != null && land.Book.Teams.Exists(other => other != station && GuestOf(other) == guest.AssistCharacterServerId))
            throw ConquestLand.Refuse(WebAPIErrorCode.ClanAssistNotValidUse, "That student helps at another base.");
        // Compares who works there, not where: students 1 and 2 swapping slots cost no change,
        // while a new student or guest does. Having no guest is 0 on both sides. It runs before
        // anything is stored, so a refusal leaves the teams as they were.
        if (!students.Append(guest?.AssistCharacterServerId ?? 0).ToHashSet().SetEquals(Members(station).Append(GuestOf(station))))
            CountChange(land);
        if (station == null)
            land.Book.Teams.Add(station = new()
            {
                EventContentId = land.Id,
                Difficulty = place.Difficulty,
                TileUniqueId = place.Tile.TileUniqueId,
            });
        station.EchelonDB = team;
        // Cleared first, so that a former guest doesn't stay on when the new team has none.
        station.ResetAssist();
        if (guest != null)
            station.SetAssist(request.ClanAssistUseInfo!, guest);
        var changed = new List<ConquestEchelonDB> { station };
        // Teams that lose a student to this one go into the answer as well, and their loss isn't
        // counted as another change. Members is empty without an echelon, so those that pass have
        // one.
        foreach (var other in land.Book.Teams.Where(other => other != station && Members(other).Intersect(students).Any()))
        {
            Leave(other.EchelonDB!.MainSlotServerIds, students);
            Leave(other.EchelonDB.SupportSlotServerIds, students);
            changed.Add(other);
        }
        return new() { ConquestEchelonDBs = changed, ConquestInfoDB = land.Info };
    }

    private static void CountChange(ConquestLand land)
    {
        // A limit of 0 or less means none. With a limit of 3, the third change passes at a count
        // of 2 and the fourth is refused.
        if (land.Row.ManageUnitChange > 0 && land.Info.EchelonChangeCount >= land.Row.ManageUnitChange)
            throw ConquestLand.Refuse(WebAPIErrorCode.ConquestEchelonChangedCountMax, "No more changes today.");
        land.Info.EchelonChangeCount++;
    }

    private static void Leave(List<long> slots, long[] students)
    {
        // Slots are set to 0 rather than removed, so the others keep their places.
        for (var i = 0; i < slots.Count; i++)
            if (students.Contains(slots[i]))
                slots[i] = 0;
    }

    public static bool IsAt(ConquestEchelonDB team, ConquestPlace place) =>
        team.Difficulty == place.Difficulty && team.TileUniqueId == place.Tile.TileUniqueId;

    /// <summary>
    /// A missing team or echelon counts as one without members, which spares callers the test.
    /// </summary>
    private static IEnumerable<long> Members(ConquestEchelonDB? team) => team?.EchelonDB == null ? []
        : team.EchelonDB.MainSlotServerIds.Concat(team.EchelonDB.SupportSlotServerIds).Where(static id => id != 0);

    private static long GuestOf(ConquestEchelonDB? team) => team?.AssistUseInfo?.CharacterDBId ?? 0;

    /// <summary>Own students, each in a place that suits her.</summary>
    private static IEnumerable<long> Slots(ServerCall call, List<long>? sent, int count, SquadType squad)
    {
        var own = call.Read(Books.Characters);
        // A missing list passes both tests and becomes a row of empty slots. Each id other than 0
        // must be an owned student whose squad type fits. There is no yield in this method, so the
        // check runs at the call.
        if (sent?.Count > count || sent?.Exists(id => id != 0 && (own.Find(student => student.ServerId == id) is not CharacterDB student
            || !DataManager.Need<CharacterData>().TryGetCharacterData(student.UniqueId, out var row) || row.SquadType != squad)) == true)
            throw ConquestLand.Refuse(WebAPIErrorCode.ConquestEchelonNotFound, "That team can't be like that.");
        // Fills up to the fixed length: a list with only 7 and a count of 4 becomes 7, 0, 0, 0.
        return (sent ?? []).Concat(new long[count]).Take(count);
    }

    private static ConquestNormalizeEchelonResponse Normalize(ServerCall call, ConquestNormalizeEchelonRequest request)
    {
        var land = ConquestLand.Open(call, request.EventContentId);
        var place = land.Place(request.Difficulty, request.TileUniqueId);
        // Base isn't asked here, so a team can be normalised even while its base isn't wholly
        // held.
        var team = land.Book.Teams.Find(team => IsAt(team, place))
            ?? throw ConquestLand.Refuse(WebAPIErrorCode.ConquestEchelonNotFound, "Nobody works there.");
        // A guest who can't be found any more is dropped quietly, whereas Guest refuses the
        // request in that case.
        if (team.AssistUseInfo != null && AssistCalls.Find(call, team.AssistUseInfo, EchelonType.EventContent) == null)
            team.ResetAssist();
        return new() { ConquestEchelonDB = team };
    }

    /// <summary>The student that helps there, if one does and can still be had.</summary>
    public static AssistCharacterDB? Guest(ServerCall call, ConquestEchelonDB team) =>
        team.AssistUseInfo == null ? null : AssistCalls.Find(call, team.AssistUseInfo, EchelonType.EventContent)
            ?? throw ConquestLand.Refuse(WebAPIErrorCode.ClanAssistCharacterChanged, "The student who helped there has gone.");

    // Work.

    private static ConquestManageBaseResponse Manage(ServerCall call, ConquestManageBaseRequest request)
    {
        var land = ConquestLand.Open(call, request.EventContentId);
        var (place, _) = Base(land, request.Difficulty, request.TileUniqueId);
        var row = place.Row;
        // A count below 1 would do nothing, and a tile whose price is below 1 can't be worked.
        if (request.ManageCount < 1 || row.ManageCostAmount < 1)
            throw ConquestLand.Refuse(WebAPIErrorCode.ConquestDataNotFound, "That can't be done.");
        var team = land.Book.Teams.Find(team => IsAt(team, place));
        // A base can be worked without a team, only without helpers. Guest is called just for its
        // refusal, before anything is paid.
        if (team != null)
            Guest(call, team);
        ParcelInfo[] cost = [new(row.ManageCostType, row.ManageCostId, row.ManageCostAmount)];
        // All runs are paid at once and up front: a price of 10 and a count of 3 take 30.
        call.Ledger.Pay(cost, request.ManageCount);
        ConquestLand.Data.TryGetConquestGroupBonus(row.GroupBonusId, out var bonus);
        var helpers = bonus?.CountHelpers(SchoolsOf(call, team)) ?? 0;
        // ToList settles the rewards once, so each run starts from the same list.
        var rewards = ConquestService.GetConquestRewardByTags(row.ConquestRewardId, ConquestService.GetManageRewardTags())?
            .Select(ConquestService.ToParcel).ToList() ?? [];
        // Both lists get one entry per run, so the extras at an index belong to the run at that
        // index.
        var (runs, extras) = (new List<List<ParcelInfo>>(), new List<List<ParcelInfo>>());
        for (var i = 0; i < request.ManageCount; i++)
        {
            var given = call.Ledger.Give(rewards);
            runs.Add(given);
            // The bonus is worked out from what the ledger says was given, not from the planned
            // rewards. Rewards without a bonus yield null and are dropped.
            extras.Add(call.Ledger.Give(given.Select(reward => ConquestService.GetManageBonus(bonus, helpers, reward)).OfType<ParcelInfo>()));
        }
        land.Spend(cost, request.ManageCount);
        return new()
        {
            ClearParcels = runs,
            ConquerBonusParcels = extras,
            BonusParcels = [],
            ConquestInfoDB = land.Info,
            ConquestEventObjectDBWrapper = land.Changed,
            DisplayInfos = land.Displays,
        };
    }

    /// <summary>
    /// One school per worker, repeated when several share it, because the helpers are counted from
    /// this.
    /// </summary>
    private static IEnumerable<School> SchoolsOf(ServerCall call, ConquestEchelonDB? team)
    {
        var members = Members(team).ToHashSet();
        var kinds = call.Read(Books.Characters).Where(student => members.Contains(student.ServerId)).Select(static student => student.UniqueId);
        // The guest isn't among the player's own students, so she is added by her UniqueId.
        // Students without a row are passed over.
        foreach (var id in team?.AssistUseInfo == null ? kinds : kinds.Append(team.AssistCharacterUniqueId))
            if (DataManager.Need<CharacterData>().TryGetCharacterData(id, out var row))
                yield return row.School;
    }
}
