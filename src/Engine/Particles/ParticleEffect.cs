using System.Numerics;
using System.Runtime.CompilerServices;

namespace Zorv.Engine;

public enum ParticleEnd
{
    Nothing,
    Deactivate,
    Destroy,
}

/// <summary>Plays a particle effect. A renderer draws the particles of its emitters.</summary>
public sealed class ParticleEffect : Behaviour
{
    /// <summary>A longer step is cut, or particles would be born and die unseen, all in one place.</summary>
    private const float LongestStep = 1 / 30f;

    private ParticleEffectData? data;
    private ParticleEmitter[] emitters = [];
    private bool wasAlive;

    [Authored]
    public ParticleEffectData? Data
    {
        get => data;
        set
        {
            data = value;
            emitters = value == null ? [] : [.. value.Emitters.Select(static emitter => new ParticleEmitter(emitter))];
            Duration = value?.Emitters.Select(static emitter => emitter.Delay + emitter.Duration).DefaultIfEmpty().Max() ?? 0;
            if (IsPlaying)
                Play();
        }
    }

    public IReadOnlyList<ParticleEmitter> Emitters => emitters;

    public bool PlayOnEnable { get; set; } = true;

    public float Speed { get; set; } = 1;

    public bool IsUnscaled { get; set; }

    public ParticleEnd AtEnd { get; set; }

    /// <summary>0 picks another course at every play.</summary>
    public int Seed { get; set; }

    /// <summary>Only `Simulate` moves time on.</summary>
    public bool IsManual { get; set; }

    /// <summary>Stands still and goes on from there.</summary>
    public bool IsPaused { get; set; }

    public bool IsPlaying { get; private set; }

    /// <summary>Seconds since it was started.</summary>
    public float Time { get; private set; }

    /// <summary>Seconds until the last emitter has given all, or begins its second round.</summary>
    public float Duration { get; private set; }

    /// <summary>True until the last particle is gone.</summary>
    public bool IsAlive
    {
        get
        {
            if (IsPlaying)
                return true;
            foreach (var emitter in emitters)
                if (emitter.Particles.Length > 0)
                    return true;
            return false;
        }
    }

    public event Action<ParticleEffect>? Finished;

    public void Play()
    {
        IsPlaying = true;
        IsPaused = false;
        Time = 0;
        var random = new Random(Seed != 0 ? Seed : HashCode.Combine(InstanceId, Engine.Time.FrameCount));
        foreach (var emitter in emitters)
            emitter.Start(random.Next());
    }

    /// <summary>Emits no more; what flies goes on, unless it is cleared.</summary>
    public void Stop(bool clear = false)
    {
        IsPlaying = false;
        foreach (var emitter in emitters)
            emitter.Stop(clear);
    }

    /// <summary>Moves on by so many seconds, from the beginning if wanted.</summary>
    public void Simulate(float seconds, bool restart = false)
    {
        if (restart)
            Play();
        Step(seconds);
    }

    /// <summary>Moves on by so many seconds.</summary>
    public void Step(float seconds)
    {
        for (; seconds > LongestStep; seconds -= LongestStep)
            StepOnce(LongestStep);
        StepOnce(seconds);
    }

    private void StepOnce(float seconds)
    {
        Time += seconds;
        var isAlive = false;
        foreach (var emitter in emitters)
            isAlive |= emitter.Step(seconds, Transform);
        if (isAlive || !IsPlaying && !wasAlive)
            return;
        IsPlaying = false;
        wasAlive = false;
        Finished?.Invoke(this);
        if (AtEnd == ParticleEnd.Deactivate)
            SceneObject.SetActive(false);
        else if (AtEnd == ParticleEnd.Destroy)
            Destroy(SceneObject);
    }

    protected internal override void OnCreate() => SceneObject.GetOrAddComponent<ParticleRenderer>();

    protected internal override void OnEnable()
    {
        if (PlayOnEnable)
            Play();
    }

    protected internal override void OnDisable() => Stop(clear: true);

    protected internal override void Animate()
    {
        wasAlive |= IsPlaying;
        if (wasAlive && !IsManual && !IsPaused)
            Step((IsUnscaled ? Engine.Time.UnscaledDelta : Engine.Time.Delta) * Speed);
    }
}

public struct Particle
{
    /// <summary>In the world, or in the emitter's frame, as its data says.</summary>
    public Vector3 Position;
    public Vector3 Velocity;
    public float Age, Life;

    /// <summary>As drawn now.</summary>
    public float Size, Rotation;
    public Color Color;

    internal float BirthSize, Spin;
    internal Color BirthColor;

    /// <summary>0 at birth, 1 at the end; also picks the picture's frame.</summary>
    public readonly float Share => Life > 0 ? Math.Min(1, Age / Life) : 1;
}

/// <summary>
/// A curve over a particle's life, read for each particle in each picture: points close enough that straight lines between them look the
/// same.
/// </summary>
internal sealed class LifeCurve
{
    private const int Steps = 128;

    /// <summary>Every shot makes effects of the same few curves.</summary>
    private static readonly ConditionalWeakTable<Curve, LifeCurve> known = [];

    private readonly float[] values = new float[Steps + 2];

    private LifeCurve(Curve curve)
    {
        for (var i = 0; i < values.Length; i++)
            values[i] = curve.At(Math.Min(i, Steps) / (float)Steps);
    }

    public static LifeCurve? Of(Curve? curve) => curve is null ? null : known.GetValue(curve, static curve => new LifeCurve(curve));

    /// <summary>`share` lies between 0 and 1.</summary>
    public float At(float share)
    {
        var place = share * Steps;
        var step = (int)place;
        return values[step] + (values[step + 1] - values[step]) * (place - step);
    }
}
