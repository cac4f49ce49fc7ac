/*
 * Turns the song files into looping Ogg music: Write reads one into a Song, renders it and stores
 * it under its Address.
 */
namespace Zorv.ContentBuilder;

/// <summary>The songs, which loop as a whole.</summary>
public static class Music
{
    /// <summary>
    /// Doesn't enter subfolders, so SkillMusic's songs in "ex" stay out.
    /// </summary>
    public static IEnumerable<string> Files =>
        Directory.EnumerateFiles(Path.Combine(Sources.Content, "sound"), "*.song").Order(StringComparer.Ordinal);

    /// <summary>"title" stands at "Audio/BGM/Theme_Title".</summary>
    public static string Address(string song) => $"Audio/BGM/Theme_{Title(song)}";

    public static string Title(string song) => char.ToUpperInvariant(song[0]) + song[1..];

    public static void Write(Output output, string file)
    {
        var song = new Song(file);
        Ogg.Write(output, [(Address(song.Name), song.Play())], 5);
    }
}
