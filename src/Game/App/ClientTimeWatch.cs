namespace Zorv.App;

/// <summary>
/// The server's clock: its time at the last synchronisation and what has passed since. Whatever the game dates or counts down reads it.
/// Times are ticks of 100 nanoseconds since the year 1.
/// </summary>
public sealed class ClientTimeWatch : MonoSingleton<ClientTimeWatch>
{
    public static readonly DateTime UnixEpoch = DateTime.UnixEpoch;

    /// <summary>Countdowns look some years ahead of the clock, and must not come to the end of all dates.</summary>
    private static readonly long latest = new DateTime(9000, 1, 1).Ticks;

    private long lastSyncedServerTimeInTick, roundTripOffsetTicks, elapsedSinceLastSync, lastPacketSentTick;

    /// <summary>Asks the server for its time. The network client sets it.</summary>
    public static Action SendTimeSync { get; set; } = static () => { };

    public long DeltaTicks { get; set; }

    public bool Initialized => lastSyncedServerTimeInTick != 0;

    public DateTime LastSyncedServerTime => new(lastSyncedServerTimeInTick);

    /// <summary>The device's own time until the first synchronisation.</summary>
    public long CurrentTicks => Initialized ? lastSyncedServerTimeInTick + elapsedSinceLastSync + roundTripOffsetTicks : DateTime.Now.Ticks;

    public DateTime CurrentTime => new(CurrentTicks);

    public int CurrentTimestamp => DateTimeToUnixTimestamp(CurrentTime);

    /// <summary>Seconds since the request before: reading it counts as sending one.</summary>
    public int ClientUpTime
    {
        get
        {
            if (!Initialized)
                return 0;
            var now = CurrentTicks;
            var passed = lastPacketSentTick == 0 ? 0 : now - lastPacketSentTick;
            lastPacketSentTick = now;
            return (int)Math.Round(TimeSpan.FromTicks(passed).TotalSeconds, MidpointRounding.ToEven);
        }
    }

    public static int DateTimeToUnixTimestamp(DateTime date) => unchecked((int)((date.Ticks - UnixEpoch.Ticks) / TimeSpan.TicksPerSecond));

    public static DateTime UnixTimeStampToDateTime(int second) => UnixEpoch.AddSeconds(second);

    public void RequestNetworkTimeSync() => SendTimeSync();

    /// <summary>The offset is the way of the answer.</summary>
    public void SyncServerDateTimeByTick(long timestamp, long offset)
    {
        SyncServerTimeTicksForDeserialize(timestamp);
        if (Math.Abs((double)offset) < TimeSpan.TicksPerDay)
            roundTripOffsetTicks = offset;
    }

    public void SyncServerTimeTicks(long timeTicks) => SyncServerDateTimeByTick(timeTicks, 0);

    /// <summary>In passing, with any answer: the known offset stays. A time that can't be would end whatever reads the clock.</summary>
    public void SyncServerTimeTicksForDeserialize(long timeTicks)
    {
        if (timeTicks < 0 || timeTicks > latest)
            return;
        lastSyncedServerTimeInTick = timeTicks;
        DeltaTicks = 0;
        elapsedSinceLastSync = 0;
    }

    /// <summary>Every answer brings it, but only a login starts the clock.</summary>
    public static void TakeServerTime(long timeTicks)
    {
        if (IsAlive && Instance.Initialized)
            Instance.SyncServerTimeTicksForDeserialize(timeTicks);
    }

    protected override void Update()
    {
        if (!Initialized)
            return;
        DeltaTicks = Truncate.ToInt64(Time.UnscaledDelta * TimeSpan.TicksPerSecond);
        elapsedSinceLastSync += DeltaTicks;
    }
}

/// <summary>Milliseconds of play, for effects.</summary>
public static class TimeUtility
{
    public static int TimeMs() => Truncate.ToInt32(Time.Now * 1000f);

    public static int ElapsedMs(int startTimeMs) => TimeMs() - startTimeMs;

    public static float ElapsedRatio(int startTimeMs, int durationMs) => (float)ElapsedMs(startTimeMs) / durationMs;
}
