using System.Collections;

namespace Zorv.App;

/// <summary>
/// Plays a map. The player's order is asked of the server; what its answer tells is shown, then what is the game's to do follows (meetings,
/// the enemy's turn), until the player is asked again. One routine does all that, so that a second order can't begin meanwhile.
/// </summary>
public partial class CampaignTask
{
    private readonly HexaEventDisplayer displayer = new();
    private UICampaign? screen;
    private Routine? playing;

    /// <summary>What the screen shows; the save may be ahead of it.</summary>
    public CampaignState State { get; private set; }

    /// <summary>The map as the last answer that was shown has left it, with everything on it.</summary>
    public HexaTileMap? MapData { get; private set; }

    /// <summary>The player has seen what is new on this stage, and begins it anew.</summary>
    public long ToldStageId { get; set; }

    public bool IsPlaying => playing is { IsDone: false };

    /// <summary>The team that was placed last, until its leader has said something.</summary>
    private long lastDeployed;

    /// <summary>The player's teams by their numbers.</summary>
    public List<HexaUnit> EchelonList => [.. (MainStageSave?.EchelonInfos ?? []).Values.OrderBy(static team => team.EntityId)];

    /// <summary>The team behind a unit on the map.</summary>
    public EchelonObject? GetEchelonObject(HexaUnit team) => team.IsFixedEchelon
        ? ZorvAccount.Instance.EchelonInfo.GetFixedEchelon(team.EntityId)
        : ZorvAccount.Instance.EchelonInfo.TryGetEchelon(EchelonType, team.EntityId, out var known) ? known : null;

    public CharacterObject? GetLeader(HexaUnit team) => GetEchelonObject(team) is EchelonObject echelon
        ? ZorvAccount.Instance.CharacterInventory.FindInInventoryOrGetFixedCharacter(echelon.LeaderServerId != 0 ? echelon.LeaderServerId
            : echelon.MainServerId.FirstOrDefault(static id => id != 0), echelon.FixedEchelonId, SquadType.Main) : null;

    // Onto the map.

    /// <summary>The teams are placed first; nothing is paid for that.</summary>
    public void RequestEnterMainStage(CampaignStageInfo stageInfo, CampaignStageHistoryDB? historyDB, bool isPlaying) =>
        Arrive(stageInfo, EnterCall(stageInfo, historyDB, isPlaying), () =>
        {
            var isNew = historyDB?.IsClearedEver != true;
            if (isNew && (isPlaying || !TellsEnterStory))
                OpenMap();
            else
                Tell(isNew ? stageInfo.EnterScenarioID : null, () =>
                {
                    Remember(stageInfo.EnterScenarioID);
                    OpenMap();
                });
        });

    /// <summary>What a stage has told. Only events let it be told again.</summary>
    protected virtual void Remember(long[]? stories)
    {
    }

    /// <summary>The story's flow has just told what comes before.</summary>
    protected virtual bool TellsEnterStory => true;

    /// <summary>Back to a map whose play goes on, or onto one that was played before.</summary>
    public void RequestConfirmMainStage(CampaignStageInfo stageInfo, bool missionStart, Func<ErrorPacket, bool>? customErrorAction)
    {
        var call = ConfirmCall(stageInfo, missionStart);
        if (customErrorAction != null)
            call.CustomWebAPIErrorAction.Add(customErrorAction);
        Arrive(stageInfo, call, OpenMap);
    }

    private void Arrive(CampaignStageInfo stage, SessionTask call, Action open) =>
        TaskManager.Instance.StartRoutine(CoArrive(stage, call, open));

    private IEnumerator CoArrive(CampaignStageInfo stage, SessionTask call, Action open)
    {
        using var hold = InputProtecter.Hold(InputLayer.CampaignEnter);
        yield return NetworkTaskManager.Send(call);
        if (!call.IsAnswered)
            yield break;
        // What no map has told belongs to an earlier play.
        Account.CacheScenarioIds(null);
        StageInfo = stage;
        ZorvAccount.Instance.CampaignInfo.CurStageInfo = stage;
        if (stage is StoryStrategyStageInfo story)
            ZorvAccount.Instance.EchelonInfo.SetFixedEchelonObject(story);
        ActivatedTask = this;
        open();
    }

