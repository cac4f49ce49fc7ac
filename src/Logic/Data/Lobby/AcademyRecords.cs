/*
 * Holds the objects that AcademyData builds from the academy's rows: locations, zones, schedules
 * and messages. A location owns a list of zones, and a zone lists the ordinary and favor schedules
 * of its group. The constructors that take dictionaries make these links when they run, so the
 * schedules must be built before the zones and the zones before the locations. The lists refer to
 * the same objects as the dictionaries passed in, and items added to a dictionary later don't
 * appear in them.
 */
namespace Zorv.Data;

/// <summary>A place of the school grounds, with its zones.</summary>
public class AcademyLocationData
{
    public AcademyLocationData()
    {
    }

    /// <summary>
    /// Fills only what the row itself holds. Zones stays empty unless the constructor with the zone
    /// dictionary is used.
    /// </summary>
    public AcademyLocationData(AcademyLocationExcel row)
    {
        Id = row.Id;
        LocalizeEtcId = row.LocalizeEtcId;
        IconImagePath = row.IconImagePath;
        PrefabPath = row.PrefabPath;
        // School and count are parallel columns. Add throws if a row lists the same school twice.
        for (var i = 0; i < row.OpenConditionLength; i++)
            OpenConditions.Add(row.OpenCondition(i), row.OpenConditionCount(i));
        // Without a reward type, RewardParcel stays null, so readers must check for that. The
        // amount is passed as 0, so the parcel tells which reward it is but not how much of it.
        if (row.RewardParcelType != ParcelType.None)
            RewardParcel = new ParcelInfo(row.RewardParcelType, row.RewardParcelId, 0);
    }

    /// <summary>
    /// The row constructor runs first, which matters because the filter compares with the Id it
    /// sets. A location that no zone refers to gets an empty list.
    /// </summary>
    public AcademyLocationData(AcademyLocationExcel row, IReadOnlyDictionary<long, AcademyZoneData> academyZones) : this(row) =>
        Zones = [.. academyZones.Values.Where(zone => zone.LocationId == Id)];

    public long Id { get; set; }
    public Dictionary<School, long> OpenConditions { get; set; } = [];
    public ParcelInfo? RewardParcel { get; set; }
    public string? IconImagePath { get; set; }
    public string? PrefabPath { get; set; }
    public uint LocalizeEtcId { get; set; }
    public List<AcademyZoneData> Zones { get; set; } = [];
}

public class AcademyZoneData
{
    public AcademyZoneData()
    {
    }

    public AcademyZoneData(AcademyZoneExcel row)
    {
        Id = row.Id;
        LocationId = row.LocationId;
        LocalizeEtcId = row.LocalizeEtcId;
        LocationRankForUnlock = row.LocationRankForUnlock;
        // The row calls this a reward group, but it is the key by which both kinds of schedule are
        // looked up.
        ScheduleGroupId = row.RewardGroupId;
        VisitProbabilitys = [.. row.GetStudentVisitProbArray()];
        Tags = [.. row.GetTagsArray()];
        // Counts repeated tags: A, B, A gives 2 for A and 1 for B. It is worked out once, so later
        // changes to Tags don't reach it.
        TagsWithCount = Tags.ListsBy(tag => tag).ToDictionary(group => group.Key, group => group.Value.Count);
    }

    public AcademyZoneData(AcademyZoneExcel row, IReadOnlyDictionary<long, List<AcademyScheduleData>> schedulesByGroupId,
        IReadOnlyDictionary<long, List<AcademyFavorScheduleData>> favorSchedulesByGroupId) : this(row)
    {
        // GetOpenSchedule takes the last schedule whose rank is reached, so this sort decides its
        // answer and expects higher ranks to come later in the group. With ranks 1, 3 and 5 in
        // order, a location at rank 4 gets the one for 3, and at rank 0 it gets null. A group
        // without schedules gives an empty list.
        Schedules = [.. (schedulesByGroupId.GetValueOrDefault(ScheduleGroupId) ?? []).OrderBy(schedule => schedule.OrderInGroup)];
        // Favor schedules are found by the same group id as the ordinary ones but kept in a list
        // of their own, so GetOpenSchedule never returns them.
        FavorSchedules = [.. (favorSchedulesByGroupId.GetValueOrDefault(ScheduleGroupId) ?? []).OrderBy(schedule => schedule.OrderInGroup)];
    }

    public long Id { get; set; }
    public long LocationId { get; set; }
    public long LocationRankForUnlock { get; set; }
    public uint LocalizeEtcId { get; set; }
    public List<long> VisitProbabilitys { get; set; } = [];
    public long ScheduleGroupId { get; set; }
    public List<Tag> Tags { get; set; } = [];
    public Dictionary<Tag, int> TagsWithCount { get; set; } = [];
    public List<AcademyScheduleData> Schedules { get; set; } = [];
    public List<AcademyFavorScheduleData> FavorSchedules { get; set; } = [];

    /// <summary>The best schedule that the location's rank has opened.</summary>
    public AcademyScheduleData? GetOpenSchedule(long locationRank) => Schedules.FindLast(schedule => schedule.LocationRank <= locationRank);
}

/// <summary>
/// What a visit to a zone gives, with fixed rewards kept apart from extra ones that carry a
/// probability. It is also the base of the schedules with a story.
/// </summary>
public class AcademyScheduleData
{
    /// <summary>
    /// The row constructor of AcademyFavorScheduleData calls this one implicitly, so it can't be
    /// removed on its own.
    /// </summary>
    public AcademyScheduleData()
    {
    }

