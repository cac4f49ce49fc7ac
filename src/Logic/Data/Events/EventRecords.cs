/*
 * Describes events as the rest of the program reads them: their seasons, missions, guides, change
 * steps, scenarios and collections. The records copy a table row at construction and turn its
 * texts and columns into dates, lists and parcels. Only the mission needs a second record, the
 * season, whose dates it copies, so seasons have to be built first and later changes to a season
 * don't reach its missions. What is missing in a row becomes null or an empty list, depending on
 * the property.
 */
namespace Zorv.Data;

/// <summary>One feature of an event, and when it is announced, open, closed and cleared away.</summary>
public class EventContentSeasonInfo(EventContentSeasonExcel row, bool isSpecialOperationEvent)
{
    public long EventContentId { get; set; } = row.EventContentId;
    public long OriginalEventContentId { get; set; } = row.OriginalEventContentId;
    public bool IsReturn { get; set; } = row.IsReturn;
    public string Name { get; set; } = row.Name;
    public EventContentType EventContentType { get; set; } = row.EventContentType;
    public OpenConditionContent OpenConditionContent { get; set; } = row.OpenConditionContent;
    public ContentLockType ContentLockType { get; set; } = row.ContentLockType;

    /// <summary>Null for an event without currencies of its own.</summary>
    public IEnumerable<EventContentItemType>? UsingCurrencyItemTypes { get; set; }
    public bool SubEvent { get; set; } = row.SubEvent;
    public long MainEventId { get; set; } = row.MainEventId;
    public long EventChangeOpenCondition { get; set; } = row.EventChangeOpenCondition;
    public bool EventDisplay { get; set; } = row.EventDisplay;
    public int IconOrder { get; set; } = row.IconOrder;
    public long EventItemId { get; set; } = row.EventItemId;
    /// <summary>
    /// The four times are parsed once, here, with DateTime.MinValue as the fallback. Compare with
    /// MinValue before showing one of them as a date.
    /// </summary>
    public DateTime BeforehandExposedTime { get; set; } = RowValues.Date(row.BeforehandExposedTime, DateTime.MinValue);
    public DateTime OpenTime { get; set; } = RowValues.Date(row.EventContentOpenTime, DateTime.MinValue);
    public DateTime CloseTime { get; set; } = RowValues.Date(row.EventContentCloseTime, DateTime.MinValue);
    public DateTime ExtensionTime { get; set; } = RowValues.Date(row.ExtensionTime, DateTime.MinValue);
    public string MainIconParcelPath { get; set; } = row.MainIconParcelPath;
    public string SubIconParcelPath { get; set; } = row.SubIconParcelPath;
    public string BeforehandBgImagePath { get; set; } = row.BeforehandBgImagePath;

    /// <summary>Null, not empty, without any.</summary>
    public List<long>? BeforehandScenarioGroupId { get; set; } = row.GetBeforehandScenarioGroupIdArray().Where(id => id != 0)
        .ToList() is { Count: > 0 } groups ? groups : null;
    public string MainBannerImagePath { get; set; } = row.MainBannerImagePath;
    public string MainBgImagePath { get; set; } = row.MainBgImagePath;
    public long MinigamePrologScenarioGroupId { get; set; } = row.MinigamePrologScenarioGroupId;
    public bool SpecialOperationEvent { get; set; } = isSpecialOperationEvent;
    public long ShiftTriggerStageId { get; set; } = row.ShiftTriggerStageId;
    public string ShiftMainBgImagePath { get; set; } = row.ShiftMainBgImagePath;
    public string MinigameLobbyPrefabName { get; set; } = row.MinigameLobbyPrefabName;
    public string MinigameVictoryPrefabName { get; set; } = row.MinigameVictoryPrefabName;
    public string MinigameMissionBgPrefabName { get; set; } = row.MinigameMissionBgPrefabName;
    public string CardBgImagePath { get; set; } = row.CardBgImagePath;
    public long EventContentStageRewardIdPermanent { get; set; } = row.EventContentStageRewardIdPermanent;
    public RewardTag RewardTagPermanent { get; set; } = row.RewardTagPermanent;
    public EventContentReleaseType EventContentReleaseType { get; set; } = row.EventContentReleaseType;
    public long MiniEventShortCutScenarioModeId { get; set; } = row.MiniEventShortCutScenarioModeId;
}

