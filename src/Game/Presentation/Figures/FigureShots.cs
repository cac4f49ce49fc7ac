/*
 * Hands `Shots` a set of named scene builders; registering only stores delegates, and loading
 * starts when one of them runs. One kind of builder lines figures up by code and makes its own
 * camera. The other creates a stage and a timeline, seats figures on the timeline's actors and
 * starts its director; the cut-in instead uses the director and camera that its figure brings
 * along. `Cast` is shared by the running line, the timelines and the cut-in's default.
 */
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>
/// Figures as `./play --shot` shows them: running, seen from the side, so that one sees what swings; and the scripted scenes
/// around a fight, with a team to fill them, at a moment of `--after`.
/// </summary>
internal static class FigureShots
{
    private const float Distance = 0.8f, Speed = 2.4f;
    /// <summary>
    /// The order is part of the timelines: `Play` takes an actor's `EntityIndex` as the index here,
    /// so moving a name recasts the scenes, and an index of 7 or more throws. The first name is
    /// also the default for "CutIn".
    /// </summary>
    private static readonly string[] Cast = ["Ren", "Tomo", "Juno", "Mirae", "Isolde", "Pell", "Saffi"];

    public static void Register()
    {
        Shots.Register("Runners", static () => Show("MoveIng", Speed));
        Shots.Register("Standing", static () => Show("Idle", 0));
        Shots.Register("Crowns", ShowCrowns);
        foreach (var scene in (string[])["Engage", "EngageWithSupporters", "Victory"])
            Shots.Register(scene, () => Play("Timelines/" + scene));
        foreach (var place in (string[])["Harbour", "Park"])
            Shots.Register("Victory" + place, () => Play("Timelines/Victory", "Stage_" + place));
        foreach (var (who, place) in new[] { ("Bellwarden", "Stage_BellLoft"), ("Undertow", "Stage_Flood") })
            Shots.Register(who + "Comes", () => Play($"Timelines/{who}Comes", place));
        foreach (var (scene, place) in new[]
        {
            ("LanternkingEnters", "Stage_Market"), ("LanternkingStands", "Stage_Market"), ("Lanternking_StreetEnters", "Dark/Stage_Street"),
            ("Lanternking_ParkEnters", "Festival/Stage_Park"), ("Lanternking_HarbourEnters", "Night/Stage_Harbour"),
        })
            Shots.Register(scene, () => Play("Timelines/" + scene, place));
        // `Shots.Who` is read inside the delegate, so it may still be set after `Register` has
        // run.
        Shots.Register("Boss", static () => ShowBoss(Shots.Who ?? "Bellwarden_Boss"));
        Shots.Register("CutIn", static () => PlayCutIn(Shots.Who ?? Cast[0]));
    }

    private static void Show(string state, float speed)
    {
        var eye = new SceneObject("Camera") { Tag = "MainCamera" }.AddComponent<Camera>();
        eye.FieldOfView = 22;
        eye.NarrowestAspect = 16 / 9f;
        eye.Clear = CameraClear.Sky;
        // The camera hangs from a rail that runs at the figures' speed. They cross the world,
        // which makes hair and cloth swing, yet keep their place in the picture.
        eye.Transform.SetParent(new SceneObject("rail").Transform, keepWorld: false);
        // The middle of the row: seven figures 0.8 apart reach from z = 0 to 4.8, so the camera
        // stands at 2.4.
        eye.Transform.LocalPosition = new Vector3(-8.5f, 1.7f, Distance * (Cast.Length - 1) / 2);
        eye.Transform.LookAt(new Vector3(0, 0.72f, Distance * (Cast.Length - 1) / 2));
        eye.Transform.Parent!.SceneObject.AddComponent<Runner>().Speed = speed;
        for (var i = 0; i < Cast.Length; i++)
        {
            var figure = Figure(Cast[i]);
            figure.Transform.Position = new Vector3(0, 0, i * Distance);
            figure.AddComponent<Runner>().Speed = speed;
            // Start times from 0 to 6/7 keep the figures out of step with each other. The 7 is
            // written out and doesn't follow `Cast.Length`.
            figure.GetComponent<Animator>()!.Play(state, i / 7f);
        }
    }

