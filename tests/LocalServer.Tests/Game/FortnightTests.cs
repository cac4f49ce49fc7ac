/*
 * Simulates two weeks of play for two invented accounts and prints one table row per day. Live
 * sets the clock for each visit, and Visit runs a fixed round: collect rewards, recruit, shop,
 * choose and equip a team, feed it, fight, then sweep with the points that remain. Each action is
 * a network task passed to Run, and the next step reads its outcome back from Account. Counters
 * and the stuck list gather during a day, and Row turns them into a line. Refused calls surface as
 * notices, which the test checks once, after both lives.
 */
using System.Globalization;
using System.Text;
using Zorv.Battles;
using Zorv.ContentBuilder;
using World = Zorv.Engine.Testing.World;

namespace Zorv.LocalServer.Tests;

/// <summary>
/// Plays the sample world for two weeks, by calls and real battles, once as a player that uses every action point and once as one that
/// comes for a quarter of an hour in the evening. What it prints is the table in content/NUMBERS.md.
/// </summary>
[Collection(World.Collection)]
public sealed class FortnightTests : PlayedByCalls
{
    private const int Days = 14, Team = 6;
    /// <summary>
    /// Item ids in the order in which Feed tries them; the first one that fits is used, so the
    /// order decides which reports go first.
    /// </summary>
    private static readonly long[] Reports = [13, 12, 11, 10];

    /// <summary>
    /// Reasons why the day's progress stopped. Duplicates may go in, because Row prints each reason
    /// once.
    /// </summary>
    private readonly List<string> stuck = [];
    private HashSet<OpenConditionContent> opened = [];
    /// <summary>
    /// The date of the last round of shopping. It isn't reset between the two lives: the first ends
    /// on 15 March and the second begins on 2 March, so the dates differ and the second player can
    /// still shop.
    /// </summary>
    private DateTime shopped;
    /// <summary>
    /// The last three count for one day and are cleared by Live; fighting is in seconds. The uid
    /// goes up before each life, so neither player uses Play.Uid itself.
    /// </summary>
    private int uid = Play.Uid, battles, wins, fighting;

    public FortnightTests()
    {
        // Skills and grounds; the server's own tables stay in use.
        using (SampleWorld.Tables.Use())
            SampleBattle.LoadTables();
        play.Server.Tables.Use();
    }

    [Fact]
    public void Two_weeks_go_by_without_a_refused_call()
    {
        Live("eager", 3, 40);
        Live("casual", 1, 8);
        // Notices of both lives are still in the list here, so one refused call in either fails
        // the test; repeated messages are shown once.
        Assert.True(play.Notices.Count == 0, string.Join("\n", play.Notices.Select(static notice => notice.Message).Distinct()));
    }

    private void Live(string player, int visits, int mostBattles)
    {
        uid++;
        opened = [];
        // The thirteen headings must stay in the order of the cells that Row writes.
        var report = new StringBuilder(
            $"\n| day ({player}) | level | gold | gems | points left | students | team's levels | stars | stages, stars | won | minutes | opens | stuck |\n"
            + "|---|---|---|---|---|---|---|---|---|---|---|---|---|\n");
        Now = new DateTime(2026, 3, 2, 9, 0, 0);
        for (var day = 1; day <= Days; day++)
        {
            battles = 0;
            wins = 0;
            fighting = 0;
            stuck.Clear();
            for (var visit = 0; visit < visits; visit++)
            {
                // Day 1 is 2 March. Three visits fall at 9, 15 and 21 o'clock, a single one at 20
                // o'clock.
                Now = new DateTime(2026, 3, 1, 0, 0, 0).AddDays(day).AddHours(visits == 1 ? 20 : 9 + visit * 6);
                Visit(mostBattles);
            }
            var now = Open();
            // Only what has opened since the evening before is listed. On the first day opened is
            // empty, so that row names all that is open.
            report.AppendLine(Row(day, now.Except(opened)));
            opened = now;
        }
        Console.WriteLine(report);
    }

    private static HashSet<OpenConditionContent> Open()
    {
        Account.OpenCondition.Initialize();
        return [.. Enum.GetValues<OpenConditionContent>()
            .Where(static content => Account.OpenCondition.Check(content) is { Condition: OpenCondition.Open })];
    }

