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

    private static Routine? standing;

    /// <summary>The street comes a little after the screen.</summary>
    public static bool IsReady => standing is not { IsDone: false };

    private static MGSSetting Setting => MGSManager.CreateSetting(Season, Student, Stage);

    public static void Prepare() => MGSManager.Instance.Prepare(Setting);

    /// <summary>Once for all screens, and only where the content has streets.</summary>
    public static void Stand()
    {
        var setting = Setting;
        if (MGSManager.Instance.Setting.StageId == Stage || AssetLoader.Source.Find(setting.DesignLevel.ToLowerInvariant()) == null)
            return;
        UIManager.Instance.Close<UITitleVideoPlay>();
        standing = MGSManager.Instance.StartRoutine(MGSManager.Instance.CoStand(setting));
    }
}
