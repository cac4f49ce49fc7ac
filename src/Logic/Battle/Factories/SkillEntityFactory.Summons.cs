/*
 * Brings a skill's characters, supporters, obstacles and battle items into a battle, places a
 * side's support unit, and starts spawners that bring more entities over time. The summon methods
 * share one path: ask for earlier summons to be cleared, test the chance with IsLucky, find a
 * place where one is needed, and hand the result to the battle. Spawner methods build their object
 * and pass it to Start, which initialises it and then adds it. Finding a free node for the support
 * unit is a separate task that reads the ground, the characters and the obstacles. Nothing is
 * stored here between calls.
 */
namespace Zorv.Battles;

// Summons, things left on the ground, and entities that spawn others over time.
public static partial class SkillEntityFactory
{
    /// <summary>Earlier summons of the same skill, place and template go, even when chance then brings no new one.</summary>
    private static void ClearEarlier(Battle battle, IEntitySpawnable action, SummonEntityValue value, int index, long idToClear,
        bool isTSS = false)
    {
        // Nothing is removed at this point. The request goes to the battle with the group,
        // executer, skill, index and template id that tell which earlier summon is meant.
        if (value.DestroyAlreadyExist)
            battle.OnSummonedEntityClearRequested(new SummonedEntityClearRequestEventArgs(action.Executer.GroupTag,
                action.Executer.EntityId, action.SkillId, index, idToClear, isTSS));
    }

    /// <summary>
    /// The character is reserved with the battle and not created here. A failed chance, no position
    /// or no fitting node ends the call, but by then the request to clear has already gone out.
    /// </summary>
    public static void SpawnSummonedCharacter(Battle battle, IEntitySpawnable action, CharacterEntityValue value, int index)
    {
        ArgumentNullException.ThrowIfNull(battle);
        var row = DataManager.Need<CharacterData>().GetCharacterData(value.SpawnTemplateId);
        // The row has to be read before the chance is tested, because the request needs its id and
        // must say whether the template is a vehicle.
        ClearEarlier(battle, action, value, index, row.Id, row.TacticEntityType == TacticEntityType.Vehicle);
        if (!IsLucky(battle, value))
            return;
        var direction = action.FindSpawnDirection(battle, value);
        var position = action.FindSpawnPosition(battle, value);
        if (IsNowhere(position))
            return;
        // With the check on, the summon is cancelled if no node is found for a body of this
        // radius. With it off, node stays null and the nearest walkable one is used.
        GroundNode? node = null;
        if (value.CheckSpawnPositionMovable
            && !SkillService.TryGetCharacterSpawnableNode(battle, MathHelper.ToMeter(row.BodyRadius), position, out node, null))
            return;
        // If the grid offers no node to stay on either, nothing is summoned.
        node ??= battle.Ground.Grid.FindNearestCanStayNode(position, GroundNodeType.WalkAble);
        if (node is not null)
            battle.ReserveSpawnSummonedCharacter(action, value, node.Position2D, direction, index, action.SkillSlot, action.ExtraCostUsed);
    }

    /// <summary>
    /// No position is worked out here, so there is no test for nowhere. The character row is read
    /// just for the id in the request to clear.
    /// </summary>
    public static void SpawnSummonedSupporter(Battle battle, IEntitySpawnable action, SupporterEntityValue value, int index)
    {
        ArgumentNullException.ThrowIfNull(battle);
        ClearEarlier(battle, action, value, index, DataManager.Need<CharacterData>().GetCharacterData(value.SpawnTemplateId).Id);
        if (IsLucky(battle, value))
            battle.ReserveSpawnSummonedSupporter(action, value, index, action.ExtraCostUsed);
    }

