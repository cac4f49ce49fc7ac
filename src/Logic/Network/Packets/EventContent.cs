/*
 * Carries the data of the event-content exchanges: stage play, shops, box and card draws,
 * collections, locations and the dice race. Stage play has main, sub, main-ground and story
 * variants, with a separate save type for each, so their replies are not interchangeable. All but
 * two requests name their event in EventContentId; the buff selection and the permanent list do
 * not. Replies return fresh state records for the caller to store, often with a ParcelResultDB
 * beside them. Both halves of a pair return one Protocol value, and no class here validates what
 * it holds.
 */
namespace Zorv.Network;

public class EventContentAdventureListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_AdventureList;
    public long EventContentId { get; set; }
}

/// <summary>`StrategyObjecthistoryDBs` has a lower-case h on the wire.</summary>
public class EventContentAdventureListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_AdventureList;
    public List<CampaignStageHistoryDB>? StageHistoryDBs { get; set; }
    public List<StrategyObjectHistoryDB>? StrategyObjecthistoryDBs { get; set; }
    public List<EventContentBonusRewardDB>? EventContentBonusRewardDBs { get; set; }
    /// <summary>
    /// A list of ids despite the singular name. The total-reward response has the same property, so
    /// both replies can update one cached list.
    /// </summary>
    public List<long>? AlreadyReceiveRewardId { get; set; }
    /// <summary>
    /// Non-nullable, so a value that was not set reads as 0 points.
    /// </summary>
    public long StagePoint { get; set; }
}

/// <summary>
/// Names no echelon, unlike the sub-stage and main-ground enter requests; for a main stage, the
/// units are sent by the deploy request.
/// </summary>
public class EventContentEnterMainStageRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_EnterMainStage;
    public long EventContentId { get; set; }
    public long StageUniqueId { get; set; }
}

public class EventContentEnterMainStageResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_EnterMainStage;
    /// <summary>
    /// The main-stage calls that follow, such as deploy, move, end turn and portal, return this
    /// same save type, so a caller can replace its stored copy after each of those replies.
    /// </summary>
    public EventContentMainStageSaveDB? SaveDataDB { get; set; }
    /// <summary>
    /// Also present on the sub-event lobby response; false is the default as well as a real answer.
    /// </summary>
    public bool IsOnSubEvent { get; set; }
}

public class EventContentConfirmMainStageRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_ConfirmMainStage;
    public long EventContentId { get; set; }
    public long StageUniqueId { get; set; }
}

public class EventContentConfirmMainStageResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_ConfirmMainStage;
    public ParcelResultDB? ParcelResultDB { get; set; }
    public EventContentMainStageSaveDB? SaveDataDB { get; set; }
    /// <summary>
    /// Bare ids, so the reader has to look up the scenarios itself. Null and empty both leave
    /// nothing to look up, but only the empty list can be looped over without a null check.
    /// </summary>
    public List<long>? ScenarioIds { get; set; }
}

public class EventContentEnterTacticRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_EnterTactic;
    public long EventContentId { get; set; }
    public long StageUniqueId { get; set; }
    /// <summary>
    /// A long named as an index, while the enter requests for sub and main-ground stages send a
    /// number. Do not assume that both count from the same start.
    /// </summary>
    public long EchelonIndex { get; set; }
    public long EnemyIndex { get; set; }
}

/// <summary>
/// Has no fields of its own, so entering a tactic returns no save data; the updated save comes with
/// the tactic result.
/// </summary>
public class EventContentEnterTacticResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_EnterTactic;
}

/// <summary>
/// Declares no StageUniqueId, although the request that enters the tactic has one, so a handler
/// cannot read the stage from a property of this class.
/// </summary>
public class EventContentTacticResultRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_TacticResult;
    public long EventContentId { get; set; }
    public bool PassCheckCharacter { get; set; }
    public BattleSummary? Summary { get; set; }
    public SkillCardHand? Hand { get; set; }
    /// <summary>
    /// A separate summary type beside Summary. Both are nullable and nothing here makes them
    /// exclusive, so check each for null before use.
    /// </summary>
    public TacticSkipSummary? SkipSummary { get; set; }
}

