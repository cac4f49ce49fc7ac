/*
 * Records what an account has played, cleared and received in stages, chapters and scenarios. Star
 * totals and cleared marks are worked out from the stored fields at each read, so they need no
 * updating of their own. What counts as cleared differs between campaign stages, school dungeons
 * and week dungeons. The campaign record also turns the day's plays into the count within the
 * current allowance, with the help of CampaignService and the constant tables.
 */
using Newtonsoft.Json;

namespace Zorv.Accounts;

public class CampaignStageHistoryDB
{
    public long AccountServerId { get; set; }
    public long StoryUniqueId { get; set; }
    public long ChapterUniqueId { get; set; }
    public long StageUniqueId { get; set; }
    public long TacticClearCountWithRankSRecord { get; set; }
    public long ClearTurnRecord { get; set; }
    public bool Star1Flag { get; set; }
    public bool Star2Flag { get; set; }
    public bool Star3Flag { get; set; }
    public DateTime LastPlay { get; set; }
    public long TodayPlayCount { get; set; }
    public long TodayPurchasePlayCountHardStage { get; set; }
    public DateTime? FirstClearRewardReceive { get; set; }
    public DateTime? StarRewardReceive { get; set; }

    [JsonIgnore] public long BestStarRecord => (Star1Flag ? 1 : 0) + (Star2Flag ? 1 : 0) + (Star3Flag ? 1 : 0);

    /// <summary>
    /// A turn record alone isn't enough: the time of the first clear reward must be set as well.
    /// </summary>
    [JsonIgnore] public bool IsClearedEver => ClearTurnRecord >= 1 && FirstClearRewardReceive != null;

    /// <summary>
    /// Has no JsonIgnore, so serializing the record reads it too, and that needs a current player
    /// for the time.
    /// </summary>
    public long TodayPlayCountForUI => PlayCountAt(Player.Current.Time);

    /// <summary>That game day's plays; of a campaign stage, those of the current allowance, of which more can be bought.</summary>
    public long PlayCountAt(DateTime serverTime)
    {
        var played = CampaignService.GetHardStageTodayPlayCount(this, serverTime);
        // Without the constants, or for a stage of an event, the day's plays are returned
        // unfolded.
        if (DataManager.Get<ConstData>() is not { CommonConst: var constants }
            || DataManager.Get<EventContentData>()?.TryGetStageInfo(StageUniqueId, out _) == true)
            return played;
        long allowance = constants.HardStageCount;
        // Purchases above the daily limit don't count. With an allowance of 3 and one purchase the
        // total is 6: 4 plays give 1, and 3 give 0, as the bought allowance is untouched. At 6 the
        // result is 3, not 0, so a used-up day shows as full. An allowance of 0 makes the total 0
        // and returns before the division.
        var total = (Math.Min(constants.HardAdventurePlayCountRecoverDailyNumber, TodayPurchasePlayCountHardStage) + 1) * allowance;
        return played >= total ? allowance : played % allowance;
    }

    public bool GetStarFlag(int index) => index switch
    {
        0 => Star1Flag,
        1 => Star2Flag,
        2 => Star3Flag,
        _ => false,
    };
}

public class SchoolDungeonStageHistoryDB
{
    public long AccountServerId { get; set; }
    public long StageUniqueId { get; set; }
    /// <summary>
    /// Replace is needed because Json.NET would otherwise add the flags it reads behind the three
    /// defaults, and the first three would stay false.
    /// </summary>
    [JsonProperty(ObjectCreationHandling = ObjectCreationHandling.Replace)]
    public List<bool> StarFlags { get; set; } = [false, false, false];

    /// <summary>
    /// A list that is too short reads as a star not won instead of throwing.
    /// </summary>
    [JsonIgnore] public bool Star1Flag => StarFlags.ElementAtOrDefault(0);
    [JsonIgnore] public bool Star2Flag => StarFlags.ElementAtOrDefault(1);
    [JsonIgnore] public bool Star3Flag => StarFlags.ElementAtOrDefault(2);
    [JsonIgnore] public long BestStarRecord => StarFlags.Take(3).Count(flag => flag);
    /// <summary>
    /// One star is enough here, with no reward time involved.
    /// </summary>
    [JsonIgnore] public bool IsClearedEver => BestStarRecord > 0;
}

public class WeekDungeonStageHistoryDB
{
    public long AccountServerId { get; set; }
    public long StageUniqueId { get; set; }
    public Dictionary<StarGoalType, long>? StarGoalRecord { get; set; }

    /// <summary>
    /// One goal with a value above 0 is enough. A missing record yields null, which the comparison
    /// with true makes false.
    /// </summary>
    [JsonIgnore] public bool IsCleardEver => StarGoalRecord?.Values.Any(value => value > 0) == true;
}

public class CampaignChapterClearRewardHistoryDB
{
    public long AccountServerId { get; set; }
    public long ChapterUniqueId { get; set; }
    public StageDifficulty RewardType { get; set; }
    public DateTime ReceiveDate { get; set; }
}

public class ScenarioHistoryDB
{
    public long AccountServerId { get; set; }
    public long ScenarioUniqueId { get; set; }
    public DateTime ClearDateTime { get; set; }
}

public class ScenarioGroupHistoryDB
{
    public long AccountServerId { get; set; }
    public long ScenarioGroupUqniueId { get; set; }
    public long ScenarioType { get; set; }
    public long? EventContentId { get; set; }
    public DateTime ClearDateTime { get; set; }
    public bool IsReturn { get; set; }
    public bool IsPermanent { get; set; }
}

public class SkipHistoryDB
{
    public long AccountServerId { get; set; }
    public int Prologue { get; set; }
    public Dictionary<int, int>? Tutorial { get; set; }
}
