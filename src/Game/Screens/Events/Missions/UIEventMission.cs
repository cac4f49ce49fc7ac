/*
 * Lists an event's missions by category, claims their rewards and lets a student comment on them.
 * SetData comes first; loading then prepares the background and the student, and opening sets up
 * the tab strip, whose selection fills the list through TabSwitched. Mission list messages only
 * mark the screen stale, and Update redraws it, while reward messages go through OnRewarded, which
 * shows the reward and redraws at once. Derived screens change the source of the missions, the
 * dialog category and the student's place by overriding the virtual members.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>
/// What an event asks for, by its kind, with a student that rejoices over each thing done. Minigames show theirs on screens derived from it.
/// </summary>
public class UIEventMission : UIBase
{
    [Bind(Optional = true)] public ZorvButton? backButton;
    [Bind(Optional = true)] public SceneObject? emptyBg;
    [Bind(Optional = true)] public Picture? bgTexture;
    [Bind] public UIEventMissionTab tab = null!;
    [Bind] public SceneObject emptyRoot = null!;
    [Bind] public UIMissionScrollController scrollController = null!;
    [Bind] public ButtonActivator receiveAllButtonActivator = null!;
    [Bind] public Label remainDateLabel = null!;
    [Bind(Optional = true)] public Transform? spineOffsetTransform, dialogOffsetTransform;
    [Bind] public FixedMissionWidget fixedMissionWidget = null!;
    [Bind] public ZorvButton skipButton = null!;
    [Bind(Optional = true)] public SpineChatDialogContainerEvent? spineChatContainerEvent;

    /// <summary>
    /// Null until SetData. Loading, opening and Update check for that, but Fixed and the list
    /// refresh read it directly and need it set.
    /// </summary>
    protected EventContentSeasonInfo seasonInfo = null!;

    /// <summary>An answer may be told several times; the list is drawn once a frame.</summary>
    private bool isStale;
    private bool isSkipped;

    /// <summary>Whose missions the screen lists and claims.</summary>
    public virtual EventContentMissionObject EventMissionObject => ZorvAccount.Instance.EventContentMission;

    protected virtual DialogCategory SpineChatDialogCategory => DialogCategory.UIEventMission;

    private ChatDialog? Chat => spineChatContainerEvent == null ? null : spineChatContainerEvent.ChatDialog;

    /// <summary>
    /// Looked up anew on each read, so it follows the mission data. It is null when the event has
    /// no visible mission of this category.
    /// </summary>
    private MissionContentBase? Fixed =>
        EventMissionObject.GetVisibleMissionContents(seasonInfo.EventContentId, MissionCategory.EventFixed).FirstOrDefault();

    protected override void OnCreate()
    {
        base.OnCreate();
        backButton?.onClick.Add(OnBack);
        skipButton.onClick.Add(OnClickSkip);
        // The category is read at the click, so only the missions of the tab then selected are
        // claimed.
        receiveAllButtonActivator.onClick.Add(() =>
            EventMissionObject.RequestMissionMultipleReward(seasonInfo.EventContentId, tab.CurrentCategory));
        // A change of tab goes back to the top of the list, while a redraw after a message keeps
        // the scroll position.
        tab.TabSwitched += _ => ResetScroll();
        this.Hear<MissionListResponseMessage>(_ => isStale = true);
        this.Hear<MiniGameMissionListResponseMessage>(_ => isStale = true);
        this.Hear<MissionRewardResponseMessage>(message => OnRewarded(message.MisisonId, message.ParcelResult));
        this.Hear<MissionMultipleRewardResponseMessage>(message => OnRewarded(message.ParcelResult));
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        // Both start hidden each time the screen is enabled. RefreshFixedMission fills the widget
        // later, and the skip button appears only while the student speaks about the fixed
        // mission.
        fixedMissionWidget.SceneObject.SetActive(false);
        skipButton.SceneObject.SetActive(false);
    }

    /// <summary>The season of the event's missions.</summary>
    public void SetData(EventContentSeasonInfo seasonInfo) => this.seasonInfo = seasonInfo;

    public override IEnumerator Co_Loading()
    {
        if (seasonInfo == null)
        {
            yield return base.Co_Loading();
            yield break;
        }
        // Templates may lack either object, and then the background is left alone. An empty path
        // shows emptyBg instead of the picture; otherwise loading waits until the picture has
        // arrived.
        if (bgTexture != null && emptyBg != null)
        {
            var hasPicture = seasonInfo.MainBgImagePath != "";
            emptyBg.SetActive(!hasPicture);
            bgTexture.SceneObject.SetActive(hasPicture);
            if (hasPicture)
                yield return new Answer(done => bgTexture.Load(seasonInfo.MainBgImagePath, "", _ => done()));
        }
        yield return base.Co_Loading();
        if (spineChatContainerEvent == null)
            yield break;
        // The student has to be set before the offset is looked up, because the lookup uses the
        // container's CharacterId.
        yield return EventStudent.CoFetch(spineChatContainerEvent, SetSpineChatContainerEvent);
        TryGetSpineDialogOffsetExcel(out var place);
        EventStudent.Place(spineOffsetTransform, dialogOffsetTransform, place);
    }

    protected virtual void SetSpineChatContainerEvent() =>
        spineChatContainerEvent?.SetRandomCharacter(seasonInfo, SpineChatDialogCategory);

    protected virtual bool TryGetSpineDialogOffsetExcel(out EventContentSpineDialogOffsetExcel excel) =>
        FindSpineDialogOffset(EventContentType.Mission, out excel);

    /// <summary>
    /// Shared by the derived screens, which pass their own content type. Without a student
    /// container the lookup uses character id 0.
    /// </summary>
    protected bool FindSpineDialogOffset(EventContentType type, out EventContentSpineDialogOffsetExcel excel) =>
        DataManager.Need<EventContentData>().TryGetSpineDialogOffsetExcel(seasonInfo.EventContentId, type,
            spineChatContainerEvent == null ? 0 : spineChatContainerEvent.CharacterId, out excel);

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (seasonInfo == null)
            return;
        // This selects a tab, which raises TabSwitched and so runs ResetScroll. That is why no
        // call here fills the list, and why only the fixed mission is refreshed below.
        tab.Initailize(seasonInfo.EventContentId, this);
        // Worked out once per opening; Update does not count it down.
        remainDateLabel.Text = EventTexts.TimeForMissions(seasonInfo.CloseTime - ServerClock.Now);
        if (spineChatContainerEvent != null)
            spineChatContainerEvent.OnOpened(SpineChatDialogCategory, seasonInfo);
        RefreshFixedMission();
    }

    protected override void Update()
    {
        // Stands before the check so that a new day is noticed even when no message has marked the
        // list stale.
        ZorvAccount.Instance.RenewOnNewDay();
        if (!isStale || seasonInfo == null)
            return;
        // Cleared before the redraw, so a message that arrives during it asks for another one
        // instead of being lost.
        isStale = false;
        RefreshScroll();
        RefreshFixedMission();
    }

    // The list.

    private void RefreshScrollItems()
    {
        // The current list must be rebuilt for the selected category before it is read below. An
        // event without a container counts as having no missions, which shows emptyRoot.
        EventMissionObject.RefreshCurrentMissions(seasonInfo.EventContentId, tab.CurrentCategory);
        var list = EventMissionObject.GetEventContentMissionContainer(seasonInfo.EventContentId)?.CurrentMissionContentList ?? [];
        scrollController.ClearItems();
        emptyRoot.SetActive(list.Count == 0);
        // One mission that is visible, complete and not history is enough. If one mission is
        // complete but history and another is unfinished, the button stays inactive.
        receiveAllButtonActivator.IsActive =
            list.Exists(static mission => mission is { IsVisible: true, Complete: true, IsHistory: false });
        scrollController.AddItems(list);
    }

    /// <summary>The list stays where the player has moved it.</summary>
    protected void RefreshScroll() => RefreshScrollItems();

    private void ResetScroll()
    {
        RefreshScrollItems();
        scrollController.ResetScroll();
    }

    public void RefreshFixedMission() => fixedMissionWidget.Refresh(Fixed);

    // What was claimed.

    /// <summary>The event's standing mission is worth a word of its own.</summary>
    protected void OnRewarded(long missionId, ParcelResultDB? parcelResult)
    {
        // With no fixed mission the comparison is false and the reward is shown at once. The lists
        // below are redrawn either way, without waiting for the student's words.
        if (Fixed?.Id == missionId)
            StartRoutine(CoHandleCompleteDailyFixedMission(parcelResult));
        else
            HandleCompleteMission(parcelResult);
        RefreshScroll();
        RefreshFixedMission();
    }

    /// <summary>
    /// A claim of several missions brings no single id to compare, so it does not wait for the
    /// student, whatever was claimed.
    /// </summary>
    protected void OnRewarded(ParcelResultDB? parcelResult)
    {
        HandleCompleteMission(parcelResult);
        RefreshScroll();
        RefreshFixedMission();
    }

    public void HandleCompleteMission(ParcelResultDB? parcelResult)
    {
        if (spineChatContainerEvent != null)
            spineChatContainerEvent.PlayDialogOnPurchase(SpineChatDialogCategory, DialogCondition.Buy);
        UIMissionSpineCharacter.ShowRewardUI(parcelResult);
    }

    /// <summary>The reward comes after her words, or as soon as the player skips them.</summary>
    public IEnumerator CoHandleCompleteDailyFixedMission(ParcelResultDB? parcelResult)
    {
        // A skip from an earlier claim would otherwise end this wait before it began.
        isSkipped = false;
        if (spineChatContainerEvent != null)
            spineChatContainerEvent.PlayDialogOnPurchase(SpineChatDialogCategory, DialogCondition.Interaction);
        skipButton.SceneObject.SetActive(true);
        // Chat is read again every frame. Without a student, or when no dialog plays, the loop
        // ends at once and the reward follows directly.
        while (!isSkipped && Chat is { IsPlaying: true })
            yield return null;
        skipButton.SceneObject.SetActive(false);
        UIMissionSpineCharacter.ShowRewardUI(parcelResult);
    }

    public void OnClickSkip()
    {
        // Only the flag is set here; the waiting routine sees it on a later frame and shows the
        // reward.
        isSkipped = true;
        skipButton.SceneObject.SetActive(false);
    }

    public override void SampleLoading()
    {
        SampleAccount.Fill();
        if (SampleEvent.Season(EventContentType.Mission) is not EventContentSeasonInfo season)
            return;
        SetData(season);
        SampleEvent.FillMissions(season.EventContentId);
    }
}
