/*
 * Builds characters, supporters, obstacles and battle items through EntityFactory and sets them up
 * for the battle. Summons follow one path: the factory makes the entity, its initial area and
 * summoner details are set where they apply, characters are placed, initial abilities are applied,
 * and the result is put into a reserve list. Update later hands the reserved entities to the
 * battle and empties the lists. The Create methods do not queue anything, so their callers decide
 * what happens to the entity they get.
 */
namespace Zorv.Battles;

/// <summary>
/// Makes the entities that appear during a battle. Summons wait here for the next frame, so that no list changes while it is walked.
/// </summary>
public sealed class SpawnProcessor
{
    /// <summary>
    /// These characters are complete, with group, position and abilities set, but the battle does
    /// not get them until Update.
    /// </summary>
    private readonly List<Character> spawnReserves = [];
    private readonly List<SupportActor> supporterSpawnReserves = [];

    /// <summary>
    /// Tells how many summons are made but not yet handed over: 2 characters and 1 supporter give
    /// 3.
    /// </summary>
    public int ReservedCount => spawnReserves.Count + supporterSpawnReserves.Count;

    public void Update(Battle battle)
    {
        // Count is read again on each pass, so a character reserved while another is being added
        // still enters in this call. A foreach would throw in that case.
        for (var i = 0; i < spawnReserves.Count; i++)
            battle.AddCharacter(spawnReserves[i]);
        spawnReserves.Clear();
        // Characters go in before supporters. A character reserved during this loop stays for the
        // next Update, because its list has already been walked and cleared.
        for (var i = 0; i < supporterSpawnReserves.Count; i++)
            battle.AddSupporter(supporterSpawnReserves[i]);
        supporterSpawnReserves.Clear();
    }

    /// <summary>
    /// Makes the character at once and queues it for the executer's own group. The returned
    /// character can be used before it has entered the battle.
    /// </summary>
    public Character ReserveSpawnProjectileBoundCharacter(Battle battle, IEntitySpawnable action, CharacterEntityValue value, Vec2 position,
        Vec2 direction, int index, SkillSlot skillSlot, int extraCostUsed)
    {
        var character = CreateProjectileBoundCharacter(battle, action, value, position, direction, extraCostUsed);
        return Reserve(character, value, battle.FindGroup(action.Executer.GroupTag));
    }

    public Character ReserveSpawnSummonedCharacter(Battle battle, IEntitySpawnable action, CharacterEntityValue value, Vec2 position,
        Vec2 direction, int index, SkillSlot skillSlot, int extraCostUsed)
    {
        var character = CreateSummonedCharacter(battle, action, value, position, direction, index, extraCostUsed);
        var tag = action.Executer.GroupTag;
        // The side is relative to the executer: with SummonAsEnemy, an enemy's summon joins the
        // group opposite the enemy.
        return Reserve(character, value, value.SummonAsEnemy ? battle.FindOppositeGroup(tag) : battle.FindGroup(tag));
    }

    /// <summary>
    /// Turns a failed creation into an exception, so that no null reaches the list that Update
    /// walks. The group is set before queuing, since Update passes on only the character.
    /// </summary>
    private Character Reserve(Character? character, CharacterEntityValue value, CharacterGroup? group)
    {
        if (character is null)
            throw new ArgumentException($"Nothing could be summoned as '{value.SpawnTemplateId}'.", nameof(character));
        character.CharacterGroup = group!;
        spawnReserves.Add(character);
        return character;
    }

    /// <summary>
    /// Makes the same null check as Reserve but queues in the supporters' list, because Update
    /// hands these to AddSupporter.
    /// </summary>
    public SupportActor ReserveSpawnSummonedSupporter(Battle battle, IEntitySpawnable action, SupporterEntityValue value, int index,
        int extraCostUsed)
    {
        var supporter = CreateSummonedSupporter(battle, action, value, index, extraCostUsed)
            ?? throw new ArgumentException($"No supporter could be summoned as '{value.SpawnTemplateId}'.", "supporter");
        supporterSpawnReserves.Add(supporter);
        return supporter;
    }

