/*
 * Handles equipment and keepsakes: wearing, feeding, raising tiers, and opening a keepsake by
 * favour. Equipment may lie in stacks, so a piece is split off before it is worn or grown; the
 * growth calls do this through Alone and then use Feed and RaiseTier, which the batch call strings
 * together from the same steps. Prices are paid through the ledger after the checks of a step and
 * before the record is altered, and the altered record is then handed to the ledger. Keepsakes are
 * records bound to one student and have no levels here, only tiers.
 */
namespace Zorv.LocalServer;

/// <summary>
/// What students wear: put on, raised by other pieces, turned into the next tier's; and the keepsakes that their favour opens.
/// </summary>
internal static class EquipmentCalls
{
    public static void Register(GameServer server)
    {
        server.On<EquipmentItemEquipRequest, EquipmentItemEquipResponse>(Wear);
        server.On<EquipmentItemLevelUpRequest, EquipmentItemLevelUpResponse>(static (call, request) =>
        {
            Feed(call, Alone(call, request.TargetServerId), request.ConsumeRequestDB);
            return new();
        });
        server.On<EquipmentItemTierUpRequest, EquipmentItemTierUpResponse>(static (call, request) =>
        {
            RaiseTier(call, Alone(call, request.TargetEquipmentServerId));
            return new();
        });
        server.On<EquipmentBatchGrowthRequest, EquipmentBatchGrowthResponse>(GrowSeveral);
        server.On<CharacterGearUnlockRequest, CharacterGearUnlockResponse>(UnlockGear);
        server.On<CharacterGearTierUpRequest, CharacterGearTierUpResponse>(RaiseGear);
    }

    /// <summary>A worn piece leaves its stack and becomes a record of its own; 0 takes off what is worn.</summary>
    private static EquipmentItemEquipResponse Wear(ServerCall call, EquipmentItemEquipRequest request)
    {
        var (ledger, slot) = (call.Ledger, request.SlotIndex);
        var student = ledger.Character(request.CharacterServerId);
        // This check stands before the slot is used as an index into the student's equipment.
        if (!EquipmentDBService.IsEquipmentSlotOpen(student, slot))
            throw new GameError(WebAPIErrorCode.EquipmentCanNotEquip, $"The slot {slot} is closed.");
        var worn = student.EquipmentServerIds[slot];
        // Asking for the piece that is worn already skips this, so it isn't taken off first. Both
        // sides of the bond are cleared, the piece's wearer and the student's slot, since they
        // must agree.
        if (worn != 0 && worn != request.EquipmentServerId)
        {
            ledger.Change(ledger.Equipment(worn)).BoundCharacterServerId = 0;
            student.EquipmentServerIds[slot] = 0;
        }
        if (request.EquipmentServerId != 0)
        {
            var piece = ledger.Equipment(request.EquipmentServerId);
            // A piece bound to this same student passes, which lets a repeated request through.
            if (piece.BoundCharacterServerId != 0 && piece.BoundCharacterServerId != student.ServerId)
                throw new GameError(WebAPIErrorCode.EquipmentAlreadyEquiped, "Another student wears it.");
            if (!EquipmentDBService.CanEquip(student, slot, piece))
                throw new GameError(WebAPIErrorCode.EquipmentNotMatchingSlotItemCategory, $"The piece doesn't fit into the slot {slot}.");
            // Split may give back another record than the one asked for, so the slot takes its
            // number from the result and not from the request.
            piece = ledger.Split(piece);
            piece.BoundCharacterServerId = student.ServerId;
            student.EquipmentServerIds[slot] = ledger.Change(piece).ServerId;
        }
        ledger.Change(student);
        // The answer lists the pieces the ledger has noted during this call, which covers the one
        // taken off as well as the one put on; with none noted it is empty.
        return new() { EquipmentDBs = [.. ledger.Note.EquipmentDBs?.Values.AsEnumerable() ?? []] };
    }

