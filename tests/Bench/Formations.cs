/*
 * Yields two results: the bytes that an idle formation screen allocates, and the time that the
 * student editor takes to open with 20 and with 200 students. Run is an iterator, so nothing
 * happens before its caller asks for the first line, and the closing reset of the game loop needs
 * an enumeration to the end. For the editor, Own fills the account with students, Edit times one
 * opening, and Middle picks the median.
 */
using System.Diagnostics;
using Zorv.Accounts;
using Zorv.Engine;
using Zorv.Screens;
using Zorv.Ui;
using static Zorv.Bench.SampleGame;

namespace Zorv.Bench;

/// <summary>A team that only stands there, and its editor for a player with few and with many students.</summary>
internal static class Formations
{
    private const int Few = 20, Many = 200, Turns = 9, Frames = 300;

    public static IEnumerable<string> Run()
    {
        SampleGame.Begin();
        ZorvAccount.Instance.Initialize();
        Open<UIFormation>(static screen => screen.Sample());
        Until(HasFigures);
        Pass(Frames);
        var figures = UIManager.Instance.Get<UIFormation>()!.UIEchelonInfo.Positions.Count(static position => position.Character != null);
        var idle = long.MaxValue;
        // The smallest of nine turns counts, so an allocation that comes only now and then doesn't
        // spoil the result. The counter sees this thread alone.
        for (var i = 0; i < Turns; i++)
        {
            var bytes = GC.GetAllocatedBytesForCurrentThread();
            Pass(Frames);
            idle = Math.Min(idle, GC.GetAllocatedBytesForCurrentThread() - bytes);
        }
        yield return $"an idle formation of {figures} figures allocates {idle} bytes in {Frames} frames (goal: 0)";

        var (few, many, small) = (new List<double>(), new List<double>(), new List<double>());
        // Rounds -2 and -1 run but aren't recorded. Each list so ends with exactly nine times,
        // which Middle relies on.
        for (var i = -2; i < Turns; i++)
            foreach (var (count, times) in new[] { (Few, few), (Many, many), (Many, small) })
            {
                Own(count);
                // This compares references, not contents: the second and third entries both own
                // 200 students, and only the third opens with small cards.
                var milliseconds = Edit(times == small);
                if (i >= 0)
                    times.Add(milliseconds);
            }
        yield return $"the editor with {Many} students opens in {Middle(many):0.0} ms, with {Few} in {Middle(few):0.0} ms "
            + "(goal: at most twice the time); "
            + $"with small cards {Many} take {Middle(small):0.0} ms";
        GameLoop.Reset();
    }

    private static bool HasFigures() =>
        UIManager.Instance.Get<UIFormation>()!.UIEchelonInfo is { Init: true } team
        && Array.Exists(team.Positions, static position => position.Character != null);

    /// <summary>
    /// Numbers run on while the rest cycles: i = 23 passes 24, 10004, 3 and 4 as the first four
    /// arguments.
    /// </summary>
    private static void Own(int count) => ZorvAccount.Instance.CharacterInventory.Sync([.. Enumerable.Range(0, count).Select(static i =>
        CharacterDBFactory.Create(i + 1, 10001 + (i % 10), 3, 1 + (i % 20), 0, 1, 0, 1, 1, 1, 1, 1, false, false, false, [0, 0, 0]))],
        true);

    private static double Edit(bool isSmall)
    {
        // The clock includes the 90 frames that Open lets pass at the least, alike for each count.
        // Closing and the 60 frames after it stay outside.
        var start = Stopwatch.GetTimestamp();
        Open<UIPopup_Formation_CharEdit>(popup =>
        {
            popup.Initialize(Tables.EchelonType.Adventure, 1, 1, Tables.SquadType.Main);
            popup.changeScrollViewSizeToggle.Value = isSmall;
        });
        var milliseconds = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        UIManager.Instance.Close<UIPopup_Formation_CharEdit>();
        Pass(60);
        return milliseconds;
    }

    /// <summary>The same frames for everybody: until it stands and has moved in.</summary>
    private static void Open<T>(Action<T> fill) where T : UIBase
    {
        UIManager.Instance.OpenAsync(fill);
        Pass(90);
        Until(UIManager.Instance.IsOpened<T>);
    }

    /// <summary>
    /// Nine sorted values give index 4. A shorter list would shift the middle or throw.
    /// </summary>
    private static double Middle(List<double> values) => values.Order().ElementAt(Turns / 2);
}