    /// <summary>
    /// Makes a character from the stage's own setting, not from a skill. Returns null when the
    /// factory makes none, and leaves adding the character to the caller.
    /// </summary>
    public Character? CreateCharacter(Battle battle, SpawnCharacterSetting setting, bool isNPC)
    {
        var character = EntityFactory.CreateFromPreset(battle, setting, isNPC, isNPC, setting.AIId, 0);
        if (character is null)
            return null;
        character.SetPosition(setting.Position);
        character.Direction = setting.Direction;
        character.AIGroupId = setting.AIGroupId;
        character.InitConditionCommand(setting.ConditionIds!, setting.CommandIds!);
        return character;
    }

    /// <summary>
    /// Draws a fresh obstacle id from the battle and applies the abilities before returning.
    /// CreateObstacle, by contrast, takes its id from the caller and applies none.
    /// </summary>
    public GroundObstacle CreateRuntimeObstacle(Battle battle, IEntitySpawnable action, Vec3 position, Vec3 forward,
        ObstacleEntityValue value, int extraCostUsed)
    {
        var obstacle = CreateObstacle(battle.Provider.NextId(BattleEntityType.Obstacle), value.SpawnTemplateId, position, forward);
        ApplyInitialAbilities(battle, action, obstacle, value.InitialAbilities, value.EntityName, extraCostUsed);
        return obstacle;
    }

    public GroundObstacle CreateObstacle(EntityId entityId, string obstacleId, Vec3 position, Vec3 forward) =>
        EntityFactory.CreateObstacle(entityId, obstacleId, position, forward, null!, null!);

    /// <summary>
    /// The item takes its side from the executer's group tag, as do the two variants below.
    /// </summary>
    public BattleItem CreateBattleItem(EntityId entityId, Vec2 position, Vec2 direction, BattleItemEntityValue value, BattleEntity executer,
        int skillId, int index, SkillSlot skillSlot, int extraCostUsed) =>
        EntityFactory.CreateBattleItem(executer, entityId, value, skillId, position, direction, executer.GroupTag, index, skillSlot,
            extraCostUsed);

    public BattleItem CreateBlockedArea(EntityId entityId, Vec2 position, Vec2 direction, BlockedAreaBattleItemEntityValue value,
        BattleEntity executer, int skillId, int index, SkillSlot skillSlot, int extraCostUsed) =>
        EntityFactory.CreateBlockedAreaBattleItem(executer, entityId, value, skillId, position, direction, executer.GroupTag, index,
            skillSlot, extraCostUsed);

    /// <summary>
    /// Takes a target in place of a position and direction, since the item is attached to that
    /// entity.
    /// </summary>
    public BattleItem CreateAttachedBattleItem(BattleEntity attachTarget, EntityId entityId, BattleItemEntityValue value,
        BattleEntity executer, int skillId, int index, SkillSlot skillSlot, int extraCostUsed) =>
        EntityFactory.CreateAttachedBattleItem(executer, attachTarget, entityId, value, skillId, executer.GroupTag, index, skillSlot,
            extraCostUsed);

    public TSSCharacter CreateTSSCharacter(Battle battle, HeroSetting setting, bool isUsePlayerCoolTime, bool isInvokerGroupTag1,
        IList<GroundPassiveSetting>? groundPassiveSettings) =>
        EntityFactory.CreateTacticalSupportSystem(battle, setting, groundPassiveSettings!, isUsePlayerCoolTime, isInvokerGroupTag1);

    private static Character? CreateProjectileBoundCharacter(Battle battle, IEntitySpawnable action, CharacterEntityValue value,
        Vec2 position, Vec2 direction, int extraCostUsed)
    {
        if (CreateFromSummon(battle, action, value) is not Character character)
            return null;
        StartInitialArea(battle, action, value, position);
        // Takes the nearest node as it is, while a summoned character below gets one that is
        // walkable and can be stayed on.
        Place(character, position, direction, battle.Ground.Grid.NearestNode(position));
        ApplyInitialAbilities(battle, action, character, value.InitialAbilities, value.EntityName, extraCostUsed);
        return character;
    }

