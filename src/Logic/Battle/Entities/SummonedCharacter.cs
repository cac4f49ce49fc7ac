namespace Zorv.Battles;

/// <summary>Called in by a skill, for a time.</summary>
public class SummonedCharacter : Character
{
    private readonly float teleportDistance;
    private readonly bool isPlayableCharacter;
    private AreaSpawner? areaSpawner;

    public SummonedCharacter()
    {
    }

    public SummonedCharacter(EntityId id, CharacterExcel characterExcel, BattleEntityStat characterStat)
        : base(id, characterExcel, characterStat, default, default)
    {
    }

    public SummonedCharacter(Battle battle, EntityId id, CharacterExcel characterExcel, BattleEntityStat characterStat,
        CharacterAIExcel aiPattern, long duration, WeaponSetting weaponSetting, GearSetting gearSetting)
        : base(id, characterExcel, characterStat, aiPattern, weaponSetting, gearSetting)
    {
        isPlayableCharacter = !characterExcel.IsEmpty && characterExcel.IsPlayableCharacter;
        SummonDurationRemained = duration;
        SetAppearAction(true, null);
        teleportDistance = ConstData.CombatData.SummonedTeleportDistance * 0.01f;
    }

    public BattleEntity? Summoner { get; set; }
    public int SkillIdSummonedBy { get; set; }
    public int IndexSummonedBy { get; set; }

    /// <summary>In frames.</summary>
    public long SummonDurationRemained { get; set; }

    public override HeroSummaryDetailFlag SummaryDetail => base.SummaryDetail & HeroSummaryDetailFlag.Default;

    /// <summary>
    /// Only from its own entrance on does it hear requests to leave: the one sent for its sake is meant for its predecessor.
    /// </summary>
    public virtual void SetSummonerInfo(BattleEntity summoner, int skillId, int index, bool destroyAlreadyExists,
        AreaSpawner? initialAreaSpawner)
    {
        Summoner = summoner;
        SkillIdSummonedBy = skillId;
        IndexSummonedBy = index;
        if (!destroyAlreadyExists && TacticEntityType != TacticEntityType.Vehicle)
            return;
        areaSpawner = initialAreaSpawner;
        BattleCache.BattleEntitySpawned += Battle_OwnSpawn;
        if (areaSpawner is not null)
            BattleCache.BattleEntityRemoved += Battle_OwnRemoval;
    }

    private void Battle_OwnSpawn(object? sender, BattleEntitySpawnedEventArgs e)
    {
        if (e.EntityId != EntityId)
            return;
        BattleCache.BattleEntitySpawned -= Battle_OwnSpawn;
        BattleCache.SummonedEntityClearRequested += Battle_SummonedEntityClearRequested;
    }

    private void Battle_OwnRemoval(object? sender, BattleEntityRemovedEventArgs e)
    {
        if (e.EntityId != EntityId)
            return;
        areaSpawner?.Expire();
        BattleCache.BattleEntityRemoved -= Battle_OwnRemoval;
    }

    private void Battle_SummonedEntityClearRequested(object? sender, SummonedEntityClearRequestEventArgs e)
    {
        if (e.SummonerGroupTag != GroupTag)
            return;
        var isSuccessor = Alive && SummonDurationRemained > 0 && e.SummonerEntityId == Summoner!.EntityId && e.SkillId == SkillIdSummonedBy
            && e.Index == IndexSummonedBy && e.IdToClear == CharacterId;
        if (!isSuccessor && !(TacticEntityType == TacticEntityType.Vehicle && e.IsTSS))
            return;
        SummonDurationRemained = 0;
        areaSpawner?.Expire();
        BattleCache.SummonedEntityClearRequested -= Battle_SummonedEntityClearRequested;
    }

    public override void Update(Battle battle)
    {
        ArgumentNullException.ThrowIfNull(battle);
        ProcessCheckDistanceToAlly(battle);
        UpdateSummoned(battle);
    }

    protected void UpdateSummoned(Battle battle)
    {
        UpdateCurrentAction(battle);
        if (Alive)
        {
            SummonDurationRemained = Math.Max(0, SummonDurationRemained - 1);
            if (SummonDurationRemained < 1)
                ProcessSummonTimeOut();
            UpdateBody(battle);
        }
        RemoveExpired(battle);
    }

