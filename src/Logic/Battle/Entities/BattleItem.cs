/*
 * Runs items on the battlefield frame by frame: each Update waits out a delay, activates the item
 * once, notices characters in one circle, works on targets in another, and ends the item when its
 * time or its hits run out. Initialize must come before Update, because it puts the item on a
 * ground node and starts its spawner. RecognizedTargets and HitTargets carry what was noticed and
 * hit from one frame to the next, and ProcessExpired undoes the pull and announces the end. The
 * attached kind follows a bearer, and the blocking kind replaces recognition with driving
 * characters out.
 */
namespace Zorv.Battles;

/// <summary>Lies on the ground, draws characters near, and works on each that comes close enough, once.</summary>
public class BattleItem : BattleEntity
{
    /// <summary>
    /// The circle for noticing characters; bodyToEffect is the one for working on them. They share
    /// a centre, and MoveTo has to shift both.
    /// </summary>
    protected readonly Body2D bodyToRecognize = null!;
    private readonly Body2D bodyToEffect = null!;
    private readonly SkillSlot skillSlot;
    /// <summary>
    /// Kept from Initialize so that the area it spawns can be ended along with the item.
    /// </summary>
    private AreaSpawner? initialSpawner;
    private bool isAlive;
    private bool isActive;
    /// <summary>
    /// Counts updates from 0 through the delay and on through the duration, so Duration is measured
    /// from the first update and not from the activation.
    /// </summary>
    private int elapsed;

    /// <summary>
    /// Leaves the value, the creator and both bodies unset and the item not alive, so Initialize
    /// and Update need the other constructor.
    /// </summary>
    public BattleItem(EntityId id) : base(id)
    {
    }

    public BattleItem(BattleEntity creator, EntityId id, BattleItemEntityValue value, int skillId, GroupTag groupTag, int index,
        SkillSlot skillSlot, Vec2 position, Vec2 forward, int extraSkillCostUsed) : base(id)
    {
        Creator = creator;
        EntityValue = value;
        EntityName = value.EntityName;
        SkillId = skillId;
        GroupTag = groupTag;
        IndexSummonedBy = index;
        this.skillSlot = skillSlot;
        ExtraSkillCostUsed = extraSkillCostUsed;
        isAlive = true;
        bodyToRecognize = new Body2D(new Circle(position, value.RecognitionRadius)) { Forward = forward };
        // Body is the effect circle itself, so Position2D and Direction are read from it.
        Body = bodyToEffect = new Body2D(new Circle(position, value.EffectRadius)) { Forward = forward };
    }

    public event EventHandler<BattleEntityRemovedEventArgs>? Expired;
    public event EventHandler<BattleItemActivatedEventArgs>? Activated;
    public event EventHandler<BattleItemRecognitionEventArgs>? Recognized;
    public event EventHandler<BattleItemEffectEventArgs>? Effected;

    public BattleItemEntityValue EntityValue { get; } = null!;
    public string EntityName { get; } = "";
    public string ResourceName => EntityValue?.SpawnTemplateId ?? "";
    public Circle? RecognizeCircle => bodyToRecognize.Collision as Circle;
    public Circle? EffectCircle => bodyToEffect.Collision as Circle;
    public float PositionHeight { get; set; }
    public override GroupTag GroupTag { get; }
    /// <summary>
    /// Entities compare by id, so a target stays hit even if it is met through another object.
    /// Nothing is taken out again during the item's life.
    /// </summary>
    public HashSet<BattleEntity> HitTargets { get; } = [];
    /// <summary>
    /// Those noticed and still counted against TargetCount; leaving the circle frees the place.
    /// </summary>
    public HashSet<BattleEntity> RecognizedTargets { get; } = [];
    public BattleEntity? Creator { get; }
    public bool IsActive => isActive;
    public bool IsExpired { get; set; }
    public int Elapsed => elapsed;
    public int SkillId { get; }
    public int IndexSummonedBy { get; }
    public int ExtraSkillCostUsed { get; }
    public SkillSlot SkillSlot => skillSlot;

