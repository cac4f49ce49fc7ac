/*
 * Chooses which of a button's objects are visible, from the account's open condition and the
 * operator's list of barred contents. `OnEnable` and `CheckCondition` evaluate and store
 * `condition` and `reason`; `Check` only draws what is stored, so an evaluation has to come first.
 * When content is open but its key isn't yet among the saved `OpenedCondition`, `Check` may start
 * a routine that shows the lock, waits for the screen, saves the key and plays the clip. A click
 * on the locked object explains the stored reason.
 */
using System.Collections;

namespace Zorv.Ui;

/// <summary>
/// Shows a button as its content is: open, locked, hidden, or barred by the operator. The first time that it is seen open, the lock falls
/// off.
/// </summary>
public class OpenConditionButtonController : Behaviour
{
    public OpenConditionContent contentType = OpenConditionContent.None;
    /// <summary>
    /// With None, or without a `Prohibited` object, the operator's list isn't consulted.
    /// </summary>
    public ContentLockType prohibitionType;

    /// <summary>Whether it shows its state as soon as it appears; otherwise its screen says when.</summary>
    public bool CallCheckInEnable;

    /// <summary>Two buttons of one content that fall open separately.</summary>
    public string PrefsKeyPrefix = "";

    [Bind(Optional = true)] public SceneObject? Enable;
    [Bind(Optional = true)] public SceneObject? Disable;
    [Bind(Optional = true)] public SceneObject? Prohibited;

    private UIBase? uiParent;
    private ClipPlayer? buttonAnimation;
    /// <summary>
    /// Not cleared when it ends or is stopped: `Check` reads non-null as "was begun once", and
    /// `IsUnlocking` asks `IsDone`.
    /// </summary>
    private Routine? unlocking;
    private OpenCondition condition;
    private OpenConditionLockReason reason;
    /// <summary>
    /// Used only for WorldRaid, and set before `Evaluate` reads them.
    /// </summary>
    private long worldRaidSeasonId, worldRaidConditionId;
    /// <summary>
    /// Filled by `Evaluate` for WorldRaid and shown when the locked button is clicked.
    /// </summary>
    private string reservedConditionMsg = "";

    public OpenConditionContent Content => contentType;

    public OpenCondition Condition => condition;

    public OpenConditionLockReason Reason => reason;

    public bool IsOpened => condition == OpenCondition.Open;

    /// <summary>Its lock is falling off.</summary>
    public bool IsUnlocking => unlocking is { IsDone: false };

    /// <summary>
    /// A prefix "Left" with Tactic_Speed gives "LeftTactic_Speed". Changing the prefix or the
    /// member's name makes an opened button count as unseen again. The raid's ids aren't part of
    /// it.
    /// </summary>
    private string PrefsKey => PrefsKeyPrefix + contentType;

    protected override void OnCreate()
    {
        uiParent = GetComponentInParent<UIBase>();
        if (Disable != null && Disable.GetComponent<ZorvButton>() is ZorvButton locked)
            locked.onClick.Add(TellWhyLocked);
        buttonAnimation = GetComponent<ClipPlayer>();
        if (buttonAnimation == null)
            return;
        // The clip is started by `CoPlayClip`, not by the player itself.
        buttonAnimation.PlayOnCreate = false;
        buttonAnimation.Enabled = true;
    }

    protected override void OnEnable()
    {
        // `IsProhibited` stands first because it also switches the `Prohibited` object, even for
        // None. Without a result from `Evaluate`, the earlier state stays.
        if (IsProhibited() || contentType == OpenConditionContent.None || Evaluate() is not { } state)
            return;
        (condition, reason) = state;
        if (CallCheckInEnable)
            Check(true);
    }

    /// <summary>The next check begins the unlocking again when it was not seen.</summary>
    protected override void OnDisable() => StopRoutine(unlocking);

    /// <summary>
    /// None is never evaluated, so it is shown open directly. Other content is drawn here only with
    /// `CallCheckInEnable`; otherwise the caller follows with `Check`.
    /// </summary>
    public void SetContentType(OpenConditionContent content)
    {
        contentType = content;
        if (content == OpenConditionContent.None)
            Show(OpenCondition.Open);
        OnEnable();
    }

    public void SetContentTypeWorldRaid(long seasonId, long conditionId)
    {
        contentType = OpenConditionContent.WorldRaid;
        worldRaidSeasonId = seasonId;
        worldRaidConditionId = conditionId;
        OnEnable();
    }

    private (OpenCondition, OpenConditionLockReason)? Evaluate() => contentType == OpenConditionContent.WorldRaid
        ? ZorvAccount.Instance.WorldRaidObject.CheckOpenCondition(worldRaidSeasonId, worldRaidConditionId, out reservedConditionMsg)
        : ZorvAccount.Instance.OpenCondition.Check(contentType);

