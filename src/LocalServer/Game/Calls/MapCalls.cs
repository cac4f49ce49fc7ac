/*
 * Connects the packets of strategy maps, for campaign and story, with the rules in MapPlay. A
 * handler turns the stage id into stage data, passes it on with the request's details, and copies
 * what the MapAnswer holds into the fields its response has. Each family has two ways to get a
 * stage: a plain lookup for steps within a run, and an opening one for entering, which Confirm
 * also hands over as a callback. The run's state isn't held here but comes back from MapPlay as
 * the save. Story answers pass through Saved, as their packets need the story's own type of save.
 */
namespace Zorv.LocalServer;

/// <summary>
/// Stages that are played on a strategy map. Campaign and story ask in packets of their own, and the same rules answer both.
/// </summary>
internal static class MapCalls
{
    public static void Register(GameServer server)
    {
        RegisterCampaign(server);
        RegisterStory(server);
    }

    private static CampaignStageInfo Campaign(long id) => CampaignCalls.Stage(id);

    /// <summary>
    /// For the start of a run. Steps within a run use Campaign, which only looks the stage up.
    /// </summary>
    private static CampaignStageInfo OpenCampaign(ServerCall call, long id) => CampaignCalls.OpenStage(call, id);

    private static void RegisterCampaign(GameServer server)
    {
        server.On<CampaignEnterMainStageRequest, CampaignEnterMainStageResponse>(static (call, request) =>
            new() { SaveDataDB = MapPlay.Enter(call, OpenCampaign(call, request.StageUniqueId)).Save });
        server.On<CampaignDeployEchelonRequest, CampaignDeployEchelonResponse>(static (call, request) =>
            new() { SaveDataDB = MapPlay.Deploy(call, Campaign(request.StageUniqueId), request.DeployedEchelons).Save });
        server.On<CampaignWithdrawEchelonRequest, CampaignWithdrawEchelonResponse>(static (call, request) =>
        {
            // The teams that were withdrawn come beside the answer, not in it, since no other step
            // returns any.
            var (answer, teams) = MapPlay.Withdraw(call, Campaign(request.StageUniqueId), request.WithdrawEchelonEntityId);
            return new() { SaveDataDB = answer.Save, WithdrawEchelonDBs = teams };
        });
        server.On<CampaignConfirmMainStageRequest, CampaignConfirmMainStageResponse>(static (call, request) =>
        {
            var answer = Confirm(call, request.StageUniqueId);
            return new() { SaveDataDB = answer.Save, ScenarioIds = answer.Stories };
        });
        // The tutorial has packets of its own, but is confirmed by the same rules as a main stage.
        server.On<CampaignConfirmTutorialStageRequest, CampaignConfirmTutorialStageResponse>(static (call, request) =>
        {
            var answer = Confirm(call, request.StageUniqueId);
            return new() { SaveDataDB = answer.Save, ScenarioIds = answer.Stories };
        });
        server.On<CampaignMapMoveRequest, CampaignMapMoveResponse>(static (call, request) =>
        {
            // The answer tells both where the run stands and what the move set off: stories to
            // show, the object that was touched and the parcels it gave. The echelon's id is
            // simply sent back from the request.
            var answer = MapPlay.Move(call, Campaign(request.StageUniqueId), request.EchelonEntityId, request.DestPosition);
            return new()
            {
                SaveDataDB = answer.Save,
                ScenarioIds = answer.Stories,
                EchelonEntityId = request.EchelonEntityId,
                StrategyObject = answer.Touched,
                StrategyObjectParcelInfos = answer.Parcels,
            };
        });
        server.On<CampaignPortalRequest, CampaignPortalResponse>(static (call, request) =>
        {
            // This response names its save differently from the others; it is the same save of the
            // run.
            var answer = MapPlay.Portal(call, Campaign(request.StageUniqueId), request.EchelonEntityId);
            return new() { CampaignMainStageSaveDB = answer.Save, ScenarioIds = answer.Stories };
        });
        server.On<CampaignEndTurnRequest, CampaignEndTurnResponse>(static (call, request) =>
        {
            var answer = MapPlay.EndTurn(call, Campaign(request.StageUniqueId));
            return new() { SaveDataDB = answer.Save, ScenarioIds = answer.Stories };
        });
        server.On<CampaignEnterTacticRequest, CampaignEnterTacticResponse>(static (call, request) =>
        {
            // EnterFight is called for its effect and its checks; the client gets an empty answer
            // and learns the outcome with the tactic result.
            MapPlay.EnterFight(call, Campaign(request.StageUniqueId), request.EchelonIndex, request.EnemyIndex);
            return new();
        });
        server.On<CampaignTacticResultRequest, CampaignTacticResultResponse>(static (call, request) =>
        {
            // This request is asked for its stage through the battle's summary, or through the
            // skip summary when there is none. With neither the id is 0, and the lookup has to
            // deal with that. Settle gets the summary as it came, so it may be null there.
            var answer = MapPlay.Settle(call, Campaign(request.Summary?.StageId ?? request.SkipSummary?.StageId ?? 0), request.Summary,
                request.Hand);
            // Rewards are keyed by the entity id of the object that gave them: parcels from object
            // 7 become one entry under 7. Without parcels the field stays null. Parcels must
            // therefore never come without Touched, or reading the id throws. Students who didn't
            // grow make an empty list, not null.
            return new()
            {
                SaveDataDB = answer.Save,
                ScenarioIds = answer.Stories,
                TacticRank = answer.Rank,
                LevelUpCharacterDBs = answer.Grown ?? [],
                StrategyObject = answer.Touched,
                StrategyObjectRewards = answer.Parcels == null ? null : new() { [answer.Touched!.EntityId] = answer.Parcels },
            };
        });
        server.On<CampaignRetreatRequest, CampaignRetreatResponse>(static (call, request) =>
        {
            MapPlay.Retreat(call, Campaign(request.StageUniqueId));
            return new();
        });
        server.On<CampaignRestartMainStageRequest, CampaignRestartMainStageResponse>(static (call, request) =>
            new() { SaveDataDB = MapPlay.Restart(call, Campaign(request.StageUniqueId)).Save });
        server.On<CampaignHealRequest, CampaignHealResponse>(static (call, request) =>
        {
            // Besides the save, the client needs the day's heal counts, which Heal returns as the
            // second value.
            var (answer, counts) = MapPlay.Heal(call, Campaign(request.CampaignStageUniqueId), request.EchelonIndex,
                request.CharacterServerId);
            return new() { SaveDataDB = answer.Save, DailyResetCountDB = counts };
        });
    }

