/*
 * Answers questions about the song from its values at that moment and stores no result.
 * MinigameEventHandler asks at the start, on state changes and when a note is generated, then
 * joins the answers by AND or OR.
 */
namespace Zorv.Minigames;

/// <summary>Something about the song that is played.</summary>
public abstract class MinigameConditionElement : Behaviour
{
    protected static MinigameRhythmLogicManager Game => MinigameRhythmLogicManager.Instance;

    public abstract bool CheckCondition();
}

public sealed class MinigameConditionCurrentCombo : MinigameConditionElement
{
    public int ConditionComboNum;

    /// <summary>
    /// An exact match: at a combo of 11 a target of 10 no longer holds.
    /// </summary>
    public override bool CheckCondition() => Game.Score.CurrentCombo == ConditionComboNum;
}

/// <summary>So many notes have come into sight.</summary>
public sealed class MinigameConditionCurrentGeneratedNote : MinigameConditionElement
{
    public int TargetGeneratedNoteIndex;

    /// <summary>
    /// Index 4 meets a target of 5; index 5 no longer does.
    /// </summary>
    public override bool CheckCondition() => Game.Notes.CurrentGeneratedNoteIndex + 1 == TargetGeneratedNoteIndex;
}

public enum ComparerType
{
    GREATER,
    LessOrEqual,
}

public sealed class MinigameConditionCurrentHP : MinigameConditionElement
{
    public int ConditionHP;
    public ComparerType Comparer;

    /// <summary>
    /// Comparing the two truths turns the test round for LessOrEqual: with ConditionHP 30, 31 meets
    /// GREATER and 30 meets LessOrEqual.
    /// </summary>
    public override bool CheckCondition() => Game.Score.HPValue > ConditionHP == (Comparer == ComparerType.GREATER);
}

/// <summary>So many notes have been judged.</summary>
public sealed class MinigameConditionCurrentJudgedNote : MinigameConditionElement
{
    public int TargetNoteIndex;

    public override bool CheckCondition() => Game.CurrentJudgedNoteIndex == TargetNoteIndex;
}

public sealed class MinigameConditionGameStart : MinigameConditionElement
{
    public override bool CheckCondition() => Game.IsStarted;
}
