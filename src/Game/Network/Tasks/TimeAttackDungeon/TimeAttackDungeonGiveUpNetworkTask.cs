namespace Zorv.Network;

public sealed class TimeAttackDungeonGiveUpNetworkTask : SessionTask<TimeAttackDungeonGiveUpRequest, TimeAttackDungeonGiveUpResponse>
{
    public long RoomId { get; set; }

    protected override TimeAttackDungeonGiveUpRequest BuildRequest() => new() { RoomId = RoomId };

    protected override void Apply(TimeAttackDungeonGiveUpResponse answer)
    {
        SyncParcels(answer, answer.ParcelResultDB);
        Account.TimeAttackObject.Sync(answer);
        UIManager.Instance.GetOpened<UITimeAttackLobby>()?.OnGiveUp(answer.RoomDB);
    }
}
