namespace Zorv.Presentation;

/// <summary>The way from a scene, or from the button that skips one, to the simulation.</summary>
public sealed class BattleLogicComponent
{
    private readonly List<Action<BattleInput>> waiting = [];
    private bool isStepping;

    public Battle? Battle { get; private set; }

    /// <summary>Only for what comes between frames; see `Enter`.</summary>
    public BattleInput? Input { get; private set; }

    /// <summary>Writes the battle down while it is fought, where somebody wants that.</summary>
    public BattleRecorder? Recorder { get; set; }

    public BattleSummary? Summary => Battle?.BattleSummary;

    public IReadOnlyList<Character> AllActiveHeroes => Battle?.AllActiveCharacters ?? [];

    public bool IsRaid => Battle?.IsRaid ?? false;

    /// <summary>-1 outside raids.</summary>
    public long RaidServerId => Battle is RaidBattle { RaidServerId: var id } ? id : -1;

    /// <summary>1 is full; -1 outside raids.</summary>
    public float RaidBossGroggyRatio => Battle switch
    {
        null => 0,
        RaidBattle raid => raid.GroggyProgressRate.ToFloat(),
        _ => -1,
    };

    public void Initialize(BattleSetting setting)
    {
        Battle = BattleFactory.Create(setting);
        Input = new BattleInput(Battle);
    }

    /// <summary>One logic frame.</summary>
    public void UpdateBattle()
    {
        if (Battle is not { GameState: not BattleLogicState.Finished } battle)
            return;
        isStepping = true;
        try
        {
            battle.Update();
            Recorder?.WriteFrame();
        }
        finally
        {
            isStepping = false;
            foreach (var input in waiting)
                input(Input!);
            waiting.Clear();
        }
    }

    /// <summary>
    /// What somebody does to the battle. Within a frame it waits for the frame's end: a replay knows only what came between frames.
    /// </summary>
    public void Enter(Action<BattleInput> input)
    {
        if (isStepping)
            waiting.Add(input);
        else if (Input != null)
            input(Input);
    }

    public BattleEventSnapshot? GetSnapshot(int frame) => Battle?.FindSnapshot(frame);

    public BattleEventSnapshot? PopSnapshot(int frame) => Battle?.PopSnapshot(frame);

    public void QueueDamageUpdate(GroupTag tag, IEnumerable<RaidMemberDescription> raidMembers) =>
        Enter(input => input.UpdateRaidDamage(tag, raidMembers));

    public void QueueGroggyUpdate(GroupTag tag, long groggyGauge) => Enter(input => input.UpdateRaidGroggy(tag, groggyGauge));

    public void QueueSyncDebuff(GroupTag tag, DebuffDescription debuff) => Enter(input => input.SyncRaidDebuff(tag, debuff));

    /// <summary>The whole battle at once, without a scene.</summary>
    public void Run()
    {
        if (Battle == null)
            return;
        var run = new HeadlessBattle(Battle, Input!);
        run.Start();
        while (!run.IsOver)
            run.Step();
    }
}
