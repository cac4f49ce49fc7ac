/*
 * Asks TargetId to be friends; FriendRelationTask stores the returned lists.
 */
namespace Zorv.Network;

public sealed class FriendSendRequestNetworkTask : FriendRelationTask<FriendSendFriendRequestRequest, FriendSendFriendRequestResponse>
{
    protected override FriendSendFriendRequestRequest BuildRequest() => new() { TargetAccountId = TargetId };
}
