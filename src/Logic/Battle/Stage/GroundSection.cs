namespace Zorv.Battles;

/// <summary>One stretch of the stage: its events live while it is the current one.</summary>
public sealed class GroundSection
{
    private Battle battle = null!;

    public Vec3 Position { get; set; }

    public int SectionID { get; set; }

    public List<EnemySpawnPointGroup> EnemySpawnPointGroupList { get; set; } = [];

    /// <summary>Obstacles that appear during the fight join those of the current section.</summary>
    public List<GroundObstacle> Obstacles { get; set; } = [];

    /// <summary>Seen, but no target, and never in the way of a shot.</summary>
    public List<GroundObstacle> DummyObstacles { get; private set; } = [];

    /// <summary>Every group's, in one list.</summary>
    public List<SpawnPointBase> AllEnemySpawnPoints { get; } = [];

    public List<GroundEvent> EventList { get; set; } = [];

    /// <summary>Set once the section has been started.</summary>
    public bool Progress { get; private set; }

    public void Initialize(Battle battle)
    {
        this.battle = battle;
        Progress = false;
        foreach (var group in EnemySpawnPointGroupList)
            AllEnemySpawnPoints.AddRange(group.SpawnPoints);
    }

    public void SetDummiesAside()
    {
        DummyObstacles = Obstacles.FindAll(static obstacle => obstacle.IsDummy);
        Obstacles.RemoveAll(static obstacle => obstacle.IsDummy);
    }

    public void StartSection()
    {
        foreach (var groundEvent in EventList)
            groundEvent.Initialize(battle, SectionID);
        Progress = true;
    }

    public void EndSection()
    {
        foreach (var groundEvent in EventList)
            groundEvent.End();
    }

    public void Release()
    {
        if (Progress)
            EndSection();
    }

    public List<ObstaclePoint> GetObstaclePoints()
    {
        var points = new List<ObstaclePoint>();
        foreach (var obstacle in Obstacles)
        {
            points.AddRange(obstacle.PlayerPoints);
            points.AddRange(obstacle.EnemyPoints);
        }
        return points;
    }

    public List<GroundObstacle> FindObstacleInLine(Vec2 startPos, Vec2 endPos)
    {
        var line = new LineSegment(startPos, endPos);
        return Obstacles.FindAll(obstacle => !obstacle.IsDestroyed && obstacle.OBB.Intersects(line));
    }
}
