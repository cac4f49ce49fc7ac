/*
 * Measures three costs of stories: reading their script, showing a line that waits for a touch,
 * and the memory left after many in a row. Reading needs only the tables; the other two play one
 * scenario through the game loop. Begin starts the scenario and hands back a way to look for its
 * screen, and Watch touches it through to its end. The story of the second measurement is removed
 * before the third begins, since Watch takes the scenario task's absence as the end.
 */
using System.Diagnostics;
using Zorv.App;
using Zorv.ContentBuilder;
using Zorv.Engine;
using Zorv.Presentation;
using Zorv.Screens;
using Zorv.Ui;

namespace Zorv.Bench;

/// <summary>
/// How fast a story is read, what a shown line costs while it isn't touched, and what many stories in a row leave behind.
/// </summary>
internal static class Stories
{
    private const int Steps = 1000, Rounds = 30, Frames = 600, InARow = 20;
    private const long First = 110101;
    /// <summary>
    /// Five lines, parted by real line breaks; the #n within the first is ordinary text that Cut
    /// leaves whole.
    /// </summary>
    private const string Script = "2;Ren;02;물이 무릎까지 왔다.#n우리는 기다렸다.\n#2;em;Sweat\n#4;jump\n#bgshake\n4;Tomo;03", Japanese = "水が膝まで来た。";

    public static IEnumerable<string> Run()
    {
        GameLoop.Reset();
        // Registration and the content source come before the tables are loaded.
        Entry.Register();
        AssetLoader.Source = new BuiltContent();
        SampleBattle.LoadTables();
        var (read, cut) = (Best(Read), Best(Cut));
        yield return $"read {Steps} steps: {read:F3} ms, {read / cut:F1} times what cutting their texts takes (wanted: at most 5)";

        var screen = Begin();
        // The screen is looked up anew each frame, as it may be null at first. The touch area
        // becomes active only when the line can be touched.
        while (!(screen() is { IsStanding: true } shown && shown.touchArea.SceneObject.ActiveInHierarchy))
            Pass(1);
        // The line is completed and 120 frames pass before counting, so that its appearing isn't
        // taken for the cost of waiting.
        screen()!.script.Complete();
        Pass(120);
        var bytes = GC.GetAllocatedBytesForCurrentThread();
        Pass(Frames);
        // Only this thread's allocations are counted, and the division is a whole one: fewer than
        // 600 bytes over the 600 frames show as 0.
        yield return $"a shown line that waits for a touch: {(GC.GetAllocatedBytesForCurrentThread() - bytes) / Frames} bytes a frame (wanted: 0)";
        TaskManager.Instance.RemoveTask<ScenarioTask>();

        var second = 0L;
        for (var i = 1; i <= InARow; i++)
        {
            Watch();
            // The first two stories may fill caches that stay, so the growth is taken over the 18
            // after them.
            if (i == 2)
                second = Memory();
        }
        yield return $"{InARow} stories in a row: {(Memory() - second) / 1024.0 / 1024:F2} MB more than after the second, of {second / 1024.0 / 1024:F0} (wanted: none)";
        GameLoop.Reset();
    }

    /// <summary>
    /// The least of 30 runs, because whatever else the machine does can only make a run longer.
    /// </summary>
    private static double Best(Action work)
    {
        var best = double.MaxValue;
        for (var i = 0; i < Rounds; i++)
        {
            var watch = Stopwatch.StartNew();
            work();
            best = Math.Min(best, watch.Elapsed.TotalMilliseconds);
        }
        return best;
    }

    private static void Read()
    {
        for (var i = 0; i < Steps; i++)
            ScenarioScriptInfo.FillScriptInfoScript(1, 0, 0, "", 0, 0, 0, "", i, Script, Japanese, "");
    }

    /// <summary>
    /// The yardstick for Read: the same texts split at the same signs, with the pieces thrown away.
    /// Their ratio depends less on the machine than milliseconds do.
    /// </summary>
    private static void Cut()
    {
        for (var i = 0; i < Steps; i++)
        {
            foreach (var line in Script.Split('\n'))
                line.Split(';');
            Japanese.Split('\n');
            Japanese.Split(';');
        }
    }

    private static Func<UIScenarioNew?> Begin()
    {
        TaskManager.Instance.GetOrAddTask<ScenarioTask>().StartScenarioGroupContinuous([First], null, 0, true);
        return static () => UIManager.Instance.Get<UIScenarioNew>();
    }

    /// <summary>Touched through as fast as it can be.</summary>
    private static void Watch()
    {
        var screen = Begin();
        while (TaskManager.Instance.HasTask<ScenarioTask>())
        {
            // One frame for each touch at most. While the screen isn't standing, frames just pass;
            // a shown selection is answered with its first element before the touch area is
            // considered.
            Pass(1);
            if (screen() is not { IsStanding: true } shown)
                continue;
            // There is no server that would hear of the answer.
            if (shown.selection.SceneObject.ActiveInHierarchy)
                shown.Leave(shown.Shown, shown.selection.GetComponentInChildren<UIScenarioSelectionElement>()!.SelectionGroup);
            else if (shown.touchArea.SceneObject.ActiveInHierarchy)
                shown.OnTouch();
        }
        Pass(5);
    }

    /// <summary>
    /// Assets are unloaded first and get five frames to go, so that the collection after them finds
    /// their memory free. The total is read after a forced collection.
    /// </summary>
    private static long Memory()
    {
        AssetLoader.UnloadUnused();
        Pass(5);
        Utility.CollectGarbage();
        return GC.GetTotalMemory(true);
    }

    private static void Pass(int frames)
    {
        for (var i = 0; i < frames; i++)
            GameLoop.Frame(1 / 30f);
    }
}
