/*
 * Measures screens for growing students, recruiting and shopping in three parts: bytes per idle
 * frame, the time of one level-up estimate with 2000 stacks, and the opening times of the
 * collection and the shop for a small and a large account. Prepare rebuilds game and account
 * before each of the last two parts, since it starts with a full reset. Show and Await drive the
 * frames until a screen stands, and Idle, Open and Estimate measure on top of them. The results
 * come lazily, and the last step resets the game loop.
 */
using System.Diagnostics;
using Zorv.Accounts;
using Zorv.App;
using Zorv.Assets;
using Zorv.ContentBuilder;
using Zorv.Data;
using Zorv.Engine;
using Zorv.Screens;
using Zorv.Tables;
using Zorv.Ui;

namespace Zorv.Bench;

/// <summary>
/// Students, recruitment and shops: what their screens cost while they aren't touched, with many students, and with a full bag.
/// </summary>
internal static class Growing
{
    /// <summary>
    /// Few serves twice: as the number of students and as the number of stacks in the small
    /// account.
    /// </summary>
    private const int Few = 20, Many = 200, Stacks = 2000, Frames = 600, Openings = 15, Estimates = 300;

    public static IEnumerable<string> Run()
    {
        Begin();
        SampleBattle.LoadTables();
        foreach (var name in new[] { nameof(UICharacterDetail), nameof(UITSSDetail), nameof(UIGacha), nameof(UIShop), nameof(UIArena) })
            yield return $"{name}, open and idle: {Idle(name)} bytes a frame (goal: 0; its clock may write once a second)";

        Prepare(Few, Stacks);
        yield return Estimate();

        // In both arrays index 0 holds the collection's time and index 1 the shop's.
        var (few, many, products) = (new double[2], new double[2], 0);
        foreach (var (students, times) in new[] { (Few, few), (Many, many) })
        {
            // Students and stacks grow together: 20 with 20, then 200 with 2000. The ratios below
            // so compare a small account with a large one, not students alone.
            Prepare(students, students == Many ? Stacks : Few);
            times[0] = Open<UICharacterCollection>();
            // The tab of students' pieces, the longest list of all.
            times[1] = Open<UIShop>(shop =>
            {
                shop.shopTabController.SetTab(ShopCategoryType.SecretStone);
                // Overwritten at each opening, so the line below reports the number from the last
                // one, with 200 students.
                products = shop.shopContent.scrollViewController.Products.Count();
            });
        }
        yield return $"the collection of {Many} students opens in {many[0]:0.0} ms, {many[0] / few[0]:0.0} times that of {Few} (goal: at most 3)";
        yield return $"the shop of their {products} kinds of pieces, with {Stacks} stacks: {many[1]:0.0} ms, {many[1] / few[1]:0.0} times (goal: at most 3)";
        GameLoop.Reset();
    }

    private static void Begin()
    {
        GameLoop.Reset();
        Entry.Register();
        AssetLoader.Source = new BuiltContent();
    }

    private static void Prepare(int students, int stacks)
    {
        // This must come first: it resets the game loop and sets the asset source again, and what
        // follows builds on that.
        Begin();
        WideCast.Load(students);
        ScreenLooks.Prepare();
        ClientSaveDataRepository.Instance.Initialize();
        var account = SampleAccount.Fill();
        // Students that the sample account already owns are left out, so none is added twice. A
        // new one gets its server number from its row: 10006 becomes 110006.
        var known = account.CharacterInventory.All.Select(static student => student.UniqueId).ToHashSet();
        foreach (var row in DataManager.Need<CharacterData>().GetStudentsData().Where(row => !known.Contains(row.Id)))
        {
            var record = CharacterDBFactory.Create(row);
            record.ServerId = row.Id + 100_000;
            account.CharacterInventory.Add(record);
        }
        // Each stack has a server number of its own, but only four kinds of item occur: i = 6
        // gives number 500,006 and item 12.
        for (var i = 0; i < stacks; i++)
            account.ItemInventory.Add(new ItemDB { ServerId = 500_000 + i, UniqueId = 10 + i % 4, StackCount = 50 });
    }

    private static void Show(string name)
    {
        UIManager.Instance.OpenAsync(name, static screen => screen.Sample());
        Await(name);
    }

    /// <summary>Files are read beside the frames, in their own time.</summary>
    private static void Await(string name)
    {
        // The condition is checked before each frame, so a screen that already stands costs none.
        // The limit is 60 seconds of real time and not a count of frames, because loading doesn't
        // keep step with them.
        for (var patience = Stopwatch.StartNew(); !(UIManager.Instance.Get(name) is { IsAnimationEnd: true }
            && UIManager.Instance.IsOpened(name)); GameLoop.Frame(1 / 60f))
            if (patience.Elapsed.TotalSeconds > 60)
                throw new TimeoutException($"{name} did not open.");
    }

    private static long Idle(string name)
    {
        ScreenLooks.Prepare();
        Show(name);
        // Five seconds of game time pass unmeasured, so that the work of opening doesn't count as
        // idle.
        for (var i = 0; i < 300; i++)
            GameLoop.Frame(1 / 60f);
        var bytes = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < Frames; i++)
            GameLoop.Frame(1 / 60f);
        // Whole-number division: fewer than 600 bytes over the 600 frames show as 0.
        bytes = (GC.GetAllocatedBytesForCurrentThread() - bytes) / Frames;
        UIManager.Instance.CloseAll();
        return bytes;
    }

    /// <summary>From the order to the first picture; the template is loaded.</summary>
    private static double Open<T>(Action<T>? then = null) where T : UIBase
    {
        var best = double.MaxValue;
        for (var i = 0; i < Openings; i++)
        {
            var start = Stopwatch.GetTimestamp();
            Show(typeof(T).Name);
            then?.Invoke(UIManager.Instance.Get<T>()!);
            GameLoop.Frame(1 / 60f);
            // The first opening isn't counted, and of the other fourteen the fastest is kept. The
            // extra step in then runs inside the clock, so switching the shop's tab is part of its
            // time.
            if (i > 0)
                best = Math.Min(best, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            UIManager.Instance.CloseAll();
            GameLoop.Frame(1 / 60f);
        }
        return best;
    }

    /// <summary>A held finger asks for one a step.</summary>
    private static string Estimate()
    {
        UIManager.Instance.OpenAsync<UICharacterDetail>(static screen =>
            screen.Initialize(new CharacterDetailData([10006], 10006, [10006], false)));
        Await(nameof(UICharacterDetail));
        var page = UIManager.Instance.Get<UICharacterDetail>()!;
        page.hasCharacterTab.SetTab(UICharacterDetail.LEVEL_UP);
        page.LevelUInfo.ExpendablesSlotList[0].SetInputExpendables(3);
        var stocks = ZorvAccount.Instance.ItemInventory.All.ToList();
        // Building a dictionary of the same stacks is the yardstick: the quotient depends less on
        // the machine than microseconds do. ToDictionary throws on a repeated key, so server
        // numbers must stay unique.
        Action estimate = page.LevelUInfo.Refresh, index = () => stocks.ToDictionary(static stock => stock.ServerId);
        var (asked, indexed) = (Timing.Microseconds(estimate, Estimates), Timing.Microseconds(index, Estimates));
        return $"an estimate with {stocks.Count} stacks: {asked:0.0} us, {asked / indexed:0.00} times putting them into a dictionary (goal: at most 2)";
    }
}
