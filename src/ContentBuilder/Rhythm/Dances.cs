/*
 * Defines the dance of the singer and the walk of the notes, and writes them as clips with an
 * animator each. Poses are variations of one stance; Hit, Hold and Sway turn them into movements,
 * functions of a time t that runs from 0 to 1 over the clip. Write samples each movement into a
 * clip and makes a state for it, with the first movement of a list as the one to return to. The
 * pose tables are read while Singer is initialised, so they must stand above it.
 */
using System.Numerics;
using Zorv.Engine;

namespace Zorv.ContentBuilder;

/// <summary>
/// How the singer moves to a song, a movement for each hit, and how those walk that she sings at. Everything fits into two beats.
/// </summary>
public static class Dances
{
    /// <summary>Two steps at 180 beats a minute; the game slows them to the song.</summary>
    private const float TwoBeats = 2 / 3f;

    /// <summary>The microphone is where her right hand is.</summary>
    private static readonly Pose stand = new()
    {
        Armed = 0,
        Spine = new(-2, 6, 0),
        Head = new(-4, -2, 3),
        FootR = new(0.03f, 0, -0.02f),
        FootL = new(-0.03f, 0, 0.03f),
        HandR = new(0.055f, 0.03f, 0.15f),
        HandL = new(-0.2f, -0.16f, 0.06f),
    };

    /// <summary>
    /// The order matters: the index gives the number in the state's name, and Singer also picks
    /// entries 0, 1 and 3 for the ends of held notes and for the victory.
    /// </summary>
    private static readonly Pose[] hits =
    [
        // Points ahead, throws her arm up, to her side, steps forward, swings round.
        stand with { HandL = new(-0.12f, 0.02f, 0.25f), Spine = new(6, 20, 0), Head = new(-2, -16, 0), Hair = 6 },
        stand with { HandL = new(-0.2f, 0.26f, 0.04f), Spine = new(-6, 4, 5), Head = new(-12, 0, 6), Hip = new(0, 0.02f, 0), Hair = -8 },
        stand with { HandL = new(-0.3f, 0.02f, 0.03f), Spine = new(0, -14, -7), Head = new(0, 12, -6), Hip = new(0.03f, -0.01f, 0) },
        stand with { HandL = new(-0.16f, -0.06f, 0.2f), Hip = new(0, -0.05f, 0.05f), FootL = new(-0.03f, 0, 0.14f), Spine = new(12, 8, 0),
            ToeR = 24 },
        stand with { HipTurn = new(0, 34, 0), HandL = new(-0.28f, -0.02f, 0.08f), Spine = new(2, 20, 6), Hair = 10 },
    ];

    /// <summary>
    /// The same hits in a jump: hip and feet rise by nearly the same amount, so the figure leaves
    /// the ground while arms and spine keep their pose. Hair is shifted, not replaced: 6 becomes
    /// -6.
    /// </summary>
    private static readonly Pose[] feverHits =
    [
        .. hits.Select(static pose => pose with
        {
            Hip = pose.Hip + new Vector3(0, 0.1f, 0),
            FootR = pose.FootR + new Vector3(0, 0.09f, -0.05f),
            FootL = pose.FootL + new Vector3(0, 0.07f, 0.02f),
            ToeR = 30,
            ToeL = 24,
            Hair = pose.Hair - 12,
        }),
    ];

    /// <summary>
    /// The first two serve normal and fever notes, the third only fever.
    /// </summary>
    private static readonly Pose[] holds =
    [
        stand with { HandL = new(-0.27f, 0.14f, 0.1f), Spine = new(-9, 8, 3), Head = new(-14, 0, 5) },
        stand with { HandL = new(-0.1f, -0.1f, 0.2f), Spine = new(10, -6, 0), Head = new(8, 6, 0), Hip = new(0, -0.04f, 0) },
        stand with { HandL = new(-0.24f, 0.24f, 0.06f), Spine = new(-12, 12, 6), Head = new(-16, -4, 8), Hip = new(0, 0.05f, 0), ToeR = 20,
            ToeL = 20 },
    ];

    /// <summary>
    /// Both hands hang here, so the microphone comes down from her mouth; the bow below leaves the
    /// right hand as it is in the stance.
    /// </summary>
    private static readonly Pose slump = stand with
    {
        Spine = new(26, 0, 3),
        Head = new(24, 0, 5),
        HandR = new(0.18f, -0.24f, 0.06f),
        HandL = new(-0.18f, -0.24f, 0.06f),
        Hip = new(0, -0.03f, -0.02f),
    };

    private static readonly Pose bow = stand with { Spine = new(38, 0, 0), Head = new(10, 0, 0), HandL = new(-0.26f, -0.06f, 0.02f) };