/// <summary>A mission of an event. It counts until the event closes; its reward can be taken while the event is extended.</summary>
public class EventContentMissionInfo : MissionInfo
{
    /// <summary>
    /// Needs the season of the same event with the type Mission, which the caller has to look up.
    /// The assignments below partly build on earlier ones, so keep their order.
    /// </summary>
    public EventContentMissionInfo(EventContentMissionExcel row, EventContentSeasonInfo season)
    {
        Id = row.Id;
        EventContentId = row.EventContentId;
        Category = row.Category;
        ResetType = row.ResetType;
        ToastDisplayType = row.ToastDisplayType;
        Description = row.Description;
        IsVisible = row.ViewFlag;
        ToastImagePath = row.ToastImagePath;
        DisplayOrder = row.DisplayOrder;
        StartDate = season.OpenTime;
        // With IsCompleteExtensionTime the mission goes on counting through the extension,
        // otherwise it stops at the close. If the event closes on day 14 and its extension ends on
        // day 21, the mission ends on day 21 or day 14.
        EndDate = row.IsCompleteExtensionTime ? season.ExtensionTime : season.CloseTime;
        // Kept apart from EndDate, because the reward can still be taken up to here when the
        // mission itself ended at the close.
        EventContentExtensionDate = season.ExtensionTime;
        Shortcuts = row.GetShortcutUIArray();
        ChallengeStageId = row.ChallengeStageShortcut;
        AccountState = row.AccountType;
        AccountLevel = row.AccountLevel;
        PreMissionIds = [.. row.GetPreMissionIdArray()];
        CompleteConditionMissionIds = [.. row.GetCompleteConditionMissionIdArray()];
        CompleteConditionMissionCount = row.CompleteConditionMissionCount;
        CompleteConditionType = row.CompleteConditionType;
        CompleteConditionCount = row.CompleteConditionCount;
        // Reads Id and CompleteConditionType from this object, so both must be assigned above. The
        // names are passed as a method, not as an array, which leaves it to MissionConditions
        // whether to fetch them.
        CompleteConditionParameters = MissionConditions.Parameters(Id, CompleteConditionType, row.GetCompleteConditionParameterArray(),
            row.GetCompleteConditionParameterNameArray);
        // The columns for type, id and amount belong together by index: reward 0 is made from
        // entry 0 of all three. The length of the type column sets how many there are.
        Rewards = RowValues.Parcels(row.MissionRewardParcelTypeLength, row.MissionRewardParcelType, row.MissionRewardParcelId,
            i => row.MissionRewardAmount(i));
        // A second set of rewards, built the same way from the columns of the condition reward and
        // kept apart from Rewards.
        CompleteConditionRewards = RowValues.Parcels(row.ConditionRewardParcelTypeLength, row.ConditionRewardParcelType,
            row.ConditionRewardParcelId, i => row.ConditionRewardAmount(i));
    }

    public long EventContentId { get; set; }
    public DateTime EventContentExtensionDate { get; set; }
    public List<long> CompleteConditionMissionIds { get; set; }
    public long CompleteConditionMissionCount { get; set; }
    public List<ParcelInfo> CompleteConditionRewards { get; set; }

    /// <summary>
    /// Uses the end of the extension instead of EndDate, so the season needs an ExtensionTime even
    /// if its event isn't extended. It looks only at the time; whether the mission is complete has
    /// to be checked elsewhere.
    /// </summary>
    public override bool CanReceiveReward(DateTime serverTime) => TimeService.Between(serverTime, StartDate, EventContentExtensionDate);
}

/// <summary>A page of a guide: of an event, a minigame or the conquest.</summary>
public class EventContentPlayGuideInfo(IPlayGuideExcel row)
{
    public long Id = row.Id;
    public long EventContentId = row.EventContentId;
    public string GuideTitle = row.GuideTitle;
    public string GuideText = row.GuideText;
    public string GuideImagePath = row.GuideImagePath;
    public int DisplayOrder = row.DisplayOrder;
}

