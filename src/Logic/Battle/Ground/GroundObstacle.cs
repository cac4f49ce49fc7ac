/*
 * Runs an obstacle's life in battle, from its data through cover and damage to its wreck or
 * removal. SetUp reads the data and shapes the box; InitializeGround or InitalizeRuntime must
 * follow, since cover points, stats and the node event need the battle. From then on, characters
 * that step onto a point's node are entered in their side's table and linked to the obstacle, and
 * those that leave are taken out. Lost hit points, or an elapsed count that reaches Duration, lead
 * to DestroyObstacle, which unlinks the occupants and starts the coroutine that announces the last
 * states.
 */
using System.Collections;

namespace Zorv.Battles;

/// <summary>
/// Entry runs from Pre to Idle. Destruction runs from Destroy to Remain or Remove, as the data's
/// DestroyType decides.
/// </summary>
public enum ObstacleState
{
    Pre = 0,
    Idle = 1,
    Destroy = 2,
    Remain = 3,
    Remove = 4,
}

/// <summary>A place behind an obstacle where somebody takes cover.</summary>
public sealed class ObstaclePoint : IEquatable<ObstaclePoint>
{
    /// <summary>
    /// Compared with a squared length, so two points count as one place when they lie less than
    /// about 0.00001 apart.
    /// </summary>
    private const float SamePlaceSquared = 9.9999994e-11f;

    /// <summary>
    /// Node, position and height all enter the hash, and points are keys of the occupant tables.
    /// Take a point out of its table before changing any of them, or its entry can't be found
    /// again.
    /// </summary>
    public GroundNode? GroundNode { get; set; }
    public Vec2 Position2D { get; set; }
    public float PositionHeight { get; set; }

    public Vec3 PositionVisual => new(Position2D.X, PositionHeight, Position2D.Y);

    public bool Equals(ObstaclePoint? other)
    {
        if (other is null || GroundNode != other.GroundNode)
            return false;
        // The height is added as a third axis, so points above one another on the same node stay
        // different.
        var height = PositionHeight - other.PositionHeight;
        return (Position2D - other.Position2D).SqrMagnitude + height * height < SamePlaceSquared;
    }

    public override bool Equals(object? obj) => Equals(obj as ObstaclePoint);

    public override int GetHashCode() => unchecked(PositionHeight.GetHashCode()
        ^ ((Position2D.X.GetHashCode() ^ ((GroundNode?.GetHashCode() ?? 0) * 397) ^ (Position2D.Y.GetHashCode() << 2)) * 397));

    public static bool operator ==(ObstaclePoint? a, ObstaclePoint? b) => a is not null && a.Equals(b);

    public static bool operator !=(ObstaclePoint? a, ObstaclePoint? b) => !(a == b);
}

/// <summary>Something to hide behind. It blocks the way, stops shots, and breaks.</summary>
public sealed class GroundObstacle : BattleEntity
{
    /// <summary>
    /// One occupant per point. The keys come from PlayerPoints here and from EnemyPoints below;
    /// SideOf hands out the matching pair, so don't mix a list with the other table.
    /// </summary>
    private readonly Dictionary<ObstaclePoint, Character> playerPointsCharacterTable = [];
    private readonly Dictionary<ObstaclePoint, Character> enemyPointsCharacterTable = [];
    /// <summary>
    /// Frames since the obstacle began to be updated. It stops at int.MaxValue instead of wrapping
    /// round to a negative number.
    /// </summary>
    private int elapsed;
    /// <summary>
    /// The state change in progress, kept so that Run can stop it before it starts another.
    /// </summary>
    private IEnumerator? stateRoutine;

    /// <summary>The obstacle goes with a support unit, and the ground where it appeared is free again.</summary>
    private bool hasMoved;

    public GroundObstacle(EntityId id) : base(id)
    {
    }

