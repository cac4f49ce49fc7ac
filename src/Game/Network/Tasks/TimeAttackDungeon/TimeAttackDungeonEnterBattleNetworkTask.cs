namespace Zorv.Network;

public sealed class TimeAttackDungeonEnterBattleNetworkTask
    : SessionTask<TimeAttackDungeonEnterBattleRequest, TimeAttackDungeonEnterBattleResponse>
{
    public long RoomId { get; set; }

    public long GeasId { get; set; }

    public long DungeonId { get; set; }

    public int EchelonNumber { get; set; }

    public ClanAssistUseInfo? AssistUseInfo { get; set; }

    protected override TimeAttackDungeonEnterBattleRequest BuildRequest() => new() { RoomId = RoomId, AssistUseInfo = AssistUseInfo };

    protected override void Apply(TimeAttackDungeonEnterBattleResponse answer) =>
        Account.TimeAttackObject.OnEnterBattleResponse(answer, RoomId, GeasId, DungeonId, EchelonNumber, AssistUseInfo);

    protected override void Release() => Account.TimeAttackObject.ResetSyncTime();

    /// <summary>Whatever the network client doesn't meet itself leads back to the lobby.</summary>
    protected override Func<ErrorPacket, bool> OnlyClaim => static error =>
    {
        TimeAttackDungeonObject.OnEnterBattleResponse(error.ErrorCode);
        return true;
    };
}
