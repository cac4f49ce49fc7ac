namespace Zorv.Network;

public class CampaignListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Campaign_List;
}

public class CampaignListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Campaign_List;
    public List<CampaignChapterClearRewardHistoryDB>? CampaignChapterClearRewardHistoryDBs { get; set; }
    public List<CampaignStageHistoryDB>? StageHistoryDBs { get; set; }
    public List<StrategyObjectHistoryDB>? StrategyObjecthistoryDBs { get; set; }
    public DailyResetCountDB? DailyResetCountDB { get; set; }
}

public class CampaignEnterMainStageRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Campaign_EnterMainStage;
    public long StageUniqueId { get; set; }
}

public class CampaignEnterMainStageResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Campaign_EnterMainStage;
    public CampaignMainStageSaveDB? SaveDataDB { get; set; }
}

public class CampaignConfirmMainStageRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Campaign_ConfirmMainStage;
    public long StageUniqueId { get; set; }
}

public class CampaignConfirmMainStageResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Campaign_ConfirmMainStage;
    public ParcelResultDB? ParcelResultDB { get; set; }
    public CampaignMainStageSaveDB? SaveDataDB { get; set; }
    public List<long>? ScenarioIds { get; set; }
}

public class CampaignDeployEchelonRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Campaign_DeployEchelon;
    public long StageUniqueId { get; set; }
    public List<HexaUnit>? DeployedEchelons { get; set; }
}

public class CampaignDeployEchelonResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Campaign_DeployEchelon;
    public CampaignMainStageSaveDB? SaveDataDB { get; set; }
}

public class CampaignWithdrawEchelonRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Campaign_WithdrawEchelon;
    public long StageUniqueId { get; set; }
    public List<long>? WithdrawEchelonEntityId { get; set; }
}

public class CampaignWithdrawEchelonResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Campaign_WithdrawEchelon;
    public CampaignMainStageSaveDB? SaveDataDB { get; set; }
    public List<EchelonDB>? WithdrawEchelonDBs { get; set; }
}

public class CampaignMapMoveRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Campaign_MapMove;
    public long StageUniqueId { get; set; }
    public long EchelonEntityId { get; set; }
    public HexLocation DestPosition { get; set; }
}

public class CampaignMapMoveResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Campaign_MapMove;
    public CampaignMainStageSaveDB? SaveDataDB { get; set; }
    public List<long>? ScenarioIds { get; set; }
    public long EchelonEntityId { get; set; }
    public Strategy? StrategyObject { get; set; }
    public List<ParcelInfo>? StrategyObjectParcelInfos { get; set; }
}

public class CampaignEndTurnRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Campaign_EndTurn;
    public long StageUniqueId { get; set; }
}

public class CampaignEndTurnResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Campaign_EndTurn;
    public CampaignMainStageSaveDB? SaveDataDB { get; set; }
    public AccountCurrencyDB? AccountCurrencyDB { get; set; }
    public List<long>? ScenarioIds { get; set; }
}

public class CampaignEnterTacticRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Campaign_EnterTactic;
    public long StageUniqueId { get; set; }
    public long EchelonIndex { get; set; }
    public long EnemyIndex { get; set; }
}

public class CampaignEnterTacticResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Campaign_EnterTactic;
}

public class CampaignTacticResultRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Campaign_TacticResult;
    public bool PassCheckCharacter { get; set; }
    public BattleSummary? Summary { get; set; }
    public SkillCardHand? Hand { get; set; }
    public TacticSkipSummary? SkipSummary { get; set; }
}

public class CampaignTacticResultResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Campaign_TacticResult;
    public long TacticRank { get; set; }
    public CampaignStageHistoryDB? CampaignStageHistoryDB { get; set; }
    public List<CharacterDB>? LevelUpCharacterDBs { get; set; }
    public List<ParcelInfo>? FirstClearReward { get; set; }
    public List<ParcelInfo>? ThreeStarReward { get; set; }
    public Strategy? StrategyObject { get; set; }
    public Dictionary<long, List<ParcelInfo>>? StrategyObjectRewards { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
    public CampaignMainStageSaveDB? SaveDataDB { get; set; }
    public List<long>? ScenarioIds { get; set; }
}

