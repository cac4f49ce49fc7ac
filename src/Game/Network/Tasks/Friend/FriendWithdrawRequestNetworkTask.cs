/*
 * Takes back the player's own request to TargetId; FriendRelationTask stores the returned lists.
 */
namespace Zorv.Network;

public sealed class FriendWithdrawRequestNetworkTask
    : FriendRelationTask<FriendCancelFriendRequestRequest, FriendCancelFriendRequestResponse>
{
    protected override FriendCancelFriendRequestRequest BuildRequest() => new() { TargetAccountId = TargetId };
}
