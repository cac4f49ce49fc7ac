/*
 * Plain records made from the table rows of an event's schedule board, its meetups and its dice
 * race. The board is built from the bottom up: schedules first, then zones that pick theirs by
 * group id, then locations that pick their zones by location id. The constructors that take just a
 * row leave these links empty. The dice race records stand side by side and share nothing but the
 * event id.
 */
namespace Zorv.Data;

/// <summary>An event's place for schedules, like the academy's.</summary>
public class EventContentLocationData
{
    public EventContentLocationData()
    {
    }

    /// <summary>
    /// Copies the row's own values; Zones and VisitRewardByCharacterId stay empty.
    /// </summary>
    public EventContentLocationData(EventContentLocationExcel row)
    {
        EventContentId = row.EventContentId;
        LocationId = row.Id;
        LocalizeEtcId = row.LocalizeEtcId;
        PrefabPath = row.PrefabPath;
        // Type None means no reward, kept as null. The amount is set to 0, so this tells which
        // parcel it is and not how many are given.
        RewardParcel = row.RewardParcelType == ParcelType.None ? null : new ParcelInfo(row.RewardParcelType, row.RewardParcelId, 0);
        // Made without a check for None, unlike the reward above, so a location built from a row
        // has a cost object.
        ScheduleCost = new ParcelInfo(row.ScheduleEventPointCostParcelType, row.ScheduleEventPointCostParcelId,
            row.ScheduleEventPointCostParcelAmount);
        LocationResetScheduleCount = row.LocationResetScheduleCount;
        InformationGroupId = row.InformationGroupId;
    }

    /// <summary>
    /// The chained constructor runs first and sets LocationId, which the choice of zones below
    /// depends on. The visit rewards are not filtered here, so the caller must pass those of this
    /// location.
    /// </summary>
    public EventContentLocationData(EventContentLocationExcel row, IEnumerable<EventContentZoneVisitRewardExcel> visitRewards,
        IReadOnlyDictionary<long, EventContentZoneData> zones) : this(row)
    {
        // The position joins the columns: the id at index 1 goes with the type, amount and
        // probability at index 1. ToDictionary throws if a character has two rows among those
        // passed in.
        VisitRewardByCharacterId = visitRewards.ToDictionary(visit => visit.CharacterId, visit => visit.GetVisitRewardParcelIdArray()
            .Select((id, i) => new ParcelInfo(visit.VisitRewardParcelType(i), id, visit.VisitRewardAmount(i), visit.VisitRewardProb(i)))
            .ToList());
        // The zones are the same objects as in the dictionary, so a change to one shows in both
        // places.
        Zones = [.. zones.Values.Where(zone => zone.LocationId == LocationId)];
    }

    public long EventContentId { get; set; }
    public long LocationId { get; set; }
    public uint LocalizeEtcId { get; set; }
    public string? PrefabPath { get; set; }
    public ParcelInfo? RewardParcel { get; set; }
    public ParcelInfo? ScheduleCost { get; set; }
    public int LocationResetScheduleCount { get; set; }
    public List<EventContentZoneData> Zones { get; set; } = [];
    public Dictionary<long, List<ParcelInfo>> VisitRewardByCharacterId { get; set; } = [];
    public long InformationGroupId { get; set; }
}

public class EventContentZoneData
{
    public EventContentZoneData()
    {
    }

    public EventContentZoneData(EventContentZoneExcel row)
    {
        Id = row.Id;
        LocationId = row.LocationId;
        LocationRank = row.LocationRank;
        EventPointForLocationRank = row.EventPointForLocationRank;
        LocalizeEtcId = row.LocalizeEtcId;
        // The row's RewardGroupId is the key under which the zone's schedules are collected.
        ScheduleGroupId = row.RewardGroupId;
        VisitProbabilitys = [.. row.GetStudentVisitProbArray()];
        Tags = [.. row.GetTagsArray()];
        WhiteListTags = [.. row.GetWhiteListTagsArray()];
        // Counts repeated tags and needs Tags to be set already: a zone that lists one tag twice
        // and another once gets the counts 2 and 1.
        TagsWithCount = Tags.ListsBy(tag => tag).ToDictionary(group => group.Key, group => group.Value.Count);
    }

    /// <summary>
    /// A group without schedules gives an empty list, not an exception. The sorting matters to
    /// GetOpenSchedule, which searches from the end.
    /// </summary>
    public EventContentZoneData(EventContentZoneExcel row, IReadOnlyDictionary<long, List<EventContentScheduleData>> schedules)
        : this(row) =>
        Schedules = [.. (schedules.GetValueOrDefault(ScheduleGroupId) ?? []).OrderBy(schedule => schedule.OrderInGroup)];

    public long Id { get; set; }
    public long LocationId { get; set; }
    public long LocationRank { get; set; }
    public long EventPointForLocationRank { get; set; }
    public uint LocalizeEtcId { get; set; }
    public List<long> VisitProbabilitys { get; set; } = [];
    public List<Tag> Tags { get; set; } = [];
    public Dictionary<Tag, int> TagsWithCount { get; set; } = [];
    public List<Tag> WhiteListTags { get; set; } = [];
    public long ScheduleGroupId { get; set; }
    /// <summary>
    /// Should stay in OrderInGroup order. With schedules that need ranks 1, 3 and 5, a location of
    /// rank 4 opens the one for 3, and a location of rank 0 gets null.
    /// </summary>
    public List<EventContentScheduleData> Schedules { get; set; } = [];

