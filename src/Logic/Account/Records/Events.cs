/*
 * Holds an account's progress in events and the tables that their box gacha is drawn from. The box
 * gacha tables nest: the data of an event finds a variation by id, that finds a round by number,
 * and the round lists its elements. The dice race record moves along a board whose size it asks of
 * the event tables, and counts a lap when it passes the end. Reward increases carry a time window
 * that can be tested against a moment or another window. The other records mostly just carry
 * values.
 */
using System.Globalization;

namespace Zorv.Accounts;

public class EventContentBonusRewardDB
{
    public long EventContentId { get; set; }
    public long EventStageUniqueId { get; set; }
    public ParcelInfo? BonusParcelInfo { get; set; }
}

public class EventContentBoxGachaDB
{
    public long AccountId { get; set; }
    public long EventContentId { get; set; }
    public long Seed { get; set; }
    public long Round { get; set; }
    public int PurchaseCount { get; set; }

    /// <summary>Starts a new box; the seed follows from the server time.</summary>
    public void Reset(DateTime serverTime)
    {
        // Round stays as it is; a caller that goes on to another round sets that itself.
        PurchaseCount = 0;
        // The invariant culture keeps the digits the same on every host, so equal ticks give an
        // equal seed.
        Seed = XXHashService.CalculateHash(serverTime.Ticks.ToString(CultureInfo.InvariantCulture));
    }
}

public class EventContentBoxGachaElement
{
    public long EventContentId { get; set; }
    public long VariationId { get; set; }
    public long Round { get; set; }
    public long GroupId { get; set; }
    public long UniqueId { get; set; }
    public bool IsPrize { get; set; }
    public List<ParcelInfo>? Rewards { get; set; }

    /// <summary>Shares the list of rewards.</summary>
    public EventContentBoxGachaElement Clone() => (EventContentBoxGachaElement)MemberwiseClone();
}

public class EventContentBoxGachaRoundElement
{
    public EventContentBoxGachaRoundElement(long eventContentId, long variationId, long round,
        List<EventContentBoxGachaElement> elements)
    {
        EventContentId = eventContentId;
        VariationId = variationId;
        Round = round;
        // A list of its own, but the elements in it are shared with the caller.
        Elements = [.. elements];
    }

    public long EventContentId { get; set; }
    public long VariationId { get; set; }
    public long Round { get; set; }
    public List<EventContentBoxGachaElement> Elements { get; set; }
}

public class EventContentBoxGachaVariation
{
    public EventContentBoxGachaVariation(long eventContentId, long variationId,
        List<EventContentBoxGachaRoundElement> eventContentBoxGachaRoundElements)
    {
        EventContentId = eventContentId;
        VariationId = variationId;
        // Keyed by round number for direct lookup; two elements with the same round make
        // ToDictionary throw.
        GachaRoundElements = eventContentBoxGachaRoundElements.ToDictionary(round => round.Round);
    }

    public long EventContentId { get; set; }
    public long VariationId { get; set; }
    public Dictionary<long, EventContentBoxGachaRoundElement> GachaRoundElements { get; set; }
}

public class EventContentBoxGachaData
{
    /// <summary>
    /// Variation ids must be distinct for the same reason as the rounds. A lookup goes through
    /// Variations by variation id, then GachaRoundElements by round, to that round's Elements.
    /// </summary>
    public EventContentBoxGachaData(long eventContentId, List<EventContentBoxGachaVariation> variations) =>
        (EventContentId, Variations) = (eventContentId, variations.ToDictionary(variation => variation.VariationId));

    public long EventContentId { get; set; }
    public Dictionary<long, EventContentBoxGachaVariation> Variations { get; set; }
}

public class EventContentChangeDB
{
    public long AccountId { get; set; }
    public long EventContentId { get; set; }
    public long UseAmount { get; set; }
    public long ChangeCount { get; set; }
    public long AccumulateChangeCount { get; set; }
    public DateTime LastUpdateDate { get; set; }
    public bool ChangeFlag { get; set; }
}

public class EventContentCollectionDB
{
    public long EventContentId { get; set; }
    public long GroupId { get; set; }
    public long UniqueId { get; set; }
    public DateTime ReceiveDate { get; set; }

    public EventContentCollectionDB()
    {
    }

    public EventContentCollectionDB(long eventContentId, long groupId, long uniqueId, DateTime receiveDate)
    {
        EventContentId = eventContentId;
        GroupId = groupId;
        UniqueId = uniqueId;
        ReceiveDate = receiveDate;
    }
}

