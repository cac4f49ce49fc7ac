using System.Collections;
using Zorv.MinigameShooting;

namespace Zorv.Screens;

/// <summary>What the screens of a run write in the same way.</summary>
internal static class ShootingLooks
{
    /// <summary>Minutes and seconds.</summary>
    public static string Clock(float seconds) => TimeService.EngineTimeToTimeSpan(seconds).ToString("mm\\:ss", null);
}

/// <summary>A street with everybody in it, to look at the screens of a run.</summary>
internal static class RunSample
{
    private const long Season = 82201, Stage = 822001, Student = 1;

    public static void Prepare() => MGSManager.Instance.Prepare(MGSManager.CreateSetting(Season, Student, Stage));

    public static void Stand()
    {
    }
}
