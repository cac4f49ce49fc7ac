using System.Diagnostics;
using System.Numerics;
using Zorv.App;
using Zorv.Assets;
using Zorv.ContentBuilder;
using Zorv.Data;
using Zorv.Engine;
using Zorv.Presentation;
using Zorv.Ui;
using Playing = (string? State, string? Next);

namespace Zorv.Bench;

/// <summary>
/// A fight as it is shown, without a device: pictures between two steps of the battle, beside the same figures that play the same clips
/// by themselves, with their springs and looks.
/// </summary>
internal static class BattleScene
{
    private const int Rounds = 3, Pictures = 1200;
    private const float Picture = 1 / 60f;

    private static BattleSceneHandler? Scene => TaskManager.IsAlive ? TaskManager.Instance.GetTask<ZorvBattleTask>()?.Handler : null;

    /// <summary>
    /// A fighter's model, and what it played in each picture: nothing while it wasn't there, two states while it went from one to the
    /// other.
    /// </summary>
    private sealed record Part(CharacterVisual Actor, string Model, List<Playing> States);

    public static IEnumerable<string> Run()
    {
        Fight(isRehearsal: true);
        // In turn, several times: what slows the machine down for a moment must not fall on one side alone.
        var (cast, shown, quiet, allocating, whole, figures) = (new List<Part>(), new List<double>(), 0, 0L, double.MaxValue,
            double.MaxValue);
        for (var i = 0; i < Rounds; i++)
        {
            (cast, shown, quiet, allocating) = Fight(isRehearsal: false);
            whole = Math.Min(whole, Low(shown));
            GameLoop.Reset();
            Entry.Register();
            AssetLoader.Source = new BuiltContent();
            figures = Math.Min(figures, Low(Plain(cast)));
        }
        yield return $"{cast.Count} fighters and all that is around them: {whole:0.0000} ms a picture (wanted: 0.011); "
            + $"the same figures, playing the same by themselves: {figures:0.0000} ms ({whole / figures:0.0} times); "
            + $"{quiet} of {shown.Count} pictures allocate nothing, all together {allocating / shown.Count} bytes each";
        GameLoop.Reset();
    }

    /// <summary>The middle of a busy machine says little; in a tenth of all pictures nothing disturbs.</summary>
    private static double Low(List<double> times) => times.Order().ElementAt(times.Count / 10);

    private static (List<Part> Cast, List<double> Shown, int Quiet, long Allocating) Fight(bool isRehearsal)
    {
        GameLoop.Reset();
        Entry.Register();
        Folders.BuiltIn = WorldBuilder.Build().BuiltIn;
        AssetLoader.Source = new BuiltContent();
        SampleBattle.LoadTables();
        var setting = SampleBattle.Create("Street_1", 3, ["Oriel", "Ren", "Mirae", "Kaya"])!;
        Scenes.Load("Battle", () =>
        {
            ScreenShots.Begin();
            DeviceSaveDataRepository.Instance.Initialize();
            ClientSaveDataRepository.Instance.Initialize();
            TaskManager.Instance.Initialize();
            ClientSaveDataRepository.Instance.Get<AutoSkillUse>().SetAutoUseSkill(setting.BattleType, false);
            TaskManager.Instance.GetTask<ZorvBattleTask>()!.StartGame(setting);
        }, SceneMode.Single);
        while (Scene is not { BattleState: BattleSceneState.InBattle, LogicFrame: > 200 })
        {
            GameLoop.Frame(Picture);
            Thread.Yield();
        }

        List<Part> cast = [];
        var (shown, quiet, allocating) = (new List<double>(), 0, 0L);
        for (var i = 0; i < Pictures && Scene is { BattleState: BattleSceneState.InBattle }; i++)
        {
            var (frame, before, start) = (Scene.LogicFrame, GC.GetAllocatedBytesForCurrentThread(), Stopwatch.GetTimestamp());
            GameLoop.Frame(Picture);
            if (isRehearsal && i % 60 == 0)
                Settle();
            var (took, bytes) = (Stopwatch.GetElapsedTime(start).TotalMilliseconds, GC.GetAllocatedBytesForCurrentThread() - before);
            if (Scene is not BattleSceneHandler scene || scene.LogicFrame != frame)
                continue;
            // Later enemies join; the fallen stay, unseen.
            foreach (var actor in scene.ActorComponent.Actors)
                if (!cast.Exists(part => ReferenceEquals(part.Actor, actor)))
                    cast.Add(new Part(actor, $"Character/{NameOf(actor)}", [.. Enumerable.Repeat<Playing>(default, shown.Count)]));
            shown.Add(took);
            foreach (var part in cast)
                part.States.Add(StatesOf(part.Actor));
            quiet += bytes == 0 ? 1 : 0;
            allocating += bytes;
        }
        return (cast, shown, quiet, allocating);
    }

    /// <summary>
    /// The runtime compiles what runs often once more, when it has a moment for it. After a minute's play a player has that code, so only
    /// it counts: it is five times as fast.
    /// </summary>
    private static void Settle()
    {
        for (var start = Stopwatch.GetTimestamp(); Stopwatch.GetElapsedTime(start).TotalSeconds < 0.3;)
            GameLoop.Frame(1e-6f);
    }

    private static Playing StatesOf(CharacterVisual? actor) =>
        actor != null && actor.SceneObject.ActiveInHierarchy && actor.GetComponent<Animator>() is Animator animator
        ? (animator.Current.State?.Name, animator.Next.State?.Name) : default;

    private static string NameOf(CharacterVisual actor) =>
        DataManager.Need<CharacterData>().GetCharacterData(actor.Character!.CharacterId).ModelPrefabName;

    private static List<double> Plain(List<Part> cast)
    {
        var figures = new List<(Animator Animator, List<Playing> States)>();
        foreach (var part in cast)
        {
            var figure = AssetLoader.LoadNow(part.Model).As<Template>()!.Create();
            figure.GetComponent<CharacterVisual>()!.Enabled = false;
            figure.Transform.Position = new Vector3(figures.Count, 0, 0);
            figures.Add((figure.GetComponent<Animator>()!, part.States));
        }
        Settle();
        var times = new List<double>();
        for (var i = 0; i < cast[0].States.Count; i++)
        {
            foreach (var (animator, states) in figures)
            {
                var (state, next) = states[i];
                animator.SceneObject.SetActive(state != null);
                if (state != null)
                    Play(animator, state, next);
            }
            var start = Stopwatch.GetTimestamp();
            GameLoop.Frame(Picture);
            times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }
        return times;
    }

    private static void Play(Animator animator, string state, string? next)
    {
        if (next == null)
            animator.Play(state, animator.Next.State?.Name == state ? animator.Next.NormalizedTime : null);
        else if (animator.Next.State?.Name != next)
        {
            animator.Play(state);
            animator.CrossFadeSeconds(next, seconds: 1, at: 0);
        }
    }
}
