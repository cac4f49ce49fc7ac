using System.Numerics;
using System.Runtime.InteropServices;
using System.Text;

namespace Zorv.Engine;

[StructLayout(LayoutKind.Sequential)]
public struct MeshVertex
{
    public Vector3 Position, Normal;
    public Vector2 Uv;

    /// <summary>Red lowest.</summary>
    public uint Color;

    /// <summary>
    /// Four joints, one a byte, and their weights, which add up to 255. Without joints: where the outline's hull grows, if not along the normal.
    /// </summary>
    public uint Joints, Weights;
}

/// <summary>A bone in rest: not turned against the mesh, at `Position` in the mesh's frame. Parents come before children.</summary>
public sealed record MeshJoint(string Name, int Parent, Vector3 Position);

/// <summary>
/// A solid shape. A triangle's front is where its corners' cross product points. With joints it follows the bones of its renderer.
/// </summary>
public sealed class Mesh : DeviceAsset
{
    public const int MostJoints = 64;
    private const uint Mark = 0x33_48_53_4D;

    /// <summary>How far the surface may lie from the true one in each of the coarse shapes, in units.</summary>
    public static readonly float[] CoarseErrors = [0.015f, 0.03f];

    public Mesh(MeshVertex[] vertices, ushort[] triangles, MeshJoint[]? joints = null, ushort[][]? coarse = null)
    {
        Vertices = vertices;
        Triangles = triangles;
        Coarse = coarse ?? [];
        Joints = joints ?? [];
        Check();
        var (low, high) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        foreach (ref readonly var vertex in vertices.AsSpan())
            (low, high) = (Vector3.Min(low, vertex.Position), Vector3.Max(high, vertex.Position));
        Bounds = vertices.Length == 0 ? default : new Box3(low, high);
    }

    public MeshVertex[] Vertices { get; }
    public ushort[] Triangles { get; }

    /// <summary>
    /// Those that show it from afar, and from farther away. A figure's leave out some of its corners; furniture has others for them, behind
    /// its own. Where one is missing, all triangles are needed.
    /// </summary>
    public ushort[][] Coarse { get; }

    public MeshJoint[] Joints { get; }

    /// <summary>Around the shape in rest.</summary>
    public Box3 Bounds { get; }

    internal int Prepare(IGraphicsDevice device)
    {
        if (DeviceNumber == 0)
        {
            DeviceNumber = device.CreateGeometry(VertexKind.Mesh);
            device.Upload(DeviceNumber, MemoryMarshal.AsBytes(Vertices.AsSpan()), [.. Triangles, .. Coarse.SelectMany(static triangles => triangles)], changesOften: false);
        }
        return DeviceNumber;
    }

    protected override void Release()
    {
        if (DeviceNumber != 0)
            Graphics.Device?.DeleteGeometry(DeviceNumber);
        DeviceNumber = 0;
    }

    /// <summary>Numbers in the machine's order (little-endian): mark, counts, joints, corners, triangles, and those of them that are seen from afar.</summary>
    public byte[] Write()
    {
        using var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream, Encoding.UTF8);
        writer.Write(Mark);
        writer.Write(Joints.Length);
        writer.Write(Vertices.Length);
        writer.Write(Triangles.Length);
        writer.Write(Coarse.Length);
        foreach (var triangles in Coarse)
            writer.Write(triangles.Length);
        foreach (var joint in Joints)
        {
            writer.Write(joint.Name);
            writer.Write(joint.Parent);
            writer.Write(joint.Position.X);
            writer.Write(joint.Position.Y);
            writer.Write(joint.Position.Z);
        }
        writer.Write(MemoryMarshal.AsBytes(Vertices.AsSpan()));
        writer.Write(MemoryMarshal.AsBytes(Triangles.AsSpan()));
        foreach (var triangles in Coarse)
            writer.Write(MemoryMarshal.AsBytes(triangles.AsSpan()));
        writer.Flush();
        return stream.ToArray();
    }

    public static Mesh Read(byte[] file)
    {
        using var reader = new BinaryReader(new MemoryStream(file, writable: false), Encoding.UTF8);
        try
        {
            if (reader.ReadUInt32() != Mark)
                throw new FormatException("This is no mesh.");
            var joints = new MeshJoint[Count(MostJoints)];
            var (vertices, triangles, coarse) = (Count(ushort.MaxValue + 1), Count(int.MaxValue), new int[Count(CoarseErrors.Length)]);
            for (var i = 0; i < coarse.Length; i++)
                coarse[i] = Count(int.MaxValue);
            for (var i = 0; i < joints.Length; i++)
                joints[i] = new MeshJoint(reader.ReadString(), reader.ReadInt32(),
                    new Vector3(reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle()));
            return new Mesh(Many<MeshVertex>(vertices), Many<ushort>(triangles), joints, [.. coarse.Select(Many<ushort>)]);
        }
        catch (EndOfStreamException)
        {
            throw new FormatException("The mesh ends too early.");
        }

        int Count(int most) => reader.ReadInt32() is var count && count >= 0 && count <= most ? count
            : throw new FormatException($"A mesh can't have {count} of these.");

        T[] Many<T>(int count) where T : unmanaged
        {
            // Counted against the file's length, so that a wrong number takes no memory.
            if ((long)count * Marshal.SizeOf<T>() > reader.BaseStream.Length - reader.BaseStream.Position)
                throw new EndOfStreamException();
            var items = new T[count];
            reader.BaseStream.ReadExactly(MemoryMarshal.AsBytes(items.AsSpan()));
            return items;
        }
    }

    private void Check()
    {
        if (Vertices.Length > ushort.MaxValue + 1 || Joints.Length > MostJoints || Coarse.Prepend(Triangles).Any(static triangles => triangles.Length % 3 != 0))
            throw new FormatException($"A mesh has at most {ushort.MaxValue + 1} corners and {MostJoints} joints, and whole triangles.");
        foreach (var triangles in Coarse.Prepend(Triangles))
            foreach (var corner in triangles)
                if (corner >= Vertices.Length)
                    throw new FormatException($"A triangle needs corner {corner} of {Vertices.Length}.");
        for (var i = 0; i < Joints.Length; i++)
            if (Joints[i].Parent < -1 || Joints[i].Parent >= i)
                throw new FormatException($"The parent of joint '{Joints[i].Name}' doesn't come before it.");
    }
}