    /// <summary>Handed on to what the item spawns.</summary>
    public BattleEntity? SkillCommandSelectedTarget { get; set; }
    public Vec2 SkillCommandSelectedPosition { get; set; }

    public override bool Alive => isAlive;

    public virtual void Initialize(Battle battle)
    {
        // Snaps to the nearest walkable node; if there is none, MoveTo does nothing and the item
        // stays where it was made.
        MoveTo(battle.Ground.Grid.FindNearestCanStayNode(Position2D, GroundNodeType.WalkAble));
        SkillCommandSelectedTarget = null;
        // Read after the move, so that what the item spawns gets the snapped position.
        SkillCommandSelectedPosition = Position2D;
        // The radius is scaled by 100 and cut to a whole number, so 2.5 becomes 250.
        if (EntityValue.InitialAreaSpawnerEntity is AreaSpawnerValue value)
            initialSpawner = Spawn(battle, value, (long)(EntityValue.EffectRadius * 100), SkillCommandSelectedTarget,
                SkillCommandSelectedPosition);
        if (EntityValue.DestroyAlreadyExist)
            battle.BattleEntitySpawned += Battle_OwnSpawn;
        // Without a spawner there is nothing to end, so the removal need not be watched.
        if (initialSpawner is not null)
            battle.BattleEntityRemoved += Battle_OwnRemoval;
    }

    protected void MoveTo(GroundNode? node)
    {
        if (node is null)
            return;
        // The node, both circles and the height change together; moving only some of them would
        // make the item notice, hit and show at different places.
        SetNearestGroundNode(node);
        bodyToRecognize.Warp(node.Position2D);
        bodyToEffect.Warp(node.Position2D);
        PositionHeight = node.PositionHeight;
    }

    private AreaSpawner? Spawn(Battle battle, AreaSpawnerValue value, long range, BattleEntity? selectedTarget, Vec2 selectedPosition)
    {
        // The id is drawn before the factory answers, so a null result still uses up a number.
        var spawner = SkillEntityFactory.CreateAreaSpawner(battle.Provider.NextId(BattleEntityType.EffectArea), Creator!, SkillId,
            skillSlot, ExtraSkillCostUsed, value, range, selectedTarget, selectedPosition);
        if (spawner is null)
            return null;
        spawner.Init(battle, Position2D, null);
        battle.AddSpawner(spawner);
        return spawner;
    }

    /// <summary>Only from its own entrance on: the request that made room for it is not meant for it.</summary>
    private void Battle_OwnSpawn(object? sender, BattleEntitySpawnedEventArgs e)
    {
        if (e.EntityId != EntityId || sender is not Battle battle)
            return;
        // Listens for one entrance only, then swaps this handler for the one that answers clear
        // requests.
        battle.BattleEntitySpawned -= Battle_OwnSpawn;
        battle.SummonedEntityClearRequested += Battle_SummonedEntityClearRequested;
    }

    private void Battle_OwnRemoval(object? sender, BattleEntityRemovedEventArgs e)
    {
        // Acts on the item's own removal, and then only if it is no longer alive or its Duration
        // is below 1. A living item with a longer duration keeps its spawner running.
        if (e.EntityId != EntityId || (isAlive && EntityValue.Duration >= 1) || sender is not Battle battle)
            return;
        initialSpawner?.Expire();
        battle.BattleEntityRemoved -= Battle_OwnRemoval;
    }

    private void Battle_SummonedEntityClearRequested(object? sender, SummonedEntityClearRequestEventArgs e)
    {
        // Summoner, skill, index and id to clear must all match, so a request ends just the item
        // it was sent to replace and leaves others of the same summoner alone.
        if (IsExpired || e.SummonerEntityId != Creator!.EntityId || e.SkillId != SkillId || e.Index != IndexSummonedBy
            || e.IdToClear != SkillEntityFactory.IdToClearOf(EntityValue.SpawnTemplateId))
            return;
        // Doesn't end the item on the spot: the counter jumps to the end, and the next Update that
        // gets past the delay expires it. The spawner, however, is ended at once.
        elapsed = EntityValue.Duration;
        if (sender is Battle battle)
            battle.SummonedEntityClearRequested -= Battle_SummonedEntityClearRequested;
        initialSpawner?.Expire();
    }

