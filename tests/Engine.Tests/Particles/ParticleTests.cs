/*
 * Runs a ParticleEffect in fixed steps of 0.01 s and compares its live particles with values
 * worked out by hand. One test counts the particles of flows and bursts, looped or not; the other
 * follows a single particle until its effect destroys itself. xUnit makes a new instance for each
 * case, so each has its own World, which Dispose ends.
 */
using System.Numerics;
using Zorv.Engine.Testing;

namespace Zorv.Engine.Tests;

[Collection(World.Collection)]
public sealed class ParticleTests : IDisposable
{
    private readonly World world = new();

    public void Dispose() => world.Dispose();

    [Theory]
    [InlineData(10, false, 0, 10, 0, "a steady flow that dies with its emitter")]
    [InlineData(10, true, 0, 10, 10, "a loop goes on")]
    [InlineData(0, false, 5, 5, 0, "a burst at the start")]
    [InlineData(0, true, 5, 5, 5, "a burst every round")]
    public void Emitters_keep_their_count(float rate, bool loop, int burst, int afterOne, int afterThree, string why)
    {
        var effect = new SceneObject("fx").AddComponent<ParticleEffect>();
        var ended = 0;
        effect.Finished += _ => ended++;
        effect.Data = new ParticleEffectData
        {
            Emitters = [new() { Rate = rate, Loop = loop, Life = new(0.999f),
            Bursts = burst > 0 ? [new(0, burst)] : [] }]
        };
        effect.Play();
        // At 0.99 s nothing has reached the life of 0.999 s yet, so a rate of 10 gives about 9.9
        // particles. The tolerance of one takes up the rounding.
        world.Frames(99, 0.01f);
        Assert.True(Math.Abs(afterOne - effect.Emitters[0].Particles.Length) <= 1, $"{why}: {effect.Emitters[0].Particles.Length}");
        world.Frames(200, 0.01f);
        Assert.True(Math.Abs(afterThree - effect.Emitters[0].Particles.Length) <= 1, $"{why}: {effect.Emitters[0].Particles.Length}");
        Assert.Equal((loop, loop ? 0 : 1), (effect.IsAlive, ended));
    }

    [Fact]
    public void Particles_fly_by_their_data()
    {
        var effect = new SceneObject("fx").AddComponent<ParticleEffect>();
        effect.AtEnd = ParticleEnd.Destroy;
        effect.Data = new ParticleEffectData
        {
            Emitters = [new() { Bursts = [new(0, 1)], Shape = EmitterShape.Box, Speed = new(2), Life = new(2), Size = new(3),
                SizeOverLife = Curve.Linear((0, 1), (1, 0)), Color = Color.White, EndColor = Color.Black, Duration = 0.1f }],
        };
        effect.Play();
        // The values below belong to an age of 1.00 s: 2 × 1 along Z, 3 × 0.5 in size, and red
        // halfway from 1 to 0.
        world.Frames(101, 0.01f);
        var particle = effect.Emitters[0].Particles[0];
        Assert.True(Vector3.Distance(new(0, 0, 2), particle.Position) < 0.01f);
        Assert.Equal(1.5f, particle.Size, 0.01f);
        Assert.Equal(0.5f, particle.Color.R, 0.01f);
        // Brings the time to 2.11 s, beyond the life of 2 s, so AtEnd has taken effect and the
        // effect equals null.
        world.Frames(110, 0.01f);
        Assert.True(effect == null);
    }
}
