/*
 * Claims the reward of a single mission in an event's games. Apply syncs the parcels and records
 * the mission before it announces the red dot change, so that listeners see the new state. The
 * message pairs the parcel result with the mission id from the task, because that names what was
 * asked for.
 */
namespace Zorv.Network;

public sealed class MiniGameMissionRewardResponseMessage(long missionId, ParcelResultDB? parcelResult) : NetworkResponseMessage
{
    public long MisisonId { get; } = missionId;

    public ParcelResultDB? ParcelResult { get; } = parcelResult;
}

public sealed class MiniGameMissionRewardNetworkTask : SessionTask<MiniGameMissionRewardRequest, MiniGameMissionRewardResponse>
{
    public long MissionUniqueId { get; set; }

    public long ProgressServerId { get; set; }

    public long EventContentId { get; set; }

    protected override MiniGameMissionRewardRequest BuildRequest() =>
        new() { MissionUniqueId = MissionUniqueId, ProgressServerId = ProgressServerId, EventContentId = EventContentId };

    protected override void Apply(MiniGameMissionRewardResponse answer)
    {
        SyncParcels(answer, answer.ParcelResultDB);
        // The server sends at most one history here; it is wrapped into a list of one id, or an
        // empty list when none came.
        Account.EventContentMiniGameMission.SyncHistoryDBs(EventContentId,
            answer.AddedHistoryDB is MissionHistoryDB history ? [history.MissionUniqueId] : [], false);
        Tell(new RedDotChangedMessage());
    }

    protected override BaseMessage Done(MiniGameMissionRewardResponse answer) =>
        new MiniGameMissionRewardResponseMessage(MissionUniqueId, answer.ParcelResultDB);
}
