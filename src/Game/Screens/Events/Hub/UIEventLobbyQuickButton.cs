/*
 * Drives the lobby's large picture button, which stands for one special content of the event:
 * collection, meetup, raid, mini event or mini game. CoLoadTextures must run first, as it sets the
 * SeasonInfo that everything else reads; RefreshCollectionButton then picks the content type,
 * resets the button, sets its lock and lets Prepare choose the click action. The click runs that
 * action only after a check of the event's close time. Red dots from the server and changes of
 * items or currency come in as messages and update the button afterwards.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>A large picture that leads to the one thing that is special about an event.</summary>
public sealed class UIEventLobbyQuickButton : Behaviour
{
    private const string PictureFolder = "uis/01_common/27_eventcontent/collectioncg/event_quickbanner_collectioncg_";

    [Bind] public ZorvButton collectionButton = null!;
    [Bind] public Picture collectionButtonTexture = null!, disableButtonTexture = null!;
    [Bind] public Label collectionButtonLabel = null!, disableButtonLabel = null!;
    [Bind] public SceneObject collectionReddot = null!, meetupTicketRoot = null!;
    [Bind] public Sprite reddotSprite = null!, meetupTicketIconSprite = null!;
    [Bind] public Label meetupTicketCountLabel = null!;
    [Bind] public OpenConditionButtonController OpenConditionController = null!;

    /// <summary>
    /// Kept from the last RefreshCollectionButton, so that RefreshPurse knows whether a game's cost
    /// is on display.
    /// </summary>
    private EventContentType? quickButtonContentType;
    /// <summary>
    /// Null while the button leads nowhere; a click then does nothing.
    /// </summary>
    private Action? collectionButtonDelegate;

    public EventContentSeasonInfo SeasonInfo { get; private set; } = null!;

    private static EventContentData Events => DataManager.Need<EventContentData>();

    protected override void OnCreate()
    {
        collectionButton.onClick.Add(() =>
        {
            if (ZorvAccount.Instance.EventContentInfo.CheckCloseTime(SeasonInfo))
                collectionButtonDelegate?.Invoke();
        });
        // An answer without marks for this event turns the dot off, so it replaces whatever was
        // shown before.
        this.Hear<NotificationEventContentReddotResponseMessage>(message =>
            collectionReddot.SetActive(message.Response?.Reddots?.GetValueOrDefault(SeasonInfo.EventContentId) is { } marks
                && (marks.Contains(NotificationEventReddot.WorldRaidReward) || marks.Contains(NotificationEventReddot.MiniGameMissionComplete))));
        this.Hear<SyncItemInventoryMessage>(_ => RefreshPurse());
        this.Hear<CurrencyUpdateMessage>(_ => RefreshPurse());
    }

    private void RefreshPurse()
    {
        // Other types are left alone: the purse shares its icon and label with the meetup's
        // tickets and would overwrite them.
        if (quickButtonContentType == EventContentType.MiniGameShooting)
            RefreshMiniGameShootingCost();
    }

    /// <summary>None for an event without any of them.</summary>
    public EventContentType? GetQuickButtonContentType()
    {
        // The order of the season rows decides: the first row of a fitting type wins. A mini event
        // fits only if it has a scenario to jump to. An event with a collection row before a
        // meetup row thus shows the collection.
        var rows = Events.SeasonInfos.Where(row => row.EventContentId == SeasonInfo.EventContentId).ToList();
        var first = rows.Find(static row => row.EventContentType is EventContentType.Collection or EventContentType.EventMeetup
                or EventContentType.WorldRaid or EventContentType.MiniGameShooting or EventContentType.MiniGameTBG
            || row is { EventContentType: EventContentType.MiniEvent, MiniEventShortCutScenarioModeId: > 0 })?.EventContentType;
        // The raid has the middle of the lobby then.
        return first == EventContentType.WorldRaid && rows.Exists(static row => row.EventContentType == EventContentType.WorldRaidEntrance)
            ? null : first;
    }

    /// <summary>A picture that is missing holds nothing up.</summary>
    public IEnumerator CoLoadTextures(EventContentSeasonInfo season)
    {
        // Set before the early exit, since the type lookup below reads it and the other methods
        // need it even when there is no picture.
        SeasonInfo = season;
        if (GetQuickButtonContentType() == null)
            yield break;
        // The routine waits here until the load has answered. The picture is chosen by the
        // original event's id, not by this season's own.
        var load = new Answer<Texture?>(done =>
            ResourceService.LoadAsync(string.Create(CultureInfo.InvariantCulture, $"{PictureFolder}{season.OriginalEventContentId}"), done));
        yield return load;
        // The open and the locked look share one texture.
        collectionButtonTexture.Texture = disableButtonTexture.Texture = load.Value;
    }

    public void RefreshCollectionButton()
    {
        quickButtonContentType = GetQuickButtonContentType();
        // Action, dot and purse are cleared before the early return, so nothing from an earlier
        // refresh stays when the event has no special content.
        collectionButtonDelegate = null;
        OpenConditionController.SceneObject.SetActive(quickButtonContentType != null);
        collectionReddot.SetActive(false);
        meetupTicketRoot.SetActive(false);
        if (quickButtonContentType is not EventContentType type)
            return;
        UIService.SetUISprite(reddotSprite,
            type is EventContentType.WorldRaid or EventContentType.MiniGameShooting ? "Common_Icon_Reddot" : "Common_Icon_Reddot2");
        // Both looks of the button carry the same text, with a key built from the original event's
        // id.
        collectionButtonLabel.Text = disableButtonLabel.Text =
            ScreenLooks.Localize(string.Create(CultureInfo.InvariantCulture, $"Label_CollectionCG_{SeasonInfo.OriginalEventContentId}"));
        // The raid is left out because PrepareRaid sets a lock of its own, from the raid's season
        // and open condition.
        if (type != EventContentType.WorldRaid)
        {
            // The content type has to be set before Check, which works on it.
            OpenConditionController.SetContentType(LockOf(type));
            OpenConditionController.Check(true);
        }
        Prepare(type);
    }

    /// <summary>Games may open later than their event.</summary>
    private OpenConditionContent LockOf(EventContentType type) =>
        type is EventContentType.MiniGameShooting or EventContentType.MiniGameTBG
        && Events.TryGetSeasonInfo(SeasonInfo.EventContentId, type, out var game) ? game.OpenConditionContent : OpenConditionContent.None;

    /// <summary>
    /// Gives the type its click action and whatever is shown beside it. Lookups inside the actions
    /// run at the click, not now.
    /// </summary>
    private void Prepare(EventContentType type)
    {
        var id = SeasonInfo.EventContentId;
        switch (type)
        {
            case EventContentType.Collection:
                collectionButtonDelegate = () => UIEventCollection.OpenEventCollection(id, false);
                // Compares the account's pieces with those the client has saved as opened: one
                // unopened piece lights the dot, and no list at all leaves it off.
                var seen = ClientSaveDataRepository.Instance.Get<OpenedEventContentCollection>();
                collectionReddot.SetActive(ZorvAccount.Instance.EventContentCollection.GetCollectionList(id)?
                    .Exists(piece => !seen.Contains(piece.EventContentId, piece.UniqueId)) == true);
                break;
            case EventContentType.EventMeetup:
                collectionButtonDelegate = OpenMeetupUI;
                meetupTicketRoot.SetActive(true);
                // True, because the icon may still be the one of another type.
                RefreshEventMeetupTicket(true);
                break;
            case EventContentType.WorldRaid:
                PrepareRaid(id);
                break;
            case EventContentType.MiniEvent:
                collectionButtonDelegate = OnClickStory;
                break;
            case EventContentType.MiniGameShooting:
                collectionButtonDelegate = () =>
                {
                    if (Events.TryGetSeasonInfo(id, EventContentType.MiniGameShooting, out var streets))
                        EventWays.OpenStreets(streets);
                };
                meetupTicketRoot.SetActive(true);
                RefreshMiniGameShootingCost();
                // The answer comes back through the message handler in OnCreate, which lights the
                // dot.
                NetworkTaskManager.Send<NotificationEventContentReddotNetworkTask>();
                break;
            case EventContentType.MiniGameTBG:
                collectionButtonDelegate = () => OpenBoard(id);
                break;
        }
    }

    private void PrepareRaid(long id)
    {
        var now = ServerClock.Now;
        // The negated form of the raid's opening rule: it must be live, or already exposed and
        // playable outside its season. Otherwise the button that RefreshCollectionButton has just
        // shown is hidden again, and its action stays null.
        if (!DataManager.Need<WorldRaidData>().TryGetSeasonInfoByEventContentId(id, out var raid)
            || !raid.IsSeasonLivePeriod(now) && !(now >= raid.BeforehandExposedTime && raid.CanPlayNotSeasonTime))
        {
            OpenConditionController.SceneObject.SetActive(false);
            return;
        }
        collectionButtonDelegate = () => EventWays.OpenRaid(raid);
        // Prefix and content type come before Check, so that the check concerns this raid's
        // season.
        OpenConditionController.PrefsKeyPrefix = raid.SeasonId.ToString(CultureInfo.InvariantCulture);
        OpenConditionController.SetContentTypeWorldRaid(raid.SeasonId, raid.WorldRaidSeasonOpenConditionId);
        OpenConditionController.Check(true);
        NetworkTaskManager.Send<NotificationEventContentReddotNetworkTask>();
    }

    private void OpenMeetupUI()
    {
        // Both the meetup season and its ticket item must be found, else the click has no effect.
        if (!Events.TryGetSeasonInfo(SeasonInfo.EventContentId, EventContentType.EventMeetup, out var meetup)
            || !Events.TryGetEventCurrencyItemExcel(meetup.EventContentId, EventContentItemType.EventMeetUpTicket, out var ticket))
            return;
        // Without a ticket the player gets a message written for this event instead of the meetup
        // list.
        if (ZorvAccount.Instance.ItemInventory.GetCountSum(ticket.Id) < 1)
            UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
                popup.InitializeWithKey($"POPUP_MESSAGE_EVENT_MEETUP_NOT_ENOUGH_TICKET_{meetup.OriginalEventContentId}", null));
        else
            UIManager.Instance.OpenAsync<UIEventMeetupPopup>(popup => popup.SetData(meetup));
    }

    /// <summary>The board closes with the event, some days before its lobby.</summary>
    private void OpenBoard(long id)
    {
        if (ServerClock.Now < SeasonInfo.CloseTime)
            UITBGCampaign.Enter(id);
        else
            UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup.InitializeWithKey("POPUP_TEXT_CONQUESTSEASON_NOTOPENDYET", null));
    }

    private void OnClickStory()
    {
        // Opens the scenario mode named by the mini event's row, the same field by which the row
        // was chosen.
        if (Events.TryGetSeasonInfo(SeasonInfo.EventContentId, EventContentType.MiniEvent, out var season))
            new ScenarioChapterUIOpener(season.MiniEventShortCutScenarioModeId).OpenUI();
    }

    /// <summary>
    /// With false only the count is redrawn. A missing ticket item leaves icon and count as they
    /// were.
    /// </summary>
    public void RefreshEventMeetupTicket(bool setItemIconSprite)
    {
        if (!Events.TryGetEventCurrencyItemExcel(SeasonInfo.EventContentId, EventContentItemType.EventMeetUpTicket, out var ticket))
            return;
        if (setItemIconSprite)
            UIService.SetItemSprite(meetupTicketIconSprite, ticket.Id);
        meetupTicketCountLabel.Text = Math.Max(0, ZorvAccount.Instance.ItemInventory.GetCountSum(ticket.Id))
            .ToString(CultureInfo.InvariantCulture);
    }

    private void RefreshMiniGameShootingCost()
    {
        // The currency is taken from the first parcel in the normal stage's cost. The label shows
        // how much of it the player owns, not the price; without a stage or cost nothing is
        // changed.
        if (!MiniGameShootingData.Load().TryGetShootingStageInfo(ConstData.MiniGameShootingData.NormalStageId, out var stage)
            || stage.Cost?.ParcelInfos.FirstOrDefault() is not ParcelInfo cost)
            return;
        UIService.SetParcelInfoCostSprite(meetupTicketIconSprite, cost);
        meetupTicketCountLabel.Text = ZorvAccount.Instance.GetCurrentAssetCount(cost).ToString(CultureInfo.InvariantCulture);
    }
}
