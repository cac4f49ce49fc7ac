/*
 * Moves a body and keeps its collision shape in step. `MoveByForce` moves the position, updates
 * the velocity, hands that to `DirectionRotator` as the turn target and turns by a limited step.
 * The body writes centre and right axis into the `Shape` it was given, so two bodies must not
 * share one. Two circles remember where the last move began and ended, for the swept test in
 * `IsCollide`.
 */
namespace Zorv.Core;

/// <summary>
/// What moves on the logic plane: a position, a limited velocity, a heading that turns at a limited speed, and a shape
/// that follows at a fixed offset and angle. Bodies only answer whether they touch.
/// </summary>
public class Body2D
{
    private readonly DirectionRotator dirRotator;
    private readonly float collisionAngleDistance;
    /// <summary>
    /// Both circles follow `Position2D`, not the offset shape, and keep the radius read at
    /// construction.
    /// </summary>
    private readonly Circle previousBoundingCircle;
    private readonly Circle currentBoundingCircle;
    private const float InverseMass = 1;
    private Vec2 acceleration;
    private Vec2 velocity;
    /// <summary>
    /// The right axis last written to the shape. The infinite start value matches no real axis, so
    /// the first `PlaceShape` always sets the direction.
    /// </summary>
    private Vec2 placedRight = Vec2.NegativeInfinity;

    public Body2D() : this(new Circle(Vec2.Zero, 1), Vec2.Zero, Vec2.Zero, new Vec2(0, 1))
    {
    }

    public Body2D(Shape shape) : this(shape, Vec2.Zero)
    {
    }

    public Body2D(Shape shape, Vec2 collisionOffset) : this(shape, collisionOffset, shape.Center, shape.Forward)
    {
    }

    public Body2D(Shape shape, Vec2 collisionOffset, Vec2 pos, Vec2 forward)
    {
        Position2D = pos;
        dirRotator = new DirectionRotator(MathHelper.PerpRight(forward));
        Collision = shape;
        CollisionPositionOffset = collisionOffset;
        // Must run before `PlaceShape`, which overwrites the shape's right axis and would lose the
        // angle between shape and body. For a circle the angle stays 0.
        if (shape.ShapeType != ShapeType.Circle)
            collisionAngleDistance = MathHelper.AngleDistanceRadian(Right, shape.Right);
        PlaceShape();
        previousBoundingCircle = new Circle(Position2D, BodyRadius);
        currentBoundingCircle = new Circle(Position2D, BodyRadius);
    }

    public Vec2 Position2D { get; private set; }

    public float CurrentSpeed { get; private set; }

    public float MaxSpeed { get; set; } = 7;

    public float MaxAngularVelocity { get; private set; } = MathHelper.fPi;

    public Shape Collision { get; }

    /// <summary>x along `Right`, y along `Forward`.</summary>
    public Vec2 CollisionPositionOffset { get; private set; }

    public float BodyRadius => Collision.Size.Item1;

    public Vec2 Right => dirRotator.Right;

    /// <summary>Turns at once and cancels a pending turn; zero changes nothing.</summary>
    public Vec2 Forward
    {
        get => dirRotator.Forward;
        set
        {
            dirRotator.ForceSet(MathHelper.PerpRight(value));
            PlaceShape();
        }
    }

    public Vec2 Velocity
    {
        get => velocity;
        private set
        {
            // The comparison is tolerant, so a velocity shorter than 1e-5 becomes exactly zero.
            if (value == Vec2.Zero)
            {
                CurrentSpeed = 0;
                velocity = Vec2.Zero;
                return;
            }
            // With `MaxSpeed` 7 a velocity of (0, 10) is stored as (0, 7). Lowering `MaxSpeed`
            // later does not touch the stored velocity until it is next set.
            CurrentSpeed = MathHelper.Clamp(value.Magnitude, 0f, MaxSpeed);
            velocity = MathHelper.Resize(value, CurrentSpeed);
        }
    }

