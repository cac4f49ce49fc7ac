/*
 * Answers whether a red dot is due for characters, and for support vehicles by the same checks.
 * Each question is a chain of conditions that stops at the first answer. Those about payment go to
 * a GrowthMeans, which a caller that walks many units makes once and passes down; without one a
 * method makes its own. The lobby and collection methods do the walking, and IsCharacterRedDotOn
 * gathers the single questions, including those about equipment, gear and weapons.
 */
namespace Zorv.Ui;

/// <summary>Whether a character, or something that she wears, can grow now. A caller with many hands the same means to all.</summary>
public static partial class RedDotService
{
    /// <summary>
    /// The star grade from which CanWeaponMount lets a character take a weapon.
    /// </summary>
    private const int GradeOfAWeapon = 5;

    private static readonly SkillSlot[] Raisable = [SkillSlot.ExSkill01, SkillSlot.Passive01, SkillSlot.ExtraPassive01,
        SkillSlot.PublicSkill01];

    private static ZorvAccount Account => ZorvAccount.Instance;

    /// <summary>Ends with the first that can.</summary>
    public static bool IsLobbyCharacterRedDotOn()
    {
        List<CharacterObject> owned = [.. Account.CharacterInventory.All];
        // Asked before any means are made, as a character that can be called settles the answer
        // without them.
        if (IsCanGainCharacter(owned))
            return true;
        var means = new GrowthMeans();
        return owned.Exists(character => IsCharacterRedDotOn(character, means));
    }

    /// <summary>Whether somebody can be called with the memories that were gathered.</summary>
    public static bool IsCanGainCharacter(List<CharacterObject> collectedCharacter)
    {
        // A set, because it is asked once for each student row.
        var collected = collectedCharacter.Select(static character => character.UniqueId).ToHashSet();
        Dictionary<long, long> due = [];
        foreach (var row in DataManager.Need<CharacterData>().GetStudentsData())
            if (!collected.Contains(row.Id) && UIService.MemoriesToCall(row.Id) is (long item, long amount))
                due[item] = amount;
        // With nothing due the items aren't walked. Holding exactly the amount is enough: 30 of 30
        // counts, 29 doesn't.
        return due.Count > 0 && Account.ItemInventory.All.Any(item => due.TryGetValue(item.UniqueId, out var amount) && item.StackCount >= amount);
    }

    public static void CheckCollectionUnitsRedDot(IEnumerable<CharacterObject> allCharacters,
        IEnumerable<CollectionUnitObjectBase> collectionUnits)
    {
        // One owned character for each id, so a unit finds hers without a search. Units that
        // nobody matches keep the dot they had.
        var owned = allCharacters.FirstBy(static character => character.UniqueId);
        var means = new GrowthMeans();
        foreach (var unit in collectionUnits)
            if (owned.TryGetValue(unit.UniqueId, out var character))
                unit.IsRedDotOn = IsCharacterRedDotOn(character, means);
    }

    public static bool IsCharacterRedDotOn(CharacterObject character, GrowthMeans? means = null)
    {
        means ??= new();
        // May be null for a character without a weapon; both weapon questions below answer no to
        // that.
        var weapon = Account.WeaponListInfo.Find(character.ServerId);
        // The first yes ends the chain. HasWeaponExp is asked here because CanWeaponLevelup looks
        // only at the weapon.
        return AnySlotCanEquip(character, means)
            || character.EquipmentServerIds.Exists(id => IsEquipmentRedDotOn(Account.EquipmentInventory.Find(id), means))
            || IsGearRedDotOn(character, means)
            || (means.HasWeaponExp && CanWeaponLevelup(weapon))
            || CanWeaponTranscendence(weapon, means)
            || CanWeaponMount(character)
            || CanSkillLevelUp(character, means)
            || CanCharacterTranscendence(character, means)
            || CanCharacterLevelUp(character, means);
    }

    public static bool CanSkillLevelUp(CharacterObject character, GrowthMeans? means = null)
    {
        means ??= new();
        // One slot that can be raised is enough. The means are made above, once for the whole
        // walk.
        return Array.Exists(Raisable, slot => CanSkillLevelUp(character, slot, means));
    }

    /// <summary>The price is asked first: it is the quickest answer, and mostly no.</summary>
    public static bool CanSkillLevelUp(CharacterObject character, SkillSlot slot, GrowthMeans means) =>
        means.CanPay(character.GetSkillIngredient(slot))
        && CharacterDBService.CanLevelUpSkill(character.DB, slot, CharacterDBService.GetSkillLevel(character.DB, slot) + 1);

    /// <summary>
    /// Grade 1 pays recipe 0, grade 2 recipe 1. The range is checked before the index is used, so
    /// with four recipes grade 5 answers no instead of reading past the end.
    /// </summary>
    public static bool CanCharacterTranscendence(CharacterObject character, GrowthMeans? means = null) =>
        !character.IsMaxGrade && character.CanTranscendence()
        && DataManager.Need<CharacterData>().TryGetTranscendence(character.UniqueId, out var row)
        && character.StarGrade >= 1 && character.StarGrade <= row.RecipeIdLength
        && (means ?? new()).CanPay(row.RecipeId(character.StarGrade - 1));

    /// <summary>
    /// Both are needed: the character has room to grow and there is something to feed her. Means
    /// are made only if she has room.
    /// </summary>
    public static bool CanCharacterLevelUp(CharacterObject character, GrowthMeans? means = null) =>
        character.CanLevelUp() && (means ?? new()).HasCharacterExp;

    // Support units.

    public static bool IsLobbyTSSRedDotOn()
    {
        // Shared by the whole garage, and the walk ends with the first vehicle that can grow.
        var means = new GrowthMeans();
        return Account.TSSInventory.All.Any(unit => IsTSSRedDotOn(unit, means));
    }

    /// <summary>
    /// Null answers no. Level, skills and stars are asked in turn, the last two through the
    /// character checks, which make their own means if none are given.
    /// </summary>
    public static bool IsTSSRedDotOn(TSSObject? tss, GrowthMeans? means = null) =>
        tss != null && (CanTSSLevelUp(tss) || CanSkillLevelUp(tss, means) || CanCharacterTranscendence(tss, means));

    /// <summary>
    /// Takes no means: the vehicle's own answer decides alone.
    /// </summary>
    public static bool CanTSSLevelUp(TSSObject tss) => tss.CanLevelUp();
}
