/*
 * Turns touches on the foremost note into grades, and grades into gauge, score, health and
 * records. EvaluateInput chooses by the note's state: an untouched note waits for a tap, a pressed
 * flick for movement, a pressed long note for its end. Each grade passes through HandleJudgement,
 * which writes the record at CurrentJudgedNoteIndex and moves that index on. It is separate from
 * frontMostNoteIndex, the note being touched, because a long note's head stays in front while its
 * ticks are booked. ResetScore clears the counters and needs the note count and the maximum health
 * to be known.
 */
namespace Zorv.Minigames;

// What a touch is worth. The order within a judgement is behaviour: gauge, score, record. The server counts by the same rules.
public sealed partial class MinigameRhythmLogicManager
{
    private const float feverActiveDuration = 10;

    /// <summary>Seconds of fever in which its glow fades.</summary>
    private const float FeverFade = 8;

    private static readonly string[] normalCharacterAttackAnimation = Numbered("NormalAttack", 5),
        normalCharacterLongAttackAnimation = Numbered("NormalAttackLong", 2),
        normalCharacterLongAttackEndAnimation = [.. Numbered("NormalAttackLong", 2).Select(static state => state + "_End")],
        feverCharacterAttackAnimation = Numbered("FeverAttack", 5), feverCharacterLongAttackAnimation = Numbered("FeverAttackLong", 3);

    private readonly Random random = new();
    /// <summary>
    /// Seconds on either side of a note: first for Attack, then for Critical. Initialize overwrites
    /// both from the preset.
    /// </summary>
    private readonly float[] judgeValues = [0.175f, 0.0584f];
    private MinigameJudgeRecord?[] minigameJudgeRecords = [];
    private long noteScore, comboScore, noteMaxScore, comboMaxScore, feverMultiplierValueFromExcel = 1, feverScoreMultiplier = 1;
    private int rawNoteMaxScore = 1, rawComboMaxScore = 1;
    /// <summary>
    /// longNoteAnimationIndex remembers which long attack was drawn for the head, so that the end
    /// plays the closing movement of the same one.
    /// </summary>
    private int maxCombo, criticalCount, attackCount, missCount, correctHitCount, longNoteAnimationIndex;
    /// <summary>
    /// The three steps of the gauge are divided by the number of notes. With 400 notes, a critical
    /// value of 4 adds 0.01 a hit, and a miss at -1 takes 0.0025.
    /// </summary>
    private float feverActivatedTime, feverAddValueCritical, feverAddValueAttack, feverAddValueMiss = -1;
    private bool feverActivated, isNoteHandledInThisFrame;
    private Animator? characterAnimator;

    public int AttackScoreValue { get; private set; }
    public long CurrentScore { get; private set; }
    public int CurrentCombo { get; private set; }
    public float StandardDeviation { get; private set; }
    public long HPValue { get; private set; }
    public long MaxHPValue { get; private set; }
    public long MaxHPScore { get; private set; }
    public long HPDeductValue { get; private set; }
    public long HPRestoreValue { get; private set; }

    /// <summary>0 to 1: how full the gauge is, and in fever how much of it is left.</summary>
    public float FeverValue { get; private set; }

    /// <summary>The next judgement's place among the records.</summary>
    public int CurrentJudgedNoteIndex { get; private set; }

    /// <summary>
    /// Numbers have two digits and start at 1: "FeverAttack" with 5 gives FeverAttack01 to
    /// FeverAttack05 under "Base Layer.Attack.".
    /// </summary>
    private static string[] Numbered(string name, int count) =>
        [.. Enumerable.Range(1, count).Select(i => $"Base Layer.Attack.{name}{i:D2}")];

    /// <summary>
    /// The raw maxima depend on TotalNoteCount and health on MaxHPValue, so both have to be set
    /// before this runs.
    /// </summary>
    private void ResetScore()
    {
        rawNoteMaxScore = MiniGameService.GetRawNoteMaxScore(TotalNoteCount);
        rawComboMaxScore = MiniGameService.GetRawComboMaxScore(TotalNoteCount);
        criticalCount = 0;
        attackCount = 0;
        missCount = 0;
        correctHitCount = 0;
        maxCombo = 0;
        CurrentCombo = 0;
        noteScore = 0;
        comboScore = 0;
        CurrentScore = 0;
        accumulatedHitTiming = 0;
        feverScoreMultiplier = 1;
        feverActivated = false;
        FeverValue = 0;
        HPValue = MaxHPValue;
    }

    /// <summary>
    /// Early and late count alike. With windows of 0.175 and 0.0584, a distance of 0.05 is
    /// Critical, 0.1 is Attack and 0.2 is Miss.
    /// </summary>
    private JudgeGrade JudgeTiming(float remainTime) => MathF.Abs(remainTime) is var distance && distance <= judgeValues[1]
        ? JudgeGrade.Critical : distance <= judgeValues[0] ? JudgeGrade.Attack : JudgeGrade.Miss;

