/*
 * Shows, in the lobby's stage list, the item that an event's stages pay out and how far the
 * player's points reach among the total rewards. Initialize draws icon and name after the base
 * call, then the points; RefreshContentReward redraws the points alone. EventPoints.Of joins the
 * reward table with the account's record into one snapshot, and slider, label, red dot and button
 * are all drawn from it. For a sub-event the points come from the main event, while icon and name
 * stay those of its own season.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>Stages that count: what they give adds up, and is rewarded by itself.</summary>
public sealed class UIEventLobbyContentController_StageList_EventItem : UIEventLobbyContentController_StageList
{
    [Bind] public Sprite eventItemIconSprite = null!;
    [Bind] public Label eventItemNameLabel = null!, eventItemRewardSliderLabel = null!;
    [Bind] public Slider eventItemRewardSlider = null!;
    [Bind] public ZorvButton eventItemRewardInfoButton = null!;
    [Bind] public SceneObject eventItemRewardRedDot = null!;

    /// <summary>What is won in a sub-event counts for the event that it belongs to.</summary>
    private EventContentSeasonInfo? PointSeason => seasonInfo is { SubEvent: true } && DataManager.Need<EventContentData>()
        .TryGetSeasonInfo(seasonInfo.MainEventId, EventContentType.Stage, out var main) ? main : seasonInfo;

    protected override void OnCreate()
    {
        base.OnCreate();
        eventItemRewardInfoButton.onClick.Add(OnClickEventItemRewardDetailButton);
    }

    public override void Initialize(long eventContentId)
    {
        base.Initialize(eventContentId);
        if (seasonInfo == null)
            return;
        UIService.SetItemSprite(eventItemIconSprite, seasonInfo.EventItemId);
        eventItemNameLabel.Text = DataManager.Need<LocalizeEtcData>().GetName(ParcelType.Item, seasonInfo.EventItemId);
        RefreshEventItemRewardInfo();
    }

    public override void RefreshContentReward() => RefreshEventItemRewardInfo();

    private void RefreshEventItemRewardInfo()
    {
        // PointSeason is worked out anew at each read and falls back to the sub-event itself when
        // its main event isn't found. Null points, from a missing season or an event without
        // rewards, give an empty slider, "-/-", no dot and no button.
        var points = PointSeason == null ? null : EventPoints.Of(PointSeason.EventContentId);
        eventItemRewardSlider.Value = points?.Share ?? 0;
        eventItemRewardSliderLabel.Text = points == null ? "-/-"
            : string.Create(CultureInfo.InvariantCulture, $"{points.Shown}/{points.Most}");
        eventItemRewardRedDot.SetActive(points?.CanClaim == true);
        eventItemRewardInfoButton.SceneObject.SetActive(points != null);
    }

    private void OnClickEventItemRewardDetailButton()
    {
        if (PointSeason != null)
            UIManager.Instance.OpenAsync<UIEventRewardPopup>(popup => popup.SetData(PointSeason, OnClickEventItemRewardReceiveButton));
    }

    private void OnClickEventItemRewardReceiveButton()
    {
        // The close time is checked when claiming, as the popup may have been opened earlier. The
        // request names only the event, not a single reward.
        if (PointSeason != null && ZorvAccount.Instance.EventContentInfo.CheckCloseTime(PointSeason))
            NetworkTaskManager.Send(new EventContentReceiveStageTotalRewardNetworkTask { EventContentId = PointSeason.EventContentId });
    }
}

/// <summary>How far the player's points reach among the rewards for them.</summary>
internal sealed record EventPoints(List<EventContentStageTotalRewardInfo> Rewards, HashSet<long> Received, long Points)
{
    /// <summary>None where an event has no such rewards.</summary>
    public static EventPoints? Of(long eventContentId)
    {
        // An empty list counts as none, since Most and Target read the last reward.
        if (!DataManager.Need<EventContentData>().TryGetStageTotalRewardInfo(eventContentId, out var rewards) || rewards.Count == 0)
            return null;
        var content = ZorvAccount.Instance.EventContentInfo[eventContentId];
        // Ascending order makes the last reward the dearest, which Most and Target rely on.
        // Without an account record nothing is received and the points are 0.
        return new([.. rewards.OrderBy(static reward => reward.RequiredEventItemAmount)], [.. content?.AlreadyReceiveRewardIdList ?? []],
            content?.StagePoint ?? 0);
    }

    public long Most => Rewards[^1].RequiredEventItemAmount;

    public long Shown => Math.Min(Most, Points);

    /// <summary>
    /// The cast comes before the division, as whole numbers would give 0 until the bar is full.
    /// </summary>
    public float Share => Most < 1 ? 0 : (float)Shown / Most;

    public bool IsAllReceived => Rewards.TrueForAll(reward => Received.Contains(reward.RewardUniqueId));

    /// <summary>
    /// With rewards at 100, 200 and 300, the first received and 250 points, the second can be
    /// claimed, and Target is the third.
    /// </summary>
    public bool CanClaim => Rewards.Exists(reward => !Received.Contains(reward.RewardUniqueId) && Points >= reward.RequiredEventItemAmount);

    /// <summary>The next that isn't reached yet, else the last.</summary>
    public EventContentStageTotalRewardInfo Target => Rewards.Find(reward => Points < reward.RequiredEventItemAmount) ?? Rewards[^1];
}
