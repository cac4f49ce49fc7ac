namespace Zorv.Network;

public abstract class EnterMainStageMessage(CampaignStageInfo? stageInfo, CampaignStageHistoryDB? stageHistory, bool isPlaying)
    : NetworkResponseMessage
{
    public CampaignStageInfo? StageInfo { get; } = stageInfo;

    public CampaignStageHistoryDB? StageHistory { get; } = stageHistory;

    public bool IsPlaying { get; } = isPlaying;
}

public abstract class ConfirmMainStageMessage(CampaignStageInfo? stageInfo, bool missionStart) : NetworkResponseMessage
{
    public CampaignStageInfo? StageInfo { get; } = stageInfo;

    public bool MissionStart { get; } = missionStart;
}

/// <summary>The screen that enters a map has blocked input until it stands.</summary>
public abstract class RestartMainStageTask<TRequest, TResponse>
    : StrategyMapTask<TRequest, TResponse> where TRequest : RequestPacket where TResponse : ResponsePacket, new()
{
    protected override void Release() => UIManager.CanInputLayer[InputLayer.CampaignEnter] = true;

    protected override bool WebAPIErrorAction(ErrorPacket errorPacket) => false;
}

public abstract class EnterMainStageTask<TRequest, TResponse>
    : RestartMainStageTask<TRequest, TResponse> where TRequest : RequestPacket where TResponse : ResponsePacket, new()
{
    public CampaignStageInfo? StageInfo { get; set; }

    /// <summary>For listeners of the message.</summary>
    public CampaignStageHistoryDB? StageHistory { get; set; }

    /// <summary>A map that was left in the middle goes on.</summary>
    public bool IsPlaying { get; set; }
}

public abstract class ConfirmMainStageTask<TRequest, TResponse>
    : StrategyMapTask<TRequest, TResponse> where TRequest : RequestPacket where TResponse : ResponsePacket, new()
{
    public CampaignStageInfo? StageInfo { get; set; }

    /// <summary>For listeners of the message.</summary>
    public bool MissionStart { get; set; }

    protected override bool WebAPIErrorAction(ErrorPacket errorPacket) => false;
}
