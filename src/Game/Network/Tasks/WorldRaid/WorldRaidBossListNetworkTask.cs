namespace Zorv.Network;

public sealed class WorldRaidBossListResponseMessage(WebAPIErrorCode error, WorldRaidBossListResponse? response, bool isShowToast)
    : AnswerMessage<WorldRaidBossListResponse>(error, response)
{
    public bool IsShowToast { get; } = isShowToast;
}

public sealed class WorldRaidBossListNetworkTask : SessionTask<WorldRaidBossListRequest, WorldRaidBossListResponse>
{
    public enum SyncType
    {
        /// <summary>The account doesn't take the answer.</summary>
        None = 0,
        Manual = 1,

        /// <summary>From time to time, while the lobby is shown.</summary>
        Auto = 2,
    }

    public long SeasonId { get; set; }

    public bool RequestOnlyWorldBossData { get; set; }

    public SyncType Sync { get; set; }

    protected override WorldRaidBossListRequest BuildRequest() =>
        new() { SeasonId = SeasonId, RequestOnlyWorldBossData = RequestOnlyWorldBossData };

    /// <summary>The short list doesn't tell enough about a boss group that is new.</summary>
    private bool HasNewGroup(WorldRaidBossListResponse answer) =>
        RequestOnlyWorldBossData && (Account.WorldRaidObject.BossListInfoDB?.Count ?? 0) < (answer.BossListInfoDBs?.Count ?? 0);

    protected override void Apply(WorldRaidBossListResponse answer)
    {
        if (HasNewGroup(answer))
            return;
        if (!RequestOnlyWorldBossData)
            MarkScenarioBosses(answer.BossListInfoDBs ?? []);
        if (Sync != SyncType.None)
            Account.WorldRaidObject.Sync(answer, SeasonId, RequestOnlyWorldBossData, Sync == SyncType.Auto);
    }

    private static void MarkScenarioBosses(List<WorldRaidBossListInfoDB> groups)
    {
        var raids = DataManager.Need<WorldRaidData>();
        foreach (var group in groups)
            if (raids.TryGetScenarioBossInfoByGroupId(group.GroupId, out var stage)
                && group.LocalBossDBs?.Find(boss => boss.UniqueId == stage.Id) is WorldRaidLocalBossDB ofStory)
                ofStory.IsScenario = true;
    }

    protected override BaseMessage? Done(WorldRaidBossListResponse answer)
    {
        if (!HasNewGroup(answer))
            return new WorldRaidBossListResponseMessage(WebAPIErrorCode.None, answer, Sync == SyncType.Auto);
        NetworkTaskManager.Send(new WorldRaidBossListNetworkTask { SeasonId = SeasonId, Sync = SyncType.Auto });
        return null;
    }
}
