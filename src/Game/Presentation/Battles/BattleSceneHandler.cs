/*
 * Drives one battle on screen from its setup to its result. StartGame runs a routine that
 * initializes the logic, builds the sub-scenes for the battle's type and lifts PauseUpdate. From
 * then on Update first carries out a pending change of BattleState, then advances the sub-scene of
 * the current state. AdvanceLogic and AdvancePresentation step the simulation and hand its
 * snapshots to the actors. Card aiming, the battle's speed requests and raid messages come in
 * beside this loop. Fail stops the loop by setting PauseUpdate again, and OnDestroy gives back the
 * listener and the time scale.
 */
using System.Collections;

namespace Zorv.Presentation;

/// <summary>Runs the scene of one battle: steps the simulation, shows what happened, and leads from part to part.</summary>
public class BattleSceneHandler : Behaviour
{
    private const float AimingFadeSeconds = 0.5f;

    /// <summary>
    /// Filled by InitSubScene once the battle's type is known. Until then a lookup finds nothing,
    /// so readers go through TryGetValue.
    /// </summary>
    private readonly Dictionary<BattleSceneState, SubScene> subScenes = [];

    /// <summary>By the caller that slowed the battle down, the speed before.</summary>
    private readonly Dictionary<object, float> speedsBefore = [];
    /// <summary>
    /// Unequal values mean that a change is waiting; Change makes them equal as it passes from one
    /// part to the next.
    /// </summary>
    private BattleSceneState previousState, currentState;
    /// <summary>
    /// Set when the program is paused or loses focus. It stays set until the player returns or
    /// UIBattle.Pause answers true.
    /// </summary>
    private bool isLeft;
    private UIBattle? uiBattle;
    private UIDamageFloater? floaters;
    private SkillBulletTimeProcess? skillBulletTimeProcess;

    public BattleSceneHandler() => ActorComponent = new BattleActorComponent(this);

    public BattleLogicComponent LogicComponent { get; } = new();

    public BattleActorComponent ActorComponent { get; }

    public Battle? Battle => LogicComponent.Battle;

    /// <summary>Nothing moves meanwhile, the change from part to part included.</summary>
    public bool PauseUpdate { get; set; } = true;

    public BattleGameTime? SceneGameTime { get; private set; }

    public bool DisableInteraction { get; set; }

    /// <summary>The stage's script wants the rewards at once.</summary>
    public bool SkipToRewardInVictory { get; set; }

    public GroundCamera? GroundCamera { get; private set; }

    /// <summary>A wish: the next picture fulfils it.</summary>
    public BattleSceneState BattleState
    {
        get => currentState;
        set
        {
            // Asking for the current state again changes nothing, so a part is not left and
            // entered anew by a repeated wish.
            if (currentState == value)
                return;
            previousState = currentState;
            currentState = value;
        }
    }

    public BattleTypes BattleType => Battle?.BattleType ?? BattleTypes.None;

    public bool PlayerHasSurvivor => Battle is { PlayerHasSurvivor: true };

    public bool IsPlayerWin => Battle is { IsPlayerWin: true };

    public BattleEndType EndType => LogicComponent.Summary?.EndType ?? BattleEndType.None;

    public int LogicFrame => Battle?.CurrentFrame ?? 0;

    public int FramePerSecond => Battle?.GameTime.FramePerSecond ?? LogicGameTime.LogicFramePerSecond;

    /// <summary>
    /// Looked up on first use and then kept. While the lookup yields null it is tried again at the
    /// next call, so callers must cope with null.
    /// </summary>
    public UIBattle? UIBattle => uiBattle != null ? uiBattle : uiBattle = UIManager.IsAlive ? UIManager.Instance.Get<UIBattle>() : null;

    /// <summary>Shows numbers over the field; null until it is loaded.</summary>
    public UIDamageFloater? Floaters =>
        floaters != null ? floaters : floaters = UIManager.IsAlive ? UIManager.Instance.Get<UIDamageFloater>() : null;

    public bool IsBulletTime => skillBulletTimeProcess != null;

    /// <summary>The card that is being aimed helps the own side.</summary>
    public bool IsHelping => skillBulletTimeProcess is { IsForEnemies: false };

    protected override void OnCreate()
    {
        if (UIManager.IsAlive && UIManager.Instance.GameCamera is Camera camera && camera != null)
            GroundCamera = camera.GetOrAddComponent<GroundCamera>();
    }

    /// <summary>
    /// The listener is detached whatever the battle's type, although only a MultiRaidBattle
    /// attaches it. The NullSubScene stands under two keys and is therefore reset twice, so its
    /// Reset must bear repetition.
    /// </summary>
    protected override void OnDestroy()
    {
        if (MessagingSystem.IsAlive)
            MessagingSystem.Instance.DetachListener(typeof(RaidBattleUpdateMessage), HandleRaidBattleUpdateMessage);
        // Whatever it held ends with it.
        TimeScaleService.Resume(this);
        foreach (var scene in subScenes.Values)
            scene.Reset();
    }

