using System.Collections.Concurrent;
using System.Reflection;

namespace Zorv.Engine;

/// <summary>
/// Operations that clips and templates call by name. Names come from content, so only public ones of the component's own class count.
/// </summary>
internal static class Operations
{
    private static readonly ConcurrentDictionary<(Type, string), MethodInfo?> Known = [];

    public static bool Call(Component component, string name, object? argument)
    {
        var method = Known.GetOrAdd((component.GetType(), name), static key =>
            key.Item1.GetMethods(BindingFlags.Instance | BindingFlags.Public)
                .Where(m => m.Name == key.Item2 && m.GetParameters().Length <= 1 && typeof(Component).IsAssignableFrom(m.DeclaringType) && m.DeclaringType != typeof(Component))
                .OrderByDescending(m => m.GetParameters().Length).FirstOrDefault());
        if (method == null)
            return false;
        try
        {
            var parameters = method.GetParameters();
            method.Invoke(component, parameters.Length == 0 ? null : [Fit(argument, parameters[0].ParameterType)]);
        }
        catch (Exception error)
        {
            Log.Error($"{component.GetType().Name}.{name}", error.InnerException ?? error);
        }
        return true;
    }

    private static object? Fit(object? argument, Type type) => argument is ClipEvent call && type != typeof(ClipEvent) ? Fit(call.Argument, type)
        : argument == null || type.IsInstanceOfType(argument)
        ? argument
        : Convert.ChangeType(argument, type, System.Globalization.CultureInfo.InvariantCulture);
}
