/*
 * Spawns characters one wave at a time and follows their deaths. Execute of either command queues
 * CoStartWave, which waits, sets CurWaveNum and builds a WaveProcess; its constructor subscribes
 * to deaths and orders the spawns, and each character comes back through AddEntityId. When few
 * enough are left the process calls OnClearWave, where EndWave closes it and yields the delay for
 * the next CoStartWave. GroundCommandWave stops after its last wave, GroundCommandWaveLoop goes
 * round again. CurrProcess is null from EndWave until the next wave starts, so it must be read
 * before that call.
 */
using System.Collections;
using Newtonsoft.Json;

namespace Zorv.Battles;

[WireNamespace("Zorv.Logic.Battles")]
public sealed class WaveData
{
    /// <summary>
    /// Can match several spawn points; each one found counts as one unit of the wave.
    /// </summary>
    public string? SpawnPointCommandId;

    /// <summary>The wave is cleared when at most this many are left.</summary>
    public int EndCount;

    // In milliseconds: to the next wave, and from one spawn to the next.
    public long WaveDelay;

    // Lines for the presentation.
    public string? StartOperator;
    public string? ClearOperator;
    public long SpawnDelay;
}

/// <summary>One running wave.</summary>
public sealed class WaveProcess
{
    /// <summary>Everybody it spawned, and whether he has died.</summary>
    public readonly Dictionary<EntityId, bool> DeadTable = [];
    public Action? ClearAction;
    public Action<EntityId>? AddEntityAction;
    private readonly Battle battle;
    private bool hasEnded;

    public WaveProcess(Battle battle, WaveData waveData)
    {
        this.battle = battle;
        WaveData = waveData;
        battle.CharacterDied += OnCharacterDied;
        // The size comes from the points found, not from those who have appeared, so early kills
        // cannot make the wave look finished.
        WaveUnitCount = battle.GroundEntitySpawner.FindSpawnPointByCommandId(waveData.SpawnPointCommandId).Count;
        battle.GroundEntitySpawner.SpawnEntityByCommandID(waveData.SpawnPointCommandId, waveData.SpawnDelay, AddEntityId);
    }

    public WaveData WaveData { get; }

    public int WaveUnitCount { get; }

    public int DeadCount
    {
        get
        {
            var count = 0;
            foreach (var isDead in DeadTable.Values)
                if (isDead)
                    count++;
            return count;
        }
    }

    public void AddEntityId(Character character)
    {
        // Add throws if the same id is spawned twice in one wave.
        DeadTable.Add(character.EntityId, false);
        AddEntityAction?.Invoke(character.EntityId);
    }

    /// <summary>Those yet to spawn count as left. A death can still arrive after the end, when it was already being told.</summary>
    public void OnCharacterDied(object? sender, KillEventArgs args)
    {
        if (hasEnded || !DeadTable.ContainsKey(args.TargetId))
            return;
        DeadTable[args.TargetId] = true;
        // With 5 units and EndCount 1 the fourth death clears the wave, as 5 - 4 <= 1. A repeated
        // report for one id changes nothing in DeadCount.
        if (WaveUnitCount - DeadCount <= WaveData.EndCount)
            ClearAction?.Invoke();
    }

    public void EndProcess()
    {
        hasEnded = true;
        battle.CharacterDied -= OnCharacterDied;
    }
}

/// <summary>Sends enemies in waves, while the event's next command runs.</summary>
public abstract class GroundCommandWaves : GroundCommand
{
    public string? UniqueId;
    public WaveData[] Waves = [];

    [JsonIgnore]
    public Battle battle { get; protected set; } = null!;

    /// <summary>From 1.</summary>
    [JsonIgnore]
    public int CurWaveNum { get; private set; }

    /// <summary>None between waves.</summary>
    [JsonIgnore]
    public WaveProcess? CurrProcess { get; private set; }

    [JsonIgnore]
    public Action? OnAddEntityAction;

    /// <summary>Each text once.</summary>
    public List<string> AllSpawnPointCommandIds()
    {
        var ids = new List<string>();
        foreach (var wave in Waves)
            if (wave.SpawnPointCommandId is string id && !ids.Contains(id))
                ids.Add(id);
        return ids;
    }

    public abstract void ClearAll();

    protected IEnumerator CoStartWave(int waveNum, long delay)
    {
        // Milliseconds become seconds, so 1500 waits 1.5; anything below 1 starts at the next
        // pre-update.
        yield return delay < 1 ? WaitForPreUpdate.Next : new WaitForSeconds(delay * 0.001f);
        // Changes after the wait, so during a pause CurWaveNum still names the wave just cleared.
        CurWaveNum = NumberOf(waveNum);
        CurrProcess = new WaveProcess(battle, Waves[CurWaveNum - 1]) { ClearAction = OnClearWave, AddEntityAction = OnAddEntity };
        OnWaveStarted(CurrProcess);
    }

    protected virtual int NumberOf(int waveNum) => waveNum;