    public void SetCollisionOffset(Vec2 positionOffset)
    {
        CollisionPositionOffset = positionOffset;
        UpdateCollisionPosition();
    }

    public void Move(Vec2 pos)
    {
        // Taken before the position changes, as the sweep starts here. A second `Move` before the
        // collision test drops the first stretch from the sweep.
        previousBoundingCircle.Center = Position2D;
        Position2D = pos;
        UpdateCollisionPosition();
        currentBoundingCircle.Center = Position2D;
    }

    /// <summary>Like `Move`, but the swept collision test does not see the jump.</summary>
    public void Warp(Vec2 pos)
    {
        Position2D = pos;
        UpdateCollisionPosition();
        previousBoundingCircle.Center = Position2D;
        currentBoundingCircle.Center = Position2D;
    }

    public void MoveByForce(float deltaTime) => MoveByForce(deltaTime, Vec2.Zero);

    /// <summary>Velocity Verlet: the acceleration of the last call takes part, and the half step is not limited to `MaxSpeed`.</summary>
    public void MoveByForce(float deltaTime, Vec2 sumOfForces)
    {
        // From rest with force (0, 2) and a time step of 1, the first call does not move the body
        // but leaves velocity (0, 1). The second has a half step of (0, 2), moves by that and ends
        // at (0, 3).
        var half = velocity + acceleration * deltaTime * 0.5f;
        Move(Position2D + half * deltaTime);
        acceleration = sumOfForces * InverseMass;
        Velocity = half + acceleration * deltaTime * 0.5f;
        // A velocity of zero is ignored by the rotator, so a body at rest keeps its earlier turn
        // target.
        ReserveSetDirection(velocity);
        UpdateDirection(deltaTime);
    }

    public void ReserveSetDirection(Vec2 dir) => dirRotator.ReserveSet(dir);

    public void UpdateDirection(float deltaTime)
    {
        dirRotator.Update(MaxAngularVelocity * deltaTime);
        // `Move` placed the shape with the old axis; after the turn an offset shape needs its
        // centre computed again.
        PlaceShape();
    }

    public void Stop()
    {
        Velocity = Vec2.Zero;
        // Otherwise the next `MoveByForce` would still move the body by the leftover acceleration.
        acceleration = Vec2.Zero;
        dirRotator.Stop();
    }

    public bool IsCollideNow(Body2D? other) => other != null && Collision.Collide(other.Collision);

    /// <summary>Also true when the two passed through each other in their last move.</summary>
    public bool IsCollide(Body2D? other)
    {
        if (other == null)
            return false;
        if (Collision.Collide(other.Collision))
            return true;
        // The shapes are tested first, at their present places. The sweep uses only the circles,
        // so it ignores the shape's form and offset, and it is skipped when neither body moved.
        return (other.IsContinousMoving || IsContinousMoving)
            && Circle.SweptCircle(previousBoundingCircle, other.previousBoundingCircle, currentBoundingCircle, other.currentBoundingCircle);
    }

    private bool IsContinousMoving => previousBoundingCircle.Center != currentBoundingCircle.Center;

    private void PlaceShape()
    {
        var right = Right;
        // The angle work is done only when the axis differs in its bits. The centre is always
        // updated.
        if (!right.IsSame(placedRight))
            UpdateCollisionDirection(MathHelper.ToRadianInFloat(placedRight = right));
        UpdateCollisionPosition();
    }

    private void UpdateCollisionDirection(float rightRadian) =>
        Collision.Right = MathHelper.RadianToVector2(collisionAngleDistance + rightRadian);

    private void UpdateCollisionPosition() => Collision.Center = MathHelper.PointToWorldSpace(CollisionPositionOffset, Position2D, Right);

    public override string ToString() => $"[Zorv.Body2D] Pos:{Position2D}, Dir:{Forward}, Vel:{velocity}, CurSpeed:{CurrentSpeed}";
}

