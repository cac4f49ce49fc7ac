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

/// <summary>The particles of one emitter, in an array that never grows beyond `Most`.</summary>
public sealed class ParticleEmitter(EmitterData data)
{
    private readonly Particle[] particles = new Particle[Math.Max(1, data.Most)];

    /// <summary>Within the effect.</summary>
    internal readonly Quaternion Turn = Angles.FromEuler(data.Angles);
    private readonly LifeCurve? size = LifeCurve.Of(data.SizeOverLife), alpha = LifeCurve.Of(data.AlphaOverLife);
    private Random random = new(0);
    private float time, debt;
    private int count, rounds;
    private bool isEmitting;

    public EmitterData Data => data;

    /// <summary>How many fly when it has played for a while.</summary>
    internal int MostAtOnce =>
        Math.Min(particles.Length, (int)MathF.Ceiling(data.Rate * data.Life.Y) + 1 + data.Bursts.Sum(static burst => burst.Count));

    public ReadOnlySpan<Particle> Particles => particles.AsSpan(0, count);

    internal void Start(int seed)
    {
        random = new Random(seed);
        time = -data.Delay - 1e-6f;
        debt = 0;
        count = 0;
        rounds = 0;
        isEmitting = true;
    }

    internal void Stop(bool clear)
    {
        isEmitting = false;
        if (clear)
            count = 0;
    }

    /// <summary>False once nothing flies and nothing more will come.</summary>
    internal bool Step(float delta, Transform node)
    {
        var (push, kept) = (data.Force * delta, MathF.Max(0, 1 - data.Drag * delta));
        for (var i = 0; i < count; i++)
        {
            ref var particle = ref particles[i];
            particle.Age += delta;
            if (particle.Age < particle.Life)
            {
                Move(ref particle, delta, push, kept);
                continue;
            }
            // The order doesn't matter, so the last one fills the gap.
            particle = particles[--count];
            i--;
        }
        if (isEmitting)
            Emit(delta, node);
        return isEmitting || count > 0;
    }

    /// <summary>`push` and `kept` are what force and drag do to a speed in that time.</summary>
    private void Move(ref Particle particle, float delta, Vector3 push, float kept)
    {
        particle.Velocity = (particle.Velocity + push) * kept;
        particle.Position += particle.Velocity * delta;
        particle.Rotation += particle.Spin * delta;
        Look(ref particle);
    }

    private void Look(ref Particle particle)
    {
        var share = particle.Share;
        particle.Size = size is null ? particle.BirthSize : particle.BirthSize * size.At(share);
        var color = data.EndColor is Color end ? Color.Lerp(particle.BirthColor, end, share) : particle.BirthColor;
        particle.Color = alpha is null ? color : color.WithAlpha(color.A * alpha.At(share));
    }

    private void Emit(float delta, Transform node)
    {
        var from = time;
        time += delta;
        if (time < 0)
            return;
        var start = Math.Max(0, from);
        var end = data.Loop ? time : Math.Min(time, data.Duration);
        debt += Math.Max(0, end - start) * data.Rate;
        for (; debt >= 1; debt--)
            Add(node);
        while (isEmitting)
        {
            var begin = rounds * data.Duration;
            foreach (var burst in data.Bursts)
                if (begin + burst.Time > from && begin + burst.Time <= time)
                    for (var i = 0; i < burst.Count; i++)
                        Add(node);
            if (time < begin + data.Duration)
                return;
            if (data.Loop && data.Duration > 0)
                rounds++;
            else
                isEmitting = false;
        }
    }

    private void Add(Transform node)
    {
        if (count == particles.Length)
            return;
        var (place, direction) = Birth();
        place = Vector3.Transform(place, Turn);
        direction = Vector3.Transform(direction, Turn);
        if (data.InWorld)
        {
            place = node.ToWorld(place);
            direction = Vector3.Transform(direction, node.Rotation);
        }
        ref var particle = ref particles[count++];
        particle = new Particle
        {
            Position = place,
            Velocity = direction * Pick(data.Speed),
            Life = Pick(data.Life),
            BirthSize = Pick(data.Size) * (data.InWorld ? node.WorldScale.X : 1),
            Rotation = Pick(data.Rotation),
            Spin = Pick(data.Spin),
            BirthColor = data.OtherColor is Color other ? Color.Lerp(data.Color, other, random.NextSingle()) : data.Color,
        };
        Look(ref particle);
    }

    private (Vector3 Place, Vector3 Direction) Birth()
    {
        switch (data.Shape)
        {
            case EmitterShape.Sphere:
                {
                    var outwards = OnSphere();
                    return (outwards * data.ShapeSize.X * random.NextSingle(), outwards);
                }
            case EmitterShape.Circle:
                {
                    var (sin, cos) = MathF.SinCos(random.NextSingle() * MathF.Tau);
                    return (new Vector3(cos, sin, 0) * data.ShapeSize.X, new Vector3(cos, sin, 0));
                }
            case EmitterShape.Cone:
                {
                    var (sin, cos) = MathF.SinCos(random.NextSingle() * MathF.Tau);
                    var away = random.NextSingle();
                    var angle = data.Spread * (MathF.PI / 180) * away;
                    return (new Vector3(cos, sin, 0) * data.ShapeSize.X * away,
                        new Vector3(cos * MathF.Sin(angle), sin * MathF.Sin(angle), MathF.Cos(angle)));
                }
            case EmitterShape.Box:
                return (new Vector3(random.NextSingle() - 0.5f, random.NextSingle() - 0.5f, random.NextSingle() - 0.5f) * data.ShapeSize,
                    Vector3.UnitZ);
            default:
                return (Vector3.Zero, OnSphere());
        }
    }

    private Vector3 OnSphere()
    {
        var z = random.NextSingle() * 2 - 1;
        var (sin, cos) = MathF.SinCos(random.NextSingle() * MathF.Tau);
        var flat = MathF.Sqrt(1 - z * z);
        return new(cos * flat, sin * flat, z);
    }

    private float Pick(Vector2 range) => range.X + (range.Y - range.X) * random.NextSingle();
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
