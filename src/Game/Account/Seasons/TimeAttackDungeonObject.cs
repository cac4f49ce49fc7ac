/*
 * Keeps the dungeon's rooms by id, with the time they were last brought up to date, and answers
 * from that copy which room is open or playable, what today's best is and whether a sweep is
 * possible. The Sync overloads write server answers into it, and Co_EnterTimeAttackDungeonLobby
 * asks the server again only when NeedSync finds it stale. A battle is requested by
 * RequestStartBattle and begun by OnEnterBattleResponse, which needs the room to be in the copy
 * already. That step also stores what TimeAttackRetry sends again.
 */
using System.Collections;

namespace Zorv.Accounts;

/// <summary>The rooms that the player has opened in the time-attack dungeon, and whether what is known of them is still true.</summary>
public sealed class TimeAttackDungeonObject : IAccountPart
{
    /// <summary>
    /// Null until something is synced, and again after Initialize; questions go through Rooms,
    /// which turns null into an empty sequence. The order counts, because GetOpenedRoom and
    /// GetPlayableRoom take the first match.
    /// </summary>
    private OrderedDictionary<long, TimeAttackDungeonRoomDB>? rooms;

    /// <summary>A battle that was started, so that it can be started again.</summary>
    public sealed record TimeAttackDungeonRetryInfo(long RoomId, AssistCharacterDB? AssistDB, long GeasId, long DungeonId,
        int EchelonNumber, ClanAssistUseInfo? AssistUserInfo);

    public TimeAttackDungeonRetryInfo? RetryInfo { get; set; }

    public IReadOnlyDictionary<long, TimeAttackDungeonRoomDB>? RoomDBs => rooms;

    public TimeAttackDungeonRoomDB? PreviousRoomDB { get; set; }

    public List<ParcelInfo>? PreviousRoomRewards { get; set; }

    public long SeasonBestRecord { get; set; }

    public bool AchieveSeasonBestRecord { get; set; }

    /// <summary>The default asks the server at the next visit.</summary>
    public DateTime SyncTime { get; set; }

    public WebAPIErrorCode LastEndBattleErrorCode { get; set; }

    public TimeAttackDungeonEndBattleResponse? LastEndBattleResponse { get; set; }

    /// <summary>
    /// Leaves the season record and its flag as they are; Forget clears those as well.
    /// </summary>
    public void Initialize()
    {
        rooms = null;
        RetryInfo = null;
        ClearPrevious();
        ResetSyncTime();
        ClearEndBattleResponse();
    }

    public void Forget()
    {
        Initialize();
        SeasonBestRecord = 0;
        AchieveSeasonBestRecord = false;
    }

    // What the server says.

    public void Sync(TimeAttackDungeonLobbyResponse response)
    {
        // A lobby answer replaces the whole set, so a room it doesn't name is gone. An answer
        // without rooms leaves an empty set, not null.
        rooms = [];
        foreach (var (id, room) in response.RoomDBs ?? [])
            rooms.Add(id, room);
        PreviousRoomDB = response.PreviousRoomDB;
        TakeResult(response.ParcelResultDB, response.AchieveSeasonBestRecord, response.SeasonBestRecord);
        SyncTime = ServerClock.Now;
    }

    public void Sync(TimeAttackDungeonGiveUpResponse response)
    {
        // Merges the one room into the set and stamps SyncTime, but leaves PreviousRoomDB alone.
        Sync(response.RoomDB, false);
        TakeResult(response.ParcelResultDB, response.AchieveSeasonBestRecord, response.SeasonBestRecord);
    }

    private void TakeResult(ParcelResultDB? rewards, bool isBest, long best)
    {
        // An answer without rewards sets this to null, so the rewards of an earlier room don't
        // linger.
        PreviousRoomRewards = rewards?.DisplaySequence;
        AchieveSeasonBestRecord = isBest;
        SeasonBestRecord = best;
    }

    /// <summary>A login tells of one room only, so the lobby still asks.</summary>
    public void Sync(TimeAttackDungeonRoomDB? roomDB, bool onLogin)
    {
        // No room means no news: neither the set nor SyncTime changes.
        if (roomDB == null)
            return;
        rooms ??= [];
        // Removing before adding moves the room to the end, where assigning by key would keep its
        // place. After an update of room 1, the order 1, 2, 3 becomes 2, 3, 1.
        rooms.Remove(roomDB.RoomId);
        rooms.Add(roomDB.RoomId, roomDB);
        // The default time lies on another game day, so NeedSync stays true after a login and the
        // lobby fetches the full set.
        SyncTime = onLogin ? default : ServerClock.Now;
    }

