/*
 * Reports a seen story and syncs its history from the answer.
 */
namespace Zorv.Network;

/// <summary>A story was seen.</summary>
public sealed class ScenarioGroupHistoryUpdateTask : SessionTask<ScenarioGroupHistoryUpdateRequest, ScenarioGroupHistoryUpdateResponse>
{
    public long Id { get; set; }

    public ScenarioContentType Type { get; set; }

    protected override ScenarioGroupHistoryUpdateRequest BuildRequest() => new() { ScenarioGroupUniqueId = Id, ScenarioType = (long)Type };

    protected override void Apply(ScenarioGroupHistoryUpdateResponse answer)
    {
        Account.ScenarioHistory.Sync(answer.ScenarioGroupHistoryDB);
        // Only a Favor story concerns Chirrup, which is told after the history is synced so that
        // it can find the story there.
        if (Type == ScenarioContentType.Favor)
            Account.ChirrupInfo.OnFavorScenarioHistorySync(Id);
    }
}
