using System.ComponentModel;
using Newtonsoft.Json;

namespace Zorv.Battles;

// Places that the stage's file marks on the ground.

public class GroundPoint(EntityId id) : Entity(id)
{
    public int TileX;
    public int TileY;
    public float PositionHeight;
    public Vec2 Position;
    public Vec2 Direction;
}

/// <summary>Where somebody appears, or something happens.</summary>
[WireNamespace("Zorv.Logic.BattleEntities")]
public abstract class SpawnPointBase(EntityId id) : GroundPoint(id)
{
    public char SpawnAIGroupId;
    public List<string> SpawnConditionIdList = [];
    public List<string> SpawnCommandIdList = [];

    /// <summary>Where a character that appears here goes next.</summary>
    public List<SpawnMovePoint>? MovePoints;

    [JsonIgnore]
    public bool Spawned { get; set; }
}

public sealed class SpawnPoint(EntityId id) : SpawnPointBase(id)
{
    public SpawnData SpawnData;
}

public sealed class RandomSpawnPoint(EntityId id) : SpawnPointBase(id)
{
    /// <summary>In milliseconds.</summary>
    public long Delay;
    public List<RandomSpawnData> SpawnList = [];
}

/// <summary>From here the stage's script fires a skill.</summary>
public sealed class SkillUsePoint(EntityId id) : SpawnPointBase(id);

[WireNamespace("Zorv.Logic.BattleEntities")]
public sealed class RandomSpawnData
{
    /// <summary>A weight.</summary>
    public long RandomAmount;
    public SpawnData SpawnData;
}

[WireNamespace("Zorv.Logic.BattleEntities")]
public struct SpawnData
{
    public string? SpawnTemplateId;
    public int AIId;
    public bool AppearAction;
    public SkillLevel SkillLevel;
}

[WireNamespace("Zorv.Logic.BattleEntities")]
public struct SkillLevel
{
    public List<int>? ExSkill;
    public List<int>? PublicSkill;
    public List<int>? PassiveSkill;
    public List<int>? ExtraPassiveSkill;
}

[WireNamespace("Zorv.Logic.BattleEntities")]
public sealed class SpawnMovePoint(EntityId id) : GroundPoint(id)
{
    /// <summary>Otherwise straight to the point's node.</summary>
    [DefaultValue(true)]
    public bool NeedFindPath = true;
}

public sealed class EnemySpawnPointGroup
{
    public string? GroupName;
    public List<SpawnPointBase> SpawnPoints = [];
}

/// <summary>While one is switched on, its side may aim skills only inside such circles.</summary>
public sealed class TemporaryCanUseSkillArea
{
    public bool IsHideVisual;
    public string? CommandId;

    /// <summary>In centimetres.</summary>
    public long Radius;
    public GroupTag GroupTag;
    public Vec3 Position;

    [JsonIgnore]
    public float RadiusSqr { get; private set; }

    [JsonIgnore]
    public Vec2 Position2D { get; private set; }

    public void Initialize()
    {
        var radius = MathHelper.ToMeter(Radius);
        RadiusSqr = radius * radius;
        Position2D = MathHelper.ConvertToLogic(Position);
    }

    public bool IsInRange(Vec2 position) => (Position2D - position).SqrMagnitude <= RadiusSqr;

    public bool IsInRange(Vec3 position) =>
        (MathHelper.ConvertToLogic(Position) - MathHelper.ConvertToLogic(position)).SqrMagnitude <= RadiusSqr;
}
