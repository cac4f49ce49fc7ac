/*
 * Measures the drive that holds the game's persistent folder and gives the size in a chosen unit.
 * GetStorageMemorySize reduces bytes to whole megabytes, from which CalUnitSize converts.
 */
namespace Zorv.App;

public enum MemorySpaceType
{
    FreeSpace,
    BusySpace,
    TotalSpace,
}

public enum MemoryUnitType
{
    B,
    KB,
    MB,
    GB,
    TB,
}

/// <summary>The device's storage in the unit that a caller wants.</summary>
public static class DeviceService
{
    /// <summary>
    /// A power of two, so multiplying by it loses no precision in a float.
    /// </summary>
    private const float Thousandth = 1f / 1024;

    /// <summary>Rounded up to one decimal.</summary>
    public static float ConvertByteToMegaBytes(long bytes) => MathF.Ceiling(bytes * Thousandth * Thousandth * 10) * 0.1f;

    public static float GetStorageMemorySize(MemorySpaceType space, MemoryUnitType unit)
    {
        var drive = new DriveInfo(Path.GetFullPath(Folders.Persistent));
        // Free space is what this user may still fill, while busy space counts from all free
        // space; under a quota the two can add up to less than the total.
        var bytes = space switch
        {
            MemorySpaceType.FreeSpace => drive.AvailableFreeSpace,
            MemorySpaceType.BusySpace => drive.TotalSize - drive.TotalFreeSpace,
            MemorySpaceType.TotalSpace => drive.TotalSize,
            _ => 0,
        };
        // The shift drops any part of a megabyte: 1,572,864 bytes become 1, which is 1024 in KB.
        return CalUnitSize(unit, bytes >> 20);
    }

    /// <summary>From megabytes.</summary>
    public static float CalUnitSize(MemoryUnitType type, float size) => type switch
    {
        MemoryUnitType.B => size * 1024 * 1024,
        MemoryUnitType.KB => size * 1024,
        MemoryUnitType.MB => size,
        MemoryUnitType.GB => size * Thousandth,
        MemoryUnitType.TB => size * Thousandth * Thousandth,
        _ => 0,
    };
}