public class EventContentTacticResultResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_TacticResult;
    public long TacticRank { get; set; }
    public CampaignStageHistoryDB? CampaignStageHistoryDB { get; set; }
    public List<CharacterDB>? LevelUpCharacterDBs { get; set; }
    public List<ParcelInfo>? FirstClearReward { get; set; }
    /// <summary>
    /// One strategy object, while StrategyObjectRewards beside it can hold rewards under several
    /// keys.
    /// </summary>
    public Strategy? StrategyObject { get; set; }
    /// <summary>
    /// Groups rewards under a long key: {7: [a, b], 9: [c]} is two keys and three parcels. Keys are
    /// unique, so several rewards for one key belong in its list.
    /// </summary>
    public Dictionary<long, List<ParcelInfo>>? StrategyObjectRewards { get; set; }
    /// <summary>
    /// Held apart from FirstClearReward so that the two kinds can be shown separately; this class
    /// does not say whether ParcelResultDB already covers them, so avoid adding them up blindly.
    /// </summary>
    public List<ParcelInfo>? BonusReward { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
    /// <summary>
    /// Sets this reply apart from the sub-stage and main-ground results, which return no save
    /// record.
    /// </summary>
    public EventContentMainStageSaveDB? SaveDataDB { get; set; }
    public List<long>? ScenarioIds { get; set; }
    public List<EventContentCollectionDB>? EventContentCollectionDBs { get; set; }
}

public class EventContentEnterSubStageRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_EnterSubStage;
    public long EventContentId { get; set; }
    public long StageUniqueId { get; set; }
    /// <summary>
    /// Defaults to 0 when not set, which a reader cannot tell from a 0 that was sent on purpose.
    /// </summary>
    public long LastEnterStageEchelonNumber { get; set; }
}

public class EventContentEnterSubStageResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_EnterSubStage;
    public ParcelResultDB? ParcelResultDB { get; set; }
    /// <summary>
    /// A sub-stage save and not the main-stage type, so code that stores main-stage saves cannot
    /// take it.
    /// </summary>
    public EventContentSubStageSaveDB? SaveDataDB { get; set; }
    public CampaignStageHistoryDB? CampaignStageHistoryDB { get; set; }
}

/// <summary>
/// Smaller than the tactic result request: the battle summary is sent without a card hand or a skip
/// summary.
/// </summary>
public class EventContentSubStageResultRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_SubStageResult;
    public long EventContentId { get; set; }
    public bool PassCheckCharacter { get; set; }
    public BattleSummary? Summary { get; set; }
}

/// <summary>
/// Has the same properties as the main-ground result response but no common base beyond
/// ResponsePacket, so a field added to one has to be added to the other by hand.
/// </summary>
public class EventContentSubStageResultResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_SubStageResult;
    public long TacticRank { get; set; }
    public CampaignStageHistoryDB? CampaignStageHistoryDB { get; set; }
    public List<CharacterDB>? LevelUpCharacterDBs { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
    public List<ParcelInfo>? FirstClearReward { get; set; }
    public List<ParcelInfo>? BonusReward { get; set; }
    public List<long>? ScenarioIds { get; set; }
    public List<EventContentCollectionDB>? EventContentCollectionDBs { get; set; }
}

public class EventContentDeployEchelonRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_DeployEchelon;
    public long EventContentId { get; set; }
    public long StageUniqueId { get; set; }
    /// <summary>
    /// Sends whole HexaUnit objects, because deploying has to describe the units; withdrawing sends
    /// nothing but entity ids.
    /// </summary>
    public List<HexaUnit>? DeployedEchelons { get; set; }
}

public class EventContentDeployEchelonResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_DeployEchelon;
    public EventContentMainStageSaveDB? SaveDataDB { get; set; }
}

public class EventContentWithdrawEchelonRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_WithdrawEchelon;
    public long EventContentId { get; set; }
    public long StageUniqueId { get; set; }
    /// <summary>
    /// Holds several ids despite the singular name, so one request can withdraw more than one
    /// echelon. These are entity ids, not the echelon numbers that the retreat response returns.
    /// </summary>
    public List<long>? WithdrawEchelonEntityId { get; set; }
}

public class EventContentWithdrawEchelonResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_WithdrawEchelon;
    public EventContentMainStageSaveDB? SaveDataDB { get; set; }
    /// <summary>
    /// Returns the withdrawn echelons as full records beside the new save data, so the caller can
    /// update both from one reply.
    /// </summary>
    public List<EchelonDB>? WithdrawEchelonDBs { get; set; }
}

