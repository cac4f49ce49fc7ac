/*
 * Claims the reward and notes the time of the claim locally, then announces it with a message.
 */
namespace Zorv.Network;

public sealed class AccountLinkRewardResponseMessage : NetworkResponseMessage;

/// <summary>The reward for linking the publisher's account.</summary>
public sealed class AccountLinkRewardNetworkTask : SessionTask<AccountLinkRewardRequest, AccountLinkRewardResponse>
{
    protected override AccountLinkRewardRequest BuildRequest() => new();

    /// <summary>
    /// The date is the server clock's time when the answer is applied, not a field of the answer.
    /// </summary>
    protected override void Apply(AccountLinkRewardResponse answer) => Account.AccountInfo.LinkRewardDate = ServerClock.Now;

    protected override BaseMessage Done(AccountLinkRewardResponse answer) => new AccountLinkRewardResponseMessage();
}
