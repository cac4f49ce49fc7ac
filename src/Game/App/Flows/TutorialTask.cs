namespace Zorv.App;

/// <summary>The steps of a tutorial begin.</summary>
public sealed class OnStartStepTutorialMessege : BaseMessage;

/// <summary>The last step of a screen is done.</summary>
public sealed class OnEndStepTutorialMessege : BaseMessage;

/// <summary>
/// Leads through the tutorials. Their steps lie on the screens, below a node "TutorialNew": for each screen of the table's row a
/// parent of its name, and below that one node a step. A step calls `Next` when the player has done what it asks for.
/// </summary>
public sealed partial class TutorialTask : ITask
{
    private const string HostName = "TutorialNew";
    private const long PrologueBattle = 1, Recruitment = 3, FirstCampaignStage = 4, HardStages = 11, MemoryLobbies = 14, BattleSpeed = 15,
        StudentsByMemories = 18, ChaserLobby = 21, AccountLink = 22, MapPlace = 50, MapStart = 51, MapWalk = 52, MapFight = 53,
        NewFaces = 60;

    private const int LessonStages = 5;

    /// <summary>These load first and then ask for their tutorial themselves.</summary>
    private static readonly Dictionary<string, long> LateScreens = new()
    {
        [nameof(UIRaidLobby)] = 12,
        [nameof(UIArena)] = 13,
        [nameof(UICraftDurationList)] = 16,
        [nameof(UIWeekDungeonLobby)] = 20,
        [nameof(UICharacterDetail)] = 23,
        [nameof(UITimeAttackLobby)] = 24,
        [nameof(UIEliminateRaidLobby)] = 25,
        [nameof(UICafe)] = 41,
    };

    private List<TutorialExcel> tutorialList = [];
    private TutorialExcel tutorialExcel;
    private UIBase? tutorialOpenUIBase;
    private Transform? tutorialParent, tutorialChild;
    private int tutorialParentStepIndex, childCurIndex;
    private long TutorialStageID, TutorialConditionStartID;
    private bool isSkillButtonCollider = true, TutorialStageGiveUp;

    /// <summary>The running tutorial; 0 when none runs.</summary>
    public long TutorialStartID { get; set; }

    public bool IsTutorialState => TutorialStartID > 0 && !IsLeft;

    /// <summary>
    /// The player was led away from the screen that is being explained. There, its guide begins anew on the way back; elsewhere it mustn't hold
    /// the back key.
    /// </summary>
    private bool IsLeft => tutorialParent is Transform host && !tutorialExcel.CompulsoryTutorial && tutorialExcel.UIName(0) != nameof(UIBattle)
        && (host == null || host.SceneObject is { ActiveSelf: true, ActiveInHierarchy: false });

    /// <summary>A world without that tutorial has nothing to complete.</summary>
    public static bool IsGachaTutorialCompletionCheck() =>
        Completed.Contains(Recruitment)
        || DataManager.Get<TutorialNewData>()?.GetTutorialList()?.Exists(static row => row.ID == Recruitment) != true;

    /// <summary>The one in which the player calls a student by her memories.</summary>
    public bool IsTutorialCharacterPieceStateCheck() => TutorialStartID == 18;

    /// <summary>The one that leads over the first map.</summary>
    public bool IsTutorialAdventureBattleStateCheck() => TutorialStartID == FirstCampaignStage;

    /// <summary>The player wants to see a description once more.</summary>
    public bool TutorialRePlay { get; private set; }

    /// <summary>The student that the tutorial of a battle speaks of.</summary>
    public long BattleFocusCharacterID { get; private set; }

    /// <summary>A step waits for a tap on this place of the map, which then calls `TutorialHexaOnClick`.</summary>
    public bool TutorialHexaClick { get; set; }
    public TouchArea? TutorialHexaCollider { get; set; }
    public Action? TutorialHexaOnClick { get; set; }

    /// <summary>Once, when a tutorial of a screen ends.</summary>
    public Action? TutorialEndCallback { get; set; }

    /// <summary>Which of its two dungeons the week dungeon's lobby shows.</summary>
    public ContentType WeekDungeonType { get; set; }

    private static List<long> Completed => ZorvAccount.Instance.AccountInfo.TutorialCompletionIds;