    /// <summary>All students from above, in front their faces, behind them the backs of their heads.</summary>
    private static void ShowCrowns()
    {
        const float apart = 0.57f, row = 1.25f;
        var eye = new SceneObject("Camera") { Tag = "MainCamera" }.AddComponent<Camera>();
        eye.FieldOfView = 25;
        eye.NarrowestAspect = 16 / 9f;
        eye.Clear = CameraClear.Sky;
        eye.Transform.LocalPosition = new Vector3(0, 5.6f, 5.9f);
        eye.Transform.LookAt(new Vector3(0, 0.9f, -row * 0.45f));
        var characters = DataManager.Need<CharacterData>();
        var everybody = characters.GetCharacterIdsByStudentAndReleaseFilter().Order()
            .Select(id => characters.GetCharacterData(id).DevName).ToList();
        // As many as fit into the picture's breadth.
        var size = Math.Min(1, 12f / everybody.Count);
        // Two passes over the same list: the first fills the front row, the second the row behind.
        // Up to 12 students keep their full size; 24 would get `size` 0.5 and stand 0.285 apart
        // instead of 0.57, while the distance between the rows stays.
        for (var i = 0; i < everybody.Count * 2; i++)
        {
            var isBehind = i >= everybody.Count;
            var figure = Figure(everybody[i % everybody.Count]);
            figure.Transform.LocalScale *= size;
            // Centred on 0: twelve students get places from -5.5 to 5.5.
            var place = i % everybody.Count - (everybody.Count - 1) / 2f;
            figure.Transform.Position = new Vector3(place * apart * size, 0, isBehind ? -row : 0);
            figure.Transform.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, isBehind ? MathF.PI : 0);
            figure.GetComponent<Animator>()!.Play("Idle", 0);
        }
    }

    /// <summary>A boss at moments of his movements, as his fight shows him: "--who Bellwarden_Boss". Last come his announcements.</summary>
    private static void ShowBoss(string name)
    {
        const int columns = 5;
        const float apart = 4.6f, far = 66;
        var template = AssetLoader.LoadNow("Character/" + name).As<Template>()!;
        (string State, float Time)[] moments =
        [
            ("Idle", 0), ("MoveIng", 0.3f), ("AttackIng", 0.25f), ("Reload", 0.5f), ("Exs1", 0.4f),
            ("Exs1", 0.58f), ("VitalPanic", 0), ("VitalDeath", 0.5f), ("VitalDeath", 1), ("Idle", 0.5f),
        ];
        for (var i = 0; i < moments.Length; i++)
        {
            var figure = template.Create();
            // The division is between integers, so moments 0 to 4 stand at x = -7 and 5 to 9 at x
            // = 1. Within a row z runs from 0.8 to 19.2 around 10, the point the camera aims at.
            figure.Transform.Position = new Vector3(i / columns * 8 - 7, 0, (i % columns - (columns - 1) / 2f) * apart + 10);
            figure.Transform.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.PI);
            var animator = figure.GetComponent<Animator>()!;
            animator.Play(moments[i].State, moments[i].Time);
            // The poses stay frozen at their moments; only the last figure goes on moving, and
            // plays its `ClipPlayer` if it has one.
            if (i < moments.Length - 1)
                animator.Speed = 0;
            else if (figure.GetComponent<ClipPlayer>() is ClipPlayer announced)
                announced.Play();
        }
        var eye = new SceneObject("Camera") { Tag = "MainCamera" }.AddComponent<Camera>();
        eye.FieldOfView = 13;
        eye.NarrowestAspect = 16 / 9f;
        eye.Clear = CameraClear.Sky;
        // `far` stretches the way from the middle of both rows, x = -3 and z = 10, without
        // changing the direction of view much.
        eye.Transform.LocalPosition = new Vector3(far * 0.91f - 3, far * 0.41f, 10);
        eye.Transform.LookAt(new Vector3(-3, 1.2f, 10));
    }

    /// <summary>
    /// Adds the suffix itself, so callers pass the bare name; `ShowBoss` loads its template without
    /// it. A name that yields no template throws here.
    /// </summary>
    internal static SceneObject Figure(string name) => AssetLoader.LoadNow($"Character/{name}_Original").As<Template>()!.Create();

    private static void PlayCutIn(string name)
    {
        var figure = Figure(name);
        var (director, eye) = (figure.GetComponent<TimelineDirector>()!, figure.GetComponentInChildren<Camera>()!);
        eye.SceneObject.Tag = "MainCamera";
        eye.Enabled = true;
        director.Wrap = WrapMode.Hold;
        director.Play();
    }

    internal static void Play(string address, string place = "Stage_Street")
    {
        AssetLoader.LoadNow("Scenes/" + place).As<Template>()!.Create();
        var scene = AssetLoader.LoadNow(address).As<Template>()!.Create();
        var director = scene.GetComponent<TimelineDirector>()!;
        foreach (var actor in scene.GetComponentsInChildren<TimelineActor>())
        {
            var figure = Figure(Cast[(int)actor.EntityIndex]);
            // Without keeping its world place the figure takes over the actor's, and moves along
            // with it.
            figure.Transform.SetParent(actor.Transform, keepWorld: false);
            // The first animator track with the actor's index drives the figure; without such a
            // track it stays unbound. Binding comes before `Play`, so that the timeline starts
            // with its cast in place.
            if (director.Timeline!.AllTracks().OfType<TimelineAnimatorTrack>()
                .FirstOrDefault(track => track.EntityIndex == actor.EntityIndex) is TimelineAnimatorTrack track)
                director.Bind(track, figure.GetComponent<Animator>());
        }
        director.Wrap = WrapMode.Hold;
        director.Play();
    }

    /// <summary>
    /// Moves along the world's z axis by frame time. Figures and rail use the same step, so the
    /// distance between them doesn't drift.
    /// </summary>
    private sealed class Runner : Behaviour
    {
        public float Speed { get; set; }

        protected override void Update() => Transform.Position += new Vector3(0, 0, Speed * Time.Delta);
    }
}