    private bool IsProhibited()
    {
        if (prohibitionType == ContentLockType.None || Prohibited == null)
            return false;
        // Periods are compared with the server's clock. Missing data or a missing list counts as
        // not barred.
        var now = ServerClock.Now;
        var isBarred = ManagementDataRepository.Instance.Data?.ContentLock?
            .Any(bar => bar.ContentLockType == prohibitionType && TimeService.Between(now, bar.StartDate, bar.EndDate)) == true;
        Prohibited.SetActive(isBarred);
        // Hide matches neither Open nor Lock, so `Show` switches both objects off.
        if (isBarred)
            Show(OpenCondition.Hide);
        return isBarred;
    }

    private void Show(OpenCondition state)
    {
        if (Enable != null)
            Enable.SetActive(state == OpenCondition.Open);
        if (Disable != null)
            Disable.SetActive(state == OpenCondition.Lock);
    }

    /// <summary>Asks anew and redraws when something has changed.</summary>
    public void CheckCondition()
    {
        if (Evaluate() is not { } state || state == (condition, reason))
            return;
        (condition, reason) = state;
        Check(true);
    }

    /// <summary>
    /// Draws the stored state without evaluating. A running unlock is left alone, or a second
    /// routine would start beside it.
    /// </summary>
    public void Check(bool showUnlockAnimation)
    {
        if (contentType == OpenConditionContent.None || (IsOpened && IsUnlocking))
            return;
        if (IsOpened && !ClientSaveDataRepository.Instance.Get<OpenedCondition>().Contains(PrefsKey))
        {
            var isReached = contentType == OpenConditionContent.WorldRaid
                || !ZorvAccount.Instance.OpenCondition.IsCampaignStageEmpty(contentType);
            // A routine needs an active object. If any of these conditions fails, the button opens
            // without the clip and is still remembered, so the clip won't follow later.
            if (showUnlockAnimation && buttonAnimation != null && isReached && ActiveAndEnabled)
            {
                buttonAnimation.Enabled = true;
                unlocking = StartRoutine(CoPlayAnimation());
                return;
            }
            RememberSeen();
        }
        if (IsOpened && buttonAnimation != null)
        {
            // A player that left while the lock fell off finds the button whole, not in the middle of its clip.
            if (unlocking != null && buttonAnimation.Clip is AnimationClip clip)
                Utility.SampleAnimation(buttonAnimation, clip.Name, 1);
            // Switched on again above before the next unlocking.
            buttonAnimation.Enabled = false;
        }
        Show(condition);
    }

    private void RememberSeen() => ClientSaveDataRepository.Instance.Get<OpenedCondition>().AddOpened(PrefsKey);

    /// <summary>
    /// Subclasses can rearrange or replace the two steps.
    /// </summary>
    protected virtual IEnumerator CoPlayAnimation()
    {
        yield return CoOpenLock();
        yield return CoPlayClip();
    }

    /// <summary>Locked until its screen stands; then it counts as seen.</summary>
    protected IEnumerator CoOpenLock()
    {
        Show(OpenCondition.Lock);
        if (uiParent != null && uiParent.ChangeUIAni is ClipPlayer change && change != null && change.Clip is AnimationClip clip)
            yield return new WaitSeconds(clip.Length);
        // Saved only after the wait: leaving earlier keeps the key unsaved, so the lock can fall
        // again next time. With a screen clip of 0.5 seconds, that is half a second; without one,
        // at once.
        RememberSeen();
        Show(OpenCondition.Open);
    }

    protected IEnumerator CoPlayClip()
    {
        if (buttonAnimation == null)
            yield break;
        if (!buttonAnimation.IsPlaying())
            buttonAnimation.Play();
        // Waiting out the clip keeps the routine, and so `IsUnlocking`, going until the lock has
        // fallen.
        if (buttonAnimation.Clip is AnimationClip clip)
            yield return new WaitSeconds(clip.Length);
    }

    private void TellWhyLocked()
    {
        // Clicks during the clip are ignored, as the lock is already falling.
        if (buttonAnimation != null && buttonAnimation.IsPlaying())
            return;
        var conditions = ZorvAccount.Instance.OpenCondition;
        if (contentType == OpenConditionContent.WorldRaid)
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.Initialize(reservedConditionMsg, null));
        else if (contentType == OpenConditionContent.Tactic_Speed)
            conditions.ShowOpenConditionLockToast(contentType, reason);
        else
            conditions.ShowOpenConditionLockPopup(contentType, reason);
    }
}
