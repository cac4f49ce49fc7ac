/*
 * Brings characters and supporters into the battle and looks them up by group, index or id. Most
 * characters pass through AddCharacter, which listens to them, puts them in their group, starts
 * their passives and then announces them; SpawnCharacterByGroundPoint builds one from a setting
 * first. TSS units take a path of their own, because their place is searched for after they have
 * joined. Lookups go to PlayerGroup before EnemyGroup, and groups must have been set up before
 * anything enters.
 */
namespace Zorv.Battles;

/// Who fights: how characters and supporters enter, and how they are found.
public abstract partial class Battle
{
    private readonly SpawnProcessor spawnProcessor = new();
    private readonly HashSet<Character> enemyToKill = [];

    /// In order of entry; never shrinks.
    public List<Character> AllActiveCharacters { get; } = [];
    /// Neither dead nor dying. The groups keep it.
    public List<Character> AllAliveCharacters { get; } = [];
    public BattleEntityIdProvider Provider { get; } = new();
    /// <summary>
    /// The same object as Provider, so ids drawn through either name come from one source.
    /// </summary>
    public BattleEntityIdProvider EntityIdProvider => Provider;
    /// <summary>
    /// Null until a derived battle sets it. FindGroup and FindOppositeGroup allow for that; the
    /// lookups by id or index do not.
    /// </summary>
    public PlayerGroup PlayerGroup { get; protected set; } = null!;
    public abstract CharacterGroup EnemyGroup { get; }
    public CharacterGroupTargetSideMapping TargetSideMapping { get; private set; } = new();
    public int TotalEnemyCount { get; set; }
    public int RemainEnemyCount { get; set; }
    public List<SupportActor> PlayerSupporters => PlayerGroup.Supporters;
    public List<SupportActor> EnemySupporters => EnemyGroup.Supporters;

    /// Only the enemy's centre is halved.
    public Vec2 GroundCenter => PlayerGroup.Center + EnemyGroup.Center * 0.5f;

    protected abstract void InitGroups(BattleSetting battleSetting);

    /// <summary>
    /// Starts from a fresh mapping, so a second call replaces the first instead of adding to it.
    /// Each side is its own ally, and the enemy relation is entered in both directions.
    /// </summary>
    protected void MapFriendOrFoe(GroupTag playerTag, GroupTag enemyTag)
    {
        TargetSideMapping = new CharacterGroupTargetSideMapping();
        TargetSideMapping.AddAllyGroup(playerTag, playerTag);
        TargetSideMapping.AddAllyGroup(enemyTag, enemyTag);
        TargetSideMapping.AddEnemyGroup(playerTag, enemyTag);
        TargetSideMapping.AddEnemyGroup(enemyTag, playerTag);
        TargetSideMapping.SetGroupForPlayerSideInObstacle(playerTag);
    }

    /// <summary>
    /// Does not look for duplicates. A character registered twice would be in AllActiveCharacters
    /// twice and be updated twice in each frame.
    /// </summary>
    public void RegisterActiveCharacter(Character character)
    {
        AllActiveCharacters.Add(character);
        AllAliveCharacters.Add(character);
    }

    public void AddCharacter(Character character) => AddCharacter(character.GroupTag, character, character.Position2D, true);

    /// <summary>
    /// Silently does nothing for a null character or a tag that belongs to neither group.
    /// </summary>
    public void AddCharacter(GroupTag tag, Character? character, Vec2 position, bool checkNodeAvailable)
    {
        if (character == null || FindGroup(tag) is not { } group)
            return;
        // Listening comes first so that events raised while the character is placed or its
        // passives start are heard.
        Listen(character);
        group.AddCharacter(character, Ground.Grid, position, checkNodeAvailable);
        // Only mobile characters of the player group get a beacon here, and destructible
        // projectiles are left out even when mobile.
        if (group is PlayerGroup && character.IsMobile && character.TacticEntityType != TacticEntityType.DestructibleProjectile)
            group.AttachBeacon(this, character);
        // Passives start once the character stands in its group. The announcement comes last, so
        // listeners see it placed and with its passives enabled.
        character.InitPassive(this);
        character.EnablePassive(this);
        OnBattleEntitySpawned(new BattleEntitySpawnedEventArgs(group, character));
    }

