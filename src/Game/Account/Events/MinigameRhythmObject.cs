namespace Zorv.Accounts;

/// <summary>What the player has reached in the rhythm game.</summary>
public sealed class MinigameRhythmObject : IAccountPart
{
    public List<MiniGameHistoryDB>? HistoryDBs { get; private set; }

    public void Forget() => HistoryDBs = null;

    public void SyncHistory(List<MiniGameHistoryDB>? histories) => HistoryDBs = histories;
}
