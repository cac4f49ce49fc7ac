namespace Zorv.Network;

/// <summary>What the player has reached in events whose stories stand in the browser.</summary>
public sealed class OpenConditionEventListNetworkTask : SessionTask<OpenConditionEventListRequest, OpenConditionEventListResponse>
{
    public List<long>? ConquestEventIds { get; set; }

    public Dictionary<long, long>? WorldRaidLocalBossSeasonAndGroupIds { get; set; }

    protected override OpenConditionEventListRequest BuildRequest() =>
        new() { ConquestEventIds = ConquestEventIds, WorldRaidSeasonAndGroupIds = WorldRaidLocalBossSeasonAndGroupIds };

    protected override void Apply(OpenConditionEventListResponse answer) => Account.OpenCondition.SyncEventList(answer);
}
