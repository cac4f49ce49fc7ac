/*
 * Runs characters that exist for a limited time, and those bound to a projectile. A
 * SummonedCharacter learns its summoner through SetSummonerInfo, counts down in UpdateSummoned and
 * dies by status when the time is up or when a request to clear it arrives. Those requests are
 * heard only after its own spawn event, so the handlers have to be subscribed in that order.
 * ProjectileBoundCharacter has no countdown: it follows its projectile on each update and dies
 * when that expires.
 */
namespace Zorv.Battles;

/// <summary>Called in by a skill, for a time.</summary>
public class SummonedCharacter : Character
{
    /// <summary>
    /// Set only by the constructor that takes a battle, as is isPlayableCharacter; with the others
    /// the distance check ends early.
    /// </summary>
    private readonly float teleportDistance;
    private readonly bool isPlayableCharacter;
    /// <summary>
    /// Kept only if this summon listens for requests to leave, and expired together with it.
    /// </summary>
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
        // Without the flag only a vehicle goes on to subscribe; other summons then stay until they
        // die or their time runs out.
        if (!destroyAlreadyExists && TacticEntityType != TacticEntityType.Vehicle)
            return;
        areaSpawner = initialAreaSpawner;
        BattleCache.BattleEntitySpawned += Battle_OwnSpawn;
        if (areaSpawner is not null)
            BattleCache.BattleEntityRemoved += Battle_OwnRemoval;
    }

    /// <summary>
    /// The battle announces every spawn, so others are passed over; its own swaps this handler for
    /// the one that hears requests.
    /// </summary>
    private void Battle_OwnSpawn(object? sender, BattleEntitySpawnedEventArgs e)
    {
        if (e.EntityId != EntityId)
            return;
        BattleCache.BattleEntitySpawned -= Battle_OwnSpawn;
        BattleCache.SummonedEntityClearRequested += Battle_SummonedEntityClearRequested;
    }

    /// <summary>
    /// Expires the area spawner however the summon came to be removed, not only when a request
    /// cleared it.
    /// </summary>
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
        // True when this very summon is the one to be replaced: same summoner, skill, index and
        // character id, still alive and with time left.
        var isSuccessor = Alive && SummonDurationRemained > 0 && e.SummonerEntityId == Summoner!.EntityId && e.SkillId == SkillIdSummonedBy
            && e.Index == IndexSummonedBy && e.IdToClear == CharacterId;
        // A vehicle also gives way to any TSS request of its own group, whoever the summoner is.
        if (!isSuccessor && !(TacticEntityType == TacticEntityType.Vehicle && e.IsTSS))
            return;
        // It doesn't die here; the next UpdateSummoned finds no time left and ends it.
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

    /// <summary>
    /// The action comes first, as it may end the summon's life, and only a living one counts down.
    /// With 30 frames left the 30th update brings 0 and the time-out. RemoveExpired is outside the
    /// condition because the dead need it as well.
    /// </summary>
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

    /// <summary>
    /// Ends the summon with a lasting Dead status rather than by removing it, so it goes through
    /// the usual death. Subclasses add their own cleaning up.
    /// </summary>
    protected virtual void ProcessSummonTimeOut() => AddStatus(new StatusParams(HeroStatus.Dead, int.MaxValue, this, false));

    /// <summary>A summon that strays too far is put back beside the others.</summary>
    private void ProcessCheckDistanceToAlly(Battle battle)
    {
        // Besides its own state, this needs a living group member that is no NPC, summon or
        // projectile character; without one there is nobody to be put beside. An instant move that
        // is already ordered isn't ordered again.
        if (!IsMobile || !isPlayableCharacter || TacticEntityType is not (TacticEntityType.Summoned or TacticEntityType.Vehicle)
            || CurrentForceMoveCommandInfo?.IsInstantMove == true || !CharacterGroup.HasSurvivor
            || !CharacterGroup.AliveCharacters.Exists(member => !member.IsNPC
                && member is not (SummonedCharacter or ProjectileBoundCharacter)))
            return;
        var center = CharacterGroup.Center;
        // Without a place to spawn near the centre it stays where it is.
        if ((center - Position2D).Magnitude <= teleportDistance
            || !SkillService.TryGetCharacterSpawnableNode(battle, BodyRadius, center, out var node))
            return;
        // The search may succeed without giving a node; then the nearest node that allows staying
        // is taken instead.
        if ((node ?? battle.Ground.Grid.FindNearestCanStayNode(center, GroundNodeType.TSSOnly)) is GroundNode place)
            SetCurrentForceMoveCommandInfo(new ForceMoveCommandInfo(battle, place, ForceMoveCommandInfo.PriorityGroundCommand, true, true,
                true, Vec2.Zero));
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

    /// <summary>
    /// Meant for one projectile in its lifetime: the handler is never removed, so an earlier
    /// projectile's end would still kill this character.
    /// </summary>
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
            // Position and direction are taken over before UpdateBody, so that the body follows in
            // the same frame. The ground node is set only when it has changed.
            Move(projectile.Position2D);
            Direction = projectile.Direction;
            if (battle.Ground.Grid.NearestNode(Position2D) is GroundNode node && node != NearestGroundNode)
                SetNearestGroundNode(node);
            UpdateBody(battle);
        }
        RemoveExpired(battle);
    }
}
