/*
 * Measures the lobby in one continuous game: allocations at rest and under a popup, memory after
 * fifty visits to another screen, the opening of an inventory with 20 and 2000 things, the badge
 * over 200 students and the filter of the student selection. The steps share one account and build
 * on each other, so their order matters: the items must be gone before the badge is timed, and the
 * 200 students must be there for the filter. Open and GoHome move between screens, and Time and
 * Middle turn repeated work into a median.
 */
using System.Diagnostics;
using Zorv.Accounts;
using Zorv.Data;
using Zorv.Engine;
using Zorv.Screens;
using Zorv.Ui;
using static Zorv.Bench.SampleGame;

namespace Zorv.Bench;

/// <summary>
/// The screen that a player sees most, at rest and on the fiftieth visit; its badges and its lists with far more in them than in a sample.
/// </summary>
internal static class Lobby
{
    private const int Frames = 300, Visits = 50, Students = 200, Rounds = 15;

    public static IEnumerable<string> Run()
    {
        SampleGame.Begin();
        SampleAccount.Fill();

        EnterLobby();
        yield return $"an idle lobby: {Allocations()}";
        // One visit goes by before memory is read, so that what loads once and stays isn't taken
        // for growth.
        Visit();
        var before = Memory();
        for (var i = 0; i < Visits; i++)
            Visit();
        // The format shows the sign of a change in either direction. Division cuts off the rest:
        // 1500 bytes more read as +1 KB.
        yield return $"{Visits} visits: {(Memory() - before) / 1024:+0;-0;0} KB more than after the first (wanted: none), of {before / 1024 / 1024} MB";

        Open<UIPopup_Option>();
        Pass(120);
        yield return $"an idle popup above it: {Allocations()}";
        UIManager.Instance.Close<UIPopup_Option>();

        var account = ZorvAccount.Instance;
        // Each size is measured twice in turn. If the first pair differs from the second, the
        // cause is warming up and not the number of things.
        foreach (var count in new[] { 20, 2000, 20, 2000 })
        {
            long[] ids = [.. DataManager.Need<ItemData>().Ids];
            // Item numbers go round the table's own ids, so that each thing has a row to be shown
            // from, while server numbers stay unique.
            account.ItemInventory.Sync(Enumerable.Range(0, count)
                .Select(i => new ItemDB { ServerId = 100000 + i, UniqueId = ids[i % ids.Length], StackCount = 3 }), true);
            var times = new double[Rounds];
            for (var i = 0; i < Rounds; i++)
            {
                // The time covers all frames until the screen is open and active. Going home
                // happens outside the clock and makes the next round start from the lobby again.
                times[i] = Time(Open<UINonEquipmentInventory>);
                GoHome();
            }
            yield return $"an inventory of {count} things opens in {Middle(times):0.0} ms (wanted: at most three times as long for 2000 as for 20)";
        }

        // Nothing to grow with, so that every one of them is looked at.
        account.ItemInventory.Sync(Array.Empty<ItemDB>(), true);
        account.EquipmentInventory.Sync(Array.Empty<EquipmentDB>(), true);
        long[] cast = [.. DataManager.Need<CharacterData>().GetCharacterIdsByStudentAndReleaseFilter()];
        // Students repeat once the cast is used up, but server numbers 1 to 200 tell them apart.
        account.CharacterInventory.Sync(Enumerable.Range(0, Students)
            .Select(i => new CharacterDB
            {
                ServerId = 1 + i,
                UniqueId = cast[i % cast.Length],
                Level = 20,
                StarGrade = 3,
                ExSkillLevel = 1,
                PublicSkillLevel = 1,
                PassiveSkillLevel = 1,
                ExtraPassiveSkillLevel = 1
            }), true);
        // The plain loop is the yardstick for the badge: it touches each student once and does
        // next to nothing. Its sum only gives it something to do and isn't reported.
        var (dots, loop, sum) = (new double[Rounds], new double[Rounds], 0L);
        for (var i = 0; i < Rounds; i++)
        {
            dots[i] = Time(static () => RedDotService.IsLobbyCharacterRedDotOn());
            loop[i] = Time(() =>
            {
                foreach (var student in account.CharacterInventory.All)
                    sum += student.Level;
            });
        }
        yield return $"the badge of {account.CharacterInventory.Count} students, {(RedDotService.IsLobbyCharacterRedDotOn() ? "on" : "off")}: "
            + $"{Middle(dots):0.00} ms (wanted: under 5); "
            + $"a plain loop over them: {Middle(loop):0.000} ms";

        Open<UILobbyCharacterSelectPopup>();
        var filter = UIManager.Instance.Get<UILobbyCharacterSelectPopup>()!.MemoryFilterToggle!;
        var filled = new double[Rounds * 2];
        // Each step flips the filter, so thirty steps time both directions fifteen times and leave
        // it as it was. Only the assignment is timed; no frame is run between the steps.
        for (var i = 0; i < filled.Length; i++)
            filled[i] = Time(() => filter.Value = !filter.Value);
        yield return $"the selection's filter over them: {Middle(filled):0.00} ms (wanted: under 10)";
        GameLoop.Reset();
    }

    private static void Open<T>() where T : UIBase
    {
        UIManager.Instance.OpenAsync<T>();
        // Being open isn't enough: the screen's object must be active as well before the wait
        // ends.
        Until(static () => UIManager.Instance.IsOpened<T>() && UIManager.Instance.Get<T>()!.SceneObject.ActiveSelf);
    }

    private static void Visit()
    {
        Open<UIMission>();
        GoHome();
    }

    private static double Time(Action work)
    {
        var start = Stopwatch.GetTimestamp();
        work();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }

    /// <summary>
    /// Fifteen times give index 7, the true middle. The filter's thirty give index 15, the upper of
    /// the two middle ones.
    /// </summary>
    private static double Middle(double[] times) => times.Order().ElementAt(times.Length / 2);

    /// <summary>The clock on the wall writes once a second.</summary>
    private static string Allocations()
    {
        // The array is created before the first reading, so it isn't counted itself. Keeping each
        // frame apart shows how many allocate at all, which an average would hide.
        var frames = new long[Frames];
        for (var i = 0; i < Frames; i++)
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            GameLoop.Frame(1 / 60f);
            frames[i] = GC.GetAllocatedBytesForCurrentThread() - before;
        }
        // The sum runs over all frames, but those at zero add nothing, so it is that of the
        // others.
        return $"{frames.Count(static bytes => bytes == 0)} of {Frames} frames allocate nothing (wanted: all but those in which the clock goes on), "
            + $"the others {frames.Sum()} bytes together";
    }
}
