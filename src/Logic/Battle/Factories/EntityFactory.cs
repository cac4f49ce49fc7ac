/*
 * Assembles the entities of a battle from data rows and settings: characters, supporters, unseen
 * skill users, items and obstacles. A character is made in a fixed order: row, AI and stat are
 * looked up, the class is chosen by the row's entity type, Equip adds actions, skills and
 * equipment, and the hit points are set at the end. Supporters and skill actors follow a shorter
 * path that also ends with the hit points. Nothing here adds the entity to the battle; apart from
 * drawing ids from its provider, that is left to the caller.
 */
namespace Zorv.Battles;

/// <summary>Builds everybody and everything that takes part in a battle, ready but not yet in it.</summary>
public static partial class EntityFactory
{
    /// <summary>
    /// Asked of DataManager on every use, so no reference to the table is kept here.
    /// </summary>
    private static CharacterData Characters => DataManager.Need<CharacterData>();

    /// <summary>
    /// An unknown hero ends the creation with an exception instead of a half-built entity.
    /// </summary>
    private static CharacterExcel CharacterRow(long heroId) =>
        Characters.TryGetCharacterData(heroId, out var row) ? row : throw new KeyNotFoundException($"There is no character {heroId}.");

    // Characters.

    /// <summary>A support vehicle's place in the formation is written into its setting.</summary>
    public static Character CreateCharacter(Battle battle, HeroSetting setting, IList<GroundPassiveSetting>? groundPassiveSettings,
        bool isLeader, bool isUsePlayerCoolTime, bool isInvokerGroupTag1, int duration)
    {
        ArgumentNullException.ThrowIfNull(setting);
        var row = CharacterRow(setting.HeroId);
        // An AI id of 1 or more in the setting overrides the one in the character's row; 0 and
        // negative values mean the row's own.
        var pattern = Characters.GetAIData(setting.AIId >= 1 ? setting.AIId : row.CharacterAIId);
        var stat = BattleEntityStatFactory.CreateCharacterStat(setting.HeroId, setting.Level, setting.Grade);
        // Drawn after the row has been found, so an unknown hero uses up no id.
        var id = IdOf(battle, setting);
        // In a raid battle the boss starts in the battle's NextBossPhase; otherwise the phase
        // comes from the battle's setting. Only the three boss classes below receive it.
        var phase = (battle as RaidBattle)?.NextBossPhase ?? battle.Setting.RaidBossInitialPhase;
        var (weapon, gear) = (setting.WeaponSetting, setting.GearSetting);
        // The order of the boss arms matters: a dummy row becomes a dummy boss even if it has sub
        // parts, and the last boss arm takes what remains, that is, bosses with one sub part or
        // more. The duration reaches vehicles, summoned characters and hallucinations; the other
        // classes aren't given it. Entity types without an arm become a plain Character.
        var character = row.TacticEntityType switch
        {
            TacticEntityType.Boss when row.IsDummy => new DummyRaidBossCharacter(battle, id, row, stat, pattern, phase),
            TacticEntityType.Boss when row.SubPartsCount < 1 => new RaidBossCharacter(battle, id, row, stat, pattern, phase),
            TacticEntityType.Boss => new SubPartsRaidBossCharacter(battle, id, row, stat, pattern, phase),
            TacticEntityType.Vehicle =>
                new TSSCharacter(battle, id, row, stat, pattern, Characters.GetTacticSupportSystem(setting.HeroId), duration, weapon, gear,
                    isInvokerGroupTag1),
            TacticEntityType.Summoned => new SummonedCharacter(battle, id, row, stat, pattern, duration, weapon, gear),
            TacticEntityType.Hallucination => new HallucinationCharacter(battle, id, row, stat, pattern, duration, weapon, gear),
            TacticEntityType.DestructibleProjectile => new ProjectileBoundCharacter(battle, id, row, stat, pattern, weapon, gear),
            _ => new Character(id, row, stat, pattern, weapon, gear),
        };
        // Moves to the left and right are extra actions for this class and those derived from it.
        // They come on top of the default actions that Equip registers.
        if (character is RaidBossCharacter boss)
        {
            boss.RegisterActionForAllCases(new MoveToWorldPositionAction(boss, BehaviorType.MoveLeft));
            boss.RegisterActionForAllCases(new MoveToWorldPositionAction(boss, BehaviorType.MoveRight));
        }
        // Must happen before Equip, which copies Line and LineIndex from the setting to the
        // character. The setting belongs to the caller, who sees the change afterwards.
        if (character is TSSCharacter)
        {
            setting.Line = FormationLine.TSS;
            setting.LineIndex = 0;
        }
        character.IsPrivateWeapon = weapon.UniqueId != 0;
        Equip(battle, character, row, setting, groundPassiveSettings, isLeader, isUsePlayerCoolTime);
        // Comes after Equip, when the equipment options and passives are in place. InitialHPRate
        // lets a character enter with other than its default hit points.
        character.InitHitPoint(setting.InitialHPRate);
        return character;
    }

