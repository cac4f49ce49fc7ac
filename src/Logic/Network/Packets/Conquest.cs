/*
 * Defines the message pairs for the conquest event map, where tiles are conquered, bases managed
 * and upgraded, and map objects taken or fought. Every request carries EventContentId, and most
 * add either a tile with its difficulty or an object id. Fights take two exchanges: a start
 * request returns a ConquestStageSaveDB, and a later result request sends the BattleSummary for
 * the same target. The main-story messages follow the same flow but declare no event objects.
 * Responses carry the changed records, so a client updates its map by applying whichever of them
 * are not null.
 */
namespace Zorv.Network;

public class ConquestGetInfoRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Conquest_GetInfo;
    public long EventContentId { get; set; }
}

public class ConquestGetInfoResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Conquest_GetInfo;
    public ConquestInfoDB? ConquestInfoDB { get; set; }
    /// <summary>
    /// A list of tile records, whereas the conquer responses return one ConquestTileDB. Merge that
    /// single tile into this list instead of replacing it.
    /// </summary>
    public List<ConquestTileDB>? ConquestedTileDBs { get; set; }
    /// <summary>
    /// The list is wrapped in TypedJsonWrapper and not sent bare, so sender and receiver must both
    /// use the wrapper. The property name also differs from ConquestEventObjectDBWrapper in later
    /// responses.
    /// </summary>
    public TypedJsonWrapper<List<ConquestEventObjectDB>>? ConquestObjectDBsWrapper { get; set; }
    public List<ConquestEchelonDB>? ConquestEchelonDBs { get; set; }
    /// <summary>
    /// Keeps one step per difficulty. A difficulty may be missing from the map, so use TryGetValue,
    /// because the indexer throws for an absent key.
    /// </summary>
    public Dictionary<StageDifficulty, int>? DifficultyToStepDict { get; set; }
    public bool IsFirstEnter { get; set; }
    public List<ConquestDisplayInfo>? DisplayInfos { get; set; }
}

public class ConquestConquerRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Conquest_Conquer;
    public long EventContentId { get; set; }
    /// <summary>
    /// The tile is sent with its difficulty, so keep the two together when building follow-up
    /// requests for the same tile.
    /// </summary>
    public StageDifficulty Difficulty { get; set; }
    public long TileUniqueId { get; set; }
}

public class ConquestConquerResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Conquest_Conquer;
    public ParcelResultDB? ParcelResultDB { get; set; }
    public ConquestTileDB? ConquestTileDB { get; set; }
    public ConquestInfoDB? ConquestInfoDB { get; set; }
    /// <summary>
    /// Event objects come back with a plain conquest too, so refresh them along with the tile and
    /// the overall info.
    /// </summary>
    public TypedJsonWrapper<List<ConquestEventObjectDB>>? ConquestEventObjectDBWrapper { get; set; }
    public List<ConquestDisplayInfo>? DisplayInfos { get; set; }
}

public class ConquestConquerWithBattleStartRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Conquest_ConquerWithBattleStart;
    public long EventContentId { get; set; }
    public StageDifficulty Difficulty { get; set; }
    public long TileUniqueId { get; set; }
    /// <summary>
    /// Nullable here, unlike in the event-object and erosion requests, so a tile battle can be
    /// started without naming an echelon. Null is not the same as echelon 0.
    /// </summary>
    public long? EchelonNumber { get; set; }
    /// <summary>
    /// Optional: null means that no borrowed clan character is described for this battle.
    /// </summary>
    public ClanAssistUseInfo? ClanAssistUseInfo { get; set; }
}

public class ConquestConquerWithBattleStartResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Conquest_ConquerWithBattleStart;
    public ParcelResultDB? ParcelResultDB { get; set; }
    /// <summary>
    /// Only the start reply has the stage save; tile and map records are declared on the result
    /// reply, so do not mark the tile as conquered yet.
    /// </summary>
    public ConquestStageSaveDB? ConquestStageSaveDB { get; set; }
}

public class ConquestConquerWithBattleResultRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Conquest_ConquerWithBattleResult;
    public long EventContentId { get; set; }
    public StageDifficulty Difficulty { get; set; }
    /// <summary>
    /// Must repeat the tile and difficulty from the start request, since no battle id is declared
    /// to link the two messages.
    /// </summary>
    public long TileUniqueId { get; set; }
    /// <summary>
    /// Nullable, so a handler has to check that a summary arrived before reading the outcome.
    /// </summary>
    public BattleSummary? BattleSummary { get; set; }
}

public class ConquestConquerWithBattleResultResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Conquest_ConquerWithBattleResult;
    public ParcelResultDB? ParcelResultDB { get; set; }
    public ConquestTileDB? ConquestTileDB { get; set; }
    public ConquestInfoDB? ConquestInfoDB { get; set; }
    public TypedJsonWrapper<List<ConquestEventObjectDB>>? ConquestEventObjectDBWrapper { get; set; }
    public List<ConquestDisplayInfo>? DisplayInfos { get; set; }
    /// <summary>
    /// Has no counterpart in the conquest response without battle. It is a plain int, so an unset
    /// step reads as 0.
    /// </summary>
    public int StepAfterBattle { get; set; }
}

public class ConquestConquerDeployEchelonRequest : RequestPacket
{
    /// <summary>
    /// The Protocol member leaves out the Conquer part of the class name, so searching for the
    /// class name will not find it.
    /// </summary>
    public override Protocol Protocol => Protocol.Conquest_DeployEchelon;
    public long EventContentId { get; set; }
    public StageDifficulty Difficulty { get; set; }
    public long TileUniqueId { get; set; }
    /// <summary>
    /// Sends a whole echelon record, whereas the battle start requests refer to an echelon by
    /// number.
    /// </summary>
    public EchelonDB? EchelonDB { get; set; }
    public ClanAssistUseInfo? ClanAssistUseInfo { get; set; }
}

public class ConquestConquerDeployEchelonResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Conquest_DeployEchelon;
    /// <summary>
    /// Returns a list although one echelon was sent, so the receiver should handle several records.
    /// </summary>
    public List<ConquestEchelonDB>? ConquestEchelonDBs { get; set; }
    public ConquestInfoDB? ConquestInfoDB { get; set; }
}

public class ConquestManageBaseRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Conquest_ManageBase;
    public long EventContentId { get; set; }
    public StageDifficulty Difficulty { get; set; }
    public long TileUniqueId { get; set; }
    /// <summary>
    /// Lets one message cover several rounds of management, so 3 asks for three. It starts at 0 and
    /// must be set explicitly.
    /// </summary>
    public int ManageCount { get; set; }
}

public class ConquestManageBaseResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Conquest_ManageBase;
    /// <summary>
    /// A list of lists keeps rewards in groups: [[a, b], [c]] is two groups with three parcels.
    /// Flattening it loses the grouping, which BonusParcels below does not have.
    /// </summary>
    public List<List<ParcelInfo>>? ClearParcels { get; set; }
    public List<List<ParcelInfo>>? ConquerBonusParcels { get; set; }
    public List<ParcelInfo>? BonusParcels { get; set; }
    /// <summary>
    /// Declared beside the three reward lists above, so take care not to count the same parcels
    /// twice when updating balances.
    /// </summary>
    public ParcelResultDB? ParcelResultDB { get; set; }
    public ConquestInfoDB? ConquestInfoDB { get; set; }
    public TypedJsonWrapper<List<ConquestEventObjectDB>>? ConquestEventObjectDBWrapper { get; set; }
    public List<ConquestDisplayInfo>? DisplayInfos { get; set; }
}

public class ConquestUpgradeBaseRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Conquest_UpgradeBase;
    public long EventContentId { get; set; }
    public StageDifficulty Difficulty { get; set; }
    public long TileUniqueId { get; set; }
}

public class ConquestUpgradeBaseResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Conquest_UpgradeBase;
    /// <summary>
    /// Rewards are listed separately from ParcelResultDB, so a receiver can show them without
    /// working them out from the result.
    /// </summary>
    public List<ParcelInfo>? UpgradeRewards { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
    public ConquestTileDB? ConquestTileDB { get; set; }
    public ConquestInfoDB? ConquestInfoDB { get; set; }
    public TypedJsonWrapper<List<ConquestEventObjectDB>>? ConquestEventObjectDBWrapper { get; set; }
    public List<ConquestDisplayInfo>? DisplayInfos { get; set; }
}

public class ConquestTakeEventObjectRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Conquest_TakeEventObject;
    public long EventContentId { get; set; }
    /// <summary>
    /// Objects are addressed by their own DB id, with no tile or difficulty in the request.
    /// </summary>
    public long ConquestObjectDBId { get; set; }
}

public class ConquestTakeEventObjectResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Conquest_TakeEventObject;
    public ParcelResultDB? ParcelResultDB { get; set; }
    /// <summary>
    /// Wraps a single object, whereas the other responses wrap a list, so the two cannot share one
    /// deserialization type.
    /// </summary>
    public TypedJsonWrapper<ConquestEventObjectDB>? ConquestEventObjectDBWrapper { get; set; }
}

public class ConquestEventObjectBattleStartRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Conquest_EventObjectBattleStart;
    public long EventContentId { get; set; }
    public long ConquestObjectDBId { get; set; }
    /// <summary>
    /// Required here, because the type is not nullable: an unset value goes out as 0 and cannot be
    /// told from a chosen 0.
    /// </summary>
    public long EchelonNumber { get; set; }
    public ClanAssistUseInfo? ClanAssistUseInfo { get; set; }
}

public class ConquestEventObjectBattleStartResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Conquest_EventObjectBattleStart;
    public ParcelResultDB? ParcelResultDB { get; set; }
    public ConquestStageSaveDB? ConquestStageSaveDB { get; set; }
}

public class ConquestEventObjectBattleResultRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Conquest_EventObjectBattleResult;
    public long EventContentId { get; set; }
    /// <summary>
    /// Must be the same object id as in the start request, because it is what links the result to
    /// that fight.
    /// </summary>
    public long ConquestObjectDBId { get; set; }
    public BattleSummary? BattleSummary { get; set; }
}

public class ConquestEventObjectBattleResultResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Conquest_EventObjectBattleResult;
    public ParcelResultDB? ParcelResultDB { get; set; }
    public TypedJsonWrapper<List<ConquestEventObjectDB>>? ConquestEventObjectDBWrapper { get; set; }
    public ConquestInfoDB? ConquestInfoDB { get; set; }
    /// <summary>
    /// A fight over an object can also return a tile, which the erosion result response does not
    /// declare.
    /// </summary>
    public ConquestTileDB? ConquestTileDB { get; set; }
    public List<ConquestDisplayInfo>? DisplayInfos { get; set; }
}

public class ConquestReceiveRewardsRequest : RequestPacket
{
    /// <summary>
    /// The Protocol member says ReceiveCalculateRewards while the classes say ReceiveRewards; match
    /// on the member when tracing this message.
    /// </summary>
    public override Protocol Protocol => Protocol.Conquest_ReceiveCalculateRewards;
    public long EventContentId { get; set; }
    public StageDifficulty Difficulty { get; set; }
    /// <summary>
    /// Rewards are claimed for one step of one difficulty, so claiming two steps takes two
    /// requests.
    /// </summary>
    public int Step { get; set; }
}

public class ConquestReceiveRewardsResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Conquest_ReceiveCalculateRewards;
    public ParcelResultDB? ParcelResultDB { get; set; }
    public ConquestInfoDB? ConquestInfoDB { get; set; }
    /// <summary>
    /// May hold several tiles, so one claim can update more than one place on the map.
    /// </summary>
    public List<ConquestTileDB>? ConquestTileDBs { get; set; }
}

public class ConquestNormalizeEchelonRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Conquest_NormalizeEchelon;
    public long EventContentId { get; set; }
    public StageDifficulty Difficulty { get; set; }
    public long TileUniqueId { get; set; }
}

public class ConquestNormalizeEchelonResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Conquest_NormalizeEchelon;
    /// <summary>
    /// Returns one echelon for the requested tile, whereas deployment returns a list, so replace
    /// only the matching entry.
    /// </summary>
    public ConquestEchelonDB? ConquestEchelonDB { get; set; }
}

public class ConquestCheckRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Conquest_Check;
    public long EventContentId { get; set; }
}

/// <summary>Without `AlarmPhaseToShow` there is no alarm.</summary>
public class ConquestCheckResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Conquest_Check;
    public bool CanReceiveCalculateReward { get; set; }
    /// <summary>
    /// A value of 0 still counts as a phase, so test for null and not for 0.
    /// </summary>
    public int? AlarmPhaseToShow { get; set; }
    public long ParcelConsumeCumulatedAmount { get; set; }
    public ConquestSummary? ConquestSummary { get; set; }
}

public class ConquestErosionBattleStartRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Conquest_ErosionBattleStart;
    public long EventContentId { get; set; }
    public long ConquestObjectDBId { get; set; }
    /// <summary>
    /// Sent together with EchelonNumber, which is not nullable and so goes out even when this flag
    /// is true.
    /// </summary>
    public bool UseManageEchelon { get; set; }
    public long EchelonNumber { get; set; }
    public ClanAssistUseInfo? ClanAssistUseInfo { get; set; }
}

public class ConquestErosionBattleStartResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Conquest_ErosionBattleStart;
    public ParcelResultDB? ParcelResultDB { get; set; }
    public ConquestStageSaveDB? ConquestStageSaveDB { get; set; }
}

public class ConquestErosionBattleResultRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Conquest_ErosionBattleResult;
    public long EventContentId { get; set; }
    /// <summary>
    /// Erosion fights use the same object id property as event-object fights, but under their own
    /// Protocol members, so a result must be sent to the kind that was started.
    /// </summary>
    public long ConquestObjectDBId { get; set; }
    public BattleSummary? BattleSummary { get; set; }
}

public class ConquestErosionBattleResultResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Conquest_ErosionBattleResult;
    public ParcelResultDB? ParcelResultDB { get; set; }
    public TypedJsonWrapper<List<ConquestEventObjectDB>>? ConquestEventObjectDBWrapper { get; set; }
    public ConquestInfoDB? ConquestInfoDB { get; set; }
    public List<ConquestDisplayInfo>? DisplayInfos { get; set; }
}

public class ConquestMainStoryGetInfoRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Conquest_MainStoryGetInfo;
    public long EventContentId { get; set; }
}

public class ConquestMainStoryGetInfoResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Conquest_MainStoryGetInfo;
    public ConquestInfoDB? ConquestInfoDB { get; set; }
    public List<ConquestTileDB>? ConquestedTileDBs { get; set; }
    /// <summary>
    /// Same shape as in the ordinary info response, so step lookups can be shared; event objects
    /// and echelons are not declared here.
    /// </summary>
    public Dictionary<StageDifficulty, int>? DifficultyToStepDict { get; set; }
    public bool IsFirstEnter { get; set; }
}

public class ConquestMainStoryConquerRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Conquest_MainStoryConquer;
    public long EventContentId { get; set; }
    public StageDifficulty Difficulty { get; set; }
    public long TileUniqueId { get; set; }
}

public class ConquestMainStoryConquerResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Conquest_MainStoryConquer;
    public ParcelResultDB? ParcelResultDB { get; set; }
    public ConquestTileDB? ConquestTileDB { get; set; }
    public ConquestInfoDB? ConquestInfoDB { get; set; }
    /// <summary>
    /// Display infos are the last part shared with the ordinary conquest reply, which additionally
    /// wraps event objects.
    /// </summary>
    public List<ConquestDisplayInfo>? DisplayInfos { get; set; }
}

public class ConquestMainStoryConquerWithBattleStartRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Conquest_MainStoryConquerWithBattleStart;
    public long EventContentId { get; set; }
    public StageDifficulty Difficulty { get; set; }
    public long TileUniqueId { get; set; }
    /// <summary>
    /// Null is allowed, as in the ordinary tile battle, so handlers must cope with a missing
    /// echelon number.
    /// </summary>
    public long? EchelonNumber { get; set; }
    public ClanAssistUseInfo? ClanAssistUseInfo { get; set; }
}

public class ConquestMainStoryConquerWithBattleStartResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Conquest_MainStoryConquerWithBattleStart;
    public ParcelResultDB? ParcelResultDB { get; set; }
    public ConquestStageSaveDB? ConquestStageSaveDB { get; set; }
}

public class ConquestMainStoryConquerWithBattleResultRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Conquest_MainStoryConquerWithBattleResult;
    public long EventContentId { get; set; }
    public StageDifficulty Difficulty { get; set; }
    public long TileUniqueId { get; set; }
    /// <summary>
    /// Closes the fight opened by the matching start request, and the tile and difficulty above
    /// must name the same target.
    /// </summary>
    public BattleSummary? BattleSummary { get; set; }
}

public class ConquestMainStoryConquerWithBattleResultResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Conquest_MainStoryConquerWithBattleResult;
    public ParcelResultDB? ParcelResultDB { get; set; }
    public ConquestTileDB? ConquestTileDB { get; set; }
    public ConquestInfoDB? ConquestInfoDB { get; set; }
    public List<ConquestDisplayInfo>? DisplayInfos { get; set; }
    /// <summary>
    /// Comes only with the battle result, so code shared with the plain main-story conquest cannot
    /// rely on it.
    /// </summary>
    public int StepAfterBattle { get; set; }
}

public class ConquestMainStoryCheckRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Conquest_MainStoryCheck;
    public long EventContentId { get; set; }
}

public class ConquestMainStoryCheckResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Conquest_MainStoryCheck;
    /// <summary>
    /// Uses its own summary type and has none of the reward or alarm properties of the ordinary
    /// check, so the two replies need separate handling.
    /// </summary>
    public ConquestMainStorySummary? ConquestMainStorySummary { get; set; }
}
