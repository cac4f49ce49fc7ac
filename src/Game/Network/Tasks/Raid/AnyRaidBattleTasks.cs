/*
 * Holds the shared steps of raid battles: creating a room, entering it, ending the battle and
 * giving up. Concrete raids supply their packet types and, for all but entering, the raid object
 * that keeps the local state. Creating a room stores the raid being played, ending stores the
 * result and books the rewards, and giving up clears what was kept. Practice runs pass through the
 * same calls, but skip the steps that count a victory or a surrender.
 */
namespace Zorv.Network;

/// <summary>A room was created or entered, and a battle may begin there.</summary>
public abstract class AnyRaidRoomMessage(WebAPIErrorCode error, AnyRaidRoomResponse? response, int echelonNumber)
    : AnswerMessage<AnyRaidRoomResponse>(error, response)
{
    public int EchelonNumber { get; } = echelonNumber;
}

public abstract class AnyRaidCreateBattleTask<TRequest, TResponse>(RaidObjectBase raid) : SessionTask<TRequest, TResponse>
    where TRequest : AnyRaidCreateBattleRequest, new() where TResponse : AnyRaidRoomResponse, new()
{
    public long RaidUniqueId { get; set; }

    /// <summary>Not sent: the message brings it to the screen that starts the battle.</summary>
    public int EchelonNumber { get; set; }

    public bool IsPractice { get; set; }

    public ClanAssistUseInfo? AssistUseInfo { get; set; }

    protected override TRequest BuildRequest() =>
        new() { RaidUniqueId = RaidUniqueId, IsPractice = IsPractice, AssistUseInfo = AssistUseInfo };

    protected override void Apply(TResponse answer)
    {
        // The currency is synced even when no lobby info is loaded; the raid in play is noted just
        // when there is a lobby to hold it.
        Account.CurrencyInfo.SyncCurrency(answer.AccountCurrencyDB, true);
        if (raid.RaidLobbyInfo is RaidLobbyInfoDB lobby)
            lobby.PlayingRaidDB = answer.RaidDB;
    }
}

/// <summary>
/// Enters a room that exists already, hence the server's raid id. Unlike on creation, the echelon
/// number is sent, and the answer changes nothing here.
/// </summary>
public abstract class AnyRaidEnterBattleTask<TRequest, TResponse> : SessionTask<TRequest, TResponse>
    where TRequest : AnyRaidEnterBattleRequest, new() where TResponse : AnyRaidRoomResponse, new()
{
    public long RaidServerId { get; set; }

    public long RaidUniqueId { get; set; }

    public bool IsPractice { get; set; }

    public int EchelonNumber { get; set; }

    public ClanAssistUseInfo? AssistUseInfo { get; set; }

    protected override TRequest BuildRequest() => new()
    {
        RaidServerId = RaidServerId,
        RaidUniqueId = RaidUniqueId,
        IsPractice = IsPractice,
        EchelonId = EchelonNumber,
        AssistUseInfo = AssistUseInfo,
    };
}

public abstract class AnyRaidEndBattleTask<TRequest, TResponse>(RaidObjectBase raid) : SessionTask<TRequest, TResponse>
    where TRequest : AnyRaidEndBattleRequest, new() where TResponse : AnyRaidEndBattleResponse, new()
{
    public TRequest Request { get; set; } = new();

    public bool IsWin { get; set; }

    /// <summary>
    /// Replaces the whole request with values from the finished battle, so anything set on Request
    /// earlier is lost. IsWin is not taken from the battle and has to be set separately. Just the
    /// first assist is sent, if there is a list at all.
    /// </summary>
    public void InitRequest(SingleRaidBattle battle) => Request = new()
    {
        RaidServerId = battle.RaidServerId,
        EchelonId = (int)battle.PlayerGroup.EchelonNumber,
        Summary = battle.BattleSummary,
        IsPractice = battle.IsPractice,
        AssistUseInfo = battle.Setting.ClanAssistUseInfo?.FirstOrDefault(),
    };

    protected override TRequest BuildRequest() => Request;

    /// <summary>
    /// Called for a won battle outside practice, after the parcels have been synced.
    /// </summary>
    protected abstract void SyncVictory(TResponse answer);

    protected override void Apply(TResponse answer)
    {
        // Stored before anything else is synced, whether the battle was won, lost or a practice.
        raid.RaidEndBattleResponse = new(answer);
        SyncParcels(answer, answer.ParcelResultDB);
        // Practice is read from the request that was sent. A practice win or a real defeat skips
        // the victory step, but the reward flag below is cleared all the same.
        if (!Request.IsPractice && IsWin)
            SyncVictory(answer);
        // The reward is shown by the battle's end itself.
        NotificationFlag &= ~raid.GetReceiveRewardFlag();
    }
}

public abstract class AnyRaidGiveUpTask<TRequest, TResponse>(RaidObjectBase raid) : SessionTask<TRequest, TResponse>
    where TRequest : AnyRaidGiveUpRequest, new() where TResponse : AnyRaidGiveUpResponse, new()
{
    public long RaidServerId { get; set; }

    public bool IsPractice { get; set; }

    protected override TRequest BuildRequest() => new() { RaidServerId = RaidServerId, IsPractice = IsPractice };

    protected override void Apply(TResponse answer)
    {
        // A practice room has no surrender to record, yet the reward is forgotten in both cases,
        // and only after the surrender is synced.
        if (!IsPractice)
            raid.SyncGiveUp(answer);
        raid.ForgetReward(answer);
    }
}
