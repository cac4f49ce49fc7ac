namespace Zorv.Network;

public class CafeGetInfoRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Cafe_Get;
    public long AccountServerId { get; set; }
}

public class CafeGetInfoResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Cafe_Get;
    public CafeDB? CafeDB { get; set; }
}

public class CafeAckRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Cafe_Ack;
}

public class CafeAckResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Cafe_Ack;
    public CafeDB? CafeDB { get; set; }
}

public class CafeDeployFurnitureRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Cafe_Deploy;
    public FurnitureDB? FurnitureDB { get; set; }
}

public class CafeDeployFurnitureResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Cafe_Deploy;
    public CafeDB? CafeDB { get; set; }
    public long NewFurnitureServerId { get; set; }
}

public class CafeRelocateFurnitureRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Cafe_Relocate;
    public FurnitureDB? FurnitureDB { get; set; }
}

public class CafeRelocateFurnitureResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Cafe_Relocate;
    public CafeDB? CafeDB { get; set; }
}

public class CafeRemoveFurnitureRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Cafe_Remove;
    public List<long>? FurnitureServerIds { get; set; }
}

public class CafeRemoveFurnitureResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Cafe_Remove;
    public CafeDB? CafeDB { get; set; }
}

public class CafeRemoveAllFurnitureRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Cafe_RemoveAll;
}

public class CafeRemoveAllFurnitureResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Cafe_RemoveAll;
    public CafeDB? CafeDB { get; set; }
}

public class CafeInteractWithCharacterRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Cafe_Interact;
    public long CharacterId { get; set; }
}

public class CafeInteractWithCharacterResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Cafe_Interact;
    public CafeDB? CafeDB { get; set; }
    public CharacterDB? CharacterDB { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class CafeListPresetRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Cafe_ListPreset;
}

public class CafeListPresetResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Cafe_ListPreset;
    public List<CafePresetDB>? CafePresetDBs { get; set; }
}

public class CafeRenamePresetRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Cafe_RenamePreset;
    public int SlotId { get; set; }
    public string? PresetName { get; set; }
}

public class CafeRenamePresetResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Cafe_RenamePreset;
}

public class CafeClearPresetRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Cafe_ClearPreset;
    public int SlotId { get; set; }
}

public class CafeClearPresetResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Cafe_ClearPreset;
}

public class CafeUpdatePresetFurnitureRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Cafe_UpdatePresetFurniture;
    public int SlotId { get; set; }
}

public class CafeUpdatePresetFurnitureResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Cafe_UpdatePresetFurniture;
}

public class CafeApplyPresetRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Cafe_ApplyPreset;
    public int SlotId { get; set; }
}

public class CafeApplyPresetResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Cafe_ApplyPreset;
    public CafeDB? CafeDB { get; set; }
}

public class CafeRankUpRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Cafe_RankUp;
    public long AccountServerId { get; set; }
    public ConsumeRequestDB? ConsumeRequestDB { get; set; }
}

public class CafeRankUpResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Cafe_RankUp;
    public CafeDB? CafeDB { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
    public ConsumeResultDB? ConsumeResultDB { get; set; }
}

public class CafeReceiveCurrencyRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Cafe_ReceiveCurrency;
    public long AccountServerId { get; set; }
}

public class CafeReceiveCurrencyResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Cafe_ReceiveCurrency;
    public CafeDB? CafeDB { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class CafeGiveGiftRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Cafe_GiveGift;
    public long CharacterUniqueId { get; set; }
    public ConsumeRequestDB? ConsumeRequestDB { get; set; }
}

public class CafeGiveGiftResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Cafe_GiveGift;
    public ParcelResultDB? ParcelResultDB { get; set; }
    public ConsumeResultDB? ConsumeResultDB { get; set; }
}

public class CafeSummonCharacterRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Cafe_SummonCharacter;
    public long CharacterServerId { get; set; }
}

public class CafeSummonCharacterResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Cafe_SummonCharacter;
    public CafeDB? CafeDB { get; set; }
}

public class CafeTrophyHistoryRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Cafe_TrophyHistory;
}

public class CafeTrophyHistoryResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Cafe_TrophyHistory;
    public List<RaidSeasonRankingHistoryDB>? RaidSeasonRankingHistoryDBs { get; set; }
}

public class CafeApplyTemplateRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Cafe_ApplyTemplate;
    public long TemplateId { get; set; }
}

public class CafeApplyTemplateResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Cafe_ApplyTemplate;
    public CafeDB? CafeDB { get; set; }
}
