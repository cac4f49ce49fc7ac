/*
 * Computes the steering vectors for one body on flat ground. The basic forces build a wished-for
 * velocity out of MaxSpeed and return its difference from the present velocity; pursuit, evasion,
 * interposing, breakthrough and cohesion only choose a point and hand it to one of them. Wall and
 * obstacle avoidance, separation and alignment return a push from which no velocity is subtracted,
 * while EnforceNonPenetration returns nothing and moves the body itself. The wander target is the
 * only state kept between calls, so bodies that shared an instance would disturb each other's
 * stroll.
 */
namespace Zorv.Battles;

[Flags]
public enum SteeringTypes
{
    All = -1,
    None = 0,
    Seek = 1,
    Flee = 2,
    Forward = 4,
    Backward = 8,
    Wander = 16,
    Separation = 32,
    Alignment = 64,
    Cohesion = 128,
    AvoidObstacle = 256,
    AvoidWall = 512,
    Pursuit = 1024,
    Evade = 2048,
    Arrive = 4096,
    InterPose = 8192,
    Breakthrough = 16384,
    Stop = 32768,
}

/// <summary>
/// Forces that steer a body: towards, away from, around and along with others. Rounded, so that every device steers alike.
/// </summary>
public sealed class SteeringCalculator
{
    private const float WanderDistance = 5, WanderRadius = 3, WanderJitter = 2, FeelerLength = 2;

    private Vec2 wanderTarget = Vec2.Right;

    /// <summary>
    /// With MaxSpeed 4 and a target (3, 4) away, the wished velocity is (2.4, 3.2). On the target
    /// itself the result is Zero, which leaves the velocity as it is instead of braking.
    /// </summary>
    public static Vec2 Seek(Body2D self, Vec2 targetPos)
    {
        var to = MathHelper.Round(targetPos - self.Position2D);
        return MathHelper.MagnitudeEqual(to, 0) ? Vec2.Zero : MathHelper.Round(to.Normalized * self.MaxSpeed - self.Velocity);
    }

    public static Vec2 Seek(Body2D self, Vec2 targetPos, float boundary) =>
        MathHelper.MagnitudeGreater(MathHelper.Round(targetPos - self.Position2D), boundary) ? Seek(self, targetPos) : Vec2.Zero;

    public static Vec2 Flee(Body2D self, Vec2 targetPos)
    {
        var from = MathHelper.Round(self.Position2D - targetPos);
        // Right on the point there is no direction to flee in, so the body backs off against its
        // own Forward.
        var desired = MathHelper.MagnitudeEqual(from, 0) ? -self.Forward * self.MaxSpeed : from.Normalized * self.MaxSpeed;
        return MathHelper.Round(desired - self.Velocity);
    }

    public static Vec2 Flee(Body2D self, Vec2 target, float boundary)
    {
        var from = MathHelper.Round(self.Position2D - target);
        return !MathHelper.MagnitudeEqual(from, 0) && MathHelper.MagnitudeGreater(from, boundary) ? Vec2.Zero : Flee(self, target);
    }

    /// <summary>
    /// Slows in proportion inside the radius: with MaxSpeed 4 and radius 2, a target 0.5 away gives
    /// a wished speed of 1. OffsetPursuit and InterPose pass BodyRadius as the radius, so a body
    /// whose radius is zero throws there too.
    /// </summary>
    public static Vec2 Arrive(Body2D self, Vec2 targetPos, float slowingRadius)
    {
        if (slowingRadius == 0)
            throw new ArgumentException("There is no room to slow down.", nameof(slowingRadius));
        var way = targetPos - self.Position2D;
        var distance = way.Magnitude;
        var desired = way.Normalized * self.MaxSpeed;
        return MathHelper.Round((distance > slowingRadius ? desired : desired * (distance / slowingRadius)) - self.Velocity);
    }

    public static Vec2 Pursuit(Body2D self, Body2D target)
    {
        // The time to close the gap if both speeds add up: 10 apart with speeds 3 and 2 gives 2,
        // and the point sought is where the target will be by then.
        var ahead = (target.Position2D - self.Position2D).Magnitude / (self.MaxSpeed + target.CurrentSpeed);
        return Seek(self, target.Position2D + target.Velocity * ahead);
    }

    public static Vec2 Evade(Body2D self, Body2D target)
    {
        ArgumentNullException.ThrowIfNull(target);
        var ahead = MathHelper.RoundMagnitude(MathHelper.Round(target.Position2D - self.Position2D)) / (self.MaxSpeed
            + target.CurrentSpeed);
        return Flee(self, MathHelper.Round(target.Position2D + target.Velocity * ahead));
    }

