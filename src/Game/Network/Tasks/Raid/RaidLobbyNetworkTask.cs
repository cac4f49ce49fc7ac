namespace Zorv.Network;

public sealed class RaidLobbyResponseMessage(WebAPIErrorCode error, RaidLobbyResponse? response)
    : AnswerMessage<RaidLobbyResponse>(error, response);

public sealed class RaidLobbyNetworkTask : SessionTask<RaidLobbyRequest, RaidLobbyResponse>
{
    protected override RaidLobbyRequest BuildRequest() => new();

    protected override void Apply(RaidLobbyResponse answer)
    {
        Account.RaidObject.SyncLobby(answer);
        Account.RaidObject.ForgetReward(answer);
    }

    protected override void Release() => UIManager.CanInputLayer[InputLayer.Login] = true;

    /// <summary>Between two seasons there is no lobby, and that is no error.</summary>
    protected override bool WebAPIErrorAction(ErrorPacket errorPacket)
    {
        if (errorPacket.ErrorCode != WebAPIErrorCode.RaidSeasonNotOpen)
            return false;
        Account.RaidObject.SyncLobby(null);
        return true;
    }

    protected override BaseMessage Done(RaidLobbyResponse answer) => new RaidLobbyResponseMessage(WebAPIErrorCode.None, answer);
}
