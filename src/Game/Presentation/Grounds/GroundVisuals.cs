/*
 * Holds references from scene nodes to the ground's data, with hardly any logic of its own.
 * GroundVisualFactory adds these components and fills in the grounds, sections, formations and
 * events. Spawn points share a base class, through which they are set, read back and named without
 * the caller knowing their kind.
 */
namespace Zorv.Presentation;

// Nodes that hold what a battle's ground consists of, to be found by scripts and in the scene's tree.

public sealed class GroundVisual : Behaviour
{
    /// <summary>
    /// Starts as an empty ground, so a read before Init doesn't meet null.
    /// </summary>
    public Ground Ground { get; private set; } = new();

    public void Init(Ground ground) => Ground = ground;
}

public sealed class GroundGridVisual : Behaviour
{
    public GroundGrid? Grid { get; private set; }

    public string GridVersion { get; private set; } = "";

    public float Gap { get; private set; } = 0.2f;

    /// <summary>
    /// Gap and GridVersion are copied at this moment and don't follow later changes of the grid.
    /// Until then Gap has its default of 0.2.
    /// </summary>
    public void Init(GroundGrid grid)
    {
        Grid = grid;
        Gap = grid.Gap;
        GridVersion = grid.Version;
    }
}

public sealed class GroundStageVisual : Behaviour
{
    public GroundStage? GroundStage { get; set; }
}

public sealed class GroundGlobalVisual : Behaviour
{
    public GroundGlobal? Global { get; set; }
}

public sealed class GroundEventVisual : Behaviour
{
    public GroundEvent? GroundEvent { get; set; }
}

public sealed class GroundFormationVisual : Behaviour
{
    public GroundFormation? Formation { get; set; }
}

public sealed class GroundSectionVisual : Behaviour
{
    public int SectionID { get; set; }

    public GroundSection? Section { get; set; }
}

public sealed class TemporaryCanUseSkillAreaVisual : Behaviour
{
    public TemporaryCanUseSkillArea? Area { get; set; }
}

/// <summary>
/// Carries no data; its type alone marks the node that the areas hang under.
/// </summary>
public sealed class TemporaryCanUseSkillAreaVisualParent : Behaviour;

public sealed class EnemySpawnPointGroupVisual : Behaviour;

public abstract class GroundPointVisual : Behaviour;

/// <summary>
/// SetSpawnPoint comes before SetGameObjectName, since a name may be taken from the point.
/// </summary>
public abstract class GroundSpawnPointBaseVisual : GroundPointVisual
{
    public abstract SpawnPointBase? SpawnPointBase { get; }

    public abstract void SetSpawnPoint(SpawnPointBase point);

    public abstract void SetGameObjectName();
}

public sealed class SpawnPointVisual : GroundSpawnPointBaseVisual
{
    public SpawnPoint? SpawnPoint { get; private set; }

    public override SpawnPointBase? SpawnPointBase => SpawnPoint;

    /// <summary>
    /// The cast throws if the point is of another kind, so visual and point must be paired
    /// correctly by the caller.
    /// </summary>
    public override void SetSpawnPoint(SpawnPointBase point) => SpawnPoint = (SpawnPoint)point;

    /// <summary>
    /// Fails while SpawnPoint is null. A point without a template id gets the fixed name, which
    /// several nodes may then share.
    /// </summary>
    public override void SetGameObjectName() => SceneObject.Name = SpawnPoint!.SpawnData.SpawnTemplateId ?? "NoUniqueName";
}

public sealed class RandomSpawnPointVisual : GroundSpawnPointBaseVisual
{
    public RandomSpawnPoint? RandomSpawnPoint { get; private set; }

    public override SpawnPointBase? SpawnPointBase => RandomSpawnPoint;

    public override void SetSpawnPoint(SpawnPointBase point) => RandomSpawnPoint = (RandomSpawnPoint)point;

    /// <summary>
    /// A fixed name that needs no data, so siblings of this kind can't be told apart by it.
    /// </summary>
    public override void SetGameObjectName() => SceneObject.Name = "RandomSpawnPoint";
}

public sealed class SkillUsePointVisual : GroundSpawnPointBaseVisual
{
    public SkillUsePoint? SkillUsePoint { get; private set; }

    public override SpawnPointBase? SpawnPointBase => SkillUsePoint;

    public override void SetSpawnPoint(SpawnPointBase point) => SkillUsePoint = (SkillUsePoint)point;

    public override void SetGameObjectName() => SceneObject.Name = "SkillUsePoint";
}

public sealed class SpawnMovePointVisual : GroundPointVisual
{
    public SpawnMovePoint? MovePoint { get; set; }
}
