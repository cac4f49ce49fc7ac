/*
 * Trades the queue's ticket for a session key and tells listeners whether the player was let in.
 * Apply stores the key or shows a notice, and Done turns the same ResultState into an error code,
 * so both must judge it alike.
 */
namespace Zorv.Network;

public sealed class AccountCheckPellamResponseMessage(WebAPIErrorCode error) : NetworkResponseMessage(error);

/// <summary>Turns a ticket of the queue into a session, if the publisher knows the player.</summary>
public sealed class AccountCheckPellamNetworkTask : SessionTask<AccountCheckPellamRequest, AccountCheckPellamResponse>
{
    private const int Accepted = 1;

    public string EnterTicket { get; set; } = "";

    /// <summary>An answer alone is no yes.</summary>
    public bool IsAccepted => Response?.ResultState == Accepted;

    protected override AccountCheckPellamRequest BuildRequest() => new() { EnterTicket = EnterTicket };

    protected override void Apply(AccountCheckPellamResponse answer)
    {
        // The encryption setting is taken over even on a refusal; the session key only on
        // acceptance.
        GameMain.UseEncryptPacket = answer.UseEncryptPacket;
        if (answer.ResultState == Accepted)
            Account.AccountInfo.SessionKey = answer.SessionKey;
        else if (DataManager.Get<LocalizeData>()?.GetText(nameof(WebAPIErrorCode.PellamCheckFail)) is { Length: > 0 } text)
            NetworkHost.ShowNotice(new Notice(text));
    }

    /// <summary>
    /// A call that was answered can still be reported as PellamCheckFail, so listeners must read
    /// Error.
    /// </summary>
    protected override BaseMessage Done(AccountCheckPellamResponse answer) =>
        new AccountCheckPellamResponseMessage(answer.ResultState == Accepted ? WebAPIErrorCode.None : WebAPIErrorCode.PellamCheckFail);
}
