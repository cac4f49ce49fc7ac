/*
 * Draws missions as list rows and as a single fixed widget, and handles their claim and shortcut
 * buttons. A row's SetData fills texts, gauge and reward cards, then passes the mission to its
 * UIMissionReceiveButton, which picks between claiming, the way there and a disabled look.
 * FixedMissionWidget does the same for one mission without a shortcut. Both take their gauge value
 * from MissionLook. Rows are reused, so filling one must also switch off what an earlier mission
 * switched on.
 */
using System.Globalization;

namespace Zorv.Screens;

public sealed class UIMissionScrollController : ScrollViewController<MissionContentBase>;

/// <summary>One mission of a list: what is asked, how far it has come, what it gives.</summary>
public sealed class UIMissionScrollElement : ScrollViewElement<MissionContentBase>
{
    /// <summary>
    /// A category that is missing here leaves the sprites in the colour they have.
    /// </summary>
    private static readonly Dictionary<MissionCategory, Color> missionColorTable = new()
    {
        [MissionCategory.Daily] = Styles.ParseColor("3E8FC4"),
        [MissionCategory.DailySudden] = Styles.ParseColor("3E8FC4"),
        [MissionCategory.DailyFixed] = Styles.ParseColor("3E8FC4"),
        [MissionCategory.Weekly] = Styles.ParseColor("4F9A78"),
        [MissionCategory.Achievement] = Styles.ParseColor("E0A02F"),
        [MissionCategory.EventAchievement] = Styles.ParseColor("E0A02F"),
        [MissionCategory.Challenge] = Styles.ParseColor("E8735A"),
        [MissionCategory.MiniGameScore] = Styles.ParseColor("E0A02F"),
        [MissionCategory.MiniGameEvent] = Styles.ParseColor("E8735A"),
    };

    [Bind(Optional = true)] public Label[] systemLabels = [];
    [Bind(Optional = true)] public Label[] categoryLabels = [];
    [Bind(Optional = true)] public Sprite[] categorySprites = [];
    [Bind(Optional = true)] public Label? eventDisplayNumberLabel;
    [Bind(Optional = true)] public Label? guideMissionNameLabel;
    [Bind(Optional = true)] public SceneObject? normalDescriptionRoot;
    [Bind(Optional = true)] public SceneObject? eventDescriptionRoot;
    [Bind(Optional = true)] public SceneObject? guideDescriptionRoot;
    [Bind] public Label numberLabel = null!;
    [Bind(Optional = true)] public Label? endDateLabel;
    [Bind] public UIMissionReceiveButton receiveButton = null!;
    [Bind] public Slider progressGauge = null!;
    [Bind] public UISmallParcelCard[] parcelCards = [];
    [Bind(Optional = true)] public SceneObject? historyWidget;
    [Bind(Optional = true)] public SceneObject? lockedWidget;

    /// <summary>
    /// From this required count on, the label gives a whole percentage, rounded down: 1,999,000 of
    /// 2,000,000 reads 99 %, so 100 % waits for the full count. Below it the progress is capped at
    /// what is required, and 12 of 10 reads 10 / 10.
    /// </summary>
    private const long Millions = 1_000_000;

    public MissionContentBase? mission { get; private set; }

    public override void SetData(MissionContentBase item)
    {
        mission = item;
        // Millions of points are told by their share.
        numberLabel.Text = item.CompleteCount >= Millions ? string.Create(CultureInfo.InvariantCulture,
            $"{MathF.Floor(MissionLook.ShareOf(item) * 100)} %") : string.Create(CultureInfo.InvariantCulture,
            $"{Math.Min(item.CompleteCount, item.CurrentCount)} / {item.CompleteCount}");
        progressGauge.Value = MissionLook.ShareOf(item);
        // The button works out its own state from the mission and keeps it for later clicks.
        receiveButton.Refresh(item);
        Utility.SetActive(historyWidget, item.IsHistory);
        if (item.Category == MissionCategory.GuideMission)
            FillGuideMissionDescription(item);
        else
            FillDescription(item);
        // Cards beyond the rewards are hidden, and rewards beyond the cards are not shown. With
        // two rewards and four cards, the last two cards go dark.
        for (var i = 0; i < parcelCards.Length; i++)
        {
            parcelCards[i].SceneObject.SetActive(i < item.Rewards.Count);
            if (i < item.Rewards.Count)
                parcelCards[i].Init(item.Rewards[i], RewardTag.Default);
        }
    }

