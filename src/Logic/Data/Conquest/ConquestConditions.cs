/*
 * Turns the condition types and text parameters of conquest rows into objects that can say whether
 * they are met. Read pairs the two columns and calls Create for each pair, which picks the
 * subclass and lets it parse its own parameter. A parameter that can't be parsed comes back as
 * null, which Read reports as a DataException naming the row; an unknown type throws at once. Each
 * subclass has its own IsOpen with the state it needs, such as the time, items, progress or tiles,
 * so a caller must know the concrete type before asking.
 */
using System.Globalization;

namespace Zorv.Data;

/// <summary>What opens a step of the conquest, or wakes an erosion.</summary>
public abstract class ConquestCondition(long eventContentId, long index)
{
    public long EventContentId { get; } = eventContentId;

    /// <summary>The step to which the condition belongs, for an erosion too.</summary>
    public long Index { get; } = index;
    /// <summary>
    /// StepIndex and PhaseIndex are two names for the same Index and can't differ.
    /// </summary>
    public long StepIndex => Index;
    public long PhaseIndex => Index;
    /// <summary>
    /// Each subclass below overrides this with the type under which Create makes it, so a caller
    /// can switch on it before choosing an IsOpen.
    /// </summary>
    public virtual ConquestConditionType Type => ConquestConditionType.None;

    /// <summary>Null when the parameter doesn't say what the type asks for.</summary>
    public static ConquestCondition? Create(long eventContentId, StageDifficulty difficulty, long stepIndex, ConquestConditionType type,
        string parameter) => type switch
        {
            ConquestConditionType.OpenDateOffset => ConquestDateOffsetCondifion.Create(eventContentId, stepIndex, parameter),
            ConquestConditionType.ItemAcquire => ConquestItemAcquireCondition.Create(eventContentId, stepIndex, parameter),
            ConquestConditionType.ParcelUse => ConquestParcelUseCondition.Create(eventContentId, stepIndex, parameter),
            ConquestConditionType.KillUnit => ConquestKillUnitCondition.Create(eventContentId, difficulty, stepIndex, parameter),
            _ => throw new NotSupportedException($"Conditions of the type {type} are unknown."),
        };

    /// <summary>All conditions of a row, which pairs types with parameters.</summary>
    internal static List<ConquestCondition> Read(string row, long eventContentId, StageDifficulty difficulty, long stepIndex,
        ConquestConditionType[] types, string[] parameters) =>
        types.Length != parameters.Length
        ? throw new DataException($"{row} : {types.Length} condition types stand beside {parameters.Length} parameters")
            : [.. types.Zip(parameters, (type, parameter) => Create(eventContentId, difficulty, stepIndex, type, parameter)
                ?? throw new DataException($"{row} : the condition {type} \"{parameter}\" can't be read"))];

    /// <summary>"Item;1001;5" is five of item 1001.</summary>
    protected static ParcelInfo? ParseParcel(string parameter)
    {
        // A null parameter becomes one empty part and so fails the count, as does text with more
        // or fewer than three parts. Numbers are read in the invariant culture, so the settings of
        // the machine don't change the result.
        var parts = (parameter ?? "").Split(';');
        return parts.Length == 3 && ParcelTypeOf(parts[0]) is ParcelType type
            && long.TryParse(parts[1], CultureInfo.InvariantCulture, out var id)
            && long.TryParse(parts[2], CultureInfo.InvariantCulture, out var amount) ? new ParcelInfo(type, id, amount) : null;
    }

    /// <summary>
    /// Accepts a number, which is cast as it is, or a name in its exact spelling. Names are
    /// compared first because Enum.Parse throws on an unknown one; null makes the whole parcel
    /// unreadable.
    /// </summary>
    private static ParcelType? ParcelTypeOf(string text) =>
        int.TryParse(text, CultureInfo.InvariantCulture, out var number) ? (ParcelType)number
        : Enum.GetNames<ParcelType>().Contains(text) ? Enum.Parse<ParcelType>(text) : null;
}

/// <summary>
/// Opens by time alone. The offset is added to the opening of the conquest season and the sum is
/// taken back to the daily reset, so the hour at which the season opens doesn't carry over. Without
/// event data or a season for the content, it stays closed.
/// </summary>
public class ConquestDateOffsetCondifion(long eventContentId, long index, int dateOffset) : ConquestCondition(eventContentId, index)
{
    public override ConquestConditionType Type => ConquestConditionType.OpenDateOffset;

    /// <summary>Days after the season's opening.</summary>
    public int DateOffset { get; } = dateOffset;