    public AcademyScheduleData(IScheduleRewardExcel row)
    {
        Id = row.Id;
        ScheduleGroupId = row.ScheduleGroupId;
        OrderInGroup = row.OrderInGroup;
        LocalizeEtcId = row.LocalizeEtcId;
        LocationRank = row.LocationRank;
        SecretStoneProb = row.SecretStoneProb;
        SecretStoneAmount = row.SecretStoneAmount;
        FavorExp = row.FavorExp;
        ExtraFavorExp = row.ExtraFavorExp;
        ExtraFavorExpProb = row.ExtraFavorExpProb;
        ProgressTexture = row.ProgressTexture;
        // The row's accessors are passed as delegates along with the column length, so the helper
        // can read the parallel columns by index.
        Rewards = RowValues.Parcels(row.RewardParcelTypeLength, row.RewardParcelType, row.RewardParcelId, row.RewardAmount);
        for (var i = 0; i < row.ExtraRewardParcelTypeLength; i++)
        {
            // Skips empty slots and otherwise binds the type for use below. Because of the skips,
            // an index in ExtraRewards needn't match the column index in the row.
            if (row.ExtraRewardParcelType(i) is not (var type and not ParcelType.None))
                continue;
            var parcel = new ParcelInfo(type, row.ExtraRewardParcelId(i), row.ExtraRewardAmount(i), row.ExtraRewardProb(i));
            ExtraRewards.Add(parcel);
            // Displayed rewards are a subset of ExtraRewards and share the same parcel objects. A
            // reward that isn't displayed is still in ExtraRewards.
            if (row.IsExtraRewardDisplayed(i))
                DisplayExtraRewards.Add(parcel);
        }
    }

    public long Id { get; set; }
    public long ScheduleGroupId { get; set; }
    public long OrderInGroup { get; set; }
    public uint LocalizeEtcId { get; set; }
    public uint TextLocalizeEtcId { get; set; }
    public long LocationRank { get; set; }
    public long FavorExp { get; set; }
    public long ExtraFavorExp { get; set; }
    public long ExtraFavorExpProb { get; set; }
    public long SecretStoneProb { get; set; }
    public long SecretStoneAmount { get; set; }
    public List<ParcelInfo> Rewards { get; set; } = [];
    public List<ParcelInfo> ExtraRewards { get; set; } = [];
    public List<ParcelInfo> DisplayExtraRewards { get; set; } = [];
    public string? ProgressTexture { get; set; }
}

/// <summary>A schedule with one character, which plays a story.</summary>
public class AcademyFavorScheduleData : AcademyScheduleData
{
    public AcademyFavorScheduleData()
    {
    }

    /// <summary>
    /// Sets the shared properties itself, as it doesn't go through the base's row constructor.
    /// LocationRank, the favor experience and the secret stone values stay 0, and the extra reward
    /// lists stay empty.
    /// </summary>
    public AcademyFavorScheduleData(AcademyFavorScheduleExcel row)
    {
        FavorRank = row.FavorRank;
        CharacterId = row.CharacterId;
        ScenarioSriptGroupId = row.ScenarioSriptGroupId;
        ScenarioTitleId = row.LocalizeScenarioId;
        Id = row.Id;
        ScheduleGroupId = row.ScheduleGroupId;
        OrderInGroup = row.OrderInGroup;
        // Set to an empty string, where the base's default would be null.
        ProgressTexture = "";
        Rewards = RowValues.Parcels(row.RewardParcelTypeLength, row.RewardParcelType, row.RewardParcelId, row.RewardAmount);
    }

    public long FavorRank { get; set; }
    public long CharacterId { get; set; }
    public uint ScenarioTitleId { get; set; }
    /// <summary>
    /// Links the schedule to its story. AcademyData searches by it and checks that ScenarioData
    /// knows it.
    /// </summary>
    public long ScenarioSriptGroupId { get; set; }
}

/// <summary>One message of the academy's messenger.</summary>
public class AcademyMessageData
{
    public AcademyMessageData()
    {
    }

    /// <summary>
    /// Takes the interface, so that rows of all four messenger tables can pass through this one
    /// constructor.
    /// </summary>
    public AcademyMessageData(IAcademyMessangerExcel row)
    {
        MessageId = row.Id;
        MessageGroupId = row.MessageGroupId;
        NextGroupId = row.NextGroupId;
        CharacterId = row.CharacterId;
        FavorScheduleId = row.FavorScheduleId;
        MessageType = row.MessageType;
        MessageCondition = row.MessageCondition;
        ConditionValue = row.ConditionValue;
        PreConditionGroupId = row.PreConditionGroupId;
        PreConditionScheduleId = row.PreConditionFavorScheduleId;
        // Copied without conversion, so the unit stays milliseconds.
        FeedbackTimeMilliesec = row.FeedbackTimeMillisec;
        ImagePath = row.ImagePath;
        MessageKr = row.MessageKR;
        MessageJp = row.MessageJP;
    }

    public long MessageId { get; set; }
    /// <summary>
    /// Messages that share this id form one group. AcademyData gathers them by it and sorts each
    /// character's groups by it in ascending order.
    /// </summary>
    public long MessageGroupId { get; set; }
    public long NextGroupId { get; set; }
    public long FeedbackTimeMilliesec { get; set; }
    public long CharacterId { get; set; }
    public AcademyMessageTypes MessageType { get; set; }
    public AcademyMessageConditions MessageCondition { get; set; }
    public bool IsPermanent { get; set; }
    public long ConditionValue { get; set; }
    public long PreConditionGroupId { get; set; }
    public long PreConditionScheduleId { get; set; }
    public long Probability { get; set; }
    public string? ImagePath { get; set; }
    public string? MessageKr { get; set; }
    public string? MessageJp { get; set; }
    public long FavorScheduleId { get; set; }
    public List<ParcelInfo> Rewards { get; set; } = [];
}
