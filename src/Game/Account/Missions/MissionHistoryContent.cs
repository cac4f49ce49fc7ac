namespace Zorv.Accounts;

/// <summary>A mission whose reward was claimed.</summary>
public sealed class MissionHistoryContent : MissionContentBase
{
    /// <summary>The mission keeps the rewards that it had.</summary>
    public MissionHistoryContent(MissionContentBase claimed) : base(claimed.info)
    {
        Rewards = claimed.Rewards;
        IsHistory = true;
        Complete = true;
        CompleteCount = MissionMeasures.Of(CompleteConditionType) switch
        {
            MissionMeasure.None => 0,
            MissionMeasure.Within => 1,
            _ => info.CompleteConditionCount,
        };
        CurrentCount = CompleteCount;
    }
}
