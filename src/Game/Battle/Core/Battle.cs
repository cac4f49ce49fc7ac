/*
 * Runs a battle from its settings to its end. The constructor builds ground and groups, attaches
 * the listeners and starts the stage; the caller then uses Prepare, Begin and one Update per logic
 * frame. While in progress, Update advances GameTime and takes commands, spawns, characters,
 * groups, entities and effects through a fixed order, then asks whether the battle is over.
 * Effects meet in LogicEffectProcessor, directly or after waiting in delayedLogicEffects.
 * EndBattle closes the battle once, and hasEnded keeps that fact through a later pause.
 */
namespace Zorv.Battles;

public enum BattleLogicState
{
    None,
    Preparing,
    InProgress,
    Finished,
    Paused,
}

/// One battle, stepped frame by frame. Equal settings and equal commands give equal battles, with a screen or without.
/// The order of the steps, of subscriptions and of random draws is behaviour.
public abstract partial class Battle
{
    /// <summary>
    /// Effects waiting for their frame, keyed by the absolute frame in which they are due. Effects
    /// due together keep the order in which they were pushed.
    /// </summary>
    private readonly Dictionary<int, List<(LogicEffect Effect, List<AbilityModifier>? Modifiers)>> delayedLogicEffects = [];
    private BattleLogicState state;
    /// <summary>
    /// Kept apart from state because Pause overwrites Finished; Resume reads this to find the way
    /// back.
    /// </summary>
    private bool hasEnded;

    protected Battle(BattleSetting battleSetting)
    {
        Setting = battleSetting;
        // The generator must exist before grounds and groups are set up, so that a draw made there
        // already comes from the seeded sequence.
        PseudoRandom = new PseudoRandom(battleSetting.RandomSeed);
        LogicEffectProcessor = new LogicEffectProcessor(this);
        MaxDurationFrame = battleSetting.BattleDurationInFrame;
        StageTopography = battleSetting.StageTopography;
        ImmuneHitBeforeTimeOutEnd = DataManager.Get<GroundData>()!.Get(battleSetting.GroundUniqueId).ImmuneHitBeforeTimeOutEnd;
        Constants = new BattleConstants();
        InitGrounds(battleSetting);
        InitGroups(battleSetting);
        foreach (var character in AllActiveCharacters)
            Listen(character);
        foreach (var obstacle in groundObstacles)
            Listen(obstacle);
        // Comes last, when characters and obstacles are being listened to, so that whatever the
        // stage sets off in them is passed on.
        Ground.Stage.Start();
    }

    public LogicGameTime GameTime { get; } = new();
    public long StartTickRealTime { get; private set; }
    public int MaxDurationFrame { get; }
    /// The battle's only source of chance.
    public IPseudoRandomService PseudoRandom { get; }
    public BattleConstants Constants { get; }
    public CoroutineManager CoroutineManager { get; } = new();
    public LogicEffectProcessor LogicEffectProcessor { get; }
    public BattleEventBroker? EventBroker { get; protected set; }
    public BattleSummary? BattleSummary { get; protected set; }
    public BattleSetting Setting { get; }
    public BattleCommandExecuter? CommandExecuter { get; protected set; }
    public BattleCommandQueue? CommandQueue { get; protected set; }
    /// Near the time-out hits no longer count.
    public bool ImmuneHitBeforeTimeOutEnd { get; }

    /// The wall clock, for the record's playing time only. Set by who runs the battle.
    public Func<long>? RealTimeTicks { get; set; }

    public BattleLogicState GameState
    {
        get => state;
        protected set
        {
            if (state == value)
                return;
            state = value;
            GameStateChanged?.Invoke(this, new GameStateEventArgs(value));
        }
    }

    public int CurrentFrame => GameTime.CurrentFrame;
    /// Frames in which the battle's timer ran.
    public int CurrentGameTimeFrame => GameTime.CurrentFrame - GameTime.TimeoutFrame;
    /// <summary>
    /// Equals MaxDurationFrame less CurrentGameTimeFrame, never below 0: with a maximum of 3600,
    /// frame 1000 and 100 timeout frames, 900 have counted and 2700 remain. The sum is made in
    /// long, as a very large maximum plus the timeout frames could overflow an int.
    /// </summary>
    public int RemainGameTimeFrame => (int)Math.Max(0L, (long)MaxDurationFrame + GameTime.TimeoutFrame - CurrentFrame);
    public long GroundId => Setting.GroundUniqueId;
    public long StageId => Setting.StageId;
    public bool IsBossStage => Setting.IsBoss;
    public BattleTypes BattleType => Setting.BattleType;
    public bool IsRaid => Setting.IsRaid;
    public bool IsWorldRaid => BattleType == BattleTypes.WorldRaid;
    public virtual bool IsPlayerWin => PlayerHasSurvivor;
    public bool PlayerHasSurvivor => PlayerGroup?.HasSurvivor ?? false;

