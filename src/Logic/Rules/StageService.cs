/*
 * Answers questions about a stage from its content type, and from its row where the type is not
 * enough. Rules that test only ContentType also work for a StageUnionType made from a bare type;
 * those that read AsStageInfo, a dungeon row or Match throw InvalidOperationException for it. The
 * small predicates are building blocks for the larger rules, so widening IsCampaign or
 * IsEventCampaign also changes echelon types and other answers. Tables are reached through
 * DataManager, and no state is kept here.
 */
namespace Zorv.Rules;

/// <summary>What holds for a stage because of its kind.</summary>
public static partial class StageService
{
    /// <summary>
    /// Sub stages of campaign and event, tutorials and story stages are left out.
    /// </summary>
    public static bool HasStar(StageUnionType stage) =>
        stage.ContentType is ContentType.CampaignMainStage or ContentType.WeekDungeon or ContentType.EventContentMainStage
        or ContentType.EventContentMainGroundStage or ContentType.SchoolDungeon or ContentType.CampaignExtraStage;

    /// <summary>
    /// Adds three kinds without stars to those with them. Campaign and event sub stages are in
    /// neither group, so they cannot be replayed.
    /// </summary>
    public static bool IsReplayable(StageUnionType stage) => HasStar(stage)
        || stage.ContentType is ContentType.CampaignTutorialStage or ContentType.EventContentStoryStage or ContentType.StoryStrategyStage;

    /// <summary>
    /// For event stages the row's InstantClear decides, so a bare event type throws here while a
    /// bare campaign type gets an answer. Sub stages fall through to false.
    /// </summary>
    public static bool IsSweepableStage(StageUnionType stage) => stage.ContentType switch
    {
        ContentType.CampaignMainStage or ContentType.WeekDungeon or ContentType.SchoolDungeon or ContentType.CampaignExtraStage => true,
        ContentType.EventContentMainStage or ContentType.EventContentMainGroundStage or ContentType.EventContentStoryStage =>
            ((EventContentStageInfo)stage.AsStageInfo).InstantClear,
        _ => false,
    };

    /// <summary>
    /// Whether the player's own characters fight there; main stages of events have room for them beside the prescribed ones.
    /// </summary>
    public static bool MayContainEchelonFromUserCharacter(StageUnionType stage) =>
        !(IsCampaign(stage) || stage.ContentType == ContentType.EventContentMainGroundStage) || stage.AsStageInfo.FixedEchelonId == 0;

    /// <summary>
    /// Narrower than IsEventCampaign: sub and story stages of an event get no bonus.
    /// </summary>
    public static bool CanReceiveBonusRewards(StageUnionType stage) =>
        stage.ContentType is ContentType.EventContentMainStage or ContentType.EventContentMainGroundStage;

    /// <summary>
    /// Campaign stages count at any difficulty, event stages only when Hard. The or belongs to the
    /// pattern and is read before the &amp;&amp;, so the difficulty test covers all three event
    /// kinds: a Normal event main stage gives false, a Hard one true.
    /// </summary>
    public static bool NeedIncreaseTotalClearCampaignStageCountAchievement(StageUnionType stage) => IsCampaign(stage)
        || (stage.ContentType is ContentType.EventContentMainStage or ContentType.EventContentSubStage
            or ContentType.EventContentMainGroundStage
            && stage.AsStageInfo.StageDifficulty == StageDifficulty.Hard);

    /// <summary>
    /// Decides more than a name: IsStageDeprecated uses it to choose the campaign table, and
    /// GetEchelonType to choose Adventure.
    /// </summary>
    public static bool IsCampaign(StageUnionType stage) =>
        stage.ContentType is ContentType.CampaignMainStage or ContentType.CampaignSubStage
        or ContentType.CampaignTutorialStage or ContentType.CampaignExtraStage;

    /// <summary>
    /// Includes story stages, which several rules with their own event lists leave out.
    /// </summary>
    public static bool IsEventCampaign(StageUnionType stage) =>
        stage.ContentType is ContentType.EventContentMainStage or ContentType.EventContentSubStage
        or ContentType.EventContentMainGroundStage or ContentType.EventContentStoryStage;

    public static bool IsCampaignOrEventCampaign(StageUnionType stage) => IsCampaign(stage) || IsEventCampaign(stage);

