namespace Zorv.Network;

public sealed class EliminateRaidLobbyResponseMessage(WebAPIErrorCode error, EliminateRaidLobbyResponse? response)
    : AnswerMessage<EliminateRaidLobbyResponse>(error, response);

public sealed class EliminateRaidLobbyNetworkTask : SessionTask<EliminateRaidLobbyRequest, EliminateRaidLobbyResponse>
{
    /// <summary>The lobby is being entered: tickets may have charged since.</summary>
    public bool onEnter { get; set; }

    protected override EliminateRaidLobbyRequest BuildRequest() => new();

    protected override void Apply(EliminateRaidLobbyResponse answer)
    {
        Account.EliminateRaidObject.SyncLobby(answer);
        if (onEnter)
            Account.CurrencyInfo.SyncCurrency(answer.AccountCurrencyDB, true);
        Account.EliminateRaidObject.ForgetReward(answer);
    }

    protected override void Release() => UIManager.CanInputLayer[InputLayer.Login] = true;

    /// <summary>Between two seasons there is no lobby, and that is no error.</summary>
    protected override bool WebAPIErrorAction(ErrorPacket errorPacket)
    {
        if (errorPacket.ErrorCode != WebAPIErrorCode.RaidSeasonNotOpen)
            return false;
        Account.EliminateRaidObject.SyncLobby(null);
        return true;
    }

    protected override BaseMessage Done(EliminateRaidLobbyResponse answer) =>
        new EliminateRaidLobbyResponseMessage(WebAPIErrorCode.None, answer);
}