    public EntityVisual? FindEntityVisual(EntityId id) => ActorComponent.FindEntityVisual(id);

    // Beginning.

    public void StartGame(BattleSetting battleSetting) => StartRoutine(co_StartGame(battleSetting));

    /// <summary>
    /// PauseUpdate is still true while this runs, so Update does nothing until the sub-scenes and
    /// handlers are in place. If the setup fails, the routine ends before any of them exist and the
    /// scene stays paused.
    /// </summary>
    private IEnumerator co_StartGame(BattleSetting battleSetting)
    {
        SkipToRewardInVictory = false;
        // Only the initialization is guarded: C# allows no yield return inside a try that has a
        // catch.
        try
        {
            LogicComponent.Initialize(battleSetting);
        }
        catch (Exception error)
        {
            Fail("The battle can't be set up", error);
            yield break;
        }
        var battle = Battle!;
        InitSubScene(battle.BattleType);
        if (battle is MultiRaidBattle)
            MessagingSystem.Instance.AttachListener(typeof(RaidBattleUpdateMessage), HandleRaidBattleUpdateMessage);
        // Subscribed after Initialize, since the battle does not exist before, and ahead of the
        // first logic frame that the sub-scenes can run.
        battle.TimeScaleRequested += HandleTimeScaleRequest;
        battle.SkillCancelled += HandleSkillCancelled;
        // The scene has a clock of its own with the battle's frame length. PauseGameTime and
        // ResumeGameTime act on this one, not on Battle.GameTime.
        SceneGameTime = new BattleGameTime(battle.GameTime.SecondPerFrame.Ticks);
        BattleVoiceController.Instance.Initialize();
        // A function rather than a list: the actors are read anew at each call, so fighters who
        // appear later are included.
        BattleVoiceController.Instance.Entities = () => ActorComponent.Actors.Select(static visual => visual.AudioController)
            .OfType<EntityAudioController>();
        EXSkillBGMPlay.IsInBattle = () => this != null;
        yield return null;
        PauseUpdate = false;
        // Only a wish so far; the next Update enters the preparing part.
        BattleState = BattleSceneState.Preparing;
        // The same summary until the battle's end; a battle that is skipped has one too.
        if (TaskManager.Instance.GetTask<ScenarioModeTask>() is ScenarioModeTask story)
            story.LastBattleSummary = battle.BattleSummary;
    }

    /// <summary>
    /// The fight and its ending are chosen separately. A WorldRaid, for example, shares
    /// SingleRaidInBattleSubScene with three other types but has an ending of its own, while a
    /// TimeAttack uses the common fight and only its ending differs. A type that is not listed gets
    /// InBattleSubScene and EndingSubScene.
    /// </summary>
    private void InitSubScene(BattleTypes type)
    {
        subScenes[BattleSceneState.None] = subScenes[BattleSceneState.Paused] = new NullSubScene();
        subScenes[BattleSceneState.Preparing] = new PrepareSubScene(this);
        subScenes[BattleSceneState.ShowResult] = new ShowResultSubScene(this);
        subScenes[BattleSceneState.InBattle] = type switch
        {
            BattleTypes.MultiRaid => new RaidInBattleSubScene(this),
            BattleTypes.SingleRaid or BattleTypes.PracticeRaid or BattleTypes.EliminateRaid or BattleTypes.WorldRaid =>
                new SingleRaidInBattleSubScene(this),
            _ => new InBattleSubScene(this),
        };
        subScenes[BattleSceneState.Ending] = type switch
        {
            BattleTypes.SingleRaid => new SingleRaidEndingSubScene(this),
            BattleTypes.MultiRaid => new RaidEndingSubScene(this),
            BattleTypes.PracticeRaid => new PracticeRaidEndingSubScene(this),
            BattleTypes.EliminateRaid => new EliminateRaidEndingSubScene(this),
            BattleTypes.TimeAttack => new TimeAttackEndingSubScene(this),
            BattleTypes.WorldRaid => new WorldRaidEndingSubScene(this),
            _ => new EndingSubScene(this),
        };
    }

    // One picture after the other.

    protected override void Update()
    {
        if (PauseUpdate)
            return;
        // The order matters: the change is made before the sub-scene advances, so a wish made
        // during Advance waits for the next picture. The aiming comes last and may clear
        // skillBulletTimeProcess through EndBulletTime.
        PauseWhileLeft();
        Change();
        if (subScenes.TryGetValue(currentState, out var scene))
        {
            AdvanceInput();
            scene.Advance();
        }
        skillBulletTimeProcess?.UpdateProcess();
    }

