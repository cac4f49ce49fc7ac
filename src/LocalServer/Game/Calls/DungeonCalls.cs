/*
 * Runs two kinds of dungeon along the same path: an Open method checks that a stage exists, has
 * been reached and is open, an Enter method hands a save and the teams to StageBattles, and a
 * Settle method closes the battle and, after a win, updates the stage's history and gives the
 * rewards. Both kinds keep their histories in Books.Stages, where a win also unlocks the stage
 * that follows. For daily dungeons, the seed and sequence sent on entering are used again on
 * settling, so that the gifts match those the client has shown.
 */
namespace Zorv.LocalServer;

/// <summary>Dungeons that open on some days of the week, and those of the schools.</summary>
internal static class DungeonCalls
{
    public static void Register(GameServer server)
    {
        // The extra chase is sent as a list of one stage, or an empty one when FindExtraChase
        // gives 0.
        server.On<WeekDungeonListRequest, WeekDungeonListResponse>(static (call, _) =>
            new()
            {
                WeekDungeonStageHistoryDBList = call.Read(Books.Stages).WeekDungeons,
                AdditionalStageIdList = FindExtraChase(call) is > 0 and var stage ? [stage] : [],
            });
        server.On<WeekDungeonEnterBattleRequest, WeekDungeonEnterBattleResponse>(EnterDaily);
        server.On<WeekDungeonBattleResultRequest, WeekDungeonBattleResultResponse>(SettleDaily);
        server.On<WeekDungeonRetreatRequest, WeekDungeonRetreatResponse>(static (call, _) =>
            GiveUp<WeekDungeonSaveDB, WeekDungeonRetreatResponse>(call));
        server.On<SchoolDungeonListRequest, SchoolDungeonListResponse>(static (call, _) =>
            new() { SchoolDungeonStageHistoryDBList = call.Read(Books.Stages).SchoolDungeons });
        server.On<SchoolDungeonEnterBattleRequest, SchoolDungeonEnterBattleResponse>(EnterSchool);
        server.On<SchoolDungeonBattleResultRequest, SchoolDungeonBattleResultResponse>(SettleSchool);
        server.On<SchoolDungeonRetreatRequest, SchoolDungeonRetreatResponse>(static (call, _) =>
            GiveUp<SchoolDungeonStageSaveDB, SchoolDungeonRetreatResponse>(call));
    }

    /// <summary>
    /// Shared by both kinds. The type check keeps a retreat from one kind from ending a battle of
    /// the other, and it also fails when no battle is entered at all. The answer carries no data.
    /// </summary>
    private static TAnswer GiveUp<TSave, TAnswer>(ServerCall call) where TSave : ContentSaveDB where TAnswer : new()
    {
        if (call.Read(Books.Stages).Entered is not TSave)
            throw new GameError(WebAPIErrorCode.ContentSaveDBNotFound, "No such battle is open.");
        StageBattles.GiveUp(call);
        return new();
    }

    // By the day.

    private static readonly WeekDungeonType[] chases = [WeekDungeonType.ChaserA, WeekDungeonType.ChaserB, WeekDungeonType.ChaserC];

    /// <summary>
    /// On days with a single chase one stage of another one is open, too: the hardest that the player has won there, or the first. So it
    /// stays the same all day, whatever she wins. 0 on days with all chases.
    /// </summary>
    private static long FindExtraChase(ServerCall call)
    {
        var dungeons = DataManager.Need<WeekDungeonData>();
        // The chases that today's schedule leaves closed; one of them supplies the extra stage.
        var closed = chases.Except(dungeons.GetOpenWeekDungeonTypes(call.Now)).ToList();
        if (closed.Count == 0)
            return 0;
        var won = call.Read(Books.Stages).WeekDungeons.Select(static history => history.StageUniqueId).ToHashSet();
        // The weekday picks among the closed chases, so the choice depends on the date alone:
        // weekday value 3 with two closed chases gives index 1. The stages are then put in order
        // from easy to hard.
        var stages = dungeons.FindDungeons(closed[(int)TimeService.GetWeekDay(call.Now) % closed.Count])
            .OrderBy(static row => row.Difficulty).Select(static row => row.StageId).ToList();
        // With stages 11, 12 and 13 in order of difficulty and 11 and 12 won, this gives 12; with
        // none won it gives 11. Exists is asked first because FindLast would give 0 for no match
        // instead of the easiest stage. A chase without stages gives 0.
        return stages.Exists(won.Contains) ? stages.FindLast(won.Contains) : stages.FirstOrDefault();
    }

