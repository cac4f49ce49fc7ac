/*
 * Asks for a new account and keeps the session key from the answer, which NetworkSender then
 * stamps on later requests.
 */
namespace Zorv.Network;

public sealed class AccountCreateResponseMessage : NetworkResponseMessage;

/// <summary>Begins a new account.</summary>
public sealed class AccountCreateNetworkTask : SessionTask<AccountCreateRequest, AccountCreateResponse>
{
    /// <summary>
    /// An empty device id is sent as null.
    /// </summary>
    protected override AccountCreateRequest BuildRequest() =>
        new() { DevId = Account.AccountInfo.DevId is { Length: > 0 } device ? device : null };

    protected override void Apply(AccountCreateResponse answer) => Account.AccountInfo.SessionKey = answer.SessionKey;

    protected override BaseMessage Done(AccountCreateResponse answer) => new AccountCreateResponseMessage();
}
