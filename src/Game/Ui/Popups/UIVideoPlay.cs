using System.Collections;

namespace Zorv.Ui;

/// <summary>
/// Plays one film over everything, with a sound track of its own if it has one, and lets the player skip it where the caller allows that.
/// </summary>
public class UIVideoPlay : UIBase
{
    public enum CanNotTouchTypes
    {
        /// <summary>No skip and no question.</summary>
        None,

        /// <summary>The back key asks whether to quit the game.</summary>
        Never,

        /// <summary>Like `Never` until the story was cleared once.</summary>
        TouchableByMode,
    }

    private const int FramesBeforeResume = 10;
    private const float LongestWait = 10;

    public Action? EndAction;
    public VideoPlayer VideoPlayer = null!;
    public bool CanTouch;
    [Bind(Optional = true)] public Picture? BGTexture;
    public SoundSource AudioSource = null!;

    private string audioName = "";
    private Camera? videoCamera;
    private int cachedCullingMask, film;
    private Routine? resumeRoutine;

    public CanNotTouchTypes CanNotTouchType { get; set; }

    /// <summary>The running story's entry, when one runs that was cleared before.</summary>
    public static Func<bool> IsClearedStory { get; set; } = static () => false;

    private bool IsTouchableByMode => CanNotTouchType == CanNotTouchTypes.TouchableByMode && IsClearedStory();

    private static DeviceOption.Audio? Music =>
        DeviceSaveDataRepository.IsAlive && DeviceSaveDataRepository.Instance.Contains<DeviceOption>()
        ? DeviceSaveDataRepository.Instance.Get<DeviceOption>().BGM : null;

    private static float MusicVolume => Music?.GetVolume() ?? 1;

    // Opening.

    public static void Open(string videoName, Action? endAction, bool canTouch) => OpenWithAudio(videoName, "", endAction, canTouch);

    public static void OpenWithAudio(string videoName, string audioName, Action? endAction, bool canTouch) => Open(endAction, screen =>
    {
        screen.Prepare(MediaService.VideoFileURL("Video/" + videoName), endAction, canTouch, CanNotTouchTypes.None);
        screen.audioName = audioName == "" ? "" : "Audio/Videos/" + audioName;
        screen.VideoPlayer.WantsSound = audioName == "";
    });

    /// <summary>Without the screen the game goes on at once. A film that ends while it still opens has told so by itself.</summary>
    private static void Open(Action? endAction, Action<UIVideoPlay> prepare)
    {
        var isPrepared = false;
        UIManager.Instance.OpenAsync<UIVideoPlay>(beforeLoading: screen =>
        {
            prepare(screen);
            isPrepared = true;
        }, refused: () =>
        {
            if (!isPrepared)
                endAction?.Invoke();
        });
    }

    /// <summary>The film about the game. A world without one goes on at once.</summary>
    public static void OpenPV(Action? endAction)
    {
        if (MediaService.VideoFileURL("Video/pv-v") == "")
            endAction?.Invoke();
        else
            OpenWithAudio("pv-v", "pv-a", endAction, true);
    }

    /// <summary>The film's own sound stays out.</summary>
    public static void OpenScenario(string videoName, string audioName, Action? endAction, bool canTouch, CanNotTouchTypes type) =>
        Open(endAction, screen =>
    {
        screen.Prepare(MediaService.VideoFileURL(videoName), endAction, canTouch, type);
        screen.audioName = audioName;
    });

    protected void Prepare(string path, Action? endAction, bool canTouch, CanNotTouchTypes type)
    {
        film++;
        VideoPlayer.Stop();
        AudioSource.Stop();
        AudioSource.Clip = null;
        VideoPlayer.Path = path;
        VideoPlayer.WantsSound = false;
        EndAction = endAction;
        CanTouch = canTouch;
        CanNotTouchType = type;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        VideoPlayer = VideoPlayer != null ? VideoPlayer : GetOrAddComponent<VideoPlayer>();
        AudioSource = AudioSource != null ? AudioSource : GetOrAddComponent<SoundSource>();
        VideoPlayer.Ended += OnLoopPointReached;
        if (BGTexture != null)
            BGTexture.Color = Color.Black;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Still changed when this film takes the place of another.
        if (videoCamera == null && (videoCamera = UIManager.Instance.CurrentCamera) != null)
        {
            cachedCullingMask = videoCamera.CullingMask;
            videoCamera.CullingMask = UIManager.Instance.UICullingMask;
        }
        StartRoutine(CoPlay());
    }