public class EventContentMapMoveRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_MapMove;
    public long EventContentId { get; set; }
    public long StageUniqueId { get; set; }
    /// <summary>
    /// Moves one unit per request; moving two units takes two requests, and the save data of the
    /// later reply is the newer one.
    /// </summary>
    public long EchelonEntityId { get; set; }
    /// <summary>
    /// Carries the destination alone. There is no start position or path in the request, so those
    /// have to come from the stored stage state.
    /// </summary>
    public HexLocation DestPosition { get; set; }
}

public class EventContentMapMoveResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_MapMove;
    public EventContentMainStageSaveDB? SaveDataDB { get; set; }
    public List<long>? ScenarioIds { get; set; }
    /// <summary>
    /// Repeats the property of the same name in the request, which lets the caller tie the reply to
    /// the unit it moved.
    /// </summary>
    public long EchelonEntityId { get; set; }
    public Strategy? StrategyObject { get; set; }
    /// <summary>
    /// A flat list, unlike the keyed dictionary in the tactic result, since this reply carries a
    /// single StrategyObject beside it.
    /// </summary>
    public List<ParcelInfo>? StrategyObjectParcelInfos { get; set; }
}

public class EventContentEndTurnRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_EndTurn;
    public long EventContentId { get; set; }
    public long StageUniqueId { get; set; }
}

public class EventContentEndTurnResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_EndTurn;
    public EventContentMainStageSaveDB? SaveDataDB { get; set; }
    /// <summary>
    /// Ending a turn can report currency as well as the new save, which the move and portal replies
    /// do not; update both or the shown balance may go stale.
    /// </summary>
    public AccountCurrencyDB? AccountCurrencyDB { get; set; }
    public List<long>? ScenarioIds { get; set; }
}

public class EventContentRetreatRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_Retreat;
    public long EventContentId { get; set; }
    public long StageUniqueId { get; set; }
}

public class EventContentRetreatResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_Retreat;
    /// <summary>
    /// Numbers and not full records, unlike the withdraw response, so the caller has to find the
    /// matching echelons in its own data.
    /// </summary>
    public List<long>? ReleasedEchelonNumbers { get; set; }
    /// <summary>
    /// No save record is returned beside this, so a caller cannot refresh a cached main-stage save
    /// from this reply.
    /// </summary>
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class EventContentPortalRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_Portal;
    public long EventContentId { get; set; }
    public long StageUniqueId { get; set; }
    /// <summary>
    /// The request gives no destination, unlike a map move; the resulting state is read from the
    /// save data in the reply.
    /// </summary>
    public long EchelonEntityId { get; set; }
}

public class EventContentPortalResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_Portal;
    public EventContentMainStageSaveDB? SaveDataDB { get; set; }
    public List<long>? ScenarioIds { get; set; }
}

/// <summary>
/// Has no count field, so a caller cannot ask for a quantity; the new state comes back in the stage
/// history record.
/// </summary>
public class EventContentPurchasePlayCountHardStageRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_PurchasePlayCountHardStage;
    public long EventContentId { get; set; }
    public long StageUniqueId { get; set; }
}

public class EventContentPurchasePlayCountHardStageResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_PurchasePlayCountHardStage;
    public AccountCurrencyDB? AccountCurrencyDB { get; set; }
    public CampaignStageHistoryDB? CampaignStageHistoryDB { get; set; }
}

/// <summary>
/// Sends the event id and no reward id, so the caller cannot pick a single reward.
/// </summary>
public class EventContentReceiveStageTotalRewardRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_ReceiveStageTotalReward;
    public long EventContentId { get; set; }
}

public class EventContentReceiveStageTotalRewardResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_ReceiveStageTotalReward;
    /// <summary>
    /// The one response here that repeats the event id, so a caller can file the received ids under
    /// the right event without its request.
    /// </summary>
    public long EventContentId { get; set; }
    /// <summary>
    /// Same name and type as in the adventure list response. Treat it as a list to store, and do
    /// not assume that it holds just the newly received ids.
    /// </summary>
    public List<long>? AlreadyReceiveRewardId { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

/// <summary>
/// Same properties as the sub-stage enter request, but the Protocol value differs, so one cannot be
/// sent in place of the other.
/// </summary>
public class EventContentEnterMainGroundStageRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_EnterMainGroundStage;
    public long EventContentId { get; set; }
    public long StageUniqueId { get; set; }
    public long LastEnterStageEchelonNumber { get; set; }
}

public class EventContentEnterMainGroundStageResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_EnterMainGroundStage;
    public ParcelResultDB? ParcelResultDB { get; set; }
    /// <summary>
    /// A type of its own for main-ground stages. The property is called SaveDataDB in the other
    /// stage replies too, so check the type and not the name when sharing code.
    /// </summary>
    public EventContentMainGroundStageSaveDB? SaveDataDB { get; set; }
    public CampaignStageHistoryDB? CampaignStageHistoryDB { get; set; }
}

public class EventContentMainGroundStageResultRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_MainGroundStageResult;
    public long EventContentId { get; set; }
    public bool PassCheckCharacter { get; set; }
    /// <summary>
    /// Null if the sender did not set it, so check it before reading battle data.
    /// </summary>
    public BattleSummary? Summary { get; set; }
}

/// <summary>
/// Mirrors the sub-stage result response property for property; keep the two in step when a result
/// field is added or removed.
/// </summary>
public class EventContentMainGroundStageResultResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_MainGroundStageResult;
    public long TacticRank { get; set; }
    public CampaignStageHistoryDB? CampaignStageHistoryDB { get; set; }
    public List<CharacterDB>? LevelUpCharacterDBs { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
    public List<ParcelInfo>? FirstClearReward { get; set; }
    public List<ParcelInfo>? BonusReward { get; set; }
    public List<long>? ScenarioIds { get; set; }
    public List<EventContentCollectionDB>? EventContentCollectionDBs { get; set; }
}

/// <summary>
/// Sends a buff id with neither event nor stage, so a handler has to find the running main stage
/// from other state before it can return its save data.
/// </summary>
public class EventContentSelectBuffRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_SelectBuff;
    public long SelectedBuffId { get; set; }
}

public class EventContentSelectBuffResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_SelectBuff;
    public EventContentMainStageSaveDB? SaveDataDB { get; set; }
}

public class EventContentScenarioGroupHistoryUpdateRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_ScenarioGroupHistoryUpdate;
    public long ScenarioGroupUniqueId { get; set; }
    /// <summary>
    /// A plain long and not an enum, so the compiler accepts any number here and a wrong value
    /// shows up at run time at the earliest.
    /// </summary>
    public long ScenarioType { get; set; }
    public long EventContentId { get; set; }
}

public class EventContentScenarioGroupHistoryUpdateResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_ScenarioGroupHistoryUpdate;
    /// <summary>
    /// Returns a list although the request names one scenario group, so read it as a set of records
    /// and not as a single answer.
    /// </summary>
    public List<ScenarioGroupHistoryDB>? ScenarioGroupHistoryDBs { get; set; }
    public List<EventContentCollectionDB>? EventContentCollectionDBs { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class EventContentRestartMainStageRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_RestartMainStage;
    public long EventContentId { get; set; }
    public long StageUniqueId { get; set; }
}

/// <summary>
/// Returns both a parcel result and a new main-stage save. The save replaces the one held from the
/// earlier run, since stale positions would not match the restarted stage.
/// </summary>
public class EventContentRestartMainStageResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_RestartMainStage;
    public ParcelResultDB? ParcelResultDB { get; set; }
    public EventContentMainStageSaveDB? SaveDataDB { get; set; }
}

public class EventContentSubEventLobbyRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_SubEventLobby;
    public long EventContentId { get; set; }
}

public class EventContentSubEventLobbyResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_SubEventLobby;
    /// <summary>
    /// Nullable and separate from IsOnSubEvent, and nothing here keeps the two consistent, so do
    /// not infer one from the other.
    /// </summary>
    public EventContentChangeDB? EventContentChangeDB { get; set; }
    public bool IsOnSubEvent { get; set; }
}

public class EventContentEnterStoryStageRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_EnterStoryStage;
    public long StageUniqueId { get; set; }
    public long EventContentId { get; set; }
}

public class EventContentEnterStoryStageResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_EnterStoryStage;
    public ParcelResultDB? ParcelResultDB { get; set; }
    /// <summary>
    /// The story-stage save type, distinct from the main, sub and main-ground ones.
    /// </summary>
    public EventContentStoryStageSaveDB? SaveDataDB { get; set; }
}

