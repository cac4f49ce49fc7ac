using System.Collections;
using System.Numerics;

namespace Zorv.Ui;

/// <summary>Moves one value from a start to an end along a curve.</summary>
public abstract class ZorvTween<T> : Behaviour
{
    public T From = default!;
    public T To = default!;
    public Curve Curve = Curve.Linear((0, 0), (1, 1));
    public float Duration = 0.3f;
    public bool IgnoreTimeScale;
    public bool PlayOnActivate;

    private Routine? playRoutine;

    public abstract T Lerp(float rate);

    public abstract void Apply(T value);

    public void Sample(float timeRate) => Apply(Lerp(Curve.At(timeRate)));

    public void Play(bool reverse)
    {
        Stop();
        playRoutine = StartRoutine(CoPlay(reverse));
    }

    public void Reset(bool reverse)
    {
        Stop();
        Sample(reverse ? 1 : 0);
    }

    public void Stop() => StopRoutine(playRoutine);

    protected override void OnEnable()
    {
        if (PlayOnActivate)
            Play(false);
    }

    protected override void OnDisable() => Stop();

    private IEnumerator CoPlay(bool reverse)
    {
        for (var elapsed = 0f; ;)
        {
            elapsed += IgnoreTimeScale ? Time.UnscaledDelta : Time.Delta;
            var rate = Duration > 0 ? elapsed / Duration : 1;
            Sample(reverse ? 1 - rate : rate);
            if (rate >= 1)
                yield break;
            yield return null;
        }
    }
}

public sealed class ZorvTweenPosition : ZorvTween<Vector3>
{
    public override Vector3 Lerp(float rate) => Vector3.Lerp(From, To, Math.Clamp(rate, 0, 1));

    public override void Apply(Vector3 value) => Transform.LocalPosition = value;
}

public sealed class ZorvTweenRotation : ZorvTween<Vector3>
{
    public override Vector3 Lerp(float rate) => Vector3.Lerp(From, To, Math.Clamp(rate, 0, 1));

    public override void Apply(Vector3 value) => Transform.LocalEuler = value;
}

/// <summary>Over once the animation, or that clip of it, no longer plays. One that is hidden or gone would play for ever.</summary>
public sealed class WaitForAnimation(ClipPlayer? animation, string? clip = null) : IWaitable
{
    public bool IsDone => animation == null || !animation.ActiveAndEnabled
        || !(clip == null ? animation.IsPlaying() : animation.IsPlaying(clip));
}

public static class ClipWaits
{
    /// <summary>For step routines: `yield return player.Wait();` goes on when the clip has ended.</summary>
    public static WaitForAnimation Wait(this ClipPlayer? player, string? clip = null) => new(player, clip);
}
