/*
 * Shared halves of a conquest battle. A start task books the entry cost and registers the battle
 * that the server has saved; a result task books the rewards and reports them. Derived tasks build
 * the requests and call Start or Grant from their Apply.
 */
namespace Zorv.Network;

/// <summary>The server keeps the battle until its result: it can be gone on with after a break.</summary>
public abstract class ConquestBattleStartTask<TRequest, TResponse>
    : ConquestTileTask<TRequest, TResponse> where TRequest : RequestPacket where TResponse : ResponsePacket, new()
{
    public long ConquestObjectDBId { get; set; }

    public long EchelonNumber { get; set; }

    public ClanAssistUseInfo? ClanAssistUseInfo { get; set; }

    /// <summary>
    /// The same saved battle goes to two places: StartBattle, which is static, and the account's
    /// conquest state.
    /// </summary>
    protected static void Start(TResponse answer, ParcelResultDB? cost, ConquestStageSaveDB? battle)
    {
        SyncParcels(answer, cost);
        ConquestContentObject.StartBattle(battle);
        Conquest.SyncConquestStageSaveDB(battle);
    }
}

public sealed class ConquestConquerWithBattleResultNetworkMessage(WebAPIErrorCode error, List<ParcelInfo> rewards,
    List<RewardConfirmData>? rewardConfirmDatas) : NetworkResponseMessage(error)
{
    public List<ParcelInfo> RewardParcelInfos { get; } = rewards;

    public List<RewardConfirmData>? RewardConfirmDatas { get; } = rewardConfirmDatas;
}

public abstract class ConquestBattleResultTask<TRequest, TResponse>
    : ConquestTileTask<TRequest, TResponse> where TRequest : RequestPacket where TResponse : ResponsePacket, new()
{
    /// <summary>
    /// Kept from Grant for Ended, which is not given the parcel result itself.
    /// </summary>
    private ParcelResultDB? granted;

    public long ConquestObjectDBId { get; set; }

    public BattleSummary? BattleSummary { get; set; }

    /// <summary>
    /// Derived tasks have to call this from Apply, or the closing message has no rewards to show.
    /// </summary>
    protected void Grant(TResponse answer, ParcelResultDB? result)
    {
        granted = result;
        SyncParcels(answer, result);
    }

    /// <summary>
    /// This takes an error as well as an answer, so the receiver gets the same message type either
    /// way. If Grant has not run, the reward lists are made from null.
    /// </summary>
    protected override BaseMessage Ended(WebAPIErrorCode error, TResponse? answer) =>
        new ConquestConquerWithBattleResultNetworkMessage(error, UIService.ParcelResultDBToParcelInfos(granted),
            UIService.GenerateRewardConfirmDatas(granted));
}