    public static Vec2 OffsetPursuit(Body2D self, Body2D leader, Vec2 offset)
    {
        ArgumentNullException.ThrowIfNull(leader);
        var point = MathHelper.PointToWorldSpace(offset, leader.Position2D, leader.Right);
        var ahead = MathHelper.RoundMagnitude(MathHelper.Round(point - self.Position2D)) / (self.MaxSpeed + leader.CurrentSpeed);
        return Arrive(self, MathHelper.Round(point + leader.Velocity * ahead), self.BodyRadius);
    }

    public static Vec2 InterPose(Body2D self, Body2D entity01, Body2D entity02)
    {
        ArgumentNullException.ThrowIfNull(entity01);
        ArgumentNullException.ThrowIfNull(entity02);
        var middle = MathHelper.Round((entity01.Position2D + entity02.Position2D) * 0.5f);
        // The time to the middle of where the two stand now; both are then moved on by it, and the
        // middle of the new places is the goal.
        var time = MathHelper.Distance(self.Position2D, middle) / self.MaxSpeed;
        return Arrive(self, MathHelper.Round((entity01.Position2D + entity01.Velocity * time
            + (entity02.Position2D + entity02.Velocity * time)) * 0.5f), self.BodyRadius);
    }

    /// <summary>Strolls: a point wanders on a circle ahead of the body.</summary>
    public Vec2 Wander(Body2D self, IPseudoRandomService rand)
    {
        // Two draws per call, x before y: another number or order would shift the sequence for
        // everyone who draws from the same service.
        var x = MathHelper.Round(2 * rand.NextFloat() - 1);
        var y = MathHelper.Round(2 * rand.NextFloat() - 1);
        // Normalizing brings the jittered point back onto the circle of radius 3, so with the 5
        // added below its local x lies between 2 and 8.
        wanderTarget = (wanderTarget + new Vec2(x, y) * WanderJitter).Normalized * WanderRadius;
        return MathHelper.Round(MathHelper.PointToWorldSpace(wanderTarget + new Vec2(WanderDistance, 0), self.Position2D,
            self.Right) - self.Position2D);
    }

    public void ResetWander() => wanderTarget = Vec2.Right;

    /// <summary>Pushes the body out of those it stands deep inside of.</summary>
    public static void EnforceNonPenetration(Body2D self, IEnumerable<Body2D> heroes)
    {
        ArgumentNullException.ThrowIfNull(heroes);
        foreach (var other in heroes)
        {
            if (other == self)
                continue;
            var away = self.Position2D - other.Position2D;
            var reach = self.BodyRadius + other.BodyRadius;
            // Bodies almost on the same spot are passed over, since they give no direction to push
            // in.
            if (MathHelper.MagnitudeLess(away, 0.01f) || MathHelper.MagnitudeGreaterOrEqual(away, reach))
                continue;
            // Radii of 0.5 each and centres 0.5 apart overlap by 0.5, above the limit of 0.4, so
            // the body moves 0.55 and ends 1.05 away.
            var overlap = reach - away.Magnitude;
            if (MathHelper.AlmostGreaterOrEqual(overlap, reach * 0.4f))
                self.Warp(self.Position2D + away.Normalized * overlap * 1.1f);
        }
    }

    /// <summary>The first wall that the feeler meets decides.</summary>
    public static Vec2 AvoidWall(Body2D self, IEnumerable<LineSegment> walls)
    {
        ArgumentNullException.ThrowIfNull(walls);
        // With BodyRadius 0.5 the feeler is 2.5 long; a wall met head-on at 2 leaves 0.5 of it
        // beyond, and that is the length of the push.
        var feeler = new LineSegment(self.Position2D, self.Position2D + self.Forward * (self.BodyRadius + FeelerLength));
        foreach (var wall in walls)
            if (feeler.Intersects(wall, out var point))
                return MathHelper.Round(CalcInsideNormal(self, wall) * (feeler.Dest - point).Magnitude);
        return Vec2.Zero;
    }

    /// <summary>
    /// Of the two normals, takes the one on the body's side, by comparing the distances to a point
    /// one unit off the wall's centre either way.
    /// </summary>
    private static Vec2 CalcInsideNormal(Body2D self, LineSegment line)
    {
        var normal = MathHelper.PerpLeft(line.ToDest).Normalized;
        return MathHelper.AlmostLess(Vec2.SqrDistance(self.Position2D, line.Center + normal),
            Vec2.SqrDistance(self.Position2D, line.Center - normal)) ? normal : -normal;
    }

