using System.Numerics;

namespace Zorv.Engine;

/// <summary>Runs the states of a controller on its object and everything below it.</summary>
public sealed class Animator : Behaviour
{
    private readonly Dictionary<string, float> parameters = [];
    private readonly HashSet<string> triggers = [];
    private readonly Dictionary<ControllerState, StateBehaviour[]> behaviours = [];
    private readonly Dictionary<AnimationClip, ClipBinder.BoundTrack[]> bound = [];
    private ClipBinder? binder;
    private AnimatorController? controller;
    private AnimatorPlay current, leaving;
    private float fade, fadeLength;

    /// <summary>Another controller begins anew in its first state; parameters keep their values.</summary>
    [Authored]
    public AnimatorController? Controller
    {
        get => controller;
        set
        {
            if (ReferenceEquals(controller, value))
                return;
            controller = value;
            current = default;
            leaving = default;
            fade = 0;
            bound.Clear();
            behaviours.Clear();
            if (value != null)
                foreach (var (name, first) in value.Parameters)
                    parameters.TryAdd(name, first);
        }
    }

    public float Speed { get; set; } = 1;

    public bool IsUnscaled { get; set; }

    /// <summary>Clips carry the object along from where it stands, instead of setting its place.</summary>
    public bool ApplyRootMotion { get; set; }

    /// <summary>Only `Step` moves time on.</summary>
    public bool IsManual { get; set; }

    /// <summary>What plays now; while blending, the state that is being left.</summary>
    public AnimatorPlay Current
    {
        get
        {
            Begin();
            return IsBlending ? leaving : current;
        }
    }

    /// <summary>The state that is being entered; empty outside a blend.</summary>
    public AnimatorPlay Next => IsBlending ? current : default;

    public bool IsBlending => fade > 0 && leaving.State != null;

    public event Action<ControllerState>? StateEntered;
    public event Action<ControllerState>? StateLeft;

    /// <summary>The same for a text in every run.</summary>
    public static int Hash(string text)
    {
        var hash = 2166136261;
        foreach (var letter in text)
            hash = (hash ^ letter) * 16777619;
        return (int)hash;
    }

    /// <summary>Starts a state at a share of its length. Without a share, a state that already plays goes on.</summary>
    public bool Play(string state, float? at = null) => Enter(state, 0, at);

    /// <summary>Blends into a state over a share of that state's length.</summary>
    public bool CrossFade(string state, float share, float? at = null) =>
        Enter(state, share * (controller?.Find(state)?.Clip?.Length ?? 0), at);

    public bool CrossFadeSeconds(string state, float seconds, float? at = null) => Enter(state, seconds, at);

    public bool HasState(string state) => controller?.Find(state) != null;

    public float GetFloat(string name) => parameters.GetValueOrDefault(name);
    public bool GetBool(string name) => GetFloat(name) != 0;
    public void SetFloat(string name, float value) => parameters[name] = value;
    public void SetBool(string name, bool value) => parameters[name] = value ? 1 : 0;

    public void SetTrigger(string name)
    {
        triggers.Add(name);
        parameters[name] = 1;
    }

    public void ResetTrigger(string name)
    {
        if (triggers.Remove(name))
            parameters[name] = 0;
    }

    /// <summary>Moves on by so many seconds and poses the objects.</summary>
    public void Step(float seconds)
    {
        Begin();
        if (current.State == null)
            return;
        var (entered, left) = (current, leaving);
        current.Advance(seconds * Speed * SpeedOf(current.State));
        if (IsBlending)
        {
            leaving.Advance(seconds * Speed * SpeedOf(leaving.State!));
            fade = Math.Max(0, fade - seconds);
        }
        Pose();
        if (ApplyRootMotion && entered.Clip != null)
            Transform.LocalPosition += Vector3.Transform(ClipBinder.RootWay(TracksOf(entered.Clip), entered.Clip, entered.Time,
                current.Time) * Transform.LocalScale, Transform.LocalRotation);
        var (enteredNow, leftNow) = (current.Time, leaving.Time);
        if (left.Clip != null)
            binder!.CallEvents(left.Clip, left.Time, leftNow, left.Clip.Wrap);
        if (entered.Clip != null)
            binder!.CallEvents(entered.Clip, entered.Time, enteredNow, entered.Clip.Wrap);
        // An event may have started another state and its own blend.
        if (fade <= 0)
            leaving = default;
        TakeTransition();
    }

    protected internal override void Animate()
    {
        if (!IsManual && controller != null)
            Step(IsUnscaled ? Time.UnscaledDelta : Time.Delta);
    }

    private void Begin()
    {
        if (current.State == null && controller is { States.Count: > 0 })
            Enter(controller.States[0], 0, 0);
    }

