namespace Zorv.Ui;

public static partial class EquipmentSortingService
{
    /// <summary>The bonus category first, then the material that suits every weapon.</summary>
    public static int CompareCategory(EquipmentCategory a, EquipmentCategory b, EquipmentCategory bonusCategory)
    {
        foreach (var first in new[] { bonusCategory, EquipmentCategory.WeaponExpGrowthZ })
            if (a != b && (a == first || b == first))
                return a == first ? -1 : 1;
        return 0;
    }
}
