/*
 * Shows a zone's schedule before it is started, with its rewards, visiting students and cost, and
 * holds the displays for tickets and event points. SetData stores the ids and calls Show, which
 * fills the labels and RewardList; the list is drawn later by ShowRewards, when the popup opens or
 * a new day arrives. The event popup reuses Show but replaces the table lookup, the cost display
 * and the start button, and adds a batch count. UIAcademyOperationInfo asks the server for fresh
 * data when the day has changed and then sends AcademyNewDayMessage, on which an existing popup
 * rebuilds itself.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>What is done in a zone today, with which students, what it brings and what it costs.</summary>
public class UIAcademyScheduleInfoPopup : UIBase
{
    [Bind] public Label levelLabel = null!;
    [Bind] public Label nameLabel = null!;
    [Bind] public Label desriptionLabel = null!;
    [Bind] public ZorvButton startSchedulebutton = null!;
    [Bind] public UIAdmissionDisplay admissionDisplay = null!;
    [Bind] public UISmallParcelList rewards = null!;
    [Bind] public UIAcademyStudentThumbnail[] students = [];
    [Bind] public SceneObject noStudentLabel = null!;

    public long ScheduleId { get; protected set; }

    public long ZoneId { get; protected set; }

    /// <summary>
    /// Filled by Show and drawn by ShowRewards. Refilling it changes nothing on screen until
    /// ShowRewards runs again.
    /// </summary>
    protected List<ParcelInfo> RewardList { get; } = [];

    protected static AcademyData Data => DataManager.Need<AcademyData>();

    protected override void OnCreate()
    {
        base.OnCreate();
        startSchedulebutton.onClick.Add(OnClickStartButton);
        this.Hear<CurrencyUpdateMessage>(_ => RefreshAdmission());
        // The popup may already be open when the day changes, so OnOpened will not draw the new
        // list and ShowRewards has to be called here. SetData is virtual, so the event popup
        // reloads from its own table through this same handler.
        this.Hear<AcademyNewDayMessage>(_ =>
        {
            SetData(ScheduleId, ZoneId);
            ShowRewards();
        });
    }

    public virtual void SetData(long scheduleId, long zoneId)
    {
        // Both ids are kept before the lookup because the new-day handler and the start button
        // read them later.
        ScheduleId = scheduleId;
        ZoneId = zoneId;
        if (Data.TryGetScheduleData(scheduleId, out var schedule))
            Show(schedule!, AcademyZones.Find(zoneId)?.Visitors ?? []);
        RefreshAdmission();
    }

    protected void Show(AcademyScheduleData schedule, List<VisitingCharacterDB> visitors)
    {
        levelLabel.Text = ScreenLooks.Localize("UI_Schedule_Level", schedule.OrderInGroup);
        var texts = DataManager.Need<LocalizeEtcData>();
        nameLabel.Text = texts.GetName(schedule.LocalizeEtcId);
        desriptionLabel.Text = texts.GetDescription(schedule.LocalizeEtcId);
        // The list lives as long as the popup, so without this Clear a second SetData would append
        // its rewards to the earlier ones.
        RewardList.Clear();
        RewardList.AddRange(ParcelService.Summarize(schedule.Rewards, false) ?? []);
        RewardList.AddRange(ParcelService.Summarize(schedule.DisplayExtraRewards, false) ?? []);
        // Pieces come only of students that the player has.
        if (schedule.SecretStoneAmount > 0)
            foreach (var id in visitors.Select(static visitor => visitor.UniqueId))
                if (ZorvAccount.Instance.CharacterInventory.HasObjectWithSameUniqueId(id) && DataManager.Need<ItemData>().HasData(id))
                    RewardList.Add(new(ParcelType.Item, id, schedule.SecretStoneAmount));
        // The loop runs over the slots, not the visitors: spare slots are hidden, and visitors
        // beyond the last slot are not drawn. With 5 slots and 2 visitors, slots 0 and 1 show and
        // 2 to 4 are switched off.
        for (var i = 0; i < students.Length; i++)
        {
            students[i].SceneObject.SetActive(i < visitors.Count);
            if (i < visitors.Count)
                students[i].SetThumbnail(visitors[i].UniqueId, true);
        }
        noStudentLabel.SetActive(visitors.Count == 0);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        ShowRewards();
    }

    private void ShowRewards()
    {
        // The old entries are removed first, since this runs on opening and again on each new day.
        rewards.ClearItems();
        rewards.SetList(RewardList);
    }

    public virtual void OnClickStartButton()
    {
        // Without a single ticket the ticket shop opens and this popup is not closed, so the
        // player can come back to it after buying.
        if (ZorvAccount.Instance.GetCurrentAssetCount(Data.AcademyEnterParcelInfo) < 1)
        {
            UIShop_Popup_Ap.OpenPopup(ShopCategoryType.AcademyTicket);
            return;
        }
        UIManager.Instance.Close(this);
        ZorvAccount.Instance.AcademyInfo.RequestAttendSchedule(ScheduleId, ZoneId);
    }

    /// <summary>
    /// Kept apart and virtual so that the currency handler registered in OnCreate reaches the event
    /// popup's own count and cost.
    /// </summary>
    protected virtual void RefreshAdmission() => admissionDisplay.SetTicket(1, Data.AcademyEnterParcelInfo, 1);

    public override void Sample()
    {
        // The account and school samples must be filled before SetData, which reads the zone's
        // visitors and the player's students.
        SampleAccount.Fill();
        SampleAcademy.Fill();
        var zone = Data.ZoneData.First(static zone => zone.Id % 4 == 3);
        SetData(zone.Schedules[0].Id, zone.Id);
    }
}

/// <summary>In an event's own place one pays with the event's points, and may go several times at once.</summary>
public sealed class UIAcademyScheduleInfoPopup_event : UIAcademyScheduleInfoPopup
{
    private const float HoldSeconds = 0.5f;

    [Bind] public ButtonActivator plusButton = null!;
    [Bind] public ButtonActivator minusButton = null!;
    [Bind] public Label countLabel = null!;
    /// <summary>
    /// Steps per second while a button is held: at 5 the pause between two steps is 1 / 5 = 0.2
    /// seconds. It must stay above zero, as it is a divisor.
    /// </summary>
    public float batchCountAccumSpeed = 5;

    /// <summary>
    /// Null while no event place is known. The cost is then not drawn and the start button does
    /// nothing.
    /// </summary>
    private ParcelInfo? costParcelInfo;
    private long maxBatchCount, currentBatchCount;
    private Routine? repeating;

    protected override void OnCreate()
    {
        base.OnCreate();
        plusButton.onClick.Add(() => Step(1));
        minusButton.onClick.Add(() => Step(-1));
        // A click steps once through onClick. Hold starts at the press but waits HoldSeconds
        // before its first step, so a short tap is not counted twice.
        plusButton.onPress.Add(() => Hold(plusButton, 1));
        minusButton.onPress.Add(() => Hold(minusButton, -1));
    }

    /// <summary>
    /// Does not call the base version, which would search the school's table; event schedules come
    /// from EventContentData. The ids therefore have to be stored here as well.
    /// </summary>
    public override void SetData(long scheduleId, long zoneId)
    {
        ScheduleId = scheduleId;
        ZoneId = zoneId;
        if (DataManager.Need<EventContentData>().TryGetScheduleData(scheduleId, out var schedule))
            Show(schedule, AcademyZones.Find(zoneId)?.Visitors ?? []);
        RefreshBatchCountByCached();
    }

    /// <summary>Worked out anew from the record: each purchase and each answer tells of itself several times.</summary>
    public void RefreshBatchCountByCached()
    {
        // Reset first, so that when the event place or its row is not found no old cost or limit
        // survives: the count becomes 0 and both buttons go inactive.
        costParcelInfo = null;
        maxBatchCount = 0;
        if (AcademyZones.EventPlace is EventContentLocationDB record
            && DataManager.Need<EventContentData>().TryGetEventContentLocationDataByLocationId(record.LocationId, out var place))
        {
            costParcelInfo = place.ScheduleCost;
            // The smaller of two limits wins. With 10 runs per reset and 4 used, 6 remain; with 35
            // points at 10 each, 35 / 10 gives 3 in whole numbers, so the maximum is 3. Max keeps
            // a record above the limit from giving a negative count, and the Amount test avoids a
            // division by zero.
            maxBatchCount = Math.Max(0, place.LocationResetScheduleCount - record.ScheduleCount);
            if (costParcelInfo is { Key.Type: ParcelType.Item, Amount: > 0 } cost)
                maxBatchCount = Math.Min(maxBatchCount, Owned(cost) / cost.Amount);
        }
        // Each refresh puts the choice back to 1, or to 0 when no run is possible. A currency
        // message therefore also discards a higher count that the player had chosen.
        currentBatchCount = Math.Min(1, maxBatchCount);
        ShowBatchCount();
    }

    protected override void RefreshAdmission() => RefreshBatchCountByCached();

    private static long Owned(ParcelInfo cost) => ZorvAccount.Instance.ItemInventory.GetCountSum(cost.Key.Id);

    private void Step(int way)
    {
        // The lower bound falls to 0 together with the maximum. A fixed bound of 1 would make
        // Math.Clamp throw when maxBatchCount is 0, because its minimum would exceed its maximum.
        currentBatchCount = Math.Clamp(currentBatchCount + way, Math.Min(1, maxBatchCount), maxBatchCount);
        ShowBatchCount();
    }

    private void ShowBatchCount()
    {
        if (costParcelInfo is ParcelInfo cost)
            admissionDisplay.SetCost(Owned(cost), currentBatchCount, cost.Amount, cost, 0);
        countLabel.Text = currentBatchCount.ToString(CultureInfo.InvariantCulture);
        // Plus stops at the maximum and minus at 1. With a maximum of 3, both are active at 2;
        // with a maximum of 0 or 1, neither is.
        plusButton.IsActive = currentBatchCount < maxBatchCount;
        minusButton.IsActive = currentBatchCount > 1;
    }

    private void Hold(ButtonActivator button, int way)
    {
        // One routine is kept for both buttons, so pressing the second ends the repeating of the
        // first and they cannot pull the count both ways.
        StopRoutine(repeating);
        repeating = StartRoutine(CoRepeat(button, way));
    }

    private IEnumerator CoRepeat(ButtonActivator button, int way)
    {
        yield return new WaitSeconds(HoldSeconds);
        // The button is asked again before each step, so repeating ends once it can no longer
        // trigger. Step clamps in any case, so an extra round cannot leave the range.
        while (button.CanTrigger)
        {
            Step(way);
            yield return new WaitSeconds(1 / batchCountAccumSpeed);
        }
    }

    public override void OnClickStartButton()
    {
        if (costParcelInfo is not ParcelInfo cost)
            return;
        // The total price is checked again at the click: 2 runs at 3 points need 6. In the else
        // branch, Max makes a count of 0 name the price of one run instead of an amount of 0.
        if (currentBatchCount > 0 && Owned(cost) >= currentBatchCount * cost.Amount)
            ZorvAccount.Instance.EventContentLocation.RequestEventContentLocationAttedSchedule(ScheduleId, ZoneId, currentBatchCount);
        else
            MissingCost.Tell("UI_MESSAGE_NOT_ENOUGH_CURRENCY", new ParcelInfo(cost.Key, Math.Max(1, currentBatchCount) * cost.Amount));
    }

    /// <summary>As in the school, paid with cakes.</summary>
    public override void Sample()
    {
        SampleAccount.Fill();
        SampleAcademy.Fill();
        var zone = Data.ZoneData.First(static zone => zone.Id % 4 == 3);
        // Calls Show directly, because SetData would look the id up among the event schedules and
        // work out cost and limit from the event record. The values set by hand, 2 of 4, leave
        // both buttons active.
        Show(zone.Schedules[0], AcademyZones.Find(zone.Id)?.Visitors ?? []);
        costParcelInfo = new(ParcelType.Item, 500, 3);
        maxBatchCount = 4;
        currentBatchCount = 2;
        ShowBatchCount();
    }
}

/// <summary>A student's small face: whether the player has her, and whether she was visited.</summary>
public sealed class UIAcademyStudentThumbnail : Behaviour
{
    [Bind] public Picture texture = null!;
    [Bind] public SceneObject BG_Owned = null!;
    [Bind] public SceneObject BG_NotOwned = null!;
    [Bind] public SceneObject Icon_Favor = null!;
    [Bind] public SceneObject Icon_Check = null!;
    [Bind] public SceneObject Dim = null!;
    [Bind] public SceneObject bonus = null!;

    /// <summary>
    /// Ownership picks the background, and with canAttend the icon: an owned student gets the heart
    /// icon if she can attend and the check if not, while one not owned gets neither. Dim follows
    /// canAttend alone.
    /// </summary>
    public void SetThumbnail(long characterId, bool canAttend)
    {
        if (DataManager.Need<CharacterData>().TryGetCharacterData(characterId, out var row))
            UIService.SetCharacterParcelTexture(texture, row.TextureDir, true);
        var isOwned = ZorvAccount.Instance.CharacterInventory.HasObjectWithSameUniqueId(characterId);
        BG_Owned.SetActive(isOwned);
        BG_NotOwned.SetActive(!isOwned);
        Icon_Favor.SetActive(isOwned && canAttend);
        Icon_Check.SetActive(isOwned && !canAttend);
        Dim.SetActive(!canAttend);
        // Thumbnails are reused, so an earlier bonus is cleared here. A caller that wants the
        // bonus must call SetBonus after this method, as the result screen does.
        SetBonus(false);
    }

    /// <summary>The student has enjoyed the schedule more than usual.</summary>
    public void SetBonus(bool show) => bonus.SetActive(show);
}

/// <summary>The school's tickets: what is left today, and when there will be more.</summary>
public sealed class UIAcademyOperationInfo : Behaviour
{
    [Bind] public ZorvButton infoButton = null!;
    [Bind] public Label dayOfWeekLabel = null!;
    [Bind] public Label academyPointLabel = null!;
    [Bind] public Label academyPointInfo = null!;
    [Bind] public SceneObject eventRewardIncreaseRoot = null!;
    [Bind] public Label eventRewardIncreaseInfo = null!;

    protected override void OnCreate()
    {
        infoButton.onClick.Add(static () => UIManager.Instance.OpenAsync<UIAcademyLocationRankInfoPopup>());
        this.Hear<EventRewardIncreaseResponseMessage>(_ => RefreshEventRewardInfo());
        this.Hear<CurrencyUpdateMessage>(_ => RefreshInfo());
    }

    /// <summary>
    /// Starts at 0, so the first Update looks at once; after that about once a second.
    /// </summary>
    private float untilLook;
    private DateTime askedAt;

    protected override void Update()
    {
        untilLook -= Time.Delta;
        if (untilLook > 0)
            return;
        untilLook = 1;
        // Once a day: a refusal must not be repeated every second.
        if (!ZorvAccount.Instance.AcademyInfo.IsOutdated || TimeService.IsSameDay(askedAt, ServerClock.Now))
            return;
        // Noted before sending, not on the answer, so the look one second later already finds the
        // same day and does not send again.
        askedAt = ServerClock.Now;
        NetworkTaskManager.Send<AcademyGetInfoNetworkTask>(done: _ =>
        {
            // This display is refreshed before the message goes out to the other listeners, whose
            // data the answer has just renewed.
            RefreshInfo();
            MessagingSystem.Instance.TriggerMessage(new AcademyNewDayMessage());
        });
    }

    protected override void OnEnable()
    {
        RefreshInfo();
        StartRoutine(CoWatchEvents());
        // Without a session key no request is sent, but the labels and the event watch still
        // start.
        if (ZorvAccount.Instance.AccountInfo.SessionKey != null)
            NetworkTaskManager.Send<EventRewardIncreaseNetworkTask>();
    }

    public void RefreshInfo()
    {
        // Its screen is built before the tables are there.
        if (DataManager.Get<AcademyData>() == null)
            return;
        var school = ZorvAccount.Instance.AcademyInfo;
        dayOfWeekLabel.Text = UIService.GetDayOfWeekString(ServerClock.Now.DayOfWeek);
        academyPointLabel.Text = school.GetCurrencyCurrencyOverDayMax();
        // A null sum means there is no next rank to announce, and the line is left empty.
        academyPointInfo.Text = DataManager.Need<AcademyData>().GetNextLocationRankSum(school.TotalRankSum) is long next
            ? ScreenLooks.Localize("UI_Academy_Ticket_MaxCount_Increase", school.TotalRankSum, next) : "";
    }

    private IEnumerator CoWatchEvents()
    {
        while (true)
        {
            // The remaining time and the end of an event change with the clock and not by a
            // message, so the text is renewed every 60 real seconds.
            RefreshEventRewardInfo();
            yield return new WaitRealSeconds(60);
        }
    }

    private void RefreshEventRewardInfo()
    {
        var increase = ZorvAccount.Instance.EventInfo.GetActivatedEventRewardIncrease(EventTargetType.AcademySchedule);
        eventRewardIncreaseRoot.SetActive(increase != null);
        if (increase != null)
            eventRewardIncreaseInfo.Text = ScreenLooks.Localize("UI_RewardEvent_Academy_Schedule_Detail",
                increase.Multiplier.ToLong(), UIService.GetRemainTimeMessage(increase.EndDate));
    }
}

/// <summary>An event's points, and how often one may still come before its place begins anew.</summary>
public sealed class UIAcademyEventContentOperationInfo : Behaviour
{
    [Bind] public Sprite eventPointIconSprite = null!;
    [Bind] public Label eventPointLabel = null!;
    [Bind] public Label remainScheduleCountLabel = null!;

    public void RefreshInfo(EventContentLocationData place, EventContentLocationDB record)
    {
        // A cost that is not an item leaves the icon and both labels as they were. Otherwise, a
        // limit of 10 with 4 runs used reads "6/10".
        if (place.ScheduleCost is not { Key.Type: ParcelType.Item } cost)
            return;
        UIService.SetItemSprite(eventPointIconSprite, cost.Key.Id);
        eventPointLabel.Text = $"{ZorvAccount.Instance.ItemInventory.GetCountSum(cost.Key.Id)}";
        remainScheduleCountLabel.Text = $"{place.LocationResetScheduleCount - record.ScheduleCount}/{place.LocationResetScheduleCount}";
    }
}