    public static bool IsStoryStrategyStage(StageUnionType stage) => stage.ContentType == ContentType.StoryStrategyStage;

    public static bool IsConquest(StageUnionType stage) => stage.ContentType == ContentType.Conquest;

    /// <summary>
    /// A WeekDungeonExcel row reports WeekDungeon even for a chaser, so Chaser matches when only
    /// the content type is at hand, as with a save.
    /// </summary>
    public static bool IsWeekDungeon(StageUnionType stage) => stage.ContentType is ContentType.WeekDungeon or ContentType.Chaser;

    public static bool IsSchoolDungeon(StageUnionType stage) => stage.ContentType == ContentType.SchoolDungeon;

    /// <summary>
    /// Ground stages of events are not among them, although they share many other rules with event
    /// main stages.
    /// </summary>
    public static bool HasHexaTileMap(StageUnionType stage) =>
        stage.ContentType is ContentType.CampaignMainStage or ContentType.EventContentMainStage or ContentType.StoryStrategyStage;

    /// <summary>
    /// The two guarded arms come first and take whole groups, so a campaign extra stage gives
    /// Adventure and an event story stage EventContent. Dungeon kinds need their row, because the
    /// echelon type depends on the dungeon within the kind.
    /// </summary>
    public static EchelonType GetEchelonType(StageUnionType stage) => stage.ContentType switch
    {
        _ when IsEventCampaign(stage) => EchelonType.EventContent,
        _ when IsCampaign(stage) => EchelonType.Adventure,
        ContentType.StoryStrategyStage => EchelonType.StoryStrategyStage,
        ContentType.Conquest => EchelonType.Conquest,
        ContentType.WeekDungeon or ContentType.Chaser =>
            WeekDungeonData.GetEchelonTypeForWeekDungeonType(stage.AsWeekDungeonExcel.WeekDungeonType),
        ContentType.SchoolDungeon => SchoolDungeonData.GetEchelonTypeForSchoolDungeonStage(stage.AsSchoolDungonExcel),
        var type => throw new NotSupportedException($"No team fights stages of {type}."),
    };

    /// <summary>
    /// Lock and condition are returned together so that they stay matched. A type not listed gets
    /// None for both, which is an answer and not an error.
    /// </summary>
    public static (ContentLockType Lock, OpenConditionContent Condition) GetLockTypeAndOpenCondition(WeekDungeonType weekDungeonType) =>
        weekDungeonType switch
        {
            WeekDungeonType.ChaserA or WeekDungeonType.ChaserB or WeekDungeonType.ChaserC =>
                (ContentLockType.WeekDungeon_Chase, OpenConditionContent.WeekDungeon_Chase),
            WeekDungeonType.FindGift or WeekDungeonType.Blood => (ContentLockType.WeekDungeon, OpenConditionContent.WeekDungeon),
            _ => (ContentLockType.None, OpenConditionContent.None),
        };

    /// <summary>
    /// The kind picks the pair, but weekly dungeons pass on to the overload above, which tells
    /// chasers from the rest by the row.
    /// </summary>
    public static (ContentLockType Lock, OpenConditionContent Condition) GetLockTypeAndOpenCondition(StageUnionType stage)
    {
        switch (stage.ContentType)
        {
            case ContentType.CampaignMainStage:
                return (ContentLockType.Campaign, OpenConditionContent.Campaign);
            // Throws instead of returning None, so that a caller cannot take a sub stage for one
            // without a lock.
            case ContentType.CampaignSubStage or ContentType.EventContentSubStage:
                throw new NotSupportedException("Sub stages open with the stages around them.");
            case ContentType.WeekDungeon:
                return GetLockTypeAndOpenCondition(stage.AsWeekDungeonExcel.WeekDungeonType);
            // The lock differs from event to event and is read from its Stage season; the
            // condition is the same for all. An event without such a season is treated as broken
            // data.
            case ContentType.EventContentMainStage or ContentType.EventContentMainGroundStage:
                var eventContentId = ((EventContentStageInfo)stage.AsStageInfo).EventContentId;
                return DataManager.Need<EventContentData>().TryGetSeasonInfo(eventContentId, EventContentType.Stage, out var season)
                    ? (season.ContentLockType, OpenConditionContent.EventContent)
                    : throw new DataException($"The event {eventContentId} has no season of stages.");
            // School dungeons, conquest, story, tutorial and extra stages end here.
            default:
                return (ContentLockType.None, OpenConditionContent.None);
        }
    }

