/*
 * Drives a support vehicle that carries a movable cover, crushes obstacles and takes one rider.
 * The constructor sets up cover, crash box and possible riders from the support data. Each change
 * of ground node moves the crash box, destroys what it touches and turns the cover along the
 * group's path. Each update looks for a rider until CurrentInteractionCharacter is set. EnterDead
 * removes the cover and lets the rider go.
 */
namespace Zorv.Battles;

/// <summary>The support vehicle: drives ahead of its team as moving cover, and lets one of them ride along.</summary>
public sealed class TSSCharacter : SummonedCharacter
{
    private const float Centimetre = 0.01f;
    private const int NodesAhead = 3;

    public TSSCharacter()
    {
    }

    public TSSCharacter(EntityId id) : this(id, default, BattleEntityStat.Empty)
    {
    }

    public TSSCharacter(EntityId id, CharacterExcel characterExcel, BattleEntityStat characterStat)
        : base(id, characterExcel, characterStat)
    {
    }

    public TSSCharacter(Battle battle, EntityId id, CharacterExcel characterExcel, BattleEntityStat characterStat,
        CharacterAIExcel aiPattern, TacticalSupportSystemExcel supportExcel, long duration, WeaponSetting weaponSetting,
        GearSetting gearSetting, bool isInvokerGroupTag1)
        : base(battle, id, characterExcel, characterStat, aiPattern, duration, weaponSetting, gearSetting)
    {
        IsAppearFinished = false;
        AppearSetting = new AppearSetting { IsApearActionOn = true };
        BattleCache = battle;
        // Without support data it keeps the duration given to the base class and has no cover,
        // crash box or riders.
        if (supportExcel.IsEmpty)
            return;
        IsCheckTSSBlockedNode = supportExcel.IsTSSBlockedNodeCheck;
        if (supportExcel.CanCover)
            CreateTSSObstacle(battle, supportExcel.ObstacleUniqueName, isInvokerGroupTag1);
        if (!supportExcel.CanTargeting)
            StatusProcessor!.SetPermanentStatus([HeroStatus.Untargetable]);
        AppearFrame = characterExcel.AppearFrame;
        // Replaces the duration set by the base constructor. Milliseconds become frames: 20000 at
        // 30 frames per second gives 600.
        SummonDurationRemained = (long)(supportExcel.SummonedTime * 0.001f * battle.GameTime.FramePerSecond);
        TSSObstacleCoverRange = supportExcel.ObstacleCoverRange;
        // Both sides must be above 0; otherwise the box stays null and nothing is crushed.
        if (supportExcel is { CrashObstacleOBBHeight: > 0, CrashObstacleOBBWidth: > 0 })
            CrashObstacleOBB = new OBB(Body.Position2D, Body.Forward, supportExcel.CrashObstacleOBBWidth * Centimetre,
                supportExcel.CrashObstacleOBBHeight * Centimetre);
        for (var i = 0; i < supportExcel.InteractionCharLength; i++)
            CharactersToInteract.Add(supportExcel.InteractionChar(i));
    }

    public bool IsCheckTSSBlockedNode { get; set; }

    /// <summary>Crushes the obstacles in its way.</summary>
    public OBB? CrashObstacleOBB { get; set; }

    /// <summary>
    /// Null when the vehicle can't give cover, and again after its death.
    /// </summary>
    public GroundObstacle? TSSObstacle { get; set; }

    public long TSSObstacleCoverRange { get; set; }

    /// <summary>The characters that may ride it, the first choice first.</summary>
    public List<long> CharactersToInteract { get; set; } = [];

    /// <summary>
    /// As long as it is set, no other rider is sought.
    /// </summary>
    public BattleEntity? CurrentInteractionCharacter { get; set; }

    public override bool CheckTSSBlocked => IsCheckTSSBlockedNode && !IsAirUnit && TacticEntityType == TacticEntityType.Vehicle;

    public override HeroSummaryDetailFlag SummaryDetail => HeroSummaryDetailFlag.All;

    /// <summary>
    /// The ground plane's Y becomes Z in space, with a height of 0.
    /// </summary>
    public void CreateTSSObstacle(Battle battle, string obstacleID, bool isInvokerGroupTag1) =>
        TSSObstacle = battle.SpawnTSSObstacle(obstacleID, new Vec3(Position2D.X, 0, Position2D.Y), new Vec3(Direction.X, 0, Direction.Y),
            isInvokerGroupTag1);

    public override void SetNearestGroundNode(GroundNode? node)
    {
        // Must be read before the base call replaces it, because CheckAndDestroyObstacle compares
        // the old node with the new.
        var previous = NearestGroundNode;
        base.SetNearestGroundNode(node);
        if (CrashObstacleOBB is OBB box)
        {
            // The box is moved before the check, so obstacles are tested against the new position.
            box.Center = Body.Position2D;
            box.Forward = Body.Forward;
            CheckAndDestroyObstacle(previous);
        }
        // The beacon's ratio is turned into an index on the path: 0.5 on 11 nodes gives node 5.
        if (TSSObstacle is not null && node is not null
            && CharacterGroup?.FindFormationBeacon(this) is { PathList: { Count: > 0 } path } beacon)
            TurnCover(node, path, (int)(beacon.MaxPositionRatioInGroup * (path.Count - 1)));
    }

