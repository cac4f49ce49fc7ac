/*
 * Builds the TeamSetting objects that battles start from: a blank team, a team from a stored arena
 * record, and a generated arena opponent. CreateArena copies what the player saved, while
 * CreateTeamSetting draws from one random service that it first resets with a seed. Its draws run
 * in a fixed order (name, main students, support students, TSS) and share the generator's state,
 * so adding, dropping or swapping one changes what follows. The pools are also filtered by
 * serverTime, so a seed repeats a team only while the same characters count as released. Both
 * arena paths share SetTSS and end with InitFormationKey.
 */
namespace Zorv.Battles;

public static class TeamSettingFactory
{
    /// <summary>
    /// A teamId of -1 is replaced by the number behind the group tag, so a tag with the value 2
    /// gives TeamId 2. Any other id is kept, 0 included, and a null name becomes an empty one.
    /// </summary>
    public static TeamSetting CreateEmpty(GroupTag tag, long accountId, long teamId, string? teamName) => new()
    {
        GroupTag = tag,
        AccountId = accountId,
        TeamId = teamId == -1 ? (long)tag : teamId,
        TeamName = teamName ?? "",
    };

    /// <summary>
    /// The ground holds two sets of range columns and isPlayer picks one whole set. The arguments
    /// go by position as add, rate pairs for sight, attack and skill, then the sight maximum, so
    /// both branches must keep the same order.
    /// </summary>
    public static StatCorrection CreateStatCorrection(GroundExcel ground, bool isPlayer) => isPlayer
        ? new(ground.PlayerSightPointAdd, new(ground.PlayerSightPointRate), ground.PlayerAttackRangeAdd, new(ground.PlayerAttackRangeRate),
            ground.PlayerSkillRangeAdd, new(ground.PlayerSkillRangeRate), ground.PlayerSightRangeMax)
        : new(ground.EnemySightPointAdd, new(ground.EnemySightPointRate), ground.EnemyAttackRangeAdd, new(ground.EnemyAttackRangeRate),
            ground.EnemySkillRangeAdd, new(ground.EnemySkillRangeRate), ground.EnemySightRangeMax);

    /// <summary>Both sides of the arena get the player's ranges.</summary>
    public static TeamSetting CreateArena(ArenaUserDB user, GroundExcel ground)
    {
        var record = user.TeamSettingDB;
        var team = new TeamSetting
        {
            TeamName = user.UserName ?? "",
            AccountId = user.AccountServerId,
            ArenaSetting = new ArenaSetting
            {
                TeamLevel = user.Level,
                RepresentCharacterId = user.RepresentCharacterUniqueId,
                ArenaMapUniqueId = record.MapId
            },
            TeamId = 1,
            GroupTag = GroupTag.Group01,
            StatCorrection = CreateStatCorrection(ground, true),
            HandCount = (int)ConstData.CombatData.SkillHandCount,
        };
        // A record without a TSS character skips this block, which leaves the TSS fields of the
        // team at their defaults.
        if (record.TSSCharacterDB is ArenaCharacterDB tss)
        {
            SetTSS(team, HeroSettingFactory.CreateTSS(tss));
            team.RemainTSSCount = 1;
        }
        foreach (var character in record.MainCharacters)
        {
            var hero = HeroSettingFactory.Create(character);
            hero.Line = FormationLine.Students;
            // Read before AddStarter, so the count is the hero's own place: the first gets 0, the
            // second 1. Setting it after the call would shift the line.
            hero.LineIndex = team.Starters.Count;
            team.AddStarter(hero);
            LeadIfLeader(character);
        }
        foreach (var character in record.SupportCharacters)
        {
            team.AddSupporter(HeroSettingFactory.Create(character));
            LeadIfLeader(character);
        }
        team.InitFormationKey(ground.FormationGroupId);
        return team;

        // The record names its leader by UniqueId, while the team wants the ServerId of that very
        // character, so both loops check each character they add. If none matches,
        // LeaderCharacterServerId stays unset.
        void LeadIfLeader(ArenaCharacterDB character)
        {
            if (character.UniqueId == record.LeaderCharacterId)
                team.LeaderCharacterServerId = character.ServerId;
        }
    }