    /// <summary>One that the stage places.</summary>
    public GroundObstacle(EntityId id, ObstacleSaveData saveData) : this(id)
    {
        // Kept for later: Enter reads the active point indices from it. Obstacles made by the
        // other constructor have none and so get all their points.
        ObstacleSaveData = saveData;
        IsDummy = saveData.IsDummy;
        SetUp(saveData.UniqueName ?? "", saveData.Position, saveData.Forward, saveData.ConditionIdList, saveData.CommandIdList);
    }

    public GroundObstacle(EntityId id, string name, Vec3 position, Vec3 forward, IList<string>? conditionIds, IList<string>? commandIds)
        : this(id) =>
        SetUp(name, position, forward, conditionIds, commandIds);

    private void SetUp(string name, Vec3 position, Vec3 forward, IList<string>? conditionIds, IList<string>? commandIds)
    {
        Data = GroundObstacleDataRepository.Instance.Find(XXHashService.CalculateHash(name));
        // With an unknown name, or one without stats, the rest stays unset: the box is still
        // OBB.Empty and InnerCircle is null. Entering a battle needs Data.
        if (Data is null)
            return;
        StatExcel = DataManager.Need<ObstacleData>().GetStatExcel(name);
        if (StatExcel is null)
            return;
        Name = name;
        IsIndestructible = Data.Indestructible;
        IsCrashByTSS = Data.CrashByTSS;
        TacticEntityType = TacticEntityType.Obstacle;
        ArmorType = Data.ArmorType;
        var center = MathHelper.ConvertToLogic(position);
        // The box comes before the body and the circle, which are both built from it. A size of 4
        // by 1 at scale 1 gives a circle of radius 0.5, half the shorter side.
        OBB = new OBB(center, MathHelper.ConvertToLogic(forward), Data.Size.X * Data.Scale.X, Data.Size.Y * Data.Scale.Y);
        Body = new Body2D(OBB, Data.Offset);
        InnerCircle = new Circle(center, Math.Min(OBB.Width, OBB.Height) * 0.5f);
        PositionHeight = position.Y;
        InitConditionCommand(conditionIds, commandIds);
        DotProcessor = new DotProcessor(this);
    }

    public event EventHandler<ObstacleEventArgs>? Removed;
    public event EventHandler<ObstacleEventArgs>? StateChanged;
    public event EventHandler<ObstacleEventArgs>? GroundNodeChanged;
    public event EventHandler? Activated;

    public GroundObstacleData? Data { get; private set; }
    public ObstacleStatExcel? StatExcel { get; private set; }
    public Circle InnerCircle { get; private set; } = null!;
    public OBB OBB { get; private set; } = OBB.Empty;
    public bool IsCrashByTSS { get; private set; }
    public OBB? TSSBlockedOBB { get; set; }
    public bool IsIndestructible { get; private set; }
    public bool IsDestroyed { get; private set; }
    public List<ObstaclePoint> PlayerPoints { get; private set; } = [];
    public List<ObstaclePoint> EnemyPoints { get; private set; } = [];
    public Battle? Battle { get; private set; }
    public float PositionHeight { get; private set; }
    public ObstacleState State { get; private set; }
    public ObstacleSaveData? ObstacleSaveData { get; }

    /// <summary>Not among the obstacles of its section.</summary>
    public bool IsDummy { get; }

    /// <summary>In frames.</summary>
    public int Duration { get; set; } = int.MaxValue;

    /// <summary>Which side's points lie at its back.</summary>
    public bool IsInvokerGroupTag1 { get; private set; } = true;
    public BattleEntity? Summoner { get; private set; }
    public int SkillIdSummonedBy { get; private set; }
    public int IndexSummonedBy { get; private set; }
    public AreaSpawner? InitialAreaSpawner { get; set; }

    public EntityMaterialType MaterialType => Data!.MaterialType;
    public ObstacleHeightType ObstacleHeight => Data!.ObstacleHeightType;
    public CoverMotionType CoverMotionType => Data!.CoverMotionType;
    public ObstacleCoverType ObstacleCoverType => Data!.ObstacleCoverType;