    /// <summary>
    /// Returns the row of a stage that may be played now, or throws. The extra chase must meet the
    /// same condition on the stage before it as any other.
    /// </summary>
    internal static WeekDungeonExcel OpenDaily(ServerCall call, long id)
    {
        var dungeons = DataManager.Need<WeekDungeonData>();
        if (!dungeons.TryGetDungeonExcel(id, out var row))
            throw new GameError(WebAPIErrorCode.WeekDungeonInfoNotFound, $"There is no dungeon {id}.");
        // A stage whose PrevStageId leads to no row is the first of its line and needs no earlier
        // win.
        var isReached = !dungeons.TryGetDungeonExcel(row.PrevStageId, out var before)
            || call.Read(Books.Stages).WeekDungeons.Exists(history => history.StageUniqueId == before.StageId);
        // FindExtraChase is worked out only when the schedule has the type closed. A stage not yet
        // reached gets the same error as one closed today.
        return isReached && (dungeons.IsOpen(call.Now, row.WeekDungeonType) || row.StageId == FindExtraChase(call)) ? row
            : throw new GameError(WebAPIErrorCode.WeekDungeonNotOpenToday, $"The dungeon {id} isn't open.");
    }

    private static WeekDungeonEnterBattleResponse EnterDaily(ServerCall call, WeekDungeonEnterBattleRequest request)
    {
        var row = OpenDaily(call, request.StageUniqueId);
        // The type of the dungeon decides from which type of team the index picks.
        var team = StageBattles.Team(call, WeekDungeonData.GetEchelonTypeForWeekDungeonType(row.WeekDungeonType), request.EchelonIndex);
        var entry = (WeekDungeonSaveDB)ContentSaveDBFactory.CreateWeekDungeon(row.WeekDungeonType, call.Account, row.StageId,
            request.EchelonIndex, call.Now, null)!;
        // Set before Enter, since the save is what SettleDaily gets back, and DrawGifts needs this
        // very seed.
        entry.Seed = call.Random.NextIncludeMax(1, int.MaxValue - 1);
        var save = StageBattles.Enter(call, entry, [team]);
        // The client draws the gifts it shows from these two numbers, and DrawGifts repeats the
        // draws from the same start.
        return new() { Seed = save.Seed, Sequence = save.Sequence };
    }

