using System.Collections;
using System.Collections.Concurrent;

namespace Zorv.Engine;

/// <summary>
/// Late hooks run in this order, whichever component was switched on first: each stage builds on what those before it have placed.
/// </summary>
public enum LateStage
{
    Figures,
    Camera,
    Shake,

    /// <summary>What stands where the camera sees something.</summary>
    Followers,
}

/// <summary>A component that the engine calls. Only the hooks that a class overrides are called.</summary>
public abstract class Behaviour : Component
{
    private readonly Hooks hooks;
    private bool enabled = true;
    private bool created;
    private bool running;
    private bool isSleeping;
    internal bool Started;
    internal int LiveRoutines;

    protected Behaviour() => hooks = HooksOf(GetType());

    public bool Enabled
    {
        get => enabled;
        set
        {
            if (enabled == value)
                return;
            enabled = value;
            if (created)
                RefreshRunning();
        }
    }

    public bool ActiveAndEnabled => running;

    /// <summary>The component has ended, after its own hooks. Services let go of it here.</summary>
    public event Action? Destroyed;

    /// <summary>
    /// While nothing plays, `Animate` and `LateUpdate` aren't called: most that could play does not, in most frames. Whatever starts
    /// something wakes it.
    /// </summary>
    protected internal void Sleep(bool isAsleep = true)
    {
        if (!Started || isSleeping == isAsleep)
            return;
        isSleeping = isAsleep;
        GameLoop.Sleep(this, isAsleep);
    }

    internal bool Has(Hooks hook) => (hooks & hook) != 0;

    /// <summary>When in the frame `LateUpdate` comes.</summary>
    protected internal virtual LateStage LateStage => LateStage.Figures;

    /// <summary>Once, before anything else; on an inactive object it waits for the first activation.</summary>
    protected internal virtual void OnCreate()
    {
    }

    protected internal virtual void OnEnable()
    {
    }

    /// <summary>Once, before the first frame hook.</summary>
    protected internal virtual void OnStart()
    {
    }

    protected internal virtual void Update()
    {
    }

    /// <summary>After the step routines of a frame: clips, skeletons, particles.</summary>
    protected internal virtual void Animate()
    {
    }

    protected internal virtual void LateUpdate()
    {
    }

    /// <summary>In steps of `Time.FixedDelta`, while physics is switched on.</summary>
    protected internal virtual void FixedUpdate()
    {
    }

    protected internal virtual void OnDisable()
    {
    }

    protected internal virtual void OnDestroy()
    {
    }

    protected internal virtual void OnPause(bool paused)
    {
    }

    protected internal virtual void OnFocus(bool focused)
    {
    }

    protected internal virtual void OnQuit()
    {
    }

    /// <summary>The first step runs inside this call. Refused on an inactive object.</summary>
    public Routine? StartRoutine(IEnumerator body)
    {
        if (IsDying || !SceneObject.Alive() || !SceneObject.ActiveInHierarchy)
        {
            Log.Warning($"A routine can't start on the inactive object '{Name}'.");
            return null;
        }
        return GameLoop.Routines.Start(this, body);
    }

    public void StopRoutine(Routine? routine)
    {
        if (routine != null)
            GameLoop.Routines.Stop(routine);
    }

    public void StopAllRoutines() => GameLoop.Routines.StopAll(this);

    internal override void ActiveChanged()
    {
        if (SceneObject.ActiveInHierarchy && !created)
        {
            created = true;
            if (Has(Hooks.Create))
                GameLoop.Guard(this, static b => b.OnCreate());
        }
        if (created)
            RefreshRunning();
        if (!SceneObject.ActiveInHierarchy)
            GameLoop.Routines.StopAll(this);
    }

    private void RefreshRunning()
    {
        var run = enabled && SceneObject.ActiveInHierarchy && !IsDying;
        if (run == running)
            return;
        running = run;
        if (run)
        {
            isSleeping = false;
            GameLoop.Add(this);
            if (Has(Hooks.Enable))
                GameLoop.Guard(this, static b => b.OnEnable());
        }
        else
        {
            GameLoop.Drop(this);
            if (Has(Hooks.Disable))
                GameLoop.Guard(this, static b => b.OnDisable());
        }
    }

    internal override void End()
    {
        GameLoop.Routines.StopAll(this);
        enabled = false;
        if (created)
        {
            RefreshRunning();
            if (Has(Hooks.Destroy))
                GameLoop.Guard(this, static b => b.OnDestroy());
        }
        if (Destroyed != null)
            GameLoop.Guard(this, static b => b.Destroyed!());
    }

    [Flags]
    internal enum Hooks
    {
        Create = 1, Enable = 2, Start = 4, Update = 8, LateUpdate = 16, FixedUpdate = 32, Disable = 64, Destroy = 128,
        Pause = 256, Focus = 512, Quit = 1024, Animate = 2048,
    }

    private static readonly ConcurrentDictionary<Type, Hooks> Known = [];

    private static readonly (string Name, Hooks Hook)[] Names =
    [
        (nameof(OnCreate), Hooks.Create), (nameof(OnEnable), Hooks.Enable), (nameof(OnStart), Hooks.Start), (nameof(Update), Hooks.Update),
        (nameof(LateUpdate), Hooks.LateUpdate), (nameof(FixedUpdate), Hooks.FixedUpdate), (nameof(OnDisable), Hooks.Disable),
        (nameof(OnDestroy), Hooks.Destroy), (nameof(OnPause), Hooks.Pause), (nameof(OnFocus), Hooks.Focus), (nameof(OnQuit), Hooks.Quit),
        (nameof(Animate), Hooks.Animate),
    ];

    private static Hooks HooksOf(Type type) => Known.GetOrAdd(type, static type =>
    {
        Hooks found = 0;
        foreach (var method in type.GetMethods(
            System.Reflection.BindingFlags.Instance | System.Reflection.BindingFlags.Public | System.Reflection.BindingFlags.NonPublic))
            if (method.IsVirtual && method.DeclaringType != typeof(Behaviour)
                && method.GetBaseDefinition().DeclaringType == typeof(Behaviour))
                foreach (var (name, hook) in Names)
                    if (method.Name == name)
                        found |= hook;
        return found;
    });
}