    /// <summary>Dungeons without dates are always open.</summary>
    public static bool IsFarmingDungeonOpen(StageUnionType stage, DateTime serverTime)
    {
        // Fetched before the kind is tested, so the table is needed for every stage passed in.
        var dates = DataManager.Need<FarmingDungeonData>();
        FarmingDungeonLocationManageExcelData? location = null;
        // Dates belong to a dungeon type, not to a single stage, so stages of one type open and
        // close together.
        if (IsWeekDungeon(stage))
            dates.TryGetValue(stage.AsWeekDungeonExcel.WeekDungeonType, out location);
        else if (IsSchoolDungeon(stage))
            dates.TryGetValue(stage.AsSchoolDungonExcel.DungeonType, out location);
        // A stage that is neither kind of dungeon also leaves location null and counts as open.
        return location?.IsOpen(serverTime) ?? true;
    }

    /// <summary>
    /// One reader for each kind of row, in the order Match expects them.
    /// </summary>
    public static long GetGroundId(StageUnionType stage) =>
        stage.Match(static info => info.GroundId, static row => row.GroundId, static row => row.GroundId, static row => row.GroundId);

    /// <summary>
    /// The campaign table is asked first, and its answer is final even when false. Only an id it
    /// does not know goes on to the event table, and an id in neither counts as not deprecated.
    /// </summary>
    public static bool IsStageDeprecated(CampaignStageHistoryDB historyDB) =>
        DataManager.Need<CampaignData>().GetStageInfo(historyDB.StageUniqueId)?.IsDeprecated
        ?? (DataManager.Need<EventContentData>().TryGetStageInfo(historyDB.StageUniqueId, out var stage) && stage.IsDeprecated);

    /// <summary>
    /// Unlike the history overload, this one knows the content type and uses it to choose the path.
    /// </summary>
    public static bool IsStageDeprecated(ContentSaveDB saveDB)
    {
        // A campaign stage no longer in the table is reported as not deprecated.
        if (IsCampaign(saveDB.ContentType))
            return DataManager.Need<CampaignData>().GetStageInfo(saveDB.StageUniqueId)?.IsDeprecated ?? false;
        // Other contents are not looked up: the whole || is the condition, so Chaser and contents
        // with a save type give false and the rest throw. Chaser passes without asking for a save
        // type.
        return saveDB.ContentType == ContentType.Chaser || GetSaveDBType(saveDB.ContentType) != null ? false
            : throw new NotSupportedException($"Stages of {saveDB.ContentType} are not saved.");
    }

    /// <summary>None for a content whose stages are not saved.</summary>
    public static Type? GetSaveDBType(StageUnionType stage) => ContentSaveConverter.RecordOf(stage.ContentType);

    /// <summary>The save of a stage that is one battle; null for the others.</summary>
    public static ContentSaveDB? CreateGroundOnlyStageContentSaveDB(StageUnionType stage, long accountId, long lastEnterStageEchelonNumber,
        DateTime serverTime) => stage.ContentType switch
        {
            ContentType.CampaignSubStage =>
                ContentSaveDBFactory.CreateCampaignSub(accountId, stage.AsStageInfo.UniqueId, lastEnterStageEchelonNumber, serverTime),
            ContentType.EventContentSubStage =>
                ContentSaveDBFactory.CreateEventSub(accountId, stage.AsStageInfo.UniqueId, lastEnterStageEchelonNumber, serverTime),
            ContentType.CampaignTutorialStage => ContentSaveDBFactory.CreateCampaignTutorial(accountId, stage.AsStageInfo.UniqueId, serverTime),
            ContentType.EventContentMainGroundStage =>
                ContentSaveDBFactory.CreateEventMainGround(accountId, stage.AsStageInfo.UniqueId, lastEnterStageEchelonNumber, serverTime),
            ContentType.CampaignExtraStage =>
                ContentSaveDBFactory.CreateCampaignExtra(accountId, stage.AsStageInfo.UniqueId, lastEnterStageEchelonNumber, serverTime),
            _ => null,
        };
}
