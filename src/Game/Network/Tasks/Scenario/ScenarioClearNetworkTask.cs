namespace Zorv.Network;

/// <summary>
/// An episode of the story browser was played to its end. Its chapter opens again, with what it has given or with the refusal.
/// </summary>
public sealed class ScenarioClearNetworkTask : SessionTask<ScenarioClearRequest, ScenarioClearResponse>
{
    public long Id { get; set; }

    /// <summary>Of the episode's last battle, if it has one.</summary>
    public BattleSummary? BattleSummary { get; set; }

    private bool isRefused;

    protected override ScenarioClearRequest BuildRequest() => new() { ScenarioId = Id, BattleSummary = BattleSummary };

    protected override void Apply(ScenarioClearResponse answer)
    {
        var rewards = UIService.ParcelResultDBToParcelInfos(answer.ParcelResultDB);
        var isFirst = !Account.ScenarioHistory.Cleared(Id);
        Account.ScenarioHistory.Sync(answer.ScenarioHistoryDB);
        SyncParcels(answer, answer.ParcelResultDB);
        if (isFirst && DataManager.Need<ScenarioModeData>().TryGetModeExcel(Id, out var row) && row.IsScenarioSpecialReward)
            UIManager.Instance.OpenAsync<UIScenarioEndReward>(static screen =>
                screen.SetData(static () => TaskManager.Instance.AddTask<LogoutTask>()));
        else
            new ScenarioChapterUIOpener(Id, rewards, answer.ParcelResultDB?.DisplaySequence).OpenUI();
    }

    /// <summary>The player learns of it on the chapter's screen, not above a story that is over.</summary>
    protected override void Refuse(Protocol answered, string packet)
    {
        isRefused = true;
        new ScenarioChapterUIOpener(Id, cb: () => base.Refuse(answered, packet)).OpenUI();
    }

    /// <summary>An answer that never came, or can't be read. A player that leaves the game meanwhile goes to the title.</summary>
    protected override void Release()
    {
        if (!isRefused && !TaskManager.Instance.HasTask<LogoutTask>())
            new ScenarioChapterUIOpener(Id).OpenUI();
    }
}