    private bool Enter(string path, float seconds, float? at)
    {
        // That its controller is missing was told when it was loaded.
        if (controller == null)
            return false;
        if (controller.Find(path) is not ControllerState state)
        {
            Log.Warning($"The animator of '{Name}' has no state '{path}'.");
            return false;
        }
        if (current.State != state || at != null)
            Enter(state, seconds, at ?? 0);
        return true;
    }

    private void Enter(ControllerState state, float seconds, float at)
    {
        var old = current.State;
        // Of a blend that is cut short, the pose that shows more is left: what has hardly begun was never seen.
        var shown = IsBlending && fade * 2 > fadeLength ? leaving : current;
        (leaving, fade, fadeLength) = old != null && seconds > 0 ? (shown, seconds, seconds) : (default, 0f, 0f);
        current = new AnimatorPlay(state, at * (state.Clip?.Length ?? 0));
        if (old != null)
        {
            foreach (var behaviour in BehavioursOf(old))
                behaviour.OnLeave(this, old);
            StateLeft?.Invoke(old);
        }
        foreach (var behaviour in BehavioursOf(state))
            behaviour.OnEnter(this, state);
        StateEntered?.Invoke(state);
    }

    private void Pose()
    {
        binder ??= new ClipBinder(SceneObject);
        binder.Begin();
        // The blend runs evenly from the pose that is left to the pose that is entered.
        var share = fadeLength > 0 ? 1 - fade / fadeLength : 1;
        if (leaving.Clip != null && share < 1)
            binder.Apply(TracksOf(leaving.Clip), leaving.ClipTime, 1 - share, 0, ApplyRootMotion);
        if (current.Clip != null)
            binder.Apply(TracksOf(current.Clip), current.ClipTime, Math.Max(share, 1e-6f), 0, ApplyRootMotion);
    }

    private void TakeTransition()
    {
        if (IsBlending || controller == null || current.State == null)
            return;
        if (!Take(controller.FromAny, isFromAny: true))
            Take(current.State.Transitions, isFromAny: false);
    }

    private bool Take(List<AnimatorTransition> transitions, bool isFromAny)
    {
        foreach (var transition in transitions)
        {
            if (isFromAny && transition.To == current.State!.Name || transition.ExitTime > current.NormalizedTime
                || !AreMet(transition.Conditions)
                || transition.ExitTime == null && transition.Conditions.Count == 0
                || controller!.Find(transition.To) is not ControllerState next)
                continue;
            foreach (var condition in transition.Conditions)
                ResetTrigger(condition.Parameter);
            Enter(next, transition.Duration, 0);
            return true;
        }
        return false;
    }

    private bool AreMet(List<AnimatorCondition> conditions)
    {
        foreach (var (name, test, value) in conditions)
        {
            var now = GetFloat(name);
            if (!(test switch
            {
                AnimatorTest.On => now != 0,
                AnimatorTest.Off => now == 0,
                AnimatorTest.Greater => now > value,
                AnimatorTest.Less => now < value,
                _ => now == value,
            }))
                return false;
        }
        return true;
    }

    private float SpeedOf(ControllerState state) =>
        state.Speed * (state.SpeedParameter != null && parameters.TryGetValue(state.SpeedParameter, out var factor) ? factor : 1);

    private ClipBinder.BoundTrack[] TracksOf(AnimationClip clip) =>
        bound.TryGetValue(clip, out var tracks) ? tracks : bound[clip] = binder!.Bind(clip);

    private StateBehaviour[] BehavioursOf(ControllerState state)
    {
        if (state.Behaviours.Count == 0)
            return [];
        if (!behaviours.TryGetValue(state, out var made))
            behaviours[state] = made = [.. state.Behaviours.Select(StateBehaviour.Make).OfType<StateBehaviour>()];
        return made;
    }
}

/// <summary>A state and how far it has played.</summary>
public struct AnimatorPlay
{
    internal AnimatorPlay(ControllerState state, float time) => (State, Time) = (state, time);

    public ControllerState? State { get; }

    /// <summary>Seconds; loops count on.</summary>
    public float Time { get; private set; }

    public readonly AnimationClip? Clip => State?.Clip;
    public readonly float Length => Clip?.Length ?? 0;
    public readonly float NormalizedTime => Length > 0 ? Time / Length : 1;
    public readonly bool IsLooping => Clip?.Wrap == WrapMode.Loop;
    public readonly int PathHash => State?.PathHash ?? 0;

    internal readonly float ClipTime => Clip == null ? 0 : Clips.Wrap(Time, Length, Clip.Wrap);

    /// <summary>By name or path.</summary>
    public readonly bool IsName(string name) => State != null && (State.Name == name || State.Path == name);

    internal void Advance(float seconds) => Time += seconds;
}
