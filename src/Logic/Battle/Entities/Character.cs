/*
 * Builds a character from its table row and ties it to a battle. Both constructors that take a row
 * pass it to Read, which copies the fields and then picks root motions; the longer one goes on to
 * statuses, positioning, body and behaviour tree. SetBattleCache then subscribes the character to
 * battle events, and SetCharacterGroup gives it a path finder. That order matters, because the
 * path finder takes the cached battle. A character made for screens skips the fighting half, so
 * several of its members stay null. Summary flags, the combatant interface and the positioning
 * values serve the same class.
 */
namespace Zorv.Battles;

/// <summary>Which members of a hero summary are written.</summary>
[Flags]
public enum HeroSummaryDetailFlag
{
    None = 0,
    BattleProperty = 2,
    BattleStatistics = 4,
    NumericLogs = 8,
    /// <summary>
    /// The sum of the three flags above it: 2 + 4 + 8 = 14. StatSnapshot, 16, lies outside it and
    /// has to be asked for.
    /// </summary>
    Default = BattleProperty | BattleStatistics | NumericLogs,
    StatSnapshot = 16,
    All = Default | StatSnapshot,
}

/// <summary>What students and their supporters have in common.</summary>
public interface ICombatant
{
    public long CharacterId { get; }
    public long PersonalityId { get; }
    public School School { get; }
    public WeaponType WeaponType { get; }
    public BulletType BulletType { get; }
    public TacticRole TacticRole { get; }
    public int FavorRank { get; }
    public List<Tag> TagList { get; }
    public List<Equipment> Equipments { get; }
    public WeaponSetting WeaponSetting { get; }
    public GearSetting GearSetting { get; }
}

/// <summary>How close a character keeps to cover, to its place in the formation and to others, in metres.</summary>
public sealed class PositioningSetting(float formationPositionReduceRatio, float formationPositionReduce, float obstaclePositionReduceRatio,
    float obstaclePositionReduce, float positioningGap, PositioningType positioningType)
{
    /// <summary>
    /// A plain factor: 1 is the whole distance. The constructor of Character makes it from
    /// ten-thousandths, so 8000 in the table becomes 0.8.
    /// </summary>
    public float FormationPositionReduceRatio { get; } = formationPositionReduceRatio;
    public float FormationPositionReduce { get; } = formationPositionReduce;
    public float ObstaclePositionReduceRatio { get; } = obstaclePositionReduceRatio;
    public float ObstaclePositionReduce { get; } = obstaclePositionReduce;
    /// <summary>
    /// Lets a squared distance be compared without taking a root: a gap of 1.5 m is kept as 2.25.
    /// Neither value has a setter, so the two can't drift apart; for another gap, make a new
    /// setting.
    /// </summary>
    public float PositioningGapSqr { get; } = positioningGap * positioningGap;
    public float PositioningGap { get; } = positioningGap;
    public PositioningType PositioningType { get; } = positioningType;
}

public sealed class AppearSetting
{
    public bool IsApearActionOn { get; set; }
    public List<SpawnMovePoint>? MovePoints { get; set; }
}

/// <summary>All that walks the ground and fights: students, enemies, bosses, summons.</summary>
public partial class Character : BattleEntity, ICombatant
{
    private static readonly CharacterExcel InvalidCharacter = default;

    /// <summary>
    /// Set first thing in Read, even when the row is empty, so it always holds what the constructor
    /// was given.
    /// </summary>
    protected CharacterExcel excel;

    public Character() : this(EntityId.Invalid)
    {
    }

    /// <summary>
    /// With five arguments this reaches the constructor for screens, not the one for battle. Such a
    /// character has no StatusProcessor, behaviour tree or PositioningSetting until somebody sets
    /// them.
    /// </summary>
    public Character(EntityId id) : this(id, InvalidCharacter, BattleEntityStat.Empty, default, default)
    {
    }