    /// <summary>
    /// Builds the vehicle directly, without choosing a class by entity type. Its duration is the
    /// SummonedTime of its own data instead of a value from the caller, it is never a leader, and
    /// its hit points start at the default.
    /// </summary>
    public static TSSCharacter CreateTacticalSupportSystem(Battle battle, HeroSetting setting,
        IList<GroundPassiveSetting>? groundPassiveSettings, bool isUsePlayerCoolTime, bool isInvokerGroupTag1)
    {
        ArgumentNullException.ThrowIfNull(setting);
        var row = CharacterRow(setting.HeroId);
        var pattern = Characters.GetAIData(setting.AIId >= 1 ? setting.AIId : row.CharacterAIId);
        var unit = Characters.GetTacticSupportSystem(setting.HeroId);
        var stat = BattleEntityStatFactory.CreateCharacterStat(setting.HeroId, setting.Level, setting.Grade);
        var character = new TSSCharacter(battle, IdOf(battle, setting), row, stat, pattern, unit, unit.SummonedTime, setting.WeaponSetting,
            setting.GearSetting, isInvokerGroupTag1);
        Equip(battle, character, row, setting, groundPassiveSettings, false, isUsePlayerCoolTime);
        character.InitHitPoint();
        return character;
    }

    /// <summary>
    /// A valid id in the setting is kept; otherwise the provider hands out the next one. Each call
    /// without a valid id therefore draws a new id, so call it once for a character.
    /// </summary>
    private static EntityId IdOf(Battle battle, HeroSetting setting) =>
        setting.EntityId.IsValid ? setting.EntityId : battle.Provider.NextId(BattleEntityType.Character);

    /// <summary>
    /// The steps that both ways of making a character share. The battle cache is set first, and
    /// skills follow the default actions. The formation place is read from the setting here, so it
    /// has to be final by now. Hit points are not set: the caller must call InitHitPoint
    /// afterwards.
    /// </summary>
    private static void Equip(Battle battle, Character character, CharacterExcel row, HeroSetting setting,
        IList<GroundPassiveSetting>? groundPassiveSettings, bool isLeader, bool isUsePlayerCoolTime)
    {
        character.SetBattleCache(battle);
        character.CreateBulletArmorFactorTable(null);
        RegisterDefaultActions(character);
        RegisterSkills(character, setting, isUsePlayerCoolTime, isLeader);
        RegisterGroundPassiveSkills(character, isUsePlayerCoolTime, groundPassiveSettings);
        character.ServerId = setting.ServerId;
        character.SetPermanentStatus(row, setting.PermanentStatus);
        character.Line = setting.Line;
        character.LineIndex = setting.LineIndex;
        RegisterEquipmentOptions(character, setting);
        // Ammunition is set up once weapon, gear and equipment options have been applied.
        character.InitAmmo();
    }