    /// A pass before the first frame, in which the stage's opening events run.
    public void Prepare()
    {
        EventBroker?.BeginWrite(0);
        GameState = BattleLogicState.Preparing;
        CoroutineManager.Update();
        if (IsRaid)
            PlayerGroup.SkillActor?.Ready();
        EventBroker?.EndWrite();
    }

    /// <summary>
    /// Sets up buffs and passives and applies the effects they pushed before the state becomes
    /// InProgress, so the first ticked frame starts with them in force. StartTickRealTime is read
    /// last, which keeps this setup out of the playing time; with no clock it is 0.
    /// </summary>
    public void Begin()
    {
        PrepareGroup();
        ProcessLogicEffect();
        GameState = BattleLogicState.InProgress;
        StartTickRealTime = RealTimeTicks?.Invoke() ?? 0;
    }

    /// One logic frame.
    public void Update()
    {
        if (state == BattleLogicState.Paused)
            return;
        if (state == BattleLogicState.InProgress)
        {
            GameTime.Tick();
            UpdateInProgress();
        }
        if (!hasEnded)
            ProcessGameEnd();
    }

    private void UpdateInProgress()
    {
        EventBroker?.BeginWrite(CurrentFrame);
        BattleSummary?.SetWriteFrame(CurrentFrame);
        CoroutineManager.Update();
        ProcessCommand();
        spawnProcessor.Update(this);
        ProcessCharacter();
        PlayerGroup.Update(this);
        EnemyGroup.Update(this);
        ProcessEntityUpdate();
        ProcessLogicEffect();
        PlayerGroup.UpdatePassive(this);
        EnemyGroup.UpdatePassive(this);
        // The passives have just run and may have pushed effects; this second pass applies them in
        // the same frame instead of the next.
        LogicEffectProcessor.Process(this);
        CoroutineManager.LateUpdate();
        if (BattleSummary != null)
            foreach (var character in AllActiveCharacters)
                BattleSummary.WriteHeroHitPoint(character.EntityId, CurrentFrame, character.HitPoint);
        EventBroker?.EndWrite();
        // Removal waits until the frame's work and its record are closed, so that the steps above
        // can go through their lists and still find entities that fell in this frame.
        ProcessRemove();
    }

    private void ProcessCommand()
    {
        CommandQueue?.Deliver(this);
        CommandExecuter?.Process(this);
    }

    /// All statuses change before anyone decides.
    private void ProcessCharacter()
    {
        // The count is read once per loop, so a character appended during the loop isn't visited
        // by it. The list mustn't shrink meanwhile, or the index would run past its end.
        for (int i = 0, count = AllActiveCharacters.Count; i < count; i++)
        {
            AllActiveCharacters[i].ApplyStatusChange(this);
            AllActiveCharacters[i].ApplyImmuneChange();
        }
        for (int i = 0, count = AllActiveCharacters.Count; i < count; i++)
            AllActiveCharacters[i].Decide(this);
    }

    private void ProcessLogicEffect()
    {
        // The list leaves the dictionary before it is walked, so each delayed effect is handed
        // over once and an effect pushed meanwhile can't alter the list being read.
        if (delayedLogicEffects.Remove(CurrentFrame, out var due))
            foreach (var (effect, modifiers) in due)
                PushIfAllowed(effect, modifiers);
        LogicEffectProcessor.Process(this);
    }

    /// <summary>
    /// No modifiers, null or an empty list, means no conditions, and the effect goes through. If
    /// the check fails, the effect is dropped and not tried again.
    /// </summary>
    private void PushIfAllowed(LogicEffect effect, List<AbilityModifier>? modifiers)
    {
        if (modifiers is not { Count: > 0 } || SkillService.CheckConditionalModifiers(this, effect.Invoker, effect.Target, modifiers))
            LogicEffectProcessor.Push(effect);
    }

