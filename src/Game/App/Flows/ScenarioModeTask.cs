namespace Zorv.App;

/// <summary>
/// Carries the player through an episode of the story browser: what is told before, the battle if there is one, what is told after,
/// and the server's answer, which opens the chapter again.
/// </summary>
public sealed class ScenarioModeTask : ITask
{
    private ScenarioModeExcel row;

    /// <summary>A row was found.</summary>
    public bool HasModeId { get; private set; }

    public long ModeId { get; private set; }

    public long GroundId => HasModeId ? row.GroundId : 0;

    public long FixedEchelonId => HasModeId ? row.FixedEchelonId : 0;

    /// <summary>The story goes on after a lost battle as after a won one.</summary>
    public bool IsDefeatBattle => HasModeId && row.IsDefeatBattle;

    /// <summary>Of this episode's battle; the server wants it with the clear.</summary>
    public BattleSummary? LastBattleSummary { get; set; }

    private static TutorialTask? Tutorials => TaskManager.Instance.GetTask<TutorialTask>();

    private static bool IsPrologue => Tutorials?.IsTutorialPrologueBattleStateCheck() == true;

    private static ScenarioTask Stories => TaskManager.Instance.GetOrAddTask<ScenarioTask>();

    public void Initialize() => UIVideoPlay.IsClearedStory = () => HasModeId && ZorvAccount.Instance.ScenarioHistory.Cleared(ModeId);

    public void Release() => ClearModeInfo();

    public void ClearModeInfo()
    {
        HasModeId = false;
        ModeId = 0;
        row = default;
        LastBattleSummary = null;
    }

    public long GetScenarioModeId() => ModeId;

    public void StartScenarioMode(long modeId)
    {
        ClearModeInfo();
        ModeId = modeId;
        HasModeId = DataManager.Need<ScenarioModeData>().TryGetModeExcel(modeId, out row);
        if (!HasModeId)
            GiveUp();
        else
            Tell(row.GetFrontScenarioGroupIdArray(), row is { GroundId: <= 0, StrategyId: <= 0 }, OnFinishFrontScenarios);
    }

    private static void Tell(long[] groups, bool resumesMusic, Action next)
    {
        groups = [.. groups.Where(static group => group != 0)];
        if (groups.Length == 0)
        {
            next();
            return;
        }
        var stories = Stories;
        stories.ResumeBGM = resumesMusic;
        stories.StartScenarioGroupContinuous(groups, next, 0, true);
    }

    /// <summary>Nothing of this episode can be played: its chapter opens again.</summary>
    private void GiveUp()
    {
        UIManager.Instance.OpenPopupForUnderConstruction();
        TaskManager.Instance.RemoveTask<ScenarioModeTask>();
    }

    private void OnFinishFrontScenarios()
    {
        if (HasModeId && row.StrategyId > 0)
            EnterMap();
        else if (!HasModeId)
            GiveUp();
        else if (row.GroundId <= 0)
            OnFinishScenarioBattle();
        else if (IsPrologue)
            TutorialStartBattle();
        else
            EnterBattle();
    }

    private void EnterMap()
    {
        if (DataManager.Need<ScenarioData>().TryGetStoryStrategyStageInfo(row.StrategyId, out var stage))
            TaskManager.Instance.GetOrAddTask<ScenarioCampaignTask>().RequestEnterMainStage(stage!, null, false);
        else
            GiveUp();
    }

    /// <summary>The episode's map goes on after a login; what was told before it isn't told again.</summary>
    public void ResumeMap(long modeId)
    {
        ClearModeInfo();
        ModeId = modeId;
        HasModeId = DataManager.Need<ScenarioModeData>().TryGetModeExcel(modeId, out row);
    }

