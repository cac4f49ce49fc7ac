using System.Numerics;

namespace Zorv.Presentation;

/// <summary>The narrowest picture that a camera accepts, where it isn't the usual one.</summary>
public sealed class CameraFovLimiter : Behaviour
{
    /// <summary>Width and height.</summary>
    public Vector2 aspectLimit = new(4, 3);

    public float LimitedAspectRatio => aspectLimit.Y == 0 ? ScreenService.MostNarrowAspectRatio
        : Math.Max(ScreenService.MostNarrowAspectRatio, Math.Min(aspectLimit.X / aspectLimit.Y, ScreenService.MostWideAspectRatio));
}

/// <summary>
/// Stands beside the screen manager. On narrow screens the current camera keeps what lies at its sides and sees more above and below.
/// </summary>
public sealed class CameraFovScaler : Behaviour
{
    /// <summary>Upright layouts see the world as it comes.</summary>
    public void Refresh(Camera? camera)
    {
        if (camera == null)
            return;
        // A boxed battle has widened its view itself.
        var isFree = GetComponent<UIManager>() is { IsPortrait: true }
            || camera.GetComponent<GroundCamera>() is { IsLetterBoxInBattle: true };
        camera.NarrowestAspect = isFree ? 0 : camera.GetComponent<CameraFovLimiter>()?.LimitedAspectRatio
            ?? ScreenService.MostNarrowAspectRatioDefault;
    }
}
