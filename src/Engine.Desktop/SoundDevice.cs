using Raylib_cs;

namespace Zorv.Engine.Desktop;

/// <summary>The machine's loudspeakers. The mixer's thread pushes its blocks here.</summary>
internal sealed unsafe class SoundDevice : ISoundDevice
{
    private readonly AudioStream stream;

    private SoundDevice()
    {
        Raylib.SetAudioStreamBufferSizeDefault(SoundOutput.BlockFrames);
        stream = Raylib.LoadAudioStream(SoundOutput.Rate, 32, 2);
        Raylib.PlayAudioStream(stream);
    }

    public bool IsReady => Raylib.IsAudioStreamProcessed(stream);

    public void Push(ReadOnlySpan<float> block)
    {
        fixed (float* samples = block)
            Raylib.UpdateAudioStream(stream, samples, SoundOutput.BlockFrames);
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
        SoundOutput.Start(new SoundDevice());
        return true;
    }

    /// <summary>Linux' sound library fills the console with complaints when there is nothing to open.</summary>
    private static bool HasSoundSystem() =>
        !OperatingSystem.IsLinux() || Directory.Exists("/dev/snd") || Environment.GetEnvironmentVariable("PULSE_SERVER") != null
        || File.Exists(Path.Combine(Environment.GetEnvironmentVariable("XDG_RUNTIME_DIR") ?? "/run", "pulse", "native"));

    public static void Close()
    {
        SoundOutput.Stop();
        if (Raylib.IsAudioDeviceReady())
            Raylib.CloseAudioDevice();
    }
}
