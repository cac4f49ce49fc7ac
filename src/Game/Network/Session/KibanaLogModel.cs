namespace Zorv.Network;

/// A record for the remote log.
public sealed class KibanaLogModel
{
    /// Posts a record. Until a session knows the log's address, records stay in the engine's log.
    public static Action<KibanaLogModel> Sender { get; set; } = static record => Log.Warning($"{record.Type}: {record.Message}");

    public string Time { get; set; } = DateTimeOffset.Now.ToString("o");
    public long? AccountId { get; set; }
    public string? Type { get; set; }
    public string? Message { get; set; }

    public void SetAccountId(long accountId) => AccountId = accountId;

    public void SendLog() => Sender(this);
}
