namespace Zorv.Engine;

/// <summary>Something to be done when a widget reports: code, or a public operation of a component that a template names.</summary>
[Authored]
public sealed class EventCall
{
    private readonly Action? action;

    public EventCall()
    {
    }

    public EventCall(Action action) => this.action = action;

    public EventCall(Component target, string operation, params object?[] parameters)
    {
        Target = target;
        Operation = operation;
        Parameters = parameters;
    }

    public Component? Target { get; set; }

    public string Operation { get; set; } = "";

    public object?[] Parameters { get; set; } = [];

    /// <summary>Removed from its list once it has run.</summary>
    public bool IsOneShot { get; set; }

    public bool Is(Action other) => action == other;

    public void Execute()
    {
        if (action != null)
            action();
        else if (Target != null && !Operations.Call(Target, Operation, Parameters.Length > 0 ? Parameters[0] : null))
            Log.Warning($"{Target.GetType().Name} on '{Target.Name}' has no operation '{Operation}'.");
    }

    public static implicit operator EventCall(Action action) => new(action);
}

public static class EventCalls
{
    /// <summary>One that fails is logged; the others still run. Those that are added meanwhile wait for the next time.</summary>
    public static void Execute(this List<EventCall> calls)
    {
        if (calls.Count == 0)
            return;
        foreach (var call in calls.ToArray())
        {
            if (call.IsOneShot)
                calls.Remove(call);
            try
            {
                call.Execute();
            }
            catch (Exception error)
            {
                Log.Error("After a touch or a tween", error);
            }
        }
    }

    /// <summary>Leaves it as the only one.</summary>
    public static void Set(this List<EventCall> calls, Action action)
    {
        calls.Clear();
        calls.Add(new EventCall(action));
    }

    public static void Add(this List<EventCall> calls, Action action) => calls.Add(new EventCall(action));

    public static bool Remove(this List<EventCall> calls, Action action) => calls.RemoveAll(call => call.Is(action)) > 0;
}