    /// <summary>One that the stage's script calls in.</summary>
    public static Character CreateFromPreset(Battle battle, SpawnCharacterSetting spawnCharacterSetting, bool isUsePlayerCoolTime,
        bool isInvokerGroupTag1, long aiId, int duration) =>
        CreateCharacter(battle, HeroSettingFactory.CreateFromPreset(spawnCharacterSetting, battle.Setting.GroundUniqueId, aiId)!,
            TeamOf(battle, isInvokerGroupTag1)?.GroundPassives, false, isUsePlayerCoolTime, isInvokerGroupTag1, duration);

    /// <summary>
    /// True means the left team, which the summoning methods pair with Group01. A battle may lack a
    /// team's setting; callers then pass null for the ground passives, which counts as none.
    /// </summary>
    private static TeamSetting? TeamOf(Battle battle, bool isGroup1) => isGroup1 ? battle.Setting.LeftTeam : battle.Setting.RightTeam;

    /// <summary>
    /// The summoned character takes its grade and skill level from the skill's value, while the
    /// summoner is handed on to build the setting. It is not a leader, so it gets no leader skills.
    /// </summary>
    public static Character CreateFromSummon(Battle battle, CharacterEntityValue value, BattleEntity executer, long aiId,
        bool isUsePlayerCoolTime, bool setEquipments, bool setCharacterWeapon, bool setCharacterGear)
    {
        var setting = HeroSettingFactory.CreateSummoned(battle, value.SpawnTemplateId, executer, value.Grade, value.SkillLevel,
            setEquipments, setCharacterWeapon, setCharacterGear, aiId);
        // Any tag other than Group01 leads to the right team, both for the ground passives and for
        // the flag passed to CreateCharacter.
        var isGroup1 = executer.GroupTag == GroupTag.Group01;
        return CreateCharacter(battle, setting, TeamOf(battle, isGroup1)?.GroundPassives, false, isUsePlayerCoolTime, isGroup1,
            value.Duration);
    }

    /// <summary>For screens that show stats; it can't fight.</summary>
    public static Character CreateCharacterForUI(HeroSetting setting)
    {
        // The stat is made from the same three values as for a battle character. Equip is skipped,
        // so there are no actions, skills, passives or ammunition, and passive bonuses are not
        // registered.
        var stat = BattleEntityStatFactory.CreateCharacterStat(setting.HeroId, setting.Level, setting.Grade);
        // There is no battle to draw an id from, so the id is the invalid one; this constructor
        // also takes no AI.
        var character = new Character(EntityId.Invalid, CharacterRow(setting.HeroId), stat, setting.WeaponSetting,
            setting.GearSetting)
        { ServerId = setting.ServerId };
        character.CreateBulletArmorFactorTable(null);
        RegisterEquipmentOptions(character, setting);
        character.InitHitPoint();
        return character;
    }

    /// <summary>No armour gives a status for good at present.</summary>
    public static List<HeroStatus>? GetPermanentStatusByArmorType(Character character) => null;

    // Supporters: no place on the ground, no actions but their skills.

    public static SupportActor CreateFromSummon(Battle battle, SupporterEntityValue value, BattleEntity executer, long aiId,
        bool isUsePlayerCoolTime, bool setEquipments, bool setCharacterWeapon, bool setCharacterGear)
    {
        // Unlike a summoned character, a supporter gets the grade of its summoner, not one from
        // the skill's value.
        var setting = HeroSettingFactory.CreateSummoned(battle, value.SpawnTemplateId, executer, executer.Grade, value.SkillLevel,
            setEquipments, setCharacterWeapon, setCharacterGear, aiId);
        // SummonAsEnemy puts the supporter in the group opposed to its summoner. The ground
        // passives below are looked up by the summoner's tag in both cases.
        var group = value.SummonAsEnemy ? battle.FindOppositeGroup(executer.GroupTag) : battle.FindGroup(executer.GroupTag);
        return CreateSupporter(battle, group!, setting, TeamOf(battle, executer.GroupTag == GroupTag.Group01)?.GroundPassives, false,
            isUsePlayerCoolTime, value.Duration);
    }

