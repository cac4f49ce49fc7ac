/*
 * Picks an animator state for each judged note and plays it on layer 0. Its only memory between
 * notes is which long movement was begun, so that the end can match it.
 */
namespace Zorv.Minigames;

/// <summary>The student on the stage answers each note with a movement.</summary>
public sealed class MinigameRhythmSinger(Animator animator)
{
    private static readonly string[] attacks = Numbered("NormalAttack", 5), longAttacks = Numbered("NormalAttackLong", 2),
        feverAttacks = Numbered("FeverAttack", 5), feverLongAttacks = Numbered("FeverAttackLong", 3);

    private readonly Random random = new();

    /// <summary>The movement of the last long note, which its end belongs to.</summary>
    private string held = longAttacks[0];

    /// <summary>
    /// Counts from 1 with two digits: NormalAttack and 5 give NormalAttack01 to NormalAttack05, and
    /// the animator needs a state for each.
    /// </summary>
    private static string[] Numbered(string name, int count) =>
        [.. Enumerable.Range(1, count).Select(i => $"Base Layer.Attack.{name}{i:D2}")];

    public void GetReady() => Play("Base Layer.InitialReady");

    public void End(bool isWon) => Play(isWon ? "Base Layer.MinigameVictory" : "Base Layer.MinigameDefeat");

    public void Answer(JudgeGrade grade, MinigameNoteObjectData note, bool isFever)
    {
        // A miss outranks fever and fever outranks long notes, so only a head hit outside fever
        // changes held. After NormalAttackLong02 the end plays NormalAttackLong02_End.
        if (grade == JudgeGrade.Miss)
            Play("Base Layer.Attack.Miss");
        else if (isFever)
            Play(Any(note.IsHead ? feverLongAttacks : feverAttacks));
        else if (note.IsLongnoteEndMark)
            Play(held + "_End");
        else if (note.IsHead)
            Play(held = Any(longAttacks));
        else
            Play(Any(attacks));
    }

    private void Play(string state)
    {
        if (animator != null)
            animator.Play(state, 0);
    }

    private string Any(string[] states) => states[random.Next(states.Length)];
}
