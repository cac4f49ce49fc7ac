using System.Numerics;

namespace Zorv.Presentation;

/// <summary>Figures as `./play --shot` shows them: running, seen from the side, so that one sees what swings.</summary>
internal static class FigureShots
{
    private const float Distance = 0.8f, Speed = 2.4f;
    private static readonly string[] Cast = ["Ren", "Tomo", "Juno", "Mirae", "Isolde", "Pell", "Saffi"];

    public static void Register()
    {
        Shots.Register("Runners", static () => Show("MoveIng", Speed));
        Shots.Register("Standing", static () => Show("Idle", 0));
    }

    private static void Show(string state, float speed)
    {
        var eye = new SceneObject("Camera") { Tag = "MainCamera" }.AddComponent<Camera>();
        (eye.FieldOfView, eye.Clear) = (22, CameraClear.Sky);
        eye.Transform.SetParent(new SceneObject("rail").Transform, keepWorld: false);
        eye.Transform.LocalPosition = new Vector3(-8.5f, 1.7f, Distance * (Cast.Length - 1) / 2);
        eye.Transform.LookAt(new Vector3(0, 0.72f, Distance * (Cast.Length - 1) / 2));
        eye.Transform.Parent!.SceneObject.AddComponent<Runner>().Speed = speed;
        for (var i = 0; i < Cast.Length; i++)
        {
            var figure = AssetLoader.LoadNow($"Character/{Cast[i]}_Original").As<Template>()!.Create();
            figure.Transform.Position = new Vector3(0, 0, i * Distance);
            figure.AddComponent<Runner>().Speed = speed;
            figure.GetComponent<Animator>()!.Play(state, i / 7f);
        }
    }

    private sealed class Runner : Behaviour
    {
        public float Speed { get; set; }

        protected override void Update() => Transform.Position += new Vector3(0, 0, Speed * Time.Delta);
    }
}
