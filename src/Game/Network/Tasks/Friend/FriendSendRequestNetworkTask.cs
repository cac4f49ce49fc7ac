namespace Zorv.Network;

public sealed class FriendSendRequestNetworkTask : FriendRelationTask<FriendSendFriendRequestRequest, FriendSendFriendRequestResponse>
{
    protected override FriendSendFriendRequestRequest BuildRequest() => new() { TargetAccountId = TargetId };

    protected override void Apply(FriendSendFriendRequestResponse answer) => Account.FriendInfoObject.SyncDBs(answer.FriendDBs, answer.SentRequestFriendDBs, answer.ReceivedRequestFriendDBs);
}