    public void ClearPrevious()
    {
        PreviousRoomDB = null;
        PreviousRoomRewards = null;
    }

    public void ResetSyncTime() => SyncTime = default;

    // Questions.

    private IEnumerable<TimeAttackDungeonRoomDB> Rooms => rooms?.Values ?? Enumerable.Empty<TimeAttackDungeonRoomDB>();

    public bool HasPrevious => PreviousRoomDB != null;

    public bool AnyRoomOpened => GetOpenedRoom() != null;

    public bool AnyPlayableRoom => GetPlayableRoom() != null;

    public bool IsTicketAvailable => ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.TimeAttackDungeonTicket) > 0;

    /// <summary>The server closes a room by itself, and a new game day begins without any.</summary>
    public bool NeedSync
    {
        get
        {
            // One reading of the clock serves both tests. A room counts as stale when it is still
            // marked open here but its time has run out.
            var now = ServerClock.Now;
            return !TimeService.IsSameDay(SyncTime, now) || Rooms.Any(room => room.IsOpened && room.IsTimeOut(now));
        }
    }

    /// <summary>
    /// Goes by the open mark alone. A room that is out of time or out of plays is still found here,
    /// though GetPlayableRoom passes it over, and it holds up CanSweep for as long as it is marked
    /// open.
    /// </summary>
    public TimeAttackDungeonRoomDB? GetOpenedRoom() => Rooms.FirstOrDefault(static room => room.IsOpened);

    public TimeAttackDungeonRoomDB? GetPlayableRoom()
    {
        var now = ServerClock.Now;
        return Rooms.FirstOrDefault(room => room is { IsOpened: true, IsPlayCountOver: false } && !room.IsTimeOut(now));
    }

    public TimeAttackDungeonRoomDB? FindTodayBestScoreRoomDBForUI() =>
        TimeAttackDungeonRoomDB.FindTodayBestScoreRoomDB(ServerClock.Now, Rooms);

    public long FindTodayBestScoreForUI() => FindTodayBestScoreRoomDBForUI()?.TotalPointSum ?? 0;

    public TimeAttackDungeonRoomDB? FindTodayBestScoreRoomDBForSweep() =>
        TimeAttackDungeonRoomDB.FindTodayBestScoreRoomDBForSweep(ServerClock.Now, Rooms);

    /// <summary>
    /// Gives 0 both for no room and for a room without points, so IsSweepOpenByHistory asks for the
    /// room itself.
    /// </summary>
    public long FindTodayBestScoreForSweep() => FindTodayBestScoreRoomDBForSweep()?.TotalPointSum ?? 0;

    public static bool IsSeasonOpen() => DataManager.Need<TimeAttackDungeonData>().GetCurrentSeasonInfo(ServerClock.Now) != null;

    public bool IsSweepOpenByHistory() => FindTodayBestScoreRoomDBForSweep() != null;

    public bool CanSweep() => IsTicketAvailable && IsSeasonOpen() && !AnyRoomOpened && IsSweepOpenByHistory();

    public bool CanShowHistory() => GetRewardHistory().Any();

    public IEnumerable<TimeAttackDungeonRewardHistoryDB> GetRewardHistory() =>
        TimeAttackDungeonRewardHistoryDB.GenerateFromRoomDBs(Rooms, ServerClock.Now);

    /// <summary>The best of that game day that was rewarded before then; of equals, the earliest.</summary>
    public TimeAttackDungeonRoomDB? FindBestBefore(DateTime time) =>
        Rooms.Where(room => !room.IsPractice && TimeService.IsSameDay(room.CreateDate, time) && room.RewardDate < time)
        .OrderByDescending(static room => room.TotalPointSum).ThenBy(static room => room.RewardDate).FirstOrDefault();

    // The lobby.

    public IEnumerator Co_EnterTimeAttackDungeonLobby()
    {
        const OpenConditionContent Content = OpenConditionContent.TimeAttackDungeon;
        // A locked dungeon shows its reason and ends the coroutine before any request.
        if (ZorvAccount.Instance.OpenCondition.Check(Content) is { Condition: not OpenCondition.Open } locked)
        {
            ZorvAccount.Instance.OpenCondition.ShowOpenConditionLockPopup(Content, locked.Reason);
            yield break;
        }
        if (NeedSync)
        {
            // Without an answer the coroutine ends here, and the lobby doesn't open on rooms known
            // to be stale.
            var task = NetworkTaskManager.Send<TimeAttackDungeonLobbyNetworkTask>();
            yield return task;
            if (!task.IsAnswered)
                yield break;
        }
        UIManager.Instance.OpenAsync(nameof(UITimeAttackLobby));
    }

    /// <summary>For screens that notice that what they show is over.</summary>
    public static void SendToLobbyForSync() => UIManager.Instance.OpenAsync<UIPopup_System>(static popup =>
        popup.InitializeWithKey("POPUP_TITLE_NOTICE", "TimeAttackDungeonSyncError", "BUTTON_OK",
            static () => UIManager.Instance.ToLobby(null)));

    // Battles.

    public void RequestStartBattle(TimeAttackDungeonRoomDB roomDB, int echelonNumber, ClanAssistUseInfo? assistUserInfo, long geasId,
        long dungonId)
    {
        // Only sends the request; RetryInfo is filled once the answer reaches
        // OnEnterBattleResponse.
        NetworkTaskManager.Send(new TimeAttackDungeonEnterBattleNetworkTask
        {
            RoomId = roomDB.RoomId,
            GeasId = geasId,
            DungeonId = dungonId,
            EchelonNumber = echelonNumber,
            AssistUseInfo = assistUserInfo,
        });
    }

    public void OnEnterBattleResponse(TimeAttackDungeonEnterBattleResponse response, long roomId, long geasId, long dungeonId,
        int echelonNumber, ClanAssistUseInfo? assistUseInfo)
    {
        // Covers both a missing set and an unknown id. No battle starts then, and RetryInfo keeps
        // what it held.
        if (rooms?.TryGetValue(roomId, out var room) != true)
            return;
        // Holds the room's id and not the room, so a retry looks it up again and works with the
        // newest state.
        RetryInfo = new(roomId, response.AssistCharacterDB, geasId, dungeonId, echelonNumber, assistUseInfo);
        // The setting is built inside the callback, when BattleEntry calls for it, from the room
        // found above.
        BattleEntry.Start(() => BattleSettingFactory.CreateTimeAttackSetting(room!, geasId, dungeonId, echelonNumber,
            response.AssistCharacterDB, assistUseInfo), nameof(UIFormation), nameof(UITimeAttackLobby));
    }

    /// <summary>
    /// The way out of a refused entry: time runs at normal speed again, the error code's name
    /// serves as the message key, and touches are forced on once the popup is open. Its button
    /// leads to the main lobby.
    /// </summary>
    public static void OnEnterBattleResponse(WebAPIErrorCode errorCode)
    {
        TimeScaleService.Set(1);
        UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
            popup.InitializeWithKey("POPUP_TITLE_NOTICE", $"{errorCode}", "BUTTON_OK", static () => UIManager.Instance.ToLobby(null)),
            static _ => UIManager.CanInputLayer.ForceTouchOn());
    }

    public void TimeAttackRetry()
    {
        // A retry is a full new request with the same choices. It does nothing when no battle was
        // entered or the room has since left the set.
        if (RetryInfo is TimeAttackDungeonRetryInfo last && rooms?.TryGetValue(last.RoomId, out var room) == true)
            RequestStartBattle(room, last.EchelonNumber, last.AssistUserInfo, last.GeasId, last.DungeonId);
    }

    /// <summary>
    /// Code and response are stored together and read as a pair. None with a null response is the
    /// cleared state, which AnyLastEndBattleRewards takes as no rewards.
    /// </summary>
    public void OnEndBattleResponse(WebAPIErrorCode errorCode, TimeAttackDungeonEndBattleResponse? response)
    {
        LastEndBattleErrorCode = errorCode;
        LastEndBattleResponse = response;
    }

    public void ClearEndBattleResponse() => OnEndBattleResponse(WebAPIErrorCode.None, null);

    public bool AnyLastEndBattleRewards => LastEndBattleErrorCode == WebAPIErrorCode.None && LastEndBattleResponse?.ParcelResultDB != null;

    /// <summary>
    /// Null, not an empty list, when there is nothing to show; AnyLastEndBattleRewards has already
    /// ruled out a null response.
    /// </summary>
    public List<ParcelInfo>? LastEndBattleRewards =>
        AnyLastEndBattleRewards ? UIService.ParcelResultDBToParcelInfos(LastEndBattleResponse!.ParcelResultDB) : null;
}