    /// <summary>
    /// The full version, with everything taken from a HeroSetting. Normal attacks in the skill rows
    /// are not registered, only EX skills, public skills and passives.
    /// </summary>
    public static SupportActor CreateSupporter(Battle battle, CharacterGroup group, HeroSetting setting,
        IList<GroundPassiveSetting>? groundPassiveSettings, bool isLeader, bool isUsePlayerCoolTime, int duration)
    {
        var supporter = CreateSupporter(battle, group, setting.HeroId, setting.Level, setting.Grade, setting.ServerId, duration,
            setting.WeaponSetting, setting.GearSetting);
        supporter.CreateBulletArmorFactorTable(null);
        foreach (var row in Characters.GetCharacterSkillListDatas(setting.HeroId, setting.WeaponSetting.StarGrade,
            setting.GearSetting.Tier))
        {
            // Supporters don't change form, so rows for the converted form are of no use to them.
            if (row.IsFormConversion)
                continue;
            RegisterActives(supporter, setting, row.GetExSkillGroupIdArray(), SkillSlot.ExSkill01, isUsePlayerCoolTime);
            RegisterActives(supporter, setting, row.GetPublicSkillGroupIdArray(), SkillSlot.PublicSkill01, isUsePlayerCoolTime);
            RegisterPassives(supporter, setting, row, isUsePlayerCoolTime, isLeader);
        }
        RegisterGroundPassiveSkills(supporter, isUsePlayerCoolTime, groundPassiveSettings);
        RegisterEquipmentOptions(supporter, setting);
        // As with characters, this follows the passives and equipment options.
        supporter.InitHitPoint();
        return supporter;
    }

    /// <summary>With one EX skill, for the stage's script.</summary>
    public static SupportActor CreateSupporter(Battle battle, CharacterGroup group, long heroId, long level, int grade,
        string? skillGroupId, int skillLevel, bool isLeader, bool isUsePlayerCoolTime)
    {
        // The script supplies no HeroSetting, so fixed weapon and gear settings are used, and -1
        // is passed both as server id and as duration. No passives or equipment options are
        // registered on this path.
        var supporter = CreateSupporter(battle, group, heroId, level, grade, -1, -1, new WeaponSetting(-1, 1, 1),
            new GearSetting(-1, 1, 1));
        RegisterExSkill(supporter, skillGroupId, skillLevel, true);
        supporter.CreateBulletArmorFactorTable(null);
        supporter.InitHitPoint();
        return supporter;
    }

    /// <summary>
    /// The common core of both public versions: it makes the bare actor, and the caller adds
    /// skills, factor table and hit points. The duration is used for the Summoned entity type alone
    /// and ignored for the rest. The id is drawn after the row lookup, so an unknown hero costs
    /// none.
    /// </summary>
    private static SupportActor CreateSupporter(Battle battle, CharacterGroup group, long heroId, long level, int grade, long serverId,
        int duration, WeaponSetting weapon, GearSetting gear)
    {
        var stat = BattleEntityStatFactory.CreateCharacterStat(heroId, level, grade);
        var row = CharacterRow(heroId);
        var id = battle.Provider.NextId(BattleEntityType.Supporter);
        return row.TacticEntityType == TacticEntityType.Summoned
            ? new SummonedSupportActor(battle, id, group, stat, row, serverId, duration, weapon, gear)
            : new SupportActor(battle, id, group, stat, row, serverId, weapon, gear);
    }

    // Unseen users of skills.

