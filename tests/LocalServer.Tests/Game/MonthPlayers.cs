/*
 * Plays a month as three kinds of player and prints what they earn, spend and lack, as a help in
 * balancing the game's economy. Play sets the clock, logs in, and lets Visit and Meet do what such
 * a player would do, then writes a line for the day. Most requests go through Do, which books the
 * change in money under a label and turns a refusal into null, so the routines try things and read
 * null as "not now". The fields gather these books over the run. Nothing is asserted: a run fails
 * when an exception gets out.
 */
using System.Globalization;
using System.Text;
using Zorv.Accounts;
using Zorv.Rules;
namespace Zorv.LocalServer.Tests;

/// <summary>
/// xUnit makes a new instance for each row of data, so each kind of player begins with a guest and
/// books of its own.
/// </summary>
public sealed class MonthPlayers
{
    private readonly Guest guest = new();
    /// <summary>
    /// Net change by label and then by currency. The first runs over the whole month, the second is
    /// cleared each morning for the day's line.
    /// </summary>
    private readonly Dictionary<string, Dictionary<CurrencyTypes, long>> flows = [], today = [];
    private readonly Dictionary<long, long> firstSeen = [];
    /// <summary>
    /// Label and error code of refused requests. As a set it keeps one entry for a refusal that
    /// came a hundred times.
    /// </summary>
    private readonly HashSet<string> refused = [];
    /// <summary>
    /// Battles are counted by day. Routines that expect to be refused save the count of refusals
    /// first and put it back afterwards.
    /// </summary>
    private int battles, refusals;
    /// <summary>
    /// The currencies that Do books. Each must also be a key in Money, or the lookup in Do would
    /// throw.
    /// </summary>
    private static readonly CurrencyTypes[] Watched = [CurrencyTypes.Gold, CurrencyTypes.Gem, CurrencyTypes.ActionPoint,
        CurrencyTypes.MasterCoin];
    /// <summary>
    /// The purse as it stands at the guest's present time, not as last stored. Each key is filled,
    /// with 0 where the server has no value, so callers can index without asking. Paid and bonus
    /// gems are added together as Gem.
    /// </summary>
    private Dictionary<CurrencyTypes, long> Money()
    {
        var p = guest.Purse; var v = CurrencyService.GetCurrentCurrencyValues(p, guest.Now);
        return new()
        {
            [CurrencyTypes.Gold] = v.GetValueOrDefault(CurrencyTypes.Gold),
            [CurrencyTypes.Gem] = v.GetValueOrDefault(CurrencyTypes.GemPaid) + v.GetValueOrDefault(CurrencyTypes.GemBonus),
            [CurrencyTypes.ActionPoint] = v.GetValueOrDefault(CurrencyTypes.ActionPoint),
            [CurrencyTypes.MasterCoin] = v.GetValueOrDefault(CurrencyTypes.MasterCoin),
            [CurrencyTypes.ChaserTotalTicket] = v.GetValueOrDefault(CurrencyTypes.ChaserTotalTicket),
            [CurrencyTypes.SchoolDungeonTotalTicket] = v.GetValueOrDefault(CurrencyTypes.SchoolDungeonTotalTicket),
            [CurrencyTypes.AcademyTicket] = v.GetValueOrDefault(CurrencyTypes.AcademyTicket),
            [CurrencyTypes.WeekDungeonBloodTicket] = v.GetValueOrDefault(CurrencyTypes.WeekDungeonBloodTicket)
        };
    }
    /// <summary>
    /// Sends a request and books what it did to the purse. A GameError is noted and becomes null,
    /// other exceptions go through. Since it leaves before the second look at the purse, a refused
    /// request books nothing. Gold going from 500 to 420 is booked as -80 under the label;
    /// currencies that did not change make no entry.
    /// </summary>
    private T? Do<T>(string label, RequestPacket request) where T : ResponsePacket
    {
        var before = Money(); T? answer = null;
        try { answer = guest.Ask<T>(request); } catch (GameError e) { refusals++; refused.Add($"{label}:{e.Code}"); return null; }
        var after = Money();
        foreach (var c in Watched) if (after[c] - before[c] is var d and not 0) { Add(flows, label, c, d); Add(today, label, c, d); }
        return answer;
        // Creates the inner table the first time a label turns up, then adds to what is there, so
        // many requests under one label become one sum.
        static void Add(Dictionary<string, Dictionary<CurrencyTypes, long>> f, string l, CurrencyTypes c,
            long d)
        { if (!f.TryGetValue(l, out var m)) f[l] = m = []; m[c] = m.GetValueOrDefault(c) + d; }
    }
    /// <summary>
    /// The ledger can be reached inside a call, so the account is carried out through a local.
    /// </summary>
    private AccountDB Account { get { AccountDB a = null!; guest.Do(call => a = call.Ledger.Account); return a; } }
    private int Level => Account.Level;
    /// <summary>
    /// Adds up the stacks of an item, and gives 0 when there is none.
    /// </summary>
    private long Held(long item) => guest.Items.Where(i => i.UniqueId == item).Sum(i => i.StackCount);
    /// <summary>
    /// The middle number is the visits in a day, and 0 stands for a player who comes on some days
    /// of the week.
    /// </summary>
    [Theory]
    [InlineData("eager", 3, 31)]
    [InlineData("evening", 1, 31)]
    [InlineData("thrice a week", 0, 31)]
    public void Play(string name, int visits, int days)
    {
        // Held for the whole play, because the routines below read DataManager directly between
        // their requests.
        using var all = guest.Server.Tables.Use();
        var report = new StringBuilder(
            $"\n## {name}\n| day | level | team | stages | battles | gold | gems | gems in | draws | AP left | equip lv | short of |\n"
            + "|---|---|---|---|---|---|---|---|---|---|---|---|\n");
        long draws = 0;
        for (var day = 1; day <= days; day++)
        {
            today.Clear(); battles = 0; shortOf.Clear(); var drawsToday = 0;
            // The first day is a Monday and is played in any case, so that there is a start. After
            // it this player comes on Wednesday, Saturday and Sunday: days 3, 6, 7, 10 and so on.
            // A skipped day gets no line.
            if (visits == 0 && day > 1
                && new DateTime(2026, 3, 1).AddDays(day).DayOfWeek is not (DayOfWeek.Wednesday or DayOfWeek.Saturday or DayOfWeek.Sunday))
                continue;
            // A player with 0 visits still makes one on the days that are not skipped.
            for (var v = 0; v < Math.Max(1, visits); v++)
            {
                // Three visits fall at 9, 15 and 21 o'clock, a single one at 20. The clock is set
                // outright, so the minutes that battles added in the visit before do not pile up.
                guest.Now = new DateTime(2026, 3, 1).AddDays(day).AddHours(visits <= 1 ? 20 : 9 + v * 6);
                guest.LogIn();
                // What the modes to come are meant to bring in a day.
                if (v == 0 && day >= 4 && Environment.GetEnvironmentVariable("EXTRA")?.Split(',') is string[] extra)
                {
                    // EXTRA is a list of numbers split by commas. The player with three visits
                    // takes the first and third, the others the second and fourth. The first gift
                    // grows with the level: 1000 at level 10 gives 1000 * 10 / 20 = 500.
                    var k = visits == 3
                    ? 0 : 1; guest.Give(ParcelType.Currency, 1, long.Parse(extra[k]) * Level / 20); guest.Give(ParcelType.Currency, 3,
                        long.Parse(extra[2 + k]));
                }
                // The number limits the stages fought in one visit. Draws come after the visit,
                // when its gems are in the purse.
                Visit(visits <= 1 ? 8 : 40); drawsToday += Meet();
            }
            draws += drawsToday;
            var m = Money(); using var t = guest.Server.Tables.Use();
            var hist = guest.Ask<CampaignListResponse>(new CampaignListRequest()).StageHistoryDBs!;
            // Gems that came in, leaving out the paid draws. A label counts with its net sum for
            // the day, and one that lost gems counts as 0: mail +600 and a purchase of -100 give
            // 600, not 500.
            var gemsIn = today.Where(f => f.Key != "draw").Sum(f => Math.Max(0, f.Value.GetValueOrDefault(CurrencyTypes.Gem)));
            var team = Team();
            var worn = guest.Equipment.Where(e => e.BoundCharacterServerId != 0).ToList();
            // Equal pieces are put together, so three pieces of tier 2 and level 15 read as
            // 3×t2l15. The invariant culture keeps numbers alike on machines with other settings.
            report.AppendLine(CultureInfo.InvariantCulture,
                $"| {day} | {Level} | {string.Join(" ", team.Select(s => $"{s.Level}/{s.StarGrade}"))} | "
                + $"{hist.Count(h => h.IsClearedEver)} | {battles} | {m[CurrencyTypes.Gold]} | {m[CurrencyTypes.Gem]} | "
                + $"{gemsIn} | {drawsToday} | {m[CurrencyTypes.ActionPoint]} | "
                + $"{string.Join(" ", worn.Select(e => $"t{e.Tier}l{e.Level}").GroupBy(x => x).Select(g => $"{g.Count()}×{g.Key}"))} | "
                + $"{string.Join(", ", shortOf)} | {Arms()} |");
        }
        Console.WriteLine(report);
        Console.WriteLine("flows: " + string.Join("\n  ",
            flows.Select(f => $"{f.Key}: {string.Join(" ", f.Value.Select(x => $"{x.Key}={x.Value}"))}")));
        Console.WriteLine($"draws {draws}; students {guest.Students.Count}; items "
            + $"{string.Join(" ", guest.Items.OrderBy(i => i.UniqueId).Select(i => $"{i.UniqueId}:{i.StackCount}"))}");
        // Equipment with ids below 100 is the material for growth, not pieces to wear. The
        // refusals behind it tell which requests the server turned down, and why.
        Console.WriteLine("stones " + string.Join(" ", guest.Equipment.Where(e => e.UniqueId < 100)
            .Select(e => $"{e.UniqueId}:{e.StackCount}")) + " refused: " + string.Join(" ", refused));
    }
    /// <summary>
    /// What stopped the growth today. The routines add to it where they give up, and it ends up in
    /// the day's line.
    /// </summary>
    private readonly HashSet<string> shortOf = [];
    private string Arms()
    {
        var all = new List<string>(); guest.Do(call =>
        all.AddRange(call.Read(Books.Weapons).Select(w => $"w{w.Level}*{w.StarGrade}"))); return string.Join(" ", all);
    }
    /// <summary>
    /// The four strongest main students by level, then stars. The id settles ties, so the choice
    /// does not change between calls and the same four go on growing.
    /// </summary>
    private List<CharacterDB> Team()
    {
        return [.. guest.Students.Where(s => DataManager.Need<CharacterData>().GetCharacterData(s.UniqueId).SquadType == SquadType.Main)
            .OrderByDescending(s => s.Level).ThenByDescending(s => s.StarGrade).ThenBy(s => s.UniqueId).Take(4)];
    }
    /// <summary>
    /// Makes the draws of a visit and returns how many students were drawn, ten for each draw that
    /// was accepted. The free and first draws are simply tried, and the server decides whether they
    /// are still to be had.
    /// </summary>
    private int Meet()
    {
        var n = 0;
        for (var i = 0; i < 2; i++)
            if (Do<ShopBuyGacha3Response>("free draw",
                new ShopBuyGacha3Request { ShopUniqueId = 1, GoodsId = 10010, FreeRecruitId = 1 }) != null) n += 10;
        if (Do<ShopBuyGacha3Response>("first draw", new ShopBuyGacha3Request { ShopUniqueId = 901, GoodsId = 90101 }) != null) n += 10;
        // Draws while the gems last: 3000 are enough for two and leave 600. A refusal has to end
        // the loop too, since it takes no gems and the condition would stay true.
        while (Money()[CurrencyTypes.Gem] >= 1200
            && Do<ShopBuyGacha3Response>("draw",
                new ShopBuyGacha3Request
                {
                    ShopUniqueId = 1,
                    GoodsId = 10010,
                    Cost = new ParcelCost(new ParcelInfo(CurrencyTypes.Gem, 1200))
                }) != null) n += 10;
        return n;
    }
    /// <summary>
    /// One visit from start to end. Rewards are collected first, so that growth can use them, and
    /// again after the fighting, for the missions it completed. Growing after each battle raises
    /// the strength by which the next stage is chosen. Sweeping comes after the new stages, because
    /// it spends the action points that are left.
    /// </summary>
    private void Visit(int most)
    {
        Collect(); Live(); Grow();
        // Stops at the limit, below 10 action points, or when FightNext finds nothing it can win.
        for (var i = 0; i < most && Money()[CurrencyTypes.ActionPoint] >= 10; i++) { if (!FightNext()) break; Grow(); }
        Dungeons(); Sweep(); Collect(); Grow(); Chaser(); Spend(); Weapons();
    }
    private void Collect()
    {
        // The books come with the greeting of the last login, and there may be none.
        var books = guest.Greeting.AttendanceBookRewards ?? [];
        foreach (var b in books)
            for (var d = 1L; d <= 10; d++)
            {
                // The day that is due is not known here, so days 1 to 10 are tried until one is
                // accepted. If day 3 is due, 1 and 2 are refused first, and the count is put back
                // after each.
                var r =
                refusals; if (Do<AttendanceRewardResponse>("attendance",
                    new AttendanceRewardRequest { DayByBookUniqueId = new() { [b.UniqueId] = d } }) != null) break; refusals = r;
            }
        var mails = guest.Ask<MailListResponse>(new MailListRequest { IsDescending = true }).MailDBs!.Where(m => m.ReceiptDate == null)
            .ToList();
        // Without unread mail nothing is sent, as a request with an empty list would be pointless.
        if (mails.Count > 0) Do<MailReceiveResponse>("mail", new MailReceiveRequest { MailServerIds = mails.ConvertAll(m => m.ServerId) });
        guest.Ask<MissionListResponse>(new MissionListRequest());
        Do<MissionMultipleRewardResponse>("missions", new MissionMultipleRewardRequest { MissionCategory = MissionCategory.All });
        { var r = refusals; Do<MissionRewardResponse>("daily fixed", new MissionRewardRequest { MissionUniqueId = 1901 }); refusals = r; }
        // Both guide seasons: first the ordinary missions together, then the final one, which a
        // claim of the season leaves out.
        foreach (var s in new long[] { 1, 2 })
        {
            Do<MissionMultipleRewardResponse>("guide",
                new MissionMultipleRewardRequest { MissionCategory = MissionCategory.GuideMission, GuideMissionSeasonId = s });
            // Refused until the stamps are full. It is asked without Do, so neither the refusal
            // nor the reward enters the books.
            try
            {
                guest.Ask<MissionRewardResponse>(
                new MissionRewardRequest { MissionUniqueId = s == 1 ? 5100 : 5200 });
            }
            catch (GameError) { }
        }
        foreach (var c in new long[] { 101, 102, 103 }) foreach (var d in new[] { StageDifficulty.Normal, StageDifficulty.Hard })
        {
            // A chapter's reward is refused until it is due, and again once taken. Six such tries
            // in each collection would swamp the count, so it is put back.
            var r = refusals; Do<CampaignChapterClearRewardResponse>("chapter",
            new CampaignChapterClearRewardRequest { CampaignChapterUniqueId = c, StageDifficulty = d }); refusals = r;
        }
    }
    private void Live()
    {
        var level = Level;
        // stories
        List<long> modes; modes = [.. DataManager.GetTable<ScenarioModeExcelTable>().Rows().Where(r => r.Open && r.GroundId == 0)
            .Select(r => r.ModeId)];
        // Stories are sent on each visit, also those already cleared; the server decides what they
        // still bring.
        foreach (var m in modes) Do<ScenarioClearResponse>("stories", new ScenarioClearRequest { ScenarioId = m });
        if (level >= 6)
        {
            // A refused café gives null, which becomes an empty list of visitors, so the loop does
            // nothing. The keys are copied before the requests begin.
            var cafe = Do<CafeAckResponse>("cafe", new CafeAckRequest())?.CafeDB;
            foreach (var who in cafe?.CafeVisitCharacterDBs.Keys.ToList() ?? [])
                Do<CafeInteractWithCharacterResponse>("cafe", new CafeInteractWithCharacterRequest { CharacterId = who });
            Do<CafeReceiveCurrencyResponse>("cafe", new CafeReceiveCurrencyRequest());
            Do<CafeRankUpResponse>("cafe rank", new CafeRankUpRequest());
        }
        // Lessons begin once stage 1011105 is in the history. The zones are tried in this order,
        // so when the tickets do not reach for all seven, the first ones get them.
        if (guest.Ask<CampaignListResponse>(new CampaignListRequest()).StageHistoryDBs!.Exists(h => h.StageUniqueId == 1011105))
            foreach (var z in new long[] { 103, 202, 302, 102, 101, 201, 301 })
                Do<AcademyAttendScheduleResponse>("schedule", new AcademyAttendScheduleRequest { ZoneId = z });
    }
    /// <summary>
    /// Saves the four strongest as the first team of the given type and returns the team as the
    /// server answered it. Empty places are filled with 0 up to four, and the first student leads.
    /// </summary>
    private EchelonDB Team(EchelonType type)
    {
        var team = new EchelonDB { EchelonType = type, EchelonNumber = 1 }; team.MainSlotServerIds.AddRange(Team()
            .Select(s => s.ServerId)); while (team.MainSlotServerIds.Count < 4) team.MainSlotServerIds.Add(0);
        team.LeaderServerId = team.MainSlotServerIds[0];
        return guest.Ask<EchelonSaveResponse>(new EchelonSaveRequest { EchelonDB = team }).EchelonDB!;
    }
    /// <summary>
    /// Highest recommended level that the team dares to fight. Levels 10, 10, 9 and 8 give 9.25 + 1
    /// = 10.25, so a stage of level 10 is tried and one of 11 is not. It needs at least one main
    /// student, as the average of nothing throws.
    /// </summary>
    private double Strength => Team().Average(s => s.Level) + 1;
    /// <summary>
    /// Fights the easiest open stage that was not cleared yet. False means that none is within
    /// strength or that the server refused, and Visit then stops fighting.
    /// </summary>
    private bool FightNext()
    {
        // Takes the adventure team as it is saved, since the stage is entered with that team and
        // the summary must name the same students.
        CampaignStageInfo? next; EchelonDB team = guest.Ask<EchelonListResponse>(new EchelonListRequest()).EchelonDBs!.First(e =>
            e.EchelonType == EchelonType.Adventure);
        var hist = guest.Ask<CampaignListResponse>(new CampaignListRequest()).StageHistoryDBs!;
        var strength = Strength;
        {
            var c = DataManager.Need<CampaignData>();
            next = c.GetAllStage().Select(r => c.GetStageInfo(r.Id)).OfType<CampaignStageInfo>()
                .Where(s => s.ContentType is ContentType.CampaignExtraStage or ContentType.CampaignSubStage)
                .Where(s => !hist.Exists(h => h.StageUniqueId == s.UniqueId && h.IsClearedEver)
                    && CampaignService.IsOpenStage(s, hist, (IEnumerable<long>)[10, 11, 101, 102, 103, 104, 105]))
                    .OrderBy(s => s.RecommandLevel).FirstOrDefault(s => s.RecommandLevel <= strength);
        }
        if (next == null || Do<CampaignEnterSubStageResponse>("stage",
            new CampaignEnterSubStageRequest { StageUniqueId = next.UniqueId, LastEnterStageEchelonNumber = 1 }) == null) return false;
        // A minute passes between entry and result, so the battle does not end in the moment it
        // began.
        battles++; guest.Now += TimeSpan.FromSeconds(60);
        return Do<CampaignSubStageResultResponse>("stage",
            new CampaignSubStageResultRequest { Summary = StageTests.Fought(next.UniqueId, team) }) != null;
    }
    private void Dungeons()
    {
        var strength = Strength; var cleared = guest.Ask<CampaignListResponse>(new CampaignListRequest()).StageHistoryDBs!;
        // The dungeons wait until stage 1012103 is in the history.
        if (!cleared.Exists(h => h.StageUniqueId == 1012103)) return;
        List<(long Id, EchelonType Team, int Level, WeekDungeonType Type)> week; List<(long Id, EchelonType Team, int Level)> school;
        {
            // Takes the dungeon types that are open at the guest's present time, without FindGift,
            // and notes for each stage which kind of team may enter it.
            week = [.. DataManager.GetTable<WeekDungeonExcelTable>().Rows()
                .Where(r => r.WeekDungeonType != WeekDungeonType.FindGift
                    && DataManager.Need<WeekDungeonData>().IsOpen(guest.Now, r.WeekDungeonType))
                    .Select(r => (r.StageId, WeekDungeonData.GetEchelonTypeForWeekDungeonType(r.WeekDungeonType), (int)r.RecommandLevel,
                        r.WeekDungeonType))];
            school = [.. DataManager.GetTable<SchoolDungeonStageExcelTable>().Rows()
                .Select(r => (r.StageId, SchoolDungeonData.GetEchelonTypeForSchoolDungeonStage(r), (int)r.RecommandLevel))];
        }
        foreach (var kind in week.GroupBy(w => w.Type))
        {
            var done = guest.Ask<WeekDungeonListResponse>(new WeekDungeonListRequest()).WeekDungeonStageHistoryDBList!.Select(h =>
                h.StageUniqueId).ToHashSet();
            // New stages are fought from the easiest up to the team's strength. A refused entry
            // ends this type, for the harder ones would cost at least another try.
            foreach (var s in kind.OrderBy(s => s.Level).Where(s => !done.Contains(s.Id) && s.Level <= strength))
            {
                var team = Team(s.Team);
                if (Do<WeekDungeonEnterBattleResponse>("dungeon",
                    new WeekDungeonEnterBattleRequest { StageUniqueId = s.Id, EchelonIndex = 1 }) == null) break;
                battles++; Do<WeekDungeonBattleResultResponse>("dungeon",
                    new WeekDungeonBattleResultRequest { StageUniqueId = s.Id, Summary = StageTests.Fought(s.Id, team) }); done.Add(s.Id);
            }
            // The hardest stage done, whether earlier or just now. It is 0 when there is none, and
            // then nothing is swept.
            var best = kind.Where(s => done.Contains(s.Id)).OrderByDescending(s => s.Level).Select(s => s.Id).FirstOrDefault();
            // Sweeps one at a time until the server refuses. The refusal is the normal end of this
            // loop, so it is to be expected among the refused requests.
            while (best != 0 && Do<ContentSweepResponse>("dungeon",
                new ContentSweepRequest { Content = ContentType.WeekDungeon, StageId = best, Count = 1 }) != null) { }
        }
        // School dungeons join in from level 14 on.
        if (Level < 14) return;
        foreach (var kind in school.GroupBy(w => w.Team))
        {
            var done = guest.Ask<SchoolDungeonListResponse>(new SchoolDungeonListRequest()).SchoolDungeonStageHistoryDBList!.Select(h =>
                h.StageUniqueId).ToHashSet();
            foreach (var s in kind.OrderBy(s => s.Id).Where(s => !done.Contains(s.Id) && s.Level <= strength))
            {
                var team = Team(s.Team);
                if (Do<SchoolDungeonEnterBattleResponse>("school", new SchoolDungeonEnterBattleRequest { StageUniqueId = s.Id }) == null)
                    break;
                battles++; Do<SchoolDungeonBattleResultResponse>("school",
                    new SchoolDungeonBattleResultRequest { StageUniqueId = s.Id, Summary = StageTests.Fought(s.Id, team) }); done.Add(s.Id);
            }
            // Here the highest id counts as the hardest, matching the order in which the stages
            // were fought, and a visit sweeps it once.
            var best = kind.Where(s => done.Contains(s.Id)).OrderByDescending(s => s.Id).Select(s => s.Id).FirstOrDefault();
            if (best != 0) Do<ContentSweepResponse>("school",
                new ContentSweepRequest { Content = ContentType.SchoolDungeon, StageId = best, Count = 1 });
        }
    }
    /// <summary>
    /// Spends the action points that are left on stages with three stars. Hard stages come first,
    /// then the parts that are short, and the rest goes into the hardest normal stage.
    /// </summary>
    private void Sweep()
    {
        var hist = guest.Ask<CampaignListResponse>(new CampaignListRequest()).StageHistoryDBs!.Where(h => h.BestStarRecord == 3)
            .ToList(); List<CampaignStageInfo> known;
        known = [.. hist.Select(h => DataManager.Need<CampaignData>().GetStageInfo(h.StageUniqueId)).OfType<CampaignStageInfo>()
            .Where(s => s.ContentType == ContentType.CampaignExtraStage)];
        // Up to three hard stages, the hardest first, three sweeps each. The purse is looked at
        // before each, since the sweep before has changed it.
        foreach (var hard in known.Where(s => s.StageDifficulty == StageDifficulty.Hard).OrderByDescending(s => s.RecommandLevel).Take(3))
            if (Money()[CurrencyTypes.ActionPoint] >= 60)
                Do<ContentSweepResponse>("sweep hard",
                    new ContentSweepRequest { Content = hard.ContentType, StageId = hard.UniqueId, Count = 3 });
        // what is short decides where to go: parts, then the hardest
        var normal = known.Where(s => s.StageDifficulty == StageDifficulty.Normal).OrderByDescending(s => s.RecommandLevel)
            .FirstOrDefault(); var n = Money()[CurrencyTypes.ActionPoint] / 10;
        // Parts held in sufficient number are passed over, 60 of 100 and 103 or 40 of the others.
        // Fewer than four sweeps are not split up any more.
        foreach (var need in new long[] { 100, 101, 103, 104 })
        {
            var goal = need is 100 or 103 ? 60 : 40; if (Held(need) >= goal || n < 4) continue;
            var fit = known.Where(s => s.StageDifficulty == StageDifficulty.Normal && DataManager.Need<CampaignData>() != null
                && Drops(s.UniqueId) == need).OrderByDescending(s => s.RecommandLevel).FirstOrDefault();
            if (fit != null)
            {
                // Each part that is short gets a quarter of the sweeps still left, rounded down.
                // From 13 they take 3, 2, 2 and 1, and 5 remain for the hardest stage. A refused
                // sweep takes nothing off.
                var k = Math.Max(1,
                n / 4); if (Do<ContentSweepResponse>("sweep",
                    new ContentSweepRequest { Content = fit.ContentType, StageId = fit.UniqueId, Count = k }) != null) n -= k;
            }
        }
        if (normal != null && n > 0)
            Do<ContentSweepResponse>("sweep",
                new ContentSweepRequest { Content = normal.ContentType, StageId = normal.UniqueId, Count = n });
    }
    /// <summary>
    /// Looks at the first default item reward of a stage. A part that stands further down in the
    /// stage's rewards is not found.
    /// </summary>
    private static long Drops(long stage) =>
        DataManager.GetTable<CampaignStageRewardExcelTable>().Rows()
        .FirstOrDefault(r => r.GroupId == stage && r.RewardTag == RewardTag.Default
            && r.StageRewardParcelType == ParcelType.Item).StageRewardId;
    /// <summary>
    /// Tends the weapons of team members with five stars. Unlocking and raising are tried on each
    /// visit and are often refused, so the count of refusals is put back at the end.
    /// </summary>
    private void Weapons()
    {
        foreach (var s in Team().Where(s => s.StarGrade >= 5))
        {
            var r = refusals; Do<CharacterUnlockWeaponResponse>("weapon",
                new CharacterUnlockWeaponRequest { TargetCharacterServerId = s.ServerId });
            for (var i = 0; i < 40; i++)
            {
                // Weapon parts are the equipment ids 11 to 49, and the lowest go first. The list
                // is read again in each round, because the feeding before may have used up a
                // stack.
                var part = guest.Equipment.Where(e => e.UniqueId is > 10 and < 50).OrderBy(e => e.UniqueId)
                    .FirstOrDefault(); if (part == null) { shortOf.Add("weapon parts"); break; }
                // Weapons get gold while at least 60,000 is there, which leaves something for
                // levels and equipment. Up to five parts go in at once, or the whole stack if it
                // is smaller.
                if (Money()[CurrencyTypes.Gold] < 60_000
                    || Do<CharacterWeaponExpGrowthResponse>("weapon exp",
                        new CharacterWeaponExpGrowthRequest
                        {
                            TargetCharacterServerId = s.ServerId,
                            ConsumeUniqueIdAndCounts = new() { [part.UniqueId] = Math.Min(part.StackCount, 5) }
                        }) == null) break;
            }
            Do<CharacterWeaponTranscendenceResponse>("weapon star",
                new CharacterWeaponTranscendenceRequest { TargetCharacterServerId = s.ServerId }); refusals = r;
        }
    }
    private void Chaser()
    {
        // Buys one piece at a time, in this order of shops, up to ten of each. A refusal, be it
        // for want of tickets or a reached limit, passes on to the next shop.
        foreach (var (shop, goods) in new (long, long)[] { (604, 27004), (602, 27002), (603, 27003), (601, 27001) })
            for (var i = 0; i < 10 && Do<ShopBuyMerchandiseResponse>("chaser shop",
                new ShopBuyMerchandiseRequest { ShopUniqueId = shop, GoodsId = goods, PurchaseCount = 1 }) != null; i++) { }
        for (var i = 0; i < 5 && Held(3101) > 0; i++) { }
    }
    /// <summary>
    /// Raises the team to the account level, the weakest first. Want of gold or reports ends the
    /// whole routine and not just this student, since the others would lack the same.
    /// </summary>
    private void Grow()
    {
        var level = Level;
        foreach (var s in Team().OrderBy(s => s.Level))
            while (true)
            {
                // Read again in each round, because the last report changed the level.
                var now = guest.Students.Single(x => x.ServerId == s.ServerId); if (now.Level >= level) break;
                var fed = false;
                // Tries the kinds of report from 13 down to 10 and feeds one that fits, then
                // starts over from the top.
                foreach (var r in new long[] { 13, 12, 11, 10 })
                {
                    var stack = guest.Items.Find(i => i.UniqueId == r); if (stack == null) continue;
                    long exp, price; bool ok;
                    {
                        // A report fits when none of its experience would be left over at the
                        // account level. Close to the limit the larger ones drop out and a smaller
                        // one is used.
                        DataManager.Need<ItemData>()
                        .TryGetData(r, out var row); exp = row.StackableFunction; price =
                            CharacterDBService.LevelUpCurrencyRequired(exp); ok = CharacterDBService.TryGetLevelAndExpAfterFeed(now, exp,
                                level, out _, out _, out var over) && over == 0;
                    }
                    if (!ok) continue;
                    if (Money()[CurrencyTypes.Gold] < price) { shortOf.Add("gold"); return; }
                    fed = Do<CharacterExpGrowthResponse>("levels",
                        new CharacterExpGrowthRequest
                        {
                            TargetCharacterServerId = s.ServerId,
                            ConsumeRequestDB = new(new Dictionary<long, long> { [stack.ServerId] = 1 })
                        }) != null;
                    if (fed) break;
                }
                if (!fed)
                {
                    // No report was fed, so one is bought. The three shops are asked in turn and
                    // the first that sells ends the asking; the loop then tries to feed again. If
                    // all three refuse, reports are short.
                    if (Do<ShopBuyMerchandiseResponse>("reports bought",
                        new ShopBuyMerchandiseRequest { ShopUniqueId = 3, GoodsId = 20003, PurchaseCount = 1 }) == null
                        && Do<ShopBuyMerchandiseResponse>("reports bought",
                            new ShopBuyMerchandiseRequest { ShopUniqueId = 2, GoodsId = 20002, PurchaseCount = 1 }) == null
                            && Do<ShopBuyMerchandiseResponse>("reports bought",
                                new ShopBuyMerchandiseRequest { ShopUniqueId = 1, GoodsId = 20001, PurchaseCount = 1 })
                                == null) { shortOf.Add("reports"); return; }
                }
            }
    }
    /// <summary>
    /// Puts what the visit brought into stars, equipment and skills, one student after the other.
    /// The order matters when gold is low: the strongest student is served first.
    /// </summary>
    private void Spend()
    {
        var team = Team();
        foreach (var s in team)
        {
            // A refusal counts as a want of memories when the student has fewer than five stars
            // and under 80 of the item that bears the student's own id. Otherwise it has another
            // reason and is not noted.
            if (Do<CharacterTranscendenceResponse>("stars",
                new CharacterTranscendenceRequest { TargetCharacterServerId = s.ServerId }) == null && s.StarGrade < 5
                && Held(s.UniqueId) < 80) shortOf.Add("memories");
            EquipmentCategory[] slots; slots = DataManager.Need<CharacterData>().GetCharacterData(s.UniqueId).GetEquipmentSlotArray();
            for (var slot = 0; slot < 3; slot++)
            {
                var now = guest.Students.Single(x => x.ServerId == s.ServerId);
                if (now.EquipmentServerIds[slot] == 0)
                {
                    // The best piece by tier that nobody wears and that belongs to this slot's
                    // category.
                    EquipmentDB? piece; piece = guest.Equipment.Where(e => e.BoundCharacterServerId == 0
                        && DataManager.Need<EquipmentItemData>().TryGetEquipmentData(e.UniqueId, out var r)
                        && r.EquipmentCategory == slots[slot]).OrderByDescending(e => e.Tier).FirstOrDefault();
                    if (piece != null) Do<EquipmentItemEquipResponse>("equip",
                        new EquipmentItemEquipRequest
                        {
                            CharacterServerId = s.ServerId,
                            SlotIndex = slot,
                            EquipmentServerId = piece.ServerId
                        });
                    // Read again, so that a piece just put on is levelled in this same visit.
                    now = guest.Students.Single(x => x.ServerId == s.ServerId);
                }
                // Goes on to the next slot if this one is still empty; otherwise worn holds the id
                // of the piece.
                if (now.EquipmentServerIds[slot] is not (not 0 and var worn)) continue;
                for (var i = 0; i < 60; i++)
                {
                    // Growth stones first, the lowest id before the others. Without them spare
                    // pieces are fed, but only from stacks above 3, so at least three stay for
                    // raising tiers. The remainder by 1000 sorts them: 2001 counts as 1 and goes
                    // before 1002.
                    var stone = guest.Equipment.Where(e => e.UniqueId is 1 or 2 or 3 or 4).OrderBy(e => e.UniqueId).FirstOrDefault()
                        ?? guest.Equipment.Where(e => e.UniqueId >= 1000 && e.BoundCharacterServerId == 0 && e.StackCount > 3)
                        .OrderBy(e => e.UniqueId % 1000).ThenByDescending(e => e.StackCount).FirstOrDefault();
                    if (stone == null) { shortOf.Add("stones"); break; }
                    if (Do<EquipmentItemLevelUpResponse>("equipment",
                        new EquipmentItemLevelUpRequest
                        {
                            TargetServerId = worn,
                            ConsumeRequestDB = new(new Dictionary<long, long> { [stone.ServerId] = 1 })
                        }) == null) break;
                }
                // Read again after the stones, as the level decides whether the tier can rise:
                // tier 2 needs level 20. At tier 4 nothing more is tried. A refusal is noted with
                // the tier that was aimed at, such as tier 3 parts.
                var piece2 = guest.Equipment.Single(e => e.ServerId == worn);
                if (piece2.Level >= piece2.Tier * 10 && piece2.Tier < 4
                    && Do<EquipmentItemTierUpResponse>("tier", new EquipmentItemTierUpRequest { TargetEquipmentServerId = worn }) == null)
                    shortOf.Add($"tier {piece2.Tier + 1} parts");
            }
            for (var i = 0; i < 3; i++)
            {
                // Skills stop below 40,000 gold. The student is read anew because each request
                // must name the present level plus one. The three skills are tried in order and
                // the first success ends the round, so a round raises one at most. When all three
                // are refused, books are noted as short and the student is done.
                var now = guest.Students.Single(x =>
                x.ServerId == s.ServerId); if (Money()[CurrencyTypes.Gold] < 40_000)
                    break; if (Do<CharacterSkillLevelUpdateResponse>("skills",
                        new CharacterSkillLevelUpdateRequest
                        {
                            TargetCharacterDBId = s.ServerId,
                            SkillSlot = SkillSlot.ExSkill01,
                            Level = now.ExSkillLevel + 1
                        }) == null
                                && Do<CharacterSkillLevelUpdateResponse>("skills",
                                    new CharacterSkillLevelUpdateRequest
                                    {
                                        TargetCharacterDBId = s.ServerId,
                                        SkillSlot = SkillSlot.PublicSkill01,
                                        Level = now.PublicSkillLevel + 1
                                    }) == null
                                            && Do<CharacterSkillLevelUpdateResponse>("skills",
                                                new CharacterSkillLevelUpdateRequest
                                                {
                                                    TargetCharacterDBId = s.ServerId,
                                                    SkillSlot = SkillSlot.Passive01,
                                                    Level = now.PassiveSkillLevel + 1
                                                })
                                                        == null) { shortOf.Add("books"); break; }
            }
        }
    }
}
