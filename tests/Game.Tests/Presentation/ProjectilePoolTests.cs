/*
 * Checks the flight of a pooled projectile and its reuse. Shoot asks the pool for one, sets a path
 * from 0 to 4 on X within the callback, and waits until it has been handed over; the test follows
 * it to its end, shoots again and expects the same object back.
 */
using System.Numerics;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests.Presentation;

[Collection(World.Collection)]
public sealed class ProjectilePoolTests : ScreenTest
{
    [Fact]
    public void A_projectile_flies_straight_and_is_used_again_from_the_start()
    {
        Screens.Add("Projectile/Ball", "ui", "node Ball\n  + ProjectileVisual\n");
        var first = Shoot();
        // Half of the one-second flight, hence 2 of the 4 units.
        World.Frames(30);
        Assert.Equal(2, first.Transform.Position.X, 0.1f);
        Assert.True(World.Until(() => first.isArrive, 1));
        Assert.Equal((4, false), (first.Transform.Position.X, first.SceneObject.ActiveSelf));

        var second = Shoot();
        Assert.Same(first, second);
        World.Frames(30);
        Assert.Equal(2, second.Transform.Position.X, 0.1f);
        ProjectilePool.Instance.Initialize();
        World.Frames(1);
        Assert.True(second.IsDestroyed);
    }

    private ProjectileVisual Shoot()
    {
        ProjectileVisual? taken = null;
        ProjectilePool.Instance.GetProjectile("/Ball", projectile =>
        {
            projectile.Initialize(null);
            projectile.StartPosition = Vector3.Zero;
            projectile.EndPosition = Vector3.UnitX * 4;
            projectile.Duration = 1;
            taken = projectile;
        });
        // The callback may run in a later frame, so taken is awaited.
        Assert.True(World.Until(() => taken != null, 1));
        return taken!;
    }
}
