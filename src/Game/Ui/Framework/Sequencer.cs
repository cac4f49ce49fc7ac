using System.Collections;

namespace Zorv.Ui;

/// <summary>One step of a sequence.</summary>
public abstract class SequenceTrackBase(Behaviour behavior, bool canTouch, float startDelay)
{
    private Routine? playRoutine;

    /// <summary>While it plays, the player may touch.</summary>
    public bool CanTouch { get; set; } = canTouch;

    public bool IsPlaying => playRoutine is { IsDone: false };

    public void Play() => playRoutine = behavior.StartRoutine(CoPlay());

    public void Release()
    {
        if (playRoutine != null && behavior != null)
            behavior.StopRoutine(playRoutine);
        playRoutine = null;
    }

    private IEnumerator CoPlay()
    {
        if (startDelay > float.Epsilon)
            yield return new WaitSeconds(startDelay);
        yield return CoPlayImpl();
    }

    protected abstract IEnumerator CoPlayImpl();
}

public sealed class SequenceTrack(Behaviour behavior, Action? action, bool canTouch, float startDelay)
    : SequenceTrackBase(behavior, canTouch, startDelay)
{
    protected override IEnumerator CoPlayImpl()
    {
        action?.Invoke();
        yield break;
    }
}

/// <summary>Calls a function once and waits for the routine that it gives.</summary>
public sealed class SequenceTrack<TResult>(Behaviour behavior, Func<TResult> func, bool canTouch, float startDelay)
    : SequenceTrackBase(behavior, canTouch, startDelay)
{
    protected override IEnumerator CoPlayImpl()
    {
        yield return func();
    }
}

/// <summary>Opens a screen and lasts until that closes.</summary>
public sealed class UITrack<U>(Action<U>? afterLoadingCallback, Action<U>? onOpenedCallback, bool canTouch, float startDelay = 0)
    : SequenceTrackBase(UIManager.Instance, canTouch, startDelay) where U : UIBase
{
    protected override IEnumerator CoPlayImpl()
    {
        yield return UIManager.Instance.Open(afterLoadingCallback, onOpenedCallback);
        while (UIManager.Instance.IsOpened<U>())
            yield return null;
    }
}

/// <summary>
/// Plays steps in numbered phases: those of one phase run side by side, and the next phase waits for all of them. Meanwhile the player
/// can't touch the screens.
/// </summary>
public class Sequencer<T>(T behavior) where T : Behaviour
{
    private readonly List<(int Phase, List<SequenceTrackBase> Tracks)> allTracks = [];

    /// <summary>Of the play under way.</summary>
    private List<int>? playlist;
    private Routine? playRoutine;
    private int position;

    /// <summary>Keeps the player's touches away. A screen and its popup may each play a sequence; the one that ends first frees no touch.</summary>
    private IDisposable? hold;

    public event Action? OnPlayed;
    public event Action? OnStopped;

    /// <summary>Seconds after each phase.</summary>
    public float PhaseInterval { get; set; }

    public int PhaseCount => allTracks.Count;

    public bool IsPlaying => playRoutine is { IsDone: false };

    public bool HasAnyTrack => PhaseCount != 0;

    public void AddTrack(SequenceTrackBase? track) => AddTrack(PhaseCount, track);

    public void AddTrack(int phase, SequenceTrackBase? track)
    {
        if (track == null)
            return;
        var place = allTracks.FindIndex(entry => entry.Phase == phase);
        if (place < 0)
        {
            place = allTracks.Count;
            allTracks.Add((phase, []));
        }
        allTracks[place].Tracks.Add(track);
        InsertToPlaylist(phase);
    }

    public void AddTrack(Action? action, bool canTouch = false, float startDelay = 0) => AddTrack(PhaseCount, action, canTouch, startDelay);

    public void AddTrack(int phase, Action? action, bool canTouch = false, float startDelay = 0) =>
        AddTrack(phase, new SequenceTrack(behavior, action, canTouch, startDelay));

