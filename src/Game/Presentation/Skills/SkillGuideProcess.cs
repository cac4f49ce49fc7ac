using System.Numerics;

namespace Zorv.Presentation;

/// <summary>
/// Foretells one of the things that an aimed skill puts into the battle: where it will appear and what it will meet. It asks the
/// battle's own rules, so that what is shown is what happens.
/// </summary>
public abstract class SkillGuideProcess
{
    private const int WalkBackSteps = 10;

    protected SkillGuideProcess(SkillGuide guide, LevelSkillEntityData entityData)
    {
        SkillGuide = guide;
        LevelSkillEntityData = entityData;
        var action = guide.SkillActionData;
        TargetSortRule = entityData.TargetSortRule.IsValid ? entityData.TargetSortRule : action.TargetSortRule;
        TargetCandidateRule = RuleOf(entityData.EssentialCandidateRule, entityData.OptionalCandidateRule);
    }

    public TargetCandidateRule TargetCandidateRule { get; }

    public TargetSortRule TargetSortRule { get; }

    public LevelSkillEntityData LevelSkillEntityData { get; }

    /// <summary>Where the player aims.</summary>
    public Vec3 Input { get; protected set; }

    /// <summary>The last aim that could be followed.</summary>
    public Vec3 ValidInput { get; private set; }

    public virtual SpawnPositionTypes SpawnPositionType => LevelSkillEntityData.SpawnPositionType;

    /// <summary>In centimetres.</summary>
    public virtual long EntitySkillRange => SkillService.GetLevelEntityRange(SkillGuide.SkillActionData, LevelSkillEntityData);

    protected SkillGuide SkillGuide { get; }

    protected Battle Battle => SkillGuide.Battle;

    protected BattleEntity Executer => SkillGuide.Executer;

    /// <summary>The aim as seen from the skill's user.</summary>
    protected Vec2 AimDirection => WayFromExecuter(SkillGuide.Input2D);

    protected Vec2 WayFromExecuter(Vec2 place) => place == Executer.Position2D ? Executer.Direction : place - Executer.Position2D;

    /// <summary>Rules that name no target leave it to the skill's.</summary>
    protected TargetCandidateRule RuleOf(EssentialCandidateRule essential, OptionalCandidateRule optional) =>
        new TargetCandidateRule(essential, optional) is { IsValid: true } own ? own
        : new TargetCandidateRule(SkillGuide.SkillActionData.EssentialCandidateRule, SkillGuide.SkillActionData.OptionalCandidateRule);

    // What it meets. `Factors` are the targets whose armour the player learns of as well.

    public abstract (List<BattleEntity>? Targets, List<BattleEntity>? Factors) GetTargetList();

    protected (List<BattleEntity>? Targets, List<BattleEntity>? Factors) Shown(List<BattleEntity>? targets) =>
        (targets, LevelSkillEntityData.HighlightOption == HighlightOption.HighlightAndFactor ? targets : null);

    /// <summary>The targets that the battle itself would choose.</summary>
    protected List<BattleEntity>? FindTargets(Vec2 place, Vec2 direction) =>
        Executer.EntityTargetFinder.FindTargets(Battle, new TargetSearch(TargetCandidateRule, TargetSortRule)
        {
            TargetPosition = place,
            Direction = direction,
            Range = EntitySkillRange,
            Angle = SkillGuide.SkillActionData.Angle,
            SkillSlot = SkillGuide.SkillCard.SkillSlot,
            CheckConfusion = true,
            Random = SkillGuide.Chance,
        });

    protected List<BattleEntity>? FindCandidates(TargetCandidateRule rule, long range, long angle, Vec2 center, Vec2 direction) =>
        Executer.EntityTargetFinder.FindCandidates(Battle, rule, true, range, angle, 0, center, direction, SkillGuide.SkillCard.SkillSlot);

    protected List<BattleEntity>? FindCandidates(Vec2 direction) =>
        FindCandidates(TargetCandidateRule, EntitySkillRange, SkillGuide.SkillActionData.Angle, Executer.Position2D, direction);

    /// <summary>The nearest one to a place that the skill may be meant for.</summary>
    protected BattleEntity? FindBattleEntity(Vec3 position) =>
        FindCandidates(Executer.Direction)?.MinBy(entity => Vector3.DistanceSquared(entity.PositionVisual, position));