    /// <summary>
    /// Compares by rank, so JudgeGrade has to keep Miss below Attack and Attack below Critical.
    /// </summary>
    private bool IsInWindow(MinigameNoteObjectData note) => JudgeTiming(note.remainTime) >= JudgeGrade.Attack;

    /// <summary>The time of a note is over. One that is held waits for its end, a flick that is held for its movement.</summary>
    private bool IsMissed(MinigameNoteObjectData note) =>
        note.remainTime < -judgeValues[0] && !(note.IsPressed && (!note.IsFlick || note.IsFlicked));

    public void EvaluateInput(bool[,] inputBits)
    {
        if (autoPlay || !IsPlaying || frontMostNoteIndex >= TotalNoteCount)
            return;
        var front = SceneNoteData[frontMostNoteIndex];
        // Too early for this note: a new touch gets at most a sound and does not use the note up.
        if (front.remainTime > judgeValues[0])
        {
            if (SoundEffectOn && (inputBits[MinigameInputHandler.Left, MinigameInputHandler.Began]
                || inputBits[MinigameInputHandler.Right, MinigameInputHandler.Began]))
                audioManager?.PlaySFXinNativeSource(MinigameSFXType.EmptyHit);
            return;
        }
        isNoteHandledInThisFrame = false;
        // An end is never judged by a touch of its own here; it is settled through its head, in
        // CloseHold or LoseHold.
        if (front.IsLongnoteEndMark)
            return;
        // HandleTapNote leaves only long notes and flicks pressed, so a pressed note that is not
        // long is a flick. A long head that is also a flick has to be flicked before it can be
        // held.
        if (!front.IsPressed)
            HandleTapNote(front, inputBits);
        else if (!front.IsLong || front.IsFlick && !front.IsFlicked)
            HandleFlickNote(front, inputBits);
        else if (front.LongNotePair != null)
            HandleHold(front, front.LongNotePair, inputBits);
    }

    private void HandleHold(MinigameNoteObjectData head, MinigameNoteObjectData end, bool[,] inputBits)
    {
        // The line's value serves as the row of inputBits, so NoteLine has to keep the order left,
        // right, both.
        var lane = (int)head.LinePosition;
        var isIn = IsInWindow(end);
        // Comes before the test for a resting finger, because Moved satisfies both and the flick
        // would otherwise never close the note.
        if (end.IsFlick && inputBits[lane, MinigameInputHandler.Moved] && isIn)
            CloseHold(head, end);
        else if (inputBits[lane, MinigameInputHandler.Stationary] || inputBits[lane, MinigameInputHandler.Moved])
            return;
        else if (end.NoteProperty == NoteProperty.LongEnd && isIn)
            CloseHold(head, end);
        else
            LoseHold(head, end);
    }

    /// <summary>What is let go or flicked in time counts to its end, or each later note would be booked in the wrong place.</summary>
    private void CloseHold(MinigameNoteObjectData head, MinigameNoteObjectData end)
    {
        // Infinity lets through each tick that is left, due or not. The ticks go first, so that
        // the index has reached the end's own place when the end is judged.
        JudgeTicks(end, float.PositiveInfinity);
        HandleJudgement(JudgeGrade.Critical, end, false);
        RemoveNoteObject(JudgeGrade.Critical, head);
    }

    /// <summary>
    /// Judges ticks up to, but not including, the end, while their remaining time is below the
    /// limit. With the index at 11, the end at 14 and a limit of 0, remaining times of -0.02, 0.1
    /// and 0.2 book only note 11.
    /// </summary>
    private void JudgeTicks(MinigameNoteObjectData end, float before)
    {
        for (var i = CurrentJudgedNoteIndex; i < end.NoteIndex && SceneNoteData[i].remainTime < before; i++)
        {
            HandleJudgement(JudgeGrade.Critical, SceneNoteData[i], false);
            RemoveNoteObject(JudgeGrade.Critical, SceneNoteData[i]);
        }
    }

    /// <summary>The player has let go of a long note: its ticks stay without a judgement, and its end counts as missed.</summary>
    private void LoseHold(MinigameNoteObjectData head, MinigameNoteObjectData end)
    {
        for (var i = CurrentJudgedNoteIndex; i < end.NoteIndex; i++)
            RemoveNoteObject(JudgeGrade.Miss, SceneNoteData[i]);
        // Jumps over the ticks, so that the miss lands in the end's own record. From 11 with the
        // end at 14, places 11 to 13 are passed over and 14 is written.
        CurrentJudgedNoteIndex = end.NoteIndex;
        HandleJudgement(JudgeGrade.Miss, end, false);
        RemoveNoteObject(JudgeGrade.Miss, head);
    }

