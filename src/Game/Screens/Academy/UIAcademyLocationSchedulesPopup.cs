/*
 * Lists what can be done today in one place, with the ticket count or, for an event, the event
 * points. Refresh rebuilds everything on opening, after a schedule was attended and on a new day.
 * Rows joins each zone with its schedule for the day, and each UIAcademyScheduleUnit then asks
 * AcademyZones for the zone's state itself. While AcademyZones.EventPlace is set, it decides the
 * place, and LocationId isn't used for the rows.
 */
namespace Zorv.Screens;

/// <summary>A zone and what is done there today.</summary>
public sealed record AcademyScheduleRow(string ZoneName, long ZoneId, AcademyScheduleData Schedule);

/// <summary>All that can be done in a place today.</summary>
public sealed class UIAcademyLocationSchedulesPopup : UIBase
{
    [Bind] public AcademyScheduleRows rows = null!;
    [Bind] public SceneObject academyTicketCountRoot = null!;
    [Bind] public Label academyTicketLabel = null!;
    [Bind] public SceneObject eventPointCountRoot = null!;
    [Bind] public Sprite eventPointIconSprite = null!;
    [Bind] public Label eventPointLabel = null!;

    public long LocationId { get; private set; }

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Hear<AcademyAttendScheduleResponseMessage>(_ => Refresh());
        this.Hear<EventContentLocationAttendScheduleResponseMessage>(_ => Refresh());
        this.Hear<AcademyNewDayMessage>(_ => Refresh());
    }

    /// <summary>
    /// Only stores the id; the rows are built in OnOpened, so this must be called before.
    /// </summary>
    public void SetData(long locationId) => LocationId = locationId;

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        Refresh();
    }

    public override void Refresh()
    {
        // Emptied first, since Refresh runs again and again on the same list.
        rows.ClearItems();
        rows.AddItems(Rows());
        rows.ResetScroll();
        var place = AcademyZones.EventPlace;
        // One of the two counters is active, depending on whether an event's place is set.
        academyTicketCountRoot.SetActive(place == null);
        eventPointCountRoot.SetActive(place != null);
        academyTicketLabel.Text = ZorvAccount.Instance.AcademyInfo.GetCurrencyCurrencyOverDayMax();
        // Points are shown only if the cost of a schedule is an item. Otherwise the icon and label
        // keep what they had.
        if (place == null || !DataManager.Need<EventContentData>().TryGetEventContentLocationDataByLocationId(place.LocationId, out var row)
            || row.ScheduleCost is not { Key.Type: ParcelType.Item } cost)
            return;
        UIService.SetItemSprite(eventPointIconSprite, cost.Key.Id);
        eventPointLabel.Text = $"{ZorvAccount.Instance.ItemInventory.GetCountSum(cost.Key.Id)}";
    }

    /// <summary>
    /// Event zones come in the order of the rank that opens them, academy zones in the order of
    /// their data.
    /// </summary>
    private IEnumerable<AcademyScheduleRow> Rows()
    {
        var texts = DataManager.Need<LocalizeEtcData>();
        var zones = AcademyZones.EventPlace is EventContentLocationDB place
            ? DataManager.Need<EventContentData>().ZoneData.Where(zone => zone.LocationId == place.LocationId)
                .OrderBy(static zone => zone.LocationRank).Select(static zone => (zone.Id, zone.LocalizeEtcId))
            : (DataManager.Need<AcademyData>().FindLocationData(LocationId)?.Zones ?? [])
                .Select(static zone => (zone.Id, zone.LocalizeEtcId));
        // A zone that isn't found or has no schedule gets no row, so there may be fewer rows than
        // zones.
        foreach (var (id, name) in zones)
            if (AcademyZones.Find(id)?.Schedule is AcademyScheduleData schedule)
                yield return new(texts.GetName(name), id, schedule);
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        SampleAcademy.Fill();
        SetData(1);
    }
}

public sealed class AcademyScheduleRows : ScrollViewController<AcademyScheduleRow>;

public sealed class UIAcademyScheduleUnit : ScrollViewElement<AcademyScheduleRow>
{
    private const float Dimmed = 0.7f;

    [Bind] public SceneObject isLocked = null!;
    [Bind] public Label lockedReason = null!;
    [Bind] public Widget widgetsParent = null!;
    [Bind] public Label levelLabel = null!;
    [Bind] public Label zoneLabel = null!;
    [Bind] public Label scheduleLabel = null!;
    [Bind] public UIAcademyStudentThumbnail[] thumbnails = [];
    [Bind] public SceneObject noStudentLabel = null!;
    [Bind] public ZorvButton button = null!;

    /// <summary>
    /// The click handler is added once and reads this at the moment of the click, so it opens the
    /// row shown last, even if the unit is given another one. Null until the first SetData.
    /// </summary>
    private AcademyScheduleRow? row;

    protected override void OnCreate()
    {
        base.OnCreate();
        button.onClick.Add(() =>
        {
            if (row != null)
                AcademyZones.OpenSchedule(row.Schedule.Id, row.ZoneId);
        });
    }

    public override void SetData(AcademyScheduleRow item)
    {
        row = item;
        levelLabel.Text = ScreenLooks.Localize("UI_Schedule_Level", item.Schedule.OrderInGroup);
        zoneLabel.Text = item.ZoneName;
        scheduleLabel.Text = DataManager.Need<LocalizeEtcData>().GetName(item.Schedule.LocalizeEtcId);
        // May be null. The row then looks locked: dimmed, not clickable, with rank 0 in the reason
        // and without visitors.
        var zone = AcademyZones.Find(item.ZoneId);
        var canAttend = zone?.CanAttend == true;
        widgetsParent.Alpha = canAttend ? 1 : Dimmed;
        button.isColliderEnabled = canAttend;
        // Being locked and not being attendable are two things: a zone that is reached but can't
        // be attended is dimmed without the lock.
        isLocked.SetActive(zone?.IsReached != true);
        lockedReason.Text = ScreenLooks.Localize("UI_Academy_Zone_Lock_Text", zone?.UnlockRank ?? 0);
        var visitors = zone?.Visitors ?? [];
        noStudentLabel.SetActive(visitors.Count == 0);
        // With three thumbnails and two visitors the third is hidden. Visitors beyond the last
        // thumbnail aren't shown.
        for (var i = 0; i < thumbnails.Length; i++)
        {
            thumbnails[i].SceneObject.SetActive(i < visitors.Count);
            if (i < visitors.Count)
                thumbnails[i].SetThumbnail(visitors[i].UniqueId, canAttend);
        }
    }
}
