/*
 * Keeps the player's progress through stories: which episodes were finished and which scenario
 * groups were seen. Entering and clearing an episode both pass OpenEpisode, which holds all
 * conditions for playing it. Entering notes the episode and its teams in the story book, and
 * clearing an episode with a battle compares the told summary with that note. An episode with a
 * strategy map is judged by the book's WonMap instead. Groups are recorded apart from episodes and
 * give no rewards.
 */
namespace Zorv.LocalServer;

/// <summary>Stories that were seen, and episodes that were finished.</summary>
internal static class ScenarioCalls
{
    public static void Register(GameServer server)
    {
        server.On<ScenarioClearRequest, ScenarioClearResponse>(Clear);
        server.On<ScenarioGroupHistoryUpdateRequest, ScenarioGroupHistoryUpdateResponse>(RecordGroup);
        server.On<ScenarioEnterRequest, ScenarioEnterResponse>(static (call, request) =>
        {
            var row = OpenEpisode(call, request.ScenarioId);
            // The note is what CloseBattle later checks against. Teams are looked for only when
            // the player brings their own; an episode without a battle, or with a fixed echelon,
            // gets an empty list.
            var book = call.Change(Books.Stories);
            book.Entered = row.ModeId;
            book.EnteredTeams = HasBattle(row) && row.FixedEchelonId <= 0 ? FindTeams(call) : [];
            return new();
        });
        // This call and the three after it get an empty answer and leave the books as they are.
        server.On<ScenarioSkipRequest, ScenarioSkipResponse>(static (_, _) => new());
        server.On<ScenarioSelectRequest, ScenarioSelectResponse>(static (_, _) => new());
        server.On<ScenarioLobbyStudentChangeRequest, ScenarioLobbyStudentChangeResponse>(static (_, _) => new());
        server.On<ScenarioAccountStudentChangeRequest, ScenarioAccountStudentChangeResponse>(static (_, _) => new());
    }

    /// <summary>
    /// Returns the episode's row, or throws with the error of the first condition that fails: the
    /// row itself, earlier episodes, account level, conquered land, and last a campaign stage.
    /// </summary>
    internal static ScenarioModeExcel OpenEpisode(ServerCall call, long id)
    {
        var episodes = DataManager.Need<ScenarioModeData>();
        if (!episodes.TryGetModeExcel(id, out var row) || !row.Open)
            throw new GameError(WebAPIErrorCode.ScenarioMode_Fail, $"There is no episode {id}.");
        var cleared = call.Read(Books.Stories).Histories;
        // Zeros in the list are empty places and are passed over: with 0 and 12 in it, only
        // episode 12 must be in the histories.
        if (row.GetClearedModeIdArray().Any(before => before != 0 && !cleared.Exists(history => history.ScenarioUniqueId == before)))
            throw new GameError(WebAPIErrorCode.ScenarioMode_LimitClearedScenario, "An earlier episode comes first.");
        if (call.Ledger.Account.Level < row.AccountLevelLimit)
            throw new GameError(WebAPIErrorCode.ScenarioMode_LimitAccountLevel,
                $"The episode {id} waits for level {row.AccountLevelLimit}.");
        // Asked only of episodes of a conquest event. A player with no conquest book for the event
        // passes null as tiles, and CheckCondition decides on that.
        if (row is { EventContentId: > 0, EventContentType: EventContentType.Conquest } && !ConquestService.CheckCondition(row.EventContentId,
            row.MapDifficulty, row.StepIndex, call.Read(Books.Conquests).GetValueOrDefault(row.EventContentId)?.Tiles, row.EventContentCondition))
            throw new GameError(WebAPIErrorCode.ScenarioMode_Fail, $"The episode {id} waits for land of the event {row.EventContentId}.");
        // Zero or less means that no stage is asked for. A stage without a history counts as not
        // cleared, since null isn't equal to true.
        return row.ClearedStageId <= 0 || CampaignCalls.FindHistory(call, row.ClearedStageId)?.IsClearedEver == true ? row
            : throw new GameError(WebAPIErrorCode.ScenarioMode_LimitClearedStage, $"The stage {row.ClearedStageId} comes first.");
    }

