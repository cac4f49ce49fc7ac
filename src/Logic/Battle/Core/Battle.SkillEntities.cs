/*
 * Holds the entities that skills and the stage create, one collection per kind, and carries them
 * from entry to removal. The Add methods store an entity, subscribe to its events and, for most
 * kinds, announce it. ProcessSkillEntities updates the kinds in a fixed order. Handlers for expiry
 * and hits only queue ids, and ProcessRemove takes those out afterwards, so it must not run during
 * the walk. Obstacles have a longer way in, since they also need a node, cover points and a mark
 * on the grid.
 */
namespace Zorv.Battles;

// What skills and the stage put on the ground. Each kind is walked in ascending order of id; what ends leaves at the end of the frame.
public abstract partial class Battle
{
    /// <summary>
    /// Duration for obstacles without a time limit of their own.
    /// </summary>
    private const int Endless = int.MaxValue;

    private readonly EntityCollection<EffectArea> groundEffectAreas = [];
    private readonly List<EntityId> areasToRemove = [];
    private readonly EntityCollection<BattleItem> battleItems = [];
    private readonly List<EntityId> battleItemsToRemove = [];
    private readonly EntityCollection<Projectile> groundProjectiles = [];
    private readonly List<EntityId> projectileToRemove = [];
    private readonly EntityCollection<Beam> beams = [];
    private readonly List<EntityId> beamToRemove = [];
    private readonly EntityCollection<Aura> auras = [];
    private readonly List<EntityId> auraToRemove = [];
    private readonly EntityCollection<NormalAttackDeliverer> normalAttacks = [];
    private readonly List<EntityId> normalAttackToRemove = [];
    private readonly EntityCollection<SpawningEntity> spawners = [];
    private readonly List<EntityId> spawnersToRemove = [];
    /// <summary>
    /// Spawners made while spawners are being updated; ProcessSkillEntities empties it before its
    /// spawner step ends.
    /// </summary>
    private readonly List<SpawningEntity> spawnersToAdd = [];
    /// <summary>
    /// True from the start of the spawner walk until the waiting list is empty; AddSpawner reads it
    /// to choose between list and collection.
    /// </summary>
    private bool isProcessingSpawners;
    /// <summary>
    /// One delegate shared by all normal attacks, made on the first one, so that subscribing does
    /// not allocate a new delegate per attack.
    /// </summary>
    private EventHandler<NormalAttackDelivererEventArgs>? normalAttackHit;
    /// <summary>
    /// Obstacles that belong to the stage, gathered from its sections by InitGrounds. Those added
    /// through AddRuntimeObstacle are kept in runtimeObstacles instead, and only those are updated
    /// in ProcessSkillEntities.
    /// </summary>
    private readonly List<GroundObstacle> groundObstacles = [];
    private readonly EntityCollection<GroundObstacle> runtimeObstacles = [];
    private readonly List<EntityId> obstaclesToRemove = [];

    public IList<EffectArea> GroundEffectAreas => groundEffectAreas.Values;
    public IList<BattleItem> BattleItems => battleItems.Values;
    public IList<Projectile> GroundProjectiles => groundProjectiles.Values;
    public IList<Beam> Beams => beams.Values;
    public IList<Aura> Auras => auras.Values;
    public IList<NormalAttackDeliverer> NormalAttacks => normalAttacks.Values;
    public IList<SpawningEntity> Spawners => spawners.Values;
    public IList<GroundObstacle> RuntimeObstacles => runtimeObstacles.Values;
    public List<GroundObstacle> GroundObstacles => groundObstacles;

    // Obstacles.

    public void ObstacleInitialize(GroundObstacle obstacle, bool isInvokerGroupTag1, BattleEntity? invoker, int skillId, int duration)
    {
        obstacle.InitializeGround(this, isInvokerGroupTag1);
        obstacle.Duration = duration;
        Listen(obstacle);
        JoinSection(obstacle);
        // The place is sought before the obstacle's own area is marked on the grid, so its own
        // mark can't affect the search.
        obstacle.SetNearestGroundNode(FindPlace(obstacle, isInvokerGroupTag1)!);
        obstacle.InitObstaclePoints(Ground.Grid, isInvokerGroupTag1);
        Ground.Grid.SetNodeInObstacleArea(obstacle, true);
        OnBattleEntitySpawned(new BattleEntitySpawnedEventArgs(obstacle, invoker, skillId));
    }

