/*
 * Plays a run of story groups by moving currentId through the steps held in continuousGroups.
 * StartScenarioGroupContinuous locks input and reads the groups, Prepare loads what one group
 * shows, and GoTo then puts its first step on the screen. From there AdvanceScenario,
 * AdvanceWithSelection or SkipToEnd carry it on. When no step is left, FinishScenario calls
 * onFinish, which either prepares the next group or closes the run in EndRun. The run number tells
 * late callbacks whether their run is still the current one.
 */
namespace Zorv.App;

/// <summary>
/// Plays stories: groups of steps, one after another. The player's screen shows a step and tells when to go on; this knows
/// which one comes next, what was seen, and what was answered.
/// </summary>
public sealed class ScenarioTask : ITask
{
    /// <summary>No group, or no step.</summary>
    public const long InvalidScenarioId = long.MinValue;

    private const string EffectFolder = "Effect/UI/";

    private readonly Dictionary<long, List<ScenarioScriptInfo>> continuousGroups = [];
    /// <summary>
    /// Indexes of the steps that belong in the log; emptied when a group starts, so the log never
    /// reaches back into the one before.
    /// </summary>
    private readonly HashSet<long> historyIds = [];
    private readonly List<long> selectionLogs = [];
    /// <summary>
    /// The Index of a step, not its position in the list.
    /// </summary>
    private long currentId = InvalidScenarioId;
    /// <summary>
    /// What comes after the group: preparing the next one, or EndRun. Null also tells a preload
    /// still under way that the story was cleared.
    /// </summary>
    private Action? onFinish;
    /// <summary>
    /// The music at the start of the run, which EndRun plays again if ResumeBGM is set.
    /// </summary>
    private BGMExcel? bgmExcel;
    private int run;

    /// <summary>What is only told in passing waits until it can be.</summary>
    public static bool CanPlay => UIManager.IsBuilt(nameof(UIScenarioNew));

    public long CurrentGroupdId { get; private set; } = InvalidScenarioId;

    /// <summary>Whether the music from before goes on after the story.</summary>
    public bool ResumeBGM { get; set; } = true;

    public bool UnloadOnRelease { get; set; } = true;

    private List<ScenarioScriptInfo>? CurrentGroups => continuousGroups.GetValueOrDefault(CurrentGroupdId);

    /// <summary>What is shown.</summary>
    public ScenarioScriptInfo? CurrentScenario => CurrentGroups?.Find(step => step.Index == currentId);

    private bool IsFirstScenario => CurrentGroups is [var first, ..] && first.Index == currentId;

    /// <summary>The steps seen so far, with the one that is shown.</summary>
    public int GetSkipPointScriptCount => (CurrentGroups?.FindIndex(step => step.Index == currentId) ?? -1) + 1;

    public void Initialize() => Clear();

    public void Release()
    {
        Clear();
        // The story's state is cleared either way; a run started with false leaves tables, media
        // and assets loaded.
        if (!UnloadOnRelease)
            return;
        TableService.ClearCache();
        MediaService.ClearMediaResources();
        AssetLoader.UnloadUnused();
    }

    public void Clear()
    {
        CurrentGroupdId = InvalidScenarioId;
        currentId = InvalidScenarioId;
        // Dropped without being called: whoever waits for the end of the story hears nothing.
        onFinish = null;
        continuousGroups.Clear();
        historyIds.Clear();
        selectionLogs.Clear();
        // A screen that another task has taken over is left alone.
        if (UIManager.IsAlive && UIManager.Instance.Get<UIScenarioNew>() is UIScenarioNew screen && screen != null && screen.Task == this)
            screen.Clear();
    }

    // A run of groups.

    public void StartContentsScenario(ContentsScenarioExcel row, Action? finish, bool unloadOnRelease) =>
        StartScenarioGroupContinuous(row.GetScenarioGroupIdArray(), finish, 0, unloadOnRelease);

    /// <summary>
    /// An event tells a story once, whatever run of the event the player met it in. `next` comes behind it, and at once when there is
    /// nothing to tell.
    /// </summary>
    public static void TellOnce(long eventContentId, long[]? groups, Action next, bool resumesMusic = true)
    {
        var histories = ZorvAccount.Instance.ScenarioHistory;
        // Only the first group decides. Null, an empty array, a first id of 0 (as in [0, 7]) or a
        // first group already in the history all lead straight to `next`.
        if (groups is not [not 0 and var first, ..] || histories.AnyEventGroupHistoryDB(eventContentId, first))
        {
            next();
            return;
        }
        var stories = TaskManager.Instance.GetOrAddTask<ScenarioTask>();
        stories.ResumeBGM = resumesMusic;
        stories.StartScenarioGroupContinuous(groups, () =>
        {
            UIManager.Instance.Close<UIScenarioNew>();
            // Noted only once the run has ended, so a story that was cleared midway can be told
            // again. It comes before `next`, which may ask the history.
            histories.SyncEventGroupHistoryDB(eventContentId, first);
            next();
        }, 0, true);
    }