    /// <summary>The best schedule that the location's rank has opened.</summary>
    public EventContentScheduleData? GetOpenSchedule(long locationRank) =>
        Schedules.FindLast(schedule => schedule.LocationRank <= locationRank);
}

public class EventContentScheduleData : AcademyScheduleData
{
    public EventContentScheduleData()
    {
    }

    /// <summary>
    /// Just Korean and Japanese have clips, so indexing with another language throws.
    /// </summary>
    public EventContentScheduleData(EventContentLocationRewardExcel row) : base(row) =>
        VoiceClipsDict = new() { [Language.Kr] = row.GetVoiceClipsKrArray(), [Language.Jp] = row.GetVoiceClipsJpArray() };

    /// <summary>
    /// Null when the schedule was made with the parameterless constructor.
    /// </summary>
    public Dictionary<Language, string[]>? VoiceClipsDict { get; set; }
}

public class EventContentMeetupData(EventContentMeetupExcel row)
{
    public long Id { get; set; } = row.Id;
    public long EventContentId { get; set; } = row.EventContentId;
    public long CharacterId { get; set; } = row.CharacterId;
    public long ConditionScenarioGroupId { get; set; } = row.ConditionScenarioGroupId;
    /// <summary>
    /// A list of its own, so changing it leaves the row as it was.
    /// </summary>
    public List<long> ActiveConditionEventContentStageIds { get; set; } = [.. row.GetActiveConditionEventContentStageIdArray()];
}

// The dice race: a board of nodes, run in laps.

public class EventContentDiceRaceInfo(EventContentDiceRaceExcel row)
{
    public long EventContentId { get; set; } = row.EventContentId;
    public long CostGoodsId { get; set; } = row.DiceCostGoodsId;
    public string DiceRacePawnPrefab { get; set; } = row.DiceRacePawnPrefab;
    public bool IsUsingFixedDice { get; set; } = row.IsUsingFixedDice;
    public List<string> UiDiceRaceEventTypes { get; set; } = [.. row.GetDiceRaceEventTypeArray()];
}

public class EventContentDiceRaceNodeInfo(EventContentDiceRaceNodeExcel row)
{
    public long EventContentId { get; set; } = row.EventContentId;
    public long NodeId { get; set; } = row.NodeId;
    public EventContentDiceRaceNodeType NodeType { get; set; } = row.EventContentDiceRaceNodeType;
    /// <summary>
    /// Filled for every node from the same column, whatever its NodeType, so look at the type
    /// before using the number.
    /// </summary>
    public int BonusMove { get; set; } = row.MoveForwardTypeArg;
    public List<ParcelInfo> Rewards { get; set; } = RowValues.AllParcels(row.GetRewardParcelTypeArray(), row.RewardParcelId,
        row.RewardAmount);
}

/// <summary>
/// One outcome of a throw, with its weight and the item it may cost.
/// </summary>
public class EventContentDiceRaceProbInfo(EventContentDiceRaceProbExcel row)
{
    public EventContentDiceRaceResultType DiceRaceResultType { get; set; } = row.EventContentDiceRaceResultType;
    public long EventContentId { get; set; } = row.EventContentId;
    public long DiceResult { get; set; } = row.DiceResult;
    public long Prob { get; set; } = row.Prob;
    /// <summary>
    /// An item id of 0 means that this outcome costs nothing, kept as null; otherwise the cost is
    /// of type Item.
    /// </summary>
    public ParcelInfo? CostParcelInfo { get; set; } = row.CostItemId == 0 ? null
        : new ParcelInfo(ParcelType.Item, row.CostItemId, row.CostItemAmount);

    /// <summary>
    /// A range test on the enum's numbers: it holds as long as DiceResult1 to DiceResult6 stand
    /// together and no other member gets a value between them.
    /// </summary>
    public bool IsRandomDiceRaceResultType =>
        DiceRaceResultType is >= EventContentDiceRaceResultType.DiceResult1 and <= EventContentDiceRaceResultType.DiceResult6;
}

public class EventContentDiceRaceLapRewardInfo(EventContentDiceRaceTotalRewardExcel row)
{
    public long EventContentId { get; set; } = row.EventContentId;
    public long RewardId { get; set; } = row.RewardID;
    /// <summary>
    /// Comes from another column than DisplayLapFinishCount, so the two may differ; don't use one
    /// for the other.
    /// </summary>
    public long RequiredLapCount { get; set; } = row.RequiredLapFinishCount;
    public long DisplayLapFinishCount { get; set; } = row.DisplayLapFinishCount;
    public List<ParcelInfo> Rewards { get; set; } = RowValues.AllParcels(row.GetRewardParcelTypeArray(), row.RewardParcelId,
        row.RewardParcelAmount);
}
