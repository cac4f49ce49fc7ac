using System.Numerics;

namespace Zorv.Minigames;

/// <summary>The mark of a note on the interface, and of a held one the bar to its end.</summary>
public sealed class MinigameUINoteComponent : Behaviour
{
    /// <summary>Of the bar's picture, in interface units.</summary>
    private const float BarLength = 293;
    private const int BarDepth = -1499;

    /// <summary>What lies on a hold asks for no touch.</summary>
    private const float TickSize = 0.45f;

    private Vector3 longNoteVector = Vector3.One;
    private Vector3 longNoteAngle;
    private MinigameNoteObjectData? data;

    [Bind] public Sprite SpriteObject = null!;
    [Bind] public Sprite LongNoteLine = null!;

    /// <summary>Taps on the left, the right and both, then flicks of the same lanes.</summary>
    public string[] SpriteNameArray = [];

    /// <summary>Of the bar, by lane.</summary>
    public Color[] LongNoteColorArray = [];

    public void SetTextureAndDepth(MinigameNoteObjectData note, int index)
    {
        data = note;
        var line = (int)note.LinePosition;
        var isMirrored = note.IsFlip && note.LinePosition != NoteLine.Both;
        // Both lanes have the same picture for taps and flicks in the mirrored set.
        SpriteObject.SpriteName = SpriteNameArray[note.IsFlip && note.LinePosition == NoteLine.Both ? line
            : (isMirrored ? 1 - line : line) + (note.IsFlick ? 3 : 0)];
        if (note.IsFlip)
            SpriteObject.Flip = Flip.Horizontally;
        SpriteObject.Depth = -index;
        SpriteObject.Transform.LocalScale = new Vector3(note.NoteScale * (note.IsTick ? TickSize : 1));
        LongNoteLine.SceneObject.SetActive(note.IsHead);
        if (!note.IsHead)
            return;
        longNoteVector.Y = note.NoteScale;
        LongNoteLine.Depth = BarDepth;
        LongNoteLine.Color = LongNoteColorArray[isMirrored ? 1 - line : line] with { A = LongNoteLine.Color.A };
    }

    public void SetNoteActive(bool on)
    {
        if (!on)
            Transform.Position = new Vector3(1000);
    }

    /// <summary>An end that has come leaves the bar as it was.</summary>
    protected override void LateUpdate()
    {
        if (data is not { IsNoteActive: true, IsHead: true, Instance: { IsActive: true } }
            || data.LongNotePair is not { remainTime: > 0, Instance: { IsActive: true } instance } || instance.UI == null)
            return;
        var way = instance.UI.Transform.LocalPosition;
        if (way.LengthSquared() < 1e-10f)
            return;
        way -= Transform.LocalPosition;
        longNoteVector.X = way.Length() / BarLength;
        LongNoteLine.Transform.LocalScale = longNoteVector;
        longNoteAngle.Z = MathF.Atan2(way.Y, way.X);
        LongNoteLine.Transform.LocalEuler = longNoteAngle * (180 / MathF.PI);
    }
}
