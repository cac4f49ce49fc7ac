using System.Collections;

namespace Zorv.Ui;

public enum SwipeDir
{
    Left,
    Right,
    Up,
    Down,
}

/// <summary>The base of every screen and popup: the settings that the screen manager reads, and the steps of its life.</summary>
public abstract class UIBase : Behaviour
{
    /// <summary>The value is the frame rate itself.</summary>
    public enum UITargetFPS
    {
        DontCare = 0,
        FPS15 = 15,
        FPS20 = 20,
        FPS30 = 30,
    }

    public UITargetFPS TargetFPS;
    public UIManager.UISiblingPriority UIPriority = UIManager.UISiblingPriority.Normal;

    /// <summary>The way back leads through it; without this, going back closes it.</summary>
    public bool IsAddStack;
    public bool IsFadeOutIn;

    /// <summary>Made for a column that is higher than wide.</summary>
    public bool IsUpright;
    public bool IsAndroidBackButton = true;

    /// <summary>Only floats over another screen, which hears the back key in its place.</summary>
    public virtual bool IsFloating => false;
    public Action? androidBackButtonAction;
    public ClipPlayer? ChangeUIAni;

    /// <summary>Its opening animation is played backwards when it is left.</summary>
    public bool ReverseAni;

    /// <summary>The top bar slides out as soon as this screen begins to open.</summary>
    public bool HideTopBarOnOpenStart;
    public Camera? Camera3D;
    public Transform? Camera3DScreenCenterTransform;
    public bool ResetGameCameraTransform;
    public ScrollView[]? ScrollViewsToReset;
    [Authored] protected Panel? panelToAttachFromOtherUI;
    [Authored] protected bool shouldPlayBGM2nd, shouldPlayBGM3rd;

    private UITop? topBar;
    private UISequencer? _sequencer;
    private Routine? changeAniRoutine;

    public bool IsAnimationEnd { get; set; }

    public Routine? LoadingRoutine { get; private set; }

    public Routine? ClosingRoutine { get; private set; }

    public Panel? PanelToAttachFromOtherUI => panelToAttachFromOtherUI;

    public UITop? TopBar => topBar != null ? topBar : topBar = GetComponentInChildren<UITop>(includeInactive: true);

    public UISequencer Sequencer => _sequencer ??= new UISequencer(this);

    public bool IsSequencing => _sequencer is { IsPlaying: true };

    /// <summary>Nothing lies over it, or is on its way there.</summary>
    public bool IsWatched => UIManager.CanInputLayer.CanInput && UIManager.Instance.OpenUIList is [.., var top] && ReferenceEquals(top, this);

    /// <summary>Screens that must lie under this one when it is the first.</summary>
    public virtual List<string>? needStackUIs => null;

    /// <summary>Its panels keep the depths of the template.</summary>
    public virtual bool IgnoreSetPanelDepth => false;

    public virtual bool HasBGM => true;

    protected virtual bool AllowMultiTouch => false;

    public virtual bool ShouldPlayBGM2nd => shouldPlayBGM2nd;

    public virtual bool ShouldPlayBGM3rd => shouldPlayBGM3rd;

    protected override void OnCreate()
    {
        if (ChangeUIAni == null)
            ChangeUIAni = GetComponent<ClipPlayer>();
    }

    protected override void OnDisable() => StopRoutines();

    protected override void OnDestroy() => StopRoutines();

    private void StopRoutines()
    {
        if (!UIManager.IsAlive)
            return;
        UIManager.Instance.StopRoutine(LoadingRoutine);
        UIManager.Instance.StopRoutine(ClosingRoutine);
    }

    public virtual void Swipe(SwipeDir swipe)
    {
    }

    /// <summary>
    /// Fills the screen with something to look at, before it is shown: for `./play --shot NAME` and for the tests that open every screen.
    /// </summary>
    public virtual void Sample()
    {
    }

    /// <summary>The same before it loads, for screens that fetch what their callers have named.</summary>
    public virtual void SampleLoading()
    {
    }

    /// <summary>The same once it stands, for what its opening would overwrite.</summary>
    public virtual void SampleOpened()
    {
    }

    public void SetAndroidBackButtonAction(Action? action) => androidBackButtonAction = action;

