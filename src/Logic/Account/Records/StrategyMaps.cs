using System.ComponentModel;
using System.Numerics;
using Newtonsoft.Json;

namespace Zorv.Accounts;

/// <summary>An object on a strategy map: where one starts, what heals, lies there to be taken, or leads elsewhere.</summary>
[WireNamespace("Zorv.Campaign")]
public class Strategy
{
    private StrategyObjectType? type;

    public long EntityId { get; set; }
    public Vector3 Rotate { get; set; }
    [DefaultValue(-1L)] public long Id { get; set; } = -1;
    public HexLocation Location { get; set; }

    /// <summary>The object comes up before the player's eyes when the map is shown first.</summary>
    public bool PlayAnimation { get; set; }

    /// <summary>An observatory that was used; a switch that is on.</summary>
    public bool Activated { get; set; }

    /// <summary>Of a spawner, the rows of the enemies that it sends in turn.</summary>
    public List<int>? Values { get; set; }
    public int Index { get; set; }

    [JsonIgnore] public CampaignStrategyObjectExcel CampaignStrategyExcel { get; private set; }

    /// <summary>From its row. One without a row stands in the way, as a rock does.</summary>
    [JsonIgnore] public StrategyObjectType Type => type ??= TryInitExcel() ? CampaignStrategyExcel.StrategyObjectType : default;

    [JsonIgnore] public bool Movable => Type != StrategyObjectType.None;

    [JsonIgnore] public bool NeedValueType => Type == StrategyObjectType.EnemySpawn;

    [JsonIgnore] public bool IsStart => CampaignService.IsStartOrFixedStart(Type);

    /// <summary>False, and a line in the log, for an object that the tables don't know.</summary>
    public bool TryInitExcel()
    {
        if (!CampaignStrategyExcel.IsEmpty)
            return true;
        if (DataManager.Get<CampaignData>()?.TryGetStrategyObject(Id, out var row) == true)
        {
            CampaignStrategyExcel = row;
            return true;
        }
        Log.Error($"No object of the strategy maps has the id {Id}.");
        return false;
    }

    public void InitExcel()
    {
        if (!TryInitExcel())
            throw new DataException($"No object of the strategy maps has the id {Id}.");
    }

    /// <summary>The next of its values, over and over; 0 without any.</summary>
    public int GetValueAndIncrementIndex() => Values is not { Count: > 0 } values ? 0 : values[Index++ % values.Count];

    public Strategy Clone()
    {
        var copy = (Strategy)MemberwiseClone();
        copy.Values = Values == null ? null : [.. Values];
        copy.PlayAnimation = false;
        return copy;
    }
}

/// <summary>What can change about a tile.</summary>
[WireNamespace("Zorv.Campaign")]
public class HexaTileState
{
    /// <summary>Its place in the map's list.</summary>
    public int Id { get; set; }
    public bool IsHide { get; set; }
    public bool IsFog { get; set; }
    public bool CanNotMove { get; set; }

    public HexaTileState Clone() => (HexaTileState)MemberwiseClone();
}

public enum HexaDisplayType
{
    None = 0,
    EndBattle = 1,
    PlayScenario = 2,
    SpawnUnitFromUniqueId = 3,
    StatBuff = 4,
    DieUnit = 5,
    HideStrategy = 6,
    SpawnUnit = 7,
    SpawnStrategy = 8,
    SpawnTile = 9,
    HideTile = 10,
    ClearFogOfWar = 11,
    MoveUnit = 12,
    WarpUnit = 13,
    SetTileMovablity = 14,
    WarpUnitFromHideTile = 15,
    BossExile = 16,
}

/// <summary>What the map screen replays after a call.</summary>
[WireNamespace("Zorv.Campaign")]
public class HexaDisplayInfo
{
    public HexaDisplayInfo()
    {
    }

    public HexaDisplayInfo(HexaDisplayType type, long entityId, long uniqueId, HexLocation location, long parameter)
    {
        Type = type;
        EntityId = entityId;
        UniqueId = uniqueId;
        Location = location;
        Parameter = parameter;
    }

    public HexaDisplayType Type { get; set; }
    public long EntityId { get; set; }
    public long UniqueId { get; set; }
    public HexLocation Location { get; set; }
    public long Parameter { get; set; }

    /// <summary>Comes with the end of a won stage.</summary>
    public StrategyClearRewardInfo? StageRewardInfo { get; set; }

    /// <summary>Without the stage's reward, which is granted once.</summary>
    public HexaDisplayInfo Clone() => new(Type, EntityId, UniqueId, Location, Parameter);
}

/// <summary>The skill cards that a unit carries from one battle to the next.</summary>
[WireNamespace("Zorv.Campaign")]
public class SkillCardHand
{
    public float Cost { get; set; }
    public List<SkillCardInfo> SkillCardsInHand { get; set; } = [];

    public SkillCardHand Clone() => new() { Cost = Cost, SkillCardsInHand = [.. SkillCardsInHand] };
}

[WireNamespace("Zorv.Campaign")]
public struct SkillCardInfo
{
    public long CharacterId { get; set; }
    public int HandIndex { get; set; }
    public int SkillId { get; set; }
    public int RemainCoolTime { get; set; }
}

public enum ConquestEventObjectType
{
    None = 0,
    UnexpectedEnemy = 1,
    TreasureBox = 2,
    Erosion = 3,
    End = 4,
}

[Flags]
public enum OpenConditionLockReason
{
    None = 0,
    Level = 1,
    StageClear = 2,
    Time = 4,
    Day = 8,
    CafeRank = 16,
    ScenarioModeClear = 32,
}
