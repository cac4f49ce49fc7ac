/*
 * Registers one picture for each listed stage and, when it is opened, runs a headless battle whose
 * fighters are shown as animated figures. Open starts loading the ground, starts the battle and
 * hands it to a Fight component. That component sets up camera and covers once, then advances the
 * battle in fixed steps and copies each active character's place, direction and state to its
 * figure. The simulation knows nothing of the figures: data flows only from it to them.
 */
using System.Numerics;
using Zorv.Battles;
using Zorv.ContentBuilder;
using Zorv.Core;
using Zorv.Data;
using Zorv.Engine;
using Zorv.Presentation;
using Zorv.Ui;
using static Zorv.Battles.GroundCommandLocateCamera;
using Character = Zorv.Battles.Character;

namespace Zorv.Play;

/// <summary>"Fight_Street_1" and so on: a simulated battle on its ground, seen through the battle's camera, without anything of the interface.</summary>
internal static class FightPreview
{
    private static readonly string[] Stages = ["Street_1", "Street_3", "Park_1", "Park_3", "Harbour_1", "Harbour_Boss"];

    /// <summary>
    /// The load begun by the latest Open, whichever stage it was for. The check given to Shots
    /// reads it, and counts null, before any opening, as not ready.
    /// </summary>
    private static SceneOperation? ground;

    public static void Register()
    {
        foreach (var stage in Stages)
            Shots.Register("Fight_" + stage, () => Open(stage), static () => ground is { IsDone: true });
    }

    private static void Open(string stage)
    {
        var setting = SampleBattle.Create(stage, 1)!;
        ground = AssetLoader.LoadScene(setting.GroundSceneName.ToLowerInvariant(), SceneMode.Additive);
        var run = new HeadlessBattle(setting);
        run.Start();
        run.Input.SetAutoUse(true);
        _ = UIManager.Instance;
        new SceneObject("Fight").AddComponent<Fight>().Run = run;
    }

    private sealed class Fight : Behaviour
    {
        /// <summary>
        /// One figure for each character, made when it is first shown. A character that leaves the
        /// active ones keeps its figure, which then stays as it was last set.
        /// </summary>
        private readonly Dictionary<Character, CharacterVisual> shown = [];
        /// <summary>
        /// Time that has passed but not yet been simulated; less than one logic frame once Update
        /// is through.
        /// </summary>
        private float time;

        /// <summary>
        /// Set by Open only after the component has been added, so it can't be used before OnStart.
        /// </summary>
        public HeadlessBattle Run { get; set; } = null!;

        private static GroundCamera Eye => UIManager.Instance.GameCamera.GetComponent<GroundCamera>()!;

        protected override void OnStart()
        {
            DataManager.Need<CameraData>().TryGetValue(Run.Battle.Ground.Stage.AllCommands().OfType<GroundCommandLocateCamera>().First().ID, out var row);
            // The row's two angles turn the Z axis into the direction of view, which all rail
            // points share.
            var forward = Vector3.Transform(Vector3.UnitZ, Angles.FromEuler(new Vector3(row.RotationX, row.RotationY, 0)));
            Eye.SetRailPoints([.. Run.Battle.Ground.Stage.Formations!.Select(formation => new RailPointInfo
            {
                Position = new Vec3(formation.Center.X, formation.Height, formation.Center.Y),
                MinCameraDistance = row.MinDistance,
                MaxCameraDistance = row.MaxDistance,
                CameraForward = new Vec3(forward.X, forward.Y, forward.Z),
            })], -1);
            Eye.Initialize(row.UniqueId, 3, 1, 1);
            // Covers are placed once and not followed afterwards, unlike the characters.
            foreach (var cover in Run.Battle.Ground.Stage.Sections.SelectMany(static section => section.Obstacles))
            {
                var model = new SceneObject("Cover").AddComponent<MeshRenderer>();
                (model.Mesh, model.Texture) = (AssetLoader.LoadNow("Models/" + cover.Name).As<Mesh>(), AssetLoader.LoadNow("Models/Places_Texture").As<Texture>());
                model.Transform.Position = cover.PositionVisual;
            }
        }

        protected override void Update()
        {
            // Fixed steps keep the fight's speed independent of the picture rate: after 2.5 logic
            // frames two steps run and half a frame is carried over. Once the battle is over the
            // time is still used up, but nothing steps.
            for (time += Time.Delta; time >= 1f / LogicGameTime.LogicFramePerSecond; time -= 1f / LogicGameTime.LogicFramePerSecond)
                if (!Run.IsOver)
                    Run.Step();
            foreach (var group in (CharacterGroup?[])[Run.Battle.PlayerGroup, Run.Battle.EnemyGroup])
                foreach (var character in group!.ActiveCharacters)
                    Show(character);
        }

        private void Show(Character character)
        {
            if (!shown.TryGetValue(character, out var visual))
            {
                // The new figure is put in its place at once, so that the distance measured below
                // is 0 and it doesn't begin by running.
                var figure = AssetLoader.LoadNow($"Character/{character.Name}_Original").As<Template>()!.Create();
                shown[character] = visual = figure.AddComponent<CharacterVisual>();
                visual.Character = character;
                visual.Transform.Position = character.PositionVisual;
                Eye.RegisterCharacter(visual);
            }
            var (place, turn) = (visual.Transform, character.Direction);
            // Has to be measured before the next line moves the figure, or the distance would be 0
            // each time.
            var isMoving = Vector3.Distance(place.Position, character.PositionVisual) > 0.005f;
            place.Position = character.PositionVisual;
            place.Rotation = Angles.Look(new Vector3(turn.X, 0, turn.Y));
            // The first that applies wins: death before movement, movement before attack. Somebody
            // who runs with a target in mind is shown running.
            var state = !character.Alive ? "VitalDeath" : isMoving ? "MoveIng" : character.HasMainTarget ? "AttackIng" : "Idle";
            if (visual.GetComponent<Animator>() is { } animator && visual.Name != state)
            {
                // The object's name remembers the state that is playing, so an animation is
                // started only when the state changes and not anew with each frame.
                visual.SceneObject.Name = state;
                animator.Play(state);
            }
        }
    }
}
