namespace Zorv.Network;

public static class ProtocolPath
{
    /// <summary>`Academy_GetInfo` is asked for at academy/getinfo.</summary>
    public static string Path(this Protocol protocol) => protocol.ToString().ToLowerInvariant().Replace('_', '/');
}
