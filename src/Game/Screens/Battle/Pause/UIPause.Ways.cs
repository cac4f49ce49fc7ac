/*
 * Carries out giving up and retrying from the pause menu, each after a confirming popup. Giving up
 * sends an input to the battle logic, then closes the menu and the battle screen. A retry goes by
 * battle type: some types have a retry call of their own, some simply restart, and the rest first
 * ask the server whether the saved entry is still valid. Those paths end in Leave, which closes
 * the menu and unloads the battle before the next step begins.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>Once more from the beginning, or out.</summary>
public sealed partial class UIPause
{
    // Giving up: the team lies down, and the battle ends as a lost one.

    public void OnClickExit() => UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
        popup.InitializeOkCancelWithKey("POPUP_TITLE_NOTICE", exitMessageKey, "UI_PAUSE_BUTTON_GIVEUP",
            "UI_ACCOUNTSTUDENTPOPUP_BUTTON_CANCLE", GiveUp, null));

    private void GiveUp()
    {
        // The battle is looked up when the popup is answered, not when it was opened; if it is
        // gone, nothing happens and the menu stays.
        if (Flow is not { Handler: BattleSceneHandler handler, Battle: Battle battle })
            return;
        handler.LogicComponent.Enter(static input => input.GiveUp());
        // Settled before the menu closes; the tutorial is told afterwards.
        var isLesson = Tutorial is { IsTutorialState: true } && battle.BattleType == BattleTypes.TutorialAdventure;
        OnBack();
        if (isLesson)
            Tutorial!.SetTutorialStageGiveUp();
        UIManager.Instance.Close<UIBattle>();
    }

    // Once more.

    public void OnClickRetry() => UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
        popup.InitializeOkCancelWithKey("POPUP_TITLE_NOTICE", "UI_PAUSE_BUTTON_RETRY", "BUTTON_OK", "BUTTON_CANCEL",
            () => TaskManager.Instance.StartRoutine(CoRetry()), null));

    private IEnumerator CoRetry()
    {
        // Yields once before the battle is looked up; if there is none by then, the retry is
        // dropped.
        yield return null;
        if (Battle is not Battle battle)
            yield break;
        if (battle.BattleType == BattleTypes.TutorialAdventure && Tutorial is { IsTutorialState: true } lessons)
            lessons.TutorialStartID = 0;
        var account = ZorvAccount.Instance;
        switch (battle.BattleType)
        {
            case BattleTypes.SingleRaid or BattleTypes.MultiRaid or BattleTypes.PracticeRaid or BattleTypes.EliminateRaid:
                Leave(account.PlayingRaidObject.RaidRetry);
                break;
            case BattleTypes.TimeAttack:
                Leave(account.TimeAttackObject.TimeAttackRetry);
                break;
            case BattleTypes.Conquest:
                Leave(account.ConquestContentObject.ConquestBattleRetry);
                break;
            // With an account server id other than 0 the world raid uses its own retry; with 0 the
            // guard fails and the next case restarts the battle directly.
            case BattleTypes.WorldRaid when AssetHost.AccountServerId() != 0:
                Leave(account.WorldRaidObject.WorldRaidRetry);
                break;
            // Without an account no server knows of the battle.
            case BattleTypes.ScenarioMode or BattleTypes.WorldRaid:
            // Takes any type not matched above when the id is 0. Raids, time attack and conquest
            // never get this far, so they use their own calls even then.
            case var _ when AssetHost.AccountServerId() == 0:
                Leave(Flow!.Retry);
                break;
            default:
                AskServer(battle);
                break;
        }
    }

    /// <summary>The menu stays until the answer is there: whatever goes wrong, the player still has it.</summary>
    private void AskServer(Battle battle)
    {
        // Three states: true for a valid entry, false for an ended one, null for no usable answer.
        // Null leads to no action at all.
        bool? isOpen = null;
        // Attached before the request goes out, and detached in its callback before anything else,
        // so an early return there leaves no listener behind.
        MessagingSystem.Instance.AttachListener<ContentSaveGetResponseMessage>(Hear);
        NetworkTaskManager.Request(new ContentSaveGetNetworkTask(), _ =>
        {
            MessagingSystem.Instance.DetachListener<ContentSaveGetResponseMessage>(Hear);
            // The answer may come after the menu is gone or another battle has begun; it is then
            // ignored.
            if (this == null || Battle != battle)
                return;
            if (isOpen == true)
                Leave(Flow!.Retry);
            else if (isOpen == false)
                TellInvalid(battle.StageId, battle.BattleType);
        });

        bool Hear(BaseMessage message)
        {
            // An answer with an error gives null and not false, so a failed request is not
            // mistaken for an ended entry.
            isOpen = message is ContentSaveGetResponseMessage { Error: WebAPIErrorCode.None } answer ? answer.HasValidData : null;
            return true;
        }
    }

    /// <summary>The entry is over, so there is nothing to fight again.</summary>
    private void TellInvalid(long stageId, BattleTypes type) => UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
        popup.InitializeWithKey("POPUP_TITLE_NOTICE", "CampaignStageInvalidSaveData", "BUTTON_OK", () =>
        {
            // Read before Leave unloads the battle, and carried along to the exit.
            var stage = CampaignTask.ActivatedTask?.StageInfo;
            Leave(() => BattleExit.ToMode(type, stageId, stage), forRetry: false);
        }));

    /// <summary>The way out outlives the menu.</summary>
    private void Leave(Action next, bool forRetry = true)
    {
        OnBack();
        TaskManager.Instance.StartRoutine(CoLeave(next, forRetry));
    }

    private static IEnumerator CoLeave(Action next, bool forRetry)
    {
        // Static and run by the TaskManager, so it does not need the menu. The next step waits for
        // the unloading, or starts at once if there is no battle task.
        if (Flow is ZorvBattleTask flow)
            yield return TaskManager.Instance.StartRoutine(flow.CoUnloadBattle(forRetry));
        next();
    }
}
