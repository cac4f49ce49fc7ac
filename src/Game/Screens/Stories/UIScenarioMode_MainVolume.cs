/*
 * Runs the main story screen, which shows one of two sets of volume units and a chapter list for
 * the chosen volume. Co_Loading syncs the open conditions and then calls Prepare, which sets up
 * the units, picks the part and leaves the selection empty; OnOpened then selects and scrolls to
 * the remembered volume. PartOpenForward says which part is shown, and turning holds the running
 * change between parts. A change locks input and ends in EndTurn, which is also called on opening,
 * closing and disabling. StoryMusic, at the end, derives from the same progress which music the
 * screen asks for.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>
/// The main story: its volumes in two parts, the ordinary ones and the final one, and the chapters of the chosen volume beside them.
/// </summary>
public sealed class UIScenarioMode_MainVolume : UIBase
{
    private const string DefaultOpenAni = "UIAni_Main_Open", LastOpenAni = "UIAni_MainF_Landing_Open", PartAni = "UIAni_MainF_Open";

    [Bind] public ScrollView volumeScroll = null!;
    [Bind] public SceneObject defaultVolumeRoot = null!;
    [Bind] public SceneObject lastVolumeRoot = null!;
    [Bind] public UIScenarioMode_MainChapterList chapterList = null!;

    /// <summary>How much of what the final part asks for is seen; it is shown until that part is open.</summary>
    [Bind] public SceneObject partProgressBar = null!;
    [Bind] public Slider progressBar = null!;
    [Bind] public SceneObject partMax = null!;
    [Bind] public SceneObject completedDisplay = null!;
    [Bind] public ZorvButton openLastButton = null!;
    [Bind] public ZorvButton closeLastButton = null!;
    [Bind] public SceneObject lastOpenNotice = null!;

    /// <summary>
    /// Filled on first use and kept. Inactive units are included, because the root of the part that
    /// isn't shown is switched off.
    /// </summary>
    private UIScenarioMode_MainVolumeUnit[]? defaultVolumes, lastVolumes;
    /// <summary>
    /// Set while a change of parts runs. It blocks a second change and tells EndTurn whether there
    /// is anything to finish.
    /// </summary>
    private Routine? turning;

    /// <summary>The part that is shown is the final one.</summary>
    public bool PartOpenForward { get; private set; }

    private static ZorvAccount Account => ZorvAccount.Instance;

    private static ScenarioModeData Data => DataManager.Need<ScenarioModeData>();

    private static OpenedCondition Seen => ClientSaveDataRepository.Instance.Get<OpenedCondition>();

    /// <summary>A player has logged in.</summary>
    private static bool IsReady => DataManager.Has<ScenarioModeData>() && ClientSaveDataRepository.Instance.Contains<OpenedCondition>();

    private UIScenarioMode_MainVolumeUnit[] DefaultVolumes =>
        defaultVolumes ??= [.. defaultVolumeRoot.GetComponentsInChildren<UIScenarioMode_MainVolumeUnit>(includeInactive: true)];

    private UIScenarioMode_MainVolumeUnit[] LastVolumes =>
        lastVolumes ??= [.. lastVolumeRoot.GetComponentsInChildren<UIScenarioMode_MainVolumeUnit>(includeInactive: true)];

    private UIScenarioMode_MainVolumeUnit[] CurrentVolumes => PartOpenForward ? LastVolumes : DefaultVolumes;

    /// <summary>Where the final part begins; 0 without one.</summary>
    public long LastStartVolumeId => LastVolumes.Select(static unit => unit.VolumeId).DefaultIfEmpty().Min();

    /// <summary>
    /// The first row of the final part's first volume that is marked Open; an empty row when the
    /// volume has no rows or none is open.
    /// </summary>
    private ScenarioModeExcel FirstOfLast =>
        (Data.GetExcels(ScenarioModeTypes.Main, LastStartVolumeId, false) ?? []).FirstOrDefault(static row => row.Open);

    public bool CanWatchLast => FirstOfLast is { IsEmpty: false } first && Account.CanWatchScenarioMode(first);

    private string LastVolumeCheckKey => StoryMusic.CheckKey(LastStartVolumeId);

    /// <summary>
    /// True from the moment the final part can be watched until Co_ShowOpenLast notes the key.
    /// </summary>
    private bool ShouldShowLastVolumeOpenSequence => LastStartVolumeId > 0 && CanWatchLast && !Seen.Contains(LastVolumeCheckKey);

    public override bool ShouldPlayBGM2nd => StoryMusic.IsFinalOpen;

    public override bool ShouldPlayBGM3rd => StoryMusic.IsFinalOver && Account.ScenarioHistory.LastSelectedVolumeId == LastStartVolumeId;

    // Opening.

    public override IEnumerator Co_Loading()
    {
        lastOpenNotice.SetActive(false);
        // Has to finish before Prepare, which asks what can be watched.
        yield return Account.OpenCondition.CheckEventOpenConditionsAndSync();
        if (IsReady)
            Prepare();
        yield return base.Co_Loading();
    }

    private void Prepare()
    {
        foreach (var unit in DefaultVolumes.Concat(LastVolumes))
            unit.Init();
        var selected = Account.ScenarioHistory.LastSelectedVolumeId = DecideLastSelectedVolumeId();
        // Volume ids of the final part are at or above its first one: with 100 as the start, 100
        // and 101 show the final part and 3 the ordinary one.
        ShowPart(LastStartVolumeId > 0 && selected >= LastStartVolumeId);
        if (ChangeUIAni is ClipPlayer player && player[PartOpenForward ? LastOpenAni : DefaultOpenAni] is { Clip: var clip })
            player.Clip = clip;
        // Selecting 0 clears the marks and the chapter list without overwriting
        // LastSelectedVolumeId, which OnOpened selects later.
        OnSelectMainVolume(0);
        SetProgressBar();
    }

    /// <summary>
    /// Where the player stood; else the newest that can be watched. A final part that is about to be announced is left to the announcement.
    /// </summary>
    private long DecideLastSelectedVolumeId()
    {
        var (last, ordinary) = (Account.ScenarioHistory.LastSelectedVolumeId, Watchable(DefaultVolumes));
        // A remembered volume wins, except the first one of the final part while its announcement
        // is due. The newest ordinary volume is taken then, so that the announcement can turn the
        // page.
        if (last != 0)
            return last == LastStartVolumeId && ShouldShowLastVolumeOpenSequence ? ordinary.Max() : last;
        if (!CanWatchLast)
            return ordinary.Max();
        // With the final part watchable and nothing remembered, a cleared final volume or a due
        // announcement leads to the lowest ordinary volume. Otherwise it is the highest watchable
        // one of the final part.
        return Account.ScenarioHistory.IsAllVolumeCleared(ScenarioModeTypes.Main, LastStartVolumeId) || ShouldShowLastVolumeOpenSequence
            ? ordinary.Min() : Watchable(LastVolumes).Max();
    }

    /// <summary>The first volume where none can be watched.</summary>
    private static long[] Watchable(UIScenarioMode_MainVolumeUnit[] units) =>
        [.. units.Where(static unit => unit.CanWatch).Select(static unit => unit.VolumeId).DefaultIfEmpty(units[0].VolumeId)];

    public override void InitOpenSequence()
    {
        base.InitOpenSequence();
        if (!IsReady)
            return;
        // Unlocks are added ahead of the announcement, which turns to the other part and plays
        // that part's unlocks itself.
        Sequencer.AddTrack(() => { StartRoutine(Co_PlayUnlock()); });
        AddShowLastVolumeSequence();
    }

    public override void OnOpened(bool isBack)
    {
        // A part may have been cut off in its turn.
        EndTurn();
        base.OnOpened(isBack);
        if (!IsReady)
            return;
        // On the way back, the final part may have become watchable in the meantime, so the
        // announcement is tried again here.
        if (isBack)
        {
            AddShowLastVolumeSequence();
            if (Sequencer.HasAnyTrack)
                Sequencer.Play();
        }
        OnSelectMainVolume(Account.ScenarioHistory.LastSelectedVolumeId);
        MoveToVolume(Account.ScenarioHistory.LastSelectedVolumeId);
    }

    public override void OnClosed()
    {
        EndTurn();
        base.OnClosed();
    }

    protected override void OnDisable()
    {
        EndTurn();
        base.OnDisable();
    }

    // Choosing a volume.

    public void OnSelectMainVolume(long volumeId)
    {
        chapterList.OnSelectMainVolume(volumeId, LastStartVolumeId > 0 && volumeId >= LastStartVolumeId);
        foreach (var unit in DefaultVolumes.Concat(LastVolumes))
            unit.OnSelectVolume(volumeId);
        // 0 clears the selection on screen but must not wipe the remembered volume.
        if (volumeId != 0)
            Account.ScenarioHistory.LastSelectedVolumeId = volumeId;
    }

    public void MoveToVolume(long volumeId)
    {
        // DeltaToCenter is a distance from the starting position, so the scroll goes back there
        // first. Units within 1 of the middle need no move, and an id outside the shown part
        // leaves the list at its start.
        volumeScroll.ResetPosition();
        if (Array.Find(CurrentVolumes, unit => unit.VolumeId == volumeId) is { DeltaToCenter: < -1 or > 1 } target)
            StartRoutine(CoMove(target.DeltaToCenter));
    }

    private IEnumerator CoMove(float way)
    {
        yield return WaitEndOfFrame.Instance;
        volumeScroll.MoveRelative(new Vector3(way, 0, 0));
        // Pulls the list back if the move went past its bounds, as it can for units near the ends.
        volumeScroll.RestrictWithinBounds(instant: true);
    }

    private void SetProgressBar()
    {
        var first = FirstOfLast;
        // Ids of 0 are left out, as they would count as needed and hold the bar down.
        var needed = first.IsEmpty ? [] : first.GetClearedModeIdArray().Where(static id => id != 0).ToArray();
        // Three of four needed episodes give 0.75. Math.Max keeps an empty list from dividing by
        // zero and gives 0, and the cast keeps the division from dropping the fraction.
        progressBar.Value = needed.Count(Account.ScenarioHistory.Cleared) / (float)Math.Max(1, needed.Length);
        progressBar.Show();
        // The two flags leave one of the three displays on: the bar while locked, partMax while
        // open but unfinished, completedDisplay once it is over.
        var (canWatch, isOver) = (CanWatchLast, Account.ScenarioHistory.IsLastOfMainCleared(LastStartVolumeId));
        partProgressBar.SetActive(!canWatch);
        partMax.SetActive(canWatch && !isOver);
        completedDisplay.SetActive(canWatch && isOver);
    }

    // From one part to the other.

    public void OnClickOpenLast() => PlayPartOpenAnimation(forward: true);

    public void OnClickCloseLast() => PlayPartOpenAnimation(forward: false);

    private void PlayPartOpenAnimation(bool forward)
    {
        // A click is dropped while a change runs or when the wanted part is already shown.
        if (turning != null || PartOpenForward == forward || ChangeUIAni is not ClipPlayer player)
            return;
        // EndTurn gives the input back. Since that depends on turning being set, the lock and the
        // assignment below belong together.
        UIManager.CanInputLayer[InputLayer.UIDirector] = false;
        // Set before the clip plays, because OnChangeListAniEvent reads it to know which part to
        // bring in.
        PartOpenForward = forward;
        player.Play(PartAni);
        turning = StartRoutine(CoTurn(player));
    }

    private IEnumerator CoTurn(ClipPlayer player)
    {
        yield return player.Wait(PartAni);
        EndTurn();
        yield return Co_PlayUnlock();
    }

    /// <summary>However it ends, the player can go on.</summary>
    private void EndTurn()
    {
        if (turning == null)
            return;
        // Cleared first, so that a further call returns at once. CoTurn, OnClosed and OnDisable
        // can all come here for the same change.
        turning = null;
        ChangeUIAni!.Stop();
        Utility.SampleAnimation(ChangeUIAni, PartAni, 1);
        // Repeats what the clip's event does, in case the change was cut off before the event
        // came.
        ShowPart(PartOpenForward);
        UIManager.CanInputLayer[InputLayer.UIDirector] = true;
    }

    private void ShowPart(bool isLast)
    {
        PartOpenForward = isLast;
        defaultVolumeRoot.SetActive(!isLast);
        lastVolumeRoot.SetActive(isLast);
        openLastButton.SceneObject.SetActive(!isLast && LastStartVolumeId > 0);
        closeLastButton.SceneObject.SetActive(isLast);
    }

    /// <summary>The clip calls it when the volumes are out of sight.</summary>
    public void OnChangeListAniEvent()
    {
        // Swaps the roots first, so that CurrentVolumes and the scrolling work on units that are
        // now active. Going forward picks the final part's first volume, going back the highest
        // ordinary one that can be watched.
        ShowPart(PartOpenForward);
        foreach (var unit in CurrentVolumes)
            unit.Init();
        var target = PartOpenForward ? LastStartVolumeId : Watchable(DefaultVolumes).Max();
        OnSelectMainVolume(target);
        MoveToVolume(target);
    }

    // What has opened since the last visit.

    private IEnumerator Co_PlayUnlock()
    {
        PlayBGM();
        var opened = CurrentVolumes.Where(static unit => unit.IsUnlockControllerReadyToPlay).ToArray();
        // The animations start together and the wait lasts as long as the longest: 0.5 and 1.2
        // seconds wait 1.2.
        if (opened.Length > 0)
            yield return new WaitSeconds(opened.Max(static unit => unit.PlayUnlockAnimation()));
    }

    private void AddShowLastVolumeSequence()
    {
        if (ShouldShowLastVolumeOpenSequence)
            Sequencer.AddTrack(() => StartRoutine(Co_ShowOpenLast()));
    }

    /// <summary>Once for each account: noted before it plays.</summary>
    private IEnumerator Co_ShowOpenLast()
    {
        // Noting the key makes ShouldShowLastVolumeOpenSequence false, so a later visit doesn't
        // add the track again.
        Seen.AddOpened(LastVolumeCheckKey);
        lastOpenNotice.SetActive(true);
        var player = lastOpenNotice.GetComponent<ClipPlayer>();
        player?.Play();
        // Without a player or a clip the wait is 0, and the change of parts follows directly.
        yield return new WaitSeconds(player?.Clip?.Length ?? 0);
        lastOpenNotice.SetActive(false);
        PlayPartOpenAnimation(forward: true);
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        Prepare();
    }
}

/// <summary>The story's screens sound different once the final part is open, and once it is over.</summary>
internal static class StoryMusic
{
    public static string CheckKey(long volumeId) => $"ScenarioMainVolumeCheck_{volumeId}";

    /// <summary>
    /// Comes from the data table and not from the screen's units, so the music can be decided
    /// without this screen. 0 means that there is no data or no such volume, and turns both flags
    /// below off.
    /// </summary>
    private static long LastVolume => DataManager.Get<ScenarioModeData>()?.TryGetLofVolumeId(out var id) == true ? id : 0;

    public static bool IsFinalOver => LastVolume != 0 && ZorvAccount.Instance.ScenarioHistory.IsLastOfMainCleared(LastVolume);

    /// <summary>
    /// Needs the key that Co_ShowOpenLast notes, so the music changes with the announcement and not
    /// as soon as the volume can be watched. Once the part is over, IsFinalOver takes its place.
    /// </summary>
    public static bool IsFinalOpen =>
        LastVolume != 0 && !IsFinalOver && ZorvAccount.Instance.CanWatchScenarioModeVolume(ScenarioModeTypes.Main, LastVolume)
        && ClientSaveDataRepository.Instance.Get<OpenedCondition>().Contains(CheckKey(LastVolume));
}
