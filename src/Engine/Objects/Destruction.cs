namespace Zorv.Engine;

/// Destruction asked for during a frame and carried out at its end.
internal static class Destruction
{
    private static readonly List<EngineObject> due = [];
    private static readonly List<(EngineObject Target, double Time)> delayed = [];

    public static void Later(EngineObject target, float delay)
    {
        if (target.IsDestroyed)
            return;
        if (delay > 0)
            delayed.Add((target, Time.Scaled + delay));
        else
            due.Add(target);
    }

    public static void Run()
    {
        for (var i = delayed.Count - 1; i >= 0; i--)
        {
            if (delayed[i].Time > Time.Scaled)
                continue;
            due.Add(delayed[i].Target);
            delayed.RemoveAt(i);
        }
        // Destruction hooks may ask for more: those go in the same run.
        for (var i = 0; i < due.Count; i++)
            due[i].DestroyNow();
        due.Clear();
    }

    public static void Reset()
    {
        due.Clear();
        delayed.Clear();
    }
}
