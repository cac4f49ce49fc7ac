/*
 * Owns the obstacles, items and skill entities of a battle and takes them from entry to removal.
 * An Add method stores the entity, subscribes to its events and announces it; ProcessEntityUpdate
 * then updates it once a frame. When it expires or hits, a handler notes its id in the removal
 * list of its kind and raises the battle's own event at once. ProcessRemove later takes the noted
 * ids out of the collections, so the update loops never lose an element while they run. Until then
 * an ended entity can still be found by its id.
 */
namespace Zorv.Battles;

/// Obstacles, items and skill entities. They enter at once, even in the middle of a frame, and leave at the end of the frame in which they ended.
public abstract partial class Battle
{
    private readonly EntityCollection<EffectArea> groundEffectAreas = [];
    private readonly EntityCollection<BattleItem> battleItems = [];
    private readonly EntityCollection<Projectile> groundProjectiles = [];
    private readonly EntityCollection<Beam> beams = [];
    private readonly EntityCollection<Aura> auras = [];
    private readonly EntityCollection<NormalAttackDeliverer> normalAttacks = [];
    private readonly EntityCollection<SpawningEntity> spawners = [];
    private readonly EntityCollection<GroundObstacle> runtimeObstacles = [];
    /// <summary>
    /// A plain list that ProcessEntityUpdate and ProcessRemove do not touch. Obstacles created
    /// during the battle by SpawnRuntimeObstacle go into runtimeObstacles instead.
    /// </summary>
    private readonly List<GroundObstacle> groundObstacles = [];
    /// <summary>
    /// Spawners added while the spawners are being updated wait here and still run in the same
    /// frame.
    /// </summary>
    private readonly List<SpawningEntity> spawnersToAdd = [];
    /// <summary>
    /// One list of ended ids for each collection, filled by the event handlers and emptied by
    /// ProcessRemove.
    /// </summary>
    private readonly List<EntityId> areasToRemove = [];
    private readonly List<EntityId> projectileToRemove = [];
    private readonly List<EntityId> beamToRemove = [];
    private readonly List<EntityId> auraToRemove = [];
    private readonly List<EntityId> normalAttackToRemove = [];
    private readonly List<EntityId> battleItemsToRemove = [];
    private readonly List<EntityId> spawnersToRemove = [];
    private readonly List<EntityId> obstaclesToRemove = [];
    /// <summary>
    /// Tells AddSpawner which list to use. True only while ProcessEntityUpdate works through the
    /// spawners.
    /// </summary>
    private bool isProcessingSpawners;

    /// <summary>
    /// These properties hand out the live collections under a read-only type, not copies, so their
    /// contents change as the battle runs.
    /// </summary>
    public IReadOnlyList<EffectArea> GroundEffectAreas => groundEffectAreas;
    public IReadOnlyList<BattleItem> BattleItems => battleItems;
    public IReadOnlyList<Projectile> GroundProjectiles => groundProjectiles;
    public IReadOnlyList<Beam> Beams => beams;
    public IReadOnlyList<Aura> Auras => auras;
    public IReadOnlyList<NormalAttackDeliverer> NormalAttacks => normalAttacks;
    public IReadOnlyList<SpawningEntity> Spawners => spawners;
    public IReadOnlyList<GroundObstacle> RuntimeObstacles => runtimeObstacles;
    public IReadOnlyList<GroundObstacle> GroundObstacles => groundObstacles;

