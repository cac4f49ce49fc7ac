namespace Zorv.Ui;

/// <summary>
/// The one place that slows or stops game time. Of several pauses the latest counts; the base comes back when the last client has resumed.
/// </summary>
public static class TimeScaleService
{
    private static readonly List<object> pausing = [];

    /// <summary>The speed of the game while no screen pauses it.</summary>
    public static float CachedTimeScale { get; private set; } = 1;

    public static float TimeScale => Time.Scale;

    public static float AudioPitch { get; private set; } = 1;

    public static bool IsPaused => Time.Scale == 0;

    public static void Pause(object client, float timeScale, float audioPitch)
    {
        Time.Scale = timeScale;
        AudioPitch = audioPitch;
        if (!pausing.Contains(client))
            pausing.Add(client);
    }

    public static void Resume(object client)
    {
        if (!pausing.Remove(client))
        {
            Time.Scale = CachedTimeScale;
            return;
        }
        // A pauser that is gone can't resume any more.
        pausing.RemoveAll(static other => other is EngineObject { IsDestroyed: true });
        if (pausing.Count == 0)
            Time.Scale = AudioPitch = CachedTimeScale;
    }

    /// <summary>Ends every pause.</summary>
    public static void Set(float timeScale)
    {
        pausing.Clear();
        Time.Scale = AudioPitch = CachedTimeScale = timeScale;
    }
}
