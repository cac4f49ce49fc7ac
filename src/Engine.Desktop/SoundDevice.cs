using Raylib_cs;

namespace Zorv.Engine.Desktop;

/// The machine's loudspeakers. The mixer's thread pushes its blocks here.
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

    /// False on a machine without sound, where everything goes on silently.
    public static bool Open()
    {
        Raylib.InitAudioDevice();
        if (!Raylib.IsAudioDeviceReady())
        {
            Log.Message("This machine has no sound device.");
            return false;
        }
        SoundOutput.Start(new SoundDevice());
        return true;
    }

    public static void Close()
    {
        SoundOutput.Stop();
        if (Raylib.IsAudioDeviceReady())
            Raylib.CloseAudioDevice();
    }
}