    /// <summary>
    /// The order decides when a new entity gets its first update. A projectile added by a character
    /// runs in the same frame, as projectiles come later; one added by an aura waits for the next
    /// frame.
    /// </summary>
    protected virtual void ProcessEntityUpdate()
    {
        // The count is fixed at the start, so a character entering during the loop is first
        // updated in the next frame. The indices stay valid because this list never shrinks.
        for (int i = 0, count = AllActiveCharacters.Count; i < count; i++)
            AllActiveCharacters[i].Update(this);
        UpdateAll(groundEffectAreas);
        UpdateAll(groundProjectiles);
        UpdateAll(beams);
        UpdateAll(auras);
        UpdateAll(normalAttacks);
        UpdateAll(battleItems);
        // Spawners that spawn others have them run in the same frame.
        isProcessingSpawners = true;
        UpdateAll(spawners);
        // Suppose A adds B during UpdateAll, so the list is [B]. B runs and adds C, giving [B, C];
        // B is removed and C runs next. The loop ends once a spawner adds no other.
        while (spawnersToAdd.Count > 0)
        {
            var spawner = spawnersToAdd[0];
            spawner.Update(this);
            // Added after its first update. If it expired in that update its id is already noted,
            // and ProcessRemove still finds it here.
            spawners.Add(spawner);
            spawnersToAdd.RemoveAt(0);
        }
        // Cleared before the obstacles run, so a spawner added by an obstacle goes straight into
        // spawners and first runs in the next frame.
        isProcessingSpawners = false;
        UpdateAll(runtimeObstacles);
    }

    private void UpdateAll<T>(EntityCollection<T> entities) where T : Entity
    {
        // Reads the count once, so entities that join the same collection during the loop wait for
        // the next frame. Nothing may be removed from it meanwhile.
        for (int i = 0, count = entities.Count; i < count; i++)
            entities[i].Update(this);
    }

    /// <summary>
    /// Must not run during ProcessEntityUpdate, since removal would shift the elements under its
    /// index loops.
    /// </summary>
    private void ProcessRemove()
    {
        RemoveAll(groundEffectAreas, areasToRemove);
        RemoveAll(groundProjectiles, projectileToRemove);
        RemoveAll(beams, beamToRemove);
        RemoveAll(auras, auraToRemove);
        RemoveAll(normalAttacks, normalAttackToRemove);
        RemoveAll(battleItems, battleItemsToRemove);
        RemoveAll(spawners, spawnersToRemove);
        RemoveAll(runtimeObstacles, obstaclesToRemove);
    }

    private static void RemoveAll<T>(EntityCollection<T> entities, List<EntityId> ids) where T : Entity
    {
        foreach (var id in ids)
            entities.Remove(id);
        // Emptied so that the same ids are not looked for again in the next frame.
        ids.Clear();
    }

    // Obstacles.

    public void ObstacleInitialize(GroundObstacle obstacle, bool isInvokerGroupTag1, BattleEntity? invoker, int skillId, int duration)
    {
        // The obstacle is initialized first, because the steps after it read its points and
        // position.
        obstacle.InitializeGround(this, isInvokerGroupTag1);
        obstacle.Duration = duration;
        Listen(obstacle);
        JoinSection(obstacle);
        // The order of the points mirrors the side: enemy points first for an invoker of group 1,
        // player points first otherwise. Only the nearest node is set from them; the obstacle
        // itself is not moved, unlike in InitRuntimeObstacle.
        var points = isInvokerGroupTag1 ? obstacle.EnemyPoints.Concat(obstacle.PlayerPoints) : obstacle.PlayerPoints.Concat(obstacle.EnemyPoints);
        obstacle.SetNearestGroundNode(Ground.Grid.FindNearestWalkAbleNodeForAllObstaclePoint(obstacle.Position2D, [.. points]));
        StandOnGround(obstacle, isInvokerGroupTag1);
        OnBattleEntitySpawned(new BattleEntitySpawnedEventArgs(obstacle, invoker, skillId));
    }

    /// <summary>
    /// Dummies are kept out of the section's list. Without a current map section nothing is added.
    /// </summary>
    private void JoinSection(GroundObstacle obstacle)
    {
        if (!obstacle.IsDummy)
            Ground.Stage.CurMapSection?.Obstacles.Add(obstacle);
    }

    private void StandOnGround(GroundObstacle obstacle, bool isInvokerGroupTag1)
    {
        // The obstacle's points are set up first, and then the nodes it covers are marked as lying
        // in an obstacle.
        obstacle.InitObstaclePoints(Ground.Grid, isInvokerGroupTag1);
        Ground.Grid.SetNodeInObstacleArea(obstacle, true);
    }

