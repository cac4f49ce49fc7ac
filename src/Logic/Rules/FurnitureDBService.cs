namespace Zorv.Rules;

public static class FurnitureDBService
{
    /// <summary>Furniture that stands in a cafe is no stock.</summary>
    public static bool CanAffordCost(IEnumerable<FurnitureDB>? requirements, IEnumerable<FurnitureDB>? stocks) =>
        StockRules.Covers(requirements, stocks, static piece => piece.UniqueId, StockRules.IsFree);
}
