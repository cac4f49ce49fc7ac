/*
 * Answers the client's workshop requests by changing the account's craft books and by paying and
 * giving through call.Ledger. A node craft alternates between Raise, which pays for the last node
 * and fills in its leaves, and Choose, which takes one leaf as the next node. It is then begun,
 * can be finished early for tickets, and frees its slot when the reward is taken. Shift begins a
 * shifting craft in a single step, after which it ends the same way. Find and FindShifting ask the
 * craft for its state at call.Now, so a step out of order is refused.
 */
namespace Zorv.LocalServer;

/// <summary>
/// The workshop. A node craft climbs from node to node until it is begun; a shifting craft turns materials into copies of one thing.
/// </summary>
internal static class CraftCalls
{
    /// <summary>Of either kind.</summary>
    private const int Slots = 3;

    public static void Register(GameServer server)
    {
        server.On<CraftInfoListRequest, CraftInfoListResponse>(static (call, _) =>
            new() { CraftInfos = call.Read(Books.Crafts), ShiftingCraftInfos = call.Read(Books.ShiftingCrafts) });
        server.On<CraftUpdateNodeLevelRequest, CraftUpdateNodeLevelResponse>(Raise);
        server.On<CraftSelectNodeRequest, CraftSelectNodeResponse>(Choose);
        server.On<CraftBeginProcessRequest, CraftBeginProcessResponse>(static (call, request) =>
        {
            // Find refuses a craft that is already running, so a second begin can't restart the
            // clock.
            var craft = Find(call, request.SlotId, CraftState.NodeSelecting);
            var durations = ConstData.CommonData.GetCraftDurationArray();
            // The first node is the base, which yields no choice yet; two nodes mean that Choose
            // has run at least once.
            if (craft.Nodes.Count < 2)
                throw new GameError(WebAPIErrorCode.CraftInvalidData, "No node is chosen yet.");
            craft.StartTime = call.Now;
            // The duration grows with the nodes chosen: two nodes take entry 0, three take entry
            // 1, and longer crafts stay at the last entry. Both times were DateTime.MaxValue until
            // now.
            craft.EndTime = call.Now.AddMilliseconds(durations[Math.Min(craft.Nodes.Count - 2, durations.Length - 1)]);
            return new() { CraftInfoDB = craft };
        });
        server.On<CraftCompleteProcessRequest, CraftCompleteProcessResponse>(static (call, request) =>
        {
            var craft = Find(call, request.SlotId, CraftState.Crafting);
            // One ticket for each node after the base: a craft of three nodes costs two.
            var ticket = PayTickets(call, craft.Nodes.Count - 1);
            // Moving the end to now is what finishes the craft; the reward is a request of its
            // own.
            craft.EndTime = call.Now;
            return new() { CraftInfoDB = craft, TicketItemDB = ticket };
        });
        server.On<CraftRewardRequest, CraftRewardResponse>(static (call, request) =>
        {
            var craft = Find(call, request.SlotId, CraftState.Complete);
            // Taking the craft out of the book frees the slot, since Raise starts a new craft only
            // where it finds none with that number.
            call.Read(Books.Crafts).Remove(craft);
            call.Ledger.Give(craft.RewardParcelInfos);
            call.Did(MissionCompleteConditionType.Reset_CraftCount);
            return new() { CraftInfos = call.Read(Books.Crafts) };
        });
        server.On<CraftShiftingBeginProcessRequest, CraftShiftingBeginProcessResponse>(Shift);
        server.On<CraftShiftingCompleteProcessRequest, CraftShiftingCompleteProcessResponse>(static (call, request) =>
        {
            // A craft that has run out by itself is refused here, so no tickets go on one that is
            // already done.
            var craft = FindShifting(call, request.SlotId, isDone: false);
            PayTickets(call, craft.CraftAmount * ConstData.CommonData.ShiftingCraftTicketConsumeAmount);
            craft.EndTime = call.Now;
            return new() { CraftInfoDB = craft };
        });
        server.On<CraftShiftingRewardRequest, CraftShiftingRewardResponse>(static (call, request) =>
        {
            var craft = FindShifting(call, request.SlotId, isDone: true);
            call.Read(Books.ShiftingCrafts).Remove(craft);
            // The reward isn't stored with the craft but worked out from the recipe and the amount
            // when it is collected.
            call.Ledger.Give([Recipe(craft.CraftRecipeId).CraftRewardWithCraftingCount(craft.CraftAmount)]);
            // Counts as many crafts as copies were made, whereas a node craft counts once.
            call.Did(MissionCompleteConditionType.Reset_CraftCount, craft.CraftAmount);
            return new() { TargetCraftInfos = call.Read(Books.ShiftingCrafts) };
        });
    }