/// <summary>
/// That an event has such a record is information in itself: EventContentData marks the event's
/// seasons as special operation by it.
/// </summary>
public class EventContentSpecialOperationInfo(EventContentSpecialOperationsExcel row)
{
    public long EventContentId { get; set; } = row.EventContentId;

    /// <summary>The item that counts its points.</summary>
    public long PointItemId { get; set; } = row.PointItemId;
}

/// <summary>One step in which an event changes.</summary>
public class EventContentChangeInfo(EventContentChangeExcel row)
{
    public long EventContentId { get; set; } = row.EventContentId;
    public long ChangeCount { get; set; } = row.ChangeCount;
    public bool IsLast { get; set; } = row.IsLast;
    /// <summary>
    /// Null means that the step costs nothing. The type decides this alone: with None, the id and
    /// the amount in the row are ignored.
    /// </summary>
    public ParcelInfo? ChangeCost { get; set; } = row.ChangeCostType == ParcelType.None ? null
        : new ParcelInfo(row.ChangeCostType, row.ChangeCostId, row.ChangeCostAmount);
    /// <summary>
    /// Null for a step without a reward, by the same rule as the cost.
    /// </summary>
    public ParcelInfo? RewardParcel { get; set; } = row.RewardParcelType == ParcelType.None ? null
        : new ParcelInfo(row.RewardParcelType, row.RewardId, row.RewardAmount);
}

public class EventContentScenarioInfo(EventContentScenarioExcel row)
{
    public long Id { get; set; } = row.Id;
    public long EventContentId { get; set; } = row.EventContentId;
    public long Order { get; set; } = row.Order;
    public bool IsMeetUp { get; set; } = row.IsMeetup;
    public bool IsRecollection { get; set; } = row.IsRecollection;
    public bool IsOmnibus { get; set; } = row.IsOmnibus;
    public long ClearedScenarioGroupId { get; set; } = row.ClearedScenarioGroupId;
    /// <summary>
    /// Copied to a list of its own, so a change to it doesn't touch the row. Unlike the groups in
    /// BeforehandScenarioGroupId, zeros are kept.
    /// </summary>
    public List<long> ScenarioGroupId { get; set; } = [.. row.GetScenarioGroupIdArray()];
    /// <summary>
    /// The row has room for one cost, so the list holds one parcel or none. It is empty, never
    /// null, when the type is None.
    /// </summary>
    public List<ParcelInfo> Costs { get; set; } = row.CostParcelType == ParcelType.None ? []
        : [new ParcelInfo(row.CostParcelType, row.CostId, row.CostAmount)];
    public List<ParcelInfo> Rewards { get; set; } = RowValues.AllParcels(row.GetRewardParcelTypeArray(), row.RewardId,
        i => row.RewardAmount(i));

    /// <summary>
    /// Made anew from Costs on each read, so it follows changes to that list. Null stands for free;
    /// handle it before asking for a price.
    /// </summary>
    public ParcelCost? ParcelCost => Costs.Count == 0 ? null : new ParcelCost(Costs);
}

public class EventContentCollectionInfo(EventContentCollectionExcel row)
{
    public long Id { get; set; } = row.Id;
    public long GroupId { get; set; } = row.GroupId;
    public long EventContentId { get; set; } = row.EventContentId;
    /// <summary>
    /// The three condition values are copied together and not judged here: whether the picture is
    /// unlocked depends on the player, whom this record doesn't know.
    /// </summary>
    public EventCollectionUnlockType UnlockConditionType { get; set; } = row.UnlockConditionType;
    public long UnlockConditionCount { get; set; } = row.UnlockConditionCount;
    public long UnlockConditionParameter { get; set; } = row.UnlockConditionParameter;
    public string ThumbResource { get; set; } = row.ThumbResource;
    public string FullResource { get; set; } = row.FullResource;
    /// <summary>
    /// Only the keys of the texts are kept, a number here and a string in SubNameLocalizeCodeId, so
    /// the two need different lookups.
    /// </summary>
    public uint LocalizeEtcId { get; set; } = row.LocalizeEtcId;
    public bool IsHorizon { get; set; } = row.IsHorizon;
    public bool IsObject { get; set; } = row.IsObject;
    public string EmblemResource { get; set; } = row.EmblemResource;
    public string SubNameLocalizeCodeId { get; set; } = row.SubNameLocalizeCodeId;
}
