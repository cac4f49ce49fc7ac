/*
 * Turns parcel entries into the records and transactions that can be applied to an account. The
 * method for one entry first replaces an item that is used at once by what it gives, again and
 * again if need be, and then picks the factory or transaction by the type it ends on. The method
 * for a list calls it for each entry and gathers the currencies into one sum.
 */
namespace Zorv.Rules;

public static partial class ParcelService
{
    /// <summary>
    /// Bounds the chain of items that lead to other items. The first 100 uses go through; if the
    /// result is again used at once, the next throws, where a circle in the table would otherwise
    /// loop forever.
    /// </summary>
    private const int MostUsesInARow = 100;

    /// <summary>Everything but currencies in the order of the entries, then one transaction with all currencies.</summary>
    public static List<ParcelBase>? CreateParcel(IEnumerable<ParcelInfo>? parcelInfos)
    {
        // Null means that no entries were given. A list whose entries all come to nothing gives an
        // empty list instead.
        if (parcelInfos.IsNullOrEmpty())
            return null;
        var parcels = new List<ParcelBase>();
        var currencies = new CurrencyTransaction();
        // The order of the cases matters: the last one matches whatever is left, so null and
        // currencies must be taken out before it.
        foreach (var info in parcelInfos)
            switch (CreateParcel(info))
            {
                case null: break;
                case CurrencyTransaction transaction: currencies += transaction; break;
                case var parcel: parcels.Add(parcel); break;
            }
        if (!currencies.IsEmpty)
            parcels.Add(currencies);
        return parcels;
    }

    /// <summary>
    /// Each use multiplies the result by the amount of the item used: 3 boxes that give 10 each
    /// become an entry of amount 10 with its multiplier tripled. An item without a using result
    /// leaves the loop as it is and becomes a stack.
    /// </summary>
    public static ParcelBase? CreateParcel(ParcelInfo? parcelInfo)
    {
        // What is used at once never rests in the inventory.
        for (var uses = 0; parcelInfo?.Key.Type == ParcelType.Item && DataManager.Need<ItemData>() is var items
            && items.IsImmediateUse(parcelInfo.Key.Id)
            && items.TryGetUsingResult(parcelInfo.Key.Id, out var result); uses++)
            parcelInfo = uses < MostUsesInARow ? Multiply(result, parcelInfo.MultipliedAmount)
                : throw new DataException($"{parcelInfo} : using it leads back to it");
        if (parcelInfo is null)
            return null;
        // Reads the entry only after the loop, so id, amount and type belong to what the item
        // finally gave.
        var (id, amount) = (parcelInfo.Key.Id, parcelInfo.MultipliedAmount);
        return parcelInfo.Key.Type switch
        {
            ParcelType.Character => CharacterDBFactory.Create(Single()),
            ParcelType.Currency => new CurrencyTransaction(new Dictionary<CurrencyTypes, long>
            {
                [DataManager.Need<CurrencyData>()
                    .TryGetValue(id, out var row) ? row.CurrencyType
                    : throw new DataException($"CurrencyExcel has no row for {id}")] = amount,
            }),
            ParcelType.Equipment => EquipmentDBFactory.Create(id, amount),
            ParcelType.Item => ItemDBFactory.Create(id, amount),
            ParcelType.GachaGroup => throw new InvalidOperationException(
                "Cannot handle GachaGroup ParcelType on CreateParcel. Use CreateParcelWithGachaLog."),
            ParcelType.MemoryLobby => MemoryLobbyDBFactory.Create(Single()),
            ParcelType.AccountExp => new AccountExpTransaction(amount),
            ParcelType.CharacterExp => new CharacterExpTransaction(id, amount),
            ParcelType.FavorExp => new FavorExpTransaction(id, amount),
            ParcelType.TSS => CharacterDBFactory.CreateTSS(Single()),
            ParcelType.Furniture => FurnitureDBFactory.Create(id, amount),
            ParcelType.LocationExp => new LocationExpTransaction(id, amount),
            ParcelType.CharacterWeapon => WeaponDBFactory.Create(id),
            ParcelType.IdCardBackground => IdCardBackgroundDBFactory.Create(id),
            var type => throw new NotSupportedException($"ParcelType {type} is not implemented."),
        };

        // For kinds that exist once, the amount is only a guard: 1 or less hands on the id, 2
        // throws.
        long Single() => amount <= 1 ? id : throw new DataException($"{parcelInfo} : only one at a time");
    }
}