    private IEnumerator CoPlay()
    {
        VideoPlayer.Prepare();
        if (audioName != "" && Music is not { Mute: Mute.On })
        {
            var wanted = film;
            var load = new Answer<SoundClip?>(done => MediaService.LoadBGMAsync(audioName, true, done));
            yield return load;
            // The sound may come when the next film is already prepared.
            if (film == wanted)
            {
                AudioSource.Clip = load.Value;
                AudioSource.Volume = MusicVolume;
            }
        }
        for (var waited = 0f; !VideoPlayer.IsPrepared && VideoPlayer.Error == "" && waited < LongestWait; waited += Time.UnscaledDelta)
            yield return WaitEndOfFrame.Instance;
        if (!VideoPlayer.IsPrepared)
        {
            // A film that can't be shown counts as played, or the story would stand still.
            Log.Warning($"The film '{VideoPlayer.Path}' can't be played: {VideoPlayer.Error}");
            EndVideo();
            yield break;
        }
        if (VideoPlayer.SoundTrack is SoundClip own)
        {
            AudioSource.Clip = own;
            AudioSource.Volume = 1;
        }
        VideoPlayer.Play();
        if (BGTexture != null)
        {
            BGTexture.Texture = VideoPlayer.Texture;
            BGTexture.Color = Color.White;
        }
        if (AudioSource.Clip != null)
        {
            AudioSource.Time = 0;
            AudioSource.Play();
        }
    }

    /// <summary>The film's picture may come later than its first moment.</summary>
    protected override void LateUpdate()
    {
        if (VideoPlayer.IsPlaying && BGTexture != null && BGTexture.Texture == null)
            BGTexture.Texture = VideoPlayer.Texture;
    }

    public override void OnClosed()
    {
        if (videoCamera != null)
            videoCamera.CullingMask = cachedCullingMask;
        videoCamera = null;
        base.OnClosed();
    }

    // Ending.

    public virtual void OnClick()
    {
        if (!CanTouch && !IsTouchableByMode)
            return;
        // The next film may run by the time the player answers.
        var asked = film;
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeOkCancelWithKey("CheckSkip", () =>
        {
            if (film == asked)
                EndVideo();
        }, null));
    }

    public override void OnAndroidBackButton()
    {
        if (!CanTouch && (CanNotTouchType == CanNotTouchTypes.Never || CanNotTouchType == CanNotTouchTypes.TouchableByMode
            && !IsTouchableByMode))
            UIManager.Instance.OpenQuitPopup();
        else
            OnClick();
    }

    private void OnLoopPointReached(VideoPlayer player)
    {
        if (!player.IsLooping)
            EndVideo();
    }

    public void EndVideo()
    {
        if (!UIManager.Instance.IsOpened(Name))
            return;
        ClearVideo();
        UIManager.Instance.Close(this);
        var action = EndAction;
        EndAction = null;
        action?.Invoke();
    }

    public void ClearVideo()
    {
        if (BGTexture != null)
        {
            BGTexture.Texture = null;
            BGTexture.Color = Color.Black;
        }
        VideoPlayer.Stop();
        AudioSource.Stop();
        AudioSource.Clip = null;
        audioName = "";
    }

    protected override void OnPause(bool paused)
    {
        if (AudioSource == null || AudioSource.Clip == null || !SceneObject.ActiveInHierarchy)
            return;
        StopRoutine(resumeRoutine);
        if (paused)
        {
            AudioSource.Stop();
            VideoPlayer.Pause();
        }
        else
        {
            resumeRoutine = StartRoutine(CoResume());
        }
    }

    /// <summary>Film and sound start again in step.</summary>
    private IEnumerator CoResume()
    {
        for (var i = 0; i < FramesBeforeResume; i++)
            yield return WaitEndOfFrame.Instance;
        VideoPlayer.Play();
        AudioSource.Time = VideoPlayer.Time;
        AudioSource.Play();
    }
}
