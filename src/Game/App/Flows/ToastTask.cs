using System.Collections;

namespace Zorv.App;

/// <summary>Shows toasts: short messages over every screen that hide by themselves.</summary>
public sealed class ToastTask : ITask
{
    private const int UsualLifeTime = 3000;
    private const float SecondsAfterTitle = 1;

    private UIToast? layer;

    /// <summary>Made at its first use at the latest.</summary>
    private UIToast? Layer
    {
        get
        {
            if (layer == null)
                Prepare();
            return layer;
        }
    }

    /// <summary>The list of notices is on its way.</summary>
    public bool WaitForNotice { get; set; }

    /// <summary>Off while a sequence must not be covered.</summary>
    public bool CanShowMissionToast { get; set; } = true;

    public void Initialize()
    {
        // No toast comes before the title, for which the player waits.
        if (GameLoop.IsHurried)
            TaskManager.Instance.StartRoutine(PrepareLater());
        else
            Prepare();
    }

    private IEnumerator PrepareLater()
    {
        while (GameLoop.IsHurried)
            yield return null;
        yield return new WaitRealSeconds(SecondsAfterTitle);
        _ = Layer;
    }

    private void Prepare()
    {
        var root = UIManager.Instance.screenRoot;
        layer = root.GetComponentInChildren<UIToast>(includeInactive: true);
        if (layer == null && ResourceService.Load<Template>("UI/UIToast") is Template template)
            layer = template.Create(root.Transform).GetComponent<UIToast>();
        if (layer != null)
            layer.Initialize();
    }

    public void Release()
    {
        if (layer != null)
            layer.Clear();
    }

    public void ShowToast(string id)
    {
        if (Layer is UIToast toasts)
            toasts.ShowToast(id);
    }

    public void ShowToast(string id, string formatText)
    {
        if (Layer is UIToast toasts)
            toasts.ShowToast(id, formatText);
    }

    public void ShowToast(string text, ToastType type, float lifeTime, long currentProgress = 0, long maxProgress = 0)
    {
        if (Layer is UIToast toasts)
            toasts.ShowToast(type, text, lifeTime, currentProgress, maxProgress);
    }

    /// <summary>The server's notices take turns in the order of their ids. Null ends them.</summary>
    public void ShowToast(IEnumerable<ToastDB>? toastDBs)
    {
        if (Layer == null)
            return;
        var ordered = toastDBs?.OrderBy(static notice => notice.UniqueId).ToList();
        var rows = DataManager.Get<ToastData>();
        foreach (var notice in ordered ?? [])
        {
            ToastExcel row = default;
            var isKnown = rows?.TryGetValue(notice.ToastId ?? "", out row) == true;
            if (notice.LifeTime == 0)
                notice.LifeTime = isKnown ? (int)row.LifeTime : UsualLifeTime;
            // One without words of its own has those of its row, in the player's language.
            if (isKnown && string.IsNullOrEmpty(notice.Text))
                notice.Text = DataManager.Need<LocalizeData>().GetText(row.TextId);
        }
        Layer.ShowToast(ordered);
    }

    public void ShowMissionToast(string description, string portraitPath, float lifeTime, long currentCount, long completeCount)
    {
        if (Layer is UIToast toasts)
            toasts.ShowMissionToast(description, portraitPath, lifeTime, currentCount, completeCount);
    }

    /// <summary>One request at a time. However it ends, the next announcement asks again.</summary>
    public void RequestNoticeToast(bool isDelayed)
    {
        if (WaitForNotice)
            return;
        WaitForNotice = true;
        if (isDelayed)
            NetworkTaskManager.WaitOneFrameRequest<ToastListNetworkTask>(Ask);
        else
            Ask(new ToastListNetworkTask());

        void Ask(ToastListNetworkTask task) => NetworkTaskManager.Send(task, _ => OnNoticeResponsed());
    }

    public void OnNoticeResponsed()
    {
        SessionTask.NotificationFlag &= ~ServerNotificationFlag.NewToastDetected;
        WaitForNotice = false;
    }
}