    protected virtual void OnWaveStarted(WaveProcess process)
    {
    }

    protected abstract void OnClearWave();

    /// <summary>How long the next wave is to wait.</summary>
    protected long EndWave()
    {
        var delay = CurrProcess!.WaveData.WaveDelay;
        CurrProcess.EndProcess();
        CurrProcess = null;
        return delay;
    }

    protected virtual void OnAddEntity(EntityId id)
    {
        if (battle.FindCharacter(id) is Character character && character.GroupTag != GroupTag.Group01)
        {
            // The battle's counts grow as each character appears, and those of Group01 are left
            // out.
            battle.TotalEnemyCount++;
            battle.RemainEnemyCount++;
        }
        OnAddEntityAction?.Invoke();
    }
}

public sealed class GroundCommandWave : GroundCommandWaves
{
    /// <summary>
    /// OnClearWave calls ClearAll by itself for LastWaveClear. Under AllSpawnedEnemyDied the
    /// command stays in progress after its last wave until ClearAll is called.
    /// </summary>
    public enum AllClearCondition
    {
        LastWaveClear = 0,
        AllSpawnedEnemyDied = 1,
    }

    public AllClearCondition ClearCondition;

    /// <summary>
    /// Spans all waves: a survivor of a cleared wave still lowers TotalCount when he dies, though
    /// his WaveProcess no longer listens.
    /// </summary>
    private readonly List<EntityId> spawnedEntities = [];

    // Hooks of the presentation.

    [JsonIgnore]
    public Action<WaveProcess>? StartWaveAction;

    [JsonIgnore]
    public Action<WaveProcess>? ClearWaveAction;

    [JsonIgnore]
    public Action? TotalCountChangedAction;

    [JsonIgnore]
    public Action? AllClearAction;

    /// <summary>Units of all waves yet to be defeated.</summary>
    [JsonIgnore]
    public int TotalCount { get; private set; }

    /// <summary>
    /// True from the start of the last wave, not from its end: with three waves, as soon as
    /// CurWaveNum is 3.
    /// </summary>
    [JsonIgnore]
    public bool IsClearLastWave => CurWaveNum >= Waves.Length;

    public override void Execute(Battle battle)
    {
        spawnedEntities.Clear();
        TotalCount = 0;
        // Waves that share a spawn point id are counted once each: two waves on the same 3 points
        // give 6.
        foreach (var wave in Waves)
            TotalCount += battle.GroundEntitySpawner.FindSpawnPointByCommandId(wave.SpawnPointCommandId).Count;
        Visualize(battle);
        this.battle = battle;
        // Executing again must not leave two handlers, or each death would lower TotalCount by 2.
        battle.CharacterDied -= OnCharacterDied;
        battle.CharacterDied += OnCharacterDied;
        Run(CoStartWave(1, 0));
    }

    protected override void OnWaveStarted(WaveProcess process) => StartWaveAction?.Invoke(process);

    protected override void OnAddEntity(EntityId id)
    {
        base.OnAddEntity(id);
        spawnedEntities.Add(id);
    }

    private void OnCharacterDied(object? sender, KillEventArgs args)
    {
        if (!spawnedEntities.Contains(args.TargetId))
            return;
        TotalCount--;
        TotalCountChangedAction?.Invoke();
    }

    protected override void OnClearWave()
    {
        battle.OnWaveEnded(new EndWaveArgs(UniqueId ?? "", CurWaveNum));
        ClearWaveAction?.Invoke(CurrProcess!);
        var delay = EndWave();
        if (!IsClearLastWave)
            Run(CoStartWave(CurWaveNum + 1, delay));
        else if (ClearCondition == AllClearCondition.LastWaveClear)
            ClearAll();
    }

    public override void ClearAll()
    {
        WaitExecuteEnd = false;
        Progress = false;
        AllClearAction?.Invoke();
        battle.OnWaveAllCleared(new AllClearWaveArgs(UniqueId ?? "", CurWaveNum));
        // Comes last, so deaths are still counted while the two calls above run.
        battle.CharacterDied -= OnCharacterDied;
    }
}

/// <summary>Begins again after its last wave, until the battle ends.</summary>
public sealed class GroundCommandWaveLoop : GroundCommandWaves
{
    public override void Execute(Battle battle)
    {
        base.Execute(battle);
        this.battle = battle;
        Run(CoStartWave(1, 0));
    }

    /// <summary>
    /// After wave 3 of 3 the number asked for is 4, which becomes 1.
    /// </summary>
    protected override int NumberOf(int waveNum) => waveNum > Waves.Length ? 1 : waveNum;

    protected override void OnClearWave()
    {
        var delay = EndWave();
        // The last wave's WaveDelay is thus the pause before the first one returns; the loop does
        // not call ClearAll itself.
        Run(CoStartWave(CurWaveNum + 1, delay));
    }

    public override void ClearAll()
    {
        OnAddEntityAction = null;
        WaitExecuteEnd = false;
        Progress = false;
    }
}
