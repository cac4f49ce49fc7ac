namespace Zorv.Screens;

/// <summary>A card of the player's hand in battle. A press that is released on it uses it.</summary>
public sealed class UISkillCard : Behaviour, ITouchHandler
{
    private bool isPressStarted;

    public event Action? Used;

    public void OnPress(bool press)
    {
        if (!press && isPressStarted)
            Used?.Invoke();
        isPressStarted = press;
    }
}