    /// <summary>
    /// Sets the same roots as FillDescription, with the opposite values, so a row can pass from one
    /// kind of mission to the other.
    /// </summary>
    private void FillGuideMissionDescription(MissionContentBase item)
    {
        Utility.SetActive(lockedWidget, !item.IsActive);
        Utility.SetActive(normalDescriptionRoot, false);
        Utility.SetActive(eventDescriptionRoot, false);
        Utility.SetActive(endDateLabel, false);
        Utility.SetActive(guideDescriptionRoot, true);
        if (guideMissionNameLabel != null)
            guideMissionNameLabel.Text = item.Description;
    }

    private void FillDescription(MissionContentBase item)
    {
        // The lock is for guide missions; it is cleared here because the row may have shown one
        // before.
        Utility.SetActive(lockedWidget, false);
        foreach (var label in systemLabels)
            label.Text = item.Description;
        if (missionColorTable.TryGetValue(item.Category, out var color))
            foreach (var sprite in categorySprites)
                sprite.Color = color;
        // These two share the tag DAILY. Other categories use their enum name in capitals, so
        // Weekly ends the key with WEEKLY, and renaming a member changes the key that is looked
        // up.
        var isDaily = item.Category is MissionCategory.DailySudden or MissionCategory.DailyFixed;
        foreach (var label in categoryLabels)
            label.Text = ScreenLooks.Localize("UI_MISSION_CONTENT_TAG_" + (isDaily ? "DAILY"
                : item.Category.ToString().ToUpperInvariant()));
        if (eventDisplayNumberLabel != null)
            eventDisplayNumberLabel.Text = string.Create(CultureInfo.InvariantCulture, $"No.{item.DisplayOrder}");
        var isOfEvent = item.IsEventContentMission || item.IsMiniGameMission;
        // This condition and the next are opposites, so one of the two roots is shown. A daily
        // mission of an event takes the normal one.
        Utility.SetActive(eventDescriptionRoot, isOfEvent && item.Category != MissionCategory.Daily);
        Utility.SetActive(normalDescriptionRoot, !isOfEvent || item.Category == MissionCategory.Daily);
        Utility.SetActive(guideDescriptionRoot, false);
        // The greatest possible date stands for no end. Days are compared, not times, so a value
        // at any hour of that last day counts as endless too.
        var hasEnd = !isOfEvent && item.EndDate.Date != DateTime.MaxValue.Date;
        Utility.SetActive(endDateLabel, hasEnd);
        if (hasEnd && endDateLabel != null)
            endDateLabel.Text = item.EndDate.ToString(ScreenLooks.Localize("UI_Mission_EndDate"), CultureInfo.InvariantCulture);
    }
}

/// <summary>
/// ShareOf divides as float to keep the fraction: 5 of 10 gives 0.5, and 12 of 10 is held at 1. A
/// required count of 0 or less would make the division meaningless, so there the Complete flag
/// decides between 0 and 1.
/// </summary>
internal static class MissionLook
{
    /// <summary>0 to 1, whatever the table says.</summary>
    public static float ShareOf(MissionContentBase mission) =>
        mission.CompleteCount > 0 ? Math.Clamp((float)mission.CurrentCount / mission.CompleteCount, 0, 1) : mission.Complete ? 1 : 0;
}

/// <summary>Claims a mission that is done, or leads to where it can be done.</summary>
public sealed class UIMissionReceiveButton : Behaviour
{
    [Bind] public ZorvButton receiveButton = null!;
    [Bind(Optional = true)] public ZorvButton? shortcutButton;
    [Bind] public SceneObject disableObject = null!;
    [Bind(Optional = true)] public Label? disabledButtonLabel;

    /// <summary>
    /// What a click acts on. It is null for a claimed mission and for one that is not a
    /// MissionProgressContent, and both handlers then do nothing.
    /// </summary>
    private MissionProgressContent? progressContent;

    protected override void OnCreate()
    {
        receiveButton.onClick.Add(OnClickReceive);
        shortcutButton?.onClick.Add(OnClickShortcut);
    }

