using System.Diagnostics.CodeAnalysis;

namespace Zorv.Engine;

/// What the engine owns and can destroy: scene objects, their components and loaded assets.
/// A destroyed object equals null, so compare with `== null` or `.Alive()`, never with `?.`, `??` or `is null`.
public abstract class EngineObject
{
    private static int lastId;

    private bool isDying;

    public int Id { get; } = Interlocked.Increment(ref lastId);

    public virtual string Name { get; set; } = "";

    public bool IsDestroyed { get; private protected set; }

    /// Destroys late in this frame, or after a delay in scaled seconds.
    public void Destroy(float delay = 0) => Destruction.Later(this, delay);

    public void DestroyNow()
    {
        // A destruction hook may ask for its own object again.
        if (IsDestroyed || isDying)
            return;
        isDying = true;
        Dispose();
    }

    /// Frees what the object holds. Runs once.
    protected virtual void Dispose() => IsDestroyed = true;

    public static bool operator ==(EngineObject? left, EngineObject? right) =>
        ReferenceEquals(left, right) || (left is null ? right!.IsDestroyed : right is null && left.IsDestroyed);

    public static bool operator !=(EngineObject? left, EngineObject? right) => !(left == right);

    public override bool Equals(object? other) => ReferenceEquals(this, other);

    public override int GetHashCode() => Id;

    public override string ToString() => $"{Name} ({GetType().Name})";
}

public static class EngineObjectExtensions
{
    /// True when the reference is set and what it refers to has not been destroyed.
    public static bool Alive([NotNullWhen(true)] this EngineObject? reference) => reference is { IsDestroyed: false };
}
