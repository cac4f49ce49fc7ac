/*
 * Carries the calls that list, set and look up by event the conditions for opening content, each
 * request sharing its Protocol value with its answer.
 */
namespace Zorv.Network;

public class OpenConditionListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.OpenCondition_List;
}

public class OpenConditionListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.OpenCondition_List;
    public List<OpenConditionContent>? ConditionContents { get; set; }
}

public class OpenConditionSetRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.OpenCondition_Set;
    public OpenConditionDB? ConditionDB { get; set; }
}

/// <summary>
/// One condition is sent but a list comes back, so a caller must not assume that the answer holds
/// just the record it set.
/// </summary>
public class OpenConditionSetResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.OpenCondition_Set;
    public List<OpenConditionDB>? ConditionDBs { get; set; }
}

public class OpenConditionEventListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.OpenCondition_EventList;
    public List<long>? ConquestEventIds { get; set; }
    /// <summary>
    /// Maps a season to a group, so each season can ask for one group only.
    /// </summary>
    public Dictionary<long, long>? WorldRaidSeasonAndGroupIds { get; set; }
}

public class OpenConditionEventListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.OpenCondition_EventList;
    /// <summary>
    /// Each key holds a list of tiles; the map, or a key in it, may be missing.
    /// </summary>
    public Dictionary<long, List<ConquestTileDB>>? ConquestTiles { get; set; }
    public Dictionary<long, List<WorldRaidLocalBossDB>>? WorldRaidLocalBossDBs { get; set; }
}
