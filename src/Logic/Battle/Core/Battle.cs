using System.Diagnostics;

namespace Zorv.Battles;

/// <summary>
/// One fight as a fixed-step simulation. It reads its setting, the design tables, its ground's stage and the commands given to it,
/// never the presentation: equal settings and equal commands give equal battles.
/// </summary>
public abstract partial class Battle
{
    private readonly Dictionary<int, List<(LogicEffect Effect, IList<AbilityModifier>? Modifiers)>> delayedLogicEffects = [];
    private readonly HashSet<Character> deadCharacters = [];
    private readonly SpawnProcessor spawnProcessor = new();
    private BattleLogicState state;
    private bool hasEnded;
    protected PlayerGroup playerGroup = null!;

    /// <summary>The order is behaviour: it decides the entity ids, the random draws and which listener hears of an event first.</summary>
    protected Battle(BattleSetting battleSetting)
    {
        Routines = new CoroutineManager(GameTime.SecondPerFrame);
        Routines.MakeCurrent();
        PseudoRandom = CreateRandom(battleSetting.RandomSeed);
        Setting = battleSetting;
        MaxDurationFrame = battleSetting.BattleDurationInFrame;
        StageTopography = battleSetting.StageTopography;
        ImmuneHitBeforeTimeOutEnd = DataManager.Need<GroundData>().Get(battleSetting.GroundUniqueId).ImmuneHitBeforeTimeOutEnd;
        InitGrounds(battleSetting);
        InitGroups(battleSetting);
        for (var i = 0; i < AllActiveCharacters.Count; i++)
            Listen(AllActiveCharacters[i]);
        foreach (var obstacle in groundObstacles)
            Listen(obstacle);
        Ground.Stage.Start();
    }

    /// <summary>For the hunt after a difference between two runs, which wants a source that notes its callers.</summary>
    public static Func<int, IPseudoRandomService> CreateRandom { get; set; } = seed => new PseudoRandom(seed);

    public LogicGameTime GameTime { get; } = new();

    /// <summary>What runs over several frames. The battle makes it its thread's own whenever it is worked on.</summary>
    public CoroutineManager Routines { get; }

    /// <summary>When the battle began, on a clock that serves nothing but the summary's elapsed real time.</summary>
    public long StartTickRealTime { get; private set; }

    /// <summary>Of running battle time: frames with the timer stopped don't count.</summary>
    public int MaxDurationFrame { get; set; }

    /// <summary>The battle's only random source.</summary>
    public IPseudoRandomService PseudoRandom { get; }

    /// <summary>All that entered, in that order; it never shrinks.</summary>
    public virtual List<Character> AllActiveCharacters { get; } = [];

    public List<Character> AllAliveCharacters { get; } = [];

    public Dictionary<string, int> RandomNumbers { get; } = [];

    public BattleEntityIdProvider Provider { get; } = new();

    public LogicEffectProcessor LogicEffectProcessor { get; } = new();

    /// <summary>Set by each kind's constructor, after the groups stand.</summary>
    public BattleEventBroker EventBroker { get; protected set; } = null!;

    /// <summary>Set by each kind's constructor, after the groups stand.</summary>
    public BattleSummary BattleSummary { get; protected set; } = null!;

    public BattleSetting Setting { get; }

    public StageTopography StageTopography { get; private set; }

    public CharacterGroupTargetSideMapping TargetSideMapping { get; private set; } = null!;

    public virtual PlayerGroup PlayerGroup => playerGroup;

    public abstract CharacterGroup EnemyGroup { get; }

    public Ground Ground { get; private set; } = null!;

    public BattleCommandExecuter? CommandExecuter { get; protected set; }

    public BattleCommandQueue? CommandQueue { get; protected set; }

    public GroundEntitySpawner GroundEntitySpawner { get; private set; } = null!;

    /// <summary>The one started last; the next one ends it.</summary>
    internal GroundCommandActivateConfrontationGauge? CurrentDuel { get; set; }

    /// <summary>Enemies the stage places; waves add theirs when they come.</summary>
    public int TotalEnemyCount { get; set; }

    public int RemainEnemyCount { get; set; }

    public bool ImmuneHitBeforeTimeOutEnd { get; }

    public BattleLogicState GameState
    {
        get => state;
        protected set
        {
            if (state == value)
                return;
            state = value;
            OnGameStateChanged(new GameStateEventArgs(value));
        }
    }

    public int CurrentFrame => GameTime.CurrentFrame;

    public int CurrentGameTimeFrame => GameTime.CurrentFrame - GameTime.TimeoutFrame;

    public int RemainGameTimeFrame => Math.Max(0, MaxDurationFrame + GameTime.TimeoutFrame - GameTime.CurrentFrame);

    public long GroundId => Setting?.GroundUniqueId ?? -1;

    public long StageId => Setting?.StageId ?? -1;

    public bool IsBossStage => Setting?.IsBoss ?? false;

    public BattleTypes BattleType => Setting.BattleType;

