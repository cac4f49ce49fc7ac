/*
 * Fetches the friend list and hands the whole answer to FriendInfoObject.
 */
namespace Zorv.Network;

public sealed class FriendListNetworkTask : SessionTask<FriendListRequest, FriendListResponse>
{
    protected override FriendListRequest BuildRequest() => new();

    protected override void Apply(FriendListResponse answer) => Account.FriendInfoObject.SyncList(answer);
}
