namespace Zorv.Network;

/// <summary>Asks for the opponent's team. The caller has blocked input and holds the toasts back.</summary>
public sealed class ArenaEnterBattlePart1NetworkTask : SessionTask<ArenaEnterBattlePart1Request, ArenaEnterBattlePart1Response>
{
    public ArenaEnterBattlePart1Request Req { get; set; } = new();

    protected override ArenaEnterBattlePart1Request BuildRequest() => Req;

    /// <summary>The client fights, and sends the result with the second call. It can't yet.</summary>
    protected override void Apply(ArenaEnterBattlePart1Response answer)
    {
        Release();
        BattleEntry.Start();
    }

    protected override void Release()
    {
        HoldMissionToasts(false);
        UIManager.CanInputLayer[InputLayer.ArenaSimulation] = true;
    }

    protected override Func<ErrorPacket, bool> OnlyClaim => static error =>
    {
        if (error.ErrorCode is not (WebAPIErrorCode.ArenaEchelonSettingTimeOver or WebAPIErrorCode.ArenaDefenderRankChange))
            return false;
        UIManager.Instance.GetOpened<UIFormation>()?.BackWithErrorCode(error.ErrorCode);
        return true;
    };
}
