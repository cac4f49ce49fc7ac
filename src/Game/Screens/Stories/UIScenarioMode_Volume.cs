/*
 * Shows story volumes as cards, page by page, and turns the pages with two animation clips.
 * Opening the screen picks the card set for the current type, collects the volume ids, finds the
 * starting page and fills the cards; coming back from another screen keeps ids and page and only
 * refills them. A turn runs in stages: the click blocks the cards and starts a clip, the clip
 * changes the page and hides the arrows, and its end brings them back. The meetup screen reuses
 * this with its own source of ids.
 */
namespace Zorv.Screens;

/// <summary>The volumes of one kind of story, page by page.</summary>
public class UIScenarioMode_Volume : UIBase
{
    private const string NextAniName = "UIAni_Scenario_VolumeNext", PrevAniName = "UIAni_Scenario_VolumePrev";

    [Bind] public Label title = null!;
    [Bind] public List<UIScenarioMode_VolumeSet> typeVolumes = [];
    [Bind] public ZorvButton nextButton = null!;
    [Bind] public ZorvButton prevButton = null!;
    [Bind] public SceneObject emptyLabel = null!;
    public ClipPlayer pageAnimation = null!;

    private ScenarioModeTypes type;
    private List<long> volumeIds = [];
    private bool initialized;

    /// <summary>The next page is the one that the player has come to.</summary>
    public bool SearchLastVolume { get; set; } = true;

    /// <summary>
    /// Assigning a type, even the same one, asks for a new search of the starting page.
    /// </summary>
    public ScenarioModeTypes Type { get => type; set => (type, SearchLastVolume) = (value, true); }

    public ScenarioModeReplayTypes ReplayType { get; set; }

    public int CurrentPage { get; private set; }

    public int MaxPage { get; private set; }

    public long LastVolumeId { get; private set; }

    private static ScenarioHistoryObject History => ZorvAccount.Instance.ScenarioHistory;

    private static ScenarioModeData Data => DataManager.Need<ScenarioModeData>();

    private UIScenarioMode_VolumeSet? Set => typeVolumes.Find(set => set.Type == Type);

    public int VolumesPerPage => Set?.GetUnitCount(ReplayType) ?? 0;

    private static string LastVolumeKey(ScenarioModeTypes type) => $"Scenario_LastVolume_{type}";

    /// <summary>The page on which this device looked last at such stories.</summary>
    public static void RememberLastVolume(ScenarioModeTypes type, long volumeId) => GameConfig.Instance.Set(LastVolumeKey(type), volumeId);

    /// <summary>For this volume's page.</summary>
    public void SetLastVolumeId(ScenarioModeTypes type, ScenarioModeReplayTypes replayType, long volumeId)
    {
        // The setter of Type turns the search on, so it has to run before the search is turned off
        // below; otherwise the given volume could be overruled.
        Type = type;
        ReplayType = replayType;
        LastVolumeId = volumeId;
        SearchLastVolume = false;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (!DataManager.Has<ScenarioModeData>())
            return;
        // A turn may have been cut off when the screen was left.
        OnAnimationEnd();
        // Coming back shows what has changed on the cards meanwhile without losing the page.
        // OnBack clears the flag, so a visit after that starts anew.
        if (isBack && initialized)
            SetVolumeContents();
        else
            Initialize();
    }

    public override void OnBack()
    {
        if (pageAnimation.IsPlaying())
            return;
        Type = ScenarioModeTypes.None;
        ReplayType = ScenarioModeReplayTypes.None;
        CurrentPage = 0;
        MaxPage = 0;
        initialized = false;
        base.OnBack();
    }

    private void Initialize()
    {
        title.Text = ScreenLooks.Localize($"ScenarioModeTypes_{Type}");
        foreach (var set in typeVolumes)
            set.SceneObject.SetActive(set.Type == Type);
        // These steps build on each other: the page count needs the ids, the cards need the page,
        // and the arrows need both page and page count.
        volumeIds = FindVolumes();
        emptyLabel.SetActive(volumeIds.Count == 0);
        InitPages();
        SetVolumeContents();
        SetActiveButtons(true);
        initialized = true;
    }

