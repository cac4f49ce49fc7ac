/*
 * Finds the recipe and the next tier of equipment and gear, and decides what a character may wear
 * or unlock. The tier lookups go from an item's row to its recipe or successor and answer false
 * when a table or row is missing. CanEquip builds on IsEquipmentSlotOpen, and BuildChangedList
 * alone alters a record that it is given.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Rules;

/// <summary>Tiers, slots and gear.</summary>
public static partial class EquipmentDBService
{
    public static bool TryGetTierUpRecipe(EquipmentDB? equipmentDB, [NotNullWhen(true)] out RecipeInfo? recipeInfo)
    {
        // Assigned first because the chain below can stop before the call that would fill it.
        recipeInfo = null;
        return equipmentDB != null && DataManager.Get<EquipmentItemData>() is EquipmentItemData rows
            && rows.TryGetEquipmentData(equipmentDB.UniqueId, out var row)
            && DataManager.Get<RecipeData>() is RecipeData recipes && recipes.TryGetCraftData(row.RecipeId, out recipeInfo);
    }

    public static bool TryGetTierUpRecipe(GearDB? gearDB, [NotNullWhen(true)] out RecipeInfo? recipeInfo)
    {
        recipeInfo = null;
        return gearDB != null && DataManager.Get<GearData>() is GearData rows && rows.TryGetGearExcel(gearDB.UniqueId, out var row)
            && DataManager.Get<RecipeData>() is RecipeData recipes && recipes.TryGetCraftData(row.RecipeId, out recipeInfo);
    }

    /// <summary>0 for a piece of the last tier.</summary>
    public static bool TryGetNextTierEquipmentId(long currentEquipmentId, out long nextTierEquipmentId)
    {
        var found = DataManager.Get<EquipmentItemData>() is EquipmentItemData rows
            && rows.TryGetEquipmentData(currentEquipmentId, out var row) ? row.NextTierEquipment : (long?)null;
        // There are three outcomes: false with -1 for an unknown piece, true with 0 when no tier
        // follows, and true with the next id. A caller must therefore test for 0 even after true.
        nextTierEquipmentId = found ?? -1;
        return found.HasValue;
    }

    /// <summary>0 for gear of the last tier.</summary>
    public static bool TryGetNextTierGearId(long currentGearId, out long nextTierGearId)
    {
        var found = DataManager.Get<GearData>() is GearData rows && rows.TryGetGearExcel(currentGearId, out var row) ? row.NextTierEquipment
            : (long?)null;
        // The -1 marks gear without a row and keeps it apart from the 0 of a last tier.
        nextTierGearId = found ?? -1;
        return found.HasValue;
    }

    /// <summary>Takes the piece that became another one off its stack, and lists the records that are left.</summary>
    public static List<EquipmentDB>? BuildChangedList(EquipmentDB? currentEquipmentDB, EquipmentDB? newEquipmentDB)
    {
        if (currentEquipmentDB is null || newEquipmentDB is null)
            return null;
        // Changes the caller's record, so a second call for the same tier-up would take another
        // piece.
        currentEquipmentDB.StackCount--;
        // Equal server ids mean that the record itself became the new piece, so it is listed once.
        // Otherwise a stack of 3 is listed with 2 left, and a stack of 1 falls to 0 and is left
        // out.
        return currentEquipmentDB.ServerId != newEquipmentDB.ServerId && currentEquipmentDB.StackCount > 0
            ? [newEquipmentDB, currentEquipmentDB] : [newEquipmentDB];
    }

    public static bool IsEquipmentSlotOpen(CharacterDB? characterDB, int slotIndex)
    {
        var constants = ConstData.CommonData;
        // The index is checked against the table's length before the level is read from it.
        return characterDB != null && slotIndex >= 0 && slotIndex < constants.EquipmentSlotOpenLevelLength
            && characterDB.Level >= constants.EquipmentSlotOpenLevel(slotIndex);
    }

    /// <summary>Into an open slot of its category that is empty or already holds this very piece.</summary>
    public static bool CanEquip(CharacterDB? characterDB, int slotIndex, EquipmentDB? equipmentDB)
    {
        if (characterDB is null || equipmentDB is null || DataManager.Get<CharacterData>() is not CharacterData characters
            || DataManager.Get<EquipmentItemData>() is not EquipmentItemData equipment
            || !IsEquipmentSlotOpen(characterDB, slotIndex))
            return false;
        // The list of worn pieces may be shorter than the number of slots; a slot beyond its end
        // counts as empty.
        var worn = slotIndex < characterDB.EquipmentServerIds.Count ? characterDB.EquipmentServerIds[slotIndex] : 0;
        // A slot that holds another piece is refused and not swapped. The slot length is tested
        // before EquipmentSlot reads by index.
        return (worn == 0 || worn == equipmentDB.ServerId)
            && characters.TryGetCharacterData(characterDB.UniqueId, out var character) && slotIndex < character.EquipmentSlotLength
            && equipment.TryGetEquipmentData(equipmentDB.UniqueId, out var piece) && piece.Wear
            && character.EquipmentSlot(slotIndex) == piece.EquipmentCategory;
    }

    /// <summary>Favour opens each tier of a character's gear.</summary>
    public static bool CanGearUnlockOrTierUp(CharacterDB characterDB, long tier) =>
        DataManager.Get<GearData>() is GearData gears && gears.TryGetGearDataByCharacterId(characterDB.UniqueId, tier, out var row)
        && characterDB.FavorRank >= row.OpenFavorLevel;
}
