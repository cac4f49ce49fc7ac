using System.Numerics;
using Zorv.MinigameShooting;
using Character = Zorv.MinigameShooting.Character;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests;

/// <summary>
/// A player without a plan: walks away from the nearest danger, stands and shoots when it is safe, and takes any upgrade.
/// </summary>
internal sealed class StreetWalker(World world, int seed)
{
    private const float Danger = 2.2f, Frame = 1 / 30f;

    private readonly Random random = new(seed);
    private readonly List<Vector3> path = [];
    private float rest;

    /// <summary>Null when there was nothing to play.</summary>
    public MGSManager? Play(long student, long stage)
    {
        var run = MGSManager.Instance;
        run.Random = new PseudoRandom(seed);
        run.Prepare(MGSManager.CreateSetting(82203, student, stage));
        run.GeasChoice = chosen =>
        {
            var offer = run.GetGeasOffer(3);
            run.Player?.AddGeas(offer[random.Next(offer.Length)].UniqueId);
            chosen();
        };
        var loading = run.StartRoutine(run.CoLoadGround());
        if (!world.Until(() => loading!.IsDone) || !run.CanStart)
            return null;
        run.Begin();
        for (var frames = 0; !run.IsEnded && frames < 400 / Frame; frames++)
        {
            Steer(run);
            world.Frames(1, Frame);
            while (AssetLoader.IsBusy)
                world.Frames(1, 0);
        }
        return run;
    }

    private void Steer(MGSManager run)
    {
        if (run.Player is not Character player || run.CurSection is not Section street)
            return;
        var here = player.Transform.Position;
        if (street.EndPoints.Find(static exit => exit.Activated) is EndPoint exit)
        {
            Navigation.FindPath(here, exit.Transform.Position, path, player.Agent.Radius);
            Go(run, (path.Count > 1 ? path[1] : exit.Transform.Position) - here);
            return;
        }
        rest -= Frame;
        var near = street.Enemies.Select(static enemy => enemy.Transform.Position)
            .Concat(street.Projectiles.Where(static shot => !shot.Character.IsPlayer).Select(static shot => shot.Transform.Position))
            .Select(place => (here - place) with { Y = 0 }).OrderBy(static way => way.Length()).FirstOrDefault(new Vector3(99));
        // Hands need a moment for the next decision.
        if (rest > 0)
            return;
        rest = 0.25f;
        if (near.Length() > Danger)
        {
            run.Stick.Steer(default);
            return;
        }
        // Aside rather than into a wall.
        var ways = Enumerable.Range(0, 8).Select(i => new Vector3(MathF.Sin(i * MathF.PI / 4), 0, MathF.Cos(i * MathF.PI / 4)))
            .Where(way => Navigation.Sample(here + way, 0.2f, out _, player.Agent.Radius)).ToList();
        Go(run, ways.Count == 0 ? near : ways.MaxBy(way => Vector3.Dot(way, near / near.Length()) + random.NextSingle() * 0.5f));
    }

    private static void Go(MGSManager run, Vector3 way) => run.Stick.Steer(Vector2.Normalize(new Vector2(way.X, way.Z)));
}
