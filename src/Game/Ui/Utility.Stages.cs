/*
 * Finds the action points that entering a stage takes. The two public overloads, one by content
 * type and one by battle type, only choose which kind of stage is asked for; a helper for that
 * kind returns the stage's entry costs as a sequence, and Find picks the action points out of it.
 * A kind that isn't listed, a stage without data and a stage paid in something else all end alike:
 * false, with a cost of 0.
 */
namespace Zorv.Ui;

/// <summary>How many action points a stage takes. Stages that are paid otherwise have no such cost.</summary>
public static partial class Utility
{
    /// <summary>
    /// The key holds a type and an id, so another kind of parcel with the same id doesn't match.
    /// </summary>
    private static readonly ParcelKeyPair ActionPoint = new(ParcelType.Currency, (long)CurrencyTypes.ActionPoint);

    public static bool TryGetStageEnterAp(ContentType contentType, long stageId, out long cost) => Find(contentType switch
    {
        ContentType.CampaignMainStage or ContentType.CampaignSubStage or ContentType.CampaignTutorialStage
            or ContentType.CampaignExtraStage => CampaignCost(stageId),
        ContentType.WeekDungeon => WeekDungeonCost(stageId),
        ContentType.EventContentMainStage or ContentType.EventContentSubStage or ContentType.EventContentMainGroundStage =>
            EventCost(stageId),
        ContentType.SchoolDungeon => SchoolDungeonCost(stageId),
        ContentType.Conquest => ConquestCost(stageId),
        _ => [],
    }, out cost);

    public static bool TryGetStageEnterAp(BattleTypes battleType, long stageId, out long cost) => Find(battleType switch
    {
        BattleTypes.Adventure or BattleTypes.TutorialAdventure => CampaignCost(stageId),
        BattleTypes.WeekDungeonBlood or BattleTypes.WeekDungeonFindGift => WeekDungeonCost(stageId),
        BattleTypes.EventContent => EventCost(stageId),
        BattleTypes.SchoolDungeonA or BattleTypes.SchoolDungeonB or BattleTypes.SchoolDungeonC => SchoolDungeonCost(stageId),
        BattleTypes.Conquest => ConquestCost(stageId),
        _ => [],
    }, out cost);

    private static bool Find(IEnumerable<ParcelInfo?> costs, out long cost)
    {
        // Null entries never equal the key and are passed over. Of several action point entries
        // only the first counts; they aren't added up.
        var found = costs.FirstOrDefault(static parcel => parcel?.Key == ActionPoint);
        cost = found?.Amount ?? 0;
        return found != null;
    }

    /// <summary>
    /// A stage that isn't found gives one null entry instead of an empty sequence, which is why the
    /// helpers' element type is nullable.
    /// </summary>
    private static IEnumerable<ParcelInfo?> CampaignCost(long stageId) =>
        [DataManager.Need<CampaignData>().GetStageInfo(stageId)?.EnterParcelInfo];

    private static IEnumerable<ParcelInfo?> WeekDungeonCost(long stageId) =>
        DataManager.Need<WeekDungeonData>().TryGetEnterCost(stageId, out var costs) ? costs ?? [] : [];

    private static IEnumerable<ParcelInfo?> EventCost(long stageId) =>
        DataManager.Need<EventContentData>().TryGetStageInfo(stageId, out var stage) ? [stage.EnterParcelInfo] : [];

    private static IEnumerable<ParcelInfo?> SchoolDungeonCost(long stageId) =>
        DataManager.Need<SchoolDungeonData>().TryGetEnterCost(stageId, out var costs) ? costs : [];

    private static IEnumerable<ParcelInfo?> ConquestCost(long stageId) =>
        DataManager.Need<ConquestData>().TryGetUnitExcel(stageId, out var unit)
        ? [new ParcelInfo(unit.StageEnterCostType, unit.StageEnterCostId, unit.StageEnterCostAmount)] : [];
}