public class EventContentStoryStageResultRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_StoryStageResult;
    public long EventContentId { get; set; }
    /// <summary>
    /// The story result names its stage directly because it carries no battle summary; the
    /// sub-stage and main-ground results have a summary and no stage property.
    /// </summary>
    public long StageUniqueId { get; set; }
}

/// <summary>
/// Smaller than the battle results: it has no tactic rank, levelled characters, bonus reward or
/// scenario ids, so shared result code must not expect them.
/// </summary>
public class EventContentStoryStageResultResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_StoryStageResult;
    public CampaignStageHistoryDB? CampaignStageHistoryDB { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
    public List<ParcelInfo>? FirstClearReward { get; set; }
    public List<EventContentCollectionDB>? EventContentCollectionDBs { get; set; }
}

/// <summary>
/// Takes no event id because it asks for a list of permanent events and not for data about one of
/// them.
/// </summary>
public class EventContentPermanentListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_PermanentList;
}

public class EventContentPermanentListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_PermanentList;
    public List<EventContentPermanentDB>? PermanentDBs { get; set; }
}

public class EventContentShopListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_ShopList;
    public long EventContentId { get; set; }
    /// <summary>
    /// Lets one request cover several shop categories. Null and an empty list are different values,
    /// and this class gives neither a meaning.
    /// </summary>
    public List<ShopCategoryType>? CategoryList { get; set; }
}

public class EventContentShopListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_ShopList;
    public List<ShopInfoDB>? ShopInfos { get; set; }
    /// <summary>
    /// Comes beside ShopInfos as a list of its own, so reading the shop infos alone does not pick
    /// up this history.
    /// </summary>
    public List<ShopDoviruHistoryDB>? ShopDoviruHistoryDBs { get; set; }
}

public class EventContentShopRefreshRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_ShopRefresh;
    public long EventContentId { get; set; }
    /// <summary>
    /// A single category, unlike the list request, so refreshing two categories takes two requests.
    /// </summary>
    public ShopCategoryType ShopCategoryType { get; set; }
}

public class EventContentShopRefreshResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_ShopRefresh;
    public ParcelResultDB? ParcelResultDB { get; set; }
    /// <summary>
    /// One shop to replace in the cached list, not a full list; overwriting the whole cache with it
    /// would lose the other categories.
    /// </summary>
    public ShopInfoDB? ShopInfoDB { get; set; }
}

public class EventContentShopBuyMerchandiseRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_ShopBuyMerchandise;
    public long EventContentId { get; set; }
    /// <summary>
    /// Marks refresh merchandise within the single-purchase request. The separate
    /// refresh-merchandise request has no such flag and takes a list of ids instead.
    /// </summary>
    public bool IsRefreshMerchandise { get; set; }
    public long ShopUniqueId { get; set; }
    public long GoodsUniqueId { get; set; }
    /// <summary>
    /// Defaults to 0 and not 1, so a caller buying one item has to set it.
    /// </summary>
    public long PurchaseCount { get; set; }
}

public class EventContentShopBuyMerchandiseResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_ShopBuyMerchandise;
    public AccountCurrencyDB? AccountCurrencyDB { get; set; }
    public ConsumeResultDB? ConsumeResultDB { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
    public MailDB? MailDB { get; set; }
    /// <summary>
    /// A single product, matching the single ShopUniqueId in the request.
    /// </summary>
    public ShopProductDB? ShopProductDB { get; set; }
    public List<EventContentCollectionDB>? EventContentCollectionDBs { get; set; }
}

public class EventContentShopBuyRefreshMerchandiseRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_ShopBuyRefreshMerchandise;
    public long EventContentId { get; set; }
    /// <summary>
    /// Ids alone, with no goods ids or counts, so this request cannot state a quantity per product:
    /// [11, 12] names two products and nothing more.
    /// </summary>
    public List<long>? ShopUniqueIds { get; set; }
}

public class EventContentShopBuyRefreshMerchandiseResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_ShopBuyRefreshMerchandise;
    public AccountCurrencyDB? AccountCurrencyDB { get; set; }
    public ConsumeResultDB? ConsumeResultDB { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
    public MailDB? MailDB { get; set; }
    /// <summary>
    /// A list under the same singular name that the single-purchase response uses for one product,
    /// so code shared between the two replies has to handle both shapes.
    /// </summary>
    public List<ShopProductDB>? ShopProductDB { get; set; }
    public List<EventContentCollectionDB>? EventContentCollectionDBs { get; set; }
}

public class EventContentBoxGachaShopListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_BoxGachaShopList;
    public long EventContentId { get; set; }
}

public class EventContentBoxGachaShopListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_BoxGachaShopList;
    public EventContentBoxGachaDB? BoxGachaDB { get; set; }
    /// <summary>
    /// Key and value are both long, so the compiler cannot catch a swapped pair. Check which side
    /// is the group id against the code that fills it before changing a lookup.
    /// </summary>
    public Dictionary<long, long>? BoxGachaGroupIdByCount { get; set; }
}

public class EventContentBoxGachaShopPurchaseRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_BoxGachaShopPurchase;
    public long EventContentId { get; set; }
    public long PurchaseCount { get; set; }
    /// <summary>
    /// Can be true while PurchaseCount also holds a number; this class does not decide which one
    /// counts, so sender and handler have to agree on it.
    /// </summary>
    public bool PurchaseAll { get; set; }
}

public class EventContentBoxGachaShopPurchaseResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_BoxGachaShopPurchase;
    public ParcelResultDB? ParcelResultDB { get; set; }
    public EventContentBoxGachaDB? BoxGachaDB { get; set; }
    public Dictionary<long, long>? BoxGachaGroupIdByCount { get; set; }
    /// <summary>
    /// The drawn elements, present in the purchase reply but not in the list or refresh replies,
    /// which return just the box state.
    /// </summary>
    public List<EventContentBoxGachaElement>? BoxGachaElements { get; set; }
}

public class EventContentBoxGachaShopRefreshRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_BoxGachaShopRefresh;
    public long EventContentId { get; set; }
}

/// <summary>
/// Same two properties as the box list response, so a caller can run the same update code after a
/// refresh as after the first load.
/// </summary>
public class EventContentBoxGachaShopRefreshResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_BoxGachaShopRefresh;
    public EventContentBoxGachaDB? BoxGachaDB { get; set; }
    public Dictionary<long, long>? BoxGachaGroupIdByCount { get; set; }
}

public class EventContentCollectionListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_CollectionList;
    public long EventContentId { get; set; }
}

public class EventContentCollectionListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_CollectionList;
    /// <summary>
    /// Holds ordinary EventContentCollectionDB records under a different name from the other
    /// replies, so a search for EventContentCollectionDBs misses this one.
    /// </summary>
    public List<EventContentCollectionDB>? EventContentUnlockCGDBs { get; set; }
}

public class EventContentCollectionForMissionRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_CollectionForMission;
    public long EventContentId { get; set; }
}

/// <summary>
/// Same element type as the collection list response, but the property name differs, so the two
/// payloads do not line up by name.
/// </summary>
public class EventContentCollectionForMissionResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_CollectionForMission;
    public List<EventContentCollectionDB>? EventContentCollectionDBs { get; set; }
}

public class EventContentCardShopListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_CardShopList;
    public long EventContentId { get; set; }
}

public class EventContentCardShopListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_CardShopList;
    public List<CardShopElementDB>? CardShopElementDBs { get; set; }
    /// <summary>
    /// Parcel lists under a long key, so one key can hold several rewards. The shuffle and purchase
    /// replies leave this out, so a caller has to keep or reload it.
    /// </summary>
    public Dictionary<long, List<ParcelInfo>>? RewardHistory { get; set; }
}

public class EventContentCardShopShuffleRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_CardShopShuffle;
    public long EventContentId { get; set; }
}

public class EventContentCardShopShuffleResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_CardShopShuffle;
    /// <summary>
    /// The whole set of cards after the shuffle; replace the old list and do not append to it, or
    /// old and new cards would be mixed.
    /// </summary>
    public List<CardShopElementDB>? CardShopElementDBs { get; set; }
}

public class EventContentCardShopPurchaseRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_CardShopPurchase;
    public long EventContentId { get; set; }
    /// <summary>
    /// An int defaulting to 0, so a missing slot number cannot be told from slot 0.
    /// </summary>
    public int SlotNumber { get; set; }
}

public class EventContentCardShopPurchaseResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_CardShopPurchase;
    public ParcelResultDB? ParcelResultDB { get; set; }
    /// <summary>
    /// Only the affected card comes back, so update that one entry in the list held from the list
    /// or shuffle reply.
    /// </summary>
    public CardShopElementDB? CardShopElementDB { get; set; }
    public List<CardShopPurchaseHistoryDB>? CardShopPurchaseHistoryDBs { get; set; }
}

public class EventContentLocationGetInfoRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_LocationGetInfo;
    public long EventContentId { get; set; }
}

public class EventContentLocationGetInfoResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_LocationGetInfo;
    public EventContentLocationDB? EventContentLocationDB { get; set; }
}

public class EventContentLocationAttendScheduleRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_LocationAttendSchedule;
    public long EventContentId { get; set; }
    public long ZoneId { get; set; }
    /// <summary>
    /// Defaults to 0, so the sender has to set it even when attending once.
    /// </summary>
    public long Count { get; set; }
}

public class EventContentLocationAttendScheduleResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_LocationAttendSchedule;
    /// <summary>
    /// Same record type as in the get-info reply, so attending a schedule does not need a second
    /// request to refresh the location.
    /// </summary>
    public EventContentLocationDB? EventContentLocationDB { get; set; }
    public List<EventContentCollectionDB>? EventContentCollectionDBs { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
    /// <summary>
    /// Kept apart from ParcelResultDB as a plain list, so extra rewards can be shown separately;
    /// the class does not say whether the parcel result includes them too.
    /// </summary>
    public List<ParcelInfo>? ExtraRewards { get; set; }
}

/// <summary>
/// Has no count, so one request stands for one purchase call, and the reply accordingly holds one
/// shop id.
/// </summary>
public class EventContentFortuneGachaPurchaseRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_FortuneGachaPurchase;
    public long EventContentId { get; set; }
}

public class EventContentFortuneGachaPurchaseResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_FortuneGachaPurchase;
    public ParcelResultDB? ParcelResultDB { get; set; }
    /// <summary>
    /// Non-nullable, so 0 is also what a reader sees when the builder left it unset.
    /// </summary>
    public long FortuneGachaShopUniqueId { get; set; }
}

public class EventContentDiceRaceLobbyRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_DiceRaceLobby;
    public long EventContentId { get; set; }
}

public class EventContentDiceRaceLobbyResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_DiceRaceLobby;
    /// <summary>
    /// The same race record comes back from the roll, lap-reward and use-item replies, so one
    /// cached copy can be replaced after any of the four calls.
    /// </summary>
    public EventContentDiceRaceDB? DiceRaceDB { get; set; }
}

/// <summary>
/// Sends just the event, so the caller has no say in the dice outcome; the results come back in the
/// response.
/// </summary>
public class EventContentDiceRaceRollRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_DiceRaceRoll;
    public long EventContentId { get; set; }
}

public class EventContentDiceRaceRollResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_DiceRaceRoll;
    public ParcelResultDB? ParcelResultDB { get; set; }
    public EventContentDiceRaceDB? DiceRaceDB { get; set; }
    /// <summary>
    /// A list, so one reply can report more than one result; DiceRaceDB beside it is the state to
    /// store.
    /// </summary>
    public List<EventContentDiceResult>? DiceResults { get; set; }
    public List<EventContentCollectionDB>? EventContentCollectionDBs { get; set; }
}

public class EventContentDiceRaceLapRewardRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_DiceRaceLapReward;
    public long EventContentId { get; set; }
}

public class EventContentDiceRaceLapRewardResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_DiceRaceLapReward;
    public EventContentDiceRaceDB? DiceRaceDB { get; set; }
    /// <summary>
    /// Lap rewards come through their own exchange. The roll reply has a parcel result as well, so
    /// apply each one to the account data separately.
    /// </summary>
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class EventContentDiceRaceUseItemRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EventContent_DiceRaceUseItem;
    public long EventContentId { get; set; }
    /// <summary>
    /// The caller names a result type here, which is what sets using an item apart from a plain
    /// roll.
    /// </summary>
    public EventContentDiceRaceResultType DiceRaceResultType { get; set; }
}

/// <summary>
/// Has the same four properties as the roll response, so both can feed the same display code; the
/// classes are separate, so a change to one has to be repeated in the other.
/// </summary>
public class EventContentDiceRaceUseItemResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EventContent_DiceRaceUseItem;
    public ParcelResultDB? ParcelResultDB { get; set; }
    public EventContentDiceRaceDB? DiceRaceDB { get; set; }
    public List<EventContentDiceResult>? DiceResults { get; set; }
    public List<EventContentCollectionDB>? EventContentCollectionDBs { get; set; }
}
