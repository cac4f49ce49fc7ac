/*
 * Compares a furnished cafe at rest with the same cafe while its own code is switched off, then
 * looks whether repeated visits leave memory behind. Run fills the account's cafe before the
 * screen is opened, so that the first visit is timed with guests and furniture in place. The
 * resting frames are measured twice within that one visit. After it, Visit goes in and out through
 * Enter and GoHome, and the memory is compared before and after.
 */
using System.Diagnostics;
using Zorv.Accounts;
using Zorv.Core;
using Zorv.Data;
using Zorv.Engine;
using Zorv.Presentation;
using Zorv.Rules;
using Zorv.Screens;
using Zorv.Tables;
using Zorv.Ui;
using static Zorv.Bench.SampleGame;

namespace Zorv.Bench;

/// <summary>A full cafe: eight students among sixty pieces of furniture, looked at for a while and visited often.</summary>
internal static class Cafe
{
    private const int Guests = 8, Pieces = 60, Frames = 600, Visits = 20;
    private const long Cushion = 24;

    public static IEnumerable<string> Run()
    {
        SampleGame.Begin();
        SampleAccount.Fill();
        EnterLobby();
        UIManager.Instance.GetAsync<UICafe>(static screen => screen!.SampleLoading());
        // Fill changes the cached cafe, so it has to wait until the loading started above has put
        // one there.
        Until(static () => ZorvAccount.Instance.CafeInfo.myCafeCache != null);
        Fill(ZorvAccount.Instance.CafeInfo.myCafeCache!);

        var watch = Stopwatch.StartNew();
        Enter();
        yield return $"the first visit: {watch.Elapsed.TotalMilliseconds:0} ms (wanted: under 2000)";
        Pass(900);
        var root = UIManager.Instance.Get<UICafe>()!.GetComponent<ScreenStage>()!.Root;
        Pass(60);
        var (silent, whole) = Rest(Frames);
        // What counts as the cafe's code: behaviours from the namespace of UICafe, and the agents
        // and obstacles of the navigation. With them disabled, the second rest shows what the
        // remaining scene costs, and the difference between the two is their share.
        var code = root.GetComponentsInChildren<Behaviour>()
            .Where(static part => part.GetType().Namespace == typeof(UICafe).Namespace || part is NavAgent or NavObstacle).ToArray();
        foreach (var part in code)
            part.Enabled = false;
        Pass(60);
        var (_, bare) = Rest(Frames);
        yield return $"{root.GetComponentsInChildren<CafeCharacter>().Count()} students among {root.GetComponentsInChildren<FurnitureVisual>().Count()} pieces: "
            + $"{whole:0.000} ms a frame, {bare:0.000} ms without the cafe's code (wanted: at least half); "
            + $"{silent} of {Frames} frames allocate nothing (wanted: all but those in which the clock goes on or somebody speaks)";

        GoHome();
        // Three visits come before the first look at the memory, so that what is loaded once and
        // then kept doesn't count as growth.
        Visit(3);
        var kept = Memory();
        var each = Visit(Visits);
        yield return $"{Visits} visits of {each:0} ms: {(Memory() - kept) / 1024:+0;-0;0} KB more than after the first ones (wanted: none), of {kept / 1024 / 1024} MB";
        GameLoop.Reset();
    }

    /// <summary>Cushions wherever there is room.</summary>
    private static void Fill(CafeDB cafe)
    {
        var id = 20_000L;
        // Furniture that already stands counts towards the sixty. A cell number stands for a place
        // in rows of twenty: cell 43 gives X 3.5 and Y 2.5. In steps of three up to 399 there are
        // 134 tries, so a crowded cafe may end with fewer pieces.
        for (var cell = 0; cafe.FurnitureDBs.Count(CafeService.IsDeployed) < Pieces && cell < 400; cell += 3)
        {
            var piece = new FurnitureDB
            {
                ServerId = id++,
                UniqueId = Cushion,
                StackCount = 1,
                Location = FurnitureLocation.Floor,
                PositionX = cell % 20 + 0.5f,
                PositionY = cell / 20 + 0.5f,
            };
            // A cushion that would meet a deployed piece is dropped, and the loop goes on with the
            // next cell; its server id stays used up.
            if (!cafe.FurnitureDBs.Exists(other => CafeService.IsDeployed(other) && FurniturePlaces.Meet(piece, other)))
                cafe.FurnitureDBs.Add(piece);
        }
        // Sorted, so that the choice of guests doesn't hang on the table's order. TryAdd leaves a
        // guest who is already there as he is, and the count is checked again for each one.
        foreach (var guest in DataManager.Need<CafeData>().InteractableCharacters.Order())
            if (cafe.CafeVisitCharacterDBs.Count < Guests)
                cafe.CafeVisitCharacterDBs.TryAdd(guest, new() { UniqueId = guest, LastInteractTime = ServerClock.Now });
        ZorvAccount.Instance.CafeInfo.SyncCafeInfo(cafe, true);
    }

    private static void Enter()
    {
        UIManager.Instance.OpenAsync<UICafe>();
        Until(static () => UIManager.Instance.GetOpened<UICafe>() is { IsAnimationEnd: true } && UIManager.CanInputLayer.CanInput);
    }

    /// <summary>What one visit takes, in milliseconds.</summary>
    private static double Visit(int times)
    {
        // The way home is part of the time, as GoHome runs before the clock is read.
        var watch = Stopwatch.StartNew();
        for (var i = 0; i < times; i++)
        {
            Enter();
            GoHome();
        }
        return watch.Elapsed.TotalMilliseconds / times;
    }
}
