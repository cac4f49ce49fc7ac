namespace Zorv.Engine;

/// <summary>Takes mixed blocks. Without a device nothing is connected, and time simply goes on.</summary>
public interface ISoundDevice
{
    /// <summary>True when the next block may be pushed without waiting.</summary>
    public bool IsReady { get; }

    /// <summary>Left and right in turn, -1 to 1, `SoundOutput.BlockFrames` of each.</summary>
    public void Push(ReadOnlySpan<float> block);

    /// <summary>Looks for loudspeakers again, because the last ones are gone. There may be none yet.</summary>
    public void Reopen();
}

/// <summary>Mixes all voices in stereo. A thread of its own feeds the device; without one, each frame moves the voices on.</summary>
public static class SoundOutput
{
    public const int Rate = 48000;
    public const int BlockFrames = 1024;
    public const int MostVoices = 64;

    /// <summary>Seconds. A device that wants no block for so long is gone: a headset was pulled out, or the sound system ended.</summary>
    private const double LongestPause = 2;

    private static readonly Lock Gate = new();
    private static readonly List<Voice> Voices = [];
    private static readonly float[] Scratch = new float[BlockFrames * 2 * 8];
    private static readonly SoundFilter LowPass = new(), HighPass = new();
    private static Thread? thread;
    private static volatile bool isRunning;
    private static volatile bool isLost;
    private static double silentFrames;
    private static float volume = 1;

    /// <summary>Of everything that is heard.</summary>
    public static float Volume
    {
        get => volume;
        set => volume = Math.Max(0, value);
    }

    /// <summary>Holds every voice, for a program in the background.</summary>
    public static bool IsPaused { get; set; }

    /// <summary>Another device took over, so long sounds may have to start again.</summary>
    public static event Action? DeviceChanged;

    public static int VoiceCount
    {
        get
        {
            lock (Gate)
                return Voices.Count;
        }
    }

    public static void NotifyDeviceChanged() => MainThread.Post(static () => DeviceChanged?.Invoke());

    /// <summary>Cutoffs in hertz; 0 switches a filter off.</summary>
    public static void SetFilters(float lowPass, float highPass)
    {
        lock (Gate)
        {
            LowPass.SetLowPass(lowPass, Rate);
            HighPass.SetHighPass(highPass, Rate);
        }
    }

    public static void Start(ISoundDevice device)
    {
        Stop();
        isLost = false;
        isRunning = true;
        thread = new Thread(() => Feed(device)) { IsBackground = true, Name = "Sound", Priority = ThreadPriority.AboveNormal };
        thread.Start();
    }

    public static void Stop()
    {
        isRunning = false;
        thread?.Join();
        thread = null;
    }

    /// <summary>Fills a block with the next frames of everything that plays.</summary>
    public static void Mix(Span<float> block) => Mix(block, Time.Steady);

    /// <summary>`due` is the moment of its first frame on the steady clock.</summary>
    public static void Mix(Span<float> block, double due)
    {
        block.Clear();
        Exception? failure = null;
        lock (Gate)
        {
            if (IsPaused)
                return;
            // The least important voices only go on in time.
            if (Voices.Count > MostVoices)
                Voices.Sort(static (a, b) => a.Priority != b.Priority ? a.Priority.CompareTo(b.Priority)
                    : b.Loudness.CompareTo(a.Loudness));
            var heard = 0;
            foreach (var voice in Voices)
            {
                if (voice.IsPaused || voice.IsDone)
                    continue;
                if (heard < MostVoices)
                {
                    heard++;
                    try
                    {
                        for (var at = 0; at < block.Length; at += BlockFrames * 2)
                            voice.Mix(block[at..Math.Min(block.Length, at + BlockFrames * 2)], Scratch, due + at / 2.0 / Rate);
                    }
                    catch (Exception error)
                    {
                        // A damaged recording ends alone.
                        failure = error;
                        voice.IsDone = true;
                    }
                }
                else
                {
                    voice.Skip(block.Length / 2, due);
                }
            }
            LowPass.Run(block);
            HighPass.Run(block);
        }
        if (failure != null)
            Log.Error("A recording", failure);
        foreach (ref var sample in block)
            sample = Math.Clamp(sample * volume, -1, 1);
    }

