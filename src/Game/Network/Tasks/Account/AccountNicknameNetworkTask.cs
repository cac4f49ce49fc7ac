/*
 * Sends the new nickname, keeps it locally once Apply runs, and passes the error code on to
 * listeners.
 */
namespace Zorv.Network;

public sealed class AccountNicknameResponseMessage(WebAPIErrorCode error) : NetworkResponseMessage(error);

/// <summary>The name under which others know the player.</summary>
public sealed class AccountNicknameNetworkTask : SessionTask<AccountNicknameRequest, AccountNicknameResponse>
{
    public string Nickname { get; set; } = "";

    protected override AccountNicknameRequest BuildRequest() => new() { Nickname = Nickname };

    protected override void Apply(AccountNicknameResponse answer) => Account.AccountInfo.Nickname = Nickname;

    /// <summary>
    /// The message carries the error code, so listeners must check it before showing the new name.
    /// </summary>
    protected override BaseMessage Ended(WebAPIErrorCode error, AccountNicknameResponse? answer) =>
        new AccountNicknameResponseMessage(error);
}
