/*
 * Closes itself and then runs the action handed over by SetData, with input on its layer held back
 * from the moment of closing.
 */
namespace Zorv.Screens;

/// <summary>After the last episode. Its close button starts the game anew, and says so.</summary>
public sealed class UIScenarioEndReward : UIBase
{
    [Bind] public ZorvButton closeButton = null!;

    public Action? CloseAction { get; private set; }

    protected override void OnCreate()
    {
        base.OnCreate();
        closeButton.onClick.Add(OnBack);
    }

    public void SetData(Action? closeAction) => CloseAction = closeAction;

    public override void InitOpenSequence()
    {
    }

    public override void OnOpened(bool isBack)
    {
        UIManager.CanInputLayer[InputLayer.UIOpen] = true;
        base.OnOpened(isBack);
    }

    /// <summary>Whatever follows gives the touches back.</summary>
    public override void OnBack()
    {
        // Touches are blocked only if an action follows, since nothing here would allow them again
        // without one.
        if (CloseAction != null)
            UIManager.CanInputLayer[InputLayer.UIOpen] = false;
        UIManager.Instance.Close(this);
        CloseAction?.Invoke();
    }

    public override void OnAndroidBackButton()
    {
        // While the button is hidden, the back key offers to quit the game instead of closing the
        // screen.
        if (closeButton.SceneObject.ActiveInHierarchy)
            OnBack();
        else
            UIManager.Instance.OpenQuitPopup();
    }
}
