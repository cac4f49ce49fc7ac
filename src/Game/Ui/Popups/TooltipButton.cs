namespace Zorv.Ui;

/// <summary>Knows which parcel the player may ask about. There is no tooltip to open yet.</summary>
public sealed class TooltipButton : Behaviour
{
    public bool showShortcut;

    /// <summary>What the tooltip stands beside.</summary>
    public Widget? Layout { get; set; }

    public ParcelKeyPair ParcelKey { get; set; }

    public long TargetCount { get; set; }

    private AssetObjectBase? assetObjectBase;

    public bool IsShortcutVisible => showShortcut;

    public void SetShortcutVisibility(bool show) => showShortcut = show;

    /// <summary>What the player owns tells its own values, instead of what its kind is.</summary>
    public void SetStatDisplay(AssetObjectBase? asset) => assetObjectBase = asset;
}

/// <summary>The parcel that the player is on the way to collect: what it is, and how many are wanted.</summary>
public static class TooltipTargetParcel
{
    public static ParcelKeyPair ParcelKey { get; private set; }

    public static long TargetCount { get; private set; }

    public static void Register(ParcelKeyPair parcelKey, long targetCount) => (ParcelKey, TargetCount) = (parcelKey, targetCount);

    public static void Clear() => Register(ParcelKeyPair.Empty, 0);
}
