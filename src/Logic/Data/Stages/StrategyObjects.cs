/*
 * Holds what strategy maps need from their table rows: the objects on tiles and the prepared
 * echelons with their starting tiles. The constructors copy the columns once, and
 * FixedStrategyInfo gathers four groups of echelon columns into one array, which
 * StoryStrategyStageInfo reads through CampaignData.
 */
namespace Zorv.Data;

/// <summary>Something that stands on a tile of a strategy map: a box, a portal, a switch.</summary>
public class StrategyObjectData
{
    public StrategyObjectData()
    {
    }

    public StrategyObjectData(CampaignStrategyObjectExcel row)
    {
        Id = row.Id;
        Key = row.Key;
        Name = row.Name;
        PrefabName = row.PrefabName;
        Type = row.StrategyObjectType;
        // Built from every row, whatever its reward columns hold, so the list has exactly one
        // entry here; the constructor without parameters leaves it empty.
        ParcelInfos = [new ParcelInfo(row.StrategyRewardParcelType, row.StrategyRewardID, row.StrategyRewardAmount)];
        SightRange = row.StrategySightRange;
        PortalId = row.PortalId;
        HealValue = row.HealValue;
        BuffId = row.BuffId;
        SwithId = row.SwithId;
        Disposable = row.Disposable;
    }

    public long Id { get; set; }
    public uint Key { get; set; }
    public string? Name { get; set; }
    public string? PrefabName { get; set; }
    public StrategyObjectType Type { get; set; }
    public List<ParcelInfo> ParcelInfos { get; set; } = [];
    public long SightRange { get; set; }
    public int PortalId { get; set; }
    public int HealValue { get; set; }
    public long BuffId { get; set; }
    public long SwithId { get; set; }
    public bool Disposable { get; set; }
}

/// <summary>A prepared echelon and the tile on which it starts.</summary>
public class FixedEchelonData
{
    public long EchelonId;
    public long FixedEchelonSettingId;
    public long StartTileId;

    public FixedEchelonData()
    {
    }

    public FixedEchelonData(long echelonId, long fixedEchelonSettingId, long startTileId)
    {
        EchelonId = echelonId;
        FixedEchelonSettingId = fixedEchelonSettingId;
        StartTileId = startTileId;
    }
}

public class FixedStrategyInfo(FixedStrategyExcel row)
{
    public long Id { get; set; } = row.Id;

    /// <summary>
    /// Slots with setting id 0 are dropped, but the rest keep their numbers: with settings 70, 0,
    /// 90, 0 the array holds echelons 1 and 3. Look an echelon up by EchelonId, not by its index.
    /// </summary>
    public FixedEchelonData[] FixedEchelonDataList { get; set; } =
    [
        .. new FixedEchelonData[]
        {
            new(1, row.StageEnterEchelon01FixedEchelonId, row.StageEnterEchelon01Starttile),
            new(2, row.StageEnterEchelon02FixedEchelonId, row.StageEnterEchelon02Starttile),
            new(3, row.StageEnterEchelon03FixedEchelonId, row.StageEnterEchelon03Starttile),
            new(4, row.StageEnterEchelon04FixedEchelonId, row.StageEnterEchelon04Starttile),
        }.Where(echelon => echelon.FixedEchelonSettingId != 0),
    ];
}
