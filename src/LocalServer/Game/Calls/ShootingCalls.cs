/*
 * Runs the section shooter from lobby to result, and repeats a finished run by sweeping. Enter
 * leaves an entry with Arcade; End needs that entry, tests the told run, and raises today's record
 * before Arcade settles fee and rewards. Today's record holds the farthest section and whether the
 * stage was won, and Sweep pays out by those two values. Missions are counted from End alone, by
 * Count.
 */
namespace Zorv.LocalServer;

/// <summary>
/// The section shooter. Its entry only asks whether the fee can be paid: the result takes it, so a run that was cut off costs nothing.
/// </summary>
internal static class ShootingCalls
{
    private const EventContentType Game = EventContentType.MiniGameShooting;

    /// <summary>Both clocks are added up from many short frames.</summary>
    private const float Inexactness = 1;

    public static void Register(GameServer server)
    {
        server.On<MiniGameShootingLobbyRequest, MiniGameShootingLobbyResponse>(Visit);
        server.On<MiniGameShootingBattleEnterRequest, MiniGameShootingBattleEnterResponse>(Enter);
        server.On<MiniGameShootingBattleResultRequest, MiniGameShootingBattleResultResponse>(End);
        server.On<MiniGameShootingSweepRequest, MiniGameShootingSweepResponse>(Sweep);
    }

    /// <summary>
    /// Enter and Sweep come through here and so need a running season. End takes the stage from its
    /// entry and calls Stage directly.
    /// </summary>
    private static MiniGameShootingStageInfo OpenStage(ServerCall call, long eventContentId, long stageId)
    {
        Arcade.Season(call, Game, eventContentId, WebAPIErrorCode.MiniGameStageIsNotOpen);
        return Stage(stageId);
    }

    private static MiniGameShootingStageInfo Stage(long id) =>
        DataManager.Need<MiniGameShootingData>().TryGetShootingStageInfo(id, out var stage) ? stage
        : throw new GameError(WebAPIErrorCode.MiniGameShootingStageInvlid, $"There is no stage {id}.");

    private static MiniGameShootingLobbyResponse Visit(ServerCall call, MiniGameShootingLobbyRequest request)
    {
        Arcade.Season(call, Game, request.EventContentId, WebAPIErrorCode.MiniGameStageIsNotOpen);
        var histories = Arcade.Read(call).Runs.FindAll(run => run.EventContentId == request.EventContentId);
        // FindAll made a new list, so histories that are put into it here go to the client and not
        // into the book.
        MiniGameService.BuiildMiniGameShootingHistoryDBs(call.Now, histories);
        return new() { HistoryDBs = histories };
    }

    private static MiniGameShootingBattleEnterResponse Enter(ServerCall call, MiniGameShootingBattleEnterRequest request)
    {
        var stage = OpenStage(call, request.EventContentId, request.UniqueId);
        if (!call.Ledger.CanPay(stage.Cost))
            throw new GameError(WebAPIErrorCode.AccountCurrencyCannotAffordCost, $"The stage {stage.UniqueId} can't be paid.");
        Arcade.Enter(call, Game, request.EventContentId, stage.UniqueId);
        return new();
    }

    private static MiniGameShootingBattleResultResponse End(ServerCall call, MiniGameShootingBattleResultRequest request)
    {
        if (request.Summary is not MiniGameShootingSummary run)
            throw new GameError(WebAPIErrorCode.MiniGameStageInvalidResult, "No run was told.");
        var entry = Arcade.Entry(call, Game, run.EventContentId, run.StageId, WebAPIErrorCode.MiniGameStageInvalidResult);
        // Fault holds the words of whichever test failed, and they become the error's message. The
        // second test is given the slack for the two clocks and runs only when the first has
        // passed.
        if (!MiniGameService.IsValidShootingStage(run, out var fault) || !MiniGameService.IsPossibleShootingRun(run, Inexactness, out fault))
            throw new GameError(WebAPIErrorCode.MiniGameStageInvalidResult, fault);
        var stage = Stage(entry.UniqueId);
        var book = Arcade.Change(call);
        // The record may be new or one that the book holds; only a new one has to be added, or the
        // day would be listed twice.
        var today = MiniGameService.GetOrCreateMiniGameShootingHistoryDB(call.Now, entry.EventContentId, entry.UniqueId, book.Runs);
        if (!book.Runs.Contains(today))
            book.Runs.Add(today);
        // The record keeps the day's best. A run that reaches section 4 and then one that ends in
        // section 2 leave it at 4, and a win stays a win after later defeats. Sweep relies on
        // this.
        today.ArriveSection = Math.Max(today.ArriveSection, run.ArriveSection);
        today.IsClearToday |= run.IsWin;
        today.LastUpdateDate = call.Now;
        // The rewards go by this run's own section and outcome and not by the day's best, which
        // may come from an earlier run.
        Arcade.Settle(call, stage.Cost.ParcelInfos, stage.GetRewards(run.ArriveSection, run.IsWin));
        Count(call, run);
        return new();
    }

    /// <summary>A section is behind the player when the run went on from it, or was won there.</summary>
    private static void Count(ServerCall call, MiniGameShootingSummary run)
    {
        // Reaching section 3 without winning counts sections 1 and 2. Winning there moves the
        // bound up by one, so section 3 counts too.
        for (var section = 1L; section < run.ArriveSection + (run.IsWin ? 1 : 0); section++)
            call.Did(MissionCompleteConditionType.Reset_ClearSpecificSectionShooting, 1, Deeds.SectionOf(run.StageId, section));
        // The stage and the character count only for a won run, while sections passed on the way
        // to a defeat were counted above.
        if (!run.IsWin)
            return;
        call.Did(MissionCompleteConditionType.Reset_ClearCountShooting, 1, run.StageId);
        call.Did(MissionCompleteConditionType.Reset_ClearSpecificStageShooting, 1, run.StageId);
        call.Did(MissionCompleteConditionType.Reset_ClearSpecificCharacterShooting, 1, run.PlayerCharacterId);
    }

    /// <summary>Today's best run once more, as often as it is paid for.</summary>
    private static MiniGameShootingSweepResponse Sweep(ServerCall call, MiniGameShootingSweepRequest request)
    {
        var stage = OpenStage(call, request.EventContentId, request.UniqueId);
        var today = MiniGameService.GetOrCreateMiniGameShootingHistoryDB(call.Now, request.EventContentId, stage.UniqueId,
            Arcade.Read(call).Runs);
        // The upper bound keeps the count within the loop's int index below. Today's record must
        // also pass its own check, so a day without a usable run can't be repeated.
        if (request.SweepCount is < 1 or > int.MaxValue || !today.IsValid())
            throw new GameError(WebAPIErrorCode.MiniGameShootingCannotSweep, "There is nothing to repeat.");
        // The fee for all the repeats is taken at once, before the first reward is given, so
        // rewards of the sweep can't help to pay for it.
        Arcade.Pay(call, stage.Cost.ParcelInfos, null, request.SweepCount);
        var runs = new List<List<ParcelInfo>>();
        // Rewards are made and given anew for each repeat, so the client gets one list per run: a
        // count of 3 answers with three lists.
        for (var i = 0; i < request.SweepCount; i++)
            runs.Add(call.Ledger.Give(stage.GetRewards(today.ArriveSection, today.IsClearToday)));
        return new() { Rewards = runs };
    }
}