    private string Row(int day, IEnumerable<OpenConditionContent> opens)
    {
        var team = Members();
        var stages = Account.CampaignInfo.StageHistoryDBs.Where(static history => history.IsClearedEver).ToList();
        return string.Create(CultureInfo.InvariantCulture,
            $"| {day} | {Account.AccountInfo.Level} | {Account.GetCurrentCurrency(CurrencyTypes.Gold)} | "
            + $"{Account.GetCurrentCurrency(CurrencyTypes.Gem)} | {Account.GetCurrentCurrency(CurrencyTypes.ActionPoint)} | "
            + $"{Account.CharacterInventory.All.Count()} | {string.Join(" ", team.Select(static one => one.Level))} | "
            + $"{string.Join(" ", team.Select(static one => one.StarGrade))} | {stages.Count}, {stages.Sum(static stage => stage.BestStarRecord)} | "
            + $"{wins}/{battles} | {fighting / 60} | {string.Join(", ", opens)} | {string.Join(", ", stuck.Distinct())} |");
    }

    /// <summary>
    /// OfType drops nulls, so a place whose id finds no student adds no member and the team may be
    /// shorter than the echelon.
    /// </summary>
    private static List<CharacterObject> Members() =>
        [.. Account.EchelonInfo.GetEchelon(EchelonType.Adventure,
            1)!.DB!.BattleCharacterServerIds.Select(static id => Account.CharacterInventory.Find(id)).OfType<CharacterObject>()];

    /// <summary>
    /// The order matters: rewards come in before they are spent, and the team stands before it is
    /// equipped and fed. Rewards are collected again after each won battle, so that they can raise
    /// the team for the next one.
    /// </summary>
    private void Visit(int mostBattles)
    {
        Enter(uid);
        Collect();
        Meet();
        Shop();
        ChooseTeam();
        Equip();
        Grow();
        // Ten points is also the unit by which Sweep divides. The loop ends early when Next finds
        // no uncleared open stage within two levels above the team's average, or at the first
        // defeat, so a lost stage isn't tried again in the same visit.
        for (var i = 0; i < mostBattles && Account.GetCurrentCurrency(CurrencyTypes.ActionPoint) >= 10; i++)
        {
            if (Next() is not CampaignStageInfo stage || !Fight(stage))
                break;
            Collect();
            Grow();
        }
        Sweep();
        Collect();
        Grow();
    }

    private void Collect()
    {
        // Asks for the day after those already attended in each book: three attended days give 4,
        // and a book without a history gives 1.
        if (Account.Attendance.ShouldAttendToday)
            Run<AttendanceRewardNetworkTask>(static task =>
                task.Req.DayByBookUniqueId = Account.Attendance.AttendanceBookRewards.ToDictionary(static book => book.UniqueId,
                    static book =>
                1L + (Account.Attendance.AttendanceHistoryDBs.Find(history =>
                    history.AttendanceBookUniqueId == book.UniqueId)?.AttendedDay.Count ?? 0)));
        if (Account.MailBox.UnreadMails is { Count: > 0 } mails)
            Run<MailReceivingNetworkTask>(task => task.Request.MailServerIds = mails.ConvertAll(static mail => mail.ServerId));
        Run<MissionMultipleRewardNetworkTask>(static task => task.MissionCategory = MissionCategory.All);
    }

    private void Meet()
    {
        // The offers are read anew on each pass, and the loop ends once no active one has ten free
        // recruits left. It counts on each granted call to lower that number.
        while (DataManager.Need<ShopData>().GetFreeRecruitDatas()
            .FirstOrDefault(free => free.IsActive(Now)
                && GachaService.CalcFreeRecruitRemainCount(free.Id, Now) >= 10) is ShopFreeRecruitExcelData free)
            Run<ShopBuyGacha3NetworkTask>(task => (task.ShopUniqueId, task.MerchandiseUniqueId, task.FreeRecruitId) = (1, 10010, free.Id));
        // With 2,500 gems this recruits twice and leaves 100.
        while (Account.GetCurrentCurrency(CurrencyTypes.Gem) >= 1200)
            Run<ShopBuyGacha3NetworkTask>(static task =>
                (task.ShopUniqueId, task.MerchandiseUniqueId, task.Cost) = (1, 10010,
                    new ParcelCost(new ParcelInfo(CurrencyTypes.Gem, 1200))));
    }

