/*
 * Defines the record of a card's use, a collection that finds such records by id, and a log of
 * revivals by frame. A new CardSummary starts as unused, with -1 for frame, damage and heal, and
 * is filled through its properties.
 */
using System.Collections.ObjectModel;
using System.ComponentModel;
using Newtonsoft.Json;
using Newtonsoft.Json.Converters;

namespace Zorv.Battles;

// Records of the same family that no battle makes; their senders use this form.

public enum CardStatus
{
    None = 0,
    NotCasted = 1,
    Castable = 2,
    Casting = 3,
    Applied = 4,
    Cancelled = 5,
    Fizzled = 6,
}

public sealed class CardSummary : IEquatable<CardSummary>
{
    public CardSummary() : this(0)
    {
    }

    public CardSummary(int id) => Id = id;

    public int Id { get; set; }

    /// <summary>
    /// The attribute and the initial value have to stay equal, so that a value left out as default
    /// reads back as -1. Frame 0 counts as used, as NotUsed shows.
    /// </summary>
    [DefaultValue(-1)]
    public int UsedFrame { get; set; } = -1;

    [OmitEmpty]
    public string TriggeredLog { get; set; } = "";

    [DefaultValue(-1L)]
    public long Damage { get; set; } = -1;

    [DefaultValue(-1L)]
    public long Heal { get; set; } = -1;

    /// <summary>
    /// Written by name, so renaming a member of CardStatus changes the JSON.
    /// </summary>
    [JsonConverter(typeof(StringEnumConverter))]
    public CardStatus CardStatus { get; set; }

    [OmitEmpty]
    public List<EntityId> AppliedHeros { get; } = [];

    [JsonIgnore]
    public bool NotUsed => UsedFrame < 0;

    /// <summary>
    /// TriggeredLog does not take part in the comparison.
    /// </summary>
    public bool Equals(CardSummary? other) => ReferenceEquals(this, other) || other is not null
        && Id == other.Id && UsedFrame == other.UsedFrame && Damage == other.Damage && Heal == other.Heal && CardStatus == other.CardStatus
        && EnumerableService.AreEqual(AppliedHeros, other.AppliedHeros);

    public override bool Equals(object? obj) => Equals(obj as CardSummary);

    /// <summary>
    /// Equal cards share their Id, which is enough for a valid hash, and the hash stays put while
    /// the other values change.
    /// </summary>
    public override int GetHashCode() => Id;
}

public sealed class CardSummaryCollection : KeyedCollection<int, CardSummary>
{
    /// <summary>
    /// A KeyedCollection takes each key once, so adding a second card with the same id throws.
    /// </summary>
    protected override int GetKeyForItem(CardSummary item)
    {
        ArgumentNullException.ThrowIfNull(item);
        return item.Id;
    }
}

/// <summary>
/// A plain list, so several revivals in the same frame are all kept, in the order they were added.
/// </summary>
public sealed class ReviveLogCollection : List<KeyValuePair<int, string>>
{
    public void Add(int frame, string targetName) => Add(new KeyValuePair<int, string>(frame, targetName));
}