    /// <summary>One counter serves both the delay and the duration.</summary>
    public override void Update(Battle battle)
    {
        // With a delay of 10 and a Duration of 30, the first 10 updates only count, the 11th
        // activates and already works on targets, and the 31st, where the counter stands at 30,
        // ends the item.
        if (!isActive)
        {
            if (elapsed < EntityValue.ActiveDelayInFrame)
            {
                elapsed++;
                return;
            }
            ProcessActive(battle);
        }
        // Recognition comes before the effect, because ProcessRecognized skips whoever is in
        // HitTargets: the other way round, a character standing in both circles would be hit
        // without being noticed.
        ProcessRecognized(battle);
        ProcessEffect(battle);
        // The last update still works on targets before the item ends. If ProcessEffect has ended
        // it already, ProcessExpired does nothing more.
        if (elapsed < 0 || elapsed >= EntityValue.Duration)
            ProcessExpired(battle);
        elapsed++;
    }

    protected virtual void ProcessActive(Battle battle)
    {
        // Set before the event, so that handlers already see the item as active.
        isActive = true;
        Activated?.Invoke(this, new BattleItemActivatedEventArgs(this));
    }

    /// <summary>
    /// Searches from the item's own position by the rules in its value. The result may be null,
    /// which the callers treat as an empty list.
    /// </summary>
    private List<BattleEntity>? FindTargets(Battle battle) =>
        EntityTargetFinder.FindTargets(battle, new TargetSearch(EntityValue.TargetCandidateRule, EntityValue.TargetSortRule)
        {
            TargetPosition = Position2D,
            Direction = Direction,
            SkillSlot = skillSlot,
            CheckConfusion = true,
        });

    protected List<BattleEntity>? FindNear(Battle battle) => FindTargets(battle) is { Count: > 0 } found
        ? EntityTargetFinder.IncludeTargets(found, (long)(EntityValue.RecognitionRadius * 100), 0, 0, Position2D, Direction) : null;

    /// <summary>
    /// With a TargetCount of 0 this holds from the start, so nobody is drawn, whereas ProcessEffect
    /// reads 0 as no limit.
    /// </summary>
    protected bool IsFull => RecognizedTargets.Count >= EntityValue.TargetCount;

    protected void TellRecognized(BattleEntity entity) => Recognized?.Invoke(this, new BattleItemRecognitionEventArgs(this, entity));

    protected virtual void ProcessRecognized(Battle battle)
    {
        foreach (var entity in FindNear(battle) ?? [])
        {
            // The search and the collision test differ, so a found entity may still lie outside
            // the circle. It loses its place and can be noticed anew later.
            if (!bodyToRecognize.IsCollideNow(entity.Body))
            {
                RecognizedTargets.Remove(entity);
                continue;
            }
            // Whoever was hit is not drawn back, and only mobile characters can be drawn at all.
            if (HitTargets.Contains(entity) || entity is not Character { IsMobile: true } character)
                continue;
            // A character that items can't move is counted without an event or an order, even when
            // the item is full.
            if (!character.CanBattleItemMove)
            {
                RecognizedTargets.Add(character);
                continue;
            }
            // It is already on its way here or follows an order at least as strong as a skill's,
            // so it is at most noted and gets no new order. A weaker order to another node falls
            // through and is replaced below.
            if (character.CurrentForceMoveCommandInfo is ForceMoveCommandInfo order
                && (order.TargetNode == NearestGroundNode || order.Priority >= ForceMoveCommandInfo.PrioritySkill))
            {
                // A character 5 away from this item and 3 from the node of another skill's order
                // compares 25 with 9 and is left to the other. The last test keeps the event from
                // being raised again in each frame.
                if (!IsFull && !IsDrawnElsewhere(character, order) && !RecognizedTargets.Contains(character))
                {
                    TellRecognized(character);
                    RecognizedTargets.Add(character);
                }
                continue;
            }
            if (IsFull)
                continue;
            TellRecognized(character);
            RecognizedTargets.Add(character);
            // A boss takes up a place but isn't made to walk.
            if (character.TacticEntityType != TacticEntityType.Boss)
                SetForceMoveCommandInfo(battle, character);
        }
    }