    internal static void Add(Voice voice)
    {
        lock (Gate)
            Voices.Add(voice);
    }

    internal static void Remove(Voice voice)
    {
        lock (Gate)
        {
            Voices.Remove(voice);
            voice.Close();
        }
    }

    internal static Lock Lock => Gate;

    /// <summary>Keeps the clock of the voices where there is no device, or none any more: what waits for a line's end goes on.</summary>
    internal static void Advance(float seconds)
    {
        if (isRunning && !isLost || IsPaused)
            return;
        silentFrames += (double)seconds * Rate;
        var frames = (int)silentFrames;
        silentFrames -= frames;
        lock (Gate)
            foreach (var voice in Voices)
                if (!voice.IsPaused && !voice.IsDone)
                    voice.Skip(frames, Time.Steady);
    }

    internal static void Reset()
    {
        lock (Gate)
        {
            foreach (var voice in Voices)
                voice.Close();
            Voices.Clear();
        }
        SetFilters(0, 0);
        SoundMixer.Main = null;
        volume = 1;
        IsPaused = false;
        silentFrames = 0;
    }

    private static void Feed(ISoundDevice device)
    {
        var block = new float[BlockFrames * 2];
        var pace = new BlockPace();
        var fed = Time.Steady;
        while (isRunning)
        {
            if (!device.IsReady)
            {
                if (Time.Steady - fed > LongestPause)
                {
                    isLost = true;
                    device.Reopen();
                    fed = Time.Steady;
                }
                Thread.Sleep(2);
                continue;
            }
            if (isLost)
            {
                isLost = false;
                NotifyDeviceChanged();
            }
            fed = Time.Steady;
            Mix(block, pace.Next(Time.Steady));
            device.Push(block);
        }
    }
}

/// <summary>
/// When the device truly wants each block. The mixer sees that a little late, each time by another amount, while the device's own pace is
/// even: so the earliest looks count.
/// </summary>
public struct BlockPace
{
    private const double Length = (double)SoundOutput.BlockFrames / SoundOutput.Rate;

    /// <summary>Seconds a block by which a slower device is followed.</summary>
    private const double Drift = 1e-5;

    private double next;

    public double Next(double seen)
    {
        // After a gap the device has begun anew.
        var due = seen - next is < 0 or > 4 * Length ? seen : next;
        next = due + Length + Drift;
        return due;
    }
}

/// <summary>A second-order filter for both channels.</summary>
internal sealed class SoundFilter
{
    private float b0, b1, b2, a1, a2;
    private float leftOne, leftTwo, rightOne, rightTwo;
    private bool isOn;

    public void SetLowPass(float cutoff, int rate) => Set(cutoff, rate, isHigh: false);

    public void SetHighPass(float cutoff, int rate) => Set(cutoff, rate, isHigh: true);

    public void Run(Span<float> block)
    {
        if (!isOn)
            return;
        for (var i = 0; i < block.Length; i += 2)
        {
            block[i] = Next(block[i], ref leftOne, ref leftTwo);
            block[i + 1] = Next(block[i + 1], ref rightOne, ref rightTwo);
        }
    }

    private float Next(float sample, ref float one, ref float two)
    {
        var result = b0 * sample + one;
        one = b1 * sample - a1 * result + two;
        two = b2 * sample - a2 * result;
        return result;
    }

    private void Set(float cutoff, int rate, bool isHigh)
    {
        var wasOn = isOn;
        isOn = cutoff > 0 && cutoff < rate / 2f;
        if (!isOn)
            return;
        // A moving cutoff goes on from where it was.
        if (!wasOn)
        {
            leftOne = 0;
            leftTwo = 0;
            rightOne = 0;
            rightTwo = 0;
        }
        var (sin, cos) = MathF.SinCos(MathF.Tau * cutoff / rate);
        var alpha = sin / MathF.Sqrt(2);
        var scale = 1 / (1 + alpha);
        var edge = isHigh ? 1 + cos : 1 - cos;
        b0 = edge / 2 * scale;
        b1 = (isHigh ? -edge : edge) * scale;
        b2 = edge / 2 * scale;
        a1 = -2 * cos * scale;
        a2 = (1 - alpha) * scale;
    }
}
