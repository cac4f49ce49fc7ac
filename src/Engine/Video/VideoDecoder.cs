/*
 * Turns a film file into raw RGBA pictures and 16-bit sound by running external programs and
 * reading their standard output. Open first asks `ffprobe` for size, length and rate, then starts
 * the `ffmpeg` process that Read drains one picture at a time until Dispose ends it. ReadSound
 * runs a separate process to its end and leaves the pictures' process alone. Open must come before
 * Read, since it sets the size that a picture's buffer is measured by.
 */
using System.Diagnostics;
using System.Globalization;
using System.Runtime.InteropServices;
using Newtonsoft.Json.Linq;

namespace Zorv.Engine;

/// <summary>Gives the pictures of a film one after another. Used on a thread of its own.</summary>
public abstract class VideoDecoder : IDisposable
{
    public const int SoundRate = 44100;

    /// <summary>
    /// Set by Open; a buffer for Read needs Width * Height * 4 bytes.
    /// </summary>
    public int Width { get; protected set; }
    public int Height { get; protected set; }
    public float Rate { get; protected set; } = 30;

    /// <summary>Seconds.</summary>
    public float Length { get; protected set; }

    /// <summary>Throws when the file can't be shown.</summary>
    public abstract void Open(string path, float start);

    /// <summary>Of the whole film, two channels in turn, `SoundRate` a second. None for a silent one.</summary>
    public virtual short[]? ReadSound(string path) => null;

    /// <summary>Fills a buffer with red, green, blue and alpha, top line first. False at the end.</summary>
    public abstract bool Read(byte[] picture);

    public virtual void Dispose()
    {
    }
}

/// <summary>Lets the `ffmpeg` program decode. It may read local files only, whatever the film itself refers to.</summary>
public sealed class FfmpegDecoder : VideoDecoder
{
    private Process? process;

    public override void Open(string path, float start)
    {
        var file = Path.GetFullPath(path);
        if (!File.Exists(file))
            throw new FileNotFoundException($"There is no film '{path}'.");
        Probe(file);
        // The output is forced to Rate, so a caller can space the pictures 1 / Rate seconds apart
        // even if the film's own spacing varies.
        process = Run("ffmpeg", "-v", "error", "-nostdin", "-protocol_whitelist", "file", "-ss", Text(start), "-i", "file:" + file,
            "-an", "-r", Text(Rate), "-f", "rawvideo", "-pix_fmt", "rgba", "pipe:1");
        // Keeps the error pipe drained; once full, it would block the program and Read would wait
        // forever.
        process.BeginErrorReadLine();
    }

    public override short[]? ReadSound(string path)
    {
        using var reader = Run("ffmpeg", "-v", "error", "-nostdin", "-protocol_whitelist", "file", "-i", "file:" + Path.GetFullPath(path),
            "-vn", "-ac", "2", "-ar", $"{SoundRate}", "-f", "s16le", "pipe:1");
        reader.BeginErrorReadLine();
        using var all = new MemoryStream();
        // Reads to the end before waiting for the exit, as the program can't finish while its
        // output pipe is full.
        reader.StandardOutput.BaseStream.CopyTo(all);
        reader.WaitForExit();
        // Both channels, or neither.
        var bytes = all.GetBuffer().AsSpan(0, (int)(all.Length & ~3));
        return bytes.IsEmpty ? null : MemoryMarshal.Cast<byte, short>(bytes).ToArray();
    }

    public override bool Read(byte[] picture)
    {
        var size = Width * Height * 4;
        // A picture cut short by the end of the stream counts as the end, as does a decoder that
        // isn't open.
        return process != null && process.StandardOutput.BaseStream.ReadAtLeast(picture.AsSpan(0, size), size,
            throwOnEndOfStream: false) == size;
    }

    public override void Dispose()
    {
        if (process == null)
            return;
        try
        {
            process.Kill();
            process.WaitForExit();
        }
        catch (InvalidOperationException)
        {
            // The program has ended by itself.
        }
        process.Dispose();
        process = null;
    }

    private void Probe(string file)
    {
        using var probe = Run("ffprobe", "-v", "error", "-protocol_whitelist", "file", "-select_streams", "v:0",
            "-show_entries", "stream=width,height,avg_frame_rate:format=duration", "-of", "json", "file:" + file);
        probe.BeginErrorReadLine();
        var answer = probe.StandardOutput.ReadToEnd();
        probe.WaitForExit();
        if (probe.ExitCode != 0 || JObject.Parse(answer) is not JObject told || told["streams"] is not JArray { Count: > 0 } streams)
            throw new InvalidDataException($"'{file}' holds no film.");
        Width = (int)streams[0]["width"]!;
        Height = (int)streams[0]["height"]!;
        Length = Number((string?)told["format"]?["duration"]);
        // The rate comes as a fraction: "30000/1001" gives about 29.97, and "120/1" is held to 60.
        // With "0/0" the rate stays as it was, 30 at first.
        if (((string?)streams[0]["avg_frame_rate"])?.Split('/') is [var count, var each] && Number(each) > 0 && Number(count) > 0)
            Rate = Math.Clamp(Number(count) / Number(each), 1, 60);
    }

    private static Process Run(string program, params string[] arguments)
    {
        var start = new ProcessStartInfo(program) { RedirectStandardOutput = true, RedirectStandardError = true, UseShellExecute = false };
        // Passed one by one, so a path with spaces needs no quoting.
        foreach (var argument in arguments)
            start.ArgumentList.Add(argument);
        return Process.Start(start) ?? throw new InvalidOperationException($"'{program}' doesn't start.");
    }

    /// <summary>
    /// A point whatever the system's language, and at most three decimals: 29.97003 becomes
    /// "29.97".
    /// </summary>
    private static string Text(float value) => value.ToString("0.###", CultureInfo.InvariantCulture);

    /// <summary>
    /// Missing or unreadable text gives 0, so a film without a stated duration has Length 0.
    /// </summary>
    private static float Number(string? text) => float.TryParse(text, CultureInfo.InvariantCulture, out var value) ? value : 0;
}
