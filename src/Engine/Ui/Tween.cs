using System.Numerics;

namespace Zorv.Engine;

/// <summary>Moves one value of its object between two ends.</summary>
public abstract class Tween : Behaviour
{
    private float factor, waited;
    private int way = 1;

    public float Duration { get; set; } = 0.3f;

    /// <summary>Seconds before a play begins.</summary>
    public float Delay { get; set; }

    /// <summary>From the share of time to the share of the way; straight when there is none.</summary>
    public Curve? Curve { get; set; }

    public WrapMode Wrap { get; set; }

    public bool IsUnscaled { get; set; } = true;

    public bool PlayOnEnable { get; set; }

    /// <summary>Tweens of one number are played together.</summary>
    public int Group { get; set; }

    /// <summary>Run once, at whichever end the play reaches; never by loops.</summary>
    public List<EventCall> OnFinished { get; set; } = [];

    public bool IsPlaying { get; private set; }

    public bool IsForward => way > 0;

    /// <summary>0 to 1. Writing it doesn't show it: see `Sample`.</summary>
    public float Factor
    {
        get => factor;
        set => factor = Math.Clamp(value, 0, 1);
    }

    /// <summary>Shows the value at a share of the way.</summary>
    protected abstract void Show(float share);

    public void Sample(float share) => Show(Curve is Curve curve ? curve.At(share) : share);

    public void Play(bool forward)
    {
        way = forward ? 1 : -1;
        waited = 0;
        IsPlaying = true;
        Sleep(false);
    }

    public void PlayForward() => Play(true);

    public void PlayReverse() => Play(false);

    public void Toggle() => Play(factor <= 0 || factor < 1 && way < 0);

    public void Stop() => IsPlaying = false;

    /// <summary>To the start of the way that it goes now, and shows that.</summary>
    public void ResetToBeginning()
    {
        factor = way > 0 ? 0 : 1;
        waited = 0;
        Sample(factor);
    }

    protected internal override void OnEnable()
    {
        if (!PlayOnEnable)
            return;
        way = 1;
        ResetToBeginning();
        Play(true);
    }

    protected internal override void OnDisable() => IsPlaying = false;

    protected internal override void Animate()
    {
        if (IsPlaying)
            Step(IsUnscaled ? Time.UnscaledDelta : Time.Delta);
        else
            Sleep();
    }

    private void Step(float delta)
    {
        if (waited < Delay)
        {
            waited += delta;
            if (waited < Delay)
                return;
            delta = waited - Delay;
        }
        var next = factor + (Duration > 0 ? delta / Duration : 1) * way;
        switch (Wrap)
        {
            case WrapMode.Loop when Duration > 0:
                factor = next - MathF.Floor(next);
                break;
            case WrapMode.PingPong when Duration > 0:
                if (next > 1)
                {
                    next = 2 - next;
                    way = -1;
                }
                else if (next < 0)
                {
                    next = -next;
                    way = 1;
                }
                factor = Math.Clamp(next, 0, 1);
                break;
            default:
                factor = Math.Clamp(next, 0, 1);
                if (way > 0 ? next >= 1 : next <= 0)
                {
                    IsPlaying = false;
                    Sample(factor);
                    OnFinished.Execute();
                    return;
                }
                break;
        }
        Sample(factor);
    }
}

/// <summary>Of a panel or a widget and all below it.</summary>
public sealed class TweenAlpha : Tween
{
    private Panel? panel;
    private Widget? widget;

    public float From { get; set; }
    public float To { get; set; } = 1;

    public float Value
    {
        get => Find() ? panel.Alive() ? panel.Alpha : widget!.Alpha : 1;
        set
        {
            if (!Find())
                return;
            if (panel.Alive())
                panel.Alpha = value;
            else
                widget!.Alpha = value;
        }
    }

    private bool Find()
    {
        if (!panel.Alive() && !widget.Alive())
        {
            panel = GetComponent<Panel>();
            widget = GetComponent<Widget>();
        }
        return panel.Alive() || widget.Alive();
    }

    protected override void Show(float share) => Value = From + (To - From) * share;
}

public sealed class TweenPosition : Tween
{
    public Vector3 From { get; set; }
    public Vector3 To { get; set; }

    protected override void Show(float share) => Transform.LocalPosition = From + (To - From) * share;
}

/// <summary>Degrees about the three axes.</summary>
public sealed class TweenRotation : Tween
{
    public Vector3 From { get; set; }
    public Vector3 To { get; set; }

    protected override void Show(float share) => Transform.LocalEuler = From + (To - From) * share;
}

public sealed class TweenScale : Tween
{
    public Vector3 From { get; set; } = Vector3.One;
    public Vector3 To { get; set; } = Vector3.One;

    protected override void Show(float share) => Transform.LocalScale = From + (To - From) * share;
}
