namespace Zorv.Screens;

/// <summary>The goals of the stage of songs.</summary>
public sealed class UIMinigameRhythmMission : UIMinigameMission
{
    protected override EventContentType Place => EventContentType.MiniGameRhythmMission;

    /// <summary>What never ends has no days to count.</summary>
    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (seasonInfo == null)
            return;
        remainDateLabel.Transform.Parent?.SceneObject.SetActive(seasonInfo.CloseTime - ServerClock.Now < TimeSpan.FromDays(366));
    }

    public override void SampleLoading() => Sample(RhythmSample.Season);
}