    protected virtual void ProcessSummonTimeOut() => AddStatus(new StatusParams(HeroStatus.Dead, int.MaxValue, this, false));

    /// <summary>A summon that strays too far is put back beside the others.</summary>
    private void ProcessCheckDistanceToAlly(Battle battle)
    {
        if (!IsMobile || !isPlayableCharacter || TacticEntityType is not (TacticEntityType.Summoned or TacticEntityType.Vehicle)
            || CurrentForceMoveCommandInfo?.IsInstantMove == true || !CharacterGroup.HasSurvivor
            || !CharacterGroup.AliveCharacters.Exists(member => !member.IsNPC
                && member is not (SummonedCharacter or ProjectileBoundCharacter)))
            return;
        var center = CharacterGroup.Center;
        if ((center - Position2D).Magnitude <= teleportDistance
            || !SkillService.TryGetCharacterSpawnableNode(battle, BodyRadius, center, out var node))
            return;
        if ((node ?? battle.Ground.Grid.FindNearestCanStayNode(center, GroundNodeType.TSSOnly)) is GroundNode place)
            SetCurrentForceMoveCommandInfo(new ForceMoveCommandInfo(battle, place, ForceMoveCommandInfo.PriorityGroundCommand, true, true,
                true, Vec2.Zero));
    }
}

/// <summary>Does what its summoner does.</summary>
public sealed class HallucinationCharacter : SummonedCharacter
{
    public HallucinationCharacter()
    {
    }

    public HallucinationCharacter(Battle battle, EntityId id, CharacterExcel characterExcel, BattleEntityStat characterStat,
        CharacterAIExcel aiPattern, long duration, WeaponSetting weaponSetting, GearSetting gearSetting)
        : base(battle, id, characterExcel, characterStat, aiPattern, duration, weaponSetting, gearSetting)
    {
    }

    public Character? SummonerCharacter { get; private set; }

    public override void SetSummonerInfo(BattleEntity summoner, int skillId, int index, bool destroyAlreadyExists,
        AreaSpawner? initialAreaSpawner)
    {
        base.SetSummonerInfo(summoner, skillId, index, destroyAlreadyExists, initialAreaSpawner);
        SummonerCharacter = summoner as Character;
        if (SummonerCharacter is null)
            return;
        SummonerCharacter.ActionChanged += Summoner_ActionChanged;
        BattleCache.LogicEffectProcessor.LogicEffectHit += LogicEffectProcessor_LogicEffectHit;
    }

    protected override BehaviorNode BuildDefaultBehaviorTree() =>
        new Selector(new Conditional(CheckAndSetAppearOn), new Conditional(ProcessCopyCat));

    private bool ProcessCopyCat()
    {
        if (CurrentBehavior == BehaviorType.None || IsCurrentActionFinished)
            SetBehavior(BehaviorType.Idle);
        return true;
    }

    public override void SetSkillCommand(BattleEntity? targetBattleEntity, Vec3 targetPosition, Vec3 targetDirection, SkillSlot slot,
        bool autoTargeting, int extraCostUsed)
    {
    }

    public override void Update(Battle battle)
    {
        ArgumentNullException.ThrowIfNull(battle);
        UpdateSummoned(battle);
    }

    protected override void ProcessSummonTimeOut()
    {
        base.ProcessSummonTimeOut();
        if (SummonerCharacter is null)
            return;
        SummonerCharacter.ActionChanged -= Summoner_ActionChanged;
        BattleCache.LogicEffectProcessor.LogicEffectHit -= LogicEffectProcessor_LogicEffectHit;
    }

    private void Summoner_ActionChanged(object? sender, ActionChangedEventArgs e)
    {
        if (!Alive || CurrentBehavior == e.Behavior)
            return;
        if (CurrentAction is { Progress: ActionProgress.Running } running)
            running.Interrupt();
        SetBehavior(e.Behavior);
        if (e.Behavior is BehaviorType.Dead or BehaviorType.GroggyDead)
            ProcessSummonTimeOut();
        else if (CurrentBehavior == BehaviorType.Move)
            Aim(BehaviorType.NormalAttack01, long.MaxValue);
        else if (HeroService.IsNormalAttackBehavior(CurrentBehavior))
            Aim(CurrentBehavior, CurrentStat[StatType.WeaponRange]);
        else if (HeroService.IsPublicSkillUseBehavior(CurrentBehavior) || HeroService.IsExSkillUseBehavior(CurrentBehavior))
            Aim(CurrentBehavior, -1);
        CurrentAction?.Enter(BattleCache);
    }

