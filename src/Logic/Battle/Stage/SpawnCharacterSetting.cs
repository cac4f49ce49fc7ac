namespace Zorv.Battles;

/// <summary>Everything the battle needs to bring in one character of the stage. The lists are the spawn point's own.</summary>
public sealed class SpawnCharacterSetting
{
    /// <summary>In milliseconds.</summary>
    public long Delay;
    public string? TemplateId;
    public int AIId;
    public char AIGroupId;
    public List<string>? ConditionIds;
    public List<string>? CommandIds;
    public Vec2 Position;
    public Vec2 Direction;
    public float Height;
    public bool AppearAction;
    public List<SpawnMovePoint>? MovePoints;
    public SkillLevel SkillLevel;
}