    public static Vec2 AvoidObstacles(Body2D self, IEnumerable<Circle> obstacles)
    {
        ArgumentNullException.ThrowIfNull(obstacles);
        if (MathHelper.AlmostEqual(self.MaxSpeed, 0))
            return Vec2.Zero;
        // Grows from one radius at rest to two at MaxSpeed.
        var sight = self.BodyRadius + self.BodyRadius * (self.CurrentSpeed / self.MaxSpeed);
        var around = new Circle(self.Position2D, sight);
        var nearest = float.MaxValue;
        Circle? closest = null;
        var local = Vec2.Zero;
        foreach (var obstacle in obstacles)
        {
            if (!around.Intersects(obstacle))
                continue;
            var center = MathHelper.PointToLocalSpace(obstacle.Center, self.Position2D, self.Right);
            var reach = self.BodyRadius + obstacle.Radius;
            // Drops centres with a negative local x and circles too far aside to be touched; the
            // latter also keeps the root below from going negative.
            if (!MathHelper.AlmostGreaterOrEqual(center.X, 0) || !MathHelper.AlmostGreater(reach, MathF.Abs(center.Y)))
                continue;
            // The x axis cuts the circle widened by BodyRadius. Reach 5 and y 3 give half 4: a
            // centre at x 6 is entered at 2, while at x 3 the body is already inside and the exit
            // at 7 counts.
            var half = MathF.Sqrt(reach * reach - center.Y * center.Y);
            var distance = MathHelper.AlmostLessOrEqual(center.X - half, 0) ? center.X + half : center.X - half;
            if (MathHelper.AlmostLess(distance, nearest))
            {
                nearest = distance;
                closest = obstacle;
                local = center;
            }
        }
        if (closest is not { Radius: not 0 })
            return Vec2.Zero;
        // The first factor rises from 1 at x = sight to 3 at x = 0. Sight 1, BodyRadius 0.5,
        // Radius 1 and a centre at (0.5, 0.5) give 2 × 1 = 2, applied towards negative y because
        // the centre lies on the positive side.
        var lateral = (1 + 2 * (sight - local.X) / sight) * MathF.Abs(self.BodyRadius + closest.Radius - MathF.Abs(local.Y));
        return MathHelper.VectorToWorldSpace(new Vec2((closest.Radius - local.X) * 0.2f,
            MathHelper.AlmostGreater(local.Y, 0) ? -lateral : lateral), self.Right);
    }

    /// <summary>
    /// Heads for the mean position of the enemies within range of the target, the target itself not
    /// counted, and for the target when it stands alone.
    /// </summary>
    public static Vec2 Breakthrough(Body2D self, Body2D? targetEnemy, IEnumerable<Body2D>? enemies, float range) =>
        targetEnemy is null || enemies is null ? Vec2.Zero
        : Seek(self, Average(enemies, other => other != targetEnemy
            && !(Vec2.Distance(other.Position2D, targetEnemy.Position2D) > range), other => other.Position2D) ?? targetEnemy.Position2D);

    /// <summary>
    /// Nearer bodies push harder: one 0.5 away adds 2, one 0.25 away adds 4. A distance that rounds
    /// to zero is skipped, as it would be the divisor.
    /// </summary>
    public static Vec2 Separation(Body2D self, IEnumerable<Body2D> flock)
    {
        ArgumentNullException.ThrowIfNull(flock);
        var sum = Vec2.Zero;
        foreach (var other in flock)
            if (IsNeighbor(self, other, self.BodyRadius) && self.Position2D - other.Position2D is var away
                && MathHelper.RoundMagnitude(away) is var distance and not 0)
                sum += away.Normalized / distance;
        return MathHelper.Round(sum);
    }

    public static Vec2 Alignment(Body2D self, IEnumerable<Body2D> flock)
    {
        ArgumentNullException.ThrowIfNull(flock);
        return Average(flock, other => IsNeighbor(self, other, 2 * self.BodyRadius), other => other.Forward) is Vec2 heading
            ? MathHelper.Round(heading - self.Forward) : Vec2.Zero;
    }

    public static Vec2 Cohesion(Body2D self, IEnumerable<Body2D> flock)
    {
        ArgumentNullException.ThrowIfNull(flock);
        return Average(flock, other => IsNeighbor(self, other, 2 * self.BodyRadius), other => other.Position2D) is Vec2 center
            ? Seek(self, center) : Vec2.Zero;
    }

    private static bool IsNeighbor(Body2D self, Body2D other, float minDistance) =>
        other != self && MathHelper.MagnitudeLess(self.Position2D - other.Position2D, minDistance);

    /// <summary>
    /// Null, not Zero, when nobody matches: callers can tell an empty flock from a mean at the
    /// origin, and nothing is divided by zero.
    /// </summary>
    private static Vec2? Average(IEnumerable<Body2D> bodies, Func<Body2D, bool> isMeant, Func<Body2D, Vec2> value)
    {
        var (sum, count) = (Vec2.Zero, 0);
        foreach (var body in bodies)
            if (isMeant(body))
            {
                sum = sum + value(body);
                count = count + 1;
            }
        return count == 0 ? null : sum / count;
    }
}
