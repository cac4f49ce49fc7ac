using System.Collections;

namespace Zorv.Engine;

/// A scripted component: override the hooks it needs, and start step routines on it.
public abstract class Behaviour : Component
{
    internal readonly List<Routine> Routines = [];

    /// Once, before the first frame hook.
    protected virtual void OnStart() { }

    protected virtual void OnFrame() { }

    /// After every frame hook, routine and animation: cameras, spring bones.
    protected virtual void OnLateFrame() { }

    protected virtual void OnPause(bool paused) { }

    protected virtual void OnFocus(bool focused) { }

    protected virtual void OnQuit() { }

    /// Runs a step routine; its first step runs inside this call. It stops when the object is deactivated or destroyed.
    /// On an inactive object it is refused: the answer is a routine that has already ended.
    public Routine StartRoutine(IEnumerator steps)
    {
        if (!IsDestroyed && SceneObject is { ActiveInTree: true })
            return Routine.Start(this, steps);
        Log.Error($"A step routine can't start on {Name} ({GetType().Name}): the object is inactive");
        return Routine.Ended;
    }

    public void StopRoutine(Routine? routine) => routine?.Stop();

    public void StopRoutine(IEnumerator? steps)
    {
        for (var i = Routines.Count - 1; i >= 0; i--)
            if (i < Routines.Count && Routines[i].Runs(steps))
                Routines[i].Stop();
    }

    public void StopRoutines()
    {
        while (Routines.Count > 0)
            Routines[^1].Stop();
    }

    internal override void StopWork() => StopRoutines();

    internal void CallStart() => OnStart();
    internal void CallFrame() => OnFrame();
    internal void CallLateFrame() => OnLateFrame();
    internal void CallPause(bool paused) => OnPause(paused);
    internal void CallFocus(bool focused) => OnFocus(focused);
    internal void CallQuit() => OnQuit();
}
