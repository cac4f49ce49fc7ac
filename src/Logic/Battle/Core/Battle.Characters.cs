/*
 * Brings fighters into the battle and finds them again. A stage spawn builds the character, picks
 * its side and hands it to AddCharacter, which subscribes to its events, places it in its group,
 * switches on its passives and announces it last. Support units take a path of their own through
 * SpawnTSSCharacter, while reserved summons go to spawnProcessor. RegisterActiveCharacter fills
 * the lists of active and living characters, and enemyToKill ties stage enemies to the count that
 * Character_Died lowers. Searches by id ask the player's side first and give null when nothing
 * fits.
 */
namespace Zorv.Battles;

// How characters, supporters and support units enter the fight, and where they are found.
public abstract partial class Battle
{
    /// <summary>Of the living, supporters among them. No fight comes near it but one whose summons summon each other.</summary>
    private const int MostFighters = 300;

    /// <summary>Enemies from the stage's spawn points: their deaths lower `RemainEnemyCount`.</summary>
    private readonly HashSet<Character> enemyToKill = [];

    public void RegisterActiveCharacter(Character character)
    {
        // Checked before either list changes, so a throw leaves both as they were.
        AssertRoomFor(character);
        AllActiveCharacters.Add(character);
        AllAliveCharacters.Add(character);
    }

    /// <summary>
    /// Called before the newcomer is counted: with 299 present it may enter as the 300th, with 300
    /// present it throws. A group that doesn't exist yet counts as having no supporters.
    /// </summary>
    internal void AssertRoomFor(BattleEntity comer)
    {
        if (AllAliveCharacters.Count + (PlayerGroup?.Supporters.Count ?? 0) + (EnemyGroup?.Supporters.Count ?? 0) >= MostFighters)
            throw new DataException($"More than {MostFighters} fight at once; the last to come was '{comer.Name}'. Does a summon summon its like?");
    }

    public void RegisterActiveCharacter(IEnumerable<Character> characters)
    {
        // Both lists are filled from one collection. A lazy sequence enumerated twice could run
        // its work twice and put different objects into the two lists.
        var all = characters as ICollection<Character> ?? [.. characters];
        AllActiveCharacters.AddRange(all);
        AllAliveCharacters.AddRange(all);
    }

    /// <summary>
    /// Does nothing for a null character or a tag without a group. Announcing comes last, so
    /// handlers of BattleEntitySpawned meet a character that is placed and has its passives
    /// enabled.
    /// </summary>
    public void AddCharacter(GroupTag tag, Character? character, Vec2 position, bool checkNodeAvailable)
    {
        if (character is null || FindGroup(tag) is not CharacterGroup group)
            return;
        // Subscribed before placement, so events that the character raises while being placed
        // already reach the battle.
        Listen(character);
        group.AddCharacter(character, Ground.Grid, position, checkNodeAvailable);
        // Beacons go only to mobile characters of a PlayerGroup, and destructible projectiles are
        // left out even when they move.
        if (group is PlayerGroup && character is { IsMobile: true, TacticEntityType: not TacticEntityType.DestructibleProjectile })
            group.AttachBeacon(this, character);
        // The passives are initialised and enabled only after the character has joined its group.
        character.InitPassive(this);
        character.EnablePassive(this);
        OnBattleEntitySpawned(new BattleEntitySpawnedEventArgs(group, character));
    }

    /// <summary>
    /// Takes side and position from the character itself, so both must be set beforehand.
    /// </summary>
    public void AddCharacter(Character? character)
    {
        if (character is not null)
            AddCharacter(character.GroupTag, character, character.Position2D, true);
    }