    private int LastParent => tutorialExcel.UINameLength - 1;

    public void Initialize()
    {
        tutorialList = DataManager.Get<TutorialNewData>()?.GetTutorialList() ?? [];
        MessagingSystem.Instance.AttachListener<UIOpenMessage>(UIOpenedMessage);
    }

    public void Release()
    {
        if (MessagingSystem.IsAlive)
            MessagingSystem.Instance.DetachListener<UIOpenMessage>(UIOpenedMessage);
    }

    public bool IsTutorialCompletionCheck(long tutorialId) => Completed.Contains(tutorialId);

    private bool IsOneTimeTutorialAllEnd => tutorialList.TrueForAll(static row => row.TutorialStageId != 0 || Completed.Contains(row.ID));

    // Starting.

    private bool UIOpenedMessage(BaseMessage message)
    {
        if (message is not UIOpenMessage { UIBase: var screen } || screen is UIPopup_System { IsQuitPopup: true })
            return false;
        TutorialConditionStartID = 0;
        if (screen.Name == nameof(UIBattle))
        {
            TutorialStageID = 0;
            TutorialStageGiveUp = false;
            return false;
        }
        if (!IsTutorialState && (screen.Name == nameof(UICampaign) || LateScreens.ContainsKey(screen.Name)
            || screen.Name == nameof(UILobby) && LoginTask.IsPassingLobby
            || screen.Name is nameof(UILobby) or nameof(UIStageSelect) or nameof(UIFormation) && !ChooseDue(screen.Name)))
            return false;
        UiOpenCheckTutorial(screen.Name, false);
        return true;
    }

    /// <summary>The lobby and the stage selection have several. Some wait until there is something to tell of.</summary>
    private bool ChooseDue(string screen)
    {
        TutorialConditionStartID = tutorialList.Find(row => IsDueOn(row, screen)).ID;
        return TutorialConditionStartID > 0;
    }

    /// <summary>The screen would begin to explain itself as soon as it opens.</summary>
    public bool HasStepsFor(string screen) => tutorialList.Exists(row => IsDueOn(row, screen));

    private static bool IsDueOn(TutorialExcel row, string screen) =>
        row.TutorialStageId == 0 && row.UINameLength > 0 && row.UIName(0) == screen && !Completed.Contains(row.ID) && IsDue(row.ID);

    private static bool IsDue(long id) => id switch
    {
        HardStages => DataManager.Need<CampaignData>().GetStageInfo(ConstData.CommonData.TutorialHardStage11) is CampaignStageInfo stage
            && CampaignService.IsOpenStage(stage, ZorvAccount.Instance.CampaignInfo.StageHistoryDBs,
                ZorvAccount.Instance.ScenarioHistory.ClearModeIds),
        MemoryLobbies => ZorvAccount.Instance.MemoryLobbyList.Count > 0,
        StudentsByMemories => RedDotService.IsCanGainCharacter([.. ZorvAccount.Instance.CharacterInventory.All]),
        // Those that have won more have long found it. The teams of stories can't be changed.
        NewFaces => UIManager.Instance.Get<UIFormation>() is { FromUI: UIFormation.From.SubStage or UIFormation.From.Lobby }
            && ZorvAccount.Instance.CampaignInfo.StageHistoryDBs.Count < LessonStages
            && ZorvAccount.Instance.CharacterInventory.All.Count() > ConstData.CommonData.TutorialCharacterDefaultCount,
        AccountLink => PlatformServiceManager.Instance.CurrentPlatformService is { MissesLink: true },
        MapPlace => CampaignTask.ActivatedTask is { State: CampaignState.BeforeStart, EchelonList.Count: 0 },
        MapStart => CampaignTask.ActivatedTask is { State: CampaignState.BeforeStart, EchelonList.Count: > 0 },
        MapWalk => CampaignTask.ActivatedTask is { State: CampaignState.PlayerPhase },
        MapFight => CampaignTask.ActivatedTask is { State: CampaignState.PlayerPhase, MainStageSave.CurrentTurn: > 1 },
        _ => true,
    };

    /// <summary>A map waits for its player's next order.</summary>
    public void AfterCampaignTutorialStep()
    {
        if (!IsTutorialState && ChooseDue(nameof(UICampaign)))
            UiOpenCheckTutorial(nameof(UICampaign), false);
    }