    // Where it appears.

    /// <summary>Places the guide for an aim.</summary>
    public virtual void SetTransform(Vec3 position)
    {
        Input = position;
        var aimed = MathHelper.ConvertToLogic(position);
        if (SpawnPositionType is SpawnPositionTypes.InputBattleEntity or SpawnPositionTypes.SkillCommandSelectedTarget
            && FindBattleEntity(position) is BattleEntity target)
            aimed = target.Position2D;
        Simulation(PlaceOf(LevelSkillEntityData, aimed, aimed), DirectionOf(LevelSkillEntityData, aimed, Executer.Position2D));
    }

    protected Vec2 PlaceOf(LevelSkillEntityData entity, Vec2 aimed, Vec2 selected) =>
        TransformCalculator.CalcSkillGuideAutoUsePosition(Battle, Executer, entity, aimed, null, selected);

    protected Vec2 DirectionOf(LevelSkillEntityData entity, Vec2 aimed, Vec2 start) =>
        TransformCalculator.CalcSkillGuideAutoSpawnDirection(Battle, Executer, entity, aimed, start, entity.SpawnWorldPosition);

    /// <summary>Moves the guide as far towards the place as the ground allows.</summary>
    protected virtual void Simulation(Vec2 position, Vec2 forward)
    {
        var target = MathHelper.ConvertToVisual(position);
        if (!CheckOriginalNodeType(target))
        {
            if (WalkBack(target) is not Vec3 reached)
                return;
            Input = target = reached;
            forward = DirectionOf(LevelSkillEntityData, MathHelper.ConvertToLogic(target), Executer.Position2D);
        }
        if (!ValidSpawnPositionMovable())
            return;
        SkillGuide.Transform.Position = target;
        if (forward != Vec2.Zero)
            SkillGuide.Transform.Face(forward);
        SkillGuide.PrevPosition = target;
        ValidInput = Input;
    }

    /// <summary>Towards where the guide stands.</summary>
    private Vec3? WalkBack(Vec3 target)
    {
        var current = SkillGuide.Transform.Position;
        for (var i = WalkBackSteps - 1; i >= 0; i--)
        {
            var place = Vector3.Lerp(current, target, i / (float)WalkBackSteps);
            if (CheckOriginalNodeType(new Vec3(place.X, place.Y, place.Z)))
                return new Vec3(place.X, place.Y, place.Z);
        }
        return null;
    }

    protected virtual bool NeedCheckOriginalNodeType() => SpawnPositionType == SpawnPositionTypes.InputPosition;

    private bool CheckOriginalNodeType(Vec3 position) =>
        !NeedCheckOriginalNodeType() || NodeAt(position) is { OriginalNodeType: not GroundNodeType.NotWalkAble };

    private GroundNode? NodeAt(Vec3 position)
    {
        var grid = Battle.Ground.Grid;
        var (x, y) = grid.NearestNodeLocation(position);
        return grid[x, y];
    }

    /// <summary>Some skills carry their owner there: she must be able to stand.</summary>
    private bool ValidSpawnPositionMovable() => !LevelSkillEntityData.CheckSpawnPositionMovable || Executer is not Character
        || NodeAt(Input) is GroundNode node
        && Battle.Ground.Grid.FindNearestCanStayNode(MathHelper.ConvertToLogic(Input), GroundNodeType.WalkAble) == node;

    // When the finger lifts.

    /// <summary>Whether the skill may be used; the guide then stands where it will be.</summary>
    public virtual bool CanUseSkillAndFinalGuideTransform()
    {
        if (!SkillGuide.WasPlaced)
            return false;
        switch (SpawnPositionType)
        {
            case SpawnPositionTypes.InputBattleEntity or SpawnPositionTypes.BattleEntity or SpawnPositionTypes.SkillCommandSelectedTarget:
                return GetTargetList().Targets is { Count: > 0 } || Refuse("Combat_SkillCancel_NotValidTarget");
            default:
                return SpawnPositionType is >= SpawnPositionTypes.Invoker and <= SpawnPositionTypes.SkillCommandSelectedPosition;
        }
    }

    protected static bool Refuse(string toast)
    {
        TaskManager.Instance.GetTask<ToastTask>()?.ShowToast(toast);
        return false;
    }
}
