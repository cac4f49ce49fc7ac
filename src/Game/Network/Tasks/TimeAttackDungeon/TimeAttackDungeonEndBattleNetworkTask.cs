namespace Zorv.Network;

public sealed class TimeAttackDungeonEndBattleResponseMessage(WebAPIErrorCode error, TimeAttackDungeonEndBattleResponse? response)
    : AnswerMessage<TimeAttackDungeonEndBattleResponse>(error, response);

public sealed class TimeAttackDungeonEndBattleNetworkTask
    : SessionTask<TimeAttackDungeonEndBattleRequest, TimeAttackDungeonEndBattleResponse>
{
    public int EchelonId { get; set; }

    public long RoomId { get; set; }

    public BattleSummary? Summary { get; set; }

    public ClanAssistUseInfo? AssistUseInfo { get; set; }

    protected override TimeAttackDungeonEndBattleRequest BuildRequest() =>
        new() { EchelonId = EchelonId, RoomId = RoomId, Summary = Summary, AssistUseInfo = AssistUseInfo };

    protected override void Apply(TimeAttackDungeonEndBattleResponse answer)
    {
        Account.TimeAttackObject.Sync(answer.RoomDB, false);
        Account.TimeAttackObject.ResetSyncTime();
        SyncParcels(answer, answer.ParcelResultDB);
    }

    /// <summary>A battle that took too long has no points, but it is no error.</summary>
    protected override bool WebAPIErrorAction(ErrorPacket errorPacket) =>
        errorPacket.ErrorCode == WebAPIErrorCode.TimeAttackDungeonRoomTimeOut;

    protected override BaseMessage Ended(WebAPIErrorCode error, TimeAttackDungeonEndBattleResponse? answer)
    {
        Account.TimeAttackObject.OnEndBattleResponse(error, answer);
        return new TimeAttackDungeonEndBattleResponseMessage(error, answer);
    }
}