    public void CallCheckTutorial(string checkTutorialUI)
    {
        if (IsTutorialState || !LateScreens.TryGetValue(checkTutorialUI, out var id))
            return;
        if (checkTutorialUI == nameof(UIWeekDungeonLobby) && WeekDungeonType == ContentType.Chaser)
            id = ChaserLobby;
        if (IsTutorialCompletionCheck(id))
            return;
        TutorialConditionStartID = id;
        UiOpenCheckTutorial(checkTutorialUI, false);
    }

    /// <summary>Starts the screen's tutorial, or goes on to the steps that the running one has there.</summary>
    public void UiOpenCheckTutorial(string openUI, bool tutorialStage)
    {
        if (IsOneTimeTutorialAllEnd && !tutorialStage || UIManager.Instance.Get(openUI) is not UIBase screen)
            return;
        // Its screen was taken away in its middle, or the player left without recruiting: it begins anew, or it could never end.
        if (IsTutorialState && (tutorialOpenUIBase == null || IsRecruitmentLeft) && tutorialExcel.UIName(0) == openUI)
            TutorialStartID = 0;
        tutorialOpenUIBase = screen;
        if (IsTutorialState)
        {
            if (tutorialParentStepIndex >= LastParent || tutorialExcel.UIName(tutorialParentStepIndex + 1) != openUI)
                return;
            tutorialParentStepIndex++;
        }
        else
        {
            var row = tutorialList.Find(row => row.UINameLength > 0 && row.UIName(0) == openUI && !IsTutorialCompletionCheck(row.ID)
                && (TutorialConditionStartID > 0 ? row.ID == TutorialConditionStartID : TutorialStageID <= 0
                    || row.TutorialStageId == TutorialStageID));
            if (row.IsEmpty)
                return;
            if (TutorialConditionStartID == 0 && row.ID == PrologueBattle)
                isSkillButtonCollider = false;
            TutorialConditionStartID = 0;
            TutorialStageID = 0;
            TutorialStartID = row.ID;
            tutorialExcel = row;
            tutorialParentStepIndex = 0;
        }
        Next(true);
    }

    /// <summary>One of the two battles before the player's first lobby.</summary>
    public bool IsTutorialPrologueBattleStateCheck() => TutorialStartID is 1 or 2;

    /// <summary>A stage whose battle explains something.</summary>
    public bool IsTutorialStageBattleStateCheck(long stageId) =>
        stageId != 0 && tutorialList.Exists(row => row.TutorialStageId == stageId);

    /// <summary>The game stands still until the player has used a skill as he was shown.</summary>
    public bool IsTutorialBattleSkillStateCheck() =>
        (IsTutorialPrologueBattleStateCheck() || tutorialList.Exists(row => row.TutorialStageId != 0 && row.ID == TutorialStartID))
        && Time.Scale == 0 && HasSteps;

    /// <summary>Steps are shown, and wait for the player. A skill's scene stops the time as well.</summary>
    private bool HasSteps => tutorialParent != null && tutorialParent.SceneObject.ActiveSelf;

    /// <summary>A battle's script has come to its tutorial: the game waits.</summary>
    public void BattleGroundCheckTutorial(long characterId, long stageId)
    {
        if (stageId == ConstData.CommonData.TutorialSpeedButtonStage && IsTutorialCompletionCheck(BattleSpeed))
            return;
        var isTutorialStage = IsTutorialStageBattleStateCheck(stageId);
        if (isTutorialStage && TutorialStageGiveUp)
            return;
        if (isTutorialStage)
            TutorialStageID = stageId;
        if (!isSkillButtonCollider)
        {
            SetSkillButtonColliders(false);
            isSkillButtonCollider = true;
        }
        TimeScaleService.Pause(this, 0, 1);
        AudioService.AllPauseAudioSources(true, false);
        UIManager.CanInputLayer.ForceTouchOn();
        BattleFocusCharacterID = characterId;
        UiOpenCheckTutorial(nameof(UIBattle), isTutorialStage);
        // Without steps there is nothing that would let the battle go on.
        if (!HasSteps)
            ResumeGame();
    }

