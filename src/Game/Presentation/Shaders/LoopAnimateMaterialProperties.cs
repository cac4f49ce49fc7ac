/*
 * Each frame moves the clocks of the curves and the random values on and writes the results into
 * every listed material that has the named property. OnCreate remembers the starting values of the
 * random ones before anything is written. A clock starts at minus its delay, so it counts up to 0
 * first. OnDisable sets the clocks back and writes resting values, so the next enabling starts
 * from the beginning.
 */
namespace Zorv.Presentation;

/// <summary>Keeps values of materials moving while it is enabled: along curves that begin anew, or at random from time to time.</summary>
public sealed class LoopAnimateMaterialProperties : Behaviour
{
    [Authored]
    public sealed class TimeCurve
    {
        public string Name = "";
        public float InitialDelay;
        public Curve? Curve01;

        /// <summary>Seconds a round; below 0 switches it off.</summary>
        public float Duration = 1;
        public bool PingPong, UnscaledTime;
        internal float Elapsed;
    }

    [Authored]
    public sealed class PeriodicRandom
    {
        public string Name = "";
        public float InitialDelay;

        /// <summary>Seconds; below 0 switches it off.</summary>
        public float RefreshInterval = 1;
        public float MinValue, MaxValue = 1;
        public bool IntOnly, UnscaledTime;
        internal float Elapsed, InitialValue;
    }

    public Material[] Materials = [];
    public TimeCurve[] TimeCurves = [];
    public PeriodicRandom[] PeriodicRandoms = [];

    protected override void OnCreate()
    {
        // The first material that has the property supplies the value for all; 0 if none has it.
        foreach (var random in PeriodicRandoms)
            random.InitialValue = Array.Find(Materials, material => material != null && material.Has(random.Name))?.GetFloat(random.Name)
                ?? 0;
        Reset();
    }

    private void Reset()
    {
        foreach (var curve in TimeCurves)
            curve.Elapsed = -curve.InitialDelay;
        foreach (var random in PeriodicRandoms)
            random.Elapsed = -random.InitialDelay;
    }

    protected override void Update()
    {
        foreach (var curve in TimeCurves)
        {
            if (curve.Curve01 is null || curve.Duration < 0)
                continue;
            curve.Elapsed += Delta(curve.UnscaledTime);
            Write(curve.Name, curve.Curve01.At(ShareOf(curve)));
        }
        foreach (var random in PeriodicRandoms)
        {
            if (random.RefreshInterval < 0)
                continue;
            random.Elapsed += Delta(random.UnscaledTime);
            if (random.Elapsed < random.RefreshInterval)
                continue;
            // Keeps what is left over, so the beat doesn't drift: 2.5 at an interval of 1 gives
            // one draw and leaves 0.5. An interval of 0 draws each frame and must not reach the
            // remainder, which would be NaN.
            random.Elapsed = random.RefreshInterval > 0 ? random.Elapsed % random.RefreshInterval : 0;
            var value = SceneRandom.Next(random.MinValue, random.MaxValue);
            Write(random.Name, random.IntOnly ? MathF.Round(value) : value);
        }
    }

    private static float Delta(bool isUnscaled) => isUnscaled ? Time.UnscaledDelta : Time.Delta;

    private static float ShareOf(TimeCurve curve)
    {
        // Holds the curve's start during the delay, and keeps a Duration of 0 out of the division.
        if (curve.Elapsed <= 0 || curve.Duration == 0)
            return 0;
        var round = curve.Elapsed / curve.Duration;
        if (!curve.PingPong)
            return round >= 1 ? round % 1 : round;
        // There and back takes two Durations: with 2 seconds, 3 elapsed gives 1.5 and so 0.5 on
        // the way back.
        round %= 2;
        return round > 1 ? 2 - round : round;
    }

    protected override void OnDisable()
    {
        Reset();
        foreach (var curve in TimeCurves)
            if (curve.Curve01 is Curve line)
                Write(curve.Name, line.At(0));
        foreach (var random in PeriodicRandoms)
            Write(random.Name, random.IntOnly ? MathF.Truncate(random.InitialValue) : random.InitialValue);
    }

    private void Write(string name, float value)
    {
        foreach (var material in Materials)
            if (material != null && material.Has(name))
                material.Set(name, value);
    }
}
