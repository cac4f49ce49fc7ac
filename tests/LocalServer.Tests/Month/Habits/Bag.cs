/*
 * Empties the bag in two passes: boxes are first crafted into larger ones, then what can be opened
 * is used up and tickets are exchanged for a chosen thing. The order matters, because a box opened
 * first could no longer be upgraded.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>Boxes are opened, three of them as a larger one; of what a ticket offers, a book is taken, else the first thing.</summary>
internal sealed class Bag : Habit
{
    private const int ForLarger = 3;
    private const long Book = 102;

    public override void UseTickets()
    {
        // Seven boxes make two crafts and leave one. The count is read once and lowered here,
        // whatever the crafts do to the stack.
        foreach (var box in Account.ItemInventory.All.Where(static item => item.ItemExcel.CanTierUpgrade).ToList())
            for (var left = box.StackCount; left >= ForLarger; left -= ForLarger)
                Player.Do<RecipeCraftNetworkTask>(task =>
                    task.CraftUniqueId = task.IngredientUniqueId = box.ItemExcel.TierUpgradeRecipeCraftId);
        // Read anew after the crafts, so that the larger boxes are in it too; copied, because
        // using an item changes the inventory.
        foreach (var item in Account.ItemInventory.All.ToList())
            if (item.ItemExcel.UsingResultParcelType == ParcelType.GachaGroup)
                Player.Do<ItemConsumeNetworkTask>(task =>
                    task.Request = new() { TargetItemServerId = item.ServerId, ConsumeCount = (int)item.StackCount });
            else if (item.ItemExcel.UsingResultParcelType == ParcelType.Recipe)
                Player.Do<ItemSelectTicketNetworkTask>(task =>
                {
                    task.ticketItem = item;
                    task.ConsumeCount = (int)item.StackCount;
                    task.SelectItemUniqueId = Choose(item.ItemExcel.UsingResultId);
                });
    }

    /// <summary>
    /// Needs a recipe with at least one result; an empty offer would throw.
    /// </summary>
    private static long Choose(long recipe)
    {
        var offered = DataManager.Need<RecipeData>().GetCraftData(recipe).ResultInfos.ConvertAll(static choice => choice.Key.Id);
        return offered.Contains(Book) ? Book : offered[0];
    }
}