    /// <summary>Below 0 the skill's own range counts.</summary>
    private void Aim(BehaviorType behavior, long range)
    {
        var slot = SkillService.FindSkillSlot(behavior);
        if (SkillProcessor.FindSkillAction(slot, IsFormConversed) is not NewSkillAction action)
            return;
        var targets = EntityTargetFinder.FindTargets(BattleCache, new TargetSearch(action.PrimaryCandidateRule, action.PrimarySortRule)
        {
            TargetPosition = Position2D,
            Range = range < 0 ? action.Range : range,
            Angle = action.Angle,
            Direction = Direction,
            MinRange = action.MinRange,
            CheckConcentratedTarget = true,
            SkillSlot = slot,
            IsCharacterFirst = true,
            CheckConfusion = true,
        });
        if (targets is not { Count: > 0 })
        {
            SetBehavior(BehaviorType.Idle);
            return;
        }
        if (action.PrimaryTargetingType == TargetingType.Target)
            TargetContainer.SetTarget(behavior, targets[0], targets, action.PrimaryCandidateRule);
        else
            TargetContainer.SetTarget(behavior, targets[0].Position2D, targets[0].Position2D - Position2D, action.PrimaryCandidateRule);
        PathFinder.ResetPath();
    }

    /// <summary>What takes hold of the summoner takes hold of it too.</summary>
    private void LogicEffectProcessor_LogicEffectHit(object? sender, LogicEffectHitEventArgs e)
    {
        if (!Alive || e.TargetId != SummonerCharacter!.EntityId)
            return;
        switch (e.Effect)
        {
            case StatusAddEffect added when BattleCache.LogicEffectProcessor.DecideImmune(added):
                ResistStatusAdd(true);
                break;
            case StatusAddEffect added:
                StatusProcessor!.Add(new StatusParams(added));
                break;
            case StatusRemoveEffect removed:
                StatusProcessor!.Remove(removed.TargetStatus, removed.SkillId);
                break;
            case FormConversionEffect conversion:
                var duration = conversion.FormConversionEndCondition == LogicEffectEndCondition.Duration ? conversion.EndConditionArgument
                    : int.MaxValue;
                var marker = DummyEffectValue.Marking(conversion, duration, conversion.Dispellable)
                    .CreateEffect(EffectSource.From(conversion, this));
                RequestFormConversion(Attach(BattleCache, (DummyEffect)marker, false), conversion.Channel, true,
                    conversion.ReleaseFormConversionRequired, conversion.ReleaseFormConversionDuration,
                    conversion.FormConversionEndCondition, conversion.EndConditionArgument, conversion.DisableUseSkill);
                break;
        }
    }
}

/// <summary>Rides on a projectile, so that the projectile can be shot at.</summary>
public sealed class ProjectileBoundCharacter : Character
{
    public ProjectileBoundCharacter(Battle battle, EntityId id, CharacterExcel characterExcel, BattleEntityStat characterStat,
        CharacterAIExcel aiPattern, WeaponSetting weaponSetting, GearSetting gearSetting)
        : base(id, characterExcel, characterStat, aiPattern, weaponSetting, gearSetting)
    {
    }

    public NonTargetBounceDestructibleProjectile? ProjectileBound { get; private set; }

    public void SetProjectile(NonTargetBounceDestructibleProjectile projectile)
    {
        ProjectileBound = projectile;
        projectile.Expired += (_, _) => AddStatus(new StatusParams(HeroStatus.Dead, int.MaxValue, this, false));
    }

    protected override BehaviorNode BuildDefaultBehaviorTree() => Set(BehaviorType.Idle);

    public override void Update(Battle battle)
    {
        base.Update(battle);
        if (Alive && ProjectileBound is NonTargetBounceDestructibleProjectile projectile)
        {
            Move(projectile.Position2D);
            Direction = projectile.Direction;
            if (battle.Ground.Grid.NearestNode(Position2D) is GroundNode node && node != NearestGroundNode)
                SetNearestGroundNode(node);
            UpdateBody(battle);
        }
        RemoveExpired(battle);
    }
}
