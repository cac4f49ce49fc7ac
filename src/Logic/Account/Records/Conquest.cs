/*
 * Holds the state of a conquest event: overall progress, tiles, objects on tiles, stationed
 * echelons and step summaries. Most records pair CopyFrom, which refreshes an existing instance,
 * with Clone, which makes a new one. CopyFrom leaves the identifying fields alone, so the caller
 * must match the records first; Clone sets those fields as well. Event objects share a base class
 * that copies the common fields, and each subclass fixes its own object type.
 */
using Newtonsoft.Json;

namespace Zorv.Accounts;

public class ConquestInfoDB
{
    public long AccountId { get; set; }
    public long EventContentId { get; set; }
    public int EventGauge { get; set; }
    public int EventSpawnCount { get; set; }
    public int EchelonChangeCount { get; set; }
    public int TodayConquestRentCount { get; set; }
    public int TodayOperationRentCount { get; set; }
    public long CumulatedConditionValue { get; set; }
    public long ReceivedCalculateRewardConditionAmount { get; set; }
    public long? AlertMassErosionId { get; set; }

    /// <summary>
    /// The part of the cumulated value not yet rewarded, never below zero: 250 cumulated with 100
    /// received leaves 150, while 100 with 250 gives 0.
    /// </summary>
    [JsonIgnore] public long CalculateRewardConditionValue => Math.Max(0, CumulatedConditionValue - ReceivedCalculateRewardConditionAmount);

    /// <summary>
    /// Takes over the counters only. AccountId, EventContentId and AlertMassErosionId stay as they
    /// are, which is why Clone sets those three itself.
    /// </summary>
    public void CopyFrom(ConquestInfoDB other)
    {
        EventGauge = other.EventGauge;
        EventSpawnCount = other.EventSpawnCount;
        EchelonChangeCount = other.EchelonChangeCount;
        TodayConquestRentCount = other.TodayConquestRentCount;
        TodayOperationRentCount = other.TodayOperationRentCount;
        CumulatedConditionValue = other.CumulatedConditionValue;
        ReceivedCalculateRewardConditionAmount = other.ReceivedCalculateRewardConditionAmount;
    }

    public ConquestInfoDB Clone()
    {
        var copy = new ConquestInfoDB { AccountId = AccountId, EventContentId = EventContentId, AlertMassErosionId = AlertMassErosionId };
        copy.CopyFrom(this);
        return copy;
    }
}

public class ConquestTileDB
{
    public long EventContentId { get; set; }
    public StageDifficulty Difficulty { get; set; }
    public long TileUniqueId { get; set; }
    public TileState TileState { get; set; }
    public long Level { get; set; }
    /// <summary>
    /// By default Json.NET adds read items to a list that already exists, so three stored flags
    /// would land behind the three defaults and make six. Replace discards the defaults first.
    /// </summary>
    [JsonProperty(ObjectCreationHandling = ObjectCreationHandling.Replace)]
    public List<bool> StarFlags { get; set; } = [false, false,
        false];
    public DateTime CreateTime { get; set; }

    public bool IsThreeStarClear => StarFlags.All(flag => flag);
    public bool IsAnyStarClear => StarFlags.Any(flag => flag);
    /// <summary>
    /// Unlike the two properties above, it accepts a null list and gives 0.
    /// </summary>
    [JsonIgnore] public long BestStarRecord => StarFlags?.Count(flag => flag) ?? 0;

    /// <summary>Keeps its own list of flags, of which three are taken over.</summary>
    public void CopyFrom(ConquestTileDB other)
    {
        // Both lists are checked before anything is written, so a failed copy leaves this tile
        // unchanged. A null list fails the check too.
        if (StarFlags is not { Count: >= 3 } || other.StarFlags is not { Count: >= 3 })
            throw new ArgumentException("A conquered tile needs three star flags.", nameof(other));
        Level = other.Level;
        TileState = other.TileState;
        CreateTime = other.CreateTime;
        for (var i = 0; i < 3; i++)
            StarFlags[i] = other.StarFlags[i];
    }

    /// <summary>
    /// Copies the whole flag list whatever its length, so it doesn't need the three flags CopyFrom
    /// insists on.
    /// </summary>
    public ConquestTileDB Clone() => new()
    {
        EventContentId = EventContentId,
        Difficulty = Difficulty,
        TileUniqueId = TileUniqueId,
        TileState = TileState,
        Level = Level,
        StarFlags = [.. StarFlags],
        CreateTime = CreateTime,
    };
}

[WireNamespace("Zorv.GameLogic.DBModel")]
public abstract class ConquestEventObjectDB
{
    public long ConquestObjectDBId { get; set; }
    public long EventContentId { get; set; }
    public StageDifficulty Difficulty { get; set; }
    public long TileUniqueId { get; set; }
    public long ObjectId { get; set; }
    public virtual ConquestEventObjectType ObjectType => ConquestEventObjectType.None;
    public bool IsAlive { get; set; }

    /// <summary>
    /// Only IsAlive is taken over, and only from the record with the same database id; any other
    /// record is ignored without an error.
    /// </summary>
    public virtual void CopyFrom(ConquestEventObjectDB other)
    {
        if (other.ConquestObjectDBId == ConquestObjectDBId)
            IsAlive = other.IsAlive;
    }

