/*
 * Gives null checks and destruction a form that can be called on a null reference. The attributes
 * carry the result of a check into the compiler's null analysis, so callers need no further test.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Core;

/// <summary>A destroyed object counts as none.</summary>
public static class SceneObjectExtensions
{
    public static bool IsNotNull<T>([NotNullWhen(true)] this T? obj) where T : EngineObject => obj != null;

    public static bool IsAssigned<T>([NotNullWhen(true)] this T? obj) where T : EngineObject => obj != null;

    public static bool IsNull<T>([NotNullWhen(false)] this T? obj) where T : EngineObject => obj == null;

    public static void SafeDestroy<T>(this T? obj) where T : EngineObject
    {
        // Null is skipped, so an owner may call this without checking first.
        if (obj != null)
            EngineObject.Destroy(obj);
    }

    public static void SafeDestroyImmediate<T>(this T? obj) where T : EngineObject
    {
        if (obj != null)
            EngineObject.DestroyNow(obj);
    }
}