    public bool IsRaid => Setting != null && (Setting.BattleType & BattleTypes.Raid) != 0;

    public bool IsWorldRaid => Setting?.BattleType == BattleTypes.WorldRaid;

    public virtual bool IsPlayerWin => PlayerHasSurvivor;

    public bool PlayerHasSurvivor => PlayerGroup is { HasSurvivor: true };

    public List<SupportActor> PlayerSupporters => PlayerGroup.Supporters;

    public List<SupportActor> EnemySupporters => EnemyGroup.Supporters;

    /// <summary>Only the enemy's centre is halved; skills are tuned to that.</summary>
    public Vec2 GroundCenter => PlayerGroup.Center + EnemyGroup.Center * 0.5f;

    public int GroundGridNodeLength => Ground?.GridNodeLength ?? 0;

    public void Prepare()
    {
        Routines.MakeCurrent();
        BeginWriteEventSnapshot(0);
        GameState = BattleLogicState.Preparing;
        Routines.Update();
        if (IsRaid)
            PlayerGroup.SkillActor?.Ready();
        EndWriteEventSnapshot();
    }

    public void Begin()
    {
        Routines.MakeCurrent();
        PrepareGroup();
        ProcessLogicEffect();
        GameState = RunningState;
        StartTickRealTime = Stopwatch.GetTimestamp();
    }

    /// <summary>One logic frame.</summary>
    public void Update()
    {
        if (state == BattleLogicState.Paused)
            return;
        Routines.MakeCurrent();
        if (state == BattleLogicState.InProgress)
        {
            GameTime.Tick();
            UpdateInProgress();
        }
        ProcessGameEnd();
    }

    public void Pause()
    {
        if (state == BattleLogicState.Paused)
            return;
        GameTime.Pause();
        GameState = BattleLogicState.Paused;
    }

    /// <summary>Leaving the fight pauses a finished battle too; it stays finished when it is resumed.</summary>
    public void Resume()
    {
        if (state == BattleLogicState.InProgress)
            return;
        GameTime.Resume();
        GameState = RunningState;
    }

    /// <summary>The stage's script can end the battle before it has begun.</summary>
    private BattleLogicState RunningState => hasEnded ? BattleLogicState.Finished : BattleLogicState.InProgress;

    /// <summary>The first end wins.</summary>
    public void EndBattle(BattleEndType endType)
    {
        if (hasEnded)
            return;
        Finish();
        FinalizeSummary(endType, Math.Min(CurrentGameTimeFrame, MaxDurationFrame));
    }

    /// <summary>Now, or `startDelay` frames later; the modifiers are asked when the effect is due.</summary>
    public void Push(LogicEffect effect, int startDelay = 0, IList<AbilityModifier>? abilityModifierList = null)
    {
        if (startDelay == 0)
        {
            PushWhenAllowed(effect, abilityModifierList);
            return;
        }
        var frame = CurrentFrame + startDelay;
        if (!delayedLogicEffects.TryGetValue(frame, out var waiting))
            delayedLogicEffects.Add(frame, waiting = []);
        waiting.Add((effect, abilityModifierList));
    }

    public void Enqueue(BattleCommand command)
    {
        if (CommandQueue is not BattleCommandQueue queue)
            return;
        if (command.IssuedFrame == 0)
            command.IssuedFrame = CurrentFrame;
        queue.Enqueue(command);
    }

    /// <summary>Acts between frames, at the moment of the call.</summary>
    public void QueueUseTacticSupport() => PlayerGroup.SkillActor?.UseSkill(this);

    public BattleEventSnapshot? FindSnapshot(int frame) => EventBroker?.FindSnapshot(frame);

    public BattleEventSnapshot? PopSnapshot() => PopSnapshot(CurrentFrame);

    public BattleEventSnapshot? PopSnapshot(int frame) => EventBroker?.PopSnapshot(frame);

    public void BeginWriteEventSnapshot(int currentFrame) => EventBroker?.BeginWrite(currentFrame);

    public void EndWriteEventSnapshot() => EventBroker?.EndWrite();

    public void BeginSummary() => BattleSummary?.SetWriteFrame(CurrentFrame);

    public void FinalizeSummary(BattleEndType endType, int endFrame)
    {
        if (BattleSummary is not BattleSummary summary)
            return;
        var winner = DecideWinner(endType);
        summary.Finalize(this, winner, endType, endFrame, (float)Stopwatch.GetElapsedTime(StartTickRealTime).TotalSeconds);
    }

    protected virtual GroupTag DecideWinner(BattleEndType endType) =>
        endType == BattleEndType.Clear ? PlayerGroup.GroupTag : EnemyGroup.GroupTag;

    protected abstract void InitGroups(BattleSetting battleSetting);

    /// <summary>The player's team against what the stage spawns.</summary>
    protected CharacterGroup InitPlayerAgainstStage(BattleSetting battleSetting)
    {
        playerGroup = TeamFactory.CreatePlayerGroup(this, battleSetting.LeftTeam!);
        return TeamFactory.CreateEnemyGroup(this, battleSetting.RightTeam!);
    }

