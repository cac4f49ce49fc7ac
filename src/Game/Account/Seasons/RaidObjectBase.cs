using System.Collections;

namespace Zorv.Accounts;

/// <summary>What the two raids have in common: the season, the room under way, and what the lobby has to show after a battle.</summary>
public abstract class RaidObjectBase : IAccountPart
{
    private const float SecondsBetweenEnds = 5;

    protected RaidRetryInfo? raidRetryInfo;

    /// <summary>A battle that was started, so that it can be started again.</summary>
    public sealed record RaidRetryInfo(RaidDB RaidDB, int EchelonNumber, ClanAssistUseInfo? AssistUseInfo);

    /// <summary>The points of the last battle, for the result screen.</summary>
    public sealed record RaidEndBattleResponseInfo(long RankingPoint, long BestRankingPoint, long ClearTimePoint, long HPPercentScorePoint,
        long DefaultClearPoint, ParcelResultDB? ParcelResultDB)
    {
        public RaidEndBattleResponseInfo(AnyRaidEndBattleResponse response)
            : this(response.RankingPoint, response.BestRankingPoint, response.ClearTimePoint, response.HPPercentScorePoint,
                response.DefaultClearPoint, response.ParcelResultDB)
        {
        }
    }

    /// <summary>The player is in this one and not in the other.</summary>
    public bool IsActiveRaid { get; set; }

    public abstract ContentType RaidContentType { get; }

    public RaidSeasonInfo? RaidSeasonInfo { get; private set; }

    public List<long>? ReceiveRewardId { get; private set; }

    public long ReceiveRankingRewardId { get; private set; }

    /// <summary>As the server says; the client compares no dates.</summary>
    public RaidSeasonType RaidSeasonType { get; private set; }

    public RaidLobbyInfoDB? RaidLobbyInfo { get; private set; }

    /// <summary>The season, or its settlement, has ended since the server was asked.</summary>
    public bool IsLobbyOutdated => RaidLobbyInfo is RaidLobbyInfoDB lobby && ServerClock.Now > RaidSeasonType switch
    {
        RaidSeasonType.Open => lobby.SeasonEndDate,
        RaidSeasonType.Settlement => lobby.SettlementEndDate,
        _ => DateTime.MaxValue,
    };

    public ClanAssistUseInfo? RaidClanAssistUseInfo { get; protected set; }

    public bool CanReceiveRankingReward { get; set; }

    public bool ArrivalNewBestRanking { get; protected set; }

    public bool NeedResultPopup { get; set; }

    public long OldRanking { get; protected set; }

    public long ResultPopupRankingPoint { get; protected set; }

    /// <summary>By how much the last result beats the best before it.</summary>
    public long ResultRankingBreakPoint { get; protected set; }

    public RaidEndBattleResponseInfo? RaidEndBattleResponse { get; set; }

    /// <summary>What the raid that is being played has to beat.</summary>
    public virtual long PointsToBeat => RaidLobbyInfo?.BestRankingPoint ?? 0;

    public long Ranking => RaidLobbyInfo?.Ranking ?? 0;

    /// <summary>A place that was lost is no rise.</summary>
    public bool HasRisen => Ranking > 0 && (OldRanking == 0 || Ranking < OldRanking);

    public long GetTotalPoint() => RaidLobbyInfo?.TotalRankingPoint ?? 0;

    public long TotalPointBefore => GetTotalPoint() - ResultPopupRankingPoint;

    /// <summary>The last room has reached one of the season's rewards.</summary>
    public bool HasReachedReward =>
        RaidSeasonInfo?.SeasonRewardDamageTable.Values.Any(needed => TotalPointBefore < needed && needed <= GetTotalPoint()) == true;

    private RaidDB? endedRoom;
    private float toldEndAt;

    /// <summary>
    /// True once a room. An answer may go on naming it while the server settles it: then it is news again, after a while.
    /// </summary>
    public bool IsNewsOfEnd(RaidDB room)
    {
        if (endedRoom?.ServerId == room.ServerId && (endedRoom == room || Time.UnscaledNow < toldEndAt + SecondsBetweenEnds))
            return false;
        endedRoom = room;
        toldEndAt = Time.UnscaledNow;
        return true;
    }

    /// <summary>The lobby has asked for it.</summary>
    public void ForgetResultPopup()
    {
        ArrivalNewBestRanking = false;
        NeedResultPopup = false;
    }

