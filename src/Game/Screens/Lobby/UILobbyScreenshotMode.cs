using System.Collections;

namespace Zorv.Screens;

/// <summary>A screen that has something to look at when its interface is gone.</summary>
public interface IScreenshotScreen
{
    public bool CanEnterScreenshotMode { get; }

    public void EnterScreenshotMode();

    public void LeaveScreenshotMode();
}

/// <summary>
/// Takes the interface of lobby or cafe away, so that only the students and their surroundings are left: at a button, or after a while
/// without a touch. Out of idleness any touch brings it back, otherwise the button that a touch shows.
/// </summary>
public sealed class UILobbyScreenshotMode : Behaviour
{
    [Bind] public ZorvButton lobbyButton = null!;

    private Routine? watch, display;
    private IScreenshotScreen? lobby;

    public bool IsOpen { get; private set; }

    private static float Seconds(long milliseconds, float otherwise) => milliseconds > 0 ? milliseconds / 1000f : otherwise;

    private static bool IsTouched => InputWrapper.GetTouchDown();

    protected override void OnCreate()
    {
        lobby = GetComponentInParent<IScreenshotScreen>();
        lobbyButton.onClick.Add(BackToLobby);
        lobbyButton.SceneObject.SetActive(false);
    }

    protected override void OnEnable() => WaitAndOpen();

    protected override void OnDisable()
    {
        IsOpen = false;
        lobbyButton.SceneObject.SetActive(false);
    }

    public void WaitAndOpen()
    {
        StopRoutine(watch);
        watch = StartRoutine(CoWaitAndOpen());
    }

    /// <summary>Counts only while its screen itself is what the player sees.</summary>
    private IEnumerator CoWaitAndOpen()
    {
        var longest = DataManager.Has<ConstData>() ? Seconds(ConstData.CommonData.LobbyToScreenModeWaitTime, 60) : 60;
        for (var idle = 0f; idle < longest;)
        {
            var isWatched = !IsOpen && UIManager.CanInputLayer.CanInput && UIManager.Instance.OpenUIList is [.., var top]
                && ReferenceEquals(top, lobby) && lobby.CanEnterScreenshotMode
                && !(TaskManager.IsAlive && TaskManager.Instance.GetTask<TutorialTask>() is { IsTutorialState: true });
            idle = IsTouched || !isWatched ? 0 : idle + Time.UnscaledDelta;
            yield return null;
        }
        if (lobby == null)
            yield break;
        lobby.EnterScreenshotMode();
        while (!IsTouched)
            yield return null;
        // The touch may have come while the interface was still leaving.
        while (!IsOpen)
            yield return null;
        BackToLobby();
    }

    /// <summary>Called once the interface is hidden.</summary>
    public void Open()
    {
        IsOpen = true;
        StopRoutine(display);
        display = StartRoutine(CoRefreshButtonDisplay());
    }

    private IEnumerator CoRefreshButtonDisplay()
    {
        var longest = DataManager.Has<ConstData>() ? Seconds(ConstData.CommonData.ScreenshotToLobbyButtonHideDelay, 3) : 3;
        for (var shown = longest; IsOpen; shown += Time.UnscaledDelta)
        {
            if (IsTouched)
                shown = 0;
            lobbyButton.SceneObject.SetActive(shown < longest);
            yield return null;
        }
    }

    public void BackToLobby()
    {
        if (!IsOpen || lobby == null)
            return;
        IsOpen = false;
        StopRoutine(display);
        lobbyButton.SceneObject.SetActive(false);
        lobby.LeaveScreenshotMode();
        WaitAndOpen();
    }
}
