/*
 * Holds the state of one cafe, with its visitors, furniture and currency amounts, and copies it.
 * Clone goes through the copy constructor, which gives the new cafe its own collections, so adding
 * or removing entries in one leaves the other alone.
 */
namespace Zorv.Accounts;

public class CafeDB
{
    public long CafeDBId { get; set; }
    public long AccountId { get; set; }
    public int CafeRank { get; set; }
    public DateTime LastUpdate { get; set; }
    public DateTime? LastSummonDate { get; set; }
    public bool IsNew { get; set; }
    public Dictionary<long, CafeDB.CafeCharacterDB> CafeVisitCharacterDBs { get; set; } = [];
    public List<FurnitureDB> FurnitureDBs { get; set; } = [];
    public Dictionary<CurrencyTypes, long> CurrencyDict { get; set; } = [];
    public Dictionary<CurrencyTypes, DateTime> UpdateTimeDict { get; set; } = [];

    public CafeDB()
    {
    }

    public CafeDB(CafeDB? other)
    {
        // A null source leaves the defaults in place: zero ids and empty collections.
        if (other is null)
            return;
        CafeDBId = other.CafeDBId;
        AccountId = other.AccountId;
        CafeRank = other.CafeRank;
        LastUpdate = other.LastUpdate;
        LastSummonDate = other.LastSummonDate;
        IsNew = other.IsNew;
        // Visitors and furniture are mutable objects, so each is cloned as well as its container.
        // A null collection in the source becomes an empty one here.
        CafeVisitCharacterDBs = (other.CafeVisitCharacterDBs ?? []).ToDictionary(pair => pair.Key, pair => pair.Value.Clone());
        FurnitureDBs = [.. (other.FurnitureDBs ?? []).Select(furniture => furniture.Clone())];
        // Keys and values are plain values, so a new dictionary is enough to separate the two
        // cafes.
        CurrencyDict = new(other.CurrencyDict ?? []);
        UpdateTimeDict = new(other.UpdateTimeDict ?? []);
    }

    public CafeDB Clone() => new(this);

    /// <summary>A visitor of the cafe.</summary>
    public class CafeCharacterDB : VisitingCharacterDB
    {
        public bool IsSummon { get; set; }
        public DateTime LastInteractTime { get; set; }

        /// <summary>The copy came by itself.</summary>
        public CafeCharacterDB Clone() => new() { UniqueId = UniqueId, ServerId = ServerId, LastInteractTime = LastInteractTime };
    }
}

public class CafePresetDB
{
    public long ServerId { get; set; }
    public int SlotId { get; set; }
    public string? PresetName { get; set; }
    public bool IsEmpty { get; set; }
}