    /// <summary>
    /// Turns false as soon as destruction begins, while the Destroy state may still be playing.
    /// </summary>
    public override bool Alive => !IsDestroyed;

    /// <summary>
    /// Counts the table entries even after destruction, unlike the queries below that ask
    /// IsDestroyed first.
    /// </summary>
    public bool IsOccupied => playerPointsCharacterTable.Count + enemyPointsCharacterTable.Count > 0;

    /// <summary>
    /// One side only: if the player table has anybody, the enemy table isn't looked at. The list is
    /// a new one, and null stands for nobody.
    /// </summary>
    public List<Character>? OccupyingCharacters => playerPointsCharacterTable.Count > 0 ? [.. playerPointsCharacterTable.Values]
        : enemyPointsCharacterTable.Count > 0 ? [.. enemyPointsCharacterTable.Values] : null;

    // Cover points.

    public void InitObstaclePoints(GroundGrid grid, bool isInvokerGroupTag1) => InitObstaclePoints(grid, null, null, isInvokerGroupTag1);

    /// <summary>Without indices, all of them.</summary>
    public void InitObstaclePoints(GroundGrid grid, List<int>? enemyIndices, List<int>? playerIndices, bool isInvokerGroupTag1)
    {
        IsInvokerGroupTag1 = isInvokerGroupTag1;
        // The data is written from one side's view. When the invoker isn't GroupTag1, the two
        // lists change places, so the data's EnemyPoints become this obstacle's PlayerPoints.
        var atFront = Create(Data!.EnemyPoints, enemyIndices);
        var atBack = Create(Data.PlayerPoints, playerIndices);
        (EnemyPoints, PlayerPoints) = isInvokerGroupTag1 ? (atFront, atBack) : (atBack, atFront);

        // Null indices take all offsets, while an empty list takes none. An index past the end is
        // skipped: with 3 offsets, the indices 0, 2 and 5 give two points. Negative ones aren't
        // caught.
        List<ObstaclePoint> Create(List<Vec2> offsets, List<int>? indices)
        {
            var points = new List<ObstaclePoint>();
            if (indices is null)
                foreach (var offset in offsets)
                    points.Add(CreateObstaclePoint(grid, offset));
            else
                foreach (var index in indices)
                    if (index < offsets.Count)
                        points.Add(CreateObstaclePoint(grid, offsets[index]));
            return points;
        }
    }

    private ObstaclePoint CreateObstaclePoint(GroundGrid grid, Vec2 offset)
    {
        // The offset is scaled in the obstacle's own frame first, then turned by its direction and
        // moved to its position. The point keeps this exact place; the node is only the nearest
        // one.
        var position = MathHelper.LocalToWorldPosition(new Vec2(offset.X * Data!.Scale.X, offset.Y * Data.Scale.Y), Position2D, Direction);
        return new ObstaclePoint { Position2D = position, GroundNode = grid.NearestNode(position), PositionHeight = PositionHeight };
    }

    // In the battle.

    public void InitializeGround(Battle battle, bool isInvokerGroupTag1) =>
        Enter(battle, isInvokerGroupTag1, (int)DataManager.Need<GroundData>().Get(battle.GroundId).ObstacleLevel);

    public void InitalizeRuntime(Battle battle, int level, bool isInvokerGroupTag1) => Enter(battle, isInvokerGroupTag1, level);