    /// <summary>Mobile characters in the way step aside and break off what they do.</summary>
    public void SpawnSubObstacles(GroundObstacle parentObstacle, bool isInvokerGroupTag1)
    {
        // An obstacle without save data or without a list of sub-obstacles spawns nothing.
        if (parentObstacle.ObstacleSaveData?.SubObstacles is not List<ObstacleSaveData> entries)
            return;
        foreach (var entry in entries)
        {
            var obstacle = EntityFactory.CreateObstacle(Provider.NextId(BattleEntityType.Obstacle), entry);
            // No invoker and skill id -1 tell listeners that no skill made this obstacle. The call
            // also marks the grid, which must happen before the search below for a node where a
            // character can stay.
            ObstacleInitialize(obstacle, isInvokerGroupTag1, null, -1, Endless);
            for (var i = 0; i < AllAliveCharacters.Count; i++)
            {
                var character = AllAliveCharacters[i];
                // The node is sought for the character's own passable type. If none is found, the
                // character stays where it is and its action goes on.
                if (!character.IsMobile || !character.Body.IsCollide(obstacle.Body)
                    || Ground.Grid.FindNearestCanStayNode(character.Position2D, character.PassableNodeType) is not GroundNode node)
                    continue;
                character.SetNearestGroundNode(node);
                character.SetPosition(node.Position2D);
                character.CurrentAction?.Interrupt();
            }
        }
    }

    public GroundObstacle SpawnTSSObstacle(string obstacleId, Vec3 position, Vec3 forward, bool isInvokerGroupTag1)
    {
        var obstacle = spawnProcessor.CreateObstacle(Provider.NextId(BattleEntityType.Obstacle), obstacleId, position, forward);
        ObstacleInitialize(obstacle, isInvokerGroupTag1, null, -1, Endless);
        return obstacle;
    }

    /// <summary>
    /// Creates, initializes and registers an obstacle for a skill. Initialization comes before the
    /// initial area because it moves the obstacle to its node, and the area is spawned at that
    /// final position.
    /// </summary>
    public void SpawnRuntimeObstacle(IEntitySpawnable action, ObstacleEntityValue value, Vec3 position, Vec3 forward, int index,
        SkillSlot skillSlot, int extraCostUsed)
    {
        var obstacle = spawnProcessor.CreateRuntimeObstacle(this, action, position, forward, value, extraCostUsed);
        InitRuntimeObstacle(action.Executer, obstacle, value, action.SkillId, skillSlot);
        AddRuntimeObstacle(obstacle);
        if (value.InitialAreaSpawnerEntity is AreaSpawnerValue spawnerValue)
            obstacle.InitialAreaSpawner = SpawnInitialArea(action, spawnerValue, extraCostUsed, obstacle.Position2D)!;
        // Summoner and index are recorded only for values that ask for existing ones to be
        // destroyed.
        if (value.DestroyAlreadyExist)
            obstacle.SetSummonerInfo(action.Executer, action.SkillId, index, true);
    }

    internal AreaSpawner? SpawnInitialArea(IEntitySpawnable action, AreaSpawnerValue value, int extraCostUsed, Vec2 position)
    {
        var spawner = SkillEntityFactory.CreateAreaSpawner(Provider.NextId(BattleEntityType.EffectArea), action.Executer, action.SkillId,
            action.SkillSlot, extraCostUsed, value, long.MaxValue, action.GetSkillCommandSelectedTarget()!,
            action.GetSkillCommandSelectedPosition());
        // When the factory yields no spawner, nothing is initialized or registered, and the caller
        // gets null.
        if (spawner is null)
            return null;
        spawner.Init(this, position, null);
        // Init comes first, because a spawner in the collection is open to the next update. If
        // this runs during the spawner walk, AddSpawner puts it on the waiting list.
        AddSpawner(spawner);
        return spawner;
    }

