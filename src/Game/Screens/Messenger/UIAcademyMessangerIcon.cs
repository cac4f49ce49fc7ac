/*
 * Shows the count of messages on the lobby's messenger button and animates it on a birthday.
 * Refresh works out both from the account, and runs on enabling, on a read sync, at midnight and
 * after a click. A click also saves that the player has looked today, which Refresh reads to end
 * the birthday show.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>The lobby's way to the messenger. On a student's birthday it rejoices until the player has looked.</summary>
public sealed class UIAcademyMessangerIcon : Behaviour
{
    [Bind] public ZorvButton button = null!;
    [Bind] public Label notiCount = null!;
    [Bind] public SceneObject noti = null!;
    [Bind] public ClipPlayer _BirthDayAni = null!;
    [Bind] public SceneObject _BirthDayIcon = null!;

    private static ShowLobbyMessangerIconBirthDaySaveData Seen =>
        ClientSaveDataRepository.Instance.Get<ShowLobbyMessangerIconBirthDaySaveData>();

    protected override void OnCreate()
    {
        button.onClick.Add(OnClick);
        this.Hear<ChirrupReadSyncMessage>(_ => Refresh());
    }

    protected override void OnEnable()
    {
        Refresh();
        StartRoutine(CoRefreshAtMidnight());
    }

    private IEnumerator CoRefreshAtMidnight()
    {
        var now = ServerClock.Now;
        // Measured by the server's clock: at 23:59:30 it waits 30 seconds. The routine refreshes
        // once and ends, until the icon is enabled again.
        yield return new WaitRealSeconds((float)(now.Date.AddDays(1) - now).TotalSeconds);
        Refresh();
    }

    public void Refresh()
    {
        var account = ZorvAccount.Instance;
        var total = account.ChirrupInfo.TotalOutlineCount;
        noti.SetActive(total > 0);
        notiCount.Text = total.ToString(CultureInfo.InvariantCulture);
        var isBirthday = false;
        foreach (var student in account.CharacterInventory.All)
        {
            // Must come before BirthDayIsToday is read. The loop doesn't stop at the first hit, so
            // the other students are brought up to date too.
            student.SetBirthDay();
            isBirthday |= student.BirthDayIsToday;
        }
        HandleBirthDayAnimation(isBirthday && !Seen.HasBeenToday());
    }

    public void HandleBirthDayAnimation(bool playAni)
    {
        _BirthDayIcon.SetActive(playAni);
        var clip = _BirthDayAni.Clips[0];
        // Back to the clip's first frame, so that an animation stopped midway doesn't leave the
        // icon in a half-moved pose.
        Utility.SampleAnimation(_BirthDayAni, clip.Name, 0);
        _BirthDayAni.Enabled = playAni;
        if (playAni)
            _BirthDayAni.Play(clip.Name);
    }

    public void OnClick()
    {
        UIManager.Instance.OpenAsync<UIAcademyMessanger>();
        // Set before Refresh, which asks HasBeenToday and would otherwise start the animation
        // again.
        Seen.Set();
        ClientSaveDataRepository.Instance.Save(Seen);
        Refresh();
    }
}
