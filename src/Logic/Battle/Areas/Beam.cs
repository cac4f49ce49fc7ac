/*
 * Simulates a beam as an oriented box that is rebuilt on each Update from its start, its
 * destination and the progress of its phase. Update finds what the box touches, shortens a beam
 * that doesn't pierce, applies the abilities due in that frame and, at full progress, lets
 * EndPhase release splashes and chained beams and move to the next phase. Start and destination
 * follow entities where the value asks for it and otherwise stay as found at creation. Chained
 * beams are spawned by a coroutine and inherit the ids in HitHeroes, which lets a chain prefer
 * fresh targets.
 */
using System.Collections;

namespace Zorv.Battles;

/// <summary>
/// A box that grows from its start to its destination, stays, and shrinks away. It works on all that it reaches, and can release areas
/// and further beams at the end of each phase.
/// </summary>
public sealed class Beam : Entity, IEquatable<Beam>, IEntitySpawnable, IEntityBody
{
    private readonly Battle battle;
    private readonly IEntitySpawnable? spawnable;
    /// <summary>
    /// Taken once at creation and handed to the spawners released later, so these work with the
    /// targets of that moment.
    /// </summary>
    private readonly IReadOnlyList<BattleEntity>? primaryTargets;
    private readonly long ownerSkillRange;
    private readonly Vec2 startPosition;
    private readonly Vec2 targetPosition;
    /// <summary>
    /// Length of the box along its direction. It outlives the frame: an extinction without rates
    /// goes on with the last length set while keeping.
    /// </summary>
    private float currentHeight;

    public Beam(Battle battle, EntityId id, int skillId, SkillSlot skillSlot, int skillLevel, BeamEntityValue value, BattleEntity invoker,
        BattleEntity? chainBeamSpawner, BattleEntity? target, IEntitySpawnable? spawnable, long range) : base(id)
    {
        this.battle = battle;
        SkillId = skillId;
        SkillSlot = skillSlot;
        SkillLevel = skillLevel;
        EntityValue = value;
        Executer = invoker;
        ChainBeamSpawner = chainBeamSpawner;
        this.spawnable = spawnable;
        ownerSkillRange = range;
        ExtraCostUsed = invoker.GetExtraSkillCostUsed(skillSlot);
        // FindEntity reads Executer, ChainBeamSpawner and the spawnable, so these must be assigned
        // above. Null means that the fixed position is used.
        StartPositionEntity = value.FollowSpawnEntity ? FindEntity(value.SpawnPositionType, target) : null;
        TargetPositionEntity = value.FollowTargetEntity ? FindEntity(value.DestinationType, target) : null;
        // A chained beam starts where its spawner stands and not where the skill was cast.
        startPosition = chainBeamSpawner is null ? FindSpawnPosition(battle, value) : chainBeamSpawner.Position2D;
        targetPosition = spawnable?.GetInitialTargetPosition() ?? Vec2.NegativeInfinity;
        primaryTargets = FindTargets(value);
        // Reads properties that depend on the entities and positions set above, so the body has to
        // be built last. Its length is still 0 here.
        var start = StartPosition;
        Body = CreateBody(start, BodyAiming.DirectionOf(TargetPosition - start));
        if (value.RemoveEntityIfSkillCancel && invoker is Character character)
            character.ActionInterrupted += Executer_ActionInterrupted;
    }

    private BattleEntity? FindEntity(SpawnPositionTypes type, BattleEntity? target) => type switch
    {
        SpawnPositionTypes.Invoker => Executer,
        SpawnPositionTypes.InputBattleEntity => target,
        SpawnPositionTypes.BattleEntity => ChainBeamSpawner,
        SpawnPositionTypes.SkillCommandSelectedTarget => GetSkillCommandSelectedTarget(),
        _ => null,
    };

    public event EventHandler<BeamEventArgs>? Collided;
    public event EventHandler<BeamEventArgs>? Expired;

    public BattleEntity Executer { get; }
    public int SkillId { get; }
    public SkillSlot SkillSlot { get; }
    public int SkillLevel { get; }
    public int ExtraCostUsed { get; }
    public BeamEntityValue EntityValue { get; }
    public string SkillEntityName => EntityValue.EntityName;
    public TargetCandidateRule TargetCandidateRule => EntityValue.TargetCandidateRule;
    public TargetSortRule TargetSortRule => EntityValue.TargetSortRule;

