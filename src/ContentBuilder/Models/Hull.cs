using System.Numerics;
using Zorv.Engine;

namespace Zorv.ContentBuilder;

/// <summary>
/// Outlines are hulls that grow along the normals. Where flat faces meet, a corner has the normal of each face, and the hull would gape
/// there. So the corners of a mesh without bones keep, in place of joints, the one way along which it stays closed.
/// </summary>
internal static class Hull
{
    /// <summary>Of the longest way that fits into a byte. The shader of solid things knows it.</summary>
    private const float Longest = 3;

    /// <summary>Faces that nearly turn their backs on each other are a sheet, and have no common way out.</summary>
    private const float Flattest = 0.35f;

    public static void Close(MeshVertex[] corners)
    {
        var places = new Dictionary<Vector3, List<int>>();
        for (var i = 0; i < corners.Length; i++)
        {
            // Tenths of a millimetre: neighbours are reckoned apart from each other.
            var place = Vector3.Round(corners[i].Position * 10000);
            if (!places.TryGetValue(place, out var same))
                places[place] = same = [];
            same.Add(i);
        }
        var faces = new List<Vector3>();
        foreach (var same in places.Values)
        {
            faces.Clear();
            foreach (var corner in same)
                if (!faces.Exists(face => Vector3.Dot(face, corners[corner].Normal) > 0.999f))
                    faces.Add(corners[corner].Normal);
            if (faces.Count < 2)
                continue;
            var way = Vector3.Normalize(faces.Aggregate(Vector3.Zero, static (sum, face) => sum + face));
            // Each face moves out by the whole width of the line.
            var least = faces.Min(face => Vector3.Dot(face, way));
            if (!(least > Flattest))
                continue;
            foreach (var corner in same)
                corners[corner].Joints = Byte(way.X / least) | Byte(way.Y / least) << 8 | Byte(way.Z / least) << 16 | 1u << 24;
        }
    }

    private static uint Byte(float part) => (uint)(128 + MathF.Round(part * 127 / Longest));
}
