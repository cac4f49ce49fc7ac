namespace Zorv.Screens;

/// <summary>The player's own buttons: log, automatic play, the picture alone, and leaving the scene out.</summary>
public sealed class UIScenarioButtons : Behaviour
{
    [Bind] public ZorvToggle autoToggle = null!;
    [Bind] public SceneObject menuPopup = null!;

    /// <summary>Moves while the story goes on by itself.</summary>
    [Bind] public SceneObject autoParticle = null!;
    [Bind] public ZorvButton menuButton = null!;

    /// <summary>Over the whole screen while only the picture is shown.</summary>
    [Bind] public ZorvButton showZorvButton = null!;
    [Bind] public SceneObject menu = null!;

    private bool hideMenuCheck;
    private long groupId;

    private UIScenarioNew Screen => SceneObject.GetComponentInParent<UIScenarioNew>()!;

    /// <summary>The story lets the player use them, also while only the picture is shown.</summary>
    public bool IsShown { get; private set; }

    public bool IsInterfaceHidden => showZorvButton.SceneObject.ActiveSelf;

    /// <summary>Rests while the story hides the menu.</summary>
    public bool IsAutoOn => autoToggle.Value && IsShown;

    protected override void OnCreate() => autoToggle.OnChanged += (_, isOn) =>
    {
        autoParticle.SetActive(isOn);
        if (isOn)
            Screen.script.HandleAuto();
    };

    /// <summary>Automatic play goes on from one group to the next.</summary>
    public void InitButtonsWhenStartGroup()
    {
        hideMenuCheck = false;
        showZorvButton.SceneObject.SetActive(false);
        Init(false);
    }

    public void InitButtons(ScenarioScriptInfo step)
    {
        groupId = step.GroupId;
        if (step.MenuButtonStateName != "")
            hideMenuCheck = step.MenuButtonStateName == "hidemenu";
        Init(!hideMenuCheck && !step.IsTitle && !step.IsEnding && step.Transition == 0);
    }

    public void Init(bool showButtons)
    {
        IsShown = showButtons;
        menuPopup.SetActive(false);
        Refresh();
    }

    private void Refresh()
    {
        menu.SetActive(IsShown && !IsInterfaceHidden);
        menuButton.SceneObject.SetActive(!menuPopup.ActiveSelf);
    }

    public void SetAutoOff()
    {
        if (autoToggle.Value)
            autoToggle.Value = false;
    }

    public void OnClickMenuButton()
    {
        menuPopup.SetActive(!menuPopup.ActiveSelf);
        Refresh();
    }

    public void OnClickHideUIs()
    {
        SetAutoOff();
        menuPopup.SetActive(false);
        showZorvButton.SceneObject.SetActive(true);
        Refresh();
        Screen.script.Refresh();
    }

    public void OnClickShowUIs()
    {
        showZorvButton.SceneObject.SetActive(false);
        Refresh();
        Screen.script.Refresh();
    }

    public void OnClickSkip()
    {
        SetAutoOff();
        UIManager.Instance.OpenAsync<UIPopup_ScenarioSkip>(popup => popup.SetData(groupId));
    }
}

/// <summary>Tells what would be missed, and asks.</summary>
public sealed class UIPopup_ScenarioSkip : UIBase
{
    [Bind] public Label digestTitle = null!;
    [Bind] public Label digestDescription = null!;

    public void SetData(long scenarioGroupId)
    {
        digestTitle.Text = ScreenLooks.Localize($"ScenarioDigest_Title_{scenarioGroupId}");
        digestDescription.Text = StoryText.WithNames(ScreenLooks.Localize($"ScenarioDigest_Description_{scenarioGroupId}"));
    }

    public void OnClickConfirm()
    {
        OnBack();
        SoundManager.Instance.StopDialogVoice();
        MessagingSystem.Instance.TriggerMessage(new ScenarioSkipConfirmMessage());
    }

    public override void Sample() => SetData(110101);
}
