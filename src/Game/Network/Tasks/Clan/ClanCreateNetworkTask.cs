/*
 * Asks the server to found a club from the nickname and join option that the caller sets. The
 * answer's currency balance is stored in the account, and the closing message is an empty signal
 * of success.
 */
namespace Zorv.Network;

public sealed class ClanCreateResponseMessage : NetworkResponseMessage;

public sealed class ClanCreateNetworkTask : SessionTask<ClanCreateRequest, ClanCreateResponse>
{
    public string? ClanCreateNickName { get; set; }

    public ClanJoinOption ClanCreateJoinOption { get; set; }

    protected override ClanCreateRequest BuildRequest() =>
        new() { ClanNickName = ClanCreateNickName, ClanJoinOption = ClanCreateJoinOption };

    protected override void Apply(ClanCreateResponse answer) => Account.CurrencyInfo.SyncCurrency(answer.AccountCurrencyDB, true);

    protected override BaseMessage Done(ClanCreateResponse answer) => new ClanCreateResponseMessage();
}
