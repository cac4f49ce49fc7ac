/*
 * Builds the opponent shown at an arena place, as a display record with its defence team and map.
 * `At` asks the ladder who holds the place and takes one of three ways: a neighbour's team from
 * her liked students, an account's stored defence echelon, or a generated team. The last also
 * steps in when the account yields no team, so a place is never left empty. Teams without an
 * owning account pass through `UsualGrowth.Of`, which numbers and equips their members; an
 * account's team keeps its own records.
 */
namespace Zorv.LocalServer;

/// <summary>The player of each place, with the defending team and its ground.</summary>
internal sealed class ArenaTeams(ServerCall call, ArenaLadder ladder)
{
    private const int Starters = 4, Supporters = 2;

    private static ArenaData Data => DataManager.Need<ArenaData>();

    public ArenaUserDB At(long place)
    {
        var account = ladder.HolderOf(place);
        // Neighbours hold ladder places under account numbers too, so they are looked up first;
        // otherwise their number would be read as a player's books.
        var team = Neighbour.Find(account) is Neighbour neighbour ? OfNeighbour(neighbour, place)
            : account != 0 ? OfAccount(account, EchelonType.ArenaDefence, place) : null;
        // The ladder isn't touched: an account without a usable team keeps its place and only its
        // opponent is generated.
        return team ?? MadeUp(place);
    }

    private ArenaUserDB MadeUp(long place)
    {
        var team = ArenaDBService.MakeNPCArenaUserDB(call.Now, new PseudoRandom(0), ladder.Season.UniqueId, ArenaLadder.Group, place)
            ?? throw new DataException($"Nobody can stand at place {place}: its ground or its team has no row.");
        return UsualGrowth.Of(team);
    }

    /// <summary>The neighbour's favourite student and those after her, as grown as the place demands, but never beyond their teacher.</summary>
    private ArenaUserDB OfNeighbour(Neighbour neighbour, long place)
    {
        var profile = Data.GetArenaNPCInfoByRank(place) ?? throw new DataException($"No team can be made for place {place}.");
        // The lower of two levels counts: a place that asks for 80 gives a neighbour of level 60
        // students of level 60. The account level shown below stays her own.
        var level = (int)Math.Min(profile.NPCLevel, neighbour.LevelAt(call.Now));
        // Both ends of a rank range belong to it. At least one ground must match, because the
        // index is taken modulo the count: index 7 among 3 grounds picks number 1.
        var maps = Data.GetArenaMapTable().Where(map => map.StartRank <= place && place <= map.EndRank).ToList();
        var students = neighbour.StudentsByLiking().ToList();
        // Made into a list at once, since `main[0]` becomes the leader; she needs at least one
        // student of the main squad.
        List<ArenaCharacterDB> main = [.. Team(SquadType.Main, Starters)];
        return UsualGrowth.Of(new()
        {
            AccountServerId = neighbour.Account,
            NickName = neighbour.Name,
            Level = neighbour.LevelAt(call.Now),
            Rank = place,
            RepresentCharacterUniqueId = neighbour.Favourite,
            TeamSettingDB = new()
            {
                EchelonType = EchelonType.ArenaDefence,
                LeaderCharacterId = main[0].UniqueId,
                MainCharacters = main,
                SupportCharacters = [.. Team(SquadType.Support, Supporters)],
                TSSCharacterDB = profile.UseTSS ? Vehicle() : null,
                MapId = maps[neighbour.Index % maps.Count].UniqueId,
            },
        });

        // Keeps the order of liking, so `Take` leaves the best liked of the squad, and skips ids
        // without a row. Server ids and skill levels are set later by `UsualGrowth.Of`.
        IEnumerable<ArenaCharacterDB> Team(SquadType squad, int count) => students
            .Where(id => DataManager.Need<CharacterData>().TryGetCharacterData(id, out var row) && row.SquadType == squad).Take(count)
            .Select(id => ArenaCharacterDB.CreateFromDB(CharacterDBFactory.Create(0, id, (int)profile.NPCStarGrade, level, 0, 0, 0, 1, 1, 1, 1, 1,
                false, false, false, null)));

        ArenaCharacterDB Vehicle()
        {
            var vehicles = DataManager.Need<CharacterData>().GetVehiclesData();
            var unit = CharacterDBFactory.CreateTSS(vehicles[neighbour.Index % vehicles.Count].Id);
            // Must come before the conversion, which builds the arena record from this unit.
            unit.Level = level;
            return ArenaCharacterDB.CreateFromDB(unit);
        }
    }

    /// <summary>Null for an account without a team that can fight.</summary>
    public ArenaUserDB? OfAccount(long id, EchelonType type, long place)
    {
        var students = call.ReadOf(id, Books.Characters);
        var account = call.ReadOf(id, Books.Account);
        // Only the echelon numbered 1 of the type is used.
        var team = call.ReadOf(id, Books.Echelons).Find(team => team.EchelonType == type && team.EchelonNumber == 1);
        if (team == null)
            return null;
        var setting = new ArenaTeamSettingDB
        {
            EchelonType = type,
            LeaderCharacterId = students.Find(student => student.ServerId == team.LeaderServerId)?.UniqueId ?? 0,
            MainCharacters = [.. Members(team.MainSlotServerIds)],
            SupportCharacters = [.. Members(team.SupportSlotServerIds)],
            TSSCharacterDB = call.ReadOf(id, Books.SupportUnits).Find(unit => unit.ServerId == team.TSSServerId) is CharacterDB unit
                ? ArenaCharacterDB.CreateFromDB(unit) : null,
            MapId = MapFor(call.ReadOf(id, Books.Arena).MapId, place),
        };
        // Supporters alone make no team. Past this check `MainCharacters[0]` exists and can stand
        // in for a representative who isn't found.
        return setting.MainCharacters.Count == 0 ? null : new()
        {
            AccountServerId = id,
            NickName = account.Nickname,
            Level = account.Level,
            Rank = place,
            RepresentCharacterUniqueId = students.Find(student => student.ServerId == account.RepresentCharacterServerId)?.UniqueId
                ?? setting.MainCharacters[0].UniqueId,
            TeamSettingDB = setting,
        };

        // Ids that match no owned student become null and are dropped by `OfType`, so the team
        // closes up and may be shorter than its slots.
        IEnumerable<ArenaCharacterDB> Members(List<long> ids) => ids.Select(member => students.Find(student => student.ServerId == member))
            .OfType<CharacterDB>().Select(student => new ArenaCharacterDB(student, students,
                call.ReadOf(id, Books.Equipment).Where(piece => piece.BoundCharacterServerId == student.ServerId),
                call.ReadOf(id, Books.Weapons).Find(weapon => weapon.BoundCharacterServerId == student.ServerId),
                call.ReadOf(id, Books.Gears).Find(gear => gear.BoundCharacterServerId == student.ServerId)));
    }

    /// <summary>
    /// False for an unknown map, which sends `MapFor` to the place's default.
    /// </summary>
    public static bool IsOpen(long mapId, long place) =>
        Data.TryGetArenaMapExcel(mapId, out var map) && map.StartRank <= place && place <= map.EndRank;

    /// <summary>A ground that her place has closed gives way to the first one that is open there.</summary>
    public static long MapFor(long mapId, long place) => IsOpen(mapId, place) ? mapId : Data.GetArenaOpenMapUniqueIdByRank(place);
}