    /// <summary>
    /// Points and Battle must be set before the node event is subscribed, because its handler reads
    /// both. Stats that can't be created are replaced by an empty set.
    /// </summary>
    private void Enter(Battle battle, bool isInvokerGroupTag1, int level)
    {
        Battle = battle;
        var grid = battle.Ground.Grid;
        InitObstaclePoints(grid, ObstacleSaveData?.ActiveEnemyPointIndices, ObstacleSaveData?.ActivePlayerPointIndices, isInvokerGroupTag1);
        SetNearestGroundNode(grid.NearestNode(Position2D));
        StatProcessor = new BattleEntityStatProcessor(this,
            BattleEntityStatFactory.CreateObstacleStat(Data!.UniqueName, level) ?? new BattleEntityStat());
        InitHitPoint();
        battle.BattleEntityNodeChanged += Battle_BattleEntityNodeChanged;
        // Waiting for the next pre-update delays the first StateChanged until Enter has returned,
        // so a caller can still subscribe in between.
        Run(CoChangeState(Data.PreDuration, ObstacleState.Pre, ObstacleState.Idle, true));
    }

    private void Run(IEnumerator routine)
    {
        // Only one state change may run. If an obstacle with a PreDuration of 2 seconds is
        // destroyed after 1, the old routine would otherwise set it back to Idle a second later.
        CoroutineManager.Instance.StopCoroutine(stateRoutine);
        stateRoutine = routine;
        CoroutineManager.Instance.StartCoroutine(routine);
    }

    private IEnumerator CoChangeState(float seconds, ObstacleState current, ObstacleState next, bool waitOnFrame)
    {
        if (waitOnFrame)
            yield return WaitForPreUpdate.Next;
        ChangeState(current);
        // With no duration, both states are still announced, one straight after the other.
        if (seconds > 0)
            yield return new WaitForSeconds(seconds);
        ChangeState(next);
    }

    /// <summary>A wreck that remains keeps blocking the ground.</summary>
    private void ChangeState(ObstacleState state)
    {
        // The state is set before the event, so listeners read the new one. For Remove, the ground
        // is freed before the sub-obstacles spawn, and Removed comes last, when both are done.
        State = state;
        StateChanged?.Invoke(this, new ObstacleEventArgs(this));
        // A moved obstacle gave its ground back at its first move, and the area it covers now was
        // never its own to reset.
        if (state == ObstacleState.Remove && !hasMoved)
            Battle!.Ground.Grid.ResetNodeInObstacleArea(this);
        if (state is ObstacleState.Remove or ObstacleState.Remain)
            Battle!.SpawnSubObstacles(this, IsInvokerGroupTag1);
        if (state == ObstacleState.Remove)
            Removed?.Invoke(this, new ObstacleEventArgs(this));
    }

    /// <summary>
    /// Doesn't ask whether the obstacle is already destroyed. Callers check IsDestroyed first, as a
    /// second call would begin the Destroy state anew.
    /// </summary>
    public void DestroyObstacle()
    {
        if (IsIndestructible)
            return;
        Run(CoChangeState(Data!.DestroyDuration, ObstacleState.Destroy,
            Data.DestroyType == ObstacleDestroyType.Remain ? ObstacleState.Remain : ObstacleState.Remove, false));
        // Must be set before the loop: IsObstacleOccupiedByCharacter then answers false for this
        // obstacle, so the search for another cover can't pick the one that is breaking. The
        // tables keep their entries; occupants are taken out when they step away.
        IsDestroyed = true;
        foreach (var character in playerPointsCharacterTable.Values.Concat(enemyPointsCharacterTable.Values))
            if (character.LinkedObstacle == this)
            {
                character.Uncover();
                // Where two covers share a place, the other one may still stand.
                character.Cover(Battle!.GroundObstacles.Concat(Battle.RuntimeObstacles)
                    .FirstOrDefault(other => other.IsObstacleOccupiedByCharacter(character)));
            }
    }

    public override long ApplyDamage(long damageGiven, BattleEntity? attacker, FontType hitResultType)
    {
        if (IsIndestructible)
            return 0;
        // The return value is the size of the change that AddHitPoint reports, which need not be
        // the damage given.
        var change = AddHitPoint(-damageGiven);
        if (HitPoint < 1 && !IsDestroyed)
            DestroyObstacle();
        return Math.Abs(change);
    }

