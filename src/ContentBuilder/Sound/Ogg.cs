namespace Zorv.ContentBuilder;

/// <summary>Encodes sounds with the installed ffmpeg, many in one run because starting it costs more than a short sound.</summary>
public static class Ogg
{
    public static void Write(Output output, IReadOnlyList<(string Address, Track Track)> sounds, int quality = 4)
    {
        // Named after the process, as all that a later start clears away if this one is killed.
        var folder = Path.Combine(Sources.Cache, "sound", $"{Path.GetRandomFileName()}.{Environment.ProcessId}");
        Directory.CreateDirectory(folder);
        try
        {
            var words = new List<string>();
            for (var i = 0; i < sounds.Count; i++)
            {
                var raw = Path.Combine(folder, $"{i}.raw");
                WriteRaw(raw, sounds[i].Track);
                words.AddRange(["-f", "f32le", "-ar", "44100", "-ac", "2", "-i", raw]);
            }
            for (var i = 0; i < sounds.Count; i++)
                words.AddRange(["-map", $"{i}:a", "-c:a", "libvorbis", "-q:a", $"{quality}", "-bitexact",
                    Path.Combine(folder, $"{i}.ogg")]);
            Ffmpeg.Run(words);
            for (var i = 0; i < sounds.Count; i++)
                output.Add(sounds[i].Address, "ogg", File.ReadAllBytes(Path.Combine(folder, $"{i}.ogg")));
        }
        finally
        {
            Directory.Delete(folder, true);
        }
    }

    private static void WriteRaw(string file, Track track)
    {
        var samples = new float[track.Length * 2];
        for (var i = 0; i < track.Length; i++)
        {
            samples[i * 2] = track.Left[i];
            samples[i * 2 + 1] = track.Right[i];
        }
        File.WriteAllBytes(file, System.Runtime.InteropServices.MemoryMarshal.AsBytes(samples.AsSpan()));
    }
}
