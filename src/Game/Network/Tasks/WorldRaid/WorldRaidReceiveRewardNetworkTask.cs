namespace Zorv.Network;

public sealed class WorldRaidReceiveRewardNetworkTask : SessionTask<WorldRaidReceiveRewardRequest, WorldRaidReceiveRewardResponse>
{
    public long SeasonId { get; set; }

    public Action? errorCallback { get; set; }

    protected override WorldRaidReceiveRewardRequest BuildRequest() => new() { SeasonId = SeasonId };

    protected override void Apply(WorldRaidReceiveRewardResponse answer) => SyncParcels(answer, answer.ParcelResultDB, showRewards: true);

    protected override BaseMessage? Ended(WebAPIErrorCode error, WorldRaidReceiveRewardResponse? answer)
    {
        if (answer == null)
            errorCallback?.Invoke();
        return null;
    }
}
