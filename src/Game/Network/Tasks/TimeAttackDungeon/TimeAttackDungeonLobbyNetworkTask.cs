namespace Zorv.Network;

public sealed class TimeAttackDungeonLobbyNetworkTask : SessionTask<TimeAttackDungeonLobbyRequest, TimeAttackDungeonLobbyResponse>
{
    protected override TimeAttackDungeonLobbyRequest BuildRequest() => new();

    protected override void Apply(TimeAttackDungeonLobbyResponse answer)
    {
        Account.TimeAttackObject.Sync(answer);
        SyncParcels(answer, answer.ParcelResultDB);
    }
}