    /// <summary>
    /// The parameter is a bare number of days, so "3" means three days after the opening; anything
    /// else gives null.
    /// </summary>
    public static ConquestDateOffsetCondifion? Create(long eventContentId, long stepIndex, string parameter) =>
        int.TryParse(parameter, CultureInfo.InvariantCulture, out var days) ? new(eventContentId, stepIndex, days) : null;

    /// <summary>Just after the daily reset of that day.</summary>
    public bool IsOpen(DateTime now) =>
        DataManager.Get<EventContentData>() is EventContentData events
        && events.TryGetSeasonInfo(EventContentId, EventContentType.Conquest, out var season)
        && TimeService.GetLastRefreshDate(season.OpenTime.AddDays(DateOffset)) < now;
}

/// <summary>
/// Opens while the player holds enough of an item. It looks at the current stack and not at what
/// was gained in total, so spending the item can close it again.
/// </summary>
public class ConquestItemAcquireCondition(long eventContentId, long index, ParcelInfo conditionParcel)
    : ConquestCondition(eventContentId, index)
{
    public override ConquestConditionType Type => ConquestConditionType.ItemAcquire;
    public ParcelInfo ConditionParcel { get; } = conditionParcel;

    public static ConquestItemAcquireCondition? Create(long eventContentId, long stepIndex, string parameter) =>
        ParseParcel(parameter) is ParcelInfo parcel ? new(eventContentId, stepIndex, parcel) : null;

    /// <summary>
    /// Only the first entry of the right type and id counts. With an amount of 5, a stack of 5
    /// opens and 4 doesn't. Without a list or a matching item the comparison is made with null and
    /// gives false.
    /// </summary>
    public bool IsOpen(IEnumerable<ConsumableItemBaseDB>? items) =>
        items?.FirstOrDefault(item => item.Type == ConditionParcel.Key.Type
            && item.UniqueId == ConditionParcel.Key.Id)?.StackCount >= ConditionParcel.Amount;
}

/// <summary>
/// Opens by what has been used up so far. The count is kept in the conquest's own record, so unlike
/// a held stack it doesn't depend on what the player owns now.
/// </summary>
public class ConquestParcelUseCondition(long eventContentId, long index, ParcelInfo conditionParcel)
    : ConquestCondition(eventContentId, index)
{
    public override ConquestConditionType Type => ConquestConditionType.ParcelUse;
    public ParcelInfo ConditionParcel { get; } = conditionParcel;

    public static ConquestParcelUseCondition? Create(long eventContentId, long stepIndex, string parameter) =>
        ParseParcel(parameter) is ParcelInfo parcel ? new(eventContentId, stepIndex, parcel) : null;

    /// <summary>
    /// Only the amounts are compared, and reaching the amount is enough. The type and id of the
    /// parcel play no part here, so whoever raises the cumulated value has to match them.
    /// </summary>
    public bool IsOpen(ConquestInfoDB conquest) => conquest.CumulatedConditionValue >= ConditionParcel.Amount;
}

/// <summary>
/// Opens once a certain unit has been beaten, which is read off the taken tiles and needs no record
/// of kills.
/// </summary>
public class ConquestKillUnitCondition(long eventContentId, StageDifficulty difficulty, long index, long unitId)
    : ConquestCondition(eventContentId, index)
{
    public override ConquestConditionType Type => ConquestConditionType.KillUnit;
    public StageDifficulty Difficulty { get; } = difficulty;
    public long UnitId { get; } = unitId;

    /// <summary>
    /// The parameter is the bare id of the unit, not a parcel of three parts.
    /// </summary>
    public static ConquestKillUnitCondition? Create(long eventContentId, StageDifficulty difficulty, long stepIndex, string parameter) =>
        long.TryParse(parameter, CultureInfo.InvariantCulture, out var unit) ? new(eventContentId, difficulty, stepIndex, unit) : null;

    /// <summary>The unit stood on a tile that has been taken.</summary>
    public bool IsOpen(IEnumerable<ConquestTile> tiles, IEnumerable<ConquestTileDB>? tileDBs)
    {
        // Without saved tiles the set is empty, and the count below then gives false before any
        // tile is searched.
        var taken = tileDBs?.Select(tile => tile.TileUniqueId).ToHashSet() ?? [];
        // The original unit is compared as well, so a tile whose present unit is another one, or
        // none, still counts for the unit it began with. The match alone isn't enough: the same
        // tile must also be among the taken ones.
        return taken.Count > 0 && tiles.Any(tile => (tile.Unit?.ConquestUnitId == UnitId || tile.OriginalUnit?.ConquestUnitId == UnitId)
            && taken.Contains(tile.TileUniqueId));
    }
}
