using System.IO.Compression;
using System.Text;
using Zorv.Core;
using Zorv.LipSync;

namespace Zorv.ContentBuilder;

/// <summary>The player's own name, as students say it: a pack is made when a client asks for it.</summary>
public static class CallNames
{
    /// <summary>Of hertz, between those of the students, since one pack serves all of them.</summary>
    private const float Voice = 330;

    private const int MostSyllables = 10;

    /// <summary>Archives with the same content are the same byte for byte, so that clients know what they have.</summary>
    private static readonly DateTimeOffset always = new(2026, 1, 1, 0, 0, 0, TimeSpan.Zero);

    /// <summary>A call, a softer one, and the mouth that goes with them. `pack` begins the name of each file.</summary>
    public static byte[] Pack(string pack, string name)
    {
        var vowels = name.Select(VowelOf).OfType<char>().Take(MostSyllables).Concat("ene").ToArray();
        using var archive = new MemoryStream();
        using (var zip = new ZipArchive(archive, ZipArchiveMode.Create, leaveOpen: true))
        {
            Add(zip, $"{pack}_1.wav", Wave(Sounds.Say(Sing(vowels, 5), Voice)));
            Add(zip, $"{pack}_2.wav", Wave(Sounds.Say(Sing(vowels, -2), Voice * 0.92f)));
            Add(zip, $"{pack}.json", Encoding.UTF8.GetBytes(JsonService.SerializePlainObjectDefaultValueInclude(
                new Dictionary<string, PhoneCue[]> { ["phoneCues"] = Sounds.Cues(Sing(vowels, 5)) })));
        }
        return archive.ToArray();
    }

    private static (char Vowel, float Pitch, float Length)[] Sing(char[] vowels, float rise) =>
        [.. vowels.Select((vowel, i) => (vowel, rise * i / vowels.Length + (i % 2 == 0 ? 0 : 1.5f), i == vowels.Length - 1 ? 0.24f : 0.12f))];

    /// <summary>None for what isn't spoken. Signs whose sound can't be told have one each, so that the name still has its length.</summary>
    private static char? VowelOf(char letter)
    {
        const string OfHangul = "aeaeoeoeoaaeouoeiuuuii", OfKana = "aaiiuueeoo";
        const int FirstHangul = 0xAC00, LastHangul = 0xD7A3, Finals = 28, Vowels = 21, FirstKana = 0x3041, FirstKatakana = 0x30A1;
        return char.ToLowerInvariant(letter) switch
        {
            >= (char)FirstHangul and <= (char)LastHangul => OfHangul[(letter - FirstHangul) / Finals % Vowels],
            'ん' or 'ン' => 'n',
            >= 'ぁ' and <= 'お' => OfKana[letter - FirstKana],
            >= 'ァ' and <= 'オ' => OfKana[letter - FirstKatakana],
            var plain and ('a' or 'e' or 'i' or 'o' or 'u') => plain,
            'y' => 'i',
            >= 'b' and <= 'z' or ' ' => null,
            _ => char.IsLetter(letter) ? "aiueo"[letter % 5] : null,
        };
    }

    private static void Add(ZipArchive zip, string name, byte[] content)
    {
        var entry = zip.CreateEntry(name);
        entry.LastWriteTime = always;
        using var stream = entry.Open();
        stream.Write(content);
    }

    private static byte[] Wave(Track track)
    {
        const int Head = 44, Bytes = 2;
        using var stream = new MemoryStream(Head + track.Length * Bytes);
        using var writer = new BinaryWriter(stream);
        writer.Write("RIFF"u8);
        writer.Write(Head - 8 + track.Length * Bytes);
        writer.Write("WAVEfmt "u8);
        writer.Write(16);
        writer.Write((short)1);
        writer.Write((short)1);
        writer.Write(Track.Rate);
        writer.Write(Track.Rate * Bytes);
        writer.Write((short)Bytes);
        writer.Write((short)(Bytes * 8));
        writer.Write("data"u8);
        writer.Write(track.Length * Bytes);
        foreach (var value in track.Left)
            writer.Write((short)(Math.Clamp(value, -1, 1) * short.MaxValue));
        return stream.ToArray();
    }
}
