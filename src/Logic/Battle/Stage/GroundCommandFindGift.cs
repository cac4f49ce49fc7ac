/*
 * Runs a chain of timed kills, one spawned character at a time. Execute starts grade 1; after the
 * spawn delay OnSpawned wraps the character in a FindGiftProcess and starts a coroutine that
 * counts its time down. The process ends in ClearGrade when the character dies or in TimeOutGrade
 * when the time is gone, and a cleared grade leads to the next while spawn points remain. Both
 * ways go through StopUpdateProcess, since curProcess and coroutine hold a single grade.
 */
using System.Collections;
using System.ComponentModel;
using Newtonsoft.Json;

namespace Zorv.Battles;

/// <summary>A hunt in grades: each character must fall before its time is up.</summary>
public sealed class GroundCommandFindGift : GroundCommand
{
    public string? UniqueName;

    /// <summary>One spawn point for each grade.</summary>
    public List<string> SpawnPointCommandIdList = [];

    /// <summary>In milliseconds.</summary>
    [DefaultValue(2000f)]
    public float SpawnDelay = 2000;

    private Battle battle = null!;
    private IEnumerator? coroutine;
    private FindGiftProcess? curProcess;

    // Hooks of the presentation.

    [JsonIgnore]
    public Action<FindGiftProcess>? StartProcessAction;

    [JsonIgnore]
    public Action? EndAction;

    /// <summary>From 1.</summary>
    [JsonIgnore]
    public int CurGrade { get; private set; }

    [JsonIgnore]
    public int ClearCount { get; private set; }

    [JsonIgnore]
    public int SpawnPointIndex => CurGrade - 1;

    public override void Execute(Battle battle)
    {
        Visualize(battle);
        this.battle = battle;
        ClearCount = 0;
        Run(CoStartProcess(1));
    }

    private IEnumerator CoStartProcess(int grade)
    {
        // SpawnDelay is turned into frames with the whole-millisecond part of the frame time: at
        // 33.3 ms a frame, 2000 / 33 gives about 60.6, which becomes a whole number of frames.
        yield return new WaitForPreUpdate(Truncate.ToInt32(SpawnDelay / battle.GameTime.SecondPerFrame.Milliseconds));
        // Must come before the lookup, because SpawnPointIndex is derived from CurGrade.
        CurGrade = grade;
        var id = SpawnPointIndex < SpawnPointCommandIdList.Count ? SpawnPointCommandIdList[SpawnPointIndex] : null;
        if (battle.GroundEntitySpawner.FindSpawnPointByCommandId(id) is not [var point, ..])
            throw new InvalidDataException(
                $"The hunt '{UniqueName}' has no spawn point for grade {grade} in section {battle.Ground.Stage.CurSectionID}.");
        battle.GroundEntitySpawner.SpawnEntity(point, 0, OnSpawned);
    }

    private void OnSpawned(Character character)
    {
        curProcess = CreateProcess(character);
        coroutine = CoUpdateProcess();
        Run(coroutine);
        // If the grade has already ended by now, curProcess is null and the presentation is not
        // told of a start.
        if (curProcess != null)
            StartProcessAction?.Invoke(curProcess);
    }

    private FindGiftProcess CreateProcess(Character character)
    {
        character.IsForceIdle = true;
        return new FindGiftProcess(battle, character, ConstData.CommonData.FindGiftTimeLimit)
        {
            ClearAction = ClearGrade,
            TimeOutAction = TimeOutGrade
        };
    }

    private IEnumerator CoUpdateProcess()
    {
        // The field is read anew on each pass, so a timeout inside Update, which sets it to null,
        // also ends this loop.
        while (curProcess is FindGiftProcess process)
        {
            process.Update(battle.GameTime.SecondPerFrame.TotalMilliseconds);
            yield return WaitForPreUpdate.Next;
        }
    }

    private void ClearGrade()
    {
        ClearCount++;
        // Stops the countdown first, or the beaten grade could still time out during the next
        // spawn delay.
        StopUpdateProcess();
        battle.OnFindGiftClearGrade(new ClearGreadeFindGiftArgs(UniqueName ?? "", CurGrade));
        // With three points, grade 2 goes on (3 < 3 is false) and grade 3 ends the hunt (3 < 4).
        if (SpawnPointCommandIdList.Count < CurGrade + 1)
            End(CurGrade);
        else
            Run(CoStartProcess(CurGrade + 1));
    }

    private void TimeOutGrade()
    {
        StopUpdateProcess();
        // Those who would have come next stay away, and were counted from the start.
        battle.RemainEnemyCount -= SpawnPointCommandIdList.Count - CurGrade;
        // With five points and a timeout in grade 3, the remaining count falls by 2 and 2 is
        // reported, since the grade that ran out is not cleared.
        End(CurGrade - 1);
    }

    private void StopUpdateProcess()
    {
        curProcess?.EndProcess();
        curProcess = null;
        CoroutineManager.Instance.StopCoroutine(coroutine);
        coroutine = null;
    }

    private void End(int clearGrade)
    {
        WaitExecuteEnd = false;
        Progress = false;
        battle.OnFindGiftEnded(new EndFindGiftArgs(UniqueName ?? "", clearGrade));
        EndAction?.Invoke();
    }

    /// <summary>One grade.</summary>
    public sealed class FindGiftProcess
    {
        /// <summary>The time left.</summary>
        public double TimeLimitMilliSeconds;
        public Action? ClearAction;
        public Action? TimeOutAction;
        public Action<Character>? CharacterDieAction;
        private readonly Battle battle;

        public FindGiftProcess(Battle battle, Character character, long timeLimitMs)
        {
            this.battle = battle;
            Character = character;
            TimeLimitMilliSeconds = timeLimitMs;
            battle.CharacterDied += OnCharacterDied;
        }

        public Character Character { get; }

        public bool IsTimeOver => TimeLimitMilliSeconds <= 0;

        public void Update(double deltaTime)
        {
            TimeLimitMilliSeconds -= deltaTime;
            if (IsTimeOver)
                TimeOutAction?.Invoke();
        }

        public void OnCharacterDied(object? sender, KillEventArgs args)
        {
            // At zero or below the time has won: a death arriving then no longer clears the grade.
            if (IsTimeOver || args.TargetId != Character.EntityId)
                return;
            ClearAction?.Invoke();
            CharacterDieAction?.Invoke(Character);
        }

        public void EndProcess() => battle.CharacterDied -= OnCharacterDied;
    }
}
