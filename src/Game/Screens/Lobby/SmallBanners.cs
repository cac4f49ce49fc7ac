/*
 * Describes the lobby's small banners, one class for each kind of event behind a common base. A
 * caller asks IsActivatedBanner whether to show one, loads its picture by GetBannerImagePath,
 * passes the server's answer to SetReddotEnabled and forwards taps to OnClickBanner. The base
 * clears the red dot and lets FindReddot of the subclass switch it on again through SetReddot.
 * Some kinds judge by local account data, others need the server's answer, which may be null.
 */
namespace Zorv.Screens;

/// <summary>Something that runs for a while, and the way to it.</summary>
public abstract class SmallBannerBase
{
    public Texture? BannerImage { get; set; }

    public bool IsReddotEnable { get; private set; }

    public string ReddotSpriteName { get; private set; } = "";

    /// <summary>Without the language, of which each has a picture of its own.</summary>
    protected abstract string ImagePath { get; }

    public string GetBannerImagePath() => $"{ImagePath}_{GameSetting.Language}";

    public abstract bool IsActivatedBanner(DateTime time);

    public abstract void OnClickBanner();

    /// <summary>Null when the server hasn't said what waits.</summary>
    public void SetReddotEnabled(NotificationEventContentReddotResponse? response)
    {
        // Cleared first because FindReddot only ever switches the dot on; otherwise a dot from an
        // earlier answer would stay.
        IsReddotEnable = false;
        ReddotSpriteName = "";
        FindReddot(response);
    }

    /// <summary>
    /// Calls SetReddot for what waits and does nothing otherwise. The response may be null, and
    /// calling SetReddot twice keeps the second colour.
    /// </summary>
    protected abstract void FindReddot(NotificationEventContentReddotResponse? response);

    /// <summary>Red for a reward, yellow for something new. The last one holds.</summary>
    protected void SetReddot(bool isReward)
    {
        IsReddotEnable = true;
        ReddotSpriteName = RedDotService.GetRedDotSpriteName(isReward);
    }
}

public sealed class GuideMissionSmallBanner(GuideMissionSeasonInfo seasonInfo) : SmallBannerBase
{
    public GuideMissionSeasonInfo SeasonInfo { get; } = seasonInfo;

    protected override string ImagePath => SeasonInfo.LobbyBannerImage;

    public override bool IsActivatedBanner(DateTime time) => ZorvAccount.Instance.Mission.IsGuideMissionActivated(SeasonInfo.Id, time);

    public override void OnClickBanner() => new GuideMissionUIOpener(SeasonInfo.Id).OpenUI();

    protected override void FindReddot(NotificationEventContentReddotResponse? response)
    {
        // Judged from the account's own missions, so this dot works without the server's answer.
        if (ZorvAccount.Instance.Mission.ShowRedDotByCategory(MissionCategory.GuideMission, SeasonInfo.Id))
            SetReddot(true);
    }
}

public sealed class WorldRaidDirectSmallBanner(WorldRaidSeasonInfo seasonInfo) : SmallBannerBase
{
    public WorldRaidSeasonInfo SeasonInfo { get; } = seasonInfo;

    protected override string ImagePath => SeasonInfo.LobbyBannerImagePath;

    /// <summary>
    /// The show flag is needed in both cases. A raid that can be played outside its season stays
    /// visible whatever the time; others only within the live period.
    /// </summary>
    public override bool IsActivatedBanner(DateTime time) =>
        SeasonInfo.LobbyBannerShow && (SeasonInfo.CanPlayNotSeasonTime || SeasonInfo.IsSeasonLivePeriod(time));

    public override void OnClickBanner()
    {
        // Set before the raid is opened, so the origin is already known to what opens.
        ZorvAccount.Instance.WorldRaidObject.FromUI = WorldRaidObject.FromUIScene.Lobby;
        EventWays.OpenRaid(SeasonInfo);
    }

    protected override void FindReddot(NotificationEventContentReddotResponse? response)
    {
        // A missing answer, a missing list or an event that isn't in it all compare as not true
        // and leave the dot off.
        if (response?.Reddots?.GetValueOrDefault(SeasonInfo.EventContentId)?.Contains(NotificationEventReddot.WorldRaidReward) == true)
            SetReddot(true);
    }
}

/// <summary>Leads to events that can be played again.</summary>
public sealed class EventArchiveSmallBanner : SmallBannerBase
{
    protected override string ImagePath => "UIs/01_Common/27_EventContent/Enter_Parcel/Event_Enter_Archive";

    /// <summary>
    /// Filtered anew at each use, so nothing is kept when the table changes.
    /// </summary>
    private static IEnumerable<EventContentSeasonInfo> Seasons =>
        DataManager.Need<EventContentData>().SeasonInfos.Where(static season =>
            season is { EventDisplay: true, EventContentReleaseType: EventContentReleaseType.Permanent });

