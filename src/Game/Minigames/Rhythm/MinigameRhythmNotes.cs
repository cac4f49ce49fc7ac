namespace Zorv.Minigames;

/// <summary>The notes of one try: from the chart into sight, along the stage, and off it.</summary>
public sealed class MinigameRhythmNotes(MinigameRhythmLogicManager game)
{
    /// <summary>Units before the judgement point at which a note comes into play.</summary>
    private const float SightLine = 14.5f;

    private int frontMostNoteIndex;

    public MinigameNoteObjectData[] SceneNoteData { get; private set; } = [];

    public int TotalNoteCount => SceneNoteData.Length;

    /// <summary>-1 before the first.</summary>
    public int CurrentGeneratedNoteIndex { get; private set; } = -1;

    /// <summary>The one that hands can reach.</summary>
    public MinigameNoteObjectData? FrontMost => frontMostNoteIndex < SceneNoteData.Length ? SceneNoteData[frontMostNoteIndex] : null;

    /// <summary>New records from the chart; figures of the last try go back to their pools.</summary>
    public void GenerateNoteData(MinigameBeatmapData chart)
    {
        foreach (var note in SceneNoteData)
            game.Stage.ReturnObject(note);
        game.Stage.ForgetGuests();
        frontMostNoteIndex = 0;
        CurrentGeneratedNoteIndex = -1;
        SceneNoteData = [.. chart.NoteList.Select(ToRecord)];
        MinigameNoteObjectData? head = null;
        foreach (var note in SceneNoteData)
        {
            note.IsTick = head != null && !note.IsLongnoteEndMark;
            if (!note.IsLong)
                continue;
            if (!note.IsLongnoteEndMark)
            {
                head ??= note;
                continue;
            }
            head?.LongNotePair = note;
            head = null;
        }
        // One that never closes would hold all that follows.
        for (var i = head?.NoteIndex ?? TotalNoteCount; i < TotalNoteCount; i++)
        {
            SceneNoteData[i].IsLong = false;
            SceneNoteData[i].IsTick = false;
        }
    }

    private MinigameNoteObjectData ToRecord(MinigameNoteData entry, int index)
    {
        var isLong = entry.Type != NoteType.Normal;
        var note = new MinigameNoteObjectData { remainTime = 100 };
        note.Initialize(index, game.Stage.JudgeTargetObject3DPosition, entry.TimePosition / (game.Setting.MusicBPM / 60), entry.LinePosition,
            entry.Property, isLong, isLong && entry.Property != NoteProperty.Normal);
        game.Stage.Paint(note);
        return note;
    }

    public void Move(float time, float speed)
    {
        var target = game.Stage.JudgeTargetObject3DPosition.Z;
        for (var i = frontMostNoteIndex; i < SceneNoteData.Length; i++)
        {
            var note = SceneNoteData[i];
            Place(note);
            if (note.Position.Z < target + SightLine && !note.IsNoteActive)
                BringIn(note);
        }

        void Place(MinigameNoteObjectData note)
        {
            note.remainTime = note.realTimePosition - time;
            note.Position.Z = target + note.remainTime * speed;
        }

        void BringIn(MinigameNoteObjectData note)
        {
            note.IsNoteActive = true;
            game.Stage.GetNoteObject(note, note.NoteIndex);
            CurrentGeneratedNoteIndex = note.NoteIndex;
            game.OnNoteGenerated();
            if (!note.IsHead || note.LongNotePair is not { IsNoteActive: false } end)
                return;
            // The bar needs both of its ends.
            end.IsNoteActive = true;
            Place(end);
            game.Stage.GetNoteObject(end, end.NoteIndex);
        }
    }

    /// <summary>The note, and with a head its end.</summary>
    public void Remove(JudgeGrade grade, MinigameNoteObjectData note)
    {
        for (var at = note; at != null; at = at.LongNotePair)
        {
            if (at.Instance is { IsAdditionalEnemy: false } && !at.IsLongnoteEndMark && !at.IsTick)
                game.Stage.ShowHit(grade, at, game.Score.IsFever);
            game.Stage.ReturnObject(at);
            if (!at.IsTick)
                frontMostNoteIndex = Math.Max(frontMostNoteIndex, at.NoteIndex + 1);
        }
    }

    /// <summary>The song is over: what was still on its way leaves no mark on the screen.</summary>
    public void SendAway()
    {
        foreach (var note in SceneNoteData)
        {
            if (note.Instance == null)
                continue;
            note.Instance.SendUINoteAway();
            note.remainTime = 100;
        }
    }
}
