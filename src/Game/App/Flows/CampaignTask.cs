namespace Zorv.App;

/// <summary>
/// The way through the campaign's stages: those that are a single battle, and those that are played on a map. Events and the story derive
/// from it; they need only other calls, and another state.
/// </summary>
public partial class CampaignTask : ITask
{
    /// <summary>Whose stage is being played.</summary>
    public static CampaignTask? ActivatedTask { get; protected set; }

    public CampaignStageInfo? StageInfo { get; private set; }

    /// <summary>The map stands, and its play goes on.</summary>
    public bool StartCampaign { get; set; }

    /// <summary>The two units on the map whose meeting is fought out.</summary>
    public HexaUnit? BattlePlayer { get; set; }

    public HexaUnit? BattleEnemy { get; set; }

    /// <summary>Where the answers of this flow's calls go.</summary>
    protected virtual IStrategyMapState Account => ZorvAccount.Instance.CampaignInfo;

    public virtual EchelonType EchelonType => StageInfo?.IsEventContent == true ? EchelonType.EventContent : EchelonType.Adventure;

    public List<CampaignStageHistoryDB> StageHistoryDBs => Account.StageHistoryDBs;

    public CampaignStageHistoryDB? StageHistroy => StageHistoryDBs.Find(history => history.StageUniqueId == StageInfo?.UniqueId);

    public CampaignMainStageSaveDB? MainStageSave => Account.MainStageSaveData;

    public CampaignMainStageEndSummary? MainStageEndSummary => Account.MainStageEndSummary;

    public List<ParcelInfo>? RetreatRewardParcels => Account.RetreatRewardParcels;

    /// <summary>The map was passed over, so there is nothing to tell of its play.</summary>
    public virtual bool IsSkippedCampaign => false;

    public virtual void Initialize() => ActivatedTask = this;

    public virtual void Release() => Clear();

    public void SetStageInfo(CampaignStageInfo? stageInfo) => StageInfo = stageInfo;

    public void ClearMainStageSave() => Account.ClearMainStageSaveData();

    // Stages that are a single battle.

    public virtual void RequestEnterSubStage(CampaignStageInfo stageInfo, long echelonNumber)
    {
        StageInfo = stageInfo;
        Enter(new CampaignEnterSubStageNetworkTask { StageInfo = stageInfo, EchelonNumber = echelonNumber },
            () => SetUpBattle(stageInfo, echelonNumber));
    }

    /// <summary>A stage may bring its own team.</summary>
    protected static BattleSetting SetUpBattle(CampaignStageInfo stageInfo, long echelonNumber)
    {
        if (stageInfo.FixedEchelonId != 0)
            ZorvAccount.Instance.EchelonInfo.SetFixedEchelonObject(stageInfo.FixedEchelonId);
        return BattleSettingFactory.CreateSubAdventure(stageInfo, stageInfo.FixedEchelonId != 0 ? 1 : echelonNumber);
    }

    public virtual void RequestEnterTutorialStage(CampaignStageInfo stageInfo)
    {
        StageInfo = stageInfo;
        Enter(new CampaignEnterTutorialStageNetworkTask { StageInfo = stageInfo },
            () => BattleSettingFactory.CreateTutorialAdventure(stageInfo.UniqueId));
    }

    /// <summary>A refusal was told already, and leaves the player where he is.</summary>
    protected void Enter<TRequest, TResponse>(SessionTask<TRequest, TResponse> task,
        Func<BattleSetting> setUp) where TRequest : RequestPacket where TResponse : ResponsePacket, new()
    {
        if (!BattleEntry.CanBegin(setUp))
            return;
        NetworkTaskManager.Request(task, _ =>
        {
            if (!task.IsAnswered)
                return;
            ActivatedTask = this;
            BattleEntry.Start(setUp, nameof(UIFormation));
        });
    }

    // Stories around the meeting that is fought out; none away from maps.

    public long[] GetEnterScenarioGroupIds() => Stories(static unit => unit.GetEnterScenarioGroupIdArray());

    public long[] GetClearScenarioGroupIds() => Stories(static unit => unit.GetClearScenarioGroupIdArray());

    private long[] Stories(Func<CampaignUnitExcel, long[]> ofUnit) =>
        BattleEnemy is HexaUnit enemy && DataManager.Need<CampaignData>().TryGetUnit(enemy.Id, out var row)
        ? [.. ofUnit(row).Where(static id => id != 0)] : [];

    /// <summary>`next` comes when all were told, and at once when there are none.</summary>
    public static void Tell(IEnumerable<long>? stories, Action next)
    {
        long[] groups = [.. (stories ?? []).Where(static id => id != 0)];
        if (groups.Length == 0)
        {
            next();
            return;
        }
        TaskManager.Instance.GetOrAddTask<ScenarioTask>().StartScenarioGroupContinuous(groups, () =>
        {
            UIManager.Instance.Close(nameof(UIScenarioNew));
            next();
        }, 0, true);
    }
}
