namespace Zorv.Accounts;

/// <summary>A day has begun in the open game, and all that it renews is known.</summary>
public sealed class NewDayMessage : BaseMessage;

// What a login brings and each day renews, for a game that stays open.
public sealed partial class ZorvAccount
{
    private static readonly TimeSpan PauseAfterFailure = TimeSpan.FromMinutes(1);

    private DateTime syncedAt, askedAt;
    private Routine? asking;

    /// <summary>
    /// The lobby and the lists of missions call it as long as they stand: nothing else tells that it is four. A server that can't answer
    /// then is asked again, and the player, having touched nothing, never hears of it.
    /// </summary>
    public void RenewOnNewDay()
    {
        var now = ServerClock.Now;
        if (AccountInfo.SessionKey == null || TimeService.IsSameDay(syncedAt, now) || asking is { IsDone: false }
            || (now - askedAt).Duration() < PauseAfterFailure)
            return;
        askedAt = now;
        var day = new AccountNewDayNetworkTask();
        asking = NetworkTaskManager.Request(day, _ =>
        {
            if (!day.IsAnswered)
                return;
            Mission.RequestAll();
            // Calls are answered in their order: behind this one, all lists are there.
            NetworkTaskManager.Send<NetworkTimeSyncTask>(done: static _ => MessagingSystem.Instance.TriggerMessage(new NewDayMessage()));
        });
    }

    private void ForgetDay()
    {
        syncedAt = default;
        askedAt = default;
        asking = null;
    }
}
