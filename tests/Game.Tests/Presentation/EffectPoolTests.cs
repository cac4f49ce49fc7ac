/*
 * Plays effects through the shared ParticleManager and follows them by a ParticleInterrupt, which
 * receives the effect object and later reports that it is over. The constructor registers one
 * small effect, Spark, for the tests. The object may reach its handle only after the call, so
 * tests wait with World.Until before they look at it.
 */
using System.Numerics;
using static Zorv.Presentation.ParticleManager;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests.Presentation;

[Collection(World.Collection)]
public sealed class EffectPoolTests : ScreenTest
{
    public EffectPoolTests()
    {
        // The burst at time 0 lives 0.2 and the shaker lasts 0.3, so Spark ends well inside the
        // limit of 2 in the reuse test.
        Screens.Add("Effect/Spark_Data", "particles",
            """{ "Name": "Spark", "Emitters": [{ "Duration": 0.2, "Bursts": [{ "Time": 0, "Count": 3 }], "Life": [0.2, 0.2] }] }""");
        Screens.Add("Effect/Spark", "ui", """
            node Spark  scale=1,1,1
              + ParticleEffect  Data=Effect/Spark_Data
              + CameraShaker  duration=0.3 intensity=0.1,0.1,0

            """);
    }

    [Fact]
    public void A_name_without_an_effect_is_told_once_and_nobody_waits_for_it()
    {
        for (var i = 0; i < 3; i++)
        {
            var handle = new ParticleInterrupt();
            ParticleManager.Instance.PlayEffect("Nothing", Vector3.Zero, Vector3.UnitZ, handle);
            Assert.True(World.Until(() => handle.Finished, 1));
        }
        // Three requests leave one line: the manager has to remember that it reported the name,
        // yet still finish each handle.
        Assert.Single(World.Lines, static line => line.Contains("Nothing", StringComparison.OrdinalIgnoreCase));
        Assert.Equal(0, ParticleManager.Instance.PlayingCount);
    }

    [Fact]
    public void An_effect_is_used_again_as_its_template_has_it()
    {
        var first = Play(new Vector3(3));
        Assert.Equal(3, first.Effect!.Transform.WorldScale.X, 1e-4f);
        var used = first.Effect;
        Assert.True(World.Until(() => first.Finished, 2));
        Assert.False(used.ActiveInHierarchy);

        var fighter = new SceneObject("fighter");
        var second = new ParticleInterrupt();
        ParticleManager.Instance.PlayEffect("Spark", fighter.Transform, false, second, addChild: true);
        Assert.True(World.Until(() => second.Effect != null, 1));
        // The same object comes back, and its scale of 3 from the first play must have given way
        // to the template's 1.
        Assert.Same(used, second.Effect);
        Assert.Equal(1, used.Transform.WorldScale.X, 1e-4f);
    }

    [Fact]
    public void An_effect_on_a_bone_is_turned_as_the_bone_is()
    {
        var bone = new SceneObject("bone");
        bone.Transform.Rotation = Quaternion.CreateFromYawPitchRoll(0.4f, 0.2f, 1.1f);
        var handle = new ParticleInterrupt();
        ParticleManager.Instance.PlayEffect("Spark", bone.Transform, false, handle, addChild: true);
        Assert.True(World.Until(() => handle.Effect != null, 1));
        // A quaternion and its negative are the same rotation, so two unit quaternions agree when
        // the absolute dot product is 1.
        Assert.Equal(1, MathF.Abs(Quaternion.Dot(bone.Transform.Rotation, handle.Effect!.Transform.Rotation)), 1e-4f);
    }

    [Theory]
    [InlineData(0, "while it plays")]
    [InlineData(0.5f, "before it begins")]
    public void Whoever_waits_for_an_effect_hears_of_a_battle_that_ends(float delay, string when)
    {
        Play(Vector3.One);
        var handle = new ParticleInterrupt();
        ParticleManager.Instance.PlayEffect("Spark", Vector3.Zero, Vector3.UnitZ, handle, startDelay: delay);
        // After two frames the effect with delay 0 has begun while the one with 0.5 still waits,
        // so the stop meets both states.
        World.Frames(2);
        ParticleManager.Instance.StopCurrentPlayingParticles();
        World.Frames(1);
        Assert.True(handle.Finished, when);
        Assert.Equal(0, ParticleManager.Instance.PlayingCount);
    }

    private ParticleInterrupt Play(Vector3 scale)
    {
        var handle = new ParticleInterrupt();
        ParticleManager.Instance.PlayEffect("Spark", Vector3.Zero, Vector3.UnitZ, scale, handle);
        Assert.True(World.Until(() => handle.Effect != null, 1));
        return handle;
    }
}
