using System.Collections.Concurrent;

namespace Zorv.Engine;

/// Runs the frames. The window's loop, or a test, calls Step; everything else happens inside it, in a fixed order.
public static class GameLoop
{
    private static readonly ConcurrentQueue<Action> posted = new();
    private static double fixedDebt;

    /// Reads the machine's input; called first in a frame, before the clocks move.
    public static event Action? ReadingInput;

    /// Called for each fixed step while physics are switched on.
    public static event Action? FixedStep;

    /// Draws the frame.
    public static event Action? Drawing;

    public static bool IsPhysicsOn { get; set; } = true;

    public static bool IsPaused { get; private set; }
    public static bool IsFocused { get; private set; } = true;

    /// Set once the program is asked to end; the window's loop stops then.
    public static bool IsQuitting { get; private set; }

    /// Hands work from any thread to the main thread; it runs at the start of the next frame.
    public static void Post(Action work) => posted.Enqueue(work);

    public static void Step()
    {
        RunPosted();
        Call(ReadingInput);
        Time.Tick();
        RunFixedSteps();
        Phases.RunStarts();
        Phases.RunFrames();
        Routine.RunDue();
        Phases.RunAnimations();
        // What this frame made starts before it is first drawn.
        Phases.RunStarts();
        Phases.RunLateFrames();
        Destruction.Run();
        Call(Drawing);
        Routine.RunEndOfFrame();
        Destruction.Run();
    }

    public static void SetPaused(bool paused)
    {
        if (IsPaused == paused)
            return;
        IsPaused = paused;
        foreach (var behaviour in SceneObject.FindAll<Behaviour>())
            if (behaviour.Hooks.Has(Hook.Pause))
                Guard.Run(behaviour, b => b.CallPause(paused));
    }

    public static void SetFocused(bool focused)
    {
        if (IsFocused == focused)
            return;
        IsFocused = focused;
        foreach (var behaviour in SceneObject.FindAll<Behaviour>())
            if (behaviour.Hooks.Has(Hook.Focus))
                Guard.Run(behaviour, b => b.CallFocus(focused));
    }

    public static void Quit()
    {
        if (IsQuitting)
            return;
        IsQuitting = true;
        foreach (var behaviour in SceneObject.FindAll<Behaviour>())
            if (behaviour.Hooks.Has(Hook.Quit))
                Guard.Run(behaviour, static b => b.CallQuit());
    }

    /// Runs what other threads handed over. Also for whoever must block the main thread until such work is done.
    public static void RunPosted()
    {
        // Work that posts again waits for the next frame, so that a frame always ends.
        for (var count = posted.Count; count > 0 && posted.TryDequeue(out var work); count--)
            Call(work);
    }

    /// Destroys everything and sets all clocks to zero: for tests, which each begin with an empty world.
    public static void Reset()
    {
        Scene.Reset();
        posted.Clear();
        Destruction.Reset();
        Routine.Reset();
        Phases.Reset();
        SceneObject.Reset();
        Time.Reset();
        fixedDebt = 0;
        ReadingInput = FixedStep = Drawing = null;
        (IsPhysicsOn, IsPaused, IsFocused, IsQuitting) = (true, false, true, false);
    }

    private static void RunFixedSteps()
    {
        if (!IsPhysicsOn || FixedStep == null || Time.FixedStep <= 0)
            return;
        fixedDebt += Time.Delta;
        for (; fixedDebt >= Time.FixedStep; fixedDebt -= Time.FixedStep)
            Call(FixedStep);
    }

    private static void Call(Action? work)
    {
        try
        {
            work?.Invoke();
        }
        catch (Exception error)
        {
            Log.Error(error, "The game loop");
        }
    }
}
