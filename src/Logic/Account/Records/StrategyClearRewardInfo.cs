using Newtonsoft.Json;

namespace Zorv.Accounts;

/// <summary>
/// What a finished strategy map has granted. The parcel result holds all of it; the lists tell what each part was given for.
/// </summary>
public class StrategyClearRewardInfo
{
    [OmitEmpty] public List<ParcelInfo>? FirstClearReward { get; set; } = [];
    [OmitEmpty] public List<ParcelInfo>? ThreeStarReward { get; set; } = [];

    /// <summary>By strategy object.</summary>
    [OmitEmpty] public Dictionary<long, List<ParcelInfo>>? StrategyObjectRewards { get; set; } = [];
    public ParcelResultDB? ParcelResultDB { get; set; }
    [JsonIgnore] public List<ParcelInfo>? ClearReward { get; set; } = [];
    [JsonIgnore] public List<ParcelInfo>? ExpReward { get; set; } = [];
    [JsonIgnore] public List<ParcelInfo>? TotalReward { get; set; } = [];
    [JsonIgnore] public List<ParcelInfo>? EventContentReward { get; set; } = [];
    [OmitEmpty] public List<ParcelInfo>? EventContentBonusReward { get; set; } = [];
    public CampaignStageHistoryDB? CampaignStageHistoryDB { get; set; }
}