    private static WeekDungeonBattleResultResponse SettleDaily(ServerCall call, WeekDungeonBattleResultRequest request)
    {
        // Looks up the row without asking OpenDaily: whether the stage is open was decided on
        // entering, so a battle that runs past the change of day can still be settled.
        if (!DataManager.Need<WeekDungeonData>().TryGetDungeonExcel(request.StageUniqueId, out var row))
            throw new GameError(WebAPIErrorCode.WeekDungeonInfoNotFound, $"There is no dungeon {request.StageUniqueId}.");
        var save = StageBattles.Close<WeekDungeonSaveDB>(call, request.Summary, row.BattleDuration,
            WebAPIErrorCode.WeekDungeonInvalidSaveData);
        var summary = request.Summary!;
        // A defeat, or a result for another stage than the one entered, gets an empty answer.
        // Close has already run by then, but no history or reward is touched.
        if (!summary.IsPlayerWin || save.StageUniqueId != row.StageId)
            return new();
        // Counted before the history and the rewards, so that an impossible number of gifts throws
        // before either is changed.
        var gifts = CountGifts(row, summary);
        var histories = call.Change(Books.Stages).WeekDungeons;
        // The first win creates the history that OpenDaily later looks for when the next stage is
        // asked for.
        if (histories.Find(known => known.StageUniqueId == row.StageId) is not WeekDungeonStageHistoryDB history)
            histories.Add(history = WeekDungeonService.CreateWeekDungeonStageHistoryDB(call.Account, row));
        WeekDungeonService.CalcStarGoals(row, call.Ledger.Change(history), summary, clearStage: true);
        var times = RewardIncreases.TimesOf(call, row.WeekDungeonType);
        // The stage's own rewards; those hidden from the client's display are included, too. The
        // increase for this type of dungeon applies to them and to the gifts alike.
        call.Ledger.Give(DataManager.Need<WeekDungeonData>().FindDungeonRewards(row.StageId, displayedOnly: false).Rewards, times);
        call.Ledger.Give(DrawGifts(row, save.Seed, save.Sequence, gifts), times);
        CountClear(call, row.WeekDungeonType, row.StageId, 1);
        StageBattles.CountVictory(call, summary);
        return new() { LevelUpCharacterDBs = StageBattles.GiveExperience(call, save, summary, row.BattleRewardExp) };
    }

    /// <summary>No more of each kind than the stage holds, whatever the client says.</summary>
    private static Dictionary<string, long> CountGifts(WeekDungeonExcel row, BattleSummary summary)
    {
        // Other types of dungeon, and results without a list of gifts, yield an empty count, from
        // which DrawGifts draws nothing.
        var gifts = summary.WeekDungeonSummary?.FindGifts;
        if (row.WeekDungeonType != WeekDungeonType.FindGift || gifts == null)
            return [];
        var held = GroundModuleService.GetFindGiftEnemyCounts(row.GroundId);
        // Entries with the same name are added up before they are compared, so that splitting a
        // kind over several entries doesn't get past the limit. The sum is in long, and a missing
        // name counts as an empty one.
        var found = gifts.GroupBy(static gift => gift.UniqueName ?? "")
            .ToDictionary(static group => group.Key, static group => group.Sum(static gift => (long)gift.ClearCount));
        // Negative counts are refused one by one, since a sum can hide them: 5 and -3 add up to 2
        // and would pass where the stage holds 2. A name the stage doesn't know has a limit of 0.
        if (gifts.Exists(static gift => gift.ClearCount < 0) || found.Any(gift => gift.Value > held.GetValueOrDefault(gift.Key)))
            throw new GameError(WebAPIErrorCode.WeekDungeonInvalidSaveData, "The stage doesn't hold that many gifts.");
        return found;
    }

    /// <summary>All that a stage holds: a sweep knows the way.</summary>
    internal static List<ParcelInfo> DrawAllGifts(ServerCall call, WeekDungeonExcel row) => row.WeekDungeonType == WeekDungeonType.FindGift
        ? DrawGifts(row, call.Random.NextIncludeMax(1, int.MaxValue - 1), 0, GroundModuleService.GetFindGiftEnemyCounts(row.GroundId)) : [];

