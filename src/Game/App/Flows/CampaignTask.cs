using System.Collections;

namespace Zorv.App;

/// <summary>
/// The way through the campaign's stages. Those that are a single battle are entered here; screens after a battle ask what was played.
/// Strategy maps come with a later version.
/// </summary>
public class CampaignTask : ITask
{
    /// <summary>Whose stage is being played.</summary>
    public static CampaignTask? ActivatedTask { get; protected set; }

    public CampaignStageInfo? StageInfo { get; private set; }

    /// <summary>The player's first turn on a map has begun.</summary>
    public bool StartCampaign { get; protected set; }

    /// <summary>The two units on the map whose meeting is fought out.</summary>
    public HexaUnit? BattlePlayer { get; set; }

    public HexaUnit? BattleEnemy { get; set; }

    private static CampaignObject Account => ZorvAccount.Instance.CampaignInfo;

    public virtual CampaignMainStageSaveDB? MainStageSave => Account.MainStageSaveData;

    public virtual CampaignMainStageEndSummary? MainStageEndSummary => Account.MainStageEndSummary;

    public virtual List<ParcelInfo>? RetreatRewardParcels => Account.RetreatRewardParcels;

    public virtual void Initialize() => ActivatedTask = this;

    public virtual void Release()
    {
    }

    public void SetStageInfo(CampaignStageInfo? stageInfo) => StageInfo = stageInfo;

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

    // What screens after a battle ask.

    /// <summary>Stories around the meeting that is fought out; none away from maps.</summary>
    public long[] GetEnterScenarioGroupIds() => Stories(static unit => unit.GetEnterScenarioGroupIdArray());

    public long[] GetClearScenarioGroupIds() => Stories(static unit => unit.GetClearScenarioGroupIdArray());

    private long[] Stories(Func<CampaignUnitExcel, long[]> ofUnit) =>
        BattleEnemy is HexaUnit enemy && DataManager.Need<CampaignData>().TryGetUnit(enemy.Id, out var row)
        ? [.. ofUnit(row).Where(static id => id != 0)] : [];

    public virtual void ClearMainStageSave() => Account.ClearMainStageSaveData();

    // Strategy maps.

    public virtual void RequestEnterMainStage(CampaignStageInfo stageInfo, CampaignStageHistoryDB? historyDB, bool isPlaying) =>
        UIManager.Instance.OpenPopupForUnderConstruction();

    public virtual void RequestConfirmMainStage(CampaignStageInfo stageInfo, bool missionStart,
        Func<ErrorPacket, bool>? customErrorAction) => UIManager.Instance.OpenPopupForUnderConstruction();

    /// <summary>The server knows nothing of this map any more.</summary>
    public virtual void InvalidSaveData()
    {
        ClearMainStageSave();
        UIManager.Instance.OpenAsync<UIPopup_System>(static popup =>
            popup.InitializeWithKey("UI_CAMPAIGN_END_PLAYTIME_TEXT", static () => BattleExit.To<UIStageSelect>()));
    }

    /// <summary>Shows the map as the last answer left it.</summary>
    public virtual IEnumerator Co_RefreshSaveData()
    {
        yield break;
    }

    /// <summary>The map is won or lost.</summary>
    public void EndCampaign(bool isWin)
    {
        StartCampaign = false;
        if (MainStageEndSummary is CampaignMainStageEndSummary summary)
        {
            Account.SyncHistory(summary.HistoryDB, true);
            ZorvAccount.Instance.SyncParcelResultDB(summary.SessionKey, summary.Protocol, summary.ParcelResultDB, false, null, true);
        }
        BattleExit.ToStages(StageInfo);
    }

    /// <summary>Back to the map, where the next turn waits.</summary>
    public void EndBattleContinue() => BattleExit.To<UICampaign>();
}