    private static Character? CreateSummonedCharacter(Battle battle, IEntitySpawnable action, CharacterEntityValue value, Vec2 position,
        Vec2 direction, int index, int extraCostUsed)
    {
        if (CreateFromSummon(battle, action, value) is not Character character)
            return null;
        // Started before the summoner details are set, because they include the area's spawner; it
        // is null when the value has no initial area.
        var spawner = StartInitialArea(battle, action, value, position);
        // Only these three kinds record who summoned them and by which skill. Any other character
        // skips this step but is still placed and given its abilities.
        if (character is SummonedCharacter
            {
                TacticEntityType: TacticEntityType.Vehicle or TacticEntityType.Summoned
            or TacticEntityType.Hallucination
            } summon)
            summon.SetSummonerInfo(action.Executer, action.SkillId, index, value.DestroyAlreadyExist, spawner!);
        // The node search does not move the character: it stands at the given position, and only
        // its nearest node is the one found.
        Place(character, position, direction, battle.Ground.Grid.FindNearestCanStayNode(position, GroundNodeType.WalkAble));
        ApplyInitialAbilities(battle, action, character, value.InitialAbilities, value.EntityName, extraCostUsed);
        return character;
    }

    private static SupportActor? CreateSummonedSupporter(Battle battle, IEntitySpawnable action, SupporterEntityValue value, int index,
        int extraCostUsed)
    {
        // Equipment, weapon and gear are switched by the summon's value, just as for characters.
        var supporter = EntityFactory.CreateFromSummon(battle, value, action.Executer, 0, IsPlayers(battle, action),
            value.SetEquipments, value.SetCharacterWeapon, value.SetCharacterGear);
        if (supporter is null)
            return null;
        if (supporter is SummonedSupportActor { TacticEntityType: TacticEntityType.Summoned } summon)
            summon.SetSummonerInfo(action.Executer, action.SkillId, index, value.DestroyAlreadyExist);
        // A supporter is not placed first, so the abilities use whatever position the factory gave
        // it.
        ApplyInitialAbilities(battle, action, supporter, value.InitialAbilities, value.EntityName, extraCostUsed);
        return supporter;
    }

    private static Character? CreateFromSummon(Battle battle, IEntitySpawnable action, CharacterEntityValue value) =>
        EntityFactory.CreateFromSummon(battle, value, action.Executer, 0, IsPlayers(battle, action),
            value.SetEquipments, value.SetCharacterWeapon, value.SetCharacterGear);

    /// <summary>
    /// Looks at the executer's group, not at the one the summon will join.
    /// </summary>
    private static bool IsPlayers(Battle battle, IEntitySpawnable action) => battle.FindGroup(action.Executer.GroupTag) is PlayerGroup;

    private static AreaSpawner? StartInitialArea(Battle battle, IEntitySpawnable action, CharacterEntityValue value, Vec2 position) =>
        value.InitialAreaSpawnerEntity is AreaSpawnerValue area ? battle.SpawnInitialArea(action, area, action.ExtraCostUsed, position)
        : null;

    /// <summary>
    /// Has to run before the initial abilities, which read the entity's position. A summon gets no
    /// condition or command ids from the stage, hence the nulls.
    /// </summary>
    private static void Place(Character character, Vec2 position, Vec2 direction, GroundNode? node)
    {
        character.SetPosition(position);
        character.Direction = direction;
        character.InitConditionCommand(null!, null!);
        character.SetNearestGroundNode(node!);
    }

    private static void ApplyInitialAbilities(Battle battle, IEntitySpawnable action, BattleEntity entity,
        IEnumerable<SkillAbilityValue>? abilities, string entityName, int extraCostUsed)
    {
        // Having no abilities is normal and leaves the entity as it was made.
        if (abilities is null)
            return;
        var executer = action.Executer;
        // The entity is passed as its own target, and its position stands for both points. The
        // direction runs from the executer to the entity: from (1, 1) to (4, 5) it is (3, 4), not
        // normalised.
        foreach (var ability in abilities)
            SkillService.ApplyAbility(battle, executer, entity, entity, action.SkillId, action.SkillSlot, extraCostUsed, entityName,
                ability, entity.Position2D, entity.Position2D, entity.Position2D - executer.Position2D, executer, 0);
    }
}
