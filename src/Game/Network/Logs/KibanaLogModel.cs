using System.Globalization;

namespace Zorv.Network;

/// <summary>A record for the remote log. What is null stays out of it.</summary>
public sealed class KibanaLogModel
{
    public string Time { get; set; } = DateTimeOffset.Now.ToString("o");

    /// <summary>Null before the login.</summary>
    public long? AccountId { get; set; } = AssetHost.AccountServerId() is not 0 and var id ? id : null;

    public string? Type { get; set; }
    public string? Message { get; set; }
    public string? Account { get; set; }
    public string? LastServer { get; set; } = GameConfig.Instance.FindLastServer();
    public string? LastLoginName { get; set; } = GameConfig.Instance.FindLastLoginName();
    public string? Revision { get; set; } = $"{Persistent.BuildVcsRevisionNumber}({Persistent.BuildVcsStreamName})";
    public long? PublisherAccountId { get; set; }

    public void SetAccountId(long accountId) => AccountId = accountId;

    /// <summary>Before a login the record is about the account that played here last.</summary>
    public KibanaLogModel ForLastAccount()
    {
        AccountId ??= long.TryParse(Settings.Get(UITitle.SAVE_UID_KEY).Replace(" ", ""), NumberStyles.None, CultureInfo.InvariantCulture,
            out var id) ? id : null;
        return this;
    }

    public void SendLog()
    {
        if (KibanaLoggingConfiguration.IsAlive)
            KibanaLoggingConfiguration.Instance.SendLog(JsonService.SerializePlainObject(this), null);
        else
            Log.Warning($"{Type}: {Message}");
    }
}
