namespace Zorv.Accounts;

/// <summary>The player's own cafe as the server last sent it, its visitors, and its saved layouts.</summary>
public sealed partial class CafeInfoComponent : IAccountPart
{
    /// <summary>How far something with a bubble lies from the camera: a student by her own id, furniture by its server id.</summary>
    public readonly record struct CafeCameraSortingData(bool IsCharacter, long Id, float Distance);

    private readonly Dictionary<long, long> visitorPersonalities = [];

    public CafeDB? myCafeCache { get; private set; }

    public List<CafePresetDB> Presets { get; } = [];

    /// <summary>Visitors change twice a day.</summary>
    public bool NeedSync => myCafeCache == null || CafeService.IsCafeResetTime(ServerClock.Now, myCafeCache.LastUpdate);

    public void Initialize()
    {
        myCafeCache = null;
        ClearTrophyHistory();
        Presets.Clear();
        visitorPersonalities.Clear();
    }

    public void Forget() => Initialize();

    /// <summary>A call may have been settled without its answer: the next visit asks for the whole cafe.</summary>
    public void Expire()
    {
        if (myCafeCache != null)
            myCafeCache.LastUpdate = DateTime.MinValue;
    }

    /// <summary>`onGetInfo`: the record names all furniture, so that what it doesn't name is gone.</summary>
    public void SyncCafeInfo(CafeDB? cafeDB, bool onGetInfo)
    {
        if (cafeDB == null)
            return;
        if (cafeDB.AccountId != ZorvAccount.Instance.AccountInfo.AccountServerId)
            throw new NotSupportedException($"The cafe of account {cafeDB.AccountId} can't be shown.");
        myCafeCache = cafeDB;
        ZorvAccount.Instance.FurnitureInventory.Sync(cafeDB.FurnitureDBs, onGetInfo);
        visitorPersonalities.Clear();
        foreach (var visitor in cafeDB.CafeVisitCharacterDBs.Values)
            if (DataManager.Need<CharacterData>().TryGetCharacterData(visitor.UniqueId, out var row))
                visitorPersonalities.TryAdd(row.PersonalityId, visitor.UniqueId);
    }

    /// <summary>The player hasn't seen yet that is there.</summary>
    public bool ShowVisitors => myCafeCache is { IsNew: true };

    public List<CafeDB.CafeCharacterDB> GetVisitedCharacters() => myCafeCache == null ? [] : [.. myCafeCache.CafeVisitCharacterDBs.Values];

    public IEnumerable<long> GetOrderedVisitorIds() => myCafeCache?.CafeVisitCharacterDBs.Keys.Order() ?? Enumerable.Empty<long>();

    public CafeDB.CafeCharacterDB? FindVisitor(long uniqueId) => myCafeCache?.CafeVisitCharacterDBs.GetValueOrDefault(uniqueId);

    /// <summary>Two forms of one person never visit together.</summary>
    public bool AnyVisitorPersonalityId(long personalityId) => visitorPersonalities.ContainsKey(personalityId);

    public void SyncPresets(List<CafePresetDB>? list)
    {
        Presets.Clear();
        Presets.AddRange(list ?? []);
    }

    public CafePresetDB? FindPresetDB(int slotId) => Presets.Find(preset => preset.SlotId == slotId);

    public void OnSetPresetName(int slotId, string name)
    {
        if (FindPresetDB(slotId) is CafePresetDB preset)
            preset.PresetName = name;
    }

    public void OnClearPreset(int slotId)
    {
        OnSetPresetName(slotId, "");
        if (FindPresetDB(slotId) is CafePresetDB preset)
            preset.IsEmpty = true;
    }

    public void OnUpdatePresetDB(int slotId)
    {
        if (FindPresetDB(slotId) is CafePresetDB preset)
            preset.IsEmpty = false;
    }

    // Furniture.

    public long GetCurrentComfort() => CafeService.CalcComfort(myCafeCache);

    private static IEnumerable<FurnitureObject> Placed => ZorvAccount.Instance.FurnitureInventory.PlacedFurnitures;

    public static bool AnyPlacedTrophy(Rarity rarity) => Placed.Any(piece => piece.HasRow && piece.Rarity == rarity
        && piece.FurnitureExcel.FurnitureFunctionType == FurnitureFunctionType.TrophyCollection);

    public static bool AnyPlacedFurniture(long uniqueId) => Placed.Any(piece => piece.UniqueId == uniqueId);

    /// <summary>How many pieces of a template the player could put up.</summary>
    public static long GetAppliableTemplateCount(IEnumerable<FurnitureTemplateElementExcel>? elements, out long ownedCount)
    {
        var (owned, usable) = (0L, 0L);
        foreach (var kind in (elements ?? []).GroupBy(static element => element.FurnitureId))
        {
            var count = ZorvAccount.Instance.FurnitureInventory.GetCountSum(kind.Key);
            owned += count;
            usable += Math.Min(count, kind.Count());
        }
        ownedCount = owned;
        return usable;
    }

    /// <summary>How full the till is, by its fullest currency; 1 earns nothing more.</summary>
    public float GetCurrentCurrencyRatio()
    {
        if (myCafeCache is not CafeDB cafe
            || CafeService.GetMultipliedProductionValues(cafe, ServerClock.Now) is not Dictionary<CurrencyTypes, long> earned)
            return 0;
        CafeService.CalcCafeProductionPerHour(cafe, CafeService.CalcComfort(cafe), out _, out var limits);
        return earned.Select(currency => limits?.GetValueOrDefault(currency.Key) is > 0 and var limit ? (float)currency.Value / limit : 0)
            .DefaultIfEmpty().Max();
    }
}
