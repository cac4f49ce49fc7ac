/*
 * Puts invented world raid data into the account, so that the raid's screens have something to
 * show. The private Fill does the groundwork: it fills the sample account, moves the season's
 * dates around the present, makes the season current and then feeds two made-up server answers
 * through the same Sync calls, first the lobby and then the boss list. FillLock and FillOver run
 * it first and then lay their own state on top, so their changes must come after it. The season
 * object that is passed around is changed in place, and the later steps read the dates from it.
 */
namespace Zorv.Screens;

/// <summary>The second week of a season, for pictures of the world raid's screens.</summary>
internal static class WorldRaidSamples
{
    /// <summary>The city fights the second boss; of the first one the last is left.</summary>
    public const long Beaten = 1, Boss = 2;

    private static WorldRaidData Raids => DataManager.Need<WorldRaidData>();

    /// <summary>
    /// Throws when the boss has no stages in the tables, as there would be nothing to picture.
    /// </summary>
    public static WorldRaidStageInfo Stage => Raids.TryGetStageInfosByGroupId(Boss, out var stages) ? stages[0] : throw new InvalidOperationException();

    /// <summary>
    /// The season that is found for the account comes first; otherwise the table's first one is
    /// used, and its dates are moved as well.
    /// </summary>
    public static WorldRaidSeasonInfo Fill() => Fill(ZorvAccount.Instance.WorldRaidObject.FindSeason() ?? Raids.WorldRaidSeasonInfos.First());

    /// <summary>The second season's place, when both of its bosses are beaten.</summary>
    public static void FillLock()
    {
        // Ordered by id, because the table's own order needn't be that of the seasons. Fewer than
        // two seasons make ElementAt throw.
        var season = Fill(Raids.WorldRaidSeasonInfos.OrderBy(static season => season.SeasonId).ElementAt(1));
        var beaten = season.RaidBossGroup.ConvertAll(boss => new WorldRaidBossListInfoDB
        {
            GroupId = boss.GroupId,
            WorldBossDB = new() { GroupId = boss.GroupId, HP = 0, Participants = 4210 },
            LocalBossDBs = Show(season, boss.GroupId).LocalBossDBs,
        });
        // Both answers below hold these same stage objects, so marking them once here shows them
        // as cleared in the lobby and in the boss list.
        foreach (var stage in beaten.SelectMany(static boss => boss.LocalBossDBs!))
            stage.IsCleardEver = true;
        var raid = ZorvAccount.Instance.WorldRaidObject;
        raid.Sync(new WorldRaidLobbyResponse { ClearHistoryDBs = [], LocalBossDBs = [.. beaten.SelectMany(static boss => boss.LocalBossDBs!)] },
            season.SeasonId);
        raid.Sync(new WorldRaidBossListResponse { BossListInfoDBs = beaten }, season.SeasonId, false, false);
    }

    /// <summary>The day after the last one.</summary>
    public static void FillOver()
    {
        // Fill has to run first, because it would set the closing time five days ahead again.
        // ExtensionTime stays nine days ahead.
        var season = Fill();
        season.EventContentCloseTime = ServerClock.Now.AddDays(-1);
        foreach (var boss in season.RaidBossGroup)
            boss.EliminateTime = season.EventContentCloseTime;
    }

    /// <summary>The season's dates are moved to today.</summary>
    private static WorldRaidSeasonInfo Fill(WorldRaidSeasonInfo season)
    {
        SampleAccount.Fill();
        var (raid, now) = (ZorvAccount.Instance.WorldRaidObject, ServerClock.Now);
        season.BeforehandExposedTime = now.AddDays(-6);
        season.EventContentOpenTime = now.AddDays(-5);
        season.EventContentCloseTime = now.AddDays(5);
        season.ExtensionTime = now.AddDays(9);
        foreach (var (i, boss) in season.RaidBossGroup.Index())
        {
            // The bosses come three days apart and stay for 4 days and 5 hours. The first came 5
            // days ago and has been gone for 19 hours; the second came 2 days ago and has 2 days
            // and 5 hours left.
            boss.BossSpawnTime = now.AddDays(3 * i - 5);
            boss.EliminateTime = boss.BossSpawnTime.AddDays(4).AddHours(5);
        }
        ZorvAccount.Instance.CurrencyInfo.DBCache!.CurrencyDict[season.EnterTicket] = 4;
        // No story comes first.
        if (DataManager.Need<EventContentData>().TryGetScenario(season.SeasonId, out var stories))
            ZorvAccount.Instance.ScenarioHistory.Sync([.. stories.SelectMany(static story => story.GetScenarioGroupIdArray())
                .Select(group => new ScenarioGroupHistoryDB { ScenarioGroupUqniueId = group, EventContentId = season.SeasonId })]);
        raid.CurrentSeasonInfo = season;
        raid.SetEnterParcelInfo((long)season.EnterTicket);
        raid.Sync(new WorldRaidLobbyResponse
        {
            ClearHistoryDBs = [],
            LocalBossDBs = [new() { SeasonId = season.SeasonId, GroupId = Beaten, UniqueId = First(Beaten), IsCleardEver = true }],
        }, season.SeasonId);
        raid.Sync(new WorldRaidBossListResponse { BossListInfoDBs = [.. season.RaidBossGroup.Select(boss => Show(season, boss.GroupId))] },
            season.SeasonId, false, false);
        return season;
    }

    /// <summary>
    /// Gives 0 for a group without an entry in the tables, where Stage would throw.
    /// </summary>
    private static long First(long group) => Raids.TryGetStageInfosByGroupId(group, out var stages) ? stages[0].Id : 0;

    private static WorldRaidBossListInfoDB Show(WorldRaidSeasonInfo season, long id)
    {
        Raids.TryGetGroupInfo(id, out var group);
        Raids.TryGetStageInfosByGroupId(id, out var stages);
        return new()
        {
            GroupId = id,
            WorldBossDB = new() { GroupId = id, HP = id == Beaten ? 0 : group!.WorldBossHP * 62 / 100, Participants = 4210 },
            LocalBossDBs = stages.ConvertAll(stage => new WorldRaidLocalBossDB
            {
                SeasonId = season.SeasonId,
                GroupId = id,
                UniqueId = stage.Id,
                IsScenario = stage.IsScenarioBoss,
                IsCleardEver = stage.Difficulty == WorldRaidDifficulty.A,
            }),
        };
    }
}
