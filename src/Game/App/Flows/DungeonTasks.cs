namespace Zorv.App;

/// <summary>The way through a kind of dungeon. So far it only remembers the stage that was cleared last.</summary>
public abstract class DungeonTask : ITask
{
    public long LatestClearStageId { get; set; }

    public void Initialize()
    {
    }

    public void Release()
    {
    }
}

public sealed class WeekDungeonTask : DungeonTask;

public sealed class SchoolDungeonTask : DungeonTask;