    /// What one obstacle leaves behind. Who stands in the way is pushed out.
    public void SpawnSubObstacles(GroundObstacle parentObstacle, bool isInvokerGroupTag1)
    {
        // Missing save data or a missing list means there is nothing to spawn.
        foreach (var entry in parentObstacle.SaveData?.SubObstacles ?? [])
        {
            if (EntityFactory.CreateObstacle(Provider.NextId(BattleEntityType.Obstacle), entry) is not { } obstacle)
                continue;
            // There is no invoker, and the duration is the largest int.
            ObstacleInitialize(obstacle, isInvokerGroupTag1, null, -1, int.MaxValue);
            // Runs after the nodes are marked, so the search for a free node already takes the new
            // obstacle into account. A character for whom no node is found stays where it is. The
            // list is being enumerated, so nothing called here may add or remove living
            // characters.
            foreach (var character in AllAliveCharacters)
                if (character.IsMobile && character.Body.IsCollide(obstacle.Body)
                    && Ground.Grid.FindNearestCanStayNode(character.Position2D, character.PassableNodeType) is { } node)
                {
                    character.SetNearestGroundNode(node);
                    character.SetPosition(node.Position2D);
                    character.CurrentAction?.Interrupt(this);
                }
        }
    }

    public GroundObstacle? SpawnTSSObstacle(string obstacleId, Vec3 position, Vec3 forward, bool isInvokerGroupTag1)
    {
        // Returns null when no obstacle can be made from the id.
        if (EntityFactory.CreateObstacle(Provider.NextId(BattleEntityType.Obstacle), obstacleId, position, forward, null, null) is not { } obstacle)
            return null;
        ObstacleInitialize(obstacle, isInvokerGroupTag1, null, -1, int.MaxValue);
        return obstacle;
    }

    public void SpawnRuntimeObstacle(IEntitySpawnable action, ObstacleEntityValue value, Vec3 position, Vec3 forward, int index, SkillSlot skillSlot, int extraCostUsed)
    {
        if (spawnProcessor.CreateRuntimeObstacle(this, action, position, forward, value, extraCostUsed) is not { } obstacle)
            return;
        InitRuntimeObstacle(action.Executer, obstacle, value, action.SkillId);
        AddRuntimeObstacle(obstacle);
        // Must come after InitRuntimeObstacle, which may move the obstacle to a walkable node; the
        // area has to start at that final position.
        if (value.InitialAreaSpawnerEntity is { } initial)
            obstacle.InitialAreaSpawner = SpawnInitialArea(action, initial, obstacle.Position2D, extraCostUsed);
        if (value.DestroyAlreadyExist)
            obstacle.SetSummonerInfo(action.Executer, action.SkillId, index, true);
    }

    /// The area spawner that a summon brings with it.
    internal AreaSpawner SpawnInitialArea(IEntitySpawnable action, AreaSpawnerValue value, Vec2 position, int extraCostUsed)
    {
        var spawner = SkillEntityFactory.CreateAreaSpawner(Provider.NextId(BattleEntityType.EffectArea), action.Executer, action.SkillId, action.SkillSlot, extraCostUsed, value,
            long.MaxValue, action.GetSkillCommandSelectedTarget(), action.GetSkillCommandSelectedPosition());
        // The position is set before the spawner is added, so its first update finds it in place.
        // If this happens while spawners are being processed, it runs in the same frame.
        spawner.Init(this, position, null);
        AddSpawner(spawner);
        return spawner;
    }

    private void InitRuntimeObstacle(BattleEntity invoker, GroundObstacle obstacle, ObstacleEntityValue value, int skillId)
    {
        var isGroup1 = invoker.GroupTag == GroupTag.Group01;
        obstacle.InitalizeRuntime(this, invoker.Level, isGroup1);
        // A duration below 1 means no practical limit: 0 becomes int.MaxValue, while 300 stays
        // 300.
        obstacle.Duration = value.Duration >= 1 ? value.Duration : int.MaxValue;
        Listen(obstacle);
        JoinSection(obstacle);
        var node = Ground.Grid.FindNearestWalkAbleNodeForAllObstaclePoint(obstacle.Position2D, [.. obstacle.EnemyPoints, .. obstacle.PlayerPoints]);
        obstacle.SetNearestGroundNode(node);
        // Moved before StandOnGround, which would otherwise mark the nodes around the old
        // position.
        obstacle.SetPosition(node.Position2D);
        StandOnGround(obstacle, isGroup1);
        OnBattleEntitySpawned(new BattleEntitySpawnedEventArgs(obstacle, invoker, skillId));
    }

