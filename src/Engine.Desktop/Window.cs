using System.Diagnostics;
using System.Numerics;
using Raylib_cs;

namespace Zorv.Engine.Desktop;

public sealed record WindowOptions(string Title)
{
    public int Width { get; init; } = 1280;
    public int Height { get; init; } = 720;

    /// Draws without showing anything, and without sound.
    public bool IsHidden { get; init; }
}

/// The program's window. It runs the game loop, shows what it draws and reports what the player does.
public sealed class Window : IDisposable
{
    private readonly GlDevice device;
    private readonly Stopwatch clock = new();
    private readonly WindowInput input = new();
    private readonly bool hasSound;
    private int frameRate;
    private bool hadFocus = true, wasMinimised;

    public Window(WindowOptions options)
    {
        Raylib.SetTraceLogLevel(TraceLogLevel.Error);
        Raylib.SetConfigFlags(ConfigFlags.ResizableWindow | (options.IsHidden ? ConfigFlags.HiddenWindow : 0));
        Raylib.InitWindow(options.Width, options.Height, options.Title);
        if (!Raylib.IsWindowReady())
            throw new PlatformNotSupportedException("No window can be opened: there is no display, or its driver lacks OpenGL 3.3.");
        // Escape is the back key.
        Raylib.SetExitKey(KeyboardKey.Null);
        Raylib.SetWindowMinSize(480, 270);
        device = new GlDevice();
        Graphics.Use(device);
        Screen.Resize(Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
        GameLoop.Draw += RenderPipeline.Draw;
        hasSound = !options.IsHidden && SoundDevice.Open();
    }

    /// Until the player closes the window or the game quits.
    public void Run()
    {
        clock.Restart();
        while (!Raylib.WindowShouldClose() && !GameLoop.QuitRequested)
        {
            var delta = (float)clock.Elapsed.TotalSeconds;
            clock.Restart();
            Frame(delta);
        }
    }

    /// One step of the loop, shown at its end. The window's events are read there, too.
    public void Frame(float delta)
    {
        if (frameRate != Time.TargetFrameRate)
            Raylib.SetTargetFPS(frameRate = Time.TargetFrameRate);
        FollowWindow();
        input.Report();
        device.BeginFrame();
        GameLoop.Frame(delta);
        input.PinchWithWheel();
        device.EndFrame();
        Raylib.EndDrawing();
    }

    private void FollowWindow()
    {
        var isMinimised = Raylib.IsWindowMinimized();
        if (!isMinimised)
            Screen.Resize(Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
        if (isMinimised != wasMinimised)
            GameLoop.Pause(wasMinimised = isMinimised);
        var hasFocus = Raylib.IsWindowFocused() || Raylib.IsWindowHidden();
        if (hasFocus != hadFocus)
            GameLoop.Focus(hadFocus = hasFocus);
    }

    public void Dispose()
    {
        GameLoop.Close();
        GameLoop.Draw -= RenderPipeline.Draw;
        if (hasSound)
            SoundDevice.Close();
        Graphics.Use(null);
        Raylib.CloseWindow();
    }
}
