namespace Zorv.Ui;

/// <summary>A badge that shows while the server has something of its kind to tell.</summary>
public sealed class RedDotChangedMessageReceiver : Behaviour
{
    [Bind(Optional = true)] public SceneObject? redDot;
    public ServerNotificationFlag flag;

    /// <summary>The arena knows by itself whether its daily reward still waits.</summary>
    public static Func<bool> HasArenaReward { get; set; } = static () => false;

    protected override void OnCreate() => this.Hear<RedDotChangedMessage>(_ => SetRedDot());

    protected override void OnEnable() => SetRedDot();

    public void SetRedDot()
    {
        if (redDot != null)
            redDot.SetActive(ShowRedDot());
    }

    public bool ShowRedDot() => (SessionTask.NotificationFlag & flag) != 0
        || flag.HasFlag(ServerNotificationFlag.CanReceiveArenaDailyReward)
        && (flag & (ServerNotificationFlag.NewMailArrived | ServerNotificationFlag.HasUnreadMail)) == 0 && HasArenaReward();
}
