/*
 * Follows the goals of a played-time campaign and claims their rewards. SyncSessionInfo sets the
 * base, the seconds counted by the server and the moment they came; SyncList then builds one
 * content object per goal with its own copy of that base, so the session must be synced first.
 * Each goal works out its state from the clock. Request sends the claims, and SyncReceiveReward
 * marks what was granted.
 */
namespace Zorv.Accounts;

/// <summary>
/// Rewards for time played while such a campaign runs. The server counts; between its reports the time goes on by the game's clock.
/// </summary>
public sealed class CumulativeTimeObject : IAccountPart
{
    public int ElapsedSecondWhenSync { get; private set; }

    public DateTime SyncTime { get; private set; }

    /// <summary>In the campaign's order.</summary>
    public List<CumulativeTimeContentObject> Contents { get; } = [];

    /// <summary>Null while no campaign runs.</summary>
    public CumulativeTimeRewardInfo? RewardInfo { get; private set; }

    /// <summary>
    /// With 600 seconds reported at 10:00, the total at 10:05 is 300 + 600 = 900 seconds.
    /// </summary>
    public TimeSpan CurrentTotalElapsedTime => ServerClock.Now - SyncTime + TimeSpan.FromSeconds(ElapsedSecondWhenSync);

    public bool ShowRedDot => Contents.Exists(static content => content.State == CumulativeTimeContentObject.ProgressState.Active);

    public void Initialize()
    {
        Contents.Clear();
        RewardInfo = null;
        SyncSessionInfo(0);
    }

    public void Forget() => Initialize();

    public void SyncSessionInfo(int connectionTime)
    {
        // Both values belong together. Goals already built keep their old base until SyncList
        // makes them anew.
        ElapsedSecondWhenSync = connectionTime;
        SyncTime = ServerClock.Now;
    }

    public CumulativeTimeContentObject? GetContent(int index) => index >= 0 && index < Contents.Count ? Contents[index] : null;

    public void SyncList(CumulativeTimeRewardInfo? rewardInfo, List<CumulativeTimeRewardDB>? rewardHistoryDBs)
    {
        RewardInfo = rewardInfo;
        if (rewardInfo == null)
        {
            Contents.Clear();
            return;
        }
        // The last campaign may have had other goals.
        Contents.RemoveAll(content => !rewardInfo.RewardsByTimeCondition.ContainsKey(content.TimeCondition));
        // Each goal becomes a new object, so that it takes the present base and its request mark
        // starts unset. A null history leaves all of them unrewarded.
        foreach (var condition in rewardInfo.RewardsByTimeCondition.Keys)
            Sync(new(rewardInfo, condition, ElapsedSecondWhenSync, SyncTime)
            {
                IsRewarded = rewardHistoryDBs?.Exists(history => history.TimeCondition == condition) == true,
            });
    }

    public void Sync(CumulativeTimeContentObject content)
    {
        // One entry for each time condition: a known goal keeps its place, a new one goes to the
        // end.
        if (Contents.FindIndex(held => held.TimeCondition == content.TimeCondition) is >= 0 and var at)
            Contents[at] = content;
        else
            Contents.Add(content);
    }

    public void SyncReceiveReward(CumulativeTimeRewardInfo? rewardInfo, List<CumulativeTimeRewardDB>? rewardHistoryDBs)
    {
        // When the campaign is over, this null stops further claims at once, while the goals stay
        // listed until the popup's callback empties them.
        RewardInfo = rewardInfo;
        if (rewardInfo == null)
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeWithKey("Alert_OpenPeriod_Over", () =>
            {
                Contents.Clear();
                UIManager.Instance.Close<UICumulativeTime>();
            }));
        else
            foreach (var history in rewardHistoryDBs ?? [])
                if (Contents.Find(content => content.TimeCondition == history.TimeCondition) is CumulativeTimeContentObject claimed)
                    claimed.IsRewarded = true;
    }

    /// <summary>
    /// Goals whose claim is under way are left out, so that pressing again doesn't send them twice.
    /// </summary>
    public void RequestReceiveAllRewards() =>
        Request(Contents.FindAll(static content =>
            content is { State: CumulativeTimeContentObject.ProgressState.Active, IsReceiptRequested: false }));

    internal void Request(List<CumulativeTimeContentObject> contents)
    {
        // Nothing is sent for an empty list or without a campaign, whose id the call needs.
        if (contents.Count == 0 || RewardInfo == null)
            return;
        // Marked before sending, so that the mark already holds while the answer is awaited.
        contents.ForEach(static content => content.IsReceiptRequested = true);
        NetworkTaskManager.Send(new CumulativeTimeRewardReceiptNetworkTask
        {
            Request =
            {
                UniqueId = RewardInfo.UniqueId,
                TimeConditions = contents.ConvertAll(static content => content.TimeCondition),
            },
        }, task =>
        {
            // A refused claim may be sent again.
            if (!task.IsAnswered)
                contents.ForEach(static content => content.IsReceiptRequested = false);
        });
    }
}

/// <summary>One of the campaign's rewards.</summary>
public sealed class CumulativeTimeContentObject(CumulativeTimeRewardInfo info, long timeCondition, int elapsedSecondWhenSync,
    DateTime syncTime)
{
    /// <summary>
    /// Active means met but not yet claimed; History means rewarded.
    /// </summary>
    public enum ProgressState
    {
        Inactive = 0,
        Active = 1,
        History = 2,
    }

    /// <summary>Seconds played.</summary>
    public long TimeCondition { get; } = timeCondition;

    public TimeSpan ContentTime => TimeSpan.FromSeconds(TimeCondition);

    /// <summary>
    /// Null when the campaign has no such goal.
    /// </summary>
    public ParcelInfo? Reward => info.RewardsByTimeCondition.GetValueOrDefault(TimeCondition);

    /// <summary>Until its stamp was shown.</summary>
    public bool IsReceiptRequested { get; set; }

    public bool IsRewarded { get; set; }

    /// <summary>
    /// Counts from the base given at construction, not from the account's present one.
    /// </summary>
    public TimeSpan CurrentTotalElapsedTime => ServerClock.Now - syncTime + TimeSpan.FromSeconds(elapsedSecondWhenSync);

    /// <summary>Nothing tells when a goal is met: it is worked out at each question.</summary>
    public ProgressState State
    {
        get
        {
            // Asked first, or a claimed goal would show as Active again, its time being long
            // reached. Unclaimed, a goal of 1800 seconds is Inactive at 1799 and Active at exactly
            // 1800.
            if (IsRewarded)
                return ProgressState.History;
            return CurrentTotalElapsedTime >= ContentTime ? ProgressState.Active : ProgressState.Inactive;
        }
    }

    /// <summary>
    /// Goes through the account's object, which holds the RewardInfo that a claim needs.
    /// </summary>
    public void RequestReward() => ZorvAccount.Instance.CumulativeTimeRewardInfo.Request([this]);
}