    /// Listens a second time: each event of such an obstacle is told twice.
    private void AddRuntimeObstacle(GroundObstacle obstacle)
    {
        runtimeObstacles.Add(obstacle);
        Listen(obstacle);
    }

    // Battle items.

    public void AddBattleItem(BattleItem battleItem)
    {
        battleItems.Add(battleItem);
        battleItem.Activated += OnItemActivated;
        battleItem.Effected += OnItemEffected;
        battleItem.Recognized += OnItemRecognized;
        battleItem.Expired += OnItemExpired;
        OnBattleEntitySpawned(new BattleEntitySpawnedEventArgs(battleItem));
    }

    /// <summary>
    /// These three pass the item's events on with the battle as sender.
    /// </summary>
    private void OnItemActivated(object? sender, BattleItemActivatedEventArgs args) => BattleItemActivated?.Invoke(this, args);
    private void OnItemEffected(object? sender, BattleItemEffectEventArgs args) => BattleItemEffected?.Invoke(this, args);
    private void OnItemRecognized(object? sender, BattleItemRecognitionEventArgs args) => BattleItemRecognized?.Invoke(this, args);

    /// <summary>
    /// Detaches all four handlers, so an item that has ended is no longer reported. The removal is
    /// announced at once, though the item stays in battleItems until ProcessRemove.
    /// </summary>
    private void OnItemExpired(object? sender, BattleEntityRemovedEventArgs args)
    {
        if (sender is not BattleItem item)
            return;
        item.Activated -= OnItemActivated;
        item.Effected -= OnItemEffected;
        item.Recognized -= OnItemRecognized;
        item.Expired -= OnItemExpired;
        battleItemsToRemove.Add(item.EntityId);
        BattleEntityRemoved?.Invoke(this, args);
    }

    // Skill entities.

    public void AddEffectArea(EffectArea area)
    {
        // The battle itself holds and updates this area, unlike one given to AttachArea.
        groundEffectAreas.Add(area);
        FollowArea(area);
    }

    /// The entity carries and updates the area.
    public void AttachArea(EffectArea area, BattleEntity entity)
    {
        ArgumentNullException.ThrowIfNull(area);
        // The area is not put in groundEffectAreas, yet its expiry still notes its id in
        // areasToRemove. Remove therefore has to accept an id that the collection does not hold.
        entity.Attach(area);
        FollowArea(area);
    }

    private void FollowArea(EffectArea area)
    {
        area.Expired += OnAreaExpired;
        EffectAreaSpawned?.Invoke(this, new EffectAreaSpawnedEventArgs(area));
    }

    private void OnAreaExpired(object? sender, EventArgs args)
    {
        if (sender is not EffectArea area)
            return;
        // Detached first, so a second expiry cannot note the id twice or announce the end again.
        area.Expired -= OnAreaExpired;
        End(area, areasToRemove);
    }

    /// <summary>
    /// The common end of areas, auras, beams, projectiles and spawners. Listeners are told now; the
    /// entity leaves its collection later.
    /// </summary>
    private void End(Entity entity, List<EntityId> toRemove)
    {
        toRemove.Add(entity.EntityId);
        SkillEntityRemoved?.Invoke(this, new SkillEntityRemovedEventArgs(entity.EntityId));
    }

    public void AddNormalAttackDeliver(NormalAttackDeliverer attack)
    {
        normalAttacks.Add(attack);
        attack.Hit += OnNormalAttackHit;
        NormalAttackSpawned?.Invoke(this, new NormalAttackSpawnedEventArgs(attack));
    }