    /// <summary>Another skill calls it to a nearer place.</summary>
    private bool IsDrawnElsewhere(Character character, ForceMoveCommandInfo order) => order.Priority == ForceMoveCommandInfo.PrioritySkill
        && character.NearestGroundNode is GroundNode node && order.TargetNode is GroundNode aim
        && (node.Position2D - NearestGroundNode!.Position2D).SqrMagnitude > (node.Position2D - aim.Position2D).SqrMagnitude;

    /// <summary>
    /// The node must be set by now, which Initialize does when it finds one; the attached item
    /// overrides this to aim at its bearer.
    /// </summary>
    protected virtual void SetForceMoveCommandInfo(Battle battle, Character character) => Order(battle, character, NearestGroundNode!);

    protected void Order(Battle battle, Character character, GroundNode node) => character.SetCurrentForceMoveCommandInfo(
        new ForceMoveCommandInfo(battle, node, ForceMoveCommandInfo.PrioritySkill, false, CanForceMoveInterruptCurrentAction(character),
            false, Vec2.Zero));

    /// <summary>
    /// A single obstacle is enough for a no: a disabling status, an EX skill, a jump, a forced
    /// behaviour, a pending move or skill command, or an entrance not yet finished. The move order
    /// is given either way and merely carries the answer, so a no doesn't cancel the order.
    /// </summary>
    public static bool CanForceMoveInterruptCurrentAction(Character character)
    {
        foreach (var status in (ReadOnlySpan<HeroStatus>)[HeroStatus.Groggy, HeroStatus.Dead, HeroStatus.Dying, HeroStatus.Panic,
            HeroStatus.Stunned,
            HeroStatus.Stoned, HeroStatus.Airborn, HeroStatus.Taunted, HeroStatus.Hit])
            if (character.HasStatus(status))
                return false;
        return !character.IsCurrentActionExSkill && !character.IsOnJump && !character.IsForceIdle
            && character.CurrentForceMoveCommandInfo is null && character.IsAppearFinished
            && HeroService.FindForcedBehavior(character.ForceActionStatus) == BehaviorType.None && character.CurrentSkillCommandInfo is null
            && !character.IsInteractWithTSS;
    }

    protected virtual void ProcessEffect(Battle battle)
    {
        // The limit is tested on entry, so an item that has made its last hit lives on until the
        // next update. With a TargetCount of 2, the second hit in one frame means expiry in the
        // following one.
        if (EntityValue.TargetCount > 0 && isAlive && HitTargets.Count >= EntityValue.TargetCount)
        {
            ProcessExpired(battle);
            return;
        }
        foreach (var target in FindTargets(battle) ?? [])
        {
            // Tested again before each target, because many may stand in the circle in one frame
            // and the loop would otherwise pass the limit.
            if (EntityValue.TargetCount >= 1 && HitTargets.Count >= EntityValue.TargetCount)
                return;
            if (HitTargets.Contains(target) || !bodyToEffect.IsCollideNow(target.Body))
                continue;
            Affect(battle, target);
            Effected?.Invoke(this, new BattleItemEffectEventArgs(EntityId, target.EntityId));
            // Marks the target after the event, so handlers of Effected don't find it in
            // HitTargets yet.
            HitTargets.Add(target);
        }
    }