    public Body2D Body { get; private set; }
    public Vec2 Position2D => Body.Position2D;
    public int Elapsed { get; private set; }
    /// <summary>
    /// Counts from 0 within each phase, and both the progress and the ability frames are measured
    /// by it.
    /// </summary>
    public int ElapsedInCurrentPhase { get; private set; }
    public BeamPhase CurrentPhase { get; private set; }
    public BattleEntity? StartPositionEntity { get; }
    public BattleEntity? TargetPositionEntity { get; }
    /// <summary>The entity that a chained beam comes from.</summary>
    public BattleEntity? ChainBeamSpawner { get; }
    /// <summary>All that the chain has reached so far.</summary>
    public HashSet<EntityId> HitHeroes { get; } = [];

    public Vec2 Direction
    {
        get => Body.Forward;
        set => Body.Forward = BodyAiming.DirectionOf(value);
    }

    public Vec2 StartPosition => StartPositionEntity is null ? startPosition : StartPositionEntity.Position2D;

    /// <summary>Every reading may draw a new scatter from the battle's random source, so replays depend on how often it is read.</summary>
    public Vec2 TargetPosition => TransformCalculator.CalcBeamDestination(battle, Executer, EntityValue, startPosition,
        TargetPositionEntity is null ? targetPosition : TargetPositionEntity.Position2D, EntityValue.DestinationWorldPosition,
        GetSkillCommandSelectedTarget(), GetSkillCommandSelectedPosition());

    public Body2D GetBody2D() => Body;

    public void SetPosition(Vec2 position) => Body.Warp(position);

    public void Move(Vec2 position) => Body.Move(position);

    /// <summary>
    /// Copies the ids into this beam's own set, so sibling beams don't see each other's later
    /// additions. Null adds nothing.
    /// </summary>
    public void AddToHitHero(HashSet<EntityId>? hitHeroes) => HitHeroes.UnionWith(hitHeroes ?? []);

    // What the entities that the beam releases ask.

    public BattleEntity? FindTarget(SkillEntityValue value) => spawnable?.FindTarget(EntityValue);

    public List<BattleEntity>? FindTargets(SkillEntityValue value) => spawnable?.FindTargets(EntityValue);

    /// <summary>
    /// Negative infinity marks a missing position when there is no spawnable to ask.
    /// </summary>
    public Vec2 FindSpawnPosition(Battle battle, SkillEntityValue value) =>
        spawnable?.FindSpawnPosition(battle, EntityValue) ?? Vec2.NegativeInfinity;

    public Vec2 FindSpawnDirection(Battle battle, SkillEntityValue value) =>
        spawnable?.FindSpawnDirection(battle, EntityValue) ?? Vec2.NegativeInfinity;

    public Vec2 GetInitialTargetPosition() => targetPosition;

    public BattleEntity? GetSkillCommandSelectedTarget() => spawnable?.GetSkillCommandSelectedTarget();

    public Vec2 GetSkillCommandSelectedPosition() => spawnable?.GetSkillCommandSelectedPosition() ?? Vec2.NegativeInfinity;

    // Frames.

    public void Update(Battle battle)
    {
        // Read once and reused, so that length and direction in this frame belong to the same
        // destination.
        var destination = TargetPosition;
        var start = StartPosition;
        var distance = (destination - start).Magnitude;
        var forward = BodyAiming.DirectionOf(destination - start);
        var progress = Progress(CurrentPhase switch
        {
            BeamPhase.Expansion => EntityValue.ExpansionDuration,
            BeamPhase.Keeping => EntityValue.KeepingDuration,
            _ => EntityValue.ExtinctionDuration,
        });
        if (CurrentPhase == BeamPhase.Expansion)
        {
            currentHeight = distance * progress;
        }
        else if (CurrentPhase == BeamPhase.Keeping)
        {
            currentHeight = distance;
        }
        else if (EntityValue.ExtinctionHeadRate > 0 || EntityValue.ExtinctionTailRate > 0)
        {
            // Share of the lost length that is taken off at the start; the rest goes at the far
            // end. With a head rate of 1, a tail rate of 3, a distance of 8 and half the phase
            // gone, the start moves by 3 and the length is 4. The box then covers 3 to 7.
            var tail = (float)EntityValue.ExtinctionTailRate / (EntityValue.ExtinctionHeadRate + EntityValue.ExtinctionTailRate);
            start += forward * (distance * progress * tail);
            currentHeight = distance * (1 - progress);
        }
        // The first box has the full length and serves to find what stands in the way.
        Body = CreateBody(start, forward);
        if (FindHits(battle) is { Count: > 0 } reached)
        {
            if (!EntityValue.Piercing)
            {
                SortByDistance(reached, start);
                // Cut at the position of the nearest entity. Math.Min keeps the beam from growing
                // when that position lies past its present end.
                currentHeight = Math.Min(currentHeight, Vec2.Distance(start, reached[0].Position2D));
            }
            Body = CreateBody(start, forward);
            // Searched again because the shortened box may no longer touch entities farther away.
            if (FindHits(battle) is { Count: > 0 } hits)
                ProcessHits(battle, hits, start);
        }
        // Comes after the hits, so abilities due in the last frame of a phase are still applied
        // under that phase.
        if (MathHelper.AlmostEqual(progress, 1f))
            EndPhase(battle);
        Elapsed++;
        ElapsedInCurrentPhase++;
    }

