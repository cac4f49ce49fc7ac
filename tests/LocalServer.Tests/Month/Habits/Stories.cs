namespace Zorv.LocalServer.Tests;

/// <summary>Episodes that can be watched, when the fights are over and there is time to read.</summary>
internal sealed class Stories : Habit
{
    private const int SecondsForEpisode = 60;

    public override void SpendPoints(long points)
    {
        foreach (var episode in DataManager.GetTable<ScenarioModeExcelTable>().Rows().Where(static row => row.GroundId == 0))
            if (Player.HasTime && !Account.ScenarioHistory.Cleared(episode.ModeId) && Account.CanWatchScenarioMode(episode))
            {
                Player.Pass(SecondsForEpisode);
                Player.Do<ScenarioClearNetworkTask>(task => task.Id = episode.ModeId);
            }
    }
}
