using System.Collections.Concurrent;
using System.Reflection;

namespace Zorv.Engine;

/// <summary>
/// Operations that clips and templates call by name. Names come from content, so only public ones of the component's own class count. Clips
/// call in the middle of a fight: a call allocates nothing.
/// </summary>
internal static class Operations
{
    private static readonly ConcurrentDictionary<(Type, string), Operation?> Known = [];

    private sealed record Operation(MethodInvoker Method, Type? Argument);

    public static bool Call(Component component, string name, object? argument)
    {
        if (Known.GetOrAdd((component.GetType(), name), static key => Find(key.Item1, key.Item2)) is not Operation operation)
            return false;
        try
        {
            if (operation.Argument is null)
                operation.Method.Invoke(component);
            else
                operation.Method.Invoke(component, Fit(argument, operation.Argument));
        }
        catch (Exception error)
        {
            Log.Error($"{component.GetType().Name}.{name}",
                error is TargetInvocationException { InnerException: Exception inner } ? inner : error);
        }
        return true;
    }

    private static Operation? Find(Type type, string name)
    {
        var method = type.GetMethods(BindingFlags.Instance | BindingFlags.Public)
            .Where(m => m.Name == name && m.GetParameters().Length <= 1 && typeof(Component).IsAssignableFrom(m.DeclaringType)
                && m.DeclaringType != typeof(Component))
            .OrderByDescending(static m => m.GetParameters().Length).FirstOrDefault();
        return method is null ? null
            : new Operation(MethodInvoker.Create(method), method.GetParameters() is [var only] ? only.ParameterType : null);
    }

    private static object? Fit(object? argument, Type type)
    {
        // A clip keeps what has been made of its number or text.
        if (argument is ClipEvent call && type != typeof(ClipEvent))
            return call.Argument = Fit(call.Argument, type);
        return argument == null || type.IsInstanceOfType(argument) ? argument
            : Convert.ChangeType(argument, type, System.Globalization.CultureInfo.InvariantCulture);
    }
}
