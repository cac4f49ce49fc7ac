/*
 * Checks that the songs in the content folder are long enough, loop smoothly and stay within
 * range, and that a faulty bar is refused with its place.
 */
namespace Zorv.ContentBuilder.Tests;

public class SongTests
{
    public static TheoryData<string> Songs => [.. Music.Files.Select(file => Path.GetFileName(file))];

    [Theory]
    [MemberData(nameof(Songs))]
    public void A_song_lasts_a_minute_and_loops_without_a_click(string name)
    {
        var song = new Song(Path.Combine(Sources.Content, "sound", name));
        Assert.True(song.Length >= 60);

        var track = song.Play();
        // The jump from the last sample back to the first may be no larger than the largest step
        // between neighbours in the first second.
        var steps = Enumerable.Range(1, Track.Rate).Select(i => MathF.Abs(track.Left[i] - track.Left[i - 1])).Max();
        Assert.True(MathF.Abs(track.Left[0] - track.Left[^1]) <= steps);
        Assert.True(track.Left.Concat(track.Right).All(sample => MathF.Abs(sample) < 1));
    }

    [Fact]
    public void A_bar_of_the_wrong_length_is_refused_with_its_line()
    {
        // The first bar adds up to 4 + 3 = 7 eighths, the second to 8; the lead stands on the
        // file's fifth line.
        var file = Path.GetTempFileName();
        File.WriteAllText(file, "tempo 100\norder A\nsection A\n  chords C G\n  lead flute C5:4 E5:3 | G5:8\n");
        Assert.Contains(":5: bar 1 has 7 eighths", Assert.Throws<FormatException>(() => new Song(file)).Message);
        File.Delete(file);
    }
}
