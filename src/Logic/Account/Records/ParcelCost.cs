/*
 * Describes the cost of an action and lets it be added up, compared and split into alternatives.
 * The constructors with entries and the other overloads of `Add` lead to
 * `Add(IEnumerable<ParcelInfo>?)`, which merges the entries and rebuilds the currency, equipment,
 * item and furniture views from the result. `ParcelInfos` is therefore the source and the views
 * follow from it, but only when `Add` runs: assigning a property directly updates nothing else.
 */
using Newtonsoft.Json;

namespace Zorv.Accounts;

/// <summary>What an action costs: the entries merged by key, and the same cost split by kind.</summary>
public class ParcelCost
{
    /// <summary>
    /// Reused by `ConsumableItemBaseDBs` for each read; it holds no state of its own.
    /// </summary>
    private readonly List<ConsumableItemBaseDB> consumables = [];

    public ParcelCost()
    {
    }

    public ParcelCost(IEnumerable<ParcelInfo>? costParcelInfos) => Add(costParcelInfos);

    /// <summary>
    /// The condition is set after the entries are added, which is fine because merging and
    /// splitting don't look at it.
    /// </summary>
    public ParcelCost(IEnumerable<ParcelInfo>? costParcelInfos, ConsumeCondition consumeCondition) : this(costParcelInfos) =>
        ConsumeCondition = consumeCondition;

    /// <summary>
    /// A null transaction gives an empty cost.
    /// </summary>
    public ParcelCost(CurrencyTransaction? currencyTransaction) => Add(currencyTransaction?.ParcelInfos);

    public ParcelCost(ParcelInfo costParcelInfo) => Add(costParcelInfo);

    /// <summary>
    /// Joins both sequences first, so that merging and splitting run once. Neither argument may be
    /// null.
    /// </summary>
    public ParcelCost(CurrencyTransaction currencyTransaction, IEnumerable<ParcelInfo> costParcelInfos) =>
        Add(currencyTransaction.ParcelInfos.Concat(costParcelInfos));

    /// <summary>The entries' own multipliers and probabilities are dropped.</summary>
    public ParcelCost(IEnumerable<ParcelInfo> costParcelInfos, long multipleCount) =>
        Add(costParcelInfos.Select(info => new ParcelInfo(info.Key, multipleCount * info.Amount)));

    public List<ParcelInfo> ParcelInfos { get; set; } = [];
    public CurrencyTransaction Currency { get; set; } = new();
    public List<EquipmentDB> EquipmentDBs { get; set; } = [];
    public List<ItemDB> ItemDBs { get; set; } = [];
    public List<FurnitureDB> FurnitureDBs { get; set; } = [];
    public ConsumeCondition ConsumeCondition { get; set; }

    /// <summary>
    /// False also when `Currency` has been set to null.
    /// </summary>
    [JsonIgnore] public bool HasCurrency => Currency is { IsEmpty: false };

    /// <summary>Equipment and furniture don't count.</summary>
    [JsonIgnore] public bool HasItem => ParcelInfos.Any(info => info.Key.Type == ParcelType.Item);

    /// <summary>Always the same list, filled anew.</summary>
    [JsonIgnore]
    public IEnumerable<ConsumableItemBaseDB> ConsumableItemBaseDBs
    {
        get
        {
            // A result from an earlier read changes here too, so copy it if it must last, and
            // don't read the property again while looping over it. The order is items, furniture,
            // equipment; currency is not included.
            consumables.Clear();
            consumables.AddRange(ItemDBs ?? []);
            consumables.AddRange(FurnitureDBs ?? []);
            consumables.AddRange(EquipmentDBs ?? []);
            return consumables;
        }
    }

    public void Add(ParcelInfo parcelInfo) => Add([parcelInfo]);

    public void Add(ParcelCost other) => Add(other.ParcelInfos);

    public void Add(IEnumerable<ParcelInfo>? parcelInfos)
    {
        // With nothing to add, the lists and views stay untouched.
        if (parcelInfos.IsNullOrEmpty())
            return;
        // The array is a snapshot: the argument may be a lazy query over `ParcelInfos` itself,
        // which would fail if the list grew while being read.
        ParcelInfos.AddRange(parcelInfos.ToArray());
        // If the merge returns null, the unmerged list is kept.
        ParcelInfos = ParcelService.Summarize(ParcelInfos, true) ?? ParcelInfos;
        // The views are rebuilt from the whole merged list, not just the new entries. Without
        // clearing, a second `Add` would leave the parcels of the first in them twice.
        Currency.CurrencyValues.Clear();
        EquipmentDBs.Clear();
        ItemDBs.Clear();
        FurnitureDBs.Clear();
        foreach (var parcel in ParcelService.CreateParcel(ParcelInfos) ?? [])
            switch (parcel)
            {
                case CurrencyTransaction transaction: Currency += transaction; break;
                case EquipmentDB equipment: EquipmentDBs.Add(equipment); break;
                case ItemDB item: ItemDBs.Add(item); break;
                case FurnitureDB furniture: FurnitureDBs.Add(furniture); break;
                // Only the four kinds above can be paid with. `ParcelInfos` already contains the
                // entry when this is thrown.
                default: throw new NotSupportedException($"{parcel.Type} can't be a cost.");
            }
    }

    /// <summary>The alternatives of a cost of which only one entry is due.</summary>
    public ParcelCost[] GetSubCost() => ConsumeCondition == ConsumeCondition.Or
        ? [.. ParcelInfos.Select(info => new ParcelCost(info))]
        : throw new InvalidOperationException("Unable to get sub cost because ConsumeCondition is not ConsumeCondition.Or");

    /// <summary>The condition only matters from three entries on.</summary>
    public static bool operator ==(ParcelCost? a, ParcelCost? b)
    {
        if (ReferenceEquals(a, b))
            return true;
        // Two costs with the same two entries are equal even if only one of them is `Or`; with
        // three entries they are not. `is null` is used because `==` would call this operator
        // again.
        if (a is null || b is null || (a.ConsumeCondition != b.ConsumeCondition && (a.ParcelInfos.Count > 2 || b.ParcelInfos.Count > 2)))
            return false;
        // Sorting makes the order in which entries were added irrelevant.
        return Ordered(a).SequenceEqual(Ordered(b));

        static IEnumerable<ParcelInfo> Ordered(ParcelCost cost) =>
            cost.ParcelInfos.OrderBy(info => info.Key.Type).ThenBy(info => info.Key.Id).ThenBy(info => info.MultipliedAmount);
    }

    public static bool operator !=(ParcelCost? a, ParcelCost? b) => !(a == b);

    public override bool Equals(object? other) => other is ParcelCost cost && this == cost;

    /// <summary>
    /// A sum doesn't depend on the order, just like the comparison. The condition is left out
    /// because equal costs may differ in it. `Add` changes the hash, so a cost used as a key must
    /// not be modified.
    /// </summary>
    public override int GetHashCode() => ParcelInfos.Aggregate(0, (sum, info) => unchecked(sum + info.GetHashCode()));

    /// <summary>
    /// Shows the entries only, not the condition.
    /// </summary>
    public override string ToString() => JsonService.SerializePlainObject(ParcelInfos);
}
