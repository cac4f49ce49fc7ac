namespace Zorv.Data;

[WireNamespace("Zorv.Data")]
public class GroundModuleData
{
    public int Module { get; set; }
}

/// <summary>How many gift carriers a stage has, under the name that keys what they give.</summary>
public class FindGiftModuleData : GroundModuleData
{
    public string UniqueId { get; set; } = "";
    public int MaxCount { get; set; }

    public FindGiftModuleData()
    {
    }

    public FindGiftModuleData(GroundCommandFindGift command)
    {
        UniqueId = command.UniqueName ?? "";
        MaxCount = command.SpawnPointCommandIdList.Count;
    }
}

/// <summary>What stage scripts contain, by stage, so that rewards can be shown without reading the scripts.</summary>
public sealed class GroundModuleRepository
{
    private Dictionary<uint, List<GroundModuleData>> table = [];

    /// <summary>The set that this thread asks: a server in the same process has its own.</summary>
    public static GroundModuleRepository Instance => DataManager.GroundModules;

    public void Load(string serverDataRootPath)
    {
        var text = TableService.Load("RawData/Ground/Module/GroundModuleData", ".json");
        table = string.IsNullOrEmpty(text) ? [] : JsonService.Deserialize<Dictionary<uint, List<GroundModuleData>>>(text) ?? [];
    }

    public void Clear() => table = [];

    public List<GroundModuleData>? GetModuleData(string stageName) => table.GetValueOrDefault(XXHashService.CalculateHash(stageName));
}

/// <summary>One kind of obstacle, as the obstacle file describes it.</summary>
[WireNamespace("Zorv.Data")]
public class GroundObstacleData
{
    public Vec2 Scale = Vec2.One;
    public Vec2 Offset;
    public Vec2 Size;
    public float PreDuration;
    public float DestroyDuration;
    public float RemainTime;
    public bool JumpAble;
    public bool Indestructible;
    public bool CrashByTSS;
    public ObstacleHeightType ObstacleHeightType;
    public ObstacleDestroyType DestroyType;
    public ArmorType ArmorType;
    public ObstacleCoverType ObstacleCoverType;
    public CoverMotionType CoverMotionType;
    public EntityMaterialType MaterialType;
    public string UniqueName = "";
    public uint NameHash;
    public Vec2 Direction;
    public List<Vec2> EnemyPoints = [];
    public List<Vec2> PlayerPoints = [];
}