    /// <summary>
    /// A duration of 10 gives 0 in the first frame, 0.5 at count 5 and 1 at count 10, so the phase
    /// takes eleven updates. A duration below 1 gives 1 at once and the phase lasts a single
    /// update.
    /// </summary>
    private float Progress(long duration) => duration < 1 ? 1 : MathHelper.Clamp(ElapsedInCurrentPhase / (float)duration, 0f, 1f);

    /// <summary>
    /// The box is placed by its center, hence the half length: from a start at 0 with length 4 the
    /// center lies at 2.
    /// </summary>
    private Body2D CreateBody(Vec2 start, Vec2 forward) =>
        new(new OBB(start + forward * (currentHeight / 2), forward, EntityValue.ObbWidth, currentHeight)) { Forward = forward };

    /// <summary>
    /// Splashes and chains are matched against the phase that is ending, so they must be handled
    /// before CurrentPhase moves on.
    /// </summary>
    private void EndPhase(Battle battle)
    {
        foreach (var splash in EntityValue.Splashes)
            if (splash.Phase == CurrentPhase)
                Release(battle, splash);
        foreach (var chain in EntityValue.ChainBeams)
            if (chain.Phase == CurrentPhase && chain.BeamEntityValue is not null)
                CoroutineManager.Instance.StartCoroutine(CoSpawnChainBeam(chain, chain.BeamEntityValue));
        if (CurrentPhase == BeamPhase.Extinction)
        {
            OnExpired();
            return;
        }
        // Update adds one right after this, which makes the next phase begin at 0.
        ElapsedInCurrentPhase = -1;
        // Relies on BeamPhase declaring expansion, keeping and extinction in this order.
        CurrentPhase++;
    }

    /// <summary>
    /// Asks the finder for no maximum count, because callers filter the result further. Limits are
    /// applied afterwards, by ProcessHits and CoSpawnChainBeam.
    /// </summary>
    private TargetSearch SearchFor(TargetCandidateRule candidate, TargetSortRule sort) => new(candidate, sort)
    {
        Direction = Body.Forward,
        SkillSlot = SkillSlot,
        ApplyMaxCount = false,
        CheckConfusion = true,
    };

    private List<BattleEntity>? FindHits(Battle battle)
    {
        var found = Executer.EntityTargetFinder.FindTargets(battle,
            SearchFor(TargetCandidateRule, TargetSortRule) with { TargetPosition = Body.Position2D });
        // The entity that a chained beam springs from stands at its start and would otherwise be
        // hit, or would stop a beam that doesn't pierce.
        found?.RemoveAll(entity => entity == ChainBeamSpawner || !entity.Body.IsCollide(Body));
        return found;
    }

    /// <summary>
    /// Squared distances give the same order without taking roots.
    /// </summary>
    private static void SortByDistance(List<BattleEntity> entities, Vec2 position) =>
        entities.Sort((a, b) => Vec2.SqrDistance(a.Position2D, position).CompareTo(Vec2.SqrDistance(b.Position2D, position)));

    /// <summary>
    /// Without an ability due in this frame nothing happens, and Collided isn't raised either,
    /// although the box touches entities.
    /// </summary>
    private void ProcessHits(Battle battle, List<BattleEntity> hits, Vec2 position)
    {
        if (!EntityValue.IntervalAbilities.Exists(IsIntervalDue) && !EntityValue.TimelineAbilities.Exists(IsTimelineDue))
            return;
        // Needs a followed target. Without one, or while the box doesn't reach it, nobody is hit.
        if (EntityValue.ApplyAbilityOnlyTarget)
        {
            if (TargetPositionEntity is not null && hits.Contains(TargetPositionEntity))
                Hit(battle, TargetPositionEntity);
            return;
        }
        SortByDistance(hits, position);
        // A negative limit means no limit, and 0 hits nobody. With a limit of 3 and five hits, the
        // three nearest to the start are taken, which is why the list is sorted first.
        var count = EntityValue.ApplyAbilityToHitTargetMaxCount is var limit and >= 0 ? Math.Min(limit, hits.Count) : hits.Count;
        for (var i = 0; i < count; i++)
            Hit(battle, hits[i]);
    }

