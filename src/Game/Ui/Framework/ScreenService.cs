namespace Zorv.Ui;

/// <summary>The shapes of screen that layouts are made for, and what becomes of those beyond.</summary>
public static class ScreenService
{
    public const float MostNarrowAspectRatioDefault = 4 / 3f;
    public const float MostNarrowAspectRatioInBattle = 2960 / 1440f;
    public const float MostWideAspectRatio = 13 / 6f;
    public const float StandardFieldOfView = 10;
    public const uint StandardWidth = 2960, StandardHeight = 1440;
    public const float StandardAspectRatio = 2960 / 1440f;

    public static float MostNarrowAspectRatio { get; set; } = MostNarrowAspectRatioDefault;

    public static float ScreenAspectRatio => Screen.Aspect;

    public static float ClampedScreenAspectRatio => Math.Min(Math.Max(ScreenAspectRatio, MostNarrowAspectRatio), MostWideAspectRatio);

    public static float TooWideToValidAspectMultiplier => Math.Min(MostWideAspectRatio / ScreenAspectRatio, 1);

    public static float TooNarrowToValidAspectMultiplier => Math.Max(MostNarrowAspectRatio / ScreenAspectRatio, 1);

    private static bool IsBoxed => GraphicsManager.IsAlive && GraphicsManager.Instance.NeedsTopBottomLetterBox;

    /// <summary>A window has no bars inside its picture.</summary>
    public static float IndicatorBarRatio => 0;

    public static float SafeAreaScaleFactor => IsBoxed ? 1 : Math.Min(1, TooWideToValidAspectMultiplier);

    /// <summary>
    /// Battles may be boxed to their own shape; `forceDefault` gives the usual one back for a while. Nothing outside a battle.
    /// </summary>
    public static void ChangeMostNarrowAspectRatio(bool forceDefault)
    {
        if (!TaskManager.IsAlive || !GraphicsManager.IsAlive || TaskManager.Instance.GetTask<ZorvBattleTask>() is not { Battle: not null })
            return;
        if (DeviceSaveDataRepository.IsAlive && DeviceSaveDataRepository.Instance.Contains<DeviceOption>()
            && DeviceSaveDataRepository.Instance.Get<DeviceOption>().LetterBoxInBattle != ToggleValue.Off)
            GraphicsManager.Instance.ChangeMostNarrowAspectRatio(forceDefault ? MostNarrowAspectRatioDefault
                : MostNarrowAspectRatioInBattle);
    }

    /// <summary>Wider upwards on narrow screens, so that the view to the sides stays.</summary>
    public static float GetScaledFov(float fieldOfView) => ScreenAspectRatio >= MostNarrowAspectRatio + float.Epsilon
        ? fieldOfView
        : 2 * MathF.Atan(MathF.Tan(fieldOfView * 0.5f * 0.017453292f) * MostNarrowAspectRatio / ScreenAspectRatio) * 57.29578f;
}