    public virtual void InitOpenSequence() =>
        Sequencer.AddTrack(0, () => CoOpenAnimation(false, OnEndOpenAnimation, false));

    /// <summary>The number of the call that brought it.</summary>
    internal int OpeningCall { get; set; }

    public Routine? StartLoadingRoutine()
    {
        GetComponent<ScreenStage>()?.Begin();
        return LoadingRoutine = UIManager.Instance.StartRoutine(Co_Loading());
    }

    public Routine? StartClosingRoutine() => ClosingRoutine = UIManager.Instance.StartRoutine(Co_ClosingOnBack());

    /// <summary>Runs before the screen is shown, while it is still hidden.</summary>
    public virtual IEnumerator Co_Loading()
    {
        if (needStackUIs != null && UIManager.Instance.UIStack.Count == 0)
            yield return CreateStackUI();
        Sequencer.Clear();
        if (ChangeUIAni is ClipPlayer player && player != null && player.Clip is AnimationClip clip)
            Utility.SampleAnimation(player, clip.Name, 0);
    }

    /// <summary>Runs between its filling by the caller and its showing, for what it can only load when it knows what it is about.</summary>
    public virtual IEnumerator Co_Filled()
    {
        yield break;
    }

    /// <summary>The player comes back to it: it may ask for what it shows while the other screen fades.</summary>
    public virtual void LoadWhileFading()
    {
    }

    public virtual IEnumerator Co_ClosingOnBack()
    {
        yield break;
    }

    protected virtual IEnumerator CreateStackUI()
    {
        foreach (var name in needStackUIs ?? [])
        {
            // One that comes later has no place on the way back yet.
            if (UIManager.Instance.UIStack.Exists(screen => screen.Name == name) || !UIManager.IsBuilt(name))
                continue;
            var load = new Answer<UIBase?>(done => UIManager.Instance.GetAsync(name, done));
            yield return load;
            if (load.Value != null)
                UIManager.Instance.AddToStack(load.Value);
        }
    }

    public virtual void OnEndOpenAnimation() => MessagingSystem.Instance.TriggerMessage(new UIEndOpenAnimationMessage(this));

    public virtual void OnBack() => UIManager.Instance.OnBack(this);

    public virtual void OnAndroidBackButton() => OnBack();

    /// <summary>The button that the enter key presses, where only one answer can be given.</summary>
    public virtual ZorvButton? AnswerToEnter => null;

    /// <summary>`isBack` tells that the player came back to it.</summary>
    public virtual void OnOpened(bool isBack)
    {
        PlayBGM();
        if (ResetGameCameraTransform)
            UIManager.Instance.Reset3DCameraTransform();
        if (Sequencer.HasAnyTrack && !isBack)
            Sequencer.Play();
        else if (SceneObject.ActiveInHierarchy)
            StartRoutine(CoOpenAnimation(false, OnEndOpenAnimation, isBack));
        if (TopBar is UITop bar && bar != null)
            bar.PlayTween(true);
        MessagingSystem.Instance.TriggerMessage(new UIOpenMessage(this));
        if (IsFadeOutIn)
            UIManager.Instance.FadeInOrOut(true);
        if (ScrollViewsToReset is { Length: > 0 })
            StartRoutine(YieldScrollViewReset());
        LoadingRoutine = null;
        UIManager.Instance.AllowMultiTouch(AllowMultiTouch);
    }

    public virtual void PlayBGM()
    {
        if (!HasBGM || DataManager.Get<BGMData>() is not BGMData music)
            return;
        var row = ShouldPlayBGM3rd ? music.GetBGM3rdExcelByUIName(Name, 0)
            : ShouldPlayBGM2nd ? music.GetBGM2ndExcelByUIName(Name, 0) : music.GetBGMExcelByUIName(Name, 0);
        if (row != null)
            BGMPlayer.Instance.Play(row);
    }

    public void PlayBGMByEventId(long eventContentId)
    {
        if (DataManager.Get<BGMData>() is BGMData music
            && (music.GetBGMExcelByUIName(Name, eventContentId) ?? music.GetBGMExcelByUIName(Name, 0)) is BGMExcel row)
            BGMPlayer.Instance.Play(row);
    }