    /// <summary>
    /// An obstacle is spawned directly, not reserved, at the visual position of the node found for
    /// it. Without a fitting node the call ends with no error.
    /// </summary>
    public static void SpawnObstacle(Battle battle, IEntitySpawnable action, ObstacleEntityValue value, int index)
    {
        ArgumentNullException.ThrowIfNull(battle);
        // One hash serves twice, as the id in the request to clear and as the key of the template
        // lookup.
        var key = XXHashService.CalculateHash(value.SpawnTemplateId);
        ClearEarlier(battle, action, value, index, key);
        if (!IsLucky(battle, value))
            return;
        var direction = action.FindSpawnDirection(battle, value);
        var position = action.FindSpawnPosition(battle, value);
        if (IsNowhere(position))
            return;
        // The lookup comes after the chance and the position, so an unknown template throws only
        // on a call that gets this far.
        var template = GroundObstacleDataRepository.Instance.Find(key)
            ?? throw new DataException($"There is no obstacle '{value.SpawnTemplateId}' to summon.");
        if (SkillService.TryGetObstacleSpawnableNode(battle, template, position, direction, out var node) && node is not null)
            battle.SpawnRuntimeObstacle(action, value, node.PositionVisual, MathHelper.ConvertToVisual(direction), index, action.SkillSlot,
                action.ExtraCostUsed);
    }

    // Items.

    private static void ClearEarlier(Battle battle, IEntitySpawnable action, BattleItemEntityValue value, int index) =>
        ClearEarlier(battle, action, value, index, IdToClearOf(value.SpawnTemplateId));

    /// <summary>By which an item knows that a request to clear means it.</summary>
    public static long IdToClearOf(string templateId) => HashFold.Text(templateId);

    public static void SpawnBlockedAreaBattleItem(Battle battle, IEntitySpawnable action, BlockedAreaBattleItemEntityValue value, int index)
    {
        ClearEarlier(battle, action, value, index);
        if (!IsLucky(battle, value))
            return;
        // Direction is asked before position here, while PlaceBattleItem asks the other way round.
        // Swapping either could change what later random tests give.
        var direction = action.FindSpawnDirection(battle, value);
        var position = action.FindSpawnPosition(battle, value);
        if (!IsNowhere(position))
            battle.SpawnBlockedArea(position, direction, value, action.Executer, action.SkillId, index, action.SkillSlot,
                action.ExtraCostUsed);
    }

    /// <summary>An item meant for a character that isn't there doesn't appear.</summary>
    public static void SpawnAttachedBattleItem(Battle battle, IEntitySpawnable action, BattleItemEntityValue value, int index)
    {
        ClearEarlier(battle, action, value, index);
        if (!IsLucky(battle, value))
            return;
        // These four position types are the ones for which FindCarrier can name someone. With
        // another type, such as WorldPosition, the item is put down like a plain one.
        if (value.SpawnPositionType is not (SpawnPositionTypes.Invoker or SpawnPositionTypes.InputBattleEntity
            or SpawnPositionTypes.BattleEntity
            or SpawnPositionTypes.SkillCommandSelectedTarget))
            PlaceBattleItem(battle, action, value, index);
        else if (FindCarrier(action, value) is BattleEntity carrier)
            battle.SpawnAttachedBattleItem(carrier, value, action.Executer, action.SkillId, index, action.SkillSlot, action.ExtraCostUsed);
    }

    public static void SpawnBattleItem(Battle battle, IEntitySpawnable action, BattleItemEntityValue value, int index)
    {
        ClearEarlier(battle, action, value, index);
        if (IsLucky(battle, value))
            PlaceBattleItem(battle, action, value, index);
    }

    /// <summary>
    /// Callers have already cleared and tested the chance. A second test here would turn a chance
    /// of one half into one quarter.
    /// </summary>
    private static void PlaceBattleItem(Battle battle, IEntitySpawnable action, BattleItemEntityValue value, int index)
    {
        var position = action.FindSpawnPosition(battle, value);
        var direction = action.FindSpawnDirection(battle, value);
        if (!IsNowhere(position))
            battle.SpawnBattleItem(position, direction, value, action.Executer, action.SkillId, index, action.SkillSlot,
                action.ExtraCostUsed);
    }

    // The side's support unit.