    private void Affect(Battle battle, BattleEntity target)
    {
        // Runs from the item to the target at full length, not shortened to a unit vector.
        var direction = target.Position2D - Position2D;
        // The factory may give nothing for a value, and such a value is passed over.
        foreach (var value in EntityValue.LogicEffectValues)
            if (LogicEffectFactory.CreateFromValue(value,
                new EffectSource(Creator, target, target, EntityName, SkillId, skillSlot, ExtraSkillCostUsed,
                Position2D, Position2D, direction, this)) is LogicEffect effect)
                battle.Push(effect);
        foreach (var ability in EntityValue.Abilities)
            SkillService.ApplyAbility(battle, Creator!, target, target, SkillId, skillSlot, ExtraSkillCostUsed, EntityName, ability,
                Position2D, Position2D, direction, this, EntityValue.DamageDistributeRate);
        // A target that received an effect or ability need not be pulled any longer. An item that
        // only spawns things keeps its pull until it expires.
        if (EntityValue.LogicEffectValues.Count + EntityValue.Abilities.Count > 0)
            Release(target);
        if (EntityValue.InEffectRadusAreaSpawnerEntityValue is AreaSpawnerValue area)
            Spawn(battle, area, long.MaxValue, null, Position2D);
        // Leaves if there is no value or the factory gives no spawner. The first test cuts off the
        // second, so an id is drawn only when there is something to spawn.
        if (EntityValue.InEffectRadiusSkillEntitySpawnerEntityValue is not SkillEntitySpawnerValue entities
            || SkillEntityFactory.CreateSkillEntityTimelineSpawner(battle.Provider.NextId(BattleEntityType.EffectArea), Creator!, SkillId,
                skillSlot, ExtraSkillCostUsed, entities, null, long.MaxValue, SkillCommandSelectedTarget,
                SkillCommandSelectedPosition) is not SkillEntityTimelineSpawner spawner)
            return;
        spawner.Init(battle, Position2D, null);
        battle.AddSpawner(spawner);
    }

    private void Release(BattleEntity entity)
    {
        // Clears the order only if it has skill priority and leads to this item's node, so that
        // orders from elsewhere are left standing.
        if (entity is Character { CurrentForceMoveCommandInfo: { Priority: ForceMoveCommandInfo.PrioritySkill } order } character
            && order.TargetNode == NearestGroundNode)
            character.ClearCurrentForceMoveCommandInfo(ForceMoveCommandInfo.PrioritySkill);
    }

    protected virtual void ProcessExpired(Battle battle)
    {
        // The hit limit, the duration and, in derived items, outside events can all lead here,
        // even in one frame; this makes the end happen once.
        if (IsExpired)
            return;
        IsExpired = true;
        // Must come before the set is emptied, or the drawn characters would keep walking towards
        // an item that is gone.
        foreach (var entity in RecognizedTargets)
            Release(entity);
        // Cleared before Expired is raised, since Battle_OwnRemoval reads it to decide whether the
        // spawner ends.
        isAlive = false;
        RecognizedTargets.Clear();
        Expired?.Invoke(this, new BattleEntityRemovedEventArgs(this));
    }

    // An item does nothing of its own and bears no effects.

    public override BehaviorType CurrentBehavior
    {
        get => BehaviorType.None;
        set { }
    }

    public override ActionState CurrentActionState => ActionState.None;

    public override HeroAction? CurrentAction
    {
        get => null;
        protected set { }
    }

    public override int GetExtraSkillCostUsed(SkillSlot slot) => ExtraSkillCostUsed;

    public override void AddStatus(StatusParams args)
    {
    }

    public override void RemoveStatus(HeroStatus status)
    {
    }

    /// <summary>
    /// Base methods that ask for a status get a no, so CanBeTargeted is true for an item whoever
    /// the attacker is.
    /// </summary>
    public override bool HasStatus(HeroStatus status) => false;

    public override bool HasStatusImmune(HeroStatus status) => false;

    public override bool HasCrowdControl => false;

    public override bool HasLogicEffectTemplateId(string templateId) => false;

    public override int GetLogicEffectTemplateIdCount(string templateId) => 0;

    public override int GetLogicEffectGroupIdCount(List<string> groupIds) => 0;

    public override bool HasLogicEffect(Predicate<LogicEffect> predicate) => false;

    public override bool HasLogicEffect(string groupId) => false;

    public override bool HasLogicEffect(int skillId, string groupId) => false;

    public override bool HasLogicEffect(LogicEffectCategory category) => false;

