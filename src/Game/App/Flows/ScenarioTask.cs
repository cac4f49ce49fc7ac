namespace Zorv.App;

/// <summary>Plays stories. None can be played so far: whoever needs one to go on, goes on at once.</summary>
public sealed class ScenarioTask : ITask
{
    /// <summary>What is only told in passing waits until it can be.</summary>
    public static bool CanPlay => false;

    /// <summary>Whether the music from before goes on after the story.</summary>
    public bool ResumeBGM { get; set; } = true;

    public void Initialize()
    {
    }

    public void Release()
    {
    }

    public void StartContentsScenario(ContentsScenarioExcel row, Action? finish, bool unloadOnRelease) =>
        StartScenarioGroupContinuous(row.GetScenarioGroupIdArray(), finish, 0, unloadOnRelease);

    public void StartScenarioGroupContinuous(long[] groupIds, Action? finish, int index, bool unloadOnRelease) => finish?.Invoke();
}