    public override void Update(Battle battle)
    {
        StatProcessor.UpdateExpiry(battle);
        // Without this guard, an elapsed count set to the default Duration, int.MaxValue, would
        // overflow and the obstacle would not end.
        if (elapsed != int.MaxValue)
            elapsed++;
        // With a Duration of 300, the 300th update destroys it. Indestructible obstacles outlast
        // their duration, since DestroyObstacle returns at once for them.
        if (!IsDestroyed && elapsed >= Duration)
            DestroyObstacle();
    }

    // The characters that hide here. A destroyed obstacle takes in none, and answers no more.

    private (List<ObstaclePoint> Points, Dictionary<ObstaclePoint, Character> Table) SideOf(GroupTag groupTag) =>
        groupTag == Battle!.TargetSideMapping.GroupTagForPlayerSideInObstacle ? (PlayerPoints, playerPointsCharacterTable)
        : (EnemyPoints, enemyPointsCharacterTable);

    /// <summary>
    /// Raised for moves anywhere in the battle, so most of the work is sorting out who matters:
    /// ground characters, measured against their own side's points only.
    /// </summary>
    private void Battle_BattleEntityNodeChanged(object? sender, CharacterGroundNodeChangedEventArgs e)
    {
        if (e.Character is not { IsAirUnit: false } character)
            return;
        var (points, table) = SideOf(character.GroupTag);
        // Whoever can use the kneeling motion may use any obstacle. Those with only the standing
        // motion need one whose CoverMotionType is All.
        if (!character.CanUseObstacleOfKneelMotion && !(CoverMotionType == CoverMotionType.All && character.CanUseObstacleOfStandMotion))
            return;
        // First leaving, then coming: a step to the next point must not cost the cover.
        foreach (var point in points)
            if (!IsAt(character, point) && table.TryGetValue(point, out var occupant) && occupant == character)
                Release(table, point, character);
        // Asked only after the leaving part, so that occupants of a destroyed obstacle still get
        // out of the table when they move.
        if (IsDestroyed)
            return;
        foreach (var point in points)
        {
            if (!IsAt(character, point))
                continue;
            // The newcomer wins: whoever held the point before loses it, and also the cover if it
            // was still linked here.
            if (table.TryGetValue(point, out var other) && other != character)
                Release(table, point, other);
            table[point] = character;
            character.Died += Character_Died;
            character.Cover(this);
        }
    }

    /// <summary>
    /// Compares grid coordinates. A point or character without a node is never at the place.
    /// </summary>
    private static bool IsAt(Character character, ObstaclePoint point) =>
        point.GroundNode is GroundNode node && character.NearestGroundNode is GroundNode own && own.X == node.X && own.Y == node.Y;

    private void Release(Dictionary<ObstaclePoint, Character> table, ObstaclePoint point, Character occupant)
    {
        table.Remove(point);
        occupant.Died -= Character_Died;
        // The occupant may already be linked to another obstacle, and that cover must not be taken
        // away.
        if (occupant.LinkedObstacle == this)
            occupant.Uncover();
    }

    private void Character_Died(object? sender, KillEventArgs e)
    {
        // The event names the dead only by id. If the battle can't find the character, the table
        // stays as it is.
        if (Battle!.FindCharacter(e.TargetId) is not { IsAirUnit: false } character)
            return;
        var table = SideOf(character.GroupTag).Table;
        foreach (var (point, occupant) in table)
            if (occupant == character)
            {
                table.Remove(point);
                return;
            }
    }

    public bool IsObstacleOccupiedByCharacter(Character character) =>
        !IsDestroyed && !character.IsAirUnit && SideOf(character.GroupTag).Table.ContainsValue(character);

    /// <summary>
    /// Player and enemy are meant from the view of the group that asks: this looks at the group's
    /// own side, and the next method at the opposite one.
    /// </summary>
    public bool IsOccupiedByPlayer(GroupTag groupTag) => !IsDestroyed && SideOf(groupTag).Table.Count > 0;

