using SkiaSharp;
using Zorv.Engine;

namespace Zorv.ContentBuilder;

/// <summary>Solids as the game reads them: a mesh, and its texture under the same address with "_Texture" behind it.</summary>
public static class ModelFile
{
    /// <summary>"Models/Figure_Ren" and so on.</summary>
    public static void Figure(Output output, Character who)
    {
        var figure = new Figure(who);
        output.Add("Models/Figure_" + who.Id, "mesh", ToMesh(figure.Solid, hasBones: true).Write());
        Texture(output, "Models/Figure_" + who.Id, figure.Paint, figure.PictureHeight);
    }

    /// <summary>"Models/Stage_Street", "Models/Prop_Tree" and so on. They share "Models/Places_Texture".</summary>
    public static void Places(Output output)
    {
        var colors = new List<SKColor>();
        foreach (var (name, build) in ContentBuilder.Places.Props.Concat(ContentBuilder.Places.Grounds.Where(static ground =>
            !Stages.Has(ground.Name))))
            output.Add("Models/" + name, "mesh", ToMesh(ContentBuilder.Places.Build(build, colors), hasBones: false).Write());
        Stages.Write(output, colors);
        Texture(output, "Models/Places", new Solid { Colors = colors }.PaintSwatches);
    }

    private static void Texture(Output output, string address, Action<SKCanvas> paint, int height = Solid.TextureHeight) =>
        output.Add(address + "_Texture", "png", Shapes.Picture(Solid.TextureWidth, height, paint));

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
                Color = uint.MaxValue,
                Joints = (uint)corner.Hold.Bone | (uint)corner.Hold.Other << 8 | (uint)corner.Hold.Third << 16,
                Weights = 255 - second - third | second << 8 | third << 16,
            };
        }).ToArray();
        if (!hasBones)
            Hull.Close(vertices);
        return new Mesh(vertices, [.. solid.Triangles.Select(static corner => checked((ushort)corner))],
            hasBones ? [.. Rig.Joints.Select(static joint => new MeshJoint(joint.Name, joint.Parent, joint.Position))] : null);
    }
}