    /// <summary>`finish` comes once, after the last group, whatever of them can be played.</summary>
    public void StartScenarioGroupContinuous(long[] groupIds, Action? finish, int index, bool unloadOnRelease)
    {
        // Raised before anything else, so that callbacks of an earlier run see they are out of
        // date.
        run++;
        UnloadOnRelease = unloadOnRelease;
        SoundManager.Instance.StopDialogVoice();
        if (index >= groupIds.Length)
        {
            finish?.Invoke();
            TaskManager.Instance.RemoveTask<ScenarioTask>();
            return;
        }
        // Given back by the screen, as soon as it shows a step.
        UIManager.CanInputLayer[InputLayer.UIOpen] = false;
        UIManager.Instance.SetScreenVisibility(false);
        // Has to be read before the first step, which may start music of its own.
        bgmExcel = BGMPlayer.Instance.CurBGMExcel;
        continuousGroups.Clear();
        // A repeated id shares one list but still plays each time: [5, 5, 6] gives two lists and
        // three groups. An unknown group becomes an empty list, which ends as soon as it starts.
        foreach (var id in groupIds.Distinct())
            continuousGroups[id] = [.. DataManager.Need<ScenarioData>().GetScenarioGroup(id) ?? []];
        Prepare(groupIds, index, finish);
    }

    /// <summary>One step as an example, on the stage that those before it have set.</summary>
    internal void ShowAlone(List<ScenarioScriptInfo> group, int at, UIScenarioNew screen)
    {
        // Sets the state by hand instead of through GoTo, so the step's music and sound don't
        // start and it isn't logged.
        continuousGroups[group[at].GroupId] = group;
        CurrentGroupdId = group[at].GroupId;
        currentId = group[at].Index;
        onFinish = () => EndRun(null);
        Show(screen);
    }

    private void Prepare(long[] groupIds, int index, Action? finish)
    {
        // Locked anew for each group, because the screen gave input back when it showed a step of
        // the last one.
        UIManager.CanInputLayer[InputLayer.UIOpen] = false;
        var isLast = index + 1 >= groupIds.Length;
        // With three groups, index 0 leads to 1 and 1 to 2; index 2 is the last and leads to
        // EndRun with the caller's `finish`.
        onFinish = isLast ? () => EndRun(finish) : () => Prepare(groupIds, index + 1, finish);
        var started = run;
        PreloadResources(continuousGroups[groupIds[index]], () =>
        {
            // Loading may end after another run has begun, which the number shows, or after Clear,
            // which leaves onFinish null.
            if (run == started && onFinish != null)
                StartScenarioGroup(groupIds[index]);
        });
    }

    private static void PreloadResources(List<ScenarioScriptInfo> steps, Action callback)
    {
        var stories = DataManager.Need<ScenarioData>();
        // A set, so an address that several steps share is loaded and counted once.
        var addresses = new HashSet<string>();
        foreach (var step in steps)
        {
            addresses.UnionWith(step.ControlInfoTable.Values.Select(static entry => entry.SpineCharacterPrefab)
                .Where(static address => address != ""));
            if (stories.TryGetBgEffectExcel(step.BGEffect, out var behind) && behind.Effect != "")
                addresses.Add($"{EffectFolder}BGFX/UI_FX_{behind.Effect}");
            if (step.PosEffectInfo is ScenarioPositionEfffectInfo placed && stories.TryGetEffectExcel(placed.EffectHash, out var effect))
                addresses.Add($"{EffectFolder}ScenarioFX/UI_FX_{effect.EffectName}");
            if (stories.TryGetTransition(step.Transition, out var way))
                addresses.UnionWith(new[] { way.TransitionOutResource, way.TransitionInResource }.Where(static address => address != ""));
        }
        // Counted before the first load starts; counting along the way could reach zero early if a
        // load answers at once.
        var left = addresses.Count;
        if (left == 0)
            callback();
        foreach (var address in addresses)
            ResourceService.LoadForPreload<Template>(address, _ =>
            {
                // What was loaded isn't looked at, only that the load reported back; the last one
                // to do so starts the group.
                if (--left == 0)
                    callback();
            });
    }

    private void StartScenarioGroup(long groupId)
    {
        CurrentGroupdId = groupId;
        historyIds.Clear();
        selectionLogs.Clear();
        // An empty group gives null, and GoTo then finishes it at once.
        GoTo(CurrentGroups is [var first, ..] ? first : null);
    }

    // Going on.

