/*
 * Holds the common shape of a mission and the rule for when it can be completed. A general mission
 * is filled from its table row here, while GuideMissionInfo fills the same properties from its own
 * row and season. MissionData creates the objects and later sets the links between them, so
 * NextMissionId and HasFollowingMission mean nothing until its DataPreprocessing has run.
 */
namespace Zorv.Data;

/// <summary>Anything that can be done, and rewarded, only within a time.</summary>
public interface IMissionConstraint
{
    public bool CanComplete(DateTime serverTime);
    public bool CanReceiveReward(DateTime serverTime);
}

/// <summary>One mission. The server sends some as JSON, so names and setters are part of the wire.</summary>
public class MissionInfo : IMissionConstraint
{
    /// <summary>
    /// Leaves the list properties empty instead of null, so they can be enumerated even when
    /// nothing fills them.
    /// </summary>
    public MissionInfo()
    {
    }

    public MissionInfo(MissionExcel row)
    {
        Id = row.Id;
        Category = row.Category;
        ResetType = row.ResetType;
        ToastDisplayType = row.ToastDisplayType;
        Description = row.Description;
        IsVisible = row.ViewFlag;
        SuddenMissionContentTypes = row.GetContentTagsArray();
        ToastImagePath = row.ToastImagePath;
        DisplayOrder = row.DisplayOrder;
        Shortcuts = row.GetShortcutUIArray();
        ChallengeStageId = row.ChallengeStageShortcut;
        // A date the row leaves open becomes the furthest possible one, so a mission without dates
        // is never too early or too late.
        StartDate = RowValues.Date(row.StartDate, DateTime.MinValue);
        StartableEndDate = RowValues.Date(row.StartableEndDate, DateTime.MaxValue);
        EndDate = RowValues.Date(row.EndDate, DateTime.MaxValue);
        EndDday = row.EndDay;
        AccountState = row.AccountType;
        AccountLevel = row.AccountLevel;
        PreMissionIds = [.. row.GetPreMissionIdArray()];
        CompleteConditionType = row.CompleteConditionType;
        CompleteConditionCount = row.CompleteConditionCount;
        // Relies on Id and CompleteConditionType being set above. The names are passed as a
        // method, so they are read from the row only if the condition type needs them.
        CompleteConditionParameters = MissionConditions.Parameters(Id, CompleteConditionType, row.GetCompleteConditionParameterArray(),
            row.GetCompleteConditionParameterNameArray);
        // Amounts are fetched by index through the lambda, alongside the types and ids.
        Rewards = RowValues.Parcels(row.MissionRewardParcelTypeLength, row.MissionRewardParcelType, row.MissionRewardParcelId,
            i => row.MissionRewardAmount(i));
    }

    public long Id { get; set; }
    public MissionCategory Category { get; set; }
    public MissionResetType ResetType { get; set; }
    public MissionToastDisplayConditionType ToastDisplayType { get; set; }
    public string? Description { get; set; }
    public bool IsVisible { get; set; }
    public DateTime StartDate { get; set; }
    public DateTime StartableEndDate { get; set; }
    public DateTime EndDate { get; set; }
    public long EndDday { get; set; }
    public AccountState AccountState { get; set; }
    public long AccountLevel { get; set; }
    public List<long> PreMissionIds { get; set; } = [];
    /// <summary>
    /// Stays 0 when no mission names this one as its predecessor.
    /// </summary>
    public long NextMissionId { get; set; }
    public SuddenMissionContentType[]? SuddenMissionContentTypes { get; set; }
    public MissionCompleteConditionType CompleteConditionType { get; set; }
    public long CompleteConditionCount { get; set; }
    public List<long> CompleteConditionParameters { get; set; } = [];
    public string? RewardIcon { get; set; }
    public List<ParcelInfo> Rewards { get; set; } = [];
    public string? ToastImagePath { get; set; }
    public long DisplayOrder { get; set; }
    /// <summary>
    /// Set on a general mission that another visible general mission lists in PreMissionIds.
    /// </summary>
    public bool HasFollowingMission { get; set; }
    public string[]? Shortcuts { get; set; }
    public long ChallengeStageId { get; set; }

    public override string ToString() =>
        $"Id {Id} / Category {Category} / ResetType {ResetType} / Desc {Description} / IsVisible {IsVisible}";

    /// <summary>
    /// The start counts and the end does not: with an end of 20 May 04:00, 03:59 passes and 04:00
    /// fails. StartableEndDate is not consulted here, unlike in GuideMissionSeasonInfo.
    /// </summary>
    public virtual bool CanComplete(DateTime serverTime) => StartDate <= serverTime && serverTime < EndDate;

    /// <summary>
    /// Goes through the virtual CanComplete, so a subclass that overrides only that one changes
    /// both answers.
    /// </summary>
    public virtual bool CanReceiveReward(DateTime serverTime) => CanComplete(serverTime);
}