    public void InitRuntimeObstacle(BattleEntity invoker, GroundObstacle obstacle, ObstacleEntityValue value, int skillId,
        SkillSlot skillSlot)
    {
        var isInvokerGroupTag1 = invoker.GroupTag == GroupTag.Group01;
        obstacle.InitalizeRuntime(this, invoker.Level, isInvokerGroupTag1);
        // A duration of 1 or more is kept; 0 and negative values become Endless.
        obstacle.Duration = value.Duration >= 1 ? value.Duration : Endless;
        Listen(obstacle);
        JoinSection(obstacle);
        var node = FindPlace(obstacle, true)!;
        obstacle.SetNearestGroundNode(node);
        // Moved onto the node before its points and its area on the grid are worked out, so that
        // both follow the final position.
        obstacle.SetPosition(node.Position2D);
        obstacle.InitObstaclePoints(Ground.Grid, isInvokerGroupTag1);
        Ground.Grid.SetNodeInObstacleArea(obstacle, true);
        OnBattleEntitySpawned(new BattleEntitySpawnedEventArgs(obstacle, invoker, skillId));
    }

    /// <summary>An obstacle made by `InitRuntimeObstacle` is then heard twice, and each of its events relayed twice.</summary>
    public void AddRuntimeObstacle(GroundObstacle obstacle)
    {
        ThrowIfNull(obstacle, nameof(obstacle));
        // Entering the collection is what gets the obstacle updated by ProcessSkillEntities.
        runtimeObstacles.Add(obstacle);
        Listen(obstacle);
    }

    /// <summary>
    /// Makes the obstacle part of the current section, where DestroyObstacles can find it by
    /// command id. Dummies stay out, and without a current section nothing is added.
    /// </summary>
    private void JoinSection(GroundObstacle obstacle)
    {
        if (!obstacle.IsDummy)
            Ground.Stage.CurMapSection?.Obstacles.Add(obstacle);
    }

    /// <summary>A node from which the obstacle's cover points can be reached too.</summary>
    private GroundNode? FindPlace(GroundObstacle obstacle, bool enemyPointsFirst)
    {
        // The flag sets only the order of the list handed to the grid: with true, two enemy points
        // and three player points give five points, enemy ones first. Missing lists are skipped,
        // so the list may be empty.
        var (first, second) = enemyPointsFirst ? (obstacle.EnemyPoints, obstacle.PlayerPoints)
            : (obstacle.PlayerPoints, obstacle.EnemyPoints);
        var points = new List<ObstaclePoint>();
        if (first is not null)
            points.AddRange(first);
        if (second is not null)
            points.AddRange(second);
        return Ground.Grid.FindNearestWalkAbleNodeForAllObstaclePoint(obstacle.Position2D, points);
    }

    // Battle items.

    public void SpawnBattleItem(Vec2 position, Vec2 direction, BattleItemEntityValue value, BattleEntity executer, int skillId, int index,
        SkillSlot skillSlot, int extraCostUsed) =>
        EnterBattleItem(spawnProcessor.CreateBattleItem(Provider.NextId(BattleEntityType.EffectArea), position, direction, value, executer,
            skillId, index, skillSlot, extraCostUsed));

    public void SpawnBlockedArea(Vec2 position, Vec2 direction, BlockedAreaBattleItemEntityValue value, BattleEntity executer, int skillId,
        int index, SkillSlot skillSlot, int extraCostUsed) =>
        EnterBattleItem(spawnProcessor.CreateBlockedArea(Provider.NextId(BattleEntityType.EffectArea), position, direction, value, executer,
            skillId, index, skillSlot, extraCostUsed));

    public void SpawnAttachedBattleItem(BattleEntity attachTarget, BattleItemEntityValue value, BattleEntity executer, int skillId,
        int index, SkillSlot skillSlot, int extraCostUsed) =>
        EnterBattleItem(spawnProcessor.CreateAttachedBattleItem(attachTarget, Provider.NextId(BattleEntityType.EffectArea), value, executer,
            skillId, index, skillSlot, extraCostUsed));

