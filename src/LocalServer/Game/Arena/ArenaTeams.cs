using Zorv.Accounts;
using Zorv.Core;
using Zorv.Rules;

namespace Zorv.LocalServer;

/// <summary>The player of each place, with the defending team and its ground.</summary>
internal sealed class ArenaTeams(ServerCall call, ArenaLadder ladder)
{
    private const int Starters = 4, Supporters = 2;

    /// <summary>The levels at which a player comes to a skill's next level, to the first piece, to the next student's, and to the next tier.</summary>
    private const int LevelsForSkill = 15, FirstPieceLevel = 12, LevelsForNext = 3, LevelsForTier = 12, HighestSkill = 5;

    /// <summary>Members of teams that no account owns have numbers from here on: a battle tells them apart by it.</summary>
    private const long FirstMember = 8_000_000_000;

    private static ArenaData Data => DataManager.Need<ArenaData>();

    public ArenaUserDB At(long place)
    {
        var account = ladder.HolderOf(place);
        var team = Neighbour.Find(account) is Neighbour neighbour ? OfNeighbour(neighbour, place)
            : account != 0 ? OfAccount(account, EchelonType.ArenaDefence, place) : null;
        return team ?? MadeUp(place);
    }

    private ArenaUserDB MadeUp(long place)
    {
        var team = ArenaDBService.MakeNPCArenaUserDB(call.Now, new PseudoRandom(0), ladder.Season.UniqueId, ArenaLadder.Group, place)
            ?? throw new DataException($"Nobody can stand at place {place}: its ground or its team has no row.");
        return Grown(team);
    }

    /// <summary>
    /// From a certain level on they have learned and wear what players have by then: one of the player's own level is a fair opponent.
    /// </summary>
    private static ArenaUserDB Grown(ArenaUserDB team)
    {
        var number = FirstMember;
        foreach (var (place, member) in team.TeamSettingDB.MainCharacters.Concat(team.TeamSettingDB.SupportCharacters).Index())
        {
            member.ServerId = ++number;
            var skill = Math.Clamp(member.Level / LevelsForSkill, 1, HighestSkill);
            member.ExSkillLevel = skill;
            member.PublicSkillLevel = skill;
            member.PassiveSkillLevel = skill;
            member.ExtraPassiveSkillLevel = skill;
            // The first in a team is cared for first.
            var care = member.Level - FirstPieceLevel - LevelsForNext * place;
            if (care >= 0)
                member.EquipmentDBs = [.. PiecesFor(member, care / LevelsForTier)];
        }
        return team;
    }

    /// <summary>One for each slot that is open at her level.</summary>
    private static IEnumerable<EquipmentDB> PiecesFor(ArenaCharacterDB member, int tier)
    {
        var pieces = DataManager.Need<EquipmentItemData>();
        if (!DataManager.Need<CharacterData>().TryGetCharacterData(member.UniqueId, out var student))
            yield break;
        var constants = ConstData.CommonData;
        for (var slot = 0; slot < student.EquipmentSlotLength && slot < constants.EquipmentSlotOpenLevelLength; slot++)
            if (member.Level >= constants.EquipmentSlotOpenLevel(slot)
                && pieces.TryGetBaseTierEquipmentFromCategory(student.EquipmentSlot(slot), out var first))
            {
                var tiers = pieces.GetBaseTierToEndTierExcels(first.Id);
                var piece = tiers[Math.Min(tiers.Count - 1, tier)];
                yield return new()
                {
                    ServerId = member.ServerId * 10 + slot,
                    UniqueId = piece.Id,
                    Tier = (int)piece.TierInit,
                    Level = (int)Math.Min(piece.MaxLevel, member.Level),
                };
            }
    }

    /// <summary>The neighbour's favourite student and those after her, as grown as the place demands, but never beyond their teacher.</summary>
    private ArenaUserDB OfNeighbour(Neighbour neighbour, long place)
    {
        var profile = Data.GetArenaNPCInfoByRank(place) ?? throw new DataException($"No team can be made for place {place}.");
        var level = (int)Math.Min(profile.NPCLevel, neighbour.LevelAt(call.Now));
        var maps = Data.GetArenaMapTable().Where(map => map.StartRank <= place && place <= map.EndRank).ToList();
        var students = neighbour.StudentsByLiking().ToList();
        List<ArenaCharacterDB> main = [.. Team(SquadType.Main, Starters)];
        return Grown(new()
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
                MapId = maps[neighbour.Index % maps.Count].UniqueId,
            },
        });

        IEnumerable<ArenaCharacterDB> Team(SquadType squad, int count) => students
            .Where(id => DataManager.Need<CharacterData>().TryGetCharacterData(id, out var row) && row.SquadType == squad).Take(count)
            .Select(id => ArenaCharacterDB.CreateFromDB(CharacterDBFactory.Create(0, id, (int)profile.NPCStarGrade, level, 0, 0, 0, 1, 1, 1, 1, 1,
                false, false, false, null)));
    }

    /// <summary>Null for an account without a team that can fight.</summary>
    public ArenaUserDB? OfAccount(long id, EchelonType type, long place)
    {
        var students = call.ReadOf(id, Books.Characters);
        var account = call.ReadOf(id, Books.Account);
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

        IEnumerable<ArenaCharacterDB> Members(List<long> ids) => ids.Select(member => students.Find(student => student.ServerId == member))
            .OfType<CharacterDB>().Select(student => new ArenaCharacterDB(student, students,
                call.ReadOf(id, Books.Equipment).Where(piece => piece.BoundCharacterServerId == student.ServerId),
                call.ReadOf(id, Books.Weapons).Find(weapon => weapon.BoundCharacterServerId == student.ServerId),
                call.ReadOf(id, Books.Gears).Find(gear => gear.BoundCharacterServerId == student.ServerId)));
    }

    public static bool IsOpen(long mapId, long place) =>
        Data.TryGetArenaMapExcel(mapId, out var map) && map.StartRank <= place && place <= map.EndRank;

    /// <summary>A ground that her place has closed gives way to the first one that is open there.</summary>
    public static long MapFor(long mapId, long place) => IsOpen(mapId, place) ? mapId : Data.GetArenaOpenMapUniqueIdByRank(place);
}