    private static void OpenMap() => UIManager.Instance.OpenAsync<UICampaign>(opendCallback: static _ =>
    {
        UIManager.Instance.Close<UICampaign_Result>();
        UIManager.Instance.Close(nameof(UIScenarioNew));
    });

    /// <summary>The screen has built its map.</summary>
    public void InitHexaMap(UICampaign ui)
    {
        screen = ui;
        StartCampaign = true;
        State = MainStageSave?.CampaignState ?? CampaignState.BeforeStart;
    }

    /// <summary>The screen is shown, and the play goes on from what the save tells.</summary>
    public void Resume() => Play(CoGoOn());

    /// <summary>The screen goes. A play that isn't over goes on when the map is opened again.</summary>
    public void Clear()
    {
        var last = playing;
        playing = null;
        screen = null;
        MapData = null;
        if (last is { IsDone: false } && TaskManager.IsAlive)
            TaskManager.Instance.StopRoutine(last);
    }

    private void Play(IEnumerator steps)
    {
        if (!IsPlaying)
            playing = TaskManager.Instance.StartRoutine(steps);
    }

    // What the player may do.

    public void RequestDeployEchelon(List<HexaUnit> teams, bool positionChange) => Play(CoAct(DeployCall(teams, positionChange)));

    /// <summary>From the formation: the map is opened anew when the team stands.</summary>
    public void RequestDeployFrom(UIFormation formation, HexaUnit team) => NetworkTaskManager.Send(DeployCall([team], false), call =>
    {
        if (!call.IsAnswered)
            return;
        lastDeployed = team.EntityId;
        if (formation != null)
            formation.OnBack();
    });

    /// <summary>The formation stays open: the team may be wanted elsewhere.</summary>
    public void RequestWithdrawFrom(UIFormation formation, long team) => NetworkTaskManager.Send(WithdrawCall([team]), call =>
    {
        if (call.IsAnswered && formation != null)
            formation.RefreshEchelon();
    });

    public void RequestWithdrawEchelon(HexaUnit team) => Play(CoAct(WithdrawCall([team.EntityId])));

    public void StartMission() => Play(CoStart());

    private IEnumerator CoStart()
    {
        var call = ConfirmCall(StageInfo!, true);
        yield return CoAsk(call);
        if (!call.IsAnswered || screen == null)
            yield break;
        UIOperator.Say(OperatorCondition.StrategyStart);
        State = CampaignState.PlayerPhase;
        yield return screen.CampaignStartAction();
        yield return CoGoOn();
    }

    /// <summary>A way ends on the first enemy that stands on it.</summary>
    public void RequestMapMove(HexaUnit unit, HexLocation pointed)
    {
        if (MapData?.FindTile(pointed) is not HexaTile target)
            return;
        unit.BuildMovementMap(MapData);
        var stop = (MapData.GetPathFromMovementMap(unit, target) ?? []).FirstOrDefault(static tile => tile.Unit is { IsPlayer: false })
            ?? target;
        Play(CoAct(MoveCall(unit, stop.Location, pointed), unit));
    }

    public void RequestEndTurn() => Play(CoAct(EndTurnCall()));

    public void RequestRetreat() => Play(CoRetreat());

    private IEnumerator CoRetreat()
    {
        var call = RetreatCall();
        yield return CoAsk(call);
        if (call.IsAnswered)
            EndCampaign(false);
    }

    private static IEnumerator CoAsk(SessionTask call)
    {
        using var hold = InputProtecter.Hold(InputLayer.HexaPlayerMove);
        yield return NetworkTaskManager.Send(call);
    }

    private IEnumerator CoAct(SessionTask call, HexaUnit? walker = null)
    {
        yield return CoAsk(call);
        if (call.IsAnswered)
            yield return CoGoOn(walker?.EntityId);
    }

    // What follows.