    protected virtual List<long> FindVolumes() => (Type, ReplayType) switch
    {
        (ScenarioModeTypes.Replay, ScenarioModeReplayTypes.Event) => History.GetEventHistoryVolumes() ?? [],
        (ScenarioModeTypes.Replay, ScenarioModeReplayTypes.Favor) => History.GetFavorHistoryCharacterVolumes() ?? [],
        (ScenarioModeTypes.Replay, ScenarioModeReplayTypes.Work) => History.GetWorkHistoryVolumes(),
        (ScenarioModeTypes.Replay, _) => [],
        // What can be watched comes first, then what waits, then what has no episode yet.
        _ => [.. (Data.GetVolumeIds(Type, ReplayType) ?? []).OrderBy(RankOf).ThenBy(static id => id)],
    };

    private int RankOf(long volumeId)
    {
        // Only the first open episode counts: 0 when it can be watched, 1 when it can't yet, 2
        // when the volume has no open one.
        var first = (Data.GetExcels(Type, volumeId, false) ?? []).FirstOrDefault(static row => row.Open);
        return first.IsEmpty ? 2 : ZorvAccount.Instance.CanWatchScenarioMode(first) ? 0 : 1;
    }

    private void InitPages()
    {
        var perPage = Math.Max(1, VolumesPerPage);
        // The index of the last page, not the number of pages. With 6 cards a page, 12 volumes
        // give 11 / 6 = 1 and 13 give 12 / 6 = 2; no volumes give 0.
        MaxPage = Math.Max(0, (volumeIds.Count - 1) / perPage);
        // The volume stored on the device counts only once some episode has been cleared; before
        // that, progress decides. Replays skip the search and keep what LastVolumeId holds.
        if (SearchLastVolume && Type != ScenarioModeTypes.Replay)
            LastVolumeId = History.ClearModeIds.Any() && GameConfig.Instance.TryGetValue(LastVolumeKey(Type), out long last) ? last
                : FindLastVolume();
        SearchLastVolume = false;
        // A volume that isn't in the list has index -1, which becomes the first page; index 8 with
        // 6 cards gives page 1.
        CurrentPage = Math.Max(0, volumeIds.IndexOf(LastVolumeId)) / perPage;
    }

    /// <summary>Of the last episode that was cleared before the first one that was not.</summary>
    private long FindLastVolume()
    {
        // With volume 1 cleared and volume 2 begun, the result is 2; with none of 2 cleared, it is
        // still 1. If nothing is cleared it is the first volume, and 0 for an empty list.
        var last = volumeIds.FirstOrDefault();
        foreach (var row in volumeIds.SelectMany(id => Data.GetExcels(Type, id, false) ?? []))
        {
            if (!History.Cleared(row.ModeId))
                break;
            last = row.VolumeId;
        }
        return last;
    }

    private void SetVolumeContents() => Set?.SetData(ReplayType, volumeIds, CurrentPage * VolumesPerPage);

    private void SetActiveButtons(bool active)
    {
        prevButton.SceneObject.SetActive(active && CurrentPage > 0);
        nextButton.SceneObject.SetActive(active && CurrentPage < MaxPage);
    }

    // Turning pages.

    public override void Swipe(SwipeDir swipe)
    {
        // The arrows double as the test for a page in that direction: they are hidden at either
        // end, and from the page change until the clip is over.
        if (swipe == SwipeDir.Right && prevButton.SceneObject.ActiveInHierarchy)
            OnClickPrev();
        else if (swipe == SwipeDir.Left && nextButton.SceneObject.ActiveInHierarchy)
            OnClickNext();
    }

    public void OnClickNext() => Turn(NextAniName);

    public void OnClickPrev() => Turn(PrevAniName);

    private void Turn(string clip)
    {
        // A click during a clip is dropped, so a turn under way isn't started again before its
        // page has changed.
        if (pageAnimation.IsPlaying())
            return;
        Set?.BlockUnitsInput();
        pageAnimation.Play(clip);
    }

    /// <summary>The clips call these: when the old page is out of sight, and at their end.</summary>
    public void OnPageUp() => ShowPage(CurrentPage + 1);

    public void OnPageDown() => ShowPage(CurrentPage - 1);

    private void ShowPage(int page)
    {
        CurrentPage = Math.Clamp(page, 0, MaxPage);
        // The page is remembered by the last volume on it, or by 0 if it has none. With 6 cards
        // and 13 volumes, page 2 takes the volume at index 12.
        LastVolumeId = volumeIds.Skip(CurrentPage * VolumesPerPage).Take(VolumesPerPage).LastOrDefault();
        SetActiveButtons(false);
        SetVolumeContents();
    }

