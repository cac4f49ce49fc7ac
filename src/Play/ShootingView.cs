/*
 * Registers one shot for each difficulty, with an action that starts the run and a condition that
 * holds once the game has started. The action also attaches Hands to the run's scene, whose Update
 * then steers the player every frame and whose Choose answers when a geas is offered.
 */
using Zorv.Engine;
using Zorv.MinigameShooting;
using Zorv.Ui;

namespace Zorv.Play;

/// <summary>Runs of the section shooter that play themselves: "Shooting_Normal" and "Shooting_Hard".</summary>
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
                MGSManager.Instance.SceneObject.AddComponent<Hands>();
            }, static () => MGSManager.IsAlive && MGSManager.Instance.GameStart);
    }

    private sealed class Hands : Behaviour
    {
        private readonly StreetPlayer player = new(1);

        protected override void Update()
        {
            var run = MGSManager.Instance;
            // Stands outside the check of GameStart, so that a choice can be answered before the
            // start.
            run.GeasChoice = Choose;
            if (run.GameStart)
                player.Steer(run, Time.Delta);
        }

        private void Choose(Action chosen)
        {
            MGSManager.Instance.Player?.AddGeas(player.Choose(MGSManager.Instance.GetGeasOffer(3)).UniqueId);
            chosen();
        }
    }
}