    /// <summary>For screens: it has a look, skills and stats, but can't fight.</summary>
    public Character(EntityId id, CharacterExcel characterExcel, BattleEntityStat characterStat, WeaponSetting weaponSetting,
        GearSetting gearSetting) : base(id)
    {
        // Read comes first, so the processors that are handed this character find its row and
        // identity filled in.
        Read(characterExcel, weaponSetting, gearSetting);
        StatProcessor = new BattleEntityStatProcessor(this, characterStat);
        SkillProcessor = new SkillProcessor();
        PassiveSkillProcessor = new PassiveSkillProcessor(this);
        EquipmentProcessor = new EquipmentProcessor();
    }

    /// <summary>
    /// The constructor for battle. Its steps lean on each other: statuses need their processor, and
    /// the node type needs flags that Read sets. Keep the order when adding a step.
    /// </summary>
    public Character(EntityId id, CharacterExcel characterExcel, BattleEntityStat characterStat, CharacterAIExcel aiPattern,
        WeaponSetting weaponSetting, GearSetting gearSetting)
        : base(id)
    {
        // Must exist before the row's flags are looked at, since the permanent statuses below are
        // set through it.
        StatusProcessor = new StatusProcessor(this);
        Read(characterExcel, weaponSetting, gearSetting);
        if (!characterExcel.IsEmpty)
        {
            AppearFrame = characterExcel.AppearFrame;
            IsMobile = characterExcel.CanMove;
            // The row says what can be done to the character, the status says what can't, hence
            // the negation. CanFix and IsDummy below are taken as they stand.
            if (!characterExcel.CanCrowdControl)
                StatusProcessor.SetPermanentStatus([HeroStatus.ImmuneCrowdControl]);
            if (characterExcel.CanFix)
                StatusProcessor.SetPermanentStatus([HeroStatus.ImmuneKnockback]);
            if (characterExcel.IsDummy)
                StatusProcessor.SetPermanentStatus([HeroStatus.Untargetable]);
            CanSurvive = characterExcel.CanSurvive;
        }
        if (aiPattern.IsEmpty)
        {
            // Without an AI pattern distances stay as they are: factor 1, nothing subtracted, a
            // gap of 1 m. EngageType and the two obstacle flags keep their default values.
            PositioningSetting = new PositioningSetting(1, 0, 1, 0, 1, PositioningType.CloseToTarget);
        }
        else
        {
            // Ratios come in ten-thousandths and distances in centimetres. A ratio of 10000
            // becomes 1, a reduction of 250 becomes 2.5 m and a gap of 50 becomes 0.5 m.
            PositioningSetting = new PositioningSetting(aiPattern.DistanceReduceRatioFormationPath * 0.0001f,
                aiPattern.DistanceReduceFormationPath * 0.01f, aiPattern.DistanceReduceRatioObstaclePath * 0.0001f,
                aiPattern.DistanceReduceObstaclePath * 0.01f, aiPattern.MinimumPositionGap * 0.01f, aiPattern.Positioning);
            EngageType = aiPattern.EngageType;
            CanUseObstacleOfKneelMotion = aiPattern.CanUseObstacleOfKneelMotion;
            CanUseObstacleOfStandMotion = aiPattern.CanUseObstacleOfStandMotion;
        }
        // The first match wins, so an air unit that is also jumpable gets TSSOnly, not JumpAble.
        // Read must have run by now: before it, IsAirUnit and IsJumpable are both false and an
        // ordinary unit would come out as WalkAble.
        PassableNodeType = IsAirUnit || this is TSSCharacter ? GroundNodeType.TSSOnly
            : IsJumpable ? GroundNodeType.JumpAble : GroundNodeType.WalkAble;
        CurrentForm = FormConversionInfo.Default(this);
        // The circle is centred on zero and its radius is converted to metres, taken from the
        // stats passed in rather than from StatProcessor, which doesn't exist yet.
        Body = new Body2D(new Circle(Vec2.Zero, MathHelper.ToMeter(characterStat[StatType.BodyRadius])));
        StatProcessor = new BattleEntityStatProcessor(this, characterStat);
        SkillProcessor = new SkillProcessor();
        PassiveSkillProcessor = new PassiveSkillProcessor(this);
        DotProcessor = new DotProcessor(this);
        EquipmentProcessor = new EquipmentProcessor();
        // A new character counts as having appeared; whoever plays an entrance has to set this
        // back to false first.
        IsAppearFinished = true;
        behaviorTree = BuildBehaviorTree();
        // An empty row has no ExternalBTId to look up, so null is passed on instead of a table.
        ParseExternalBTTable(characterExcel.IsEmpty ? null : DataManager.Need<CharacterData>()
            .GetExternalBTExcels(characterExcel.ExternalBTId));
        // The character listens to itself. Handlers run in the order they were added, so this one
        // runs ahead of those that SetActionChangedListener adds later.
        ActionChanged += HandleActionChanged;
    }

