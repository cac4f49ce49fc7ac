/*
 * Repeats stages without fighting them. Sweep checks the count and picks a handler by content
 * type; the handler looks up the stage, demands a history good enough for a sweep, and passes the
 * fee and a reward function to Draw. Draw takes the fee for all runs at once, then calls the
 * function once a run. Plays are counted by the handlers, after Draw for campaign and event stages
 * and before it for dungeons. What isn't allowed ends in a GameError.
 */
namespace Zorv.LocalServer;

/// <summary>Stages that were mastered are won again without a battle: the same fee, the same draws.</summary>
internal static class SweepCalls
{
    public static void Register(GameServer server) => server.On<ContentSweepRequest, ContentSweepResponse>(Sweep);

    private static ContentSweepResponse Sweep(ServerCall call, ContentSweepRequest request)
    {
        // Prices are multiplied by it.
        if (request.Count is < 1 or > int.MaxValue)
            throw new GameError(WebAPIErrorCode.ContentSweepNotOpened, $"Nothing is swept {request.Count} times.");
        // From here the count lies between 1 and int.MaxValue, so SweepEvent can cast it to int
        // and the int counter in Draw can reach it.
        return request.Content switch
        {
            ContentType.CampaignMainStage or ContentType.CampaignExtraStage => SweepCampaign(call, request.StageId, request.Count),
            ContentType.WeekDungeon or ContentType.Chaser => SweepDaily(call, request.StageId, request.Count),
            ContentType.SchoolDungeon => SweepSchool(call, request.StageId, request.Count),
            ContentType.EventContentMainStage or ContentType.EventContentMainGroundStage =>
                SweepEvent(call, request.EventContentId, request.StageId, request.Count),
            _ => throw NotOpen(request.StageId),
        };
    }

    private static GameError NotOpen(long stageId) => new(WebAPIErrorCode.ContentSweepNotOpened, $"The stage {stageId} can't be swept.");

    private static ContentSweepResponse SweepCampaign(ServerCall call, long stageId, long count)
    {
        // A stage that was never played has no history, fails the pattern too, and gets the same
        // refusal as one with fewer than three stars.
        if (DataManager.Need<CampaignData>().GetStageInfo(stageId) is not CampaignStageInfo stage || !StageService.IsSweepableStage(stage)
            || CampaignCalls.FindHistory(call, stageId) is not { BestStarRecord: 3, IsClearedEver: true } history)
            throw NotOpen(stageId);
        // The whole count is asked about at once: too many plays are refused outright, not cut
        // down to those that are left.
        if (!CampaignService.IsAvailableStageToday(stage, history, count, call.Now))
            throw new GameError(WebAPIErrorCode.CampaignStagePlayLimit, $"The stage {stageId} can't be played {count} times today.");
        var answer = Draw(call, stageId, stage.EnterCost?.ParcelInfos, () => CampaignCalls.Rewards(stage, RewardTag.Default), count);
        call.Change(Books.Stages);
        CampaignCalls.CountPlays(call, stage, call.Ledger.Change(history), count);
        return answer;
    }

    /// <summary>Each run brings what the best team has added there.</summary>
    private static ContentSweepResponse SweepEvent(ServerCall call, long eventContentId, long stageId, long count)
    {
        var stage = EventStageCalls.OpenStage(call, eventContentId, stageId, count);
        if (!StageService.IsSweepableStage(stage)
            || EventStageCalls.FindHistory(call, stage) is not { BestStarRecord: 3, IsClearedEver: true } history)
            throw NotOpen(stageId);
        // Three stars aren't enough for an event stage; this lock can still refuse the day.
        if (EventContentService.IsSweepLockedToday(eventContentId, history, call.Now))
            throw new GameError(WebAPIErrorCode.ContentSweepNotOpened, $"The stage {stageId} wasn't fought today.");
        var fee = stage.EnterCost?.ParcelInfos;
        var answer = Draw(call, stageId, fee, () => EventStageCalls.RewardsOfARun(stage), count);
        var bonus = EventStageCalls.BestBonus(call, stage);
        // The bonus is given by the Select itself, once a run, and the spread is what makes it
        // run. A count of 3 gives three lists beside the three in ClearParcels; without a bonus
        // the empty list from Draw stays.
        if (bonus.Count > 0)
            answer.EventContentBonusParcels = [.. Enumerable.Range(0, (int)count).Select(_ => call.Ledger.Give(bonus))];
        EventChanges.CountPayment(call, eventContentId, fee, count);
        call.Change(Books.Event(eventContentId));
        EventStageCalls.CountPlays(call, stage, call.Ledger.Change(history), count);
        return answer;
    }

    private static ContentSweepResponse SweepDaily(ServerCall call, long stageId, long count)
    {
        var row = DungeonCalls.OpenDaily(call, stageId);
        var history = call.Read(Books.Stages).WeekDungeons.Find(known => known.StageUniqueId == stageId);
        if (history == null || !WeekDungeonService.IsAllStarGoalAchieved(history))
            throw NotOpen(stageId);
        var dungeons = DataManager.Need<WeekDungeonData>();
        // Whether a cost was found isn't asked here, because Draw refuses a fee that is null or
        // has no positive amount.
        dungeons.TryGetEnterCost(stageId, out var cost);
        DungeonCalls.CountClear(call, row.WeekDungeonType, stageId, count);
        // These rewards, hidden ones included, are looked up once and are the same for all runs;
        // DrawAllGifts stands inside the function, so it draws anew each run.
        var rewards = dungeons.FindDungeonRewards(stageId, displayedOnly: false).Rewards ?? [];
        return Draw(call, stageId, cost, () => rewards.Concat(DungeonCalls.DrawAllGifts(call, row)), count,
            RewardIncreases.TimesOf(call, row.WeekDungeonType));
    }

    private static ContentSweepResponse SweepSchool(ServerCall call, long stageId, long count)
    {
        var row = DungeonCalls.OpenSchool(call, stageId);
        if (call.Read(Books.Stages).SchoolDungeons.Find(known => known.StageUniqueId == stageId) is not SchoolDungeonStageHistoryDB history
            || !SchoolDungeonService.IsAllStarGoalAchieved(history))
            throw NotOpen(stageId);
        DataManager.Need<SchoolDungeonData>().TryGetEnterCost(stageId, out var cost);
        DungeonCalls.CountClear(call, stageId, count);
        // The last argument becomes the times of each Give in Draw; campaign and event sweeps
        // leave it at 1.
        return Draw(call, stageId, cost, () => DungeonCalls.Rewards(row, RewardTag.Default), count,
            RewardIncreases.TimesOf(call, EventTargetType.SchoolDungeon));
    }

    /// <summary>A stage without a fee would give without end.</summary>
    private static ContentSweepResponse Draw(ServerCall call, long stageId, List<ParcelInfo>? fee,
        Func<IEnumerable<ParcelInfo>> rewardsOfARun, long count, long times = 1)
    {
        // Comparing with true catches a null fee, an empty list and a list of zero amounts in one
        // test.
        if (fee?.Exists(static cost => cost.Amount > 0) != true)
            throw NotOpen(stageId);
        // Everything is paid before the first draw, so what run 1 brings can't pay for run 2.
        call.Ledger.Pay(fee, count);
        var runs = new List<List<ParcelInfo>>();
        for (var i = 0; i < count; i++)
            runs.Add(call.Ledger.Give(rewardsOfARun(), times));
        StageBattles.GiveAccountExp(call, fee, count);
        return new() { ClearParcels = runs, BonusParcels = [], EventContentBonusParcels = [] };
    }
}
