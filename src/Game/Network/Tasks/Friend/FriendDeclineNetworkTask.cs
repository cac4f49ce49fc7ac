namespace Zorv.Network;

public sealed class FriendDeclineNetworkTask : FriendRelationTask<FriendDeclineFriendRequestRequest, FriendDeclineFriendRequestResponse>
{
    protected override FriendDeclineFriendRequestRequest BuildRequest() => new() { TargetAccountId = TargetId };

    protected override void Apply(FriendDeclineFriendRequestResponse answer) => Account.FriendInfoObject.SyncDBs(answer.FriendDBs, answer.SentRequestFriendDBs, answer.ReceivedRequestFriendDBs);
}
