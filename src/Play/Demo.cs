using System.Numerics;
using Zorv.App;
using Zorv.Engine;

namespace Zorv.Play;

/// A small moving scene, shown until the game has a first scene of its own: figures that walk about.
static class Demo
{
    static readonly string[] Cast = ["Ren", "Kaya", "Tomo", "Juno", "Mirae"];
    const string Ground = "Models/Stage_Park";
    static LoadGroup? loads;

    public static void Register()
    {
        Shots.Register("Demo", Open, static () => loads is { IsDone: true });
        if (!Scenes.IsKnown(Entry.FirstScene))
            Scenes.Register(Entry.FirstScene, Open);
    }

    static void Open()
    {
        var eye = new SceneObject("Camera") { Tag = "MainCamera" }.AddComponent<Camera>();
        (eye.FieldOfView, eye.Clear) = (24, CameraClear.Sky);
        eye.Transform.LocalPosition = new Vector3(0, 2.3f, 7);
        eye.Transform.LookAt(new Vector3(0, 0.6f, 0));
        loads = new LoadGroup([.. Cast.SelectMany(static name => (string[])[$"Models/Figure_{name}", $"Models/Figure_{name}_Texture"]).Concat((string[])["Animation/Figure_Long", Ground, "Models/Shadow", "Models/Places_Texture"]).Select(AssetLoader.Load)]);
        Place(Ground, null);
        for (var i = 0; i < Cast.Length; i++)
        {
            var (name, place) = (Cast[i], i - Cast.Length / 2);
            var figure = new SceneObject(name);
            figure.Transform.LocalPosition = new Vector3(place * 0.9f, 0, place % 2 * 0.5f);
            Place("Models/Shadow", figure.Transform);
            figure.AddComponent<Walker>().Wait(loads, name, i);
        }
    }

    static void Place(string address, Transform? parent)
    {
        var model = new SceneObject(address).AddComponent<MeshRenderer>();
        model.Transform.SetParent(parent, keepWorld: false);
        // Just above the path.
        if (parent != null)
        {
            model.Transform.LocalPosition = new Vector3(0, 0.012f, 0);
            (model.Overrides = new MaterialProperties()).Set("_Outline", 0f);
        }
        AssetLoader.Load(address).Completed += load => model.Mesh = load.As<Mesh>();
        AssetLoader.Load("Models/Places_Texture").Completed += load => model.Texture = load.As<Texture>();
    }
}

sealed class Walker : Behaviour
{
    bool isWalking;

    public void Wait(LoadGroup loads, string name, int number) => StartRoutine(Appear(loads, name, number));

    System.Collections.IEnumerator Appear(LoadGroup loads, string name, int number)
    {
        yield return loads;
        var mesh = AddComponent<MeshRenderer>();
        mesh.Mesh = AssetLoader.Load($"Models/Figure_{name}").As<Mesh>();
        mesh.Texture = AssetLoader.Load($"Models/Figure_{name}_Texture").As<Texture>();
        _ = mesh.Bones;
        var animator = AddComponent<Animator>();
        animator.Controller = AssetLoader.Load("Animation/Figure_Long").As<AnimatorController>();
        isWalking = number % 2 == 1;
        animator.Play(isWalking ? "MoveIng" : "Idle");
    }

    protected override void Update()
    {
        if (isWalking)
            Transform.LocalEuler = new Vector3(0, MathF.Sin(Time.Now / 2) * 60, 0);
    }
}
