/*
 * Checks rays, overlaps, box casts, contacts and path finding in small scenes whose distances can
 * be worked out by hand. Add builds one object with a collider, and AddFour sets up the row of
 * shapes shared by the ray and query tests. The contact and agent tests build their own scenes and
 * let World run frames between the changes, since contacts and walking come about over frames.
 */
using System.Numerics;
using Zorv.Engine.Testing;

namespace Zorv.Engine.Tests;

[Collection(World.Collection)]
public sealed class PhysicsTests : IDisposable
{
    private readonly World world = new();

    public void Dispose() => world.Dispose();

    private static T Add<T>(string name, Vector3 place, int layer = 0) where T : Collider, new()
    {
        var node = new SceneObject(name) { Layer = layer };
        node.Transform.Position = place;
        return node.AddComponent<T>();
    }

    /// <summary>
    /// The shapes stand 10 apart along X at z = 5. Only the sphere is on layer 1, so mask 2 selects
    /// it and mask 1 leaves it out. The capsule is turned by 90 degrees about Z, so its long axis
    /// lies along X.
    /// </summary>
    private static void AddFour()
    {
        Add<BoxCollider>("box", new(0, 0, 5));
        Add<SphereCollider>("sphere", new(10, 0, 5), 1).Radius = 1;
        Add<CapsuleCollider>("capsule", new(20, 0, 5)).SceneObject.Transform.LocalEuler = new(0, 0, 90);
        Add<MeshCollider>("mesh", new(30, 0, 5)).Set([new(-1, -1, 0), new(1, -1, 0), new(0, 1, 0)], [0, 1, 2]);
    }

    /// <summary>
    /// The rays have a direction of length 2, yet distances are expected in world units. At y = 0.6
    /// the sphere is met at 5 - √(1 - 0.36) = 4.2. The last row passes through the triangle's
    /// bounding box but beside the triangle.
    /// </summary>
    [Theory]
    [InlineData(0, 0, "box", 4.5f)]
    [InlineData(0.6f, 0, null, 0)]
    [InlineData(10, 0, "sphere", 4)]
    [InlineData(10, 0.6f, "sphere", 4.2f)]
    [InlineData(20.9f, 0, "capsule", 4.7f)]
    [InlineData(20, 0.6f, null, 0)]
    [InlineData(30, 0, "mesh", 5)]
    [InlineData(30.9f, 0.9f, null, 0)]
    public void Rays_hit_what_stands_there(float x, float y, string? name, float distance)
    {
        AddFour();
        var isHit = Physics.Raycast(new Ray(new(x, y, 0), new(0, 0, 2)), out var hit);
        Assert.Equal(name != null, isHit);
        if (name != null)
        {
            Assert.Equal(name, hit.Collider.Name);
            Assert.Equal(distance, hit.Distance, 0.002f);
        }
    }

    [Fact]
    public void Queries_respect_forms_and_layers()
    {
        AddFour();
        var found = new List<Collider>();
        // Near the box's edge, but outside its corner.
        Physics.OverlapSphere(new(0.8f, 0.8f, 5), 0.4f, found);
        Assert.Empty(found);
        // The box's nearest edge is at x = y = 0.5, so the gap is √(0.3² + 0.3²), about 0.424: a
        // radius of 0.4 falls short and 0.45 reaches.
        Physics.OverlapSphere(new(0.8f, 0.8f, 5), 0.45f, found);
        Assert.Equal("box", Assert.Single(found).Name);
        found.Clear();
        // The sizes are half extents, so this box spans x from -5 to 35 and takes in the whole
        // row.
        Physics.OverlapBox(new(15, 0, 5), new(20, 1, 1), Quaternion.Identity, found, mask: 1);
        Assert.Equal(["box", "capsule", "mesh"], found.Select(collider => collider.Name));

        // The cast box has its front face at z = 0.5 and meets the other at 4.5, after a way of 4.
        Assert.True(Physics.BoxCast(new(0, 0, 0), new(0.5f), Quaternion.Identity, Vector3.UnitZ, out var hit));
        Assert.Equal(4, hit.Distance, 0.002f);
        // This cast starts inside the first box, which the mask leaves out. The way to the sphere
        // is 9 - 0.5 = 8.5.
        Assert.True(Physics.BoxCast(new(0, 0, 5), new(0.5f), Quaternion.Identity, Vector3.UnitX, out hit, mask: 2));
        Assert.Equal(("sphere", 8.5f), (hit.Collider.Name, MathF.Round(hit.Distance, 2)));
        Assert.False(Physics.BoxCast(new(0, 5, 0), new(0.5f), Quaternion.Identity, Vector3.UnitZ, out _));
    }

    [Fact]
    public void Contacts_are_told_once_and_end()
    {
        GameLoop.PhysicsEnabled = true;
        var log = "";
        var still = Add<BoxCollider>("still", default);
        var moving = Add<SphereCollider>("moving", new(5, 0, 0));
        still.Entered += other => log += "+" + other.Name;
        still.Left += other => log += "-" + other.Name;
        world.Frames(3, 0.02f);
        // The box reaches to x = 0.5, so the sphere now overlaps it. Three frames of overlap must
        // still give one Entered.
        moving.Transform.Position = new(0.8f, 0, 0);
        world.Frames(3, 0.02f);
        moving.SceneObject.SetActive(false);
        world.Frames(1, 0.02f);
        Assert.Equal("+moving-moving", log);
    }

    [Fact]
    public void Agents_walk_around_what_is_in_the_way()
    {
        var floor = new SceneObject("floor");
        floor.AddComponent<BoxCollider>().Size = new(10, 0.1f, 10);
        floor.AddComponent<NavSurface>();
        var wall = new SceneObject("wall").AddComponent<NavObstacle>();
        wall.Size = new(1, 2, 6);
        wall.Transform.Position = new(0, 0, 2);
        world.Frames(1);
        var agent = new SceneObject("agent").AddComponent<NavAgent>();
        agent.Radius = 0.3f;
        agent.Transform.Position = new(-3, 0, 2);
        Assert.True(agent.SetDestination(new(3, 0, 2)) && agent.IsPathComplete);
        // The wall covers z from -1 to 5, where the floor ends, so the only way leads round at z
        // below -1. Straight on would be 6; round the two corners it is 2 × 3.9 + 1, about 8.8,
        // before the agent's radius is added.
        Assert.InRange(agent.RemainingDistance, 8, 9.5f);
        var lowest = 0f;
        for (var i = 0; i < 400 && agent.HasPath; i++)
        {
            world.Frames(1, 0.02f);
            var at = agent.Transform.Position;
            // Half the wall's width plus the radius is 0.8, so the limit of 0.7 leaves a little
            // play.
            Assert.False(MathF.Abs(at.X) < 0.7f && at.Z > -1.2f, $"inside the wall at {at}");
            lowest = Math.Min(lowest, at.Z);
        }
        Assert.True(Vector3.Distance(agent.Transform.Position, new(3, 0.05f, 2)) < 0.1f, $"{agent.Transform.Position}");
        Assert.True(lowest < -1.2f);

        wall.SceneObject.SetActive(false);
        // No frame runs after the wall is switched off, so SetDestination itself has to take the
        // change into account to find the straight way of 6.
        agent.SetDestination(new(-3, 0, 2));
        Assert.Equal(6, agent.RemainingDistance, 0.2f);
    }
}
