using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Zorv.Engine.Desktop;

public sealed record WindowOptions(string Title)
{
    public int Width { get; init; } = 1280;
    public int Height { get; init; } = 720;

    /// <summary>Draws without showing anything, and without sound.</summary>
    public bool IsHidden { get; init; }

    /// <summary>
    /// Asked again and again, on a thread of its own, while the window opens, which takes its time: after a yes the game takes its next
    /// step there, undrawn.
    /// </summary>
    public Func<bool>? GoesOn { get; init; }
}

/// <summary>The program's window. It runs the game loop, shows what it draws and reports what the player does.</summary>
public sealed class Window : IDisposable
{
    private const string NoWindow = "No window can be opened: there is no display, or its driver lacks OpenGL 3.3.";

    /// <summary>The numbers are GLFW's for a missing platform, a missing OpenGL and one that is too old.</summary>
    private static readonly string[] NoWindowSigns = ["Failed to initialize", "65550", "65542", "65543"];

    private readonly GlDevice device;
    private readonly Stopwatch clock = new();
    private readonly WindowInput input;
    private readonly bool hasSound;
    private double due, nextPicture;
    private bool hadFocus = true, wasMinimised;

    /// <summary>It is seen once there is something to see.</summary>
    private bool isComing;

    public Window(WindowOptions options)
    {
        Raylib.SetTraceLogLevel(TraceLogLevel.Warning);
        unsafe
        {
            Raylib.SetTraceLogCallback(&OnWarning);
        }
        // Pictures of a hidden window are drawn larger instead.
        // Without `AlwaysRunWindow` nothing at all would happen while the window is minimised, not even its end.
        Raylib.SetConfigFlags(ConfigFlags.ResizableWindow | ConfigFlags.AlwaysRunWindow | ConfigFlags.HiddenWindow
            | (!options.IsHidden && HasGraphicsCard ? ConfigFlags.Msaa4xHint : 0));
        isComing = !options.IsHidden;
        var isOpen = false;
        MainThread.IsHeld = true;
        var game = options.GoesOn is Func<bool> goesOn ? Task.Run(() => RunBeside(goesOn, ref isOpen)) : Task.CompletedTask;
        try
        {
            Raylib.InitWindow(options.Width, options.Height, options.Title);
            unsafe
            {
                Raylib.SetTraceLogCallback(null);
            }
            Raylib.SetTraceLogLevel(TraceLogLevel.Error);
            if (!Raylib.IsWindowReady())
                throw new PlatformNotSupportedException(NoWindow);
            // Escape is the back key.
            Raylib.SetExitKey(KeyboardKey.Null);
            Raylib.SetWindowMinSize(480, 270);
            device = new GlDevice();
        }
        finally
        {
            // Without a window, too, the game beside it comes to its end.
            Volatile.Write(ref isOpen, true);
            game.Wait();
            MainThread.IsHeld = false;
        }
        input = new WindowInput(options.IsHidden ? null : new ClickWatch());
        Graphics.Use(device);
        Screen.Resize(Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
        GameLoop.Draw += RenderPipeline.Draw;
        hasSound = !options.IsHidden && SoundDevice.Open();
        Machine.CopyText = Raylib.SetClipboardText;
    }

    /// <summary>Without one, four samples of every pixel would cost a twentieth of the start, and the usual settings don't use them.</summary>
    private static bool HasGraphicsCard =>
        !OperatingSystem.IsLinux() || Directory.Exists("/dev/dri") || File.Exists("/dev/nvidiactl") || File.Exists("/dev/dxg");

    /// <summary>A caller that counts the frames by hand has no use for it.</summary>
    private static void UseSteadyClock() => Time.SteadyClock ??= static () => (double)Stopwatch.GetTimestamp() / Stopwatch.Frequency;

    private void RunBeside(Func<bool> goesOn, ref bool isOpen)
    {
        UseSteadyClock();
        while (!Volatile.Read(ref isOpen))
        {
            var mayStep = goesOn();
            var delta = (float)clock.Elapsed.TotalSeconds;
            clock.Restart();
            if (mayStep)
                GameLoop.Frame(delta, isDrawn: false);
            Thread.Sleep(1);
        }
    }

    /// <summary>Raylib says why it gets no window, and then crashes. This ends the program before.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static unsafe void OnWarning(int level, sbyte* format, sbyte* arguments)
    {
        var said = Logging.GetLogMessage((nint)format, (nint)arguments);
        if (!Array.Exists(NoWindowSigns, said.Contains))
            return;
        Console.Error.WriteLine($"{NoWindow} ({said})");
        Environment.Exit(1);
    }

    /// <summary>Until the player closes the window, the game quits or the system asks the program to end.</summary>
    public void Run()
    {
        using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, End);
        using var terminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, End);
        while (Step())
        {
        }
    }

    /// <summary>A frame on the real clock; false once the program is to end.</summary>
    public bool Step()
    {
        if (GameLoop.QuitRequested)
            return false;
        var delta = (float)clock.Elapsed.TotalSeconds;
        clock.Restart();
        UseSteadyClock();
        Frame(delta);
        return true;
    }

    /// <summary>A second signal doesn't want to wait.</summary>
    private static void End(PosixSignalContext signal)
    {
        signal.Cancel = !GameLoop.QuitRequested;
        GameLoop.Quit();
    }

    /// <summary>One step of the loop, shown at its end.</summary>
    public void Frame(float delta)
    {
        FollowWindow();
        if (GameLoop.IsHurried && Raylib.GetTime() < nextPicture)
        {
            GameLoop.Frame(delta, isDrawn: false);
            input.Look();
            if (!MainThread.IsAwaited)
                Raylib.WaitTime(0.0002);
            return;
        }
        var begun = Raylib.GetTime();
        device.BeginFrame();
        GameLoop.Frame(delta);
        input.PinchWithWheel();
        device.EndFrame();
        if (isComing)
            Raylib.ClearWindowState(ConfigFlags.HiddenWindow);
        isComing = false;
        Raylib.SwapScreenBuffer();
        nextPicture = Math.Max(begun + 1.0 / 60, 3 * Raylib.GetTime() - 2 * begun);
        if (!GameLoop.IsHurried)
            WaitForNext();
    }

    /// <summary>Raylib tells only how buttons stand when it looks at them, so it looks often: a quick tap would else go unseen.</summary>
    private void WaitForNext()
    {
        var now = Raylib.GetTime();
        // After a slow frame the clock begins anew instead of hurrying.
        due = Time.TargetFrameRate <= 0 ? now : Math.Max(due + 1.0 / Time.TargetFrameRate, now);
        while (true)
        {
            input.Look();
            var left = due - Raylib.GetTime();
            if (left <= 0 || MainThread.IsAwaited)
                return;
            Raylib.WaitTime(Math.Min(left, 0.001));
        }
    }

    private void FollowWindow()
    {
        var isMinimised = Raylib.IsWindowMinimized();
        if (!isMinimised)
            Screen.Resize(Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
        if (isMinimised != wasMinimised)
            GameLoop.Pause(wasMinimised = isMinimised);
        var hasFocus = Raylib.IsWindowFocused() || Raylib.IsWindowHidden();
        if (hasFocus == hadFocus)
            return;
        // Another window hears when they are let go.
        KeyFingers.Lift();
        GameLoop.Focus(hadFocus = hasFocus);
    }

    public void Dispose()
    {
        GameLoop.Close();
        Time.SteadyClock = null;
        Machine.CopyText = null;
        input.Dispose();
        GameLoop.Draw -= RenderPipeline.Draw;
        if (hasSound)
            SoundDevice.Close();
        Graphics.Use(null);
        Raylib.CloseWindow();
    }
}
