/*
 * Follows one pooled object through being handed out, given back, handed out again and destroyed.
 * Guest counts the calls of Spawned, which shows whether a returned object was really started
 * anew. Pools are released by lifecycle, separately from the template they copy.
 */
using System.Numerics;
using Zorv.Engine.Testing;

namespace Zorv.Game.Tests.Network;

[Collection(World.Collection)]
public class PoolTests
{
    private sealed class Guest : PoolableComponent
    {
        public int Visits;

        public override void Spawned() => Visits++;
    }

    [Fact]
    public void What_comes_back_is_handed_out_again_as_new()
    {
        using var world = new World();
        var pools = TemplatePoolingSingletonComponent.Instance;
        var template = new SceneObject("Template");
        template.AddComponent<Guest>();
        new SceneObject("Child", template.Transform).Transform.LocalPosition = Vector3.UnitX;

        var first = pools.Spawn(template, SceneObjectLifecycle.Game)!;
        first.Transform.GetChild(0).LocalPosition = Vector3.UnitY;
        Assert.True(pools.Despawn(first));
        // A second return of the same object is refused, or it could be handed out to two owners.
        Assert.False(pools.Despawn(first));
        var again = pools.Spawn(template, SceneObjectLifecycle.Game)!;
        Assert.Same(first, again);
        // The child is back at the template's place although it was moved, while Visits has
        // reached 2: fields of a component are not reset by the pool, so Spawned has to do that.
        Assert.Equal((2, Vector3.UnitX, true),
            (again.GetComponent<Guest>()!.Visits, again.Transform.GetChild(0).LocalPosition, again.ActiveSelf));

        // One that was destroyed while it rested is made anew.
        pools.Despawn(again);
        // The pool still holds the destroyed object and must notice this before handing it out.
        EngineObject.DestroyNow(again);
        Assert.NotSame(first, pools.Spawn(template, SceneObjectLifecycle.Game));
        Assert.False(pools.Despawn(new SceneObject("Stranger")));
        Assert.Contains("Warning: Object Stranger not managed by pool system!", world.Lines);
        // No object was spawned under None, so there is nothing to release and the answer is
        // false.
        Assert.False(pools.ReleaseAll(SceneObjectLifecycle.None));
        Assert.True(pools.ReleaseAll(SceneObjectLifecycle.Game));
        Assert.NotNull(pools.Spawn(template, SceneObjectLifecycle.Scene));
    }
}
