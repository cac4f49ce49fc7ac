/*
 * Adds the battle's data files to the list of reads and empties their repositories again. Calling
 * a Read starts one load and returns a check, which gives true once the data is there. A
 * repository added to one method belongs in the other too.
 */
namespace Zorv.App;

public sealed partial class GameMain
{
    static partial void AddBattleFiles(List<(float Share, Func<Func<bool>> Read)> files)
    {
        files.Add((0.5f, static () =>
        {
            NewSkillDataRepository.Instance.Load("");
            // Nothing is left to wait for once Load has returned.
            return static () => true;
        }));
        files.Add((0.05f, static () => Read(VisualEffectDataRepository.Instance, "SkillVisualEffectData.json")));
        files.Add((0.4f, static () => Read(LogicEffectDataRepository.Instance, "LogicEffectData.json")));
        files.Add((0, static () => Read(GroundObstacleDataRepository.Instance, "ObstacleData.json")));
    }

    /// A worker that failed ends the wait with its error.
    private static Func<bool> Read<TKey, TValue>(JsonDataRepository<TKey, TValue> repository, string file) where TKey : notnull where TValue : class
    {
        repository.Load(file);
        // Success is looked at first; false means that the load is still going on.
        return () => repository.IsLoaded || (repository.Failure is { } failure ? throw new DataException($"The battle data in {file} can't be read.", failure) : false);
    }

    static partial void ClearBattleFiles()
    {
        NewSkillDataRepository.Instance.Clear();
        VisualEffectDataRepository.Instance.Clear();
        LogicEffectDataRepository.Instance.Clear();
        GroundObstacleDataRepository.Instance.Clear();
    }
}
