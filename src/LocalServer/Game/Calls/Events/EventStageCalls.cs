/*
 * Takes single battles and stories of an event from entry to reward, and lends map stages their
 * lookup and their victory. An entry passes OpenStage and is kept in Books.Stages until its result
 * closes it. Settle, SettleStory and WinMap then share HistoryOf and Clear, which record the play
 * and pay for it. Histories, bonuses, points and received point rewards are kept per event in
 * Books.Event.
 */
namespace Zorv.LocalServer;

/// <summary>
/// Stages of an event that are a single battle or a story. They pay the event's coins, more of them for students that belong to it, and the
/// coins gained pay once more at certain sums.
/// </summary>
internal static class EventStageCalls
{
    public static void Register(GameServer server)
    {
        server.On<EventContentAdventureListRequest, EventContentAdventureListResponse>(static (call, request) =>
        {
            var book = call.Read(Books.Event(request.EventContentId));
            return new()
            {
                StageHistoryDBs = book.Histories,
                StrategyObjecthistoryDBs = book.Objects,
                EventContentBonusRewardDBs = book.Bonuses,
                AlreadyReceiveRewardId = book.PointRewards,
                StagePoint = book.Points,
            };
        });
        server.On<EventContentEnterSubStageRequest, EventContentEnterSubStageResponse>(static (call, request) =>
            new()
            {
                SaveDataDB = Enter<EventContentSubStageSaveDB>(call, request.EventContentId, request.StageUniqueId,
                    request.LastEnterStageEchelonNumber),
            });
        server.On<EventContentEnterMainGroundStageRequest, EventContentEnterMainGroundStageResponse>(static (call, request) =>
            new()
            {
                SaveDataDB = Enter<EventContentMainGroundStageSaveDB>(call, request.EventContentId, request.StageUniqueId,
                    request.LastEnterStageEchelonNumber),
            });
        server.On<EventContentSubStageResultRequest, EventContentSubStageResultResponse>(static (call, request) =>
        {
            // The type argument names the kind of save that must have been entered; the rest is
            // shared with ground stages.
            var outcome = Settle<EventContentSubStageSaveDB>(call, request.EventContentId, request.Summary);
            return new()
            {
                TacticRank = outcome.Rank,
                LevelUpCharacterDBs = outcome.Students,
                FirstClearReward = outcome.First,
                BonusReward = outcome.Bonus,
            };
        });
        server.On<EventContentMainGroundStageResultRequest, EventContentMainGroundStageResultResponse>(static (call, request) =>
        {
            var outcome = Settle<EventContentMainGroundStageSaveDB>(call, request.EventContentId, request.Summary);
            return new()
            {
                TacticRank = outcome.Rank,
                LevelUpCharacterDBs = outcome.Students,
                FirstClearReward = outcome.First,
                BonusReward = outcome.Bonus,
            };
        });
        server.On<EventContentEnterStoryStageRequest, EventContentEnterStoryStageResponse>(EnterStory);
        server.On<EventContentStoryStageResultRequest, EventContentStoryStageResultResponse>(SettleStory);
        server.On<EventContentReceiveStageTotalRewardRequest, EventContentReceiveStageTotalRewardResponse>(RewardPoints);
        server.On<EventContentPurchasePlayCountHardStageRequest, EventContentPurchasePlayCountHardStageResponse>(BuyPlays);
        // Lists permanent stage seasons without asking whether they are open now. Whether all is
        // cleared is worked out from the histories on each call.
        server.On<EventContentPermanentListRequest, EventContentPermanentListResponse>(static (call, _) => new()
        {
            PermanentDBs = [.. EventSeasons.Rows.SeasonInfos
                .Where(static season => season is { EventContentType: EventContentType.Stage,
                    EventContentReleaseType: EventContentReleaseType.Permanent })
                .Select(season => new EventContentPermanentDB
                {
                    EventContentId = season.EventContentId,
                    IsStageAllClear = IsAllCleared(call, season.EventContentId),
                })],
        });
    }

    private static bool IsAllCleared(ServerCall call, long eventContentId)
    {
        var histories = call.Read(Books.Event(eventContentId)).Histories;
        // An event that lists no stages counts as cleared, because All is true for an empty
        // sequence.
        return EventSeasons.Rows.StageInfos.Where(stage => stage.EventContentId == eventContentId)
            .All(stage => histories.Exists(history => history.StageUniqueId == stage.UniqueId && history.IsClearedEver));
    }

    // Which stage.

