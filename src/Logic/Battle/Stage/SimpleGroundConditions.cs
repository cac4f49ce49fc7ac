/*
 * Conditions that a stage event waits for, each calling OnAchieve when it is met. Start begins the
 * watch and End must undo it. Some achieve inside Start and leave nothing to undo; others run a
 * routine whose handle is kept in a field for End to stop. The rest derive from
 * GroundConditionListening: Listen and Unlisten add and remove one handler on a battle event, and
 * the handler compares the event's arguments with the condition's fields.
 */
using System.Collections;

namespace Zorv.Battles;

// Conditions that report at once or follow one thing.

public sealed class GroundConditionBattleStarted : GroundCondition
{
    /// <summary>The event's commands then run in the battle's preparation.</summary>
    public override void Start() => OnAchieve();

    /// <summary>
    /// Start leaves neither a handler nor a routine behind, so there is nothing to undo.
    /// </summary>
    public override void End()
    {
    }
}

public sealed class GroundConditionSectionStarted : GroundCondition
{
    public override void Start() => OnAchieve();

    public override void End()
    {
    }
}

[WireNamespace("")]
public sealed class GroundConditionWaitForSeconds : GroundCondition
{
    public int Milliseconds;

    /// <summary>
    /// Filled by Run and handed to Stop, so that ending the condition early also ends a wait still
    /// under way.
    /// </summary>
    private IEnumerator? running;

    public override void Start() => Run(ref running, CoWait());

    public override void End() => Stop(ref running);

    private IEnumerator CoWait()
    {
        // WaitForSeconds takes seconds, so 1500 milliseconds become 1.5.
        yield return new WaitForSeconds(Milliseconds * 0.001f);
        OnAchieve();
    }
}

public sealed class GroundConditionAllyCostCount : GroundCondition
{
    public float AllyCostCount;

    private IEnumerator? updateEtor;

    public override void Start() => Run(ref updateEtor, CoWatch());

    public override void End() => Stop(ref updateEtor);

    private IEnumerator CoWatch()
    {
        // Looked up once, when the watch begins. With no manager, or one of another kind, the
        // routine ends and the condition is not achieved.
        if (Battle.PlayerGroup.GetSkillCardManager(0, TacticEntityType.Student) is not PlayerSkillCardManager manager)
            yield break;
        // Tested before the first yield, so a cost that is already high enough achieves without
        // waiting a frame. Equality is enough: a count of 5 is met at exactly 5. Otherwise the
        // test is repeated at each pre-update.
        while (manager.CurCost < AllyCostCount)
            yield return WaitForPreUpdate.Next;
        OnAchieve();
    }
}

public sealed class GroundConditionClearAllWave : GroundConditionListening
{
    public string? UniqueName;

    protected override void Listen() => Battle.WaveAllCleared += Battle_WaveAllCleared;

    protected override void Unlisten() => Battle.WaveAllCleared -= Battle_WaveAllCleared;

    private void Battle_WaveAllCleared(object? sender, AllClearWaveArgs e)
    {
        // The event reports every wave group, so the name picks the one meant. The comparison is
        // exact and case-sensitive.
        if (e.UniqueName == UniqueName)
            OnAchieve();
    }
}

public sealed class GroundConditionStartWave : GroundConditionListening
{
    public string? UniqueName;
    public int Step;

    protected override void Listen() => Battle.WaveStarted += Battle_WaveStarted;

    protected override void Unlisten() => Battle.WaveStarted -= Battle_WaveStarted;

    private void Battle_WaveStarted(object? sender, StartWaveArgs e)
    {
        // Both have to match: the same step of another wave, or another step of this one, is
        // ignored.
        if (e.UniqueName == UniqueName && e.Step == Step)
            OnAchieve();
    }
}

public sealed class GroundConditionEndWave : GroundConditionListening
{
    public string? UniqueName;
    public int Step;

    protected override void Listen() => Battle.WaveEnded += Battle_WaveEnded;

    protected override void Unlisten() => Battle.WaveEnded -= Battle_WaveEnded;

    private void Battle_WaveEnded(object? sender, EndWaveArgs e)
    {
        if (e.UniqueName == UniqueName && e.Step == Step)
            OnAchieve();
    }
}

public sealed class GroundConditionClearGradeFindGift : GroundConditionListening
{
    public string? UniqueName;
    public int ClearCount;

    protected override void Listen() => Battle.FindGiftClearGrade += Battle_FindGiftClearGrade;

    protected override void Unlisten() => Battle.FindGiftClearGrade -= Battle_FindGiftClearGrade;

    private void Battle_FindGiftClearGrade(object? sender, ClearGreadeFindGiftArgs e)
    {
        // The count must be equal, not merely reached: with ClearCount 3, a report of 2 or 4 does
        // nothing.
        if (e.UniqueName == UniqueName && e.ClearCount == ClearCount)
            OnAchieve();
    }
}

public sealed class GroundConditionEndFindGift : GroundConditionListening
{
    /// <summary>
    /// LessThanOrEqual is zero, so it applies when the stage data leaves Compare unset.
    /// </summary>
    public enum CompareType
    {
        LessThanOrEqual = 0,
        GreaterThanOrEqual = 1,
    }

    public string? UniqueName;
    public CompareType Compare;
    public int ClearCount;

    protected override void Listen() => Battle.FindGiftEnded += Battle_FindGiftEnded;

    protected override void Unlisten() => Battle.FindGiftEnded -= Battle_FindGiftEnded;

    private void Battle_FindGiftEnded(object? sender, EndFindGiftArgs e)
    {
        if (e.UniqueName != UniqueName)
            return;
        // Both directions include the limit itself. With ClearCount 3, a result of 3 or 4 meets
        // GreaterThanOrEqual and a result of 3 or 2 meets LessThanOrEqual.
        if (Compare == CompareType.GreaterThanOrEqual && e.ClearCount >= ClearCount || Compare == CompareType.LessThanOrEqual
            && e.ClearCount <= ClearCount)
            OnAchieve();
    }
}

public sealed class GroundConditionObstacleDestroyed : GroundConditionListening
{
    protected override void Listen() => Battle.ObstacleDestroyed += Battle_ObstacleDestroyed;

    protected override void Unlisten() => Battle.ObstacleDestroyed -= Battle_ObstacleDestroyed;

    private void Battle_ObstacleDestroyed(object? sender, ObstacleEventArgs e)
    {
        // The event comes for any obstacle; the inherited id check keeps those that this condition
        // names.
        if (CarriesId(e.Obstacle))
            OnAchieve();
    }
}
