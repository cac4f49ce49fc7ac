/*
 * Finds by reflection which hooks a component type overrides and keeps the answer as flags, one
 * set per type. Component fetches its set in its constructor and asks Has before it runs a hook.
 */
using System.Collections.Concurrent;
using System.Reflection;

namespace Zorv.Engine;

[Flags]
internal enum Hook
{
    /// <summary>
    /// Each name with "On" before it must match a hook method, as Frame does OnFrame; the values
    /// are single bits so that they combine.
    /// </summary>
    Create = 1, Enable = 2, Start = 4, Frame = 8, LateFrame = 16, Animate = 32,
    Disable = 64, Destroy = 128, Pause = 256, Focus = 512, Quit = 1024,
}

/// Which hooks a type overrides, found out once; only those are ever called.
internal sealed class HookSet
{
    private static readonly ConcurrentDictionary<Type, HookSet> all = new();

    private readonly Hook hooks;

    private HookSet(Type type)
    {
        foreach (var hook in Enum.GetValues<Hook>())
        {
            for (var level = type; level != null && level != typeof(Component) && level != typeof(Behaviour); level = level.BaseType)
            {
                // The root check skips a method that merely shares a hook's name, such as an
                // OnFrame declared on a class that isn't a Behaviour.
                if (level.GetMethod("On" + hook, BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.Public | BindingFlags.DeclaredOnly,
                        hook is Hook.Pause or Hook.Focus ? [typeof(bool)] : []) is not { IsVirtual: true } method
                    || method.GetBaseDefinition().DeclaringType is not { } root || (root != typeof(Component) && root != typeof(Behaviour)))
                    continue;
                hooks |= hook;
                break;
            }
        }
    }

    public static HookSet Of(Type type) => all.GetOrAdd(type, static key => new HookSet(key));

    public bool Has(Hook hook) => (hooks & hook) != 0;
}
