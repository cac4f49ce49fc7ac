using System.Collections;
using System.Globalization;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>The film behind the boot, patch and title screens. Where there is none, the town's picture drifts slowly instead.</summary>
public sealed class UITitleVideoPlay : UIBase
{
    public const string ChoiceKey = "UserTitleVideoAudio";

    public static readonly (long Id, string Name) DefaultAudio = (1, "Theme_01");

    private const string DefaultVideo = "title";
    private const float BreathSeconds = 30;

    [Bind] public Picture texture = null!;
    [Bind] public Picture backdrop = null!;

    private VideoPlayer videoPlayer = null!;
    private float filledAspect;

    /// <summary>A chosen film or music was missing once; from then on the usual ones are played.</summary>
    public bool PlayDefault { get; private set; }

    public override bool IgnoreSetPanelDepth => true;

    public override bool HasBGM => false;

    protected override void OnCreate()
    {
        base.OnCreate();
        videoPlayer = GetOrAddComponent<VideoPlayer>();
        videoPlayer.IsLooping = true;
        videoPlayer.Path = VideoFile(DefaultVideo);
        texture.Alpha = 0;
    }

    private static string VideoFile(string name) => $"{GameMain.StreamingAssetsPath}/Video/{name}.mp4";

    /// <summary>What the account that logged in last has seen of the story decides; null when nothing is recorded for it.</summary>
    private static string[]? Choice =>
        Settings.Get(ChoiceKey).Split('|') is var parts && GameConfig.IsValidUserTitleVideoAudio(parts)
        && Settings.Get(UITitle.SAVE_UID_KEY) == parts[0] ? parts : null;

    public static string GetVideoName() => Choice?[1] ?? DefaultVideo;

    public static (long Id, string Name) GetAudioConfigs() => Choice is not string[] choice ? DefaultAudio
        : (long.TryParse(choice[2], NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var id) ? id : DefaultAudio.Id,
            choice[3]);

    /// <summary>While the picture still comes, a player may touch what lies over it.</summary>
    public override void InitOpenSequence() =>
        Sequencer.AddTrack(0, () => CoOpenAnimation(false, OnEndOpenAnimation, false), canTouch: true);

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        PlayTitleVideo();
    }

    public void PlayTitleVideo() =>
        StartRoutine(Co_PlayTitleVideo(VideoFile(GetVideoName()),
            $"{GameMain.StreamingAssetsPath}/Audio/BGM/{GetAudioConfigs().Name}.ogg"));

    private IEnumerator Co_PlayTitleVideo(string video, string audio)
    {
        yield return null;
        PlayDefault |= !File.Exists(video) || !File.Exists(audio);
        videoPlayer.Stop();
        videoPlayer.Path = PlayDefault ? VideoFile(DefaultVideo) : video;
        if (!File.Exists(videoPlayer.Path))
            yield break;
        videoPlayer.Prepare();
        while (!videoPlayer.IsPrepared)
            yield return WaitEndOfFrame.Instance;
        if (videoPlayer.Error != "")
            yield break;
        videoPlayer.Play();
        texture.Alpha = 1;
    }

    protected override void Update()
    {
        if (texture.Alpha > 0 && videoPlayer.Texture is Texture film && !ReferenceEquals(texture.Texture, film))
            texture.Texture = film;
        // A slow breath of the picture, half a minute long.
        var breath = (1 - MathF.Cos(Time.UnscaledNow * MathF.Tau / BreathSeconds)) / 2;
        backdrop.Transform.LocalScale = new Vector3(1.01f + 0.04f * breath);
        backdrop.Transform.LocalPosition = new Vector3(MathF.Sin(Time.UnscaledNow * MathF.Tau / BreathSeconds) * 12, 0, 0);
        if (InterfaceRoot.Current is not InterfaceRoot root || filledAspect == Engine.Screen.Aspect)
            return;
        // Both fill the window and keep their shape.
        filledAspect = Engine.Screen.Aspect;
        var high = MathF.Max(root.VisibleHeight, root.VisibleWidth * 9 / 16);
        foreach (var picture in new[] { texture, backdrop })
            picture.SetSize(new Vector2(high * 16 / 9, high));
    }

    protected override void OnPause(bool paused)
    {
        if (paused)
            videoPlayer.Pause();
        else if (SceneObject.ActiveInHierarchy && texture.Alpha > 0)
            videoPlayer.Play();
    }

    public override void OnAndroidBackButton()
    {
    }

    public override void OnClosed()
    {
        base.OnClosed();
        texture.Alpha = 0;
    }
}