    /// <summary>
    /// An empty slot and a craft in another state give the same error. The book is taken with
    /// Change rather than Read because each caller goes on to modify the craft or the list.
    /// </summary>
    private static CraftInfoDB Find(ServerCall call, long slot, CraftState state) =>
        call.Change(Books.Crafts).Find(craft => craft.SlotSequence == slot) is CraftInfoDB found && found.GetState(call.Now) == state
        ? found
            : throw new GameError(WebAPIErrorCode.CraftInfoNotFound, $"The slot {slot} isn't {state}.");

    /// <summary>The client keeps a used-up ticket until it hears of a count of 0.</summary>
    private static ItemDB PayTickets(ServerCall call, long count)
    {
        var id = CraftData.CraftTicketUniqueId;
        // Looked up before paying, so that the answer can still carry the ticket when the payment
        // uses up the last one.
        var ticket = call.Read(Books.Items).Find(item => item.UniqueId == id);
        call.Ledger.Pay([new ParcelInfo(ParcelType.Item, id, count)]);
        return ticket!;
    }

    /// <summary>Materials raise the last node, the first ones a new craft. What it costs is worked out here.</summary>
    private static CraftUpdateNodeLevelResponse Raise(ServerCall call, CraftUpdateNodeLevelRequest request)
    {
        var crafts = call.Change(Books.Crafts);
        var craft = crafts.Find(known => known.SlotSequence == request.SlotId);
        // Only an empty slot from 0 to 2 with a request for the base tier starts a craft. In other
        // cases craft stays null and the check below refuses the request.
        if (craft == null && request is { SlotId: >= 0 and < Slots, CraftNodeType: CraftNodeTier.Base })
        {
            // DateTime.MaxValue in both times marks a craft that hasn't begun; the check below
            // relies on it, and the begin request replaces it.
            craft = new()
            {
                SlotSequence = request.SlotId,
                StartTime = DateTime.MaxValue,
                EndTime = DateTime.MaxValue,
                CraftSlotOpenDate = call.Now
            };
            craft.Nodes.Add(NewNode(call, craft, CraftNodeTier.Base, DataManager.Need<CraftData>().GetBaseNodeId()));
            crafts.Add(craft);
        }
        // The last node must still be at level 0, be of the tier the client names and lie below
        // Node03, and the craft mustn't have begun. As raising sets the level to 1, a node is paid
        // for once, and the next raise needs a new node from Choose. A null craft fails the
        // pattern as well.
        if (craft is not { Nodes: [.., { NodeLevel: 0 } node] } || node.NodeTier != request.CraftNodeType
            || node.NodeTier >= CraftNodeTier.Node03 || craft.StartTime != DateTime.MaxValue)
            throw new GameError(WebAPIErrorCode.CraftCanNotUpdateNode,
                $"No node of tier {request.CraftNodeType} waits in the slot {request.SlotId}.");
        // Items, furniture and equipment can all serve as materials; the explicit type argument
        // gives the three lists their common base.
        var stock = call.Read(Books.Items).Concat<ConsumableItemBaseDB>(call.Read(Books.Furniture)).Concat(call.Read(Books.Equipment));
        var exp = CraftService.CalcCraftNodeExp(CraftType.Craft, request.ConsumeRequestDB ?? new(), stock);
        // Reaching the required sum is enough. Anything above it isn't lost, as the whole sum
        // becomes the node's quality below.
        if (exp < CraftData.RequiredExp(node.NodeTier))
            throw new GameError(WebAPIErrorCode.CraftInvalidIngredient, "These materials don't suffice.");
        // Materials and gold are taken after the checks on the node and the materials have passed.
        call.Ledger.Use(request.ConsumeRequestDB);
        call.Ledger.Pay([CraftService.GetGoldCostParcelInfoByNodeTier(node.NodeTier)]);
        node.NodeLevel = 1;
        node.NodeQuality = exp;
        // Fills the LeafNodeIds from which Choose picks by index. Without this step the node would
        // offer nothing and the craft couldn't climb further.
        CraftService.GenerateLeafNodeIds(craft.Nodes, new PseudoRandom(0));
        return new() { CraftInfoDB = craft, CraftNodeDB = node };
    }

