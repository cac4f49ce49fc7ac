/*
 * Turns chart entries into records, lends those records a figure while they are near, and settles
 * the note in front. GenerateNoteData builds the records; MoveObject then places them from
 * frontMostNoteIndex on and lets BringIn fetch figures for those that come into sight. After that
 * it deals with the front note alone: as a running hold, by autoplay, or as a miss.
 * RemoveNoteObject gives figures back and raises frontMostNoteIndex, which is what gives the next
 * note its turn.
 */
namespace Zorv.Minigames;

// The notes of the song: from the chart into play, along the stage, and back into their pools.
public sealed partial class MinigameRhythmLogicManager
{
    /// <summary>Units before the judgement point at which a note comes into play.</summary>
    private const float SightLine = 14.5f;

    /// <summary>
    /// Place in SceneNoteData of the note whose turn it is; MoveObject neither moves nor settles
    /// the records before it.
    /// </summary>
    private int frontMostNoteIndex;

    public MinigameNoteObjectData[] SceneNoteData { get; private set; } = [];

    public int TotalNoteCount { get; private set; }

    /// <summary>-1 before the first.</summary>
    public int CurrentGeneratedNoteIndex { get; private set; } = -1;

    /// <summary>Figures that the stage's script sends: each takes the place of the next note.</summary>
    public Queue<MinigameNoteObject> AdditionalNoteQueue { get; } = [];

    /// <summary>From which each figure makes its own.</summary>
    public MinigameUINoteComponent? NoteMark { get; private set; }

    /// <summary>All marks that figures have made; they go with the song.</summary>
    public List<MinigameUINoteComponent> UINoteObjectList { get; } = [];

    public MiniGameNotePool LongNoteEndNotePool { get; } = new();
    public MiniGameNotePool LeftNotePool { get; } = new();
    public MiniGameNotePool RightNotePool { get; } = new();
    public MiniGameNotePool BothNotePool { get; } = new();

