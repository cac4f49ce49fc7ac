using System.Diagnostics;
using System.Numerics;
using Raylib_cs;

namespace Zorv.Engine.Desktop;

/// <summary>Turns what mouse and keyboard do into touches, keys and typed text.</summary>
internal sealed class WindowInput(ClickWatch? clicks) : IDisposable
{
    private const int Mouse = 0, PinchA = 10, PinchB = 11, PinchFrames = 6;
    private const float PinchNear = 60, PinchFar = 110;

    private static readonly (KeyboardKey From, Key To)[] Keys =
    [
        (KeyboardKey.Escape, Key.Back), (KeyboardKey.Enter, Key.Enter), (KeyboardKey.KpEnter, Key.Enter),
        (KeyboardKey.Backspace, Key.Erase), (KeyboardKey.Delete, Key.Delete),
        (KeyboardKey.Left, Key.Left), (KeyboardKey.Right, Key.Right), (KeyboardKey.Up, Key.Up), (KeyboardKey.Down, Key.Down),
        (KeyboardKey.Home, Key.Home), (KeyboardKey.End, Key.End),
        (KeyboardKey.Tab, Key.Tab),
    ];

    private static readonly (KeyboardKey From, char To)[] FingerKeys =
        [(KeyboardKey.F, 'F'), (KeyboardKey.J, 'J'), (KeyboardKey.D, 'D'), (KeyboardKey.K, 'K')];

    private Vector2 last, pinchAt;
    private bool isDown, isPinchingOut;
    private int pinchFrame = -1;
    private long released;

    public void Dispose() => clicks?.Dispose();

    /// <summary>Takes what has come in since the last look.</summary>
    public void Look()
    {
        var now = Stopwatch.GetTimestamp();
        Raylib.PollInputEvents();
        // The next look forgets that the player wants to close the window.
        if (Raylib.WindowShouldClose())
            GameLoop.Quit();
        if (Raylib.IsMouseButtonReleased(MouseButton.Left))
            released = Stopwatch.GetTimestamp();
        // Whatever Raylib has seen, it has seen end after it began.
        ReportMouse(clicks?.Take(now) is ClickWatch.Click click && click.From > released ? click : null);
        if (Raylib.GetMouseWheelMove() is not 0 and var turns)
            Input.ReportWheel(turns);
        if (KeyFingers.IsOn)
            foreach (var (from, to) in FingerKeys)
                if (Raylib.IsKeyPressed(from))
                    KeyFingers.Press(to);
                else if (Raylib.IsKeyReleased(from))
                    KeyFingers.Release(to);
        // Presses wait in a queue, so that none is lost in a slow frame.
        while (Raylib.GetKeyPressed() is not 0 and var pressed)
        {
            foreach (var (from, to) in Keys)
                if ((int)from == pressed)
                    Input.ReportKey(to);
            foreach (var (from, to) in FingerKeys)
                if (KeyFingers.IsOn && (int)from == pressed && !Raylib.IsKeyPressed(from))
                    Tap(from, to);
            if (pressed == (int)KeyboardKey.V && (Raylib.IsKeyDown(KeyboardKey.LeftControl) || Raylib.IsKeyDown(KeyboardKey.RightControl)))
                Input.ReportTyped(Raylib.GetClipboardText_());
        }
        foreach (var (from, to) in Keys)
            if (Raylib.IsKeyPressedRepeat(from))
                Input.ReportKey(to);
        while (Raylib.GetCharPressed() is > 0 and var code)
            Input.ReportTyped(char.ConvertFromUtf32(code));
    }

    /// <summary>A key that came down and went up, or up and down, between two looks: only the queue tells of it.</summary>
    private static void Tap(KeyboardKey from, char to)
    {
        KeyFingers.Release(to);
        KeyFingers.Press(to);
        if (!Raylib.IsKeyDown(from))
            KeyFingers.Release(to);
    }

    private static Vector2 PlaceOf(Vector2 mouse)
    {
        var place = mouse * new Vector2((float)Screen.Width / Math.Max(1, Raylib.GetScreenWidth()),
            (float)Screen.Height / Math.Max(1, Raylib.GetScreenHeight()));
        return place with { Y = Screen.Height - place.Y };
    }

    private static Vector2 PlaceOf(ClickWatch.Click click) => PlaceOf(new Vector2(click.X, click.Y) - Raylib.GetWindowPosition());

    private void ReportMouse(ClickWatch.Click? unseen)
    {
        var place = PlaceOf(Raylib.GetMousePosition());
        Input.Pointer = place;
        if (Raylib.IsMouseButtonPressed(MouseButton.Left))
        {
            // A stick stands where the finger went down, however far it has come within a slow frame.
            var began = clicks?.Open is ClickWatch.Click press && press.From > released ? PlaceOf(press) : place;
            Input.Report(Mouse, TouchPhase.Began, began);
            if (began != place)
                Input.Report(Mouse, TouchPhase.Moved, place);
        }
        else if (isDown && place != last)
            Input.Report(Mouse, TouchPhase.Moved, place);
        if (Raylib.IsMouseButtonReleased(MouseButton.Left))
            Input.Report(Mouse, TouchPhase.Ended, place);
        else if (unseen != null && !isDown && !Raylib.IsMouseButtonDown(MouseButton.Left) && Raylib.IsWindowFocused()
            && Raylib.IsCursorOnScreen())
            ReportClick(PlaceOf(unseen));
        isDown = Raylib.IsMouseButtonDown(MouseButton.Left);
        last = place;
    }

    private static void ReportClick(Vector2 place)
    {
        if (place.X < 0 || place.Y < 0 || place.X > Screen.Width || place.Y > Screen.Height)
            return;
        Input.Report(Mouse, TouchPhase.Began, place);
        Input.Report(Mouse, TouchPhase.Ended, place);
    }

    /// <summary>Turns of the wheel that nothing has used become two fingers that move apart or together around the pointer.</summary>
    public void PinchWithWheel()
    {
        if (pinchFrame < 0)
        {
            var turns = Input.TakeWheel();
            if (turns == 0 || isDown)
                return;
            pinchFrame = 0;
            pinchAt = Input.Pointer;
            isPinchingOut = turns > 0;
        }
        var share = (float)pinchFrame / PinchFrames;
        var apart = new Vector2(isPinchingOut ? PinchNear + (PinchFar - PinchNear) * share : PinchFar + (PinchNear - PinchFar) * share, 0);
        var phase = pinchFrame == 0 ? TouchPhase.Began : pinchFrame < PinchFrames ? TouchPhase.Moved : TouchPhase.Canceled;
        Input.Report(PinchA, phase, pinchAt - apart);
        Input.Report(PinchB, phase, pinchAt + apart);
        pinchFrame = pinchFrame == PinchFrames ? -1 : pinchFrame + 1;
    }
}