    public void OnAnimationEnd()
    {
        if (pageAnimation.IsPlaying())
        {
            // A turn broken off halfway would leave the page out of place, so it is put into a
            // clip's last frame. The end of the next-page clip serves for both directions.
            pageAnimation.Stop();
            Utility.SampleAnimation(pageAnimation, NextAniName, 1);
        }
        SetActiveButtons(true);
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        Type = ScenarioModeTypes.Sub;
    }
}

/// <summary>The hours that the player has spent with somebody at an event.</summary>
public sealed class UIScenarioMode_EventMeetup : UIScenarioMode_Volume
{
    /// <summary>Of the event's first run.</summary>
    public long EventContentId { get; set; }

    public override void OnOpened(bool isBack)
    {
        // Set at each opening, because OnBack resets both, and before the base call, which chooses
        // cards and ids by them.
        Type = ScenarioModeTypes.Replay;
        ReplayType = ScenarioModeReplayTypes.EventMeetup;
        base.OnOpened(isBack);
    }

    /// <summary>
    /// These are ids of meetups, not of events or students; the card set looks up the student
    /// behind each.
    /// </summary>
    protected override List<long> FindVolumes() => ZorvAccount.Instance.ScenarioHistory.GetEventMeetupHistoryVolumes(EventContentId) ?? [];

    public override void Sample()
    {
        SampleAccount.Fill();
        EventContentId = SampleEvent.Shrine;
        SampleEvent.FillMeetups(EventContentId);
    }
}

/// <summary>The cards of one kind of story.</summary>
public sealed class UIScenarioMode_VolumeSet : Behaviour
{
    [Authored] public ScenarioModeTypes Type;
    [Bind(Optional = true)] public List<UIScenarioMode_VolumeUnit> units = [];
    [Bind(Optional = true)] public List<UIScenarioMode_VolumeUnitFavor> favorUnits = [];

    private static bool IsOfStudents(ScenarioModeReplayTypes type) =>
        type is ScenarioModeReplayTypes.Favor or ScenarioModeReplayTypes.EventMeetup;

    public int GetUnitCount(ScenarioModeReplayTypes replayType) => IsOfStudents(replayType) ? favorUnits.Count : units.Count;

    /// <summary>An event that stands twice in a row is its story, then its meetings, also where a page ends between them.</summary>
    public void SetData(ScenarioModeReplayTypes replayType, List<long> volumeIds, int startIndex)
    {
        var isOfStudents = IsOfStudents(replayType);
        for (var i = 0; i < units.Count; i++)
        {
            units[i].SceneObject.SetActive(!isOfStudents);
            var at = startIndex + i;
            // Places past the end of the list are emptied. Event ids 5, 5, 7 become the story of
            // 5, the meetings of 5 and the story of 7.
            if (isOfStudents || at >= volumeIds.Count)
                units[i].SetEmpty();
            else
                units[i].SetData(Type, replayType == ScenarioModeReplayTypes.Event && at > 0 && volumeIds[at - 1] == volumeIds[at]
                    ? ScenarioModeReplayTypes.EventMeetup : replayType, volumeIds[at]);
        }
        for (var i = 0; i < favorUnits.Count; i++)
        {
            // Beyond the end of the list the id is 0, so a short last page raises no error.
            var id = isOfStudents ? volumeIds.ElementAtOrDefault(startIndex + i) : 0;
            if (replayType != ScenarioModeReplayTypes.EventMeetup)
                favorUnits[i].SetData(id);
            else
                favorUnits[i].SetMeetup(DataManager.Need<EventContentData>().TryGetMeetupData(id, out var meetup) ? meetup : null);
            favorUnits[i].SceneObject.SetActive(isOfStudents && favorUnits[i].active.ActiveSelf);
        }
        // Those that are there stand in the middle, also when all fit into one row.
        foreach (var row in favorUnits.GroupBy(static unit => unit.Transform.Parent!))
        {
            row.Key.SceneObject.SetActive(row.Any(static unit => unit.SceneObject.ActiveSelf));
            Center(row.Key);
        }
        // The rows come first, so that those without cards are already switched off when the
        // object that holds them is arranged.
        if (favorUnits.Count > 0)
            Center(favorUnits[0].Transform.Parent!.Parent!);
    }

    private static void Center(Transform cards)
    {
        if (cards.SceneObject.GetComponent<Flow>() is not Flow flow)
            return;
        flow.HidesInactive = true;
        flow.Arrange();
    }

    public void BlockUnitsInput()
    {
        // Nothing here lifts the block again; filling a card with a volume or a known student
        // does.
        foreach (var unit in units)
            unit.BlockInput();
        foreach (var unit in favorUnits)
            unit.BlockInput();
    }
}