    /// <summary>
    /// An interval of 5 is due at counts 0, 5 and 10 of its phase. The test for 0 guards the
    /// remainder, so such an entry is never due.
    /// </summary>
    private bool IsIntervalDue(BeamAbilityFrameValue entry) =>
        entry.Phase == CurrentPhase && entry.Frame != 0 && ElapsedInCurrentPhase % entry.Frame == 0;

    /// <summary>
    /// Due in one frame of its phase. A frame beyond the phase's duration isn't reached.
    /// </summary>
    private bool IsTimelineDue(BeamAbilityFrameValue entry) => entry.Phase == CurrentPhase && entry.Frame == ElapsedInCurrentPhase;

    /// <summary>
    /// Interval and timeline abilities can fall on the same frame, and both are then applied.
    /// Collided is raised once per entity, after its abilities.
    /// </summary>
    private void Hit(Battle battle, BattleEntity entity)
    {
        foreach (var entry in EntityValue.IntervalAbilities)
            if (IsIntervalDue(entry))
                Apply(battle, entry.Abilities, entity);
        foreach (var entry in EntityValue.TimelineAbilities)
            if (IsTimelineDue(entry))
                Apply(battle, entry.Abilities, entity);
        OnCollided(CreateRecord(entity.EntityId));
    }

    private void Apply(Battle battle, List<SkillAbilityValue> abilities, BattleEntity entity)
    {
        foreach (var ability in abilities)
            SkillService.ApplyAbility(battle, Executer, entity, entity, SkillId, SkillSlot, ExtraCostUsed, SkillEntityName, ability,
                Body.Position2D, Body.Position2D, Body.Forward, this, EntityValue.DamageDistributeRate);
    }

    // What the beam releases.

    private void Release(Battle battle, BeamSplashValue splash)
    {
        if (splash.AreaSpawner is AreaSpawnerValue areas)
            Start(battle, SkillEntityFactory.CreateAreaSpawner(battle.Provider.NextId(BattleEntityType.EffectArea), Executer, SkillId,
                SkillSlot, ExtraCostUsed, areas, ownerSkillRange, GetSkillCommandSelectedTarget(), GetSkillCommandSelectedPosition()));
        if (splash.SkillEntitySpawner is SkillEntitySpawnerValue entities)
            Start(battle, SkillEntityFactory.CreateSkillEntityTimelineSpawner(battle.Provider.NextId(BattleEntityType.EffectArea), Executer,
                SkillId, SkillSlot, ExtraCostUsed, entities, this, ownerSkillRange, GetSkillCommandSelectedTarget(),
                GetSkillCommandSelectedPosition()));
        if (splash.TargetAttachedEntity is TargetProjectileEntityValue projectile)
            Shoot(battle, projectile);
    }

    /// <summary>
    /// The spawner gets its place, direction and targets before the battle receives it.
    /// </summary>
    private void Start(Battle battle, AimingSpawner spawner)
    {
        spawner.Init(battle, TargetPosition, Body.Forward);
        spawner.SetPrimaryTargets(battle, primaryTargets);
        battle.AddSpawner(spawner);
    }

    private SkillEntitySpawner CreateAction(SkillEntityValue value)
    {
        var action = new SkillEntitySpawner(Executer, value, SkillSlot, SkillId, SkillLevel, ExtraCostUsed, TargetPosition,
            EntityValue.DamageDistributeRate);
        // Passes on the player's choice, so released entities can refer to the same target and
        // position as the beam.
        action.SetSkillCommandSelectedTargetAndPosition(GetSkillCommandSelectedTarget(), GetSkillCommandSelectedPosition());
        return action;
    }

    private void Shoot(Battle battle, TargetProjectileEntityValue value)
    {
        var action = CreateAction(value);
        action.SetEntityTarget(battle, ownerSkillRange, 0, 0, TargetPosition);
        action.SetSpawnPosition(battle, TargetPosition);
        // Starts at the beam's destination and aims at the target found there; without one the
        // destination itself is the aim.
        var aim = action.FindTarget(value.EntityName + "0") is BattleEntity target ? target.Position2D : TargetPosition;
        action.SetSpawnDirection(battle, aim, TargetPosition);
        SkillEntityFactory.SpawnProjectile(battle, action, value, SkillLevel, ownerSkillRange);
    }

