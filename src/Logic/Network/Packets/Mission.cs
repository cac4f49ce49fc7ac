/*
 * Carries the calls that list missions, claim their rewards and list guide mission seasons. The
 * list answer supplies progress records; a claim then names one mission with its progress record,
 * or a whole category, and the answer returns the added history and the parcels. Request and
 * answer share one Protocol value, by which ResponseConverter finds the answer class.
 */
namespace Zorv.Network;

public class MissionListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Mission_List;
    /// <summary>
    /// Null means that no event is named, which stays distinct from an id of 0.
    /// </summary>
    public long? EventContentId { get; set; }
}

/// <summary>`ClearedOrignalMissionIds` is spelled so on the wire.</summary>
public class MissionListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Mission_List;
    public List<long>? MissionHistoryUniqueIds { get; set; }
    public List<MissionProgressDB>? ProgressDBs { get; set; }
    public MissionInfo? DailySuddenMissionInfo { get; set; }
    public List<long>? ClearedOrignalMissionIds { get; set; }
}

public class MissionRewardRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Mission_Reward;
    public long MissionUniqueId { get; set; }
    public long ProgressServerId { get; set; }
    public long? EventContentId { get; set; }
}

public class MissionRewardResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Mission_Reward;
    public MissionHistoryDB? AddedHistoryDB { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

/// <summary>
/// Selects by category instead of by mission id, so its answer has a list of added histories where
/// the single claim has one record.
/// </summary>
public class MissionMultipleRewardRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Mission_MultipleReward;
    public MissionCategory MissionCategory { get; set; }
    public long? GuideMissionSeasonId { get; set; }
    public long? EventContentId { get; set; }
}

public class MissionMultipleRewardResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Mission_MultipleReward;
    public List<MissionHistoryDB>? AddedHistoryDBs { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class GuideMissionSeasonListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Mission_GuideMissionSeasonList;
}

public class GuideMissionSeasonListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Mission_GuideMissionSeasonList;
    public List<GuideMissionSeasonDB>? GuideMissionSeasonDBs { get; set; }
}
