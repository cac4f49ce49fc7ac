namespace Zorv.Presentation;

/// <summary>Swaps camera and ear of the game for those of a scripted scene while its director plays.</summary>
public sealed class TimelineEnvironment : Behaviour
{
    public enum FinishType
    {
        Return = 0,
        ReturnAndDisable = 1,
        ReturnAndDestroy = 2,

        /// <summary>The last moment stays until the object is switched off.</summary>
        Hold = 3,
    }

    public FinishType TimelineFinishType = FinishType.ReturnAndDestroy;
    public Camera? TimelineCamera;
    public SoundListener? TimelineAudioListener;

    /// <summary>Milliseconds for which the screen is covered on the way back.</summary>
    public float screenTransitionTime;

    private TimelineDirector? director;
    private SoundListener? mainAudioListener;
    private bool isPlaying, hasTaken;

    public bool SkipEnvironmentSetting { get; set; }

    protected override void OnCreate()
    {
        director = GetComponent<TimelineDirector>();
        if (director == null)
        {
            SceneObject.SetActive(false);
            return;
        }
        if (TimelineAudioListener != null)
            TimelineAudioListener.Enabled = false;
        director.Played += OnPlayed;
        director.Stopped += OnStopped;
    }

    private TimelineActor[] Actors => [.. SceneObject.GetComponentsInChildren<TimelineActor>(includeInactive: true)];

    protected override void OnEnable()
    {
        var actors = Actors;
        var setLeader = Array.Exists(actors, static actor => actor.IsLeader);
        foreach (var actor in actors)
            actor.Initialize(setLeader);
        if (director is { PlayOnCreate: true })
            OnPlayed(director);
    }

    /// <summary>A held scene gives everything back now, as does one that is left in its middle.</summary>
    protected override void OnDisable()
    {
        if (hasTaken)
            ReturnToScene(true);
    }

    /// <summary>Once a play.</summary>
    public void OnPlayed(TimelineDirector played)
    {
        if (isPlaying)
            return;
        isPlaying = true;
        played.SceneObject.SetActive(true);
        played.Enabled = true;
        if (SkipEnvironmentSetting)
            return;
        hasTaken = true;
        if (TimelineCamera != null)
            UIManager.Instance.ChangeCamera(TimelineCamera);
        if (TimelineAudioListener != null)
            SwitchToggle(TimelineAudioListener, mainAudioListener = AudioListenerManager.Instance.MainAudioListener);
    }

    public void ReturnToScene(bool forceReturn)
    {
        if (!UIManager.IsAlive || !forceReturn && (TimelineFinishType == FinishType.Hold || SkipEnvironmentSetting))
            return;
        foreach (var actor in Actors)
            actor.OnStopped();
        // What another scene has taken since isn't given back a second time.
        if (!hasTaken)
            return;
        hasTaken = false;
        UIManager.Instance.ChangeCamera(null);
        if (TimelineAudioListener != null)
            SwitchToggle(mainAudioListener, TimelineAudioListener);
        if (screenTransitionTime > 0)
            UIManager.Instance.HideScreen(screenTransitionTime * 0.001f);
    }

    private void OnStopped(TimelineDirector stopped)
    {
        if (!isPlaying)
            return;
        isPlaying = false;
        switch (TimelineFinishType)
        {
            case FinishType.ReturnAndDisable:
                SceneObject.SetActive(false);
                break;
            case FinishType.ReturnAndDestroy:
                SceneObject.SetActive(false);
                Destroy(SceneObject);
                break;
            case FinishType.Hold:
                stopped.Enabled = false;
                break;
        }
    }

    private static void SwitchToggle(SoundListener? enable, SoundListener? disable)
    {
        if (enable != null && disable != null)
            (enable.Enabled, disable.Enabled) = (true, false);
    }
}