    public static void SpawnTSS(Battle battle, IEntitySpawnable action, SummonTSSEntityValue summonTSSEntityData)
    {
        var executer = action.Executer;
        // The right team is the fallback, not a match: it is taken whenever the left team is
        // missing or has another group tag.
        var side = battle.Setting.LeftTeam is TeamSetting left && left.GroupTag == executer.GroupTag ? left : battle.Setting.RightTeam;
        // Asked even if the side turns out to have no support unit.
        var direction = action.FindSpawnDirection(battle, summonTSSEntityData);
        if (side?.TacticalSupportSystemSetting is HeroSetting unit)
            battle.SpawnTSSCharacter(direction, unit, executer, side.GroundPassives);
    }

    /// <summary>The next free node outwards from where its side has got to. An air unit takes that place as it is.</summary>
    public static GroundNode? FindTSSSpwanPosition(Battle battle, CharacterGroup characterGroup, TSSCharacter tss)
    {
        // Without a beacon there is no path to measure progress on, so the unit keeps the node
        // nearest to it.
        if (characterGroup.FindFormationBeacon(tss) is not GroundFormationBeacon beacon)
            return tss.NearestGroundNode;
        // Both calls prepare the path that is read next, so they have to come first.
        beacon.CreateFormationBeaconPathInSection();
        beacon.GetPathToCurPositionInFormationBeacon(true, false);
        if (beacon.PathList is not { Count: > 0 } path)
            return tss.NearestGroundNode;
        // With 11 nodes, a ratio of 0.58 gives 0.58 * 10 = 5.8, cut to index 5, and a ratio of 1
        // gives the last index, 10. The index is in range as long as the ratio lies between 0 and
        // 1.
        var start = path[Truncate.ToInt32(beacon.MaxPositionRatioInGroup * (path.Count - 1))];
        if (tss.IsAirUnit)
            return start;
        // This test looks at the unit's present body and not at a node, so a unit blocked now
        // would fail at every node of the spiral.
        if (IsBlockedByObstacle(battle, tss))
            return start;
        // Rings beyond the grid's own size hold nothing.
        var grid = battle.Ground.Grid;
        // A grid of 40 by 30 gives 2 * 40 + 1 = 81. A square that wide reaches 40 cells to each
        // side, enough to cover the grid even from a corner. Coordinates without a node are
        // skipped, and the first node that passes wins.
        foreach (var (x, y) in SkillService.SquareSpiral(start.X, start.Y, 2 * Math.Max(grid.X, grid.Y) + 1))
            if (grid[x, y] is GroundNode node && CheckTSSAreaToSpawn(battle, node, tss))
                return node;
        return start;
    }

    public static bool CheckTSSAreaToSpawn(Battle battle, GroundNode node, TSSCharacter tss)
    {
        if (tss.IsCheckTSSBlockedNode && node.TSSBlocked)
            return false;
        var radius = tss.BodyRadius;
        // Only the unit's own radius counts, as a distance between nodes. With a radius of 3, a
        // squared distance of 8 blocks the node and 9 does not.
        foreach (var character in battle.AllAliveCharacters)
            if (GroundNode.DistanceSqr(character.NearestGroundNode, node) < radius * radius)
                return false;
        return !IsBlockedByObstacle(battle, tss);
    }

    /// <summary>Where the unit stands now, whatever node it looks at.</summary>
    private static bool IsBlockedByObstacle(Battle battle, TSSCharacter tss)
    {
        foreach (var obstacle in battle.GroundObstacles)
            if (Blocks(obstacle))
                return true;
        foreach (var obstacle in battle.RuntimeObstacles)
            if (Blocks(obstacle))
                return true;
        return false;

        // An obstacle blocks only while it stands, can't be crashed by the unit and has a box for
        // this test.
        bool Blocks(GroundObstacle obstacle) =>
            obstacle is { IsCrashByTSS: false, IsDestroyed: false, TSSBlockedOBB: OBB box } && box.Collide(tss.Body.Collision);
    }

    // Spawners. They have no chance of their own; what they spawn has.

