/*
 * Works out from a star grade which recipe raises it next and how many pieces are still to be
 * gathered. Recipe lists count from 0 while grades count from 1, so the step up from grade n is
 * entry n - 1. CalcRemainDoviruCountForMaxGrade adds three parts: the character's remaining steps,
 * the weapon's and, for a character not yet owned, the recruiting. Missing tables or rows lead to
 * 0, null or false instead of an exception.
 */
namespace Zorv.Rules;

/// <summary>Stars: what the next one costs, and how many of a character's pieces the last one is away.</summary>
public static partial class CharacterDBService
{
    /// <summary>
    /// Counts the stars gained since the starting grade: 5 stars from a start of 3 make 2. A grade
    /// below the start gives 0, not a negative number.
    /// </summary>
    public static int GetTranscendenceCount(CharacterDB? characterDB) =>
        characterDB != null && DataManager.Get<CharacterData>() is CharacterData characters
        && characters.TryGetCharacterData(characterDB.UniqueId, out var row)
            ? Math.Max(0, characterDB.StarGrade - row.DefaultStarGrade) : 0;

    /// <summary>
    /// Grade 3 takes recipe entry 2 and leads to grade 4. A grade below 1 or beyond the recipe list
    /// gives false, with both out values at 0.
    /// </summary>
    public static bool TryGetTranscendenceRecipeIdAndStarGrade(CharacterDB? characterDB, out long transcendenceRecipeId,
        out int starGradeAfterTranscendence)
    {
        transcendenceRecipeId = 0;
        starGradeAfterTranscendence = 0;
        if (characterDB is null || DataManager.Get<CharacterData>() is not CharacterData characters
            || !characters.TryGetTranscendence(characterDB.UniqueId, out var row)
            || characterDB.StarGrade < 1 || characterDB.StarGrade > row.RecipeIdLength)
            return false;
        transcendenceRecipeId = row.RecipeId(characterDB.StarGrade - 1);
        starGradeAfterTranscendence = characterDB.StarGrade + 1;
        return true;
    }

    /// <summary>A student's own weapon comes with her last star.</summary>
    public static bool CanUnlockWeapon(CharacterDB? characterDB) =>
        characterDB != null && DataManager.Get<CharacterData>() is CharacterData characters
        && characters.TryGetCharacterData(characterDB.UniqueId, out var row)
        && characterDB.StarGrade >= row.MaxStarGrade;

    /// <summary>What a student gives when she is recruited a second time.</summary>
    public static List<ParcelInfo>? TryGetSecretStone(long uniqueId) =>
        DataManager.Get<CharacterData>() is CharacterData characters
        && characters.TryGetCharacterDuplicatedRewardData(uniqueId, out var duplicate)
            ? [.. duplicate!.DuplicateRewards.Select(static reward => reward.Clone())] : null;

    public static long CalcRemainDoviruCountForCharacterMaxGrade(int characterStarGrade, long uniqueId)
    {
        // The length of the favour limit list serves as the highest grade: with five entries,
        // grade 5 has nothing left to pay.
        if (characterStarGrade < 1 || DataManager.Get<CharacterData>() is not CharacterData characters
            || !characters.TryGetTranscendence(uniqueId, out var row)
            || characterStarGrade >= row.MaxFavorLevelLength)
            return 0;
        var sum = 0L;
        // From grade 3 with five recipes this reads entries 2, 3 and 4. The last entry is
        // included, unlike in the weapon's loop; a recipe id of 0 adds nothing.
        for (var grade = characterStarGrade; grade <= row.RecipeIdLength; grade++)
            sum += IngredientSum(row.RecipeId(grade - 1));
        return sum;
    }

    /// <summary>Steps to a grade that is not open yet don't count, nor does the last recipe: it leads nowhere.</summary>
    public static long CalcRemainDoviruCountForWeaponMaxGrade(long uniqueId, int weaponStarGrade)
    {
        if (weaponStarGrade < 1 || DataManager.Get<WeaponData>() is not WeaponData weapons
            || !weapons.TryGetWeaponExcel(uniqueId, out var row)
            || weaponStarGrade >= row.MaxLevelLength)
            return 0;
        var sum = 0L;
        // Unlock is read at the grade itself because it is the next grade that has to be open: the
        // step from 1 to 2 takes recipe entry 0 and Unlock entry 1. A closed step is skipped, and
        // the loop still looks at later ones.
        for (var grade = weaponStarGrade; grade < row.RecipeIdLength; grade++)
            if (grade < row.UnlockLength && row.Unlock(grade))
                sum += IngredientSum(row.RecipeId(grade - 1));
        return sum;
    }

    /// <summary>
    /// A grade below 1 makes its own part 0, so a weapon passed with grade 0 adds nothing.
    /// </summary>
    public static long CalcRemainDoviruCountForMaxGrade(bool hasCharacter, long uniqueId, int characterStarGrade, int weaponStarGrade) =>
        CalcRemainDoviruCountForCharacterMaxGrade(characterStarGrade, uniqueId)
        + CalcRemainDoviruCountForWeaponMaxGrade(uniqueId, weaponStarGrade)
        + (hasCharacter ? 0 : RecruitPieces(uniqueId));

    /// <summary>The student's own pieces among what it takes to bring her along.</summary>
    private static long RecruitPieces(long uniqueId) =>
        DataManager.Get<RecipeData>() is RecipeData recipes && recipes.TryGetCraftData(uniqueId, out var recipe)
            ? RecipeService.CraftCost(recipe.RecipeIngredientId)?.ItemDBs.Find(item => item.UniqueId == uniqueId)?.StackCount ?? 0 : 0;

    /// <summary>
    /// Adds all amounts of the recipe, whatever the ingredients are, whereas RecruitPieces picks
    /// out the item that carries the character's own id.
    /// </summary>
    private static long IngredientSum(long recipeId) =>
        recipeId != 0 && DataManager.Get<RecipeData>() is RecipeData recipes && recipes.TryGetRecipeIngredientExcel(recipeId, out var row)
        ? row.GetIngredientAmountArray().Sum() : 0;
}