    /// Hands an effect over, now or some frames later; its conditions are asked when it is due.
    public void Push(LogicEffect effect, int startDelay, List<AbilityModifier>? abilityModifierList)
    {
        if (startDelay == 0)
        {
            PushIfAllowed(effect, abilityModifierList);
            return;
        }
        if (!delayedLogicEffects.TryGetValue(CurrentFrame + startDelay, out var due))
            delayedLogicEffects[CurrentFrame + startDelay] = due = [];
        due.Add((effect, abilityModifierList));
    }

    public void Enqueue(BattleCommand command)
    {
        if (CommandQueue == null)
            return;
        // Frame 0 stands for not yet stamped: such a command gets the current frame, while one
        // that already carries a frame, say 250, keeps it.
        if (command.IssuedFrame == 0)
            command.IssuedFrame = CurrentFrame;
        CommandQueue.Enqueue(command);
    }

    /// The player calls the tactical support unit: at once, between frames.
    public void QueueUseTacticSupport() => PlayerGroup.SkillActor?.UseSkill(this);

    public BattleEventSnapshot? FindSnapshot(int frame) => EventBroker?.FindSnapshot(frame);

    public BattleEventSnapshot? PopSnapshot() => PopSnapshot(CurrentFrame);

    public BattleEventSnapshot? PopSnapshot(int frame) => EventBroker?.PopSnapshot(frame);

    public void Pause()
    {
        if (state == BattleLogicState.Paused)
            return;
        GameTime.Pause();
        GameState = BattleLogicState.Paused;
    }

    /// A battle that has ended stays finished.
    public void Resume()
    {
        if (state == BattleLogicState.InProgress)
            return;
        GameTime.Resume();
        GameState = hasEnded ? BattleLogicState.Finished : BattleLogicState.InProgress;
    }

    /// Enemies don't count here: a stage is won by its script.
    protected virtual void ProcessGameEnd()
    {
        if (!PlayerHasSurvivor)
            EndBattle(BattleEndType.AllNearlyDead);
        else if (CurrentGameTimeFrame >= MaxDurationFrame)
            EndBattle(BattleEndType.TimeOut);
    }

    /// The first end wins.
    public void EndBattle(BattleEndType endType)
    {
        // Finish sets the state and raises GameStateChanged before the summary is finalized, so a
        // handler of that event can't count on a finished summary yet.
        if (!Finish())
            return;
        // The clock must count in TimeSpan ticks of 100 nanoseconds: a difference of 25,000,000
        // gives 2.5 seconds. Without a clock the time is 0.
        var seconds = RealTimeTicks == null ? 0f : (float)new TimeSpan(RealTimeTicks() - StartTickRealTime).TotalSeconds;
        BattleSummary?.Finalize(this, DecideWinner(endType), endType, Math.Min(CurrentGameTimeFrame, MaxDurationFrame), seconds);
    }

    protected bool Finish()
    {
        if (hasEnded)
            return false;
        hasEnded = true;
        GameState = BattleLogicState.Finished;
        return true;
    }

    /// <summary>
    /// Only Clear gives the player's group the win; a time-out, like a defeat, goes to the enemy's.
    /// </summary>
    protected virtual GroupTag DecideWinner(BattleEndType endType) => endType == BattleEndType.Clear ? PlayerGroup.GroupTag : EnemyGroup.GroupTag;

    protected virtual void PrepareGroup()
    {
        PlayerGroup.InitHexaBuff(this);
        PlayerGroup.ApplyHexaBuff(this);
        PreparePassives();
    }

    /// <summary>
    /// The player's passives are set up and enabled before the enemy's are even set up. Changing
    /// that order can change the order of effects and random draws, and with it the outcome of
    /// equal battles.
    /// </summary>
    protected void PreparePassives()
    {
        PlayerGroup.InitPassive(this);
        PlayerGroup.EnablePassive(this);
        EnemyGroup.InitPassive(this);
        EnemyGroup.EnablePassive(this);
    }
}

/// The combat constants as plain numbers: each read of a row deciphers.
public sealed class BattleConstants
{
    public BattleConstants()
    {
        var row = ConstData.CombatData;
        DyingTime = row.DyingTime;
        CrowdControlFactor = row.CrowdControlFactor;
    }

    public long DyingTime { get; }
    public long CrowdControlFactor { get; }
}
