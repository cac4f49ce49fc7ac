/*
 * Calculates arena ranks and rewards and makes up opponents for ranks without a player.
 * GenerateNPCRanker goes through a page of ranks and calls MakeNPCArenaUserDB for each one that no
 * player holds; that has a team created and then turned into a record by
 * MakeNPCArenaTeamSettingDB. The random source is shared along this path and reset on the way, so
 * steps that use it can't change places without changing the opponents.
 */
using System.Globalization;

namespace Zorv.Rules;

/// <summary>The arena: ranks, what they bring over time, and the opponents on ranks that no player holds.</summary>
public static class ArenaDBService
{
    public const int RankListCountPerRequest = 10;

    /// <summary>The relative rank counts in units of 1/10000.</summary>
    public static long CalcRelativeRank(long relativeRank, long playerRank, long maxRank) =>
        playerRank * (BasisPoint.Multiplier - relativeRank) is >= BasisPoint.Multiplier and var rank
        ? Math.Min(rank / BasisPoint.Multiplier, maxRank) : 1;

    /// <summary>
    /// An account without a summary in this history counts as 0 damage.
    /// </summary>
    public static long GetHighestDamageGiven(ArenaHistoryDB arenaHistoryDB, long accountId, BattleEntityType entityType, bool applied) =>
        arenaHistoryDB.MyGroupSummary(accountId)?.GetHighestDamageGiven(entityType, applied) ?? 0;

    // Rewards. The arena's day has a beginning of its own.

    private static TimeSpan DailyRewardReset => TimeSpan.Parse(ConstData.ArenaData.DailyRewardResetTime, CultureInfo.InvariantCulture);

    /// <summary>
    /// The first test refuses a clock that stands at or before the last update, which could also
    /// fall on another day.
    /// </summary>
    public static bool CanReceiveDailyReward(DateTime now, DateTime lastUpdateTime) =>
        now > lastUpdateTime && !TimeService.IsSameDay(now, lastUpdateTime, DailyRewardReset);

    public static DateTime GetArenaDailyRewardRefreshTime(DateTime dateTime) => TimeService.GetNextRefreshDate(dateTime, DailyRewardReset);

    /// <summary>The end of time outside the season's ranks.</summary>
    public static DateTime CalcAllowToReceiveDailyRewardDate(DateTime now, DateTime lastUpdateTime, long currentRank) =>
        DataManager.Need<ArenaData>().TryGetSeasonExcel(now, out var season) && season.SeasonGroupLimit >= currentRank
            ? GetArenaDailyRewardRefreshTime(lastUpdateTime) : DateTime.MaxValue;

    /// <summary>What has gathered by now, for whole minutes. A rank without a rate adds nothing; null in an arena that pays none.</summary>
    public static ParcelInfo? CalculateCumulativeTimeReward(long rank, long existingAmount, DateTime serverTime, DateTime lastUpdateTime)
    {
        var arena = DataManager.Need<ArenaData>();
        var rate = arena.GetTimeRewardParcelInfoList(rank)?.FirstOrDefault();
        // A rank without a rate borrows the kind of parcel from rank 1, so that what had gathered
        // before can still be returned.
        if ((rate ?? arena.GetTimeRewardParcelInfoList(1)?.FirstOrDefault()) is not ParcelInfo kind)
            return null;
        // The cast cuts off the part of a minute: 90 seconds count as 1.
        var minutes = (long)(serverTime - lastUpdateTime).TotalMinutes;
        // With 10 gathered, a rate of 2 and five and a half minutes, the amount is 10 + 2 * 5 =
        // 20. The maximum applies to the sum, not to what is new.
        return new ParcelInfo(kind.Key,
            Math.Min(ConstData.ArenaData.TimeRewardMaxAmount, existingAmount + ((rate?.Amount ?? 0) * minutes)));
    }

    // Opponents without a player. The same rank always gives the same one: the order in which the source is reset is behaviour.

