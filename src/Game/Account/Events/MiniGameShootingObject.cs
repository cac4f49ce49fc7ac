namespace Zorv.Accounts;

/// <summary>How far the player came in the section shooter today, in the event whose lobby was asked last.</summary>
public sealed class MiniGameShootingObject : IAccountPart
{
    public List<MiniGameShootingHistoryDB>? MiniGameHistoryDBs { get; set; }

    public void Forget() => MiniGameHistoryDBs = null;

    public void SyncHistory(List<MiniGameShootingHistoryDB>? history) => MiniGameHistoryDBs = history;

    /// <summary>Null for a stage that wasn't reached today.</summary>
    public MiniGameShootingHistoryDB? GetHistory(long stageId) =>
        MiniGameHistoryDBs?.Find(history => history.UniqueId == stageId && history.IsValid());
}
