using System.Collections;

namespace Zorv.Presentation;

/// <summary>The fight is over. Most results are sent later, by the screens that show them.</summary>
public class EndingSubScene(BattleSceneHandler mainScene) : SubScene
{
    public override BattleSceneHandler MainScene => mainScene;

    /// <summary>What the player has chosen meanwhile is kept.</summary>
    public override void Enter()
    {
        ClientSaveDataRepository.Instance.Get<AutoSkillUse>().Save();
        ClientSaveDataRepository.Instance.Get<GameSpeedSaveData>().Save();
        // Those of a new player's first story are fought before she knows any student.
        if (MainScene.EndType != BattleEndType.None && TaskManager.Instance.GetTask<TutorialTask>() is not { IsTutorialState: true })
            DialogOccasion.RememberBattle(MainScene.EndType == BattleEndType.Clear);
    }

    public override void Advance() => ShowResult();

    protected void ShowResult() => MainScene.BattleState = BattleSceneState.ShowResult;
}

public sealed class PracticeRaidEndingSubScene(BattleSceneHandler mainScene) : EndingSubScene(mainScene)
{
    public override void Enter()
    {
        base.Enter();
        ShowResult();
    }
}

/// <summary>
/// Settles with the server before anything is shown. One that it refuses is never shown as a result: the player reads why and returns to
/// the lobby.
/// </summary>
public abstract class SettledEndingSubScene(BattleSceneHandler mainScene) : EndingSubScene(mainScene)
{
    private bool isRefused, hasOwnResult;

    protected bool IsWin => MainScene.EndType == BattleEndType.Clear;

    protected Battle Battle => MainScene.Battle!;

    public override void Enter()
    {
        base.Enter();
        Send();
    }

    public override void Advance()
    {
    }

    protected abstract void Send();

    protected abstract void OpenLobby();

    /// <summary>False for an error that has a result of its own to be shown.</summary>
    protected virtual bool IsRefusal(ErrorPacket error) => true;

    protected virtual string KeyOf(ErrorPacket error) => $"{error.ErrorCode}";

    protected void Request(SessionTask task)
    {
        // A battle that is only watched has no mode to settle it.
        if (!GameSessionManager.Instance.IsInitialized)
        {
            ShowResult();
            return;
        }
        task.CustomWebAPIErrorAction.Add(ErrorAction);
        NetworkTaskManager.Request(task, state =>
        {
            if (isRefused)
                return;
            if (state != TaskState.Success)
                MainScene.Fail("Nobody knows whether the server has settled the battle");
            else if (task.IsAnswered || hasOwnResult)
                ShowResult();
            // Some refusals are told in the same way everywhere, as that of a season that has ended: the notice leads out of here.
        });
    }

    private bool ErrorAction(ErrorPacket error)
    {
        hasOwnResult = !IsRefusal(error);
        if (hasOwnResult)
            return false;
        isRefused = true;
        UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
            popup.InitializeWithKey(KeyOf(error), () => TaskManager.Instance.StartRoutine(CoExit())));
        return true;
    }

    private IEnumerator CoExit()
    {
        yield return TaskManager.Instance.GetTask<ZorvBattleTask>()!.CoUnloadBattle(false);
        OpenLobby();
    }
}