    private void EnterBattleItem(BattleItem battleItem)
    {
        // Initialized before it is added, since AddBattleItem announces the item to listeners at
        // once.
        battleItem.Initialize(this);
        AddBattleItem(battleItem);
    }

    public void AddBattleItem(BattleItem battleItem)
    {
        ThrowIfNull(battleItem, nameof(battleItem));
        battleItems.Add(battleItem);
        // These four subscriptions last until BattleItem_Expired undoes them; one added here needs
        // its counterpart there.
        battleItem.Activated += BattleItem_Activated;
        battleItem.Effected += BattleItem_Effected;
        battleItem.Recognized += BattleItem_Recognized;
        battleItem.Expired += BattleItem_Expired;
        OnBattleEntitySpawned(new BattleEntitySpawnedEventArgs(battleItem));
    }

    // Skill entities.

    public void AddEffectArea(EffectArea area)
    {
        ThrowIfNull(area, nameof(area));
        groundEffectAreas.Add(area);
        // Subscribed before the announcement, so an area that a listener ends at once is still
        // queued for removal.
        area.Expired += EffectArea_Expired;
        OnEffectAreaSpawned(new EffectAreaSpawnedEventArgs(area));
    }

    /// <summary>The entity carries and updates the area.</summary>
    public void AttachArea(EffectArea area, BattleEntity entity)
    {
        ThrowIfNull(area, nameof(area));
        // The area does not enter groundEffectAreas, or it would be updated twice a frame. Its
        // expiry takes the same handler, so its id is queued although that collection does not
        // hold it.
        entity.Attach(area);
        area.Expired += EffectArea_Expired;
        OnEffectAreaSpawned(new EffectAreaSpawnedEventArgs(area));
    }

    public void AddNormalAttackDeliver(NormalAttackDeliverer attack)
    {
        ThrowIfNull(attack, nameof(attack));
        normalAttacks.Add(attack);
        // The assignment on the right runs first: the first attack creates the delegate, later
        // ones reuse it, and NormalAttack_Hit unsubscribes through the same field.
        attack.Hit += normalAttackHit ??= NormalAttack_Hit;
        OnNormalAttackSpawned(new NormalAttackSpawnedEventArgs(attack));
    }

    public void AddAura(Aura aura)
    {
        auras.Add(aura);
        aura.Expired += Aura_Expired;
        // An aura with no target source is announced with EntityId.Invalid as its target.
        OnAuraSpawned(new AuraEventArgs(aura, EntityId.Invalid, aura.TargetSource?.EntityId ?? EntityId.Invalid, aura.Position2D));
    }

    public void AddBeam(Beam beam)
    {
        beams.Add(beam);
        beam.Expired += Beam_Expired;
        beam.Collided += Beam_Collided;
        // As with auras, a beam without a target entity reports EntityId.Invalid; the target
        // position is passed on either way.
        OnBeamSpawned(new BeamEventArgs(beam, EntityId.Invalid, beam.TargetPositionEntity?.EntityId ?? EntityId.Invalid,
            beam.TargetPosition));
    }

    public void AddProjectile(Projectile projectile)
    {
        ThrowIfNull(projectile, nameof(projectile));
        groundProjectiles.Add(projectile);
        projectile.Expired += Projectile_Expired;
        projectile.Collided += Projectile_Collided;
        // The frame rate goes along with the event, next to the projectile itself.
        OnProjectileSpawned(new ProjectileSpawnedEventArgs(projectile, GameTime.FramePerSecond));
    }

    /// <summary>One that another spawner makes has its first update after all others, in the same frame.</summary>
    public void AddSpawner(SpawningEntity spawner)
    {
        ThrowIfNull(spawner, nameof(spawner));
        // Adding straight to the collection during the walk could shift the indices it runs on.
        if (isProcessingSpawners)
            spawnersToAdd.Add(spawner);
        else
            spawners.Add(spawner);
        // Subscribed in both cases, so a waiting spawner that expires in its first update is
        // queued, then enters the collection, and is taken out by ProcessRemove.
        spawner.Expired += Spawner_Expired;
    }

