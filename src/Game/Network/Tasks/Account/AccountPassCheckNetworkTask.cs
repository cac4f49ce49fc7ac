/*
 * Sends a device id and, from the answer, opens the session that later requests are stamped with.
 */
namespace Zorv.Network;

public sealed class AccountPassCheckResponseMessage : NetworkResponseMessage;

/// <summary>Logs a device in.</summary>
public sealed class AccountPassCheckNetworkTask : SessionTask<AccountPassCheckRequest, AccountPassCheckResponse>
{
    public string DevId { get; set; } = "";

    protected override AccountPassCheckRequest BuildRequest() => new() { DevId = DevId };

    protected override void Apply(AccountPassCheckResponse answer)
    {
        // The id becomes the account's own only here, once there is an answer to apply.
        Account.AccountInfo.DevId = DevId;
        Account.AccountInfo.SessionKey = answer.SessionKey;
        GameMain.UseEncryptPacket = answer.UseEncryptPacket;
    }

    protected override BaseMessage Done(AccountPassCheckResponse answer) => new AccountPassCheckResponseMessage();
}
