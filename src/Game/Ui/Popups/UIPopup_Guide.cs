namespace Zorv.Ui;

/// <summary>A word of the operator with a picture, and where it leads: to a page, or to a survey.</summary>
public sealed class UIPopup_Guide : UIBase
{
    [Bind] public ZorvButton cancelButton = null!, okButton = null!;
    [Bind] public Picture guideImageTexture = null!;
    [Bind] public Label messageLabel = null!;

    private ManagementGuidePopupData guidePopupData = new();

    /// <summary>Hears the name of the popup that took this one's place, or null.</summary>
    private Action<string?>? closeCallback;
    private Texture? picture;

    protected override void OnCreate()
    {
        base.OnCreate();
        cancelButton.onClick.Add(OnBack);
        okButton.onClick.Add(OnClickOkButton);
    }

    public void SetData(ManagementGuidePopupData guidePopupData, Action<string?>? closeCallback)
    {
        this.guidePopupData = guidePopupData;
        this.closeCallback = closeCallback;
        messageLabel.HasMarkup = false;
        messageLabel.Text = guidePopupData.Message ?? "";
        // There is a choice only where the answer leads somewhere.
        Utility.SetActive(cancelButton, guidePopupData.GuidePopupType == GuidePopupType.SurveyGuidePopup
            || !string.IsNullOrEmpty(guidePopupData.GotoUrl));
        cancelButton.GetComponentInParent<Flow>()?.Arrange();
    }

    /// <summary>The words don't wait for their picture.</summary>
    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (!string.IsNullOrEmpty(guidePopupData.FileName))
            StartRoutine(WebPicture.CoLoad(guidePopupData.Url + guidePopupData.FileName, Show));
    }

    private void Show(Texture? loaded)
    {
        Free();
        picture = loaded;
        if (loaded != null)
            guideImageTexture.Texture = loaded;
    }

    private void Free()
    {
        guideImageTexture.Texture = null;
        if (picture != null)
            Destroy(picture);
        picture = null;
    }

    public override void OnClosed()
    {
        base.OnClosed();
        Free();
    }

    /// <summary>The back key, too. A player that declines a survey is told where to find it.</summary>
    public override void OnBack()
    {
        UIManager.Instance.Close(this);
        var isSurvey = guidePopupData.GuidePopupType == GuidePopupType.SurveyGuidePopup;
        if (isSurvey)
            UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup.InitializeWithKey("Survey_Guide_Text", null));
        End(isSurvey ? nameof(UIPopup_System) : null);
    }

    public void OnClickOkButton()
    {
        const string settings = nameof(UIPopup_AccountSettings);
        UIManager.Instance.Close(this);
        var isSurvey = guidePopupData.GuidePopupType == GuidePopupType.SurveyGuidePopup;
        if (isSurvey)
            UIManager.Instance.OpenAsync(settings, null, static popup => popup.SceneObject.Call("SetScrollToBottom"));
        else if (!string.IsNullOrEmpty(guidePopupData.GotoUrl))
            Machine.OpenLink(guidePopupData.GotoUrl);
        End(isSurvey && UIManager.IsBuilt(settings) ? settings : null);
    }

    private void End(string? next)
    {
        var action = closeCallback;
        closeCallback = null;
        action?.Invoke(next);
    }

    public override void Sample()
    {
        SetData(new()
        {
            GuidePopupType = GuidePopupType.GuidePopup,
            Message = GameSetting.Language == Language.Jp ? "新学期が始まりました。" : "새 학기가 시작되었습니다."
        }, null);
        guideImageTexture.Load("Pages/Welcome", "", null);
    }
}
