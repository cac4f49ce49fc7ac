namespace Zorv.Screens;

/// <summary>Counts down until the list of opponents grows too old, or until the team that is set may fight no more.</summary>
public sealed class OpponentListRefreshTimer : Behaviour
{
    public enum TimerType
    {
        None = 0,
        ArenaLobby = 1,
        ArenaEntry = 2,
        ArenaFormation = 3,
    }

    private const string Over = "[c][ffa200]00:00[/c]";

    [Bind] public Label timerLabel = null!;
    public TimerType timerType;

    private long shown = -1;

    private TimeSpan Limit => timerType switch
    {
        TimerType.ArenaLobby or TimerType.ArenaEntry => ZorvAccount.Instance.ArenaObject.OpponentRefresher.TimeToRefresh,
        TimerType.ArenaFormation => ZorvAccount.Instance.ArenaObject.OpponentRefresher.TimeToBattle,
        _ => TimeSpan.Zero,
    };

    protected override void OnEnable() => shown = -1;

    /// <summary>The begun second counts. The server's clock may not run yet: then there is nothing to tell.</summary>
    protected override void Update()
    {
        var left = Limit;
        var seconds = left <= TimeSpan.Zero ? 0 : left == TimeSpan.MaxValue ? shown : (long)left.TotalSeconds + 1;
        if (seconds == shown)
            return;
        shown = seconds;
        timerLabel.Text = seconds == 0 ? Over : $"{seconds / 60 % 60:D2}:{seconds % 60:D2}";
    }
}