    /// <summary>
    /// The stage is looked up at once, but opened only if MapPlay runs the callback. What
    /// OpenCampaign refuses thus stops a confirmation only when MapPlay asks for it.
    /// </summary>
    private static MapAnswer Confirm(ServerCall call, long id) => MapPlay.Confirm(call, Campaign(id), () => OpenCampaign(call, id));

    // The story lends its teams, and asks for nothing.

    private static StoryStrategyStageInfo Story(long id) => DataManager.Need<ScenarioData>().TryGetStoryStrategyStageInfo(id, out var stage)
        ? stage!
        : throw new GameError(WebAPIErrorCode.CampaignStageStageNotFound, $"The story has no map {id}.");

    /// <summary>
    /// An unknown id already throws in Story. The result of OpenEpisode isn't used, so a refusal
    /// from it can reach the caller only as an exception; keep it before the return.
    /// </summary>
    private static StoryStrategyStageInfo OpenStory(ServerCall call, long id)
    {
        var stage = Story(id);
        ScenarioCalls.OpenEpisode(call, stage.ScenarioModeId);
        return stage;
    }

    /// <summary>
    /// The cast holds as long as MapPlay was given a story stage and answers with a story save. Any
    /// other kind of save throws here, before an answer goes out.
    /// </summary>
    private static StoryStrategyStageSaveDB Saved(MapAnswer answer) => (StoryStrategyStageSaveDB)answer.Save;