    /// <summary>
    /// The level isn't set and so starts at 0, which Raise demands of a node it is to raise. The
    /// seed is drawn anew for each node and is at least 1.
    /// </summary>
    private static CraftNodeDB NewNode(ServerCall call, CraftInfoDB craft, CraftNodeTier tier, long id) =>
        new()
        {
            SlotSequence = craft.SlotSequence,
            NodeTier = tier,
            NodeId = id,
            NodeRandomSeed = call.Random.NextIncludeMax(1, int.MaxValue - 1)
        };

    /// <summary>What the node will give is drawn at once: the player sees it before going on.</summary>
    private static CraftSelectNodeResponse Choose(ServerCall call, CraftSelectNodeRequest request)
    {
        var craft = Find(call, request.SlotId, CraftState.NodeSelecting);
        var last = craft.Nodes[^1];
        // Leaves come from Raise, so a node that hasn't been raised has none to choose. The range
        // check also makes sure that the index fits the cast to int below.
        if (request.LeafNodeIndex < 0 || request.LeafNodeIndex >= last.LeafNodeIds.Count)
            throw new GameError(WebAPIErrorCode.CraftCanNotCreateNode, $"The node offers no {request.LeafNodeIndex}.");
        var node = NewNode(call, craft, last.NodeTier + 1, last.LeafNodeIds[(int)request.LeafNodeIndex]);
        node.MakeRewardParcelInfo(new PseudoRandom(0));
        // The new node is now the last one, which makes it the target of the next Raise.
        craft.Nodes.Add(node);
        return new() { SelectedNodeDB = node };
    }

    // Shifting.

    private static ShiftingCraftRecipeExcelInfo Recipe(long id) => DataManager.Need<CraftData>().GetShiftingCraftRecipeExcelInfo(id)
        ?? throw new GameError(WebAPIErrorCode.RecipeCraftNoData, $"There is no recipe {id}.");

    /// <summary>
    /// Serves both ends of a craft: finishing early asks for one that still runs, collecting for
    /// one that is done. An empty slot is refused either way.
    /// </summary>
    private static ShiftingCraftInfoDB FindShifting(ServerCall call, long slot, bool isDone) =>
        call.Change(Books.ShiftingCrafts).Find(craft => craft.SlotSequence == slot) is ShiftingCraftInfoDB found
        && found.IsComplete(call.Now) == isDone ? found
            : throw new GameError(WebAPIErrorCode.CraftInfoNotFound, $"The slot {slot} is {(isDone ? "not done" : "done, or empty")}.");

    private static CraftShiftingBeginProcessResponse Shift(ServerCall call, CraftShiftingBeginProcessRequest request)
    {
        // An unknown recipe throws here, before anything is paid.
        var (recipe, crafts) = (Recipe(request.RecipeId), call.Change(Books.ShiftingCrafts));
        // Slots are looked up among the shifting crafts alone, so a node craft with the same
        // number doesn't block this one.
        if (request.SlotId is < 0 or >= Slots || crafts.Exists(craft => craft.SlotSequence == request.SlotId))
            throw new GameError(WebAPIErrorCode.CraftAlreadyProcessing, $"The slot {request.SlotId} isn't free.");
        var chosen = request.ConsumeRequestDB ?? new();
        // The number of copies follows from the materials sent, not from a number in the request;
        // costs, duration and reward all build on it.
        if (!CraftService.ValidateAndCalcShiftingCraftCount(recipe.Id, chosen, call.Read(Books.Items), call.Read(Books.Furniture),
            call.Read(Books.Equipment), out var count))
            throw new GameError(WebAPIErrorCode.CraftInvalidIngredient, "These materials don't suit the recipe.");
        call.Ledger.Use(chosen);
        call.Ledger.Pay([recipe.GoldCostWithCraftingCount(count), recipe.KeyStoneInfoForCraftWithCraftingCount(count)]);
        CraftService.TryGetShiftingCraftRewardRarity(recipe.Id, out var rarity);
        var craft = new ShiftingCraftInfoDB
        {
            SlotSequence = request.SlotId,
            CraftRecipeId = recipe.Id,
            CraftAmount = count,
            StartTime = call.Now
        };
        // Time grows with the number of copies: if one takes 1,000 ms at this rarity, four take
        // 4,000 ms. The copies are collected together at the end.
        craft.EndTime = call.Now.AddMilliseconds(count * ConstData.CommonData.ShiftingCraftDuration((int)rarity));
        crafts.Add(craft);
        return new() { CraftInfoDB = craft };
    }
}
