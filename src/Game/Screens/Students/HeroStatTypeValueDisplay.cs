/*
 * Fills one row with a stat's name and value, or empties and hides it. Either label may be
 * missing, since Show passes over null.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>One line of values: what a piece raises, and by how much.</summary>
public sealed class HeroStatTypeValueDisplay : Behaviour
{
    [Bind(Optional = true)] public Label? StatTypeLabel, StatValueLabel;

    /// <summary>Rates are hundredths of a percent.</summary>
    public static string TextOf(EquipmentOptionType type, long value) => $"{type}".EndsWith("_Coefficient", StringComparison.Ordinal)
        ? (value / 100f).ToString("0.##", CultureInfo.InvariantCulture) + "%" : $"{value}";

    /// <summary>
    /// The tag stands directly before the value. For 1250, a type that ends in `_Coefficient` reads
    /// 12.5%, another reads 1250.
    /// </summary>
    public void Set(EquipmentOptionType EquipStatType, long value, string colorTag)
    {
        SceneObject.SetActive(true);
        Show(StatTypeLabel, true, UIService.GetEquipmentStatTypeString(EquipStatType));
        Show(StatValueLabel, true, colorTag + TextOf(EquipStatType, value));
    }

    /// <summary>
    /// Switches the value alone; the stat's name stays as it is.
    /// </summary>
    public void SetActive(bool isActive) => Utility.SetActive(StatValueLabel, isActive);

    public void SetEmptyStat()
    {
        // Set switches the row on again, so an emptied row can be reused.
        SceneObject.SetActive(false);
        Show(StatTypeLabel, false, "");
        Show(StatValueLabel, false, "");
    }

    private static void Show(Label? label, bool isShown, string text)
    {
        if (label == null)
            return;
        label.SceneObject.SetActive(isShown);
        label.Text = text;
    }
}