public class EventContentDiceRaceDB
{
    public long EventContentId { get; set; }
    public long Node { get; set; }
    public long LapCount { get; set; }
    public long DiceRollCount { get; set; }
    public long ReceiveRewardLapCount { get; set; }

    /// <summary>
    /// A new race stands on node 0 with no laps, rolls or rewards counted.
    /// </summary>
    public static EventContentDiceRaceDB CreateNewDiceRaceDB(long eventContentId) => new() { EventContentId = eventContentId };

    /// <summary>
    /// A shallow copy is enough, as the properties are all plain numbers.
    /// </summary>
    public EventContentDiceRaceDB Clone() => (EventContentDiceRaceDB)MemberwiseClone();

    /// <summary>-1 when the event has no board.</summary>
    public long GetMaxNodeIndex() =>
        DataManager.Need<EventContentData>().TryGetDiceRaceNodeInfo(EventContentId, out var nodes) ? nodes.Count - 1 : -1;

    /// <summary>
    /// Without a board the highest index is -1, which no node from 0 up can satisfy, so the record
    /// is then invalid.
    /// </summary>
    public bool Validate() => Node >= 0 && LapCount >= 0 && Node <= GetMaxNodeIndex();

    /// <summary>At most one lap a move.</summary>
    public void Move(long moveAmount)
    {
        // The highest index is one less than the number of nodes, hence the + 1 when wrapping. On
        // a board of 20 nodes the last is 19: from node 17 a move of 5 gives 22, which becomes
        // node 2 with one more lap. The length is taken off once only, so a move should be no
        // longer than the board.
        var last = GetMaxNodeIndex();
        Node += moveAmount;
        if (Node <= last)
            return;
        Node -= last + 1;
        LapCount++;
    }
}

public class EventContentDiceResult
{
    public int Index { get; set; }
    public int MoveAmount { get; set; }
    public List<ParcelInfo>? Rewards { get; set; }
}

public class EventContentFortuneGachaStackCountDB
{
    public long AccountId { get; set; }
    public long EventContentId { get; set; }
    public int GachaStackCount { get; set; }
}

public class EventContentLocationDB
{
    public long AccountId { get; set; }
    public long LocationId { get; set; }
    public long Rank { get; set; }
    public long Exp { get; set; }
    public long ScheduleCount { get; set; }
    [OmitEmpty] public Dictionary<long, List<VisitingCharacterDB>>? ZoneVisitCharacterDBs { get; set; }
}

public class EventContentPermanentDB
{
    public long EventContentId { get; set; }
    public bool IsStageAllClear { get; set; }
}

public class EventInfoDB
{
    public long EventId { get; set; }
    public uint ImageNameHash { get; set; }
}

public class EventRewardIncreaseDB
{
    public EventTargetType EventTargetType { get; set; }
    public BasisPoint Multiplier { get; set; }
    public DateTime BeginDate { get; set; }
    public DateTime EndDate { get; set; }

    /// <summary>
    /// The beginning counts and the end doesn't, so of two windows that follow each other directly
    /// just one is active at the moment they meet.
    /// </summary>
    public bool IsActive(DateTime serverTime) => BeginDate <= serverTime && serverTime < EndDate;

    /// <summary>
    /// Windows that only touch don't overlap: 10 to 12 and 12 to 14 give false. The last comparison
    /// decides only for a window that doesn't end after it begins; for others it already implies
    /// the one before it. The target types are not compared.
    /// </summary>
    public bool OverLap(EventRewardIncreaseDB? other) =>
        other is not null && other.BeginDate < EndDate && (BeginDate < other.EndDate || EndDate <= other.EndDate);
}

public class VisitingCharacterDB
{
    public long UniqueId { get; set; }
    public long ServerId { get; set; }

    public bool Equals(VisitingCharacterDB other) => UniqueId == other.UniqueId && ServerId == other.ServerId;

    /// <summary>
    /// Null and objects of another type are unequal; the rest goes to the typed comparison, so both
    /// give the same answer.
    /// </summary>
    public override bool Equals(object? obj) => obj is VisitingCharacterDB other && Equals(other);

    /// <summary>
    /// Built from the same two ids as Equals, so equal visitors have equal hashes. An id must not
    /// change while the object is in a hash set or serves as a dictionary key, or it won't be found
    /// again. The product may wrap around, which unchecked allows.
    /// </summary>
    public override int GetHashCode() => unchecked(UniqueId.GetHashCode() * 397) ^ ServerId.GetHashCode();

    public override string ToString() => $"VisitingCharacterDB = UniqueId : {UniqueId} / ServerId : {ServerId}";
}
