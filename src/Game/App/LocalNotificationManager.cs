using System.Globalization;

namespace Zorv.App;

public enum NotificationStyle
{
    None = 0,
    NoSound = 2,
    Default = 3,
    Popup = 4,
}

public enum LockScreenDisplay
{
    Secret = -1,
    Private = 0,
    Public = 1,
}

public record struct LocalNotificationChannel(string Id, string Name, NotificationStyle NotificationStyle,
    LockScreenDisplay LockScreenDisplay);

public record struct LocalNotification(int? Id, string Title, string Text, DateTime? TriggerTime, string SmallIcon, string LargeIcon,
    string SubTitle);

/// <summary>What a desktop has in place of a phone's notifications: a schedule in memory, told in the log.</summary>
public static class NotificationSchedule
{
    private static readonly Dictionary<int, (string Channel, LocalNotification Notification)> Waiting = [];

    public static IReadOnlyCollection<(string Channel, LocalNotification Notification)> All => Waiting.Values;

    public static void Add(int id, string channel, LocalNotification notification)
    {
        Waiting[id] = (channel, notification);
        Log.Message($"At {notification.TriggerTime:HH:mm}: {notification.Title}");
    }

    public static void Remove(int id) => Waiting.Remove(id);

    public static void Clear() => Waiting.Clear();
}

/// <summary>Reminds an absent player of what has filled up meanwhile.</summary>
public sealed class LocalNotificationManager : MonoSingleton<LocalNotificationManager>
{
    private const string Channel = "notification_local_ch_01";

    private Dictionary<string, LocalNotificationChannel> channelDict = [];

    public bool WasInitialized { get; set; }

    protected override void OnCreate()
    {
        if (Init([new(Channel, "default", NotificationStyle.Default, LockScreenDisplay.Public)]))
            RemoveAllScheduledNotifications();
    }

    public bool Init(IReadOnlyList<LocalNotificationChannel> notificationChannels)
    {
        channelDict = notificationChannels.ToDictionary(static channel => channel.Id);
        return WasInitialized = notificationChannels.Count > 0;
    }

    protected override void OnPause(bool paused)
    {
        if (!WasInitialized)
            return;
        if (!paused)
            RemoveAllScheduledNotifications();
        else if (ClientSaveDataRepository.IsAlive && ClientSaveDataRepository.Instance.Contains<ClientOption>()
            && ClientSaveDataRepository.Instance.Get<ClientOption>().NotificationApCharge == ToggleValue.On)
            RegistApNotificationSchedule();
    }

    /// <summary>False for a time that has passed, or an unknown channel.</summary>
    public bool Send(LocalNotification notification, string channelId)
    {
        var now = ClientTimeWatch.Instance.CurrentTime;
        notification.TriggerTime ??= now.AddSeconds(1);
        if (!WasInitialized || !channelDict.ContainsKey(channelId) || notification.TriggerTime <= now)
            return false;
        var id = notification.Id ?? unchecked((int)(XXHashService.CalculateHash(now.ToString("yyMMddHHmmssffffff",
            CultureInfo.InvariantCulture)) & int.MaxValue) + Random.Shared.Next(10000));
        NotificationSchedule.Add(id, channelId, notification);
        return true;
    }

    public void RemoveScheduledNotification(int id) => NotificationSchedule.Remove(id);

    public void RemoveAllScheduledNotifications() => NotificationSchedule.Clear();

    /// <summary>For the moment at which the action points are full.</summary>
    public void RegistApNotificationSchedule()
    {
        const CurrencyTypes points = CurrencyTypes.ActionPoint;
        if (ZorvAccount.Instance.CurrencyInfo.DBCache is not AccountCurrencyDB currency
            || !currency.CurrencyDict.TryGetValue(points, out var amount) || !currency.UpdateTimeDict.TryGetValue(points, out var since)
            || DataManager.Get<AccountExpInfoData>() is not AccountExpInfoData levels
            || !levels.TryGetValue(ZorvAccount.Instance.AccountInfo.Level, out var level)
            || DataManager.Get<CurrencyData>() is not CurrencyData currencies || !currencies.TryGetValue(points, out var row))
            return;
        var missing = level.APAutoChargeMax - amount;
        if (missing <= 0 || row.AutoChargeMsc < 1 || row.AutoChargeAmount < 1)
            return;
        Remind("ApMax", since.AddMilliseconds(missing / row.AutoChargeAmount * row.AutoChargeMsc));
    }

    private void Remind(string what, DateTime when)
    {
        if (DataManager.Get<LocalizeData>() is LocalizeData texts)
            Send(new(null, texts.GetText("Push_Title_" + what), texts.GetText("Push_Text_" + what), when, "icon_0", "icon_1", ""), Channel);
    }
}
