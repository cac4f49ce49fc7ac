/*
 * Builds a park with five figures from loaded assets and keeps some of them turning. Register
 * offers it as a shot and, if needed, as the first scene; Open starts the loads and hands them to
 * Park, whose routine places the figures once they have arrived. The static loads and ground tell
 * the shot when everything is there.
 */
using System.Collections;
using System.Numerics;
using Zorv.App;
using Zorv.Engine;

namespace Zorv.Play;

/// <summary>A small moving scene, shown until the game has a first scene of its own: figures that stand and walk in a park.</summary>
internal static class Demo
{
    /// <summary>
    /// The order counts: the index of a name is also the index of its load and decides its place
    /// and its movement.
    /// </summary>
    private static readonly string[] Cast = ["Ren", "Kaya", "Tomo", "Juno", "Mirae"];
    private static LoadGroup? loads;
    private static SceneOperation? ground;

    public static void Register()
    {
        Shots.Register("Demo", Open, static () => loads is { IsDone: true } && ground is { IsDone: true });
        // Must run after the game has registered its own first scene, or the demo takes that name.
        if (!Scenes.IsKnown(Entry.FirstScene))
            Scenes.Register(Entry.FirstScene, Open);
    }

    private static void Open()
    {
        var eye = new SceneObject("Camera") { Tag = "MainCamera" }.AddComponent<Camera>();
        eye.FieldOfView = 24;
        eye.Clear = CameraClear.Sky;
        eye.Transform.LocalPosition = new Vector3(0, 2.3f, 7);
        eye.Transform.LookAt(new Vector3(0, 0.6f, 0));
        loads = new LoadGroup([.. Cast.Select(static name => $"Character/{name}_Original").Select(AssetLoader.Load)]);
        ground = AssetLoader.LoadScene("scenes/stage_park", SceneMode.Additive);
        new SceneObject("Park").AddComponent<Park>().Fill(loads);
    }

    private sealed class Park : Behaviour
    {
        private readonly List<Transform> walkers = [];

        public void Fill(LoadGroup loads) => StartRoutine(Appear(loads));

        private IEnumerator Appear(LoadGroup loads)
        {
            yield return loads;
            for (var i = 0; i < Cast.Length; i++)
            {
                // A figure that did not load leaves a gap; the others keep their places, which
                // depend on the index alone.
                if (loads.Operations[i].As<Template>()?.Create(Transform) is not SceneObject figure)
                    continue;
                // Counts from the middle: indices 0 to 4 give -2 to 2, so x runs from -1.8 to 1.8.
                // The remainder keeps its sign, which puts index 1 at z -0.5 and index 3 at 0.5,
                // the others at 0.
                var place = i - Cast.Length / 2;
                figure.Transform.LocalPosition = new Vector3(place * 0.9f, 0, place % 2 * 0.5f);
                var isWalking = i % 2 == 1;
                figure.GetComponent<Animator>()?.Play(isWalking ? "MoveIng" : "Idle");
                if (isWalking)
                    walkers.Add(figure.Transform);
            }
        }

        protected override void Update()
        {
            // Swings each walker between -60 and 60 degrees, once in about 12.6 seconds; the
            // position is left alone here.
            foreach (var walker in walkers)
                walker.LocalEuler = new Vector3(0, MathF.Sin(Time.Now / 2) * 60, 0);
        }
    }
}