    public static EventContentStageInfo Stage(long eventContentId, long stageId) =>
        EventSeasons.Rows.TryGetStageInfo(stageId, out var stage) && stage.EventContentId == eventContentId && !stage.IsDeprecated ? stage
            : throw new GameError(WebAPIErrorCode.CampaignStageStageNotFound, $"The event {eventContentId} has no stage {stageId}.");

    /// <summary>
    /// Null until a first result has been recorded, since entering a stage creates no history.
    /// Callers therefore test IsClearedEver with a null check.
    /// </summary>
    public static CampaignStageHistoryDB? FindHistory(ServerCall call, EventContentStageInfo stage) =>
        call.Read(Books.Event(stage.EventContentId)).Histories.Find(history => history.StageUniqueId == stage.UniqueId);

    /// <summary>
    /// The gate for every entry: the season must be playable, the stage must belong to it and be
    /// open, and the given number of plays must still fit into today. It returns the stage, so
    /// callers need no second lookup, and it changes nothing itself.
    /// </summary>
    public static EventContentStageInfo OpenStage(ServerCall call, long eventContentId, long stageId, long times = 1)
    {
        var season = EventSeasons.Playable(call, eventContentId, EventContentType.Stage);
        var stage = Stage(eventContentId, stageId);
        var book = call.Read(Books.Event(eventContentId));
        // A season that is switched off closes all its stages, whatever the player has reached.
        // Otherwise time, stories, earlier clears and points decide.
        if (!EventChanges.IsOn(call, season) || !EventContentService.IsOpenStage(call.Now, stage, call.Read(Books.Stories).Groups,
            book.Histories, book.Points, EventChanges.Find(call, season)))
            throw new GameError(WebAPIErrorCode.CampaignStageNotOpen, $"The stage {stageId} isn't open.");
        return CampaignService.IsAvailableStageToday(stage, FindHistory(call, stage), times, call.Now) ? stage
            : throw new GameError(WebAPIErrorCode.CampaignStagePlayLimit, $"The stage {stageId} can't be played {times} times today.");
    }

    // Battles.

    private static T Enter<T>(ServerCall call, long eventContentId, long stageId, long team) where T : ContentSaveDB
    {
        var stage = OpenStage(call, eventContentId, stageId);
        // The stage decides which kind of save is created, so a stage of one mode can't be entered
        // by the request of another. This is tested before anything is booked as entered.
        if (StageService.CreateGroundOnlyStageContentSaveDB(stage, call.Account, team, call.Now) is not T save)
            throw new GameError(WebAPIErrorCode.CampaignStageEnterFail, $"The stage {stageId} has another entrance.");
        // One that is cleared has nothing left to give.
        if (!StageService.IsReplayable(stage) && FindHistory(call, stage)?.IsClearedEver == true)
            throw new GameError(WebAPIErrorCode.CampaignStagePlayLimit, $"The stage {stageId} is played once.");
        // A stage with a fixed echelon is entered with no team of the player's; otherwise the
        // chosen number picks one of the event teams.
        return StageBattles.Enter(call, save, stage.FixedEchelonId != 0 ? []
            : [StageBattles.Team(call, EchelonType.EventContent, team)]);
    }

    /// <summary>
    /// What a battle brought. The lists stay null after a defeat, and First is also null when the
    /// stage had paid its first clear before.
    /// </summary>
    private sealed record Outcome(long Rank, List<CharacterDB>? Students, List<ParcelInfo>? First, List<ParcelInfo>? Bonus);

    private static Outcome Settle<T>(ServerCall call, long eventContentId, BattleSummary? summary) where T : ContentSaveDB
    {
        const WebAPIErrorCode Refusal = WebAPIErrorCode.CampaignStageInvalidSaveData;
        // A missing summary is looked up as stage 0, which throws unless the event has such a
        // stage.
        var stage = Stage(eventContentId, summary?.StageId ?? 0);
        // Read before the entry is closed: the team that went there decides over the bonus.
        var sent = call.Read(Books.Stages).EnteredTeams.SelectMany(static team => team).Concat(call.Read(Books.Stages).EnteredSupporters)
            .ToHashSet();
        var save = StageBattles.Close<T>(call, summary, stage.BattleDuration, Refusal, stage.IsDefeatBattle);
        // The type of the save was settled by T; its content type must match the stage as well.
        if (save.ContentType != stage.ContentType)
            throw new GameError(Refusal, "The entry belongs to another mode.");
        // A defeat ends here, before a history is created or a play counted, so it costs no daily
        // try and pays nothing. Stages meant to be lost go on.
        if (!summary!.IsPlayerWin && !stage.IsDefeatBattle)
            return new(0, null, null, null);
        var history = HistoryOf(call, stage);
        // Stars have to be entered before Clear, which pays the three-star reward as soon as the
        // best record is 3.
        if (StageService.HasStar(stage))
        {
            var team = summary.Group01Summary!;
            CampaignService.IncreaseStarCountWithHistoryStarFlag(stage.ContentType, history, summary.IsPlayerWin, summary.EndTime,
                team.Heroes.Count, team.AliveCount);
        }
        var first = Clear(call, stage, history);
        // Only characters in the caller's own book count towards the bonus, so the ids of others
        // that were sent along find no match.
        var bonus = GiveBonus(call, stage, call.Read(Books.Characters).Where(student => sent.Contains(student.ServerId))
            .Select(static student => student.UniqueId));
        // Rounded up to whole seconds, so 61.2 seconds count as 62 and never as a better time than
        // was fought.
        call.Did(MissionCompleteConditionType.Reset_ClearEventStageTimeLimitFromSecond, (long)Math.Ceiling(summary.EndTime.TotalSeconds),
            stage.UniqueId);
        EventChanges.CountPayment(call, eventContentId, save.StageEntranceFee, 1);
        var students = StageBattles.GiveExperience(call, save, summary, stage.TacticRewardExp);
        StageBattles.CountVictory(call, summary);
        return new(CampaignService.CalcTacticRank(stage.ContentType, summary), students, first, bonus);
    }