/// <summary>
/// Turns an angle in radians toward a target by limited steps. `ReserveSet` only sets the target
/// and `Update` approaches it, while `ForceSet` and `Reset` change the current angle at once.
/// `Right` is recomputed whenever `CurrentAngle` changes.
/// </summary>
public class DirectionRotator
{
    private float destAngle;

    // Standing still turns to the same side in every frame: sine, cosine and arc tangent were a tenth of a battle's time.
    private Vec2 lastSet;
    /// <summary>
    /// Belongs to `lastSet`. Its first value pairs with the zero vector, which `HasSide` rejects
    /// before `AngleOf` is reached.
    /// </summary>
    private float lastSetAngle;

    public DirectionRotator()
    {
    }

    public DirectionRotator(Vec2 initialDir) => CurrentAngle = destAngle = MathHelper.ToRadianInFloat(initialDir);

    public float CurrentAngle
    {
        get;
        private set
        {
            // Saves sine and cosine for an unchanged angle. The initial 0 may return here too,
            // because `Right` starts out as the axis for 0.
            if (BitConverter.SingleToInt32Bits(value) == BitConverter.SingleToInt32Bits(field))
                return;
            field = value;
            Right = MathHelper.RadianToVector2(value);
        }
    }

    public Vec2 Right { get; private set; } = MathHelper.RadianToVector2(0);

    public Vec2 Forward => MathHelper.PerpLeft(Right);

    public void ForceSet(Vec2 right)
    {
        if (HasSide(right))
            CurrentAngle = destAngle = AngleOf(right);
    }

    public void ReserveSet(Vec2 right)
    {
        if (HasSide(right))
            destAngle = AngleOf(right);
    }

    /// <summary>Neither zero nor the infinite "no heading" between equal points.</summary>
    private static bool HasSide(Vec2 right) => MathHelper.AlmostGreater(right.SqrMagnitude, 0f);

    private float AngleOf(Vec2 right)
    {
        if (!right.IsSame(lastSet))
        {
            lastSet = right;
            lastSetAngle = MathHelper.ToRadianInFloat(right);
        }
        return lastSetAngle;
    }

    public void Stop() => destAngle = CurrentAngle;

    public void Reset(float currentAngle, float destAngle)
    {
        CurrentAngle = currentAngle;
        this.destAngle = destAngle;
    }

    /// <summary>Takes the short way round.</summary>
    public void Update(float angularVelocityPerFrame)
    {
        var turn = MathHelper.AngleDistanceRadian(CurrentAngle, destAngle);
        // Landing exactly on the target keeps the body from swinging around it when the step is
        // larger than what is left.
        if (MathHelper.AlmostLessOrEqual(MathF.Abs(turn), angularVelocityPerFrame))
        {
            CurrentAngle = destAngle;
        }
        else if (turn > 0)
        {
            // From 6.2 toward 0.1 with step 0.1 the angle becomes 6.3, wraps to about 0.017, and
            // the next call lands on 0.1. The step is smaller than the remaining turn, so one
            // correction is enough.
            CurrentAngle += angularVelocityPerFrame;
            if (CurrentAngle > MathHelper.fTwoPi)
                CurrentAngle -= MathHelper.fTwoPi;
        }
        else
        {
            CurrentAngle -= angularVelocityPerFrame;
            if (CurrentAngle < 0)
                CurrentAngle += MathHelper.fTwoPi;
        }
    }
}

/// <summary>
/// Plain values without checks. Numbers left unset are 0, so `MaxSpeed` does not take the 7 that a
/// new `Body2D` has.
/// </summary>
public class BodyDefinition
{
    public Vec2 Position;
    public Vec2 Heading;
    public float MaxSpeed;
    public float MaxAngularSpeed;
    public ShapeDefinition ShapeDefinition;
}