    /// <summary>A wish that a part makes while it is entered waits for the next picture. Half entered, it would never end.</summary>
    private void Change()
    {
        if (previousState == currentState)
            return;
        // Copied because Leave and Enter may set BattleState themselves. If Enter of Preparing
        // asks for InBattle, the fields then hold Preparing and InBattle, and the next call makes
        // that change.
        var (from, to) = (previousState, currentState);
        try
        {
            if (subScenes.TryGetValue(from, out var left))
                left.Leave();
            // Set before Enter, so that a wish made there is not overwritten afterwards.
            previousState = to;
            if (subScenes.TryGetValue(to, out var entered))
                entered.Enter();
        }
        catch (Exception error)
        {
            // Fail also sets PauseUpdate, so the broken change is not tried again at the next
            // picture.
            Fail($"The battle's scene can't go from {from} to {to}", error);
        }
    }

    public void AdvanceInput()
    {
    }

    /// <summary>One logic frame. A battle that can't go on is over: false, and the player is told.</summary>
    public bool AdvanceLogic()
    {
        try
        {
            LogicComponent.UpdateBattle();
            return true;
        }
        catch (Exception error)
        {
            Fail($"The battle {Battle?.Setting} failed in frame {LogicFrame}", error);
            return false;
        }
    }

    /// <summary>Ends early when the battle does, or when it stands still.</summary>
    public void AdvanceLogicTo(int frame)
    {
        // Starting at -1 lets the first round run, as LogicFrame is then 0 or more. From frame 7
        // to 10 it steps three times if each call moves one frame. If a call leaves the frame at
        // 8, before is 8 too and the loop ends instead of hanging. Without a battle it does not
        // run at all.
        for (var before = -1; LogicFrame < frame && LogicFrame != before && Battle is { GameState: not BattleLogicState.Finished };)
        {
            before = LogicFrame;
            if (!AdvanceLogic())
                return;
        }
    }

    public void AdvancePresentation(int frame)
    {
        if (LogicComponent.PopSnapshot(frame) is not BattleEventSnapshot snapshot)
            return;
        // A quiet snapshot has nothing to show and goes straight back to the broker that it came
        // from.
        if (snapshot.IsQuiet)
            Battle!.EventBroker.Recycle(snapshot);
        else
            ProcessPresentation(snapshot);
    }

    public void ProcessPresentation(BattleEventSnapshot snapshot)
    {
        // Creation first, so that the update can find visuals that the same snapshot brings in.
        ActorComponent.ApplyCreation(snapshot);
        ActorComponent.ApplyLogicUpdate(snapshot);
    }

    /// <summary>Stops the scene for good and leads the player out of it.</summary>
    public void Fail(string what, Exception? error = null)
    {
        if (error != null)
            Log.Error(what, error);
        else
            Log.Warning(what);
        // Update returns at once from here on. The way out is the popup, whose callback leaves the
        // battle.
        PauseUpdate = true;
        UIManager.Instance.OpenAsync<UIPopup_System>(static popup =>
            popup.InitializeWithKey("Battle_Failed", static () => BattleExit.Leave()));
    }

    protected override void OnPause(bool paused) => isLeft = paused;

    protected override void OnFocus(bool focused) => isLeft = !focused;

    /// <summary>
    /// After a while in another program the player finds the battle as it was. While a skill's scene runs the battle stands anyway, and the
    /// menu opens after it.
    /// </summary>
    private void PauseWhileLeft()
    {
        // When Pause answers false, isLeft stays true and the request is repeated at the next
        // picture. In the other states it is merely kept.
        if (isLeft && currentState == BattleSceneState.InBattle && UIManager.Instance.IsOpened<UIBattle>())
            isLeft = !UIBattle!.Pause();
    }

    public void PauseGameTime()
    {
        if (SceneGameTime != null)
            SceneGameTime.IsPaused = true;
    }

    public void ResumeGameTime() => SceneGameTime?.Resume();

    // Aiming.

    /// <summary>`isPressed`: the finger that left the card aims. Otherwise the next touch does.</summary>
    public void StartBulletTime(SkillCard skillCard, bool isPressed)
    {
        if (IsBulletTime)
            return;
        // The scale is stored in ten-thousandths: 2000 would give 0.2. A tutorial step takes no
        // hold on the time here, and EndBulletTime accordingly moves the tutorial on instead of
        // resuming.
        if (!IsTutorialStep)
            TimeScaleService.Pause(this, ConstData.CombatData.BulletTimeScale * 0.0001f, 1);
        skillBulletTimeProcess = new SkillBulletTimeProcess(this, skillCard, isPressed);
        // Read after the pause, so that the sounds get the slowed pitch. EndBulletTime likewise
        // sets the pitch only after resuming.
        AudioService.SetAllPitchAudioSources(TimeScaleService.TimeScale);
        SoundManager.Instance.SetSnapShot("ExFadeOut", AimingFadeSeconds);
        if (UIBattle is UIBattle screen)
            screen.ShowBulletTimeUI(skillCard);
    }

