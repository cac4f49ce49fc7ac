/*
 * Shows the inside of one place, either of the academy or of an event, on a map that is loaded for
 * it. SetData cleans up, notes the place and starts the load; OnOpened then starts the map's
 * entrance and fills the panels. Load and entrance run side by side and meet in isLocationLoaded:
 * CoLoad puts the map up hidden, CoPlayLocation waits for it and makes it visible. Zone unlocks
 * can be shown only after that. The arrows go through the same steps behind a dark screen, and
 * seasonInfo decides throughout which of the two kinds is meant.
 */
using System.Collections;
using System.Globalization;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>One place, cut open: its rooms, the students there today, how far it has come. An event may have a place of its own.</summary>
public sealed class UIAcademyLocation : UIBase
{
    /// <summary>
    /// Held from Clean until a SetData names a place. A season without a place of its own keeps it.
    /// </summary>
    private const long NoLocation = long.MinValue;
    /// <summary>
    /// Both are in seconds: the length of the slide to a zone, and the short rest after the map has
    /// appeared.
    /// </summary>
    private const float MoveSeconds = 0.2f, Beat = 0.1f;

    [Bind] public Label titleLabel = null!;
    [Bind] public ZorvButton allScheduleButton = null!;
    [Bind] public ScrollView locationPanel = null!;
    [Bind] public UIAcademyOperationInfo operationInfo = null!;
    [Bind] public UIAcademyEventContentOperationInfo eventContentOperationInfo = null!;
    [Bind] public UIAcademyLocationInfo locationInfo = null!;
    [Bind] public InformationGroupOpen infoGroup = null!;
    [Bind] public ZorvButton prevButton = null!;
    [Bind] public ZorvButton nextButton = null!;

    private long locationId = NoLocation;
    /// <summary>
    /// Null means a place of the academy; IsEvent rests on this alone.
    /// </summary>
    private EventContentSeasonInfo? seasonInfo;
    private UIAcademyMap? map;
    private List<UIAcademyZone> zoneList = [];
    /// <summary>
    /// Tells that the load has ended, not that there is a map: true with map still null means that
    /// none came.
    /// </summary>
    private bool isLocationLoaded;

    /// <summary>Of two maps that are asked for quickly, the later one counts.</summary>
    private int loads;

    private static AcademyInfoComponent School => ZorvAccount.Instance.AcademyInfo;

    private bool IsEvent => seasonInfo != null;

    protected override void OnCreate()
    {
        base.OnCreate();
        allScheduleButton.onClick.Add(OnClickAllScheduleButton);
        prevButton.onClick.Add(() => NavigateLocation(false));
        nextButton.onClick.Add(() => NavigateLocation(true));
        this.Hear<SelectAcademyZoneMessage>(HandleSelectAcademyZoneMessage);
        this.Hear<AcademyNewDayMessage>(_ => RefreshLocationInfo());
    }

    protected override void OnDestroy()
    {
        // The event place's record in the account goes with the screen. The SetData for academy
        // places clears it too; the one for events leaves it, as it was fetched beforehand.
        ZorvAccount.Instance.EventContentLocation.Clear();
        base.OnDestroy();
    }

    // What is shown.

    public void SetData(long id)
    {
        // Has to come first, because it resets locationId and seasonInfo, which are set
        // afterwards.
        Clean();
        ZorvAccount.Instance.EventContentLocation.Clear();
        titleLabel.Text = ScreenLooks.Localize("UI_Academy_Lobby_Location_Title");
        locationId = id;
        LocationLoad(DataManager.Need<AcademyData>().FindLocationData(id)?.PrefabPath);
    }

    /// <summary>The event's lobby has fetched the place's record before.</summary>
    public void SetData(EventContentSeasonInfo season)
    {
        Clean();
        titleLabel.Text = ScreenLooks.Localize($"UI_EVENT_SCHEDULE_TITLE_{season.OriginalEventContentId}");
        // On failure seasonInfo stays null, so the screen behaves as for an academy place. The
        // load is started even with an empty path, because CoPlayLocation waits until a load has
        // ended.
        if (season.EventContentType != EventContentType.EventLocation
            || !DataManager.Need<EventContentData>().TryGetEventContentLocationDataByContentId(season.EventContentId, out var place))
        {
            LocationLoad("");
            return;
        }
        seasonInfo = season;
        locationId = place.LocationId;
        infoGroup.SetGroupId(place.InformationGroupId);
        // Clean has hidden the group; a group id of 0 keeps it hidden.
        infoGroup.SceneObject.SetActive(place.InformationGroupId > 0);
        LocationLoad(place.PrefabPath);
    }

