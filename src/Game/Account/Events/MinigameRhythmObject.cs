namespace Zorv.Accounts;

/// <summary>What the player has reached in the rhythm game.</summary>
public sealed class MinigameRhythmObject
{
    public List<MiniGameHistoryDB>? HistoryDBs { get; private set; }

    public void SyncHistory(List<MiniGameHistoryDB>? histories) => HistoryDBs = histories;
}
