/*
 * Finds currencies and stacks that have reached their cap and lists them as parcel entries. Stacks
 * are held against StackableMax of their table row, currencies against OverChargeLimit in
 * CheckCurrencies. The overloads differ in what they are given and in whether they go on after the
 * first full thing. Reaching the cap already counts as full: 999 of 999 has no room.
 */
namespace Zorv.Rules;

/// <summary>Whether anything that the account owns stands at its cap; what is about to come doesn't matter.</summary>
public static partial class ParcelService
{
    /// <summary>
    /// Currencies outside this list are passed over, even if their row has a limit.
    /// </summary>
    private static readonly CurrencyTypes[] Capped =
        [CurrencyTypes.Gold, CurrencyTypes.GemPaid, CurrencyTypes.GemBonus, CurrencyTypes.Gem, CurrencyTypes.ActionPoint,
            CurrencyTypes.MasterCoin];

    /// <summary>
    /// Looks at everything and lists all that is full, currencies first. A null snapshot leaves the
    /// currencies out.
    /// </summary>
    public static bool HasFreeSpace(CurrencySnapshot? currencySnapshot, IEnumerable<ItemDB>? itemDBs,
        IEnumerable<EquipmentDB>? equipmentDBs, IEnumerable<FurnitureDB>? furnitureDBs, out List<ParcelInfo> limitOverParcelInfos)
    {
        limitOverParcelInfos = [];
        // Kept apart from the list, because CheckCurrencies can refuse without adding an entry,
        // when the gem row is missing. The count alone would then report room.
        var hasRoom = currencySnapshot is null || CheckCurrencies(currencySnapshot, limitOverParcelInfos);
        limitOverParcelInfos.AddRange(FullStacks(itemDBs, equipmentDBs, furnitureDBs).SelectMany(static stock => stock.ParcelInfos));
        return hasRoom && limitOverParcelInfos.Count == 0;
    }

    public static bool HasFreeSpace(CurrencySnapshot currencySnapshot, out List<ParcelInfo> limitOverParcelInfos)
    {
        ArgumentNullException.ThrowIfNull(currencySnapshot);
        limitOverParcelInfos = [];
        return CheckCurrencies(currencySnapshot, limitOverParcelInfos);
    }

    public static bool HasFreeSpace(IEnumerable<ItemDB>? itemDBs, IEnumerable<EquipmentDB>? equipmentDBs,
        IEnumerable<FurnitureDB>? furnitureDBs, out List<ParcelInfo> limitOverParcelInfos) =>
        HasFreeSpace(null, itemDBs, equipmentDBs, furnitureDBs, out limitOverParcelInfos);

    /// <summary>
    /// Stops at the first full stack, as no list is wanted.
    /// </summary>
    public static bool HasFreeSpace(IEnumerable<ItemDB>? itemDBs, IEnumerable<EquipmentDB>? equipmentDBs,
        IEnumerable<FurnitureDB>? furnitureDBs) =>
        !FullStacks(itemDBs, equipmentDBs, furnitureDBs).Any();

    public static bool HasFreeSpace(IEnumerable<ConsumableItemBaseDB>? consumableItemBaseDBs, out List<ParcelInfo> limitOverParcelInfos)
    {
        limitOverParcelInfos = [.. (consumableItemBaseDBs ?? []).Where(static stock => stock.StackCount >= StackableMax(stock))
            .SelectMany(static stock => stock.ParcelInfos)];
        return limitOverParcelInfos.Count == 0;
    }

    /// <summary>
    /// Stops after the currencies if one is full, so the list then names no stacks. Otherwise the
    /// second call replaces the list, which loses nothing because it was empty.
    /// </summary>
    public static bool HasFreeSpace(CurrencySnapshot currencySnapshot, IEnumerable<ConsumableItemBaseDB>? consumableItemBaseDBs,
        out List<ParcelInfo> limitOverParcelInfos) =>
        HasFreeSpace(currencySnapshot, out limitOverParcelInfos) && HasFreeSpace(consumableItemBaseDBs, out limitOverParcelInfos);

    /// <summary>
    /// Evaluated only while the caller reads it, so a stock without a table row throws there and
    /// not at this call.
    /// </summary>
    private static IEnumerable<ConsumableItemBaseDB> FullStacks(IEnumerable<ItemDB>? itemDBs, IEnumerable<EquipmentDB>? equipmentDBs,
        IEnumerable<FurnitureDB>? furnitureDBs) =>
        (itemDBs ?? []).Concat<ConsumableItemBaseDB>(equipmentDBs ?? []).Concat(furnitureDBs ?? [])
        .Where(static stock => stock.StackCount >= StackableMax(stock));

    /// <summary>
    /// A missing row throws rather than passing for a stack without a cap.
    /// </summary>
    private static long StackableMax(ConsumableItemBaseDB stock) =>
        stock.GetParcelItemExcel()?.StackableMax ?? throw new DataException($"No table has {stock.Key}.");

    /// <summary>Gems have one cap for their total, which is listed once for each kind that the account holds.</summary>
    private static bool CheckCurrencies(CurrencySnapshot currencySnapshot, List<ParcelInfo> full)
    {
        // The answer is read from the count of the list, so callers must hand in an empty one.
        var rows = DataManager.Need<CurrencyData>();
        foreach (var type in currencySnapshot.CurrencyValues.Keys)
        {
            // Tested before the list of capped currencies, so an unknown type throws instead of
            // being skipped.
            if (type > CurrencyTypes.Max)
                throw new NotSupportedException($"Nothing is known of currency {(int)type}.");
            if (!Capped.Contains(type))
                continue;
            var isGem = type is CurrencyTypes.GemPaid or CurrencyTypes.GemBonus or CurrencyTypes.Gem;
            // The three kinds of gems share the row of GemPaid. If it is missing the answer is no
            // room, while another capped currency without a row throws.
            if (!rows.TryGetValue(isGem ? CurrencyTypes.GemPaid : type, out var row))
                return isGem ? false : throw new DataException($"CurrencyExcel has no row for {type}");
            // Each gem kind is measured and listed with the value of Gem, not with its own part.
            var amount = currencySnapshot.GetValue(isGem ? CurrencyTypes.Gem : type);
            // A limit of 0 means that there is no cap.
            if (row.OverChargeLimit != 0 && amount >= row.OverChargeLimit)
                full.Add(new ParcelInfo(type, amount));
        }
        return full.Count == 0;
    }
}
