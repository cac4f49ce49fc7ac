namespace Zorv.Network;

/// <summary>
/// One server environment and its addresses. Its override groups hold for application versions that begin with their name.
/// </summary>
public sealed class ServerInfoConnectionGroupData
{
    private const string AddressPlace = "{ip}";

    public string? Name { get; set; }
    public string? ManagementDataUrl { get; set; }

    /// <summary>Without a final slash.</summary>
    public string? AddressablesCatalogUrlRoot { get; set; }
    public bool? IsProductionAddressables { get; set; }
    public string? ApiUrl { get; set; }
    public string? GatewayUrl { get; set; }
    public string? KibanaLogUrl { get; set; }
    public string? ChattingServerAddress { get; set; }
    public string? ProhibitedWordBlackListUri { get; set; }
    public string? ProhibitedWordWhiteListUri { get; set; }
    public string? CustomerServiceUrl { get; set; }
    public string? BundleVersion { get; set; }
    public ServerInfoConnectionGroupData[]? OverrideConnectionGroups { get; set; }

    /// <summary>What the client sends and reads is secret or believed: it goes over https, or stays on this machine.</summary>
    public static bool IsTrusted(Uri address) =>
        address.Scheme == Uri.UriSchemeHttps || address.Scheme == Uri.UriSchemeHttp && address.IsLoopback;

    private static bool IsTrusted(string url) => Uri.TryCreate(url, UriKind.Absolute, out var address) && IsTrusted(address);

    private static string? Refuse(string url)
    {
        Log.Warning($"The server information names {url}, which is no safe address.");
        return null;
    }

    /// <summary>
    /// With the address of a server that is typed in, where the group leaves a place for it. The group itself keeps its pattern.
    /// </summary>
    public ServerInfoConnectionGroupData At(string address)
    {
        if (address == "" || ApiUrl?.Contains(AddressPlace, StringComparison.Ordinal) != true)
            return this;
        var filled = (ServerInfoConnectionGroupData)MemberwiseClone();
        filled.ApiUrl = filled.GatewayUrl = ApiUrl.Replace(AddressPlace, address, StringComparison.Ordinal);
        return filled;
    }

    /// <summary>What holds for an application version. The group itself stays as it is.</summary>
    public ServerInfoConnectionGroupData GetOverrided(string version)
    {
        // An override without a name would fit every version; it fits none.
        var over = OverrideConnectionGroups?.FirstOrDefault(group => !string.IsNullOrEmpty(group?.Name)
            && version.StartsWith(group.Name, StringComparison.Ordinal));
        return new()
        {
            Name = Name,
            ManagementDataUrl = Trusted(over?.ManagementDataUrl, ManagementDataUrl),
            AddressablesCatalogUrlRoot = Pick(over?.AddressablesCatalogUrlRoot, AddressablesCatalogUrlRoot),
            IsProductionAddressables = over?.IsProductionAddressables ?? IsProductionAddressables,
            ApiUrl = Trusted(over?.ApiUrl, ApiUrl),
            GatewayUrl = Trusted(over?.GatewayUrl, GatewayUrl),
            KibanaLogUrl = Trusted(over?.KibanaLogUrl, KibanaLogUrl),
            ChattingServerAddress = Pick(over?.ChattingServerAddress, ChattingServerAddress),
            ProhibitedWordBlackListUri = Trusted(over?.ProhibitedWordBlackListUri, ProhibitedWordBlackListUri),
            ProhibitedWordWhiteListUri = Trusted(over?.ProhibitedWordWhiteListUri, ProhibitedWordWhiteListUri),
            CustomerServiceUrl = Trusted(over?.CustomerServiceUrl, CustomerServiceUrl),
            BundleVersion = BundleVersion,
        };

        static string? Pick(string? over, string? own) => string.IsNullOrEmpty(over) ? own : over;

        static string? Trusted(string? over, string? own) =>
            Pick(over, own) is { Length: > 0 } url && !IsTrusted(url) ? Refuse(url) : Pick(over, own);
    }
}

public sealed class ServerInfoData
{
    public ServerInfoConnectionGroupData[]? ConnectionGroups { get; set; }

    /// <summary>`address` is that of a server that was typed in.</summary>
    public ServerInfoConnectionGroupData? GetConnectionGroup(string name, string version, string address = "") =>
        ConnectionGroups?.FirstOrDefault(group => string.Equals(group?.Name, name, StringComparison.Ordinal))?.At(address)
        .GetOverrided(version);
}
