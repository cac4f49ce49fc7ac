namespace Zorv.Accounts;

/// <summary>What the player has reached in stages and stories, as far as screens show it.</summary>
public sealed partial class ZorvAccount
{
    public ScenarioHistoryObject ScenarioHistory { get; } = new();

    public CampaignObject CampaignInfo { get; } = new();

    public EventContents EventContentInfo { get; } = new();

    public LimitedStageObject LimitedStageObject { get; } = new();

    partial void InitializeProgress() => ScenarioHistory.Histories.Clear();

    partial void ForgetProgress()
    {
        CampaignInfo.Histories.Clear();
        CampaignInfo.StrategyObjectHistoryDBs.Clear();
    }

    /// <summary>Which conditions of a story episode are met.</summary>
    public sealed record ScenarioWatchConditionCheck(bool AccountLevelCheck, bool[] ClearedModeCheck, bool ClearedStageCheck, bool ClubCheck, bool TSACheck, bool EventCheck)
    {
        public bool AllConditionPassed => AccountLevelCheck && Array.TrueForAll(ClearedModeCheck, static met => met) && ClearedStageCheck && ClubCheck && TSACheck && EventCheck;
    }

    /// <summary>An episode that was watched once may always be watched again.</summary>
    public ScenarioWatchConditionCheck GetScenarioWatchConditionCheck(ScenarioModeExcel excel)
    {
        var isCleared = ScenarioHistory.Cleared(excel.ModeId);
        var characters = DataManager.Get<CharacterData>();
        return new(
            isCleared || excel.AccountLevelLimit < 1 || AccountInfo.Level >= excel.AccountLevelLimit,
            [.. excel.GetClearedModeIdArray().Select(id => isCleared || ScenarioHistory.Cleared(id)).DefaultIfEmpty(true)],
            isCleared || excel.ClearedStageId < 1 || CampaignInfo.IsClearedEver(excel.ClearedStageId),
            isCleared || excel.NeedClub == Club.None || excel.NeedClubStudentCount < 1
                || CharacterInventory.All.Count(student => characters?.TryGetCharacterData(student.UniqueId, out var row) == true && row.Club == excel.NeedClub) >= excel.NeedClubStudentCount,
            isCleared || excel.NeedTSS < 1 || TSSInventory.All.Any(unit => unit.IsValid && unit.UniqueId == excel.NeedTSS),
            isCleared || excel.EventContentId < 1 || excel.EventContentType is not (EventContentType.Conquest or EventContentType.WorldRaid) || EventContentInfo.OpenStories.Contains(excel.EventContentId));
    }
}

public partial class ScenarioHistoryObject
{
    public List<ScenarioHistoryDB> Histories { get; } = [];

    /// <summary>True when a story begins that the player has not seen yet. None can be played so far.</summary>
    public bool TryShowContentsScenario(string scenarioKey, Action afterScenario) => false;

    public bool Cleared(long scenarioModeId) => Histories.Exists(history => history.ScenarioUniqueId == scenarioModeId);

    /// <summary>0 when none was cleared since the start.</summary>
    public long LatestClearModeId { get; set; }

    public long LastSelectedVolumeId { get; set; }

    /// <summary>None can be played so far.</summary>
    public bool NeedToShowContentsScenario(string scenarioKey) => false;
}

/// <summary>Histories by stage, and the one that was cleared last.</summary>
public abstract class StageHistories
{
    public Dictionary<long, CampaignStageHistoryDB> Histories { get; } = [];

    public long LatestClearStageId { get; set; }

    public CampaignStageHistoryDB? GetHistory(long stageId) => Histories.GetValueOrDefault(stageId);

    public bool IsClearedEver(long stageId) => GetHistory(stageId)?.IsClearedEver == true;
}

public sealed class CampaignObject : StageHistories
{
    public List<StrategyObjectHistoryDB> StrategyObjectHistoryDBs { get; } = [];
}

public sealed class LimitedStageObject : StageHistories;

public sealed class EventContentObject : StageHistories
{
    public List<StrategyObjectHistoryDB> StrategyObjectHistoryList { get; } = [];

    public List<EventContentBonusRewardDB> BonusRewardList { get; } = [];
}

/// <summary>By event; null for one that the player has no part in.</summary>
public sealed class EventContents
{
    private readonly Dictionary<long, EventContentObject> events = [];

    /// <summary>Events whose stories can be watched by now.</summary>
    public HashSet<long> OpenStories { get; } = [];

    public EventContentObject? this[long eventContentId] => events.GetValueOrDefault(eventContentId);

    public EventContentObject GetOrAdd(long eventContentId) => events.TryGetValue(eventContentId, out var found) ? found : events[eventContentId] = new();

    public EventContentBonusRewardDB? FindBonusReward(EventContentStageInfo stageInfo, ParcelKeyPair parcelKeyPair) => this[stageInfo.EventContentId]?.BonusRewardList.Find(reward =>
        reward.EventContentId == stageInfo.EventContentId && reward.EventStageUniqueId == stageInfo.UniqueId && reward.BonusParcelInfo?.Key == parcelKeyPair);
}
