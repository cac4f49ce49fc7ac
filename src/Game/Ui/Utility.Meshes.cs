using System.Numerics;

namespace Zorv.Ui;

/// <summary>What meshes fill. A thing without one counts as a box of one unit.</summary>
public static partial class Utility
{
    private static Box3 Unit(Vector3 center) => new(center - Vector3.One / 2, center + Vector3.One / 2);

    /// <summary>All meshes of the object and of what lies below it; a box of one unit at the object when there are none.</summary>
    public static Box3 GetBounds(SceneObject target)
    {
        var renderers = target.GetComponentsInChildren<MeshRenderer>();
        return renderers.Count == 0 ? Unit(target.Transform.Position)
            : renderers.Select(static renderer => CalculateBoundingBox(renderer)).Aggregate(static (all, box) => all.With(box));
    }

    public static Box3 CalculateBoundingBox(MeshRenderer? filter)
    {
        if (filter == null || filter.Mesh is not { Vertices.Length: > 0 } mesh)
            return Unit(filter == null ? Vector3.Zero : filter.Transform.Position);
        var (world, low, high) = (filter.Transform.World, new Vector3(float.MaxValue), new Vector3(float.MinValue));
        foreach (var vertex in mesh.Vertices)
        {
            var place = Vector3.Transform(vertex.Position, world);
            low = Vector3.Min(low, place);
            high = Vector3.Max(high, place);
        }
        return new Box3(low, high);
    }

    /// <summary>Of the object and its direct children, and always of the scene's origin.</summary>
    public static Box3 CalculateBoundingBoxInChild(SceneObject target)
    {
        var box = default(Box3).With(CalculateBoundingBox(target.GetComponent<MeshRenderer>()));
        for (var i = 0; i < target.Transform.ChildCount; i++)
            if (target.Transform.GetChild(i).SceneObject.GetComponent<MeshRenderer>() is MeshRenderer child)
                box = box.With(CalculateBoundingBox(child));
        return box;
    }

    /// <summary>Only for closed meshes that bulge everywhere. The point lies in the mesh's own frame.</summary>
    public static bool IsPointInside(Mesh mesh, Vector3 point)
    {
        var (corners, triangles) = (mesh.Vertices, mesh.Triangles);
        for (var i = 0; i + 2 < triangles.Length; i += 3)
        {
            var first = corners[triangles[i]].Position;
            var outwards = Vector3.Cross(corners[triangles[i + 1]].Position - first, corners[triangles[i + 2]].Position - first);
            if (Vector3.Dot(outwards, point - first) > 0)
                return false;
        }
        return true;
    }
}
