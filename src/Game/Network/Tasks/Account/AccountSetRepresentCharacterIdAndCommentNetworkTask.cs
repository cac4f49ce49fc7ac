/*
 * Sends the request its caller has filled in and merges the returned account and character into
 * the local state, then reports the error code in a message.
 */
namespace Zorv.Network;

public sealed class AccountSetRepresentCharacterIdAndCommentResponseMessage(WebAPIErrorCode error) : NetworkResponseMessage(error);

/// <summary>The student beside the player's name, and what the player says of herself.</summary>
public sealed class AccountSetRepresentCharacterIdAndCommentNetworkTask
    : SessionTask<AccountSetRepresentCharacterAndCommentRequest, AccountSetRepresentCharacterAndCommentResponse>
{
    public AccountSetRepresentCharacterAndCommentRequest Req { get; set; } = new();

    /// <summary>
    /// The caller's own object is handed on, not a copy, so Req must be filled in before the task
    /// is sent.
    /// </summary>
    protected override AccountSetRepresentCharacterAndCommentRequest BuildRequest() => Req;

    protected override void Apply(AccountSetRepresentCharacterAndCommentResponse answer)
    {
        Account.AccountInfo.SyncAccountInfo(answer.SessionKey, answer.AccountDB);
        Account.CharacterInventory.Sync(answer.RepresentCharacterDB);
    }

    protected override BaseMessage Ended(WebAPIErrorCode error, AccountSetRepresentCharacterAndCommentResponse? answer) =>
        new AccountSetRepresentCharacterIdAndCommentResponseMessage(error);
}