    /// <summary>Reports, while there is gold to spare.</summary>
    private void Shop()
    {
        // The whole limit is bought or nothing, and only if more than 30,000 gold would remain.
        // The first offer costs 3 × 12,000, so it needs more than 66,000. Gold is read again for
        // each offer, so an earlier purchase counts against the later ones.
        foreach (var (shop, goods, limit, price) in new[] { (3L, 20003L, 3, 12_000), (2, 20002, 5, 5_000), (1, 20001, 10, 2_000) })
            if (shopped != Now.Date && Account.GetCurrentCurrency(CurrencyTypes.Gold) > 30_000 + price * limit)
                Run<ShopBuyMerchandiseNetworkTask>(task =>
                    (task.ShopUniqueId, task.GoodsUniqueId, task.PurchaseCount) = (shop, goods, limit));
        // Set even when nothing was bought, so later visits on the same day don't shop, however
        // much gold has come in since.
        shopped = Now.Date;
    }

    /// <summary>Whatever lies in the bag and fits an empty place.</summary>
    private void Equip()
    {
        foreach (var member in Members())
            for (var slot = 0; slot < member.CharacterExcel.EquipmentSlotLength; slot++)
                if (!member.IsLockEquipSlot(slot) && member.DB.EquipmentServerIds[slot] == 0
                    && Account.EquipmentInventory.All.FirstOrDefault(other => other is { HasRow: true, IsBounded: false }
                        && other.EquipmentExcel.EquipmentCategory == member.CharacterExcel.EquipmentSlot(slot)) is EquipmentObject piece)
                    Run<EquipmentEquipNetworkTask>(task =>
                        (task.CharacterId, task.Slot, task.EquipServerId) = (member.ServerId, slot, piece.ServerId));
    }

    /// <summary>The best four fighters and two helpers.</summary>
    private void ChooseTeam()
    {
        var now = Account.EchelonInfo.GetEchelon(EchelonType.Adventure, 1)!.DB!;
        var best = Account.CharacterInventory.All.OrderByDescending(static one => one.Level).ThenByDescending(static one => one.StarGrade)
            .ThenBy(static one => one.UniqueId).ToList();
        var (main, support) = (best.Where(static one => one.CharacterExcel.SquadType == SquadType.Main).Take(4).ToList(),
            best.Where(static one => one.CharacterExcel.SquadType == SquadType.Support).Take(2).ToList());
        // A team is saved only when it would fill more places than are filled now. A better
        // student therefore doesn't replace a weaker one in a full team. Past this point main must
        // not be empty, since its first member leads.
        if (now.BattleCharacterServerIds.Count(static id => id != 0) >= main.Count + support.Count)
            return;
        Run<EchelonSaveNetworkTask>(task => task.Request = new()
        {
            EchelonDB = new(now)
            {
                LeaderServerId = main[0].ServerId,
                MainSlotServerIds = Fill(main, 4),
                SupportSlotServerIds = Fill(support, 2)
            },
        });

        // Empty places are written as 0: three fighters for four places give three ids and one 0.
        // Callers take at most as many members as places, which keeps the repeat count from going
        // negative.
        static List<long> Fill(List<CharacterObject> members, int places) =>
            [.. members.Select(static one => one.ServerId), .. Enumerable.Repeat(0L, places - members.Count)];
    }

    private void Grow()
    {
        foreach (var member in Members().OrderBy(static one => one.Level))
        {
            // Feed does the work inside the condition. The student is looked up again on each pass
            // because the level changes, and the loop ends at the account's level or when Feed
            // gives up.
            while (Account.CharacterInventory.Find(member.ServerId)!.Level < Account.AccountInfo.Level && Feed(member.ServerId))
            {
            }
        }
    }

