namespace Zorv.Network;

/// <summary>The result of a battle on a map, for screens that don't care whose map it is.</summary>
public interface ICampaignTacticResultNetworkTask
{
    public BattleSummary? Summary { get; set; }

    public SkillCardHand? Hand { get; set; }

    public TacticSkipSummary? SkipSummary { get; set; }

    public SessionTask ToSessionTask();
}

public abstract class EnterTacticTask<TRequest, TResponse>
    : StrategyMapTask<TRequest, TResponse> where TRequest : RequestPacket where TResponse : ResponsePacket, new()
{
    public long StagetUniqueId { get => StageUniqueId; set => StageUniqueId = value; }

    /// <summary>The player's unit on the map.</summary>
    public long EchelonIndex { get; set; }

    /// <summary>The unit that it attacks.</summary>
    public long EnemyIndex { get; set; }

    protected abstract BaseMessage Entered { get; }

    /// <summary>The battle starts from the next frame on, when the call is over.</summary>
    protected override void Apply(TResponse answer) => MessagingSystem.Instance.QueueMessage(Entered);

    protected override void LeaveMap() => LeaveMapFrom(nameof(UICampaign));
}

public abstract class TacticResultTask<TRequest, TResponse>
    : StrategyMapTask<TRequest, TResponse>,
    ICampaignTacticResultNetworkTask where TRequest : RequestPacket where TResponse : ResponsePacket, new()
{
    /// <summary>None for a battle that was skipped without a simulation.</summary>
    public BattleSummary? Summary { get; set; }

    public SkillCardHand? Hand { get; set; }

    public TacticSkipSummary? SkipSummary { get; set; }

    public SessionTask ToSessionTask() => this;

    protected override bool WebAPIErrorAction(ErrorPacket errorPacket) => false;
}
