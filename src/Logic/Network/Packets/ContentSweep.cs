/*
 * Carries the data of four sweep exchanges: a single sweep, a multi-sweep, a listing of sweep
 * presets and the saving of one preset. The request and response of a pair return the same
 * Protocol value, so that value identifies the exchange and not the direction; the class tells the
 * two apart. No logic runs here: one side fills the properties and the other reads them.
 */
namespace Zorv.Network;

public class ContentSweepRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.ContentSweep_Request;
    public ContentType Content { get; set; }
    public long StageId { get; set; }
    public long EventContentId { get; set; }
    public long Count { get; set; }
}

public class ContentSweepResponse : ResponsePacket
{
    /// <summary>
    /// Same value as the request, even though the enum name ends in Request, so this name cannot be
    /// used to detect direction.
    /// </summary>
    public override Protocol Protocol => Protocol.ContentSweep_Request;
    /// <summary>
    /// Nested so that groups of parcels stay apart: [[a, b], [c]] is two groups with three parcels,
    /// and flattening it would lose the grouping.
    /// </summary>
    public List<List<ParcelInfo>>? ClearParcels { get; set; }
    public List<ParcelInfo>? BonusParcels { get; set; }
    public List<List<ParcelInfo>>? EventContentBonusParcels { get; set; }
    public ParcelResultDB? ParcelResult { get; set; }
    public CampaignStageHistoryDB? CampaignStageHistoryDB { get; set; }
}

public class ContentSweepMultiSweepRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.ContentSweep_MultiSweep;
    public List<MultiSweepParameter>? MultiSweepParameters { get; set; }
}

public class ContentSweepMultiSweepResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.ContentSweep_MultiSweep;
    public List<List<ParcelInfo>>? ClearParcels { get; set; }
    public List<ParcelInfo>? BonusParcels { get; set; }
    public List<List<ParcelInfo>>? EventContentBonusParcels { get; set; }
    public ParcelResultDB? ParcelResult { get; set; }
    /// <summary>
    /// A list here, where the single-sweep response holds one history record.
    /// </summary>
    public List<CampaignStageHistoryDB>? CampaignStageHistoryDBs { get; set; }
}

public class ContentSweepMultiSweepPresetListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.ContentSweep_MultiSweepPresetList;
}

public class ContentSweepMultiSweepPresetListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.ContentSweep_MultiSweepPresetList;
    public List<MultiSweepPresetDB>? MultiSweepPresetDBs { get; set; }
}

public class ContentSweepSetMultiSweepPresetRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.ContentSweep_SetMultiSweepPreset;
    public long PresetId { get; set; }
    public string? PresetName { get; set; }
    public List<long>? StageIds { get; set; }
}

/// <summary>
/// Adds no payload of its own, so the saved preset is not echoed; the preset list response is the
/// one that carries presets.
/// </summary>
public class ContentSweepSetMultiSweepPresetResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.ContentSweep_SetMultiSweepPreset;
}
