namespace Zorv.Minigames;

/// <summary>Holds the foremost note against the player's touches and the time: what is hit, what is held, and what is missed.</summary>
public sealed class MinigameRhythmJudge(MinigameRhythmLogicManager game)
{
    /// <summary>Seconds on either side of a note for the good and the best grade.</summary>
    private float attackWindow = 0.175f, criticalWindow = 0.0584f;

    private MinigameRhythmNotes Notes => game.Notes;

    public void SetWindows(float attack, float critical)
    {
        attackWindow = attack;
        criticalWindow = critical;
    }

    private JudgeGrade JudgeTiming(float remainTime) => MathF.Abs(remainTime) is var distance && distance <= criticalWindow
        ? JudgeGrade.Critical : distance <= attackWindow ? JudgeGrade.Attack : JudgeGrade.Miss;

    private bool IsInWindow(MinigameNoteObjectData note) => JudgeTiming(note.remainTime) >= JudgeGrade.Attack;

    /// <summary>The time of a note is over. One that is held waits for its end, a flick that is held for its movement.</summary>
    private bool IsMissed(MinigameNoteObjectData note) =>
        note.remainTime < -attackWindow && !(note.IsPressed && (!note.IsFlick || note.IsFlicked));

    // By the time.

    /// <summary>Once a frame, after the notes have moved.</summary>
    public void Step()
    {
        if (Notes.FrontMost is not MinigameNoteObjectData front)
            return;
        if (front is { IsLong: true, IsPressed: true, LongNotePair: MinigameNoteObjectData end })
            HoldOn(front, end);
        else if (game.Setting.AutoPlay)
            PlayByItself(front);
        else if (IsMissed(front))
            Miss(front);
    }

    private void HoldOn(MinigameNoteObjectData head, MinigameNoteObjectData end)
    {
        head.Position = game.Stage.JudgeTargetObject3DPosition;
        // All that one long frame has passed, or later notes would be booked in the wrong places.
        JudgeTicks(end, 0);
        if (end.remainTime >= 0)
            return;
        if (game.Setting.AutoPlay || !end.IsFlick)
            CloseHold(head, end);
        else if (IsMissed(end))
            LoseHold(head, end);
    }

    private void PlayByItself(MinigameNoteObjectData note)
    {
        if (note.remainTime >= 0)
            return;
        game.HandleJudgement(JudgeGrade.Critical, note, note.IsLong);
        if (note.IsHead)
            Hold(note);
        else
            Notes.Remove(JudgeGrade.Critical, note);
    }

    private static void Hold(MinigameNoteObjectData note)
    {
        note.IsPressed = true;
        note.Instance?.PlayLongHoldAnimation();
    }

    // By the hands.

    public void EvaluateInput(bool[,] inputBits)
    {
        if (game.Setting.AutoPlay || !game.IsPlaying || Notes.FrontMost is not MinigameNoteObjectData front)
            return;
        if (front.remainTime > attackWindow)
        {
            if (inputBits[MinigameInputHandler.Left, MinigameInputHandler.Began]
                || inputBits[MinigameInputHandler.Right, MinigameInputHandler.Began])
                game.PlayEmptyHit();
            return;
        }
        if (front.IsLongnoteEndMark)
            return;
        if (!front.IsPressed)
            HandleTapNote(front, inputBits);
        else if (!front.IsLong || front.IsFlick && !front.IsFlicked)
            HandleFlickNote(front, inputBits);
        else if (front.LongNotePair != null)
            HandleHold(front, front.LongNotePair, inputBits);
    }

    private void HandleTapNote(MinigameNoteObjectData note, bool[,] inputBits)
    {
        var lane = (int)note.LinePosition;
        if (note.LinePosition != NoteLine.Both && inputBits[1 - lane, MinigameInputHandler.Began])
        {
            Miss(note);
            return;
        }
        if (!inputBits[lane, MinigameInputHandler.Began])
            return;
        var grade = JudgeTiming(note.remainTime);
        if (!note.IsFlick)
            game.HandleJudgement(grade, note, note.IsLong);
        if (note.IsLong || note.IsFlick)
            Hold(note);
        else
            Notes.Remove(grade, note);
    }

    private void HandleFlickNote(MinigameNoteObjectData note, bool[,] inputBits)
    {
        var lane = (int)note.LinePosition;
        var isFlicked = inputBits[lane, MinigameInputHandler.Moved];
        if (!isFlicked && !inputBits[lane, MinigameInputHandler.Stationary])
        {
            Miss(note);
            return;
        }
        if (!isFlicked)
            return;
        note.IsFlicked = true;
        var grade = JudgeTiming(note.remainTime);
        game.HandleJudgement(grade, note, false);
        if (!note.IsLong)
            Notes.Remove(grade, note);
    }

    private void HandleHold(MinigameNoteObjectData head, MinigameNoteObjectData end, bool[,] inputBits)
    {
        var lane = (int)head.LinePosition;
        var isIn = IsInWindow(end);
        if (end.IsFlick && inputBits[lane, MinigameInputHandler.Moved] && isIn)
            CloseHold(head, end);
        else if (inputBits[lane, MinigameInputHandler.Stationary] || inputBits[lane, MinigameInputHandler.Moved])
            return;
        else if (end.NoteProperty == NoteProperty.LongEnd && isIn)
            CloseHold(head, end);
        else
            LoseHold(head, end);
    }

    // How a note ends.

    /// <summary>What is let go or flicked in time counts to its end, or each later note would be booked in the wrong place.</summary>
    private void CloseHold(MinigameNoteObjectData head, MinigameNoteObjectData end)
    {
        JudgeTicks(end, float.PositiveInfinity);
        game.HandleJudgement(JudgeGrade.Critical, end, false);
        Notes.Remove(JudgeGrade.Critical, head);
    }

    private void JudgeTicks(MinigameNoteObjectData end, float before)
    {
        for (var i = game.CurrentJudgedNoteIndex; i < end.NoteIndex && Notes.SceneNoteData[i].remainTime < before; i++)
        {
            game.HandleJudgement(JudgeGrade.Critical, Notes.SceneNoteData[i], false);
            Notes.Remove(JudgeGrade.Critical, Notes.SceneNoteData[i]);
        }
    }

    /// <summary>The player has let go of a long note: its ticks stay without a judgement, and its end counts as missed.</summary>
    private void LoseHold(MinigameNoteObjectData head, MinigameNoteObjectData end)
    {
        for (var i = game.CurrentJudgedNoteIndex; i < end.NoteIndex; i++)
            Notes.Remove(JudgeGrade.Miss, Notes.SceneNoteData[i]);
        game.CurrentJudgedNoteIndex = end.NoteIndex;
        game.HandleJudgement(JudgeGrade.Miss, end, false);
        Notes.Remove(JudgeGrade.Miss, head);
    }

    private void Miss(MinigameNoteObjectData note)
    {
        game.HandleJudgement(JudgeGrade.Miss, note, false);
        if (note.IsHead && note.LongNotePair is MinigameNoteObjectData end)
            LoseHold(note, end);
        else
            Notes.Remove(JudgeGrade.Miss, note);
    }
}
