/*
 * Sends a caller-made entry request, syncs the currency from the answer and hands the raid on in a
 * message. It shares its packets with RaidEnterBattleNetworkTask but carries no echelon number.
 * The message is built only in Done, so its error is None here.
 */
namespace Zorv.Network;

public sealed class RaidEnterBattleMessage(WebAPIErrorCode error, RaidDB? raidDB) : NetworkResponseMessage(error)
{
    public RaidDB? RaidDB { get; } = raidDB;
}

/// <summary>Enters a room that was found, without a battle yet.</summary>
public sealed class RaidEnterNetworkTask : SessionTask<RaidEnterBattleRequest, RaidEnterBattleResponse>
{
    public RaidEnterBattleRequest Request { get; set; } = new();

    protected override RaidEnterBattleRequest BuildRequest() => Request;

    protected override void Apply(RaidEnterBattleResponse answer) => Account.CurrencyInfo.SyncCurrency(answer.AccountCurrencyDB, true);

    protected override BaseMessage Done(RaidEnterBattleResponse answer) => new RaidEnterBattleMessage(WebAPIErrorCode.None, answer.RaidDB);
}
