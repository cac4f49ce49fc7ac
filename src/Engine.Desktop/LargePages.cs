using System.Globalization;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Zorv.Engine.Desktop;

/// <summary>
/// Asks the system to lay the program's objects into large pages. Its start touches some hundred megabytes for the first time, and where
/// each new page is dear that takes a tenth of it. For Linux; elsewhere, and where it is refused, nothing changes.
/// </summary>
public static unsafe partial class LargePages
{
    private const int HugePages = 14;

    public static void Ask()
    {
        if (!OperatingSystem.IsLinux())
            return;
        try
        {
            var (from, to) = FindHeap();
            _ = Advise((nint)from, (nint)(to - from), HugePages);
        }
        catch (Exception refused) when (refused is IOException or UnauthorizedAccessException or FormatException)
        {
            // Without large pages all only takes longer.
        }
    }

    /// <summary>The runtime keeps one range of addresses for all its objects, of which the system tells the parts.</summary>
    private static (ulong From, ulong To) FindHeap()
    {
        var some = new object();
        var place = *(ulong*)Unsafe.AsPointer(ref some);
        var (from, to) = (0UL, 0UL);
        foreach (var line in File.ReadLines("/proc/self/maps"))
        {
            var (dash, space) = (line.IndexOf('-'), line.IndexOf(' '));
            var begin = ulong.Parse(line.AsSpan(0, dash), NumberStyles.HexNumber, CultureInfo.InvariantCulture);
            if (begin != to)
            {
                if (to > place)
                    break;
                from = begin;
            }
            to = ulong.Parse(line.AsSpan(dash + 1, space - dash - 1), NumberStyles.HexNumber, CultureInfo.InvariantCulture);
        }
        return (from, to);
    }

    [LibraryImport("libc", EntryPoint = "madvise")]
    private static partial int Advise(nint start, nint length, int advice);
}
