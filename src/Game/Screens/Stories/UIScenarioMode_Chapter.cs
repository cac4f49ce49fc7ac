/*
 * Shows one chapter of the story browser, or one replay collection, with its details, its episode
 * list and the ways to neighbouring chapters. SetData must say what to show before the screen
 * loads. Co_Loading fetches the history that event replays need, OnOpened settles the chapter, and
 * Refresh fills the picture, UIScenarioMode_ChapterDetail and the list from the same four values:
 * type, replay type, volume and chapter. Turning to another chapter changes ChapterId and
 * refreshes. The main story's subclass adds its own volume screen, music rules and a sync of event
 * conditions.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>A chapter, or everything of one kind that can be replayed, and its episodes.</summary>
public class UIScenarioMode_Chapter : UIBase
{
    [Bind] public UIScenarioMode_ChapterDetail detail = null!;
    [Bind] public EpisodeListScrollViewController episodeListController = null!;

    /// <summary>Where the chapter plays, out of focus behind its episodes.</summary>
    [Bind] public Picture place = null!;
    [Bind] public ZorvButton prevButton = null!;
    [Bind] public ZorvButton nextButton = null!;

    private const string UsualPlace = "UIs/01_Common/13_CampaignImage/Card_OfficeDawn";

    public ScenarioModeTypes Type { get; private set; } = ScenarioModeTypes.Sub;

    public ScenarioModeReplayTypes ReplayType { get; private set; }

    public long VolumeId { get; private set; }

    /// <summary>0 until it is chosen, and for replays.</summary>
    public long ChapterId { get; private set; }

    /// <summary>
    /// Overridden for the main story, so that needStackUIs names the matching volume screen below
    /// this one.
    /// </summary>
    protected virtual string VolumeScreen => nameof(UIScenarioMode_Volume);

    public override List<string> needStackUIs => [nameof(UILobby), nameof(UIWork), nameof(UIScenarioMode_ModeSelect), VolumeScreen];

    private static ScenarioModeData Data => DataManager.Need<ScenarioModeData>();

    private static ScenarioHistoryObject History => ZorvAccount.Instance.ScenarioHistory;

    public void SetData(ScenarioModeTypes type, ScenarioModeReplayTypes replayType, long volumeId, long chapterId = 0)
    {
        Type = type;
        ReplayType = replayType;
        VolumeId = volumeId;
        ChapterId = chapterId;
    }

    /// <summary>The stars and locks of the episodes wait until the player has seen what she got.</summary>
    public void AddRewardSequence(List<ParcelInfo> totalParcels, List<ParcelInfo>? displaySequence) =>
        Sequencer.AddTrack(0, () => UIManager.Instance.StartRoutine(UIService.Co_ShowRewardUI(totalParcels, displaySequence)),
            canTouch: true);

    public override IEnumerator Co_Loading()
    {
        // For event replays VolumeId is the event's id, and its history is refilled before the
        // base loading goes on.
        if (Type == ScenarioModeTypes.Replay && ReplayType == ScenarioModeReplayTypes.Event)
            yield return History.CoRefillEventHistory(VolumeId);
        yield return base.Co_Loading();
    }

    /// <summary>The volumes below it know which kind was looked at.</summary>
    protected override IEnumerator CreateStackUI()
    {
        // The base call comes first, since the volume screen can only be found once the stack
        // below exists.
        yield return base.CreateStackUI();
        if (UIManager.Instance.UIStack.Find(static screen => screen is UIScenarioMode_Volume) is UIScenarioMode_Volume volumes)
        {
            volumes.Type = Type;
            volumes.ReplayType = ReplayType;
        }
    }

    public override void InitOpenSequence()
    {
        base.InitOpenSequence();
        AddEpisodeSequence();
    }

    /// <summary>The episodes appear, and the main story leads to the event that the chapter has opened.</summary>
    private void AddEpisodeSequence()
    {
        episodeListController.AddOpenSequence(Sequencer);
        // The lambda reads VolumeId and ChapterId when the track runs, not when it is queued, so a
        // chapter settled after queueing is still the one used.
        if (Type == ScenarioModeTypes.Main)
            Sequencer.AddTrack(() => ZorvAccount.Instance.ContentsShortcut.ShowMovetoEventShortcutPopup(ContentType.ScenarioMode, VolumeId,
                ChapterId));
    }

    public override void OnOpened(bool isBack)
    {
        // Refresh needs a settled ChapterId, so this runs before it.
        InitChapterId();
        base.OnOpened(isBack);
        if (DataManager.Has<ScenarioModeData>())
            Refresh();
    }

    /// <summary>The one that the player has come to.</summary>
    private void InitChapterId()
    {
        // A chapter that is already set is kept, so coming back does not jump elsewhere. Outside
        // replays, 0 is looked up from the cleared episodes.
        if (Type == ScenarioModeTypes.Replay)
            ChapterId = 0;
        else if (ChapterId == 0 && DataManager.Has<ScenarioModeData>())
            ChapterId = Data.GetLastChapterByModeId(Type, VolumeId, History.ClearModeIds);
    }

    public override void Refresh()
    {
        base.Refresh();
        RefreshNavigationButtons();
        UIService.SetUITexture(place,
            Type == ScenarioModeTypes.Replay ? UsualPlace : StoryPictures.PlaceOf(Type, VolumeId, ChapterId), UsualPlace);
        detail.Refresh(Type, ReplayType, VolumeId, ChapterId);
        episodeListController.SetData(Type, ReplayType, VolumeId, ChapterId);
        // While a sequence plays, the tracks must not be added to it again. When it is idle, as
        // after turning to another chapter, they are queued anew and started.
        if (Sequencer.IsPlaying)
            return;
        AddEpisodeSequence();
        Sequencer.Play();
    }

    private void RefreshNavigationButtons()
    {
        // 0 means no such chapter. Replays get 0 for both, which hides both buttons.
        var (prev, next) = Type == ScenarioModeTypes.Replay ? (0, 0)
            : (Data.GetPrevChapterId(Type, VolumeId, ChapterId), Data.GetNextChapterId(Type, VolumeId, ChapterId));
        prevButton.SceneObject.SetActive(prev != 0);
        // The player must also be allowed to watch the next chapter's first episode. Testing for 0
        // first avoids that lookup for a chapter that does not exist.
        nextButton.SceneObject.SetActive(next != 0
            && ZorvAccount.Instance.CanWatchScenarioMode(Data.GetFirstEpisode(Type, VolumeId, next)));
    }

    public void OnClickPrev() => Turn(Data.GetPrevChapterId(Type, VolumeId, ChapterId));

    public void OnClickNext() => Turn(Data.GetNextChapterId(Type, VolumeId, ChapterId));

    private void Turn(long chapterId)
    {
        if (chapterId == 0)
            return;
        ChapterId = chapterId;
        Refresh();
    }

    /// <summary>A drag on the list is meant for the list, whatever its direction.</summary>
    public override void Swipe(SwipeDir swipe)
    {
        if (InterfaceInput.Find(UIManager.Instance.SwipeStart)?.GetComponentInParent<EpisodeListScrollViewController>() != null)
            return;
        // The buttons' visibility decides, so a swipe cannot lead to a chapter for which the
        // button is hidden.
        if (swipe == SwipeDir.Right && prevButton.SceneObject.ActiveInHierarchy)
            OnClickPrev();
        else if (swipe == SwipeDir.Left && nextButton.SceneObject.ActiveInHierarchy)
            OnClickNext();
    }

    public override void OnClosed()
    {
        detail.Clear();
        base.OnClosed();
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        SetData(ScenarioModeTypes.Sub, ScenarioModeReplayTypes.None, 1);
    }
}

public sealed class UIScenarioMode_MainChapter : UIScenarioMode_Chapter
{
    protected override string VolumeScreen => nameof(UIScenarioMode_MainVolume);

    public override bool ShouldPlayBGM2nd => StoryMusic.IsFinalOpen;

    /// <summary>
    /// Only the volume that TryGetLofVolumeId gives qualifies, and only once StoryMusic.IsFinalOver
    /// holds. If it gives none, the answer is false.
    /// </summary>
    public override bool ShouldPlayBGM3rd =>
        StoryMusic.IsFinalOver && DataManager.Need<ScenarioModeData>().TryGetLofVolumeId(out var last) && last == VolumeId;

    public override IEnumerator Co_Loading()
    {
        // The event conditions are synced before the screen is filled, which includes the button
        // of the chapter's event.
        yield return ZorvAccount.Instance.OpenCondition.CheckEventOpenConditionsAndSync();
        yield return base.Co_Loading();
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        SetData(ScenarioModeTypes.Main, ScenarioModeReplayTypes.None, 1);
    }
}

/// <summary>What a chapter is called, and what it is about; for a student's stories, she herself.</summary>
public sealed class UIScenarioMode_ChapterDetail : Behaviour
{
    [Bind] public Label chapterNumberLabel = null!;
    [Bind] public Label chapterTitle = null!;
    [Bind] public Label chapterDescription = null!;
    [Bind] public Picture chapterImage = null!;
    [Bind] public SceneObject clear = null!;

    /// <summary>The event that the chapter belongs to, if any: open or locked.</summary>
    [Bind] public OpenConditionButtonController openConditionControl = null!;
    [Bind] public Picture[] eventContentDisplay = [];
    [Bind] public ZorvButton eventContentButton = null!;
    [Bind] public SceneObject favorObjects = null!;
    [Bind] public SceneObject spineParent = null!;
    [Bind] public Widget renderOrder = null!;

    /// <summary>Behind the student whose memories they are.</summary>
    [Bind] public Picture school = null!;

    /// <summary>
    /// The season of the event shown for the current chapter. Null hides its button and makes
    /// OnClickEvent do nothing.
    /// </summary>
    private EventContentSeasonInfo? seasonInfo;

    protected override void OnCreate() => eventContentButton.onClick.Add(OnClickEvent);

    public void Refresh(ScenarioModeTypes type, ScenarioModeReplayTypes replayType, long volumeId, long chapterId)
    {
        // The meaning of volumeId changes with the kind: a student's id for Favor replays, an
        // event's id for Event replays, a ScenarioContentType for other replays, and a volume for
        // the rest.
        var (isReplay, isFavor) = (type == ScenarioModeTypes.Replay,
            type == ScenarioModeTypes.Replay && replayType == ScenarioModeReplayTypes.Favor);
        chapterNumberLabel.Text = isReplay ? ""
            : ScreenLooks.Localize("ScenarioModeChapterNumber", chapterId);
        chapterTitle.Text = isFavor ? DataManager.Need<LocalizeEtcData>().GetName(Student(volumeId).LocalizeEtcId)
            : UIService.GetScenarioModeChapterTitle(type, replayType, volumeId, chapterId);
        chapterDescription.Text = isFavor ? UIService.GetSchoolNameInCollection(Student(volumeId).School)
            : UIService.GetScenarioModeChapterInfo(type, replayType, volumeId, chapterId);
        ScenarioModeExcel[] episodes = isReplay ? [] : [.. DataManager.Need<ScenarioModeData>().GetExcels(type, volumeId, chapterId) ?? []];
        // TrueForAll holds for an empty array, so the length check keeps replays and chapters
        // without episodes from showing as cleared.
        clear.SetActive(episodes.Length > 0
            && Array.TrueForAll(episodes, static row => ZorvAccount.Instance.ScenarioHistory.Cleared(row.ModeId)));
        // If no episode has an event, Array.Find gives a default row, which ShowEvent recognises
        // by IsEmpty.
        ShowEvent(Array.Find(episodes, static row => row.EventContentId > 0));
        // The old pictures and figure must go before new ones are requested, or Clear would take
        // the new ones with them.
        Clear();
        chapterImage.SceneObject.SetActive(!isFavor);
        favorObjects.SetActive(isFavor);
        // Main, volume 1, chapter 2 asks for the picture Main_Chapter_1_2. A replay that is
        // neither Favor nor Event asks for a name built from its content type.
        if (isFavor)
        {
            UIService.SetCharacterDetailBackgroundTexture(school, Student(volumeId).CollectionBGTexturePath);
            UIService.LoadPortraitSpineCharacterAsync(volumeId, spineParent, renderOrder, static figure => figure?.PlayUIDefaultAnimation(),
                false, false);
        }
        else if (isReplay && replayType == ScenarioModeReplayTypes.Event)
            StoryPictures.SetEvent(chapterImage, volumeId);
        else
            StoryPictures.Set(chapterImage,
                isReplay ? $"Replay_Contents_{(ScenarioContentType)volumeId}_EpisodeSelect" : $"{type}_Chapter_{volumeId}_{chapterId}");
    }

    private void ShowEvent(ScenarioModeExcel row)
    {
        seasonInfo = null;
        if (!row.IsEmpty && DataManager.Need<EventContentData>().TryGetSeasonInfo(row.EventContentId, row.EventContentType, out var season))
        {
            // Land that the main story has opened is played there.
            if (season.EventContentType == EventContentType.Conquest)
                ConquestService.ReplaceConquestSeasonInfoIfMainStoryIsOpened(ref season);
            // Stored after the possible replacement, since the condition checked below is read
            // from it.
            seasonInfo = season;
        }
        openConditionControl.SceneObject.SetActive(seasonInfo != null);
        if (seasonInfo == null)
            return;
        foreach (var picture in eventContentDisplay)
            UIService.SetUITexture(picture, $"{row.EventIconParcelPath}_{GameSetting.Language}", "");
        openConditionControl.SetContentType(seasonInfo.OpenConditionContent);
        openConditionControl.Check(true);
    }

    private void OnClickEvent()
    {
        // Whatever type of season the chapter shows, the lobby is opened from the same event's
        // Stage season. If there is none, the click does nothing.
        if (seasonInfo != null
            && DataManager.Need<EventContentData>().TryGetSeasonInfo(seasonInfo.EventContentId, EventContentType.Stage, out var lobby))
            BannerWays.AfterSpoilerWarning(lobby.EventContentId, () => new EventLobbyUIOpener(lobby).OpenUI());
    }

    private static CharacterExcel Student(long characterId) => DataManager.Need<CharacterData>().GetCharacterData(characterId);

    public void Clear()
    {
        chapterImage.Texture = null;
        school.Texture = null;
        // Counting down keeps the remaining indices valid should a destroyed child leave the list
        // at once.
        for (var i = spineParent.Transform.ChildCount - 1; i >= 0; i--)
            Destroy(spineParent.Transform.GetChild(i).SceneObject);
    }
}