    private IEnumerator CoGoOn(long? walker = null)
    {
        while (screen != null && MainStageSave is CampaignMainStageSaveDB save)
        {
            yield return CoShow(save);
            if (MainStageEndSummary is CampaignMainStageEndSummary summary)
            {
                EndCampaign(summary.IsWin);
                yield break;
            }
            if (CampaignService.FindEncounter(save) is var (team, enemy))
            {
                BattlePlayer = team;
                BattleEnemy = enemy;
                yield return CoMeet();
                if (!isGoingOn)
                    yield break;
            }
            else if (save.CampaignState == CampaignState.EnemyPhase)
            {
                var end = EndTurnCall();
                yield return CoAsk(end);
                if (!end.IsAnswered)
                {
                    AskAgain();
                    yield break;
                }
            }
            else if (walker is long entityId && CampaignService.FindPortalExit(save, entityId) != null)
            {
                walker = null;
                var answer = new Answer<bool>(static done => UIManager.Instance.OpenAsync<UIPopup_System>(
                    popup => popup.InitializeOkCancelWithKey("UI_CAMPAIGN_OPEN_PORTAL", () => done(true), () => done(false)),
                    refused: () => done(false)));
                yield return answer;
                if (!answer.Value)
                    continue;
                yield return CoThroughPortal(entityId);
            }
            else
            {
                yield return CoBeforeOrders(save);
                if (screen == null)
                    yield break;
                screen.BeginOrders();
                Greet();
                TaskManager.Instance.GetTask<TutorialTask>()?.AfterCampaignTutorialStep();
                yield break;
            }
        }
    }

    private void Greet()
    {
        if (State != CampaignState.BeforeStart || EchelonList.Find(team => team.EntityId == lastDeployed) is not HexaUnit placed)
            return;
        lastDeployed = 0;
        screen!.SelectSquad(placed);
        if (GetLeader(placed) is CharacterObject leader)
            AudioService.CreateCommonVoicePlayInfo(VoiceEvent.CampaignCharacterSpawn, leader.CharacterExcel.ModelPrefabName ?? "",
                static voice =>
                {
                    if (voice != null)
                        SoundManager.Instance.PlayVoice(voice.SoundClip);
                });
    }

    /// <summary>What a mode asks the player first.</summary>
    protected virtual IEnumerator CoBeforeOrders(CampaignMainStageSaveDB save)
    {
        yield break;
    }

    /// <summary>From the tile on which the team stands already.</summary>
    public void RequestPortal(HexaUnit team) => Play(CoTakePortal(team));

    private IEnumerator CoTakePortal(HexaUnit team)
    {
        yield return CoThroughPortal(team.EntityId);
        yield return CoGoOn();
    }

    private IEnumerator CoThroughPortal(long team)
    {
        var call = PortalCall(team);
        yield return CoAsk(call);
        if (call.IsAnswered)
            TaskManager.Instance.GetTask<ToastTask>()?.ShowToast("CampaignUsePortal");
    }

    /// <summary>Stories first, then everything in its order; then the map stands as the server has it.</summary>
    private IEnumerator CoShow(CampaignMainStageSaveDB save)
    {
        var stories = Account.ScenarioIds;
        if (stories is { Count: > 0 })
        {
            Account.CacheScenarioIds(null);
            yield return new Answer(done => Tell(stories, done));
        }
        if (screen == null)
            yield break;
        screen.OnOffSelectUI(null);
        screen.Map.HideHighLights();
        if (State != save.CampaignState)
        {
            State = save.CampaignState;
            if (State is CampaignState.PlayerPhase or CampaignState.EnemyPhase)
                yield return screen.CoPlayTurnAni(State == CampaignState.PlayerPhase);
        }
        var touched = Account.CampaignStrategyObjectInfo;
        var infos = save.DisplayInfos ?? [];
        var walk = infos.TakeWhile(info => info.Type == HexaDisplayType.MoveUnit && save.EchelonInfos.ContainsKey(info.EntityId)).ToList();
        if (MapData != null)
            yield return CoReplay(walk);
        if (touched != null && screen != null)
            yield return screen.ProcessStrategy(touched, Account.CampaignStrategyObjectReward);
        if (MapData != null)
            yield return CoReplay(infos[walk.Count..]);
        if (screen == null)
            yield break;
        CampaignService.SettleDisplayInfos(StageInfo, save, touched);
        Account.CacheStrategyObject(null, null);
        yield return Co_RefreshSaveData();
    }

    private IEnumerator CoReplay(IReadOnlyList<HexaDisplayInfo> infos)
    {
        if (infos.Count == 0 || screen == null)
            yield break;
        using var hold = InputProtecter.Hold(InputLayer.HexaPlayerMove);
        yield return displayer.ProcessDisplayInfo(screen, StageInfo!, infos);
    }

