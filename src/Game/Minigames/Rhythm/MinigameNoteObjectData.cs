using System.Numerics;

namespace Zorv.Minigames;

/// <summary>One note of the song that is played, and what became of it so far.</summary>
public sealed class MinigameNoteObjectData
{
    private bool isHandled;

    /// <summary>The figure that shows it, while it is on its way.</summary>
    public MinigameNoteObject? Instance;

    /// <summary>Of a long note's head: its end.</summary>
    public MinigameNoteObjectData? LongNotePair;

    /// <summary>Only z changes while the song runs.</summary>
    public Vector3 Position;
    public NoteLine LinePosition;
    public NoteProperty NoteProperty;

    /// <summary>Head, tick or end.</summary>
    public bool IsLong;
    public bool IsTick;

    /// <summary>A long note's head, or a flick, was touched and is held.</summary>
    public bool IsPressed;
    public bool IsFlicked;
    public bool IsLongnoteEndMark;

    /// <summary>Seconds of music time at which it is due.</summary>
    public float realTimePosition;

    /// <summary>Seconds until then, as the last frame found them.</summary>
    public float remainTime;

    /// <summary>The note was brought into play.</summary>
    public bool IsNoteActive;
    public int NoteIndex;
    public string NoteSpriteName = "";

    /// <summary>The mirrored colour set.</summary>
    public bool IsFlip;
    public Color LongNoteColor;
    public float NoteScale = 1;

    public bool IsFlick => NoteProperty == NoteProperty.Flick;

    public bool IsHead => IsLong && !IsLongnoteEndMark && !IsTick;

    public void Initialize(int noteIndex, Vector3 position, float time, NoteLine line, NoteProperty property, bool isLong, bool isLongEnd)
    {
        NoteIndex = noteIndex;
        Position = position;
        realTimePosition = time;
        LinePosition = line;
        NoteProperty = property;
        IsLong = isLong;
        IsLongnoteEndMark = isLongEnd;
        IsNoteActive = false;
        IsTick = false;
    }

    public void Set2DUINoteInfo(string spriteName, Color longNoteColor, float noteScale, bool isFlip)
    {
        NoteSpriteName = spriteName;
        LongNoteColor = longNoteColor;
        NoteScale = noteScale;
        IsFlip = isFlip;
    }

    /// <summary>No note is judged twice.</summary>
    public void MarkAsHandledNote() => isHandled = true;

    public bool IsHandled() => isHandled;
}