    public virtual void Forget()
    {
        ForgetResults();
        endedRoom = null;
        toldEndAt = 0;
        OldRanking = 0;
        ResultRankingBreakPoint = 0;
        IsActiveRaid = false;
        RaidSeasonInfo = null;
        ReceiveRewardId = null;
        ReceiveRankingRewardId = 0;
        RaidSeasonType = default;
        RaidLobbyInfo = null;
        RaidClanAssistUseInfo = null;
        RaidEndBattleResponse = null;
        raidRetryInfo = null;
    }

    // Badges.

    public abstract ServerNotificationFlag GetReceiveRewardFlag();

    public bool ShowRedDot() => SessionTask.NotificationFlag.HasFlag(GetReceiveRewardFlag()) || CanReceiveRankingReward;

    public abstract bool ShowYellowDot();

    protected bool CanPlay(OpenConditionContent content) =>
        ZorvAccount.Instance.OpenCondition.IsAvailable(content) && RaidSeasonType == RaidSeasonType.Open;

    // What the server says.

    public void SyncReceiveRankingReward(long id) => ReceiveRankingRewardId = id;

    public void TakeRankingReward(long id)
    {
        SyncReceiveRankingReward(id);
        CanReceiveRankingReward = false;
        if (RaidLobbyInfo != null)
            RaidLobbyInfo.CanReceiveRankingReward = false;
    }

    /// <summary>The badge goes, unless this answer sets it again.</summary>
    public void ForgetReward(ResponsePacket answer)
    {
        if (!answer.ServerNotification.HasFlag(GetReceiveRewardFlag()))
            SessionTask.NotificationFlag &= ~GetReceiveRewardFlag();
    }

    public void SyncReceiveReward(List<long>? ids) => ReceiveRewardId = ids;

    public void SyncTotalRankingPoint(long points)
    {
        if (RaidLobbyInfo != null)
            RaidLobbyInfo.TotalRankingPoint = points;
    }

    protected void SyncLogin(RaidSeasonType seasonType, bool canReceiveRankingReward)
    {
        RaidSeasonType = seasonType;
        CanReceiveRankingReward = canReceiveRankingReward;
    }

    /// <summary>Between two seasons there is no lobby, and that is no error. What is known of the last season stays.</summary>
    public bool HandleNoSeason(ErrorPacket error)
    {
        if (error.ErrorCode != WebAPIErrorCode.RaidSeasonNotOpen)
            return false;
        ForgetResults();
        return true;
    }

    public void SyncLobby<TLobby>(AnyRaidLobbyResponse<TLobby> response) where TLobby : RaidLobbyInfoDB
    {
        if (response.RaidLobbyInfoDB is TLobby lobby)
            SyncLobby(lobby, response.SeasonType, response.RaidGiveUpDB);
        else
            ForgetResults();
    }

    protected virtual void SyncLobby(RaidLobbyInfoDB lobby, RaidSeasonType seasonType, RaidGiveUpDB? ended)
    {
        if (ended != null)
        {
            ShowResult(lobby, ended);
            lobby.BestRankingPoint = ended.BestRankingPoint;
            lobby.Ranking = ended.Ranking;
        }
        RaidLobbyInfo = lobby;
        RaidSeasonType = seasonType;
        ReceiveRewardId = lobby.ReceiveRewardIds;
        ReceiveRankingRewardId = lobby.ReceivedRankingRewardId;
        CanReceiveRankingReward = lobby.CanReceiveRankingReward;
        RaidSeasonInfo = lobby.SeasonId >= 1 ? DataManager.Need<RaidData>().GetRaidSeasonInfo(RaidContentType, lobby.SeasonId) : null;
    }

    public void SyncGiveUp(AnyRaidGiveUpResponse response)
    {
        if (RaidLobbyInfo is not RaidLobbyInfoDB lobby || response.RaidGiveUpDB is not RaidGiveUpDB ended)
            return;
        ShowResult(lobby, ended);
        KeepBest(lobby, ended.BestRankingPoint);
        lobby.TotalRankingPoint += ended.RankingPoint;
        lobby.Tier = response.Tier;
        lobby.Ranking = ended.Ranking;
    }

    protected abstract void KeepBest(RaidLobbyInfoDB lobby, long points);

    private void ForgetResults()
    {
        CanReceiveRankingReward = false;
        ArrivalNewBestRanking = false;
        NeedResultPopup = false;
        ResultPopupRankingPoint = 0;
    }

    /// <summary>Before the lobby takes over the new numbers.</summary>
    protected virtual void ShowResult(RaidLobbyInfoDB lobby, RaidGiveUpDB ended)
    {
        OldRanking = lobby.Ranking;
        ResultPopupRankingPoint = ended.RankingPoint;
        ResultRankingBreakPoint = 0;
    }

