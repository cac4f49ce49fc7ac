/*
 * Asks the server to skip a main story stage, then updates the scenario history from the answer
 * and marks the story strategy as skipped.
 */
namespace Zorv.Network;

public sealed class ScenarioSkipMainStageResponseMessage : NetworkResponseMessage;

/// <summary>A player that only wants the story needn't play its maps.</summary>
public sealed class ScenarioSkipMainStageNetworkTask : SessionTask<ScenarioSkipMainStageRequest, ScenarioSkipMainStageResponse>
{
    public long StageUniqueId { get; set; }

    protected override ScenarioSkipMainStageRequest BuildRequest() => new() { StageUniqueId = StageUniqueId };

    protected override void Apply(ScenarioSkipMainStageResponse answer)
    {
        Account.ScenarioHistory.RefreshCampaignMainstageEndSummary(answer.SessionKey, answer.Protocol, true);
        Account.ScenarioHistory.IsSkippedStoryStrategy = true;
    }

    /// <summary>
    /// The message carries no data, since what the skip changed is kept in Account.ScenarioHistory.
    /// </summary>
    protected override BaseMessage Done(ScenarioSkipMainStageResponse answer) => new ScenarioSkipMainStageResponseMessage();
}
