using System.Collections;
using System.Diagnostics;
using Zorv.Engine;
using Zorv.Engine.Desktop;
using Zorv.Network;

namespace Zorv.Bench;

/// <summary>
/// What a player waits for after a touch that asks the server: from the call to the step behind it, in a window at its usual pace, beside a
/// bare HttpClient that posts the same bytes.
/// </summary>
internal static class ScreenCalls
{
    private const int Calls = 200;

    public static IEnumerable<string> Run()
    {
        using var window = new Window(new WindowOptions("Bench") { IsHidden = true });
        using var server = new CalledServer();
        var screen = new SceneObject("Screen").AddComponent<Asking>();
        for (var i = 0; i < 20; i++)
            screen.Ask(window);
        var waits = Enumerable.Range(0, Calls).Select(_ => screen.Ask(window)).ToArray();
        var frames = waits.Select(static wait => wait.Frames).Order().ElementAt(Calls / 2);
        var milliseconds = waits.Select(static wait => wait.Milliseconds).Order().ElementAt(Calls / 2);
        GameCalls.Bare(server.Root, isSealed: false);
        yield return $"the screen goes on {frames} frames (wanted: 1) and {milliseconds:0.0} ms after its call; "
            + $"a bare HttpClient has its answer after {1000 / GameCalls.Bare(server.Root, isSealed: false):0.0} ms";
    }

    private sealed class Asking : Behaviour
    {
        private int frames;
        private double milliseconds;

        public (int Frames, double Milliseconds) Ask(Window window)
        {
            var asking = StartRoutine(CoAsk())!;
            while (!asking.IsDone)
                window.Step();
            return (frames, milliseconds);
        }

        /// <summary>A touch comes within a frame.</summary>
        private IEnumerator CoAsk()
        {
            yield return null;
            var (frame, begun) = (Time.FrameCount, Stopwatch.GetTimestamp());
            yield return NetworkTaskManager.RequestCommon<SystemVersionRequest, SystemVersionResponse>(new(), null);
            frames = Time.FrameCount - frame;
            milliseconds = Stopwatch.GetElapsedTime(begun).TotalMilliseconds;
        }
    }
}