    public void Refresh(MissionContentBase mission)
    {
        // Later lines build on this: a null here also makes isOpen false, which hides both the
        // claim button and the shortcut.
        progressContent = mission.IsHistory ? null : mission as MissionProgressContent;
        var isOpen = progressContent is { IsActive: true };
        // The shortcut is offered while there is still something to do. A prefab without that
        // button counts as having no way, so the disabled look takes its place.
        var hasWay = isOpen && !mission.Complete && mission.HasShortcut && shortcutButton != null;
        if (shortcutButton != null)
            shortcutButton.SceneObject.SetActive(hasWay);
        receiveButton.SceneObject.SetActive(isOpen && mission.Complete);
        // A claimed mission shows the disabled look. An open one shows it when it is neither done
        // nor has a way there. One that is not open shows it unless its LoginCount is negative, in
        // which case none of the three is visible.
        disableObject.SetActive(mission.IsHistory || (isOpen ? !mission.Complete && !hasWay : mission.LoginCount >= 0));
        if (disabledButtonLabel != null)
            disabledButtonLabel.Text = ScreenLooks.Localize(mission.IsHistory ? "UI_MISSION_BUTTON_COMPLETE" : "UI_MISSION_BUTTON_RECEIVE");
    }

    public void OnClickReceive() => progressContent?.RequestMissionReward();

    public void OnClickShortcut()
    {
        // The handler can run before any Refresh or after one that left no progress, so null and a
        // missing shortcut both end here.
        if (progressContent is not { HasShortcut: true } mission)
            return;
        // A click while the tooltip is open closes it. Otherwise a sole shortcut is followed
        // directly, and several are listed in the tooltip, which gets its data before loading and
        // its target through the other callback.
        if (UIManager.Instance.IsOpened<UIPopup_Tooltip>())
            UIManager.Instance.Get<UIPopup_Tooltip>()!.OnBack();
        else if (mission.Shortcuts is [var only])
            UIPopup_Tooltip.ReadWay(only)?.OpenUI();
        else
            UIManager.Instance.OpenAsync<UIPopup_Tooltip>(popup => popup.SetTarget(shortcutButton!.Transform),
                beforeLoading: popup => popup.SetData([.. mission.Shortcuts], shortcutButton!.GetComponent<Widget>()!));
    }
}

/// <summary>The mission that stands there every day.</summary>
public sealed class FixedMissionWidget : Behaviour
{
    [Bind] public Label titleLabel = null!;
    [Bind] public Label countLabel = null!;
    [Bind(Optional = true)] public Label? disabledButtonLabel;
    [Bind] public Slider countSlider = null!;
    [Bind] public ButtonActivator receiveButton = null!;
    [Bind] public UISmallParcelCard parcelCard = null!;
    [Bind(Optional = true)] public SceneObject? shadeWidget;

    private MissionContentBase? fixedMission;

    protected override void OnCreate() => receiveButton.onClick.Add(OnClickReceive);

    /// <summary>
    /// The field is set before the null test, so a hidden widget does not keep an old mission that
    /// could still be claimed.
    /// </summary>
    public void Refresh(MissionContentBase? mission)
    {
        fixedMission = mission;
        SceneObject.SetActive(mission != null);
        if (mission == null)
            return;
        titleLabel.Text = mission.Description;
        // The number is shown uncapped, unlike in the list rows, while the slider stops at full:
        // 12 of 10 reads 12 / 10 beside a full bar.
        countLabel.Text = string.Create(CultureInfo.InvariantCulture, $"{mission.CurrentCount} / {mission.CompleteCount}");
        countSlider.Value = MissionLook.ShareOf(mission);
        receiveButton.IsActive = mission is { Complete: true, IsHistory: false };
        if (shadeWidget != null)
            shadeWidget.SetActive(mission.IsHistory);
        if (disabledButtonLabel != null)
            disabledButtonLabel.Text = ScreenLooks.Localize(mission.IsHistory ? "UI_MISSION_BUTTON_COMPLETE" : "UI_MISSION_BUTTON_RECEIVE");
        // There is one card, so the first reward is shown; a mission without rewards hides it.
        parcelCard.SceneObject.SetActive(mission.Rewards.Count > 0);
        if (mission.Rewards.Count > 0)
            parcelCard.Init(mission.Rewards[0], RewardTag.Default);
    }

    public void OnClickReceive()
    {
        // The pattern covers both a missing mission and one not yet complete; Refresh makes the
        // button inactive for one already claimed.
        if (fixedMission is { Complete: true } mission)
            mission.RequestMissionReward();
    }
}
