/*
 * Connects the requests of event stages played on a map to MapPlay, which carries out each step
 * and returns a MapAnswer that is repacked here as the response. Entering goes through
 * EventStageCalls.OpenStage, which checks that the stage may be played now; later steps use
 * EventStageCalls.Stage, which checks that the stage belongs to the event and is in use. After a
 * confirm, an end of turn or a battle result the answer also passes through Offer, which may put a
 * group of buffs on offer in the running save. SelectBuff then takes the player's choice from that
 * group. Both work on the entry in Books.Stages, so a stage must have been entered before them.
 */
namespace Zorv.LocalServer;

/// <summary>Stages of events that are played on a map: the campaign's rules, and something on offer each turn.</summary>
internal static class EventMapCalls
{
    public static void Register(GameServer server)
    {
        server.On<EventContentEnterMainStageRequest, EventContentEnterMainStageResponse>(static (call, request) =>
            new() { SaveDataDB = Saved(MapPlay.Enter(call, EventStageCalls.OpenStage(call, request.EventContentId, request.StageUniqueId))) });
        server.On<EventContentDeployEchelonRequest, EventContentDeployEchelonResponse>(static (call, request) => new()
        {
            SaveDataDB = Saved(MapPlay.Deploy(call, EventStageCalls.Stage(request.EventContentId, request.StageUniqueId),
                request.DeployedEchelons)),
        });
        server.On<EventContentWithdrawEchelonRequest, EventContentWithdrawEchelonResponse>(static (call, request) =>
        {
            var (answer, teams) = MapPlay.Withdraw(call, EventStageCalls.Stage(request.EventContentId, request.StageUniqueId),
                request.WithdrawEchelonEntityId);
            return new() { SaveDataDB = Saved(answer), WithdrawEchelonDBs = teams };
        });
        server.On<EventContentConfirmMainStageRequest, EventContentConfirmMainStageResponse>(static (call, request) =>
        {
            var stage = EventStageCalls.Stage(request.EventContentId, request.StageUniqueId);
            // The check that the stage is open is handed over as a function, so MapPlay.Confirm
            // decides whether and when it runs.
            var answer = Offer(call, stage, MapPlay.Confirm(call, stage,
                () => EventStageCalls.OpenStage(call, request.EventContentId, request.StageUniqueId)));
            return new() { SaveDataDB = Saved(answer), ScenarioIds = answer.Stories };
        });
        server.On<EventContentMapMoveRequest, EventContentMapMoveResponse>(static (call, request) =>
        {
            var answer = MapPlay.Move(call, EventStageCalls.Stage(request.EventContentId, request.StageUniqueId), request.EchelonEntityId,
                request.DestPosition);
            return new()
            {
                SaveDataDB = Saved(answer),
                ScenarioIds = answer.Stories,
                EchelonEntityId = request.EchelonEntityId,
                StrategyObject = answer.Touched,
                StrategyObjectParcelInfos = answer.Parcels,
            };
        });
        server.On<EventContentPortalRequest, EventContentPortalResponse>(static (call, request) =>
        {
            var answer = MapPlay.Portal(call, EventStageCalls.Stage(request.EventContentId, request.StageUniqueId), request.EchelonEntityId);
            return new() { SaveDataDB = Saved(answer), ScenarioIds = answer.Stories };
        });
        server.On<EventContentEndTurnRequest, EventContentEndTurnResponse>(static (call, request) =>
        {
            var stage = EventStageCalls.Stage(request.EventContentId, request.StageUniqueId);
            // The turn has to end first, because Offer goes by the phase and turn number that the
            // running save holds afterwards.
            var answer = Offer(call, stage, MapPlay.EndTurn(call, stage));
            return new() { SaveDataDB = Saved(answer), ScenarioIds = answer.Stories };
        });
        server.On<EventContentEnterTacticRequest, EventContentEnterTacticResponse>(static (call, request) =>
        {
            MapPlay.EnterFight(call, EventStageCalls.Stage(request.EventContentId, request.StageUniqueId), request.EchelonIndex,
                request.EnemyIndex);
            return new();
        });
        server.On<EventContentTacticResultRequest, EventContentTacticResultResponse>(static (call, request) =>
        {
            // This request has no stage id of its own, so it comes from the summary, or else from
            // the skip summary. With neither, stage 0 is looked up, and Stage throws if the event
            // has none.
            var stage = EventStageCalls.Stage(request.EventContentId, request.Summary?.StageId ?? request.SkipSummary?.StageId ?? 0);
            var answer = Offer(call, stage, MapPlay.Settle(call, stage, request.Summary, request.Hand));
            // The parcels are filed under the entity id of the touched object, so an answer with
            // Parcels must carry Touched too. Without Parcels the reward map stays null.
            return new()
            {
                SaveDataDB = Saved(answer),
                ScenarioIds = answer.Stories,
                TacticRank = answer.Rank,
                LevelUpCharacterDBs = answer.Grown ?? [],
                StrategyObject = answer.Touched,
                StrategyObjectRewards = answer.Parcels == null ? null : new() { [answer.Touched!.EntityId] = answer.Parcels },
            };
        });
        server.On<EventContentRetreatRequest, EventContentRetreatResponse>(static (call, request) =>
        {
            MapPlay.Retreat(call, EventStageCalls.Stage(request.EventContentId, request.StageUniqueId));
            return new();
        });
        server.On<EventContentRestartMainStageRequest, EventContentRestartMainStageResponse>(static (call, request) =>
            new() { SaveDataDB = Saved(MapPlay.Restart(call, EventStageCalls.Stage(request.EventContentId, request.StageUniqueId))) });
        server.On<EventContentSelectBuffRequest, EventContentSelectBuffResponse>(SelectBuff);
    }

