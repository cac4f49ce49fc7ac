using System.ComponentModel;
using System.Numerics;
using Newtonsoft.Json;

namespace Zorv.Accounts;

/// <summary>An echelon or an enemy on a strategy map, with what it carries from one battle to the next.</summary>
[WireNamespace("Zorv.Campaign")]
public class HexaUnit
{
    /// <summary>Of an echelon, its number.</summary>
    public long EntityId { get; set; }

    /// <summary>By the characters' server ids, in ten-thousandths.</summary>
    public Dictionary<long, long>? HpInfos { get; set; }
    public Dictionary<long, long>? DyingInfos { get; set; }

    /// <summary>Buffs that lay on the map, and the turn in which each was taken.</summary>
    public Dictionary<long, int>? BuffInfos { get; set; }
    public SkillCardHand? SkillCardHand { get; set; }
    public int ActionCountMax { get; set; }
    public int ActionCount { get; set; }

    /// <summary>Of an echelon; an enemy's row tells how far it goes.</summary>
    public int Mobility { get; set; }
    public int StrategySightRange { get; set; }

    /// <summary>The row of an enemy; of a team that the stage lends, its setting.</summary>
    [DefaultValue(-1L)] public long Id { get; set; } = -1;
    public Vector3 Rotate { get; set; }
    public HexLocation Location { get; set; }
    public HexLocation AIDestination { get; set; }
    public bool IsActionComplete { get; set; }
    public bool IsPlayer { get; set; }
    public bool IsFixedEchelon { get; set; }

    /// <summary>The unit that moved last has the highest.</summary>
    public int MovementOrder { get; set; }
    public int MaxTSSCount { get; set; }
    public int RemainTSSCount { get; set; }

    /// <summary>The unit comes up before the player's eyes when the map is shown first.</summary>
    public bool PlayAnimation { get; set; }
    public Dictionary<TacticEntityType, List<ParcelInfo>>? RewardParcelInfosWithDropTacticEntityType { get; set; }

    [JsonIgnore] public CampaignUnitExcel CampaignUnitExcel { get; private set; }

    /// <summary>What the last search has reached, in its order, and the same by steps.</summary>
    [JsonIgnore] public List<HexaTile> MovableTiles { get; internal set; } = [];
    [JsonIgnore] public List<List<HexaTile>> MovementMap { get; internal set; } = [];

    /// <summary>The skills behind its buffs. One that the tables don't know any more does nothing.</summary>
    [JsonIgnore]
    public List<string> BuffGroupIds => [.. (BuffInfos ?? []).Keys
        .Select(static id => DataManager.Need<CampaignData>().GetStrategyBuff(id)?.SkillGroupId).OfType<string>()];

    /// <summary>Which rewards each kind of enemy drops; null for none.</summary>
    [JsonIgnore]
    public Dictionary<TacticEntityType, List<long>>? RewardItems =>
        RewardParcelInfosWithDropTacticEntityType?.ToDictionary(static drop => drop.Key,
            static drop => drop.Value.ConvertAll(static parcel => parcel.Key.Id));

    public List<ParcelInfo> GetRewardParcelInfos() =>
        [.. (RewardParcelInfosWithDropTacticEntityType ?? []).Values.SelectMany(static parcels => parcels)];

    /// <summary>Binds an enemy to its row.</summary>
    public void InitExcel()
    {
        if (!TryInitExcel())
            throw new DataException($"No unit of the strategy maps has the id {Id}.");
    }

    /// <summary>False, and a line in the log, for an enemy that the tables don't know.</summary>
    public bool TryInitExcel()
    {
        if (IsPlayer || !CampaignUnitExcel.IsEmpty)
            return true;
        if (DataManager.Need<CampaignData>().TryGetUnit(Id, out var row))
        {
            CampaignUnitExcel = row;
            return true;
        }
        Log.Error($"No unit of the strategy maps has the id {Id}.");
        return false;
    }

    /// <summary>How many steps it goes at a time.</summary>
    [JsonIgnore] public int Range => IsPlayer ? Mobility : TryInitExcel() ? CampaignUnitExcel.MoveRange : 0;

    public void BuildMovementMap(HexaTileMap map)
    {
        map.BuildMovementMap(this, Range, out var byStep, out var tiles);
        MovementMap = byStep;
        MovableTiles = tiles;
    }

    /// <summary>Leaves its tile. Who stands on the new one decides what comes of it, so the caller settles that.</summary>
    public void Move(HexaTileMap map, HexLocation destination)
    {
        var from = map.TileLocationMap[Location];
        var to = map.TileLocationMap[destination];
        if (from.Unit?.EntityId == EntityId && from.Unit.IsPlayer == IsPlayer)
            from.Unit = null;
        Location = to.Location;
    }

    public void ClearMovement()
    {
        MovableTiles = [];
        MovementMap = [];
    }

    /// <summary>At the beginning of the player's turn: new actions, and buffs whose time is over go.</summary>
    public void RefreshHexaUnitProperty(int currentTurn)
    {
        if (!IsPlayer)
        {
            ActionCount = CampaignService.EnemyHexaUnitActionCount;
            return;
        }
        ActionCount = ActionCountMax;
        if (BuffInfos is not { Count: > 0 } buffs)
            return;
        var tooMany = buffs.OrderBy(static buff => buff.Value).Take(buffs.Count - CampaignService.BuffMax).Select(static buff => buff.Key);
        foreach (var id in tooMany.Union(buffs.Where(buff => DataManager.Need<CampaignData>().GetStrategyBuff(buff.Key) is not
            StrategyObjectBuffDefineExcel row || currentTurn - buff.Value >= row.StrategyObjectTurn).Select(static buff => buff.Key))
                .ToArray())
            buffs.Remove(id);
    }

    /// <summary>Without rewards, which are given once.</summary>
    public HexaUnit Clone()
    {
        var copy = (HexaUnit)MemberwiseClone();
        copy.HpInfos = HpInfos == null ? null : new(HpInfos);
        copy.DyingInfos = DyingInfos == null ? null : new(DyingInfos);
        copy.BuffInfos = BuffInfos == null ? null : new(BuffInfos);
        copy.SkillCardHand = SkillCardHand?.Clone();
        copy.RewardParcelInfosWithDropTacticEntityType = null;
        copy.CampaignUnitExcel = default;
        copy.PlayAnimation = false;
        copy.ClearMovement();
        return copy;
    }
}
