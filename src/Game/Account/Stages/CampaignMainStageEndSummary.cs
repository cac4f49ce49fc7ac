namespace Zorv.Accounts;

/// <summary>How a strategy map ended. The result screen shows it, and applies the rewards to the account only then.</summary>
public sealed class CampaignMainStageEndSummary
{
    public bool IsWin { get; init; }
    public long StageId { get; init; }
    public int OldLevel { get; init; }
    public int NewLevel { get; init; }
    public long OldExp { get; init; }
    public long NewExp { get; init; }

    /// <summary>Screens read them in the order in which they were put in.</summary>
    public Dictionary<RewardTag, List<ParcelInfo>> Rewards { get; init; } = [];
    public bool IsFirstClear { get; init; }
    public ParcelResultDB? ParcelResultDB { get; init; }
    public SessionKey? SessionKey { get; init; }
    public Protocol Protocol { get; init; }
    public CampaignStageHistoryDB? HistoryDB { get; init; }

    /// <summary>None while the map goes on. Only the stages of events list the event's bonus by itself.</summary>
    public static CampaignMainStageEndSummary? Create(CampaignMainStageSaveDB save, SessionKey? sessionKey, Protocol protocol,
        Func<CampaignStageHistoryDB, bool> isFirstClear, bool isOfEvent)
    {
        if (save.DisplayInfos?.Find(static info => info.Type == HexaDisplayType.EndBattle) is not HexaDisplayInfo end)
            return null;
        var account = ZorvAccount.Instance.AccountInfo;
        var cleared = end.StageRewardInfo;
        var after = cleared?.ParcelResultDB?.AccountDB;
        return new()
        {
            IsWin = end.Parameter == (long)CampaignEndBattle.Win,
            StageId = save.StageUniqueId,
            OldLevel = account.Level,
            OldExp = account.Exp,
            NewLevel = after?.Level ?? account.Level,
            NewExp = after?.Exp ?? account.Exp,
            Rewards = cleared == null ? [] : ByTag(cleared, isOfEvent ? cleared.EventContentBonusReward : null),
            IsFirstClear = cleared?.CampaignStageHistoryDB is CampaignStageHistoryDB history && isFirstClear(history),
            ParcelResultDB = cleared?.ParcelResultDB,
            SessionKey = sessionKey,
            Protocol = protocol,
            HistoryDB = cleared?.CampaignStageHistoryDB,
        };
    }

    /// <summary>What was given for a reason of its own is taken out of the rest.</summary>
    private static Dictionary<RewardTag, List<ParcelInfo>> ByTag(StrategyClearRewardInfo cleared, List<ParcelInfo>? eventBonus)
    {
        var rewards = new Dictionary<RewardTag, List<ParcelInfo>>();
        Add(RewardTag.FirstClear, cleared.FirstClearReward);
        Add(RewardTag.ThreeStar, cleared.ThreeStarReward);
        Add(RewardTag.EventBonus, eventBonus);
        var ofObjects = cleared.StrategyObjectRewards?.Values.Where(static list => list != null).ToList() ?? [];
        if (cleared.StrategyObjectRewards is { Count: > 0 })
            rewards[RewardTag.StrategyObject] = [.. ofObjects.SelectMany(static list => list)];

        var rest = cleared.ParcelResultDB?.DisplaySequence;
        foreach (var taken in new[] { cleared.FirstClearReward, cleared.ThreeStarReward, eventBonus }.Concat(ofObjects))
            rest = ParcelService.SubtractParcelInfos(rest, taken);
        Add(RewardTag.Default, rest);
        return rewards;

        void Add(RewardTag tag, List<ParcelInfo>? parcels)
        {
            if (parcels is { Count: > 0 })
                rewards[tag] = parcels;
        }
    }
}
