/*
 * Gives whatever the engine can destroy an identity and one path to its end. `Destroy` hands the
 * object to the game loop, with a due time if the delay is positive, while `DestroyNow` calls
 * `Remove` at once. Subclasses carry out the removal there and set the flags that mark its
 * progress.
 */
namespace Zorv.Engine;

/// <summary>
/// Whatever the engine can destroy. A destroyed object equals null: ask with `== null` or `Alive()`, never with `?.`, `??` or `is null`.
/// </summary>
public abstract class EngineObject
{
    private static int lastId;

    public int InstanceId { get; } = Interlocked.Increment(ref lastId);

    public virtual string Name { get; set; } = "";

    public bool IsDestroyed { get; private protected set; }

    /// <summary>Carried out late in the frame.</summary>
    public static void Destroy(EngineObject? obj) => Destroy(obj, 0);

    public static void Destroy(EngineObject? obj, float seconds)
    {
        if (obj == null)
            return;
        if (seconds > 0)
            GameLoop.DestroyLater(obj, Time.Now + seconds);
        else
            GameLoop.DestroyLater(obj, 0);
    }

    public static void DestroyNow(EngineObject? obj)
    {
        if (obj != null)
            obj.Remove();
    }

    internal bool IsDying;

    internal abstract void Remove();

    public static bool operator ==(EngineObject? a, EngineObject? b)
    {
        if (ReferenceEquals(a, b))
            return true;
        // Reached only for two different references, so at most one is null. A destroyed object
        // equals null, yet two different destroyed objects stay unequal, as do a destroyed and a
        // live one.
        return a is null ? b!.IsDestroyed : b is null && a.IsDestroyed;
    }

    public static bool operator !=(EngineObject? a, EngineObject? b) => !(a == b);

    public override bool Equals(object? other) => ReferenceEquals(this, other);

    public override int GetHashCode() => InstanceId;

    public override string ToString() => $"{Name} ({GetType().Name})";
}

public static class EngineObjectExtensions
{
    public static bool Alive([System.Diagnostics.CodeAnalysis.NotNullWhen(true)] this EngineObject? obj) => obj != null;
}
