/*
 * Drives the game by a call to Frame for each frame, on behaviours kept in hook lists by the hooks
 * they have. Add puts a behaviour that hasn't started into Starting; Start then runs its start
 * hook and passes it back to Add, which now files it under its frame hooks, and Drop takes it out
 * again. Exceptions from hooks and listeners are caught and logged, so that a frame goes on.
 * Objects to be destroyed wait in Dying until Bury finds them due. Quit only raises a flag; Close
 * is what tells behaviours and listeners of the end.
 */
namespace Zorv.Engine;

/// <summary>
/// One frame after another, always in the same order: results of other threads, input, clocks, physics steps, start and
/// frame hooks, step routines, animation, late hooks, destruction, drawing, routines that wait for the frame's end.
/// </summary>
public static class GameLoop
{
    /// <summary>
    /// Caps what a stall adds to the clocks, and so the physics steps that follow: at scale 1 and
    /// steps of 0.02 s, a frame of 2 s counts as 1/3 s and gives at most 17 steps.
    /// </summary>
    private const float LongestFrame = 1 / 3f;

    private static readonly HookList Starting = new(), Frames = new(), Animations = new(), Steps = new();
    /// <summary>
    /// Indexed by a behaviour's LateStage, so its values must stay within 0 to 3. A lower stage
    /// runs entirely before the next.
    /// </summary>
    private static readonly HookList[] LateFrames = [new(), new(), new(), new()];
    /// <summary>
    /// At is a moment on the scaled clock Time.Now, so a delayed destruction stands still while
    /// Time.Scale is 0.
    /// </summary>
    private static readonly List<(EngineObject Obj, float At)> Dying = [];
    /// <summary>
    /// Scaled time not yet used up by physics steps, carried into the next frame.
    /// </summary>
    private static float stepRest;
    /// <summary>
    /// In milliseconds of Environment.TickCount64, which Time.Scale doesn't touch. A later Hurry
    /// replaces it, even with an earlier end; Hurry(0) ends the haste.
    /// </summary>
    private static long hurriedUntil;

    private static readonly Action FindContacts = Physics.FindContacts, DispatchTouches = InterfaceInput.Dispatch,
        RefreshInterface = Interface.Refresh;

    public static RoutineRunner Routines { get; } = new();

    public static bool PhysicsEnabled { get; set; }

    /// <summary>Polled before the clocks move.</summary>
    public static event Action? ReadInput;

    /// <summary>Animators, clips, timelines, skeletons and particles, after the step routines.</summary>
    public static event Action? Animate;

    public static event Action? Draw;

    public static event Action? Quitting;

    public static bool QuitRequested { get; private set; }

    /// <summary>
    /// Somebody waits for the end of many small steps: until then, or for so many seconds, drawing takes the smaller part of the time.
    /// </summary>
    public static void Hurry(double seconds) => hurriedUntil = Environment.TickCount64 + (long)(seconds * 1000);

    public static bool IsHurried => Environment.TickCount64 < hurriedUntil;

    public static void Quit() => QuitRequested = true;

    public static void Frame(float delta, bool isDrawn = true)
    {
        // Posted results run before anything else, so hooks of this frame already see them.
        MainThread.Run();
        Guard(ReadInput);
        Input.BeginFrame();
        Time.Advance(Math.Clamp(delta, 0, LongestFrame));
        RunPhysics();
        Guard(DispatchTouches);
        // Comes before the frame hooks, so that a behaviour started here gets its first Update in
        // the same frame. One added during this pass waits for the second pass below, and gets its
        // first Update in the next frame.
        Starting.Run<StartHook>();
        Frames.Run<UpdateHook>();
        Routines.Run();
        Animations.Run<AnimateHook>();
        Guard(Animate);
        // What this frame made starts before it is first drawn.
        Starting.Run<StartHook>();
        foreach (var stage in LateFrames)
            stage.Run<LateHook>();
        SoundOutput.Advance(Time.UnscaledDelta);
        // Before drawing, so that what is due is gone from the picture; the second call takes what
        // the drawing and the end-of-frame routines gave up.
        Bury();
        Guard(RefreshInterface);
        if (isDrawn)
            Guard(Draw);
        Routines.EndFrame();
        Bury();
    }

    private static void RunPhysics()
    {
        if (!PhysicsEnabled)
            return;
        // Steps have a fixed length whatever the frame rate. With FixedDelta 0.02 and a Delta of
        // 0.05, two steps run and about 0.01 stays for the next frame; a Delta of 0.005 may give
        // none.
        for (stepRest += Time.Delta; stepRest >= Time.FixedDelta; stepRest -= Time.FixedDelta)
        {
            Steps.Run<StepHook>();
            Guard(FindContacts);
        }
    }

    private static void Start(Behaviour behaviour)
    {
        Starting.Remove(behaviour);
        // Set before the hook runs: if OnStart switches the behaviour off and on, Add must file it
        // under its frame hooks and not under Starting again. A hook that throws still counts as
        // started.
        behaviour.Started = true;
        if (behaviour.Has(Behaviour.Hooks.Start))
            Guard(behaviour, static b => b.OnStart());
        // OnStart may have switched it off. If it is in the lists already, adding it again changes
        // nothing, as HookList ignores duplicates.
        if (behaviour.ActiveAndEnabled)
            Add(behaviour);
    }

