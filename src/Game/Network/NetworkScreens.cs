/*
 * Connects the network layer to the screens by replacing the silent or log-only defaults in
 * NetworkHost with delegates that drive UIManager and its popups. GameSessionManager.Initialize
 * calls Attach when a UIManager is alive; until then the defaults answer. No state is kept here:
 * the lambdas look up their managers when they are called, and Attach only assigns, so running it
 * again replaces the same delegates.
 */
namespace Zorv.Network;

/// <summary>Meets the player on the screens, once there are some.</summary>
public static class NetworkScreens
{
    public static void Attach()
    {
        NetworkHost.SetBusy = static busy =>
        {
            // Only the Network layer's entry changes, so false here does not lift a lock that
            // another layer holds.
            UIManager.CanInputLayer[InputLayer.Network] = !busy;
            UIManager.Instance.UIRepeater.SceneObject.SetActive(busy);
        };
        NetworkHost.ShowNotice = static notice =>
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => Fill(popup, notice), _ => notice.Opened?.Invoke());
        NetworkHost.ShowMessagePopup = static (row, argument) =>
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeByMessagePopup(row, [argument]));
        NetworkHost.ShowInventoryFull = static parcels => UIService.ShowInventoryFull(parcels);
        NetworkHost.OpenMailBox = static () =>
        {
            UIManager.Instance.ClearNonStackedUI(null);
            UIManager.Instance.OpenAsync(nameof(UIMailBox));
        };
        NetworkHost.ToLobby = static () =>
        {
            // A refusal may come at a battle's end: the battle has to go first.
            if (TaskManager.IsAlive && TaskManager.Instance.GetTask<ZorvBattleTask>()?.Handler is BattleSceneHandler battle && battle.Alive())
                BattleExit.Leave();
            else
                UIManager.Instance.ToLobby(null);
        };
        NetworkHost.RequestNoticeToast = static () =>
        {
            if (TaskManager.IsAlive)
                TaskManager.Instance.GetTask<ToastTask>()?.RequestNoticeToast(isDelayed: true);
        };
        // Unlike the lambdas above, this reads CanInputLayer once, now, and not at each call.
        AssetHost.ForceTouchOn = UIManager.CanInputLayer.ForceTouchOn;
    }

    /// <summary>
    /// The cancel label alone decides the form: without it, Cancel is ignored even when set.
    /// </summary>
    private static void Fill(UIPopup_System popup, Notice notice)
    {
        if (notice.CancelLabel == null)
        {
            popup.Initialize(notice.Title, notice.Message, notice.OkLabel, notice.Ok);
            return;
        }
        popup.InitializeOkCancel(notice.Title, notice.Message, notice.OkLabel, notice.CancelLabel, notice.Ok, notice.Cancel);
        // A touch beside it would leave the waiting calls without an answer.
        popup.ClosesBesideIt = notice.Cancel == null;
    }
}
