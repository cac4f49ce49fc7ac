namespace Zorv.Ui;

/// Where the characters of a screen speak. It says something as soon as its screen opens.
public class SpineChatDialogContainer : Behaviour
{
    public event Action? Opened;

    public virtual void OnOpened() => Opened?.Invoke();
}
