namespace Zorv.Network;

public sealed class RaidEnterBattleResponseMessage(WebAPIErrorCode error, RaidEnterBattleResponse? response, int echelonNumber)
    : AnswerMessage<RaidEnterBattleResponse>(error, response)
{
    public int EchelonNumber { get; } = echelonNumber;
}

public sealed class RaidEnterBattleNetworkTask : SessionTask<RaidEnterBattleRequest, RaidEnterBattleResponse>
{
    public long RaidServerId { get; set; }

    public long RaidUniqueId { get; set; }

    public bool IsPractice { get; set; }

    public int EchelonNumber { get; set; }

    public ClanAssistUseInfo? AssistUseInfo { get; set; }

    protected override RaidEnterBattleRequest BuildRequest() => new()
    {
        RaidServerId = RaidServerId,
        RaidUniqueId = RaidUniqueId,
        IsPractice = IsPractice,
        EchelonId = EchelonNumber,
        AssistUseInfo = AssistUseInfo,
    };

    protected override BaseMessage Ended(WebAPIErrorCode error, RaidEnterBattleResponse? answer) =>
        new RaidEnterBattleResponseMessage(error, answer, EchelonNumber);
}
