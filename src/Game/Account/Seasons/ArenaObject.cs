/*
 * Mirrors the arena state that the server reports and keeps the attack and defence teams beside
 * it. The Sync overloads for responses change nothing on null; rank, records and reward times are
 * then read through ArenaPlayerInfoDB. A fight saves the old rank and records, stores the battle
 * and its rewards, and passes the victory rewards on to the account. The Take methods then hand
 * out a stored result and clear it. Initialize resets the player info, teams and refresher, and
 * Forget also drops what the last fight left.
 */
using System.Globalization;

namespace Zorv.Accounts;

/// <summary>The player's place in the arena, his two teams there, and what the last fight has brought.</summary>
public sealed class ArenaObject : IAccountPart
{
    private const string DateFormat = "yyyy-MM-dd HH:mm:ss";

    public ArenaOpponentRefresher OpponentRefresher { get; private set; } = new();

    public ArenaUserDB OffenseUserDB { get; private set; } = new();

    public ArenaUserDB DefenseUserDB { get; private set; } = new();

    public ArenaBattleDB? BattleDBCache { get; private set; }

    public ArenaPlayerInfoDB ArenaPlayerInfoDB { get; private set; } = Unknown();

    public ParcelResultDB? ParcelResult { get; private set; }

    public ParcelResultDB? SeasonRewards { get; private set; }

    public ParcelResultDB? AllTimeRewards { get; private set; }

    public DateTime LastHistoryRequestTime { get; private set; }

    public long PrevSeasonRecord { get; private set; }

    public long PrevAllTimeRecord { get; private set; }

    /// <summary>The place before the last fight.</summary>
    public long PrevRank { get; private set; }

    /// <summary>No reward waits for an unknown player.</summary>
    private static ArenaPlayerInfoDB Unknown() =>
        new()
        {
            TimeRewardLastUpdateTime = DateTime.MinValue,
            BattleEnterActiveTime = DateTime.MaxValue,
            DailyRewardActiveTime = DateTime.MaxValue
        };

    public void Initialize()
    {
        // Stopped before the refresher is replaced, since afterwards nothing here could reach the
        // old timer.
        OpponentRefresher.StopAutoRefreshTimer();
        OpponentRefresher = new();
        ArenaPlayerInfoDB = Unknown();
        OffenseUserDB = new();
        DefenseUserDB = new();
    }

    /// <summary>
    /// Initialize alone keeps the last fight's results, the earlier records and the history request
    /// time; here they go as well.
    /// </summary>
    public void Forget()
    {
        Initialize();
        BattleDBCache = null;
        ParcelResult = null;
        SeasonRewards = null;
        AllTimeRewards = null;
        PrevSeasonRecord = 0;
        PrevAllTimeRecord = 0;
        PrevRank = 0;
        ResetLastHistoryRequestTime();
    }

    // What the server says.

    public void Sync(ArenaLoginResponse? response) => ArenaPlayerInfoDB = response?.ArenaPlayerInfoDB ?? ArenaPlayerInfoDB;

    public void Sync(ArenaEnterLobbyResponse? response)
    {
        if (response?.ArenaPlayerInfoDB is not ArenaPlayerInfoDB player)
            return;
        ArenaPlayerInfoDB = player;
        // SyncUserDB reads Rank from ArenaPlayerInfoDB, so the new info must already be in place.
        SyncUserDB(OffenseUserDB);
        SyncUserDB(DefenseUserDB);
        // Only the defence team takes its map from the response. IsDefensible turns down a
        // negative MapId.
        DefenseUserDB.TeamSettingDB.MapId = response.MapId;
        OpponentRefresher.Sync();
    }

    public void Sync(ArenaOpponentListResponse? response)
    {
        if (response == null)
            return;
        // The rank is held in the player info and in both team records, so all three are set
        // together to keep them equal.
        ArenaPlayerInfoDB.CurrentRank = response.PlayerRank;
        OffenseUserDB.Rank = response.PlayerRank;
        DefenseUserDB.Rank = response.PlayerRank;
        OpponentRefresher.Sync();
    }

    public void Sync(ArenaSyncEchelonSettingTimeResponse? response)
    {
        if (response != null)
            OpponentRefresher.SyncEchelonSettingLimitTime();
    }