    public virtual Character? SpawnCharacterByGroundPoint(SpawnCharacterSetting setting, bool isNPC)
    {
        var character = spawnProcessor.CreateCharacter(this, setting, isNPC);
        if (character == null)
            return null;
        // An NPC here fights on the player's side; anyone else joins the enemy and is noted in
        // enemyToKill.
        var group = isNPC ? PlayerGroup : EnemyGroup;
        if (!isNPC)
            enemyToKill.Add(character);
        if (character.IsMobile)
        {
            character.Line = FormationLine.Students;
            // With a formation beacon the group gives out the next index. Without one an NPC gets
            // 0, and an enemy keeps the index it was created with.
            if (group.HasFormationBeacon)
                character.LineIndex = group.GetNextLineIndex(this);
            else if (isNPC)
                character.LineIndex = 0;
        }
        character.SetAppearAction(setting.AppearAction, setting.MovePoints);
        // The node is checked only when there are no move points, null and empty being the same. A
        // character with two move points is placed at its position without that check.
        AddCharacter(group.GroupTag, character, setting.Position, setting.MovePoints is not { Count: > 0 });
        return character;
    }

    public void SpawnSupporterByGroundPoint(SpawnCharacterSetting setting, bool isNPC)
    {
        if (HeroSettingFactory.CreateFromPreset(setting, Setting.GroundUniqueId, setting.AIId) is not { } hero)
            return;
        var group = isNPC ? PlayerGroup : EnemyGroup;
        // Passives come from the left team for an NPC and from the right team otherwise. A missing
        // team gives null.
        var passives = (isNPC ? Setting.LeftTeam : Setting.RightTeam)?.GroundPassives;
        var supporter = EntityFactory.CreateSupporter(this, group, hero, passives, false, isNPC, 0);
        supporter.AIGroupId = setting.AIGroupId;
        supporter.InitConditionCommand(setting.ConditionIds, setting.CommandIds);
        group.AddSupporter(this, supporter);
        OnBattleEntitySpawned(new BattleEntitySpawnedEventArgs(supporter));
    }

    public void AddSupporter(SupportActor? supporter)
    {
        if (supporter == null || FindGroup(supporter.GroupTag) is not { } group)
            return;
        // Subscribed before the supporter joins, so an expiry during AddSupporter would still be
        // passed on.
        supporter.Expired += OnSupporterExpired;
        group.AddSupporter(this, supporter);
        OnBattleEntitySpawned(new BattleEntitySpawnedEventArgs(supporter));
    }

    /// <summary>
    /// Passes the event on with the battle as sender in place of the supporter.
    /// </summary>
    private void OnSupporterExpired(object? sender, BattleEntityRemovedEventArgs args) => BattleEntityRemoved?.Invoke(this, args);

    /// A support unit drives in where its team needs it.
    public virtual TSSCharacter SpawnTSSCharacter(Vec2 direction, HeroSetting setting, BattleEntity executer, List<GroundPassiveSetting>? groundPassiveSettings)
    {
        // The executer must belong to one of the two groups, as the result is used without a null
        // check.
        var group = FindGroup(executer.GroupTag)!;
        var unit = spawnProcessor.CreateTSSCharacter(this, setting, group is PlayerGroup, executer.GroupTag == GroupTag.Group01, groundPassiveSettings);
        var formations = ReferenceEquals(group, PlayerGroup) ? Ground.Stage.Formations : Ground.Stage.EnemyFormations;
        // Only a provisional place: the centre of the first formation, or zero when there is none.
        // The final node is found below.
        group.AddCharacter(unit, Ground.Grid, formations?.FirstOrDefault()?.Center ?? Vec2.Zero, true);
        group.AttachBeacon(this, unit);
        // The search is given the group and the unit, so it runs after the unit has joined and has
        // its beacon. Position and nearest node are then set together from the result.
        var node = SkillEntityFactory.FindTSSSpwanPosition(this, group, unit);
        unit.Direction2D = direction;
        unit.SetPosition(node.Position2D);
        unit.SetNearestGroundNode(node);
        // Must follow the move, so that obstacles are checked where the unit now stands.
        unit.CheckAndDestroyObstacle(null);
        unit.InitPassive(this);
        unit.EnablePassive(this);
        // Nothing else hears of its death, and a dead one would go on blocking places to stand.
        unit.Died += (_, _) => AllAliveCharacters.Remove(unit);
        BattleSummary?.RegisterTSS(unit);
        OnBattleEntitySpawned(new BattleEntitySpawnedEventArgs(unit));
        return unit;
    }