    public void AddTrack<TResult>(Func<TResult> func, bool canTouch = false, float startDelay = 0) =>
        AddTrack(PhaseCount, func, canTouch, startDelay);

    public void AddTrack<TResult>(int phase, Func<TResult> func, bool canTouch = false, float startDelay = 0) =>
        AddTrack(phase, new SequenceTrack<TResult>(behavior, func, canTouch, startDelay));

    public virtual void Play(Action<T>? onFinished = null)
    {
        OnPlayed?.Invoke();
        var routine = behavior.StartRoutine(CoPlay(onFinished));
        if (routine is { IsDone: false })
            playRoutine = routine;
        // Over within its first step, before it could be recorded.
        else if (playRoutine == null)
            OnStopped?.Invoke();
    }

    public void Clear(Action<T>? onFinished = null)
    {
        playlist = null;
        foreach (var (_, tracks) in allTracks)
            foreach (var track in tracks)
                track.Release();
        if (playRoutine is Routine running)
        {
            playRoutine = null;
            OnStopped?.Invoke();
            allTracks.Clear();
            // Last, because the sequence itself may be the one that clears.
            if (behavior != null)
                behavior.StopRoutine(running);
        }
        allTracks.Clear();
        try
        {
            onFinished?.Invoke(behavior!);
        }
        finally
        {
            Block(false);
            UIManager.CanInputLayer.Free(InputLayer.UIDirector);
        }
    }

    private void Block(bool isBlocked)
    {
        // Asked in each frame. What was given back by force is taken anew.
        if (isBlocked ? hold != null && !UIManager.CanInputLayer[InputLayer.UIDirector] : hold == null)
            return;
        var before = hold;
        hold = isBlocked ? InputProtecter.Hold(InputLayer.UIDirector) : null;
        before?.Dispose();
    }

    private IEnumerator CoPlay(Action<T>? onFinished)
    {
        var phases = playlist = [.. allTracks.Select(static entry => entry.Phase)];
        try
        {
            for (position = 0; position < phases.Count; position++)
            {
                var phase = phases[position];
                var tracks = allTracks.Find(entry => entry.Phase == phase).Tracks;
                if (tracks == null)
                    break;
                // A track that is added to the running phase comes too late.
                foreach (var track in tracks.ToArray())
                    track.Play();
                // One of them has cleared the sequence at once.
                if (!ReferenceEquals(playlist, phases))
                    yield break;
                Block(true);
                while (tracks.Exists(static track => track.IsPlaying))
                {
                    yield return null;
                    Block(tracks.Exists(static track => track is { IsPlaying: true, CanTouch: false }));
                }
                Block(true);
                if (PhaseInterval > float.Epsilon)
                    yield return new WaitSeconds(PhaseInterval);
            }
            Clear(onFinished);
        }
        finally
        {
            // Broken off, it frees the touches all the same.
            if (ReferenceEquals(playlist, phases))
                Block(false);
        }
    }

    private void InsertToPlaylist(int phase)
    {
        if (playlist == null || playlist.Contains(phase))
            return;
        var place = playlist.FindIndex(other => other >= phase);
        playlist.Insert(place < 0 ? playlist.Count : place, phase);
        // Too early to be played, it must not make the running phase play again.
        if (place >= 0 && place <= position)
            position++;
    }
}

/// <summary>The sequence of a screen; it ends when the screen closes.</summary>
public sealed class UISequencer : Sequencer<UIManager>
{
    private readonly UIBase ui;

    public UISequencer(UIBase uiBase) : base(UIManager.Instance)
    {
        ui = uiBase;
        OnPlayed += () => MessagingSystem.Instance.AttachListener<UICloseMessage>(HandleUIClose);
        OnStopped += () =>
        {
            if (MessagingSystem.IsAlive)
                MessagingSystem.Instance.DetachListener<UICloseMessage>(HandleUIClose);
        };
    }

    private bool HandleUIClose(BaseMessage message)
    {
        if (message is UICloseMessage closed && ReferenceEquals(closed.UIBase, ui))
            Clear();
        return true;
    }
}
