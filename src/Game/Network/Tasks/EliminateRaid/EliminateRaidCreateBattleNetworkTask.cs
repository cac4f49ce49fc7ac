namespace Zorv.Network;

public sealed class EliminateRaidCreateBattleResponseMessage(WebAPIErrorCode error, EliminateRaidCreateBattleResponse? response,
    int echelonNumber)
    : AnswerMessage<EliminateRaidCreateBattleResponse>(error, response)
{
    public int EchelonNumber { get; } = echelonNumber;
}

public sealed class EliminateRaidCreateBattleNetworkTask : SessionTask<EliminateRaidCreateBattleRequest, EliminateRaidCreateBattleResponse>
{
    public long RaidUniqueId { get; set; }

    /// <summary>Not sent: the message brings it to the screen that starts the battle.</summary>
    public int EchelonNumber { get; set; }

    public bool IsPractice { get; set; }

    public ClanAssistUseInfo? AssistUseInfo { get; set; }

    protected override EliminateRaidCreateBattleRequest BuildRequest() =>
        new() { RaidUniqueId = RaidUniqueId, IsPractice = IsPractice, AssistUseInfo = AssistUseInfo };

    protected override void Apply(EliminateRaidCreateBattleResponse answer)
    {
        Account.CurrencyInfo.SyncCurrency(answer.AccountCurrencyDB, true);
        if (Account.EliminateRaidObject.RaidLobbyInfo is RaidLobbyInfoDB lobby)
            lobby.PlayingRaidDB = answer.RaidDB;
    }

    protected override BaseMessage Ended(WebAPIErrorCode error, EliminateRaidCreateBattleResponse? answer) =>
        new EliminateRaidCreateBattleResponseMessage(error, answer, EchelonNumber);
}
