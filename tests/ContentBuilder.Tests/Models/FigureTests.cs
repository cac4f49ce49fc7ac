/*
 * Checks the built shapes of students and places, and the poses that move the students. Figures,
 * grounds and props are built from their recipes and measured for size, valid indices, outline and
 * colours. Movements are sampled at times from 0 to 1, turned into one matrix per bone by
 * Poses.Skin, and judged by where these put the feet.
 */
using System.Numerics;

namespace Zorv.ContentBuilder.Tests;

public class FigureTests
{
    public static TheoryData<string> Everyone => [.. Character.All.Value.Select(who => who.Id)];

    [Theory]
    [MemberData(nameof(Everyone))]
    public void A_figure_is_whole_and_light(string id)
    {
        var solid = new Figure(Character.All.Value.First(who => who.Id == id)).Solid;

        Assert.InRange(solid.Triangles.Count / 3, 1500, 12000);
        // Triangles holds indices into Corners, three for each triangle, so an index past the end
        // would point at nothing.
        Assert.All(solid.Triangles, corner => Assert.InRange(corner, 0, solid.Corners.Count - 1));
        Assert.All(solid.Corners, corner =>
        {
            // Normals must have length 1, and the figure may reach from 1 cm under the ground up
            // to 1.6.
            Assert.InRange(corner.Normal.Length(), 0.99f, 1.01f);
            Assert.InRange(corner.Position.Y, -0.01f, 1.6f);
            Assert.InRange(corner.Hold.Bone, 0, Rig.Joints.Length - 1);
        });
    }

    /// <summary>What a portrait shows and the figure leaves out would be missed in battle.</summary>
    [Fact]
    public void A_figure_wears_all_that_its_portrait_does()
    {
        // Builds the same plain figure with only the extras changed, so a different count can come
        // only from them.
        static int Triangles(string extras) =>
            new Figure(new Character("Somebody", $"[look]\nhair bob\nextras {extras}")).Solid.Triangles.Count;
        var bare = Triangles("");
        // The second part of a recipe's name is the extra itself. Several recipes can share it, so
        // doubles are dropped.
        var all = Recipes.All.Names("extra.").Select(static part => part.Split('.')[1]).Distinct();

        // Only these six may add no triangles. Any other extra that leaves the figure as it was,
        // such as a new one without a shape, fails here.
        Assert.Equal(["bandage", "eyepatch", "freckles", "glasses", "mole", "roundglasses"],
            all.Where(extra => Triangles(extra) == bare).Order(StringComparer.Ordinal));
    }

    public static TheoryData<string> Grounds => [.. Places.Grounds.Where(ground => !Stages.Has(ground.Name)).Select(ground => ground.Name)];

    /// <summary>A mesh counts its corners in 16 bits. Battles' grounds are cut into pieces.</summary>
    [Theory]
    [MemberData(nameof(Grounds))]
    public void A_ground_fits_one_mesh(string name)
    {
        Assert.InRange(Places.Build(Places.Grounds.First(ground => ground.Name == name).Build, []).Corners.Count, 1, 65536);
    }

    /// <summary>A hull that grew along each face's own normal would gape where they meet.</summary>
    [Fact]
    public void The_outline_of_a_box_is_closed()
    {
        var solid = new Solid();
        solid.Box(new(-1), new(1), Palette.White, Palette.Ink, bevel: 0.2f);
        var mesh = ModelFile.ToMesh(solid, hasBones: false);

        // Each face has its own vertices, so those that meet are found by their position, rounded
        // to a thousandth. All at one place must carry the same way for the outline, or the hull
        // splits there.
        foreach (var corner in mesh.Vertices.GroupBy(static vertex => Vector3.Round(vertex.Position * 1000)))
        {
            var way = Assert.Single(corner.Select(static vertex => vertex.Joints).Distinct());
            Assert.Equal(1u, way >> 24);
        }
    }

    /// <summary>In the game corners carry their colours, but photos of places and things take them from a page.</summary>
    [Fact]
    public void The_colours_of_each_place_fit_on_its_page()
    {
        foreach (var (name, build) in Places.Props.Concat(Places.Grounds))
            Assert.True(Places.Build(build, []).Colors.Count <= 256, name);
    }

    [Fact]
    public void Movements_loop_without_a_jump_and_keep_the_feet_on_the_ground()
    {
        foreach (var movement in Poses.All.Concat(Stances.All).Concat(Cheers.All))
            for (var t = 0f; t <= 1; t += 0.1f)
            {
                var skin = Poses.Skin(movement.At(t), 0.16f);
                // The foot's place at rest, moved by its bone's matrix, is its place in the pose.
                foreach (var foot in new[] { "Bip001 R Foot", "Bip001 L Foot" })
                    Assert.True(Vector3.Transform(Rig.At(foot), skin[Rig.Find(foot)]).Y > 0.02f,
                        $"{movement.Name} at {t}: {foot} is in the ground");
                // Only loops need to end as they begin.
                if (!movement.IsLoop) continue;
                Assert.True(Near(Poses.Skin(movement.At(0), 0.16f), Poses.Skin(movement.At(1), 0.16f)),
                    $"{movement.Name} jumps where it loops");
            }
    }

    [Theory]
    [InlineData("MoveIng", 2, 0.36f, "a runner")]
    [InlineData("Cafe_Walk", 0.5f, 0.5f, "a walker")]
    public void Feet_stand_where_they_step(string name, float speed, float share, string who)
    {
        var movement = Array.Find(Poses.All, movement => movement.Name == name)!;
        // While a foot stands it moves back relative to the body as fast as the body moves on, so
        // its own Z plus the distance covered must stay the same. Eight moments within the
        // standing share are compared: for the runner, t goes from 0.04 to 0.32.
        var places = Enumerable.Range(1, 8).Select(step => step / 9f * share).Select(t =>
            Vector3.Transform(Rig.At("Bip001 R Foot"), Poses.Skin(movement.At(t), 0.16f)[Rig.Find("Bip001 R Foot")]).Z
                + speed * t * movement.Length).ToArray();
        Assert.True(places.Max() - places.Min() < 0.05f, $"{who}'s foot slides by {places.Max() - places.Min():0.000} m");
    }

    /// <summary>
    /// Compares only where the bones' matrices move things, to within 4 mm, and not how they turn
    /// them.
    /// </summary>
    private static bool Near(Matrix4x4[] a, Matrix4x4[] b) =>
        a.Zip(b).All(pair => Vector3.Distance(pair.First.Translation, pair.Second.Translation) < 0.004f);
}
