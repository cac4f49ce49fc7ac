/*
 * Checks meshes and damaged asset files without a picture on screen. A small triangle with two
 * joints is written to bytes and read back, then given to a renderer, whose bones must follow the
 * joints' names and parents. The same triangle's bytes, cut short, must be refused.
 */
using System.Numerics;
using Zorv.Engine.Testing;

namespace Zorv.Engine.Tests;

[Collection(World.Collection)]
public sealed class GraphicsAssetTests : IDisposable
{
    private readonly World world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void A_mesh_survives_its_file_and_makes_its_bones()
    {
        var mesh = Mesh.Read(Triangle().Write());
        var figure = new SceneObject("Figure").AddComponent<MeshRenderer>();
        figure.Mesh = mesh;

        Assert.Equal(Triangle().Vertices, mesh.Vertices);
        Assert.Equal<ushort>([0, 1, 2], mesh.Triangles);
        Assert.Equal([[2, 1, 0], [1, 2, 0]], mesh.Coarse);
        Assert.Equal(["Hip", "Knee"], figure.Bones.Select(static bone => bone.Name));
        Assert.Same(figure.Bones[1], figure.Transform.Find("Hip/Knee"));
        // Knee reads back the (0, 1, 0) of its own joint; its parent Hip at height 2 isn't added
        // to make 3.
        Assert.Equal(new Vector3(0, 1, 0), figure.Bones[1].Position);
    }

    [Fact]
    public void Damaged_files_are_refused()
    {
        var file = Triangle().Write();
        // The cut lengths 0, 7, 14 and so on stay below the full length, so the whole file is
        // never among them.
        for (var length = 0; length < file.Length; length += 7)
            Assert.Throws<FormatException>(() => Mesh.Read(file[..length]));
        // Two vertices allow the indices 0 and 1, so the 2 points past the end.
        Assert.Throws<FormatException>(() => new Mesh(new MeshVertex[2], [0, 1, 2]));
        Assert.Throws<FormatException>(() => PictureFile.Read([1, 2, 3]));
        Assert.Throws<FormatException>(() => FontFace.Load([1, 2, 3]));
    }

    private static Mesh Triangle() => new(
        [new MeshVertex { Position = Vector3.UnitX, Weights = 255 }, new MeshVertex { Position = Vector3.UnitY, Joints = 1, Weights = 255 },
            new MeshVertex { Uv = Vector2.One }], [0, 1, 2],
            [new MeshJoint("Hip", -1, new Vector3(0, 2, 0)), new MeshJoint("Knee", 0, new Vector3(0, 1, 0))], [[2, 1, 0], [1, 2, 0]]);
}
