namespace Zorv.Network;

public sealed class WorldRaidEnterBattleResponseMessage(WebAPIErrorCode error, WorldRaidEnterBattleResponse? response,
    WorldRaidEnterBattleNetworkTask task)
    : AnswerMessage<WorldRaidEnterBattleResponse>(error, response)
{
    public WorldRaidLocalBossDB? LocalBossDB { get; } = task.LocalBossDB;

    public bool IsPractice { get; } = task.IsPractice;

    public bool IsTicket { get; } = task.IsTicket;

    public int EchelonNumber { get; } = task.EchelonId;

    public List<ClanAssistUseInfo>? AssistUseInfos { get; } = task.AssistUseInfos;

    public bool IsRetry { get; } = task.IsRetry;
}

public sealed class WorldRaidEnterBattleNetworkTask : SessionTask<WorldRaidEnterBattleRequest, WorldRaidEnterBattleResponse>
{
    public WorldRaidLocalBossDB? LocalBossDB { get; set; }

    public int EchelonId { get; set; }

    public bool IsPractice { get; set; }

    public bool IsTicket { get; set; }

    public bool IsRetry { get; set; }

    public List<ClanAssistUseInfo>? AssistUseInfos { get; set; }

    protected override WorldRaidEnterBattleRequest BuildRequest() => new()
    {
        SeasonId = LocalBossDB!.SeasonId,
        GroupId = LocalBossDB.GroupId,
        UniqueId = LocalBossDB.UniqueId,
        EchelonId = EchelonId,
        IsPractice = IsPractice,
        IsTicket = IsTicket,
        AssistUseInfos = AssistUseInfos,
    };

    protected override BaseMessage Ended(WebAPIErrorCode error, WorldRaidEnterBattleResponse? answer) =>
        new WorldRaidEnterBattleResponseMessage(error, answer, this);
}
