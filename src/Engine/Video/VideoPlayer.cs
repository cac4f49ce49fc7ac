using System.Collections.Concurrent;

namespace Zorv.Engine;

/// <summary>
/// Plays a local film; a renderer shows its pixels. A film that can't be shown ends at once, and the log says why: no screen waits for
/// it.
/// </summary>
public sealed class VideoPlayer : Behaviour
{
    private Reader? reader;
    private float time;
    private byte[]? shown;
    private Reader? shownBy;

    /// <summary>Makes the decoder of each film.</summary>
    public static Func<VideoDecoder> MakeDecoder { get; set; } = static () => new FfmpegDecoder();

    /// <summary>A file of this machine.</summary>
    public string Path { get; set; } = "";

    public bool IsLooping { get; set; }

    public float Speed { get; set; } = 1;

    /// <summary>Also fetches what the film sounds like. To be set before it is prepared.</summary>
    public bool WantsSound { get; set; }

    /// <summary>Played beside the film by its screen; none for a silent one.</summary>
    public SoundClip? SoundTrack { get; private set; }

    /// <summary>True once the first picture is there, and for a film that failed.</summary>
    public bool IsPrepared { get; private set; }

    public bool IsPlaying { get; private set; }

    /// <summary>Why the last film could not be shown; empty otherwise.</summary>
    public string Error { get; private set; } = "";

    public int Width { get; private set; }
    public int Height { get; private set; }

    /// <summary>Seconds.</summary>
    public float Length { get; private set; }

    /// <summary>Red, green, blue and alpha, top line first.</summary>
    public ReadOnlySpan<byte> Pixels => shown;

    /// <summary>Rises with each new picture.</summary>
    public int PictureVersion { get; private set; }

    /// <summary>The picture for drawing; none before the first.</summary>
    public Texture? Texture
    {
        get
        {
            if (shown == null || drawn == PictureVersion || shown.Length != Width * Height * 4)
                return texture;
            if (texture == null || texture.Width != Width || texture.Height != Height)
            {
                DestroyNow(texture);
                texture = Texture.Blank(Width, Height);
            }
            texture.Update(0, 0, Width, Height, shown);
            drawn = PictureVersion;
            return texture;
        }
    }

    private Texture? texture;
    private int drawn;

    /// <summary>Seconds within the film. Setting it starts the decoder anew.</summary>
    public float Time
    {
        get => time;
        set
        {
            time = Math.Max(0, value);
            if (reader != null)
                Restart();
        }
    }

    public event Action<VideoPlayer>? Prepared;

    /// <summary>At each end, also of a film that failed.</summary>
    public event Action<VideoPlayer>? Ended;

    /// <summary>Begins to decode and shows the first picture.</summary>
    public void Prepare()
    {
        if (reader == null && !IsPrepared)
            Restart();
    }

    public void Play()
    {
        // After its end a film begins anew.
        if (reader == null && IsPrepared)
        {
            IsPrepared = false;
            time = 0;
        }
        Prepare();
        IsPlaying = true;
    }

    public void Pause() => IsPlaying = false;

    public void Stop()
    {
        reader?.Dispose();
        reader = null;
        time = 0;
        IsPlaying = false;
        IsPrepared = false;
        SoundTrack = null;
    }

    protected internal override void OnDisable() => Stop();

    protected internal override void OnDestroy() => DestroyNow(texture);

    protected internal override void Animate()
    {
        if (reader is not Reader film)
            return;
        if (film.Failure is Exception failure && film.Waiting.IsEmpty)
        {
            Log.Warning($"The film '{Path}' can't be shown: {failure.Message}");
            Error = failure.Message;
            Finish();
            return;
        }
        if (!IsPrepared)
        {
            if (film.Waiting.IsEmpty && !film.IsOver)
                return;
            Width = film.Decoder.Width;
            Height = film.Decoder.Height;
            Length = film.Decoder.Length;
            Show(film, all: false);
            if (film.Sound is short[] sound)
                SoundTrack = SoundClip.FromSamples(Path, 2, VideoDecoder.SoundRate, sound);
            IsPrepared = true;
            Prepared?.Invoke(this);
        }
        if (!IsPlaying || reader != film)
            return;
        time += Engine.Time.UnscaledDelta * Speed;
        Show(film, all: true);
        if (film.IsOver && film.Waiting.IsEmpty && time >= film.NextTime)
            Finish();
    }

    private void Show(Reader film, bool all)
    {
        while (film.Waiting.TryPeek(out var picture) && (!all || time >= film.NextTime))
        {
            film.Take();
            // A picture of another film may have another size.
            if (shown != null && shownBy == film)
                film.Spare.Add(shown);
            shown = picture;
            shownBy = film;
            film.NextTime += 1 / film.Decoder.Rate;
            PictureVersion++;
            if (!all)
                return;
        }
    }

    private void Finish()
    {
        var goesOn = IsLooping && Error == "";
        if (goesOn)
        {
            time = 0;
            Restart();
        }
        else
        {
            reader?.Dispose();
            reader = null;
            IsPlaying = false;
            if (!IsPrepared)
            {
                IsPrepared = true;
                Prepared?.Invoke(this);
            }
        }
        Ended?.Invoke(this);
    }

    private void Restart()
    {
        reader?.Dispose();
        Error = "";
        reader = new Reader(MakeDecoder(), Path, time, WantsSound && SoundTrack == null);
    }

    /// <summary>Decodes a few pictures ahead.</summary>
    private sealed class Reader : IDisposable
    {
        private const int Ahead = 4;

        private readonly SemaphoreSlim room = new(Ahead);
        private volatile bool isStopped;

        public readonly ConcurrentQueue<byte[]> Waiting = new();
        public readonly ConcurrentBag<byte[]> Spare = [];
        public volatile bool IsOver;
        public volatile Exception? Failure;
        public volatile short[]? Sound;
        public float NextTime;

        public Reader(VideoDecoder decoder, string path, float start, bool wantsSound)
        {
            Decoder = decoder;
            NextTime = start;
            new Thread(() => Run(path, start, wantsSound)) { IsBackground = true, Name = "Video" }.Start();
        }

        public VideoDecoder Decoder { get; }

        public void Take()
        {
            Waiting.TryDequeue(out _);
            room.Release();
        }

        public void Dispose()
        {
            isStopped = true;
            room.Release();
        }

        private void Run(string path, float start, bool wantsSound)
        {
            try
            {
                using var decoder = Decoder;
                decoder.Open(path, start);
                if (wantsSound)
                    Sound = decoder.ReadSound(path);
                for (var count = 0; ; count++)
                {
                    room.Wait();
                    if (isStopped)
                        return;
                    var picture = Spare.TryTake(out var old) ? old : new byte[decoder.Width * decoder.Height * 4];
                    if (decoder.Read(picture))
                        Waiting.Enqueue(picture);
                    else if (count == 0 && start <= 0)
                        throw new InvalidDataException("It has no pictures.");
                    else
                        break;
                }
            }
            catch (Exception error)
            {
                Failure = error;
            }
            IsOver = true;
        }
    }
}
