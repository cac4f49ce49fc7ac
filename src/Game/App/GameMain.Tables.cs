/*
 * Fills the tables and battle data repositories in a coroutine whose yielded values carry meaning:
 * a text is progress, null is a wait for a worker. CoInitialize relies on this: it runs the
 * routine up to the first null, does steps that need the tables alone, then drains the rest.
 * InitDataManagerSync drains the same routine without frames, while InitInBuildDataManager empties
 * the repositories and loads just the built-in texts.
 */
using System.Collections;

namespace Zorv.App;

public sealed partial class GameMain
{
    private static string Progress(float percent) => $"Data Initialize...{Truncate.ToInt32(percent)}%";

    /// <summary>Loads all tables and battle data; yields progress texts. Any fault ends it.</summary>
    public static IEnumerator CoInitDataManager(bool isHexaMapEditor)
    {
        if (!isHexaMapEditor)
        {
            // A server name without a known group ends the load here, before any table is read.
            var name = GameConfig.Instance.FindLastServer();
            var group = ServerInfoDataRepository.Instance.GetConfig(name, Entry.Version);
            SharedConfiguration.Holder.Load(group?.IsProductionAddressables
                ?? throw new InvalidOperationException($"'(ServerInfoConnectionGroupData){name}'.IsProductionAddressables not found"));
        }
        BattleDefinitions.LoadShared();
        var complete = 1f;
        yield return Progress(0);
        foreach (var load in GameTables.Loaders)
        {
            load();
            yield return Progress(complete++);
        }
        DataManager.DataPreprocessing();
        yield return Progress(complete++);
        GroundModuleRepository.Instance.Load("");
        // Each loader counts one percent, and the remainder is shared out by weight. With 40
        // loaders the loop ends at 40, preprocessing shows 41 and complete is 42, which leaves 58;
        // the shares 29, 2 and 23 then give 71, 73 and 96 before the final 100.
        var leftRate = 100 - complete;
        yield return Progress(complete);
        NewSkillDataRepository.Instance.Load("");
        yield return Progress(complete += Truncate.ToInt32(leftRate * 0.5f));
        foreach (var wait in Await(VisualEffectDataRepository.Instance))
            yield return wait;
        yield return Progress(complete += Truncate.ToInt32(leftRate * 0.05f));
        foreach (var wait in Await(LogicEffectDataRepository.Instance))
            yield return wait;
        yield return Progress(complete += Truncate.ToInt32(leftRate * 0.4f));
        foreach (var wait in Await(GroundObstacleDataRepository.Instance))
            yield return wait;
        if (ValidateData)
            DataManager.ValidateExcel();
        yield return Progress(100);
        DataManager.ClearFlatTableObject();
        TableService.ClearCache();
    }

    /// <summary>A frame at a time; a worker that failed ends the wait with its error.</summary>
    private static IEnumerable<object?> Await<TKey, TValue>(JsonDataRepository<TKey, TValue> repository) where TKey : notnull where TValue : class
    {
        while (!repository.IsLoaded)
        {
            // Checked on every round, since a worker that failed would otherwise leave this loop
            // waiting for ever.
            if (repository.Failure is Exception failure)
                throw new DataException($"The battle data in {repository.FileName} can't be read.", failure);
            yield return null;
        }
    }

    /// <summary>Without frames in between, for tools.</summary>
    public static void InitDataManagerSync(bool isHexaMapEditor)
    {
        // The sleep gives the workers time whenever the routine only waits; progress texts are
        // passed over without one.
        for (var load = CoInitDataManager(isHexaMapEditor); load.MoveNext();)
            if (load.Current == null)
                Thread.Sleep(1);
    }

    /// <summary>The texts delivered with the application: messages need them before anything was downloaded.</summary>
    public static void InitInBuildDataManager()
    {
        DataManager.Initialize();
        ClearRepository();
        DataManager.LoadDataFromAsset<LocalizeInBuildData>();
    }

    public static void ClearRepository()
    {
        // These are the repositories that CoInitDataManager loads or waits for; a new one belongs
        // in both places.
        GroundModuleRepository.Instance.Clear();
        NewSkillDataRepository.Instance.Clear();
        VisualEffectDataRepository.Instance.Clear();
        LogicEffectDataRepository.Instance.Clear();
        GroundObstacleDataRepository.Instance.Clear();
    }
}
