/*
 * Holds one season for the length of a call and tells how its shared bosses, the caller's own
 * bosses and her rewards stand. The shared health isn't stored: Shared works it out from the clock
 * and the tally whenever it is asked. Progress is built from those figures, and both the entry
 * checks and WaitingRewards judge by it. TakeRewards writes down each group that it pays, which is
 * what keeps WaitingRewards from offering it again.
 */
namespace Zorv.LocalServer;

/// <summary>
/// A season of the world raid, as a call finds it. The city takes a boss's health from his first hour to his last; what the players of this
/// server have taken comes on top.
/// </summary>
internal sealed partial class WorldRaidDesk
{
    /// <summary>So many have fought a boss by his last hour.</summary>
    private const long Crowd = 14_000;

    private readonly ServerCall call;
    private readonly WorldRaidData raids = DataManager.Need<WorldRaidData>();
    private readonly WorldRaidSeasonInfo season;

    public WorldRaidDesk(ServerCall call, long seasonId)
    {
        this.call = call;
        season = raids.TryGetSeasonInfo(seasonId, out var found) ? found
            : throw new GameError(WebAPIErrorCode.WorldRaidSeasonNotOpen, $"There is no season {seasonId}.");
    }

    /// <summary>The bosses that the caller has fought herself.</summary>
    public static List<WorldRaidLocalBossDB> Played(ServerCall call, long seasonId) =>
        call.Read(Books.WorldRaid).Bosses.FindAll(boss => boss.SeasonId == seasonId);

    public static bool HasReward(ServerCall call, long eventContentId) =>
        DataManager.Need<WorldRaidData>().TryGetSeasonInfoByEventContentId(eventContentId, out var season)
        && new WorldRaidDesk(call, season.SeasonId).WaitingRewards().Count > 0;

    /// <summary>
    /// Each read builds the whole boss list anew, so callers that ask more than once keep it in a
    /// local.
    /// </summary>
    private WorldRaidProgress Progress => new(season, Bosses(isShort: false), Played(call, season.SeasonId), call.Now);

    /// <summary>
    /// A boss whose group the data doesn't know is left out.
    /// </summary>
    private IEnumerable<WorldRaidBossGroupInfo> Groups => season.RaidBossGroup
        .Select(boss => raids.TryGetGroupInfo(boss.GroupId, out var group) ? group : null).OfType<WorldRaidBossGroupInfo>();

    // The lobby.

    public WorldRaidLobbyResponse Visit() => new()
    {
        ClearHistoryDBs = call.Read(Books.WorldRaid).Rewards.FindAll(reward => reward.SeasonId == season.SeasonId),
        LocalBossDBs = Played(call, season.SeasonId),
        BossGroups = season.RaidBossGroup,
    };

    /// <summary>The short form leaves out the caller's own bosses.</summary>
    public List<WorldRaidBossListInfoDB> Bosses(bool isShort)
    {
        var tally = call.Read(Books.WorldRaidTally(season.SeasonId));
        return [.. Groups.Select(group => new WorldRaidBossListInfoDB
        {
            GroupId = group.GroupId,
            WorldBossDB = Shared(group, tally),
            LocalBossDBs = isShort ? null : Own(group.GroupId),
        })];
    }

    private WorldRaidWorldBossDB Shared(WorldRaidBossGroupInfo group, WorldRaidTally tally)
    {
        var times = season.FindBoss(group.GroupId)!;
        var whole = (times.EliminateTime - times.BossSpawnTime).Ticks;
        // Before the spawn this is 0 and after the end it is `whole`. The inner Max is needed
        // because Clamp throws when its upper bound lies below the lower one.
        var passed = Math.Clamp((call.Now - times.BossSpawnTime).Ticks, 0, Math.Max(0, whole));
        // Int128, because health times ticks outgrows a long: over seven days that happens at
        // about 1.5 million health.
        long Share(long of) => whole <= 0 ? 0 : (long)((Int128)of * passed / whole);
        // After 25 of 100 hours, a boss of 1,000,000 has lost 250,000; with 10,000 in the tally,
        // 740,000 are left. The crowd then counts 3,500, plus this server's fighters.
        return new()
        {
            GroupId = group.GroupId,
            HP = Math.Max(0, group.WorldBossHP - Share(group.WorldBossHP) - tally.Damage.GetValueOrDefault(group.GroupId)),
            Participants = Share(Crowd) + (tally.Fighters.GetValueOrDefault(group.GroupId)?.Count ?? 0),
        };
    }

    private List<WorldRaidLocalBossDB> Own(long groupId)
    {
        var played = Played(call, season.SeasonId);
        raids.TryGetStageInfosByGroupId(groupId, out var stages);
        // A stage not fought yet is shown by a blank record, which isn't put into the book; Keep
        // does that after the first battle.
        return stages.ConvertAll(stage => played.Find(boss => boss.UniqueId == stage.Id) ?? NewBoss(stage));
    }

    private WorldRaidLocalBossDB NewBoss(WorldRaidStageInfo stage) =>
        new() { SeasonId = season.SeasonId, GroupId = stage.GroupId, UniqueId = stage.Id, IsScenario = stage.IsScenarioBoss };

    // Rewards.

    /// <summary>Of each boss that is beaten whole, for all players that have fought one of them.</summary>
    private List<WorldRaidBossGroupInfo> WaitingRewards()
    {
        // One ordinary boss fought in the season opens the rewards of all its beaten groups; story
        // bosses don't count.
        if (!season.CanReceiveReward(call.Now) || !Played(call, season.SeasonId).Exists(static boss => !boss.IsScenario))
            return [];
        var (progress, taken) = (Progress, call.Read(Books.WorldRaid).Rewards);
        // Groups without rewards are left out, so that they don't show as waiting.
        return [.. Groups.Where(group => group.ClearRewards.Count > 0 && progress.IsBeaten(group)
            && !taken.Exists(reward => reward.SeasonId == season.SeasonId && reward.GroupId == group.GroupId))];
    }

    public void TakeRewards()
    {
        var waiting = WaitingRewards();
        if (waiting.Count == 0)
            throw new GameError(WebAPIErrorCode.WorldRaidCannotReceiveReward, "No reward waits.");
        foreach (var group in waiting)
        {
            call.Change(Books.WorldRaid).Rewards.Add(new()
            {
                SeasonId = season.SeasonId,
                GroupId = group.GroupId,
                RewardReceiveDate = call.Now,
            });
            call.Ledger.Give(group.ClearRewards);
        }
    }
}
