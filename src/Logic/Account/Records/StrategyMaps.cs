using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Zorv.Accounts;

/// <summary>A record of the strategy maps, of which only the map's own code needs every member: the others travel along unread.</summary>
public abstract class StrategyMapRecord<T> where T : StrategyMapRecord<T>
{
    [JsonExtensionData] private IDictionary<string, JToken>? rest;

    public virtual T Clone()
    {
        var copy = (T)MemberwiseClone();
        copy.rest = rest?.ToDictionary(pair => pair.Key, pair => pair.Value.DeepClone());
        return copy;
    }
}

/// <summary>An object on a strategy map.</summary>
[WireNamespace("Zorv.Campaign")]
public class Strategy : StrategyMapRecord<Strategy>
{
    public long EntityId { get; set; }
    public long Id { get; set; }
    public HexLocation Location { get; set; }
}

[WireNamespace("Zorv.Campaign")]
public class HexaTileState : StrategyMapRecord<HexaTileState>;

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
public class HexaDisplayInfo : StrategyMapRecord<HexaDisplayInfo>
{
    public HexaDisplayType Type { get; set; }
    public long EntityId { get; set; }
    public long UniqueId { get; set; }
    public HexLocation Location { get; set; }
    public long Parameter { get; set; }

    /// <summary>Comes with the end of a won stage.</summary>
    public StrategyClearRewardInfo? StageRewardInfo { get; set; }

    /// <summary>Without the stage's reward, which is granted once.</summary>
    public override HexaDisplayInfo Clone()
    {
        var copy = base.Clone();
        copy.StageRewardInfo = null;
        return copy;
    }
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
