/*
 * Fills in how many of each material to spend on a weapon or another asset, within the missing
 * experience and, if asked, the player's gold. AutoMaterialSelect walks the materials from large
 * to small, then tries to close a remaining gap with one more unit. IsOverInputMaterial judges a
 * finished choice by the same measure of missing experience. The result lies in the InputCount of
 * the materials, so the list is both input and output.
 */
namespace Zorv.Ui;

/// <summary>Chooses materials for the player: as much experience as is missing, the largest first, with little waste.</summary>
public static partial class UIService
{
    /// <summary>
    /// Both totals count from the base level: 1000 up to the highest level and 400 so far leave
    /// 600.
    /// </summary>
    private static long MissingExp(AssetObjectBase asset) => asset.GetTotalExpBaseLevelToMaxLevel() - asset.GetTotalExpBaseToCurExp();

    public static void AutoMaterialSelect<T>(AssetObjectBase assetObj, ref List<T> materialList, long currencyGold,
        bool checkCost = true) where T : UIExpendables
    {
        // Null for anything but a weapon. A weapon whose owner is not found still gets a category,
        // Unable, and so takes the sorted branch.
        var bonus = assetObj is WeaponObject weapon ? BonusCategory(weapon) : (EquipmentCategory?)null;
        // Category order comes first and the larger table value breaks ties. This branch reorders
        // the caller's list object, while the other one puts a new list in its place.
        if (bonus is EquipmentCategory category)
            Sort(materialList, (a, b) => EquipmentSortingService.CompareCategory(CategoryOf(a), CategoryOf(b), category) is not 0
                and var order ? order : TableExp(b).CompareTo(TableExp(a)));
        else
            materialList = [.. materialList.OrderByDescending(static material => material.GetFeedExp())];

        var (need, gold) = (MissingExp(assetObj), currencyGold);
        for (var i = 0; i < materialList.Count; i++)
        {
            var material = materialList[i];
            var unit = material.GetFeedExp();
            if (unit == 0)
                continue;
            var (count, cost) = (material.CanInputCount, assetObj.GetLevelUpCurrencyRequiredCost(unit));
            // Integer division keeps the cost within the gold: 10 units at 30 each with 200 gold
            // become 6.
            if (checkCost && count * cost > gold)
                count = gold / cost;
            // Rounds down first: a need of 250 with units of 100 gives 2 and leaves 50. If later
            // materials are no smaller, or together hold less than 50, a third unit is taken when
            // stock and gold allow, and the choice ends there. The last material in the list skips
            // this and leaves the gap to the step after the loop.
            if (count * unit > need)
            {
                count = need / unit;
                var later = materialList.Skip(i + 1).Where(static other => other.CanInputCount != 0).ToList();
                if (i < materialList.Count - 1
                    && (later.TrueForAll(other => TableExp(other) >= TableExp(material))
                        || need - count * unit > later.Sum(static other => other.CanInputCount * other.GetFeedExp())))
                {
                    // Nothing smaller can fill the rest.
                    var hasOneMore = count < material.CanInputCount && (!checkCost || (count + 1) * cost <= gold);
                    material.SetInputExpendables(hasOneMore ? count + 1 : count);
                    return;
                }
            }
            material.SetInputExpendables(count);
            gold -= checkCost ? count * cost : 0;
            need -= count * unit;
        }

        if (need < 1 || gold < assetObj.GetLevelUpCurrencyRequiredCost(need))
            return;
        // Smallest first now, with the category as tie-breaker, so the search below meets the
        // least wasteful unit first. The other list is already in descending order and is read
        // backwards instead.
        if (bonus is EquipmentCategory again)
            Sort(materialList, (a, b) => TableExp(a).CompareTo(TableExp(b)) is not 0 and var order ? order
                : EquipmentSortingService.CompareCategory(CategoryOf(a), CategoryOf(b), again));
        var last = (bonus == null ? materialList.AsEnumerable().Reverse() : materialList)
            .FirstOrDefault(material => material.CanInputCount != 0 && material.InputCount < material.CanInputCount
                && material.GetFeedExp() > need);
        // What it gives beyond the highest level is charged too.
        if (last != null && (!checkCost || gold >= assetObj.GetLevelUpCurrencyRequiredCost(last.GetFeedExp())))
            last.SetInputExpendables(last.InputCount + 1);
    }

    /// <summary>Keeps the list object, and the order of equals.</summary>
    private static void Sort<T>(List<T> list, Comparison<T> compare)
    {
        // Order is stable, which List.Sort does not promise. The array must be complete before the
        // list is cleared, because the query reads from that list.
        var sorted = list.Order(Comparer<T>.Create(compare)).ToArray();
        list.Clear();
        list.AddRange(sorted);
    }

    /// <summary>Without what the target adds to it.</summary>
    private static long TableExp(UIExpendables material) => material.expendables?.LevelUpFeedExp ?? 0;

    private static EquipmentCategory CategoryOf(UIExpendables material) =>
        material.expendables is EquipmentObject piece
        && DataManager.Need<EquipmentItemData>().TryGetEquipmentData(piece.UniqueId, out var row) ? row.EquipmentCategory
        : EquipmentCategory.Unable;

    /// <summary>
    /// Goes from the weapon to the character it is bound to, and from that character's weapon type
    /// to the favoured category. A failed lookup of the character or its row gives Unable.
    /// </summary>
    private static EquipmentCategory BonusCategory(WeaponObject weapon) =>
        ZorvAccount.Instance.CharacterInventory.Find(weapon.DB.BoundCharacterServerId) is CharacterObject owner
        && DataManager.Need<CharacterData>().TryGetCharacterData(owner.UniqueId, out var row)
            ? DataManager.Need<WeaponData>().GetBonusCategoryWeaponType(row.WeaponType) : EquipmentCategory.Unable;

    /// <summary>Whether the choice wastes more than one unit of its smallest material.</summary>
    public static bool IsOverInputMaterial<T>(List<T> materialList, AssetObjectBase assetObj) where T : UIExpendables
    {
        // Leaving out zero values keeps Min above zero, and the count test keeps it from running
        // on an empty list. Three units of 100 against 150 missing exceed by 150, which is more
        // than 100, so true; against 250 they exceed by 50, so false.
        var chosen = materialList.FindAll(static material => material.GetFeedExp() != 0 && material.InputCount != 0);
        return chosen.Count > 0 && chosen.Sum(static material =>
            material.InputCount * material.GetFeedExp()) - MissingExp(assetObj) > chosen.Min(static material => material.GetFeedExp());
    }

    /// <summary>Goes round: the first follows the last.</summary>
    public static T GetPrevOrNextElementFromList<T>(List<T> elementList, T curElement, bool isNext)
    {
        // The list must not be empty. An element that is not found has place -1, which leads to
        // the first element going forward and to the last going back.
        var place = elementList.IndexOf(curElement);
        return isNext ? elementList[(place + 1) % elementList.Count] : elementList[place > 0 ? place - 1 : elementList.Count - 1];
    }
}