    /// <summary>Only a piece of its own can grow. The client hears of the rest of its stack as of something used.</summary>
    private static EquipmentDB Alone(ServerCall call, long serverId)
    {
        var stack = call.Ledger.Equipment(serverId);
        var piece = call.Ledger.Split(stack);
        // Split gives back the very same object when there was nothing to part, so comparing
        // references tells whether a rest remains to be reported.
        if (piece != stack)
            call.Ledger.NoteUse(stack.ServerId, stack.StackCount);
        return piece;
    }

    private static void Feed(ServerCall call, EquipmentDB piece, ConsumeRequestDB? chosen)
    {
        // Feeding first works out the experience, the level it leads to and the part lost above
        // the highest level. Nothing is used or paid until these have been accepted.
        var (stock, feeds) = (call.Read(Books.Equipment), chosen?.ConsumeServerIdAndCounts);
        if (!EquipmentDBService.TryGetConsumeExpSumAndOtherInfo(piece, stock, feeds, out var exp, out _, out _)
            || !EquipmentDBService.TryGetCalcLevelAndExpAfterFeedExp(piece, exp, out var level, out _, out var lost))
            throw new GameError(WebAPIErrorCode.InvalidEquipmentExpGrowthRequest, "These can't be fed.");
        // When all the experience would be lost, the piece can't rise at all. With 500 given and
        // 500 lost it is refused; with 120 lost it goes on, and 380 count.
        if (lost >= exp)
            throw new GameError(WebAPIErrorCode.EquipmentCannotLevelUp, "The piece has its highest level.");
        if (!EquipmentDBService.IsValidConsumeRequest(lost, feeds, stock))
            throw new GameError(WebAPIErrorCode.EquipmentConsumeItemLimitCountOver, "More is given than the piece can use.");
        call.Ledger.Use(chosen);
        // Gold is owed for the experience that takes effect, not for the surplus.
        call.Ledger.Pay(CurrencyTypes.Gold, EquipmentDBService.LevelUpCurrencyRequired(exp - lost));
        // This must come before the feed is applied, while the piece still has its old level: from
        // 3 to 7 it counts 4.
        call.Did(MissionCompleteConditionType.Achieve_EquipmentLevelUpCount, level - piece.Level);
        EquipmentDBService.ApplyExpFeed(piece, exp);
        call.Ledger.Change(piece);
    }

    /// <summary>
    /// A piece whose highest level isn't found counts as not full, and so can't be raised.
    /// </summary>
    private static bool IsFull(EquipmentDB piece) =>
        DataManager.Need<EquipmentItemData>().TryGetMaxLevel(piece.UniqueId, out var highest) && piece.Level >= highest;

    /// <summary>The piece keeps its number, so that its wearer keeps it.</summary>
    private static void RaiseTier(ServerCall call, EquipmentDB piece)
    {
        var rows = DataManager.Need<EquipmentItemData>();
        // A last tier fails at the lookup of the next row, so it ends in the same error as a piece
        // with levels left.
        if (!IsFull(piece) || !rows.TryGetEquipmentData(piece.UniqueId, out var row)
            || !rows.TryGetEquipmentData(row.NextTierEquipment, out var next))
            throw new GameError(WebAPIErrorCode.EquipmentCannotTierUp, "The piece has levels left, or no further tier.");
        // The recipe belongs to the tier being left, so it is paid by the old row before the piece
        // changes its kind.
        call.Ledger.PayRecipe(row.RecipeId);
        piece.UniqueId = next.Id;
        // A row that gives 0 as its first tier still makes a piece of tier 1.
        piece.Tier = Math.Max(1, (int)next.TierInit);
        piece.Level = 1;
        piece.Exp = 0;
        call.Ledger.Change(piece);
        call.Did(MissionCompleteConditionType.Achieve_EquipmentTierUpCount);
        // This mission is told the tier just reached, so it has to follow the change above.
        call.Did(MissionCompleteConditionType.Reset_EquipmentAtSpecificTierUpCount, 1, piece.Tier);
    }

