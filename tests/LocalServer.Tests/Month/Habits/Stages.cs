/*
 * Spends action points on campaign stages. SpendPoints first lets FightNew win new stages one by
 * one, with the team growing after each win, and then sweeps stages already won with three stars.
 * Next picks the stage, and Fight plays it either as a single battle or, for main stages, as a
 * walk over the map through MapOfMonth. All choices are read from the account, so each result must
 * be synced there before the next one is made.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>The missions of the city: the next one for real, then what is short, then the hardest that is known by heart.</summary>
internal sealed class Stages : Habit
{
    private const int FirstStages = 20;
    private const int Price = 10, HardPrice = 20, PlaysOfHard = 3;

    /// <summary>The first region is easy for everybody. From then on the recommended level is meant as it is said.</summary>
    private const int LastEasyLevel = 6;

    /// <summary>
    /// The team's average level, but at least 6: an average of 3.5 gives 6, while 12.25 lets in
    /// stages of level 12 and not of 13.
    /// </summary>
    private static double Reach => Math.Max(LastEasyLevel, MonthTests.Strength);

    private static readonly long[] Materials = [100, 101, 102, 103, 104];

    private static CampaignData Campaign => DataManager.Need<CampaignData>();

    /// <summary>
    /// Rows for which there is no stage info are dropped by OfType.
    /// </summary>
    private static IEnumerable<CampaignStageInfo> All => Campaign.GetAllStage().Select(static row => Campaign.GetStageInfo(row.Id))
        .OfType<CampaignStageInfo>();

    /// <summary>What counts for its chapter and is not won yet.</summary>
    public static List<string> Ahead() => [.. Campaign.AllChapters
        .SelectMany(static chapter => chapter.NormalStageUniqueIds.Concat(chapter.HardStageUniqueIds))
        .Where(static stage => !HasWon(stage)).Select(Campaign.GetStageInfo).OfType<CampaignStageInfo>()
        .Select(static stage => $"{stage.StageDifficulty} {stage.GetStageNumber()}")];

    /// <summary>
    /// A stage without a history counts as not won, since null is not true.
    /// </summary>
    private static bool HasWon(long stage) => Account.CampaignInfo.GetHistory(stage)?.IsClearedEver == true;

    /// <summary>Until one is lost, or none is within reach.</summary>
    public void FightNew(int most)
    {
        // The cheap checks come first and Fight last, because Fight spends time and points. Its
        // false ends the loop, and Grow runs only after a win, so Next already sees the higher
        // levels.
        for (var i = 0; i < most && Player.HasTime && MonthTests.Points >= Price && Next() is CampaignStageInfo stage && Fight(stage); i++)
            Player.Grow();
    }

    public override void SpendPoints(long points)
    {
        FightNew(int.MaxValue);
        if (Next() is CampaignStageInfo { RecommandLevel: var level } && level > Reach)
            Player.Lack($"levels for a stage of {level}");
        // Hardest first, and everything below leans on that order: Take, Find and the first
        // element all mean the hardest that fits.
        var known = Account.CampaignInfo.StageHistoryDBs.Where(static history => history.BestStarRecord == 3)
            .Select(static history => Campaign.GetStageInfo(history.StageUniqueId)).OfType<CampaignStageInfo>()
            .Where(static stage => StageService.IsSweepableStage(stage)).OrderByDescending(static stage => stage.RecommandLevel).ToList();
        if (!MonthTests.IsOpen(OpenConditionContent.Tactic_Skip))
            return;
        // A hard stage is swept for all three plays or not at all, which takes 60 points and three
        // plays still free today.
        foreach (var hard in known.Where(static stage => stage.StageDifficulty == StageDifficulty.Hard).Take(3))
            if (MonthTests.Points >= HardPrice * PlaysOfHard
                && CampaignService.IsAvailableStageToday(hard, Account.CampaignInfo.GetHistory(hard.UniqueId), PlaysOfHard, Player.Clock))
                Sweep(hard, PlaysOfHard);
        var normal = known.FindAll(static stage => stage.StageDifficulty == StageDifficulty.Normal);
        // Each short material gets a quarter of the points that are left by then. From 200 points
        // the first gets 200 / 10 / 4 = 5 sweeps and, with 50 points paid, the next gets 3; below
        // 40 the count is 0 and nothing is swept.
        foreach (var item in Materials.Where(item => Player.IsShortOf(Uses.Kind(new(ParcelType.Item, item)))))
            if (MonthTests.Points / Price / 4 is > 0 and var count
                && normal.Find(stage => Gives(stage.UniqueId, item)) is CampaignStageInfo stage)
                Sweep(stage, count);
        // The rest goes to the hardest normal stage, in whole sweeps: 127 points make 12 and leave
        // 7.
        if (normal.Count > 0 && MonthTests.Points >= Price)
            Sweep(normal[0], MonthTests.Points / Price);
    }

    /// <summary>
    /// A stage's rewards are the rows whose group id is the stage's id; only items with the default
    /// tag count.
    /// </summary>
    private static bool Gives(long stage, long item) => DataManager.GetTable<CampaignStageRewardExcelTable>().Rows()
        .Any(row => row.GroupId == stage && row.RewardTag == RewardTag.Default && row.StageRewardParcelType == ParcelType.Item
            && row.StageRewardId == item);

    private void Sweep(CampaignStageInfo stage, long count) => Player.Do<ContentSweepNetworkTask>(task =>
        (task.Content, task.StageId, task.Count) = (stage.ContentType, stage.UniqueId, count));

    /// <summary>Not won yet, and within reach.</summary>
    private static CampaignStageInfo? Next() => All
        .Where(static stage => stage.ContentType is ContentType.CampaignExtraStage or ContentType.CampaignSubStage
            or ContentType.CampaignMainStage)
        .Where(static stage => !HasWon(stage.UniqueId)
            && CampaignService.IsOpenStage(stage, Account.CampaignInfo.StageHistoryDBs, Account.ScenarioHistory.ClearModeDBs))
        .OrderBy(static stage => stage.RecommandLevel).FirstOrDefault(static stage => stage.RecommandLevel <= Reach);

    private bool Fight(CampaignStageInfo stage)
    {
        // FightNew asks for 10 points only, so the stage's own cost is checked here. Too few
        // points end the round without being noted as a loss; a stage without a cost is free.
        if (MonthTests.Points < (stage.EnterCost?.ParcelInfos.Sum(static cost => cost.Amount) ?? 0))
            return false;
        var team = Player.SaveTeam(EchelonType.Adventure);
        if (stage.ContentType == ContentType.CampaignMainStage)
            return Walk(stage, team);
        Player.Do<CampaignEnterSubStageNetworkTask>(task => (task.StageInfo, task.EchelonNumber) = (stage, 1));
        var summary = Player.Fight(BattleSettingFactory.CreateSubAdventure(stage, 1));
        // A defeat is reported too, and only then judged.
        Player.Do<CampaignSubStageResultNetworkTask>(task => task.Summary = summary);
        return summary.IsPlayerWin || Lose(stage);
    }

    /// <summary>Two teams, where there is room for two and somebody for the second.</summary>
    private bool Walk(CampaignStageInfo stage, List<CharacterObject> first)
    {
        // The second team is saved only if the stage takes more than one, and without the first
        // team's members, who would otherwise be moved out of it. A lone fighter isn't sent.
        var hasSecond = stage.MaxEchelonCount > 1 && Player.SaveTeam(EchelonType.Adventure, 2, first).Count > 1;
        var end = new MapOfMonth(Player, stage).Enter().Deploy(hasSecond ? [1, 2] : [1]).Confirm().Play();
        return end.Parameter == (long)CampaignEndBattle.Win || Lose(stage);
    }

    /// <summary>Always false. A newcomer's first stages need no second try.</summary>
    private bool Lose(CampaignStageInfo stage)
    {
        Player.Lack($"strength for {stage.GetStageNumber()}");
        // Every loss is noted as a lack of strength, but it is a fault only while fewer than 20
        // stages are won: at 19 it is one, at 20 no longer.
        var won = Account.CampaignInfo.StageHistoryDBs.Count(static history => history.IsClearedEver);
        if (won < FirstStages)
            Player.Complain($"{stage.StageDifficulty} {stage.GetStageNumber()} was lost, after {won} stages and at level "
                + $"{MonthTests.Strength}");
        return false;
    }

    /// <summary>
    /// Joins the map walk to the player, so that its requests are counted and its battles take time
    /// from the visit.
    /// </summary>
    private sealed class MapOfMonth : MapWalk
    {
        private readonly MonthTests player;

        public MapOfMonth(MonthTests player, CampaignStageInfo stage)
        {
            this.player = player;
            Stage = stage;
        }

        /// <summary>
        /// Requests go out under the type RequestPacket, so calls in a row count as one screen and
        /// cost its seconds once. A refusal throws, with its reason.
        /// </summary>
        protected override T Ask<T>(RequestPacket request) => player.Ask<RequestPacket, T>(request)
            ?? throw new InvalidOperationException($"{request.GetType().Name} in {Stage.GetStageNumber()}: {player.LastRefusal}");

        protected override BattleSummary Meet(HexaUnit team, HexaUnit enemy) =>
            player.Fight(BattleSettingFactory.CreateAdventure(Stage, team, enemy));

        protected override void Keep(CampaignTacticResultResponse answer) =>
            Account.CharacterInventory.Sync(answer.LevelUpCharacterDBs, false);

        /// <summary>The result screen gives it to the account.</summary>
        protected override void Gain(StrategyClearRewardInfo reward)
        {
            // Without this history HasWon would stay false and Next would offer the same stage
            // again.
            Account.CampaignInfo.SyncHistory(reward.CampaignStageHistoryDB, true);
            if (reward.ParcelResultDB != null)
                Account.SyncParcelResultDB(null, default, reward.ParcelResultDB, false, null, false);
        }
    }
}
