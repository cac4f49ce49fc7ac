/*
 * Leads from the event lobby to the world raid tied to the event. Initialize looks the raid up and
 * RefreshContent sets its lock and asks the server for red dots; the answer arrives later as a
 * message that OnCreate listens for. Without a raid, refresh and button do nothing.
 */
namespace Zorv.Screens;

/// <summary>The way to the raid that an event is about.</summary>
public sealed class UIEventLobbyContentController_WorldRaid : UIEventLobbyContentController
{
    [Bind] public ZorvButton enterWorldRaidButton = null!;
    [Bind] public SceneObject worldRaidReddot = null!;
    [Bind] public OpenConditionButtonController openConditionButtonController = null!;

    private WorldRaidSeasonInfo? raid;

    protected override void OnCreate()
    {
        enterWorldRaidButton.onClick.Add(() =>
        {
            // The time is read at the click: the raid must be live, or already exposed and
            // playable outside its season.
            var now = ServerClock.Now;
            if (raid != null && (raid.IsSeasonLivePeriod(now) || now >= raid.BeforehandExposedTime && raid.CanPlayNotSeasonTime))
                EventWays.OpenRaid(raid);
        });
        this.Hear<NotificationEventContentReddotResponseMessage>(message => worldRaidReddot.SetActive(raid != null
            && message.Response?.Reddots?.GetValueOrDefault(raid.EventContentId)?.Contains(NotificationEventReddot.WorldRaidReward) == true));
    }

    public override void Initialize(long eventContentId)
    {
        DataManager.Need<WorldRaidData>().TryGetSeasonInfoByEventContentId(eventContentId, out raid);
        RefreshContent();
    }

    public override void RefreshContent()
    {
        if (raid == null)
            return;
        openConditionButtonController.PrefsKeyPrefix = $"{raid.SeasonId}";
        openConditionButtonController.SetContentTypeWorldRaid(raid.SeasonId, raid.WorldRaidSeasonOpenConditionId);
        openConditionButtonController.Check(true);
        // The dot stays off until the answer shows a raid reward for this event.
        worldRaidReddot.SetActive(false);
        NetworkTaskManager.Send<NotificationEventContentReddotNetworkTask>();
    }
}