    /// <summary>
    /// A missed head costs two misses, its own and that of its end, so health is deducted twice.
    /// </summary>
    private void Miss(MinigameNoteObjectData note)
    {
        HandleJudgement(JudgeGrade.Miss, note, false);
        if (note.IsHead && note.LongNotePair is MinigameNoteObjectData end)
            LoseHold(note, end);
        else
            RemoveNoteObject(JudgeGrade.Miss, note);
    }

    private void HandleTapNote(MinigameNoteObjectData note, bool[,] inputBits)
    {
        var lane = (int)note.LinePosition;
        // A touch on the wrong side misses the note. Notes for both sides are left out first: they
        // have no wrong side, and 1 - 2 would be an index below zero.
        if (note.LinePosition != NoteLine.Both && inputBits[1 - lane, MinigameInputHandler.Began])
        {
            Miss(note);
            isNoteHandledInThisFrame = true;
        }
        // After a miss, a touch on the right side in the same frame must not go on to hold or
        // remove the same note.
        if (isNoteHandledInThisFrame || !inputBits[lane, MinigameInputHandler.Began])
            return;
        var grade = JudgeTiming(note.remainTime);
        // A flick gets no grade for the touch; HandleFlickNote grades it at the moment of
        // movement.
        if (!note.IsFlick)
            HandleJudgement(grade, note, note.IsLong);
        if (!note.IsLong && !note.IsFlick)
        {
            RemoveNoteObject(grade, note);
            return;
        }
        // The note stays in front, and the following frames lead to HandleFlickNote or HandleHold.
        note.IsPressed = true;
        note.Instance?.PlayLongHoldAnimation();
    }

    private void HandleFlickNote(MinigameNoteObjectData note, bool[,] inputBits)
    {
        var lane = (int)note.LinePosition;
        var isFlicked = inputBits[lane, MinigameInputHandler.Moved];
        // Neither moving nor resting means that the finger has left, so the flick is lost. A
        // resting finger only keeps it waiting.
        if (!isFlicked && !inputBits[lane, MinigameInputHandler.Stationary])
        {
            Miss(note);
            return;
        }
        if (!isFlicked)
            return;
        note.IsFlicked = true;
        var grade = JudgeTiming(note.remainTime);
        HandleJudgement(grade, note, false);
        // A long head stays after its flick, because it still has to be held until its end.
        if (!note.IsLong)
            RemoveNoteObject(grade, note);
    }

    private void HandleJudgement(JudgeGrade grade, MinigameNoteObjectData note, bool isLongStart)
    {
        // A note that is already judged, or an index past the last record, changes nothing, not
        // even the gauge.
        if (note.IsHandled() || CurrentJudgedNoteIndex >= TotalNoteCount)
            return;
        // During fever StepFever drives the gauge by time instead. UpdateFeverValue caps at
        // exactly 1, which makes the equality test below reliable. Fever starts before the hit is
        // counted, so the note that fills the gauge already gets the multiplier.
        if (!feverActivated)
            FeverValue = UpdateFeverValue(FeverValue, grade);
        // Also of a fever that has just begun: its time counts from the last of the notes that filled the gauge.
        if (FeverValue == 1)
            ActivateFever(true);
        if (!note.IsTick)
            PlayCharacterAnimation(grade, note.IsHead, note.IsLongnoteEndMark);
        if (grade == JudgeGrade.Miss)
            CountMiss();
        else
            CountHit(grade, note);
        // Written after the counting, so it holds the combo including this note. The timing is in
        // milliseconds and positive when early: 0.03 seconds left gives 30.
        minigameJudgeRecords[CurrentJudgedNoteIndex] =
            new MinigameJudgeRecord(CurrentJudgedNoteIndex, note.remainTime * 1000, CurrentCombo, grade, feverActivated);
        // Listeners are told the line of the next note; after the last one this falls back to note
        // 0 to stay within the list.
        var next = CurrentJudgedNoteIndex + 1 < TotalNoteCount ? CurrentJudgedNoteIndex + 1 : 0;
        BroadcastJudgeResult?.Invoke(grade, SceneNoteData[next].LinePosition, isLongStart);
        CurrentJudgedNoteIndex++;
        BroadcastGameStateChange?.Invoke();
        note.MarkAsHandledNote();
    }

    private void CountMiss()
    {
        if (SoundEffectOn)
            audioManager?.StopSFXinNativeSource();
        CurrentCombo = 0;
        missCount++;
        HPValue -= HPDeductValue;
        if (HPValue < 1)
            HandleGameEnd(true);
    }

