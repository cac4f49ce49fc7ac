/*
 * Counts reloads, spent rounds, hits and skill uses so that a lasting effect can end after a given
 * number of them. Each counter attaches to the events of a character or of the battle in its
 * constructor, raises Count in its handlers and detaches in Stop. Until Stop is called the event
 * source keeps the counter alive and counting. Count is meant to be read from outside, while
 * HitCounter also calls back by itself. Nothing sets Count back, so a fresh count takes a new
 * counter.
 */
namespace Zorv.Battles;

/// <summary>Counts, from its creation on, what an end condition asks about. Once stopped it leaves no listener behind.</summary>
internal abstract class ConditionCounter
{
    public long Count { get; protected set; }

    public abstract void Stop();
}

internal sealed class ReloadCounter : ConditionCounter
{
    private readonly Character owner;

    public ReloadCounter(Character owner)
    {
        this.owner = owner;
        owner.AmmoReloaded += OnReloaded;
    }

    public override void Stop() => owner.AmmoReloaded -= OnReloaded;

    private void OnReloaded(object? sender, EventArgs e) => Count++;
}

/// <summary>Rounds spent; a reload doesn't take any back.</summary>
internal sealed class AmmoCounter : ConditionCounter
{
    private readonly Character owner;

    public AmmoCounter(Character owner)
    {
        this.owner = owner;
        owner.BulletCountChanged += OnBulletCountChanged;
    }

    public override void Stop() => owner.BulletCountChanged -= OnBulletCountChanged;

    /// <summary>
    /// From 10 rounds to 7 adds 3; from 7 up to 30 would be -23 and adds 0.
    /// </summary>
    private void OnBulletCountChanged(object? sender, CharacterBulletCountChangedEventArgs e) =>
        Count += Math.Max(0, e.PreviousCount - e.CurrentCount);
}

/// <summary>
/// Targets hit, each once a frame, from the owner's next shot on: what was in the air before doesn't count, nor do periodic hits.
/// </summary>
internal sealed class AmmoHitCounter : ConditionCounter
{
    private readonly Character owner;
    private readonly Battle battle;
    /// <summary>
    /// Targets already counted in lastFrame. The set is emptied at the first hit of another frame,
    /// not at every frame change.
    /// </summary>
    private readonly HashSet<EntityId> hitInFrame = [];
    private int lastFrame = -1;

    public AmmoHitCounter(Character owner)
    {
        this.owner = owner;
        battle = owner.BattleCache;
        battle.ProjectileSpawned += OnProjectileSpawned;
        battle.NormalAttackSpawned += OnNormalAttackSpawned;
    }

    /// <summary>
    /// Works in both phases: before the first shot only the spawn listeners are attached,
    /// afterwards only the hit listener. Detaching what isn't attached does nothing.
    /// </summary>
    public override void Stop()
    {
        StopWaitingForShot();
        battle.LogicEffectProcessor.LogicEffectHit -= OnHit;
    }

    private void StopWaitingForShot()
    {
        battle.ProjectileSpawned -= OnProjectileSpawned;
        battle.NormalAttackSpawned -= OnNormalAttackSpawned;
    }

    private void OnProjectileSpawned(object? sender, ProjectileSpawnedEventArgs e) => StartWith(e.InvokerId);

    private void OnNormalAttackSpawned(object? sender, NormalAttackSpawnedEventArgs e) => StartWith(e.InvokerId);

    private void StartWith(EntityId invokerId)
    {
        if (invokerId != owner.EntityId)
            return;
        // The spawn listeners go before the hit listener comes, so that a second shot can't attach
        // OnHit again. Stop takes off just one subscription, and another would live on.
        StopWaitingForShot();
        battle.LogicEffectProcessor.LogicEffectHit += OnHit;
    }

    private void OnHit(object? sender, LogicEffectHitEventArgs e)
    {
        // DotAbility.Apply gives its effects the number of the hit, which starts at 1 for a
        // counted one; 0 is left for direct hits.
        if (e.AttackerId != owner.EntityId || e.DotIndex != 0)
            return;
        if (lastFrame != battle.CurrentFrame)
            hitInFrame.Clear();
        lastFrame = battle.CurrentFrame;
        // Two targets struck in frame 50, one of them twice, add 2. The same target struck again
        // in frame 51 adds 1 more.
        if (hitInFrame.Add(e.TargetId))
            Count++;
    }
}

/// <summary>Attacks taken from skills of the given types, whether or not they hit. Tells at once when the limit is reached.</summary>
internal sealed class HitCounter : ConditionCounter
{
    private readonly Character owner;
    private readonly HashSet<SkillType> skillTypes;
    private readonly int limit;
    private readonly Action onLimit;

    public HitCounter(Character owner, HashSet<SkillType> skillTypes, int limit, Action onLimit)
    {
        this.owner = owner;
        this.skillTypes = skillTypes;
        this.limit = limit;
        this.onLimit = onLimit;
        owner.BattleCache.LogicEffectProcessor.LogicEffectHit += OnHit;
    }

    public override void Stop() => owner.BattleCache.LogicEffectProcessor.LogicEffectHit -= OnHit;

    private void OnHit(object? sender, LogicEffectHitEventArgs e)
    {
        // An attacker that can't be found isn't counted, because the type of the skill is looked
        // up through him.
        if (e.TargetId != owner.EntityId || e.Category != LogicEffectCategory.Attack
            || owner.BattleCache.FindBattleEntity(e.AttackerId) is not BattleEntity attacker)
            return;
        var slot = attacker.FindSkillSlot(e.SkillId, attacker is Character { IsFormConversed: true });
        // With a limit of 3 the third matching attack calls onLimit. So does every later one until
        // Stop is called, so the callback should stop this counter or bear repeated calls.
        if (skillTypes.Contains(SkillService.GetSkillType(slot)) && ++Count >= limit)
            onLimit();
    }
}

/// <summary>EX skills that the owner starts. Entities without actions never count any.</summary>
internal sealed class ExSkillCounter : ConditionCounter
{
    private readonly BattleEntity? owner;

    public ExSkillCounter(BattleEntity? owner)
    {
        this.owner = owner;
        if (owner is Character character)
            character.ActionChanged += OnActionChanged;
        else if (owner is SkillActor actor)
            actor.ActionChanged += OnActionChanged;
    }

    /// <summary>
    /// Repeats the type tests of the constructor; the owner can't change in between, so the same
    /// branch is taken. A null owner passes both.
    /// </summary>
    public override void Stop()
    {
        if (owner is Character character)
            character.ActionChanged -= OnActionChanged;
        else if (owner is SkillActor actor)
            actor.ActionChanged -= OnActionChanged;
    }

    private void OnActionChanged(object? sender, ActionChangedEventArgs e)
    {
        // Only the start of an action counts, so other changes during the same EX skill don't add
        // to it.
        if (e.IsActionStartedEvent && HeroService.IsExSkillUseBehavior(e.Behavior))
            Count++;
    }
}
