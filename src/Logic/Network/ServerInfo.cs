namespace Zorv.Network;

/// <summary>
/// One server environment and its addresses. Its override groups hold for application versions that begin with their name.
/// </summary>
public sealed class ServerInfoConnectionGroupData
{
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

    /// <summary>What holds for an application version. The group itself stays as it is.</summary>
    public ServerInfoConnectionGroupData GetOverrided(string version)
    {
        // An override without a name would fit every version; it fits none.
        var over = OverrideConnectionGroups?.FirstOrDefault(group => !string.IsNullOrEmpty(group.Name) && version.StartsWith(group.Name, StringComparison.Ordinal));
        return new()
        {
            Name = Name,
            ManagementDataUrl = Pick(over?.ManagementDataUrl, ManagementDataUrl),
            AddressablesCatalogUrlRoot = Pick(over?.AddressablesCatalogUrlRoot, AddressablesCatalogUrlRoot),
            IsProductionAddressables = over?.IsProductionAddressables ?? IsProductionAddressables,
            ApiUrl = Pick(over?.ApiUrl, ApiUrl),
            GatewayUrl = Pick(over?.GatewayUrl, GatewayUrl),
            KibanaLogUrl = Pick(over?.KibanaLogUrl, KibanaLogUrl),
            ChattingServerAddress = Pick(over?.ChattingServerAddress, ChattingServerAddress),
            ProhibitedWordBlackListUri = Pick(over?.ProhibitedWordBlackListUri, ProhibitedWordBlackListUri),
            ProhibitedWordWhiteListUri = Pick(over?.ProhibitedWordWhiteListUri, ProhibitedWordWhiteListUri),
            CustomerServiceUrl = Pick(over?.CustomerServiceUrl, CustomerServiceUrl),
            BundleVersion = BundleVersion,
        };

        static string? Pick(string? over, string? own) => string.IsNullOrEmpty(over) ? own : over;
    }
}

public sealed class ServerInfoData
{
    public ServerInfoConnectionGroupData[]? ConnectionGroups { get; set; }

    public ServerInfoConnectionGroupData? GetConnectionGroup(string name, string version) =>
        ConnectionGroups?.FirstOrDefault(group => string.Equals(group.Name, name, StringComparison.Ordinal))?.GetOverrided(version);
}
