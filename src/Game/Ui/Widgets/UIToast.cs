/*
 * Shows short messages in fixed slots, each kind with its own flow. Tactic and notice texts go
 * through Replace at once, while center and mission toasts wait in queues that a routine empties,
 * started on demand and ending once there is nothing left. A list of notices is shown in rotation
 * by a third routine until the last has expired or been withdrawn. Initialize readies the slots
 * first; Clear, also run on disable, stops the routines and drops what waits.
 */
using System.Collections;

namespace Zorv.Ui;

/// <summary>
/// The layer of toasts over every screen. The kind decides whether a new one replaces the old, waits, or pushes the others up.
/// </summary>
public sealed class UIToast : Behaviour
{
    public readonly record struct MissionToastInfo(string Message, string PortraitPath, float LifeTime, long CurrentCount, long TotalCount);

    [Bind] public UIToastSlot tacticLeft = null!;
    [Bind] public UIToastSlot tacticRight = null!;
    [Bind] public List<UIToastSlot> socialCenters = [];
    [Bind] public UIToastSlot socialMission = null!;
    [Bind] public UIToastSlot socialMissionWithPortrait = null!;
    [Bind] public UIToastSlot noticeCenter = null!;
    public float socialCenterShowDelay = 1;

    private readonly Queue<MissionToastInfo> socialMissionQueue = [];
    private readonly Queue<(string Text, float Seconds)> socialCenterQueue = [];
    private List<ToastDB> noticeToasts = [];
    private Routine? socialMissionRoutine, socialCenterRoutine, noticeRoutine;
    /// <summary>
    /// The slot for the next center toast; it goes round, so with three slots the order is 0, 1, 2,
    /// 0.
    /// </summary>
    private int centerSlot;
    /// <summary>
    /// Clear leaves it alone, so a restarted rotation goes on after the last notice shown.
    /// </summary>
    private long currentNoticeId = -1;

    public void Initialize()
    {
        foreach (var slot in new[] { tacticLeft, tacticRight }.Concat(socialCenters).Append(socialMission).Append(socialMissionWithPortrait)
            .Append(noticeCenter))
        {
            slot.SceneObject.SetActive(true);
            slot.Hide();
        }
        centerSlot = 0;
        socialMissionQueue.Clear();
    }

    public void Clear()
    {
        StopRoutine(socialMissionRoutine);
        StopRoutine(socialCenterRoutine);
        StopRoutine(noticeRoutine);
        socialMissionRoutine = socialCenterRoutine = noticeRoutine = null;
        socialMissionQueue.Clear();
        socialCenterQueue.Clear();
        noticeToasts = [];
    }

    protected override void OnDisable() => Clear();

    public void ShowToast(string toastId)
    {
        if (DataManager.Get<ToastData>() is ToastData data && data.TryGetValue(toastId, out var row))
            Show(row, DataManager.Get<LocalizeData>()?.GetText(row.TextId) ?? "");
    }

    public void ShowToast(string toastId, string formatText)
    {
        if (DataManager.Get<ToastData>() is ToastData data && data.TryGetValue(toastId, out var row))
            Show(row, formatText);
    }

    /// <summary>Rows count in whole seconds.</summary>
    private void Show(ToastExcel row, string text) => ShowToast(row.ToastType, text, row.LifeTime / 1000, 0, 0);

    /// <summary>
    /// A type outside these four is dropped, and the progress values are not used; mission toasts
    /// come through ShowMissionToast.
    /// </summary>
    public void ShowToast(ToastType type, string text, float lifeTime, long currentProgress, long maxProgress)
    {
        switch (type)
        {
            case ToastType.Tactic_Left: HandleTacticLeft(text, lifeTime); break;
            case ToastType.Tactic_Right: HandleTacticRight(text, lifeTime); break;
            case ToastType.Social_Center: HandleSocialCenter(text, lifeTime); break;
            case ToastType.Notice_Center: HandleNoticeCenter(text, lifeTime); break;
        }
    }

    public void ShowToast(List<ToastDB>? toastDBs)
    {
        // A running routine reads this field anew, so a new list takes effect without a restart.
        // The list isn't copied: expired notices are removed from the caller's own.
        noticeToasts = toastDBs ?? [];
        if (noticeToasts.Count == 0)
        {
            StopRoutine(noticeRoutine);
            noticeRoutine = null;
            noticeCenter.Hide();
        }
        else if (noticeRoutine is not { IsDone: false })
        {
            noticeRoutine = StartRoutine(CoHandleNoticeCenter());
        }
    }

    public void ShowMissionToast(string text, string portraitPath, float lifeTime, long currentProgress, long maxProgress) =>
        HandleSocialMission(text, portraitPath, lifeTime, currentProgress, maxProgress);

    public void HandleTacticLeft(string text, float lifeTime) => Replace(tacticLeft, text, lifeTime);

    public void HandleTacticRight(string text, float lifeTime) => Replace(tacticRight, text, lifeTime);

    public void HandleNoticeCenter(string text, float lifeTime) => Replace(noticeCenter, text, lifeTime);

    private static void Replace(UIToastSlot slot, string text, float lifeTime)
    {
        if (slot.IsPlaying)
            slot.HideAndSetToast(text, lifeTime);
        else
            slot.SetToast(text, lifeTime, 0, 0, "");
    }