    private void CountHit(JudgeGrade grade, MinigameNoteObjectData note)
    {
        if (SoundEffectOn)
            PlayHit(note);
        if (grade == JudgeGrade.Critical)
        {
            criticalCount++;
            // Only a critical hit restores health, and never beyond the maximum.
            HPValue = Math.Min(MaxHPValue, HPValue + HPRestoreValue);
        }
        else
            attackCount++;
        correctHitCount++;
        // Raised before the combo score is updated, which takes the new count.
        CurrentCombo++;
        maxCombo = Math.Max(maxCombo, CurrentCombo);
        // Signed milliseconds, so early and late hits cancel out: 20 and -20 add up to 0.
        accumulatedHitTiming += note.remainTime * 1000;
        MiniGameService.UpdateNoteScore(ref noteScore, feverScoreMultiplier, grade == JudgeGrade.Critical ? 10 : AttackScoreValue);
        MiniGameService.UpdateComboScore(ref comboScore, CurrentCombo);
        CurrentScore = MiniGameService.GetCurrentScore(noteScore, noteMaxScore, rawNoteMaxScore, comboScore, comboMaxScore,
            rawComboMaxScore);
    }

    private void PlayHit(MinigameNoteObjectData note)
    {
        if (audioManager == null)
            return;
        // A tick leaves the sound that is playing alone; other hits cut it off.
        if (!note.IsTick)
            audioManager.StopSFXinNativeSource();
        // Both sides outrank the flick, so a flick on both sounds as a double hit.
        audioManager.PlaySFXinNativeSource(note.LinePosition == NoteLine.Both ? MinigameSFXType.DoubleHit
            : note.IsFlick ? MinigameSFXType.FlickHit : MinigameSFXType.SingleHit);
        if (note.IsHead || note.IsTick)
            audioManager.PlaySFXinNativeSource(MinigameSFXType.LongHit);
    }

    /// <summary>By the hits alone: what was missed or never judged has no timing.</summary>
    private float StdDev(float average, int count)
    {
        // Without hits the division below would give no number.
        if (count == 0)
            return 0;
        var sum = 0f;
        foreach (var record in minigameJudgeRecords)
            if (record is { JudgeGradeOfThisNote: > JudgeGrade.Miss })
                sum += (record.TimingError - average) * (record.TimingError - average);
        // Timings of 10 and -10 around an average of 0 give the root of 200 / 2, which is 10.
        return MathF.Sqrt(sum / count);
    }

    // Fever.

    private float UpdateFeverValue(float value, JudgeGrade grade) => grade switch
    {
        JudgeGrade.Critical => Math.Min(1, value + feverAddValueCritical / TotalNoteCount),
        JudgeGrade.Attack => Math.Min(1, value + feverAddValueAttack / TotalNoteCount),
        _ => Math.Max(0, value + feverAddValueMiss / TotalNoteCount),
    };

    private void StepFever()
    {
        var gone = CurrentTime - feverActivatedTime;
        // Three seconds into fever leave 0.7. The fade begins once more than 10 - 8 = 2 seconds
        // are gone.
        FeverValue = (feverActiveDuration - gone) / feverActiveDuration;
        UpdateFeverGauge?.Invoke(FeverValue);
        if (gone > feverActiveDuration - FeverFade)
            battleScreen?.FeverEffectFadeOut();
        // The value may have dropped just below 0 by now; during play, switching off sets it back
        // to 0.
        if (gone > feverActiveDuration)
            ActivateFever(false);
    }

    /// <summary>
    /// Switching off empties the gauge only during play; otherwise it keeps its last value.
    /// </summary>
    public void ActivateFever(bool activate)
    {
        feverScoreMultiplier = activate ? feverMultiplierValueFromExcel : 1;
        if (activate)
            feverActivatedTime = CurrentTime;
        else if (IsPlaying)
            FeverValue = 0;
        feverActivated = activate;
        BroadcastActivateFever?.Invoke(activate);
    }

    private void PlayCharacterAnimation(JudgeGrade grade, bool isLong, bool isLongEnd)
    {
        if (characterAnimator == null)
            return;
        // The order decides: a miss shows even in fever, and in fever a long note's end has no
        // movement of its own but gets an ordinary fever attack.
        if (grade == JudgeGrade.Miss)
            PlayCharacter("Base Layer.Attack.Miss");
        else if (feverActivated)
            PlayCharacter(Any(isLong ? feverCharacterLongAttackAnimation : feverCharacterAttackAnimation));
        else if (isLongEnd)
            PlayCharacter(normalCharacterLongAttackEndAnimation[longNoteAnimationIndex]);
        else if (isLong)
            PlayCharacter(normalCharacterLongAttackAnimation[
                longNoteAnimationIndex = random.Next(normalCharacterLongAttackAnimation.Length)]);
        else
            PlayCharacter(Any(normalCharacterAttackAnimation));
    }

    private string Any(string[] states) => states[random.Next(states.Length)];
}
