using System.Numerics;
using Raylib_cs;

namespace Zorv.Engine.Desktop;

/// Turns what mouse and keyboard do into touches, keys and typed text.
internal sealed class WindowInput
{
    private const int Mouse = 0, PinchA = 10, PinchB = 11, PinchFrames = 6;
    private const float PinchNear = 60, PinchFar = 110;

    private static readonly (KeyboardKey From, Key To)[] Keys =
    [
        (KeyboardKey.Escape, Key.Back), (KeyboardKey.Enter, Key.Enter), (KeyboardKey.KpEnter, Key.Enter), (KeyboardKey.Backspace, Key.Erase), (KeyboardKey.Delete, Key.Delete),
        (KeyboardKey.Left, Key.Left), (KeyboardKey.Right, Key.Right), (KeyboardKey.Home, Key.Home), (KeyboardKey.End, Key.End), (KeyboardKey.Tab, Key.Tab),
    ];

    private Vector2 last, pinchAt;
    private bool isDown, isPinchingOut;
    private int pinchFrame = -1;

    public void Report()
    {
        var scale = new Vector2((float)Screen.Width / Math.Max(1, Raylib.GetScreenWidth()), (float)Screen.Height / Math.Max(1, Raylib.GetScreenHeight()));
        var place = Raylib.GetMousePosition() * scale;
        place.Y = Screen.Height - place.Y;
        Input.Pointer = place;
        if (Raylib.IsMouseButtonPressed(MouseButton.Left))
            Input.Report(Mouse, TouchPhase.Began, place);
        else if (isDown && place != last)
            Input.Report(Mouse, TouchPhase.Moved, place);
        if (Raylib.IsMouseButtonReleased(MouseButton.Left))
            Input.Report(Mouse, TouchPhase.Ended, place);
        isDown = Raylib.IsMouseButtonDown(MouseButton.Left);
        last = place;

        if (Raylib.GetMouseWheelMove() is not 0 and var turns)
            Input.ReportWheel(turns);
        foreach (var (from, to) in Keys)
            if (Raylib.IsKeyPressed(from) || Raylib.IsKeyPressedRepeat(from))
                Input.ReportKey(to);
        while (Raylib.GetCharPressed() is > 0 and var code)
            Input.ReportTyped(char.ConvertFromUtf32(code));
    }

    /// Turns of the wheel that nothing has used become two fingers that move apart or together around the pointer.
    public void PinchWithWheel()
    {
        if (pinchFrame < 0)
        {
            var turns = Input.TakeWheel();
            if (turns == 0 || isDown)
                return;
            (pinchFrame, pinchAt, isPinchingOut) = (0, Input.Pointer, turns > 0);
        }
        var share = (float)pinchFrame / PinchFrames;
        var apart = new Vector2(isPinchingOut ? PinchNear + (PinchFar - PinchNear) * share : PinchFar + (PinchNear - PinchFar) * share, 0);
        var phase = pinchFrame == 0 ? TouchPhase.Began : pinchFrame < PinchFrames ? TouchPhase.Moved : TouchPhase.Canceled;
        Input.Report(PinchA, phase, pinchAt - apart);
        Input.Report(PinchB, phase, pinchAt + apart);
        pinchFrame = pinchFrame == PinchFrames ? -1 : pinchFrame + 1;
    }
}
