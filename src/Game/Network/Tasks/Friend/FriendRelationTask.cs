namespace Zorv.Network;

/// <summary>The lists of friends and requests have changed, or a change was refused.</summary>
public sealed class FriendDBsSyncNetworkResponseMessage(WebAPIErrorCode error, long targetAccountId) : NetworkResponseMessage(error)
{
    public long TargetAccountId { get; } = targetAccountId;
}

/// <summary>Changes how the player stands to somebody else. All lists come back.</summary>
public abstract class FriendRelationTask<TRequest, TResponse>
    : SessionTask<TRequest, TResponse> where TRequest : RequestPacket where TResponse : FriendListsResponse, new()
{
    public long TargetId { get; set; }

    protected override void Apply(TResponse answer) => Account.FriendInfoObject.SyncDBs(answer);

    protected override BaseMessage Ended(WebAPIErrorCode error, TResponse? answer) =>
        new FriendDBsSyncNetworkResponseMessage(error, TargetId);
}
