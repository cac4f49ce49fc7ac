/*
 * Answers requests for campaign stages fought as one battle, for tutorial stages, for chapter
 * rewards and for extra plays of hard stages. Entering runs OpenStage and then records an entry
 * through StageBattles; settling closes that entry before it touches the stage's history.
 * Histories live in the book Books.Stages: FindHistory only looks, while HistoryOf adds a missing
 * row and hands it out for writing. Both settling paths end in Clear, which counts the play and
 * gives rewards by tag. Refusals are thrown as GameError, so code after a check can rely on it.
 */
namespace Zorv.LocalServer;

/// <summary>The campaign's stages that are a single battle, their stars, and what chapters give for them.</summary>
internal static class CampaignCalls
{
    public static void Register(GameServer server)
    {
        server.On<CampaignEnterSubStageRequest, CampaignEnterSubStageResponse>(Enter);
        server.On<CampaignSubStageResultRequest, CampaignSubStageResultResponse>(Settle);
        server.On<CampaignEnterTutorialStageRequest, CampaignEnterTutorialStageResponse>(EnterLesson);
        server.On<CampaignTutorialStageResultRequest, CampaignTutorialStageResultResponse>(SettleLesson);
        server.On<CampaignChapterClearRewardRequest, CampaignChapterClearRewardResponse>(RewardChapter);
        server.On<CampaignPurchasePlayCountHardStageRequest, CampaignPurchasePlayCountHardStageResponse>(BuyPlays);
    }

    /// <summary>
    /// An unknown id ends here as an error, so callers never have to test the stage for null.
    /// </summary>
    internal static CampaignStageInfo Stage(long id) => DataManager.Need<CampaignData>().GetStageInfo(id)
        ?? throw new GameError(WebAPIErrorCode.CampaignStageStageNotFound, $"There is no stage {id}.");

    /// <summary>
    /// Null means that the stage has no row yet. Nothing is created here, so it suits checks that
    /// may still refuse; use HistoryOf when the row is to be written.
    /// </summary>
    internal static CampaignStageHistoryDB? FindHistory(ServerCall call, long stageId) =>
        call.Read(Books.Stages).Histories.Find(history => history.StageUniqueId == stageId);

    /// <summary>
    /// Two gates in order: the stage must be opened by the histories of stages and stories, and
    /// then have plays left today. A first visit has no history, and the null is passed on to the
    /// day check.
    /// </summary>
    internal static CampaignStageInfo OpenStage(ServerCall call, long id)
    {
        var stage = Stage(id);
        if (!CampaignService.IsOpenStage(stage, call.Read(Books.Stages).Histories, call.Read(Books.Stories).Histories))
            throw new GameError(WebAPIErrorCode.CampaignStageNotOpen, $"The stage {id} isn't open.");
        return CampaignService.IsAvailableStageToday(stage, FindHistory(call, id), call.Now) ? stage
            : throw new GameError(WebAPIErrorCode.CampaignStagePlayLimit, $"The stage {id} can't be played again today.");
    }

    private static CampaignEnterSubStageResponse Enter(ServerCall call, CampaignEnterSubStageRequest request)
    {
        var stage = OpenStage(call, request.StageUniqueId);
        // Only these two kinds are entered here; tutorial stages go through EnterLesson, and any
        // other kind is refused.
        if (stage.ContentType is not (ContentType.CampaignSubStage or ContentType.CampaignExtraStage))
            throw new GameError(WebAPIErrorCode.CampaignStageEnterFail, $"The stage {stage.UniqueId} has another entrance.");
        // One that is cleared has nothing left to give.
        if (!StageService.IsReplayable(stage) && FindHistory(call, stage.UniqueId)?.IsClearedEver == true)
            throw new GameError(WebAPIErrorCode.CampaignStagePlayLimit, $"The stage {stage.UniqueId} is played once.");
        var number = request.LastEnterStageEchelonNumber;
        // A stage with a fixed echelon brings its own fighters, so no team of the player's is
        // looked up. With FixedEchelonId 0, the adventure team with the requested number is sent
        // alone.
        EchelonDB[] teams = stage.FixedEchelonId != 0 ? [] : [StageBattles.Team(call, EchelonType.Adventure, number)];
        var save = StageBattles.Enter(call, StageService.CreateGroundOnlyStageContentSaveDB(stage, call.Account, number, call.Now)!, teams);
        // The client only asks for what a record of single battles holds.
        return new()
        {
            SaveDataDB = save as CampaignSubStageSaveDB
            ?? ContentSaveDBFactory.CreateCampaignSub(call.Account, stage.UniqueId, number, save.CreateTime)
        };
    }