    public override int GetLogicEffectCount(LogicEffectCategory category) => 0;

    /// <summary>
    /// Throws where AddStatus quietly does nothing, because a stat change on an item would
    /// otherwise be lost unseen.
    /// </summary>
    public override void AddStatChangeEffect(StatChangeEffect? effect) =>
        throw new NotSupportedException("Items on the ground have no stats.");

    public override long ApplyDamage(long damageGiven, BattleEntity? attacker, FontType hitResultType) =>
        throw new NotSupportedException("Items on the ground take no damage.");
}

/// <summary>Goes where its bearer goes, and ends with it.</summary>
public sealed class AttachedBattleItem(BattleEntity creator, BattleEntity attachTarget, EntityId id, BattleItemEntityValue value,
    int skillId, GroupTag groupTag, int index, SkillSlot skillSlot, int extraSkillCostUsed)
    : BattleItem(creator, id, value, skillId, groupTag, index, skillSlot, attachTarget.Position2D, attachTarget.Direction,
        extraSkillCostUsed)
{
    /// <summary>
    /// Kept for the death handler, which has to hand a battle to ProcessExpired.
    /// </summary>
    private Battle battle = null!;

    public override void Initialize(Battle battle)
    {
        this.battle = battle;
        // Goes before the two selections below, because the base method sets the target to null
        // and would wipe the bearer.
        base.Initialize(battle);
        UpdatePosition(battle);
        SkillCommandSelectedTarget = attachTarget;
        SkillCommandSelectedPosition = Position2D;
        battle.CharacterDied += Battle_CharacterDied;
    }

    private void UpdatePosition(Battle battle) =>
        MoveTo(battle.Ground.Grid.FindNearestCanStayNode(attachTarget.Position2D, GroundNodeType.WalkAble));

    public override void Update(Battle battle)
    {
        // Moves first, so that the circles are tested where the bearer stands now; this also runs
        // during the delay.
        UpdatePosition(battle);
        base.Update(battle);
    }

    private void Battle_CharacterDied(object? sender, KillEventArgs e)
    {
        // Ends the item as soon as the bearer's death is told, without waiting for the next
        // Update.
        if (e.TargetId == attachTarget.EntityId)
            ProcessExpired(battle);
    }

    protected override void ProcessExpired(Battle battle)
    {
        base.ProcessExpired(battle);
        // Runs even when the base method finds the item already expired; removing a handler that
        // is no longer there does nothing.
        battle.CharacterDied -= Battle_CharacterDied;
    }

    /// <summary>
    /// Names the bearer as the goal instead of a node, because the item's node changes as the
    /// bearer moves.
    /// </summary>
    protected override void SetForceMoveCommandInfo(Battle battle, Character character) =>
        character.SetCurrentForceMoveCommandInfo(new ForceMoveToBattleEntityCommandInfo(
        battle, attachTarget, ForceMoveCommandInfo.PrioritySkill, false, CanForceMoveInterruptCurrentAction(character), false, Vec2.Zero));
}

