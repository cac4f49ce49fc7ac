namespace Zorv.Presentation;

/// <summary>Leads into a cut-in and out of it: what was seen last lies over the new picture for a moment, and leaves it.</summary>
public sealed class ExSkillTransitionPlayer : Behaviour
{
    /// <summary>Just behind the nearest that the camera draws.</summary>
    private const float BehindNear = 1.02f;

    /// <summary>Shows what was seen; its parent is as large as the screen.</summary>
    public SpriteRenderer? screen;

    private TimelineDirector? director;
    private FxKeepScreenSpaceSize? resizer;
    private Texture? renderTexture;
    private Camera? target;
    private bool isHolding;

    /// <summary>Something of what was seen last still lies over the battle.</summary>
    public bool IsLeaving => isHolding;

    /// <summary>So near the camera, its last step already leaves the picture behind it.</summary>
    protected override LateStage LateStage => LateStage.Followers;

    protected override void OnCreate()
    {
        director = GetComponent<TimelineDirector>();
        resizer = GetComponent<FxKeepScreenSpaceSize>();
        SceneObject.GetOrAddComponent<TimelineEnvironment>().TimelineFinishType = TimelineEnvironment.FinishType.Return;
        if (resizer != null)
            resizer.Enabled = false;
    }

    /// <summary>Half as large as the screen: it flies by.</summary>
    public void Capture(Camera? cam)
    {
        ReleaseTexture();
        if (cam == null || screen == null)
            return;
        renderTexture = Texture.Target(Math.Max(1, (int)MathF.Round(Screen.Width * 0.5f)),
            Math.Max(1, (int)MathF.Round(Screen.Height * 0.5f)));
        cam.RenderInto(renderTexture);
        screen.Texture = renderTexture;
    }

    /// <summary>Over that camera's picture.</summary>
    public void Resize(Camera? cam)
    {
        target = cam;
        if (cam == null || resizer == null)
            return;
        resizer.Camera = cam;
        resizer.InitializeOnEnable = false;
        Place();
        resizer.ResizeMode = FxKeepScreenSpaceSize.ResizeType.FullScreen;
        resizer.Initialize();
        resizer.Enabled = true;
    }

    protected override void LateUpdate() => Place();

    private void Place()
    {
        if (target == null)
            return;
        Transform.Position = target.Transform.Position + target.Transform.Forward * (target.Near * BehindNear);
        Transform.Rotation = target.Transform.Rotation;
    }

    /// <summary>The battle waits below it until it is gone, so that nothing is missed. Before it plays.</summary>
    public void Hold(float speed)
    {
        isHolding = true;
        TimeScaleService.Pause(this, 0, speed);
    }

    private void LetGo()
    {
        if (!isHolding)
            return;
        isHolding = false;
        TimeScaleService.Resume(this);
    }

    /// <summary>`lastFrameAction` comes in any case.</summary>
    public void Play(float timeScale, Action? lastFrameAction)
    {
        if (director is not { Timeline: Timeline timeline } || renderTexture == null)
        {
            OnStopped();
            lastFrameAction?.Invoke();
            return;
        }
        SceneObject.SetActive(true);
        TimeLinePlayer.Instance.Play(director, timeline, timeScale, false, OnStopped, lastFrameAction);
    }

    private void OnStopped()
    {
        LetGo();
        if (this == null)
            return;
        SceneObject.SetActive(false);
        ReleaseTexture();
        if (resizer != null)
            resizer.Enabled = false;
        target = null;
    }

    private void ReleaseTexture()
    {
        if (screen != null)
            screen.Texture = null;
        Destroy(renderTexture);
        renderTexture = null;
    }

    protected override void OnDestroy()
    {
        LetGo();
        ReleaseTexture();
    }
}