    /// <summary>
    /// The first hit ends the attack. It does not go through End, so listeners get NormalAttackHit
    /// and no SkillEntityRemoved.
    /// </summary>
    private void OnNormalAttackHit(object? sender, ProjectileEventArgs args)
    {
        if (sender is not NormalAttackDeliverer attack)
            return;
        attack.Hit -= OnNormalAttackHit;
        normalAttackToRemove.Add(attack.EntityId);
        NormalAttackHit?.Invoke(this, new NormalAttackHitEventArgs(attack, args.CollidedPosition));
    }

    public void AddAura(Aura aura)
    {
        auras.Add(aura);
        aura.Expired += OnAuraExpired;
        // An aura without a target source is announced with the invalid id in its place.
        AuraSpawned?.Invoke(this, new AuraEventArgs(aura, EntityId.Invalid, aura.TargetSource?.EntityId ?? EntityId.Invalid, aura.Position2D));
    }

    private void OnAuraExpired(object? sender, EventArgs args)
    {
        if (sender is not Aura aura)
            return;
        aura.Expired -= OnAuraExpired;
        End(aura, auraToRemove);
    }

    public void AddBeam(Beam beam)
    {
        beams.Add(beam);
        beam.Expired += OnBeamExpired;
        // Stays attached until the beam expires, so each collision is passed on, whereas a
        // projectile reports just its first.
        beam.Collided += OnBeamCollided;
        // Where it aims is drawn anew at each question, so it is asked whether anyone listens or not.
        var args = new BeamEventArgs(beam, EntityId.Invalid, beam.TargetPositionEntity?.EntityId ?? EntityId.Invalid, beam.DrawTargetPosition());
        BeamSpawned?.Invoke(this, args);
    }

    private void OnBeamExpired(object? sender, BeamEventArgs args)
    {
        if (sender is not Beam beam)
            return;
        beam.Expired -= OnBeamExpired;
        beam.Collided -= OnBeamCollided;
        End(beam, beamToRemove);
    }

    private void OnBeamCollided(object? sender, BeamEventArgs args) => BeamCollided?.Invoke(this, args);

    public void AddProjectile(Projectile projectile)
    {
        groundProjectiles.Add(projectile);
        projectile.Expired += OnProjectileExpired;
        projectile.Collided += OnProjectileCollided;
        ProjectileSpawned?.Invoke(this, new ProjectileSpawnedEventArgs(projectile, GameTime.FramePerSecond));
    }

    private void OnProjectileExpired(object? sender, ProjectileEventArgs args)
    {
        if (sender is not Projectile projectile)
            return;
        projectile.Expired -= OnProjectileExpired;
        // Expiry and collision are separate events: only expiry marks the projectile for removal,
        // and a collision alone leaves it in place.
        End(projectile, projectileToRemove);
    }

    /// Only the first collision is told.
    private void OnProjectileCollided(object? sender, ProjectileEventArgs args)
    {
        if (sender is not Projectile projectile)
            return;
        projectile.Collided -= OnProjectileCollided;
        ProjectileCollided?.Invoke(this, new ProjectileCollidedEventArgs(projectile, args.TargetId, args.ObstacleId));
    }

    public void AddSpawner(SpawningEntity spawner)
    {
        ArgumentNullException.ThrowIfNull(spawner);
        // Added directly during the spawner loop, it would lie beyond the count already read and
        // wait a frame. The waiting list gives it its update in the current one.
        if (isProcessingSpawners)
            spawnersToAdd.Add(spawner);
        else
            spawners.Add(spawner);
        // Attached whichever list was chosen, since a waiting spawner may expire in its very first
        // update.
        spawner.Expired += OnSpawnerExpired;
    }

    private void OnSpawnerExpired(object? sender, EventArgs args)
    {
        if (sender is not SpawningEntity spawner)
            return;
        spawner.Expired -= OnSpawnerExpired;
        End(spawner, spawnersToRemove);
    }

    /// <summary>
    /// Gives null for an unknown id. An aura that has expired in this frame is still found until
    /// ProcessRemove has run.
    /// </summary>
    public Aura? FindAura(EntityId id) => auras.Find(id);

    public Beam? FindBeam(EntityId id) => beams.Find(id);
}