/// <summary>Closes the ground around itself and drives out the characters that stand there.</summary>
public sealed class BlockedAreaBattleItem(BattleEntity creator, EntityId id, BattleItemEntityValue value, int skillId, GroupTag groupTag,
    int index, SkillSlot skillSlot, Vec2 position, Vec2 forward, int extraSkillCostUsed)
    : BattleItem(creator, id, value, skillId, groupTag, index, skillSlot, position, forward, extraSkillCostUsed)
{
    private Battle battle = null!;
    private BlockedArea blockedArea = null!;

    /// <summary>
    /// Uses the battle stored by Initialize, so it must not be called before that.
    /// </summary>
    public void Expire() => ProcessExpired(battle);

    public override void Initialize(Battle battle)
    {
        this.battle = battle;
        // Snaps the item to its node first, because the blocked area is built from the circle at
        // its final place.
        base.Initialize(battle);
        var groups = new List<CharacterGroup>();
        var side = EntityValue.TargetCandidateRule.TargetSide;
        // The ally side needs all its bits set, while a single shared bit is enough for the enemy
        // side. Both can hold, and then the ground is closed to both groups.
        if ((side & TargetSideId.Ally) == TargetSideId.Ally && battle.FindGroup(GroupTag) is CharacterGroup own)
            groups.Add(own);
        if ((side & TargetSideId.Enemy) != 0 && battle.FindOppositeGroup(GroupTag) is CharacterGroup other)
            groups.Add(other);
        var grid = battle.Ground.Grid;
        // Takes in the areas the groups already have; it is built before being added, so it is not
        // in its own list.
        blockedArea = new BlockedArea(this, grid, RecognizeCircle!, [.. groups.SelectMany(group => group.BlockedAreas)]);
        foreach (var group in groups)
        {
            // Added before Connect, which gives each area the whole list including the new one.
            group.AddBlockedArea(blockedArea);
            Connect(group, grid);
            // Each group gets its own handler, which undoes the closing when the item expires.
            Expired += (_, _) =>
            {
                group.RemoveBlockedArea(blockedArea);
                // The remaining areas are all reset before being connected again, so that none
                // keeps a link worked out with the removed area.
                foreach (var area in group.BlockedAreas)
                    area.ResetGoThroughBlocked();
                Connect(group, grid);
            };
        }
    }

    private static void Connect(CharacterGroup group, GroundGrid grid)
    {
        foreach (var area in group.BlockedAreas)
            area.SetGoThroughBlocked(grid, group.BlockedAreas);
    }

    protected override void ProcessRecognized(Battle battle)
    {
        foreach (var entity in FindNear(battle) ?? [])
        {
            if (!bodyToRecognize.IsCollideNow(entity.Body))
            {
                RecognizedTargets.Remove(entity);
                continue;
            }
            // Unlike in the base item, being noticed is enough to be passed over: a character is
            // told of and ordered once, until it has been seen outside the circle. HitTargets
            // plays no part.
            if (RecognizedTargets.Contains(entity) || entity is not Character { IsMobile: true } character)
                continue;
            if (!character.CanBattleItemMove)
            {
                RecognizedTargets.Add(character);
                continue;
            }
            if (IsFull)
                continue;
            RecognizedTargets.Add(character);
            TellRecognized(character);
            // An order stands if it has skill priority or leads to a node outside the blocked
            // area. A weaker order whose goal lies inside, or which has no goal node, counts as
            // none, and the character is driven out.
            var isOrdered = character.CurrentForceMoveCommandInfo is ForceMoveCommandInfo order
                && (order.Priority >= ForceMoveCommandInfo.PrioritySkill || (order.TargetNode is GroundNode aim && !blockedArea[aim]));
            if (!isOrdered)
                DriveOut(battle, character);
        }
    }

    private void DriveOut(Battle battle, Character character)
    {
        var radius = EntityValue.RecognitionRadius;
        // Measures from node to node in squares: with radius 3 and a distance of 3.2, 10.24
        // exceeds 9 and the character stays, even though its body touches the circle. Bosses are
        // not driven out.
        if (character.TacticEntityType == TacticEntityType.Boss || character.NearestGroundNode is not GroundNode node
            || (node.Position2D - NearestGroundNode!.Position2D).SqrMagnitude > radius * radius)
            return;
        var setting = character.PositioningSetting;
        // Looks for a place beyond the radius plus two grid gaps, so radius 3 with a gap of 0.5
        // gives 4. This item's own area is left out of the blocked ones, as the character stands
        // in it and has to walk out through it.
        var path = character.PathFinder.FindNewPositionOutOfCircleWithGap(node, NearestGroundNode, radius + 2 * battle.Ground.Grid.Gap,
            setting.PositioningGap, setting.PositioningGapSqr, character.PassableNodeType,
            character.CharacterGroup.BlockedAreas.FindAll(area => area != blockedArea), float.MaxValue, false);
        // The last node of the path is the goal. Without a path no order is given, yet the
        // character stays recognised and keeps its place in the count.
        if (path is { Count: > 0 })
            Order(battle, character, path[^1]);
    }
}
