namespace Zorv.Network;

public sealed class AccountInvalidateTokenResponseMessage : NetworkResponseMessage;

/// <summary>No device may go on with this account: the player deletes it.</summary>
public sealed class AccountInvalidateTokenNetworkTask : SessionTask<AccountInvalidateTokenRequest, AccountInvalidateTokenResponse>
{
    protected override AccountInvalidateTokenRequest BuildRequest() => new();

    protected override BaseMessage Done(AccountInvalidateTokenResponse answer) => new AccountInvalidateTokenResponseMessage();
}