    public abstract ConquestEventObjectDB Clone();

    /// <summary>
    /// T comes from the static type of the argument, so a subclass passing itself gets its own type
    /// back. Fields that a subclass adds are not copied here, and ObjectType needs no copying
    /// because the type fixes it.
    /// </summary>
    protected static T CreateBaseClone<T>(T source) where T : ConquestEventObjectDB, new() => new()
    {
        ConquestObjectDBId = source.ConquestObjectDBId,
        EventContentId = source.EventContentId,
        Difficulty = source.Difficulty,
        TileUniqueId = source.TileUniqueId,
        ObjectId = source.ObjectId,
        IsAlive = source.IsAlive,
    };
}

public class ConquestUnexpectedEnemyDB : ConquestEventObjectDB
{
    public override ConquestEventObjectType ObjectType => ConquestEventObjectType.UnexpectedEnemy;
    [JsonIgnore] public long UnitId => ObjectId;

    public override ConquestEventObjectDB Clone() => CreateBaseClone(this);
}

public class ConquestTreasureBoxDB : ConquestEventObjectDB
{
    public override ConquestEventObjectType ObjectType => ConquestEventObjectType.TreasureBox;

    public override ConquestEventObjectDB Clone() => CreateBaseClone(this);
}

public class ConquestErosionDB : ConquestEventObjectDB
{
    public long ConditionSnapshot { get; set; }
    public DateTime CreateDate { get; set; }

    public override ConquestEventObjectType ObjectType => ConquestEventObjectType.Erosion;
    [JsonIgnore] public long ErosionId => ObjectId;

    public override void CopyFrom(ConquestEventObjectDB other)
    {
        // Objects of another kind are ignored even if their id matches.
        if (other is ConquestErosionDB)
            base.CopyFrom(other);
    }

    /// <summary>Without its date and condition.</summary>
    public override ConquestEventObjectDB Clone() => CreateBaseClone(this);
}

public class ConquestEchelonDB
{
    public long EventContentId { get; set; }
    public StageDifficulty Difficulty { get; set; }
    public long TileUniqueId { get; set; }
    public EchelonDB? EchelonDB { get; set; }
    public long AssistCharacterUniqueId { get; set; }
    public ClanAssistUseInfo? AssistUseInfo { get; set; }

    /// <summary>
    /// Sets the tile's identity here and leaves the contents to CopyFrom, so a new content field
    /// belongs there to reach both paths.
    /// </summary>
    public ConquestEchelonDB Clone()
    {
        var copy = new ConquestEchelonDB { EventContentId = EventContentId, Difficulty = Difficulty, TileUniqueId = TileUniqueId };
        copy.CopyFrom(this);
        return copy;
    }

    /// <summary>
    /// Builds a new echelon and new assist info instead of sharing them, so later edits to the
    /// source don't show here.
    /// </summary>
    public void CopyFrom(ConquestEchelonDB other)
    {
        EchelonDB = new EchelonDB(other.EchelonDB!);
        AssistCharacterUniqueId = other.AssistCharacterUniqueId;
        AssistUseInfo = other.AssistUseInfo == null ? null : new ClanAssistUseInfo(other.AssistUseInfo);
    }

    /// <summary>
    /// The info and the character id describe one assist, so they are cleared together, as
    /// SetAssist sets them together.
    /// </summary>
    public void ResetAssist() => (AssistUseInfo, AssistCharacterUniqueId) = (null, 0);

    /// <summary>
    /// Keeps the given info object itself, not a copy, so the caller's later changes to it show
    /// here.
    /// </summary>
    public void SetAssist(ClanAssistUseInfo assistUseInfo, AssistCharacterDB assistCharacterDB) =>
        (AssistUseInfo, AssistCharacterUniqueId) = (assistUseInfo, assistCharacterDB.UniqueId);
}

public class ConquestSummary
{
    public long EventContentId { get; set; }
    public StageDifficulty Difficulty { get; set; }
    public Dictionary<int, ConquestStepSummary>? ConquestStepSummaryDict { get; set; }

    public ConquestSummary()
    {
    }

    /// <summary>
    /// Keeps the dictionary it is given, so the caller shouldn't go on changing it for other uses.
    /// </summary>
    public ConquestSummary(long eventContentId, StageDifficulty difficulty, Dictionary<int, ConquestStepSummary> conquestStepSummaryDict)
    {
        EventContentId = eventContentId;
        Difficulty = difficulty;
        ConquestStepSummaryDict = conquestStepSummaryDict;
    }
}

public class ConquestStepSummary
{
    public long ConqueredTileCount { get; set; }
    public long AllTileCount { get; set; }
    public long ErosionRemainingCount { get; set; }
    public bool HasPhaseComplete { get; set; }
    public bool IsErosionPhaseStart { get; set; }
    public bool IsStepOpen { get; set; }
}

public class ConquestMainStorySummary
{
    public long EventContentId { get; set; }
    public StageDifficulty Difficulty { get; set; }
    public Dictionary<int, ConquestMainStoryStepSummary>? ConquestStepSummaryDict { get; set; }
}

public class ConquestMainStoryStepSummary
{
    public long ConqueredTileCount { get; set; }
    public long AllTileCount { get; set; }
    public bool IsStepOpen { get; set; }
}
