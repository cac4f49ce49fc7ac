namespace Zorv.LocalServer.Tests;

/// <summary>What things are called in content/NUMBERS.md, and what the tables ask of each.</summary>
internal static class Uses
{
    private static readonly Lazy<Dictionary<string, long>> prices = new(static () => Prices().GroupBy(static price => Kind(price.Key))
        .ToDictionary(static price => price.Key, static price => price.Min(static one => one.Amount)));

    /// <summary>The least that can be done with it; never enough for what nothing asks for.</summary>
    public static long CheapestFor(string kind) => prices.Value.GetValueOrDefault(kind, long.MaxValue);

    /// <summary>All that some price asks for.</summary>
    public static IEnumerable<string> Asked => prices.Value.Keys;

    /// <summary>Paid in shops that are always there. An event's coins are saved for the dearest thing on its stalls.</summary>
    public static IEnumerable<string> Coins => [nameof(CurrencyTypes.MasterCoin), .. DataManager.GetTable<ItemExcelTable>().Rows()
        .Where(static row => row.ItemCategory == ItemCategory.Coin).Select(static row => Kind(new(ParcelType.Item, row.Id)))
        .Except(DataManager.GetTable<EventContentCurrencyItemExcelTable>().Rows()
            .Select(static coin => Kind(new(ParcelType.Item, coin.ItemUniqueId)))).Intersect(Asked)];

    /// <summary>What grows with each evening. Gold always lacks for something, and a student's pieces are gathered for weeks.</summary>
    public static bool IsMaterial(string kind) => kind != "pieces" && Asked.Contains(kind);

    /// <summary>Collected for a page of a guide, an event's rewards or a conquest's next step, which only count it.</summary>
    public static bool IsCounted(string kind) => DataManager.GetTable<GuideMissionSeasonExcelTable>().Rows()
            .Any(page => kind == Kind(new(page.RequirementParcelType, page.RequirementParcelId)))
        || DataManager.GetTable<EventContentCurrencyItemExcelTable>().Rows().Any(coin =>
            coin.EventContentItemType == EventContentItemType.EventPoint && kind == Kind(new(ParcelType.Item, coin.ItemUniqueId)))
        || DataManager.GetTable<ConquestMapExcelTable>().Rows().SelectMany(static step => new ConquestMapExcelData(step).OpenConditions)
            .OfType<ConquestItemAcquireCondition>().Any(lamp => kind == Kind(lamp.ConditionParcel.Key));

    public static bool GivesReports(long goods) => DataManager.Need<ShopData>().TryGetGoodsParcelInfos(goods, out var given)
        && given.Exists(static thing => Kind(thing.Key) == "reports");

    public static string Kind(ParcelKeyPair key) => key switch
    {
        { Type: ParcelType.Currency } => $"{(CurrencyTypes)key.Id}",
        { Type: ParcelType.Item, Id: >= 10 and <= 13 } => "reports",
        { Type: ParcelType.Item, Id: 100 } => "discs",
        { Type: ParcelType.Item, Id: 101 } => "tapes",
        { Type: ParcelType.Item, Id: 102 } => "books",
        { Type: ParcelType.Item, Id: 103 } => "parts",
        { Type: ParcelType.Item, Id: 104 } => "chips",
        { Type: ParcelType.Item, Id: >= 500 and < 600 } => "gifts",
        { Type: ParcelType.Item, Id: >= 10001 } => "pieces",
        { Type: ParcelType.Equipment, Id: < 10 } => "stones",
        { Type: ParcelType.Equipment, Id: < 100 } => "weapon parts",
        { Type: ParcelType.Equipment } => "pieces of equipment",
        _ => $"{key.Type} {key.Id}",
    };

    /// <summary>A student's pieces are saved until they suffice for the dearest star.</summary>
    public static bool IsIdle(KeyValuePair<ParcelKeyPair, long> thing) => Kind(thing.Key) != "pieces" || thing.Value > 300;

    public static Dictionary<string, long> ByKind(IEnumerable<KeyValuePair<ParcelKeyPair, long>> things) =>
        things.GroupBy(static thing => Kind(thing.Key)).ToDictionary(static kind => kind.Key, static kind => kind.Sum(Worth));

    /// <summary>Reports count by what they teach: one is worth two hundred of another.</summary>
    private static long Worth(KeyValuePair<ParcelKeyPair, long> thing) => thing.Value * (thing.Key.Type == ParcelType.Item
        && DataManager.Need<ItemData>().TryGetData(thing.Key.Id, out var row) && row.ItemCategory == ItemCategory.CharacterExpGrowth
            ? row.StackableFunction : 1);

    private static IEnumerable<ParcelInfo> Prices()
    {
        foreach (var row in DataManager.GetTable<GoodsExcelTable>().Rows())
            for (var i = 0; i < row.ConsumeParcelTypeLength; i++)
                yield return new(row.ConsumeParcelType(i), row.ConsumeParcelId(i), row.ConsumeParcelAmount(i));
        foreach (var row in DataManager.GetTable<RecipeIngredientExcelTable>().Rows())
        {
            for (var i = 0; i < row.CostParcelTypeLength; i++)
                yield return new(row.CostParcelType(i), row.CostId(i), row.CostAmount(i));
            for (var i = 0; i < row.IngredientParcelTypeLength; i++)
                yield return new(row.IngredientParcelType(i), row.IngredientId(i), row.IngredientAmount(i));
        }
        foreach (var row in DataManager.GetTable<ShiftingCraftRecipeExcelTable>().Rows())
            yield return new(ParcelType.Item, row.RequireItemId, row.RequireItemAmount);
        // Reports, gifts, stones and weapon parts are used up one by one.
        foreach (var row in DataManager.GetTable<ItemExcelTable>().Rows())
            if (row.ItemCategory is ItemCategory.CharacterExpGrowth or ItemCategory.Favor || row.UsingResultParcelType != ParcelType.None)
                yield return new(ParcelType.Item, row.Id, 1);
        foreach (var row in DataManager.GetTable<EquipmentExcelTable>().Rows())
            yield return new(ParcelType.Equipment, row.Id, 1);
    }
}
