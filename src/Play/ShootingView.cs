using Zorv.Engine;
using Zorv.MinigameShooting;
using Zorv.Ui;

namespace Zorv.Play;

/// <summary>Runs of the section shooter that begin by themselves: "Shooting_Normal" and "Shooting_Hard".</summary>
internal static class ShootingView
{
    private const long Season = 82201, Student = 1;

    public static void Register()
    {
        foreach (var (name, stage) in new[] { ("Normal", 822001L), ("Hard", 822002L) })
            Shots.Register("Shooting_" + name, () =>
            {
                ScreenShots.Begin();
                MGSManager.Instance.StartGame(MGSManager.CreateSetting(Season, Student, stage));
            }, static () => MGSManager.IsAlive && MGSManager.Instance.GameStart);
    }
}