    public bool IsOccupiedByEnemy(GroupTag groupTag) =>
        !IsDestroyed && (SideOf(groupTag).Table == playerPointsCharacterTable ? enemyPointsCharacterTable
            : playerPointsCharacterTable).Count > 0;

    public bool IsGroundPointOccupied(ObstaclePoint point) =>
        !IsDestroyed && (playerPointsCharacterTable.ContainsKey(point) || enemyPointsCharacterTable.ContainsKey(point));

    /// <summary>
    /// Own points normally, the opposite side's with isInvert. The comparison is by list reference,
    /// and the returned list is the live one, so callers must not change it.
    /// </summary>
    public List<ObstaclePoint> GetGroundPointsForCharacterGroup(GroupTag groupTag, bool isInvert) =>
        SideOf(groupTag).Points == PlayerPoints != isInvert ? PlayerPoints : EnemyPoints;

    /// <summary>The obstacle moves with a support unit. A point stays as long as its occupant keeps near it.</summary>
    public void SetNearestGroundNodeAndDirection(Battle battle, GroundNode node, Vec2 direction, long obstacleCoverRange)
    {
        // Centimetres to metres: 250 becomes 2.5.
        var range = obstacleCoverRange * 0.01f;
        // Must run before the position changes, while the obstacle still lies on the ground that
        // it blocked. Later moves skip it.
        if (!hasMoved)
            battle.Ground.Grid.ResetNodeInObstacleArea(this);
        hasMoved = true;
        SetNearestGroundNode(node);
        SetPosition(node.Position2D);
        Direction = direction;
        Move(PlayerPoints, playerPointsCharacterTable);
        Move(EnemyPoints, enemyPointsCharacterTable);

        void Move(List<ObstaclePoint> points, Dictionary<ObstaclePoint, Character> table)
        {
            for (var i = 0; i < points.Count && i < Data!.PlayerPoints.Count; i++)
            {
                var point = points[i];
                // If either node is missing, the distance is NaN and the comparison fails, so the
                // point moves along with the obstacle.
                if (table.TryGetValue(point, out var occupant)
                    && GroundNode.DistanceSqr(occupant.NearestGroundNode, point.GroundNode) < range * range)
                    continue;
                // A moved point is another key.
                if (table.Remove(point, out occupant) && occupant.LinkedObstacle == this)
                    occupant.Uncover();
                point.Position2D = MathHelper.LocalToWorldPosition(Data.PlayerPoints[i], node.Position2D, direction);
                // Unlike at the start, where simply the nearest node is taken, a moved point looks
                // for a walkable one to stay on.
                point.GroundNode = battle.Ground.Grid.FindNearestCanStayNode(point.Position2D, GroundNodeType.WalkAble);
                GroundNodeChanged?.Invoke(this, new ObstacleEventArgs(this));
            }
        }
    }

    /// <summary>
    /// Call it after the obstacle has entered the battle, and set InitialAreaSpawner before it: the
    /// spawner decides here whether the removal is listened for.
    /// </summary>
    public void SetSummonerInfo(BattleEntity summoner, int skillId, int index, bool destroyAlreadyExists)
    {
        Summoner = summoner;
        SkillIdSummonedBy = skillId;
        IndexSummonedBy = index;
        if (destroyAlreadyExists)
            Battle!.SummonedEntityClearRequested += Battle_SummonedEntityClearRequested;
        if (InitialAreaSpawner is not null)
            Battle!.BattleEntityRemoved += Battle_BattleEntityRemoved;
    }

    private void Battle_SummonedEntityClearRequested(object? sender, SummonedEntityClearRequestEventArgs e)
    {
        // Only a request from the same summoner, skill and index, and for this kind of obstacle,
        // clears it.
        if (!Alive || e.SummonerEntityId != Summoner!.EntityId || e.SkillId != SkillIdSummonedBy || e.Index != IndexSummonedBy
            || e.IdToClear != Data!.NameHash)
            return;
        // Doesn't destroy at once. The next Update finds the duration reached and takes the usual
        // way through DestroyObstacle.
        elapsed = Duration;
        Battle!.SummonedEntityClearRequested -= Battle_SummonedEntityClearRequested;
        InitialAreaSpawner?.Expire();
    }

