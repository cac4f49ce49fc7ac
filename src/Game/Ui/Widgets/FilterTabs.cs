/*
 * Gives the generic tab controller a concrete type for each kind of value it chooses among. The
 * filter tabs share a base that lets several be chosen at once, and the shop's filter also refuses
 * to have none chosen.
 */
namespace Zorv.Ui;

public sealed class BoolTabController : TabController<bool>;

public sealed class FriendSortingRuleTabController : TabController<FriendSortingRule>;

public abstract class FilterTabController<T> : TabController<T> where T : struct, Enum
{
    public override bool IsMultiSelect => true;
}

public sealed class ItemFilterTabController : FilterTabController<ItemFilter>;

public sealed class CraftFilterTabController : FilterTabController<CraftFilter>;

public sealed class ShiftingCraftRecipeFilterTabController : FilterTabController<ShiftingCraftRecipeFilter>;

public sealed class ShopFilterTabController : FilterTabController<ShopFilter>
{
    public override bool AllowNoneSelect => false;
}

public sealed class EquipmentFilterTabController : FilterTabController<EquipmentFilter>;
