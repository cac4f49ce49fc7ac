/*
 * Ends the friendship with TargetId; FriendRelationTask handles the returned lists.
 */
namespace Zorv.Network;

public sealed class FriendRemoveNetworkTask : FriendRelationTask<FriendRemoveRequest, FriendRemoveResponse>
{
    protected override FriendRemoveRequest BuildRequest() => new() { TargetAccountId = TargetId };
}