    /// <summary>New records from the chart; figures of the last try go back to their pools.</summary>
    public void GenerateNoteData()
    {
        // Comes before the records are replaced: only the old record knows its figure, and PoolOf
        // needs its line and kind to find the right pool.
        foreach (var note in SceneNoteData)
            ReturnObject(note);
        ForgetGuests();
        SceneNoteData = [.. Chart.NoteList.Select(ToRecord)];
        TotalNoteCount = SceneNoteData.Length;
        MinigameNoteObjectData? head = null;
        foreach (var note in SceneNoteData)
        {
            // Whatever lies between a head and its end is a tick. With a head at 4 and an end at
            // 7, notes 5 and 6 become ticks, and 4 gets 7 as its LongNotePair.
            note.IsTick = head != null && !note.IsLongnoteEndMark;
            if (!note.IsLong)
                continue;
            if (!note.IsLongnoteEndMark)
            {
                // A second head inside an open hold doesn't replace the first; it stays a tick of
                // it.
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

    private void ForgetGuests()
    {
        while (AdditionalNoteQueue.TryDequeue(out var guest))
            if (guest != null)
                Destroy(guest.SceneObject);
    }

    private MinigameNoteObjectData ToRecord(MinigameNoteData entry, int index)
    {
        var isLong = entry.Type != NoteType.Normal;
        var line = (int)entry.LinePosition;
        var note = new MinigameNoteObjectData { remainTime = 100 };
        // The chart counts in beats, the record in seconds: at 120 beats a minute, position 8 is 8
        // / 2 = 4 seconds.
        note.Initialize(index, JudgeTargetObject3DPosition, entry.TimePosition / (MusicBPM / 60), entry.LinePosition, entry.Property,
            isLong, isLong && entry.Property != NoteProperty.Normal);
        // Names for flicks stand three places after the plain ones of the same line. IsFlick is
        // known only once Initialize has run.
        note.Set2DUINoteInfo(uiNoteNameArray.ElementAtOrDefault(line + (note.IsFlick ? 3 : 0)) ?? "",
            longNoteColorArray.ElementAtOrDefault(line), NoteScaleValue, isUINoteFlip);
        return note;
    }

    private void MoveObject()
    {
        CurrentTime = GetCurrentMusicTime() + musicOffset;
        var target = JudgeTargetObject3DPosition.Z;
        for (var i = frontMostNoteIndex; i < SceneNoteData.Length; i++)
        {
            var note = SceneNoteData[i];
            note.remainTime = note.realTimePosition - CurrentTime;
            // With a speed of 10, a note 1.2 seconds away stands 12 units before the target,
            // inside SightLine; at 1.45 seconds it is exactly on the edge and still waits.
            note.Position.Z = target + note.remainTime * GlobalSpeed;
            if (note.Position.Z < target + SightLine && !note.IsNoteActive)
                BringIn(note);
        }
        if (frontMostNoteIndex >= SceneNoteData.Length)
            return;
        var front = SceneNoteData[frontMostNoteIndex];
        if (front is { IsLong: true, IsPressed: true, LongNotePair: MinigameNoteObjectData end })
            HoldOn(front, end);
        else if (autoPlay)
            PlayByItself(front);
        else if (IsMissed(front))
            Miss(front);
    }

    private void BringIn(MinigameNoteObjectData note)
    {
        note.IsNoteActive = true;
        GetNoteObject(note, note.NoteIndex);
        CurrentGeneratedNoteIndex = note.NoteIndex;
        BroadcastNoteGenerated?.Invoke();
        // The end comes in with its head, without an event of its own, and
        // CurrentGeneratedNoteIndex stays at the head. Marking the end active keeps MoveObject
        // from bringing it in again.
        if (!note.IsHead || note.LongNotePair is not { IsNoteActive: false } end)
            return;
        // The bar needs both of its ends.
        end.IsNoteActive = true;
        // The loop in MoveObject reaches the end only after its head, so its time and place are
        // still old here and must be set before its figure is.
        end.remainTime = end.realTimePosition - CurrentTime;
        end.Position.Z = JudgeTargetObject3DPosition.Z + end.remainTime * GlobalSpeed;
        GetNoteObject(end, end.NoteIndex);
    }

    private void HoldOn(MinigameNoteObjectData head, MinigameNoteObjectData end)
    {
        // The loop has just moved the head past the target; this pins it there while it is held.
        head.Position = JudgeTargetObject3DPosition;
        // All that one long frame has passed, or later notes would be booked in the wrong places.
        JudgeTicks(end, 0);
        if (end.remainTime >= 0)
            return;
        // A plain end closes by itself once its time has passed. A flick end needs the player, so
        // the hold stays open until the flick comes or IsMissed gives it up.
        if (autoPlay || !end.IsFlick)
            CloseHold(head, end);
        else if (IsMissed(end))
            LoseHold(head, end);
    }

    private void PlayByItself(MinigameNoteObjectData note)
    {
        if (note.remainTime >= 0)
            return;
        HandleJudgement(JudgeGrade.Critical, note, note.IsLong);
        if (!note.IsHead)
        {
            RemoveNoteObject(JudgeGrade.Critical, note);
            return;
        }
        // A head stays in front instead of being removed; being pressed, it goes to HoldOn from
        // the next step on.
        note.IsPressed = true;
        note.Instance?.PlayLongHoldAnimation();
    }

    /// <summary>
    /// Asked both when a figure is fetched and when it goes back, so a record's line and kind must
    /// not change in between, or the figure ends up in a foreign pool.
    /// </summary>
    private MiniGameNotePool PoolOf(MinigameNoteObjectData note) => note.IsLongnoteEndMark || note.IsTick ? LongNoteEndNotePool
        : note.LinePosition switch
        {
            NoteLine.Left => LeftNotePool,
            NoteLine.Right => RightNotePool,
            _ => BothNotePool,
        };

    /// <summary>Null when the figure couldn't be loaded: the note counts all the same.</summary>
    public MinigameNoteObject? GetNoteObject(MinigameNoteObjectData data, int index)
    {
        // Guests go first, whatever the line or kind of the note; an end that comes in with its
        // head can use one up too.
        if (!AdditionalNoteQueue.TryDequeue(out var figure))
            figure = PoolOf(data).GetObject();
        if (figure == null)
            return null;
        figure.SceneObject.SetActive(true);
        MiniGameNotePool.Rest(figure, false);
        // Record and figure point at each other until ReturnObject cuts both links.
        data.Instance = figure;
        data.NoteScale = NoteScaleValue;
        figure.Data = data;
        figure.IsActive = true;
        figure.Initialize(index);
        return figure;
    }

    /// <summary>The note, and with a head its end.</summary>
    private void RemoveNoteObject(JudgeGrade grade, MinigameNoteObjectData note)
    {
        // GenerateNoteData gives a LongNotePair to heads only, so this runs once for a single note
        // and twice for a hold.
        for (var at = note; at != null; at = at.LongNotePair)
        {
            // Has to precede ReturnObject, which clears Instance. A note without a figure shows no
            // hit.
            if (at.Instance is { IsAdditionalEnemy: false } && !at.IsLongnoteEndMark && !at.IsTick)
                ShowHit(grade, at);
            ReturnObject(at);
            // Ticks don't move the front, since their head still holds it. Removing head 4 with
            // end 7 raises it to 5 and then to 8, past the ticks between; Max keeps it from going
            // back.
            if (!at.IsTick)
                frontMostNoteIndex = Math.Max(frontMostNoteIndex, at.NoteIndex + 1);
        }
    }

    private void ReturnObject(MinigameNoteObjectData note)
    {
        var figure = note.Instance;
        note.Instance = null;
        if (figure == null)
            return;
        figure.Data = null;
        figure.IsActive = false;
        // Guests were never taken from a pool, so they are destroyed instead of being added to
        // one.
        if (figure.IsAdditionalEnemy)
        {
            figure.SendUINoteAway();
            Destroy(figure.SceneObject);
        }
        else
            PoolOf(note).AddObject(figure);
    }

    private void ShowHit(JudgeGrade grade, MinigameNoteObjectData note)
    {
        // Left and right swap for a flipped note: a left note that isn't flipped and a flipped one
        // on the right both get the left particle. The choice is stored even for a miss, which
        // only isn't played.
        SweeperParticle = note.LinePosition == NoteLine.Both ? SweeperParticleBoth
            : note.LinePosition == NoteLine.Left != note.IsFlip ? SweeperParticleLeft : SweeperParticleRight;
        if (grade == JudgeGrade.Miss)
            return;
        if (feverActivated && SweeperParticleFever != null)
            SweeperParticle = SweeperParticleFever;
        if (SweeperParticle != null)
            SweeperParticle.Play();
    }
}
