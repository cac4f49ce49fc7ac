/*
 * Answers what a player asks about a raid outside of battle: the lobby, the rewards for points and
 * for rank, and the ranking with its teams. State lies in the book that Pages picks by content;
 * Book reads it and Changed is used for writing. LastSeason, Season and OpenSeason decide whether
 * a call may go on at all. Visit settles an expired room before it reads anything else, so that
 * its numbers include those points. Ranks and tiers come from a RaidRanking, which is built anew
 * where it is needed because it doesn't follow later changes.
 */
namespace Zorv.LocalServer;

/// <summary>
/// One kind of raid, as a call finds it. The seasonal and the eliminate raid share every rule; their bosses, tickets and books differ.
/// </summary>
internal sealed partial class RaidDesk(ServerCall call, ContentType content)
{
    private readonly RaidData raids = DataManager.Need<RaidData>();

    private Book<RaidBook> Pages => content == ContentType.Raid ? Books.Raid : Books.EliminateRaid;

    private RaidBook Book => call.Read(Pages);

    private RaidBook Changed => call.Change(Pages);

    // Seasons.

    /// <summary>The one that is open, or was last.</summary>
    private RaidSeasonInfo? LastSeason =>
        raids.GetCurrentSeasonInfo(content, call.Now).Season is RaidSeasonInfo season && season.SeasonStart <= call.Now ? season : null;

    /// <summary>
    /// None means that no season has begun yet.
    /// </summary>
    public RaidSeasonType SeasonType => LastSeason?.GetSeasonType(call.Now) ?? RaidSeasonType.None;

    /// <summary>
    /// Throws only if no season has begun. A closed one still passes, which the lobby and the
    /// taking of rewards rely on.
    /// </summary>
    private RaidSeasonInfo Season => LastSeason ?? throw NotOpen();

    /// <summary>
    /// The stricter one, for what may happen only while the season runs: Create and Sweep.
    /// </summary>
    private RaidSeasonInfo OpenSeason => SeasonType == RaidSeasonType.Open ? Season : throw NotOpen();

    private static GameError NotOpen() => new(WebAPIErrorCode.RaidSeasonNotOpen, "No season is open.");

    /// <summary>
    /// Without a page in the book this gives a blank one that isn't added to it, so what is written
    /// there is lost. Use ChangePage to write.
    /// </summary>
    private RaidSeasonPage PageOf(long seasonId) => Book.Seasons.Find(page => page.SeasonId == seasonId) ?? new() { SeasonId = seasonId };

    private RaidSeasonPage ChangePage(long seasonId)
    {
        var seasons = Changed.Seasons;
        if (seasons.Find(page => page.SeasonId == seasonId) is not RaidSeasonPage page)
            seasons.Add(page = new() { SeasonId = seasonId });
        return page;
    }

    // The lobby.

    /// <summary>A room whose time is over pays at the next visit.</summary>
    public RaidGiveUpDB? Visit(RaidLobbyInfoDB lobby)
    {
        // Must come first: it can change the page and the ranking read below, and leave the Ending
        // that is told last.
        CloseOldRoom();
        var (season, page) = (Season, PageOf(Season.Id));
        var (next, ranking) = (raids.GetNextSeasonInfo(season), new RaidRanking(call, season));
        var rank = ranking.RankOf(call.Account);
        lobby.SeasonId = season.Id;
        lobby.Tier = ranking.TierOf(rank);
        lobby.Ranking = rank;
        lobby.BestRankingPoint = page.BestPoint;
        lobby.TotalRankingPoint = page.Total;
        lobby.ReceivedRankingRewardId = page.RankingReward;
        lobby.CanReceiveRankingReward = RankingReward(season, page) != null;
        lobby.PlayingRaidDB = Book.Room;
        lobby.ReceiveRewardIds = [.. page.Rewards];
        // Without a room nobody is used up, and the list is empty.
        lobby.ParticipateCharacterServerIds = [.. Book.Room is RaidDB room ? UsedIn(room) : []];
        // ToDictionary throws on a key that comes twice, hence Distinct.
        lobby.PlayableHighestDifficulty = season.OpenRaidBossGroup.Distinct().ToDictionary(static group => group, HighestOpen);
        lobby.SweepPointByRaidUniqueId = new(page.Won);
        lobby.SeasonStartDate = season.SeasonStart;
        lobby.SeasonEndDate = season.SeasonEnd;
        lobby.SettlementEndDate = season.SettlementEndDate;
        lobby.NextSeasonId = next.Id;
        lobby.NextSeasonStartDate = next.SeasonStart;
        lobby.NextSeasonEndDate = next.SeasonEnd;
        lobby.NextSettlementEndDate = next.SettlementEndDate;
        if (lobby is EliminateRaidLobbyInfoDB eliminate)
        {
            eliminate.OpenedBossGroups = [.. season.OpenRaidBossGroup];
            eliminate.BestRankingPointPerBossGroup = new(page.Best);
        }
        TellRewards();
        if (Book.Ending is not RaidEnding ending)
            return null;
        // Cleared so that the result is told once; the local variable still holds it.
        Changed.Ending = null;
        // The client compares the lobby's numbers with those of the result.
        lobby.Ranking = ending.RankingBefore;
        // The lobby shows the state before the room was settled, and the answer the state after
        // it. If the rank went from 40 to 25, lobby.Ranking is 40 and the answer's Ranking is 25.
        lobby.BestRankingPoint = ending.BestBefore;
        return new() { Ranking = rank, RankingPoint = ending.Points, BestRankingPoint = page.BestPoint };
    }