    // Battles.

    public abstract void CreateBattle(long id, Difficulty difficulty, bool isPublic, int echelonNumber, bool isPractice,
        ClanAssistUseInfo? assistUseInfo);

    public abstract void EnterBattle(RaidDB raidDB, int echelonNumber, ClanAssistUseInfo? assistUseInfo, bool isRetry);

    public void RaidRetry()
    {
        if (raidRetryInfo is RaidRetryInfo last)
            EnterBattle(last.RaidDB, last.EchelonNumber, last.AssistUseInfo, true);
    }

    /// <summary>The first message of that kind decides: the server's answer to the call that follows.</summary>
    protected static void HearOnce<T>(Action<T> react) where T : NetworkResponseMessage
    {
        MessagingSystem.Instance.AttachListener<T>(Deliver);

        bool Deliver(BaseMessage message)
        {
            MessagingSystem.Instance.DetachListener<T>(Deliver);
            if (message is T { Error: WebAPIErrorCode.None } answer)
                react(answer);
            return true;
        }
    }

    protected void Enter<TRequest, TResponse>(AnyRaidEnterBattleTask<TRequest, TResponse> task, RaidDB raidDB, int echelonNumber,
        ClanAssistUseInfo? assistUseInfo, bool isRetry)
        where TRequest : AnyRaidEnterBattleRequest, new() where TResponse : AnyRaidRoomResponse, new()
    {
        RaidClanAssistUseInfo = assistUseInfo;
        task.RaidServerId = raidDB.ServerId;
        task.RaidUniqueId = raidDB.UniqueId;
        task.IsPractice = raidDB.IsPractice;
        task.EchelonNumber = echelonNumber;
        task.AssistUseInfo = assistUseInfo;
        if (isRetry)
            task.CustomWebAPIErrorAction.Add(EnterBattleCustomError);
        NetworkTaskManager.Request(task);
    }

    protected abstract BattleSetting SetUp(RaidDB raidDB, RaidBattleDB boss, int echelonNumber, AssistCharacterDB? lent);

    /// <summary>A raid is introduced by a story when it is entered for the first time.</summary>
    protected virtual void StartRaid(AnyRaidRoomMessage message)
    {
        if (message.Response is not { RaidDB: RaidDB raidDB, RaidBattleDB: RaidBattleDB boss } room)
            return;
        raidRetryInfo = new(raidDB, message.EchelonNumber, RaidClanAssistUseInfo);
        var key = DataManager.Need<RaidData>().GetStage(RaidContentType, raidDB.UniqueId)?.EnterScenarioKey ?? 0;
        if (!ZorvAccount.Instance.ScenarioHistory.TryShowContentsScenario(key, Start))
            Start();

        void Start() => BattleEntry.Start(() =>
        {
            var setting = SetUp(raidDB, boss, message.EchelonNumber, room.AssistCharacterDB);
            setting.ClanAssistUseInfo = RaidClanAssistUseInfo is ClanAssistUseInfo lent ? [lent] : null;
            return setting;
        }, nameof(UIFormation), LobbyName);
    }

    public bool EnterBattleCustomError(ErrorPacket errorPacket)
    {
        BattleExit.LeaveEmptyStage(OpenLobby);
        return false;
    }

    // Screens.

    protected abstract string LobbyName { get; }

    /// <summary>Behind a battle there is no other screen to stay on, so the game's own lobby opens when this one can't.</summary>
    public void OpenLobby() => BattleExit.To(LobbyName, opened: static () => UIManager.Instance.Close(nameof(UIScenarioNew)));

    public abstract void RequestSweep(long stageId, long sweepCount);

    public abstract IEnumerator GiveUp(RaidDB raidDB);

    /// <summary>The lobby is brought up to date however the giving up ended.</summary>
    protected static IEnumerator CoGiveUp<TLobby>(AbstractNetworkTask giveUp, AbstractNetworkTask lobby, Action<TLobby> showResult,
        Action<TLobby> refresh) where TLobby : UIBase
    {
        yield return NetworkTaskManager.Request(giveUp);
        UIManager.Instance.Close<UIPopup_RaidEnter>();
        if (UIManager.Instance.GetOpened<TLobby>() is TLobby left)
            showResult(left);
        yield return NetworkTaskManager.Request(lobby);
        if (UIManager.Instance.GetOpened<TLobby>() is TLobby settled)
            refresh(settled);
    }

    /// <summary>Whether the list of rooms plays the opening of this difficulty.</summary>
    public abstract bool NeedUnlockAni(long stageId);
}
