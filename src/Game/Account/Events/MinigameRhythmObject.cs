namespace Zorv.Accounts;

/// <summary>What the player has reached in the rhythm game, as the last list told.</summary>
public sealed class MinigameRhythmObject : IAccountPart
{
    public List<MiniGameHistoryDB>? MiniGameHistoryDBs { get; private set; }

    public void Forget() => MiniGameHistoryDBs = null;

    public void SyncHistory(List<MiniGameHistoryDB>? histories) => MiniGameHistoryDBs = histories;

    /// <summary>The list is that of one event, so the stage is enough.</summary>
    public MiniGameHistoryDB? GetHistory(MiniGameRhythmData data) =>
        MiniGameHistoryDBs?.Find(history => history.UniqueId == data.UniqueId);
}