    /// <summary>A page of ranks; null where one is empty.</summary>
    public static List<ArenaUserDB?> GenerateNPCRanker(DateTime serverTime, IPseudoRandomService random, long seasonId, long groupId,
        IEnumerable<ArenaUserDB>? topRankedPlayers, long startRank, int count)
    {
        var players = (topRankedPlayers ?? []).FirstBy(static player => player.Rank);
        var page = new List<ArenaUserDB?>();
        // Start 11 and count 10 give the ranks 11 to 20, in order and one entry each, so a
        // position on the page tells the rank even where the entry is null.
        for (var rank = startRank; rank < startRank + count; rank++)
            page.Add(players.GetValueOrDefault(rank) ?? MakeNPCArenaUserDB(serverTime, random, seasonId, groupId, rank));
        return page;
    }

    /// <summary>
    /// Each link needs the one before it, and the first that fails makes the result null: the
    /// rank's data, then the team with its arena setting, then the record. CreateTeamSetting uses
    /// the random source before the record resets it.
    /// </summary>
    public static ArenaUserDB? MakeNPCArenaUserDB(DateTime serverTime, IPseudoRandomService random, long seasonId, long groupId,
        long rank) =>
        DataManager.Need<ArenaData>().GetArenaNPCInfoByRank(rank) is ArenaNPCInfo npc
            && ArenaTeamSettingFactory.CreateTeamSetting(serverTime, seasonId, groupId, rank,
                random) is { ArenaSetting: ArenaSetting arena } team
            && MakeNPCArenaTeamSettingDB(random, team, rank) is ArenaTeamSettingDB record
            ? new ArenaUserDB
            {
                Rank = rank,
                Level = npc.AccountLevel,
                NickName = team.TeamName,
                TeamSettingDB = record,
                RepresentCharacterUniqueId = arena.RepresentCharacterId,
            }
            : null;

    /// <summary>Null for a team without anybody to lead it.</summary>
    public static ArenaTeamSettingDB? MakeNPCArenaTeamSettingDB(IPseudoRandomService random, TeamSetting teamSetting, long rank)
    {
        // Returns before the source is reset, so a team without starters leaves it as it was.
        if (teamSetting.Starters.FirstOrDefault() is not HeroSetting leader)
            return null;
        // All maps whose range includes the rank, both ends counted, with equal weights.
        var maps = DataManager.Need<ArenaData>().GetArenaMapTable().Where(map => map.StartRank <= rank && rank <= map.EndRank)
            .Select(static map => KeyValuePair.Create(map.UniqueId, 100L)).ToList();
        // Must come right before the map is picked. Seeded with the rank, the pick doesn't depend
        // on how many draws the team took.
        random.Reset((int)rank, 0);
        return new ArenaTeamSettingDB
        {
            EchelonType = EchelonType.ArenaDefence,
            LeaderCharacterId = leader.HeroId,
            MapId = GachaService.PickOne(maps, random),
            MainCharacters = [.. teamSetting.Starters.Select(Member)],
            SupportCharacters = [.. teamSetting.Supporters.Select(Member)],
            TSSCharacterDB = teamSetting.TacticalSupportSystemSetting is HeroSetting unit ? SupportUnit(unit) : null,
        };
    }

    private static ArenaCharacterDB Member(HeroSetting hero)
    {
        return ArenaCharacterDB.CreateFromDB(CharacterDBFactory.Create(0, hero.HeroId, hero.Grade, hero.Level, 0, 0, 0,
            Level(SkillSlot.PublicSkill01), Level(SkillSlot.ExSkill01), Level(SkillSlot.Passive01), Level(SkillSlot.ExtraPassive01),
            Level(SkillSlot.LeaderSkill01), false, false, false, null));

        // A skill that isn't in the table, or a hero without a table, counts as level 1.
        int Level(SkillSlot slot) => hero.SkillLevelTable?.TryGetValue(slot, out var level) == true ? level : 1;
    }

    private static ArenaCharacterDB SupportUnit(HeroSetting hero)
    {
        // The factory gets the id alone, so grade and level are set here, before the unit is
        // turned into an arena record.
        var unit = CharacterDBFactory.CreateTSS(hero.HeroId);
        unit.StarGrade = hero.Grade;
        unit.Level = hero.Level;
        return ArenaCharacterDB.CreateFromDB(unit);
    }

    public static ArenaUserDB CreateNPCArenaUserDB(long rank, long groupId, IPseudoRandomService random)
    {
        // Seeds the source from group and rank, as "3_12" for group 3 and rank 12, so draws made
        // after this call don't depend on earlier ones.
        random.Reset(XXHashService.CalculateHash($"{groupId}_{rank}"), 0);
        return new();
    }
}