    /// <summary>The same draws, in the same order, as the client has shown them.</summary>
    private static List<ParcelInfo> DrawGifts(WeekDungeonExcel row, int seed, int sequence, Dictionary<string, long> counts)
    {
        var drawn = new List<ParcelInfo>();
        // No counts, or a stage without such rewards, means an empty list rather than an error.
        if (counts.Count == 0 || DataManager.Need<WeekDungeonData>()
            .FindGroundModuleRewards(row.StageId, displayedOnly: false) is not Dictionary<string, List<ParcelInfo>> candidates)
            return drawn;
        // The order of the counts matters, because the sequence runs on from one name to the next.
        // From sequence 7, two gifts of one name and one of another use 7, 8 and 9. A name without
        // candidates is passed over and uses up no number.
        foreach (var (name, count) in counts)
            if (candidates.GetValueOrDefault(name) is { Count: > 0 } parcels)
                for (var i = 0; i < count; i++)
                {
                    // The key of each weight is the parcel's position in the list, so the key that
                    // PickOne returns leads straight back to the parcel.
                    var weights = parcels.Select(static (parcel, at) => KeyValuePair.Create((long)at, parcel.Probability.RawValue))
                        .ToArray();
                    // Each draw gets a fresh generator from the seed and the next sequence number.
                    // The parcel is copied with full probability, because its chance has been
                    // spent in the draw; the candidate itself keeps its weight for the next one.
                    drawn.Add(new ParcelInfo(
                        parcels[(int)GachaService.PickOne(weights,
                            new PseudoRandom(seed, sequence++))])
                    { Probability = BasisPoint.One });
                }
        return drawn;
    }

    /// <summary>
    /// Reports a clear twice, once for the count over all stages and once with the stage's id.
    /// Chases have conditions of their own in both cases. With times a caller can report several
    /// clears at once; a settled battle reports 1.
    /// </summary>
    internal static void CountClear(ServerCall call, WeekDungeonType type, long stageId, long times)
    {
        var isChase = type is WeekDungeonType.ChaserA or WeekDungeonType.ChaserB or WeekDungeonType.ChaserC;
        call.Did(isChase ? MissionCompleteConditionType.Achieve_ClearChaserDungeonCount
            : MissionCompleteConditionType.Achieve_ClearWeekDungeonCount, times);
        call.Did(isChase ? MissionCompleteConditionType.Reset_ClearSpecificChaserDungeonCount
            : MissionCompleteConditionType.Reset_ClearSpecificWeekDungeonCount, times, stageId);
    }

    // Of the schools.

    internal static SchoolDungeonStageExcel OpenSchool(ServerCall call, long id)
    {
        // The same rules as in OpenDaily, with the opening hours taken from the stage's row and no
        // extra stage.
        var dungeons = DataManager.Need<SchoolDungeonData>();
        if (!dungeons.TryGetDungeonExcel(id, out var row))
            throw new GameError(WebAPIErrorCode.SchoolDungeonInfoNotFound, $"There is no dungeon {id}.");
        // Again, a stage without a known predecessor counts as reached.
        var isReached = !dungeons.TryGetDungeonExcel(row.PrevStageId, out var before)
            || call.Read(Books.Stages).SchoolDungeons.Exists(history => history.StageUniqueId == before.StageId);
        return isReached && StageService.IsFarmingDungeonOpen(row, call.Now) ? row
            : throw new GameError(WebAPIErrorCode.SchoolDungeonNotOpened, $"The dungeon {id} isn't open.");
    }

    private static SchoolDungeonEnterBattleResponse EnterSchool(ServerCall call, SchoolDungeonEnterBattleRequest request)
    {
        var row = OpenSchool(call, request.StageUniqueId);
        // Which of the teams goes is told by the result alone.
        var type = SchoolDungeonData.GetEchelonTypeForSchoolDungeonStage(row);
        // Keeps the teams of the stage's type that are fit for duty. They are all handed to Enter,
        // and a single usable one is enough to go in.
        var teams = EchelonDBService.Filter(call.Read(Books.Echelons), type)
            .Where(static team => EchelonDBService.CheckDutyAvailableEchelon(team) == WebAPIErrorCode.None).ToList();
        if (teams.Count == 0)
            throw new GameError(WebAPIErrorCode.EchelonEmptyNotAcceptable, $"There is no team of {type}.");
        // Unlike a daily dungeon, the save gets no seed here and the client is sent none, as
        // settling draws no gifts.
        StageBattles.Enter(call, ContentSaveDBFactory.CreateSchoolDungeon(call.Account, row.StageId, call.Now, null)!, teams);
        return new();
    }

