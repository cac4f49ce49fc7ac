/*
 * Fills the tooltips for parcels and shortcuts from their info objects. Each class overrides
 * SetDataInternal to copy its data into bound labels or the shortcut list, and those that show a
 * parcel share ParcelTexts for its name and description. The two with a list also pass Resize on
 * to the scroll controller, which works from the number of rows, so the rows have to be added
 * before it runs.
 */
using System.Globalization;

namespace Zorv.Ui;

/// <summary>A thing's name and description, and where it can be had.</summary>
public sealed class UIParcelTooltip : UITooltipBase<ParcelTooltipInfo>
{
    [Bind] public Label nameLabel = null!;
    [Bind] public Label descLabel = null!;
    [Bind] public TooltipShortcutScrollController scrollController = null!;

    protected override void SetDataInternal(ParcelTooltipInfo data)
    {
        ParcelTexts.Show(data.Parcel, nameLabel, descLabel);
        scrollController.ClearItems();
        scrollController.AddItems(data.Shortcuts);
    }

    protected override void Resize() => scrollController.Resize();
}

/// <summary>A thing that can be had nowhere now.</summary>
public sealed class UIParcelTooltip_CannotUseShortcut : UITooltipBase<ParcelTooltipInfo>
{
    [Bind] public Label nameLabel = null!;
    [Bind] public Label descLabel = null!;

    protected override void SetDataInternal(ParcelTooltipInfo data) => ParcelTexts.Show(data.Parcel, nameLabel, descLabel);
}

/// <summary>The values of a piece that the player owns.</summary>
public sealed class UIParcelStatTooltip : UITooltipBase<StatParcelTooltipInfo>
{
    [Bind] public Label nameLabel = null!;
    [Bind] public Label descLabel = null!;
    [Bind] public Label statLabel = null!;

    protected override void SetDataInternal(StatParcelTooltipInfo data)
    {
        ParcelTexts.Show(data.Parcel, nameLabel, descLabel);
        // Only equipment has values to list here, and the check also guards the cast to
        // EquipmentObject below.
        if (data.Parcel.Type != ParcelType.Equipment)
            return;
        // SetEquipmentStatText appends a line for each stat, so without this reset a second call
        // would list its values under the former ones.
        statLabel.Text = "";
        foreach (var (type, value) in ((EquipmentObject)data.Asset).LevelStats)
            SetEquipmentStatText(type, value, "");
    }

    private void SetEquipmentStatText(EquipmentOptionType type, long value, string colorTag)
    {
        // Rates are stored as hundredths of a percent and shown with three significant digits:
        // 1250 gives 12.5% and 1234 gives 12.3%. The invariant culture keeps the decimal point the
        // same on every system.
        var text = IsRateStatType(type) ? $"{colorTag}{(value / 100f).ToString("g3", CultureInfo.InvariantCulture)}%"
            : $"{colorTag}{value}";
        statLabel.Text += $"{UIService.GetEquipmentStatTypeString(type)} {text}\n";
    }

    /// <summary>
    /// Goes by the name of the enum member, so renaming one can change how its value is shown.
    /// </summary>
    private static bool IsRateStatType(EquipmentOptionType type) => type.ToString().EndsWith("_Coefficient", StringComparison.Ordinal);
}

/// <summary>Only the ways to get somewhere.</summary>
public sealed class UIShortcutTooltip : UITooltipBase<ShortcutTooltipInfo>
{
    [Bind] public TooltipShortcutScrollController scrollController = null!;

    protected override void SetDataInternal(ShortcutTooltipInfo data)
    {
        scrollController.ClearItems();
        scrollController.AddItems(data.Shortcuts);
    }

    protected override void Resize() => scrollController.Resize();
}

internal static class ParcelTexts
{
    public static void Show(ParcelKeyPair parcel, Label name, Label description)
    {
        var texts = DataManager.Need<LocalizeEtcData>();
        name.Text = texts.GetName(parcel.Type, parcel.Id);
        description.Text = texts.GetDescription(parcel.Type, parcel.Id);
    }
}
