namespace Zorv.Presentation;

/// <summary>The mouth shapes of voice clips, by the hash of the clip's name.</summary>
public class LipsyncDataRepository
{
    private readonly Dictionary<uint, SpineLipsyncExcel> dic = [];

    public LipsyncDataRepository(SpineLipsyncExcelTable table) => dic = table.Rows().Where(row => row.animJson is { Length: > 0 }).ToDictionary(row => row.ClipNameKey);

    /// <summary>A list of mouth segments as JSON.</summary>
    public bool TryGetMouthSegmentJson(string clipName, out string json)
    {
        var found = dic.TryGetValue(XXHashService.CalculateHash(clipName), out var row);
        json = found ? row.AnimJson : "";
        return found;
    }
}