    private static void RegisterStory(GameServer server)
    {
        server.On<ScenarioEnterMainStageRequest, ScenarioEnterMainStageResponse>(static (call, request) =>
            new() { SaveDataDB = Saved(MapPlay.Enter(call, OpenStory(call, request.StageUniqueId))) });
        server.On<ScenarioDeployEchelonRequest, ScenarioDeployEchelonResponse>(static (call, request) =>
            new() { SaveDataDB = Saved(MapPlay.Deploy(call, Story(request.StageUniqueId), request.DeployedEchelons)) });
        server.On<ScenarioWithdrawEchelonRequest, ScenarioWithdrawEchelonResponse>(static (call, request) =>
        {
            var (answer, teams) = MapPlay.Withdraw(call, Story(request.StageUniqueId), request.WithdrawEchelonEntityId);
            return new() { SaveDataDB = Saved(answer), WithdrawEchelonDBs = teams };
        });
        // The callback looks the stage up a second time through OpenStory, and only if MapPlay
        // calls it.
        server.On<ScenarioConfirmMainStageRequest, ScenarioConfirmMainStageResponse>(static (call, request) =>
            new()
            {
                SaveDataDB = Saved(MapPlay.Confirm(call, Story(request.StageUniqueId), () => OpenStory(call, request.StageUniqueId))),
            });
        server.On<ScenarioMapMoveRequest, ScenarioMapMoveResponse>(static (call, request) =>
        {
            // The story's response takes over the save and the touched object; stories and parcels
            // from the answer are not passed on, unlike in the campaign.
            var answer = MapPlay.Move(call, Story(request.StageUniqueId), request.EchelonEntityId, request.DestPosition);
            return new() { SaveDataDB = Saved(answer), EchelonEntityId = request.EchelonEntityId, StrategyObject = answer.Touched };
        });
        server.On<ScenarioPortalRequest, ScenarioPortalResponse>(static (call, request) =>
            new() { StoryStrategyStageSaveDB = Saved(MapPlay.Portal(call, Story(request.StageUniqueId), request.EchelonEntityId)) });
        server.On<ScenarioEndTurnRequest, ScenarioEndTurnResponse>(static (call, request) =>
            new() { SaveDataDB = Saved(MapPlay.EndTurn(call, Story(request.StageUniqueId))) });
        server.On<ScenarioEnterTacticRequest, ScenarioEnterTacticResponse>(static (call, request) =>
        {
            MapPlay.EnterFight(call, Story(request.StageUniqueId), request.EchelonIndex, request.EnemyIndex);
            return new();
        });
        server.On<ScenarioTacticResultRequest, ScenarioTacticResultResponse>(static (call, request) =>
        {
            // The stage id is found as in the campaign, with 0 when both summaries are missing.
            // The story's client is told whether the fight was won, and gets neither rank nor
            // grown students.
            var answer = MapPlay.Settle(call, Story(request.Summary?.StageId ?? request.SkipSummary?.StageId ?? 0), request.Summary,
                request.Hand);
            return new() { SaveDataDB = Saved(answer), StrategyObject = answer.Touched, IsPlayerWin = answer.IsWin };
        });
        server.On<ScenarioRetreatRequest, ScenarioRetreatResponse>(static (call, request) =>
        {
            MapPlay.Retreat(call, Story(request.StageUniqueId));
            return new();
        });
        server.On<ScenarioRestartMainStageRequest, ScenarioRestartMainStageResponse>(static (call, request) =>
            new() { SaveDataDB = Saved(MapPlay.Restart(call, Story(request.StageUniqueId))) });
        server.On<ScenarioSkipMainStageRequest, ScenarioSkipMainStageResponse>(static (call, request) =>
        {
            // Opened like a map that is entered, so skipping is no way around the episode's
            // conditions.
            var stage = OpenStory(call, request.StageUniqueId);
            // An earlier win shows in the story histories, which go by the episode's
            // ScenarioModeId and not by the map's own id.
            if (!call.Read(Books.Stories).Histories.Exists(history => history.ScenarioUniqueId == stage.ScenarioModeId))
                throw new GameError(WebAPIErrorCode.ScenarioMode_Fail, "Only a map that was won before is skipped.");
            var book = call.Change(Books.Stages);
            // A deployment that was under way is dropped, whichever map it was for.
            book.Deploying = null;
            // Only a run of this very map is given up. With map 5 skipped, an open run of story
            // map 6 or of a campaign stage stays as it is.
            if (book.Entered is StoryStrategyStageSaveDB open && open.StageUniqueId == stage.UniqueId)
                StageBattles.GiveUp(call);
            // This takes the map's UniqueId, unlike the history check above. No fight is settled
            // on this path, so the win has to be noted here.
            call.Change(Books.Stories).WonMap = stage.UniqueId;
            return new();
        });
    }
}
