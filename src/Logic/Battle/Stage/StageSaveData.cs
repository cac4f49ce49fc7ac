namespace Zorv.Battles;

// One JSON file describes each stage. Conditions, commands and spawn points name their class there,
// and only classes with a wire namespace can be named.

public sealed class StageSaveData
{
    public string? Version;
    public GlobalSaveData? Global;
    public List<SectionSaveData>? Sections;
    public List<FormationSaveData>? Formations;
    public List<FormationSaveData>? EnemyFormations;
    public List<TemporaryCanUseSkillArea>? TemporaryCanUseSkillAreas;
}

public sealed class GlobalSaveData
{
    public Vec3 Position;
    public List<GroundEvent>? Events;
}

public sealed class SectionSaveData
{
    public int SectionID;
    public Vec3 Position;
    public List<GroundEvent>? Events;
    public List<ObstacleSaveData>? Obstacles;
    public List<EnemySpawnPointGroup>? EnemySpawnPointGroupList;
}

public sealed class FormationSaveData
{
    public int SectionIndex;

    /// <summary>Walkers go straight to this formation.</summary>
    public bool IgnorePathFind;
    public int Index;
    public Vec2 Position;
    public Vec2 Forward;
    public float Height;
    public bool IsEnemy;
}

public sealed class ObstacleSaveData
{
    public string? UniqueName;
    public Vec3 Position;
    public Vec3 Forward;

    // Which of the obstacle's cover points are in use.
    public List<int>? ActiveEnemyPointIndices;
    public List<int>? ActivePlayerPointIndices;

    public List<string>? ConditionIdList;
    public List<string>? CommandIdList;

    /// <summary>Obstacles that appear with this one, when the battle runs.</summary>
    public List<ObstacleSaveData>? SubObstacles;
    public bool IsDummy;
}