    /// <summary>
    /// The sines are back at their start when t reaches 1, so a loop closes smoothly. At t 0.25 the
    /// hip is fully to one side, at 0.75 to the other. The absolute value makes it dip both times,
    /// once per half of the loop.
    /// </summary>
    private static Pose Sway(Pose pose, float t, float width = 0.02f) => pose with
    {
        Hip = pose.Hip + new Vector3(width * MathF.Sin(t * MathF.Tau), -0.012f * MathF.Abs(MathF.Sin(t * MathF.Tau)), 0),
        Spine = pose.Spine + new Vector3(0, 0, -4 * MathF.Sin(t * MathF.Tau)),
        Head = pose.Head + new Vector3(0, 0, 5 * MathF.Sin(t * MathF.Tau)),
        Hair = pose.Hair + 4 * MathF.Sin(t * MathF.Tau * 2),
    };

    /// <summary>
    /// Strikes fast and leaves slowly: the pose is reached after 0.24 × 0.42 = 0.1 s, kept until
    /// 0.21 s, then eased back into the stance by the end.
    /// </summary>
    private static Movement Hit(string name, Pose pose) => new(name, 0.42f, false,
        t => Poses.Between(t, (0, stand), (0.24f, pose), (0.5f, pose), (1, stand)));

    /// <summary>
    /// Starts in the pose at once and, as a loop, gets no way out from Write; it goes on until
    /// another state is set.
    /// </summary>
    private static Movement Hold(string name, Pose pose) => new(name, 1.1f, true, t => Sway(pose, t, 0.03f));

    /// <summary>
    /// InitialReady must stay first, since Write sends ended movements back to entry 0. The ends of
    /// held notes pass through hits[i * 3], which is the first hit for 01 and the fourth for 02.
    /// </summary>
    public static readonly Movement[] Singer =
    [
        new("InitialReady", 1.1f, true, static t => Sway(stand, t)),
        .. hits.Select(static (pose, i) => Hit($"Attack.NormalAttack{i + 1:D2}", pose)),
        .. holds.Take(2).Select(static (pose, i) => Hold($"Attack.NormalAttackLong{i + 1:D2}", pose)),
        .. holds.Take(2).Select(static (pose, i) => new Movement($"Attack.NormalAttackLong{i + 1:D2}_End", 0.4f, false,
            t => Poses.Between(t, (0, pose), (0.3f, hits[i * 3]), (1, stand)))),
        .. feverHits.Select(static (pose, i) => Hit($"Attack.FeverAttack{i + 1:D2}", pose)),
        .. holds.Select(static (pose, i) => Hold($"Attack.FeverAttackLong{i + 1:D2}", pose)),
        new("Attack.Miss", 0.5f, false,
            static t => Poses.Between(t, (0, stand), (0.3f, slump with { Spine = new(12, -16, 8), Head = new(10, 14, 10) }), (1, stand))),
        new("MinigameVictory", 2.4f, false,
            static t => Poses.Between(t, (0, stand), (0.14f, feverHits[1]), (0.3f, stand), (0.42f, feverHits[1]), (0.56f, stand), (0.74f, bow),
                (0.86f, bow), (1, hits[1]))),
        new("MinigameDefeat", 1.2f, false, static t => Poses.Between(t, (0, stand), (0.5f, slump), (1, slump))),
    ];

    private static readonly Movement[] walkers =
    [
        new("Move_Ing", TwoBeats, true, static t => Poses.March(t)),
        new("Longnote_Ing", TwoBeats, true, static t => Poses.Shaken(t)),
    ];

    public static void Write(Output output)
    {
        Write(output, "Rhythm_Singer", Singer);
        Write(output, "Rhythm_Note", walkers);
    }

    private static void Write(Output output, string name, Movement[] movements)
    {
        var controller = new AnimatorController { Name = name };
        foreach (var movement in movements)
        {
            var clip = Poses.Clip(movement, 0.012f);
            // Only the clip's name loses its dots: the state stays "Attack.Miss" while its clip is
            // "Rhythm_Singer_Attack_Miss".
            clip.Name = $"{name}_{movement.Name.Replace('.', '_')}";
            output.Text("Animation/" + clip.Name, "clip", clip.Write());
            controller.States.Add(new()
            {
                Name = movement.Name,
                ClipName = clip.Name,
                // What has ended sways on with the song.
                Transitions = movement.IsLoop || movement.Name.StartsWith("Minigame", StringComparison.Ordinal) ? []
                    : [new() { To = movements[0].Name, ExitTime = 1, Duration = 0.12f }],
            });
        }
        // Comes after the loop because the controller's text and its needs cover the states
        // collected there.
        output.Text("Animation/" + name, "animator", controller.Write(),
            [.. controller.States.Select(static state => "Animation/" + state.ClipName)]);
    }
}