    /// <summary>One above the highest that was ever won.</summary>
    private Difficulty HighestOpen(string group)
    {
        // Sorted from the easiest on, because the choice below takes the first match, the first or
        // the last.
        var stages = raids.GetStageList(content, group).Where(static stage => stage.IsOpen).Select(static stage => stage.Difficulty).Order()
            .ToList();
        if (stages.Count == 0)
            return Difficulty.Normal;
        // With 0, 1, 2 and 4 open, a win at 2 opens 4. After a win at 4, Find matches nothing and
        // gives 0, which isn't above 4, so the last one stays. Without a win it is the first. Won
        // isn't bound to a season, so a new one doesn't start over.
        return Book.Won.TryGetValue(group, out var won) ? stages.Find(difficulty => difficulty > won) is var next && next > won ? next
            : stages[^1]
            : stages[0];
    }

    /// <summary>
    /// Before the first season all three values are empty. Unlike Visit, this doesn't settle a room
    /// whose time is over.
    /// </summary>
    public (bool CanReceive, long Ranking, int Tier) LogIn()
    {
        if (LastSeason is not RaidSeasonInfo season)
            return default;
        TellRewards();
        var ranking = new RaidRanking(call, season);
        var rank = ranking.RankOf(call.Account);
        return (RankingReward(season, PageOf(season.Id)) != null, rank, ranking.TierOf(rank));
    }

    // Rewards.

    private List<long> WaitingRewards(RaidSeasonInfo season)
    {
        var page = PageOf(season.Id);
        // The bound is included. With rewards at 100, 200 and 500, a total of 250 and the first
        // one taken, only the second waits.
        return [.. season.SeasonRewardDamageTable.Where(reward => reward.Value <= page.Total && !page.Rewards.Contains(reward.Key))
            .Select(static reward => reward.Key)];
    }

    /// <summary>
    /// Adds its flag to those already in News and takes none away. It reads the total of the
    /// moment, so call it after points or rewards have changed.
    /// </summary>
    private void TellRewards()
    {
        if (LastSeason is RaidSeasonInfo season && WaitingRewards(season).Count > 0)
            call.News |= content == ContentType.Raid ? ServerNotificationFlag.CanReceiveRaidReward
                : ServerNotificationFlag.CanReceiveEliminateRaidReward;
    }

    /// <summary>Gives all rewards that the season's points have earned, and tells which were ever given.</summary>
    public List<long> TakeSeasonRewards()
    {
        var season = Season;
        // A finished list, so adding to page.Rewards in the loop below doesn't disturb it.
        var waiting = WaitingRewards(season);
        if (waiting.Count == 0)
            throw new GameError(WebAPIErrorCode.RaidSeasonRewardNotFound, "No reward waits.");
        var page = ChangePage(season.Id);
        foreach (var id in waiting)
        {
            // The id marks the reward as given; WaitingRewards leaves it out from now on.
            page.Rewards.Add(id);
            call.Ledger.Give(raids.GetSeasonRewardInfo(content, id)?.Reward);
        }
        return [.. page.Rewards];
    }

