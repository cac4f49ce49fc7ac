/*
 * Turns the guide mission tables into objects that say when a mission or season runs and what
 * opens its tabs. MissionData builds the seasons first, then each mission from its row together
 * with its season, because the mission row supplies no dates of its own here. Open-stage
 * conditions stand apart and are looked up by season and tab number when access to a tab is
 * checked.
 */
namespace Zorv.Data;

/// <summary>
/// A mission for new or returning players; its season gives the dates. Daily tabs are numbered by the login day that opens them.
/// </summary>
public class GuideMissionInfo : MissionInfo
{
    public GuideMissionInfo()
    {
    }

    /// <summary>
    /// ResetType, DisplayOrder, ChallengeStageId and the account limits are not filled from the
    /// row, so they keep their default values. Dates are copied from the season, so a later change
    /// to the season object does not reach missions already built.
    /// </summary>
    public GuideMissionInfo(GuideMissionExcel row, GuideMissionSeasonInfo season)
    {
        SeasonId = row.SeasonId;
        Id = row.Id;
        IsLegacy = row.IsLegacy;
        Category = row.Category;
        TabNumber = row.TabNumber;
        ToastDisplayType = row.ToastDisplayType;
        Description = row.Description;
        IsVisible = true;
        IsAutoClearForScenario = row.IsAutoClearForScenario;
        PreMissionIds = [.. row.GetPreMissionIdArray()];
        ToastImagePath = row.ToastImagePath;
        Shortcuts = row.GetShortcutUIArray();
        StartDate = season.StartDate;
        StartableEndDate = season.StartableEndDate;
        EndDate = season.EndDate;
        CompleteConditionType = row.CompleteConditionType;
        CompleteConditionCount = row.CompleteConditionCount;
        // Id and CompleteConditionType must be set before this call, since both are passed in. The
        // row holds one name, wrapped in an array to fit the shared signature.
        CompleteConditionParameters = MissionConditions.Parameters(Id, CompleteConditionType, row.GetCompleteConditionParameterArray(),
            () => [row.CompleteConditionParameterName]);
        Rewards = RowValues.Parcels(row.MissionRewardParcelTypeLength, row.MissionRewardParcelType, row.MissionRewardParcelId,
            i => row.MissionRewardAmount(i));
    }

    public long SeasonId { get; set; }
    public bool IsLegacy { get; set; }
    public long TabNumber { get; set; }
    public bool IsAutoClearForScenario { get; }
    public long LoginCount => TabNumber;
    /// <summary>
    /// Tab 0 is also the tab whose rewards MissionData hands out as the season's rewards.
    /// </summary>
    public bool CanReceiveByMultipleReward => TabNumber == 0;
}

/// <summary>
/// Dates that the row leaves open become DateTime.MinValue or MaxValue, so the comparisons below
/// need no special case for them.
/// </summary>
public class GuideMissionSeasonInfo(GuideMissionSeasonExcel row) : IMissionConstraint
{
    public long Id { get; set; } = row.Id;
    public string PermanentInformationLocalizeCode { get; } = row.PermanentInfomationLocalizeCode;
    public string InfomationLocalizeCode { get; set; } = row.InfomationLocalizeCode;
    public AccountState AccountType { get; set; } = row.AccountType;
    public bool Enabled { get; set; } = row.Enabled;
    public DateTime BannerOpenDate { get; set; } = RowValues.Date(row.BannerOpenDate, DateTime.MinValue);
    public DateTime StartDate { get; set; } = RowValues.Date(row.StartDate, DateTime.MinValue);
    public DateTime StartableEndDate { get; set; } = RowValues.Date(row.StartableEndDate, DateTime.MaxValue);
    public DateTime EndDate { get; set; } = RowValues.Date(row.EndDate, DateTime.MaxValue);
    public bool CloseBannerAfterCompletion { get; set; } = row.CloseBannerAfterCompletion;
    public long MaximumLoginCount { get; set; } = row.MaximumLoginCount;
    public long ExpiryDate { get; set; } = row.ExpiryDate;
    public long SpineCharacterId { get; set; } = row.SpineCharacterId;
    public string RewardImage { get; set; } = row.RewardImage;
    public string RequirementParcelImage { get; set; } = row.RequirementParcelImage;
    public string LobbyBannerImage { get; set; } = row.LobbyBannerImage;
    public ParcelInfo RequirementParcelInfo { get; set; } = new(row.RequirementParcelType, row.RequirementParcelId,
        row.RequirementParcelAmount);
    public GuideMissionTabType TabType { get; } = row.TabType;
    public bool IsPermanent { get; set; } = row.IsPermanent;
    public long PreSeasonId { get; set; } = row.PreSeasonId;

    /// <summary>
    /// With a start of 1 May, a startable end of 10 May and an end of 20 May, 9 May passes and 10
    /// May does not. Enabled is not looked at here.
    /// </summary>
    public bool CanComplete(DateTime serverTime) => StartDate <= serverTime && serverTime < StartableEndDate && serverTime < EndDate;

    public bool CanReceiveReward(DateTime serverTime) => CanComplete(serverTime);

    public bool IsOpened(DateTime serverTime) => Enabled && TimeService.Between(serverTime, StartDate, EndDate);

    public bool IsArchiveOpen(DateTime serverTime) => IsPermanent && TimeService.Between(serverTime, BannerOpenDate, EndDate);

    /// <summary>
    /// The earlier of the season's end and the given expiry. Building from ticks drops the
    /// DateTimeKind, so the result is Unspecified.
    /// </summary>
    public DateTime CloseBannerDate(DateTime expiryDate) => new(Math.Min(EndDate.Ticks, expiryDate.Ticks));
}

/// <summary>What must be cleared before a tab opens.</summary>
public class GuideMissionOpenStageConditionInfo(GuideMissionOpenStageConditionExcel row)
{
    public long SeasonId { get; } = row.SeasonId;
    public long OrderNumber { get; } = row.OrderNumber;
    public string TabLocalizeCode { get; } = row.TabLocalizeCode;
    /// <summary>
    /// Zero or less means no scenario is required; ClearStageId follows the same rule.
    /// </summary>
    public long ClearScenarioModeId { get; } = row.ClearScenarioModeId;
    public string LockScenarioTextLocalizeCode { get; } = row.LockScenarioTextLocailzeCode;
    public string ShortcutScenarioUI { get; } = row.ShortcutScenarioUI;
    public long ClearStageId { get; } = row.ClearStageId;
    public string LockStageTextLocalizeCode { get; } = row.LockStageTextLocailzeCode;
}
