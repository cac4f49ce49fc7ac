namespace Zorv.Screens;

/// <summary>Hands taps and held fingers on to the material around it.</summary>
public sealed class GrowthTouch : Behaviour, ITouchHandler
{
    /// <summary>Takes out instead of putting in.</summary>
    public bool IsTaking;

    private UIInputItemController? material;

    private UIInputItemController? Material => material != null ? material : material = GetComponentInParent<UIInputItemController>();

    public void OnPress(bool isDown)
    {
        if (IsTaking)
            Material?.OnPressTakeOutItem(isDown);
        else
            Material?.OnPressItem(isDown);
    }

    public void OnClick()
    {
        if (IsTaking)
            Material?.OnClickTakeOutItem();
        else
            Material?.OnClickItem();
    }
}
