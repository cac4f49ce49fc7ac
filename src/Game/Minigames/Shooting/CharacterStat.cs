/*
 * Keeps a fighter's numbers, taken from his table row, and lets them change during play. Each
 * `Stat` works out its value when it is read. `CharacterStat.Change` picks the stat by its type
 * and hands the amounts to `AddStat` and `MultiplayStat`, which call the stat's listeners. Move
 * speed and shot time have listeners that carry the new value to the agent and the animation
 * controller; the constructor already runs them, so the fighter must have both before his stats
 * are made.
 */
namespace Zorv.MinigameShooting;

/// <summary>Each name but `Hp` is also that of a stat; `Hp` stands for the hit points that are left.</summary>
public enum StatType
{
    AttackPower,
    DefensePower,
    MoveSpeed,
    AttackRange,
    CriticalRate,
    CriticalDamageRate,
    ShotTime,
    Hp,
}

/// <summary>A value with what was added to it, and the rate on both. Rates add up: twice 10 % are 120 %.</summary>
public abstract class Stat<T>(T start)
{
    private Action? onChanged;

    public T Base { get; set; } = start;

    /// <summary>
    /// For the value types used here `T?` is plain `T`, so this starts at the type's default and
    /// not at null.
    /// </summary>
    public T? Add { get; set; }

    public BasisPoint Rate { get; set; } = BasisPoint.One;

    /// <summary>
    /// Base 100, 20 added and a rate of 110 % give (100 + 20) × 1.1 = 132.
    /// </summary>
    public virtual T Current => Multiply(Sum(Base, Add!), Rate);

    /// <summary>A listener that is added hears of the value at once.</summary>
    public Action? OnChanged
    {
        get => onChanged;
        set
        {
            // `+=` stores the old and new listeners combined, so adding a second one runs the
            // first again too.
            onChanged = value;
            value?.Invoke();
        }
    }

    protected abstract T Sum(T a, T b);

    protected abstract T Multiply(T a, BasisPoint b);

    public void AddStat(T value)
    {
        Add = Sum(Add!, value);
        onChanged?.Invoke();
    }

    public void MultiplayStat(BasisPoint value)
    {
        Rate += value;
        onChanged?.Invoke();
    }
}

public class Stat(long value) : Stat<long>(value)
{
    protected override long Sum(long a, long b) => a + b;

    protected override long Multiply(long a, BasisPoint b) => a * b;
}

public sealed class CentiMeterStat(long value) : Stat(value)
{
    public float Meters => MathHelper.ToMeter(Current);
}

public sealed class MilliSecondStat(long value) : Stat(value)
{
    /// <summary>
    /// The float divisor keeps the fraction: 1500 gives 1.5.
    /// </summary>
    public float Seconds => Current / 1000f;
}

public sealed class BasisStat(long value) : Stat<BasisPoint>(new BasisPoint(value))
{
    protected override BasisPoint Sum(BasisPoint a, BasisPoint b) => a + b;

    protected override BasisPoint Multiply(BasisPoint a, BasisPoint b) => a * b;
}

/// <summary>What a fighter can do, from his row of the table.</summary>
public sealed class CharacterStat
{
    public CharacterStat(Character character, MiniGameShootingCharacterExcel row)
    {
        MaxHp = new(row.MaxHP);
        // Taken once: later changes to `MaxHp` leave it alone. At 0 or less the state machine lets
        // the fighter die.
        Hp = MaxHp.Current;
        AttackPower = new(row.AttackPower);
        AttackRange = new(row.AttackRange);
        DefensePower = new(row.DefensePower);
        MoveSpeed = new(row.MoveSpeed);
        CriticalRate = new(row.CriticalRate);
        CriticalDamageRate = new(row.CriticalDamageRate);
        ShotTime = new(row.ShotTime);
        MoveSpeed.OnChanged += () => character.Agent.Speed = MoveSpeed.Meters;
        // Hands over the seconds itself, since `character.Stat` can't yet be relied on to hold
        // this object while the constructor runs.
        ShotTime.OnChanged += () => character.AnimationController.SetAnimationTime(AnimatorState.Attack, ShotTime.Seconds);
    }

    public Stat MaxHp { get; }

    public long Hp { get; set; }

    public Stat AttackPower { get; }

    public Stat DefensePower { get; }

    public CentiMeterStat MoveSpeed { get; }

    public CentiMeterStat AttackRange { get; }

    public BasisStat CriticalRate { get; }

    public BasisStat CriticalDamageRate { get; }

    public MilliSecondStat ShotTime { get; }

    /// <summary>
    /// `add` is in the stat's own unit: 200 on `ShotTime` is 0.2 seconds before the rate. `Hp` has
    /// no case and changes nothing.
    /// </summary>
    public void Change(StatType type, long add, long multiply)
    {
        switch (type)
        {
            case StatType.AttackPower:
                Change(AttackPower, add, multiply);
                break;
            case StatType.DefensePower:
                Change(DefensePower, add, multiply);
                break;
            case StatType.MoveSpeed:
                Change(MoveSpeed, add, multiply);
                break;
            case StatType.AttackRange:
                Change(AttackRange, add, multiply);
                break;
            case StatType.ShotTime:
                Change(ShotTime, add, multiply);
                break;
            case StatType.CriticalRate:
                Change(CriticalRate, new BasisPoint(add), multiply);
                break;
            case StatType.CriticalDamageRate:
                Change(CriticalDamageRate, new BasisPoint(add), multiply);
                break;
        }
    }

    private static void Change<T>(Stat<T> stat, T add, long multiply)
    {
        // Zero means no change and calls no listener. When both parts are given, listeners run
        // twice, first with the addition alone.
        if (!EqualityComparer<T>.Default.Equals(add, default))
            stat.AddStat(add);
        if (multiply != 0)
            stat.MultiplayStat(new BasisPoint(multiply));
    }
}
