/*
 * Checks the geometry of transforms and the helpers for angles and damping, with values worked out
 * by hand or by a way there and back. Tests that need scene objects make a World and dispose it at
 * their end; those for angles and damping are plain arithmetic and need none. Near compares points
 * by distance, because rotations leave small rounding errors.
 */
using System.Numerics;
using Zorv.Engine.Testing;

namespace Zorv.Engine.Tests;

[Collection(World.Collection)]
public class TransformTests
{
    [Fact]
    public void Children_follow_their_parents()
    {
        using var world = new World();
        var top = new SceneObject("top").Transform;
        var arm = new SceneObject("arm", top).Transform;
        var hand = new SceneObject("hand", arm).Transform;
        arm.LocalPosition = new(1, 0, 0);
        hand.LocalPosition = new(0, 0, 2);
        Near(new(1, 0, 2), hand.Position);
        top.LocalEuler = new(0, 90, 0);
        top.LocalScale = new(2, 2, 2);
        // Scaling (1, 0, 2) by 2 gives (2, 0, 4), and a quarter turn about y takes that to (4, 0,
        // -2).
        Near(new(4, 0, -2), hand.Position);
        hand.Position = new(5, 6, 7);
        Near(new(5, 6, 7), hand.Position);
    }

    [Theory]
    [InlineData(true, 10, 0, 0)]
    [InlineData(false, 15, 0, 0)]
    public void A_new_parent_keeps_the_place_if_asked(bool keep, float x, float y, float z)
    {
        using var world = new World();
        var parent = new SceneObject("parent").Transform;
        parent.LocalPosition = new(5, 0, 0);
        var child = new SceneObject("child").Transform;
        child.LocalPosition = new(10, 0, 0);
        // Keeping the place leaves the child at 10; otherwise its local 10 is counted from the
        // parent's 5, which makes 15.
        child.SetParent(parent, keep);
        Near(new(x, y, z), child.Position);
        Assert.Throws<InvalidOperationException>(() => parent.SetParent(child));
    }

    [Theory]
    [InlineData(10, 20, 30)]
    [InlineData(300, 0, 45)]
    [InlineData(0, 180, 0)]
    [InlineData(90, 40, 0)]
    public void Angles_survive_the_way_through_a_rotation(float x, float y, float z)
    {
        var back = Angles.ToEuler(Angles.FromEuler(new(x, y, z)));
        // Compares rotations, not angles, since several triples describe the same one, above all
        // with x at 90. A quaternion and its negative are the same rotation too, hence the
        // absolute value.
        Assert.True(MathF.Abs(Quaternion.Dot(Angles.FromEuler(new(x, y, z)), Angles.FromEuler(back))) > 0.99999f, $"{back}");
    }

    [Theory]
    [InlineData(3, 0, 4)]
    [InlineData(-1, 2, -2)]
    [InlineData(0, -1, 0)]
    [InlineData(0, 0, -5)]
    [InlineData(1e-4f, 0, -1)]
    [InlineData(-7, -3, 1e-4f)]
    public void Looking_turns_z_to_the_target_and_keeps_upright(float x, float y, float z)
    {
        using var world = new World();
        var eye = new SceneObject("eye").Transform;
        eye.LookAt(new(x, y, z));
        Near(Vector3.Normalize(new(x, y, z)), eye.Forward);
        Assert.Equal(0, eye.Right.Y, 5);
        Assert.True(eye.Up.Y >= -1e-5f);
    }

    [Fact]
    public void A_point_goes_into_a_turned_and_stretched_frame_and_back()
    {
        using var world = new World();
        var above = new SceneObject("above").Transform;
        above.LocalPosition = new(5, -2, 1);
        above.LocalEuler = new(20, 130, 45);
        above.LocalScale = new(2, 0.5f, 3);
        var frame = new SceneObject("frame", above).Transform;
        frame.LocalPosition = new(1, 2, 3);
        frame.LocalEuler = new(0, 40, 0);
        var point = new Vector3(4, -7, 2);
        Near(point, frame.ToLocal(frame.ToWorld(point)));
        Near(point, Vector3.Transform(frame.ToWorld(point), frame.WorldToLocal));
        // A scale of 0 flattens the frame, so its matrix has no inverse; the answer is zero, not
        // NaN or an exception.
        above.LocalScale = new(1, 0, 1);
        Assert.Equal((Vector3.Zero, default), (frame.ToLocal(point), frame.WorldToLocal));
    }

    [Theory]
    [InlineData(1 / 60f)]
    [InlineData(0.3f)]
    public void Damping_arrives_and_never_passes(float seconds)
    {
        var (at, velocity) = (0f, 0f);
        for (var time = 0f; time < 3; time += seconds)
        {
            var next = Damping.Step(at, 10, ref velocity, 0.3f, seconds);
            // The lower bound is the last value, so a step back fails as well as one past 10. The
            // velocity has to be carried from step to step.
            Assert.InRange(next, at, 10);
            at = next;
        }
        Assert.Equal(10, at, 0.01f);
    }

    private static void Near(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 1e-4f, $"expected {expected}, got {actual}");
}