    /// <summary>A step that waits for a skill to be aimed is done.</summary>
    public void EndAim()
    {
        if (HasSteps)
            Next(false);
    }

    /// <summary>The player leaves a tutorial's battle in its middle.</summary>
    public void SetTutorialStageGiveUp()
    {
        HideSteps(tutorialChild);
        TutorialStageGiveUp = true;
        TimeScaleService.Set(1);
    }

    public static void SetSkillButtonColliders(bool active)
    {
        foreach (var card in UIManager.Instance.Get(nameof(UIBattle))?.GetComponentsInChildren<UISkillCard>(includeInactive: true) ?? [])
            if (card.GetComponent<TouchArea>() is TouchArea area)
                area.Enabled = active;
    }

    // Stepping.

    /// <summary>Shows the next step. `newParent` begins with those of the screen that has just opened.</summary>
    public void Next(bool newParent)
    {
        if (newParent && !BeginSteps() || TutorialStartID == 0 || tutorialChild == null)
            return;
        HideSteps(tutorialChild);
        if (childCurIndex < tutorialChild.ChildCount)
        {
            // Last of all: a step may be done as soon as it is shown.
            tutorialChild.GetChild(childCurIndex++).SceneObject.SetActive(true);
            return;
        }
        childCurIndex = 0;
        EndSteps();
        MessagingSystem.Instance.TriggerMessage(new OnEndStepTutorialMessege());
    }

    private bool BeginSteps()
    {
        HideSteps(tutorialChild);
        tutorialChild = null;
        childCurIndex = 0;
        tutorialParent = tutorialOpenUIBase == null ? null : Utility.FindDeepChild(tutorialOpenUIBase.Transform, HostName);
        if (tutorialParent == null)
            return false;
        for (var i = 0; i < tutorialParent.ChildCount; i++)
            HideSteps(tutorialParent.GetChild(i));
        SetTutorialDepth();
        MessagingSystem.Instance.TriggerMessage(new OnStartStepTutorialMessege());
        tutorialChild = tutorialParent.Find(tutorialExcel.TutorialParentName(tutorialParentStepIndex));
        var hasSteps = tutorialChild is { ChildCount: > 0 };
        // A card that she was aiming could neither be used nor put back during the steps.
        if (hasSteps && tutorialOpenUIBase is UIBattle battle)
            battle.LetGoOfCards();
        tutorialParent.SceneObject.SetActive(hasSteps);
        if (hasSteps)
            tutorialChild!.SceneObject.SetActive(true);
        return hasSteps;
    }

    private static void HideSteps(Transform? parent)
    {
        if (parent == null)
            return;
        for (var i = 0; i < parent.ChildCount; i++)
            parent.GetChild(i).SceneObject.SetActive(false);
    }

