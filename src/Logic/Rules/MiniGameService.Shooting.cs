namespace Zorv.Rules;

public static partial class MiniGameService
{
    /// <summary>Whether all that the run names exists.</summary>
    public static bool IsValidShootingStage(MiniGameShootingSummary? summary, out string errorMessage)
    {
        errorMessage = summary == null ? "Summary is null." : "";
        if (summary == null || DataManager.Get<MiniGameShootingData>() is not MiniGameShootingData game)
            return false;
        if (!game.TryGetShootingStageInfo(summary.StageId, out _))
            errorMessage = $"Stage {summary.StageId} not contain data.";
        else if (!game.TryGetCharacterExcel(summary.PlayerCharacterId, out _))
            errorMessage = $"Character {summary.PlayerCharacterId} not contain data.";
        else if (summary.GeasIds.FindIndex(id => !game.TryGetGeasExcel(id, out _)) is >= 0 and var unknown)
            errorMessage = $"Geas {summary.GeasIds[unknown]} not contain data.";
        else if (summary.KillEnemies.Keys.Where(id => !game.TryGetCharacterExcel(id, out _)).ToList() is [var enemy, ..])
            errorMessage = $"EnemieIds {enemy} not contain data.";
        return errorMessage == "";
    }

    public static MiniGameShootingHistoryDB GetOrCreateMiniGameShootingHistoryDB(DateTime serverTime, long eventContentId, long uniqueId,
        IEnumerable<MiniGameShootingHistoryDB>? historyDBs)
    {
        if (historyDBs?.FirstOrDefault(history => history.EventContentId == eventContentId
            && history.UniqueId == uniqueId) is not MiniGameShootingHistoryDB known)
            return new() { EventContentId = eventContentId, UniqueId = uniqueId, LastUpdateDate = serverTime };
        BuiildMiniGameShootingHistoryDB(serverTime, known);
        return known;
    }

    /// <summary>Each day begins anew. The date stays until the next run.</summary>
    public static void BuiildMiniGameShootingHistoryDB(DateTime serverTime, MiniGameShootingHistoryDB historyDB)
    {
        if (TimeService.IsSameDay(historyDB.LastUpdateDate, serverTime))
            return;
        historyDB.ArriveSection = 0;
        historyDB.IsClearToday = false;
    }

    public static void BuiildMiniGameShootingHistoryDBs(DateTime serverTime, IEnumerable<MiniGameShootingHistoryDB> historyDBs)
    {
        foreach (var history in historyDBs)
            BuiildMiniGameShootingHistoryDB(serverTime, history);
    }
}