    /// <summary>
    /// Brings the screen back to having no place. It is called before each new place and by the
    /// lobby, so it must also work when there is no map.
    /// </summary>
    public void Clean()
    {
        // A CoLoad still under way finds that its number is no longer the current one and drops
        // its result.
        loads++;
        seasonInfo = null;
        locationId = NoLocation;
        zoneList = [];
        isLocationLoaded = false;
        if (map != null)
        {
            // Hidden right away, so the old map is out of sight whenever the destruction takes
            // effect.
            map.SceneObject.SetActive(false);
            Destroy(map.SceneObject);
        }
        map = null;
        infoGroup.SetGroupId(0);
        infoGroup.SceneObject.SetActive(false);
    }

    /// <summary>
    /// Runs on the UIManager, so the load doesn't hang on this screen being active. Each load gets
    /// its own number: if loads is 4, SetData raises it to 5 in Clean and to 6 here; a second
    /// SetData makes it 8, and the first load stops at 6 != 8.
    /// </summary>
    private void LocationLoad(string? path) => UIManager.Instance.StartRoutine(CoLoad(path ?? "", ++loads));

    /// <summary>A map that doesn't come counts as loaded, too: the screen must not wait for it.</summary>
    private IEnumerator CoLoad(string path, int asked)
    {
        isLocationLoaded = false;
        // Input is held until the routine ends, by whichever way out, because using releases it on
        // yield break too.
        using var hold = InputProtecter.Hold(InputLayer.Temp1);
        var load = new Answer<UIAcademyMap?>(done => ResourceService.LoadAsync<UIAcademyMap>(path, done));
        yield return load;
        // Without the house, its students would float in the sky.
        LoadOperation[] pictures = load.Value is UIAcademyMap drawn && drawn != null
            ? [.. drawn.GetComponentsInChildren<Picture>(includeInactive: true).Where(static picture => picture.Address != "")
                .Select(static picture => AssetLoader.Load(picture.Address))]
            : [];
        // All loads were started when the array was built, so waiting for them in turn takes about
        // as long as the slowest.
        foreach (var picture in pictures)
            yield return picture;
        // The map that is put up now holds them itself, and gives them back when it goes.
        foreach (var picture in pictures)
            picture.Release();
        // The screen may be gone or a later load asked for. The flag is left alone then, since it
        // belongs to the later load.
        if (this == null || asked != loads)
            yield break;
        // Others wait for it in the dark, so a map that fails while it is put up has come as well.
        isLocationLoaded = true;
        if (load.Value is UIAcademyMap template && template != null)
        {
            // The map is put up but stays hidden, with its intro switched off, until
            // CoPlayLocation shows it. The zones are refreshed here because a RefreshLocationInfo
            // that ran earlier found zoneList empty.
            map = Utility.InstanceWithTemplate(template, locationPanel.Transform);
            map.intro.Enabled = false;
            zoneList = map.Zones;
            zoneList.ForEach(static zone => zone.Refresh());
            RaisePanels(map);
            map.SceneObject.SetActive(false);
        }
    }

    /// <summary>In the map's own order, above the panel that moves it.</summary>
    private void RaisePanels(UIAcademyMap shown)
    {
        // With the scroll panel at 10, map panels at 0, 3 and 7 become 11, 12 and 13. OrderBy
        // reads all depths before the first one is changed, so the new values don't disturb the
        // order.
        var depth = locationPanel.Panel.Depth;
        foreach (var panel in shown.GetComponentsInChildren<Panel>(includeInactive: true).OrderBy(static panel => panel.Depth))
            panel.Depth = ++depth;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Has to run before the count is read. The arrows show only if there is another place to
        // go to, and not for an event.
        School.SetAvailableLocations();
        var hasOthers = !IsEvent && School.AvailableLocationIds.Count > 1;
        prevButton.SceneObject.SetActive(hasOthers);
        nextButton.SceneObject.SetActive(hasOthers);
        UIManager.Instance.RecordLogEnterUI(Name);
        PlayLocationAnimation(false);
        RefreshLocationInfo();
    }

