/*
 * Answers the client's calls for rhythm stages: the list of played songs, the entry to a chart,
 * and its result. Enter checks that the event runs and that the chart is open, then leaves an
 * entry with Arcade. End asks Arcade for the entry of the same event and chart, tests the told
 * summary against the chart, and only then writes a history and reports the missions. The book's
 * Songs link the two: End adds to them, and Enter reads them to decide which charts are open.
 */
namespace Zorv.LocalServer;

/// <summary>The stage of songs. A song pays nothing by itself: its points open charts, and missions count them.</summary>
internal static class RhythmCalls
{
    private const EventContentType Game = EventContentType.MiniGameRhythm;

    public static void Register(GameServer server)
    {
        server.On<MiniGameStageListRequest, MiniGameStageListResponse>(static (call, request) =>
            new() { MiniGameHistoryDBs = Songs(call, request.EventContentId) });
        server.On<MiniGameEnterStageRequest, MiniGameEnterStageResponse>(Enter);
        server.On<MiniGameResultRequest, MiniGameResultResponse>(End);
    }

    private static List<MiniGameHistoryDB> Songs(ServerCall call, long eventContentId) =>
        Arcade.Read(call).Songs.FindAll(song => song.EventContentId == eventContentId);

    private static MiniGameEnterStageResponse Enter(ServerCall call, MiniGameEnterStageRequest request)
    {
        Arcade.Season(call, Game, request.EventContentId, WebAPIErrorCode.MiniGameStageIsNotOpen);
        var games = DataManager.Need<MiniGameData>();
        // The order matters, since the first lookup fills the stage whose music the second one
        // needs. The last test sees only the player's songs of this event, so songs of another
        // event open nothing here.
        if (!games.TryGetMiniGameRhythm(request.UniqueId, out var stage)
            || !games.TryGetBgmInfo(request.EventContentId, stage.RhythmBgmId, out _)
            || !MiniGameService.IsOpenRhythmStage(request.EventContentId, request.UniqueId, Songs(call, request.EventContentId)))
            throw new GameError(WebAPIErrorCode.MiniGameStageIsNotOpen, $"The chart {request.UniqueId} is closed to this player.");
        Arcade.Enter(call, Game, request.EventContentId, request.UniqueId);
        return new();
    }

    private static MiniGameResultResponse End(ServerCall call, MiniGameResultRequest request)
    {
        var entry = Arcade.Entry(call, Game, request.EventContentId, request.UniqueId, WebAPIErrorCode.MiniGameStageInvalidResult);
        var book = Arcade.Change(call);
        // Each test leans on those before it. The lookup fills stage, and WasPlayed turns away a
        // missing summary, because a null note count equals no number; that is why the later tests
        // may take the summary as present. WasPlayed also wants the music's whole length to have
        // passed: a song of 120 seconds entered at 12:00:00 is refused up to and including
        // 12:02:00.
        if (!DataManager.Need<MiniGameData>().TryGetMiniGameRhythm(entry.UniqueId, out var stage)
            || !WasPlayed(call, entry, stage, request.Summary)
            || MiniGameService.CreateMiniGameResult(entry.EventContentId, entry.UniqueId, request.Summary) is not MiniGameResult result
            || !MiniGameService.IsValidRhythmStage(entry.EventContentId, entry.UniqueId, call.Now, book.Songs, result, request.Summary)
            || !MiniGameService.IsPossibleRhythmRun(request.Summary!, stage))
            throw new GameError(WebAPIErrorCode.MiniGameStageInvalidResult, $"Nobody plays {entry.UniqueId} like that.");
        var history = MiniGameService.CreateMiniGameHistoryDB(call.Now, result, book.Songs);
        // The history may be one that the book holds already, and adding that again would list the
        // song twice.
        if (!book.Songs.Contains(history))
            book.Songs.Add(history);
        Arcade.Settle(call, null, null);
        Count(call, result);
        return new();
    }

    /// <summary>The whole chart, from its first note to the end of the music.</summary>
    private static bool WasPlayed(ServerCall call, MinigameEntry entry, MiniGameRhythmData stage, MinigameRhythmSummary? run) =>
        DataManager.Need<MiniGameData>().TryGetBgmInfo(entry.EventContentId, stage.RhythmBgmId, out var song)
        && entry.Time.AddSeconds(song.Excel.BgmLength) < call.Now
        && run?.TotalNoteCount == MinigameBeatmapData.Load(stage.RhythmFileName).NoteList.Count;

    /// <summary>
    /// Runs only after End has accepted the result. The total score goes to three conditions alike,
    /// and every report carries the chart's id.
    /// </summary>
    private static void Count(ServerCall call, MiniGameResult song)
    {
        call.Did(MissionCompleteConditionType.Reset_ClearStageRhythm, 1, song.UniqueId);
        call.Did(MissionCompleteConditionType.Reset_GetTotalScoreRhythm, song.TotalScore, song.UniqueId);
        call.Did(MissionCompleteConditionType.Reset_GetBestScoreRhythm, song.TotalScore, song.UniqueId);
        call.Did(MissionCompleteConditionType.Reset_GetSpecificScoreRhythm, song.TotalScore, song.UniqueId);
        call.Did(MissionCompleteConditionType.Reset_GetComboCountRhythm, song.ComboCount, song.UniqueId);
        call.Did(MissionCompleteConditionType.Reset_GetFeverCountRhythm, song.FeverCount, song.UniqueId);
        call.Did(MissionCompleteConditionType.Reset_GetCriticalCountRhythm, song.CriticalCount, song.UniqueId);
        // The other conditions are told even when their value is zero; this one counts a deed, so
        // it is told only when the combo held throughout.
        if (song.AllCombo)
            call.Did(MissionCompleteConditionType.Reset_GetFullComboRhythm, 1, song.UniqueId);
    }
}