    protected virtual IEnumerator YieldScrollViewReset()
    {
        yield return WaitEndOfFrame.Instance;
        yield return WaitEndOfFrame.Instance;
        foreach (var view in ScrollViewsToReset ?? [])
        {
            if (view == null)
                continue;
            view.Panel.UpdateAnchors();
            view.ResetPosition();
        }
    }

    /// <summary>Draws itself anew.</summary>
    public virtual void Refresh()
    {
    }

    public virtual void OnClosed()
    {
        ChangeFPS(true);
        IsAnimationEnd = false;
        MessagingSystem.Instance.TriggerMessage(new UICloseMessage(this));
        ClosingRoutine = null;
    }

    public virtual IEnumerator CoOpenAnimation(bool close, Action? endAction, bool isBack)
    {
        IsAnimationEnd = false;
        if (isBack)
            ChangeFPS(true);
        if (ChangeUIAni is ClipPlayer player && player != null && player.Clip is AnimationClip clip)
        {
            var host = UIManager.Instance;
            host.StopRoutine(changeAniRoutine);
            changeAniRoutine = host.StartRoutine(close ? Utility.ReverseNonTimeScale(player, clip, null)
                : Utility.Play(player, clip.Name, false, null));
            yield return changeAniRoutine;
        }
        IsAnimationEnd = true;
        // Every open and every way back has blocked this.
        if (!close)
            UIManager.Instance.EndOpening(this);
        ChangeFPS(isBack);
        endAction?.Invoke();
    }

    /// <summary>Plays a short story the first time the screen opens; the screen waits behind it.</summary>
    protected virtual void ShowContentScenarioOnOpen(string scenarioKey, SpineChatDialogContainer? spineChatContainer,
        Action? afterScenarioAction, Action? noScenarioAction)
    {
        var isPlayed = ZorvAccount.Instance.ScenarioHistory.TryShowContentsScenario(scenarioKey, () =>
        {
            SceneObject.SetActive(true);
            AfterContentScenario(spineChatContainer, afterScenarioAction);
        });
        if (isPlayed)
        {
            if (Sequencer.HasAnyTrack)
                Sequencer.Clear();
            SceneObject.SetActive(false);
            return;
        }
        PlaySpineChatOnOpen(spineChatContainer);
        noScenarioAction?.Invoke();
    }

    /// <summary>The screen waits behind the story, which `record` notes as told, and opens anew for `next`.</summary>
    protected void PlayStoryOnOpen(long[] groups, Action record, Action next)
    {
        Sequencer.Clear();
        SceneObject.SetActive(false);
        TaskManager.Instance.GetOrAddTask<ScenarioTask>().StartScenarioGroupContinuous(groups, () =>
        {
            SceneObject.SetActive(true);
            UIManager.Instance.Close<UIScenarioNew>();
            record();
            AfterContentScenario(null, next);
        }, 0, true);
    }

    protected virtual void AfterContentScenario(SpineChatDialogContainer? spineChat, Action? afterShowAction)
    {
        UIManager.Instance.FadeInOrOut(true);
        InitOpenSequence();
        PlaySpineChatOnOpen(spineChat);
        Sequencer.Play();
        afterShowAction?.Invoke();
    }

    protected virtual void PlaySpineChatOnOpen(SpineChatDialogContainer? spineChat)
    {
        if (spineChat != null)
            spineChat.OnOpened();
    }

    protected void ChangeFPS(bool isBack)
    {
        if (TargetFPS == UITargetFPS.DontCare)
            return;
        if (!isBack)
            GraphicsManager.Instance.SetFPS((int)TargetFPS);
        else if (DeviceSaveDataRepository.IsAlive && DeviceSaveDataRepository.Instance.Contains<DeviceOption>())
            GraphicsManager.Instance.SetFPS(DeviceSaveDataRepository.Instance.Get<DeviceOption>().FPS);
        else
            GraphicsManager.Instance.SetFPS(FPS.High);
    }

    protected void OnScaleChanged()
    {
        if (GetComponentInChildren<Panel>() is not Panel panel)
            return;
        panel.Refresh();
        foreach (var rect in panel.GetComponentsInChildren<LayoutRect>())
            rect.UpdateAnchors();
    }
}
