using Raylib_cs;

namespace Zorv.Engine.Desktop;

/// <summary>The machine's loudspeakers. The mixer's thread pushes its blocks here.</summary>
internal sealed unsafe class SoundDevice : ISoundDevice
{
    private static SoundDevice? current;

    private AudioStream stream;
    private bool isOpen;
    private Task closing = Task.CompletedTask;

    private SoundDevice() => Begin();

    public bool IsReady => isOpen && Raylib.IsAudioStreamProcessed(stream);

    private void Begin()
    {
        Raylib.SetAudioStreamBufferSizeDefault(SoundOutput.BlockFrames);
        stream = Raylib.LoadAudioStream(SoundOutput.Rate, 32, 2);
        Raylib.PlayAudioStream(stream);
        isOpen = true;
    }

    public void Push(ReadOnlySpan<float> block)
    {
        fixed (float* samples = block)
            Raylib.UpdateAudioStream(stream, samples, SoundOutput.BlockFrames);
    }

    public void Reopen()
    {
        if (End() && HasSoundSystem())
            Raylib.InitAudioDevice();
        if (closing.IsCompleted && Raylib.IsAudioDeviceReady())
            Begin();
    }

    /// <summary>False while the device isn't let go: a sound system that has ended under the game may never do so.</summary>
    private bool End()
    {
        if (isOpen)
            closing = Task.Run(() =>
            {
                Raylib.UnloadAudioStream(stream);
                Raylib.CloseAudioDevice();
            });
        isOpen = false;
        return closing.Wait(TimeSpan.FromSeconds(1));
    }

    /// <summary>False on a machine without sound, where everything goes on silently.</summary>
    public static bool Open()
    {
        if (HasSoundSystem())
            Raylib.InitAudioDevice();
        if (!Raylib.IsAudioDeviceReady())
        {
            Log.Message("This machine has no sound device.");
            return false;
        }
        SoundOutput.Start(current = new SoundDevice());
        return true;
    }

    /// <summary>Linux' sound library fills the console with complaints when there is nothing to open.</summary>
    private static bool HasSoundSystem() =>
        !OperatingSystem.IsLinux() || Directory.Exists("/dev/snd") || Environment.GetEnvironmentVariable("PULSE_SERVER") != null
        || File.Exists(Path.Combine(Environment.GetEnvironmentVariable("XDG_RUNTIME_DIR") ?? "/run", "pulse", "native"));

    public static void Close()
    {
        SoundOutput.Stop();
        current?.End();
        current = null;
    }
}
