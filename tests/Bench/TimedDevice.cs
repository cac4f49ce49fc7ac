/*
 * Wraps a graphics device and adds up the wall-clock time spent inside its Upload, SetTarget,
 * Clear, Resolve and Draw calls. Each of these takes a timestamp, forwards the call and passes the
 * timestamp to Add. Creating, updating, deleting and reading back resources, as well as SetView,
 * are forwarded without being counted. Seconds grows until Restart sets it to zero, so call
 * Restart at the start of each span to be measured.
 */
using System.Diagnostics;
using System.Numerics;
using Zorv.Engine;

namespace Zorv.Bench;

/// <summary>Passes everything on and sums up the time that the driver takes.</summary>
internal sealed class TimedDevice(IGraphicsDevice device) : IGraphicsDevice
{
    public double Seconds { get; private set; }

    public void Restart() => Seconds = 0;

    public int CreateTexture(int width, int height, TextureKind kind, bool smooth, ReadOnlySpan<byte> pixels) =>
        device.CreateTexture(width, height, kind, smooth, pixels);

    public void UpdateTexture(int texture, int x, int y, int width, int height, ReadOnlySpan<byte> pixels) =>
        device.UpdateTexture(texture, x, y, width, height, pixels);

    public void DeleteTexture(int texture) => device.DeleteTexture(texture);

    public byte[] ReadPixels(int target, int width, int height) => device.ReadPixels(target, width, height);

    public int CreateGeometry(VertexKind kind) => device.CreateGeometry(kind);

    public void Upload(int geometry, ReadOnlySpan<byte> vertices, ReadOnlySpan<ushort> indices, bool changesOften)
    {
        // Taken right before the forwarded call, so that only the inner device's work is counted.
        // If that call throws, Add isn't reached and Seconds stays as it was.
        var start = Stopwatch.GetTimestamp();
        device.Upload(geometry, vertices, indices, changesOften);
        Add(start);
    }

    public void DeleteGeometry(int geometry) => device.DeleteGeometry(geometry);

    public void SetTarget(int target, int x, int y, int width, int height)
    {
        var start = Stopwatch.GetTimestamp();
        device.SetTarget(target, x, y, width, height);
        Add(start);
    }

    public void Clear(Color? color, bool depth)
    {
        var start = Stopwatch.GetTimestamp();
        device.Clear(color, depth);
        Add(start);
    }

    public void Resolve(int target)
    {
        var start = Stopwatch.GetTimestamp();
        device.Resolve(target);
        Add(start);
    }

    public void SetView(in Matrix4x4 viewProjection, Vector3 eye, float focus) => device.SetView(viewProjection, eye, focus);

    public void Draw(in DrawCall call)
    {
        var start = Stopwatch.GetTimestamp();
        device.Draw(call);
        Add(start);
    }

    private void Add(long start) => Seconds += Stopwatch.GetElapsedTime(start).TotalSeconds;
}