    public Aura? FindAura(EntityId id) => auras.Find(id);

    public Beam? FindBeam(EntityId id) => beams.Find(id);

    // An entity that joins a kind while it is walked waits for the next frame.
    private void ProcessSkillEntities()
    {
        // The count is read once per kind, just before its walk. A projectile made by an area is
        // therefore updated in this same frame, since projectiles come later, while an area made
        // by a projectile waits for the next.
        for (int i = 0, count = groundEffectAreas.Count; i < count; i++)
            groundEffectAreas.GetValueAtIndex(i).Update(this);
        for (int i = 0, count = groundProjectiles.Count; i < count; i++)
            groundProjectiles.GetValueAtIndex(i).Update(this);
        for (int i = 0, count = beams.Count; i < count; i++)
            beams.GetValueAtIndex(i).Update(this);
        for (int i = 0, count = auras.Count; i < count; i++)
            auras.GetValueAtIndex(i).Update(this);
        for (int i = 0, count = normalAttacks.Count; i < count; i++)
            normalAttacks.GetValueAtIndex(i).Update(this);
        for (int i = 0, count = battleItems.Count; i < count; i++)
            battleItems.GetValueAtIndex(i).Update(this);
        isProcessingSpawners = true;
        for (int i = 0, count = spawners.Count; i < count; i++)
            spawners.GetValueAtIndex(i).Update(this);
        // Updating a waiting spawner may append more, so the loop runs until the list is empty; a
        // foreach would throw on such a change. If A makes B and B makes C, all three are updated
        // in this frame.
        while (spawnersToAdd.Count > 0)
        {
            var spawner = spawnersToAdd[0];
            spawner.Update(this);
            spawners.Add(spawner);
            // The spawner stays at the head during its update and newcomers line up behind it, so
            // index 0 is still the one to drop.
            spawnersToAdd.RemoveAt(0);
        }
        // Lowered only after the list is empty. Any earlier, a spawner made by a waiting one would
        // go straight to the collection and miss its update in this frame.
        isProcessingSpawners = false;
        for (int i = 0, count = runtimeObstacles.Count; i < count; i++)
            runtimeObstacles.GetValueAtIndex(i).Update(this);
    }

    /// <summary>
    /// Takes out what the handlers queued. Until this runs, ended entities are still in their
    /// collections, so the indices of the walk stay valid.
    /// </summary>
    private void ProcessRemove()
    {
        Remove(areasToRemove, groundEffectAreas);
        Remove(projectileToRemove, groundProjectiles);
        Remove(beamToRemove, beams);
        Remove(auraToRemove, auras);
        Remove(normalAttackToRemove, normalAttacks);
        Remove(battleItemsToRemove, battleItems);
        Remove(spawnersToRemove, spawners);
        Remove(obstaclesToRemove, runtimeObstacles);
    }

    private static void Remove<T>(List<EntityId> ids, EntityCollection<T> entities) where T : Entity
    {
        foreach (var id in ids)
            entities.Remove(id);
        // The lists are reused from frame to frame; without clearing, old ids would be removed
        // again each time.
        ids.Clear();
    }

    private void EffectArea_Expired(object? sender, EventArgs e)
    {
        if (sender is not EffectArea area)
            return;
        // Unsubscribing first keeps a repeated expiry from queuing and announcing the same area
        // twice.
        area.Expired -= EffectArea_Expired;
        RemoveLater(area, areasToRemove);
    }

    private void Projectile_Expired(object? sender, ProjectileEventArgs e)
    {
        if (sender is not Projectile projectile)
            return;
        projectile.Expired -= Projectile_Expired;
        RemoveLater(projectile, projectileToRemove);
    }

    /// <summary>Only the first collision is told.</summary>
    private void Projectile_Collided(object? sender, ProjectileEventArgs e)
    {
        if (sender is not Projectile projectile)
            return;
        // Only the collision handler goes; the projectile stays in its collection and is updated
        // until it expires.
        projectile.Collided -= Projectile_Collided;
        OnProjectileCollided(new ProjectileCollidedEventArgs(projectile, e.TargetId, e.ObstacleId));
    }