    /// <summary>Trials that the player took on the map raise the event's coins.</summary>
    public static StrategyClearRewardInfo WinMap(ServerCall call, EventContentStageInfo stage, CampaignMainStageSaveDB save)
    {
        // The entered teams are read below, so a map has to be won while they are still in
        // Books.Stages.
        var history = HistoryOf(call, stage);
        var (isCleared, hasRanks, isInTurns) = CampaignService.CalcStrategyStarCount(stage, save, true);
        // Noted before Clear runs, because Clear may set StarRewardReceive; the difference shows
        // whether this victory earned the reward.
        var hadStars = history.StarRewardReceive != null;
        // Stars are only ever added. A run with the first and second, then one with the first and
        // third, leaves all three set.
        history.Star1Flag |= isCleared;
        history.Star2Flag |= hasRanks;
        history.Star3Flag |= isInTurns;
        var sent = call.Read(Books.Stages).EnteredTeams.SelectMany(static team => team).Concat(call.Read(Books.Stages).EnteredSupporters)
            .ToHashSet();
        // The initialisers run in order, so the clear is recorded and paid before the bonus. The
        // number of debuffs in the save goes along as the trials that raise it, and a null result
        // becomes an empty list.
        var reward = new StrategyClearRewardInfo
        {
            FirstClearReward = Clear(call, stage, history, save.CurrentTurn) ?? [],
            CampaignStageHistoryDB = history,
            EventContentBonusReward = GiveBonus(call, stage, call.Read(Books.Characters).Where(student => sent.Contains(student.ServerId))
                .Select(static student => student.UniqueId), EventContentService.FindDebuffs(save).Count) ?? [],
        };
        // This only reports the reward. Clear has given it already, so passing it to the ledger
        // here would pay it twice.
        if (!hadStars && history.StarRewardReceive != null)
            reward.ThreeStarReward = [.. CampaignCalls.Rewards(stage, RewardTag.ThreeStar)];
        // What was found in boxes on the map is given only now, with the victory, and the answer
        // shows what the ledger returned for each.
        foreach (var (box, parcels) in save.StrategyObjectRewards)
            reward.StrategyObjectRewards![box] = call.Ledger.Give(parcels);
        EventChanges.CountPayment(call, stage.EventContentId, save.StageEntranceFee, 1);
        StageBattles.GiveAccountExp(call, save.StageEntranceFee, 1);
        return reward;
    }

    private static CampaignStageHistoryDB HistoryOf(ServerCall call, EventContentStageInfo stage)
    {
        var histories = call.Change(Books.Event(stage.EventContentId)).Histories;
        // The first recorded result creates the history and adds it to the event's list. It then
        // goes through the ledger like a known one, so callers should only ask for it when they
        // mean to change it.
        if (histories.Find(known => known.StageUniqueId == stage.UniqueId) is not CampaignStageHistoryDB history)
            histories.Add(history = CampaignService.CreateStageHistoryDB(call.Account, stage));
        return call.Ledger.Change(history);
    }

