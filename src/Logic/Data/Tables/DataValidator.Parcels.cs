/*
 * Looks up what a parcel's type and id point to in the accessor that keeps that type, and sends a
 * miss to WriteErrorLog. Characters and TSS share ValidateCharacter, which also compares the
 * production step. The remaining cases carry the failing lookup in their `when` guard, so their
 * bodies run only when there is something to report. The accessor for the checked type has to be
 * available through DataManager.Need at the time of the call.
 */
namespace Zorv.Data;

public static partial class DataValidator
{
    /// <summary>Whether the thing that a parcel names exists, and is released. Only reports.</summary>
    public static bool ValidateParcel(ParcelType parcelType, long parcelUniqueId, string logStr)
    {
        var id = parcelUniqueId;
        // A parcel that passes its guards matches no case and leaves the switch silently, just
        // like a type that has no case here. The result is true even after a report, so findings
        // reach the outside only through the log.
        switch (parcelType)
        {
            case ParcelType.Character:
                ValidateCharacter(id, "", logStr);
                break;
            case ParcelType.TSS:
                ValidateCharacter(id, "TSS ", logStr);
                // Runs whatever ValidateCharacter found, so an unknown id can yield two lines, one
                // for the character and one for the TSS row.
                if (!DataManager.Need<CharacterData>().HasTSSExcel(id))
                    WriteErrorLog($"[ValidateParcel] CharacterUniqueId = {id} does not have TSSExcel.");
                break;
            case ParcelType.Currency when !DataManager.Need<CurrencyData>().TryGetValue(id, out _):
                WriteErrorLog($"[ValidateParcel] CurrencyExcel is null. CurrencyUniqueId = {id}. in {logStr}");
                break;
            case ParcelType.Equipment when !DataManager.Need<EquipmentItemData>().HasEquipmentData(id):
                WriteErrorLog($"[ValidateParcel] No EquipmentItemData({id}. in {logStr})");
                break;
            // Guards are tried from top to bottom, so this one sees only ids that HasEquipmentData
            // accepted, and an id gets at most one line.
            case ParcelType.Equipment when !DataManager.Need<EquipmentItemData>().TryGetEquipmentData(id, out _):
                WriteErrorLog($"[ValidateParcel] EquipmentItemExcel is null. EquipmentUniqueId = {id}. in {logStr}");
                break;
            case ParcelType.Item when !DataManager.Need<ItemData>().HasData(id):
                WriteErrorLog($"[ValidateParcel] No ItemData({id}. in {logStr})");
                break;
            // Must stay below the HasData case, which keeps unknown ids away from GetData.
            case ParcelType.Item when DataManager.Need<ItemData>().GetData(id).IsEmpty:
                WriteErrorLog($"[ValidateParcel] StackableItemExcel is null. StackableItem Id = {id}. in {logStr}");
                break;
            case ParcelType.GachaGroup when !DataManager.Need<ShopData>().HasGachaGroup(id):
                WriteErrorLog($"[ValidateParcel] not found GachaGroup. GachaGroup UniqueId = {id}. in {logStr}");
                break;
            case ParcelType.Furniture when !DataManager.Need<CafeData>().TryGetFurniture(id, out _):
                WriteErrorLog($"[ValidateParcel] FurnitureExcel is null. Furniture Id = {id}. in {logStr}");
                break;
            case ParcelType.IdCardBackground when !DataManager.Need<FriendData>().TryGetBgExcel(id, out _):
                WriteErrorLog($"[ValidateParcel] IdCardBackgroundExcel is null. IdCardBackground UniqueId = {id}. in {logStr}");
                break;
        }
        return true;
    }

    private static void ValidateCharacter(long id, string kind, string logStr)
    {
        if (!DataManager.Need<CharacterData>().TryGetCharacterData(id, out var character))
            WriteErrorLog($"[ValidateParcel] Character Define Excel is null. CharacterUniqueId = {id}. in {logStr}");
        else if (character.ProductionStep != ProductionStep.Release)
            WriteErrorLog($"[ValidateParcel] Warning : {kind}CharacterUniqueId = {id} is not released yet, current production step is {character.ProductionStep}");
    }
}