    /// <summary>A non-player character of the stage fights on the player's side.</summary>
    public virtual Character? SpawnCharacterByGroundPoint(SpawnCharacterSetting setting, bool isNPC)
    {
        if (spawnProcessor.CreateCharacter(this, setting, isNPC) is not Character character)
            return null;
        var group = isNPC ? PlayerGroup : EnemyGroup;
        // Only enemies that come this way lower RemainEnemyCount when they die; those passed
        // straight to AddCharacter don't.
        if (!isNPC)
            enemyToKill.Add(character);
        if (character.IsMobile)
        {
            // Set before AddCharacter, which may attach the beacon. With beacons in the group the
            // next free index is asked for; without them an NPC gets 0 and an enemy keeps the
            // index it was created with.
            character.Line = FormationLine.Students;
            if (group.FormationBeacons.Count > 0)
                character.LineIndex = group.GetNextLineIndex(this);
            else if (isNPC)
                character.LineIndex = 0;
        }
        character.SetAppearAction(setting.AppearAction, setting.MovePoints!);
        // The node must be available only if there are no move points, whether the list is null or
        // empty. With two move points, for example, the check is off.
        AddCharacter(group.GroupTag, character, setting.Position, setting.MovePoints is not { Count: > 0 });
        return character;
    }

    public void SpawnSupporterByGroundPoint(SpawnCharacterSetting setting, bool isNPC)
    {
        var hero = HeroSettingFactory.CreateFromPreset(setting, Setting.GroundUniqueId, setting.AIId)!;
        var group = isNPC ? PlayerGroup : EnemyGroup;
        // The ground passives come from the team of the side joined: left for an NPC, right for an
        // enemy. That team must exist in the setting.
        var team = isNPC ? Setting.LeftTeam : Setting.RightTeam;
        var supporter = EntityFactory.CreateSupporter(this, group, hero, team!.GroundPassives!, false, isNPC, 0);
        // The AI group and the condition commands are in place before the supporter joins and is
        // announced.
        supporter.AIGroupId = setting.AIGroupId;
        supporter.InitConditionCommand(setting.ConditionIds!, setting.CommandIds!);
        group.AddSupporter(this, supporter);
        OnBattleEntitySpawned(new BattleEntitySpawnedEventArgs(supporter));
    }

    public void AddSupporter(SupportActor? supporter)
    {
        if (supporter is null || FindGroup(supporter.GroupTag) is not CharacterGroup group)
            return;
        // Supporter_Expired undoes this subscription and passes the expiry on as
        // BattleEntityRemoved.
        supporter.Expired += Supporter_Expired;
        group.AddSupporter(this, supporter);
        OnBattleEntitySpawned(new BattleEntitySpawnedEventArgs(supporter));
    }

    public virtual TSSCharacter SpawnTSSCharacter(Vec2 direction, HeroSetting setting, BattleEntity executer,
        IList<GroundPassiveSetting>? groundPassiveSettings)
    {
        // The executer's tag must belong to one of the two sides, as the group is used without a
        // null check.
        var group = FindGroup(executer.GroupTag)!;
        var unit = spawnProcessor.CreateTSSCharacter(this, setting, group is PlayerGroup, executer.GroupTag == GroupTag.Group01,
            groundPassiveSettings);
        // This method subscribes its own death handler instead of calling Listen, so it is
        // SupportUnit_Died that takes the unit off the living.
        unit.Died += SupportUnit_Died;
        // Only a provisional place, the centre of the side's first formation or zero without
        // formations. The unit has to be in the group with its beacon before the final node is
        // searched.
        var formations = group == PlayerGroup ? Ground.Stage.Formations : Ground.Stage.EnemyFormations;
        group.AddCharacter(unit, Ground.Grid, formations is { Count: > 0 } ? formations[0].Center : Vec2.Zero, true);
        group.AttachBeacon(this, unit);
        var node = SkillEntityFactory.FindTSSSpwanPosition(this, group, unit)!;
        unit.Direction = direction;
        // Position and nearest node are set together from the node found, and obstacles are
        // checked only after the move, when the unit stands on its final spot.
        unit.SetPosition(node.Position2D);
        unit.SetNearestGroundNode(node);
        unit.CheckAndDestroyObstacle(null!);
        unit.InitPassive(this);
        unit.EnablePassive(this);
        BattleSummary?.RegisterTSS(unit);
        OnBattleEntitySpawned(new BattleEntitySpawnedEventArgs(unit));
        return unit;
    }

