/*
 * Wraps one row, or none, together with its content type, so that a rule can take any kind of
 * stage as one parameter. Instances come from the implicit conversions, since the constructor is
 * private, or from Find, which picks the table by content type and converts the row found there.
 * Rules read ContentType first and then take the row through an As property or Match. Both throw
 * InvalidOperationException when only the type is known.
 */
namespace Zorv.Rules;

/// <summary>
/// A stage of any content, whichever table holds it, or only a content type. Every kind of row becomes one by itself, so a rule written
/// once is called with the row at hand.
/// </summary>
public sealed class StageUnionType
{
    /// <summary>
    /// Null when built from a bare ContentType; otherwise one of the four row types that Match
    /// handles.
    /// </summary>
    private readonly object? stage;
    /// <summary>
    /// Kept beside the row, because one row class can stand for several content types.
    /// </summary>
    private readonly ContentType contentType;

    private StageUnionType(object? stage, ContentType contentType)
    {
        this.stage = stage;
        this.contentType = contentType;
    }

    /// <summary>
    /// The one conversion that reads the type from the row, as campaign and event stages share this
    /// class. A null row therefore fails here at once.
    /// </summary>
    public static implicit operator StageUnionType(CampaignStageInfo stage) => new(stage, stage.ContentType);

    public static implicit operator StageUnionType(WeekDungeonExcel row) => new(row, ContentType.WeekDungeon);

    public static implicit operator StageUnionType(SchoolDungeonStageExcel row) => new(row, ContentType.SchoolDungeon);

    public static implicit operator StageUnionType(ConquestUnitExcel row) => new(row, ContentType.Conquest);

    /// <summary>
    /// Enough for rules that test only the type, such as StageService.IsCampaign.
    /// </summary>
    public static implicit operator StageUnionType(ContentType type) => new(null, type);

    /// <summary>Chasers are weekly dungeons once their row is known.</summary>
    public ContentType ContentType => contentType;

    /// <summary>
    /// Rules for event stages cast this further to EventContentStageInfo.
    /// </summary>
    public CampaignStageInfo AsStageInfo => As<CampaignStageInfo>();

    public WeekDungeonExcel AsWeekDungeonExcel => As<WeekDungeonExcel>();

    public SchoolDungeonStageExcel AsSchoolDungonExcel => As<SchoolDungeonStageExcel>();

    public ConquestUnitExcel AsConquestUnitExcel => As<ConquestUnitExcel>();

    /// <summary>
    /// Tests the row and not contentType, so a matching type without a row still throws.
    /// </summary>
    private T As<T>() => stage is T own ? own : throw new InvalidOperationException($"This stage of {contentType} is no {typeof(T).Name}.");

    /// <summary>
    /// Exactly one function runs, chosen by the class of the row. A further row type needs a
    /// conversion, a parameter and an arm here.
    /// </summary>
    public T Match<T>(Func<CampaignStageInfo, T> f0, Func<WeekDungeonExcel, T> f1, Func<SchoolDungeonStageExcel, T> f2,
        Func<ConquestUnitExcel, T> f3) => stage switch
        {
            CampaignStageInfo info => f0(info),
            WeekDungeonExcel row => f1(row),
            SchoolDungeonStageExcel row => f2(row),
            ConquestUnitExcel row => f3(row),
            _ => throw new InvalidOperationException($"Only the content type {contentType} is known of this stage."),
        };

    /// <summary>
    /// For callers that hold an id which must exist; Find is the variant that answers with null.
    /// </summary>
    public static StageUnionType FromStageUniqueId(ContentType contentType, long stageUniqueId) =>
        Find(contentType, stageUniqueId) ?? throw new NotSupportedException($"There is no stage {stageUniqueId} of {contentType}.");

    /// <summary>
    /// Null has two causes that the caller cannot tell apart: the id is not in the table, or the
    /// content type has no table here.
    /// </summary>
    internal static StageUnionType? Find(ContentType contentType, long stageUniqueId)
    {
        // The casts in the branches matter. Without them the conditional would take the row's
        // type, and a missing row would go through the conversion as null, giving an exception or
        // a wrapper around nothing instead of a plain null.
        switch (contentType)
        {
            // The table is chosen for the whole group and the result takes its type from the row,
            // so asking for a sub stage with the id of a main stage gives a main stage.
            case ContentType.CampaignMainStage or ContentType.CampaignSubStage or ContentType.CampaignTutorialStage
                or ContentType.CampaignExtraStage:
                return DataManager.Need<CampaignData>().GetStageInfo(stageUniqueId) is CampaignStageInfo campaignStage
                    ? (StageUnionType)campaignStage : null;
            case ContentType.EventContentMainStage or ContentType.EventContentSubStage or ContentType.EventContentMainGroundStage
                or ContentType.EventContentStoryStage:
                return DataManager.Need<EventContentData>().TryGetStageInfo(stageUniqueId, out var eventStage) ? (StageUnionType)eventStage
                    : null;
            // Both types share one table, and a stage found for Chaser comes back with ContentType
            // WeekDungeon.
            case ContentType.WeekDungeon or ContentType.Chaser:
                return DataManager.Need<WeekDungeonData>().TryGetDungeonExcel(stageUniqueId, out var weekDungeon)
                    ? (StageUnionType)weekDungeon : null;
            case ContentType.SchoolDungeon:
                return DataManager.Need<SchoolDungeonData>().TryGetDungeonExcel(stageUniqueId, out var schoolDungeon)
                    ? (StageUnionType)schoolDungeon : null;
            case ContentType.Conquest:
                return DataManager.Need<ConquestData>().TryGetUnitExcel(stageUniqueId, out var unit) ? (StageUnionType)unit : null;
            case ContentType.StoryStrategyStage:
                return DataManager.Need<ScenarioData>().TryGetStoryStrategyStageInfo(stageUniqueId, out var storyStage)
                    ? (StageUnionType)storyStage! : null;
            default:
                return null;
        }
    }
}
