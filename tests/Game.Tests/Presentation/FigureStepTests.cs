/*
 * Moves swinging hair and aiming arms through simulated frames and measures the bones afterwards.
 * Each test builds a small skeleton from Node, keeps its root inactive until the components have
 * their fields, and then advances the world. Girl supplies the plait for the spring tests, while
 * the arm test builds two mirrored arms. Lengths are the common yardstick: however the figure
 * moves, neighbouring joints must keep their distance.
 */
using System.Numerics;
using Zorv.Engine.Testing;
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Presentation;

[Collection(World.Collection)]
public sealed class FigureStepTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance for each test, so no test sees the objects or log lines of
    /// another's world.
    /// </summary>
    private readonly World world = new();
    private readonly TablesInMemory tables = new TablesInMemory().WithConstants();

    public FigureStepTests() => tables.Load<ConstData>();

    public void Dispose()
    {
        world.Dispose();
        tables.Dispose();
    }

    private static Transform Node(string name, Transform? parent, float x, float y, float z)
    {
        var node = parent is null ? new SceneObject(name) : new SceneObject(name, parent);
        node.Transform.LocalPosition = new Vector3(x, y, z);
        return node.Transform;
    }

    /// <summary>A head with one plait of three bones that hangs down.</summary>
    private static (DynamicCharacter Springs, Transform[] Plait) Girl(Action<DynamicBone>? set = null)
    {
        var body = Node("girl", null, 0, 0, 0);
        // Inactive while it is put together, so that the optional settings and both transforms are
        // in place when the figure becomes active.
        body.SceneObject.SetActive(false);
        var first = Node("plait", Node("head", body, 0, 1, 0), 0, 0.2f, -0.2f);
        var second = Node("plait1", first, 0, -0.2f, 0);
        var third = Node("plait2", second, 0, -0.2f, 0);
        var chain = first.SceneObject.AddComponent<DynamicBone>();
        chain.Root = first;
        chain.EndOffset = new(0, -0.2f, 0);
        chain.Gravity = new(0, -9.8f, 0);
        set?.Invoke(chain);
        var springs = body.SceneObject.AddComponent<DynamicCharacter>();
        springs.UnitTransform = body;
        springs.BodyTransform = body;
        body.SceneObject.SetActive(true);
        return (springs, [first, second, third]);
    }

    /// <summary>
    /// Negative when the tip trails a figure that moves toward +Z, and 0 when the plait hangs
    /// straight down.
    /// </summary>
    private static float Behind(Transform[] plait) => plait[2].Position.Z - plait[0].Position.Z;

    private static void AssertWhole(Transform[] plait)
    {
        // Valid at scale 1, where each bone was placed 0.2 from its parent.
        for (var i = 1; i < plait.Length; i++)
            Assert.Equal(0.2f, Vector3.Distance(plait[i - 1].Position, plait[i].Position), 1e-4f);
    }

    [Fact]
    public void Hair_follows_a_runner_and_rests_after_a_jump_of_place()
    {
        var (springs, plait) = Girl();
        var girl = springs.Transform;
        world.Frames(5);
        Assert.Equal(0, Behind(plait), 1e-3f);
        for (var i = 0; i < 120; i++)
        {
            girl.Position += new Vector3(0, 0, 0.08f);
            world.Frames(1);
            AssertWhole(plait);
        }
        // The last bone is 0.4 along the plait from the first and can't trail by more; the bound
        // of 0.02 proves that it trails at all.
        Assert.InRange(Behind(plait), -0.4f, -0.02f);
        world.Frames(240);
        Assert.Equal(0, Behind(plait), 5e-3f);

        girl.Position = new Vector3(500, 0, 0);
        // Told of the jump, the plait must arrive with the girl in the first frame and show no
        // leftover swing in the second.
        springs.SkipCalculation(1);
        world.Frames(1);
        Assert.Equal(500, plait[2].Position.X, 1e-3f);
        world.Frames(1);
        Assert.Equal(500, plait[2].Position.X, 1e-2f);
        AssertWhole(plait);

        // Even without a warning it never tears.
        girl.Position = Vector3.Zero;
        for (var i = 0; i < 30; i++)
        {
            world.Frames(1);
            AssertWhole(plait);
        }
    }

    [Fact]
    public void Held_without_inertia_scaled_or_shortened_it_stays_whole()
    {
        var (springs, plait) = Girl();
        var girl = springs.Transform;
        world.Frames(5);
        // While the calculation is skipped the plait moves rigidly with the head, hence 0 even on
        // the run; the later call with 0 releases it.
        springs.SkipCalculation(int.MaxValue);
        Run(100);
        Assert.Equal(0, Behind(plait), 1e-4f);
        springs.SkipCalculation(0);
        // Now it is calculated again, but the runner's motion must not drag it back until inertia
        // returns.
        springs.ApplyInert(false, 0);
        Run(5);
        Assert.Equal(0, Behind(plait), 1e-3f);
        springs.ApplyInert(true, 2);
        Run(60);
        Assert.InRange(Behind(plait), -0.4f, -0.02f);

        girl.LocalScale = new Vector3(2);
        world.Frames(5);
        Assert.Equal(0.4f, Vector3.Distance(plait[0].Position, plait[1].Position), 1e-3f);
        // Zero scale collapses the bones onto one point, which leaves no direction to read from
        // them; the old lengths must still come back.
        girl.LocalScale = Vector3.Zero;
        world.Frames(5);
        girl.LocalScale = Vector3.One;
        world.Frames(5);
        AssertWhole(plait);
        // The springs outlive the root of their chain here, and the next frames must not log an
        // error.
        EngineObject.DestroyNow(plait[0].SceneObject);
        world.Frames(3);
        Assert.DoesNotContain(world.Lines, static line => line.StartsWith("Error", StringComparison.Ordinal));

        void Run(int frames)
        {
            for (var i = 0; i < frames; i++)
            {
                girl.Position += new Vector3(0, 0, 0.08f);
                world.Frames(1);
            }
        }
    }

    [Fact]
    public void A_chain_knows_its_points()
    {
        var (_, plait) = Girl(static chain =>
            (chain.EndOffset, chain.EndLength, chain.Damping, chain.DampingDistrib) = (default, 0.5f, 0.5f, Curve.Linear((0, 0), (1, 4))));
        world.Frames(2);
        var chain = plait[0].SceneObject.GetComponent<DynamicBone>()!;
        Assert.Equal([(-1, 1), (0, 2), (1, 3), (2, -1)], chain.particleList.Select(static point => (point.ParentIndex, point.ChildIndex)));
        // With no EndOffset, an EndLength of 0.5 continues the last gap of 0.2 by half, 0.1
        // further down. The total is 0.2 + 0.2 + 0.1 = 0.5.
        Assert.Equal((0.5f, new Vector3(0, -0.1f, 0)),
            (MathF.Round(chain.boneTotalLength, 4), Vector3.Round(chain.particleList[3].EndOffset * 100) / 100));
        // Damping is 0.5 times the curve at the point's share of the length. The root gets 0; the
        // second bone, at 0.2 / 0.5 = 0.4, reads 1.6 and gets 0.8; the end reads 4, which makes 2
        // and is capped at 1.
        Assert.Equal((0, 0.8f, 1),
            (chain.particleList[0].Damping, MathF.Round(chain.particleList[1].Damping, 3), chain.particleList[3].Damping));
        // Excluding the second bone cuts the chain after the first; what remains is that bone and
        // an end point without one.
        chain.Exclusions.Add(plait[1]);
        chain.SetupParticles();
        Assert.Equal((2, null), (chain.NumParticleList, chain.particleList[1].Bone));
        var gravity = chain.Gravity;
        // Identity brings the first gravity back only if each call turns the original vector;
        // turning the current one would leave it a radian off.
        chain.RotateGravity(Quaternion.CreateFromAxisAngle(Vector3.UnitX, 1));
        chain.RotateGravity(Quaternion.Identity);
        Assert.True(Vector3.Distance(gravity, chain.Gravity) < 1e-4f);
    }

    [Theory]
    [InlineData(AimIKType.OneHandRight)]
    [InlineData(AimIKType.TwoHandRight)]
    [InlineData(AimIKType.TwoHandLeft)]
    [InlineData(AimIKType.Dual)]
    public void Arms_aim_and_keep_their_length(AimIKType type)
    {
        var body = Node("fighter", null, 0, 0, 0);
        body.SceneObject.SetActive(false);
        var arms = new Dictionary<string, Transform[]>();
        foreach (var (side, s) in new[] { ("R", 1f), ("L", -1f) })
        {
            var clavicle = Node($"Bip001 {side} Clavicle", body, s * 0.1f, 0.8f, 0);
            var upper = Node($"Bip001 {side} UpperArm", clavicle, s * 0.1f, 0, 0);
            var fore = Node($"Bip001 {side} Forearm", upper, s * -0.02f, -0.1f, 0.1f);
            var hand = Node($"Bip001 {side} Hand", fore, s * -0.08f, 0, 0.12f);
            arms[side] = [clavicle, upper, fore, hand];
            Node(side == "R" ? "Bip001_Weapon" : "Bip001_Weapon_L", hand, 0, 0, 0.05f);
        }
        // The target is 4 above the clavicles and 4 ahead, which is 45 degrees. That exceeds the
        // maximum of 30, so the arm has to stop at 30.
        var target = Node("target", null, 0, 4.8f, 4);
        var (visual, animator) = (body.SceneObject.AddComponent<CharacterVisual>(), body.SceneObject.AddComponent<Animator>());
        visual.LookTarget = target;
        var aim = body.SceneObject.AddComponent<ZorvAimIK>();
        aim.IKType = type;
        aim.customMaxRotationDegree = 30;
        aim.customMinRotationDegree = -30;
        body.SceneObject.SetActive(true);
        animator.SetBool("ApplyIK", true);
        var lengths = Lengths();
        // Ten minutes.
        world.Frames(36000);
        Assert.Equal(1, aim.Weight);
        var main = type == AimIKType.TwoHandLeft ? "L" : "R";
        Assert.Equal(30, Elevation(arms[main][0]), 0.2f);
        foreach (var (before, now) in lengths.Zip(Lengths()))
            Assert.Equal(before, now, 1e-4f);

        animator.SetBool("ApplyIK", false);
        world.Frames(40);
        Assert.Equal(0, Elevation(arms[main][0]), 1e-3f);

        float[] Lengths() => [.. arms.Values.SelectMany(static arm =>
            arm.Zip(arm.Skip(1), static (a, b) => Vector3.Distance(a.Position, b.Position)))];

        // A positive X angle turns the forward axis down, so the sign is reversed to count upward.
        static float Elevation(Transform bone) => -Angles.ToEuler(bone.Rotation).X;
    }
}