    /// <summary>The reward waits from the end of the settlement until the next season begins.</summary>
    private RaidRankingRewardInfo? RankingReward(RaidSeasonInfo season, RaidSeasonPage page)
    {
        // Page.RankingReward holds the id of the reward taken, and 0 means none yet. A player
        // without a best room has no place to be paid for.
        if (season.GetSeasonType(call.Now) != RaidSeasonType.Close || page.RankingReward != 0 || page.Best.Count == 0)
            return null;
        var ranking = new RaidRanking(call, season);
        return ranking.RewardOf(ranking.RankOf(call.Account));
    }

    public long TakeRankingReward()
    {
        var season = Season;
        if (RankingReward(season, PageOf(season.Id)) is not RaidRankingRewardInfo reward)
            throw new GameError(WebAPIErrorCode.RaidRewardDataNotFound, "No reward for a place waits.");
        var page = ChangePage(season.Id);
        // From here on RankingReward gives null for this page, so the reward is paid once.
        page.RankingReward = reward.Id;
        // Rank, tier and date are kept in the page, because Places shows them later without
        // building the ranking again.
        page.Ranking = new RaidRanking(call, season).RankOf(call.Account);
        page.Tier = reward.Tier;
        page.RankingRewardDate = call.Now;
        call.Ledger.Give(reward.Rewards);
        // The client takes back what this answer doesn't tell, and points may still wait to be paid.
        TellRewards();
        return reward.Id;
    }

    /// <summary>The places that have earned something, for the trophies' labels.</summary>
    public List<RaidSeasonRankingHistoryDB> Places() =>
    [
        .. Book.Seasons.Where(static page => page.RankingReward != 0).Select(page => new RaidSeasonRankingHistoryDB
        {
            ContentType = content,
            AccountId = call.Account,
            SeasonId = page.SeasonId,
            Ranking = page.Ranking,
            BestRankingPoint = page.BestPoint,
            Tier = page.Tier,
            ReceivedDate = page.RankingRewardDate,
        }),
    ];

    // The ranking.

    public List<T> Opponents<T>(long? rank, long? points, bool isUpper, RankingSearchType search, Action<T, RaidRankingPage> fill)
        where T : RaidUserDB, new()
    {
        var ranking = new RaidRanking(call, Season);
        var count = RaidData.RankingListPageAmount;
        // A search by score without points goes down from the first place. Any other search starts
        // at the given rank, or at 1, and ignores isUpper.
        var page = search == RankingSearchType.Score ? ranking.By(points ?? long.MaxValue, isUpper, count) : ranking.From(rank ?? 1, count);
        return [.. page.Select(one => Show(one.Page, one.Rank))];

        T Show(RaidRankingPage player, long place)
        {
            var shown = new T
            {
                AccountId = player.Account,
                RepresentCharacterUniqueId = player.Student,
                // The record stands since the day of the points; the player has grown since.
                Level = player.Account == call.Account ? call.Ledger.Account.Level : player.Level,
                Nickname = player.Name,
                Tier = ranking.TierOf(place),
                Rank = place,
                BestRankingPoint = player.Points.Values.Sum(),
                BestRankingPointDetail = player.Points.Values.Sum(),
                AccountAttachmentDB = new() { AccountId = player.Account },
            };
            // Lets the caller fill in what its own kind of T has beyond the shared fields.
            fill(shown, player);
            return shown;
        }
    }

    public Dictionary<string, List<RaidTeamSettingDB>> BestTeams(long account)
    {
        var season = Season;
        // Made-up players are found here as well, since the ranking holds them too.
        var player = new RaidRanking(call, season).Find(account)
            ?? throw new GameError(WebAPIErrorCode.RaidRankingNotFound, $"The player {account} has no result.");
        return player.Points.Keys.ToDictionary(static group => group, group => TeamsOf(player, group));
    }

    /// <summary>
    /// Enlist stores the teams of real players. Pages made by RaidRivals carry only points, so
    /// their teams are made up here when asked for.
    /// </summary>
    public List<RaidTeamSettingDB> TeamsOf(RaidRankingPage player, string group) => player.Teams.GetValueOrDefault(group)
        ?? RaidRivals.Teams(player, raids.GetEchelonType(content, Season.Id, group));
}