    /// <summary>
    /// Copies the row into properties. For an empty row it stops after storing it: the weapon and
    /// gear settings are then dropped too, and TagList stays an empty list.
    /// </summary>
    private void Read(CharacterExcel row, WeaponSetting weaponSetting, GearSetting gearSetting)
    {
        excel = row;
        if (row.IsEmpty)
            return;
        CharacterId = row.Id;
        PersonalityId = row.PersonalityId;
        Name = row.DevName;
        School = row.School;
        IsJumpable = row.Jumpable;
        MaterialType = row.EntityMaterialType;
        ArmorType = row.ArmorType;
        AIPatternId = row.CharacterAIId;
        TacticEntityType = row.TacticEntityType;
        SquadType = row.SquadType;
        BulletType = row.BulletType;
        WeaponType = row.WeaponType;
        TacticRole = row.TacticRole;
        IsNPC = row.IsNPC;
        IsAirUnit = row.IsAirUnit;
        AirUnitHeight = row.AirUnitHeight;
        RandomEffectRaidus = row.RandomEffectRadius;
        CanBattleItemMove = row.CanBattleItemMove;
        JumpMotionFrame = row.JumpMotionFrame;
        MoveStartFrame = row.MoveStartFrame;
        MoveEndFrame = row.MoveEndFrame;
        WeaponSetting = weaponSetting;
        GearSetting = gearSetting;
        // A character without tags gets an empty list, so readers of TagList needn't check for
        // null.
        TagList = DataManager.Need<CharacterData>().GetCharacterTags(row.Id) ?? [];
        // Has to stay last: it looks up skill lists by the CharacterId, WeaponSetting and
        // GearSetting assigned above.
        ReadMotions(row);
    }

    /// <summary>
    /// Goes through the skill lists for the character's star grade and gear tier, notes per form
    /// whether motions are random, and loads root motions only if some list needs them.
    /// </summary>
    private void ReadMotions(CharacterExcel row)
    {
        var skillLists = DataManager.Need<CharacterData>()
            .GetCharacterSkillListDatas(CharacterId, WeaponSetting.StarGrade, GearSetting.Tier);
        var moves = false;
        foreach (var list in skillLists)
        {
            // Each form has one flag, so when several lists belong to the same form the last one
            // decides.
            if (list.IsFormConversion)
                UseRandomMotionInFormConversed = list.UseRandomAnimation;
            else
                UseRandomMotionInFormDefault = list.UseRandomAnimation;
            // Collects over all lists: one that uses root motion or moves sideways is enough,
            // whatever the others say.
            moves |= list.IsRootMotion || list.IsMoveLeftRight;
        }
        // Here the root motion properties keep their defaults, null for the four below, so users
        // of them must expect that.
        if (!moves)
            return;
        // Loaded once by model name; the four sets after it are all cut from this one, so it must
        // come first.
        RootMotionFlat = RootMotionService.GetRootMotionFlat(row.ModelPrefabName);
        FormRootMotions = RootMotionService.CreateCharacterFormRootMotions(RootMotionFlat);
        ExSkillRootMotions = RootMotionService.CreateExSkillRootMotion(RootMotionFlat);
        MoveLeftRootMotion = RootMotionService.CreateMoveLeftRootMotion(RootMotionFlat);
        MoveRightRootMotion = RootMotionService.CreateMoveRightRootMotion(RootMotionFlat);
    }