    protected void AnnounceGroups()
    {
        MapFriendOrFoe(PlayerGroup.GroupTag, EnemyGroup.GroupTag);
        OnCharacterGroupInitialized(EventArgs.Empty);
    }

    /// <summary>Each kind calls it after the common construction: nothing raised until then is recorded.</summary>
    protected void StartRecording()
    {
        EventBroker = new BattleEventBroker(this);
        BattleSummary = new BattleSummary(this);
        CommandQueue = new LocalCommandQueue();
        CommandExecuter = new BattleCommandExecuter();
    }

    protected virtual void PrepareGroup()
    {
        if (PlayerGroup is PlayerGroup player)
        {
            player.InitHexaBuff(this);
            player.ApplyHexaBuff(this);
        }
        PreparePassives();
    }

    protected void PreparePassives()
    {
        PreparePassives(PlayerGroup);
        PreparePassives(EnemyGroup);
    }

    private void PreparePassives(CharacterGroup? group)
    {
        group?.InitPassive(this);
        group?.EnablePassive(this);
    }

    /// <summary>
    /// A wipe in the last frame ends as such, not as a time-out. Enemies are never counted: the stage's script ends a cleared battle.
    /// </summary>
    protected virtual void ProcessGameEnd()
    {
        if (!PlayerHasSurvivor)
            EndBattle(BattleEndType.AllNearlyDead);
        else if (CurrentGameTimeFrame >= MaxDurationFrame)
            EndBattle(BattleEndType.TimeOut);
    }

    protected void Finish()
    {
        hasEnded = true;
        GameState = BattleLogicState.Finished;
    }

    protected bool HasEnded => hasEnded;

    /// <summary>The order of these steps is the battle's rule of what acts before what.</summary>
    private void UpdateInProgress()
    {
        BeginWriteEventSnapshot(CurrentFrame);
        BeginSummary();
        Routines.Update();
        ProcessCommand();
        spawnProcessor.Update(this);
        ProcessCharacter();
        ProcessGroupUpdate();
        ProcessEntityUpdate();
        ProcessLogicEffect();
        ProcessEntityPassiveUpdate();
        Routines.LateUpdate();
        WriteSummaryPerFrame();
        EndWriteEventSnapshot();
        ProcessRemove();
    }

    private void ProcessCommand()
    {
        CommandQueue?.Deliver(this);
        CommandExecuter?.Process(this);
    }

    /// <summary>All statuses change before the first character decides. One that joins meanwhile waits for the next frame.</summary>
    private void ProcessCharacter()
    {
        var count = AllActiveCharacters.Count;
        for (var i = 0; i < count; i++)
        {
            AllActiveCharacters[i].ApplyStatusChange(this);
            AllActiveCharacters[i].ApplyImmuneChange();
        }
        for (var i = 0; i < count; i++)
            AllActiveCharacters[i].Decide(this);
    }

    private void ProcessGroupUpdate()
    {
        PlayerGroup?.Update(this);
        EnemyGroup?.Update(this);
    }

    protected virtual void ProcessEntityUpdate()
    {
        for (int i = 0, count = AllActiveCharacters.Count; i < count; i++)
            AllActiveCharacters[i].Update(this);
        ProcessSkillEntities();
    }

    private void ProcessLogicEffect()
    {
        if (delayedLogicEffects.Remove(CurrentFrame, out var due))
            foreach (var (effect, modifiers) in due)
                PushWhenAllowed(effect, modifiers);
        LogicEffectProcessor.Process(this);
    }

    /// <summary>Tells how many effects and reserved spawns wait, and for when.</summary>
    internal void InspectWaiting(Action<int> write)
    {
        write(spawnProcessor.ReservedCount);
        foreach (var (frame, effects) in delayedLogicEffects)
        {
            write(frame);
            foreach (var (effect, _) in effects)
            {
                write(effect.SkillId);
                write(effect.TargetEntityId.UniqueId);
            }
        }
    }

    private void PushWhenAllowed(LogicEffect effect, IList<AbilityModifier>? modifiers)
    {
        if (modifiers is not { Count: > 0 } || SkillService.CheckConditionalModifiers(this, effect.Invoker, effect.Target, modifiers))
            LogicEffectProcessor.Push(effect);
    }

    private void ProcessEntityPassiveUpdate()
    {
        PlayerGroup?.UpdatePassive(this);
        EnemyGroup?.UpdatePassive(this);
        LogicEffectProcessor.Process(this);
    }

    private void WriteSummaryPerFrame()
    {
        if (BattleSummary is not BattleSummary summary)
            return;
        for (var i = 0; i < AllActiveCharacters.Count; i++)
            summary.WriteHeroHitPoint(AllActiveCharacters[i].EntityId, CurrentFrame, AllActiveCharacters[i].HitPoint);
    }
}