    private void EndSteps()
    {
        if (tutorialExcel.DescriptionTutorial)
        {
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeOkCancelWithKey(
                "POPUP_TITLE_NOTICE", "POPUP_TUTORIAL_FIN_TEXT", "POPUP_TUTORIAL_FIN_BUTTON_REPLAY", "POPUP_TUTORIAL_FIN_BUTTON_FINISH",
                Replay, FinishDescription, false));
            return;
        }
        HideHost();
        ResumeGame();
        var isLast = tutorialParentStepIndex >= LastParent;
        if (isLast && TutorialStartID == PrologueBattle)
            SetSkillButtonColliders(true);
        if (isLast && TutorialStartID == FirstCampaignStage)
        {
            // The stage is the player's own: he may lose it, or win it another day.
            SetCurTutorialCompletionId();
            TutorialStartID = 0;
            tutorialParentStepIndex = 0;
        }
        if (!isLast || tutorialExcel.CompulsoryTutorial)
            return;
        if (tutorialExcel.TutorialStageId == 0)
            SetCurTutorialCompletionId();
        TutorialStartID = 0;
        InvokeTutorialEndCallback();
    }

    private void Replay()
    {
        TutorialRePlay = true;
        Next(false);
    }

    private void FinishDescription()
    {
        TutorialRePlay = false;
        HideHost();
        ResumeGame();
        SetCurTutorialCompletionId();
        TutorialStartID = 0;
    }

    private void HideHost()
    {
        if (tutorialParent != null)
            tutorialParent.SceneObject.SetActive(false);
    }

    private void ResumeGame()
    {
        if (!TimeScaleService.IsPaused)
            return;
        AudioService.AllPauseAudioSources(false, false);
        TimeScaleService.Resume(this);
    }

    /// <summary>Above every open screen, and its own panels above it.</summary>
    public void SetTutorialDepth()
    {
        if (tutorialParent == null || tutorialParent.SceneObject.GetComponent<Panel>() is not Panel host)
            return;
        host.Depth += 100 * UIManager.Instance.OpenUIList.Count;
        foreach (var panel in host.GetComponentsInChildren<Panel>(includeInactive: true))
            if (panel.Name != host.Name)
                panel.Depth = host.Depth + 10;
    }

    public void UIPopupTooltipTutorialNext()
    {
        if (tutorialParent == null)
            return;
        SetTutorialDepth();
        Next(false);
    }

    public void InvokeTutorialEndCallback()
    {
        var callback = TutorialEndCallback;
        TutorialEndCallback = null;
        callback?.Invoke();
    }

    // Completion.

    /// <summary>After a login, before any screen asks. The build may count some as seen.</summary>
    public void SyncTutorialCompletionIds(Action<bool> callBack)
    {
        // The last session may have ended in the middle of one.
        TutorialStartID = 0;
        tutorialParentStepIndex = 0;
        if (GameMain.SkipTutorial)
        {
            SetSkipTutorialIds();
            SyncTutorialSetCompletionIds(callBack);
            return;
        }
        SyncTutorialGetCompletionIds(isRead =>
        {
            // A list that wasn't read must never be sent: it would wipe the server's.
            if (!isRead || !GameMain.SkipCompulsoryTutorial)
            {
                callBack(isRead);
                return;
            }
            SetSkipCompulsoryTutorialIds();
            SyncTutorialSetCompletionIds(callBack);
        });
    }

    /// <summary>The callback comes however the request ends, and learns whether the list was read.</summary>
    public static void SyncTutorialGetCompletionIds(Action<bool>? callBack) =>
        NetworkTaskManager.Send<AccountGetTutorialNetworkTask>(done: task => callBack?.Invoke(task.IsAnswered));

    /// <summary>Forgets those that the table has lost, and those of stages.</summary>
    public void TutorialCompletionIdsCheck() =>
        Completed.RemoveAll(id => !tutorialList.Exists(row => row.ID == id && row.TutorialStageId == 0));

    public void SetSkipTutorialIds()
    {
        Completed.Clear();
        Completed.AddRange(tutorialList.Where(static row => row.TutorialStageId == 0).Select(static row => row.ID).Distinct());
    }

    public void SetSkipCompulsoryTutorialIds() =>
        Completed.AddRange(tutorialList.Where(static row => row.CompulsoryTutorial).Select(static row => row.ID).Except(Completed)
            .ToArray());

    /// <summary>`afterSetting` goes on with what follows the tutorial, however the request ends.</summary>
    public void SetCurTutorialCompletionId(bool afterSetting = false)
    {
        if (TutorialStartID == 0)
            return;
        var id = TutorialStartID;
        Action<bool>? next = afterSetting ? _ => AfterCompletionTutorialStepSetting(id) : null;
        if (IsTutorialCompletionCheck(id))
        {
            next?.Invoke(true);
            return;
        }
        Completed.Add(id);
        SyncTutorialSetCompletionIds(next);
    }

    /// <summary>Sends the whole list. The callback comes however the request ends; the next one makes up for one that failed.</summary>
    public void SyncTutorialSetCompletionIds(Action<bool>? callBack)
    {
        NetworkTaskManager.Send(new AccountSetTutorialNetworkTask { TutorialIds = Completed }, task =>
        {
            if (task.IsAnswered && !tutorialExcel.IsEmpty && tutorialExcel.CompletionReportEventName is { Length: > 0 } name
                && PlatformServiceManager.IsAlive)
                PlatformServiceManager.Instance.CurrentPlatformService?.ReportUserEvent(name,
                    new() { ["user_id"] = $"{AssetHost.AccountServerId()}" });
            callBack?.Invoke(task.IsAnswered);
        });
    }
}