    public event EventHandler<ActionChangedEventArgs>? ActionChanged;
    public event EventHandler<ActionChangedEventArgs>? ActionInterrupted;
    public event EventHandler<StatusAddedEventArgs>? StatusAdded;
    public event EventHandler<StatusRemovedEventArgs>? StatusRemoved;
    public event EventHandler<StatusResistEventArgs>? StatusResisted;
    public event EventHandler<ImmuneAddedEventArgs>? ImmuneAdded;
    public event EventHandler<ImmuneRemovedEventArgs>? ImmuneRemoved;
    public event EventHandler<KillEventArgs>? Died;
    public event EventHandler<HeroReviveEventArgs>? Revived;
    public event EventHandler<KillEventArgs>? DyingStarted;
    public event EventHandler<CharacterGroundNodeChangedEventArgs>? GroundNodeChanged;
    public event EventHandler<CharacterPhaseChangedEventArgs>? PhaseChanged;
    public event EventHandler? AmmoReloaded;
    public event EventHandler<CharacterBulletCountChangedEventArgs>? BulletCountChanged;
    public event EventHandler<CharacterFormConvertedEventArgs>? FormChanged;
    public event EventHandler<CharacterInteractWithTSSEventArgs>? InteractWithTSS;
    public event EventHandler<CoverStateChangedEventArgs>? CoverStateChanged;
    public event EventHandler<DebuffEventArgs>? DebuffAdded;

    // Its identity.

    public long ServerId { get; set; }
    public long CharacterId { get; set; }
    public long PersonalityId { get; set; }
    public long AIPatternId { get; set; }
    public FormationLine Line { get; set; }
    public int LineIndex { get; set; }
    public School School { get; set; }
    public bool IsNPC { get; set; }
    public WeaponType WeaponType { get; set; }
    public BulletType BulletType { get; private set; }
    public TacticRole TacticRole { get; private set; }
    public List<Tag> TagList { get; private set; } = [];
    public EntityMaterialType MaterialType { get; set; }
    public int FavorRank { get; set; }
    public bool IsPrivateWeapon { get; set; }
    /// <summary>
    /// ReadMotions used its StarGrade to choose skill lists. Assigning another setting doesn't
    /// choose them again.
    /// </summary>
    public WeaponSetting WeaponSetting { get; set; }
    public GearSetting GearSetting { get; set; }
    public long RandomEffectRaidus { get; set; }

    // How it moves.

    public bool IsMobile { get; set; }
    public bool IsAirUnit { get; set; }
    public long AirUnitHeight { get; set; }
    public bool IsJumpable { get; set; }
    public bool IsOnJump { get; set; }
    public bool IsOnMoveEndRootMotion { get; set; }
    public bool IsRootMotionInLastMove { get; set; }
    public bool CanAttackWhileMove { get; set; }
    public bool CanBattleItemMove { get; private set; }
    public int JumpMotionFrame { get; set; }
    public int MoveStartFrame { get; set; }
    public int MoveEndFrame { get; set; }
    public int AppearFrame { get; set; }
    public bool IsAppearFinished { get; set; }
    public AppearSetting? AppearSetting { get; set; }
    public EngageType EngageType { get; set; }
    public PositioningSetting PositioningSetting { get; set; } = null!;
    public PathFinder PathFinder { get; set; } = null!;
    /// <summary>
    /// Fixed at construction. Changing IsAirUnit or IsJumpable afterwards leaves it as it was.
    /// </summary>
    public GroundNodeType PassableNodeType { get; }

    /// <summary>Some support units must keep off nodes that are blocked for them.</summary>
    public virtual bool CheckTSSBlocked => false;

