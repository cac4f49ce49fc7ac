/*
 * Defines the message pairs for event mini games: stages with a rhythm summary, missions, a
 * shooting game and a table board game played on hex locations. Each pair overrides Protocol with
 * one common value, and the classes only carry data. Most requests name their event through
 * EventContentId, so that id has to be filled in again on each call rather than being remembered
 * from an earlier packet. Table board replies return either the whole board save or just the
 * player and encounter parts, which decides how much local state a consumer can replace.
 */
namespace Zorv.Network;

public class MiniGameStageListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.MiniGame_StageList;
    public long EventContentId { get; set; }
}

public class MiniGameStageListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.MiniGame_StageList;
    public List<MiniGameHistoryDB>? MiniGameHistoryDBs { get; set; }
}

public class MiniGameEnterStageRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.MiniGame_EnterStage;
    public long EventContentId { get; set; }
    public long UniqueId { get; set; }
}

public class MiniGameEnterStageResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.MiniGame_EnterStage;
}

public class MiniGameResultRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.MiniGame_Result;
    public long EventContentId { get; set; }
    public long UniqueId { get; set; }
    /// <summary>
    /// The summary type is specific to the rhythm game, although the packet's name is general;
    /// shooting results travel in their own pair with MiniGameShootingSummary.
    /// </summary>
    public MinigameRhythmSummary? Summary { get; set; }
}

public class MiniGameResultResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.MiniGame_Result;
}

public class MiniGameMissionListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.MiniGame_MissionList;
    public long EventContentId { get; set; }
}

public class MiniGameMissionListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.MiniGame_MissionList;
    /// <summary>
    /// Histories are given here as bare ids, while the two reward replies return full
    /// MissionHistoryDB objects, so merging them needs a conversion.
    /// </summary>
    public List<long>? MissionHistoryUniqueIds { get; set; }
    public List<MissionProgressDB>? ProgressDBs { get; set; }
}

public class MiniGameMissionRewardRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.MiniGame_MissionReward;
    public long MissionUniqueId { get; set; }
    /// <summary>
    /// The claim names both the mission and its progress record; these are separate ids of the same
    /// type and must not be swapped.
    /// </summary>
    public long ProgressServerId { get; set; }
    public long EventContentId { get; set; }
}

public class MiniGameMissionRewardResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.MiniGame_MissionReward;
    public MissionHistoryDB? AddedHistoryDB { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

/// <summary>
/// Selects missions by category instead of by id, so the caller learns which ones were rewarded
/// only from AddedHistoryDBs in the reply. An unset category is sent as the enum's zero value.
/// </summary>
public class MiniGameMissionMultipleRewardRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.MiniGame_MissionMultipleReward;
    public MissionCategory MissionCategory { get; set; }
    public long EventContentId { get; set; }
}

public class MiniGameMissionMultipleRewardResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.MiniGame_MissionMultipleReward;
    public List<MissionHistoryDB>? AddedHistoryDBs { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class MiniGameShootingLobbyRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.MiniGame_ShootingLobby;
    public long EventContentId { get; set; }
}

public class MiniGameShootingLobbyResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.MiniGame_ShootingLobby;
    public List<MiniGameShootingHistoryDB>? HistoryDBs { get; set; }
}

public class MiniGameShootingBattleEnterRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.MiniGame_ShootingBattleEnter;
    public long EventContentId { get; set; }
    public long UniqueId { get; set; }
}

public class MiniGameShootingBattleEnterResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.MiniGame_ShootingBattleEnter;
}

public class MiniGameShootingBattleResultRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.MiniGame_ShootingBattleResult;
    /// <summary>
    /// The only property this request adds. Unlike MiniGameResultRequest, it has no EventContentId
    /// or UniqueId beside the summary, and the summary itself may be null.
    /// </summary>
    public MiniGameShootingSummary? Summary { get; set; }
}

public class MiniGameShootingBattleResultResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.MiniGame_ShootingBattleResult;
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class MiniGameShootingSweepRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.MiniGame_ShootingSweep;
    public long EventContentId { get; set; }
    public long UniqueId { get; set; }
    public long SweepCount { get; set; }
}

public class MiniGameShootingSweepResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.MiniGame_ShootingSweep;
    /// <summary>
    /// A list of lists, so rewards stay in groups; flattening it loses which group a parcel came
    /// from. ParcelResultDB is a separate object next to it.
    /// </summary>
    public List<List<ParcelInfo>>? Rewards { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class MiniGameTableBoardSyncRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.MiniGame_TableBoardSync;
    public long EventContentId { get; set; }
}

public class MiniGameTableBoardSyncResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.MiniGame_TableBoardSync;
    /// <summary>
    /// The full board save, also returned by the encounter input, clear and sweep replies, whereas
    /// move, use item and resurrect return only a TBGPlayerDB for the player's side.
    /// </summary>
    public TBGBoardSaveDB? SaveDB { get; set; }
}

public class MiniGameTableBoardMoveRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.MiniGame_TableBoardMove;
    public long EventContentId { get; set; }
    /// <summary>
    /// A list rather than a single destination, so the path is kept in order; reordering or
    /// removing entries describes a different move.
    /// </summary>
    public List<HexLocation>? Steps { get; set; }
}

public class MiniGameTableBoardMoveResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.MiniGame_TableBoardMove;
    public TBGPlayerDB? PlayerDB { get; set; }
    /// <summary>
    /// Nullable, so a move can be answered without an encounter; check it before starting encounter
    /// handling.
    /// </summary>
    public TBGEncounterDB? EncounterDB { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class MiniGameTableBoardEncounterInputRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.MiniGame_TableBoardEncounterInput;
    public long EventContentId { get; set; }
    public long ObjectServerId { get; set; }
    /// <summary>
    /// Sent together with the object id and the selected index, so the input says which stage of
    /// the encounter the choice belongs to. Both ints default to 0, which makes an unset
    /// SelectedIndex look the same as choosing index 0.
    /// </summary>
    public int EncounterStage { get; set; }
    public int SelectedIndex { get; set; }
}

public class MiniGameTableBoardEncounterInputResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.MiniGame_TableBoardEncounterInput;
    public TBGBoardSaveDB? SaveDB { get; set; }
    public TBGEncounterDB? EncounterDB { get; set; }
    public List<int>? PlayerDiceResult { get; set; }
    public TBGDiceRollResult? PlayerDicePlayResult { get; set; }
    /// <summary>
    /// The reward id and slot are nullable so that "no item" stays distinct from zero: slot 0 is a
    /// value, null is none. Test for null, not for 0.
    /// </summary>
    public long? EncounterRewardItemId { get; set; }
    public int? EncounterRewardItemSlot { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
    public List<EventContentCollectionDB>? EventContentCollectionDBs { get; set; }
}

public class MiniGameTableBoardClearThemaRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.MiniGame_TableBoardClearThema;
    public long EventContentId { get; set; }
}

public class MiniGameTableBoardClearThemaResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.MiniGame_TableBoardClearThema;
    public TBGBoardSaveDB? SaveDB { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
    /// <summary>
    /// Named EventCollectionDBs here and in the sweep reply, but EventContentCollectionDBs in the
    /// encounter reply, with the same element type. Where packets are serialised by property name,
    /// aligning the names would change the message format.
    /// </summary>
    public List<EventContentCollectionDB>? EventCollectionDBs { get; set; }
}

public class MiniGameTableBoardUseItemRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.MiniGame_TableBoardUseItem;
    public long EventContentId { get; set; }
    /// <summary>
    /// The slot and the item id are sent together, so both must describe the same inventory entry
    /// when the request is built.
    /// </summary>
    public int ItemSlotIndex { get; set; }
    public long UsedItemId { get; set; }
}

public class MiniGameTableBoardUseItemResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.MiniGame_TableBoardUseItem;
    public TBGPlayerDB? PlayerDB { get; set; }
}

public class MiniGameTableBoardResurrectRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.MiniGame_TableBoardResurrect;
    public long EventContentId { get; set; }
}

public class MiniGameTableBoardResurrectResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.MiniGame_TableBoardResurrect;
    /// <summary>
    /// Only the player part comes back, so the rest of a locally held board is not replaced by this
    /// reply.
    /// </summary>
    public TBGPlayerDB? PlayerDB { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class MiniGameTableBoardSweepRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.MiniGame_TableBoardSweep;
    public long EventContentId { get; set; }
}

/// <summary>
/// Has the same three properties as the clear reply, so both can be applied the same way, but
/// Protocol still tells them apart.
/// </summary>
public class MiniGameTableBoardSweepResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.MiniGame_TableBoardSweep;
    public TBGBoardSaveDB? SaveDB { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
    public List<EventContentCollectionDB>? EventCollectionDBs { get; set; }
}
