namespace Zorv.Ui;

/// <summary>A panel that shows lines of the log as one text.</summary>
public sealed class LogPopup : Behaviour
{
    [Bind] public Label Label = null!;
    [Bind] public ZorvButton CloseButton = null!;
    [Bind] public ScrollView scrollView = null!;

    protected override void OnCreate() => CloseButton.onClick.Add(Close);

    /// <summary>A record brings its own line end.</summary>
    public void Open(List<LogCacher.Log> logs)
    {
        SceneObject.SetActive(true);
        Label.Text = string.Concat(logs.Select(static log => log.message));
        scrollView.ResetPosition();
    }

    public void Close() => SceneObject.SetActive(false);
}
