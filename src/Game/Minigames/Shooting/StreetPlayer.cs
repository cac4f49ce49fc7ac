using System.Numerics;

namespace Zorv.MinigameShooting;

/// <summary>
/// A player without a plan, for pictures, measurements and tests: walks away from the nearest danger, stands and shoots when it is safe,
/// and takes any upgrade.
/// </summary>
public sealed class StreetPlayer(int seed)
{
    private const float Danger = 2.2f;

    /// <summary>Seconds that hands need for the next decision.</summary>
    private const float Thought = 0.25f;

    private readonly Random random = new(seed);
    private readonly List<Vector3> path = [];
    private float rest;

    public MiniGameShootingGeasExcel Choose(MiniGameShootingGeasExcel[] offer) => offer[random.Next(offer.Length)];

    /// <summary>Once a frame.</summary>
    public void Steer(MGSManager run, float seconds)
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
        rest -= seconds;
        if (rest > 0)
            return;
        rest = Thought;
        var near = street.Enemies.Select(static enemy => enemy.Transform.Position)
            .Concat(street.Projectiles.Where(static shot => !shot.Character.IsPlayer).Select(static shot => shot.Transform.Position))
            .Select(place => (here - place) with { Y = 0 }).OrderBy(static way => way.Length()).FirstOrDefault(new Vector3(99));
        if (near.Length() > Danger)
        {
            // Having stopped, she shoots once.
            rest = Math.Max(Thought, player.Stat.ShotTime.Seconds);
            run.Stick.Steer(default);
            return;
        }
        // Aside rather than into a wall.
        var ways = Enumerable.Range(0, 8).Select(static i => new Vector3(MathF.Sin(i * MathF.PI / 4), 0, MathF.Cos(i * MathF.PI / 4)))
            .Where(way => Navigation.Sample(here + way, 0.2f, out _, player.Agent.Radius)).ToList();
        Go(run, ways.Count == 0 ? near : ways.MaxBy(way => Vector3.Dot(way, near / near.Length()) + random.NextSingle() * 0.5f));
    }

    private static void Go(MGSManager run, Vector3 way) => run.Stick.Steer(Vector2.Normalize(new Vector2(way.X, way.Z)));
}
