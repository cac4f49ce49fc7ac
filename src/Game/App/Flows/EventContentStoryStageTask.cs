/*
 * Runs an event stage that consists only of scenarios, from the entry request to the reward
 * screen. StartEventContentStoryStage asks the server for entry and then has
 * StartStoryStageScenarioGroups start the CoTell routine, which plays the scenario groups in order
 * and sends the result request. The result is not read in the routine: it arrives as a message,
 * and TakeResult, attached in Initialize, ends the task and shows level-up and rewards. Where no
 * result can follow, the entry callback or the routine removes the task itself.
 */
using System.Collections;

namespace Zorv.App;

/// <summary>A stage of an event that is only told: the server lets the player in, both halves are played, and its rewards are shown.</summary>
public sealed class EventContentStoryStageTask : ITask
{
    /// <summary>
    /// Handle that lets Release stop a running CoTell. The routine clears it before sending the
    /// result, so a removal after that passes null.
    /// </summary>
    private Routine? telling;

    private static ZorvAccount Account => ZorvAccount.Instance;

    public void Initialize() => MessagingSystem.Instance.AttachListener<EventContentStoryStageResultResponseMessage>(TakeResult);

    public void Release()
    {
        if (MessagingSystem.IsAlive)
            MessagingSystem.Instance.DetachListener<EventContentStoryStageResultResponseMessage>(TakeResult);
        if (TaskManager.IsAlive)
            TaskManager.Instance.StopRoutine(telling);
    }

    private static void End() => TaskManager.Instance.RemoveTask<EventContentStoryStageTask>();

    public void StartEventContentStoryStage(long stageUniqueId, long eventContentId) => NetworkTaskManager.Send(
        new EventContentEnterStoryStageNetworkTask { EventContentId = eventContentId, StageUniqueId = stageUniqueId }, call =>
        {
            // The order of the two tests matters: the stories start only after an answered entry.
            // An unanswered entry and a stage without stories both end the task.
            if (!call.IsAnswered || !StartStoryStageScenarioGroups(stageUniqueId))
                End();
        });

    /// <summary>False when there is nothing to tell.</summary>
    public bool StartStoryStageScenarioGroups(long stageUniqueId)
    {
        if (!DataManager.Need<EventContentData>().TryGetStageInfo(stageUniqueId, out var stage))
            return false;
        // OfType drops a null group and Where an empty one, so a stage with only a clear scenario
        // gives one half. CoTell relies on this when it reads half[0].
        var halves = new[] { stage.EnterScenarioID, stage.ClearScenarioID }.OfType<long[]>().Where(static half => half.Length > 0).ToArray();
        if (halves.Length == 0)
            return false;
        telling = TaskManager.Instance.StartRoutine(CoTell(stage, halves));
        return true;
    }

    private IEnumerator CoTell(EventContentStageInfo stage, long[][] halves)
    {
        foreach (var half in halves)
        {
            yield return new Answer(done => CampaignTask.Tell(half, done));
            // A missing event record gives null, which also differs from true, so the history is
            // written then as well. Once the stage counts as cleared, a replay writes nothing.
            if (Account.EventContentInfo[stage.EventContentId]?.IsClearedEver(stage.UniqueId) != true)
                Account.ScenarioHistory.SyncEventGroupHistoryDB(stage.EventContentId, half[0]);
            // The player of the first half clears itself away.
            yield return new WaitWhile(static () => TaskManager.Instance.HasTask<ScenarioTask>());
        }
        telling = null;
        var result = NetworkTaskManager.Send(
            new EventContentStoryStageResultNetworkTask { EventContentId = stage.EventContentId, StageUniqueId = stage.UniqueId });
        yield return result;
        if (!result.IsAnswered)
            End();
    }

    private bool TakeResult(BaseMessage message)
    {
        End();
        if (message is not EventContentStoryStageResultResponseMessage result)
            return false;
        // A new student introduces herself on a screen of her own, behind which the lobby opens anew.
        if (result.DisplaySequence?.Exists(static parcel => parcel.Key.Type == ParcelType.Character) != true)
            EventLobbyUIOpener.Opened?.RefreshContent();
        // The rewards wait for the level-up popup to finish. If the popup can't open, `refused`
        // shows them directly, so they aren't lost.
        if (result.IsLevelUp)
            UIManager.Instance.OpenAsync<UILevelUpPopup>(popup =>
                popup.Initialize(Account.AccountInfo.Level, true, () => ShowRewards(result)), refused: () => ShowRewards(result));
        else
            ShowRewards(result);
        return true;
    }

    private static void ShowRewards(EventContentStoryStageResultResponseMessage result) =>
        UIService.ShowRewardUI(result.Rewards, result.DisplaySequence, () =>
        {
            if (result.AddedCollectionInfo is EventContentCollectionInfo picture && !UIManager.Instance.IsOpened<UISpecialOperationLobby>())
                UIManager.Instance.OpenAsync<UIEventCGObjectPopup>(popup => popup.SetData(picture, null));
        });
}