    public static void SpawnGroupSpawner(Battle battle, IEntitySpawnable spawnable, SummonGroupSpawnerValue value) =>
        Start(battle, spawnable, value,
            new SummonGroupSpawner(battle.Provider.NextId(BattleEntityType.EffectArea), spawnable.Executer, spawnable.SkillId,
                spawnable.SkillSlot, spawnable.ExtraCostUsed, value, spawnable.GetSkillCommandSelectedTarget(),
                spawnable.GetSkillCommandSelectedPosition()));

    /// <summary>
    /// The arguments are evaluated before Start runs, so the id is taken first and the spawn
    /// position is asked for last.
    /// </summary>
    public static void SpawnAreaSpawner(Battle battle, IEntitySpawnable spawnable, AreaSpawnerValue value, long range) =>
        Start(battle, spawnable, value,
            CreateAreaSpawner(battle.Provider.NextId(BattleEntityType.EffectArea), spawnable.Executer, spawnable.SkillId,
                spawnable.SkillSlot, spawnable.ExtraCostUsed, value, range, spawnable.GetSkillCommandSelectedTarget(),
                spawnable.GetSkillCommandSelectedPosition()));

    public static void SpawnSkillEntityTimelineSpawner(Battle battle, IEntitySpawnable spawnable, SkillEntitySpawnerValue value,
        long range) =>
        Start(battle, spawnable, value,
            CreateSkillEntityTimelineSpawner(battle.Provider.NextId(BattleEntityType.EffectArea), spawnable.Executer, spawnable.SkillId,
            spawnable.SkillSlot, spawnable.ExtraCostUsed, value, spawnable, range, spawnable.GetSkillCommandSelectedTarget(),
            spawnable.GetSkillCommandSelectedPosition()));

    /// <summary>
    /// The executer, skill and slot aren't passed one by one; the spawner gets the spawnable that
    /// holds them.
    /// </summary>
    public static void SpawnRandomProjectileSpawner(Battle battle, IEntitySpawnable spawnable, RandomProjectileEntitySpawnerValue value,
        int skillLevel, long range) =>
        Start(battle, spawnable, value,
            new RandomProjectileEntitySpawner(battle.Provider.NextId(BattleEntityType.EffectArea), spawnable, value, skillLevel, range,
            spawnable.GetSkillCommandSelectedTarget(), spawnable.GetSkillCommandSelectedPosition()));

    private static void Start(Battle battle, IEntitySpawnable spawnable, SkillEntityValue value, SpawningEntity spawner)
    {
        // Init comes before the spawner is added, so the battle never receives one that has no
        // position yet.
        spawner.Init(battle, spawnable.FindSpawnPosition(battle, value), null);
        battle.AddSpawner(spawner);
    }

    /// <summary>
    /// Builds the object and no more. A caller that doesn't come through SpawnAreaSpawner has to
    /// supply the id, call Init and add the spawner to the battle.
    /// </summary>
    public static AreaSpawner CreateAreaSpawner(EntityId id, BattleEntity executer, int skillId, SkillSlot skillSlot, int extraCostUsed,
        AreaSpawnerValue value, long range, BattleEntity? skillCommandSelectedTarget, Vec2 skillCommandSelectedPosition) =>
        new(id, executer, skillId, skillSlot, extraCostUsed, value, range, skillCommandSelectedTarget, skillCommandSelectedPosition);

    /// <summary>
    /// Nothing is initialised or added here either. The spawnable may be null, though
    /// SpawnSkillEntityTimelineSpawner passes its own.
    /// </summary>
    public static SkillEntityTimelineSpawner CreateSkillEntityTimelineSpawner(EntityId id, BattleEntity executer, int skillId,
        SkillSlot skillSlot, int extraCostUsed, SkillEntitySpawnerValue value, IEntitySpawnable? spawnable, long range,
        BattleEntity? skillCommandSelectedTarget, Vec2 skillCommandSelectedPosition) =>
        new(id, executer, skillId, skillSlot, extraCostUsed, value, spawnable, range, skillCommandSelectedTarget,
            skillCommandSelectedPosition);
}