    public override void PlayBGM()
    {
        if (seasonInfo != null)
            PlayBGMByEventId(seasonInfo.EventContentId);
        else
            base.PlayBGM();
    }

    public override void OnClosed()
    {
        // Both popups can be opened from this place, so they don't stay behind without it.
        UIManager.Instance.Close<UIAcademyScheduleInfoPopup>();
        UIManager.Instance.Close<UIAcademyLocationSchedulesPopup>();
        base.OnClosed();
    }

    /// <summary>
    /// Fills the panels and zones from the current records, on opening, after a change of place and
    /// on a new day. It may run before the map has come: zoneList is empty then and ShowZoneUnlocks
    /// returns at once.
    /// </summary>
    public void RefreshLocationInfo()
    {
        operationInfo.SceneObject.SetActive(!IsEvent);
        eventContentOperationInfo.SceneObject.SetActive(IsEvent);
        if (IsEvent)
        {
            // Without record or place data the method ends here, and panels and zones keep what
            // they showed.
            if (AcademyZones.EventPlace is not EventContentLocationDB record
                || !DataManager.Need<EventContentData>().TryGetEventContentLocationDataByLocationId(locationId, out var place))
                return;
            eventContentOperationInfo.RefreshInfo(place, record);
            locationInfo.SetData(place, record);
        }
        else
        {
            if (DataManager.Need<AcademyData>().FindLocationData(locationId) is not AcademyLocationData place)
                return;
            operationInfo.RefreshInfo();
            locationInfo.SetData(place);
        }
        zoneList.ForEach(static zone => zone.Refresh());
        ShowZoneUnlocks();
    }

    // The map appears.

    public void PlayLocationAnimation(bool ignoreConfig) => StartRoutine(CoPlayLocation(ignoreConfig));

    private IEnumerator CoPlayLocation(bool ignoreConfig)
    {
        // The screen's own animation ends first, and only then is the map looked at.
        yield return ChangeUIAni.Wait();
        // Last of all: while the screen moves, the player may have gone on to a place whose map is still on its way.
        while (!isLocationLoaded)
            yield return null;
        // The load has ended without a map. There is nothing to show, so the message leads back
        // out of the screen.
        if (map == null)
        {
            UIManager.Instance.OpenMessagePopup("UI_Academy_Map_Missing", [], OnBack);
            yield break;
        }
        map.SceneObject.SetActive(true);
        locationPanel.ResetPosition();
        var clip = map.intro.Clips[0];
        // With ignoreConfig the day is neither asked nor stored, because || stops before
        // IsFirstToday.
        if (ignoreConfig || IsFirstToday())
        {
            Utility.PlayAnimation(map.intro, clip.Name, false);
            // A clip of 1.5 seconds gives a wait of 1.6, so the unlocks begin after the intro has
            // ended.
            yield return new WaitRealSeconds(clip.Length + Beat);
        }
        else
        {
            Utility.SampleAnimation(map.intro, clip.Name, 1);
            yield return new WaitRealSeconds(Beat);
        }
        // Needed here although RefreshLocationInfo calls it too, as that call has no effect while
        // the map is hidden.
        ShowZoneUnlocks();
    }

    /// <summary>Of the device, by the day of the year.</summary>
    private bool IsFirstToday()
    {
        // One entry for each kind and place: on 14 February, AcademyLocation_3 holds 45.
        var key = $"{(IsEvent ? "EventContentLocation" : "AcademyLocation")}_{locationId}";
        var today = ServerClock.Now.DayOfYear.ToString(CultureInfo.InvariantCulture);
        if (GameConfig.Instance.FindString(key) == today)
            return false;
        // Asking also stores the day, so a second call for the same place on that day returns
        // false.
        GameConfig.Instance.Set(key, today);
        GameConfig.Instance.SaveLocal();
        return true;
    }

