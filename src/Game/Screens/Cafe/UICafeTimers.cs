/*
 * Shows how long it is until the guests change and until the player may invite again, and opens
 * the invite popup or a cooldown notice, depending on which button is up. A routine started on
 * each enable works both times out from the server clock once a second, so no countdown is kept
 * here. Apart from that, OnCafeRankChanged leaves a flag that OnCloseCafeInfoPopup uses up by
 * checking the invitation's lock again.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>When the guests change, and when the player may invite somebody.</summary>
public sealed class UICafeTimers : Behaviour
{
    [Bind] public Label nextVisitTime = null!;
    [Bind] public OpenConditionButtonController openCondition = null!;
    [Bind] public ZorvButton inviteOnButton = null!;
    [Bind] public ZorvButton inviteOffButton = null!;
    [Bind] public SceneObject inviteTimeGo = null!;
    [Bind] public Label inviteTimeLabel = null!;

    private bool cafeRankChanged;

    protected override void OnCreate()
    {
        inviteOnButton.onClick.Add(static () => UIManager.Instance.OpenAsync<UICafeStudentInvitePopup>());
        inviteOffButton.onClick.Add(static () =>
            UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup.InitializeWithKey("POPUP_CAFE_SUMMON_COOLTIME", null)));
    }

    protected override void OnEnable()
    {
        openCondition.Check(true);
        StartRoutine(CoCount());
    }

    private IEnumerator CoCount()
    {
        // The first round draws before it waits, so the labels don't stay stale for a second after
        // enabling. The loop has no end of its own.
        for (var each = new WaitSeconds(1); ;)
        {
            SetNextVisitTime();
            SetInviteButton();
            yield return each;
        }
    }

    private void SetNextVisitTime() =>
        Utility.SetText(nextVisitTime, UIService.TimeSpanString(CafeService.GetNextRefreshTime(ServerClock.Now) - ServerClock.Now));

    private void SetInviteButton()
    {
        var left = CafeService.GetNextSummonTime(ZorvAccount.Instance.CafeInfo.myCafeCache) - ServerClock.Now;
        // Exactly zero counts as ready. The remaining time is shown only while waiting and with
        // the invitation unlocked.
        var isReady = left <= TimeSpan.Zero;
        inviteOnButton.SceneObject.SetActive(isReady);
        inviteOffButton.SceneObject.SetActive(!isReady);
        inviteTimeGo.SetActive(!isReady && openCondition.IsOpened);
        // Total hours are used so that waits beyond a day don't lose it: 1 day, 2 hours, 5 minutes
        // and 9 seconds reads 26:05:09.
        if (!isReady)
            inviteTimeLabel.Text = string.Create(CultureInfo.InvariantCulture, $"{(int)left.TotalHours:d2}:{left:mm\\:ss}");
    }

    public void OnCafeRankChanged() => cafeRankChanged = true;

    /// <summary>The rank may have opened the invitation; its lock falls off once the player sees it.</summary>
    public void OnCloseCafeInfoPopup()
    {
        // Without a rank change, or with the invitation open already, there is no lock to check
        // again.
        if (!cafeRankChanged || openCondition.IsOpened)
            return;
        cafeRankChanged = false;
        openCondition.CheckCondition();
    }
}