    /// <summary>The card stays in the hand.</summary>
    public void CancelBulletTime() => skillBulletTimeProcess?.EndBulletTime(false);

    /// <summary>Called by the aiming itself.</summary>
    public void EndBulletTime()
    {
        if (IsTutorialStep)
            TaskManager.Instance.GetTask<TutorialTask>()!.Next(false);
        else
            TimeScaleService.Resume(this);
        skillBulletTimeProcess = null;
        if (UIBattle is UIBattle screen)
            screen.HideOperatorUI();
        SoundManager.Instance.SetSnapShot("DefaultMix", 0);
        AudioService.SetAllPitchAudioSources(TimeScaleService.TimeScale);
    }

    private static bool IsTutorialStep => TaskManager.Instance.GetTask<TutorialTask>()?.IsTutorialBattleSkillStateCheck() == true;

    // What the battle asks of its scene.

    private void HandleTimeScaleRequest(object? sender, TimeScaleRequestEventArgs e)
    {
        // A number sets the speed, null takes the request back. TryAdd keeps the first speed: if a
        // client asks for 0.5 and then 0.2 at speed 1, its null restores 1. Null from a client
        // without an entry does nothing.
        if (e.TimeScale is float scale)
        {
            speedsBefore.TryAdd(e.Client, TimeScaleService.CachedTimeScale);
            TimeScaleService.Set(scale);
        }
        else if (speedsBefore.Remove(e.Client, out var before))
        {
            TimeScaleService.Set(before);
        }
    }

    private void HandleSkillCancelled(object? sender, SkillCancelledEventArgs e)
    {
        // Only the player's own fighters cause a toast; a cancelled skill of anyone else passes
        // silently.
        if (Battle?.PlayerGroup.FindEntity(e.EntityId) != null)
            TaskManager.Instance.GetTask<ToastTask>()?.ShowToast(e.MessageKey);
    }

    // Raids that several fight.

    private bool HandleRaidBattleUpdateMessage(BaseMessage message)
    {
        // False for another message or one without raid data, true once the updates are queued.
        if (message is not RaidBattleUpdateMessage { RaidBattleDB: RaidBattleDB raid })
            return false;
        QueueDamageUpdate(GroupTag.Group01, raid);
        QueueGroggyGaugeUpdate(GroupTag.Group01, raid);
        return true;
    }

    public void QueueDamageUpdate(GroupTag tag, RaidBattleDB raidBattleDB)
    {
        // Without a member list no damage is queued, whereas the groggy value is passed on
        // regardless.
        if (raidBattleDB.RaidMembers is RaidMemberCollection members)
            LogicComponent.QueueDamageUpdate(tag, members);
    }

    public void QueueGroggyGaugeUpdate(GroupTag tag, RaidBattleDB raidBattleDB) =>
        LogicComponent.QueueGroggyUpdate(tag, raidBattleDB.CurrentBossGroggy);

    /// <summary>Tells the others what this player has done since the last time.</summary>
    public void SendRaidBattleUpdate(Func<ErrorPacket, bool>? customErrorAction = null)
    {
        if (Battle is not MultiRaidBattle battle)
            return;
        var request = new RaidBattleUpdateRequest
        {
            RaidServerId = battle.RaidServerId,
            RaidBossIndex = battle.RaidBossIndex,
            CumulativeDamage = battle.CurrentBossPlayerCumulativeDamage,
            CumulativeGroggyPoint = battle.CurrentBossPlayerGroggy,
        };
        if (battle.PlayerGivenDebuffs is { Count: > 0 } debuffs)
            request.InitList(debuffs);
        NetworkTaskManager.Send<RaidBattleUpdateNetworkTask>(task =>
        {
            task.Request = request;
            if (customErrorAction != null)
                task.CustomWebAPIErrorAction.Add(customErrorAction);
        });
        // Comes after the request has read the numbers; cleared sooner, they would be lost to the
        // others.
        battle.ClearPlayerActivity();
    }
}

/// <summary>Without a camera that follows the ground's rail.</summary>
public sealed class RaidBattleSceneHandler : BattleSceneHandler
{
    /// <summary>
    /// Leaves out the base call on purpose of the class: GroundCamera stays null here, and its
    /// users must allow for that.
    /// </summary>
    protected override void OnCreate()
    {
    }
}
