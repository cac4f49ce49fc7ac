/*
 * Shows the reward increases and the raid, time attack and eliminate raid seasons that are active
 * now. On each opening Current picks the matching notice rows, writes the end time and multiplier
 * into them, and the popup lists them by uniqueId. Each list element turns a row into texts, tags
 * and a shortcut, which EventTargets carries out. The popup closes itself when another screen is
 * put on the stack.
 */
namespace Zorv.Screens;

/// <summary>What pays more than usual today, and which seasons are on.</summary>
public sealed class UIPopup_EventNotice : UIBase
{
    [Bind] public UIEventNoticeScrollViewController EventNoticeScrollView = null!;

    /// <summary>Where a notice has led, it is done with. A way that fails leaves it.</summary>
    protected override void OnCreate()
    {
        base.OnCreate();
        this.Hear<UIOpenMessage>(message =>
        {
            // Screens that do not join the stack leave the notice open.
            if (message.UIBase.IsAddStack)
                UIManager.Instance.Close(this);
        });
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Must come before the rows are added, because each element asks EventTargets.IsOpen which
        // of its buttons to show.
        ZorvAccount.Instance.OpenCondition.Refresh();
        EventNoticeScrollView.ClearItems();
        EventNoticeScrollView.AddItems(Current().OrderBy(static row => row.uniqueId));
        EventNoticeScrollView.ResetScroll();
    }

    /// <summary>
    /// Writes into the rows it finds and yields those same objects. OrderBy reads the whole
    /// sequence before it gives out the first row.
    /// </summary>
    private static IEnumerable<EventNotifyInfo> Current()
    {
        var account = ZorvAccount.Instance;
        var rows = DataManager.Need<EventNotifyData>().GetEventNotifyInfos();
        var now = ServerClock.Now;
        // An increase is listed only if the account has its data and a notice row of an increase
        // type has the same target. Otherwise it is passed over.
        foreach (var target in account.EventInfo.GetActivatedEventRewardIncreaseTypes())
            if (account.EventInfo.GetActivatedEventRewardIncrease(target) is EventRewardIncreaseDB increase
                && rows.Find(row => UIEventNoticeList.IsIncrease(row) && row.EventTargetType == target) is EventNotifyInfo paid)
            {
                paid.Multiplier = increase.Multiplier.ToLong();
                yield return Until(paid, increase.EndDate);
            }
        var raids = DataManager.Need<RaidData>();
        // The account's season state decides whether the row appears; the season table only gives
        // its end. If no open season is found there, the row is still listed, without a time.
        if (account.RaidObject.RaidSeasonType == RaidSeasonType.Open
            && rows.Find(static row => row.EventNotifyType == EventNotifyType.RaidSeasonManager) is EventNotifyInfo raid)
            yield return Until(raid, raids.GetOpenSeasonInfo(ContentType.Raid, now)?.SeasonEnd);
        if (TimeAttackDungeonObject.IsSeasonOpen()
            && rows.Find(static row => row.EventNotifyType == EventNotifyType.TimeAttackDungeonSeasonManage) is EventNotifyInfo race)
            yield return Until(race, DataManager.Need<TimeAttackDungeonData>().GetCurrentSeasonInfo(now)?.EndDate);
        if (account.EliminateRaidObject.RaidSeasonType == RaidSeasonType.Open
            && rows.Find(static row => row.EventNotifyType == EventNotifyType.EliminateRaidSeasonManage) is EventNotifyInfo eliminate)
            yield return Until(eliminate, raids.GetOpenSeasonInfo(ContentType.EliminateRaid, now)?.SeasonEnd);
    }

    private static EventNotifyInfo Until(EventNotifyInfo row, DateTime? end)
    {
        // MaxValue stands for an unknown end, and SetData then leaves the remaining time blank.
        row.EndDate = end ?? DateTime.MaxValue;
        return row;
    }

    public override void SampleLoading()
    {
        SampleAccount.Fill();
        var now = ServerClock.Now;
        // Makes an increase for every notice row of an increase type, so that each of them passes
        // the search in Current.
        ZorvAccount.Instance.EventInfo.SyncEventRewardIncrease([.. DataManager.Need<EventNotifyData>().GetEventNotifyInfos()
            .Where(UIEventNoticeList.IsIncrease).Select(row => new EventRewardIncreaseDB
            {
                EventTargetType = row.EventTargetType,
                Multiplier = new BasisPoint(20000),
                BeginDate = now,
                EndDate = now.AddDays(2.5),
            })]);
    }
}

public sealed class UIEventNoticeScrollViewController : ScrollViewController<EventNotifyInfo>;

public sealed class UIEventNoticeList : ScrollViewElement<EventNotifyInfo>
{
    [Bind] public Picture Icon = null!;
    [Bind] public Label RemainTimeLabel = null!, EventNameLabel = null!, EventInfoLabel = null!;
    [Bind] public SceneObject RewardEventTag = null!, RaidEventTag = null!;
    [Bind] public ZorvButton EnableShortcutButton = null!, DisableShortcutButton = null!;

    /// <summary>
    /// Set again with each row and read only at the click, so an element that is given another row
    /// leads where that row says.
    /// </summary>
    private EventTargetType shortcutType;

    protected override void OnCreate()
    {
        EnableShortcutButton.onClick.Add(Go);
        // The button for locked content calls Go as well, and the check in EventTargets.Enter then
        // stops the player.
        DisableShortcutButton.onClick.Add(Go);
    }

    private void Go() => EventTargets.Enter(shortcutType);

    /// <summary>
    /// Divides the rows in two: increases get the reward tag and a multiplier in their texts, and
    /// all others get the raid tag.
    /// </summary>
    public static bool IsIncrease(EventNotifyInfo row) =>
        row.EventNotifyType is EventNotifyType.RewardIncreaseEvent or EventNotifyType.AccountExpIncreaseEvent;

    public override void SetData(EventNotifyInfo info)
    {
        shortcutType = info.ShortcutEventTargetType;
        UIService.SetUITexture(Icon, info.IconPath, "");
        // A season may have ended since the server last told of it.
        RemainTimeLabel.Text = info.EndDate == DateTime.MaxValue ? ""
            : ScreenLooks.Localize("UI_EventNotify_Remain_Time", UIService.GetRemainTimeText(info.EndDate - ServerClock.Now));
        EventNameLabel.Text = Fill(info.GetEventName());
        EventInfoLabel.Text = Fill(info.GetEventDescription());
        RewardEventTag.SetActive(IsIncrease(info));
        RaidEventTag.SetActive(!IsIncrease(info));
        var isOpen = EventTargets.IsOpen(info.EventTargetType);
        // At most one of the two buttons is visible. A row without a shortcut shows neither,
        // whether or not its content is open.
        EnableShortcutButton.SceneObject.SetActive(info.IsShortcutEnable && isOpen);
        DisableShortcutButton.SceneObject.SetActive(info.IsShortcutEnable && !isOpen);

        // Only increase texts are formatted, so braces in the others stay as they are. With a
        // multiplier of 2, a text such as "x{0}" becomes "x2".
        string Fill(string text) =>
            IsIncrease(info) ? string.Format(System.Globalization.CultureInfo.InvariantCulture, text, info.Multiplier) : text;
    }
}