    /// <summary>The lists come oldest first and without their tier: a full piece is raised before it is fed again.</summary>
    private static EquipmentBatchGrowthResponse GrowSeveral(ServerCall call, EquipmentBatchGrowthRequest request)
    {
        foreach (var plan in request.EquipmentBatchGrowthRequestDBs ?? [])
        {
            var piece = Alone(call, plan.TargetServerId);
            foreach (var feeds in plan.ConsumeRequestDBs ?? [])
            {
                // With three lists for a piece of tier 1, the first fills it, the second finds it
                // full, raises it to 2 and fills it, and the third raises it to 3 and feeds it
                // there.
                if (IsFull(piece))
                    RaiseTier(call, piece);
                Feed(call, piece, feeds);
            }
            // This covers a plan that ends on a raise with no feeding after it. A raise sets the
            // level back to 1, so a second pass throws unless 1 is that tier's highest level.
            while (piece.Tier < plan.AfterTier)
                RaiseTier(call, piece);
            // After the loop the tier can't be too low, so this catches a piece that has gone
            // above the plan.
            if (piece.Tier != plan.AfterTier)
                throw new GameError(WebAPIErrorCode.EquipmentBatchGrowthNotValid, "The plan names another tier than it reaches.");
        }
        return new();
    }

    private static CharacterGearUnlockResponse UnlockGear(ServerCall call, CharacterGearUnlockRequest request)
    {
        var student = call.Ledger.Character(request.CharacterServerId);
        // Tier 1 is asked for since an unlock starts there, and the row is found by the student's
        // kind, as a keepsake belongs to one kind of student.
        if (!EquipmentDBService.CanGearUnlockOrTierUp(student, 1)
            || !DataManager.Need<GearData>().TryGetGearDataByCharacterId(student.UniqueId, 1, out var row))
            throw new GameError(WebAPIErrorCode.CharacterGearCannotUnlock, "More favour opens it.");
        if (request.SlotIndex != ConstData.CommonData.CharacterEquipmentGearSlot)
            throw new GameError(WebAPIErrorCode.InvalidPacket, $"Keepsakes have a slot of their own, not {request.SlotIndex}.");
        var gears = call.Change(Books.Gears);
        // A student can hold one keepsake; it is found by its wearer, whatever its tier.
        if (gears.Exists(gear => gear.BoundCharacterServerId == student.ServerId))
            throw new GameError(WebAPIErrorCode.CharacterGearAlreadyEquiped, "She has it already.");
        var gear = GearDB.Create(row.Id, request.SlotIndex, student.ServerId);
        // The number is given before the keepsake enters the book and the ledger, which know it by
        // that number.
        gear.ServerId = call.NextNumber();
        gears.Add(gear);
        call.Ledger.Change(gear);
        call.Ledger.Change(student);
        return new();
    }

    private static CharacterGearTierUpResponse RaiseGear(ServerCall call, CharacterGearTierUpRequest request)
    {
        var (rows, gear) = (DataManager.Need<GearData>(), call.Ledger.Gear(request.GearServerId));
        // Favour is measured against the tier to be reached, and on the student who wears the
        // keepsake, not on one named by the request.
        if (!rows.TryGetGearExcel(gear.UniqueId, out var row) || !rows.TryGetGearExcel(row.NextTierEquipment, out var next)
            || !EquipmentDBService.CanGearUnlockOrTierUp(call.Ledger.Character(gear.BoundCharacterServerId), next.Tier))
            throw new GameError(WebAPIErrorCode.CharacterGearCannotTierUp, "More favour opens the next tier, or there is none.");
        // As with equipment, the old row's recipe is paid before the keepsake takes on its next
        // kind.
        call.Ledger.PayRecipe(row.RecipeId);
        gear.UniqueId = next.Id;
        gear.Tier = (int)next.Tier;
        call.Ledger.Change(gear);
        return new();
    }
}
