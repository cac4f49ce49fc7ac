namespace Zorv.Rules;

public enum StepState
{
    Default = 0,

    /// <summary>An erosion of the whole step is announced.</summary>
    StandBy = 1,
    Eroding = 2,
    Complete = 3,
}

// How far a step is.
public static partial class ConquestService
{
    /// <summary>Days and the points spent so far decide over the erosion of a whole step.</summary>
    public static StepState GetStepState(EventContentSeasonInfo seasonInfo, int step, ConquestStepSummary? summary, long cumulatedValue)
    {
        var data = DataManager.Need<ConquestData>();
        var whenTaken = summary != null && summary.ConqueredTileCount == summary.AllTileCount ? StepState.Complete : StepState.Default;
        if (summary != null && data.TryGetConquestEventExcel(seasonInfo.EventContentId, out var row) && row.MainStoryEventContentId == 0)
            return whenTaken;
        if (!data.TryGetMassErosionExcelByEventContentId(seasonInfo.EventContentId, out var erosions))
            return StepState.Default;
        if (!erosions.MassErosionDataByPhase.TryGetValue(step, out var erosion))
            return whenTaken;
        if (summary is { IsErosionPhaseStart: true, HasPhaseComplete: true })
            return StepState.Complete;
        var days = (Player.Current.Time - TimeService.GetLastRefreshDate(seasonInfo.OpenTime)).Days;
        return IsReached(erosion.OpenConditions, days, cumulatedValue) ? StepState.Eroding
            : IsReached(erosion.AlarmConditions, days, cumulatedValue) ? StepState.StandBy : StepState.Default;
    }

    /// <summary>A condition that isn't there asks for nothing.</summary>
    public static bool IsReached(List<ConquestCondition> conditions, int days, long cumulatedValue) =>
        days >= (conditions.OfType<ConquestDateOffsetCondifion>().FirstOrDefault()?.DateOffset ?? 0)
        && cumulatedValue >= (conditions.OfType<ConquestParcelUseCondition>().FirstOrDefault()?.ConditionParcel.Amount ?? 0);

    public static ConquestStepSummary? CreateConquestStepSummary(long eventContentId, long step, long currentMaxStep,
        ConquestTileMap? tileMap, IEnumerable<ConquestTileDB>? tileDBs, IEnumerable<ConquestEventObjectDB>? eventObjectDBs)
    {
        var data = DataManager.Need<ConquestData>();
        if (tileMap == null || !data.TryGetConquestEventExcel(eventContentId, out var row))
            return null;
        var tiles = tileMap.conquestTileList.FindAll(tile => tile.Step == step);
        var records = tileDBs?.Select(static record => record.TileUniqueId).ToHashSet() ?? [];
        var taken = tiles.Where(tile => records.Contains(tile.TileUniqueId)).Select(static tile => tile.TileUniqueId).ToHashSet();
        var isOpen = currentMaxStep >= step;
        var summary = new ConquestStepSummary
        {
            ConqueredTileCount = taken.Count
                + (isOpen ? tiles.Count(static tile => tile.ConquestTileExcel.TileType == ConquestTileType.Start) : 0),
            AllTileCount = tiles.Count(static tile => tile.ConquestTileExcel.Playable),
            IsStepOpen = isOpen,
        };
        var erosions = row.UseErosion ? (eventObjectDBs ?? []).OfType<ConquestErosionDB>().ToList() : [];
        foreach (var phase in erosions.GroupBy(static erosion => erosion.ObjectId))
            if (data.TryGetErosionExcel(phase.Key, out var erosion) && erosion.ErosionType == ConquestErosionType.MassErosion
                && erosion.StepIndex == step)
            {
                summary.IsErosionPhaseStart = true;
                summary.HasPhaseComplete = !phase.Any(static record => record.IsAlive);
            }
        summary.ConqueredTileCount -= erosions.Where(static erosion => erosion.IsAlive).Select(static erosion => erosion.TileUniqueId)
            .Distinct().Count(taken.Contains);
        return summary;
    }

    /// <summary>Whether the items that open the next step are there.</summary>
    public static bool HasOpenStepItem(int currentStep, long eventContentId, StageDifficulty difficulty, IEnumerable<ItemDB>? itemDBs)
    {
        if (!DataManager.Need<ConquestData>().TryGetConquestMapExcel(eventContentId, difficulty, currentStep + 1, out var next))
            return false;
        return !next.TryGetStepOpenCondition<ConquestItemAcquireCondition>(out var conditions)
            || conditions.All(condition => HasOpenStepItem(condition, id => itemDBs?.FirstOrDefault(item => item.UniqueId == id)?.StackCount ?? 0));
    }

    /// <summary>One of them alone, by how much there is of an item.</summary>
    public static bool HasOpenStepItem(ConquestItemAcquireCondition itemAcquireCondition, Func<long, long> countOf) =>
        itemAcquireCondition.ConditionParcel is var parcel && parcel.Key.Type switch
        {
            ParcelType.None => true,
            ParcelType.Item => countOf(parcel.Key.Id) >= parcel.Amount,
            _ => throw new NotImplementedException($"Unexpected item type {parcel.Key.Type}"),
        };
}
