using SkiaSharp;
using Zorv.Engine;

namespace Zorv.ContentBuilder;

/// <summary>Solids as the game reads them: a mesh, and its texture under the same address with "_Texture" behind it.</summary>
public static class ModelFile
{
    /// <summary>A coarse shape with more of the triangles than this gains nothing.</summary>
    private const float WorthIt = 0.8f;

    /// <summary>"Models/Figure_Ren" and so on.</summary>
    public static void Figure(Output output, Character who)
    {
        var figure = new Figure(who);
        output.Add("Models/Figure_" + who.Id, "mesh", ToMesh(figure.Solid, hasBones: true).Write());
        Texture(output, "Models/Figure_" + who.Id, figure.Paint, figure.PictureHeight);
    }

    /// <summary>
    /// "Models/Stage_Street", "Models/Prop_Tree" and so on. Their corners carry their colours, which costs less than to read them for each
    /// point; "Models/Places_Texture" is white.
    /// </summary>
    public static void Places(Output output)
    {
        var colors = new List<SKColor>();
        foreach (var (name, build) in ContentBuilder.Places.Props.Concat(ContentBuilder.Places.Grounds.Where(static ground =>
            !Stages.Has(ground.Name))))
            output.Add("Models/" + name, "mesh", ToMesh(build, colors).Write());
        Stages.Write(output, colors);
        Blank(output, "Models/Places_Texture");
    }

    /// <summary>With coarse shapes for a look from afar, where they are much simpler.</summary>
    private static Mesh ToMesh(Action<Mason> build, List<SKColor> colors)
    {
        var whole = ToMesh(ContentBuilder.Places.Build(build, colors), hasBones: false);
        var (corners, shapes) = (whole.Vertices.ToList(), new List<ushort[]> { whole.Triangles });
        foreach (var error in Mesh.CoarseErrors)
        {
            // Corners in a round table's edge show sooner than what has moved.
            var coarse = ToMesh(ContentBuilder.Places.Build(build, colors, error / 2), hasBones: false);
            if (coarse.Triangles.Length > shapes[^1].Length * WorthIt || corners.Count + coarse.Vertices.Length > ushort.MaxValue)
                break;
            shapes.Add([.. coarse.Triangles.Select(corner => (ushort)(corner + corners.Count))]);
            corners.AddRange(coarse.Vertices);
        }
        return shapes.Count == 1 ? whole : new Mesh([.. corners], whole.Triangles, null, [.. shapes.Skip(1)]);
    }

    /// <summary>The picture of what needs none.</summary>
    public static void Blank(Output output, string address) =>
        output.Add(address, "png", Shapes.Picture(1, 1, static canvas => canvas.Clear(SKColors.White)));

    private static void Texture(Output output, string address, Action<SKCanvas> paint, int height = Solid.TextureHeight) =>
        output.Add(address + "_Texture", "png", Shapes.Picture(Solid.TextureWidth, height, paint));

    /// <summary>Red lowest.</summary>
    internal static uint ToBytes(SKColor color) => (uint)(color.Red | color.Green << 8 | color.Blue << 16 | color.Alpha << 24);

    public static Mesh ToMesh(Solid solid, bool hasBones)
    {
        var vertices = solid.Corners.Select(corner =>
        {
            var (second, third) = ((uint)MathF.Round(corner.Hold.Share * 255), (uint)MathF.Round(corner.Hold.ThirdShare * 255));
            return new MeshVertex
            {
                Position = corner.Position,
                Normal = corner.Normal,
                Uv = corner.Uv,
                Color = hasBones ? uint.MaxValue : ToBytes(solid.ColorAt(corner.Uv)),
                Joints = (uint)corner.Hold.Bone | (uint)corner.Hold.Other << 8 | (uint)corner.Hold.Third << 16,
                Weights = 255 - second - third | second << 8 | third << 16,
            };
        }).ToArray();
        if (!hasBones)
            Hull.Close(vertices);
        ushort[] triangles = [.. solid.Triangles.Select(static corner => checked((ushort)corner))];
        // What is built of simple solids is built anew, with fewer corners, for a look from afar; a figure can only be thinned out.
        return !hasBones ? new Mesh(vertices, triangles)
            : new Mesh(vertices, triangles, [.. Rig.Joints.Select(static joint => new MeshJoint(joint.Name, joint.Parent, joint.Position))],
                [.. Mesh.CoarseErrors.Select(error => CoarseMesh.Reduce(vertices, triangles, error))]);
    }
}