    private static CampaignSubStageResultResponse Settle(ServerCall call, CampaignSubStageResultRequest request)
    {
        // One code serves both refusals of a result: those that Close makes, and the comparison of
        // modes below.
        const WebAPIErrorCode Refusal = WebAPIErrorCode.CampaignStageInvalidSaveData;
        // A request without a summary asks for stage 0, so it is refused as an unknown stage
        // unless the table has a row with that id.
        var stage = Stage(request.Summary?.StageId ?? 0);
        // The entry is closed before the outcome is looked at, so a lost battle uses it up as
        // well.
        var save = StageBattles.Close<ContentSaveDB>(call, request.Summary, stage.BattleDuration, Refusal);
        // Close was asked for the base type, which entries of several modes share, so the mode has
        // to be compared by hand.
        if (save.ContentType != stage.ContentType)
            throw new GameError(Refusal, "The entry belongs to another mode.");
        var summary = request.Summary!;
        // A defeat leaves the history alone: no row is added, no play is counted here and no
        // reward is given.
        if (!summary.IsPlayerWin)
            return new();
        var answer = new CampaignSubStageResultResponse { TacticRank = CampaignService.CalcTacticRank(stage.ContentType, summary) };
        var history = HistoryOf(call, stage);
        // Stars must be written before Clear runs, because Clear tests BestStarRecord for 3. In
        // the other order, a win that brings the third star would not bring the three-star reward
        // with it.
        if (StageService.HasStar(stage))
        {
            var team = summary.Group01Summary!;
            CampaignService.IncreaseStarCountWithHistoryStarFlag(stage.ContentType, history, true, summary.EndTime, team.Heroes.Count,
                team.AliveCount);
            CountStars(call);
        }
        answer.FirstClearReward = Clear(call, stage, history);
        // Seconds are rounded up, so a win after 61.2 seconds is told as 62 and can't meet a limit
        // of 61.
        call.Did(MissionCompleteConditionType.Reset_ClearCampaignStageTimeLimitFromSecond, (long)Math.Ceiling(summary.EndTime.TotalSeconds),
            stage.UniqueId);
        answer.LevelUpCharacterDBs = StageBattles.GiveExperience(call, save, summary, stage.TacticRewardExp);
        StageBattles.CountVictory(call, summary);
        return answer;
    }

    /// <summary>Missions keep the highest number that they were told: that of all stars.</summary>
    internal static void CountStars(ServerCall call) => call.Did(MissionCompleteConditionType.Achieve_TotalGetClearStarCount,
        call.Read(Books.Stages).Histories.Sum(static known => known.BestStarRecord));

    /// <summary>
    /// The row for writing: found or added, then passed to the ledger's Change in both cases.
    /// Callers alter the returned object itself.
    /// </summary>
    internal static CampaignStageHistoryDB HistoryOf(ServerCall call, CampaignStageInfo stage)
    {
        var histories = call.Change(Books.Stages).Histories;
        if (histories.Find(known => known.StageUniqueId == stage.UniqueId) is not CampaignStageHistoryDB history)
            histories.Add(history = CampaignService.CreateStageHistoryDB(call.Account, stage));
        return call.Ledger.Change(history);
    }