    private void Battle_BattleEntityRemoved(object? sender, BattleEntityRemovedEventArgs e)
    {
        if (e.EntityId != EntityId)
            return;
        InitialAreaSpawner?.Expire();
        Battle!.BattleEntityRemoved -= Battle_BattleEntityRemoved;
    }

    /// <summary>
    /// Activated is raised on each call with true, even when the obstacle was active already.
    /// </summary>
    public override void SetActive(bool active)
    {
        Active = active;
        if (active)
            Activated?.Invoke(this, EventArgs.Empty);
    }

    public override string ToString() => $"{TacticEntityType}:{Name}({EntityId.InstanceId}):{CoverState.None}";

    // An obstacle acts on nothing and bears no status.

    public override GroupTag GroupTag => GroupTag.None;

    public override BehaviorType CurrentBehavior
    {
        get => BehaviorType.None;
        set { }
    }

    public override ActionState CurrentActionState => ActionState.None;

    public override HeroAction? CurrentAction
    {
        get => null;
        protected set { }
    }

    public override int GetExtraSkillCostUsed(SkillSlot slot) => 0;

    public override void AddStatus(StatusParams args)
    {
    }

    public override void RemoveStatus(HeroStatus status)
    {
    }

    public override bool HasStatus(HeroStatus status) => false;

    public override bool HasStatusImmune(HeroStatus status) => false;

    public override bool HasCrowdControl => false;

    public override bool HasLogicEffectTemplateId(string templateId) => GetLogicEffectTemplateIdCount(templateId) > 0;

    /// <summary>
    /// Effects live in two places, the stat processor and the damage-over-time processor. The
    /// queries here ask both and count a missing DotProcessor as zero.
    /// </summary>
    public override int GetLogicEffectTemplateIdCount(string templateId) =>
        StatProcessor.GetLogicEffectTemplateIdCount(templateId) + (DotProcessor?.GetLogicEffectTemplateIdCount(templateId) ?? 0);

    public override int GetLogicEffectGroupIdCount(List<string> groupIds) =>
        StatProcessor.GetLogicEffectGroupIdCount(groupIds) + (DotProcessor?.GetLogicEffectGroupIdCount(groupIds) ?? 0);

    public override bool HasLogicEffect(string groupId) =>
        StatProcessor.HasLogicEffect(groupId) || DotProcessor?.HasLogicEffect(groupId) == true;

    public override bool HasLogicEffect(int skillId, string groupId) =>
        StatProcessor.HasLogicEffect(skillId, groupId) || DotProcessor?.HasLogicEffect(skillId, groupId) == true;

    public override bool HasLogicEffect(LogicEffectCategory category) => GetLogicEffectCount(category) > 0;

    public override int GetLogicEffectCount(LogicEffectCategory category) =>
        StatProcessor.GetLogicEffectCategoryCount(category) + (DotProcessor?.GetLogicEffectCategoryCount(category) ?? 0);

    /// <summary>
    /// For the expirable abilities, the predicate sees the effect named by LogicEffectToDispel;
    /// those without one are passed over.
    /// </summary>
    public override bool HasLogicEffect(Predicate<LogicEffect> predicate) =>
        StatProcessor.RuntimeEffects.Exists(holder => predicate(holder.Value))
        || DotProcessor?.ExpirableAbilities.Exists(holder => holder.Value.LogicEffectToDispel is LogicEffect effect
            && predicate(effect)) == true;

    public override void AddStatChangeEffect(StatChangeEffect? effect)
    {
        ArgumentNullException.ThrowIfNull(effect);
        // Before the obstacle enters a battle there is no stat processor, and the effect is
        // dropped without an error.
        StatProcessor?.AddRuntime(effect);
    }
}