    /// <summary>The character enters in the next frame's spawn step.</summary>
    public Character ReserveSpawnSummonedCharacter(IEntitySpawnable action, CharacterEntityValue value, Vec2 position, Vec2 direction,
        int index, SkillSlot skillSlot, int extraCostUsed) =>
        spawnProcessor.ReserveSpawnSummonedCharacter(this, action, value, position, direction, index, skillSlot, extraCostUsed);

    public SupportActor ReserveSpawnSummonedSupporter(IEntitySpawnable action, SupporterEntityValue value, int index, int extraCostUsed) =>
        spawnProcessor.ReserveSpawnSummonedSupporter(this, action, value, index, extraCostUsed);

    /// <summary>
    /// Null when the processor returns no character or one of another type.
    /// </summary>
    public ProjectileBoundCharacter? SpawnProjectileBoundCharacter(IEntitySpawnable action, CharacterEntityValue value, Vec2 position,
        Vec2 direction, int index, SkillSlot skillSlot, int extraCostUsed) =>
        spawnProcessor.ReserveSpawnProjectileBoundCharacter(this, action, value, position, direction, index, skillSlot,
            0) as ProjectileBoundCharacter;

    /// <summary>
    /// Usable before the groups exist: a missing group compares unequal to any tag, so the result
    /// is null.
    /// </summary>
    public CharacterGroup? FindGroup(GroupTag tag) =>
        PlayerGroup?.GroupTag == tag ? PlayerGroup
        : EnemyGroup?.GroupTag == tag ? EnemyGroup
        : null;

    /// <summary>
    /// Matches the tag against one side and returns the other, which can itself still be null.
    /// </summary>
    public CharacterGroup? FindOppositeGroup(GroupTag tag) =>
        PlayerGroup?.GroupTag == tag ? EnemyGroup
        : EnemyGroup?.GroupTag == tag ? PlayerGroup
        : null;

    /// <summary>
    /// An invalid id ends in null without a search.
    /// </summary>
    public Character? FindCharacter(EntityId entityId) =>
        entityId.IsValid ? PlayerGroup.FindCharacter(entityId) ?? EnemyGroup.FindCharacter(entityId) : null;

    public Character? FindCharacter(GroupTag tag, int index) => GroupOf(tag).FindCharacter(index);

    public Character? FindCharacter(GroupTag tag, EntityId id) => GroupOf(tag).FindCharacter(id);

    /// <summary>
    /// Battle items come last, after both sides; obstacles are left out, and
    /// FindBattleEntityWithObstacle adds them.
    /// </summary>
    public BattleEntity? FindBattleEntity(EntityId entityId) =>
        PlayerGroup.FindEntity(entityId) ?? EnemyGroup.FindEntity(entityId) ?? battleItems.Find(entityId);

    public BattleEntity? FindBattleEntityWithObstacle(EntityId entityId)
    {
        if (FindBattleEntity(entityId) is BattleEntity entity)
            return entity;
        // Obstacles of the ground are tried before those added at run time.
        foreach (var obstacle in groundObstacles)
            if (obstacle.EntityId == entityId)
                return obstacle;
        return runtimeObstacles.Find(entityId);
    }

    /// <summary>In the fog of war a side sees only what stands in its sight, the dead included.</summary>
    public IReadOnlyList<Character>? FindVisibleCharacters(GroupTag tag) =>
        Setting.EnvironmentType == TacticEnvironment.WarFog ? FindGroup(tag)?.CharactersInSightIncludeDead : AllAliveCharacters;

    /// <summary>Every tag but the player's means the enemy.</summary>
    private CharacterGroup GroupOf(GroupTag tag) => tag == GroupTag.Group01 ? PlayerGroup : EnemyGroup;

    /// <summary>Without it, a fallen support unit would stay on the list and block the places around it.</summary>
    private void SupportUnit_Died(object? sender, KillEventArgs e)
    {
        if (sender is not TSSCharacter unit)
            return;
        // Taken off first, so a further Died from the same unit isn't handled. The method leaves
        // AllActiveCharacters alone.
        unit.Died -= SupportUnit_Died;
        AllAliveCharacters.Remove(unit);
    }
}
