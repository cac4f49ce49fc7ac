/*
 * Claims the rewards of one mission category in an event's games. The parcels are synced first,
 * then the missions are recorded as rewarded, and then the red dots are told to refresh. The
 * message passes the parcel result on to whoever shows it.
 */
namespace Zorv.Network;

public sealed class MiniGameMissionMultipleRewardResponseMessage(ParcelResultDB? parcelResult) : NetworkResponseMessage
{
    public ParcelResultDB? ParcelResult { get; } = parcelResult;
}

public sealed class MiniGameMissionMultipleRewardNetworkTask
    : SessionTask<MiniGameMissionMultipleRewardRequest, MiniGameMissionMultipleRewardResponse>
{
    public MissionCategory MissionCategory { get; set; }

    public long EventContentId { get; set; }

    protected override MiniGameMissionMultipleRewardRequest BuildRequest() =>
        new() { MissionCategory = MissionCategory, EventContentId = EventContentId };

    protected override void Apply(MiniGameMissionMultipleRewardResponse answer)
    {
        SyncParcels(answer, answer.ParcelResultDB);
        // The store wants bare mission ids, so the histories are reduced to them; a missing list
        // becomes an empty one.
        Account.EventContentMiniGameMission.SyncHistoryDBs(EventContentId,
            answer.AddedHistoryDBs?.ConvertAll(static history => history.MissionUniqueId) ?? [], false);
        Tell(new RedDotChangedMessage());
    }

    protected override BaseMessage Done(MiniGameMissionMultipleRewardResponse answer) =>
        new MiniGameMissionMultipleRewardResponseMessage(answer.ParcelResultDB);
}