    /// <summary>The cover faces where the way leads next.</summary>
    private void TurnCover(GroundNode node, List<GroundNode> path, int reached)
    {
        // Averages up to three nodes after the reached one and faces from there to that average.
        // On a path of 10, reached 5 uses nodes 6, 7 and 8, and reached 7 uses 8 and 9. At 8 and 9
        // the method returns and the cover keeps its direction; for 9 this also avoids dividing by
        // zero.
        var start = Math.Min(path.Count, reached + 1);
        var end = Math.Min(path.Count, reached + 1 + NodesAhead);
        if (reached == path.Count - 2 || start == end)
            return;
        var sum = Vec2.Zero;
        for (var i = start; i < end; i++)
            sum += path[i].Position2D;
        TSSObstacle!.SetNearestGroundNodeAndDirection(BattleCache, node, sum / (end - start) - path[reached].Position2D,
            TSSObstacleCoverRange);
    }

    public void CheckAndDestroyObstacle(GroundNode? previousNode)
    {
        // Staying on the same node crushes nothing, which spares the search through both lists.
        if (CrashObstacleOBB is null || IsAirUnit || NearestGroundNode == previousNode)
            return;
        Crash(BattleCache.GroundObstacles);
        Crash(BattleCache.RuntimeObstacles);
    }

    private void Crash(IList<GroundObstacle> obstacles)
    {
        // Its own cover is left out, as it could lie inside the box and be destroyed by the
        // vehicle it belongs to.
        for (var i = 0; i < obstacles.Count; i++)
            if (obstacles[i] is { IsDestroyed: false, IsCrashByTSS: true } obstacle && obstacle != TSSObstacle
                && CrashObstacleOBB!.Collide(obstacle.Body.Collision))
                obstacle.DestroyObstacle();
    }

    public override void Update(Battle battle)
    {
        base.Update(battle);
        ProcessCharacterRide();
    }

    public void ProcessCharacterRide()
    {
        // FindRider comes last because it isn't a mere query: it may put a supporter on board and
        // then returns null.
        if (CharactersToInteract.Count == 0 || CurrentInteractionCharacter is not null || !Alive || FindRider() is not Character rider)
            return;
        // An entrance or a skill of the vehicle delays boarding, as do the rider's states below;
        // the next update tries again.
        if (CurrentBehavior is BehaviorType.EnterGround or BehaviorType.None || IsCurrentActionExSkill || IsCurrentActionPublicSkill)
            return;
        if (rider.CurrentBehavior is BehaviorType.EnterGround or BehaviorType.Stunned or BehaviorType.Hit or BehaviorType.Knockback
            or BehaviorType.Panic
            or BehaviorType.Paralysis or BehaviorType.Emp or BehaviorType.Purify or BehaviorType.Airborn)
            return;
        CurrentInteractionCharacter = rider;
        rider.StartInteractWithTSS(this);
    }

    /// <summary>A supporter gets on at once; one of the fighters is given back to be looked at.</summary>
    private Character? FindRider()
    {
        // A dead or dying choice gives way to the next one. A living one is returned even if it
        // can't board yet, so later choices have to wait.
        foreach (var id in CharactersToInteract)
        {
            if (CharacterGroup.AliveCharacters.Find(member => member.CharacterId == id) is Character member)
            {
                if (member.CurrentBehavior is not (BehaviorType.Dead or BehaviorType.Dying))
                    return member;
                continue;
            }
            if (CharacterGroup is not PlayerGroup || CharacterGroup.FindSupporter(id) is not SupportActor supporter)
                continue;
            if (!IsCurrentActionExSkill && !IsCurrentActionPublicSkill)
            {
                CurrentInteractionCharacter = supporter;
                supporter.StartInteractWithTSS(this);
            }
            // Returned also when a running skill kept the supporter from boarding, so the vehicle
            // waits for it instead of passing on to the next choice.
            return null;
        }
        return null;
    }

    public override void EnterDead(EntityId killerId)
    {
        TSSObstacle?.DestroyObstacle();
        // Cleared so that SetNearestGroundNode no longer turns a destroyed cover.
        TSSObstacle = null;
        base.EnterDead(killerId);
        // The rider is held as a BattleEntity, so fighter and supporter are each released through
        // their own type.
        if (CurrentInteractionCharacter is Character character)
            character.FinishInteractWithTSS(this);
        else if (CurrentInteractionCharacter is SupportActor supporter)
            supporter.FinishInteractWithTSS(this);
    }
}
