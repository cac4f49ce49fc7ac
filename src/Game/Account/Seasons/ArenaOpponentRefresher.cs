/*
 * Keeps two deadlines on the server's clock, one for the list of opponents and one for the team
 * that was set, and turns them into time left and yes-or-no answers. Sync moves the first deadline
 * and starts a routine that looks at it each frame and sends one message when it has passed.
 * StopAutoRefreshTimer ends that wait without a message.
 */
using System.Collections;

namespace Zorv.Accounts;

public sealed class NeedToRefreshArenaOpponentsMessage : BaseMessage;

/// <summary>Until when the list of opponents holds, and until when the team that was set may still fight.</summary>
public sealed class ArenaOpponentRefresher
{
    private DateTime autoRefreshLimitTime, echelonSettingLimitTime;
    private Routine? autoRefreshRoutine;

    public bool NeedRefresh => TimeToRefresh <= TimeSpan.Zero;

    public TimeSpan TimeToRefresh => GetTimeLimit(autoRefreshLimitTime);

    public bool CanEnterBattle => TimeToBattle > TimeSpan.Zero;

    public TimeSpan TimeToBattle => GetTimeLimit(echelonSettingLimitTime);

    /// <summary>Without the server's clock nothing is ever due.</summary>
    public static TimeSpan GetTimeLimit(DateTime dateTime)
    {
        // TimeSpan.MaxValue makes NeedRefresh false and CanEnterBattle true, even for a deadline
        // that was never set.
        if (!ClientTimeWatch.IsAlive)
            return TimeSpan.MaxValue;
        var left = dateTime - ClientTimeWatch.Instance.CurrentTime;
        return left > TimeSpan.Zero ? left : TimeSpan.Zero;
    }

    /// <summary>A new list has come.</summary>
    public void Sync()
    {
        SyncAutoRefreshLimitTime();
        // The deadline is moved first because the new routine tests it at once, and the old
        // routine is stopped so that repeated calls leave one waiting.
        UIManager.Instance.StopRoutine(autoRefreshRoutine);
        autoRefreshRoutine = UIManager.Instance.StartRoutine(CoUpdateAutoRefresh());
    }

    public void SyncAutoRefreshLimitTime() =>
        autoRefreshLimitTime = ServerClock.Now.AddMilliseconds(ConstData.ArenaData.AutoRefreshIntervalMilliSeconds);

    public void SyncEchelonSettingLimitTime() =>
        echelonSettingLimitTime = ServerClock.Now.AddMilliseconds(ConstData.ArenaData.EchelonSettingIntervalMilliSeconds);

    public void StopAutoRefreshTimer()
    {
        if (UIManager.IsAlive)
            UIManager.Instance.StopRoutine(autoRefreshRoutine);
        autoRefreshRoutine = null;
        // This lies in the past, so NeedRefresh turns true while the clock runs.
        autoRefreshLimitTime = DateTime.MinValue;
    }

    private IEnumerator CoUpdateAutoRefresh()
    {
        while (!NeedRefresh)
            yield return null;
        // Cleared before the message, or a listener that calls Sync during it would have its new
        // routine's handle wiped.
        autoRefreshRoutine = null;
        MessagingSystem.Instance.TriggerMessage(new NeedToRefreshArenaOpponentsMessage());
    }
}