    private void Beam_Expired(object? sender, BeamEventArgs e)
    {
        if (sender is not Beam beam)
            return;
        // Collisions are heard until the beam expires, so one beam can report many, unlike a
        // projectile.
        beam.Collided -= Beam_Collided;
        beam.Expired -= Beam_Expired;
        RemoveLater(beam, beamToRemove);
    }

    private void Beam_Collided(object? sender, BeamEventArgs e)
    {
        // The beam's own arguments are passed on unchanged.
        if (sender is Beam)
            OnBeamCollided(e);
    }

    private void Aura_Expired(object? sender, AuraEventArgs? e)
    {
        if (sender is not Aura aura)
            return;
        aura.Expired -= Aura_Expired;
        RemoveLater(aura, auraToRemove);
    }

    /// <summary>
    /// Serves spawners from the collection and from the waiting list alike, since AddSpawner
    /// subscribes both.
    /// </summary>
    private void Spawner_Expired(object? sender, EventArgs? e)
    {
        if (sender is not SpawningEntity spawner)
            return;
        spawner.Expired -= Spawner_Expired;
        RemoveLater(spawner, spawnersToRemove);
    }

    /// <summary>
    /// Listeners hear of the removal at once, but the entity leaves its collection only in
    /// ProcessRemove. Until then FindAura and FindBeam can still return an ended one.
    /// </summary>
    private void RemoveLater(Entity entity, List<EntityId> ids)
    {
        ids.Add(entity.EntityId);
        OnSkillEntityRemoved(new SkillEntityRemovedEventArgs(entity.EntityId));
    }

    /// <summary>A deliverer hits once.</summary>
    private void NormalAttack_Hit(object? sender, NormalAttackDelivererEventArgs e)
    {
        if (sender is not NormalAttackDeliverer attack)
            return;
        attack.Hit -= normalAttackHit;
        // The hit itself queues the removal, and listeners get the hit event in place of
        // OnSkillEntityRemoved.
        normalAttackToRemove.Add(attack.EntityId);
        OnNormalAttackHit(new NormalAttackHitEventArgs(attack, e.CollidedPosition));
    }

    private void BattleItem_Activated(object? sender, BattleItemActivatedEventArgs e)
    {
        // New arguments are built from the item's own id, so listeners see the id of the sender
        // whatever the incoming ones held.
        if (sender is BattleItem item)
            OnBattleItemActivated(new BattleItemActivatedEventArgs(item.EntityId));
    }

    private void BattleItem_Recognized(object? sender, BattleItemRecognitionEventArgs e)
    {
        if (sender is BattleItem item)
            OnBattleItemRecognized(new BattleItemRecognitionEventArgs(item.EntityId, e.RecognizedEntityId));
    }

    private void BattleItem_Effected(object? sender, BattleItemEffectEventArgs e)
    {
        if (sender is BattleItem item)
            OnBattleItemEffected(new BattleItemEffectEventArgs(item.EntityId, e.EffectedEntityId));
    }

    private void BattleItem_Expired(object? sender, BattleEntityRemovedEventArgs e)
    {
        if (sender is not BattleItem item)
            return;
        item.Activated -= BattleItem_Activated;
        item.Effected -= BattleItem_Effected;
        item.Recognized -= BattleItem_Recognized;
        item.Expired -= BattleItem_Expired;
        battleItemsToRemove.Add(item.EntityId);
        // Battle items are announced as battle entities when they enter, so their end is told
        // through OnBattleEntityRemoved and not as a removed skill entity.
        OnBattleEntityRemoved(e);
    }

    /// <summary>
    /// Called ahead of any change to a collection, so a refused call leaves the battle as it was.
    /// It throws a plain ArgumentException, which a catch for ArgumentNullException would miss.
    /// </summary>
    private static void ThrowIfNull(object? value, string name)
    {
        if (value is null)
            throw new ArgumentException("A battle can't take in what is missing.", name);
    }
}