    /// <summary>One more victory: counted, and rewarded. Tells what came for the first one.</summary>
    private static List<ParcelInfo>? Clear(ServerCall call, EventContentStageInfo stage, CampaignStageHistoryDB history, long turns = 1)
    {
        CountPlays(call, stage, history, 1);
        // A record of 0 means that there is none yet. Turns of 7, 5 and 9 in a row give 7, then 5,
        // then still 5; battles and stories always pass 1.
        history.ClearTurnRecord = history.ClearTurnRecord > 0 ? Math.Min(history.ClearTurnRecord, turns) : turns;
        List<ParcelInfo>? first = null;
        // The time of receipt doubles as the mark that it was paid, so the reward comes once
        // however often the stage is won.
        if (history.FirstClearRewardReceive == null)
        {
            history.FirstClearRewardReceive = call.Now;
            first = call.Ledger.Give(CampaignCalls.Rewards(stage, RewardTag.FirstClear));
        }
        // Paid by the first victory that finds a best record of 3, which may be a later one than
        // the first clear.
        if (history is { BestStarRecord: 3, StarRewardReceive: null })
        {
            history.StarRewardReceive = call.Now;
            call.Ledger.Give(CampaignCalls.Rewards(stage, RewardTag.ThreeStar));
        }
        // Paid for every victory, the first included, on top of the rewards above. The return
        // value doesn't mention it.
        call.Ledger.Give(RewardsOfARun(stage));
        EventSeasons.Unlock(call, stage.EventContentId, EventCollectionUnlockType.ClearSpecificEventStage, stage.UniqueId);
        return first;
    }

    /// <summary>
    /// What each run pays. First-clear and three-star rewards are left out because Clear gives them
    /// once only.
    /// </summary>
    public static IEnumerable<ParcelInfo> RewardsOfARun(EventContentStageInfo stage) =>
        CampaignCalls.Rewards(stage, RewardTag.Default).Concat(CampaignCalls.Rewards(stage, RewardTag.Event));

    public static void CountPlays(ServerCall call, EventContentStageInfo stage, CampaignStageHistoryDB history, long times)
    {
        // Both counts belong to the day of the last play.
        CampaignService.GetHardStageTodayPurchasePlayCount(history, call.Now);
        // LastPlay must be replaced after both counts are read, since its day decides whether they
        // still hold. With 2 plays today, one more makes 3; if the last play was on an earlier
        // day, the count starts again at 1.
        history.TodayPlayCount = CampaignService.GetHardStageTodayPlayCount(history, call.Now) + times;
        history.LastPlay = call.Now;
        if (StageService.NeedIncreaseTotalClearCampaignStageCountAchievement(stage))
            call.Did(MissionCompleteConditionType.Achieve_ClearCampaignStageCount, times);
        // Each deed is reported with the stage and the event. Any difficulty other than Hard is
        // counted as normal.
        foreach (var deed in new[]
        {
            MissionCompleteConditionType.Reset_ClearEventStageCount, MissionCompleteConditionType.Reset_EventClearCampaignStageCount,
            MissionCompleteConditionType.Reset_EventClearSpecificCampaignStageCount,
            stage.StageDifficulty == StageDifficulty.Hard ? MissionCompleteConditionType.Reset_EventClearCampaignStageDifficultyHard
                : MissionCompleteConditionType.Reset_EventClearCampaignStageDifficultyNormal,
        })
            call.Deeds.Add(deed, times, stage.UniqueId, stage.EventContentId);
    }

    /// <summary>
    /// Pays the full bonus of this run and keeps the best one for each coin, which BestBonus reads
    /// later. Battles leave trials at 0; maps pass their number of debuffs.
    /// </summary>
    private static List<ParcelInfo>? GiveBonus(ServerCall call, EventContentStageInfo stage, IEnumerable<long> students, int trials = 0)
    {
        if (EventContentService.GetBonusRewards(stage, students, trials) is not { Count: > 0 } bonus)
            return null;
        var bonuses = call.Change(Books.Event(stage.EventContentId)).Bonuses;
        foreach (var coin in bonus)
        {
            // Records are kept per stage and coin. If 40 is the best, a run with 30 leaves it and
            // one with 55 replaces it; a new record has no parcel yet and takes the first amount.
            var best = bonuses.Find(known => known.EventStageUniqueId == stage.UniqueId && known.BonusParcelInfo?.Key == coin.Key);
            if (best == null)
                bonuses.Add(best = new() { EventContentId = stage.EventContentId, EventStageUniqueId = stage.UniqueId });
            // A new parcel is made so that the record doesn't share the object that is handed to
            // the ledger.
            if (best.BonusParcelInfo == null || best.BonusParcelInfo.Amount < coin.Amount)
                best.BonusParcelInfo = new ParcelInfo(coin.Key, coin.Amount);
        }
        return call.Ledger.Give(bonus);
    }

