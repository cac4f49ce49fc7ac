using System.Globalization;
using System.Runtime.CompilerServices;

namespace Zorv.Testing;

/// <summary>Tests read numbers and dates as the program does, whatever country the machine is set to.</summary>
internal static class OneCulture
{
    [ModuleInitializer]
    internal static void Choose() =>
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
}
