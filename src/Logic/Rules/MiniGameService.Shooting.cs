/*
 * Judges finished runs of the shooting game and keeps their daily history. One check looks up the
 * ids that a run names, the other weighs its section and times against the stage; they are
 * separate calls, and the second needs a stage that exists, so the id check belongs first. The
 * history methods find or create a player's record and clear its daily fields once the day has
 * changed.
 */
namespace Zorv.Rules;

public static partial class MiniGameService
{
    /// <summary>Whether all that the run names exists.</summary>
    public static bool IsValidShootingStage(MiniGameShootingSummary? summary, out string errorMessage)
    {
        // Go by the result, not by the message: without game data the answer is false and the
        // message stays empty.
        errorMessage = summary == null ? "Summary is null." : "";
        if (summary == null || DataManager.Get<MiniGameShootingData>() is not MiniGameShootingData game)
            return false;
        // The chain stops at the first unknown id, so one message names one fault. Enemies are
        // looked up in the same table as the player's character.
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

    /// <summary>
    /// Whether the stage has the section, gives that much time on the way there, and can be won in it. `tolerance` is in seconds.
    /// </summary>
    public static bool IsPossibleShootingRun(MiniGameShootingSummary run, float tolerance, out string errorMessage)
    {
        var stage = DataManager.Need<MiniGameShootingData>().GetStageExcel(run.StageId);
        var sections = ConstData.MiniGameShootingData.HardStageId == run.StageId ? ConstData.MiniGameShootingData.HardSectionCount
            : ConstData.MiniGameShootingData.NormalSectionCount;
        // Durations are in milliseconds. With 60000 for the start, 30000 for each further section
        // and arrival in section 3, 120 seconds are given. The clamp keeps an impossible section
        // out of the product; it throws if the section count is below 1.
        var given = (stage.StartBattleDuration + stage.DefaultBattleDuration * (Math.Clamp(run.ArriveSection, 1, sections) - 1)) / 1000f;
        // A lost run may end in any section, a won one only in the last.
        if (run.ArriveSection < 1 || run.ArriveSection > sections || (run.IsWin && run.ArriveSection != sections))
            errorMessage = $"Section {run.ArriveSection} of {sections} doesn't end like that.";
        // What isn't a number is no time either.
        else if (!(run.LeftTimeSec >= 0 && run.ProgressedTimeSec >= 0 && run.LeftTimeSec + run.ProgressedTimeSec <= given + tolerance))
            errorMessage = $"{run.ProgressedTimeSec} and {run.LeftTimeSec} seconds are more than {given}.";
        else
            errorMessage = "";
        return errorMessage == "";
    }

    /// <summary>
    /// A new record is only returned, not added to the collection, so the caller must store it. A
    /// known one is changed in place.
    /// </summary>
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
        // Since the date isn't touched, a further call on the same day clears these fields again
        // until the caller stores a new LastUpdateDate with the run.
        historyDB.ArriveSection = 0;
        historyDB.IsClearToday = false;
    }

    public static void BuiildMiniGameShootingHistoryDBs(DateTime serverTime, IEnumerable<MiniGameShootingHistoryDB> historyDBs)
    {
        foreach (var history in historyDBs)
            BuiildMiniGameShootingHistoryDB(serverTime, history);
    }
}
