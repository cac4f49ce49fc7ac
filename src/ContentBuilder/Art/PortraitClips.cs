using Zorv.Engine;
using Zorv.LipSync;

namespace Zorv.ContentBuilder;

/// <summary>
/// How a portrait moves: the clips of its skeleton, how the game plays them, and which mouths speech shows on which face.
/// </summary>
public static class PortraitClips
{
    /// <summary>An idle clip lasts three, so that students don't repeat themselves at each of them.</summary>
    private const int Breaths = 3;

    /// <summary>What stories and dialogues call them. The first is the one of screens, the second the one of the lobby.</summary>
    public static readonly (string Clip, string Mood)[] Expressions =
    [
        ("00", "Normal"), ("01", "Normal"), ("02", "Smile"), ("03", "Proud"), ("04", "Surprised"), ("05", "Sad"), ("06", "Angry"),
        ("07", "Shy"), ("08", "Glad"),
    ];

    /// <summary>The lobby's other way to stand.</summary>
    private const string SecondPose = "S2_01";
    private const string Patted = "Patted", PattedEnd = "PattedEnd";

    private static IEnumerable<(string Clip, Mood Mood)> FacesOf(Character who)
    {
        foreach (var (clip, mood) in Expressions)
            yield return (clip, Mood.All.First(each => each.Name == mood));
        if (who.Word("second", "") is { Length: > 0 } second)
            yield return (SecondPose, Mood.All.First(each => each.Name == second));
    }

    /// <summary>A face with other arms, as a story's line names it: "02_wave" is the second face with a wave.</summary>
    public static string Posed(string face, string pose) => $"{face}_{pose}";

    internal static string Arms(string pose) => "arms_" + pose;

    /// <summary>Each face in each way to hold her arms; null is the portrait's own. Full pictures have arms that stay.</summary>
    private static IEnumerable<(string Clip, Mood Mood, string? Pose)> ClipsOf(SkeletonData data, Character who)
    {
        foreach (var (clip, mood) in FacesOf(who))
            yield return (clip, mood, null);
        if (data.FindSlot("arms") < 0)
            yield break;
        foreach (var pose in who.Words("poses"))
            foreach (var (clip, mood) in FacesOf(who).Where(static face => face.Clip != SecondPose))
                yield return (Posed(clip, pose), mood, pose);
    }

    public static bool LikesPats(Character who) => who.Word("pats", "") == "yes";

    /// <summary>Whether a clip is a face with which she says something, rather than one that waits.</summary>
    internal static bool IsSpoken(string clip) => Array.Exists(Expressions, face => face.Clip == clip) && clip is not ("00" or "01");

    private static string Mouth(string name) => "mouth" + name;

    private static string MouthOf(Character who, Mood mood) => Mouth(mood.Mouth.Length > 0 ? mood.Mouth : who.Word("mouth", "smile"));

    /// <summary>Between two words every mouth closes, in the way of its mood.</summary>
    private static string ClosedMouth(Character who, Mood mood) => mood.Name switch
    {
        "Smile" or "Proud" or "Glad" => Mouth("smile"),
        "Angry" => Mouth("pout"),
        "Surprised" or "Shy" => Mouth("flat"),
        _ => MouthOf(who, mood),
    };

    private static bool CanBlink(Mood mood) => mood.Lids is not (Lids.Happy or Lids.Closed);

    // The skeleton's clips.

    public static void Add(SkeletonData data, Character who)
    {
        data.Clips.Add(new SkeletonClip { Name = "Dummy" });
        data.Clips.Add(Idle(data, who));
        if (who.IsEnemy)
        {
            // A mask has one face.
            data.Clips.Add(new SkeletonClip { Name = "00", Duration = 0.1f });
            return;
        }
        foreach (var (name, mood, pose) in ClipsOf(data, who))
        {
            data.Clips.Add(new SkeletonClip
            {
                Name = name,
                Duration = 0.1f,
                Slots = [.. FaceOf(data, who, mood), .. ArmsOf(data, who, pose)],
                Bones = name == SecondPose ? Leaning(data) : []
            });
            if (CanBlink(mood))
                data.Clips.Add(Blink(data, name, mood));
            data.Modifiers.Add(new SpineLipsyncApplier
            {
                Name = name,
                NameSetting = new("mouth", "mouth", ClosedMouth(who, mood), Mouth("a"))
            });
        }
        if (who.Word("hub", "") == "yes")
            AddHub(data, who);
        if (!LikesPats(who))
            return;
        data.Clips.Add(new SkeletonClip
        {
            Name = Patted,
            Duration = 1,
            Slots = FaceOf(data, who, Mood.All.First(mood => mood.Name == "Shy"))
        });
        data.Clips.Add(new SkeletonClip
        {
            Name = PattedEnd,
            Duration = 0.9f,
            Slots = FaceOf(data, who, Mood.All.First(mood => mood.Name == "Smile"))
        });
    }

