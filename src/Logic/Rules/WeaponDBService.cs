/*
 * Works out what feeding equipment pieces does to a weapon: the experience they are worth, the
 * level and rest it leads to, and whether too much would be lost. Experience comes from
 * GetTotalExpFromConsumedEquipments, goes through GetLevelAndExpAfterFeed, and the leftover from
 * there is what IsValidConsumeRequest judges. ApplyExpFeed alone changes the weapon, and it checks
 * neither the request nor the leftover, so callers must do that before.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Rules;

/// <summary>How a character's own weapon grows. Feeds name pieces by their id in the tables, not by server id.</summary>
public static class WeaponDBService
{
    public static long LevelUpCurrencyRequired(long exp) => exp * ConstData.CommonData.WeaponLvUpCoefficient;

    /// <summary>Ten-thousandths; each kind of weapon gets more from one kind of piece.</summary>
    public static long GetWeaponExpBonus(WeaponType weaponType, EquipmentCategory category)
    {
        // Returning the multiplier itself means a factor of one, so a missing table or row leaves
        // a piece at its plain worth.
        if (DataManager.Get<WeaponData>() is not WeaponData weapons || !weapons.TryGetWeaponExpBonus(weaponType, out var row))
            return BasisPoint.Multiplier;
        return category switch
        {
            EquipmentCategory.WeaponExpGrowthA => row.WeaponExpGrowthA,
            EquipmentCategory.WeaponExpGrowthB => row.WeaponExpGrowthB,
            EquipmentCategory.WeaponExpGrowthC => row.WeaponExpGrowthC,
            EquipmentCategory.WeaponExpGrowthZ => row.WeaponExpGrowthZ,
            _ => BasisPoint.Multiplier,
        };
    }

    /// <summary>Nothing for a request with a count below 1.</summary>
    public static long GetTotalExpFromConsumedEquipments(WeaponDB weaponDB, Dictionary<long, long>? consumedUniqueIdAndCount) =>
        StockRules.IsValidRequest(consumedUniqueIdAndCount)
        && DataManager.Need<CharacterData>().TryGetCharacterData(weaponDB.UniqueId, out var owner)
            ? consumedUniqueIdAndCount!.Sum(piece => ExpOf(piece.Key, piece.Value, owner.WeaponType) ?? 0) : 0;

    /// <summary>
    /// Null says that the piece has no stat row. The total takes that as 0, while
    /// IsValidConsumeRequest turns the whole request down. A piece without an equipment row falls
    /// back to the default category.
    /// </summary>
    private static long? ExpOf(long equipmentId, long count, WeaponType weaponType)
    {
        var equipment = DataManager.Need<EquipmentItemData>();
        var category = equipment.TryGetEquipmentData(equipmentId, out var row) ? row.EquipmentCategory : default;
        return equipment.TryGetEquipmentStatExcel(equipmentId, out var stat)
            ? count * stat.LevelUpFeedExp * new BasisPoint(GetWeaponExpBonus(weaponType, category)) : null;
    }

    /// <summary>At its star's highest level a weapon stands one point short of the next, and the rest is left over.</summary>
    public static void GetLevelAndExpAfterFeed(WeaponDB weaponDB, long feedingTotalExp, out int afterLevel, out long afterExp,
        out long overExp)
    {
        var weapons = DataManager.Need<WeaponData>();
        var maxLevel = weapons.GetMaxLevelByStarGrade(weaponDB.UniqueId, weaponDB.StarGrade);
        afterLevel = weaponDB.Level;
        afterExp = weaponDB.Exp;
        overExp = feedingTotalExp;
        // Nothing can be fed here, so level and experience stay as set above and the whole feed is
        // left over.
        if (weaponDB.Level >= maxLevel || !weapons.HasLevelData(maxLevel))
            return;
        // Counts from the base level on, so that one sum covers the levels already gained, the
        // weapon's present rest and the feed. The level is passed less one because the present
        // level isn't finished yet.
        var total = feedingTotalExp + weaponDB.Exp + weapons.GetTotalExpBaseLevelToTargetLevel(weaponDB.Level - 1);
        // The sum through maxLevel would already reach the level after it, hence one less. If that
        // sum is 1000, the cap is 999, and a total of 1050 leaves 51 over and places the weapon at
        // 999.
        var cap = weapons.GetTotalExpBaseLevelToTargetLevel(maxLevel) - 1;
        overExp = Math.Max(0, total - cap);
        weapons.GetLevelAndExpFromTotalExp(total - overExp, out afterLevel, out afterExp);
    }

    /// <summary>What the server writes; its preview is <see cref="GetLevelAndExpAfterFeed"/>.</summary>
    public static void ApplyExpFeed(WeaponDB weaponDB, long feedingTotalExp)
    {
        // The leftover is dropped, so it is lost to the player unless the caller has asked for it
        // beforehand.
        GetLevelAndExpAfterFeed(weaponDB, feedingTotalExp, out var level, out var exp, out _);
        weaponDB.Level = level;
        weaponDB.Exp = exp;
    }

    /// <summary>Valid as long as no whole piece is wasted on a level that can't rise.</summary>
    public static bool IsValidConsumeRequest(long overExp, WeaponDB weaponDB, Dictionary<long, long>? consumedUniqueIdAndCount)
    {
        // With nothing left over the request itself isn't looked at.
        if (overExp == 0)
            return true;
        if (!StockRules.IsValidRequest(consumedUniqueIdAndCount)
            || !DataManager.Need<CharacterData>().TryGetCharacterData(weaponDB.UniqueId, out var owner))
            return false;
        // The leftover is held against the single piece that is worth most, bonus included: with
        // pieces of 100 and 1000, 999 over is accepted and 1000 is not. Max passes over nulls, so
        // unknown pieces need the check of their own.
        var units = consumedUniqueIdAndCount!.Keys.Select(id => ExpOf(id, 1, owner.WeaponType)).ToList();
        return !units.Contains(null) && overExp < units.Max();
    }

    public static bool TryGetCurrentTranscendenceRecipe(WeaponDB weaponDB,
        [NotNullWhen(true)] out RecipeIngredientInfo? recipeIngredientInfo)
    {
        // Set first because the conditions below may stop before the call that fills it. A recipe
        // id of 0 or less counts as no recipe.
        recipeIngredientInfo = null;
        return DataManager.Need<WeaponData>().TryGetTranscendenceRecipeId(weaponDB.UniqueId, weaponDB.StarGrade, out var recipeId)
            && recipeId > 0
            && DataManager.Need<RecipeData>().TryGetIngredientData(recipeId, out recipeIngredientInfo);
    }

    /// <summary>
    /// Compares by the order of the enum, so a category placed between A and Z there would be
    /// accepted too.
    /// </summary>
    public static bool IsUsableItemForWeaponExpGrowth(long uniqueId) =>
        DataManager.Need<EquipmentItemData>().TryGetEquipmentData(uniqueId, out var row)
        && row.EquipmentCategory is >= EquipmentCategory.WeaponExpGrowthA and <= EquipmentCategory.WeaponExpGrowthZ;
}
