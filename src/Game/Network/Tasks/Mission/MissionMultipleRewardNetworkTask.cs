/*
 * Claims all rewards of a mission category and brings the account in line with the answer. The
 * parcels come first, then the rewarded missions, and the red dot message goes out last, when both
 * are in place. SyncRewarded is also used by the task for a single reward, so a change to it
 * touches both.
 */
namespace Zorv.Network;

public sealed class MissionMultipleRewardResponseMessage(ParcelResultDB? parcelResult) : NetworkResponseMessage
{
    public ParcelResultDB? ParcelResult { get; } = parcelResult;
}

/// <summary>Everything that waits in one category.</summary>
public sealed class MissionMultipleRewardNetworkTask : SessionTask<MissionMultipleRewardRequest, MissionMultipleRewardResponse>
{
    public MissionCategory MissionCategory { get; set; }

    /// <summary>
    /// Sent to the server but not used when the answer is applied.
    /// </summary>
    public long? GuideMissionSeasonId { get; set; }

    public long? EventContentId { get; set; }

    protected override MissionMultipleRewardRequest BuildRequest() =>
        new() { MissionCategory = MissionCategory, GuideMissionSeasonId = GuideMissionSeasonId, EventContentId = EventContentId };

    protected override void Apply(MissionMultipleRewardResponse answer)
    {
        SyncParcels(answer, answer.ParcelResultDB);
        SyncRewarded(EventContentId, answer.AddedHistoryDBs);
        Tell(new RedDotChangedMessage());
    }

    /// <summary>
    /// The id picks the store: with a value the histories go to that event's missions, with null to
    /// the general ones.
    /// </summary>
    internal static void SyncRewarded(long? eventContentId, List<MissionHistoryDB>? histories)
    {
        // A missing list counts as no missions, so the stores are never handed null.
        var ids = histories?.ConvertAll(static history => history.MissionUniqueId) ?? [];
        if (eventContentId is long id)
            Account.EventContentMission.SyncHistoryDBs(id, ids, false);
        else
            Account.Mission.SyncHistoryMissions(ids, false);
    }

    protected override BaseMessage Done(MissionMultipleRewardResponse answer) =>
        new MissionMultipleRewardResponseMessage(answer.ParcelResultDB);
}
