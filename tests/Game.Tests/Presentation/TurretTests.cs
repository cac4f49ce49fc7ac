/*
 * Checks how a controller aims a turret and the barrel below it at a target, with a limited
 * turning speed. A headless battle supplies the character that the visual needs, so the tables are
 * loaded before it is created.
 */
using System.Numerics;
using Zorv.ContentBuilder;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests.Presentation;

[Collection(World.Collection)]
public sealed class TurretTests : ScreenTest
{
    /// <summary>Its clips put the turret straight in every frame, as a figure's do.</summary>
    [Fact]
    public void A_turret_and_its_barrel_turn_to_their_target_no_faster_than_they_can_and_stay_there()
    {
        SampleBattle.LoadTables();
        var run = new HeadlessBattle(SampleBattle.Create("Street_1", 1)!);
        run.Start();
        var owner = new SceneObject("tank");
        var turret = new SceneObject("turret", owner.Transform).Transform;
        var barrel = new SceneObject("barrel", turret).Transform;
        var target = new SceneObject("target").Transform;
        target.Position = new Vector3(3, 1, -1);
        var visual = owner.AddComponent<CharacterVisual>();
        visual.Character = run.Battle.PlayerGroup.AliveCharacters[0];
        visual.LookTarget = target;
        var looking = owner.AddComponent<LookAtController>();
        looking.horizontalRotationBone = turret;
        looking.horizontalBoneRotationAxis = CharacterVisual.ForwardVector.Up;
        looking.verticalRotationBone = barrel;
        looking.verticalBoneRotationAxis = CharacterVisual.ForwardVector.Right;
        looking.Initialize(visual);

        Play(0.5f);
        // The target lies atan2(3, -1), about 108 degrees, to the side. Half a second brings 45
        // degrees, so two seconds suffice to arrive.
        Assert.Equal(45, Angles.ToEuler(turret.Rotation).Y, 2f);
        Play(1.5f);
        Assert.Equal(1, Vector3.Dot(barrel.Forward, Vector3.Normalize(target.Position)), 1e-3f);
        visual.LookTarget = null;
        Play(0.5f);
        Assert.Equal(1, Vector3.Dot(barrel.Forward, Vector3.Normalize(target.Position)), 1e-3f);

        // Straightens both bones before each frame, so the controller has to remember its angles
        // and can't read them back from the bones.
        void Play(float seconds)
        {
            for (var i = 0; i < seconds * 60; i++)
            {
                turret.LocalRotation = Quaternion.Identity;
                barrel.LocalRotation = Quaternion.Identity;
                World.Frames(1);
            }
        }
    }
}
