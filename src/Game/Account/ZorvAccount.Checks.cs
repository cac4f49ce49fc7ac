/*
 * Answers from the account's current currencies and inventories whether costs can be paid,
 * ingredients suffice and rewards still fit. Costs go through HasEnoughObject, which merges equal
 * entries and tests each by its type; recipes go through CanConsumeItem, and
 * TryCreateConsumeRequestDB then names the stacks to use. Room is judged either by what is full
 * now or, in CanReceiveParcels, by the amount that each parcel brings. The methods before a battle
 * or a recruitment also open a popup when stacks are full. Currency comes from
 * CurrentCurrencySnapshot, which is null until the first record arrives.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Accounts;

// What the player can pay and has room for. Nothing here changes the account.
public sealed partial class ZorvAccount
{
    /// <summary>What charges by itself is brought forward to the server's time. Null before the first record.</summary>
    public CurrencySnapshot? CurrentCurrencySnapshot => CurrencyService.CurrentCurrencySnapshot(CurrencyInfo.DBCache, ServerClock.Now);

    /// <summary>
    /// Reads 0 before the first record, so a caller can't tell that from an empty purse.
    /// </summary>
    public long GetCurrentCurrency(CurrencyTypes currency) => CurrentCurrencySnapshot?.GetValue(currency) ?? 0;

    /// <summary>Gems count as one purse, whatever kind is asked for.</summary>
    public bool HasEnoughCurrency(CurrencyTypes currencyTypes, long amount)
    {
        // Without a snapshot the answer is false for any amount, even 0.
        var cost = new CurrencyTransaction();
        cost.SetValue(currencyTypes, amount);
        return CurrentCurrencySnapshot?.CanAffordCost(cost) == true;
    }

    /// <summary>An amount that would reach the limit exactly is refused.</summary>
    public bool CanAddCurrencyValue(CurrencyTypes key, long toAdd) =>
        DataManager.Need<CurrencyData>().TryGetValue(key, out var row) && GetCurrentCurrency(key) < row.OverChargeLimit - toAdd;

    // Possession.

    public bool HasEnoughObject(List<ParcelInfo> infos) => HasEnoughObject(infos, out _);

    /// <summary>On failure, the entry that the player lacks, with all that the list asks of it.</summary>
    public bool HasEnoughObject(List<ParcelInfo> infos, out ParcelInfo insufficientParcelInfo)
    {
        // Merged first, since entries tested one by one could each pass on the same stock: with 4
        // owned, two entries of 3 would both succeed although 6 are due.
        foreach (var due in ParcelService.MergeDuplicateElement(infos))
            if (!HasEnough(due))
            {
                insufficientParcelInfo = due;
                return false;
            }
        // On success the caller gets an empty parcel, not null.
        insufficientParcelInfo = new ParcelInfo();
        return true;
    }

    /// <summary>
    /// Types without a case here count as owned, so a cost of a new type passes unchecked until it
    /// gets its own case.
    /// </summary>
    private bool HasEnough(ParcelInfo due) => due.Key.Type switch
    {
        ParcelType.Currency => HasEnoughCurrency((CurrencyTypes)due.Key.Id, due.Amount),
        ParcelType.Character => Covers(CharacterInventory.FindObjectsSameUniqueId(due.Key.Id), static owned => owned.CanBeConsumed,
            due.Amount),
        ParcelType.TSS => Covers(TSSInventory.FindObjectsSameUniqueId(due.Key.Id), static owned => owned.CanBeConsumed, due.Amount),
        ParcelType.Equipment => Covers(EquipmentInventory.FindObjectsSameUniqueId(due.Key.Id), static owned => owned.CanBeConsumed,
            due.Amount),
        ParcelType.Item => Covers(ItemInventory.FindObjectsSameUniqueId(due.Key.Id), static _ => true, due.Amount),
        ParcelType.Furniture => Covers(FurnitureInventory.FindObjectsSameUniqueId(due.Key.Id), static _ => true, due.Amount),
        _ => true,
    };

    /// <summary>
    /// Adds up the stacks that count: 3 and 4 cover an amount of 7. A null list covers nothing, not
    /// even an amount of 0.
    /// </summary>
    private static bool Covers<T>(List<T>? owned, Func<T, bool> counts, long amount) where T : AssetObjectBase =>
        owned != null && owned.Where(counts).Sum(static asset => asset.StackCount) >= amount;

    /// <summary>
    /// Paid and bonus gems are both answered with the total of all gems. Types without a case,
    /// characters among them, give 0. CalcConsumeCount divides these counts and takes the smallest
    /// result: 7 owned at 2 each and 10 at 5 each can be paid min(3, 2) = 2 times.
    /// </summary>
    public long GetCurrentAssetCount(ParcelInfo info) => info.Key.Type switch
    {
        ParcelType.Currency => GetCurrentCurrency((CurrencyTypes)info.Key.Id is CurrencyTypes.GemPaid or CurrencyTypes.GemBonus
            ? CurrencyTypes.Gem : (CurrencyTypes)info.Key.Id),
        ParcelType.Equipment => EquipmentInventory.GetCountSum(info.Key.Id),
        ParcelType.Item => ItemInventory.GetCountSum(info.Key.Id),
        ParcelType.Furniture => FurnitureInventory.GetCountSum(info.Key.Id),
        _ => 0,
    };

    /// <summary>How many times the whole list can be paid.</summary>
    public long CalcConsumeCount(List<ParcelInfo>? consumeParcels) =>
        (ParcelService.Summarize(consumeParcels, true) ?? []).Select(due => due.Amount > 0 ? GetCurrentAssetCount(due) / due.Amount : 0)
        .DefaultIfEmpty().Min();

    // Ingredients. Locked and expired things, pieces that somebody wears and furniture that stands in the cafe are none.

    public bool CanConsumeItem(long ingredientUniqueId) =>
        CurrentCurrencySnapshot is CurrencySnapshot currencies && CanConsumeItem(ingredientUniqueId, currencies,
        EquipmentInventory.All.Where(static piece => piece.IsFreeMaterial).Select(static piece => piece.DB),
        ItemInventory.All.Where(static item => item.IsFreeMaterial).Select(static item => item.DB),
        FurnitureInventory.All.Where(static piece => piece.IsFreeMaterial).Select(static piece => piece.DB!));

    /// <summary>
    /// For callers that bring their own selection: nothing is filtered here, so locked, expired or
    /// worn things have to be left out beforehand.
    /// </summary>
    public bool CanConsumeItem(long ingredientUniqueId, CurrencySnapshot currencySnapshot, IEnumerable<EquipmentDB> equipmentDBs,
        IEnumerable<ItemDB> itemDBs, IEnumerable<FurnitureDB> furnitureDBs) =>
        RecipeService.CheckRecipeIngredientWithFilteredDBs(ingredientUniqueId, currencySnapshot, equipmentDBs, itemDBs, furnitureDBs);

    /// <summary>Names the stacks that the server is to use up; false when they don't suffice.</summary>
    public bool TryCreateConsumeRequestDB(long recipeIngredientId, [NotNullWhen(true)] out ConsumeRequestDB? requestDB)
    {
        // Stays null on each way out that returns false; a request that is only half filled is
        // never handed over.
        requestDB = null;
        if (!CanConsumeItem(recipeIngredientId))
            return false;
        var request = new ConsumeRequestDB();
        // Equal ingredients are merged so that their stacks are chosen once for the whole amount,
        // not twice from the same stock.
        foreach (var due in ParcelService.MergeDuplicateElement(DataManager.Need<RecipeData>()
            .GetIngredientData(recipeIngredientId).IngredientParcelInfos))
        {
            // Currencies have no stacks to name. Whether they suffice was settled by
            // CanConsumeItem above.
            if (due.Key.Type is not (ParcelType.Character or ParcelType.TSS or ParcelType.Equipment or ParcelType.Item
                or ParcelType.Furniture))
                continue;
            // The check above covers the recipe as a whole; here a null means that no stacks could
            // be named for this ingredient, and the request is given up.
            if (TakeOut(due) is not Dictionary<long, long> taken)
                return false;
            foreach (var (serverId, count) in taken)
                request.ConsumeServerIdAndCounts.Add(serverId, count);
        }
        requestDB = request;
        return true;
    }

    /// <summary>
    /// The last case takes everything that isn't listed, which holds only because the caller lets
    /// just five types through. A type added there needs a case here too, or it is looked for among
    /// the furniture.
    /// </summary>
    private Dictionary<long, long>? TakeOut(ParcelInfo due) => due.Key.Type switch
    {
        ParcelType.Character => CharacterInventory.TakeOutIngredient(due),
        ParcelType.TSS => TSSInventory.TakeOutIngredient(due),
        ParcelType.Equipment => EquipmentInventory.TakeOutIngredient(due),
        ParcelType.Item => ItemInventory.TakeOutIngredient(due),
        _ => FurnitureInventory.TakeOutIngredient(due),
    };

    // Room.

    /// <summary>Whether nothing is full now; what is about to come doesn't matter.</summary>
    public bool HasEnoughInventory(IEnumerable<ParcelInfo>? infos, out ParcelInfo? limitOverParcelInfo)
    {
        var hasRoom = ParcelService.HasFreeSpace(CurrentCurrencySnapshot, ItemInventory.GetList(false, false)
            .Select(static item => item.DB), EquipmentInventory.All.Select(static piece => piece.DB),
            FurnitureInventory.All.Select(static piece => piece.DB!), out var full);
        limitOverParcelInfo = full.FirstOrDefault();
        return hasRoom;
    }

    /// <summary>Each parcel by itself. One that reaches its limit exactly still fits.</summary>
    public bool CanReceiveParcels(IEnumerable<ParcelInfo> parcels, out List<ParcelInfo> limitOverParcelInfos)
    {
        // With a limit of 100 and 98 owned there is room for 2: a parcel of 2 fits and one of 3 is
        // reported. CanAddCurrencyValue is stricter and refuses the 2.
        limitOverParcelInfos = [.. parcels.Where(parcel => parcel.Amount > RoomFor(parcel.Key))];
        return limitOverParcelInfos.Count == 0;
    }

    /// <summary>
    /// Can be negative when more is owned than the limit allows; then even a parcel of 0 is
    /// reported.
    /// </summary>
    private long RoomFor(ParcelKeyPair key)
    {
        switch (key.Type)
        {
            // The conditions belong to the cases: if no table row is found, the switch goes on to
            // the default instead of failing on a missing limit.
            case ParcelType.Currency when DataManager.Need<CurrencyData>().TryGetValue(key.Id, out var row):
                return row.OverChargeLimit - GetCurrentCurrency(row.CurrencyType);
            case ParcelType.Equipment when EquipmentInventory.FindEquipment(key.Id, false) is { HasRow: true } piece:
                return piece.EquipmentExcel.StackableMax - piece.StackCount;
            case ParcelType.Item when ItemInventory.FindItem(key.Id) is { HasRow: true } item:
                return item.ItemExcel.StackableMax - item.StackCount;
            case ParcelType.Furniture when FurnitureInventory.FindFurniture(key.Id, false) is { HasRow: true } piece:
                return piece.FurnitureExcel.StackableMax - piece.StackCount;
            default:
                // No amount is greater than this, so types without a limit here, such as
                // characters, always fit.
                return long.MaxValue;
        }
    }

    /// <summary>Before a battle or anything else that rewards: full stacks are shown instead.</summary>
    public bool CheckInventoryToEnterAndShowMessage(Action? onClickConfirmFailedPopup)
    {
        // The returned flag isn't needed: an empty list says the same, and both lists go into one
        // popup.
        EquipmentInventory.HasAnyMaxStack(out var pieces);
        ItemInventory.HasAnyMaxStack(out var items);
        return ShowIfFull([.. pieces.SelectMany(static piece => piece.DB.ParcelInfos),
            .. items.SelectMany(static item => item.DB.ParcelInfos)], onClickConfirmFailedPopup);
    }

    public bool CheckInventoryForGacha()
    {
        // Looks at one item category only, so other full stacks don't hold up a recruitment.
        ItemInventory.HasAnyMaxStack(ItemCategory.SecretStone, out var stones);
        return ShowIfFull([.. stones.SelectMany(static item => item.DB.ParcelInfos)], null);
    }

    /// <summary>
    /// Doesn't wait for the popup: the caller gets false at once and has to stop there. The
    /// callback is only handed to the popup, so with nothing full it is never called and the caller
    /// goes on by the returned true.
    /// </summary>
    private static bool ShowIfFull(List<ParcelInfo> full, Action? confirmed)
    {
        if (full.Count > 0)
            ResultStep.Show<UIPopup_InventoryFull>(popup => popup.Initialize(full, confirmed, null),
                static () => UIManager.Instance.OpenAsync<UIPopup_System>(static popup =>
                    popup.InitializeWithKey(nameof(WebAPIErrorCode.InventoryAlreadyFull), null)));
        return full.Count == 0;
    }
}
