/*
 * Measures three costs of living figures: springs and aiming on twenty moving figures, five
 * portraits at rest, and the conversion of a spoken line into mouth shapes. The first two go
 * through Time, which runs frames unmeasured and then averages over measured ones. The cost of
 * springs and aiming is a difference: the same scene is timed with its FigureStep components
 * switched on and off. The figures are destroyed before the portraits are timed, so that neither
 * weighs on the other.
 */
using System.Diagnostics;
using System.Numerics;
using Zorv.App;
using Zorv.ContentBuilder;
using Zorv.Engine;
using Zorv.LipSync;
using Zorv.Presentation;

namespace Zorv.Bench;

/// <summary>What swings and aims on twenty figures beside their animators, portraits at rest, and a line's mouths.</summary>
internal static class Living
{
    private const int Figures = 20, Portraits = 5, Frames = 200, Rounds = 30;

    /// <summary>The first blinks make what all later ones use again.</summary>
    private const int FirstBlinks = 1800;

    public static IEnumerable<string> Run()
    {
        GameLoop.Reset();
        Entry.Register();
        AssetLoader.Source = new BuiltContent();
        SampleBattle.LoadTables();
        var target = new SceneObject("target").Transform;
        target.Position = new Vector3(0, 2, 40);
        var template = AssetLoader.LoadNow("Character/Ren_Original").As<Template>()!;
        var team = Enumerable.Range(0, Figures).Select(i =>
        {
            var figure = template.Create();
            figure.Transform.Position = new Vector3(i, 0, 0);
            figure.GetOrAddComponent<CharacterVisual>().LookTarget = target;
            figure.GetComponent<ZorvAimIK>()!.IKType = Tables.AimIKType.TwoHandRight;
            figure.GetComponent<Animator>()!.SetBool("ApplyIK", true);
            // ToArray below this matters: without it, each walk over team would create twenty new
            // figures.
            return figure;
        }).ToArray();
        GameLoop.Frame(1 / 60f);
        var bones = team.SelectMany(static figure => figure.GetComponentInChildren<MeshRenderer>()!.Bones).ToArray();
        var steps = team.SelectMany(figure => figure.GetComponentsInChildren<FigureStep>()).ToArray();
        // The smallest time of thirty rounds is kept for each side, since disturbances only make a
        // run slower.
        double all = double.MaxValue, animators = double.MaxValue;
        var bytes = 0L;
        for (var round = 0; round < Rounds; round++)
        {
            // On and off take turns within each round, so both meet the same state of the machine.
            // The bytes are taken only with the steps on, and those of the last round are
            // reported.
            Switch(true);
            (var time, bytes) = Time(Run);
            all = Math.Min(all, time);
            Switch(false);
            animators = Math.Min(animators, Time(Run).Milliseconds);
        }
        yield return $"{Figures} running figures: animators {animators:F3} ms, springs and IK {all - animators:F3} ms (wanted: no more) and {bytes} bytes a frame";
        foreach (var figure in team)
            EngineObject.DestroyNow(figure);

        var portrait = AssetLoader.LoadNow("UIs/03_Scenario/02_Character/CharacterSpine_Ren").As<Template>()!;
        // An empty frame is timed before any portrait is created. It is subtracted below, so that
        // only the portraits' share remains.
        var rest = Time(static () => { }).Milliseconds;
        for (var i = 0; i < Portraits; i++)
            portrait.Create().GetComponent<PortraitSpineCharacter>()!.PlayUIDefaultAnimation();
        // 1800 frames, 30 seconds of game time, pass before 1200 are measured.
        var idle = Time(static () => { }, FirstBlinks, 1200);
        yield return $"{Portraits} portraits at rest: {idle.Milliseconds - rest:F3} ms (wanted: 0.05) and {idle.Bytes} bytes a frame";

        // The longest line is the one with the most cues, not the one that lasts longest.
        var phones = Sounds.Phones().Select(static line => line.Cues).MaxBy(static cues => cues.Length)!;
        var watch = Stopwatch.StartNew();
        for (var i = 0; i < 100; i++)
            ConvertPhoneJsonToLipsyncJson.Convert(phones);
        yield return $"mouths of the longest line: {watch.Elapsed.TotalMilliseconds / 100:F3} ms (wanted: under 1)";
        GameLoop.Reset();

        void Switch(bool isOn)
        {
            foreach (var step in steps)
                step.Enabled = isOn;
        }

        // Inside the iterator this name hides the outer Run, so Time(Run) gets this step. Figures
        // and target move on by the same 0.04, so the aim stays the same however long the test
        // runs.
        void Run()
        {
            foreach (var figure in team)
                figure.Transform.Position += new Vector3(0, 0, 0.04f);
            target.Position += new Vector3(0, 0, 0.04f);
            // Drawing asks where each bone stands, whatever has moved it.
            foreach (var bone in bones)
                _ = bone.WorldNow;
        }
    }

    private static (double Milliseconds, long Bytes) Time(Action move, int before = 60, int frames = Frames)
    {
        Go(before);
        // The byte count is read before the stopwatch is created, so that small object is counted
        // too. It vanishes in the whole-number division: over 200 frames, up to 199 bytes show as
        // 0.
        var (bytes, watch) = (GC.GetAllocatedBytesForCurrentThread(), Stopwatch.StartNew());
        Go(frames);
        return (watch.Elapsed.TotalMilliseconds / frames, (GC.GetAllocatedBytesForCurrentThread() - bytes) / frames);

        void Go(int frames)
        {
            for (var i = 0; i < frames; i++)
            {
                // The move comes before the frame, so that the frame works with the new positions.
                move();
                GameLoop.Frame(1 / 60f);
            }
        }
    }
}
