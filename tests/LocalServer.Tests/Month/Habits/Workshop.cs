/*
 * Keeps the workshop's slots busy. TakeFree collects what is finished, which frees slots, and Buy
 * fills the empty ones with a craft from spare parts and an exchange from spare items. Crafts and
 * exchanges have separate lists, so one slot number can hold one of each. What is short decides
 * which exchange comes into question, and 30 of each material stay untouched.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>Three crafts at a time, of the parts that are plenty, and an exchange for each ticket.</summary>
internal sealed class Workshop : Habit
{
    private const long Parts = 103;
    private const int Slots = 3, PartsForCraft = 10, Gold = 10_000;

    /// <summary>What is not missed, of each material.</summary>
    private const int ToKeep = 30;

    public override OpenConditionContent Content => OpenConditionContent.Craft;

    private static CraftObject Here => Account.CraftObject;

    public override void TakeFree()
    {
        // The lists are fetched first, since the finished slots are picked from them. Those are
        // copied before any reward is taken, because taking one may change the list.
        Player.Do<CraftInfoListNetworkTask>();
        foreach (var slot in (Here.CraftInfos ?? []).Where(craft => craft.GetState(Player.Clock) == CraftState.Complete)
            .Select(static craft => craft.SlotSequence).ToList())
            Player.Do<CraftRewardNetworkTask>(task => task.CraftSlotId = slot);
        foreach (var slot in (Here.ShiftingCraftInfos ?? []).Where(craft => craft.IsComplete(Player.Clock))
            .Select(static craft => craft.SlotSequence).ToList())
            Player.Do<CraftShiftingRewardNetworkTask>(task => task.CraftShiftingSlotId = slot);
    }

    public override void Buy()
    {
        // The purse is read again for each slot, and at exactly 10,000 gold nothing more is begun.
        for (var slot = 0; slot < Slots && MonthTests.Gold > Gold; slot++)
        {
            // A missing list counts as a free slot. The parts must number 40 or more, so that 30
            // remain after the 10 for a craft.
            if (Here.CraftInfos?.Exists(craft => craft.SlotSequence == slot) != true
                && Account.ItemInventory.FindItem(Parts) is { StackCount: >= ToKeep + PartsForCraft } parts)
            {
                // The three calls belong together in this order: parts go into the base node, the
                // node is selected, and the process begins.
                Player.Do<CraftUpdateNodeQualityNetworkTask>(task => (task.CraftSlotId, task.NodeType, task.ConsumedServerIdAndCount) =
                    (slot, CraftNodeTier.Base, new() { [parts.ServerId] = PartsForCraft }));
                Player.Do<CraftSelectNodeNetworkTask>(task => task.CraftSlotId = slot);
                Player.Do<CraftBeginProcessNetworkTask>(task => task.CraftSlotId = slot);
            }
            if (Here.ShiftingCraftInfos?.Exists(craft => craft.SlotSequence == slot) != true)
                Exchange(slot);
        }
    }

    /// <summary>Whatever lies about becomes what is short, or a gift.</summary>
    private void Exchange(int slot)
    {
        if (Account.ItemInventory.FindItem(CraftData.CraftTicketUniqueId) == null)
            return;
        // Recipes for these four rewards pass only when their material is short; all others always
        // pass. The lowest display order is tried first, with the largest stacks first within it.
        foreach (var recipe in DataManager.Need<CraftData>().GetShiftingCraftRecipeExcelInfoList()
            .Where(recipe => recipe.CraftReward.Key.Id switch
            {
                4 => Player.IsShortOf("stones"),
                13 => Player.IsShortOf("reports"),
                102 => Player.IsShortOf("books"),
                104 => Player.IsShortOf("chips"),
                _ => true,
            }).OrderBy(static recipe => recipe.DisplayOrder))
            foreach (var item in Account.ItemInventory.All.Where(static item => item is { HasRow: true, StackCount: > ToKeep })
                .OrderByDescending(static item => item.StackCount))
                if (item.ItemExcel.ShiftingCraftQuality > 0)
                {
                    // Rounded up, so that the items cover what the recipe requires: for 100 at a
                    // quality of 30, (100 + 29) / 30 gives 4.
                    var count = (recipe.RequiredExpForEach + item.ItemExcel.ShiftingCraftQuality - 1) / item.ItemExcel.ShiftingCraftQuality;
                    var chosen = new ConsumeRequestDB(new Dictionary<long, long> { [item.ServerId] = count });
                    // With 33 in the stack only 3 may go, so a count of 4 is passed over. The
                    // choice must also make exactly one craft.
                    if (item.StackCount - ToKeep < count || !CraftService.ValidateAndCalcShiftingCraftCount(recipe.Id, chosen,
                        Account.ItemInventory.All.Select(static one => one.DB), [], [], out var crafts) || crafts != 1)
                        continue;
                    Player.Do<CraftShiftingBeginProcessNetworkTask>(task =>
                        (task.CraftShiftingSlotId, task.CraftShiftingRecipeId, task.ConsumeDB) = (slot, recipe.Id, chosen));
                    // One exchange fills the slot, so the search ends with the first that fits.
                    return;
                }
    }
}
