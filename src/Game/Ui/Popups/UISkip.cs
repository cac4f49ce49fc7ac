namespace Zorv.Ui;

/// <summary>One button that skips what is running.</summary>
public sealed class UISkip : UIBase
{
    [Bind] public ZorvButton SkipButton = null!;

    private Action? skipAction;

    protected override void OnCreate()
    {
        base.OnCreate();
        SkipButton.onClick.Add(OnClickSkip);
    }

    public void Initialize(Action? action) => skipAction = action;

    /// <summary>Input stays blocked until what was skipped has ended.</summary>
    public void OnClickSkip()
    {
        UIManager.Instance.Close(this);
        var action = skipAction;
        skipAction = null;
        action?.Invoke();
        UIManager.CanInputLayer[InputLayer.Temp1] = false;
    }

    public override void OnAndroidBackButton() => OnClickSkip();
}
