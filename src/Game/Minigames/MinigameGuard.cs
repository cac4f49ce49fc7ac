using System.Collections;

namespace Zorv.Minigames;

/// <summary>
/// Stands on the object of a game that runs outside the lobby's screens. It tells the game when its player looks away, and lets a logout
/// end it.
/// </summary>
public sealed class MinigameGuard : Behaviour
{
    private Func<IEnumerator>? end;

    /// <summary>None while no game runs.</summary>
    public static MinigameGuard? Running { get; private set; }

    /// <summary>What begins now would begin unseen.</summary>
    public bool IsAway { get; private set; }

    /// <summary>The window was minimised, or another one has the focus. Keys are up by then; it may be told twice in a row.</summary>
    public event Action? Left;

    /// <summary>
    /// `end` clears the game away towards the title. The screen manager's routines have been stopped before, so it must cope with a game
    /// that is half loaded, and open nothing.
    /// </summary>
    public static MinigameGuard Watch(SceneObject game, Action left, Func<IEnumerator> end)
    {
        var guard = game.AddComponent<MinigameGuard>();
        guard.Left += left;
        guard.end = end;
        return Running = guard;
    }

    /// <summary>The logout waits for it.</summary>
    public static IEnumerator CoEnd()
    {
        if (Running == null || Running.end == null)
            yield break;
        var end = Running.end;
        Running = null;
        yield return end();
    }

    protected override void OnPause(bool paused) => Look(paused);

    protected override void OnFocus(bool focused) => Look(!focused);

    private void Look(bool isAway)
    {
        IsAway = isAway;
        if (isAway)
            Left?.Invoke();
    }

    protected override void OnDestroy()
    {
        if (Running == this)
            Running = null;
    }
}
