using Newtonsoft.Json;

namespace Zorv.Data;

public enum NoteLine
{
    Left,
    Right,
    Both,
}

public enum NoteType
{
    Normal,
    Long,
    Boom = 3,
}

public enum NoteProperty
{
    Flick,
    LongEnd,
    Normal = 8,
}

/// <summary>One entry of a chart. A long note is a head, the ticks that lie on it, and an end that is let go or flicked.</summary>
public sealed class MinigameNoteData
{
    /// <summary>In beats from the start of the music.</summary>
    public float TimePosition { get; set; }

    public NoteLine LinePosition { get; set; }

    public int Option { get; set; }

    public NoteType Type { get; set; }

    /// <summary>A file that leaves it out means a flick, whose number is 0.</summary>
    public NoteProperty Property { get; set; }
}

/// <summary>A chart of the rhythm game. Its key and vector stand in the delivered configuration.</summary>
public sealed class MinigameBeatmapData
{
    public const string KeySetting = "RhythmBeatmapKey", VectorSetting = "RhythmBeatmapVector";

    /// <summary>In the order in which they are played.</summary>
    public List<MinigameNoteData> NoteList { get; set; } = [];

    /// <summary>One that the tables brought. Throws when there is none, or when it can't be read.</summary>
    public static MinigameBeatmapData Load(string name)
    {
        var file = TableService.LoadBytes("RawData/Minigame/RhythmBeatmapData/" + name, ".bytes", true)
            ?? throw new FileNotFoundException($"There is no chart {name}.");
        var settings = BuiltIn.ReadBytes(GameMainConfigFile.Resource) ?? throw new InvalidDataException("The configuration is missing.");
        return Read(file, GameMainConfigFile.Read(settings));
    }

    /// <summary>`setting` gives the delivered configuration's values. Throws when the file is no chart.</summary>
    public static MinigameBeatmapData Read(byte[] file, Func<string, string?> setting)
    {
        var text = AESEncryptionService.DecryptStringFromBytes_Aes(file, Key(setting), Vector(setting));
        return JsonConvert.DeserializeObject<MinigameBeatmapData>(text) ?? throw new InvalidDataException("The chart is empty.");
    }

    public byte[] Write(Func<string, string?> setting) =>
        AESEncryptionService.EncryptStringToBytes_Aes(JsonConvert.SerializeObject(this), Key(setting), Vector(setting));

    private static byte[] Key(Func<string, string?> setting) => AESEncryptionService.GetAESKey(Of(setting, KeySetting));

    private static byte[] Vector(Func<string, string?> setting) => AESEncryptionService.GetAESIV(Of(setting, VectorSetting));

    private static string Of(Func<string, string?> setting, string name) =>
        setting(name) ?? throw new InvalidDataException($"The configuration lacks {name}.");
}
