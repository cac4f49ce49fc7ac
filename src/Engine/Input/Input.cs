using System.Numerics;

namespace Zorv.Engine;

public enum TouchPhase
{
    Began,
    Moved,
    Stationary,
    Ended,
    Canceled,
}

/// <summary>One finger on the screen, or what stands for one. Positions are pixels from the window's lower left corner.</summary>
public readonly record struct Touch(int Finger, TouchPhase Phase, Vector2 Position, Vector2 Delta);

public enum Key
{
    /// <summary>Escape, or a phone's back key.</summary>
    Back,
    Enter,
    Erase,
    Delete,
    Left,
    Right,
    Up,
    Down,
    Home,
    End,
    Tab,
}

/// <summary>What the player does, as the running frame sees it. The window, or a test, reports; everybody else reads.</summary>
public static class Input
{
    private static readonly List<Touch> Now = [];
    private static readonly Queue<(int Finger, TouchPhase Phase, Vector2 Position)> Reports = new();
    private static readonly List<(int Finger, TouchPhase Phase, Vector2 Position)> Postponed = [];
    private static readonly HashSet<Key> Reported = [], Pressed = [];
    private static string reportedText = "", text = "";
    private static float reportedWheel;

    /// <summary>In the order in which the fingers came.</summary>
    public static IReadOnlyList<Touch> Touches => Now;

    /// <summary>Characters typed since the last frame.</summary>
    public static string Typed => text;

    /// <summary>
    /// Turns of the wheel since the last frame, upwards positive. A list that scrolls with them takes them; the window makes a pinch of
    /// the rest.
    /// </summary>
    public static float Wheel { get; private set; }

    public static float TakeWheel()
    {
        var turns = Wheel;
        Wheel = 0;
        return turns;
    }

    /// <summary>Where the mouse hovers, pressed or not.</summary>
    public static Vector2 Pointer { get; set; }

    /// <summary>How the device is held. Zero on one that can't tell, as a desktop, and while it is switched off.</summary>
    public static Quaternion Attitude => IsAttitudeOn ? attitude : default;

    /// <summary>Costs power, so a screen that needs it switches it on for as long.</summary>
    public static bool IsAttitudeOn { get; set; }

    public static void ReportAttitude(Quaternion value) => attitude = value;

    private static Quaternion attitude;

    public static bool IsPressed(Key key) => Pressed.Contains(key);

    /// <summary>Keeps keys and text from those that look later in this frame.</summary>
    public static void TakeKeyboard()
    {
        Pressed.Clear();
        text = "";
    }

    public static void Report(int finger, TouchPhase phase, Vector2 position) => Reports.Enqueue((finger, phase, position));

    public static void ReportKey(Key key) => Reported.Add(key);

    public static void ReportTyped(string characters) => reportedText += characters;

    public static void ReportWheel(float turns) => reportedWheel += turns;

    /// <summary>
    /// Takes over what was reported. A finger shows each of its phases for a whole frame, so that a quick tap isn't lost.
    /// </summary>
    internal static void BeginFrame()
    {
        for (var i = Now.Count - 1; i >= 0; i--)
        {
            if (Now[i].Phase >= TouchPhase.Ended)
                Now.RemoveAt(i);
            else
                Now[i] = Now[i] with { Phase = TouchPhase.Stationary, Delta = default };
        }
        while (Reports.TryDequeue(out var report))
            if (IsPostponed(report.Finger) || !Take(report.Finger, report.Phase, report.Position))
                Postponed.Add(report);
        foreach (var report in Postponed)
            Reports.Enqueue(report);
        Postponed.Clear();
        Pressed.Clear();
        foreach (var key in Reported)
            Pressed.Add(key);
        Reported.Clear();
        text = reportedText;
        reportedText = "";
        Wheel = reportedWheel;
        reportedWheel = 0;
    }

    private static bool IsPostponed(int finger)
    {
        foreach (var report in Postponed)
            if (report.Finger == finger)
                return true;
        return false;
    }

    internal static void Reset()
    {
        KeyFingers.IsOn = false;
        Now.Clear();
        Reports.Clear();
        Reported.Clear();
        Pressed.Clear();
        text = "";
        reportedText = "";
        Wheel = 0;
        reportedWheel = 0;
        Pointer = default;
        attitude = default;
        IsAttitudeOn = false;
    }

    /// <summary>False when the finger's last phase must be seen first.</summary>
    private static bool Take(int finger, TouchPhase phase, Vector2 position)
    {
        var i = Now.FindIndex(touch => touch.Finger == finger);
        if (i < 0)
        {
            // A finger that was never put down can't move or leave.
            if (phase == TouchPhase.Began)
                Now.Add(new Touch(finger, phase, position, default));
            return true;
        }
        var old = Now[i];
        if (old.Phase is TouchPhase.Began or TouchPhase.Ended or TouchPhase.Canceled || phase >= TouchPhase.Ended
            && old.Phase == TouchPhase.Moved)
            return false;
        if (phase == TouchPhase.Moved && position == old.Position)
            return true;
        Now[i] = new Touch(finger, phase == TouchPhase.Began ? TouchPhase.Moved : phase, position, old.Delta + position - old.Position);
        return true;
    }
}