    /// <summary>
    /// Counts from the early announcement, whereas the dot below counts from the opening: an
    /// announced event shows the banner but not yet a dot.
    /// </summary>
    public override bool IsActivatedBanner(DateTime time) =>
        Seasons.Any(season => TimeService.Between(time, season.BeforehandExposedTime, season.CloseTime));

    public override void OnClickBanner() => UIManager.Instance.OpenAsync<UIEventArchive>();

    protected override void FindReddot(NotificationEventContentReddotResponse? response)
    {
        var (account, now) = (ZorvAccount.Instance, ServerClock.Now);
        // A waiting reward is tested first and ends the search, so yellow can't overwrite red
        // here. An event without a record also passes the `is not` pattern and counts as not yet
        // cleared.
        if (account.Mission.ShowGuideMissionArchiveRedDot())
            SetReddot(true);
        else if (Seasons.Any(season => TimeService.Between(now, season.OpenTime, season.CloseTime)
            && account.EventContentInfo.GetPermanent(season.EventContentId) is not { IsStageAllClear: true }))
            SetReddot(false);
    }
}

public sealed class EventContentSmallBanner(EventContentSeasonInfo seasonInfo) : SmallBannerBase
{
    public EventContentSeasonInfo SeasonInfo { get; } = seasonInfo;

    protected override string ImagePath => SeasonInfo.SubIconParcelPath;

    public override bool IsActivatedBanner(DateTime time) => EventContentData.IsEventActivated(SeasonInfo, time);

    /// <summary>
    /// Before the opening a tap shows the preview, and up to and including the extension's end it
    /// enters the event. After that it does nothing.
    /// </summary>
    public override void OnClickBanner()
    {
        var now = ServerClock.Now;
        if (now < SeasonInfo.OpenTime)
            UIManager.Instance.OpenAsync<UIEventPreviewPopup>(beforeLoading: popup => popup.SetData(SeasonInfo));
        else if (now <= SeasonInfo.ExtensionTime)
            BannerWays.Enter(SeasonInfo);
    }

    /// <summary>
    /// Three checks run in turn and a later one overwrites the colour: an unseen recollection gives
    /// yellow, an entry in the answer turns it red, and an unseen collection piece makes it yellow
    /// again.
    /// </summary>
    protected override void FindReddot(NotificationEventContentReddotResponse? response)
    {
        var id = SeasonInfo.EventContentId;
        if (ZorvAccount.Instance.ScenarioHistory.ShowEventContentRecollectionReddot(id))
            SetReddot(false);
        if (response?.Reddots?.ContainsKey(id) == true)
            SetReddot(true);
        // Leaving here keeps whatever the two checks above have set. For an operation the piece
        // tied to its turning stage must be unlocked; when the tables know no such piece, nothing
        // is held back.
        if (response?.EventContentUnlockCGDBs?.GetValueOrDefault(id) is not List<EventContentCollectionDB> unlocked
            || SeasonInfo.SpecialOperationEvent && !IsTriggerUnlocked(unlocked))
            return;
        var opened = ClientSaveDataRepository.Instance.Get<OpenedEventContentCollection>();
        // What the server has unlocked is compared with what this client has saved as opened; one
        // piece missing from the latter is enough.
        if (unlocked.Exists(piece => !opened.Contains(piece.EventContentId, piece.UniqueId)))
            SetReddot(false);
    }

    /// <summary>An operation shows nothing of its collection before its turning point.</summary>
    private bool IsTriggerUnlocked(List<EventContentCollectionDB> unlocked) =>
        !DataManager.Need<EventContentData>().TryGetCollectionInfos(SeasonInfo.EventContentId, out var pieces)
        || pieces.Find(piece => piece.UnlockConditionParameter == SeasonInfo.ShiftTriggerStageId) is not EventContentCollectionInfo trigger
        || unlocked.Exists(piece => piece.UniqueId == trigger.Id);

    /// <summary>How long until it begins, closes, or is over.</summary>
    public string GetDateText(DateTime now)
    {
        // Picks the text and the moment it counts towards. At exactly CloseTime the event still
        // counts as open; one tick later the count runs to the end of the extension.
        var (key, until) = now < SeasonInfo.OpenTime ? ("Beforehand", SeasonInfo.OpenTime)
            : now <= SeasonInfo.CloseTime ? ("Open", SeasonInfo.CloseTime) : ("Close", SeasonInfo.ExtensionTime);
        return ScreenLooks.Localize($"UI_EventContents_{key}_Date_Text", Remaining(until - now));
    }

    /// <summary>
    /// Only the largest unit is shown, without rounding: 2 days and 5 hours gives 2 days, 5 hours
    /// and 20 minutes gives 5 hours. Below an hour minutes and seconds appear together.
    /// </summary>
    private static string Remaining(TimeSpan left) => left.Days > 0 ? ScreenLooks.Localize("UI_EventContents_Date_Text_Day", left.Days)
        : left.Hours > 0 ? ScreenLooks.Localize("UI_EventContents_Date_Text_Time", left.Hours)
        : ScreenLooks.Localize("UI_EventContents_Date_Text_Minute", left.Minutes, left.Seconds);
}