    /// <summary>
    /// Shared by player and generated teams. The hero must have its HeroId already, because the
    /// summon skill group is looked up by it; the level is fixed at 1 and the start cooldown comes
    /// from the arena constants.
    /// </summary>
    internal static void SetTSS(TeamSetting team, HeroSetting tss)
    {
        team.TacticalSupportSystemSetting = tss;
        team.TSSSkillGroupId = DataManager.Get<CharacterData>()!.GetTacticSupportSystem(tss.HeroId).SummonSkilllGroupId;
        team.TSSSkillLevel = 1;
        team.OverrideTSSStartCoolTime = ConstData.ArenaData.TSSStartCoolTime;
    }
}

/// <summary>Arena opponents without a player behind them. The same season, group and rank always give the same team.</summary>
public static class ArenaTeamSettingFactory
{
    private const string NamelessTeam = "team01";
    /// <summary>
    /// The number of parts that the name list is cut into. Ranks that differ by less than this fall
    /// into different parts, as long as there are at least this many names.
    /// </summary>
    private const int NeighboursOfOtherNames = 20;

    /// <summary>
    /// Returns null when the rank has no available map, the map's ground is unknown, or no NPC row
    /// covers the rank. Callers must handle that case, and random may already have been reset by
    /// then.
    /// </summary>
    public static TeamSetting? CreateTeamSetting(DateTime serverTime, long seasonId, long groupId, long maxRank,
        IPseudoRandomService random)
    {
        var arena = DataManager.Get<ArenaData>()!;
        if (!arena.TryGetAvailableArenaMap(maxRank, out var map)
            || !DataManager.Get<GroundData>()!.TryGetValue(map.GroundId, out var ground))
            return null;
        var seed = ArenaData.GetArenaTeamSeed(seasonId, groupId, maxRank);
        // Folds the seed into the int range that Reset takes, without the negative numbers a plain
        // cast could give. A seed of 2147483648 becomes 1, and 2147483647 stays as it is.
        while (seed > int.MaxValue)
            seed -= int.MaxValue;
        // Must come before the first draw, otherwise the team would depend on whatever the service
        // was used for earlier.
        random.Reset((int)seed, 0);
        if (arena.GetArenaNPCInfoByRank(maxRank) is not ArenaNPCInfo npc)
            return null;

        var constants = ConstData.ArenaData;
        var team = new TeamSetting
        {
            TeamName = GetArenaRandomNPCName(random, maxRank),
            GroupTag = GroupTag.Group01,
            ArenaSetting = new ArenaSetting()
        };
        foreach (var hero in GetArenaNPCHeroSettings(random, GetNPCCharacterData(serverTime, npc, TacticEntityType.Student, SquadType.Main),
            npc, (int)constants.NPCMainCharacterCount))
        {
            hero.Line = FormationLine.Students;
            hero.LineIndex = team.Starters.Count;
            team.AddStarter(hero);
        }
        foreach (var hero in GetArenaNPCHeroSettings(random,
            GetNPCCharacterData(serverTime, npc, TacticEntityType.Student, SquadType.Support), npc,
            (int)constants.NPCSupportCharacterCount))
        {
            hero.Line = FormationLine.Students;
            // Unlike starters, supporters all share index 0.
            hero.LineIndex = 0;
            team.AddSupporter(hero);
        }
        // The list pattern matches exactly one hero. An empty TSS pool yields an empty list, so
        // the team then goes without TSS instead of failing. With UseTSS off nothing is drawn.
        if (npc.UseTSS && GetArenaNPCHeroSettings(random, GetNPCCharacterData(serverTime, npc, TacticEntityType.Vehicle, SquadType.TSS),
            npc, 1) is [var tss])
        {
            tss.Line = FormationLine.TSS;
            TeamSettingFactory.SetTSS(team, tss);
        }
        team.ArenaSetting.ArenaMapUniqueId = map.UniqueId;
        // The first starter stands for the team; with no starters the id is 0.
        team.ArenaSetting.RepresentCharacterId = team.Starters.FirstOrDefault()?.HeroId ?? 0;
        team.ArenaSetting.TeamLevel = npc.AccountLevel;
        team.InitFormationKey(ground.FormationGroupId);
        return team;
    }