    /// <summary>Frame hooks begin only after the start hook.</summary>
    internal static void Add(Behaviour behaviour)
    {
        if (!behaviour.Started)
        {
            Starting.Add(behaviour);
            return;
        }
        if (behaviour.Has(Behaviour.Hooks.Update))
            Frames.Add(behaviour);
        if (behaviour.Has(Behaviour.Hooks.Animate))
            Animations.Add(behaviour);
        if (behaviour.Has(Behaviour.Hooks.LateUpdate))
            LateFrames[(int)behaviour.LateStage].Add(behaviour);
        if (behaviour.Has(Behaviour.Hooks.FixedUpdate))
            Steps.Add(behaviour);
    }

    /// <summary>
    /// Touches just the animation and late lists; Update and FixedUpdate go on. A behaviour that is
    /// in neither list is passed over, and one that is dropped and added again comes back awake.
    /// </summary>
    internal static void Sleep(Behaviour behaviour, bool isAsleep)
    {
        if (behaviour.Has(Behaviour.Hooks.Animate))
            Animations.Sleep(behaviour, isAsleep);
        if (behaviour.Has(Behaviour.Hooks.LateUpdate))
            LateFrames[(int)behaviour.LateStage].Sleep(behaviour, isAsleep);
    }

    internal static void Drop(Behaviour behaviour)
    {
        Starting.Remove(behaviour);
        // Until it has started, a behaviour stands in no list but Starting.
        if (!behaviour.Started)
            return;
        Frames.Remove(behaviour);
        Animations.Remove(behaviour);
        // Finds it only under the stage it was added with, so LateStage must not change between
        // Add and Drop.
        LateFrames[(int)behaviour.LateStage].Remove(behaviour);
        Steps.Remove(behaviour);
    }

    /// <summary>A hook that fails is logged; the others go on.</summary>
    internal static void Guard(Behaviour behaviour, Action<Behaviour> hook)
    {
        try
        {
            hook(behaviour);
        }
        catch (Exception error)
        {
            Tell(behaviour, error);
        }
    }

    internal static void Tell(Behaviour behaviour, Exception error) =>
        Log.Error($"{behaviour.GetType().Name} on '{behaviour.Name}'", error);

    /// <summary>
    /// One try covers the whole event: a listener that throws keeps those after it from being
    /// called this time.
    /// </summary>
    private static void Guard(Action? listeners)
    {
        try
        {
            listeners?.Invoke();
        }
        catch (Exception error)
        {
            Log.Error("A listener of the game loop", error);
        }
    }

    internal static void DestroyLater(EngineObject obj, float at) => Dying.Add((obj, at));

    private static void Bury()
    {
        // Count is read anew on each turn, so what Remove adds through DestroyLater is looked at
        // in the same pass.
        for (var i = 0; i < Dying.Count; i++)
        {
            var (obj, at) = Dying[i];
            // An entry whose object is already gone is dropped without waiting for its time.
            if (at > Time.Now && obj != null)
                continue;
            // Taken out before Remove runs, and the index steps back because the next entry slides
            // into this place.
            Dying.RemoveAt(i--);
            if (obj != null)
                obj.Remove();
        }
    }

    /// <summary>The application went to or came from the background.</summary>
    public static void Pause(bool paused) => Tell(Behaviour.Hooks.Pause, behaviour => behaviour.OnPause(paused));

    public static void Focus(bool focused) => Tell(Behaviour.Hooks.Focus, behaviour => behaviour.OnFocus(focused));

    /// <summary>Ends everything, in order, before the process ends.</summary>
    public static void Close()
    {
        Tell(Behaviour.Hooks.Quit, static behaviour => behaviour.OnQuit());
        Guard(Quitting);
    }

    /// <summary>
    /// Searches the scenes instead of keeping lists, as these calls are rare beside the frame
    /// hooks. Each behaviour is guarded by itself.
    /// </summary>
    private static void Tell(Behaviour.Hooks hook, Action<Behaviour> call)
    {
        foreach (var behaviour in Scenes.FindAll<Behaviour>())
            if (behaviour.Has(hook))
                Guard(behaviour, call);
    }

    /// <summary>
    /// The hooks are structs so that the runtime compiles HookList.Run separately for each and
    /// calls the hook directly, without a delegate.
    /// </summary>
    private readonly struct StartHook : IHook
    {
        public static void Call(Behaviour behaviour) => Start(behaviour);
    }

    private readonly struct UpdateHook : IHook
    {
        public static void Call(Behaviour behaviour) => behaviour.Update();
    }

    private readonly struct AnimateHook : IHook
    {
        public static void Call(Behaviour behaviour) => behaviour.Animate();
    }

    private readonly struct LateHook : IHook
    {
        public static void Call(Behaviour behaviour) => behaviour.LateUpdate();
    }

    private readonly struct StepHook : IHook
    {
        public static void Call(Behaviour behaviour) => behaviour.FixedUpdate();
    }

    /// <summary>An empty world, for tests that start anew.</summary>
    public static void Reset()
    {
        Scenes.Reset();
        Routines.Reset();
        Physics.Reset();
        Navigation.Reset();
        SoundOutput.Reset();
        Input.Reset();
        AssetLoader.Reset();
        SoundListener.Reset();
        InterfaceInput.Reset();
        Interface.Reset();
        InterfaceRenderer.Reset();
        MainThread.Reset();
        Time.Reset();
        Dying.Clear();
        // Leftover time would otherwise bring the first physics step of the new world too early.
        stepRest = 0;
        hurriedUntil = 0;
        PhysicsEnabled = false;
        QuitRequested = false;
    }
}