    /// <summary>Puts everything where the save has it.</summary>
    public IEnumerator Co_RefreshSaveData()
    {
        if (screen == null || MainStageSave is not CampaignMainStageSaveDB save
            || CampaignService.CloneHexaTileMapAndApplyTileStates(StageInfo, save) is not HexaTileMap map)
            yield break;
        MapData = map;
        using (InputProtecter.Hold(InputLayer.Temp3))
            yield return screen.Map.CoSync(map, save, team => GetLeader(team)?.CharacterExcel);
        if (screen != null)
            screen.RefreshSaveData();
    }

    /// <summary>In the middle of a turn, whose orders go on.</summary>
    public IEnumerator CoTakeHealed()
    {
        yield return Co_RefreshSaveData();
        if (screen != null)
            screen.RefreshOrders();
    }

    /// <summary>The player was told what went wrong. The server still waits for this answer, so the map can't go on without it.</summary>
    private void AskAgain() => TaskManager.Instance.StartRoutine(CoAskAgain());

    private IEnumerator CoAskAgain()
    {
        yield return new WaitUntil(static () => !UIManager.Instance.IsOpened<UIPopup_System>());
        if (screen is UICampaign map)
            UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
                popup.InitializeOkCancelWithKey("POPUP_TITLE_NOTICE", "UI_CAMPAIGN_ASK_AGAIN", "BUTTON_OK", "UI_CAMPAIGN_LEAVE", Resume,
                    map.OnBack,
                    blackBgTouchPopupClose: false));
    }

    // The end.

    public void EndCampaign(bool isWin)
    {
        var save = MainStageSave;
        var summary = MainStageEndSummary;
        var stage = StageInfo;
        var progress = ClientSaveDataRepository.Instance.Get<ProgressCampaign>();
        progress.IsProgress = false;
        progress.Save();
        StartCampaign = false;
        // After a fight the map is closed. One of an earlier map doesn't count.
        var chosen = screen != null ? screen.CurSquad : null;
        var leader = (chosen ?? BattlePlayer ?? save?.EchelonInfos.Values.FirstOrDefault()) is HexaUnit team ? GetLeader(team) : null;
        if (summary != null)
            TakeResult(summary);
        var isFirst = isWin && summary?.IsFirstClear == true;
        if (isWin)
            Remember(stage?.ClearScenarioID);
        // This may be the routine that the screen's end would stop.
        playing = null;
        Tell(isFirst ? stage?.ClearScenarioID : null, () => UIManager.Instance.OpenAsync<UICampaign_Result>(
            result => result.Initialize(stage, leader, isWin), static _ =>
            {
                UIManager.Instance.Close<UICampaign>();
                UIManager.Instance.Close<UILoading>();
            }, refused: () => BattleExit.ToStages(stage)));
    }

    protected virtual void TakeResult(CampaignMainStageEndSummary summary)
    {
        if (Account is StageProgress progress)
        {
            progress.SyncHistory(summary.HistoryDB, true);
            progress.KeepTakenObject(summary);
        }
        ZorvAccount.Instance.SyncParcelResultDB(summary.SessionKey, summary.Protocol, summary.ParcelResultDB, false, null, true);
    }

    /// <summary>The server knows nothing of this map any more, or its time is over; then a share of the fee comes back.</summary>
    public void InvalidSaveData()
    {
        if (MainStageSave is CampaignMainStageSaveDB save)
            NetworkTaskManager.Send(new ContentSaveDiscardNetworkTask
            {
                ContentType = save.ContentType,
                StageUniqueId = save.StageUniqueId,
                CustomWebAPIErrorAction = { static _ => true },
            });
        ClearMainStageSave();
        StartCampaign = false;
        var stage = StageInfo;
        UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
            popup.InitializeWithKey("UI_CAMPAIGN_END_PLAYTIME_TEXT", () => BattleExit.ToStages(stage)));
    }

    /// <summary>The screen waits for it, and builds its map anew.</summary>
    public IEnumerator ReqeustRestartMainStage(Action restarted)
    {
        var call = RestartCall();
        yield return NetworkTaskManager.Send(call);
        if (call.IsAnswered)
            restarted();
    }

    /// <summary>From a battle back to the map, where the next turn waits.</summary>
    public void EndBattleContinue()
    {
        if (MainStageSave == null)
            BattleExit.ToStages(StageInfo);
        else if (MainStageEndSummary is CampaignMainStageEndSummary summary)
            EndCampaign(summary.IsWin);
        else
            BattleExit.To<UICampaign>();
    }
}