    /// <summary>What the best team has brought there, for runs without a battle.</summary>
    public static List<ParcelInfo> BestBonus(ServerCall call, EventContentStageInfo stage) =>
        [.. call.Read(Books.Event(stage.EventContentId)).Bonuses.Where(best => best.EventStageUniqueId == stage.UniqueId)
            .Select(static best => best.BonusParcelInfo).OfType<ParcelInfo>()];

    // Stories.

    private static EventContentEnterStoryStageResponse EnterStory(ServerCall call, EventContentEnterStoryStageRequest request)
    {
        var stage = OpenStage(call, request.EventContentId, request.StageUniqueId);
        // Checked here because the factory below is called for any stage that gets this far.
        if (stage.ContentType != ContentType.EventContentStoryStage)
            throw new GameError(WebAPIErrorCode.CampaignStageEnterFail, $"The stage {stage.UniqueId} tells no story.");
        // A story that is known is read again for nothing.
        if (FindHistory(call, stage)?.IsClearedEver == true)
            return new() { SaveDataDB = ContentSaveDBFactory.CreateEventStory(call.Account, call.Now, stage) };
        // The first reading is booked as an entry without a team, and SettleStory later insists on
        // finding it.
        return new()
        {
            SaveDataDB = StageBattles.Enter(call, ContentSaveDBFactory.CreateEventStory(call.Account, call.Now, stage), []),
        };
    }

    private static EventContentStoryStageResultResponse SettleStory(ServerCall call, EventContentStoryStageResultRequest request)
    {
        var stage = Stage(request.EventContentId, request.StageUniqueId);
        if (stage.ContentType != ContentType.EventContentStoryStage)
            throw new GameError(WebAPIErrorCode.CampaignStageInvalidSaveData, $"The stage {stage.UniqueId} tells no story.");
        // Has to come before the entry is looked for, because reading a known story again leaves
        // none. Such a result returns the history and pays nothing.
        if (FindHistory(call, stage) is { IsClearedEver: true } read)
            return new() { CampaignStageHistoryDB = read };
        if (call.Read(Books.Stages).Entered is not EventContentStoryStageSaveDB save || save.StageUniqueId != stage.UniqueId)
            throw new GameError(WebAPIErrorCode.CampaignStageInvalidSaveData, "No such story was begun.");
        // The entry is used up before anything is paid. A result sent again finds either a cleared
        // history or no entry, and neither pays.
        call.Change(Books.Stages).Entered = null;
        EventChanges.CountPayment(call, stage.EventContentId, save.StageEntranceFee, 1);
        StageBattles.GiveAccountExp(call, save.StageEntranceFee, 1);
        return new() { FirstClearReward = Clear(call, stage, HistoryOf(call, stage)) };
    }

    // Points and plays.

    private static EventContentReceiveStageTotalRewardResponse RewardPoints(ServerCall call, EventContentReceiveStageTotalRewardRequest request)
    {
        // Rewardable, not Playable, so points can still be turned into rewards after the stages
        // have closed.
        var id = EventSeasons.Rewardable(call, request.EventContentId, EventContentType.Stage).EventContentId;
        var book = call.Change(Books.Event(id));
        if (!EventContentService.CanReceiveStagePointReward(id, book.Points, book.PointRewards)
            || !EventSeasons.Rows.TryGetStageTotalRewardInfo(id, out var rewards))
            throw new GameError(WebAPIErrorCode.EventContentNoTotalRewardAvailable, "Nothing is reached that wasn't received.");
        // The list is fixed by ToArray before the loop adds to PointRewards, which the filter
        // reads. With 500 points, steps at 100, 300 and 600 and the first already received, only
        // the one at 300 is paid.
        foreach (var reward in rewards.Where(reward => reward.RequiredEventItemAmount <= book.Points
            && !book.PointRewards.Contains(reward.RewardUniqueId)).ToArray())
        {
            book.PointRewards.Add(reward.RewardUniqueId);
            call.Ledger.Give(reward.RewardParcels);
        }
        return new() { EventContentId = id, AlreadyReceiveRewardId = book.PointRewards };
    }

    private static EventContentPurchasePlayCountHardStageResponse BuyPlays(ServerCall call,
        EventContentPurchasePlayCountHardStageRequest request)
    {
        EventSeasons.Playable(call, request.EventContentId, EventContentType.Stage);
        var stage = Stage(request.EventContentId, request.StageUniqueId);
        // The history is null for a stage without a recorded result, and it is passed on as it is.
        CampaignCalls.BuyPlays(call, stage, FindHistory(call, stage));
        // The history came from a book that was only read, so Change is called for that book as
        // well, though its result isn't needed.
        call.Change(Books.Event(stage.EventContentId));
        return new();
    }
}
