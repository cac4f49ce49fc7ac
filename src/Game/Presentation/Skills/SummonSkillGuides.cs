/*
 * Foretells skills that strike chosen targets directly or set something down on the field. The
 * first two processes answer GetTargetList from the battle's own target search. Those built on
 * FreeSpotSkillGuideProcess name no targets; when the finger lifts, they look for a ground node
 * with enough room and move the guide there, and each subclass supplies only the test Fits.
 */
namespace Zorv.Presentation;

/// <summary>What acts on chosen targets without any way between.</summary>
public sealed class TargetSkillGuideProcess(SkillGuide guide, LevelSkillEntityData entity) : SkillGuideProcess(guide, entity)
{
    public override (List<BattleEntity>? Targets, List<BattleEntity>? Factors) GetTargetList()
    {
        if (FindBattleEntity(Place) is not BattleEntity nearest)
            return default;
        var found = FindTargets(SkillGuide.Position2D, SkillGuide.Forward2D) ?? [];
        // The nearest one goes to the front before the list is cut, so the limit can't drop it.
        // With A, B, C found, C nearest and a MaxCount of 2, the list becomes C, A, B and then C,
        // A.
        found.Remove(nearest);
        found.Insert(0, nearest);
        if (found.Count > TargetCandidateRule.MaxCount)
            found.RemoveRange(TargetCandidateRule.MaxCount, found.Count - TargetCandidateRule.MaxCount);
        return Shown(found);
    }

    private Vec3 Place => MathHelper.ConvertToVisual(SkillGuide.Position2D, SkillGuide.Transform.Position.Y);
}

/// <summary>Something that lies in wait: an entity already within its reach wakes it.</summary>
public sealed class SummonBattleItemSkillTargetProcess(SkillGuide guide, LevelBattleItemEntityData item) : SkillGuideProcess(guide, item)
{
    public override (List<BattleEntity>? Targets, List<BattleEntity>? Factors) GetTargetList()
    {
        var place = PlaceOf(item, SkillGuide.Input2D, SkillGuide.Input2D);
        if (SpawnPositionType is SpawnPositionTypes.SkillCommandSelectedTarget or SpawnPositionTypes.BattleEntity)
            return Shown(FindTargets(place, AimDirection));
        // The candidates are gathered around the skill's user, not around the item; of these, only
        // bodies that touch the item's circle now are kept. A null list stays null.
        var body = new Body2D(new Circle(place, MathHelper.ToMeter(item.RecognitionRadius)));
        return Shown(FindCandidates(AimDirection)?.FindAll(entity => entity.Body.IsCollideNow(body)));
    }
}

/// <summary>Somebody or something that needs room of its own: it goes to the nearest free place within the skill's reach.</summary>
public abstract class FreeSpotSkillGuideProcess(SkillGuide guide, LevelSkillEntityData entity) : SkillGuideProcess(guide, entity)
{
    public override (List<BattleEntity>? Targets, List<BattleEntity>? Factors) GetTargetList() => default;

    protected abstract bool Fits(Vec2 place, Vec2 direction);

    public override bool CanUseSkillAndFinalGuideTransform()
    {
        if (!SkillGuide.WasPlaced)
            return false;
        var (aimed, direction) = (SkillGuide.Position2D, SkillGuide.Forward2D);
        // Nodes are taken around the user but ordered by their distance from the aim; squared
        // distances give the same order. If the nearest node is blocked, the next one that fits
        // wins.
        var nodes = Battle.Ground.Grid.GetNodeListInRange(Executer.Position2D, MathHelper.ToMeter(SkillGuide.SkillCard.Action.Range));
        if (nodes.OrderBy(node => (node.Position2D - aimed).SqrMagnitude)
            .FirstOrDefault(node => Fits(node.Position2D, direction)) is not GroundNode free)
            return Refuse("Combat_SkillCancel_NotValidPosition");
        // Reached only with a free node, so a refusal leaves the guide where it was. It ends on
        // the node's own position, not on the exact aim.
        SkillGuide.Transform.Position = MathHelper.ConvertToVisual(free.Position2D);
        SkillGuide.Transform.Face(direction);
        return true;
    }
}

public sealed class SummonCharacterSkillTargetProcess(SkillGuide guide, LevelCharacterEntityData character)
    : FreeSpotSkillGuideProcess(guide, character)
{
    /// <summary>
    /// A name without a row gives radius 0, so only the point itself is tested.
    /// </summary>
    private readonly float radius = DataManager.Need<CharacterData>().TryGetCharacterData(character.UniqueName, out var row)
        ? MathHelper.ToMeter(row.BodyRadius) : 0;

    protected override bool Fits(Vec2 place, Vec2 direction) => SkillService.CanSpawnCharacterArea(Battle, radius, place);
}

public sealed class SummonObstacleSkillTargetProcess(SkillGuide guide, LevelObstacleEntityData obstacle)
    : FreeSpotSkillGuideProcess(guide, obstacle)
{
    /// <summary>
    /// Null for an unknown obstacle: Fits is then false for every node and the skill is refused.
    /// </summary>
    private readonly GroundObstacleData? data =
        GroundObstacleDataRepository.Instance.Find(XXHashService.CalculateHash(obstacle.UniqueName));

    protected override bool Fits(Vec2 place, Vec2 direction) =>
        data != null && SkillService.CanSpawnObstacleArea(Battle, data, place, direction);
}

/// <summary>Carries the skill's owner to the aimed place.</summary>
public sealed class RootMotionMoveProcess(SkillGuide guide, LevelRootMotionMoveData move) : FreeSpotSkillGuideProcess(guide, move)
{
    protected override bool Fits(Vec2 place, Vec2 direction) => SkillService.CanSpawnCharacterArea(Battle, Executer.BodyRadius, place);
}
