/*
 * Maps the kind of a stage to the reason written beside its parcels, with one method each for
 * entering, finishing and retreating. The three lists differ on purpose of content: a kind may
 * have a reason at one moment and none at another, and then NoReason supplies the exception.
 * Callers must therefore ask only when something is really booked. A new ContentType throws in all
 * three until it is given an arm.
 */
namespace Zorv.Rules;

/// <summary>Under which reason a stage's parcels are booked. Kinds that pay or give nothing at that moment have none.</summary>
public static partial class StageService
{
    /// <summary>
    /// Weekly and school dungeons have no arm here, so asking for their entry reason throws,
    /// although both have one for the result. Ground stages of events share the reason of event sub
    /// stages.
    /// </summary>
    public static ParcelChangeReason GetStageEnterParcelChangeReason(StageUnionType stage) => stage.ContentType switch
    {
        ContentType.CampaignMainStage => ParcelChangeReason.Adventure_EnterMainStage,
        ContentType.CampaignSubStage => ParcelChangeReason.Adventure_EnterSubStage,
        ContentType.CampaignTutorialStage => ParcelChangeReason.Adventure_TutorialStage,
        ContentType.CampaignExtraStage => ParcelChangeReason.Adventure_EnterExtraStage,
        ContentType.EventContentMainStage => ParcelChangeReason.EventContent_EnterMainStage,
        ContentType.EventContentSubStage or ContentType.EventContentMainGroundStage => ParcelChangeReason.EventContent_EnterSubStage,
        ContentType.EventContentStoryStage => ParcelChangeReason.EventContent_EnterStoryStage,
        ContentType.StoryStrategyStage => ParcelChangeReason.Scenario_EnterMainStage,
        _ => throw NoReason(stage),
    };

    /// <summary>
    /// The content type is enough except for school dungeons, where the row decides between the
    /// three schools. A StageUnionType made from the bare SchoolDungeon type fails in
    /// AsSchoolDungonExcel with InvalidOperationException, not with the NotSupportedException of
    /// NoReason.
    /// </summary>
    public static ParcelChangeReason GetStageResultParcelChangeReason(StageUnionType stage) => stage.ContentType switch
    {
        ContentType.CampaignMainStage => ParcelChangeReason.Adventure_MainStageBattleResult,
        ContentType.CampaignSubStage => ParcelChangeReason.Adventure_SubStageBattleResult,
        ContentType.CampaignTutorialStage => ParcelChangeReason.Adventure_TutorialStageBattleResult,
        ContentType.CampaignExtraStage => ParcelChangeReason.Adventure_ExtraStageBattleResult,
        ContentType.EventContentMainStage => ParcelChangeReason.EventContent_MainStageResult,
        ContentType.EventContentSubStage or ContentType.EventContentMainGroundStage => ParcelChangeReason.EventContent_SubStageResult,
        ContentType.EventContentStoryStage => ParcelChangeReason.EventContent_StoryStageResult,
        ContentType.StoryStrategyStage => ParcelChangeReason.Scenario_MainStageResult,
        ContentType.WeekDungeon or ContentType.Chaser => ParcelChangeReason.WeekDungeon_BattleResult,
        ContentType.SchoolDungeon => stage.AsSchoolDungonExcel.DungeonType switch
        {
            SchoolDungeonType.SchoolA => ParcelChangeReason.SchoolDungeon_SchoolAResult,
            SchoolDungeonType.SchoolB => ParcelChangeReason.SchoolDungeon_SchoolBResult,
            SchoolDungeonType.SchoolC => ParcelChangeReason.SchoolDungeon_SchoolCResult,
            _ => throw NoReason(stage),
        },
        _ => throw NoReason(stage),
    };

    /// <summary>
    /// The shortest list: campaign sub, tutorial and extra stages throw here, as do event story
    /// stages and school dungeons. The three event kinds listed share one reason, while entry and
    /// result tell main stages from sub stages.
    /// </summary>
    public static ParcelChangeReason GetStageRetreatParcelChangeReason(StageUnionType stage) => stage.ContentType switch
    {
        ContentType.CampaignMainStage => ParcelChangeReason.Adventure_Retreat,
        ContentType.WeekDungeon => ParcelChangeReason.WeekDungeon_Retreat,
        ContentType.EventContentMainStage or ContentType.EventContentSubStage or ContentType.EventContentMainGroundStage =>
            ParcelChangeReason.EventContent_Retreat,
        ContentType.StoryStrategyStage => ParcelChangeReason.Scenario_RetreatMainStage,
        _ => throw NoReason(stage),
    };

    /// <summary>
    /// Returns the exception so that the switch arms can throw it as an expression.
    /// </summary>
    private static NotSupportedException NoReason(StageUnionType stage) =>
        new($"Nothing is booked here for stages of {stage.ContentType}.");
}
