/*
 * Sends the chosen name, stores it locally once Apply runs, and reports the outcome in a message.
 */
namespace Zorv.Network;

public sealed class AccountCallnameResponseMessage(WebAPIErrorCode error) : NetworkResponseMessage(error);

/// <summary>What the students call the player.</summary>
public sealed class AccountCallnameNetworkTask : SessionTask<AccountCallNameRequest, AccountCallNameResponse>
{
    public string Callname { get; set; } = "";

    protected override AccountCallNameRequest BuildRequest() => new() { CallName = Callname };

    /// <summary>
    /// The name kept is the one sent, since nothing is read from the answer.
    /// </summary>
    protected override void Apply(AccountCallNameResponse answer) => Account.AccountInfo.Callname = Callname;

    protected override BaseMessage Ended(WebAPIErrorCode error, AccountCallNameResponse? answer) =>
        new AccountCallnameResponseMessage(error);
}