    /// <summary>One report at a time, so that nothing is wasted.</summary>
    private bool Feed(long student)
    {
        var record = Account.CharacterInventory.Find(student)!.DB;
        foreach (var report in Reports)
        {
            if (Account.ItemInventory.FindItem(report) is not ItemObject stack
                || !DataManager.Need<ItemData>().TryGetData(report, out var row))
                continue;
            var price = CharacterDBService.LevelUpCurrencyRequired(row.StackableFunction);
            // A report that would leave experience over at the account's level is passed by, and
            // the next id in Reports is tried.
            if (!CharacterDBService.TryGetLevelAndExpAfterFeed(record, row.StackableFunction, Account.AccountInfo.Level, out _, out _,
                out var over) || over > 0)
                continue;
            // Missing gold ends the attempt at once; the remaining reports aren't tried.
            if (Account.GetCurrentCurrency(CurrencyTypes.Gold) < price)
            {
                stuck.Add("gold for levels");
                return false;
            }
            Run<CharacterExpNetworkTask>(task =>
                (task.TargetCharacterId, task.ConsumedItemDBIdAndCount) = (student, new() { [stack.ServerId] = 1 }));
            return true;
        }
        // Reached when no reports are held, but also when each one held would overshoot.
        stuck.Add("reports");
        return false;
    }

    /// <summary>The next that isn't won yet, in the order of the chapters; then three hard ones a day.</summary>
    private CampaignStageInfo? Next() =>
        DataManager.Need<CampaignData>().GetAllStage().Select(static row => DataManager.Need<CampaignData>().GetStageInfo(row.Id))
        .OfType<CampaignStageInfo>()
        .Where(static stage => stage.ContentType is ContentType.CampaignExtraStage or ContentType.CampaignSubStage)
        .Where(stage => Account.CampaignInfo.GetHistory(stage.UniqueId)?.IsClearedEver != true
            && CampaignService.IsOpenStage(stage, Account.CampaignInfo.StageHistoryDBs, Account.ScenarioHistory.ClearModeDBs))
        .OrderBy(static stage => stage.RecommandLevel)
        .FirstOrDefault(stage => stage.RecommandLevel <= Members().Average(static one => one.Level) + 2);

    private bool Fight(CampaignStageInfo stage)
    {
        // The stage is entered by a call before the battle is computed here, and the result call
        // below closes it.
        Run<CampaignEnterSubStageNetworkTask>(task => (task.StageInfo, task.EchelonNumber) = (stage, 1));
        var setting = BattleSettingFactory.CreateSubAdventure(stage, 1);
        // The seed follows from the simulated time and the day's battle count, so a rerun with the
        // same clock gives the same seeds.
        setting.RandomSeed = (int)(Now.Ticks / 7 % 100_000) + battles;
        var run = new HeadlessBattle(setting);
        run.Start();
        run.Battle.PlayerGroup.PlayerSkillCardManager.SetAutoUse(true);
        while (!run.IsOver)
            run.Step();
        var summary = run.Battle.BattleSummary;
        battles++;
        fighting += summary.EndFrame / LogicGameTime.LogicFramePerSecond;
        // The clock moves on by the battle and 20 seconds more, while fighting counts the battle
        // alone: 95 seconds of battle add 95 to the one and 115 to the other.
        Now += TimeSpan.FromSeconds(summary.EndFrame / LogicGameTime.LogicFramePerSecond + 20);
        Run<CampaignSubStageResultNetworkTask>(task => task.Summary = summary);
        if (summary.IsPlayerWin)
            wins++;
        else
            stuck.Add($"{stage.GetStageNumber()}");
        return summary.IsPlayerWin;
    }

    /// <summary>What is left of the points goes to the hardest stage that is known by heart.</summary>
    private void Sweep()
    {
        // Only normal stages of the one content type with a full three stars qualify; the pattern
        // also drops histories whose stage isn't found.
        var known = Account.CampaignInfo.StageHistoryDBs.Where(static history => history.BestStarRecord == 3)
            .Select(static history => DataManager.Need<CampaignData>().GetStageInfo(history.StageUniqueId))
            .Where(static stage => stage is { StageDifficulty: StageDifficulty.Normal, ContentType: ContentType.CampaignExtraStage })
            .OrderByDescending(static stage => stage!.RecommandLevel).FirstOrDefault();
        // Whole sweeps only: 47 points give 4 and leave 7. Below ten points nothing is sent and
        // nothing is noted.
        var count = Account.GetCurrentCurrency(CurrencyTypes.ActionPoint) / 10;
        if (known != null && count > 0)
            Run<ContentSweepNetworkTask>(task => (task.Content, task.StageId, task.Count) = (known.ContentType, known.UniqueId, count));
        else if (count > 0)
            stuck.Add("points without a use");
    }
}
