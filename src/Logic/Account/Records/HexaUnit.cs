using Newtonsoft.Json;

namespace Zorv.Accounts;

/// <summary>An echelon or an enemy on a strategy map, with what it carries from one battle to the next.</summary>
[WireNamespace("Zorv.Campaign")]
public class HexaUnit : StrategyMapRecord<HexaUnit>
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
    public int Mobility { get; set; }
    public int StrategySightRange { get; set; }

    /// <summary>The row of an enemy; of a team that the stage lends, its setting.</summary>
    public long Id { get; set; } = -1;
    public HexLocation Location { get; set; }
    public HexLocation AIDestination { get; set; }
    public bool IsActionComplete { get; set; }
    public bool IsPlayer { get; set; }
    public bool IsFixedEchelon { get; set; }

    /// <summary>The unit that moved last has the highest.</summary>
    public int MovementOrder { get; set; }
    public int MaxTSSCount { get; set; }
    public int RemainTSSCount { get; set; }
    public bool PlayAnimation { get; set; }
    public Dictionary<TacticEntityType, List<ParcelInfo>>? RewardParcelInfosWithDropTacticEntityType { get; set; }

    [JsonIgnore] public CampaignUnitExcel CampaignUnitExcel { get; private set; }

    /// <summary>The skills behind its buffs.</summary>
    [JsonIgnore]
    public List<string> BuffGroupIds => [.. (BuffInfos ?? []).Keys.Select(static id =>
        DataManager.Need<CampaignData>().GetStrategyBuff(id)?.SkillGroupId
        ?? throw new DataException($"No strategy buff has the id {id}."))];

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
        if (!IsPlayer)
            CampaignUnitExcel = DataManager.Need<CampaignData>().GetUnit(Id)
                ?? throw new DataException($"No unit of the strategy maps has the id {Id}.");
    }

    /// <summary>Without rewards, which are given once.</summary>
    public override HexaUnit Clone()
    {
        var copy = base.Clone();
        copy.HpInfos = HpInfos == null ? null : new(HpInfos);
        copy.DyingInfos = DyingInfos == null ? null : new(DyingInfos);
        copy.BuffInfos = BuffInfos == null ? null : new(BuffInfos);
        copy.SkillCardHand = SkillCardHand?.Clone();
        copy.RewardParcelInfosWithDropTacticEntityType = null;
        copy.CampaignUnitExcel = default;
        copy.PlayAnimation = false;
        return copy;
    }
}