    /// <summary>The call doesn't tell which of the story's teams goes: any that can fight.</summary>
    private static List<List<long>> FindTeams(ServerCall call)
    {
        List<List<long>> teams = [.. call.Read(Books.Echelons)
            .Where(static team => team.EchelonType == EchelonType.Scenario
                && EchelonDBService.CheckDutyAvailableEchelon(team) == WebAPIErrorCode.None)
                .Select(static team => team.BattleCharacterServerIds)];
        // Without a ready team the entry fails here, so an empty list in the book stands only for
        // episodes where no team had to be found.
        return teams.Count > 0 ? teams
            : throw new GameError(WebAPIErrorCode.ScenarioMode_Fail, "Nobody stands ready for the story's battle.");
    }

    /// <summary>
    /// An episode with a strategy map isn't counted here even when it has a ground, because Clear
    /// asks for its won map instead.
    /// </summary>
    private static bool HasBattle(ScenarioModeExcel row) => row.GroundId != 0 && row.StrategyId == 0;

    private static void CloseBattle(ServerCall call, ScenarioModeExcel row, BattleSummary? summary)
    {
        var book = call.Change(Books.Stories);
        // The battle must be of the episode entered last, and its summary must name the same
        // episode. Losing is accepted only where the row marks a battle that is meant to be lost.
        if (book.Entered != row.ModeId || summary == null || summary.StageId != row.ModeId || !(summary.IsPlayerWin || row.IsDefeatBattle))
            throw new GameError(WebAPIErrorCode.ScenarioMode_Fail, "The episode's battle wasn't won.");
        StageBattles.Check(summary, row.BattleDuration, book.EnteredTeams, WebAPIErrorCode.ScenarioMode_Fail);
        // One entry serves for one finished battle. It is cleared after the check, so a refused
        // summary doesn't get this far.
        book.Entered = 0;
    }

    /// <summary>An episode gives something once; it can be seen again at any time.</summary>
    private static ScenarioClearResponse Clear(ServerCall call, ScenarioClearRequest request)
    {
        // The conditions are asked again, because an episode without a battle can be cleared with
        // no entry before it.
        var row = OpenEpisode(call, request.ScenarioId);
        // A player that has won the battle once may skip it.
        if (call.Read(Books.Stories).Histories.Exists(known => known.ScenarioUniqueId == row.ModeId))
            return new();
        if (HasBattle(row))
            CloseBattle(call, row, request.BattleSummary);
        // The won map is compared by its strategy id, so a victory on another episode's map
        // doesn't count.
        if (row.StrategyId > 0 && call.Read(Books.Stories).WonMap != row.StrategyId)
            throw new GameError(WebAPIErrorCode.ScenarioMode_Fail, "The episode's map wasn't won.");
        var history = new ScenarioHistoryDB { AccountServerId = call.Account, ScenarioUniqueId = row.ModeId, ClearDateTime = call.Now };
        // This record is what makes a later Clear return early, before battle, rewards and
        // mission; without it the episode would give its rewards again.
        call.Change(Books.Stories).Histories.Add(history);
        // An episode without reward rows is still recorded and counted for missions.
        if (DataManager.Need<ScenarioModeData>().TryGetRewards(row.ModeId, out var rewards))
            call.Ledger.Give(rewards);
        call.Did(MissionCompleteConditionType.Reset_ClearSpecificScenario, 1, row.ModeId);
        return new() { ScenarioHistoryDB = history };
    }

    /// <summary>The client appends what it is told, so a group that is known already isn't told again.</summary>
    private static ScenarioGroupHistoryUpdateResponse RecordGroup(ServerCall call, ScenarioGroupHistoryUpdateRequest request)
    {
        var (id, type) = (request.ScenarioGroupUniqueId, request.ScenarioType);
        if (!DataManager.Need<ScenarioData>().HasScenarios(id))
            throw new GameError(WebAPIErrorCode.ScenarioGroup_DataNotFound, $"There is no story {id}.");
        // A group is known by id and type together, so the same id with another type gets a record
        // of its own.
        if (call.Read(Books.Stories).Groups.Exists(known => known.ScenarioGroupUqniueId == id && known.ScenarioType == type))
            return new();
        var history = new ScenarioGroupHistoryDB
        {
            AccountServerId = call.Account,
            ScenarioGroupUqniueId = id,
            ScenarioType = type,
            ClearDateTime = call.Now
        };
        call.Change(Books.Stories).Groups.Add(history);
        return new() { ScenarioGroupHistoryDB = history };
    }
}
