namespace Zorv.Network;

public sealed class EliminateRaidEnterBattleResponseMessage(WebAPIErrorCode error, EliminateRaidEnterBattleResponse? response,
    int echelonNumber)
    : AnswerMessage<EliminateRaidEnterBattleResponse>(error, response)
{
    public int EchelonNumber { get; } = echelonNumber;
}

public sealed class EliminateRaidEnterBattleNetworkTask : SessionTask<EliminateRaidEnterBattleRequest, EliminateRaidEnterBattleResponse>
{
    public long RaidServerId { get; set; }

    public long RaidUniqueId { get; set; }

    public bool IsPractice { get; set; }

    public int EchelonNumber { get; set; }

    public ClanAssistUseInfo? AssistUseInfo { get; set; }

    protected override EliminateRaidEnterBattleRequest BuildRequest() => new()
    {
        RaidServerId = RaidServerId,
        RaidUniqueId = RaidUniqueId,
        IsPractice = IsPractice,
        EchelonId = EchelonNumber,
        AssistUseInfo = AssistUseInfo,
    };

    protected override BaseMessage Ended(WebAPIErrorCode error, EliminateRaidEnterBattleResponse? answer) =>
        new EliminateRaidEnterBattleResponseMessage(error, answer, EchelonNumber);
}