public class CampaignRetreatRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Campaign_Retreat;
    public long StageUniqueId { get; set; }
}

public class CampaignRetreatResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Campaign_Retreat;
    public List<long>? ReleasedEchelonNumbers { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class CampaignChapterClearRewardRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Campaign_ChapterClearReward;
    public long CampaignChapterUniqueId { get; set; }
    public StageDifficulty StageDifficulty { get; set; }
}

public class CampaignChapterClearRewardResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Campaign_ChapterClearReward;
    public CampaignChapterClearRewardHistoryDB? CampaignChapterClearRewardHistoryDB { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class CampaignHealRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Campaign_Heal;
    public long CampaignStageUniqueId { get; set; }
    public long EchelonIndex { get; set; }
    public long CharacterServerId { get; set; }
}

public class CampaignHealResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Campaign_Heal;
    public AccountCurrencyDB? AccountCurrencyDB { get; set; }
    public DailyResetCountDB? DailyResetCountDB { get; set; }
    public CampaignMainStageSaveDB? SaveDataDB { get; set; }
}

public class CampaignEnterSubStageRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Campaign_EnterSubStage;
    public long StageUniqueId { get; set; }
    public long LastEnterStageEchelonNumber { get; set; }
}

public class CampaignEnterSubStageResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Campaign_EnterSubStage;
    public ParcelResultDB? ParcelResultDB { get; set; }
    public CampaignSubStageSaveDB? SaveDataDB { get; set; }
}

public class CampaignSubStageResultRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Campaign_SubStageResult;
    public bool PassCheckCharacter { get; set; }
    public BattleSummary? Summary { get; set; }
}

public class CampaignSubStageResultResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Campaign_SubStageResult;
    public long TacticRank { get; set; }
    public CampaignStageHistoryDB? CampaignStageHistoryDB { get; set; }
    public List<CharacterDB>? LevelUpCharacterDBs { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
    public List<ParcelInfo>? FirstClearReward { get; set; }
    public List<long>? ScenarioIds { get; set; }
}

public class CampaignPortalRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Campaign_Portal;
    public long StageUniqueId { get; set; }
    public long EchelonEntityId { get; set; }
}

public class CampaignPortalResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Campaign_Portal;
    public CampaignMainStageSaveDB? CampaignMainStageSaveDB { get; set; }
    public List<long>? ScenarioIds { get; set; }
}

public class CampaignConfirmTutorialStageRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Campaign_ConfirmTutorialStage;
    public long StageUniqueId { get; set; }
}

public class CampaignConfirmTutorialStageResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Campaign_ConfirmTutorialStage;
    public CampaignMainStageSaveDB? SaveDataDB { get; set; }
    public List<long>? ScenarioIds { get; set; }
}

public class CampaignPurchasePlayCountHardStageRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Campaign_PurchasePlayCountHardStage;
    public long StageUniqueId { get; set; }
}

public class CampaignPurchasePlayCountHardStageResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Campaign_PurchasePlayCountHardStage;
    public AccountCurrencyDB? AccountCurrencyDB { get; set; }
    public CampaignStageHistoryDB? CampaignStageHistoryDB { get; set; }
}

public class CampaignEnterTutorialStageRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Campaign_EnterTutorialStage;
    public long StageUniqueId { get; set; }
}

public class CampaignEnterTutorialStageResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Campaign_EnterTutorialStage;
    public ParcelResultDB? ParcelResultDB { get; set; }
    public CampaignTutorialStageSaveDB? SaveDataDB { get; set; }
}

public class CampaignTutorialStageResultRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Campaign_TutorialStageResult;
    public BattleSummary? Summary { get; set; }
}

public class CampaignTutorialStageResultResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Campaign_TutorialStageResult;
    public CampaignStageHistoryDB? CampaignStageHistoryDB { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
    public List<ParcelInfo>? ClearReward { get; set; }
    public List<ParcelInfo>? FirstClearReward { get; set; }
}

public class CampaignRestartMainStageRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Campaign_RestartMainStage;
    public long StageUniqueId { get; set; }
}

public class CampaignRestartMainStageResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Campaign_RestartMainStage;
    public ParcelResultDB? ParcelResultDB { get; set; }
    public CampaignMainStageSaveDB? SaveDataDB { get; set; }
}