    /// <summary>Goes on after the beam has ended, from where it last was.</summary>
    private IEnumerator CoSpawnChainBeam(ChainBeamValue chain, BeamEntityValue value)
    {
        // The rest runs later, when EndPhase has already changed the phase or raised Expired. Body
        // and positions are read as they are then.
        yield return WaitForLateUpdate.Next;
        var found = Executer.EntityTargetFinder.FindTargets(battle, SearchFor(value.TargetCandidateRule, value.TargetSortRule) with
        {
            TargetPosition = TargetPosition,
            Range = chain.CheckTargetRadiusToSpawn,
        });
        if (found is null)
            yield break;
        // Recorded before the choice, so that beams further down the chain know this target as
        // reached.
        if (TargetPositionEntity is not null)
            HitHeroes.Add(TargetPositionEntity.EntityId);
        found.RemoveAll(entity => entity == TargetPositionEntity);
        var chosen = found.FindAll(entity => !HitHeroes.Contains(entity.EntityId));
        // Entities reached before are allowed again only if there is no fresh one. The beam's own
        // target stays out even then, as it was removed above.
        if (chosen.Count == 0 && chain.AllowParentTargetDupilication)
            chosen = found;
        // A negative count means no limit. With a maximum of 2 and five chosen, the first two in
        // the finder's order get a beam.
        var count = chain.MaxBranchCount >= 0 ? Math.Min(chain.MaxBranchCount, chosen.Count) : chosen.Count;
        for (var i = 0; i < count; i++)
            if (!SpawnChainBeam(chain, value, chosen[i]))
                yield break;
    }

    /// <summary>
    /// Aims one new beam at the given entity, starting from this beam's destination. False means
    /// that the action found nothing to spawn for, and the caller then stops branching.
    /// </summary>
    private bool SpawnChainBeam(ChainBeamValue chain, BeamEntityValue value, BattleEntity next)
    {
        var action = CreateAction(value);
        var entities = action.SetEntityTarget(battle, [next]);
        action.SetSpawnPosition(battle, TargetPosition);
        var aim = action.FindTarget(value.EntityName + "0") is BattleEntity target ? target.Position2D : Body.Position2D;
        action.SetSpawnDirection(battle, aim, TargetPosition);
        action.SetInitialTargetPosition(aim);
        if (entities is null)
            return false;
        foreach (var (_, entity) in entities)
            foreach (var beam in SkillEntityFactory.SpawnBeam(battle, TargetPositionEntity, action, (BeamEntityValue)entity, SkillLevel,
                chain.CheckTargetRadiusToSpawn) ?? [])
                beam.AddToHitHero(HitHeroes);
        return true;
    }

    // Its end.

    private void Executer_ActionInterrupted(object? sender, ActionChangedEventArgs e)
    {
        // Jumps to the last phase and reports the end directly. EndPhase is passed over, so an
        // interruption releases neither splashes nor chained beams.
        CurrentPhase = BeamPhase.Extinction;
        OnExpired();
    }

    /// <summary>
    /// Uses the target position stored at creation and not the TargetPosition property, so making a
    /// record draws nothing from the random source.
    /// </summary>
    private BeamEventArgs CreateRecord(EntityId hitEntityId) =>
        new(this, hitEntityId, TargetPositionEntity?.EntityId ?? EntityId.Invalid, targetPosition);

    private void OnCollided(BeamEventArgs e) => Collided?.Invoke(this, e);

    private void OnExpired()
    {
        // Detached before listeners are told, so a later interruption can't report the end a
        // second time.
        if (Executer is Character character)
            character.ActionInterrupted -= Executer_ActionInterrupted;
        Expired?.Invoke(this, CreateRecord(EntityId.Invalid));
    }

    /// <summary>
    /// Two beams are equal when their entity ids are, in line with GetHashCode.
    /// </summary>
    public bool Equals(Beam? other) => other is not null && (ReferenceEquals(this, other) || EntityId == other.EntityId);

    public override bool Equals(object? obj) => Equals(obj as Beam);

    public override int GetHashCode() => EntityId.GetHashCode();

    public static bool operator ==(Beam? a, Beam? b) => ReferenceEquals(a, b) || (a is not null && a.Equals(b));

    public static bool operator !=(Beam? a, Beam? b) => !(a == b);
}
