using System.Numerics;

namespace Zorv.App;

/// Whether and where the player presses; only the first finger counts.
public static class InputWrapper
{
    private static Touch? First => Input.Touches is [var touch, ..] ? touch : null;

    public static bool GetTouchDown() => First is { Phase: TouchPhase.Began };

    public static bool IsPressed() => First is { Phase: TouchPhase.Moved or TouchPhase.Stationary };

    /// A cancelled touch does not count.
    public static bool GetTouchUp() => First is { Phase: TouchPhase.Ended };

    public static bool IsMultitapNow() => Input.Touches.Count > 1;

    public static int GetTouchCount() => Input.Touches.Count;

    /// Pixels; nothing pressed gives zero.
    public static Vector3 GetInputPosition() => First is { } touch ? new Vector3(touch.Position, 0) : default;
}
