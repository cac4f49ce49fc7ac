namespace Zorv.Ui;

/// One button that skips what is running.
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

    /// Input stays blocked until what was skipped has ended.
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