    /// <summary>One more victory: counted, and rewarded. Tells what came for the first one.</summary>
    internal static List<ParcelInfo>? Clear(ServerCall call, CampaignStageInfo stage, CampaignStageHistoryDB history, long turns = 1)
    {
        // One victory is one play, whatever number of turns it took.
        CountPlays(call, stage, history, 1);
        // Keeps the lowest number of turns, with 0 standing for no record yet. Turns of 5, 3 and 7
        // leave 5, 3 and 3; without the test for 0, the minimum would stay at 0 for good.
        history.ClearTurnRecord = history.ClearTurnRecord > 0 ? Math.Min(history.ClearTurnRecord, turns) : turns;
        List<ParcelInfo>? first = null;
        // The date doubles as the mark that the reward was given, so it is paid once. A later
        // victory returns null.
        if (history.FirstClearRewardReceive == null)
        {
            history.FirstClearRewardReceive = call.Now;
            first = call.Ledger.Give(Rewards(stage, RewardTag.FirstClear));
        }
        // Independent of the first clear: the third star may come on a later victory, and the date
        // again keeps the reward from being paid twice.
        if (history is { BestStarRecord: 3, StarRewardReceive: null })
        {
            history.StarRewardReceive = call.Now;
            call.Ledger.Give(Rewards(stage, RewardTag.ThreeStar));
        }
        // Default rewards come with each victory, the first included, but they aren't part of the
        // returned list.
        call.Ledger.Give(Rewards(stage, RewardTag.Default));
        return first;
    }

    /// <summary>
    /// A stage without a reward list yields nothing instead of failing.
    /// </summary>
    internal static IEnumerable<ParcelInfo> Rewards(CampaignStageInfo stage, RewardTag tag) =>
        (stage.StageReward ?? []).Where(reward => reward.Tag == tag).Select(static reward => reward.Parcel);

    internal static void CountPlays(ServerCall call, CampaignStageInfo stage, CampaignStageHistoryDB history, long times)
    {
        // Both counts belong to the day of the last play.
        CampaignService.GetHardStageTodayPurchasePlayCount(history, call.Now);
        // Today's count is asked for while LastPlay still names the previous play. Two plays
        // earlier today and times 1 make 3.
        history.TodayPlayCount = CampaignService.GetHardStageTodayPlayCount(history, call.Now) + times;
        // Has to stay below both counts: moved up, it would make plays of an earlier day look like
        // today's.
        history.LastPlay = call.Now;
        // The total leaves out stages that the service excludes; the two counts below are told for
        // any stage.
        if (StageService.NeedIncreaseTotalClearCampaignStageCountAchievement(stage))
            call.Did(MissionCompleteConditionType.Achieve_ClearCampaignStageCount, times);
        call.Did(MissionCompleteConditionType.Reset_ClearSpecificCampaignStageCount, times, stage.UniqueId);
        // Whatever isn't Hard is counted as Normal, so a further difficulty would land there too.
        call.Did(stage.StageDifficulty == StageDifficulty.Hard ? MissionCompleteConditionType.Reset_ClearCampaignStageDifficultyHard
            : MissionCompleteConditionType.Reset_ClearCampaignStageDifficultyNormal, times, stage.UniqueId);
    }

    // Lessons are fought by a team that the stage lends, and cost nothing.

    private static CampaignEnterTutorialStageResponse EnterLesson(ServerCall call, CampaignEnterTutorialStageRequest request)
    {
        var stage = OpenStage(call, request.StageUniqueId);
        // The counterpart of the check in Enter: each entrance turns away the other's stages.
        if (stage.ContentType != ContentType.CampaignTutorialStage)
            throw new GameError(WebAPIErrorCode.CampaignStageEnterFail, $"The stage {stage.UniqueId} is no lesson.");
        return new()
        {
            SaveDataDB = StageBattles.Enter(call,
            ContentSaveDBFactory.CreateCampaignTutorial(call.Account, stage.UniqueId, call.Now)!, [])
        };
    }

    private static CampaignTutorialStageResultResponse SettleLesson(ServerCall call, CampaignTutorialStageResultRequest request)
    {
        var stage = Stage(request.Summary?.StageId ?? 0);
        // The entry is asked for by its own type, so no comparison of modes follows as it does in
        // Settle.
        StageBattles.Close<CampaignTutorialStageSaveDB>(call, request.Summary, stage.BattleDuration,
            WebAPIErrorCode.CampaignStageInvalidSaveData);
        // Lessons are cleared with the default of one turn. Unlike in Settle, no stars are written
        // and no experience is given.
        return request.Summary!.IsPlayerWin ? new() { FirstClearReward = Clear(call, stage, HistoryOf(call, stage)) } : new();
    }