    /// <summary>
    /// How she spends her time in the work hub while she isn't spoken to. "Away" makes room for her portrait, which speaks.
    /// </summary>
    private static void AddHub(SkeletonData data, Character who)
    {
        var (shy, surprised, proud) = (MoodOf("Shy"), MoodOf("Surprised"), MoodOf("Proud"));
        data.Clips.Add(new SkeletonClip
        {
            Name = "Away",
            Duration = 1,
            Slots = [.. data.Slots.Select(static (_, slot) => new SlotTrack { Slot = slot, Alpha = Curve.Constant(0) })]
        });
        data.Clips.Add(new SkeletonClip
        {
            // The student's head sinks, until she starts up.
            Name = "Doze",
            Duration = 7,
            Slots = [.. FaceOf(data, who, shy), Show(data, "mark", (0, null))],
            Bones =
            [
                new() { Bone = data.FindBone("neck"), Rotation = Curve.Smooth((0, 2), (5.6f, 13), (5.9f, 14), (6.2f, -1), (7, 2)) },
                new() { Bone = data.FindBone("head"), Y = Curve.Smooth((0, 0), (5.6f, -12), (5.9f, -13), (6.2f, 3), (7, 0)) },
            ],
        });
        data.Clips.Add(new SkeletonClip
        {
            Name = "Startled",
            Duration = 1.2f,
            Slots = FaceOf(data, who, surprised),
            Bones = [new() { Bone = data.FindBone("head"), Y = Curve.Smooth((0, 0), (0.12f, 20), (0.4f, 0), (1.2f, 0)) },
                new() { Bone = data.FindBone("neck"), Rotation = Curve.Constant(0) }],
        });
        float[] blinks = [2.4f, 5.1f, 5.35f, 8.7f];
        (float, string?)[] eyes = [(0, "eyesOpen"), .. blinks.SelectMany(static at => new (float, string?)[]
            { (at, "eyesHalf"), (at + 0.04f, "eyesClosed"), (at + 0.13f, "eyesHalf"), (at + 0.17f, "eyesOpen") })];
        data.Clips.Add(new SkeletonClip
        {
            // Something outside would make a story.
            Name = "Look",
            Duration = 10,
            Slots = [.. FaceOf(data, who, proud).Where(track => track.Slot != data.FindSlot("eyes")), Show(data, "eyes", eyes)],
            Bones = [new() { Bone = data.FindBone("neck"),
                Rotation = Curve.Smooth((0, -6), (2, -8), (4.6f, -7), (5.4f, 5), (8, 6), (9.3f, -5), (10, -6)) }],
        });

        static Mood MoodOf(string name) => Mood.All.First(mood => mood.Name == name);
    }

    /// <summary>
    /// Everybody breathes in her own time and looks to her own side; lively ones bounce, calm ones hold their heads aslant.
    /// </summary>
    private static SkeletonClip Idle(SkeletonData data, Character who)
    {
        var seed = who.Id.Sum(static letter => letter);
        var round = Breaths * (3.6f + seed % 8 * 0.13f);
        var side = seed / 8 % 2 == 0 ? 1 : -1;
        var spirit = who.Word("mouth", "smile") switch { "grin" or "open" or "cat" => 1.4f, "flat" or "small" or "pout" => 0.75f, _ => 1 };
        var (bounce, slant) = (spirit > 1 ? 8 : 0, spirit < 1 ? -3.4f : -0.8f);
        return new()
        {
            Name = "Idle",
            Duration = round,
            Bones =
            [
                new()
                {
                    Bone = data.FindBone("body"),
                    X = Shift(11),
                    Y = Wave(3.6f),
                    Rotation = Shift(-0.9f, Wave(0.35f, 0.3f)),
                    ScaleY = Wave(0.007f, -0.25f, 1.007f)
                },
                new() { Bone = data.FindBone("head"), Y = Wave(1.6f, 0.1f), Rotation = Wave(0.9f, 0.2f) },
                new()
                {
                    Bone = data.FindBone("neck"),
                    Rotation = Curve.Smooth([.. new[] { (0, 0), (0.41f, 0), (0.5f, 2.6f), (0.68f, 2.2f), (0.78f, slant), (0.88f, slant),
                        (1, 0) }.Select(key => (key.Item1 * round, key.Item2 * side))]),
                    Y = Curve.Smooth([(0, 0),
                        .. new[] { (0, 0), (0.13f, 1), (0.28f, 0), (0.39f, 0.6f),
                            (0.52f, 0) }.Select(key => (0.2f * round + key.Item1, key.Item2 * bounce)), (round, 0)]),
                },
                new() { Bone = data.FindBone("hairBack"), Rotation = Wave(0.8f, 0.45f) },
                // The ends come last, and not together.
                new() { Bone = data.FindBone("hairLeft"), Rotation = Wave(3.8f, 0.62f) },
                new() { Bone = data.FindBone("hairRight"), Rotation = Wave(3.2f, 0.74f) },
                new() { Bone = data.FindBone("hairFront"), Rotation = Wave(0.35f, 0.4f) },
                new() { Bone = data.FindBone("lockLeft"), Rotation = Wave(2.3f, 0.52f) },
                new() { Bone = data.FindBone("lockRight"), Rotation = Wave(2, 0.6f) },
                new() { Bone = data.FindBone("plaitLeft"), Rotation = Wave(2.2f, 0.66f) },
                new() { Bone = data.FindBone("plaitRight"), Rotation = Wave(2.5f, 0.58f) },
                new() { Bone = data.FindBone("ribbon"), Rotation = Wave(1.8f, 0.5f), Y = Wave(1.4f, 0.15f) },
                new() { Bone = data.FindBone("sleeveLeft"), Rotation = Wave(0.9f, 0.35f) },
                new() { Bone = data.FindBone("sleeveRight"), Rotation = Wave(-0.9f, 0.4f) },
                new() { Bone = data.FindBone("arms"), Y = Wave(2.4f, 0.9f), Rotation = Wave(0.3f, 0.9f) },
            ],
        };

        // Once in a round her weight goes to the other leg, and back.
        Curve Shift(float most, Curve? over = null) => Curve.Linear([.. Enumerable.Range(0, 25).Select(i =>
            (i * round / 24, (over?.At(i * round / 24) ?? 0) + side * most * Ease((i / 24f - 0.42f) / 0.12f) * Ease((0.97f - i / 24f) / 0.12f)))]);

        static float Ease(float t) => (t = Math.Clamp(t, 0, 1)) * t * (3 - 2 * t);

        // Begins and ends alike, so that it loops. `shift` is a share of a breath.
        Curve Wave(float height, float shift = 0, float middle = 0) =>
            Curve.Linear([.. Enumerable.Range(0, 25)
                .Select(i => (i * round / 24, middle + height * spirit * MathF.Sin((i / 8f + shift) * MathF.Tau)))]);
    }

