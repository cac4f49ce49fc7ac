/*
 * Fetches the player's card and stores it, then tells listeners whether that worked.
 */
namespace Zorv.Network;

/// <summary>
/// The error may be left out because FriendSetIdCardNetworkTask sends this message too, after a
/// successful change.
/// </summary>
public sealed class FriendGetIdCardResponseMessage(WebAPIErrorCode error = WebAPIErrorCode.None) : NetworkResponseMessage(error);

/// <summary>The player's own card.</summary>
public sealed class FriendGetIdCardNetworkTask : SessionTask<FriendGetIdCardRequest, FriendGetIdCardResponse>
{
    protected override FriendGetIdCardRequest BuildRequest() => new();

    protected override void Apply(FriendGetIdCardResponse answer) => Account.FriendInfoObject.SyncMyCard(answer.FriendIdCardDB);

    protected override BaseMessage Ended(WebAPIErrorCode error, FriendGetIdCardResponse? answer) =>
        new FriendGetIdCardResponseMessage(error);
}
