namespace Zorv.Battles;

/// <summary>An order from outside the simulation. It executes in the frame after the one in which it was issued.</summary>
public abstract class BattleCommand(GroupTag tag) : IEquatable<BattleCommand>
{
    public GroupTag ExecuterTag { get; } = tag;

    /// <summary>0 until the battle takes it in.</summary>
    public int IssuedFrame { get; set; }

    /// <summary>0 until the queue delivers it.</summary>
    public int ExecuteFrame { get; set; }

    public virtual bool Equals(BattleCommand? other) => ReferenceEquals(this, other) || other is not null && SameOrder(other);

    public abstract void Execute(Battle battle);

    public override bool Equals(object? obj) => obj is BattleCommand other && Equals(other);

    public override int GetHashCode() => Hash397.Of((int)ExecuterTag).And(IssuedFrame).And(ExecuteFrame);

    protected bool SameOrder(BattleCommand other) =>
        ExecuterTag == other.ExecuterTag && IssuedFrame == other.IssuedFrame && ExecuteFrame == other.ExecuteFrame;

    public static bool operator ==(BattleCommand? a, BattleCommand? b) => a is null ? b is null : a.Equals(b);

    public static bool operator !=(BattleCommand? a, BattleCommand? b) => !(a == b);
}

/// <summary>A command that carries something: two are equal when what they carry is equal too.</summary>
public abstract class BattleCommand<T>(GroupTag tag) : BattleCommand(tag), IEquatable<T> where T : BattleCommand<T>
{
    public virtual bool Equals(T? other) => ReferenceEquals(this, other) || other is not null && SameOrder(other) && SamePayload(other);

    public override bool Equals(object? obj) => Equals(obj as T);

    public override int GetHashCode() => Hash397.Of(base.GetHashCode()).And(PayloadHash);

    protected abstract bool SamePayload(T other);

    protected abstract int PayloadHash { get; }

    public static bool operator ==(BattleCommand<T>? a, BattleCommand<T>? b) => a is null ? b is null : a.Equals(b as T);

    public static bool operator !=(BattleCommand<T>? a, BattleCommand<T>? b) => !(a == b);
}
