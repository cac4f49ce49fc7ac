/*
 * Declines the request of TargetId; FriendRelationTask stores the returned lists and tells
 * listeners.
 */
namespace Zorv.Network;

public sealed class FriendDeclineNetworkTask : FriendRelationTask<FriendDeclineFriendRequestRequest, FriendDeclineFriendRequestResponse>
{
    protected override FriendDeclineFriendRequestRequest BuildRequest() => new() { TargetAccountId = TargetId };
}