    private static CampaignChapterClearRewardResponse RewardChapter(ServerCall call, CampaignChapterClearRewardRequest request)
    {
        var (id, difficulty) = (request.CampaignChapterUniqueId, request.StageDifficulty);
        // An enum in a request can carry a number that has no name, so the range is tested before
        // the difficulty is used to look up rewards.
        if (DataManager.Need<CampaignData>().GetChapterInfo(id) is not CampaignChapterInfo chapter
            || difficulty is < StageDifficulty.Normal or > StageDifficulty.VeryHard)
            throw new GameError(WebAPIErrorCode.CampaignStageChapterNotFound, $"There is no chapter {id}.");
        var book = call.Change(Books.Stages);
        // Asked before the stars, so that a repeated request gets its own error code.
        if (CampaignService.IsChapterRewared(book.ChapterRewards, id, difficulty))
            throw new GameError(WebAPIErrorCode.CampaignStageChapterRewardAlreadyReceived, "That was received already.");
        if (!CampaignService.CanReceiveChapterReward(book.ChapterRewards, book.Histories, id, difficulty))
            throw new GameError(WebAPIErrorCode.CampaignChapterRewardConditionNotSatisfied, "Stars are missing.");
        // This row is both the answer and the record by which a second request is recognised.
        var history = new CampaignChapterClearRewardHistoryDB
        {
            AccountServerId = call.Account,
            ChapterUniqueId = id,
            RewardType = difficulty,
            ReceiveDate = call.Now
        };
        book.ChapterRewards.Add(history);
        call.Ledger.Give(chapter.GetChapterRewardInfo(difficulty)!.ParcelInfos);
        return new() { CampaignChapterClearRewardHistoryDB = history };
    }

    private static CampaignPurchasePlayCountHardStageResponse BuyPlays(ServerCall call, CampaignPurchasePlayCountHardStageRequest request)
    {
        var stage = Stage(request.StageUniqueId);
        // FindHistory is used on purpose: a stage that was never played gets no row, and the null
        // is refused in the overload.
        BuyPlays(call, stage, FindHistory(call, stage.UniqueId));
        // The overload changes the history but leaves its book to the caller, so the book is
        // marked here once the purchase went through.
        call.Change(Books.Stages);
        return new();
    }

    /// <summary>Of events, too. The history's book is the caller's to change.</summary>
    internal static void BuyPlays(ServerCall call, CampaignStageInfo stage, CampaignStageHistoryDB? history)
    {
        if (stage.StageDifficulty != StageDifficulty.Hard || history == null)
            throw new GameError(WebAPIErrorCode.CampaignStageHistoryNotFound, "Nothing was played there.");
        // Sold when today's plays are used up, and only so often a day.
        var bought = CampaignService.GetHardStageTodayPurchasePlayCount(history, call.Now) / Math.Max(1,
            ConstData.CommonData.HardStageCount);
        // Here bought means purchases, not plays: the service's figure was divided by
        // HardStageCount, raised to at least 1 so that the division can't fail.
        if (bought >= ConstData.CommonData.HardAdventurePlayCountRecoverDailyNumber
            || CampaignService.IsAvailableStageToday(stage, history, call.Now))
            throw new GameError(WebAPIErrorCode.CampaignStagePlayLimit, "No more plays are sold now.");
        // A missing or empty price is refused, as paying it would give plays away for nothing.
        if (stage.PurchasePlayCountHardStageCost is not { ParcelInfos.Count: > 0 } price)
            throw new GameError(WebAPIErrorCode.CampaignStagePlayLimit, "Plays aren't for sale.");
        // Payment comes before the count, so a payment that throws leaves the history as it was.
        call.Ledger.Pay(price);
        // What is stored is the number of purchases: after one earlier today, it becomes 2.
        history.TodayPurchasePlayCountHardStage = bought + 1;
        call.Ledger.Change(history);
    }
}
