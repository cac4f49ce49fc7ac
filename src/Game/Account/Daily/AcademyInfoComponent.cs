/*
 * Holds the server's academy record and its places by id, and answers from them which zones are
 * open, who visits and which place comes next. The Sync methods store what came and then send one
 * message to the listeners. The list of available places is worked out on demand from the player's
 * students and kept until their number changes. Initialize drops all of it, together with the
 * stored result of a schedule.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Accounts;

/// <summary>
/// The schedules of the school's places: how far the places have come, which students visit them today and where the player has been.
/// </summary>
public sealed partial class AcademyInfoComponent : IAccountPart
{
    private readonly Dictionary<long, AcademyLocationDB> locations = [];
    private AcademyDB? cachedAcademyDB;
    private List<long> availableLocations = [];

    /// <summary>More students may open more places.</summary>
    private int studentsWhenChecked;

    /// <summary>
    /// Rests on the academy record alone; places may be held while this is false.
    /// </summary>
    public bool Synced => cachedAcademyDB != null;

    /// <summary>Students go elsewhere each morning.</summary>
    public bool IsOutdated => cachedAcademyDB is AcademyDB known && !TimeService.IsSameDay(known.LastUpdate, ServerClock.Now);

    /// <summary>
    /// The sum decides how many tickets a day brings, through GetTotalTickets.
    /// </summary>
    public long TotalRankSum => locations.Values.Sum(static location => location.Rank);

    public void Initialize()
    {
        cachedAcademyDB = null;
        locations.Clear();
        availableLocations = [];
        // Zero makes the next read of AvailableLocationIds work the list out again.
        studentsWhenChecked = 0;
        CachedAttendResult = null;
    }

    public void Forget() => Initialize();

    /// <summary>
    /// Both parts are stored before the single message, so that listeners never see a new record
    /// beside old places.
    /// </summary>
    public void Sync(AcademyDB? db, List<AcademyLocationDB>? locationDBs, bool bClear)
    {
        SetAcademy(db, bClear);
        SetLocations(locationDBs, bClear);
        Tell();
    }

    public void SyncAcademyDB(AcademyDB? db, bool bClear)
    {
        SetAcademy(db, bClear);
        Tell();
    }

    public void SyncAcademyLocationDBs(List<AcademyLocationDB>? locationDBs, bool bClear)
    {
        SetLocations(locationDBs, bClear);
        Tell();
    }

    /// <summary>
    /// A null record keeps the held one, unless the caller asks to clear.
    /// </summary>
    private void SetAcademy(AcademyDB? db, bool clears) => cachedAcademyDB = db ?? (clears ? null : cachedAcademyDB);

    private void SetLocations(List<AcademyLocationDB>? locationDBs, bool clears)
    {
        // Without clearing, the places are merged by id: those not sent stay, and the last of two
        // with the same id wins.
        if (clears)
            locations.Clear();
        foreach (var location in locationDBs ?? [])
            locations[location.LocationId] = location;
    }

    private static void Tell() => MessagingSystem.Instance.TriggerMessage(new AcademyGetInfoResponseMessage());

    // Places.

    public bool TryGetLocationDB(long locationId, [NotNullWhen(true)] out AcademyLocationDB? locationDB) =>
        locations.TryGetValue(locationId, out locationDB);

    /// <summary>
    /// An unknown place has rank 0, so that IsZoneOpen still passes a zone that needs no rank.
    /// </summary>
    public long GetLocationRank(long locationId) => locations.GetValueOrDefault(locationId)?.Rank ?? 0;

    public long GetLocationExp(long locationId) => locations.GetValueOrDefault(locationId)?.Exp ?? 0;

    public bool IsZoneOpen(long zoneId) =>
        Synced && DataManager.Need<AcademyData>().FindZoneData(zoneId) is AcademyZoneData zone
        && GetLocationRank(zone.LocationId) >= zone.LocationRankForUnlock;

    /// <summary>Once a day each.</summary>
    public bool CanAttendZoneSchecule(long zoneId) =>
        IsZoneOpen(zoneId) && cachedAcademyDB?.ZoneScheduleGroupRecords?.ContainsKey(zoneId) != true;

    public List<VisitingCharacterDB>? FindZoneVisitors(long zoneId) => cachedAcademyDB?.ZoneVisitCharacterDBs?.GetValueOrDefault(zoneId);

    public List<long> AvailableLocationIds
    {
        get
        {
            // Going from 50 students to 51 renews the list, while a change that leaves the number
            // at 50 keeps it. With no students it is worked out at each read.
            if (studentsWhenChecked == 0 || studentsWhenChecked != ZorvAccount.Instance.CharacterInventory.Count)
                SetAvailableLocations();
            return availableLocations;
        }
    }

    public void SetAvailableLocations()
    {
        var characters = ZorvAccount.Instance.CharacterInventory.GetCharacterDBs().ToList();
        studentsWhenChecked = characters.Count;
        // Keeps the order of the table, which GetNavigatedLocationId steps through.
        availableLocations = [.. DataManager.Need<AcademyData>().LocationData
            .Where(location => AcademyService.IsLocationOpened(location, DataManager.Get<CharacterData>(), characters))
            .Select(static location => location.Id)];
    }

    /// <summary>The next or the last place; round at the ends. With none open, the player stays.</summary>
    public long GetNavigatedLocationId(long currentLocationId, bool next)
    {
        var ids = AvailableLocationIds;
        if (ids.Count == 0)
            return currentLocationId;
        var at = ids.IndexOf(currentLocationId);
        // The current place isn't among the open ones: forward starts at the first, back at the
        // last.
        if (at < 0)
            return next ? ids[0] : ids[^1];
        // Adding the count keeps the remainder from being negative. With 3 places, back from index
        // 0 gives (0 - 1 + 3) % 3 = 2, and forward from 2 gives (2 + 1 + 3) % 3 = 0.
        return ids[(at + (next ? 1 : -1) + ids.Count) % ids.Count];
    }

    // Tickets.

    /// <summary>A day; null while the places are too low for any.</summary>
    public long? GetTotalTickets() => DataManager.Need<AcademyData>().GetAcademyTicketMax(TotalRankSum);

    /// <summary>
    /// Reads like "3/7", or "3/?" while GetTotalTickets is null.
    /// </summary>
    public string GetCurrencyCurrencyOverDayMax() =>
        $"{ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.AcademyTicket)}/{(GetTotalTickets() is long most ? most : "?")}";
}
