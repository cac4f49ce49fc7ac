namespace Zorv.Battles;

/// <summary>Stands on the ground unseen and puts further skill entities there in its time.</summary>
public abstract class SpawningEntity(EntityId id, BattleEntity invoker, int skillId, SkillSlot skillSlot, int duration, int extraCostUsed,
    BattleEntity? skillCommandSelectedTarget, Vec2 skillCommandSelectedPosition) : Entity(id), IEntitySpawnable, IHitCheckCouplingProvider
{
    protected static readonly Vec2 FallbackDirection = new(1, 0);

    private Dictionary<(int Frame, string CouplingId), HitCheckCoupling>? couplingTable;

    public event EventHandler? Expired;

    public int SkillId { get; } = skillId;
    public SkillSlot SkillSlot { get; } = skillSlot;
    public int ExtraCostUsed { get; } = extraCostUsed;
    public BattleEntity Executer { get; } = invoker;

    /// <summary>Frames since the first update.</summary>
    public int Elapsed { get; set; }

    /// <summary>In frames.</summary>
    public int Duration { get; } = duration;

    public bool IsExpired => Elapsed < 0 || Elapsed >= Duration;

    public void Expire() => Elapsed = Duration;

    protected void OnExpired(EventArgs? e = null) => Expired?.Invoke(this, e ?? EventArgs.Empty);

    public BattleEntity? GetSkillCommandSelectedTarget() => skillCommandSelectedTarget;

    public Vec2 GetSkillCommandSelectedPosition() => skillCommandSelectedPosition;

    public abstract void Init(Battle battle, Vec2 position, Vec2? direction = null);

    public abstract void Update(Battle battle);

    // What the spawned entities ask. Each kind answers what its entities can want to know.

    public virtual BattleEntity? FindTarget(SkillEntityValue value) => throw Unanswered("target");

    public virtual List<BattleEntity>? FindTargets(SkillEntityValue value) => throw Unanswered("targets");

    public virtual Vec2 FindSpawnPosition(Battle battle, SkillEntityValue value) => throw Unanswered("spawn position");

    public virtual Vec2 FindSpawnDirection(Battle battle, SkillEntityValue value) => throw Unanswered("spawn direction");

    public virtual Vec2 GetInitialTargetPosition() => Vec2.NegativeInfinity;

    private NotSupportedException Unanswered(string what) => new($"A {GetType().Name} decides no {what} for what it spawns.");

    /// <summary>One for all areas that ask with the same frame and id.</summary>
    public HitCheckCoupling GetHitCheckCoupling(int frame, string couplingId)
    {
        couplingTable ??= [];
        if (!couplingTable.TryGetValue((frame, couplingId), out var coupling))
            couplingTable[(frame, couplingId)] = coupling = new HitCheckCoupling();
        return coupling;
    }

    /// <summary>Draws twice, or not at all without a range. The range is in centimetres.</summary>
    protected static Vec2 DrawOffset(Battle battle, int range)
    {
        if (range == 0)
            return Vec2.Zero;
        var distance = battle.PseudoRandom.Next(0, range) * 0.01f;
        return MathHelper.RotateDegree(new Vec2(distance, 0), battle.PseudoRandom.NextFloat() * 360f);
    }
}
