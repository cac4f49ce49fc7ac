namespace Zorv.Network;

public sealed class RaidCreateBattleResponseMessage(WebAPIErrorCode error, RaidCreateBattleResponse? response, int echelonNumber)
    : AnswerMessage<RaidCreateBattleResponse>(error, response)
{
    public int EchelonNumber { get; } = echelonNumber;
}

public sealed class RaidCreateBattleNetworkTask : SessionTask<RaidCreateBattleRequest, RaidCreateBattleResponse>
{
    public long RaidUniqueId { get; set; }

    public Difficulty Difficulty { get; set; }

    public bool IsPublic { get; set; }

    /// <summary>Not sent: the message brings it to the screen that starts the battle.</summary>
    public int EchelonNumber { get; set; }

    public bool IsPractice { get; set; }

    public ClanAssistUseInfo? AssistUseInfo { get; set; }

    protected override RaidCreateBattleRequest BuildRequest() => new()
    {
        RaidUniqueId = RaidUniqueId,
        Difficulty = Difficulty,
        IsPublic = IsPublic,
        IsPractice = IsPractice,
        AssistUseInfo = AssistUseInfo,
    };

    protected override void Apply(RaidCreateBattleResponse answer)
    {
        Account.CurrencyInfo.SyncCurrency(answer.AccountCurrencyDB, true);
        if (Account.RaidObject.RaidLobbyInfo is RaidLobbyInfoDB lobby)
            lobby.PlayingRaidDB = answer.RaidDB;
    }

    protected override BaseMessage Ended(WebAPIErrorCode error, RaidCreateBattleResponse? answer) =>
        new RaidCreateBattleResponseMessage(error, answer, EchelonNumber);
}