    public RootMotionFlat RootMotionFlat { get; set; }
    public CharacterFormRootMotion[]? FormRootMotions { get; set; }
    public RootMotionFrame[]? ExSkillRootMotions { get; set; }
    public RootMotionFrame? MoveLeftRootMotion { get; set; }
    public RootMotionFrame? MoveRightRootMotion { get; set; }

    // How it fares.

    /// <summary>Damage has changed its hit points; that is never forgotten.</summary>
    public bool IsAttacked { get; set; }
    public bool CanSurvive { get; set; }
    /// <summary>
    /// Starts at -1 rather than 0, so that an unset value differs from frame 0.
    /// </summary>
    public int DeadFrame { get; set; } = -1;
    public long BulletCount { get; set; }
    public bool IsWeaponMounted { get; set; }
    public bool IsForceIdle { get; set; }
    public bool IsInteractWithTSS { get; set; }
    public bool IsAttackEnterSkipByLastSkill { get; set; }
    public bool CanUseObstacleOfStandMotion { get; set; }
    public bool CanUseObstacleOfKneelMotion { get; set; }
    public GroundObstacle? LinkedObstacle { get; set; }
    public FormConversionInfo CurrentForm { get; set; } = null!;
    public FormConversionInfo? FormToConvert { get; set; }
    public bool RequireReleaseFormConversion => false;
    public ShieldInfo? CurrentShield { get; set; }
    public KnockbackInfo? CurrentKnockbackInfo { get; set; }
    public bool UseRandomMotionInFormDefault { get; private set; }
    public bool UseRandomMotionInFormConversed { get; private set; }

    // What works in it.

    public SkillProcessor SkillProcessor { get; set; }
    public PassiveSkillProcessor PassiveSkillProcessor { get; set; }
    /// <summary>
    /// Null in a character made for screens, which is why the crowd control counts below fall back
    /// to 0.
    /// </summary>
    public StatusProcessor? StatusProcessor { get; set; }
    public EquipmentProcessor EquipmentProcessor { get; set; }
    public SequentialSkillCardManager? SkillCardManager { get; set; }

    /// <summary>
    /// Null until SetBattleCache, although the type doesn't show it.
    /// </summary>
    public Battle BattleCache { get; protected set; } = null!;
    public CharacterGroup CharacterGroup { get; set; } = null!;

    /// <summary>
    /// A dying character already counts as not alive, before it has the Dead status.
    /// </summary>
    public override bool Alive => !HasStatus(HeroStatus.Dead) && !HasStatus(HeroStatus.Dying);

    /// <summary>
    /// Asked before SetCharacterGroup has run, it answers None instead of failing.
    /// </summary>
    public override GroupTag GroupTag => CharacterGroup?.GroupTag ?? GroupTag.None;

    /// <summary>
    /// Derived from the linked obstacle and not stored, so cover is taken or left by setting
    /// LinkedObstacle.
    /// </summary>
    public CoverState CoverState => LinkedObstacle is null ? CoverState.NotCovered : CoverState.Covered;

    public bool IsFormConversed => CurrentForm?.IsFormConversed ?? false;

    public int CrowdControlCount => StatusProcessor?.CrowdControlCount ?? 0;

    public int CrowdControlDuration => StatusProcessor?.CrowdControlDuration ?? 0;

    public virtual HeroSummaryDetailFlag SummaryDetail
    {
        get
        {
            // Comes before the entity type: a character with a ServerId of 5 gets everything, even
            // if its type alone would give None.
            if (ServerId != 0)
                return HeroSummaryDetailFlag.All;
            const TacticEntityType snapshots =
                TacticEntityType.Student | TacticEntityType.Champion | TacticEntityType.Boss | TacticEntityType.Vehicle;
            // The types are tested as bits, so one match with the mask is enough. A boss gets 14 +
            // 16 = 30, an elite 14, and a type in neither test 0.
            return (TacticEntityType & snapshots) != 0 ? HeroSummaryDetailFlag.Default | HeroSummaryDetailFlag.StatSnapshot
                : (TacticEntityType & TacticEntityType.Elite) != 0 ? HeroSummaryDetailFlag.Default
                : HeroSummaryDetailFlag.None;
        }
    }

