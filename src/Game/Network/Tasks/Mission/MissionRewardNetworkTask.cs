/*
 * Claims one mission's reward and applies it in the same order as the task for a whole category,
 * whose SyncRewarded it borrows. Request supplies the event id and the mission id again after the
 * answer, so it must not be swapped meanwhile.
 */
namespace Zorv.Network;

public sealed class MissionRewardResponseMessage(long missionId, ParcelResultDB? parcelResult) : NetworkResponseMessage
{
    public long MisisonId { get; } = missionId;

    public ParcelResultDB? ParcelResult { get; } = parcelResult;
}

public sealed class MissionRewardNetworkTask : SessionTask<MissionRewardRequest, MissionRewardResponse>
{
    public MissionRewardRequest Request { get; set; } = new();

    protected override MissionRewardRequest BuildRequest() => Request;

    protected override void Apply(MissionRewardResponse answer)
    {
        SyncParcels(answer, answer.ParcelResultDB);
        // A single history becomes a list of one to fit the shared method.
        MissionMultipleRewardNetworkTask.SyncRewarded(Request.EventContentId,
            answer.AddedHistoryDB is MissionHistoryDB history ? [history] : null);
        Tell(new RedDotChangedMessage());
    }

    protected override BaseMessage Done(MissionRewardResponse answer) =>
        new MissionRewardResponseMessage(Request.MissionUniqueId, answer.ParcelResultDB);
}
