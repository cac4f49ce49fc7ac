namespace Zorv.LipSync;

/// <summary>A speech sound, in seconds from the start of the clip, as the tools that time voices write it.</summary>
public readonly record struct PhoneCue(float start, float end, string value)
{
    public override string ToString() => $"({start}..{end}, {value})";
}

/// <summary>A mouth shape as tables keep it, in hundredths of a second.</summary>
public readonly record struct MouthSegmentData(int begin, int end, MouthShape shape)
{
    public static MouthSegmentData FromTimedMouth(TimedValue<MouthShape> mouth) => new(mouth.BeginTime, mouth.EndTime, mouth.Value);

    public TimedValue<MouthShape> ToTimedMouth() => new(begin, end, shape);
}

/// <summary>Lists as JSON, below one root object.</summary>
public static class JsonListHelper
{
    public static string ToJson<T>(IEnumerable<T> list) =>
        JsonService.SerializePlainObjectDefaultValueInclude(new ArrayWrapper<T> { Items = [.. list] });

    public static List<T> FromJson<T>(string json) =>
        JsonService.DeserializePlainObjectDefaultValueInclude<ArrayWrapper<T>>(json) is { Items: T[] items }
        ? [.. items]
        : throw new ArgumentException("The text holds no list of items.", nameof(json));

    private sealed class ArrayWrapper<T>
    {
        public T[]? Items;
    }
}

public static class LipsyncUtils
{
    /// <summary>Seconds in one unit of lip sync's time.</summary>
    public const float frameTime = 0.01f;

    public static int TimeToFrame(float time) => (int)MathF.Round(time / frameTime);

    public static float FrameToTime(int frame) => frame * frameTime;
}

/// <summary>From timed phones to the mouth shapes of a face with the six basic mouths, text to text.</summary>
public static class ConvertPhoneJsonToLipsyncJson
{
    /// <summary>Unknown phones, an empty list or a broken text are errors.</summary>
    public static string ConvertLine(string phoneJson) => ReadCues(phoneJson) is List<PhoneCue> cues ? Convert(cues) : "";

    public static List<string> ConvertLines(string phoneJsons) => [.. phoneJsons.Split(Environment.NewLine).Select(ConvertLine)];

    public static string Convert(IEnumerable<PhoneCue> cues) =>
        JsonListHelper.ToJson(MouthAnimator.Animate(ToTimedPhones(cues), MouthShapeExtensions.basicShapes, lessDetail: false)
            .Select(MouthSegmentData.FromTimedMouth));

    /// <summary>Null for an empty document.</summary>
    public static List<PhoneCue>? ReadCues(string phoneJson) =>
        JsonService.DeserializePlainObjectDefaultValueInclude<Dictionary<string, List<PhoneCue>>>(phoneJson)?["phoneCues"];

    /// <summary>Single precision and truncation are what the tables were made with.</summary>
    public static IEnumerable<TimedValue<string>> ToTimedPhones(IEnumerable<PhoneCue> phoneCues) =>
        phoneCues.Select(static cue => new TimedValue<string>((int)(cue.start * 100f), (int)(cue.end * 100f), cue.value));
}