    public override string ToString() => $"{TacticEntityType}: {Name}({EntityId.InstanceId}) / {CurrentBehavior} / {CoverState}";

    /// <summary>The listeners' order is behaviour.</summary>
    public void SetBattleCache(Battle battle)
    {
        // Stored before anything else because SetActionChangedListener, which may run a few lines
        // down, reads it.
        BattleCache = battle;
        battle.DotAbilityRemoved += Battle_DotAbilityRemoved;
        HearBattle(battle);
        // The listener needs the characters of both sides. If a group is still missing, the work
        // waits for GroupInitialized.
        if (battle.EnemyGroup is not null && battle.PlayerGroup is not null)
            SetActionChangedListener();
        else
            battle.GroupInitialized += Battle_GroupInitialized;
    }

    /// <summary>
    /// LeaveBattleUnheard takes back exactly these handlers. Add a subscription to both, or the
    /// battle goes on calling a character that has left.
    /// </summary>
    private void HearBattle(Battle battle)
    {
        battle.BattleSectionChanged += HandleBattleSectionChangedEvent;
        if (!HearsOthers)
            return;
        battle.LogicEffectProcessor.LogicEffectHit += HandleLogicEffectHitEvent;
        battle.LogicEffectProcessor.DamageProcessed += HandleDamageProcessedEvent;
        battle.BattleEntitySpawned += Battle_BattleEntitySpawned;
        battle.CharacterDied += HandleBattleCharacterDiedEvent;
    }

    private void LeaveBattleUnheard(Battle battle)
    {
        battle.BattleSectionChanged -= HandleBattleSectionChangedEvent;
        // HearsOthers has to give the same answer here as it did in HearBattle; otherwise handlers
        // added there would stay behind.
        if (!HearsOthers)
            return;
        battle.LogicEffectProcessor.LogicEffectHit -= HandleLogicEffectHitEvent;
        battle.LogicEffectProcessor.DamageProcessed -= HandleDamageProcessedEvent;
        battle.BattleEntitySpawned -= Battle_BattleEntitySpawned;
        battle.CharacterDied -= HandleBattleCharacterDiedEvent;
    }

    private void Battle_GroupInitialized(object? sender, EventArgs e)
    {
        SetActionChangedListener();
        // Makes it a single turn: a second GroupInitialized would otherwise subscribe to every
        // character again, and each action would be handled twice.
        BattleCache.GroupInitialized -= Battle_GroupInitialized;
    }

    /// <summary>
    /// Only a character with an external behaviour table follows the actions of others. It hears
    /// those alive at the moment of the call and the supporters of both sides. Each call adds
    /// handlers anew, so call it once per battle.
    /// </summary>
    public void SetActionChangedListener()
    {
        if (ExternalBTExcelsByArgumentByTriggerByPhaseTable is null)
            return;
        foreach (var character in BattleCache.AllAliveCharacters)
            character.ActionChanged += Character_ActionChanged;
        foreach (var supporter in BattleCache.PlayerSupporters)
            supporter.ActionChanged += Character_ActionChanged;
        foreach (var supporter in BattleCache.EnemySupporters)
            supporter.ActionChanged += Character_ActionChanged;
    }

    /// <summary>
    /// Call it after SetBattleCache, since both objects made here are handed BattleCache.
    /// </summary>
    public virtual void SetCharacterGroup(CharacterGroup group)
    {
        CharacterGroup = group;
        PathFinder = new PathFinder(BattleCache, group, this);
        if (ExternalBTExcelsByArgumentByTriggerByPhaseTable is null)
            return;
        // Made only where there is an external behaviour table; for all others SkillCardManager
        // isn't touched here. The character is then added to its own manager.
        SkillCardManager = new SequentialSkillCardManager(BattleCache, group, this);
        SkillCardManager.AddCharacter(this);
    }
}
