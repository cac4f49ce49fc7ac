/*
 * Lends a scripted scene its own camera, light, character light and sound listener, and gives the
 * game's back afterwards. OnPlayed takes them and sets `hasTaken`; ReturnToScene gives them back
 * and clears it. OnDisable forces that return, so switching the object off at the end of a play is
 * enough to restore the game. `isPlaying` is kept apart from `hasTaken`, since a play may leave
 * the environment alone and a held scene keeps it after the play has stopped.
 */
namespace Zorv.Presentation;

/// <summary>Swaps camera, light and ear of the game for those of a scripted scene while its director plays.</summary>
public sealed class TimelineEnvironment : Behaviour
{
    private const string MainLightTag = "MainLight";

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
    public Light? TimelineLight;
    public CharacterLight? TimelineCharLight;
    public SoundListener? TimelineAudioListener;

    /// <summary>The scene's light shines as the place's own does, only from elsewhere.</summary>
    public bool UseMainLightColor;

    /// <summary>Milliseconds for which the screen is covered on the way back.</summary>
    public float screenTransitionTime;

    private TimelineDirector? director;
    private Light? mainLight;
    private SoundListener? mainAudioListener;
    /// <summary>
    /// `isPlaying` lasts from OnPlayed to OnStopped; `hasTaken` lasts until ReturnToScene has given
    /// things back.
    /// </summary>
    private bool isPlaying, hasTaken;

    public bool SkipEnvironmentSetting { get; set; }

    protected override void OnCreate()
    {
        // Without a director the object switches itself off and subscribes to nothing.
        director = GetComponent<TimelineDirector>();
        if (director == null)
        {
            SceneObject.SetActive(false);
            return;
        }
        // The scene's own parts stay dark and deaf until OnPlayed, so they don't compete with the
        // game's while the scene waits.
        Behaviour?[] own = [TimelineLight, TimelineCharLight, TimelineAudioListener];
        foreach (var part in own)
            if (part != null)
                part.Enabled = false;
        director.Played += OnPlayed;
        director.Stopped += OnStopped;
    }

    /// <summary>
    /// Searched anew at each use, so actors added since are found; inactive ones count too.
    /// </summary>
    private TimelineActor[] Actors => [.. SceneObject.GetComponentsInChildren<TimelineActor>(includeInactive: true)];

    protected override void OnEnable()
    {
        var actors = Actors;
        // Needs the whole list before the first Initialize, because every actor is told whether
        // any of them is the leader.
        var setLeader = Array.Exists(actors, static actor => actor.IsLeader);
        foreach (var actor in actors)
            actor.Initialize(setLeader);
        // Doesn't wait for the director's Played event; if that follows during the same play,
        // `isPlaying` makes it do nothing.
        if (director is { PlayOnCreate: true })
            OnPlayed(director);
    }

    /// <summary>A held scene gives everything back now, as does one that is left in its middle.</summary>
    protected override void OnDisable()
    {
        // Forced, because an unforced return would leave a held scene in place.
        if (hasTaken)
            ReturnToScene(true);
    }

    /// <summary>Once a play.</summary>
    public void OnPlayed(TimelineDirector played)
    {
        if (isPlaying)
            return;
        // Set before the object is activated: that can run OnEnable, which may call this method
        // again.
        isPlaying = true;
        played.SceneObject.SetActive(true);
        // Undoes what Hold does to the director in OnStopped.
        played.Enabled = true;
        // Leaves before `hasTaken` is set, so that nothing is given back later that was never
        // taken.
        if (SkipEnvironmentSetting)
            return;
        hasTaken = true;
        if (TimelineCamera != null)
            UIManager.Instance.ChangeCamera(TimelineCamera);
        TakeLight();
        if (TimelineAudioListener != null)
            SwitchToggle(TimelineAudioListener, mainAudioListener = AudioListenerManager.Instance.MainAudioListener);
    }

    private void TakeLight()
    {
        if (TimelineLight != null)
        {
            // The first tagged object that carries a Light counts. If there is none, SwitchToggle
            // changes nothing and the scene's light stays off.
            mainLight = SceneObject.WithTag(MainLightTag).Select(static sun => sun.GetComponent<Light>())
                .FirstOrDefault(static light => light != null);
            if (UseMainLightColor && mainLight != null)
                TimelineLight.Color = mainLight.Color;
            SwitchToggle(TimelineLight, mainLight);
        }
        if (TimelineCharLight != null)
            TimelineCharLight.Enabled = true;
    }

    public void ReturnToScene(bool forceReturn)
    {
        // A dead UIManager stops even a forced return, as the camera couldn't be given back.
        // Otherwise only an unforced return is refused, for Hold or when the environment was
        // skipped.
        if (!UIManager.IsAlive || !forceReturn && (TimelineFinishType == FinishType.Hold || SkipEnvironmentSetting))
            return;
        // Comes before the check of `hasTaken`, so the actors are told even when the scene took
        // nothing.
        foreach (var actor in Actors)
            actor.OnStopped();
        // What another scene has taken since isn't given back a second time.
        if (!hasTaken)
            return;
        hasTaken = false;
        UIManager.Instance.ChangeCamera(null);
        if (TimelineLight != null)
            SwitchToggle(mainLight, TimelineLight);
        if (TimelineCharLight != null)
            TimelineCharLight.Enabled = false;
        if (TimelineAudioListener != null)
            SwitchToggle(mainAudioListener, TimelineAudioListener);
        // Milliseconds become seconds: 500 covers the screen for 0.5; zero or less doesn't cover
        // it.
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
                // Switching off leads to OnDisable, which returns the environment; no call to
                // ReturnToScene is needed here.
                SceneObject.SetActive(false);
                break;
            case FinishType.ReturnAndDestroy:
                SceneObject.SetActive(false);
                Destroy(SceneObject);
                break;
            case FinishType.Hold:
                // The object stays active, so OnDisable doesn't run yet and the scene keeps what
                // it took.
                stopped.Enabled = false;
                break;
        }
    }

    /// <summary>There is always one of the two.</summary>
    private static void SwitchToggle(Behaviour? enable, Behaviour? disable)
    {
        // With either one missing neither is touched, so the last working light or listener isn't
        // switched off without a replacement.
        if (enable != null && disable != null)
        {
            enable.Enabled = true;
            disable.Enabled = false;
        }
    }
}