    private void GoTo(ScenarioScriptInfo? step)
    {
        if (step == null)
        {
            FinishScenario();
            return;
        }
        // Set before the screen is asked for, since Show finds its step through it.
        currentId = step.Index;
        // 0 leaves the music as it is.
        if (step.BGMId != 0)
            BGMPlayer.Instance.Play(step.BGMId);
        if (step.Sound != "")
            SoundManager.Instance.PlayScenarioSound(step.Sound);
        // Steps with nothing to read stay out of the log.
        if (step.Script != "" || step.IsSelection || step.HasScreenTextLog)
            historyIds.Add(currentId);
        // A screen that is open and active takes the step directly. Otherwise Show runs once it
        // has opened, and if it is refused the group counts as finished, so the run still reaches
        // its end and unlocks input.
        if (UIManager.Instance.IsOpened<UIScenarioNew>()
            && UIManager.Instance.Get<UIScenarioNew>() is { SceneObject.ActiveSelf: true } open)
            Show(open);
        else
            UIManager.Instance.OpenAsync<UIScenarioNew>(null, Show, refused: FinishScenario);
    }

    private void Show(UIScenarioNew screen)
    {
        // The screen may have opened after the story ended or was cleared.
        if (CurrentScenario is not ScenarioScriptInfo step)
            return;
        screen.Task = this;
        screen.StartScenario(step, IsFirstScenario);
    }

    public void AdvanceScenario()
    {
        // Between groups onFinish is already set while no group is shown. Without this check a tap
        // during loading would finish the next group before it began.
        if (CurrentGroupdId != InvalidScenarioId)
            GoTo(FindNext());
    }

    public bool HasNextScenario() => FindNext() != null;

    /// <summary>An answer's own steps, then again what everybody sees.</summary>
    private ScenarioScriptInfo? FindNext()
    {
        if (CurrentScenario is not ScenarioScriptInfo now)
            return null;
        // Say step 3 belongs to answer 1, step 4 to answer 2 and step 5 to group 0: after 3
        // nothing later is in group 1, so 5 follows and 4 is passed over. Find takes the first
        // match, so the list must be in ascending order of Index.
        return CurrentGroups!.Find(step => step.Index > currentId && step.SelectionGroup == now.SelectionGroup)
            ?? CurrentGroups.Find(step => step.Index > currentId && step.SelectionGroup == 0);
    }

    public void AdvanceWithSelection(long selectionGroup)
    {
        if (CurrentGroupdId == InvalidScenarioId)
            return;
        selectionLogs.Add(selectionGroup);
        // Looks only at later steps of the chosen group; if there is none, the group ends.
        GoTo(CurrentGroups?.Find(step => step.Index > currentId && step.SelectionGroup == selectionGroup));
    }

    /// <summary>Only the group that is shown.</summary>
    public void SkipToEnd()
    {
        if (CurrentGroupdId == InvalidScenarioId)
            return;
        // Sent before FinishScenario resets the step that the count is taken from. With the fourth
        // step of the list on show, it is 4.
        NetworkTaskManager.Send(new ScenarioSkipNetworkTask { Id = CurrentGroupdId, SkipPointCount = GetSkipPointScriptCount });
        UIManager.Instance.Get<UIScenarioNew>()?.OnSkip();
        // Groups still to come in the run are played as usual.
        FinishScenario();
    }

    private void FinishScenario()
    {
        if (UIManager.Instance.Get<UIScenarioNew>() is UIScenarioNew screen && screen != null)
            screen.Clear();
        if (UIManager.Instance.IsOpened<UIVideoPlay>())
            UIManager.Instance.Close<UIVideoPlay>();
        // Taken out before the reset, because calling it may run Prepare, which sets onFinish for
        // the next group; clearing afterwards would lose that.
        var finish = onFinish;
        CurrentGroupdId = InvalidScenarioId;
        currentId = InvalidScenarioId;
        onFinish = null;
        SoundManager.Instance.StopScenarioSounds();
        finish?.Invoke();
    }

    private void EndRun(Action? finish)
    {
        var ended = run;
        // Even if `finish` throws, input and visibility come back.
        try
        {
            finish?.Invoke();
        }
        finally
        {
            // What follows may have begun another story.
            if (run == ended)
            {
                UIManager.CanInputLayer[InputLayer.UIOpen] = true;
                UIManager.Instance.SetScreenVisibility(true);
                UIManager.Instance.Close<UIScenarioNew>();
                if (ResumeBGM)
                    BGMPlayer.Instance.Play(bgmExcel, 0, false);
                TaskManager.Instance.RemoveTask<ScenarioTask>();
            }
        }
    }

    // The log.

    /// <summary>Newest first, without the question that is still open.</summary>
    public List<ScenarioScriptInfo> GetScenarioScriptInfosForLog()
    {
        List<ScenarioScriptInfo> seen = [.. CurrentGroups?.Where(step => historyIds.Contains(step.Index)) ?? []];
        // The open question is the last one seen and still the current step; once answered, it
        // stays in the log.
        if (seen is [.., { IsSelection: true, Index: var last }] && last == currentId)
            seen.RemoveAt(seen.Count - 1);
        seen.Reverse();
        return seen;
    }

    /// <summary>
    /// Knows only the answers given in the current group, since each group starts with an empty
    /// list.
    /// </summary>
    public bool HasGroupSelected(long groupId) => selectionLogs.Contains(groupId);
}
