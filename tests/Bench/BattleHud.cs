/*
 * Measures what the bars and numbers over a battle cost a frame by leaving parts out. Run sets up
 * the figures, opens the two screens, ties each bar to a figure and has Measure time frames with
 * everything, without animators and without screens. The cost of a part is the quickest frame of
 * the whole less the quickest without that part: 1.2 ms and 0.9 ms make 0.3 ms. Pass moves the
 * game on, while the screens open as well as while frames are timed.
 */
using System.Diagnostics;
using System.Numerics;
using Zorv.Engine;
using Zorv.Screens;
using Zorv.Ui;

namespace Zorv.Bench;

/// <summary>
/// What lies over a battle, 24 moving bars and 33 rising numbers, beside the animators of the figures below them. Without a window: what
/// the screen costs before it is drawn.
/// </summary>
internal static class BattleHud
{
    private const int Figures = 24, Frames = 60, Rounds = 25;

    private static readonly string[] cast = ["Ren", "Kaya", "Mirae", "Juno", "Tomo", "Visor", "Telly"];

    public static IEnumerable<string> Run()
    {
        SampleGame.Begin();
        var figures = Enumerable.Range(0, Figures).Select(static i =>
        {
            var figure = AssetLoader.LoadNow($"Character/{cast[i % cast.Length]}_Original").As<Template>()!.Create();
            // The integer division makes rows of 6: figure 13 stands in column 1 of row 2, at x =
            // -1.7 and z = 11.5.
            figure.Transform.Position = new Vector3(i % 6 * 1.3f - 3, 0, 7.5f + i / 6 * 2);
            figure.GetComponent<Animator>()!.Play("MoveIng", i / 24f);
            return figure;
        }).ToArray();
        UIManager.Instance.OpenAsync<UIHPBar>();
        UIManager.Instance.OpenAsync<UIDamageFloater>();
        // Frames must pass for the screens to open; the wait ends after 300 at the latest.
        for (var i = 0; i < 300 && !(UIManager.Instance.IsOpened<UIHPBar>() && UIManager.Instance.IsOpened<UIDamageFloater>()); i++)
            Pass(1);
        var (bars, numbers) = (UIManager.Instance.Get<UIHPBar>()!, UIManager.Instance.Get<UIDamageFloater>()!);
        for (var i = 0; i < Figures; i += 6)
            bars.Sample();
        for (var i = 0; i < 3; i++)
            numbers.Sample();
        var followers = bars.GetComponentsInChildren<FloatingUIPositionComponent>()
            .Where(static follower => follower.GetComponent<CharacterHPBar>() != null).ToArray();
        // The modulo starts over with the first figure if there are more bars than figures.
        for (var i = 0; i < followers.Length; i++)
            followers[i].Target = figures[i % Figures].Transform;
        var rising = numbers.GetComponentsInChildren<DamageFloater>();

        var (all, still, bare, bytes) = (new double[Rounds], new double[Rounds], new double[Rounds], long.MaxValue);
        // Rounds -2 and -1 are for warming up and aren't kept. The three cases alternate within a
        // round, so that a slow spell of the machine doesn't fall on one of them alone.
        for (var round = -2; round < Rounds; round++)
        {
            var whole = Measure(true, true, out var made);
            var withoutFigures = Measure(false, true, out _);
            var withoutScreens = Measure(true, false, out _);
            if (round >= 0)
                (all[round], still[round], bare[round], bytes) = (whole, withoutFigures, withoutScreens, Math.Min(bytes, made));
        }
        yield return $"{followers.Length} bars and {rising.Count} numbers: {all.Min() - bare.Min():0.000} ms a frame; the animators of {Figures} figures: "
            + $"{all.Min() - still.Min():0.000} ms; both together allocate {bytes} bytes a frame";
        GameLoop.Reset();

        double Measure(bool hasFigures, bool hasScreens, out long made)
        {
            foreach (var figure in figures)
                figure.GetComponent<Animator>()!.Enabled = hasFigures;
            bars.SceneObject.SetActive(hasScreens);
            numbers.SceneObject.SetActive(hasScreens);
            // Plays the numbers' animation from here in each measurement with screens, so the
            // cases compare like with like.
            if (hasScreens)
                foreach (var number in rising)
                    number.animator.Play("UIAni_Damage_Normal");
            // The frames right after parts are switched on or off stay out of the measurement.
            Pass(5);
            var (before, best) = (GC.GetAllocatedBytesForCurrentThread(), double.MaxValue);
            for (var i = 0; i < Frames; i++)
            {
                // The figures move even when their animators are off, so the bars have a new place
                // to follow in each frame.
                foreach (var figure in figures)
                    figure.Transform.Position += new Vector3(0.001f, 0, 0);
                var start = Stopwatch.GetTimestamp();
                Pass(1);
                // Whatever else the machine does only adds to it.
                best = Math.Min(best, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            }
            // An average in whole bytes: fewer than 60 over the 60 frames show as 0.
            made = (GC.GetAllocatedBytesForCurrentThread() - before) / Frames;
            return best;
        }
    }

    private static void Pass(int frames)
    {
        for (var i = 0; i < frames; i++)
            GameLoop.Frame(1 / 120f);
    }
}
