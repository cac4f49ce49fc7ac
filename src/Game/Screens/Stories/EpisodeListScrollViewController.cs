/*
 * Lists the scenario episodes of one chapter and plays what has changed since the last visit.
 * SetData stores four values that identify the list, gathers its ids, cuts them after the first
 * locked one unless they are replays, and adds them in reverse. The same four values are the key
 * of a static dictionary, in which SaveLastEnteredIndex leaves the index that a later SetData
 * scrolls back to. AddOpenSequence queues the clear star before the unlocking.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>A chapter's episodes, the newest first, down from the first one that is still locked.</summary>
public sealed class EpisodeListScrollViewController : ScrollViewController<long>
{
    private const float SpringStrength = 10;

    /// <summary>
    /// Static, so the remembered positions outlive a single controller and are shared between
    /// instances.
    /// </summary>
    private static readonly Dictionary<(ScenarioModeTypes, ScenarioModeReplayTypes, long, long), int> lastEnteredIndexDict = [];

    /// <summary>Below the last episode: the chapter is over, or goes on another day.</summary>
    [Authored] public Label? noMoreLabel;

    public ScenarioModeTypes Type { get; private set; }

    public ScenarioModeReplayTypes ReplayTypes { get; private set; }

    public long VolumeId { get; private set; }

    public long ChapterId { get; private set; }

    private static ScenarioModeData Data => DataManager.Need<ScenarioModeData>();

    private static ZorvAccount Account => ZorvAccount.Instance;

    private IEnumerable<UIScenarioMode_EpisodeUnit> Units =>
        UIElements.Cast<UIScenarioMode_EpisodeUnit>().Where(static unit => unit.SceneObject.ActiveInHierarchy);

    public void SetData(ScenarioModeTypes type, ScenarioModeReplayTypes replayTypes, long volumeId, long chapterId)
    {
        Type = type;
        ReplayTypes = replayTypes;
        VolumeId = volumeId;
        ChapterId = chapterId;
        // On an inactive object only the four values are stored; this call then leaves the rows
        // and the label as they were.
        if (!SceneObject.ActiveInHierarchy)
            return;
        ClearItems();
        var ids = GetModeIdList();
        var shown = type == ScenarioModeTypes.Replay ? ids : UpToLocked(ids);
        // With 1 and 2 cleared and 3 locked, shown is 1, 2, 3 and the rows read 3, 2, 1. The
        // static call returns a reversed sequence, while the list's own Reverse would change shown
        // in place.
        AddItems(Enumerable.Reverse(shown));
        // Equal counts alone are not enough, since the last id may be the locked one or open but
        // not yet cleared. An empty list passes TrueForAll and so counts as over.
        var isOver = shown.Count == ids.Count && (type == ScenarioModeTypes.Replay || ids.TrueForAll(Account.ScenarioHistory.Cleared));
        noMoreLabel?.SceneObject.SetActive(isOver);
        noMoreLabel?.Text = ScreenLooks.Localize(Data.HasHiddenModeId(type, replayTypes, volumeId, chapterId) ? "ScenarioMode_NoMoreYet"
            : "ScenarioMode_NoMore");
        ResetScroll();
        // Done after ResetScroll, so the remembered position is not reset again. A list without an
        // entry stays at its start.
        if (lastEnteredIndexDict.TryGetValue((type, replayTypes, volumeId, chapterId), out var index))
            MoveTo(index, true, SpringStrength, false);
    }

    private static List<long> UpToLocked(List<long> ids)
    {
        var shown = new List<long>();
        foreach (var id in ids)
        {
            // Added before the test, so the first locked episode is still shown as the last of the
            // result. A cleared episode never ends the list, even if it cannot be watched now.
            shown.Add(id);
            if (!Account.ScenarioHistory.Cleared(id) && !Account.CanWatchScenarioMode(Data.GetScenarioMode(id)))
                break;
        }
        return shown;
    }

    /// <summary>Replays of a student or a content are groups; those of an event are its rows.</summary>
    private List<long> GetModeIdList() => (Type, ReplayTypes) switch
    {
        (ScenarioModeTypes.Replay, ScenarioModeReplayTypes.Work) =>
            Account.ScenarioHistory.GetGroupHistoryScenarioIds((ScenarioContentType)VolumeId),
        (ScenarioModeTypes.Replay, ScenarioModeReplayTypes.Favor) => Account.ScenarioHistory.GetFavorHistoryCharacterScenarioIds(VolumeId)
            ?? [],
        (ScenarioModeTypes.Replay, ScenarioModeReplayTypes.Event) =>
            [.. EventRows().OrderBy(static row => row.Order).Select(static row => row.Id)],
        _ => [.. Data.GetModeIds(Type, ReplayTypes, VolumeId, ChapterId) ?? []],
    };

    /// <summary>
    /// Groups for which the event data has no row are left out.
    /// </summary>
    private IEnumerable<EventContentScenarioExcel> EventRows()
    {
        foreach (var group in Account.ScenarioHistory.GetEventGroupHistoryScenarioIds(VolumeId))
            if (DataManager.Need<EventContentData>().TryGetScenarioByGroupId(VolumeId, group, out var row))
                yield return row.Value;
    }

    /// <summary>Lists of the main story begin at their top.</summary>
    public void SaveLastEnteredIndex(int index)
    {
        if (Type != ScenarioModeTypes.Main)
            lastEnteredIndexDict[(Type, ReplayTypes, VolumeId, ChapterId)] = index;
    }

    // What has changed since the last visit.

    public void AddOpenSequence(UISequencer sequencer)
    {
        sequencer.AddTrack(() => StartRoutine(Co_ShowEarningStageClearStar()));
        sequencer.AddTrack(() => StartRoutine(Co_PlayStageUnlocking()));
    }

    private IEnumerator Co_ShowEarningStageClearStar()
    {
        if (Account.ScenarioHistory.LatestClearModeId == 0
            || Units.FirstOrDefault(static unit => unit.stageClearIconPlayer.IsReadyToPlay) is not UIScenarioMode_EpisodeUnit cleared)
            yield break;
        // Reset before the wait, so the star is not played again on the next visit. If no unit was
        // ready, the id is kept for a later try.
        Account.ScenarioHistory.LatestClearModeId = 0;
        yield return new WaitSeconds(cleared.stageClearIconPlayer.Play());
    }

    private IEnumerator Co_PlayStageUnlocking()
    {
        // Fixed as an array before anything plays, so that starting an animation cannot change
        // which units are counted.
        var opened = Units.Where(static unit => unit.stageOpenConditionController.NeedDirecting).ToArray();
        // Max calls PlayUnlockAnimation on each unit, which starts them together and gives the
        // longest time: 0.4 and 0.6 seconds wait 0.6. The length check is needed because Max
        // throws on an empty array.
        if (opened.Length > 0)
            yield return new WaitSeconds(opened.Max(static unit => unit.PlayUnlockAnimation()));
    }
}