    public void Sync(ArenaEnterBattlePart2Response? response)
    {
        if (response?.ArenaPlayerInfoDB is not ArenaPlayerInfoDB player)
            return;
        TakeResult(player, response.ArenaBattleDB, response.SeasonRewards, response.AllTimeRewards);
        // This response also brings the account's currency, which is taken over before the victory
        // rewards are passed on.
        ZorvAccount.Instance.CurrencyInfo.SyncCurrency(response.AccountCurrencyDB, true);
        Reward(response, response.VictoryRewards);
    }

    public void Sync(ArenaEnterBattleResponse? response)
    {
        if (response?.ArenaPlayerInfoDB is not ArenaPlayerInfoDB player)
            return;
        TakeResult(player, response.ArenaBattleDB, response.SeasonRewards, response.AllTimeRewards);
        Reward(response, response.VictoryRewards);
    }

    /// <summary>The result screen compares with the records from before.</summary>
    private void TakeResult(ArenaPlayerInfoDB player, ArenaBattleDB? battle, ParcelResultDB? ofSeason, ParcelResultDB? ofAllTime)
    {
        // These three read through ArenaPlayerInfoDB, so they must be copied before it is
        // replaced. After a climb from 120 to 95, PrevRank is 120 and Rank is 95.
        PrevSeasonRecord = SeasonRecord;
        PrevAllTimeRecord = AllTimeRecord;
        PrevRank = Rank;
        ArenaPlayerInfoDB = player;
        BattleDBCache = battle;
        SeasonRewards = ofSeason;
        AllTimeRewards = ofAllTime;
    }

    private void Reward(ResponsePacket response, ParcelResultDB? rewards)
    {
        // Assigned even when null, so the rewards of an earlier fight don't stay behind.
        ParcelResult = rewards;
        ZorvAccount.Instance.SyncParcelResultDB(response.SessionKey, response.Protocol, rewards, false, null, true);
    }

    public void Sync(ArenaCumulativeTimeRewardResponse? response)
    {
        if (response == null)
            return;
        // Written into the info already held, so rank, season and records stay as they were.
        ArenaPlayerInfoDB.CumulativeTimeReward = response.TimeRewardAmount;
        ArenaPlayerInfoDB.TimeRewardLastUpdateTime = response.TimeRewardLastUpdateTime;
    }

    public void Sync(ArenaDailyRewardResponse? response)
    {
        if (response != null)
            ArenaPlayerInfoDB.DailyRewardActiveTime = response.DailyRewardActiveTime;
    }

    /// <summary>Copies the team as its members are now.</summary>
    public void Sync(EchelonType echelonType, EchelonDB? echelonDB)
    {
        // Teams of other echelon types are ignored, so a caller needn't sort them out first.
        if (echelonType == EchelonType.ArenaDefence)
            DefenseUserDB.TeamSettingDB.Sync(echelonDB);
        else if (echelonType == EchelonType.ArenaAttack)
            OffenseUserDB.TeamSettingDB.Sync(echelonDB);
    }

    /// <summary>
    /// Takes a copy of the account's values, which doesn't follow later changes of name or level.
    /// The team setting is left alone.
    /// </summary>
    public void SyncUserDB(ArenaUserDB userDB)
    {
        var account = ZorvAccount.Instance.AccountInfo;
        userDB.Level = account.Level;
        userDB.NickName = account.Nickname;
        userDB.AccountServerId = account.AccountServerId;
        userDB.RepresentCharacterUniqueId = RepresentCharacterUniqueId;
        userDB.Rank = Rank;
    }

    // Each result is shown once.

    public ArenaBattleDB? TakeBattle()
    {
        // A second call gives null until another fight fills the cache.
        var taken = BattleDBCache;
        BattleDBCache = null;
        return taken;
    }

    public ParcelResultDB? TakeSeasonRewards()
    {
        var taken = SeasonRewards;
        SeasonRewards = null;
        return taken;
    }

    public ParcelResultDB? TakeAllTimeRewards()
    {
        var taken = AllTimeRewards;
        AllTimeRewards = null;
        return taken;
    }

    // Questions.

    public long SeasonId => ArenaPlayerInfoDB.CurrentSeasonId;

