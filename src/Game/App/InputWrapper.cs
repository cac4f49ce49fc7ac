using System.Numerics;

namespace Zorv.App;

/// <summary>Whether and where the player presses; only the first finger counts.</summary>
public static class InputWrapper
{
    private static Touch? First => Input.Touches is [var touch, ..] ? touch : null;

    public static bool GetTouchDown() => First is { Phase: TouchPhase.Began };

    public static bool IsPressed() => First is { Phase: TouchPhase.Moved or TouchPhase.Stationary };

    /// <summary>A cancelled touch does not count.</summary>
    public static bool GetTouchUp() => First is { Phase: TouchPhase.Ended };

    public static bool IsMultitapNow() => Input.Touches.Count > 1;

    public static int GetTouchCount() => Input.Touches.Count;

    /// <summary>Pixels; nothing pressed gives zero.</summary>
    public static Vector3 GetInputPosition() => First is Touch touch ? new Vector3(touch.Position, 0) : default;
}
