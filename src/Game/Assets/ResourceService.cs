namespace Zorv.Assets;

public static partial class ResourceService
{
    /// Everything on the device is to be measured again.
    public static bool IsResourceRestore { get; set; }

    public static bool IsClearAccountCache { get; set; }

    public static bool IsClearCache { get; set; }
}
