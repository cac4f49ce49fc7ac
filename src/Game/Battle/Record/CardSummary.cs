/*
 * Holds the outcome of single skill cards, a collection that finds them by Id, and a list of
 * revivals by frame. These are plain data holders, filled from outside and compared or serialized
 * as they stand.
 */
using System.Collections.ObjectModel;
using System.ComponentModel;
using Newtonsoft.Json;
using Newtonsoft.Json.Converters;

namespace Zorv.Battles;

public enum CardStatus
{
    None,
    NotCasted,
    Castable,
    Casting,
    Applied,
    Cancelled,
    Fizzled,
}

/// How one EX-skill card fared.
public class CardSummary(int id)
{
    public CardSummary() : this(0)
    {
    }

    public int Id = id;
    /// <summary>
    /// Negative means not used, as NotUsed tests. Initializer and DefaultValue must agree: if a
    /// serializer skips defaults, reading restores -1 from the initializer.
    /// </summary>
    [DefaultValue(-1)] public int UsedFrame = -1;
    [OmitEmpty] public string TriggeredLog = "";
    [DefaultValue(-1L)] public long Damage = -1;
    [DefaultValue(-1L)] public long Heal = -1;
    [JsonConverter(typeof(StringEnumConverter))] public CardStatus CardStatus;
    [OmitEmpty] public ICollection<EntityId> AppliedHeros = new List<EntityId>();

    [JsonIgnore] public bool NotUsed => UsedFrame < 0;

    public bool Equals(CardSummary? other) => ReferenceEquals(this, other) || (other is not null && Id == other.Id && UsedFrame == other.UsedFrame
        && Damage == other.Damage && Heal == other.Heal && CardStatus == other.CardStatus && EnumerableService.AreEqual(AppliedHeros, other.AppliedHeros));

    public override bool Equals(object? other) => Equals(other as CardSummary);

    public override int GetHashCode() => Id;
}

/// <summary>
/// Ids must be unique, since a KeyedCollection throws on adding a second card with the same key.
/// </summary>
public class CardSummaryCollection : KeyedCollection<int, CardSummary>
{
    protected override int GetKeyForItem(CardSummary item) => (item ?? throw new ArgumentNullException(nameof(item))).Id;
}

/// Written as an array of objects with the members "Key" (the frame) and "Value" (the name).
public class ReviveLogCollection : List<KeyValuePair<int, string>>
{
    /// <summary>
    /// Keeps call order and allows several revivals in one frame.
    /// </summary>
    public void Add(int frame, string targetName) => Add(new(frame, targetName));
}
