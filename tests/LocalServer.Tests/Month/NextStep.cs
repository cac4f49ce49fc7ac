/*
 * Lists the growth steps open to the members of `MonthTests.Team` and weighs each against the
 * account's gold and stock. `All` asks `Of` for the steps of each member; these come from
 * `ByRecipe`, where a recipe names the price, or from a `Level` overload, which reckons the
 * missing experience and hands it to `ByLevel`. `Choices` and `Missing` then filter the same steps
 * by `Gold` and `Lacks`. Nothing is kept between calls and nothing is bought here, so the answers
 * follow the account as it stands while they are enumerated.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>
/// Each way in which somebody of the team could grow next: by a level, a star, a skill's step, a piece of equipment or her own weapon.
/// </summary>
internal sealed record NextStep(string Way, long Gold, List<string> Needs, List<string> Lacks)
{
    private static readonly SkillSlot[] Skills =
        [SkillSlot.ExSkill01, SkillSlot.PublicSkill01, SkillSlot.Passive01, SkillSlot.ExtraPassive01];

    private static ZorvAccount Account => ZorvAccount.Instance;

    /// <summary>The ways that can be paid right now.</summary>
    public static IEnumerable<string> Choices() =>
        All().Where(static step => step.Gold <= MonthTests.Gold && step.Lacks.Count == 0).Select(static step => step.Way);

    /// <summary>Materials that keep somebody from a step for which `gold` would have sufficed, and are enough for no other.</summary>
    public static IEnumerable<string> Missing(long gold)
    {
        // Steps too dear in gold drop out first, so that their materials are not blamed for what
        // gold prevents.
        var payable = All().Where(step => step.Gold <= gold).ToList();
        // A kind that a fully payable step also needs is taken out: it lacks for one step, but
        // still has a use in another. `Except` also names each kind once.
        return payable.SelectMany(static step => step.Lacks).Where(Uses.IsMaterial)
            .Except(payable.Where(static step => step.Lacks.Count == 0).SelectMany(static step => step.Needs));
    }

    /// <summary>
    /// `Of` yields null where a recipe or weapon step does not exist; `OfType` drops it.
    /// </summary>
    private static IEnumerable<NextStep> All() => MonthTests.Team.SelectMany(static one => Of(one).OfType<NextStep>());

    private static IEnumerable<NextStep?> Of(CharacterObject member)
    {
        if (member.Level < Account.AccountInfo.Level)
            yield return Level(member.DB);
        // Recipes are counted from 0, stars from 1: a member with 3 stars asks for recipe 2.
        if (member is { IsMaxGrade: false } && member.CanTranscendence()
            && DataManager.Need<CharacterData>().TryGetTranscendence(member.UniqueId, out var stars))
            yield return ByRecipe("stars", stars.RecipeId(member.StarGrade - 1));
        foreach (var slot in Skills)
            if (CharacterDBService.CanLevelUpSkill(member.DB, slot, CharacterDBService.GetSkillLevel(member.DB, slot) + 1))
                yield return ByRecipe("skills", member.GetSkillIngredient(slot));
        // An id without a piece gives null and passes both tests by. A piece that can still gain a
        // level offers that alone, not its recipe.
        foreach (var worn in member.EquipmentServerIds.ConvertAll(static id => Account.EquipmentInventory.Find(id)))
            if (worn?.CanLevelUp() == true)
                yield return Level(worn);
            else if (worn?.CanTranscendence() == true)
                yield return ByRecipe("equipment", worn.EquipmentExcel.RecipeId);
        // Without a weapon the only step is to mount one, which costs nothing and so lacks
        // nothing.
        if (Account.WeaponListInfo.Find(member.ServerId) is not WeaponObject weapon)
            yield return RedDotService.CanWeaponMount(member) ? new("weapons", 0, [], []) : null;
        else if (weapon.CanLevelUp())
            yield return Level(weapon);
        else if (weapon.CanTranscendence())
            yield return ByRecipe("weapons", weapon.CharacterWeaponExcel.RecipeId(weapon.StarGrade - 1));
    }

    private static NextStep? ByRecipe(string way, long recipe)
    {
        if (!DataManager.Need<RecipeData>().TryGetIngredientData(recipe, out var price))
            return null;
        // A lookup gives an empty sequence for an absent key, so a recipe without gold costs 0.
        var isGold = price.IngredientParcelInfos.ToLookup(static thing =>
            thing.Key == new ParcelKeyPair(ParcelType.Currency, (long)CurrencyTypes.Gold));
        // With 8 held of 10 asked, the kind stands in both `Needs` and `Lacks`; with 10 held, in
        // `Needs` alone.
        return new(way, isGold[true].Sum(static thing => thing.Amount), Kinds(isGold[false]),
            Kinds(isGold[false].Where(static thing => Account.GetCurrentAssetCount(thing) < thing.Amount)));

        static List<string> Kinds(IEnumerable<ParcelInfo> things) => [.. things.Select(static thing => Uses.Kind(thing.Key))];
    }

    private static NextStep ByLevel(string way, long gold, string food, bool isEnough) => new(way, gold, [food], isEnough ? [] : [food]);

    // A whole level counts: a player that can only feed a little of it sees nothing grow.

    private static NextStep Level(CharacterDB member)
    {
        // What is already gathered counts: 100 for the level with 30 gathered leaves 70.
        var need = DataManager.Need<CharacterData>().GetLevelExpData(member.Level).Exp - member.Exp;
        // A report counts only if feeding a single one, with the account's level as the limit,
        // leaves nothing in `over`.
        var reports = Account.ItemInventory.All.Where(static item => item.ItemExcel.ItemCategory == ItemCategory.CharacterExpGrowth)
            .Where(report => CharacterDBService.TryGetLevelAndExpAfterFeed(member, report.ItemExcel.StackableFunction,
                Account.AccountInfo.Level, out _, out _, out var over) && over == 0);
        return ByLevel("levels", CharacterDBService.LevelUpCurrencyRequired(need), "reports",
            reports.Sum(static report => report.StackCount * report.ItemExcel.StackableFunction) >= need);
    }

    private static NextStep Level(EquipmentObject worn)
    {
        var need = DataManager.Need<EquipmentItemData>().GetRequiredExpToLevelUp(worn.Level, (int)worn.Tier) - worn.Exp;
        return ByLevel("equipment", EquipmentDBService.LevelUpCurrencyRequired(need), "stones",
            Growth.FoodForPieces().Sum(static food => food.LevelUpFeedExp * Growth.Spare(food)) >= need);
    }

    private static NextStep Level(WeaponObject weapon)
    {
        var need = DataManager.Need<WeaponData>().GetRequiredExpToLevelUp(weapon.Level) - weapon.Exp;
        // Keyed by `UniqueId`, so two stacks with the same one would throw.
        var parts = Growth.WeaponParts().ToDictionary(static part => part.UniqueId, static part => part.StackCount);
        return ByLevel("weapons", WeaponDBService.LevelUpCurrencyRequired(need), "weapon parts",
            WeaponDBService.GetTotalExpFromConsumedEquipments(weapon.DB, parts) >= need);
    }
}
