/*
 * Carries the story calls, in two groups. One lists, enters, clears and skips scenarios and
 * records choices and lobby changes. The other plays a main stage on a map: enter, deploy
 * echelons, move or use a portal, fight, end the turn, and finally confirm, retreat, restart or
 * skip. Most of the stage answers return a StoryStrategyStageSaveDB, so the caller can take its
 * stage state from the latest one. Request and answer share a Protocol value, by which
 * ResponseConverter picks the answer class.
 */
namespace Zorv.Network;

public class ScenarioListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Scenario_List;
}

public class ScenarioListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Scenario_List;
    public List<ScenarioHistoryDB>? ScenarioHistoryDBs { get; set; }
    public List<ScenarioGroupHistoryDB>? ScenarioGroupHistoryDBs { get; set; }
}

/// <summary>
/// BattleSummary may be null, but ScenarioId has no unset state and goes out as 0 if forgotten.
/// </summary>
public class ScenarioClearRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Scenario_Clear;
    public long ScenarioId { get; set; }
    public BattleSummary? BattleSummary { get; set; }
}

public class ScenarioClearResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Scenario_Clear;
    public ScenarioHistoryDB? ScenarioHistoryDB { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class ScenarioGroupHistoryUpdateRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Scenario_GroupHistoryUpdate;
    public long ScenarioGroupUniqueId { get; set; }
    /// <summary>
    /// A plain long, not an enum, so the compiler accepts any number here.
    /// </summary>
    public long ScenarioType { get; set; }
}

public class ScenarioGroupHistoryUpdateResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Scenario_GroupHistoryUpdate;
    public ScenarioGroupHistoryDB? ScenarioGroupHistoryDB { get; set; }
}

public class ScenarioSkipRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Scenario_Skip;
    public long ScriptGroupId { get; set; }
    public int SkipPointScriptCount { get; set; }
}

/// <summary>
/// Brings back no data of its own, so a caller that needs a fresh history must ask for it with
/// ScenarioListRequest.
/// </summary>
public class ScenarioSkipResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Scenario_Skip;
}

public class ScenarioSelectRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Scenario_Select;
    /// <summary>
    /// The script group and the selection group are both long, so swapping them still compiles.
    /// </summary>
    public long ScriptGroupId { get; set; }
    public long ScriptSelectGroup { get; set; }
}

public class ScenarioSelectResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Scenario_Select;
}

/// <summary>
/// Carries the new value and the one it replaces. Read the old value before overwriting the local
/// state, or both members will be the same.
/// </summary>
public class ScenarioAccountStudentChangeRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Scenario_AccountStudentChange;
    public long AccountStudent { get; set; }
    public long AccountStudentBefore { get; set; }
}

public class ScenarioAccountStudentChangeResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Scenario_AccountStudentChange;
}

/// <summary>
/// Needs two separate lists. If one list is edited in place and assigned to both members, the
/// request shows no change.
/// </summary>
public class ScenarioLobbyStudentChangeRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Scenario_LobbyStudentChange;
    public List<long>? LobbyStudents { get; set; }
    public List<long>? LobbyStudentsBefore { get; set; }
}

public class ScenarioLobbyStudentChangeResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Scenario_LobbyStudentChange;
}

/// <summary>
/// Follows the same new-and-before pattern as the student changes, with a single lobby id.
/// </summary>
public class ScenarioSpecialLobbyChangeRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Scenario_SpecialLobbyChange;
    public long MemoryLobbyId { get; set; }
    public long MemoryLobbyIdBefore { get; set; }
}

public class ScenarioSpecialLobbyChangeResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Scenario_SpecialLobbyChange;
}

/// <summary>
/// Only announces the scenario; the outcome is sent later in ScenarioClearRequest under the same
/// ScenarioId.
/// </summary>
public class ScenarioEnterRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Scenario_Enter;
    public long ScenarioId { get; set; }
}

public class ScenarioEnterResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Scenario_Enter;
}

/// <summary>
/// Main stages are named by StageUniqueId, not by the ScenarioId used in ScenarioEnterRequest.
/// </summary>
public class ScenarioEnterMainStageRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Scenario_EnterMainStage;
    public long StageUniqueId { get; set; }
}

public class ScenarioEnterMainStageResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Scenario_EnterMainStage;
    public StoryStrategyStageSaveDB? SaveDataDB { get; set; }
}

public class ScenarioConfirmMainStageRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Scenario_ConfirmMainStage;
    public long StageUniqueId { get; set; }
}

public class ScenarioConfirmMainStageResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Scenario_ConfirmMainStage;
    public ParcelResultDB? ParcelResultDB { get; set; }
    public StoryStrategyStageSaveDB? SaveDataDB { get; set; }
    /// <summary>
    /// Confirming, moving, ending a turn, a tactic result and a portal can each return scenario
    /// ids, so handle this list after all five. It may be null.
    /// </summary>
    public List<long>? ScenarioIds { get; set; }
}

/// <summary>
/// Deploying sends whole HexaUnit objects, while withdrawing sends only entity ids.
/// </summary>
public class ScenarioDeployEchelonRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Scenario_DeployEchelon;
    public long StageUniqueId { get; set; }
    public List<HexaUnit>? DeployedEchelons { get; set; }
}

public class ScenarioDeployEchelonResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Scenario_DeployEchelon;
    public StoryStrategyStageSaveDB? SaveDataDB { get; set; }
}

public class ScenarioWithdrawEchelonRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Scenario_WithdrawEchelon;
    public long StageUniqueId { get; set; }
    /// <summary>
    /// The name is singular, but it holds a list, so several echelons can be withdrawn at once.
    /// </summary>
    public List<long>? WithdrawEchelonEntityId { get; set; }
}

public class ScenarioWithdrawEchelonResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Scenario_WithdrawEchelon;
    public StoryStrategyStageSaveDB? SaveDataDB { get; set; }
    public List<EchelonDB>? WithdrawEchelonDBs { get; set; }
}

/// <summary>
/// Gives the destination only, not the path, for one echelon per request.
/// </summary>
public class ScenarioMapMoveRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Scenario_MapMove;
    public long StageUniqueId { get; set; }
    public long EchelonEntityId { get; set; }
    public HexLocation DestPosition { get; set; }
}

public class ScenarioMapMoveResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Scenario_MapMove;
    public StoryStrategyStageSaveDB? SaveDataDB { get; set; }
    public List<long>? ScenarioIds { get; set; }
    /// <summary>
    /// Has the same name as the request's member, so the answer can be matched to the echelon that
    /// was moved.
    /// </summary>
    public long EchelonEntityId { get; set; }
    /// <summary>
    /// May be null, as may the parcel list below, so a move must be handled without either.
    /// </summary>
    public Strategy? StrategyObject { get; set; }
    public List<ParcelInfo>? StrategyObjectParcelInfos { get; set; }
}

public class ScenarioEndTurnRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Scenario_EndTurn;
    public long StageUniqueId { get; set; }
}

public class ScenarioEndTurnResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Scenario_EndTurn;
    public StoryStrategyStageSaveDB? SaveDataDB { get; set; }
    /// <summary>
    /// Ending a turn returns currency as well as the save, so update both from this answer.
    /// </summary>
    public AccountCurrencyDB? AccountCurrencyDB { get; set; }
    public List<long>? ScenarioIds { get; set; }
}

/// <summary>
/// Names the echelon by EchelonIndex, where moves and portals use EchelonEntityId. Both are long,
/// so passing the wrong kind compiles.
/// </summary>
public class ScenarioEnterTacticRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Scenario_EnterTactic;
    public long StageUniqueId { get; set; }
    public long EchelonIndex { get; set; }
    public long EnemyIndex { get; set; }
}

/// <summary>
/// Returns no save data; the next stage state comes with ScenarioTacticResultResponse.
/// </summary>
public class ScenarioEnterTacticResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Scenario_EnterTactic;
}

/// <summary>
/// Has no StageUniqueId of its own, unlike the request that enters the tactic. Summary, Hand and
/// SkipSummary may each be null.
/// </summary>
public class ScenarioTacticResultRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Scenario_TacticResult;
    public bool PassCheckCharacter { get; set; }
    public BattleSummary? Summary { get; set; }
    public SkillCardHand? Hand { get; set; }
    public TacticSkipSummary? SkipSummary { get; set; }
}

public class ScenarioTacticResultResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Scenario_TacticResult;
    public Strategy? StrategyObject { get; set; }
    public StoryStrategyStageSaveDB? SaveDataDB { get; set; }
    /// <summary>
    /// Reads as false when the field is missing, which looks the same as a defeat.
    /// </summary>
    public bool IsPlayerWin { get; set; }
    public List<long>? ScenarioIds { get; set; }
}

public class ScenarioRetreatRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Scenario_Retreat;
    public long StageUniqueId { get; set; }
}

/// <summary>
/// Brings no save data, so stage state kept by the caller is not refreshed by this answer. The
/// released echelons are listed by number, not by entity id.
/// </summary>
public class ScenarioRetreatResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Scenario_Retreat;
    public List<long>? ReleasedEchelonNumbers { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class ScenarioPortalRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Scenario_Portal;
    public long StageUniqueId { get; set; }
    public long EchelonEntityId { get; set; }
}

public class ScenarioPortalResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Scenario_Portal;
    /// <summary>
    /// The same type that other stage answers call SaveDataDB. The JSON name follows the property,
    /// so giving it that name would leave it null on reading.
    /// </summary>
    public StoryStrategyStageSaveDB? StoryStrategyStageSaveDB { get; set; }
    public List<long>? ScenarioIds { get; set; }
}

public class ScenarioRestartMainStageRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Scenario_RestartMainStage;
    public long StageUniqueId { get; set; }
}

/// <summary>
/// Returns a parcel result along with the save, so a restart can affect more than the map state.
/// </summary>
public class ScenarioRestartMainStageResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Scenario_RestartMainStage;
    public ParcelResultDB? ParcelResultDB { get; set; }
    public StoryStrategyStageSaveDB? SaveDataDB { get; set; }
}

/// <summary>
/// Needs only the stage id and, unlike a restart, gets neither save data nor parcels back.
/// </summary>
public class ScenarioSkipMainStageRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Scenario_SkipMainStage;
    public long StageUniqueId { get; set; }
}

public class ScenarioSkipMainStageResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Scenario_SkipMainStage;
}