    private static List<BoneTrack> Leaning(SkeletonData data) =>
    [
        new() { Bone = data.FindBone("neck"), Rotation = Curve.Constant(8) },
        new() { Bone = data.FindBone("hairBack"), Rotation = Curve.Constant(-6) },
        new() { Bone = data.FindBone("arms"), X = Curve.Constant(5) },
    ];

    private static List<SlotTrack> FaceOf(SkeletonData data, Character who, Mood mood) =>
    [
        Show(data, "eyes", (0, "eyes" + mood.Lids)), Show(data, "brows", (0, "brows" + mood.Name)),
        Show(data, "mouth", (0, MouthOf(who, mood))),
        Show(data, "cheeks", (0, PortraitSkeleton.Cheeks(mood.Blush))),
        Show(data, "mark", (0, mood.Mark == null ? null : "mark" + mood.Mark)),
    ];

    /// <summary>Each face tells them, so that the next one takes them back.</summary>
    private static IEnumerable<SlotTrack> ArmsOf(SkeletonData data, Character who, string? pose) =>
        who.Words("poses").Count > 0 && data.FindSlot("arms") >= 0 ? [Show(data, "arms", (0, pose == null ? "arms" : Arms(pose)))] : [];

    /// <summary>Ends in the face's own eyes: they stay until the next blink.</summary>
    private static SkeletonClip Blink(SkeletonData data, string face, Mood mood) => new()
    {
        Name = "Blink_" + face,
        Duration = 0.2f,
        Slots = [Show(data, "eyes", (0, "eyesHalf"), (0.04f, "eyesClosed"), (0.13f, "eyesHalf"), (0.17f, "eyes" + mood.Lids))],
    };

    private static SlotTrack Show(SkeletonData data, string slot, params (float Time, string? Name)[] keys) =>
        new() { Slot = data.FindSlot(slot), Attachments = [.. keys.Select(key => new AttachmentKey(key.Time, key.Name))] };

    // How the game plays them.

    /// <summary>The file that her template names.</summary>
    public static string Pool(SkeletonData data, Character who) => DataText.Write(new
    {
        kind = "SpineClipPool",
        idleClipPool = new[] { new { clipName = "Idle", loop = true, syncPlayClipObjects = who.IsEnemy ? null : new[] { BlinkOf("01") } } },
        clips = who.IsEnemy ? [Face("00", false)] : ClipsOf(data, who).Select(face => Face(face.Clip, CanBlink(face.Mood))),
    });

    /// <summary>
    /// A face that doesn't blink loops, for speech must not take its track; one that does must not, or she would never be idle.
    /// </summary>
    private static object Face(string clip, bool blinks) =>
        !blinks ? new { clipName = clip, playMode = "Masked", track = 1, loop = true } : new
        {
            clipName = clip,
            playMode = "Masked",
            track = 1,
            syncPlayClipObjects = new[] { BlinkOf(clip) },
        };

    private static object BlinkOf(string face) =>
        new
        {
            clipName = "Blink_" + face,
            playMode = "MaskedRandomTiming",
            track = 2,
            loop = true,
            randomTimingIntroDelayMode = "Random",
            addRandomLoopMax = 1
        };

    /// <summary>The faces of a student whose head is patted, each a file of its own.</summary>
    public static string Pat(bool isEnd) => DataText.Write(isEnd
        ? new { kind = "SpineClip", clipName = PattedEnd, playMode = "Masked", finishMode = "FinishMask", track = 3, loop = false }
        : new { kind = "SpineClip", clipName = Patted, playMode = "Masked", finishMode = "DoNothing", track = 3, loop = true });
}
