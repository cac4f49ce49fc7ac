/*
 * Loads the eliminate raid lobby into Account.EliminateRaidObject through the shared raid task
 * and, on entry, also refreshes the currency.
 */
namespace Zorv.Network;

public sealed class EliminateRaidLobbyResponseMessage(WebAPIErrorCode error, EliminateRaidLobbyResponse? response)
    : AnswerMessage<EliminateRaidLobbyResponse>(error, response);

public sealed class EliminateRaidLobbyNetworkTask()
    : AnyRaidLobbyTask<EliminateRaidLobbyRequest, EliminateRaidLobbyResponse, EliminateRaidLobbyInfoDB>(Account.EliminateRaidObject)
{
    /// <summary>The lobby is being entered: tickets may have charged since.</summary>
    public bool onEnter { get; set; }

    protected override void Apply(EliminateRaidLobbyResponse answer)
    {
        // The shared lobby sync runs in either case; with onEnter false, the currency in the
        // answer is ignored.
        base.Apply(answer);
        if (onEnter)
            Account.CurrencyInfo.SyncCurrency(answer.AccountCurrencyDB, true);
    }

    protected override BaseMessage Done(EliminateRaidLobbyResponse answer) =>
        new EliminateRaidLobbyResponseMessage(WebAPIErrorCode.None, answer);
}
