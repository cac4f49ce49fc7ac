using System.Diagnostics;

namespace Zorv.ContentBuilder;

/// <summary>Encodes sounds with the installed ffmpeg, many in one run because starting it costs more than a short sound.</summary>
public static class Ogg
{
    public static void Write(Output output, IReadOnlyList<(string Address, Track Track)> sounds, int quality = 4)
    {
        var folder = Directory.CreateTempSubdirectory("zorv-sound").FullName;
        try
        {
            var start = new ProcessStartInfo("ffmpeg") { RedirectStandardError = true };
            foreach (var word in new[] { "-nostdin", "-v", "error", "-y" }) start.ArgumentList.Add(word);
            for (var i = 0; i < sounds.Count; i++)
            {
                var raw = Path.Combine(folder, $"{i}.raw");
                WriteRaw(raw, sounds[i].Track);
                foreach (var word in new[] { "-f", "f32le", "-ar", "44100", "-ac", "2", "-i", raw }) start.ArgumentList.Add(word);
            }
            for (var i = 0; i < sounds.Count; i++)
                foreach (var word in new[] { "-map", $"{i}:a", "-c:a", "libvorbis", "-q:a", $"{quality}", "-bitexact", Path.Combine(folder, $"{i}.ogg") }) start.ArgumentList.Add(word);
            using var process = Run(start);
            var errors = process.StandardError.ReadToEnd();
            process.WaitForExit();
            if (process.ExitCode != 0) throw new InvalidOperationException($"ffmpeg failed: {errors.Trim()}");
            for (var i = 0; i < sounds.Count; i++) output.Add(sounds[i].Address, "ogg", File.ReadAllBytes(Path.Combine(folder, $"{i}.ogg")));
        }
        finally
        {
            Directory.Delete(folder, true);
        }
    }

    private static Process Run(ProcessStartInfo start)
    {
        try { return Process.Start(start)!; }
        catch (System.ComponentModel.Win32Exception fault) { throw new InvalidOperationException("ffmpeg is missing: install the package ffmpeg", fault); }
    }

    private static void WriteRaw(string file, Track track)
    {
        var samples = new float[track.Length * 2];
        for (var i = 0; i < track.Length; i++) (samples[i * 2], samples[i * 2 + 1]) = (track.Left[i], track.Right[i]);
        File.WriteAllBytes(file, System.Runtime.InteropServices.MemoryMarshal.AsBytes(samples.AsSpan()));
    }
}
