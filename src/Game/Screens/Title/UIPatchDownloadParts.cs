/*
 * Two small popup behaviours that show a title and a message; the second also has a button, whose
 * click plays an optional sound and then raises Confirmed, leaving the reaction to its
 * subscribers.
 */
namespace Zorv.Screens;

public sealed class UIPatchDownloadAlertPopup : Behaviour
{
    [Bind] public Label titleLabel = null!;
    [Bind] public Label messageLabel = null!;

    public void Set(string title, string message) => (titleLabel.Text, messageLabel.Text) = (title, message);
}

public sealed class UIPatchDownloadAskPopup : Behaviour
{
    [Bind] public Label titleLabel = null!;
    [Bind] public Label messageLabel = null!;
    [Bind(Optional = true)] public Label? confirmButtonLabel;
    [Bind] public ZorvButton confirmButton = null!;
    [Bind(Optional = true)] public SoundSource? audioSource;

    public event Action? Confirmed;

    protected override void OnCreate() => confirmButton.onClick.Add(OnClickConfirmButton);

    public void Set(string title, string message, string confirmButton)
    {
        titleLabel.Text = title;
        messageLabel.Text = message;
        // The binding may leave this label empty, so Set then looks for one below the button, even
        // an inactive one, and keeps it. If none is found, the button's text is skipped.
        if (confirmButtonLabel == null)
            confirmButtonLabel = this.confirmButton.GetComponentInChildren<Label>(includeInactive: true);
        if (confirmButtonLabel != null)
            confirmButtonLabel.Text = confirmButton;
    }

    public void OnClickConfirmButton()
    {
        if (audioSource != null)
            audioSource.Play();
        Confirmed?.Invoke();
    }
}
