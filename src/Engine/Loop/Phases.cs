/*
 * Sorts components into the lists that RunStarts, RunFrames, RunAnimations and RunLateFrames work
 * through. Join and Leave keep the lists in step with what takes part. A behaviour waits in
 * starting until RunStarts has called its start hook, and only then joins the frame and late
 * lists; animation doesn't wait for that.
 */
namespace Zorv.Engine;

/// Who takes part in which phase of a frame.
internal static class Phases
{
    /// <summary>
    /// The casts to Behaviour here and below hold because only JoinFrames fills these two lists.
    /// </summary>
    private static readonly HookList frame = new(c => c.FrameSlot, (c, slot) => c.FrameSlot = slot, c => ((Behaviour)c).CallFrame());
    private static readonly HookList late = new(c => c.LateSlot, (c, slot) => c.LateSlot = slot, c => ((Behaviour)c).CallLateFrame());
    private static readonly HookList animate = new(c => c.AnimateSlot, (c, slot) => c.AnimateSlot = slot, c => c.CallAnimate());
    private static readonly List<Behaviour> starting = [];

    public static void Join(Component component)
    {
        if (component.Hooks.Has(Hook.Animate))
            animate.Add(component);
        if (component is not Behaviour behaviour)
            return;
        if (behaviour.IsStarted)
            JoinFrames(behaviour);
        else
            starting.Add(behaviour);
    }

    public static void Leave(Component component)
    {
        animate.Remove(component);
        frame.Remove(component);
        late.Remove(component);
        if (component is Behaviour { IsStarted: false } behaviour)
            starting.Remove(behaviour);
    }

    public static void RunStarts()
    {
        if (starting.Count == 0)
            return;
        // Works on a copy, since start hooks may Join or Leave others. Newcomers wait for the next
        // RunStarts.
        var batch = Lists<Behaviour>.Rent();
        batch.AddRange(starting);
        starting.Clear();
        foreach (var behaviour in batch)
        {
            // One that was switched off meanwhile starts when it runs again.
            if (!behaviour.IsRunning || behaviour.IsStarted)
                continue;
            behaviour.IsStarted = true;
            if (behaviour.Hooks.Has(Hook.Start))
                Guard.Run(behaviour, static b => b.CallStart());
            // The start hook may have switched it off; Join then files it when it comes back.
            if (behaviour.IsRunning)
                JoinFrames(behaviour);
        }
        Lists<Behaviour>.Return(batch);
    }

    public static void RunFrames() => frame.Run();
    public static void RunAnimations() => animate.Run();
    public static void RunLateFrames() => late.Run();

    public static void Reset()
    {
        starting.Clear();
        frame.Clear();
        late.Clear();
        animate.Clear();
    }

    private static void JoinFrames(Behaviour behaviour)
    {
        if (behaviour.Hooks.Has(Hook.Frame))
            frame.Add(behaviour);
        if (behaviour.Hooks.Has(Hook.LateFrame))
            late.Add(behaviour);
    }
}