    public long GroupId => ArenaPlayerInfoDB.PlayerGroupId;

    public long Rank => ArenaPlayerInfoDB.CurrentRank;

    public long SeasonRecord => ArenaPlayerInfoDB.SeasonRecord;

    public long AllTimeRecord => ArenaPlayerInfoDB.AllTimeRecord;

    public long CumulativeTimeReward => ArenaPlayerInfoDB.CumulativeTimeReward;

    public DateTime BattleEnterActiveTime => ArenaPlayerInfoDB.BattleEnterActiveTime;

    public DateTime DailyRewardActiveTime => ArenaPlayerInfoDB.DailyRewardActiveTime;

    public long TicketAmount => ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.ArenaTicket);

    public long RepresentCharacterUniqueId => ZorvAccount.Instance.AccountInfo.RepresentCharacterUniqueId;

    /// <summary>
    /// Missing arena data counts as a closed season, because null is not equal to true.
    /// </summary>
    public bool IsSeasonOpen => DataManager.Get<ArenaData>()?.IsSeasonOpen(ServerClock.Now) == true;

    private static bool IsUnlocked => ZorvAccount.Instance.OpenCondition.IsAvailable(OpenConditionContent.Arena);

    /// <summary>
    /// An unknown player has DateTime.MaxValue as reward time, so the dot stays dark until the
    /// server has answered.
    /// </summary>
    public bool ShowRedDot => IsUnlocked && DailyRewardActiveTime < ServerClock.Now;

    public bool ShowYellowDot => IsUnlocked && TicketAmount > 0 && IsSeasonOpen;

    public bool CanBattle() => IsOffensible() && IsDefensible();

    public bool IsOffensible() => OffenseUserDB.TeamSettingDB.CanBattle();

    public bool IsDefensible() => DefenseUserDB.TeamSettingDB is { MapId: >= 0 } team && team.CanBattle();

    /// <summary>Asking takes note of the new rank: the next answer is no. The first rank ever is no change.</summary>
    public bool NeedsToShowRankChangedFx
    {
        get
        {
            // Without the client's save store, or an entry for the arena in it, the answer is no
            // and nothing is noted.
            if (!ClientSaveDataRepository.IsAlive || !ClientSaveDataRepository.Instance.Contains<ArenaClientSaveData>())
                return false;
            var save = ClientSaveDataRepository.Instance.Get<ArenaClientSaveData>();
            // A stored 0 means that no rank was noted yet. Going from 0 to 500 stores 500 and
            // answers no; from 500 to 480 stores 480 and answers yes. A drop in rank counts as a
            // change too.
            var before = save.Rank;
            if (before == Rank)
                return false;
            save.Rank = Rank;
            // Saved before the zero check, so the first rank is kept as well and the next change
            // can be told from it.
            save.Save();
            return before != 0;
        }
    }

    /// <summary>
    /// One notice is enough if it names the current season and its time window holds the server's
    /// present time.
    /// </summary>
    public bool HasToShowSeasonClosingComment => ConstData.ArenaNotices.Any(row => row.ShowSeasonId == SeasonId
        && TimeService.Between(ServerClock.Now, Date(row.ShowSeasonChangeInfoStartTime), Date(row.ShowSeasonChangeInfoEndTime)));

    /// <summary>
    /// A text that doesn't fit the format exactly gives DateTime.MinValue instead of an exception.
    /// As an end date, that makes a window that closed long ago.
    /// </summary>
    private static DateTime Date(string text) =>
        DateTime.TryParseExact(text, DateFormat, CultureInfo.InvariantCulture, DateTimeStyles.None, out var date) ? date
        : DateTime.MinValue;

    // The list of past fights is asked for once a minute.

    public void SetLastHistoryRequestTime() => LastHistoryRequestTime = ServerClock.Now;

    /// <summary>
    /// Going back to the default time lets the next request through without waiting.
    /// </summary>
    public void ResetLastHistoryRequestTime() => LastHistoryRequestTime = default;

    /// <summary>
    /// The comparison is strict: after exactly 60 seconds the answer is still no, after 61 it is
    /// yes.
    /// </summary>
    public bool CanRequestHistory() => (ServerClock.Now - LastHistoryRequestTime).TotalMinutes > 1;
}
