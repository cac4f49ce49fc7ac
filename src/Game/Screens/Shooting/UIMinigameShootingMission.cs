/*
 * Sets the shared mission screen to shooting missions through Place, with the shooting season as
 * sample.
 */
namespace Zorv.Screens;

/// <summary>The goals of the streets.</summary>
public sealed class UIMinigameShootingMission : UIMinigameMission
{
    protected override EventContentType Place => EventContentType.MiniGameShootingMission;

    public override void SampleLoading() => Sample(ShootingSample.Season);
}
