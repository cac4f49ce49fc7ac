/*
 * Drives a run of the shooter frame by frame: it prepares the shared manager, loads the ground,
 * begins, and lets a StreetPlayer steer until the end. Upgrade offers are answered by a callback,
 * which has to call `chosen` for the run to go on.
 */
using Zorv.MinigameShooting;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests;

/// <summary>Plays whole runs without a screen. The first upgrades are those that are `wanted`, the others any.</summary>
internal sealed class StreetWalker(World world, int seed, params long[] wanted)
{
    private const float Frame = 1 / 30f;

    private readonly StreetPlayer player = new(seed);

    /// <summary>Null when there was nothing to play.</summary>
    public MGSManager? Play(long student, long stage)
    {
        var run = MGSManager.Instance;
        run.Random = new PseudoRandom(seed);
        run.Prepare(MGSManager.CreateSetting(82203, student, stage));
        run.GeasChoice = chosen =>
        {
            var choice = player.Choose(run.GetGeasOffer(3)).UniqueId;
            // The number of upgrades taken so far is the index into `wanted`; when that list is
            // used up, the player's own choice counts.
            run.Player?.AddGeas(run.Summary.GeasIds.Count < wanted.Length ? wanted[run.Summary.GeasIds.Count] : choice);
            chosen();
        };
        var loading = run.StartRoutine(run.CoLoadGround());
        if (!world.Until(() => loading!.IsDone) || !run.CanStart)
            return null;
        run.Begin();
        // A run that doesn't end is given up after 400 seconds of game time and returned as it is,
        // so callers look at IsEnded.
        for (var frames = 0; !run.IsEnded && frames < 400 / Frame; frames++)
        {
            player.Steer(run, Frame);
            world.Frames(1, Frame);
            // Frames of no length let assets arrive without game time passing, so loading speed
            // can't change the outcome.
            while (AssetLoader.IsBusy)
                world.Frames(1, 0);
        }
        return run;
    }
}