    private static SchoolDungeonBattleResultResponse SettleSchool(ServerCall call, SchoolDungeonBattleResultRequest request)
    {
        if (!DataManager.Need<SchoolDungeonData>().TryGetDungeonExcel(request.StageUniqueId, out var row))
            throw new GameError(WebAPIErrorCode.SchoolDungeonInfoNotFound, $"There is no dungeon {request.StageUniqueId}.");
        var save = StageBattles.Close<SchoolDungeonStageSaveDB>(call, request.Summary, row.BattleDuration,
            WebAPIErrorCode.SchoolDungeonInvalidSaveData);
        var summary = request.Summary!;
        // As with daily dungeons, a defeat or a result for another stage changes neither history
        // nor rewards.
        if (!summary.IsPlayerWin || save.StageUniqueId != row.StageId)
            return new();
        var histories = call.Change(Books.Stages).SchoolDungeons;
        // Must be known before the history is added below, or no win would count as the first.
        var isFirst = !histories.Exists(known => known.StageUniqueId == row.StageId);
        if (isFirst)
            histories.Add(SchoolDungeonService.CreateSchoolDungeonStageHistoryDB(call.Account, row));
        // Searched again because the history may have been added just now; by this point there is
        // one, so the result can't be null.
        var history = call.Ledger.Change(histories.Find(known => known.StageUniqueId == row.StageId)!);
        // Read before CalcStarGoals works on the same history. The reward for three stars is due
        // only when this is false and the same question is answered with true afterwards: a later
        // win, with the goals already met, doesn't bring it again.
        var hadAll = SchoolDungeonService.IsAllStarGoalAchieved(history);
        SchoolDungeonService.CalcStarGoals(row, history, summary);
        var answer = new SchoolDungeonBattleResultResponse();
        // A first win that meets all the goals at once brings this reward and the one for three
        // stars, besides the default one.
        if (isFirst)
            answer.FirstClearReward = call.Ledger.Give(Rewards(row, RewardTag.FirstClear));
        if (!hadAll && SchoolDungeonService.IsAllStarGoalAchieved(history))
            answer.ThreeStarReward = call.Ledger.Give(Rewards(row, RewardTag.ThreeStar));
        // Only the default rewards are multiplied by an increase; the two single ones above are
        // given as they are.
        call.Ledger.Give(Rewards(row, RewardTag.Default), RewardIncreases.TimesOf(call, EventTargetType.SchoolDungeon));
        CountClear(call, row.StageId, 1);
        StageBattles.CountVictory(call, summary);
        // The stage itself grants no experience, hence the 0 where a daily dungeon passes its
        // BattleRewardExp.
        answer.LevelUpCharacterDBs = StageBattles.GiveExperience(call, save, summary, 0);
        return answer;
    }

    /// <summary>
    /// Picks the parcels of one tag from the stage's reward group. A stage without a group gives an
    /// empty sequence, so callers needn't check.
    /// </summary>
    internal static IEnumerable<ParcelInfo> Rewards(SchoolDungeonStageExcel row, RewardTag tag) =>
        DataManager.Need<SchoolDungeonData>().TryGetRewardParcels(row.StageRewardId, out var rewards)
        ? rewards.Where(reward => reward.Tag == tag).Select(static reward => reward.Parcel) : [];

    /// <summary>
    /// The counterpart for schools: one count over all stages and one for this stage, without the
    /// distinction of chases.
    /// </summary>
    internal static void CountClear(ServerCall call, long stageId, long times)
    {
        call.Did(MissionCompleteConditionType.Achieve_ClearSchoolDungeonCount, times);
        call.Did(MissionCompleteConditionType.Reset_ClearSpecificSchoolDungeonCount, times, stageId);
    }
}
