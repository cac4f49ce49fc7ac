namespace Zorv.Screens;

/// <summary>How the flood stands on a season's land, and what of it the player has seen.</summary>
public sealed class ConquestFlood(EventContentSeasonInfo season)
{
    private static ConquestContentObject Conquest => ZorvAccount.Instance.ConquestContentObject;

    private static ConquestSaveDataDict Seasons => ClientSaveDataRepository.Instance.Get<ConquestSaveDataDict>();

    private ConquestSaveData Seen => Seasons.GetConquestMainstorySaveDataByEventContentId(season.EventContentId);

    // As the map shows it.

    public StepState StateOf(int step) => ConquestService.GetStepState(season, step,
        Conquest.GetConquestSummary(season.EventContentId)?.ConquestStepSummaryDict?.GetValueOrDefault(step),
        Conquest.ConquestInfoDB?.CumulatedConditionValue ?? 0);

    /// <summary>Single tiles of a step that the flood has.</summary>
    public static bool IsErodedInPart(int step) => Conquest.ConquestObjectDBs?.Exists(thing => thing is ConquestErosionDB { IsAlive: true }
        && Conquest.MapDataContainer?.GetStep(StageDifficulty.Normal, thing.TileUniqueId) == step) == true;

    /// <summary>The flood of the whole step, on seasons and steps that know one.</summary>
    public ConquestErosionExcelData? WholeFloodOf(int step) =>
        DataManager.Need<ConquestData>().TryGetMassErosionExcelByEventContentId(season.EventContentId, out var floods)
            ? floods.MassErosionDataByPhase.GetValueOrDefault(step) : null;

    // What the player knows of it.

    /// <summary>Something that the player hasn't looked up since.</summary>
    public bool HasNews(int step)
    {
        var (state, seen) = (StateOf(step), Seen);
        return (state != StepState.Complete && state != seen.StepToStateDict!.GetValueOrDefault(step))
            || (state != StepState.Eroding && IsErodedInPart(step) != seen.StepToIndividualErosion!.GetValueOrDefault(step));
    }

    public void NoteSeen(int step, StepState state, bool isInPart)
    {
        Seen.StepToStateDict![step] = state;
        Seen.StepToIndividualErosion![step] = isInPart;
        Seasons.Save();
    }

    /// <summary>Waves that weren't shown yet, by step.</summary>
    public List<ConquestSaveData.ErosionToPlay> Waves => Seen.ErosionToPlayList ??= [];

    public void SaveWaves(IEnumerable<(int Step, DateTime CreateDate)> waves)
    {
        Seen.ErosionToPlayList = [.. waves.Select(static wave => new ConquestSaveData.ErosionToPlay { Step = wave.Step, CreateDate = wave.CreateDate })];
        Seasons.Save();
    }

    public void RemoveWave(ConquestSaveData.ErosionToPlay wave)
    {
        Seen.ErosionToPlayList?.Remove(wave);
        Seasons.Save();
    }
}
