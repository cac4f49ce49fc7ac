namespace Zorv.Network;

public sealed class RaidBattleUpdateMessage(WebAPIErrorCode error, RaidBattleDB? raidBattleDB) : NetworkResponseMessage(error)
{
    public RaidBattleDB? RaidBattleDB { get; } = raidBattleDB;
}

/// <summary>While several fight one boss, each tells the server what he has done to it.</summary>
public sealed class RaidBattleUpdateNetworkTask : SessionTask<RaidBattleUpdateRequest, RaidBattleUpdateResponse>
{
    public RaidBattleUpdateRequest Request { get; set; } = new();

    protected override RaidBattleUpdateRequest BuildRequest() => Request;

    protected override BaseMessage Ended(WebAPIErrorCode error, RaidBattleUpdateResponse? answer) =>
        new RaidBattleUpdateMessage(error, answer?.RaidBattleDB);
}
