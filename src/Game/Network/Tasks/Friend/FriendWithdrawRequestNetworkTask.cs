namespace Zorv.Network;

public sealed class FriendWithdrawRequestNetworkTask : FriendRelationTask<FriendCancelFriendRequestRequest, FriendCancelFriendRequestResponse>
{
    protected override FriendCancelFriendRequestRequest BuildRequest() => new() { TargetAccountId = TargetId };

    protected override void Apply(FriendCancelFriendRequestResponse answer) => Account.FriendInfoObject.SyncDBs(answer.FriendDBs, answer.SentRequestFriendDBs, answer.ReceivedRequestFriendDBs);
}
