namespace Zorv.Network;

public sealed class FriendRemoveNetworkTask : FriendRelationTask<FriendRemoveRequest, FriendRemoveResponse>
{
    protected override FriendRemoveRequest BuildRequest() => new() { TargetAccountId = TargetId };

    protected override void Apply(FriendRemoveResponse answer) => Account.FriendInfoObject.SyncDBs(answer.FriendDBs, answer.SentRequestFriendDBs, answer.ReceivedRequestFriendDBs);
}
