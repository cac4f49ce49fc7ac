/*
 * Lists the voice lines of one student by kind and plays the chosen one. Initialize collects the
 * entries and has to come before OnOpened, which picks the tab bar that suits them and selects the
 * normal tab; a tab change refills the list. A row that is pressed finds the popup among its
 * parents and calls Play if its entry is unlocked, or else opens a message with the condition.
 * Play keeps a single speaking routine, so a new line replaces the one before.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>What a student can be heard saying, in tabs.</summary>
public sealed class UIPopup_CVCollection : UIBase
{
    /// <summary>With events, and without.</summary>
    [Bind] public IntTabController tabControllerThree = null!, tabControllerTwo = null!;
    [Bind] public UICVCollectionListScrollViewController cvListScrollView = null!;

    private List<CVCollectionInfo> entries = [];
    private Routine? speaking;

    protected override void OnCreate()
    {
        base.OnCreate();
        // Both bars share a handler, because a key means the same in either: the number of a
        // CVCollectionType.
        tabControllerThree.OnChanged += OnTabChanged;
        tabControllerTwo.OnChanged += OnTabChanged;
    }

    public void Initialize(CharacterObject character) => entries = CVCollectionInfo.FindAll(character);

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        var hasEvents = entries.Exists(static entry => entry.CVCollectionType == CVCollectionType.CVEvent);
        // One of the two bars is active at a time; a single event entry is enough for the bar with
        // three tabs.
        tabControllerThree.SceneObject.SetActive(hasEvents);
        tabControllerTwo.SceneObject.SetActive(!hasEvents);
        (hasEvents ? tabControllerThree : tabControllerTwo).SetTab((int)CVCollectionType.CVNormal);
    }

    private void OnTabChanged(bool activated, int key)
    {
        // A tab that is switched off leaves the list alone; the one that is switched on fills it.
        if (!activated)
            return;
        cvListScrollView.ClearItems();
        cvListScrollView.AddItems(entries.Where(entry => (int)entry.CVCollectionType == key).OrderBy(static entry => entry.DisplayOrder));
        cvListScrollView.ResetScroll();
    }

    /// <summary>Only its own voice stops: music that fades goes on.</summary>
    public void Play(CVCollectionInfo entry)
    {
        // The routine is stopped before the voice, or it could go on to its next clip after the
        // silence.
        StopRoutine(speaking);
        SoundManager.Instance.StopDialogVoice();
        speaking = StartRoutine(CoPlay(entry));
    }

    private static IEnumerator CoPlay(CVCollectionInfo entry)
    {
        const float pause = 0.5f;
        foreach (var (clips, seconds) in entry.AudioClipPathList)
        {
            // Stays 0 until a clip has loaded, so a group of several clips that all fail waits for
            // the pause alone.
            var length = 0f;
            for (var i = 0; i < clips.Length; i++)
            {
                var load = new Answer<SoundClip?>(done => AudioService.LoadVoiceClipByFileName(clips[i], done));
                yield return load;
                if (load.Value != null)
                    length = SoundManager.Instance.PlayVoice(load.Value);
                // Clips within a group follow each other without a pause. The last one is waited
                // for below, together with the pause.
                if (i + 1 < clips.Length)
                    yield return new WaitRealSeconds(length);
            }
            // The given seconds count for a single clip only: one clip with 3 seconds waits 3.5,
            // while a group of two whose last clip runs 2 seconds waits 2.5 after that clip
            // starts. A single clip with 0 seconds falls back to its own length.
            yield return new WaitRealSeconds((clips.Length < 2 && seconds > 0 ? seconds : length) + pause);
        }
    }

    public override void OnClosed()
    {
        // The voice belongs to the sound manager and not to this screen, so it has to be stopped
        // here.
        SoundManager.Instance.StopDialogVoice();
        base.OnClosed();
    }

    public override void Sample() => Initialize(SampleAccount.Fill().CharacterInventory.All.First());
}

public sealed class UICVCollectionListScrollViewController : ScrollViewController<CVCollectionInfo>;

public sealed class UICVCollection_Item : ScrollViewElement<CVCollectionInfo>
{
    [Bind] public SceneObject LockObject = null!;

    /// <summary>For what a student tells only to a friend.</summary>
    [Bind] public SceneObject Type1Root = null!;
    [Bind] public Label Type1description = null!, Type1FavorLevel = null!;
    [Bind] public SceneObject Type2Root = null!;
    [Bind] public Label Type2description = null!;
    [Bind] public ZorvButton AudioClipPlayButton = null!;

    private CVCollectionInfo? cvInfo;

    protected override void OnCreate()
    {
        base.OnCreate();
        AudioClipPlayButton.onClick.Add(TryPlayClip);
    }

    public override void SetData(CVCollectionInfo item)
    {
        cvInfo = item;
        var isOfFavor = item.UnlockFavorRank > 0;
        // A rank of 0 means that the line isn't tied to favor, which picks the second layout.
        Type1Root.SetActive(isOfFavor);
        Type2Root.SetActive(!isOfFavor);
        // Both layouts get the text, so it doesn't matter here which of them is visible.
        Type1description.Text = Type2description.Text = ScreenLooks.Localize(item.LocalizeCVGroup);
        Type1FavorLevel.Text = item.UnlockFavorRank.ToString(CultureInfo.InvariantCulture);
        LockObject.SetActive(!item.isUnlocked);
    }

    private void TryPlayClip()
    {
        if (cvInfo is not CVCollectionInfo entry)
            return;
        // A locked entry answers the press with its condition instead of sound.
        if (entry.isUnlocked)
            GetComponentInParent<UIPopup_CVCollection>()?.Play(entry);
        else
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.Initialize(GetUnlockMessageString(entry), null));
    }

    private static string GetUnlockMessageString(CVCollectionInfo entry)
    {
        // The favor rank is looked at first, so an entry that has both a rank and an event names
        // the rank. With neither, the message is empty.
        if (entry.UnlockFavorRank > 0)
            return ScreenLooks.Localize("CV_UNLOCK_FAVORRANK", entry.UnlockFavorRank);
        if (entry.UnlockEventSeason < 1)
            return "";
        // An event that comes each month is remembered under the number that its runs share.
        var season = DataManager.Need<EventContentData>().SeasonInfos.FirstOrDefault(season =>
            season.EventContentType == EventContentType.Stage
            && (season.EventContentId == entry.UnlockEventSeason || season.OriginalEventContentId == entry.UnlockEventSeason))
            is EventContentSeasonInfo found ? ScreenLooks.Localize(found.Name) : "";
        // When no stage season matches the number, either as its own id or as the shared one, the
        // season's name is empty and the scenario's title still appears.
        return ScreenLooks.Localize("CV_UNLOCK_EVENTSCENARIO", season, ScreenLooks.Localize($"ScenarioDigest_Title_{entry.ScenarioGroupId}"));
    }
}
