/*
 * Simulates one emitter on the processor's side of a particle effect: Start sets the clock and the
 * random course, and Step then ages, moves and removes particles before it emits new ones. The
 * living ones fill the front of a fixed array, up to `count`, and a dead one is overwritten by the
 * last. Emit turns elapsed time into births from a steady rate and from bursts, and Add places
 * each birth in the world or in the effect's frame. Step's result tells the effect when it is
 * over.
 */
using System.Numerics;

namespace Zorv.Engine;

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

    /// <summary>
    /// A view into the array itself: the next Step changes its contents and may reorder them.
    /// </summary>
    public ReadOnlySpan<Particle> Particles => particles.AsSpan(0, count);

    internal void Start(int seed)
    {
        random = new Random(seed);
        // Bursts fire when their time lies after the step's start, so without a delay the clock
        // must begin a hair before 0, or a burst at time 0 would be missed.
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
        // Force isn't turned with the emitter: it acts along the world's axes with `InWorld`,
        // otherwise along the node's. The floor of 0 keeps strong drag or a long step from
        // reversing the movement.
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
            // The particle moved into this place hasn't been stepped yet, so the same index is
            // visited again.
            i--;
        }
        // Emitting after the loop leaves newborn particles at age 0 and at their birthplace until
        // the next step.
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

    /// <summary>
    /// Works from the birth values each time, not from the last look, so changes over life don't
    /// pile up.
    /// </summary>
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
        // A step that crosses the end of the delay, or of a single round, counts just the part
        // inside.
        var start = Math.Max(0, from);
        var end = data.Loop ? time : Math.Min(time, data.Duration);
        // The fraction is carried over: at a rate of 50 and steps of 1/60, the first step owes
        // 0.83 and emits none, the second owes 1.67, emits one and keeps 0.67.
        debt += Math.Max(0, end - start) * data.Rate;
        for (; debt >= 1; debt--)
            Add(node);
        // Each pass handles one round, so a step across a boundary also catches the next round's
        // bursts. With a duration of 1, a step from 0.98 to 1.01 raises `rounds` to 1 and fires
        // the burst at 0 there. A loop of duration 0 would never get past `time`, so it ends after
        // one pass.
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
        // Births beyond the limit are dropped, not postponed, as the debt is paid all the same.
        if (count == particles.Length)
            return;
        var (place, direction) = Birth();
        place = Vector3.Transform(place, Turn);
        direction = Vector3.Transform(direction, Turn);
        if (data.InWorld)
        {
            place = node.ToWorld(place);
            // The direction is only rotated, so the node's scale doesn't change the speed.
            direction = Vector3.Transform(direction, node.Rotation);
        }
        ref var particle = ref particles[count++];
        // The random draws happen in the order written here, so reordering these lines changes
        // what a given seed produces.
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
                    // The distance is drawn evenly along the radius, which makes particles denser
                    // towards the middle.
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
                    // One draw sets both distance and tilt: the middle flies straight, the rim
                    // leans by the full `Spread`. With 25 degrees and a draw of 0.5, it starts at
                    // half the radius and leans 12.5.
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
        // Drawing the height evenly, not an angle from the pole, spreads directions evenly over
        // the sphere. A height of 0.6 leaves a circle of radius 0.8.
        var z = random.NextSingle() * 2 - 1;
        var (sin, cos) = MathF.SinCos(random.NextSingle() * MathF.Tau);
        var flat = MathF.Sqrt(1 - z * z);
        return new(cos * flat, sin * flat, z);
    }

    /// <summary>
    /// Takes a draw even when both ends are equal, so narrowing a range doesn't shift the draws
    /// that follow.
    /// </summary>
    private float Pick(Vector2 range) => range.X + (range.Y - range.X) * random.NextSingle();
}
