namespace Zorv.Data;

/// <summary>The few ways in which rows write dates, parcels and texts in two languages.</summary>
public static class RowValues
{
    /// <summary>Tables leave a date blank for "from the beginning" or "without end": the fallback says which.</summary>
    public static DateTime Date(string? text, DateTime fallback) => TimeService.TryParse(text, out var date) ? date : fallback;

    public static DateTime? Date(string? text) => TimeService.TryParse(text, out var date) ? date : null;

    /// <summary>Parallel vectors of a row as parcels, without the entries that are nothing.</summary>
    public static List<ParcelInfo> Parcels(int length, Func<int, ParcelType> type, Func<int, long> id, Func<int, long> amount)
    {
        var parcels = new List<ParcelInfo>(length);
        for (var i = 0; i < length; i++)
            if (type(i) is var kind and not ParcelType.None)
                parcels.Add(new ParcelInfo(kind, id(i), amount(i)));
        return parcels;
    }

    /// <summary>The same with every entry, also those that are nothing.</summary>
    public static List<ParcelInfo> AllParcels(ParcelType[] types, Func<int, long> id, Func<int, long> amount) =>
        [.. types.Select((type, i) => new ParcelInfo(type, id(i), amount(i)))];

    public static string Localized(string kr, string jp) => Player.Current.Language == Language.Jp ? jp : kr;
}
