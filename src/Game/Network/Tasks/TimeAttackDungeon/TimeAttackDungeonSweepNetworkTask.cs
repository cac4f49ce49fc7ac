namespace Zorv.Network;

public sealed class TimeAttackDungeonSweepResponseMessage(WebAPIErrorCode error, TimeAttackDungeonSweepResponse? response)
    : AnswerMessage<TimeAttackDungeonSweepResponse>(error, response);

public sealed class TimeAttackDungeonSweepNetworkTask : SessionTask<TimeAttackDungeonSweepRequest, TimeAttackDungeonSweepResponse>
{
    public long Count { get; set; }

    protected override TimeAttackDungeonSweepRequest BuildRequest() => new() { SweepCount = Count };

    protected override void Apply(TimeAttackDungeonSweepResponse answer)
    {
        Account.TimeAttackObject.Sync(answer.RoomDB, false);
        SyncParcels(answer, answer.ParcelResultDB);
    }

    protected override BaseMessage Ended(WebAPIErrorCode error, TimeAttackDungeonSweepResponse? answer) =>
        new TimeAttackDungeonSweepResponseMessage(error, answer);
}
