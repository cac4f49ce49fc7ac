namespace Zorv.Network;

public sealed class FriendAcceptNetworkTask : FriendRelationTask<FriendAcceptFriendRequestRequest, FriendAcceptFriendRequestResponse>
{
    protected override FriendAcceptFriendRequestRequest BuildRequest() => new() { TargetAccountId = TargetId };

    protected override void Apply(FriendAcceptFriendRequestResponse answer) => Account.FriendInfoObject.SyncDBs(answer.FriendDBs, answer.SentRequestFriendDBs, answer.ReceivedRequestFriendDBs);
}