    public static SkillActor CreateSkillActor(Battle battle, GroupTag tag, string? actionName, int skillLevel) =>
        Ready(battle, new SkillActor(battle, battle.Provider.NextId(BattleEntityType.SkillActor), tag), tag, actionName, skillLevel);

    /// <summary>
    /// For a skill that is used from a given place and direction. Without a stat from the caller,
    /// one is made from the level of the executer.
    /// </summary>
    public static FixedPositionSkillActor CreateSkillActor(Battle battle, GroupTag tag, string? actionName, int skillLevel,
        int executerLevel, Vec2 position, Vec2 direction, BattleEntityStat? stat) =>
        Ready(battle, new FixedPositionSkillActor(battle, battle.Provider.NextId(BattleEntityType.SkillActor), tag, position, direction,
            stat ?? new BattleEntityStat(executerLevel, 1)), tag, actionName, skillLevel);

    /// <summary>
    /// Finishes both kinds of skill actor and returns the same object under its own type, so
    /// callers need no cast. The action name serves as the group id of the EX skill; if it is empty
    /// or unknown, the actor comes back without a skill and no error is raised. Player cool times
    /// apply when the tag's group is a PlayerGroup; a missing group counts as not being one.
    /// </summary>
    private static T Ready<T>(Battle battle, T actor, GroupTag tag, string? actionName, int skillLevel) where T : SkillActor
    {
        RegisterExSkill(actor, actionName, skillLevel, battle.FindGroup(tag) is PlayerGroup);
        actor.CreateBulletArmorFactorTable(null);
        actor.InitHitPoint();
        return actor;
    }

    // Things on the ground.

    public static BattleItem CreateBattleItem(BattleEntity creator, EntityId entityId, BattleItemEntityValue battleItemEntity, int skillId,
        Vec2 position, Vec2 direction, GroupTag groupTag, int index, SkillSlot skillSlot, int extraSkillCostUsed) =>
        new(creator, entityId, battleItemEntity, skillId, groupTag, index, skillSlot, position, direction, extraSkillCostUsed);

    /// <summary>
    /// Gets a target in place of a position and direction. The item is returned as a plain
    /// BattleItem, so callers treat both kinds alike.
    /// </summary>
    public static BattleItem CreateAttachedBattleItem(BattleEntity creator, BattleEntity attachTarget, EntityId entityId,
        BattleItemEntityValue battleItemEntity, int skillId, GroupTag groupTag, int index, SkillSlot skillSlot, int extraSkillCostUsed) =>
        new AttachedBattleItem(creator, attachTarget, entityId, battleItemEntity, skillId, groupTag, index, skillSlot, extraSkillCostUsed);

    /// <summary>
    /// Like the other items and the obstacles, it gets its id from the caller; the provider isn't
    /// asked here.
    /// </summary>
    public static BlockedAreaBattleItem CreateBlockedAreaBattleItem(BattleEntity creator, EntityId entityId,
        BlockedAreaBattleItemEntityValue battleItemEntity, int skillId, Vec2 position, Vec2 direction, GroupTag groupTag, int index,
        SkillSlot skillSlot, int extraSkillCostUsed) =>
        new(creator, entityId, battleItemEntity, skillId, groupTag, index, skillSlot, position, direction, extraSkillCostUsed);

    /// <summary>
    /// Built from a stage's record. The result may have no Data, which GroundFactory checks before
    /// it uses the obstacle.
    /// </summary>
    public static GroundObstacle CreateObstacle(EntityId entityId, ObstacleSaveData obstacleSaveData) => new(entityId, obstacleSaveData);

    /// <summary>
    /// For an obstacle described by separate values instead of a record; the condition and command
    /// lists may be null.
    /// </summary>
    public static GroundObstacle CreateObstacle(EntityId entityId, string obstacleID, Vec3 position, Vec3 direction,
        List<string>? conditionIDList, List<string>? commandIDList) =>
        new(entityId, obstacleID, position, direction, conditionIDList, commandIDList);
}
