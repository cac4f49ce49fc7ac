/*
 * Decides whether something a character wears can be put on, raised or advanced. The questions
 * about pieces, gear and weapons are separate, and IsCharacterRedDotOn joins them for one
 * character. The cheap conditions, such as locks, grades and favor, stand before those that ask
 * GrowthMeans, so means that weren't handed in are made only where an answer hangs on them.
 */
namespace Zorv.Ui;

/// <summary>What a character wears: pieces, her keepsake and her weapon.</summary>
public static partial class RedDotService
{
    /// <summary>
    /// Walks as many slots as the character's row has, and ends with the first that can take a
    /// piece.
    /// </summary>
    private static bool AnySlotCanEquip(CharacterObject character, GrowthMeans means)
    {
        for (var slot = 0; slot < character.CharacterExcel.EquipmentSlotLength; slot++)
            if (CanEquip(character, slot, means))
                return true;
        return false;
    }

    /// <summary>
    /// The slot has to be open and empty, and a piece of its category has to lie unworn. A better
    /// piece for a filled slot gives no dot.
    /// </summary>
    public static bool CanEquip(CharacterObject character, int slot, GrowthMeans? means = null) =>
        !character.IsLockEquipSlot(slot) && !character.IsEquipped(slot)
        && (means ?? new()).HasUnworn(character.GetEquipmentItemCategory(slot));

    /// <summary>The lobby's own button never shows one.</summary>
    public static bool IsLobbyEquipmentRedDotOn() => false;

    /// <summary>
    /// Null, as from an id that isn't found, answers no. The means are made once here, so both
    /// questions share them.
    /// </summary>
    public static bool IsEquipmentRedDotOn(EquipmentObject? equipmentObject, GrowthMeans? means = null)
    {
        means ??= new();
        return equipmentObject != null
            && (CanEquipmentLevelUp(equipmentObject, means) || CanEquipmentTranscendence(equipmentObject, means));
    }

    /// <summary>Only a piece that is worn grows, so whatever lies in storage is another one.</summary>
    public static bool CanEquipmentLevelUp(EquipmentObject equipmentObject, GrowthMeans? means = null) =>
        equipmentObject.CanLevelUp() && (means ?? new()).HasEquipmentExp;

    /// <summary>
    /// A piece at level 1 answers no whatever lies in storage; from level 2 on its own state and
    /// the recipe decide.
    /// </summary>
    public static bool CanEquipmentTranscendence(EquipmentObject equipmentObject, GrowthMeans? means = null) =>
        equipmentObject.Level > 1 && equipmentObject.CanTranscendence() && (means ?? new()).CanPay(equipmentObject.EquipmentExcel.RecipeId);

    public static bool IsGearRedDotOn(CharacterObject character, GrowthMeans? means = null) =>
        CanEquipGear(character) || CanGearTierUp(character, means);

    /// <summary>
    /// Asks for the gear of tier 1, and only while she has none. Without such a row, or with her
    /// favor below its opening level, the answer is no.
    /// </summary>
    public static bool CanEquipGear(CharacterObject character) => !Account.GearListInfo.HasGear(character.ServerId)
        && DataManager.Need<GearData>().TryGetGearDataByCharacterId(character.UniqueId, 1, out var first)
        && character.FavorRank >= first.OpenFavorLevel;

    /// <summary>
    /// The next tier's row sets the favor that is needed, but the recipe comes from the gear she
    /// has now. Without a next tier the lookup fails and the answer is no.
    /// </summary>
    public static bool CanGearTierUp(CharacterObject character, GrowthMeans? means = null) =>
        Account.GearListInfo.Find(character.ServerId) is { HasRow: true } gear
        && DataManager.Need<GearData>().TryGetGearExcel(gear.CharacterGearExcel.NextTierEquipment, out var next)
        && character.FavorRank >= next.OpenFavorLevel
        && (means ?? new()).CanPay(gear.CharacterGearExcel.RecipeId);

    /// <summary>
    /// The pattern also turns null into no. Without a weapon, grade 4 gives no and grade 5 yes.
    /// </summary>
    public static bool CanWeaponMount(CharacterObject? character) => character is { HasWeapon: false, StarGrade: >= GradeOfAWeapon };

    /// <summary>
    /// The comparison with true turns a missing weapon into no. Whether there is experience to
    /// spend isn't asked here; IsCharacterRedDotOn does that.
    /// </summary>
    public static bool CanWeaponLevelup(WeaponObject? weaponObject) => weaponObject?.CanLevelUp() == true;

    /// <summary>
    /// HasRow is checked first because the recipes are read from the weapon's row. Grades count
    /// from 1 and recipes from 0, so grade 2 pays recipe 1, and a grade beyond the last recipe
    /// answers no.
    /// </summary>
    public static bool CanWeaponTranscendence(WeaponObject? weaponObject, GrowthMeans? means = null) =>
        weaponObject is { HasRow: true } && weaponObject.CanTranscendence()
        && weaponObject.StarGrade >= 1 && weaponObject.StarGrade <= weaponObject.CharacterWeaponExcel.RecipeIdLength
        && (means ?? new()).CanPay(weaponObject.CharacterWeaponExcel.RecipeId(weaponObject.StarGrade - 1));
}