    private void ShowZoneUnlocks()
    {
        // Called from several places, at times too early; until the map is visible nothing is
        // shown, and CoPlayLocation calls again.
        if (!isLocationLoaded || map == null || !map.SceneObject.ActiveInHierarchy)
            return;
        // The last reached zone in the map's order. The view slides there only if that one wasn't
        // shown before.
        var newest = zoneList.FindLast(static zone => AcademyZones.Find(zone.zoneId) is { IsReached: true });
        // Read before ShowUnlock is called on the zones, so that it holds the state from before.
        var wasShown = newest != null && AcademyZones.Find(newest.zoneId) is { WasShown: true };
        zoneList.ForEach(static zone => zone.ShowUnlock());
        if (newest != null && !wasShown)
            StartRoutine(CoMoveTo(newest));
    }

    private IEnumerator CoMoveTo(UIAcademyZone zone)
    {
        // The offset is measured from the start position, one frame after the reset.
        locationPanel.ResetPosition();
        yield return WaitEndOfFrame.Instance;
        var way = locationPanel.Panel.ConstrainOffset(Widget.BoxOf(zone.Transform, locationPanel.Transform));
        // Each step moves just the share that is new, so the steps add up to the whole way. Frames
        // of 0.05 seconds move a quarter each; after one of 0.15 (three quarters), the next is cut
        // to the last quarter by Math.Min.
        for (var (elapsed, moved) = (0f, 0f); moved < 1;)
        {
            elapsed += Time.Delta;
            var next = Math.Min(1, elapsed / MoveSeconds);
            locationPanel.MoveRelative(new Vector3(way * (next - moved), 0));
            moved = next;
            yield return WaitEndOfFrame.Instance;
        }
    }

    // Ways on.

    private void HandleSelectAcademyZoneMessage(SelectAcademyZoneMessage message)
    {
        // A click on a zone that can't be attended or has no schedule does nothing.
        if (AcademyZones.Find(message.ZoneId) is { CanAttend: true, Schedule: AcademyScheduleData schedule })
            AcademyZones.OpenSchedule(schedule.Id, message.ZoneId);
    }

    private void OnClickAllScheduleButton() =>
        UIManager.Instance.OpenAsync<UIAcademyLocationSchedulesPopup>(popup => popup.SetData(locationId));

    private void NavigateLocation(bool next)
    {
        if (IsEvent)
            return;
        var target = School.GetNavigatedLocationId(locationId, next);
        // The place is changed inside the callback of the fade-out. SetData comes first, because
        // it sets isLocationLoaded to false and names the place that the next two calls work on.
        UIManager.Instance.FadeInOrOut(false, () =>
        {
            SetData(target);
            PlayLocationAnimation(false);
            RefreshLocationInfo();
            UIManager.Instance.StartRoutine(CoFadeIn());
        });
    }

    private IEnumerator CoFadeIn()
    {
        // Also ends when the screen is destroyed meanwhile, so the picture doesn't stay dark;
        // hence it runs on the UIManager.
        while (this != null && !isLocationLoaded)
            yield return null;
        UIManager.Instance.FadeInOrOut(true);
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        SampleAcademy.Fill();
        SetData(1);
    }

    /// <summary>The place of an event.</summary>
    public void Sample(long eventContentId)
    {
        SampleAccount.Fill();
        var events = DataManager.Need<EventContentData>();
        if (!events.TryGetSeasonInfo(eventContentId, EventContentType.EventLocation, out var season)
            || !events.TryGetEventContentLocationDataByContentId(eventContentId, out var place))
            return;
        // Comes before the record is filled in, which works because this SetData leaves
        // EventContentLocation alone.
        SetData(season);
        var shown = ClientSaveDataRepository.Instance.Get<OpenedEventContentZones>();
        foreach (var zone in place.Zones)
            if (!shown.Contains(zone.Id))
                shown.AddOpened(zone.Id);
        // Each zone gets one visitor by its position, so there must be at least as many students
        // as zones.
        var students = DataManager.Need<CharacterData>().GetCharacterIdsByStudentAndReleaseFilter().ToArray();
        ZorvAccount.Instance.EventContentLocation.Sync(new()
        {
            LocationId = place.LocationId,
            Rank = 2,
            Exp = 120,
            ScheduleCount = 1,
            ZoneVisitCharacterDBs = place.Zones.Select(static zone => zone.Id).Index()
                .ToDictionary(static zone => zone.Item, zone => new List<VisitingCharacterDB> { new() { UniqueId = students[zone.Index] } }),
        });
    }
}
