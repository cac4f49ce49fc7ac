/*
 * Accepts the request of TargetId; FriendRelationTask stores the returned lists and tells
 * listeners.
 */
namespace Zorv.Network;

public sealed class FriendAcceptNetworkTask : FriendRelationTask<FriendAcceptFriendRequestRequest, FriendAcceptFriendRequestResponse>
{
    protected override FriendAcceptFriendRequestRequest BuildRequest() => new() { TargetAccountId = TargetId };
}