    public void HandleSocialCenter(string text, float lifeTime)
    {
        // Only the last waiting text is compared, so a repeat is accepted once the queue has run
        // empty.
        if (socialCenterQueue.Count > 0 && socialCenterQueue.Last().Text == text)
            return;
        socialCenterQueue.Enqueue((text, lifeTime));
        if (socialCenterRoutine is not { IsDone: false })
            socialCenterRoutine = StartRoutine(CoHandleSocialCenter());
    }

    public void HandleSocialMission(string text, string portraitPath, float lifeTime, long currentProgress, long maxProgress)
    {
        socialMissionQueue.Enqueue(new MissionToastInfo(text, portraitPath, lifeTime, currentProgress, maxProgress));
        if (socialMissionRoutine is not { IsDone: false })
            socialMissionRoutine = StartRoutine(ShowSocialMission());
    }

    private IEnumerator CoHandleSocialCenter()
    {
        // Starts at the maximum so the first toast needn't wait; later ones keep
        // socialCenterShowDelay apart, in time that ignores the game's speed.
        for (var elapsedTime = float.MaxValue; ;)
        {
            while (elapsedTime < socialCenterShowDelay)
            {
                elapsedTime += Time.UnscaledDelta;
                yield return null;
            }
            if (!socialCenterQueue.TryDequeue(out var toast))
            {
                // With nothing waiting, the routine lives on until no slot plays, and looks at the
                // queue again each frame.
                if (!socialCenters.Exists(static slot => slot.IsPlaying))
                    yield break;
                yield return null;
                continue;
            }
            elapsedTime = 0;
            socialCenters[centerSlot].SetToast(toast.Text, toast.Seconds, 0, 0, "");
            foreach (var slot in socialCenters)
                slot.MoveUp();
            centerSlot = (centerSlot + 1) % socialCenters.Count;
            yield return null;
        }
    }

    private IEnumerator ShowSocialMission()
    {
        while (socialMissionQueue.Count > 0)
        {
            // One mission toast at a time: both slots must be idle, and the ToastTask, if there is
            // one, must allow it.
            while (socialMissionWithPortrait.IsPlaying || socialMission.IsPlaying
                || TaskManager.Instance.GetTask<ToastTask>() is { CanShowMissionToast: false })
                yield return null;
            // Initialize can empty the queue during the wait above without stopping this routine.
            if (!socialMissionQueue.TryDequeue(out var toast))
                yield break;
            if (toast.PortraitPath == "")
            {
                socialMission.SetToast(toast.Message, toast.LifeTime, toast.CurrentCount, toast.TotalCount, "");
                continue;
            }
            // The loaded picture isn't used here; the wait lets loading finish before SetToast
            // gets the path.
            yield return new Answer<Texture?>(done => ResourceService.LoadAsync(toast.PortraitPath, done));
            socialMissionWithPortrait.SetToast(toast.Message, toast.LifeTime, toast.CurrentCount, toast.TotalCount, toast.PortraitPath);
        }
    }

    private IEnumerator CoHandleNoticeCenter()
    {
        while (noticeToasts.Count > 0)
        {
            // Gives up a frame in each round, so the outer loop can't spin when the inner one ends
            // at once.
            yield return null;
            var (now, waitTime) = (ServerClock.Now, 1f);
            noticeToasts.RemoveAll(notice => notice.EndDate <= now);
            // In turn, and from the start again.
            var next = noticeToasts.Find(notice => notice.UniqueId > currentNoticeId && notice.BeginDate <= now)
                ?? noticeToasts.Find(notice => notice.UniqueId <= currentNoticeId && notice.BeginDate <= now);
            // With ids 3, 7 and 9 in the list and 7 shown last, next is 9, then 3. When no notice
            // has begun yet it is null, and the loop looks again after a second.
            if (next != null)
            {
                // Milliseconds become seconds: a LifeTime of 3000 and a Delay of 500 give the
                // toast 3 seconds and hold the next one back for at least 3.5.
                waitTime = next.LifeTime * 0.001f;
                HandleNoticeCenter(next.Text ?? "", waitTime);
                currentNoticeId = next.UniqueId;
                waitTime += next.Delay * 0.001f;
            }
            while (waitTime > 0 || noticeCenter.IsPlaying)
            {
                waitTime -= Time.UnscaledDelta;
                // The notice was withdrawn by a new list, so it is hidden early and the rotation
                // moves on.
                if (next != null && !noticeToasts.Exists(notice => notice.UniqueId == currentNoticeId))
                {
                    noticeCenter.Hide();
                    break;
                }
                yield return null;
            }
        }
    }
}

/// <summary>
/// Plays the named opening or closing clip as a routine that ends at once when there is no player
/// or no such clip.
/// </summary>
public sealed class ToastAnimationPlayer : Behaviour
{
    public ClipPlayer? toastAnimation;
    public string openAnimationName = "", closeAnimationName = "";

    public IEnumerator CoPlayOpenAnimation() => CoPlay(openAnimationName);

    public IEnumerator CoPlayCloseAnimation() => CoPlay(closeAnimationName);

    private IEnumerator CoPlay(string clipName)
    {
        toastAnimation ??= GetComponent<ClipPlayer>();
        if (toastAnimation is not ClipPlayer player || player == null || !player.Has(clipName))
            yield break;
        // Cuts off a clip still running before the next begins.
        player.Stop();
        yield return Utility.Play(player, clipName, false, null);
    }
}