    /// <summary>
    /// The cast throws if the answer holds a save of another kind, so MapPlay must be given event
    /// main stages here.
    /// </summary>
    private static EventContentMainStageSaveDB Saved(MapAnswer answer) => (EventContentMainStageSaveDB)answer.Save;

    /// <summary>
    /// Gives null both when nothing is entered and when the entry is of another kind, so callers
    /// test for the two at once.
    /// </summary>
    private static EventContentMainStageSaveDB? Running(ServerCall call) => call.Read(Books.Stages).Entered as EventContentMainStageSaveDB;

    /// <summary>One choice for each turn, until every group was on offer.</summary>
    private static MapAnswer Offer(ServerCall call, EventContentStageInfo stage, MapAnswer answer)
    {
        // Leaves the answer alone outside the player's phase, on another stage, or when no group
        // is waiting and enough choices were made. Turns 0 and 1 allow one choice; on turn 3 with
        // two choices made, 2 >= 3 fails and a third group is drawn. A group that still waits for
        // its choice skips the count and is only copied below.
        if (Running(call) is not { CampaignState: CampaignState.PlayerPhase } save || save.StageUniqueId != stage.UniqueId
            || save.CurrentAppearedBuffGroupId == 0 && save.SelectedBuffDict.Count >= Math.Max(1, save.CurrentTurn))
            return answer;
        if (save.CurrentAppearedBuffGroupId == 0)
        {
            // Groups chosen from before are left out, so none comes up twice in a run; a missing
            // table counts as empty.
            var groups = (EventSeasons.Rows.GetBuffGroupProbTable(stage.EventContentId, stage.UniqueId) ?? [])
                .Where(group => !save.SelectedBuffDict.ContainsKey(group.Key)).ToArray();
            if (groups.Length == 0)
                return answer;
            // Running got the save by Read, so the book is asked for with Change before the save
            // is written to.
            call.Change(Books.Stages);
            save.TrySetCurrentAppearedBuffGroupId(GachaService.PickOne(groups, call.Random));
        }
        // The answer's save may be another object than the running one, so the group is copied
        // over. This also repeats an offer left open by an earlier call.
        Saved(answer).CurrentAppearedBuffGroupId = save.CurrentAppearedBuffGroupId;
        return answer;
    }

    private static EventContentSelectBuffResponse SelectBuff(ServerCall call, EventContentSelectBuffRequest request)
    {
        // Stage and group come from the running save and only the buff from the request, so a
        // choice has to match what was put on offer. A closed popup, an unknown group and a
        // foreign buff all end in the same error.
        if (Running(call) is not { IsBuffSelectPopupOpen: true } save || save.GetStageInfo() is not EventContentStageInfo stage
            || !EventSeasons.Rows.TryGetBuffGroupData(stage.EventContentId, stage.UniqueId, save.CurrentAppearedBuffGroupId, out var group)
            || !group.BuffDatas.Exists(buff => buff.BuffId == request.SelectedBuffId))
            throw new GameError(WebAPIErrorCode.CampaignStageDataInvalid, $"{request.SelectedBuffId} isn't on offer.");
        call.Change(Books.Stages);
        save.TrySelectBuff(request.SelectedBuffId);
        // The answer gets a clone, not the save that stays in the book.
        return new() { SaveDataDB = (EventContentMainStageSaveDB)save.Clone() };
    }
}
