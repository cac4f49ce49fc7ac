/*
 * Times screens and popups on a filled sample account, then compares a long conversation with a
 * short one. Run enters the lobby first, and everything after it opens on top of that one running
 * game. Look and Time both measure through Stand, which opens through Open; Look also counts
 * frames without allocation. Each of them waits until its screen is closed and input is allowed
 * again before the next one begins. The messenger is opened once more at the end and stays open
 * while its message list is refilled.
 */
using System.Diagnostics;
using Zorv.Accounts;
using Zorv.Engine;
using Zorv.Screens;
using Zorv.Ui;
using static Zorv.Bench.SampleGame;

namespace Zorv.Bench;

/// <summary>The screens of an afternoon with the students: how soon they stand, what they cost at rest, and a very long conversation.</summary>
internal static class School
{
    /// <summary>
    /// Rounds is odd, so that Middle has one true middle value. Entries is fifty times FewEntries,
    /// and a list that builds only what is in sight should hardly show it.
    /// </summary>
    private const int Frames = 300, Rounds = 15, Entries = 1000, FewEntries = 20;

    public static IEnumerable<string> Run()
    {
        SampleGame.Begin();
        SampleAccount.Fill();
        EnterLobby();
        yield return Look<UIAcademyLobby>();
        yield return Look<UIAcademyLocation>();
        yield return Look<UICumulativeTime>();
        yield return Look<UIAcademyMessanger>();
        // The elements are evaluated in order, so each popup is opened, timed and closed before
        // the next.
        string[] popups =
        [
            Time<UIAcademyLocationSchedulesPopup>(), Time<UIAcademyLocationRankInfoPopup>(), Time<UIAcademyScheduleInfoPopup>(),
            Time<UICafeVisitorPopup>(), Time<UICafeInfoPopup>(), Time<UICafeCurrencyStackPopup>(), Time<UICafeGiveGiftPopup>(),
            Time<UICafeStudentInvitePopup>(), Time<UIFurnitureInventory>(), Time<UIFurnitureDetail>(), Time<UIPopup_CafePreset>(),
            Time<UIPopup_CafeTemplatePreview>(),
        ];
        yield return $"popups stand after ms: {string.Join(", ", popups)} (wanted: under 300)";

        Open<UIAcademyMessanger>();
        var messenger = UIManager.Instance.Get<UIAcademyMessanger>()!;
        messenger.SampleOpened();
        Pass(60);
        var student = ZorvAccount.Instance.CharacterInventory.All.First().ServerId;
        // The list itself is refilled below, so the conversation changes without a message being
        // sent. It needs one entry at least, as its first serves as the pattern.
        ZorvAccount.Instance.ChirrupInfo.TryGetHistories(student, out var said);
        var (line, times) = (said![0], new Dictionary<int, double>());
        line.IsRead = true;
        // Each length is measured twice and the second result replaces the first in the
        // dictionary, so the first pass only warms up the code.
        foreach (var count in new[] { FewEntries, Entries, FewEntries, Entries })
        {
            said.Clear();
            said.AddRange(Enumerable.Repeat(line, count));
            times[count] = Middle(() =>
            {
                // Hiding the list and the frame after it stay outside the clock. What is timed is
                // showing it together with the one frame that follows.
                messenger.messageList.SceneObject.SetActive(false);
                GameLoop.Frame(1 / 60f);
                var start = Stopwatch.GetTimestamp();
                messenger.messageList.SceneObject.SetActive(true);
                GameLoop.Frame(1 / 60f);
                return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            });
        }
        yield return $"a conversation of {Entries} entries opens in {times[Entries]:0.00} ms, one of {FewEntries} in {times[FewEntries]:0.00} ms "
            + "(wanted: at most one and a half times as long)";
        GameLoop.Reset();
    }

    /// <summary>How soon a popup of the cafe or the school stands when it is opened for the first time.</summary>
    internal static string Time<T>() where T : UIBase
    {
        var time = Stand<T>();
        UIManager.Instance.Close<T>();
        Until(static () => !UIManager.Instance.IsOpened<T>() && UIManager.CanInputLayer.CanInput);
        return $"{typeof(T).Name} {time:0}";
    }

    /// <summary>
    /// Sorting runs the measurement 15 times, once a round, and index 7 is the eighth of the sorted
    /// values, with seven on either side.
    /// </summary>
    private static double Middle(Func<double> measure) => Enumerable.Range(0, Rounds).Select(_ => measure()).Order().ElementAt(Rounds / 2);

    /// <summary>Opened for the first time, left alone, and closed.</summary>
    internal static string Look<T>() where T : UIBase
    {
        var time = Stand<T>();
        // Passes the opening by, so that Rest counts frames of a screen at rest and not those in
        // which it still builds itself.
        Pass(900);
        var (silent, _) = Rest(Frames);
        // Leaves by the screen's own way back, where Time closes through the manager.
        UIManager.Instance.Get<T>()!.OnBack();
        Until(static () => !UIManager.Instance.IsOpened<T>() && UIManager.CanInputLayer.CanInput);
        return $"{typeof(T).Name} stands after {time:0} ms (wanted: under 300, a map 2000); {silent} of {Frames} frames allocate nothing "
            + "(wanted: all but those in which the clock goes on or somebody speaks)";
    }

    /// <summary>In milliseconds. What earlier screens left behind isn't collected at the cost of this one.</summary>
    private static double Stand<T>() where T : UIBase
    {
        // Done before the clock starts, so the collection itself isn't counted.
        GC.Collect();
        var watch = Stopwatch.StartNew();
        Open<T>();
        return watch.Elapsed.TotalMilliseconds;
    }

    internal static void Open<T>() where T : UIBase
    {
        // The sample data is asked for through the callback before the opening is requested;
        // Stand's clock covers both.
        UIManager.Instance.GetAsync<T>(static screen =>
        {
            screen!.SampleLoading();
            screen.Sample();
        });
        UIManager.Instance.OpenAsync<T>();
        // A screen that isn't opened yet gives null and doesn't match, so waiting goes on until it
        // is there, its animation has ended and input is allowed.
        Until(static () => UIManager.Instance.GetOpened<T>() is { IsAnimationEnd: true } && UIManager.CanInputLayer.CanInput);
    }
}
