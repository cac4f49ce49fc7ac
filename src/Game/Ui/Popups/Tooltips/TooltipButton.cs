namespace Zorv.Ui;

/// <summary>On a card: a tap tells what it shows, another one closes that again.</summary>
public class TooltipButton : Behaviour, ITouchHandler
{
    [Authored] private bool showShortcut;

    private AssetObjectBase? assetObjectBase;

    /// <summary>What the tooltip stands beside.</summary>
    public Widget? Layout { get; set; }

    /// <summary>What it tells of. Whatever fills the card sets it; without one a tap does nothing.</summary>
    public ParcelKeyPair ParcelKey { get; set; }

    public long TargetCount { get; set; }

    public bool IsShortcutVisible => showShortcut;

    public void SetShortcutVisibility(bool show) => showShortcut = show;

    /// <summary>What the player owns tells its own values, instead of what its kind is.</summary>
    public void SetStatDisplay(AssetObjectBase? asset) => assetObjectBase = asset;

    public void OnClick()
    {
        if (Layout == null)
            Layout = GetComponent<Widget>();
        if (!Enabled || Layout == null || ParcelKey.Type == ParcelType.None)
            return;
        if (UIManager.Instance.IsOpened<UIPopup_Tooltip>())
            UIManager.Instance.Get<UIPopup_Tooltip>()!.OnBack();
        else
            OnClickImpl();
    }

    protected virtual void OnClickImpl() =>
        UIManager.Instance.OpenAsync<UIPopup_Tooltip>(popup => popup.SetTarget(Transform), beforeLoading: popup =>
        {
            if (assetObjectBase != null)
                popup.SetData(ParcelKey, Layout!, assetObjectBase, TargetCount);
            else
                popup.SetData(ParcelKey, Layout!, showShortcut, TargetCount);
        });
}
