/*
 * Checks how CharacterMovementComponent carries a scene node to the place and heading of a fighter
 * from a started battle. The node begins off target and facing the wrong way, and the test then
 * lets frames pass and measures the gap left in X, in Y and in heading, in that order.
 */
using System.Numerics;
using Zorv.ContentBuilder;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests.Presentation;

[Collection(World.Collection)]
public sealed class MovementTests : ScreenTest
{
    [Fact]
    public void A_figure_glides_to_where_the_battle_has_her_turns_and_climbs_out_of_the_ground()
    {
        SampleBattle.LoadTables();
        var run = new HeadlessBattle(SampleBattle.Create("Street_1", 1)!);
        run.Start();
        var fighter = run.Battle.PlayerGroup.AliveCharacters[0];
        Vector3 goal = fighter.PositionVisual, wanted = MathHelper.ConvertToVisual(fighter.Direction);
        var node = new SceneObject("figure").Transform;
        node.Position = goal - new Vector3(1, 0.5f, 0);
        node.Rotation = Angles.Look(-wanted);
        var movement = node.SceneObject.AddComponent<CharacterMovementComponent>();
        movement.Character = fighter;
        movement.BodyBoneTransform = node;

        // left carries the gap of the frame before, starting at 1, so a figure that overshoots or
        // slips back fails.
        for (var (i, left) = (0, 1f); i < 30; i++)
        {
            World.Frames(1);
            var now = goal.X - node.Position.X;
            Assert.InRange(now, 0, left);
            left = now;
        }
        Assert.Equal(goal.X, node.Position.X, 1e-2f);
        // Measured after the glide; 30 more frames leave 0.95^30, about 0.215, of it.
        var below = goal.Y - node.Position.Y;
        World.Frames(30);
        // The figure stands: a twentieth of the rest at each picture.
        Assert.Equal(below * MathF.Pow(0.95f, 30), goal.Y - node.Position.Y, 1e-2f);
        World.Frames(120);
        Assert.Equal(1, Vector3.Dot(node.Forward, Vector3.Normalize(wanted)), 1e-2f);
    }
}
