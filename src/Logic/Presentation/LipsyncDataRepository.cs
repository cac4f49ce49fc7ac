using Zorv.LipSync;

namespace Zorv.Presentation;

/// <summary>The mouth shapes of voice clips, by the hash of the clip's name. Some clips get theirs while the game runs.</summary>
public class LipsyncDataRepository
{
    /// <summary>A name takes some twenty. The work grows with their third power.</summary>
    private const int MostCues = 100;

    private readonly Dictionary<uint, SpineLipsyncInfo> dic;
    private readonly Dictionary<uint, SpineLipsyncInfo> lipsyncOverride = [];

    public LipsyncDataRepository(SpineLipsyncExcelTable table) =>
        dic = table.Rows().Where(static row => row.animJson is { Length: > 0 })
        .ToDictionary(static row => row.ClipNameKey, static row => new SpineLipsyncInfo(row));

    /// <summary>`json` holds timed phones. A text that can't be used changes nothing.</summary>
    public void AddLipsyncOverride(string clipName, string json)
    {
        if (json == "")
            return;
        try
        {
            var cues = ConvertPhoneJsonToLipsyncJson.ReadCues(json);
            if (cues is { Count: > MostCues })
                throw new FormatException($"{cues.Count} phones are no name.");
            if (cues != null)
                lipsyncOverride[XXHashService.CalculateHash(clipName)] = new SpineLipsyncInfo(ConvertPhoneJsonToLipsyncJson.Convert(cues));
        }
        catch (Exception error)
        {
            Log.Error($"The mouth shapes of '{clipName}'", error);
        }
    }

    /// <summary>In order of time. False for a clip that moves no mouth.</summary>
    public bool TryGetMouthSegmentKeyFrames(string clipName, out IReadOnlyList<MouthSegmentData> keyFrames)
    {
        var key = XXHashService.CalculateHash(clipName);
        keyFrames = (lipsyncOverride.GetValueOrDefault(key) ?? dic.GetValueOrDefault(key))?.MouthSegmentKeyframes ?? [];
        return keyFrames.Count > 0;
    }
}

/// <summary>One clip's mouth shapes. Their text is read when the clip is first heard: there are thousands of them.</summary>
public sealed class SpineLipsyncInfo
{
    private SpineLipsyncExcel? row;
    private string text = "";
    private List<MouthSegmentData>? keyframes;

    public SpineLipsyncInfo(SpineLipsyncExcel row) => this.row = row;

    public SpineLipsyncInfo(string text) => this.text = text;

    public List<MouthSegmentData> MouthSegmentKeyframes
    {
        get
        {
            if (keyframes != null)
                return keyframes;
            keyframes = [];
            try
            {
                keyframes = JsonListHelper.FromJson<MouthSegmentData>(row is SpineLipsyncExcel stored ? stored.AnimJson : text);
            }
            catch (Exception error)
            {
                Log.Error("A voice's mouth shapes can't be read", error);
            }
            row = null;
            text = "";
            return keyframes;
        }
    }
}
