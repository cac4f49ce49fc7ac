/*
 * Answers yes-or-no questions about the player's account, computed afresh from inventory,
 * character records and tables at each call. The character checks go from rules to cost: first
 * whether a step up is allowed, then whether the account can pay for it. That order also guards
 * the table lookups, which rely on the checks before them.
 */
namespace Zorv.Rules;

/// <summary>Whether something deserves a small dot: red where the player can act, yellow where something new or spendable waits.</summary>
public static partial class RedDotService
{
    private static readonly SkillSlot[] Raisable = [SkillSlot.ExSkill01, SkillSlot.Passive01, SkillSlot.ExtraPassive01, SkillSlot.PublicSkill01];

    public static string GetRedDotSpriteName(bool red) => red ? "Common_Icon_Reddot" : "Common_Icon_Reddot2";

    /// <summary>
    /// One valid item is enough; an item with an empty table row doesn't count.
    /// </summary>
    public static bool AnyItemConsumable() => ZorvAccount.Instance.ItemInventory.All.Any(static item => item is { IsValid: true, ItemExcel: { IsEmpty: false, ItemCategory: ItemCategory.Consumable } });

    public static bool ShowFriendReqReceivedDot() => ZorvAccount.Instance.FriendInfoObject.AnyFriendReqReceived();

    public static bool IsTSSRedDotOn(TSSObject? tss) => tss != null && (CanSkillLevelUp(tss) || CanCharacterTranscendence(tss) || tss.CanLevelUp());

    /// <summary>
    /// One slot that can be raised is enough. At level 3 the limits are checked for level 4, but
    /// the materials come from the row of level 3, which holds the cost of leaving it.
    /// </summary>
    public static bool CanSkillLevelUp(CharacterObject character) => Array.Exists(Raisable, slot =>
    {
        var (group, level) = (CharacterDBService.GetSkillActionGroupId(character.DB, slot), CharacterDBService.GetSkillLevel(character.DB, slot));
        return group != "" && !CharacterDBService.IsSkillLevelMaxOver(slot, level + 1) && CharacterDBService.CanLevelUpSkill(character.DB, slot, level + 1)
            && ZorvAccount.Instance.CanConsumeItem(DataManager.Need<SkillData>().GetData(group, level).RequireLevelUpMaterial);
    });

    /// <summary>
    /// Recipes are counted from 0 and stars from 1, so three stars read RecipeId(2). The range
    /// check must precede that read: 0 stars would ask for index -1.
    /// </summary>
    public static bool CanCharacterTranscendence(CharacterObject character) => character.CanTranscendence()
        && !character.CharacterExcel.IsEmpty && character.StarGrade != character.CharacterExcel.MaxStarGrade
        && DataManager.Need<CharacterData>().TryGetTranscendence(character.UniqueId, out var row) && character.StarGrade >= 1 && character.StarGrade <= row.RecipeIdLength
        && ZorvAccount.Instance.CanConsumeItem(row.RecipeId(character.StarGrade - 1));
}
