using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Zorv.Engine.Desktop;

/// <summary>
/// Looks at the left button all the time. Raylib learns only how it stands when the window is asked, so a click that begins and
/// ends within one slow frame would be lost. For X11; elsewhere it sees nothing.
/// </summary>
internal sealed unsafe partial class ClickWatch : IDisposable
{
    private const uint LeftButton = 1 << 8;

    private readonly nint display;
    private readonly Thread? thread;
    private volatile bool isStopped;
    private volatile Click? last, open;
    private Click? taken;

    /// <summary>Moments of `Stopwatch`, and the place on the desktop where it began.</summary>
    public sealed record Click(long From, long To, int X, int Y);

    public ClickWatch()
    {
        try
        {
            display = OperatingSystem.IsLinux() ? XOpenDisplay(null) : 0;
        }
        catch (DllNotFoundException)
        {
            return;
        }
        if (display == 0)
            return;
        thread = new Thread(Run) { IsBackground = true, Name = "Clicks" };
        thread.Start();
    }

    /// <summary>
    /// The last click that had ended by then, once. A busy machine notes it late, perhaps only a frame after the window was asked.
    /// </summary>
    public Click? Take(long by)
    {
        if (last is not Click click || click.To >= by || ReferenceEquals(click, taken))
            return null;
        return taken = click;
    }

    /// <summary>Where the button that is down now went down. The mouse may have moved on since. Null when that wasn't seen.</summary>
    public Click? Open => open;

    public void Dispose()
    {
        isStopped = true;
        thread?.Join();
        if (display != 0)
            _ = XCloseDisplay(display);
    }

    private void Run()
    {
        var root = XDefaultRootWindow(display);
        for (; !isStopped; Thread.Sleep(4))
        {
            nuint above, below;
            int x, y, ownX, ownY;
            uint buttons;
            _ = XQueryPointer(display, root, &above, &below, &x, &y, &ownX, &ownY, &buttons);
            if ((buttons & LeftButton) != 0)
            {
                open ??= new Click(Stopwatch.GetTimestamp(), 0, x, y);
            }
            else if (open is Click ended)
            {
                last = ended with { To = Stopwatch.GetTimestamp() };
                open = null;
            }
        }
    }

    [LibraryImport("libX11.so.6", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint XOpenDisplay(string? name);

    [LibraryImport("libX11.so.6")]
    private static partial int XCloseDisplay(nint display);

    [LibraryImport("libX11.so.6")]
    private static partial nuint XDefaultRootWindow(nint display);

    [LibraryImport("libX11.so.6")]
    private static partial int XQueryPointer(nint display, nuint window, nuint* root, nuint* child, int* x, int* y, int* ownX, int* ownY,
        uint* buttons);
}