    /// <summary>With students of its own, and no server that asks for its result.</summary>
    private void TutorialStartBattle() => BattleEntry.Start(
        () => BattleSettingFactory.CreateOtherBattle(ModeId, GroundId, BattleTypes.ScenarioMode, EchelonType.Adventure, 1, null),
        ModeId == ConstData.CommonData.PrologueScenarioID01 ? Tutorials!.CreateGraphicsConfigModerator : null, nameof(UIScenarioNew));

    /// <summary>What a prologue tells after its battle.</summary>
    public void TutorialFinishScenarioBattle(Action scenarioEnd)
    {
        UIManager.Instance.Close<UILoading>();
        if (!HasModeId)
        {
            GiveUp();
            return;
        }
        Tell(row.GetBackScenarioGroupIdArray(), false, () =>
        {
            UIManager.Instance.Close<UIScenarioNew>();
            TaskManager.Instance.RemoveTask<ScenarioModeTask>();
            scenarioEnd();
        });
    }

    /// <summary>A team that the episode brings along needs no choice.</summary>
    private void EnterBattle()
    {
        if (FormationStage.IsTeamGiven(row.FixedEchelonId))
            RequestEnter(1);
        else
            UIManager.Instance.OpenAsync<UIFormation>(formation =>
                formation.Init(UIFormation.From.Scenario, ModeId, (_, number) => RequestEnter(number), DataManager.Need<GroundData>()
                    .Get(GroundId).StageTopography, null, -1, false), refused: OnBattleDefeat);
    }

    /// <summary>The server believes the result of a battle that it knows of.</summary>
    private void RequestEnter(long echelonNumber)
    {
        var entered = ModeId;
        NetworkTaskManager.Send(new ScenarioEnterNetworkTask { ScenarioModeId = entered }, task =>
        {
            if (ModeId != entered)
                return;
            if (task.IsAnswered)
                StartBattle(echelonNumber, ModeId, row.GroundId);
            else
                OnBattleDefeat();
        });
    }

    public void StartBattle(long echelonNumber, long modeId, long groundId) => BattleEntry.Start(
        () => BattleSettingFactory.CreateOtherBattle(modeId, groundId, BattleTypes.ScenarioMode, EchelonType.Scenario, echelonNumber, null),
        nameof(UIScenarioNew), nameof(UIFormation));

    public void OnBattleVictory() => OnFinishScenarioBattle();

    /// <summary>Back to the chapter, where the player can try again.</summary>
    public void OnBattleDefeat() =>
        new ScenarioChapterUIOpener(ModeId, null, null, static () => UIManager.Instance.Close<UILoading>()).OpenUI();

    /// <summary>What follows the battle that has just ended.</summary>
    public void OnBattleEnded()
    {
        // Won or lost: a player that has seen it once knows how it goes.
        if (IsPrologue)
        {
            Tutorials!.SetCurTutorialCompletionId(afterSetting: true);
            return;
        }
        UIManager.Instance.Close<UILoading>();
        if (LastBattleSummary?.IsPlayerWin == true || IsDefeatBattle)
            OnBattleVictory();
        else
            OnBattleDefeat();
    }

    public void OnFinishScenarioBattle()
    {
        if (HasModeId)
            Tell(row.GetBackScenarioGroupIdArray(), false, OnFinishBackScenarios);
        else
            GiveUp();
    }

    private void OnFinishBackScenarios()
    {
        UIManager.Instance.Close<UIScenarioNew>();
        // The answer hasn't come yet, so what isn't cleared now is cleared for the first time.
        if (row.CompleteReportEventName is { Length: > 0 } name && !ZorvAccount.Instance.ScenarioHistory.Cleared(ModeId))
            PlatformServiceManager.Instance.CurrentPlatformService?.ReportUserEvent(name,
                new() { ["user_id"] = $"{AssetHost.AccountServerId()}" });
        NetworkTaskManager.Send(new ScenarioClearNetworkTask
        {
            Id = ModeId,
            BattleSummary = LastBattleSummary,
        }, static _ => TaskManager.Instance.RemoveTask<ScenarioModeTask>());
    }
}