    /// <summary>Each draws from a part of the list that its neighbours on the ladder don't use, so that no page shows a name twice.</summary>
    public static string GetArenaRandomNPCName(IRandomService random, long rank)
    {
        var constants = ConstData.ArenaData;
        if (constants.NPCNameLength == 0)
            return NamelessTeam;
        // With fewer than 20 names each name is a part of its own. The zero check above keeps the
        // division below from dividing by zero.
        var parts = Math.Min(NeighboursOfOtherNames, constants.NPCNameLength);
        var namesInPart = constants.NPCNameLength / parts;
        // The rank picks the part and the draw picks a name inside it. With 100 names there are 20
        // parts of 5: rank 43 gives part 3, which starts at 15, and a draw of 57 adds 57 % 5 = 2,
        // so name 17 is used.
        var name = constants.NPCName((int)(rank % parts) * namesInPart + random.Next(constants.NPCNameLength) % namesInPart);
        return name.Length > 0 ? name : NamelessTeam;
    }

    public static List<CharacterDB> GetNPCCharacterData(DateTime serverTime, ArenaNPCInfo? arenaNPCInfo, TacticEntityType type,
        SquadType squad)
    {
        ArgumentNullException.ThrowIfNull(arenaNPCInfo);
        // Each squad has its own exclusion list. Other squads get null, and the test below reads a
        // null list as excluding nobody.
        var excluded = squad switch
        {
            SquadType.TSS => arenaNPCInfo.ExceptionTSSIds,
            SquadType.Support => arenaNPCInfo.ExceptionSupportCharacterIds,
            SquadType.Main => arenaNPCInfo.ExceptionMainCharacterIds,
            _ => null,
        };
        // Gives a new list on each call, so the draw can remove entries from it freely. Its order
        // comes from the character table and matters, because the draw picks by index.
        return [.. DataManager.Get<CharacterData>()!.GetCharactersByTacticEntityAndSquadType(type, squad)
            .Where(row => row.ProductionStep >= ProductionStep.Doing && row.IsPlayableCharacter
                && CharacterData.IsCharacterReleased(row, serverTime)
                && excluded?.Contains(row.Id) != true && arenaNPCInfo.ExceptionRarities?.Contains(row.Rarity) != true)
            .Select(row => new CharacterDB { UniqueId = row.Id, StarGrade = row.DefaultStarGrade, Level = 1 })];
    }

    /// <summary>Takes the characters that it draws out of the pool.</summary>
    public static List<HeroSetting> GetArenaNPCHeroSettings(IRandomService random, List<CharacterDB> pool, ArenaNPCInfo? arenaNPCInfo,
        int count)
    {
        ArgumentNullException.ThrowIfNull(arenaNPCInfo);
        var maxLevel = DataManager.Get<CharacterData>()!.GetCharacterMaxLevel();
        var heroes = new List<HeroSetting>();
        for (var i = 0; i < count; i++)
        {
            // Each hero takes two draws, first the index and then the level deviation.
            var index = random.Next(pool.Count);
            // An empty pool has no valid index, so the slot is skipped and the result can hold
            // fewer than count heroes.
            if (index >= pool.Count)
                continue;
            var deviation = random.Next(-(int)arenaNPCInfo.NPCLevelDeviation, (int)arenaNPCInfo.NPCLevelDeviation);
            // Only the UniqueId comes from the pool entry; stars, level and skill level come from
            // the NPC row and the constants. The cap applies after the deviation: level 80 with a
            // deviation of 5 and a maximum of 83 gives 83.
            heroes.Add(HeroSettingFactory.Create(pool[index].UniqueId, (int)arenaNPCInfo.NPCStarGrade,
                Math.Min(maxLevel, (int)arenaNPCInfo.NPCLevel + deviation), (int)ConstData.ArenaData.NPCCharacterSkillLevel, 1, 1, 1, 0,
                0));
            // Keeps one character from being drawn twice for the same squad.
            pool.RemoveAt(index);
        }
        return heroes;
    }
}
