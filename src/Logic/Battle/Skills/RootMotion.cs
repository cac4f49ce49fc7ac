/*
 * Turns stored motion data into per-frame ground movement and picks the right motion for a
 * character's action. RootMotionService loads a model's table, and its Create methods build frames
 * from it, giving null for an empty table. The GetRootMotionFrame lookups later read the built
 * arrays from the character, by form or skill index. RootMotionFrame then answers how far the
 * character moves between two moments of the motion.
 */
namespace Zorv.Battles;

/// <summary>How far a motion carries its character from frame to frame.</summary>
public sealed class RootMotionFrame
{
    public RootMotionFrame(Motion? motion)
    {
        // A null motion gives an empty array, so the loop doesn't run and the motion isn't read.
        PositionDeltas = new Vec2[motion?.PositionsLength ?? 0];
        for (var i = 0; i < PositionDeltas.Length; i++)
        {
            var position = motion!.Value.Positions(i)!.Value;
            // Height is dropped: X and Z become the two ground coordinates.
            PositionDeltas[i] = new Vec2(position.X, position.Z);
            // The sum is signed, so steps backward along Z lower it.
            PositionMagnitudeForward += position.Z;
        }
    }

    public float PositionMagnitudeForward { get; }
    public Vec2[] PositionDeltas { get; }
    public int Duration => PositionDeltas.Length;

    /// <summary>Between two fractional frames; past the end nothing moves.</summary>
    public Vec2 GetPositionDeltaInFrame(float previousFrame, float currentFrame)
    {
        var last = Duration - 1;
        if (last < 0)
            return Vec2.Zero;
        // Sums whole frames, then corrects both ends. From 1.5 to 3.25 in a long motion, frames 1
        // and 2 are added, then a quarter of frame 3, and half of frame 1 is taken off again.
        var from = Math.Clamp(Truncate.ToInt32(MathF.Floor(previousFrame)), 0, last);
        // Beyond the last index the end is held there, and its weight below becomes 0: with 4
        // deltas and frame 5, the sum runs over deltas 0 to 2.
        var to = last < currentFrame ? last : Math.Max(0, Truncate.ToInt32(MathF.Floor(currentFrame)));
        var sum = Vec2.Zero;
        for (var i = from; i < to; i++)
            sum += PositionDeltas[i];
        sum += PositionDeltas[to] * (MathF.Min(last, currentFrame) - to);
        return sum - PositionDeltas[from] * (previousFrame - from);
    }
}

/// <summary>
/// One form's motions; each stays null when the table has none for it.
/// </summary>
public sealed class CharacterFormRootMotion
{
    public RootMotionFrame? PublicSkill { get; init; }
    public RootMotionFrame? MoveEndNormal { get; init; }
    public RootMotionFrame? MoveEndStand { get; init; }
    public RootMotionFrame? MoveEndKneel { get; init; }
}

public static class RootMotionService
{
    /// <summary>Empty when the model has no such file, or a damaged one.</summary>
    public static RootMotionFlat GetRootMotionFlat(string modelTemplateName)
    {
        try
        {
            // A missing file gives the default table without a warning; only read and parse errors
            // are logged, and other exceptions pass through.
            return TableService.LoadBytes("RawData/RootMotion/" + modelTemplateName, ".bytes") is byte[] bytes
                ? DataManager.ParseFlatData<RootMotionFlat>(bytes) : default;
        }
        catch (Exception error) when (error is IOException or DataException)
        {
            Log.Warning($"The root motion of {modelTemplateName} can't be read: {error.Message}");
            return default;
        }
    }

    /// <summary>
    /// Keeps a missing motion null, where the constructor alone would make a motion of zero length.
    /// </summary>
    private static RootMotionFrame? Frame(Motion? motion) => motion == null ? null : new RootMotionFrame(motion);

    /// <summary>
    /// A null form still gets an entry, with its motions null, so the array index remains the form
    /// index that the lookups use.
    /// </summary>
    public static CharacterFormRootMotion[]? CreateCharacterFormRootMotions(RootMotionFlat table) =>
        table.IsEmpty || table.FormsLength == 0 ? null
        : [.. Enumerable.Range(0, table.FormsLength).Select(i => table.Forms(i)).Select(form => new CharacterFormRootMotion
        {
            MoveEndNormal = Frame(form?.MoveEnd?.Normal),
            MoveEndStand = Frame(form?.MoveEnd?.Stand),
            MoveEndKneel = Frame(form?.MoveEnd?.Kneel),
            PublicSkill = Frame(form?.PublicSkill),
        })];

    /// <summary>
    /// Calls the constructor directly, so a missing motion becomes an empty one and the later
    /// skills keep their index.
    /// </summary>
    public static RootMotionFrame[]? CreateExSkillRootMotion(RootMotionFlat table) => table.IsEmpty || table.ExSkillsLength == 0 ? null
        : [.. Enumerable.Range(0, table.ExSkillsLength).Select(i => new RootMotionFrame(table.ExSkills(i)))];

    public static RootMotionFrame? CreateMoveLeftRootMotion(RootMotionFlat table) => table.IsEmpty ? null : Frame(table.MoveLeft);

    public static RootMotionFrame? CreateMoveRightRootMotion(RootMotionFlat table) => table.IsEmpty ? null : Frame(table.MoveRight);

    /// <summary>The end of a move into cover.</summary>
    public static RootMotionFrame? GetRootMotionFrame(Character character, CoverMotionType coverMotion, bool isFormConversed)
    {
        // Index 0 is the normal form and 1 the converted one; a missing array or form gives null.
        if (character.FormRootMotions?.ElementAtOrDefault(isFormConversed ? 1 : 0) is not CharacterFormRootMotion form)
            return null;
        return coverMotion switch
        {
            CoverMotionType.Kneel => form.MoveEndKneel,
            CoverMotionType.All when form.MoveEndStand is { Duration: > 0 } stand => stand,
            _ => form.MoveEndNormal,
        };
    }

    /// <summary>
    /// The distance from the first behavior of a range becomes the index, so UseExSkill01 reads
    /// entry 0. For public skills that index picks the form, not a skill within it.
    /// </summary>
    public static RootMotionFrame? GetRootMotionFrame(Character character, BehaviorType behavior) => behavior switch
    {
        >= BehaviorType.UseExSkill01 and <= BehaviorType.UseExSkill10 =>
            GetExSkillRootMotionFrame(character, behavior - BehaviorType.UseExSkill01),
        >= BehaviorType.UsePublicSkill01 and <= BehaviorType.UsePublicSkill10 =>
            GetPublicSkillRootMotionFrame(character, behavior - BehaviorType.UsePublicSkill01),
        _ => null,
    };

    public static RootMotionFrame? GetExSkillRootMotionFrame(Character character, int index) =>
        character.ExSkillRootMotions?.ElementAtOrDefault(index);

    public static RootMotionFrame? GetPublicSkillRootMotionFrame(Character character, int formIndex) =>
        character.FormRootMotions?.ElementAtOrDefault(formIndex)?.PublicSkill;
}
