namespace Zorv.Network;

public sealed class TimeAttackDungeonCreateBattleNetworkTask
    : SessionTask<TimeAttackDungeonCreateBattleRequest, TimeAttackDungeonCreateBattleResponse>
{
    public bool IsPractice { get; set; }

    protected override TimeAttackDungeonCreateBattleRequest BuildRequest() => new() { IsPractice = IsPractice };

    protected override void Apply(TimeAttackDungeonCreateBattleResponse answer)
    {
        SyncParcels(answer, answer.ParcelResultDB);
        Account.TimeAttackObject.Sync(answer.RoomDB, false);
        UIManager.Instance.GetOpened<UITimeAttackLobby>()?.OnCreateRoom();
    }
}