    public Character ReserveSpawnSummonedCharacter(IEntitySpawnable action, CharacterEntityValue value, Vec2 position, Vec2 direction, int index, SkillSlot skillSlot, int extraCostUsed) =>
        spawnProcessor.ReserveSpawnSummonedCharacter(this, action, value, position, direction, index, extraCostUsed);

    public SupportActor ReserveSpawnSummonedSupporter(IEntitySpawnable action, SupporterEntityValue value, int index, int extraCostUsed) =>
        spawnProcessor.ReserveSpawnSummonedSupporter(this, action, value, index, extraCostUsed);

    /// Its extra cost is always 0.
    public ProjectileBoundCharacter? SpawnProjectileBoundCharacter(IEntitySpawnable action, CharacterEntityValue value, Vec2 position, Vec2 direction) =>
        spawnProcessor.ReserveSpawnProjectileBoundCharacter(this, action, value, position, direction, 0) as ProjectileBoundCharacter;

    /// <summary>
    /// The null checks let this be called before the groups exist. A tag of neither group gives
    /// null.
    /// </summary>
    public CharacterGroup? FindGroup(GroupTag tag) => tag == PlayerGroup?.GroupTag ? PlayerGroup : tag == EnemyGroup?.GroupTag ? EnemyGroup : null;

    public CharacterGroup? FindOppositeGroup(GroupTag tag) => tag == PlayerGroup?.GroupTag ? EnemyGroup : tag == EnemyGroup?.GroupTag ? PlayerGroup : null;

    /// <summary>
    /// An invalid id gives null at once, without a search in either group.
    /// </summary>
    public Character? FindCharacter(EntityId entityId) => entityId.IsValid ? PlayerGroup.FindCharacter(entityId) ?? EnemyGroup.FindCharacter(entityId) : null;

    /// <summary>
    /// Unlike FindGroup, this compares with Group01 itself, and any other tag leads to the enemy
    /// group.
    /// </summary>
    public Character? FindCharacter(GroupTag tag, int index) => (tag == GroupTag.Group01 ? PlayerGroup : EnemyGroup).FindCharacter(index);

    public Character? FindCharacter(GroupTag tag, EntityId id) => (tag == GroupTag.Group01 ? PlayerGroup : EnemyGroup).FindCharacter(id);

    /// <summary>
    /// Covers both groups and the battle items but not obstacles; use FindBattleEntityWithObstacle
    /// when the id may be one.
    /// </summary>
    public BattleEntity? FindBattleEntity(EntityId entityId) => PlayerGroup.FindEntity(entityId) ?? EnemyGroup.FindEntity(entityId) ?? battleItems.Find(entityId);

    public BattleEntity? FindBattleEntityWithObstacle(EntityId entityId)
    {
        if (FindBattleEntity(entityId) is { } entity)
            return entity;
        foreach (var obstacle in groundObstacles)
            if (obstacle.EntityId == entityId)
                return obstacle;
        return runtimeObstacles.Find(entityId);
    }

    /// <summary>
    /// Under WarFog the result is what the tagged group has in sight, the dead included, and it is
    /// empty for an unknown tag. Elsewhere the tag is ignored and the living of both sides are
    /// returned.
    /// </summary>
    public IReadOnlyList<Character> FindVisibleCharacters(GroupTag tag) =>
        Setting.EnvironmentType == TacticEnvironment.WarFog ? FindGroup(tag)?.CharactersInSightIncludeDead ?? [] : AllAliveCharacters;
}
