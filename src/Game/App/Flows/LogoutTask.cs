using System.Collections;

namespace Zorv.App;

/// <summary>Brings the client back to its beginning, from wherever it is: every reaction that ends a session leads here.</summary>
public sealed class LogoutTask : ITask
{
    public void Initialize()
    {
        GameMain.EndPatchDownload = false;
        TouchEffectCreater.Instance.IsOff = false;
        UIManager.Instance.StopAllRoutines();
        TaskManager.Instance.StopAllRoutines();
        UIPatchDownload.StopInGame();
        TaskManager.Instance.RemoveTask<LoginTask>();
        TaskManager.Instance.StartRoutine(Run());
    }

    public void Release()
    {
    }

    /// <summary>A step that fails would leave the player before locked screens.</summary>
    private static IEnumerator Run()
    {
        using var steps = Steps();
        while (true)
        {
            try
            {
                if (!steps.MoveNext())
                    yield break;
            }
            catch (Exception error)
            {
                Log.Error("The way to the title", error);
                break;
            }
            yield return steps.Current;
        }
        UIManager.Instance.FadeInOrOut(true);
        AssetHost.ForceTouchOn();
        UIManager.Instance.OpenAsync<UIPopup_System>(static popup =>
            popup.InitializeWithKey("POPUP_TITLE_NOTICE", "Logout_Failed", "Logout_Again", AssetHost.Logout));
    }

    private static IEnumerator<object?> Steps()
    {
        IDisposable? hold = null;
        try
        {
            MediaService.ClearMediaResources();
            BGMPlayer.Instance.Stop();
            GameSessionManager.Instance.ClearAllSession();
            // What was announced to this session is announced to the next one anew.
            SessionTask.NotificationFlag = ServerNotificationFlag.None;
            // Callers of the calls that were dropped may just have given it back.
            hold = InputProtecter.Hold(InputLayer.UIOpen);
            if (TaskManager.Instance.GetTask<ZorvBattleTask>() is ZorvBattleTask battle && battle.Handler.Alive())
            {
                // Nothing moves on while it is cleared away.
                battle.Handler.PauseUpdate = true;
                UIManager.Instance.Close<UIBattle>();
                yield return UIManager.Instance.StartRoutine(battle.CoUnloadBattle(false));
            }
            yield return MinigameGuard.CoEnd();
            var release = ResourceService.ReleaseAllUI(static screen => screen is UIPatchDownload, true);
            // What screens send when they close still belongs to this session. Its answer isn't waited for: the next session would hear a
            // refusal.
            GameSessionManager.Instance.ClearAllSession();
            ZorvAccount.Instance.AccountInfo.SessionKey = null;
            yield return release;
            // A fade that was cut short may have left its cover; the film ends this one.
            yield return UIManager.Instance.CoFadeInOrOut(false, null);
            TableService.ClearCache();
            GraphicsManager.Instance.ResetPipelineConfigData();
            yield return new WaitRealSeconds(0.1f);
            Scenes.Load(Persistent.EmptyScene);
            // The servers may have moved, or be known only now.
            yield return GameMain.Instance.InitGameData(true);
            ResourcePatcher.Instance.Initialize(AssetHost.ConnectionGroup());
            TaskManager.Instance.OnLogout();
        }
        finally
        {
            hold?.Dispose();
            TaskManager.Instance.RemoveTask<LogoutTask>();
        }
        Persistent.OpenBootScreens(static () => UIManager.Instance.FadeInOrOut(true));
    }
}
